// The paged heaps in which chunked databases keep their records.
//
// A heap is a list of pages of one size: a header page, directory pages and data pages. A data page
// holds records from its front on and, from its end on, a slot {offset, length} for each. A handle
// names a record by page and slot.
#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace edb {

inline constexpr std::size_t kHeapPageSize = 0x20000;

struct RecordHandle {
  static constexpr std::uint16_t kNone = 0xFFFF;
  std::uint16_t page = kNone;
  std::uint16_t slot = 0;

  // A writer that had no room for a record has left the slot empty.
  bool NamesNothing() const { return page == kNone || slot == kNone; }
};

class HeapReader {
 public:
  // The bytes must outlive the reader and the records that it hands out.
  explicit HeapReader(std::string_view bytes = {}, std::size_t page_size = kHeapPageSize)
      : bytes_(bytes), page_size_(page_size), left_(bytes.size()) {}

  // Nothing when there is no such record. Each record of a sound heap belongs to one other, so
  // nobody takes more than the heap's size altogether: damage can't make a small file a huge
  // database.
  std::optional<std::string_view> Take(RecordHandle handle);

  // Calls `function` with every record, in the order in which they were added.
  template <class Function>
  void ForEach(Function function) const {
    // Directory pages list the data pages, in the order in which these lie in the heap.
    for (std::size_t page = 0; page < bytes_.size() / page_size_; ++page) {
      const std::size_t count = SlotCount(page);
      for (std::size_t slot = 0; slot < count; ++slot) {
        const auto record = At(page, slot);
        if (record && !MovedTo(*record)) function(*record);
      }
    }
  }

 private:
  std::size_t SlotCount(std::size_t page) const;  // 0 for all but data pages
  std::optional<std::string_view> At(std::size_t page, std::size_t slot) const;
  // Where a record went that has outgrown its place.
  static std::optional<RecordHandle> MovedTo(std::string_view record);

  std::string_view bytes_;
  std::size_t page_size_;
  std::size_t left_;
};

class HeapWriter {
 public:
  explicit HeapWriter(std::size_t page_size = kHeapPageSize) : page_size_(page_size) {}

  // Nothing when the record is too large for a page, or the heap for a database.
  std::optional<RecordHandle> Add(std::string_view record);

  // Whole pages; none when there are no records.
  std::string Finish() &&;

 private:
  std::uint32_t Free() const;  // bytes in the last page, for a record and its slot
  void AddPage();
  void FinishPage();

  std::size_t page_size_;
  std::string bytes_;
  std::uint32_t records_ = 0;
  // Of the last page.
  std::uint32_t slots_ = 0;
  std::uint32_t end_ = 0;
};

}  // namespace edb
