#include "BurnkitLib/storage/partition_records.h"

#include "BurnkitLib/host/copy_text.h"

namespace burnkit {
namespace {

template <size_t size>
std::string_view NameIn(const char (&field)[size]) {
  const std::string_view name(field, size);
  return name.substr(0, name.find('\0'));
}

}  // namespace

PART_INFO ToPartInfo(const PMT_PART_INFO& record) {
  PART_INFO info{{}, record.offset, record.size, static_cast<uint16_t>(record.partID), {}};
  CopyText(NameIn(record.name), info.name);
  return info;
}

PART_INFO ToPartInfo(const PART_INFO& record) { return ToPartInfo(ToPmtPartInfo(record)); }

PMT_PART_INFO ToPmtPartInfo(const PART_INFO& info) {
  PMT_PART_INFO record{{}, info.length, info.part_id, info.begin_addr, 0};
  CopyText(NameIn(info.name), record.name);
  return record;
}

}  // namespace burnkit
