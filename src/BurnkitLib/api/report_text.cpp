#include "BurnkitLib/api/report_text.h"

#include <algorithm>
#include <array>
#include <cinttypes>
#include <span>
#include <string>

#include "BurnkitLib/host/copy_text.h"
#include "BurnkitLib/host/export.h"
#include "System/text.h"
#include "burnkit/enums.h"

namespace burnkit {
namespace {

using sys::Format;

constexpr char kRule[] =
    "----------------------------------------"
    "----------------------------------------\n";

// Sizes are told in bits.
std::string StorageSize(uint64_t bytes) {
  const unsigned long long bits = bytes * 8;
  return bits >= 1u << 30 ? Format("%lluGb", bits >> 30) : Format("%lluMb", bits >> 20);
}
std::string RamSize(uint64_t bytes) {
  const unsigned long long bits = bytes * 8;
  return bits >= 1u << 20 ? Format("%lluMb", bits >> 20) : Format("%lluKb", bits >> 10);
}

std::string Detection(const char* what, STATUS_E status) {
  return Format(" %s_DETECTION: \"%s\"(%d)\n", what, StatusToString(status), status) + kRule;
}

// --- Cards and chips that carry an identification of 16 bytes

struct Vendor {
  uint8_t id;
  const char* name;
};
constexpr Vendor kEMMCVendors[] = {
    {0x90, "HYNIX"},  {0x15, "SAMSUNG"}, {0xFE, "MICRON"}, {0x45, "SANDISK"},
    {0x11, "TOSIBA"}, {0x70, "KSI"},     {0x32, "PHISON"}, {0x33, "ST"},
};
constexpr Vendor kSDVendors[] = {
    {0x90, "HYNIX"}, {0x15, "SAMSUNG"}, {0x03, "SANDISK"}, {0x88, "FORESEE"}};

uint8_t CidByte(const uint32_t (&cid)[4], int index) {
  return static_cast<uint8_t>(cid[index / 4] >> index % 4 * 8);
}

std::string CidText(const uint32_t (&cid)[4]) {
  std::string text;
  for (int i = 0; i < 16; ++i) text += Format("%02X", CidByte(cid, i));
  return text;
}

const char* FindVendor(std::span<const Vendor> vendors, const uint32_t (&cid)[4]) {
  const auto vendor = std::ranges::find(vendors, CidByte(cid, 0), &Vendor::id);
  return vendor == vendors.end() ? nullptr : vendor->name;
}

std::string EMMCName(const DA_REPORT& report) {
  const char* const vendor = FindVendor(kEMMCVendors, report.m_emmc_cid);
  if (!vendor) return "UNKNOWN_EMMC_DEVICE";
  unsigned long long product = 0;
  for (int i = 3; i <= 8; ++i) product = product << 8 | CidByte(report.m_emmc_cid, i);
  return Format("%s 0x%llx", vendor, product);
}

std::string SDName(const DA_REPORT& report) {
  const char* const vendor = FindVendor(kSDVendors, report.m_sdmmc_cid);
  return vendor ? vendor : "UNKNOWN_SDMMC_DEVICE";
}

struct EMMCPart {
  const char* name;
  uint64_t size;
};

// All but the user area.
std::array<EMMCPart, 7> SmallParts(const DA_REPORT& report) {
  return {{{"BOOT1", report.m_emmc_boot1_size},
           {"BOOT2", report.m_emmc_boot2_size},
           {"RPMB", report.m_emmc_rpmb_size},
           {"GP1", report.m_emmc_gp1_size},
           {"GP2", report.m_emmc_gp2_size},
           {"GP3", report.m_emmc_gp3_size},
           {"GP4", report.m_emmc_gp4_size}}};
}

// A report that a caller has set may count more than it holds.
std::span<const uint16_t> NandIds(const DA_REPORT& report) {
  const std::span<const uint16_t> ids = report.m_nand_flash_dev_code;
  return ids.first(std::min<size_t>(report.m_nand_flash_id_count, ids.size()));
}

// --- The storage: a name for the summary, and a section of the details

struct StorageText {
  std::string summary, details;
};

std::string Summary(const DA_REPORT& report, const char* kind, uint64_t size,
                    const std::string& name) {
  return Format("%s: (%s+%s) %s ", kind, StorageSize(size).c_str(),
                RamSize(report.m_ext_ram_size).c_str(), name.c_str());
}

StorageText DescribeEMMC(const DA_REPORT& report) {
  std::string details = Detection("EMMC", report.m_emmc_ret) +
                        Format(" EMMC_PRODUCT_NAME: \"%s\"\n EMMC_ID: 0x%s \n",
                               EMMCName(report).c_str(), CidText(report.m_emmc_cid).c_str());
  const unsigned long long user_size = report.m_emmc_ua_size;
  uint64_t total = user_size;
  for (const auto& [name, size] : SmallParts(report)) {
    const uint32_t low = static_cast<uint32_t>(size);
    details += Format(" EMMC_%s_SIZE: \tSize = 0x%08X(%uMB)\n", name, low, low >> 20);
    total += size;
  }
  details += Format(" EMMC_USER_SIZE: \tSize = 0x%016llX(%lluGB)\n\n", user_size, user_size >> 30);
  return {Summary(report, "EMMC", total, EMMCName(report)), details};
}

StorageText DescribeNAND(const DA_REPORT& report) {
  const unsigned long long size = report.m_nand_flash_size;
  const char* const name = GetNandFlashNameByTypeId(report.m_nand_flash_id);
  std::string details =
      Detection("NAND", report.m_nand_ret) +
      Format(
          " NAND_PART_NUMBER: \"%s\"\n NAND_CHIP-SEL: \"NFI-CS%u\"\n NAND_SIZE: %s (0x%016llX)\n",
          name, report.m_nand_chip_select, StorageSize(size).c_str(), size) +
      Format(" NAND_INFO: (%u+%u), %u pages/block, %u bits I/O, %u addr cycles\n\n",
             report.m_nand_pagesize, report.m_nand_sparesize, report.m_nand_pages_per_block,
             report.m_nand_io_interface, report.m_nand_addr_cycle) +
      Format("NAND ID Count: %u\nNAND_ID: ", report.m_nand_flash_id_count);
  for (const uint16_t id : NandIds(report)) details += Format("0x%04X ", id);
  return {Summary(report, "NAND", size, name), details};
}

StorageText DescribeNOR(const DA_REPORT& report) {
  const char* const name = GetNorFlashNameByTypeId(report.m_nor_flash_id);
  return {Summary(report, "NOR", report.m_nor_flash_size, name),
          Detection("NOR", report.m_nor_ret) +
              Format(" NOR_ID: \"%s\"\n NOR_ID: 0x%04X, 0x%04X, 0x%04X, 0x%04X\n", name,
                     report.m_nor_flash_dev_code_1, report.m_nor_flash_dev_code_2,
                     report.m_nor_flash_dev_code_3, report.m_nor_flash_dev_code_4) +
              Format(" NOR_CHIP-SEL: \"%s\"\n NOR_SIZE: %s (0x%08X)\n\n",
                     HWChipSelectToString(report.m_nor_chip_select[0]),
                     StorageSize(report.m_nor_flash_size).c_str(), report.m_nor_flash_size)};
}

StorageText DescribeSD(const DA_REPORT& report) {
  const unsigned long long size = report.m_sdmmc_ua_size;
  return {Summary(report, "SDMMC", size, SDName(report)),
          Detection("SDMMC", report.m_sdmmc_ret) +
              Format(" SDMMC_PRODUCT_NAME: \"%s\"\n SDMMC_ID: 0x%s \n SDMMC_USER_SIZE: %s "
                     "(0x%016llX)\n\n",
                     SDName(report).c_str(), CidText(report.m_sdmmc_cid).c_str(),
                     StorageSize(size).c_str(), size)};
}

StorageText DescribeUnknown(const DA_REPORT&) { return {"Unknown Device", "Unknown Device"}; }

// --- The storage in the log

void DumpTagged(const std::string& text) {
  VelkTrace(TraceKind::kDebug).Print("[DEVICE INFO]: %s", text.c_str());
}

const char* VendorName(std::span<const Vendor> vendors, const uint32_t (&cid)[4]) {
  const char* const vendor = FindVendor(vendors, cid);
  return vendor ? vendor : "UNKNOWN_EMMC_DEVICE";
}

void DumpEMMC(const DA_REPORT& report) {
  std::string row = VendorName(kEMMCVendors, report.m_emmc_cid);
  uint64_t total = report.m_emmc_ua_size;
  for (const auto& [name, size] : SmallParts(report)) {
    FuncTrace().Print("m_emmc_%s_size(0x%" PRIX64 ").", sys::FoldCase(name).c_str(), size);
    row += Format(" %" PRIu64, size >> 10);
    total += size;
  }
  FuncTrace().Print("m_emmc_ua_size(0x%016" PRIX64 ").", report.m_emmc_ua_size);
  FuncTrace().Print("total_size(0x%016" PRIX64 ").", total);
  DumpTagged("ID(0x" + CidText(report.m_emmc_cid) + ").");
  DumpTagged(
      "Vendor, Boot1(KB), Boot2(KB), RPMB(KB), GP1(KB), GP2(KB), GP3(KB), GP4(KB), User(KB), "
      "TotalSize(MB).");
  DumpTagged(row + Format(" %" PRIu64 " %" PRIu64 ".", report.m_emmc_ua_size >> 10, total >> 20));
  std::string version;
  for (const uint8_t byte : report.m_emmc_fwver) version += Format("%02X", byte);
  DumpTagged("emmc fw version(0x" + version + ").");
}

void DumpNAND(const DA_REPORT& report) {
  DumpTagged("NAND ID: 1st, 2ed, 3rd, 4th, 5th.");
  for (const uint16_t id : NandIds(report)) FuncTrace().Print("0x%04X ", id);
  DumpTagged("TotalSize(MB), BlockSize(KB), PageSize(B)");
  DumpTagged(Format("%" PRIu64 " %u %u", report.m_nand_flash_size >> 20,
                    uint32_t{report.m_nand_pagesize} * report.m_nand_pages_per_block >> 10,
                    report.m_nand_pagesize));
}

void DumpSD(const DA_REPORT& report) {
  DumpTagged("ID(0x" + CidText(report.m_sdmmc_cid) + ").");
  DumpTagged("Vendor, TotalSize(MB).");
  DumpTagged(Format("%s %" PRIu64 ".", VendorName(kSDVendors, report.m_sdmmc_cid),
                    report.m_sdmmc_ua_size >> 20));
}

// --- The whole report

struct DeviceCheck {
  StorageText (*Describe)(const DA_REPORT& report);
  void (*Dump)(const DA_REPORT& report) = nullptr;
};

// For the first storage that the agent found.
DeviceCheck CreateDevice(const DA_REPORT& report) {
  if (report.m_emmc_ret == S_DONE) return {DescribeEMMC, DumpEMMC};
  if (report.m_nand_ret == S_DONE) return {DescribeNAND, DumpNAND};
  if (report.m_nor_ret == S_DONE) return {DescribeNOR};
  if (report.m_sdmmc_ret == S_DONE) return {DescribeSD, DumpSD};
  FuncTrace(TraceKind::kError).Print("Error device type!");
  return {DescribeUnknown};
}

std::string Details(const DA_REPORT& report, const std::string& storage) {
  const char* const ram_type = report.m_ext_ram_type == HW_RAM_SRAM   ? "SRAM"
                               : report.m_ext_ram_type == HW_RAM_DRAM ? "DRAM"
                                                                      : "Unknown";
  return Format(" BBCHIP: \"%.*s\", %s\n CODE(0x%04X), VER(0x%04X), SW(0x%04X)\n",
                int{sizeof(report.m_bbchip_name)}, report.m_bbchip_name,
                ExtClockToName(report.m_ext_clock), report.m_bbchip_hw_code, report.m_bbchip_hw_ver,
                report.m_bbchip_sw_ver) +
         kRule + '\n' + storage + Detection("EXT_RAM", report.m_ext_ram_ret) +
         Format(
             " EXT_RAM_TYPE: \"%s\"\n EXT_RAM_CHIP-SEL: \"%s\"\n EXT_RAM_SIZE: %s (0x%08llX)\n\n",
             ram_type, HWChipSelectToString(report.m_ext_ram_chip_select),
             RamSize(report.m_ext_ram_size).c_str(),
             static_cast<unsigned long long>(report.m_ext_ram_size)) +
         Detection("INT_SRAM", report.m_int_sram_ret) +
         Format(" INT_SRAM_SIZE: %s (0x%08X)", RamSize(report.m_int_sram_size).c_str(),
                report.m_int_sram_size);
}

}  // namespace

void DumpDevice(const DA_REPORT& report) {
  if (!BromDebug::Library().IsOn()) return;
  if (const auto dump = CreateDevice(report).Dump) dump(report);
}

}  // namespace burnkit

STATUS_E ConvertDAReportToString(const DA_REPORT* report, char* summary, uint32_t summary_size,
                                 char* details, uint32_t details_size) {
  return burnkit::WithoutExceptions([&]() -> STATUS_E {
    if (!report) {
      burnkit::FuncTrace(burnkit::TraceKind::kError)
          .Print("invalid arguments! p_da_report(0x00000000). ");
      return S_INVALID_ARGUMENTS;
    }
    const burnkit::StorageText storage = burnkit::CreateDevice(*report).Describe(*report);
    if (summary && summary_size != 0) {
      burnkit::CopyText(storage.summary, summary, summary_size);
    }
    if (details && details_size != 0) {
      burnkit::CopyText(burnkit::Details(*report, storage.details), details, details_size);
    }
    return S_DONE;
  });
}
