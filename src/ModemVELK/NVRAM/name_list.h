// Writes names into a caller's buffer, one behind the other and each with its zero byte.
#pragma once

#include <cstddef>
#include <span>
#include <string_view>

class NameList {
 public:
  // What becomes of the first name that doesn't fit. The buffer then ends with a zero in any case.
  enum class Overflow { kCut, kLeftOut };

  // The buffer has at least one byte.
  NameList(char* buffer, int length, Overflow overflow)
      : rest_(buffer, length), overflow_(overflow) {}

  // False when it doesn't fit.
  bool Add(std::string_view name) {
    if (name.size() < rest_.size()) {
      rest_[name.copy(rest_.data(), name.size())] = '\0';
      rest_ = rest_.subspan(name.size() + 1);
      return true;
    }
    if (rest_.empty()) return false;
    rest_[overflow_ == Overflow::kCut ? name.copy(rest_.data(), rest_.size() - 1) : 0] = '\0';
    rest_.back() = '\0';
    return false;
  }
  std::size_t room() const { return rest_.size(); }

 private:
  std::span<char> rest_;
  const Overflow overflow_;
};
