#include "Utilities/FrameSimulator/confirm.h"

#include <algorithm>

#include "System/text.h"
#include "Utilities/Primitive/ft_names.h"
#include "Utilities/Records/member_copy.h"

void SimulatedConfirm::Member::Set(int value) const {
  if (!confirm_->failure_.empty()) return;
  if (confirm_->factory_.members().FillMemberField(bytes_.data(), bytes_.size(), path_.c_str(),
                                                   struct_name_, value, /*force=*/true) != 0) {
    confirm_->Fail(sys::Format("SetLocalParamField {%s(%d)}", path_.c_str(), value));
  }
}

void SimulatedConfirm::Member::Set(
    std::initializer_list<std::pair<std::string_view, int>> members) const {
  for (const auto& [name, value] : members) At(name).Set(value);
}

void SimulatedConfirm::Member::Fill(int count, int first, int step) const {
  Member element = *this;
  for (int i = 0; i < count; ++i) {
    element.path_ = path_ + '[' + std::to_string(i) + ']';
    element.Set(first + i * step);
  }
}

void SimulatedConfirm::Member::SetText(std::string_view text) const {
  const std::string ended(text);
  if (confirm_->factory_.members().FillMemberBuf(bytes_.data(), bytes_.size(), path_.c_str(),
                                                 struct_name_, ended.c_str(),
                                                 ended.size() + 1) != 0) {
    confirm_->Fail("FillMemberBuf {" + path_ + '}');
  }
}

void SimulatedConfirm::Member::SetRecord(const Source& record) const {
  const CFtTaskMessageFactory& factory = confirm_->factory_;
  if (FillMembers({factory.primitive().database(), struct_name_, factory.trace()}, bytes_, path_,
                  record) != Copied::kAll) {
    confirm_->Fail(sys::Format("FillMembers {%s}", struct_name_));
  }
}

int SimulatedConfirm::Member::Get() const {
  int value = 0;
  if (confirm_->failure_.empty() &&
      confirm_->factory_.members().GetMemberField(bytes_.data(), bytes_.size(), path_.c_str(),
                                                  struct_name_, &value) != 0) {
    confirm_->Fail("GetLocalParamField {" + path_ + '}');
  }
  return value;
}

bool SimulatedConfirm::ConstructMessageById(std::int16_t token, const char* data_struct) {
  data_struct_ = data_struct;
  if (data_struct != nullptr) MakeData(SizeOf(data_struct));
  return failure_.empty() && factory_.primitive().FillVelkPrimitiveFtHeader(
                                 token, request_id_ + 1, &message_.local) == CVelkPrimitive::kDone;
}

void SimulatedConfirm::MakeData(std::size_t size) {
  constexpr std::size_t kLimit = 65000;
  if (size > 0 && factory_.primitive().FillVelkPrimitivePeerHeader(size, kLimit, &message_.peer) !=
                      CVelkPrimitive::kDone) {
    Fail(sys::Format("ConstructMessageById{peer length(%zu)}", size));
  }
}

void SimulatedConfirm::EchoData() {
  const std::size_t size = Payload(request_).size();
  if (size == 0) return Fail("GetPeerParamField");
  MakeData(size);  // for its limit
  message_.peer = request_.peer;
}

std::size_t SimulatedConfirm::SizeOf(const char* struct_name) {
  const int size = SizeOfStruct(factory_.primitive().database(), struct_name);
  if (size < 0) Fail(sys::Format("GetStructSize {%s}", struct_name));
  return std::max(size, 0);
}

SimulatedConfirm::Member SimulatedConfirm::Local(std::string path) {
  return {this, message_.local, GetFtMessageIdName(request_id_ + 1), std::move(path)};
}

SimulatedConfirm::Member SimulatedConfirm::Request(std::string path) {
  return {this, request_.local, GetFtMessageIdName(request_id_), std::move(path)};
}

int SimulatedConfirm::RequestByte(std::size_t offset) {
  if (offset < request_.local.size()) return static_cast<std::uint8_t>(request_.local[offset]);
  Fail(sys::Format("GetLocalParamField {byte %zu}", offset));
  return 0;
}

std::span<char> SimulatedConfirm::Payload(FtTaskMessage& message) const {
  return std::span(message.peer)
      .subspan(std::min(message.peer.size(), factory_.primitive().peer_header_length()));
}

void SimulatedConfirm::Fail(std::string step) {
  if (failure_.empty()) failure_ = std::move(step);
}
