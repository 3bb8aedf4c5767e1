// What is known of the members that were asked for by a path such as "rx[2].level".
#pragma once

#include <array>
#include <atomic>
#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "MessageDatabase/type_environment.h"

// What a path names: a member, or one element or row of an array.
struct DlMember {
  edb::Declaration declaration;   // without the dimensions that the path indexes
  std::uint32_t type = 0;         // the type word, with typedefs followed
  int tag = -1;                   // the QBTtype that holds an element; -1 when none does
  std::int32_t element_size = 0;  // 0 when an array has no elements
  std::string type_name;          // "UCHAR", or the name of an enum, struct, union or typedef
};

// A path taken apart. Its key is the same for all elements of an array.
class MemberPath {
 public:
  static constexpr std::size_t kMostText = 1024;
  static constexpr std::size_t kMostIndices = 32;

  // False when an index isn't a number in brackets, or for more text or indices than any path has.
  bool Parse(std::string_view struct_name, std::string_view path, bool index_may_be_empty);

  std::string_view key() const { return {text_.data(), length_}; }
  std::span<const std::int32_t> indices() const { return {indices_.data(), index_count_}; }

 private:
  bool Append(std::string_view text);

  // No initial values: these are written before they are read, on every access to a member.
  std::array<char, kMostText> text_;
  std::array<std::int32_t, kMostIndices> indices_;
  std::size_t length_;
  std::size_t index_count_;
};

struct ResolvedMember {
  // -1 when an index is out of range.
  int OffsetOf(std::span<const std::int32_t> values) const;

  struct Index {
    std::int32_t extent;
    std::int32_t stride;
  };
  std::string key;
  DlMember member;
  std::int32_t offset = 0;     // of the first element
  std::vector<Index> indices;  // one for each in the path
  const ResolvedMember* next = nullptr;
};

// False when the key's path leads nowhere.
bool ResolveMember(const edb::TypeEnvironment& types, std::string_view key,
                   ResolvedMember* resolved);

// The members of a database by their keys. It only grows, and readers never wait.
class MemberTable {
 public:
  MemberTable() = default;
  ~MemberTable();
  MemberTable(const MemberTable&) = delete;
  MemberTable& operator=(const MemberTable&) = delete;

  const ResolvedMember* Find(std::string_view key) const;
  const ResolvedMember* Add(ResolvedMember member);

 private:
  using Bucket = std::atomic<const ResolvedMember*>;
  static std::size_t BucketOf(std::string_view key);

  static constexpr std::size_t kBuckets = 4096;
  std::vector<Bucket> buckets_ = std::vector<Bucket>(kBuckets);
};
