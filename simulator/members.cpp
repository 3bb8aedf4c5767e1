#include "simulator/members.h"

#include <algorithm>
#include <charconv>
#include <cstring>
#include <span>
#include <stdexcept>

namespace simulator {

// Written by the build.
std::span<const records::Record* const> ModemMessages();
std::span<const records::Record* const> ApMessages();

const records::Record* FindLayout(Processor processor, std::string_view name) {
  const auto all = processor == Processor::kModem ? ModemMessages() : ApMessages();
  const auto found = std::ranges::lower_bound(all, name, {}, &records::Record::name);
  return found != all.end() && (*found)->name == name ? *found : nullptr;
}

const records::Record& GetLayout(Processor processor, std::string_view name) {
  if (const records::Record* const layout = FindLayout(processor, name)) return *layout;
  throw std::invalid_argument("No header in messages/ describes " + std::string(name));
}

Place FindPlace(const records::Record& record, std::string_view path) {
  const auto refuse = [&](std::string_view why) {
    throw std::invalid_argument(std::string(record.name) + "." + std::string(path) + ": " +
                                std::string(why));
  };
  const records::Record* scope = &record;
  Place place;
  std::string_view rest = path;
  while (true) {
    const std::string_view name = rest.substr(0, rest.find_first_of(".["));
    const auto member = std::ranges::find(scope->members, name, &records::Member::name);
    if (member == scope->members.end()) refuse("no member " + std::string(name));
    rest.remove_prefix(name.size());
    place = {place.offset + member->offset, member->size, 1,
             member->kind == records::Kind::kSigned};

    auto extents = member->Extents();
    for (const std::uint32_t extent : extents) place.count *= extent;
    while (rest.starts_with('[')) {
      std::size_t index = 0;
      const auto [end, error] = std::from_chars(rest.begin() + 1, rest.end(), index);
      if (error != std::errc() || end == rest.end() || *end != ']') refuse("no number in [ ]");
      if (extents.empty() || index >= extents.front()) refuse("beyond the array");
      place.count /= extents.front();
      place.offset += index * place.count * place.size;
      extents = extents.subspan(1);
      rest.remove_prefix(end + 1 - rest.begin());
    }
    if (rest.empty()) return place;
    if (member->record == nullptr) refuse(std::string(name) + " has no members");
    if (place.count != 1) refuse(std::string(name) + " lacks an index");
    if (!rest.starts_with('.')) refuse("no dot behind ]");
    rest.remove_prefix(1);
    scope = member->record;
  }
}

std::int64_t ReadNumber(std::string_view bytes, const Place& place) {
  std::int64_t value = 0;
  const std::size_t size = std::min(place.size, sizeof value);
  if (bytes.size() < place.offset + size) return 0;
  std::memcpy(&value, bytes.data() + place.offset, size);
  if (!place.is_signed) return value;
  const auto unused = 8 * (sizeof value - size);
  return static_cast<std::int64_t>(static_cast<std::uint64_t>(value) << unused) >> unused;
}

void WriteValue(std::string* bytes, const Place& place, const Value& value) {
  const std::size_t size = place.size * place.count;
  const auto* const number = std::get_if<std::int64_t>(&value);
  std::string written = number != nullptr
                            ? std::string(reinterpret_cast<const char*>(number), sizeof *number)
                            : std::get<std::string>(value);
  const bool fits = number != nullptr ? place.count == 1 : written.size() <= size;
  written.resize(size);
  bytes->resize(std::max(bytes->size(), place.offset + size));
  bytes->replace(place.offset, size, written);
  if (!fits || (number != nullptr && ReadNumber(*bytes, place) != *number)) {
    throw std::invalid_argument("the value doesn't fit its member");
  }
}

}  // namespace simulator
