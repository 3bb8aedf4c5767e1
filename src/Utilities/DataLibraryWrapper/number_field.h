// A number in a message whose place was looked up once.
#pragma once

#include <algorithm>
#include <cstdint>
#include <cstring>

#include "MessageDatabase/typed_value.h"
#include "Utilities/DataLibraryWrapper/velk_db_parser.h"

class NumberField {
 public:
  NumberField() = default;
  // Unknown when the database has no such number.
  NumberField(const CVelkDbParser& database, const char* struct_name, const char* path) {
    int offset;
    const DlMember* member = database.GetMemberDefByPath(struct_name, path, &offset);
    if (member == nullptr || !QBTtype::IsValueSize(member->declaration.size)) return;
    offset_ = offset;
    size_ = member->declaration.size;
  }

  bool known() const { return size_ > 0; }
  // Where the number ends: shorter messages don't hold it.
  std::size_t end() const { return offset_ + size_; }

  // Both take the first byte of the message. A value that is too wide loses its high bytes.
  void Write(char* message, std::uint64_t value) const {
    std::memcpy(message + offset_, &value, size_);
  }
  std::uint64_t Read(const char* message) const {
    std::uint64_t value = 0;
    std::memcpy(&value, message + offset_, size_);
    return value;
  }

 private:
  std::size_t offset_ = 0;
  std::size_t size_ = 0;
};
