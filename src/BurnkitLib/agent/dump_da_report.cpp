// What the agent found, for the log.
#include <string>

#include "BurnkitLib/agent/da_download_base.h"
#include "BurnkitLib/host/trace.h"
#include "System/text.h"

namespace burnkit {
namespace {

void Dump(const char* memory, STATUS_E status, const std::string& details) {
  VelkTrace().Print("SyncWithDA(): DA_REPORT: %s: \"%s\"(%d), %s", memory, StatusToString(status),
                    status, details.c_str());
}

template <class Numbers>
std::string List(const Numbers& numbers) {
  std::string list = "{";
  for (const uint64_t number : numbers) {
    list += sys::Format(" 0x%llX", static_cast<unsigned long long>(number));
  }
  return list + " }";
}

}  // namespace

void DumpDAReport(const DA_REPORT& report) {
  if (!BromDebug::Library().IsOn()) return;
  VelkTrace().Print(
      "SyncWithDA(): DA_REPORT: %s(\"%s\"), %s, hw_code(0x%04X), hw_ver(0x%04X), sw_ver(0x%04X)",
      ChipTypeToString(report.m_bbchip_type), report.m_bbchip_name,
      ExtClockToName(report.m_ext_clock), report.m_bbchip_hw_code, report.m_bbchip_hw_ver,
      report.m_bbchip_sw_ver);

  const uint16_t nor_codes[] = {report.m_nor_flash_dev_code_1, report.m_nor_flash_dev_code_2,
                                report.m_nor_flash_dev_code_3, report.m_nor_flash_dev_code_4};
  Dump("NOR", report.m_nor_ret,
       sys::Format("%s, size(0x%08X), ids", HWChipSelectToString(report.m_nor_chip_select[0]),
                   report.m_nor_flash_size) +
           List(nor_codes));
  Dump(
      "NAND", report.m_nand_ret,
      sys::Format("%s, size(0x%016llX), page(%u+%u), %u pages/block, bmt(%u), ids",
                  HWChipSelectToString(report.m_nand_chip_select),
                  static_cast<unsigned long long>(report.m_nand_flash_size), report.m_nand_pagesize,
                  report.m_nand_sparesize, report.m_nand_pages_per_block, report.m_nand_bmt_exist) +
          List(report.m_nand_flash_dev_code));
  const uint64_t emmc_sizes[] = {report.m_emmc_boot1_size, report.m_emmc_boot2_size,
                                 report.m_emmc_rpmb_size,  report.m_emmc_gp1_size,
                                 report.m_emmc_gp2_size,   report.m_emmc_gp3_size,
                                 report.m_emmc_gp4_size,   report.m_emmc_ua_size};
  Dump("EMMC", report.m_emmc_ret,
       "sizes" + List(emmc_sizes) + ", cid" + List(report.m_emmc_cid) + ", fwver" +
           List(report.m_emmc_fwver));
  Dump(
      "SDMMC", report.m_sdmmc_ret,
      sys::Format("size(0x%016llX), cid", static_cast<unsigned long long>(report.m_sdmmc_ua_size)) +
          List(report.m_sdmmc_cid));
  Dump("INT_SRAM", report.m_int_sram_ret, sys::Format("size(0x%08X)", report.m_int_sram_size));
  Dump("EXT_RAM", report.m_ext_ram_ret,
       sys::Format("%s, %s, size(0x%08llX)", HWRamTypeToString(report.m_ext_ram_type),
                   HWChipSelectToString(report.m_ext_ram_chip_select),
                   static_cast<unsigned long long>(report.m_ext_ram_size)));
}

}  // namespace burnkit
