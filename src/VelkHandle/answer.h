// An answer of the target, read by the names of its members.
#pragma once

#include <algorithm>
#include <cstring>
#include <string_view>
#include <type_traits>
#include <utility>

#include "CommonUtility/handle_trace.h"
#include "CommonUtility/msg_log.h"
#include "Utilities/DutCommunication/cb_map.h"
#include "Utilities/Primitive/velk_primitive.h"
#include "Utilities/Records/member_copy.h"

class Answer {
 public:
  // `message_name` is that of its struct. Trace and layout outlive the answer.
  Answer(const HandleTrace& trace, const CVelkPrimitive& layout, const char* message_name,
         Confirm confirm)
      : trace_(trace), layout_(layout), message_name_(message_name), confirm_(std::move(confirm)) {}

  const Confirm& confirm() const { return confirm_; }
  // The data after the message, without their header.
  std::string_view payload() const {
    const std::string_view peer = confirm_.peer;
    return peer.substr(std::min(layout_.peer_header_length(), peer.size()));
  }

  // The message from its "param" on.
  std::string_view param() const {
    const std::string_view local = confirm_.local;
    const int offset = layout_.database().GetMemberOffsetByPath(message_name_, "param");
    return offset < 0 ? std::string_view()
                      : local.substr(std::min<std::size_t>(offset, local.size()));
  }

  // Reads a number, an array of them, or the members of a record, at the path. All of the
  // destination is cleared first, its pointers too: what the message lacks stays 0, and the result
  // is false unless that is to be skipped. A value that doesn't fit always makes it false.
  template <class Destination>
  bool Get(std::string_view path, Destination* destination, bool skip_unknown = false) const {
    std::memset(destination, 0, sizeof *destination);
    return Update(path, destination, skip_unknown);
  }
  // The same, but what the message lacks stays as it was.
  template <class Destination>
  bool Update(std::string_view path, Destination* destination, bool skip_unknown = false) const {
    return Read(message_name_, confirm_.local, path, destination, skip_unknown);
  }
  // As Get, from the data after the message, which have a struct of their own.
  template <class Destination>
  bool GetPeer(const char* struct_name, std::string_view path, Destination* destination,
               bool skip_unknown = false) const {
    std::memset(destination, 0, sizeof *destination);
    return Read(struct_name, payload(), path, destination, skip_unknown);
  }

 private:
  template <class Destination>
  bool Read(const char* struct_name, std::string_view bytes, std::string_view path,
            Destination* destination, bool skip_unknown) const {
    const MessageLayout layout{layout_.database(), struct_name, trace_,
                               MsgLogFindOrAddEntry(kMsgLogConfirm, trace_.handle(), struct_name),
                               skip_unknown};
    if constexpr (std::is_class_v<Destination> || std::is_union_v<Destination>) {
      return GetMembers(layout, bytes, path, records::RecordOf(destination), destination);
    } else {
      return GetMemberField(layout, bytes, NumberAt<Destination>(path), destination);
    }
  }

  const HandleTrace& trace_;
  const CVelkPrimitive& layout_;
  const char* message_name_;
  Confirm confirm_;
};
