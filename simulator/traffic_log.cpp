#include "simulator/traffic_log.h"

#include <sstream>

namespace simulator {
namespace {

bool IsText(const records::Member& member) {
  return member.kind == records::Kind::kSigned && member.size == 1 && member.dimensions == 1;
}

// Addresses and bits are read better as hexadecimal numbers.
void DescribeNumber(std::int64_t number, bool is_signed, std::ostream& out) {
  if (is_signed || number < 10) {
    out << number;
  } else {
    out << "0x" << std::hex << number << std::dec;
  }
}

void DescribeMembers(const records::Record& record, std::size_t offset, const std::string& scope,
                     std::string_view bytes, std::ostream& out) {
  for (const records::Member& member : record.members) {
    const Place place{offset + member.offset, member.size, 1,
                      member.kind == records::Kind::kSigned};
    const std::string name = scope + std::string(member.name);
    if (member.name == "header" || place.offset >= bytes.size()) continue;
    if (IsText(member)) {
      const std::string text(bytes.substr(place.offset, member.extents[0]));
      out << ' ' << name << "=\"" << text.c_str() << '"';
    } else if (member.dimensions != 0) {
      out << ' ' << name << "[]";
    } else if (member.record == nullptr) {
      out << ' ' << name << '=';
      DescribeNumber(ReadNumber(bytes, place), place.is_signed, out);
    } else if (!member.record->is_union) {
      DescribeMembers(*member.record, place.offset, name + '.', bytes, out);
    }
  }
}

}  // namespace

std::string Describe(const Message& message) {
  std::ostringstream out;
  out << message.Name() << '(' << message.Id() << ") token " << message.Token() << ':';
  if (const records::Record* const layout = message.Layout()) {
    DescribeMembers(*layout, 0, {}, message.local, out);
  }
  if (!message.peer.empty()) out << " and " << message.Payload().size() << " bytes";
  return out.str();
}

std::string Describe(const Packet& command) {
  std::ostringstream out;
  out << (command.protocol == Protocol::kMipc ? "MIPC command 0x" : "DHL command 0x") << std::hex
      << command.command << std::dec << " with " << command.local.size() + command.peer.size()
      << " bytes";
  return out.str();
}

}  // namespace simulator
