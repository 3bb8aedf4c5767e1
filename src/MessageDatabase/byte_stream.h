// Reading and writing the records of stored databases.
//
// Each record lists its fields once, for both directions:
//
//   template <class Stream>
//   void Fields(Stream& stream, RecordOf<Stream, FieldEntry>& entry) {
//     stream(entry.text, entry.number);
//     if (stream.Since(6)) stream(entry.value);
//   }
//
// A stream takes integers in their own width, little-endian and unpadded; texts (a length that
// counts a terminating zero, the bytes, the zero); vectors and tables (a 32-bit count, then the
// elements; tables in ascending order of their keys); arrays and pairs (their elements); and any
// record with a Fields function in its namespace.
//
// The reader never looks beyond its bytes. After the first error it stays failed, reads nothing
// more and leaves fields as they are.
#pragma once

#include <algorithm>
#include <bit>
#include <cstddef>
#include <cstdint>
#include <cstring>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <utility>

#include "MessageDatabase/type_environment.h"

namespace edb {

static_assert(std::endian::native == std::endian::little, "integers are copied as they are");

// The version of a stored form, which decides what fields there are.
struct FormatVersion {
  std::int32_t major = 0;
  std::int32_t minor = 0;
  bool operator==(const FormatVersion&) const = default;
};

// How the length-tagged sections of older versions begin.
enum class SectionTag {
  kSince4,          // always tagged, from version 4 on
  kOptional,        // tagged or not, in any version
  kOptionalSince4,  // tagged or not from version 4 on, never before
};

template <class Stream, class Record>
using RecordOf = std::conditional_t<Stream::kReading, Record, const Record>;

template <class T>
concept TableField = requires {
  typename T::mapped_type;
};
template <class T>
concept ListField = requires(T list) {
  list.emplace_back();
};
template <class T>
concept TupleField = requires {
  std::tuple_size<T>::value;
};

// What readers and writers have in common.
class ByteStream {
 public:
  bool ok() const { return ok_; }
  // A reader has met damage, or a writer what its version can't say.
  void Fail() { ok_ = false; }
  bool Since(int major, int minor = 0) const {
    return version_.major > major || (version_.major == major && version_.minor >= minor);
  }

 protected:
  explicit ByteStream(FormatVersion version) : version_(version) {}

 private:
  FormatVersion version_;
  bool ok_ = true;
};

class ByteReader : public ByteStream {
 public:
  static constexpr bool kReading = true;

  // The bytes must outlive the reader and every view that it hands out.
  explicit ByteReader(std::string_view data, FormatVersion version = {})
      : ByteStream(version), data_(data) {}

  std::size_t position() const { return position_; }
  std::size_t remaining() const { return data_.size() - position_; }
  void Seek(std::size_t position);
  // The next bytes; empty when there are fewer.
  std::string_view Take(std::size_t size);

  template <class... T>
  void operator()(T&... fields) {
    (Read(fields), ...);
  }
  // A 32-bit length and that many bytes.
  void Block(std::string& bytes) { bytes = Take(Number<std::uint32_t>()); }

  template <class T>
  T Number() {
    T value{};
    Read(value);
    return value;
  }

  // Whether the four bytes of a tag come next; then they are taken.
  bool Tag(std::string_view tag);
  // Runs `body` over a section. It reads what follows its first piece only while More() says so;
  // what a newer writer has appended is skipped.
  template <class Body>
  void Section(SectionTag tag, Body body) {
    const bool tagged = BeginSection(tag);
    if (tagged && section_end_ == position_) return;
    body();
    if (tagged && position_ <= section_end_) {
      Seek(section_end_);
    } else if (tagged) {
      Fail();
    }
  }
  bool More() const { return ok() && position_ < section_end_; }

 private:
  bool BeginSection(SectionTag tag);
  void ReadText(std::string& text);

  template <class T>
  void Read(T& field) {
    if constexpr (std::is_same_v<T, bool>) {
      field = Number<std::uint8_t>() != 0;
    } else if constexpr (std::is_integral_v<T>) {
      const std::string_view bytes = Take(sizeof(T));
      if (bytes.size() == sizeof(T)) std::memcpy(&field, bytes.data(), sizeof(T));
    } else if constexpr (std::is_same_v<T, std::string>) {
      ReadText(field);
    } else if constexpr (TableField<T>) {
      ReadTable(field);
    } else if constexpr (ListField<T>) {
      field.clear();
      const std::uint32_t count = Count();
      field.reserve(std::min(count, kReserve));
      for (std::uint32_t i = 0; i < count && ok(); ++i) Read(field.emplace_back());
    } else if constexpr (TupleField<T>) {
      std::apply([this](auto&... elements) { (Read(elements), ...); }, field);
    } else {
      Fields(*this, field);
    }
  }

  // Of two entries with one key the first stays.
  template <class Table>
  void ReadTable(Table& table) {
    table.clear();
    for (std::uint32_t count = Count(); count > 0 && ok(); --count) {
      typename Table::key_type key{};
      Read(key);
      const auto [entry, added] = table.try_emplace(std::move(key));
      if (added) {
        Read(entry->second);
      } else {
        typename Table::mapped_type ignored{};
        Read(ignored);
      }
    }
  }

  // No element takes less than a byte, so a count beyond the rest is damage.
  std::uint32_t Count();

  static constexpr std::uint32_t kReserve = 1024;  // a count isn't trusted with more memory

  std::string_view data_;
  std::size_t position_ = 0;
  std::size_t section_end_ = 0;
};

class ByteWriter : public ByteStream {
 public:
  static constexpr bool kReading = false;

  explicit ByteWriter(FormatVersion version = {}) : ByteStream(version) {}

  std::size_t position() const { return bytes_.size(); }
  const std::string& bytes() const& { return bytes_; }
  std::string bytes() && { return std::move(bytes_); }

  template <class... T>
  void operator()(const T&... fields) {
    (Write(fields), ...);
  }
  void Append(std::string_view bytes) { bytes_ += bytes; }
  void Block(std::string_view bytes) {
    Write(static_cast<std::uint32_t>(bytes.size()));
    Append(bytes);
  }
  // Writes a number over the four bytes at a position.
  void Patch(std::size_t position, std::uint32_t value);

  bool Tag(std::string_view tag) {
    Append(tag);
    return true;
  }
  template <class Body>
  void Section(SectionTag tag, Body body) {
    if (tag != SectionTag::kOptional && !Since(4)) return body();
    Tag("LLEN");
    Write(std::uint32_t{0});
    const std::size_t start = position();
    body();
    Patch(start - 4, static_cast<std::uint32_t>(position() - start));
  }
  bool More() const { return Since(4); }

 private:
  template <class T>
  void Write(const T& field) {
    if constexpr (std::is_integral_v<T>) {
      bytes_.append(reinterpret_cast<const char*>(&field), sizeof(T));
    } else if constexpr (std::is_same_v<T, std::string>) {
      Write(static_cast<std::uint32_t>(field.size() + 1));
      Append(field);
      bytes_.push_back('\0');
    } else if constexpr (TableField<T> || ListField<T>) {
      Write(static_cast<std::uint32_t>(field.size()));
      if constexpr (TableField<T>) {
        for (const auto* entry : InKeyOrder(field)) Write(*entry);
      } else {
        for (const auto& element : field) Write(element);
      }
    } else if constexpr (TupleField<T>) {
      std::apply([this](const auto&... elements) { (Write(elements), ...); }, field);
    } else {
      Fields(*this, field);
    }
  }

  std::string bytes_;
};

}  // namespace edb
