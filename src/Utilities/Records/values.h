// The caller's side of a copy by names, with the description of its type. Commands never name these
// classes: what they pass to a step becomes one. They are views, and own nothing.
#pragma once

#include <cstddef>
#include <cstdint>
#include <cstring>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>

#include "Utilities/Records/record_table.h"

class Values {
 public:
  // A record whose type is known only when the program runs.
  Values(const records::Record& record, const void* data)
      : shape_{.size = record.size, .kind = records::Kind::kRecord, .record = &record},
        data_(Bytes(data)),
        size_(record.size),
        is_null_(data == nullptr) {}

  const records::Member& shape() const { return shape_; }
  char* data() const { return data_; }
  bool is_null() const { return is_null_; }
  // Whether it is a span or a text, of which each element must find its place. An array of numbers
  // is a buffer instead: it ends where the shorter side does.
  bool is_run() const { return is_run_; }
  std::size_t count() const { return shape_.dimensions == 0 ? 1 : shape_.extents[0]; }

  void Clear() const {
    if (size_ != 0) std::memset(data_, 0, size_);
  }

  // An element of a run or an array.
  Values operator[](std::size_t index) const {
    Values element = *this;
    element.data_ += index * (size_ / count());
    element.size_ /= count();
    element.is_run_ = false;
    --element.shape_.dimensions;
    for (int i = 0; i < element.shape_.dimensions; ++i) {
      element.shape_.extents[i] = shape_.extents[i + 1];
    }
    return element;
  }

 protected:
  template <class T>
  explicit Values(const T* value)
      : shape_(ShapeOf<T>()), data_(Bytes(value)), size_(sizeof(T)), is_null_(value == nullptr) {}

  template <class T>
  Values(const T* first, std::size_t count)
      : shape_(ShapeOf<T[1]>()),
        data_(Bytes(first)),
        size_(count * sizeof(T)),
        is_null_(first == nullptr && count != 0),
        is_run_(true) {
    shape_.extents[0] = count < UINT32_MAX ? static_cast<std::uint32_t>(count) : UINT32_MAX;
  }

 private:
  template <class T>
  static records::Member ShapeOf() {
    using Element = std::remove_cv_t<std::remove_all_extents_t<T>>;
    using records::Kind;
    records::Member shape{.size = sizeof(Element),
                          .dimensions = std::rank_v<T>,
                          .extents = {std::extent_v<T, 0>, std::extent_v<T, 1>, std::extent_v<T, 2>,
                                      std::extent_v<T, 3>}};
    if constexpr (std::is_class_v<Element> || std::is_union_v<Element>) {
      shape.kind = Kind::kRecord;
      shape.record = &records::RecordOf(static_cast<const Element*>(nullptr));
    } else if constexpr (std::is_enum_v<Element>) {
      shape.kind =
          std::is_unsigned_v<std::underlying_type_t<Element>> ? Kind::kUnsigned : Kind::kSigned;
    } else {
      static_assert(std::is_arithmetic_v<Element>);
      shape.kind = std::is_same_v<Element, bool>       ? Kind::kFlag
                   : std::is_floating_point_v<Element> ? Kind::kFloat
                   : std::is_unsigned_v<Element>       ? Kind::kUnsigned
                                                       : Kind::kSigned;
    }
    return shape;
  }
  // A copy writes only to the side that it is told to.
  static char* Bytes(const void* data) { return static_cast<char*>(const_cast<void*>(data)); }

  records::Member shape_;
  char* data_;
  std::size_t size_;
  bool is_null_;
  bool is_run_ = false;
};

// A record, a number, an array of either, or a pointer to one of these; a span; a text, which
// travels without a terminator.
class Source : public Values {
 public:
  template <class T>
  Source(const T& value) : Values(AddressOf(value)) {}
  template <class T, std::size_t kExtent>
  Source(std::span<T, kExtent> run) : Values(run.data(), run.size()) {}
  Source(std::string_view text) : Values(text.data(), text.size()) {}
  Source(const std::string& text) : Values(text.data(), text.size()) {}

 private:
  template <class T>
  static auto AddressOf(const T& value) {
    static_assert(!std::is_same_v<T, const char*> && !std::is_same_v<T, char*>,
                  "a text is a std::string_view");
    if constexpr (std::is_pointer_v<T>) {
      return value;
    } else {
      return &value;
    }
  }
};

// A pointer to a record, a number or an array of either; a span.
class Destination : public Values {
 public:
  template <class T>
  requires(!std::is_const_v<T>) Destination(T* const& value) : Values(value) {}
  template <class T, std::size_t kExtent>
  requires(!std::is_const_v<T>) Destination(std::span<T, kExtent> run)
      : Values(run.data(), run.size()) {}
  Destination(const records::Record& record, void* data) : Values(record, data) {}
};
