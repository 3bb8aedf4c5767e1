#include "VelkHandle/answer.h"

#include <algorithm>

#include "CommonUtility/msg_log.h"
#include "Utilities/Primitive/velk_primitive.h"

std::string_view Answer::payload() const {
  const std::string_view peer = confirm_.peer;
  return peer.substr(std::min(layout_.peer_header_length(), peer.size()));
}

std::string_view Answer::param() const {
  const std::string_view local = confirm_.local;
  const int offset = layout_.database().GetMemberOffsetByPath(message_name_, "param");
  if (offset < 0) return {};
  return local.substr(std::min<std::size_t>(offset, local.size()));
}

bool Answer::Get(std::string_view path, const Destination& destination, bool skip_unknown,
                 MemberRules rules) const {
  destination.Clear();
  return Update(path, destination, skip_unknown, rules);
}

bool Answer::Update(std::string_view path, const Destination& destination, bool skip_unknown,
                    MemberRules rules) const {
  return Read(message_name_, confirm_.local, path, destination, skip_unknown, rules);
}

bool Answer::GetPeer(const char* struct_name, std::string_view path, const Destination& destination,
                     bool skip_unknown, MemberRules rules) const {
  destination.Clear();
  return Read(struct_name, payload(), path, destination, skip_unknown, rules);
}

bool Answer::Read(const char* struct_name, std::string_view bytes, std::string_view path,
                  const Values& destination, bool skip_unknown, MemberRules rules) const {
  MsgLogEntry* const log =
      is_secret_ ? nullptr : MsgLogFindOrAddEntry(kMsgLogConfirm, trace_.handle(), struct_name);
  return GetMembers({layout_.database(), struct_name, trace_, log, skip_unknown, rules}, bytes,
                    path, destination) == Copied::kAll;
}
