// What the agent found, for the log: a line for each field.
#include <algorithm>
#include <cinttypes>
#include <span>
#include <string>

#include "BurnkitLib/agent/da_download_base.h"
#include "BurnkitLib/host/trace.h"
#include "System/text.h"

namespace burnkit {
namespace {

using sys::Format;

void Dump(const std::string& field, const std::string& value) {
  VelkTrace(TraceKind::kDebug)
      .Print("SyncWithDA(): DA_REPORT: %-70s", (field + '=' + value).c_str());
}

std::string Named(const char* name, int64_t number) {
  return Format("\"%s\"(%" PRId64 ")", name, number);
}
std::string Status(STATUS_E status) { return Named(StatusToString(status), status); }
std::string ChipSelect(uint32_t select) { return Named(HWChipSelectToString(select), select); }

// As many digits as the field has.
template <class Number>
std::string Hex(Number number) {
  return Format("0x%0*" PRIX64, int{2 * sizeof number}, uint64_t{number});
}

template <class Numbers>
std::string HexList(const Numbers& numbers) {
  std::string list = "{";
  for (const auto number : numbers) list += ' ' + Hex(number);
  return list + " }";
}

void DumpChip(const DA_REPORT& report) {
  Dump("m_bbchip_type", Named(ChipTypeToString(report.m_bbchip_type), report.m_bbchip_type));
  // A report that a caller has set may lack the NUL.
  Dump("m_bbchip_name", Format("\"%.*s\", %s", int{sizeof report.m_bbchip_name},
                               report.m_bbchip_name, ExtClockToName(report.m_ext_clock)));
  Dump("m_bbchip_hw_code", Hex(report.m_bbchip_hw_code));
  Dump("m_bbchip_hw_ver", Hex(report.m_bbchip_hw_ver));
  Dump("m_bbchip_sw_ver", Hex(report.m_bbchip_sw_ver));
}

void DumpNOR(const DA_REPORT& report) {
  Dump("m_nor_ret", Status(report.m_nor_ret));
  Dump("m_nor_chip_select[0]", ChipSelect(report.m_nor_chip_select[0]));
  Dump("m_nor_chip_select[1]", ChipSelect(report.m_nor_chip_select[1]));
  Dump("m_nor_flash_id",
       Named(GetNorFlashNameByTypeId(report.m_nor_flash_id), report.m_nor_flash_id));
  Dump("m_nor_flash_size", Hex(report.m_nor_flash_size));
  Dump("m_nor_flash_dev_code_1", Hex(report.m_nor_flash_dev_code_1));
  Dump("m_nor_flash_dev_code_2", Hex(report.m_nor_flash_dev_code_2));
  Dump("m_nor_flash_dev_code_3", Hex(report.m_nor_flash_dev_code_3));
  Dump("m_nor_flash_dev_code_4", Hex(report.m_nor_flash_dev_code_4));
  Dump("m_nor_flash_otp_status", Status(report.m_nor_flash_otp_status));
  Dump("m_nor_flash_otp_size", Hex(report.m_nor_flash_otp_size));
}

void DumpNAND(const DA_REPORT& report) {
  Dump("m_nand_ret", Status(report.m_nand_ret));
  Dump("m_nand_chip_select", ChipSelect(report.m_nand_chip_select));
  Dump("m_nand_flash_id",
       Named(GetNandFlashNameByTypeId(report.m_nand_flash_id), report.m_nand_flash_id));
  Dump("m_nand_flash_size", Hex(report.m_nand_flash_size));
  Dump("m_nand_flash_id_count", std::to_string(report.m_nand_flash_id_count));
  const std::span codes(report.m_nand_flash_dev_code);
  for (size_t i = 0; i < std::min<size_t>(report.m_nand_flash_id_count, codes.size()); ++i) {
    Dump(Format("m_nand_flash_dev_code[%zu]", i), Hex(codes[i]));
  }
  Dump("m_nand_pagesize", std::to_string(report.m_nand_pagesize));
  Dump("m_nand_sparesize", std::to_string(report.m_nand_sparesize));
  Dump("m_nand_pages_per_block", std::to_string(report.m_nand_pages_per_block));
  Dump("m_nand_io_interface", std::to_string(report.m_nand_io_interface));
  Dump("m_nand_addr_cycle", std::to_string(report.m_nand_addr_cycle));
  Dump("m_nand_bmt_exist", std::to_string(report.m_nand_bmt_exist));
}

void DumpCards(const DA_REPORT& report) {
  Dump("m_emmc_ret", Status(report.m_emmc_ret));
  Dump("m_emmc_boot1_size", Hex(report.m_emmc_boot1_size));
  Dump("m_emmc_boot2_size", Hex(report.m_emmc_boot2_size));
  Dump("m_emmc_rpmb_size", Hex(report.m_emmc_rpmb_size));
  Dump("m_emmc_gp1_size", Hex(report.m_emmc_gp1_size));
  Dump("m_emmc_gp2_size", Hex(report.m_emmc_gp2_size));
  Dump("m_emmc_gp3_size", Hex(report.m_emmc_gp3_size));
  Dump("m_emmc_gp4_size", Hex(report.m_emmc_gp4_size));
  Dump("m_emmc_ua_size", Hex(report.m_emmc_ua_size));
  Dump("m_emmc_cid", HexList(report.m_emmc_cid));
  VelkTrace(TraceKind::kDebug).Print("m_emmc_fwver=%s", HexList(report.m_emmc_fwver).c_str());
  Dump("m_sdmmc_ret", Status(report.m_sdmmc_ret));
  Dump("m_sdmmc_ua_size", Hex(report.m_sdmmc_ua_size));
  Dump("m_sdmmc_cid", HexList(report.m_sdmmc_cid));
}

void DumpRAM(const DA_REPORT& report) {
  Dump("m_int_sram_ret", Status(report.m_int_sram_ret));
  Dump("m_int_sram_size", Hex(report.m_int_sram_size));
  Dump("m_ext_ram_ret", Status(report.m_ext_ram_ret));
  Dump("m_ext_ram_type", Named(HWRamTypeToString(report.m_ext_ram_type), report.m_ext_ram_type));
  Dump("m_ext_ram_chip_select", ChipSelect(report.m_ext_ram_chip_select));
  Dump("m_ext_ram_size", Hex(report.m_ext_ram_size));
}

}  // namespace

void DumpDAReport(const DA_REPORT& report) {
  if (!BromDebug::Library().IsOn()) return;
  DumpChip(report);
  DumpNOR(report);
  DumpNAND(report);
  DumpCards(report);
  DumpRAM(report);
  Dump("m_random_id", HexList(report.m_random_id));
}

}  // namespace burnkit
