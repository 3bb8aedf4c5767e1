#include "simulator/message.h"

#include "messages/ap/link.h"
#include "messages/modem/link.h"

namespace simulator {
namespace {

// Members that hold the code, where a message has one.
constexpr std::string_view kCodeMembers[] = {"type", "fat_op", "op", "l4aud_op"};

struct HeaderPlaces {
  std::size_t token, id;
};

HeaderPlaces HeaderOf(Processor processor) {
  if (processor == Processor::kAp) return {offsetof(ap::AP_FT_H, token), offsetof(ap::AP_FT_H, id)};
  return {offsetof(modem::FT_H, token), offsetof(modem::FT_H, id)};
}

constexpr std::size_t kPeerHeader = sizeof(modem::peer_buff_struct);  // both have the same size
static_assert(sizeof(ap::peer_buff_struct) == kPeerHeader);

// Null when the message has none.
const records::Member* FindCodeMember(const records::Record* layout) {
  if (layout == nullptr) return nullptr;
  const auto member =
      std::ranges::find_first_of(layout->members, kCodeMembers, {}, &records::Member::name);
  return member != layout->members.end() ? &*member : nullptr;
}

std::uint16_t Read16(std::string_view bytes, std::size_t offset) {
  return static_cast<std::uint16_t>(ReadNumber(bytes, {offset, sizeof(std::uint16_t)}));
}

}  // namespace

std::uint16_t Message::Id() const { return Read16(local, HeaderOf(processor).id); }
std::uint16_t Message::Token() const { return Read16(local, HeaderOf(processor).token); }

void Message::SetHeader(std::uint16_t id, std::uint16_t token) {
  const HeaderPlaces places = HeaderOf(processor);
  if (processor == Processor::kModem) {
    WriteValue(&local, {offsetof(modem::FT_H, header.ref_count), 1}, 1);
    WriteValue(&local, {offsetof(modem::FT_H, header.msg_len), 2}, std::int64_t(local.size()));
  }
  WriteValue(&local, {places.token, 2}, token);
  WriteValue(&local, {places.id, 2}, id);
}

std::string_view Message::Name() const {
  const std::uint16_t id = Id();
  const Exchange* const exchange = FindExchange(processor, id);
  if (exchange == nullptr) return {};
  return id == exchange->request ? exchange->request_name : exchange->answer_name;
}

const records::Record* Message::Layout() const { return FindLayout(processor, Name()); }

std::uint32_t Message::Code() const {
  const records::Member* const member = FindCodeMember(Layout());
  if (member == nullptr) return 0;
  return static_cast<std::uint32_t>(ReadNumber(local, {member->offset, member->size}));
}

std::int64_t Message::Get(std::string_view path) const {
  return ReadNumber(local, FindPlace(GetLayout(processor, Name()), path));
}

void Message::Set(std::string_view path, const Value& value) {
  WriteValue(&local, FindPlace(GetLayout(processor, Name()), path), value);
}

std::string_view Message::Payload() const {
  return std::string_view(peer).substr(std::min(peer.size(), kPeerHeader));
}

void Message::SetPayload(std::string_view payload) {
  modem::peer_buff_struct header{};
  header.pdu_len = static_cast<std::uint16_t>(payload.size());
  header.ref_count = 1;
  peer.assign(reinterpret_cast<const char*>(&header), sizeof header);
  peer += payload;
}

std::int64_t Message::GetPayload(std::string_view struct_name, std::string_view path) const {
  return ReadNumber(Payload(), FindPlace(GetLayout(processor, struct_name), path));
}

Message EmptyAnswer(const Message& request) {
  Message answer{request.processor, request.modem, {}, {}};
  const Exchange* const exchange = FindExchange(request.processor, request.Id());
  if (exchange == nullptr || exchange->answer == 0) return answer;
  const records::Record* const layout = FindLayout(request.processor, exchange->answer_name);
  answer.local.resize(layout == nullptr ? sizeof(modem::FT_H) : layout->size);
  answer.SetHeader(exchange->answer, request.Token());
  if (const records::Member* const member = FindCodeMember(layout)) {
    const std::uint32_t code = request.Code();
    answer.local.replace(member->offset, member->size, reinterpret_cast<const char*>(&code),
                         std::min<std::size_t>(member->size, sizeof code));
  }
  return answer;
}

}  // namespace simulator
