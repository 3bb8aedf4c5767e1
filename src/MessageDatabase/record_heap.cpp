#include "MessageDatabase/record_heap.h"

#include <algorithm>
#include <cstring>
#include <utility>

#include "MessageDatabase/compression.h"

namespace edb {
namespace {

enum PageKind : std::uint32_t { kHeader = 1, kDirectory = 2, kData = 3 };

struct PagePrefix {
  std::uint16_t index;
  std::uint16_t link = 0xFFFF;
  std::uint32_t kind;
};
struct HeaderPage {
  PagePrefix prefix = {0, 0xFFFF, kHeader};
  std::uint32_t records;
  std::uint32_t one = 1;
  std::int32_t directory = 1;
  std::uint32_t directory_capacity;
};
struct DirectoryPage {
  PagePrefix prefix = {1, 0xFFFF, kDirectory};
  std::int32_t next = -1;
  std::uint32_t count;
};
struct DirectoryEntry {
  std::uint32_t position;
  std::uint32_t page;
  std::uint32_t free;
};
struct DataPage {
  PagePrefix prefix;
  std::uint32_t slots;
  std::uint32_t end;  // of the records
  std::int32_t free;
  std::uint32_t header = 0;
  std::uint32_t directory = 1;
  std::int32_t entry;
};
struct Slot {
  std::int32_t offset;  // negative for deleted records
  std::int32_t length;
};
static_assert(sizeof(HeaderPage) == 24 && sizeof(DirectoryPage) == 16 && sizeof(DataPage) == 32);

constexpr std::size_t kFirstDataPage = 2;
constexpr std::uint16_t kMoved = 0xFFFE;

std::size_t SlotPosition(std::size_t page_size, std::size_t slot) {
  return page_size - sizeof(Slot) * (slot + 1);
}

template <class T>
T Load(std::string_view bytes, std::size_t position) {
  T value;
  std::memcpy(&value, bytes.data() + position, sizeof(T));
  return value;
}

template <class T>
void Store(std::string& bytes, std::size_t position, const T& value) {
  std::memcpy(bytes.data() + position, &value, sizeof(T));
}

}  // namespace

std::optional<std::string_view> HeapReader::Take(RecordHandle handle) {
  auto record = At(handle.page, handle.slot);
  if (record) {
    if (const auto moved = MovedTo(*record)) record = At(moved->page, moved->slot);
  }
  if (!record || record->size() + sizeof(Slot) > left_) return std::nullopt;
  left_ -= record->size() + sizeof(Slot);
  return record;
}

std::size_t HeapReader::SlotCount(std::size_t page) const {
  if (page >= bytes_.size() / page_size_) return 0;
  const auto head = Load<DataPage>(bytes_, page * page_size_);
  if (head.prefix.kind != kData) return 0;
  return std::min<std::size_t>(head.slots, (page_size_ - sizeof(DataPage)) / sizeof(Slot));
}

std::optional<std::string_view> HeapReader::At(std::size_t page, std::size_t slot) const {
  if (slot >= SlotCount(page)) return std::nullopt;
  const std::string_view bytes = bytes_.substr(page * page_size_, page_size_);
  const auto [offset, length] = Load<Slot>(bytes, SlotPosition(page_size_, slot));
  const bool lies_inside = offset >= static_cast<std::int32_t>(sizeof(DataPage)) && length >= 0 &&
                           std::int64_t{offset} + length <= static_cast<std::int64_t>(page_size_);
  if (!lies_inside) return std::nullopt;
  return bytes.substr(offset, length);
}

std::optional<RecordHandle> HeapReader::MovedTo(std::string_view record) {
  if (record.size() != 6 || Load<std::uint16_t>(record, 0) != kMoved) return std::nullopt;
  return Load<RecordHandle>(record, 2);
}

std::optional<RecordHandle> HeapWriter::Add(std::string_view record) {
  const std::size_t needed = record.size() + sizeof(Slot);
  if (needed >= page_size_ - sizeof(DataPage) || bytes_.size() > kMaxInflatedSize) {
    return std::nullopt;
  }
  if (bytes_.empty() || needed >= Free() || slots_ == RecordHandle::kNone) AddPage();
  const std::size_t page = bytes_.size() - page_size_;
  Store(bytes_, page + SlotPosition(page_size_, slots_),
        Slot{static_cast<std::int32_t>(end_), static_cast<std::int32_t>(record.size())});
  record.copy(bytes_.data() + page + end_, record.size());
  end_ += static_cast<std::uint32_t>(record.size());
  ++records_;
  return RecordHandle{static_cast<std::uint16_t>(page / page_size_),
                      static_cast<std::uint16_t>(slots_++)};
}

std::uint32_t HeapWriter::Free() const {
  return static_cast<std::uint32_t>(page_size_ - slots_ * sizeof(Slot) - end_);
}

void HeapWriter::AddPage() {
  if (bytes_.empty()) {
    bytes_.reserve((kFirstDataPage + 1) * page_size_);
    bytes_.resize(kFirstDataPage * page_size_);
  } else {
    FinishPage();
  }
  bytes_.resize(bytes_.size() + page_size_);
  slots_ = 0;
  end_ = sizeof(DataPage);
}

void HeapWriter::FinishPage() {
  const std::size_t page = bytes_.size() / page_size_ - 1;
  const std::size_t entry = page - kFirstDataPage;
  Store(bytes_, page * page_size_,
        DataPage{.prefix = {static_cast<std::uint16_t>(page), 0xFFFF, kData},
                 .slots = slots_,
                 .end = end_,
                 .free = static_cast<std::int32_t>(Free()),
                 .entry = static_cast<std::int32_t>(entry)});
  Store(
      bytes_, page_size_ + sizeof(DirectoryPage) + entry * sizeof(DirectoryEntry),
      DirectoryEntry{static_cast<std::uint32_t>(entry), static_cast<std::uint32_t>(page), Free()});
}

std::string HeapWriter::Finish() && {
  if (bytes_.empty()) return {};
  FinishPage();
  const std::size_t pages = bytes_.size() / page_size_;
  Store(bytes_, 0,
        HeaderPage{.records = records_,
                   .directory_capacity = static_cast<std::uint32_t>(
                       (page_size_ - sizeof(HeaderPage)) / sizeof(DirectoryEntry))});
  Store(bytes_, page_size_,
        DirectoryPage{.count = static_cast<std::uint32_t>(pages - kFirstDataPage)});
  return std::move(bytes_);
}

}  // namespace edb
