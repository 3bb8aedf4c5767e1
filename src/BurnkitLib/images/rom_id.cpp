#include "BurnkitLib/images/rom_id.h"

#include <algorithm>
#include <cstdlib>

#include "BurnkitLib/host/big_endian.h"
#include "BurnkitLib/host/byte_reader.h"
#include "BurnkitLib/host/host_info.h"
#include "BurnkitLib/host/trace.h"

namespace burnkit {
namespace {

using Bytes = std::span<const uint8_t>;
using Where = std::source_location;

constexpr size_t kNowhere = std::string_view::npos;
constexpr size_t kSearched = 1 << 20;  // where a header near the start may begin
constexpr size_t kLongestHeader = 352;
constexpr size_t kFlashEntry = 16;
constexpr std::string_view kOldIdentifier = "QBT_ROM_INFO_v";

std::string_view AsText(Bytes bytes) {
  return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

// The bytes from the identifier on; none without it.
Bytes Find(Bytes head, const char* identifier, size_t limit, Where where = Where::current()) {
  const size_t offset = AsText(head).find(identifier);
  if (offset < limit) return head.subspan(offset);
  FuncTrace(TraceKind::kWarning, where)
      .Print("identifier \"%s\" is not found in the front %zu bytes!", identifier, limit);
  return {};
}

// None when the image is shorter.
std::vector<uint8_t> Tail(const FileLoadUnit& image, uint64_t length) {
  std::vector<uint8_t> bytes;
  if (!ReadStretch(image, {image.length() - length, length}, &bytes)) bytes.clear();
  return bytes;
}

// How far before the image's end the older header begins: as a length in the last word says, or
// somewhere in the last 256 bytes. 0 without one.
uint64_t FindOldHeader(const FileLoadUnit& image) {
  const std::vector<uint8_t> tail = Tail(image, std::min<uint64_t>(image.length(), 256));
  const uint64_t told = uint64_t{ByteReader(tail).U32(tail.size() - 4)} + 4;
  std::vector<uint8_t> start;
  if (ReadStretch(image, {image.length() - told, kOldIdentifier.size()}, &start) &&
      AsText(start) == kOldIdentifier) {
    return told;
  }
  const size_t offset = AsText(tail).find(kOldIdentifier);
  return offset == kNowhere ? 0 : tail.size() - offset;
}

std::vector<std::string> EmiRegisterNames(uint32_t version) {
  std::vector<std::string> names;
  const auto add = [&](const char* group, std::string_view letters) {
    for (const char letter : letters) names.push_back(std::string("m_emi_") + group + '_' + letter);
  };
  if (version <= 2) {
    names = {"m_emi_con_l", "m_emi_con_i", "m_emi_con_i_ext", "m_emi_con_k"};
    add("gen", version == 1 ? "ab" : "abc");
    return names;
  }
  add("gen", "abcd");
  add("con", "ijklmn");
  if (version == 4) {
    add("del", "abcdefghij");
    add("arb", "abcdefghi");
  }
  return names;
}

}  // namespace

ROM_ID_Class::ROM_ID_Class(const FileLoadUnit& image) {
  std::vector<uint8_t> head;
  if (!ReadStretch(image, {0, std::min(image.length(), kSearched + kLongestHeader)}, &head)) return;
  if (!LoadID_New(image, head)) LoadID_Old(image);
  if (head.size() >= 92) LoadSecInfo(head);
  if (head.size() >= 136) LoadEMIInfo(head);
}

// "ACME_PCB01_QX2690.V1"
void ROM_ID_Class::SplitPlatformID() {
  const std::string& id = m_rom_platform_id;
  if (const size_t end = id.find("_PCB"); end != kNowhere) {
    m_rom_custom_name = ToUpper(id.substr(0, end));
  }
  size_t begin = id.find("_QX");
  if (begin == kNowhere) begin = id.find("_QY");
  if (const size_t end = id.find('.', begin); end != kNowhere) {
    m_rom_bbchip_name = ToUpper(id.substr(begin + 1, end - begin - 1));
  }
}

// False without both names. With them the chip may still be unknown.
bool ROM_ID_Class::FindChip() {
  const bool has_names = !m_rom_custom_name.empty() && !m_rom_bbchip_name.empty();
  if (has_names) m_bbchip_id = BBChipIDMap::FindByName(m_rom_bbchip_name);
  const bool is_known = m_bbchip_id.IsKnown();
  FuncTrace(is_known ? TraceKind::kDebug : TraceKind::kWarning)
      .Print(
          "%sm_rom_custom_name(\"%s\"), m_rom_bbchip_name(\"%s\"), m_rom_platform_id(\"%s\"), "
          "m_rom_project_id(\"%s\").",
          is_known    ? ""
          : has_names ? "no match any bbchip revision! "
                      : "custom_name or bbchip_name not found! ",
          m_rom_custom_name.c_str(), m_rom_bbchip_name.c_str(), m_rom_platform_id.c_str(),
          m_rom_project_id.c_str());
  return has_names;
}

void ROM_ID_Class::DumpFlashes() const {
  for (int index = 0; const auto& [key, fat] : m_FATInfoMap) {
    FuncTrace().Print(
        "FLASH[%d]: MANU_ID(0x%04X), DEV_CODE={ 0x%04X, 0x%04X, 0x%04X }, FAT_ADDR(0x%08X), "
        "FAT_LEN(0x%08X).",
        index++, key[0], key[1], key[2], key[3], fat.address, fat.length);
  }
}

bool ROM_ID_Class::LoadID_New(const FileLoadUnit& image, Bytes head) {
  constexpr size_t kFlashes = 212, kMarkedTail = 12;
  if (head.size() < 332) return false;
  const Bytes found = Find(head, "QBT_ROMINFO_v", kSearched);
  const int version = std::atoi(ByteReader(found).Text(13, 3).c_str());
  const size_t size = version == 4 ? 320 : version == 5 ? 332 : version == 6 ? 340 : kLongestHeader;
  if (found.size() < size) return false;

  if (AsText(Tail(image, kMarkedTail)).starts_with("QBT_BIN")) m_rom_tail_len = kMarkedTail;
  m_rom_info_ver = version;
  if (version > 7) {
    FuncTrace(TraceKind::kWarning)
        .Print("identifier \"QBT_ROMINFO_v%02d\" is not supported by this version of brom.dll!",
               version);
  }
  ByteReader record(found.first(size));
  if (version >= 4) {
    m_rom_platform_id = ToUpper(record.Text(16, 128));
    m_rom_project_id = ToUpper(record.Text(144, 64));
    SplitPlatformID();
    const size_t count = std::min<size_t>(record.U16(210), (size - kFlashes) / kFlashEntry);
    for (size_t i = 0; i < count; ++i) {
      ByteReader entry(record.Bytes(kFlashes + i * kFlashEntry, kFlashEntry));
      m_FATInfoMap.insert({{entry.U16(0), entry.U16(2), entry.U16(4), entry.U16(6)},
                           {entry.U32(8), entry.U32(12)}});
    }
    DumpFlashes();
  }
  if (version >= 5) m_rom_flags = record.U32(328);
  if (!FindChip() || !m_bbchip_id.IsKnown()) return false;
  m_rom_info = {head.size() - found.size(), size};
  return true;
}

void ROM_ID_Class::LoadID_Old(const FileLoadUnit& image) {
  constexpr uint64_t kBareTail = 128;  // just the two texts
  constexpr uint64_t kLongest = 17 + 128 + 64 + 1 + 127 * kFlashEntry;
  if (image.length() <= kBareTail) return;
  const uint64_t distance = FindOldHeader(image);
  std::vector<uint8_t> bytes;
  if (!ReadStretch(image, {image.length() - distance, std::min(distance, kLongest)}, &bytes))
    return;

  const ROM_ID_Class newer = *this;  // what the newer header has told, though not enough
  m_rom_custom_name.clear();
  m_rom_bbchip_name.clear();
  ByteReader header(bytes);
  const size_t platform_size = header.Text(14, 2) == "03" ? 128 : 64;
  m_rom_platform_id = header.Text(17, platform_size);
  m_rom_project_id = header.Text(17 + platform_size, 64);
  m_rom_tail_len = distance;
  if (!header.ok()) {
    const std::vector<uint8_t> texts = Tail(image, kBareTail);
    m_rom_platform_id = ByteReader(texts).Text(0, 64);
    m_rom_project_id = ByteReader(texts).Text(64, 64);
    m_rom_tail_len = kBareTail;
  }
  SplitPlatformID();
  if (!FindChip()) {  // then those bytes are code
    m_rom_tail_len = 0;
    if (newer.m_rom_info_ver != 0) *this = newer;
    return;
  }
  if (m_bbchip_id.IsKnown() && header.ok()) {
    LoadOldFlashes(std::span(bytes).subspan(17 + platform_size + 64));
  }
}

// A signed count, and entries that are big-endian.
void ROM_ID_Class::LoadOldFlashes(Bytes table) {
  ByteReader reader(table);
  const size_t count = reader.U8(0);
  const Bytes entries = reader.Bytes(1, count * kFlashEntry);
  if (!reader.ok() || count > 127) {
    FuncTrace(TraceKind::kWarning)
        .Print("FAT info incorrect! fat_info[%zu]:\n%s", table.size(),
               VelkTrace::HexDump(table.data(), table.size()).c_str());
    return;
  }
  for (size_t offset = 0; offset < entries.size(); offset += kFlashEntry) {
    const auto half = [&](size_t i) {
      return FromBigEndian<uint16_t>({entries[offset + 2 * i], entries[offset + 2 * i + 1]});
    };
    const auto word = [&](size_t i) { return uint32_t{half(i)} << 16 | half(i + 1); };
    m_FATInfoMap.insert({{half(0), half(1), half(2), half(3)}, {word(4), word(6)}});
  }
  if (m_FATInfoMap.size() == count) return DumpFlashes();
  FuncTrace(TraceKind::kError)
      .Print("fat_num(%zu) != m_FATInfoMap.size(%zu), clear map! ", count, m_FATInfoMap.size());
  m_FATInfoMap.clear();
}

void ROM_ID_Class::LoadSecInfo(Bytes head) {
  const Bytes found = Find(head, "QBT_SEC_INFO", 5120);
  SecInfo info{};
  if (found.size() < info.record.size()) return;
  ByteReader record(found);
  info.version = record.U32(16);
  if (info.version >= 5) {
    FuncTrace(TraceKind::kError)
        .Print("SEC_INFO v%02u is not supported by this version of brom.dll!", info.version);
    return;
  }
  constexpr uint64_t kLengths[] = {92, 72, 84, 88, 92};
  std::copy_n(found.begin(), info.record.size(), info.record.begin());
  info.head = {head.size() - found.size(), kLengths[info.version]};
  info.tail = {record.U32(80), info.head.length};
  m_sec_info = info;
}

void ROM_ID_Class::LoadEMIInfo(Bytes head) {
  ByteReader record(Find(head, "QBT_EMI_INFO", kSearched));
  EMIInfo info{record.U32(16), {}};
  if (!record.ok()) return;
  if (info.version < 1 || info.version > 4) {
    FuncTrace(TraceKind::kError)
        .Print("EMI_INFO v%02u is not supported by this version of brom.dll!", info.version);
    return;
  }
  const std::vector<std::string> names = EmiRegisterNames(info.version);
  for (size_t i = 0; i < names.size(); ++i) info.registers.push_back(record.U32(20 + 4 * i));
  if (!record.ok()) return;
  const FuncTrace trace;
  trace.Print("EMIInfo_v%02u_ST={", info.version);
  for (size_t i = 0; i < names.size(); ++i) {
    trace.Print("    %s(0x%08X)", names[i].c_str(), info.registers[i]);
  }
  trace.Print("}");
  m_emi_info = std::move(info);
}

}  // namespace burnkit
