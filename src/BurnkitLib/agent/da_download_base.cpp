#include "BurnkitLib/agent/da_download_base.h"

#include "BurnkitLib/agent/da_sync.h"
#include "BurnkitLib/agent/report_reader.h"
#include "BurnkitLib/host/chip_types.h"
#include "BurnkitLib/host/deadline.h"
#include "BurnkitLib/host/pause.h"
#include "BurnkitLib/host/trace.h"
#include "BurnkitLib/images/dl_handle.h"

namespace burnkit {
namespace {

constexpr uint8_t kFirstTime = 0xA5;  // the agent prepares the target's security
constexpr uint8_t SOC_OK = 0xC1, SOC_FAIL = 0xCF;
constexpr uint8_t kUnknownChip = 0xFF;
constexpr uint32_t kUsualNandTiming = 0x7007FFFF;
constexpr uint32_t kFirstChipWithLargeNand = QX2590;
constexpr STATUS_E kNotSent = S_BK_DA_INIT_SYNC_ERROR;

// What comes before it isn't the agent's.
STATUS_E WaitForSyncChar(DA_cmd& da) {
  FuncTrace().Print("wait SYNC_CHAR.");
  const Deadline deadline(AnswerTime(30000));
  AgentExchange x(da);
  while (!deadline.IsOver()) {
    const uint8_t byte = x.Read8(S_BK_DA_NO_RESPONSE, 5000);
    if (!x.ok()) return x.result();
    if (byte == SYNC_CHAR) {
      FuncTrace().Print("Get the message from target (0x%02X/0x%02X).", byte, SYNC_CHAR);
      return S_DONE;
    }
    FuncTrace(TraceKind::kWarning).Print("non-SYNC_CHAR(0x%02X) received from DA.", byte);
  }
  return S_BK_DA_SYNC_INCORRECT;
}

// The pool of a NAND's spare blocks, in bytes when the layout knows the size of a block.
void SyncBmtInfoWithDA(AgentExchange& x, const DL_HANDLE& dl) {
  const auto& bmt = dl.m_bmt_size_info;
  uint32_t size = bmt.block_count;
  FuncTrace().Print("bmt block count(0x%02X)", size);
  if (bmt.block_size != 0) {
    size *= bmt.block_size;
    FuncTrace().Print("bmt partition size(0x%02X)", size);
  }
  if (dl.m_is_combo_nand) {
    FuncTrace().Print("Combo NAND, reset bmtSize.");
    size = 0;
  }
  x.Write8(kNotSent, bmt.block_size != 0);
  x.Write32(kNotSent, size);
}

STATUS_E SendConfiguration(const Burnkit_Connect_Arg& arg, DA_cmd& da, const DA_REPORT& report) {
  constexpr uint8_t kResetKey = 0x50;
  const DL_HANDLE& dl = *arg.m_dl_handle;
  const rwlock_read_sentry lock(dl.m_rwlock);
  const FuncTrace trace;
  AgentExchange x(da);
  trace.Print("BROM Version: %d(0x%02X).", report.m_brom_ver, report.m_brom_ver);
  x.Write8(kNotSent, report.m_brom_ver);
  trace.Print("BLOADER Version: %d(0x%02X).", report.m_bloader_ver, report.m_bloader_ver);
  x.Write8(kNotSent, report.m_bloader_ver);

  for (int i = 0; i < 2; ++i) {
    const uint32_t select = arg.m_nor_chip_select[i];
    trace.Print("NOR_CFG: m_nor_chip_select[%d]=\"%s\"(0x%02X).", i, HWChipSelectToString(select),
                select);
    x.Write8(kNotSent, static_cast<uint8_t>(select));
  }
  trace.Print("NAND_CFG: m_nand_chip_select=\"%s\"(0x%02X).",
              HWChipSelectToString(arg.m_nand_chip_select), arg.m_nand_chip_select);
  x.Write8(kNotSent, static_cast<uint8_t>(arg.m_nand_chip_select));
  const uint32_t timing = arg.m_p_nand_acccon ? *arg.m_p_nand_acccon : kUsualNandTiming;
  trace.Print("NAND_CFG: m_nand_acccon(0x%08X).", timing);
  x.Write32(kNotSent, timing);
  SyncBmtInfoWithDA(x, dl);

  trace.Print("force_charge(%d)", arg.force_charge);
  x.Write8(kNotSent, arg.force_charge == 0 ? 1 : arg.force_charge == 1 ? 0 : 2);
  trace.Print("reset_key(%d)", arg.reset_key);
  x.Write8(kNotSent, arg.reset_key != kResetKey);
  trace.Print("EXT_CLOCK: ext_clock(0x%02X)=\"%s\".", report.m_ext_clock,
              ExtClockToName(report.m_ext_clock));
  x.Write8(kNotSent, static_cast<uint8_t>(report.m_ext_clock));
  trace.Print("MSDC_BOOT_CH: channel(0x%02X).", dl.m_boot_channel);
  x.Write8(kNotSent, static_cast<uint8_t>(dl.m_boot_channel));
  return x.result();
}

STATUS_E ReadReport(DA_cmd& da, DA_REPORT* report) {
  ReportReader x(da);
  x.Get<uint32_t>(report->m_nor_ret, 30000);
  x.Get<uint8_t>(report->m_nor_chip_select);
  x.Get<uint16_t>(report->m_nor_flash_id);
  x.Get<uint32_t>(report->m_nor_flash_size);
  x.Get<uint16_t>(report->m_nor_flash_dev_code_1);
  x.Get<uint16_t>(report->m_nor_flash_dev_code_2);
  x.Get<uint16_t>(report->m_nor_flash_dev_code_3);
  x.Get<uint16_t>(report->m_nor_flash_dev_code_4);
  x.Get<uint32_t>(report->m_nor_flash_otp_status);
  x.Get<uint32_t>(report->m_nor_flash_otp_size);

  x.Get<uint32_t>(report->m_nand_ret);
  x.Get<uint8_t>(report->m_nand_chip_select);
  x.Get<uint16_t>(report->m_nand_flash_id);
  if (report->m_bbchip_type < kFirstChipWithLargeNand) {
    x.Get<uint32_t>(report->m_nand_flash_size);
  } else {
    x.Get<uint64_t>(report->m_nand_flash_size);
  }
  x.GetNandIds(report);
  x.Get<uint16_t>(report->m_nand_pagesize);
  x.Get<uint16_t>(report->m_nand_sparesize);
  x.Get<uint16_t>(report->m_nand_pages_per_block);
  x.Get<uint8_t>(report->m_nand_io_interface);
  x.Get<uint8_t>(report->m_nand_addr_cycle);
  x.Get<uint8_t>(report->m_nand_bmt_exist);

  x.Get<uint32_t>(report->m_emmc_ret);
  x.Get<uint64_t>(report->m_emmc_boot1_size);
  x.Get<uint64_t>(report->m_emmc_boot2_size);
  x.Get<uint64_t>(report->m_emmc_rpmb_size);
  x.Get<uint64_t>(report->m_emmc_gp1_size);
  x.Get<uint64_t>(report->m_emmc_gp2_size);
  x.Get<uint64_t>(report->m_emmc_gp3_size);
  x.Get<uint64_t>(report->m_emmc_gp4_size);
  x.Get<uint64_t>(report->m_emmc_ua_size);
  x.Get<uint32_t>(report->m_emmc_cid);
  x.Get<uint8_t>(report->m_emmc_fwver);

  x.Get<uint32_t>(report->m_sdmmc_ret);
  x.Get<uint64_t>(report->m_sdmmc_ua_size);
  x.Get<uint32_t>(report->m_sdmmc_cid);

  x.Get<uint32_t>(report->m_int_sram_ret);
  x.Get<uint32_t>(report->m_int_sram_size);
  x.Get<uint32_t>(report->m_ext_ram_ret);
  x.Get<uint8_t>(report->m_ext_ram_type);
  x.Get<uint8_t>(report->m_ext_ram_chip_select);
  x.Get<uint64_t>(report->m_ext_ram_size);
  x.Read(S_BK_DA_NO_RESPONSE, report->m_random_id, sizeof(report->m_random_id));
  return x.result();
}

bool HasNoStorage(const DA_REPORT& report) {
  return report.m_nor_ret == S_DA_NOR_FLASH_NOT_FOUND &&
         report.m_nand_ret == S_DA_NAND_FLASH_NOT_FOUND &&
         report.m_emmc_ret == S_DA_EMMC_FLASH_NOT_FOUND &&
         report.m_sdmmc_ret == S_DA_SDMMC_FLASH_NOT_FOUND;
}

// These agents tell how many spare blocks the NAND has.
bool TellsBmtBlockCount(uint32_t bbchip_type) {
  return bbchip_type == QX3230 || bbchip_type == QX3390 || bbchip_type == QX3370 ||
         bbchip_type == QX3250;
}

STATUS_E WaitForPreProcess(const Burnkit_Connect_Arg& arg, DA_cmd& da, DA_REPORT* report) {
  VelkTrace().Print("SyncWithDA(): ====== wait for security pre-process ====== ");
  ReportReader x(da);
  if (x.Read8(S_BK_DA_NO_RESPONSE, 20000) == kFirstTime) {
    VelkTrace().Print(
        "SyncWithDA(): proceed 1st time download pre-process ... (it takes about 10~15 seconds) ");
    if (const auto notify = arg.m_cb_security_pre_process_notify) {
      VelkTrace().Print("SyncWithDA(): CALLBACK_SECURITY_PRE_PROCESS_NOTIFY(%p): enter ...",
                        reinterpret_cast<const void*>(notify));
      notify(arg.m_cb_security_pre_process_notify_arg);
    }
    x.Read8(S_BK_DA_NO_RESPONSE, 120000);
  }
  x.Get<uint32_t>(report->m_download_status);
  x.Get<uint32_t>(report->m_boot_style);
  if (!x.ok()) return x.result();
  FuncTrace().Print("security pre-process is done! ");
  FuncTrace().Print("DA_REPORT: m_download_status=\"%s\"(%d)",
                    StatusToString(report->m_download_status), report->m_download_status);
  FuncTrace().Print("DA_REPORT: m_boot_style=\"%s\"(%d)", StatusToString(report->m_boot_style),
                    report->m_boot_style);
  return S_DONE;
}

STATUS_E SOC_Verification(DA_cmd& da) {
  FuncTrace().Print("===== wait for SOC verification result ===== ");
  AgentExchange x(da);
  const uint8_t verdict = x.Read8(S_BK_DA_NO_RESPONSE);
  if (!x.ok()) return x.result();
  if (verdict == SOC_OK) {
    FuncTrace().Print("SOC_OK(0x%02X), SOC verification passed.", verdict);
    return S_DONE;
  }
  FuncTrace(TraceKind::kError)
      .Print("%s(0x%02X) received from DA.", verdict == SOC_FAIL ? "SOC_FAIL" : "non-SOC_OK",
             verdict);
  return S_DA_SOC_CHECK_FAIL;
}

}  // namespace

STATUS_E DADownloadBase::DA_Download_Init(DA_cmd& da, DA_REPORT* report) {
  const STATUS_E synchronised = WaitForSyncChar(da);
  if (synchronised != S_DONE) return synchronised;
  report->m_extra_storage_ret = S_DA_INVALID_STORAGE_TYPE;
  const DACmdBase* const command_set = DACmdBaseFactory::DACmdBaseCreator(report->m_bbchip_hw_code);
  if (command_set && command_set->IsFirstGeneration()) return S_DONE;
  da.m_send_phone_info = report->m_bbchip_hw_code == kHwCodeQX2680;
  if (da.m_send_phone_info) FuncTrace().Print("QX2680, enable to send phone info to target.");

  FuncTrace().Print("===== wait for DA H/W detection report ===== ");
  ReportReader x(da);
  x.Get<uint32_t>(report->m_nand_ret);
  x.GetNandIds(report);
  x.Get<uint32_t>(report->m_emmc_ret);
  x.Get<uint32_t>(report->m_emmc_cid);
  if (!x.ok()) return x.result();
  const auto& cid = report->m_emmc_cid;
  FuncTrace().Print("Get the nand ret (0x%02X).", report->m_nand_ret);
  FuncTrace().Print("Get the emmc ret (0x%02X).", report->m_emmc_ret);
  FuncTrace().Print("Get the emmc id (0x%02X,0x%02X,0x%02X,0x%02X).", cid[0], cid[1], cid[2],
                    cid[3]);
  x.Write8(kNotSent, ACK);
  return x.result();
}

STATUS_E DADownloadBase::DA_Download_Loop(const Burnkit_Connect_Arg& arg, DA_cmd& da,
                                          DA_REPORT* report) {
  STATUS_E result = Pre_DA_Download_Loop(arg, da, report);
  if (result == S_DONE) result = Post_SyncWithDA(arg, da, report);
  if (result != S_DONE) FuncTrace(TraceKind::kError).Print("failed! ");
  return result;
}

STATUS_E DADownloadBase::Pre_DA_Download_Loop(const Burnkit_Connect_Arg& arg, DA_cmd& da,
                                              DA_REPORT* report) {
  FuncTrace().Print("wait DA_MAJOR_VER, DA_MINOR_VER.");
  ReportReader x(da);
  x.Get<uint8_t>(report->m_da_major_ver);
  x.Get<uint8_t>(report->m_da_minor_ver);
  const uint8_t chip = x.Read8(S_BK_DA_NO_RESPONSE);
  if (!x.ok()) return x.result();
  FuncTrace().Print("DA_v%u.%u ", report->m_da_major_ver, report->m_da_minor_ver);
  FuncTrace().Print("m_bbchip_hw_code(0x%x), m_bbchip_sw_ver(0x%x).", report->m_bbchip_hw_code,
                    report->m_bbchip_sw_ver);
  const DACmdBase* const command_set = DACmdBaseFactory::DACmdBaseCreator(report->m_bbchip_hw_code);
  if (!command_set) {
    FuncTrace(TraceKind::kError).Print("Unknown DA CMD object!");
    return S_BK_DA_VERSION_INCORRECT;
  }
  if (chip == kUnknownChip) {
    FuncTrace(TraceKind::kError).Print("DA cannot recognize target's baseband chip! ");
    return S_DA_UNSUPPORTED_BBCHIP;
  }
  const STATUS_E result = SendConfiguration(arg, da, *report);
  if (result != S_DONE) return result;
  Pause(1000);
  return command_set->SyncWithDA(arg, da, report);
}

STATUS_E DADownloadBase::Post_SyncWithDA(const Burnkit_Connect_Arg& arg, DA_cmd& da,
                                         DA_REPORT* report) {
  FuncTrace().Print("===== wait for DA H/W detection report ===== ");
  STATUS_E result = ReadReport(da, report);
  if (result != S_DONE) return result;
  DumpDAReport(*report);
  if (HasNoStorage(*report)) return S_BK_GET_MEMORY_FAIL;
  if (TellsBmtBlockCount(report->m_bbchip_type)) {
    uint32_t count = 0;
    result = MapFailure(da.ReadNumber(&count), S_BK_DA_NO_RESPONSE);
    if (result != S_DONE) return result;
    FuncTrace().Print("BMT block count from DA: 0x%x", count);
    m_bmt_block_count = count;
  }
  result = WaitForPreProcess(arg, da, report);
  return result == S_DONE ? SOC_Verification(da) : result;
}

Layout::BmtSizeInfo DADownloadBase::BmtInfoFor(const DA_REPORT& report,
                                               const Layout& layout) const {
  Layout::BmtSizeInfo bmt = layout.m_bmt_size_info;
  if (m_bmt_block_count) bmt.block_count = *m_bmt_block_count;
  const uint32_t block_size = uint32_t{report.m_nand_pages_per_block} * report.m_nand_pagesize;
  if (report.m_nand_ret != S_DONE || block_size == 0) return bmt;
  if (layout.m_is_combo_nand) {
    bmt = {bmt.block_count, block_size, bmt.block_count * block_size};
  } else if (bmt.block_size != 0) {
    // The layout has counted in its own blocks, the agent in the target's.
    const uint64_t size = uint64_t{bmt.block_count} * bmt.block_size;
    if (!m_bmt_block_count) bmt.block_count = static_cast<uint32_t>(size / block_size);
    bmt.block_size = block_size;
  }
  return bmt;
}

// Only for queries. Waiting for those that are downloading the layout could take for ever.
void DADownloadBase::UpdateBmtInfo(const DA_REPORT& report, DL_HANDLE* dl) const {
  const rwlock_write_sentry lock(dl->m_rwlock, std::try_to_lock);
  if (!lock.locked()) return;
  const auto& bmt = dl->m_connected_bmt.emplace(BmtInfoFor(report, *dl));
  FuncTrace().Print("BMT size:(0x%llx), BMT block size:(0x%x), BMT block num:(0x%x)",
                    static_cast<unsigned long long>(bmt.size), bmt.block_size, bmt.block_count);
}

}  // namespace burnkit
