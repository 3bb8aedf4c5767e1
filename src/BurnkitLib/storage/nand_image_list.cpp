// What the agent is told before the images for a NAND come.
#include <algorithm>

#include "BurnkitLib/agent/agent_exchange.h"
#include "BurnkitLib/agent/command_codes.h"
#include "BurnkitLib/crypto/cipher_header.h"
#include "BurnkitLib/host/chip_types.h"
#include "BurnkitLib/images/signed_image.h"
#include "BurnkitLib/storage/nand_download.h"
#include "System/text.h"

namespace burnkit {
namespace {

constexpr uint32_t kWithLongAddresses[] = {QX3390, QX3190, QX3200, QX3400, QX3410, QX3370, QX3250};
constexpr uint32_t kWithNandArch[] = {QX2590, QX3230, QX3390, QX3190, QX3200,
                                      QX3400, QX3410, QX3370, QX2650, QX3250};

bool IsFor(std::span<const uint32_t> chips, const Layout& layout) {
  return std::ranges::count(chips, layout.m_bbchip_type) != 0;
}

bool IsListed(const RomFile& rom) { return rom.m_rom_type != SV5_BL_BIN; }

// What a cipher hides shows when the image is sent.
bool HasWholePages(const RomFile& rom, uint32_t page_size) {
  return rom.m_rom_type != YAFFS_IMG || page_size == 0 ||
         FirstWord(rom.m_flu) == CipherHeader::kMagic ||
         WithoutSecurityData(rom.m_flu).length() % (page_size + SpareSize(page_size)) == 0;
}

void SendAddress(AgentExchange& x, STATUS_E step, const Layout& layout, uint64_t address) {
  if (IsFor(kWithLongAddresses, layout)) return x.Write64(step, address);
  x.Write32(step, static_cast<uint32_t>(address));
}

// It has five step numbers.
void SendRegion(AgentExchange& x, STATUS_E step, const Layout& layout, const char* name,
                const Stretch& region) {
  const uint64_t end = region.offset + region.length - 1;
  FuncTrace().Print("%s BEGIN_ADDR(0x%08lX), END_ADDR(0x%08lX).", name, region.offset, end);
  SendAddress(x, step, layout, region.offset);
  SendAddress(x, step + 1, layout, end);
  x.Permission(step + 3, step + 4);
}

void SendImageRecord(AgentExchange& x, const Layout& layout, size_t index) {
  const RomFile& rom = layout.m_rom_list[index];
  FuncTrace().Print(
      "Image[%zu]: m_enable(%d), BEGIN_ADDR(0x%016lX), END_ADDR(0x%016lX), PART_LEN(0x%016lX), "
      "rom.m_rom_type(0x%08X), rom.m_nand_arch=%u",
      index, rom.m_enable, rom.m_begin_addr, rom.m_end_addr, rom.m_partition_size, rom.m_rom_type,
      rom.m_download_type);
  char name[16] = {};
  rom.m_name.copy(name, sizeof(name));
  x.Write8(19, rom.m_enable);
  SendAddress(x, 20, layout, rom.m_begin_addr);
  SendAddress(x, 21, layout, rom.m_end_addr);
  SendAddress(x, 22, layout, 0);  // no largest size
  x.Write64(22, rom.m_partition_size);
  x.Write32(23, rom.m_rom_type);
  if (IsFor(kWithNandArch, layout)) x.Write32(24, rom.m_download_type);
  x.Write(31, name, sizeof(name));
  x.Permission(25, 26);
}

}  // namespace

STATUS_E CheckNandImages(const Layout& layout, uint32_t page_size) {
  for (const size_t index : layout.FlashImages()) {
    const RomFile& rom = layout.m_rom_list[index];
    if (!IsFor(kWithLongAddresses, layout) &&
        std::max(rom.m_begin_addr, rom.m_end_addr) > UINT32_MAX) {
      return RefuseRom(S_NOT_ENOUGH_STORAGE_SPACE, rom,
                       "this chip's agent writes nothing above 4 GiB.");
    }
    // The partitions of the other forms go by their names, and many have no type.
    if (layout.m_layout_file_type == LAYOUT_CONFIG_FILE && rom.m_rom_type == UNKNOWN_ROM) {
      return RefuseRom(S_DL_SCAT_INCORRECT_FORMAT, rom, "the type of its image is unknown.");
    }
    if (!HasWholePages(rom, page_size)) {
      return RefuseRom(S_BK_NAND_READLEN_NOT_PAGE_ALIGNMENT, rom,
                       sys::Format("a YAFFS image for this NAND has pages of %u and %u bytes.",
                                   page_size, SpareSize(page_size)));
    }
  }
  return S_DONE;
}

STATUS_E CMD_NAND_SetupImageList(DA_cmd& da, const Layout& layout) {
  const std::vector<RomFile>& roms = layout.m_rom_list;
  if (std::ranges::none_of(roms, &RomFile::m_enable)) {
    FuncTrace(TraceKind::kError).Print("invalid arguments! MEM_BLOCK_COUNT(%zu).", roms.size());
    return 1;
  }
  const uint8_t count = static_cast<uint8_t>(std::ranges::count_if(roms, IsListed));
  const uint8_t enabled = static_cast<uint8_t>(layout.FlashImages().size());
  FuncTrace().Print(
      "send DA_NAND_IMAGE_LIST_CMD(0x%02X). send IMAGE_LIST_IMAGE_COUNT(0x%02X). send "
      "IMAGE_LIST_ENABLE_COUNT(0x%02X).",
      DA_NAND_IMAGE_LIST_CMD, count, enabled);
  AgentExchange x(da);
  x.Write8(2, DA_NAND_IMAGE_LIST_CMD);
  for (int i = 0; i < 3; ++i) x.Write8(3, NACK);  // none of the features MBA, MBA_Partial and FOTA
  x.Write8(8, count);
  x.Write8(8, enabled);
  if (const auto& info = layout.m_rom_id.m_sec_info) {
    SendRegion(x, 9, layout, "Head SEC_INFO", info->head);
    SendRegion(x, 14, layout, "Tail SEC_INFO", info->tail);
  }
  SendRegion(x, 9, layout, "ROM_INFO", layout.m_rom_id.m_rom_info);
  for (size_t i = 0; i < roms.size() && x.ok(); ++i) {
    if (IsListed(roms[i])) SendImageRecord(x, layout, i);
  }
  return x.result();
}

}  // namespace burnkit
