#include "simulator/chip/host.h"

#include <algorithm>
#include <array>

namespace simulator::chip {

std::string Join(std::initializer_list<Field> fields) {
  std::string bytes;
  for (const Field& field : fields) {
    for (int i = field.size - 1; i >= 0; --i) {
      bytes.push_back(static_cast<char>(field.value >> (8 * i)));
    }
  }
  return bytes;
}

std::string Refusal(std::uint32_t status) { return Join({{kNack, 1}, {status, 4}}); }

void Host::Begin(Command command) {
  const std::lock_guard guard(lock_);
  requests_.push_back({command, {}});
}

std::uint64_t Host::Take(int size) {
  std::uint64_t value = 0;
  for (int i = 0; i < size; ++i) value = value << 8 | line_.TakeByte();
  const std::lock_guard guard(lock_);
  requests_.back().arguments.push_back(value);
  return value;
}

std::uint64_t Host::TakeWithEcho(int size) {
  const std::uint64_t value = Take(size);
  Answer(value, size);
  return value;
}

std::string Host::TakeData(std::size_t size) {
  std::string data(size, '\0');
  line_.Take({reinterpret_cast<std::uint8_t*>(data.data()), size});
  return data;
}

bool Host::Answer(std::string_view bytes, std::optional<Command> command) {
  const std::optional<Fault> fault = NextFault(command ? *command : requests_.back().command);
  if (!fault) {
    line_.Give(bytes);
    return true;
  }
  if (fault->late.count() != 0) line_.Sleep(fault->late);
  if (fault->hang_up) throw Line::Cut();
  std::string said = fault->instead.value_or(std::string(bytes));
  if (fault->damaged && !said.empty()) said.back() = static_cast<char>(~said.back());
  for (std::size_t i = 0; i < std::min<std::size_t>(said.size(), 4); ++i) {
    said[said.size() - 1 - i] ^= static_cast<char>(fault->flipped >> 8 * i);
  }
  const bool twice_at_once = fault->again == std::chrono::milliseconds(0);
  line_.Give(fault->before + said + (twice_at_once ? said : ""));
  if (fault->again && !twice_at_once) {
    line_.Sleep(*fault->again);
    line_.Give(said);
  }
  return !fault->instead;
}

std::optional<Fault> Host::NextFault(Command command) {
  const std::lock_guard guard(lock_);
  std::optional<Fault> next;
  for (Spoiled& spoiled : spoiled_) {
    if (spoiled.command != command) continue;
    if (spoiled.before > 0) {
      --spoiled.before;
    } else if (!next) {
      next = spoiled.fault;
      --spoiled.fault.times;
    }
  }
  std::erase_if(spoiled_, [](const Spoiled& spoiled) { return spoiled.fault.times == 0; });
  return next;
}

void Host::Spoil(Command command, int answer, Fault fault) {
  const std::lock_guard guard(lock_);
  spoiled_.push_back({command, answer, std::move(fault)});
}

std::vector<Request> Host::Requests() const {
  const std::lock_guard guard(lock_);
  return requests_;
}

}  // namespace simulator::chip
