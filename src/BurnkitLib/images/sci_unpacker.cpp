#include "BurnkitLib/images/sci_unpacker.h"

#include <algorithm>
#include <optional>

#include "BurnkitLib/host/byte_reader.h"
#include "BurnkitLib/host/trace.h"
#include "BurnkitLib/images/gfh.h"
#include "BurnkitLib/images/layout.h"

namespace burnkit {
namespace {

using Bytes = std::span<const uint8_t>;
using PTInfoMap = std::vector<SCI_PT_INFO_T>;

constexpr uint64_t kHeaderSize = 0x100000;  // the data follows
constexpr uint64_t kBlock = 512;
constexpr uint64_t kSuperTable = 0x2010;
constexpr uint32_t kMostSuperRecords = 1024;
constexpr uint64_t kContentSection = 0x80000;
constexpr uint64_t kFirstBootLoader = 0x100800;
constexpr uint64_t kFarthestBootLoader = 0x3FE00;  // from where its search begins

struct SuperRecord {
  uint32_t m_uPart_bgn_blk, m_uData_bgn_blk, m_uData_length_blk, m_uPartAttr;
};

struct ContentRecord {
  uint32_t m_cont_type;
  std::string m_cont_shortName;
  uint64_t address, size;  // 0: a super record tells
  int32_t sb_number;       // how many of those it has
};

struct Header {
  bool is_combo = false;
  uint32_t boot_loader_count = 0;  // the first contents
  uint32_t user_area_base = 0;     // a combo package counts its addresses from there
  std::vector<SuperRecord> supers;
  std::vector<ContentRecord> contents;
};

// Nothing marks a package as one.
STATUS_E Refuse(const std::string& why) {
  return RefuseLayout(S_DL_SCAT_INCORRECT_FORMAT, "This is no package, or a damaged one: " + why);
}

// False when the table has no end.
bool CSISuperPTInfoParse(ByteReader& bytes, Header* header) {
  for (uint64_t i = 0; i < kMostSuperRecords; ++i) {
    ByteReader record(bytes.Bytes(kSuperTable + 16 * i, 16));
    if (std::ranges::count(record.Bytes(0, 15), 0xFF) == 15) return true;
    header->supers.push_back({record.U32(0), record.U32(4), record.U32(8), record.U32(12)});
  }
  return false;
}

// False when the records leave the header.
bool CSIContentInfoParse(ByteReader& bytes, Header* header) {
  constexpr uint64_t kRecord = 0x140;
  header->boot_loader_count = bytes.U32(kContentSection + 0x30);
  header->user_area_base = bytes.U32(kContentSection + 0x34);
  const Bytes records = bytes.Bytes(kContentSection + bytes.U32(kContentSection + 0x2C),
                                    kRecord * bytes.U32(kContentSection + 0x28));
  for (size_t offset = 0; offset < records.size(); offset += kRecord) {
    ByteReader record(records.subspan(offset, kRecord));
    const ContentRecord& content = header->contents.emplace_back(
        ContentRecord{record.U32(0x0C), record.Text(0x100, 32), record.U64(0x120),
                      record.U64(0x128), static_cast<int32_t>(record.U32(0x134))});
    FuncTrace().Print("sci_content: m_cont_type(0x%x), m_file_name(%s), m_cont_shortName(%s).",
                      content.m_cont_type, record.Text(0x10, 240).c_str(),
                      content.m_cont_shortName.c_str());
  }
  return bytes.ok();
}

void AddRegion(const std::string& name, const SCI_PT_REGION_T& region, PTInfoMap* map) {
  const auto partition = std::ranges::find(*map, name, &SCI_PT_INFO_T::name);
  (partition == map->end() ? map->emplace_back(SCI_PT_INFO_T{name, {}}) : *partition)
      .regions.push_back(region);
}

// --- Boot loaders are found by their own headers.

std::optional<uint64_t> ScanBootLoaders(Bytes head, uint64_t start) {
  constexpr uint8_t kVersion = 1;
  for (uint64_t distance = 0; distance <= kFarthestBootLoader; distance += kBlock) {
    const Bytes header = ByteReader(head).Bytes(start + distance, GFHFileInfo::kSize);
    if (GFHFileInfo(header).m_is_file_info && header[3] == kVersion) return distance;
  }
  return std::nullopt;
}

STATUS_E CQBTBootLoaderPTInfoParse(Bytes head, const Header& header, PTInfoMap* map) {
  uint64_t position = kFirstBootLoader;
  size_t dsp_count = 0;
  bool has_preloader = false;
  for (uint32_t i = 0; i < header.boot_loader_count; ++i) {
    const std::optional<uint64_t> distance = ScanBootLoaders(head, position);
    if (!distance) {
      FuncTrace(TraceKind::kError).Print("Parse bootloaders (0x%x) failed.", i + 1);
      break;
    }
    const uint64_t offset = position + *distance;
    const GFHFileInfo info(head.subspan(offset));
    const bool is_preloader = info.m_file_type == kPreloaderFile;
    const size_t index = is_preloader ? 0 : ++dsp_count;
    if ((!is_preloader && info.m_file_type != kDspLoaderFile) || index >= header.contents.size()) {
      return Refuse("Undefined bootloader header!");
    }
    has_preloader |= is_preloader;
    const ContentRecord& content = header.contents[index];
    AddRegion(content.m_cont_shortName,
              {.m_cont_type = content.m_cont_type,
               .m_begin_addr = is_preloader ? *distance : content.address,
               .m_part_size = content.size,
               .m_file_offset = offset,
               .m_data_len = info.m_file_len,
               .m_part_attr = 1},
              map);
    position = offset + content.size;
  }
  return has_preloader || header.boot_loader_count == 0 ? S_DONE
                                                        : Refuse("Parse bootloader fails.");
}

// --- The other images have a content record, and most of them super records, too.

bool TakesSuperRecords(const ContentRecord& content) {
  const uint32_t type = content.m_cont_type;
  if (type == 7 || type == 10 || type == 11 || content.m_cont_shortName == "__NODL_PMT")
    return true;
  return type != 6 && content.m_cont_shortName.find("__NODL_") == std::string::npos;
}

// `super` may be null.
SCI_PT_REGION_T RegionOf(const Header& header, const ContentRecord& content,
                         const SuperRecord* super) {
  SCI_PT_REGION_T region{.m_cont_type = content.m_cont_type,
                         .m_begin_addr = content.address,
                         .m_part_size = content.size,
                         .m_sb_number = static_cast<uint32_t>(content.sb_number)};
  if (header.is_combo && !HasReservedMarker(content.address)) {
    region.m_begin_addr -= header.user_area_base;
  }
  const bool is_placed_by_record =
      content.address == 0 || content.m_cont_shortName == "__NODL_PMT" || content.m_cont_type == 7;
  if (!super || !is_placed_by_record) return region;
  region.m_begin_addr = super->m_uPart_bgn_blk * kBlock;
  if (super->m_uPartAttr == 0 && !header.is_combo) region.m_begin_addr += header.user_area_base;
  region.m_file_offset = kHeaderSize + super->m_uData_bgn_blk * kBlock;
  region.m_data_len = super->m_uData_length_blk * kBlock;
  region.m_part_attr = super->m_uPartAttr;
  if (content.size == 0) region.m_part_size = region.m_data_len;
  return region;
}

PTInfoMap GenerateQBTCommonImgPTInfoMap(const Header& header) {
  PTInfoMap map;
  size_t next_super = 1;  // the first belongs to no content
  for (const ContentRecord& content :
       std::span(header.contents).subspan(header.boot_loader_count)) {
    for (int32_t i = 0; i < std::max(content.sb_number, 1); ++i) {
      const bool has_supers = next_super < header.supers.size();
      const SuperRecord* const super =
          has_supers && TakesSuperRecords(content) ? &header.supers[next_super++] : nullptr;
      AddRegion(content.m_cont_shortName, RegionOf(header, content, super), &map);
      if (!super) break;  // further regions would all be this one
    }
  }
  return map;
}

}  // namespace

STATUS_E GeneratePTInfoMap(Bytes head, SCIContents* contents) {
  if (head.size() < kHeaderSize) return Refuse("it is shorter than its header");
  ByteReader bytes(head.first(kHeaderSize));
  Header header;
  header.is_combo = bytes.U32(4) == 0xFFFFFFFF;
  if (!CSISuperPTInfoParse(bytes, &header) || header.supers.empty()) {
    return Refuse("its super partition table is empty or has no end");
  }
  if (!CSIContentInfoParse(bytes, &header) || header.boot_loader_count > header.contents.size()) {
    return Refuse("its content records aren't all there");
  }
  FuncTrace().Print("Combo SCI: (%d), nSuperPTCnt(%zu).", header.is_combo, header.supers.size());

  *contents = {header.is_combo,
               bytes.Text(kContentSection + 0x38, 16),
               bytes.Text(kContentSection + 0x48, 256),
               {}};
  const STATUS_E result = CQBTBootLoaderPTInfoParse(head, header, &contents->partitions);
  if (result != S_DONE) return result;
  std::ranges::move(GenerateQBTCommonImgPTInfoMap(header),
                    std::back_inserter(contents->partitions));
  const size_t count = contents->partitions.size();
  return count == 0 || count > kMostPartitions ? Refuse("1 to 128 partitions are allowed") : S_DONE;
}

}  // namespace burnkit
