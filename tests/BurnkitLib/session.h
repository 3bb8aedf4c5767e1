// A connection to a simulated chip, made of the parts that the exported functions are made of.
#pragma once

#include <string>

#include "BurnkitLib/agent/commands.h"
#include "BurnkitLib/agent/da_download_base.h"
#include "BurnkitLib/bootrom/brom_base.h"
#include "BurnkitLib/host/pause.h"
#include "BurnkitLib/host/steps.h"
#include "BurnkitLib/images/da_handle.h"
#include "BurnkitLib/images/rb_handle.h"
#include "BurnkitLib/security/secure_handle_main.h"
#include "BurnkitLib/storage/image_download.h"
#include "simulator/chip/Files.h"
#include "simulator/chip/Target.h"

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
    arg.m_boot_arg.m_bbchip_type = AUTO_DETECT_BBCHIP;
    arg.m_boot_arg.m_ext_clock = AUTO_DETECT_EXT_CLOCK;
    arg.m_boot_arg.m_baud_rate = 115200;
    arg.m_boot_arg.ms_boot_timeout = 2000;
    arg.m_boot_arg.m_da_handle = &agents;
    arg.m_dl_handle = &layout;
  }
  ~Session() {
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

  // From the boot ROM to its chip's object.
  STATUS_E FindChip() {
    if (com->Open(target.Device(), arg.m_boot_arg.m_baud_rate) != 0) return S_COM_PORT_OPEN_FAIL;
    const BOOT_BURNKIT_ARG& boot = arg.m_boot_arg;
    return CreateBromObject_Internal(
        "Session", boot.m_bbchip_type,
        {com, boot.m_ext_clock, boot.m_baud_rate, boot.ms_boot_timeout,
         boot.max_start_cmd_retry_count, &stop, boot.m_ready_power_on_wnd,
         boot.m_ready_power_on_wparam, boot.m_ready_power_on_lparam},
        &found, &brom);
  }

  // From there to the running agent.
  STATUS_E StartAgent() {
    brom->SetReg_DisableWatchDogTimer();
    const STATUS_E result = brom->Boot_Burnkit(arg.m_boot_arg, &found);
    chip = brom->bbchip_id();
    security = std::make_unique<SECURE_HANDLE_MAIN>(da, brom->m_sec_config);
    report.m_bbchip_type = found.m_bbchip_type;
    report.m_bbchip_hw_code = found.m_bbchip_hw_code;
    report.m_bbchip_sw_ver = found.m_bbchip_sw_ver;
    report.m_ext_clock = found.m_ext_clock;
    report.m_brom_ver = found.m_brom_ver;
    report.m_bloader_ver = found.m_bloader_ver;
    brom.reset();
    return result;
  }

  STATUS_E TalkToAgent() {
    DADownloadBase handshake;
    Steps steps;
    steps.Do(1, [&] { return com->SetTimeout(100, 100); });
    steps.Do(2, [&] { return handshake.DA_Download_Init(arg, da, &report); });
    steps.Do(3, [&] { return handshake.DA_Download_Loop(arg, da, &report); });
    steps.Do(4, [&] { return UpdateDSPVersion(da, &chip); });
    return steps.result();
  }

  STATUS_E Connect() {
    Steps steps;
    steps.Do(1, [&] { return FindChip(); });
    steps.Do(2, [&] { return StartAgent(); });
    steps.Do(3, [&] { return TalkToAgent(); });
    return steps.result();
  }

  // The image must live as long as the session.
  void AddImage(const std::string& name, uint64_t address, const std::string& image) {
    RomFile rom;
    rom.m_name = name;
    rom.m_begin_addr = address;
    rom.m_end_addr = address + image.size() - 1;
    rom.m_part_id = EMMC_PART_USER;
    rom.m_enable = true;
    rom.m_flu.LoadBuf({reinterpret_cast<const uint8_t*>(image.data()), image.size()});
    layout.m_rom_list.push_back(rom);
  }

  STATUS_E Download(const DownloadProgress& progress = {}) {
    Steps steps;
    steps.Do(1, [&] { return CheckDownload(layout); });
    steps.Do(2, [&] { return CMD_CheckSecInfo(da); });
    steps.Do(3, [&] { return security->onPreloaderWillBeDownloaded(); });
    steps.Do(4, [&] { return security->onRomWillBeDownloaded(layout); });
    steps.Do(5, [&] {
      return MapStepResult(CMD_SDMMC_WriteImage(da, layout, progress), S_BK_DOWNLOAD_FAIL);
    });
    steps.Do(6, [&] { return security->onRomDownloaded(); });
    return steps.result();
  }

  STATUS_E ReadBack(uint64_t address, std::string* data, Burnkit_Readback_Arg how = {}) {
    how.m_storage_type = HW_STORAGE_EMMC;
    RB_ENTRY entry;
    entry.m_rb_type = RB_TO_BUF;
    entry.m_buf = reinterpret_cast<uint8_t*>(data->data());
    entry.m_buf_len = entry.m_readback_len = data->size();
    entry.m_readback_addr = address;
    const STATUS_E switched = CMD_SDMMC_SwitchPartition(da, EMMC_PART_USER);
    return switched == S_DONE ? CMD_ReadBack(da, read_back, entry, how) : switched;
  }

  simulator::chip::Target target;
  int stop = 0;
  std::string agent_file;
  DA_HANDLE agents;
  DL_HANDLE layout;
  RB_HANDLE read_back;
  Burnkit_Connect_Arg arg{};

  const std::shared_ptr<com_sentry> com = std::make_shared<com_sentry>(100, 1500);
  DA_cmd da{com, &stop};
  BOOT_RESULT found{};
  DA_REPORT report{};
  BBChipID chip;
  std::unique_ptr<BRom_Base> brom;
  std::unique_ptr<SECURE_HANDLE_MAIN> security;
};

}  // namespace burnkit
