// Paths to members, as in "rx[2].level", and what is known of those that were used before.
#pragma once

#include <array>
#include <atomic>
#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

class CVelkDbParser;
struct DlDef;

// Why a path names nothing.
enum MemberPathError {
  kPathNoArgument = -1,
  kPathNoType = -2,        // a struct or the type of a member isn't in the database,
  kPathNotAggregate = -3,  // or is neither struct nor union
  kPathMalformed = -4,
  kPathNoMember = -5,     // also for more indices than dimensions
  kPathIndexNeeded = -6,  // a path can't go on behind a whole array
  kPathIndexOutOfRange = -7,
};

// What a path names: a member, or one element or row of an array.
struct DlMember {
  const DlDef* def = nullptr;
  std::uint32_t type = 0;                    // the type word, with typedefs followed
  int tag = -1;                              // the QBTtype that holds an element; -1 when none does
  std::int32_t size = 0;                     // with all elements that the path leaves open
  std::int32_t element_size = 0;             // 0 when an array has no elements
  std::span<const std::int32_t> dimensions;  // those that the path leaves open
};

// A path taken apart. Its key is the same for all elements of an array.
class MemberPath {
 public:
  static constexpr std::size_t kMostText = 1024;
  static constexpr std::size_t kMostIndices = 32;

  // False for a path that names nothing: an index is a number in brackets.
  bool Parse(std::string_view struct_name, std::string_view path);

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

struct ResolvedMemberPath {
  // The offset for the path's indices; below 0 when one is out of range.
  int OffsetOf(std::span<const std::int32_t> indices) const;

  struct Index {
    std::int32_t extent;
    std::int32_t stride;
  };
  std::string key;
  DlMember member;
  std::int32_t offset = 0;     // of the first element
  std::vector<Index> indices;  // one for each in the path
  const ResolvedMemberPath* next = nullptr;
};

// Walks the definitions along a path. 0, or why it leads nowhere.
int ResolveMemberPath(const CVelkDbParser& database, std::string_view key,
                      ResolvedMemberPath* resolved);

// The resolved paths of a database. It only grows, and readers never wait.
class MemberPathTable {
 public:
  MemberPathTable() = default;
  ~MemberPathTable();
  MemberPathTable(const MemberPathTable&) = delete;
  MemberPathTable& operator=(const MemberPathTable&) = delete;

  const ResolvedMemberPath* Find(std::string_view key) const;
  const ResolvedMemberPath* Add(ResolvedMemberPath path);

 private:
  using Bucket = std::atomic<const ResolvedMemberPath*>;
  static std::size_t BucketOf(std::string_view key);

  static constexpr std::size_t kBuckets = 4096;
  std::vector<Bucket> buckets_ = std::vector<Bucket>(kBuckets);
};
