// A simulated chip, and what a caller of the exported functions has in hand for it.
#pragma once

#include <string>

#include "BurnkitLib/api/burnkit_api_handle.h"
#include "BurnkitLib/host/pause.h"
#include "BurnkitLib/images/da_handle.h"
#include "BurnkitLib/images/rb_handle.h"
#include "burnkit.h"
#include "simulator/chip/files.h"
#include "simulator/chip/target.h"

namespace burnkit {

// Pauses are left out while one exists.
class Session {
 public:
  explicit Session(simulator::chip::Options options = {}) : target(std::move(options)) {
    LimitPauses(0);
    LoadAgents({});
    layout.m_storage_type = HW_STORAGE_EMMC;
    layout.m_bbchip_type = 140;
    layout.m_general_setting.skip_pmt_operate = true;
    RomFile preloader;
    preloader.m_name = "PRELOADER";
    preloader.m_rom_type = SV5_BL_BIN;
    preloader.m_part_id = EMMC_PART_BOOT1;
    layout.m_rom_list.push_back(preloader);
    arg.m_boot_arg.m_bbchip_type = AUTO_DETECT_BBCHIP;
    arg.m_boot_arg.m_ext_clock = AUTO_DETECT_EXT_CLOCK;
    arg.m_boot_arg.m_baud_rate = 115200;
    arg.m_boot_arg.ms_boot_timeout = 20000;
    arg.m_boot_arg.m_da_handle = &agents;
    arg.m_dl_handle = &layout;
    arg.m_com_ms_read_timeout = arg.m_com_ms_write_timeout = 100;
  }
  ~Session() {
    if (ft) Burnkit_Disconnect_BROM(&ft);
    LimitPauses(UINT32_MAX);
    LimitAnswers(UINT32_MAX);
  }

  // From here on a target that says nothing has said nothing for long enough.
  static void ExpectSilence() { LimitAnswers(300); }

  void LoadAgents(const simulator::chip::AgentFile& file) {
    agent_file = file.Bytes();
    agents.LoadBuf({reinterpret_cast<const uint8_t*>(agent_file.data()), agent_file.size()}, true,
                   false);
  }

  // The image must live as long as the session.
  void AddImage(const std::string& name, uint64_t address, const std::string& image) {
    RomFile rom;
    rom.m_name = name;
    rom.m_region_addr = rom.m_begin_addr = address;
    rom.m_end_addr = address + image.size() - 1;
    rom.m_part_id = EMMC_PART_USER;
    rom.m_enable = rom.m_is_download = true;
    rom.m_flu.LoadBuf({reinterpret_cast<const uint8_t*>(image.data()), image.size()});
    layout.m_rom_list.push_back(rom);
  }

  STATUS_E Connect() {
    return Burnkit_Connect_ByName(target.Device().c_str(), &arg, &report, 0, &stop, &ft, 0);
  }
  // The same in stages.
  STATUS_E FindChip() {
    return Burnkit_Connect_BROM_ByName(target.Device().c_str(), &arg, &ft, &stop, 0);
  }
  STATUS_E StartAgent() { return Burnkit_Connect_Download_InitDA(&arg, &ft, &report, &stop, 0); }
  // To an agent that takes commands already.
  void Attach() {
    const auto com = std::make_shared<com_sentry>(100, 100);
    com->Open(target.Device(), 115200);
    ft = new BURNKIT_API_HANDLE(com, &stop);
    ft->m_agent_runs = true;
    ft->m_da_report.m_bbchip_type = 140;
    ft->m_da_report.m_nor_ret = S_DA_NOR_FLASH_NOT_FOUND;
    ft->m_da_report.m_nand_ret = S_DA_NAND_FLASH_NOT_FOUND;
    ft->m_da_report.m_emmc_ret = ft->m_da_report.m_ext_ram_ret = S_DONE;
    ft->m_da_report.m_emmc_ua_size = uint64_t{8} << 30;
  }

  STATUS_E Download(Burnkit_Download_Arg how = {}) {
    Burnkit_Download_Result result;
    how.m_dl_handle = arg.m_dl_handle;
    return Burnkit_Download(ft, &how, &result);
  }

  STATUS_E ReadBack(uint64_t address, std::string* data, Burnkit_Readback_Arg how = {}) {
    Burnkit_Readback_Result result;
    read_back.m_rb_list.clear();
    read_back.Append_ReadToBuf(address, data->size(), reinterpret_cast<uint8_t*>(data->data()),
                               data->size());
    read_back.m_rb_list[0].m_readback_part = EMMC_PART_USER;
    how.m_storage_type = HW_STORAGE_EMMC;
    how.m_rb_handle = &read_back;
    return Burnkit_Readback(ft, &how, &result);
  }

  STATUS_E Format(uint64_t address, uint64_t length, Burnkit_Format_Arg how = {}) {
    FormatStatisticsReport_T result;
    how.m_storage_type = HW_STORAGE_EMMC;
    how.m_part_id = EMMC_PART_USER;
    how.m_format_addr = address;
    how.m_format_length = length;
    return Burnkit_Format(ft, &how, &result);
  }

  simulator::chip::Target target;
  int stop = 0;
  std::string agent_file;
  DA_HANDLE agents;
  DL_HANDLE layout;
  RB_HANDLE read_back;
  Burnkit_Connect_Arg arg{};
  DA_REPORT report{};
  BURNKIT_API_HANDLE* ft = nullptr;
};

}  // namespace burnkit
