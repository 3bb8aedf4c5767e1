#include "BurnkitLib/agent/da_download_base.h"

#include <algorithm>

#include "BurnkitLib/agent/da_sync.h"
#include "BurnkitLib/agent/exchange.h"
#include "BurnkitLib/host/deadline.h"
#include "BurnkitLib/host/pause.h"
#include "BurnkitLib/host/trace.h"
#include "BurnkitLib/images/dl_handle.h"

namespace burnkit {
namespace {

constexpr uint8_t kFirstTime = 0xA5;  // the agent prepares the target's security
constexpr uint8_t SOC_OK = 0xC1;
constexpr uint8_t kUnknownChip = 0xFF;
constexpr uint32_t kUsualNandTiming = 0x7007FFFF;
constexpr uint32_t kFirstChipWithLargeNand = 139;

// Reads the agent's fields into the report, which keeps what it had when one doesn't come. On the
// wire a field may be narrower than in the record.
class ReportReader : public Exchange {
 public:
  using Exchange::Exchange;

  template <class Wire, class Field>
  void Get(Field& field, uint32_t timeout_ms = DA_cmd::kTimeout) {
    const Wire value = ReadNumber<Wire>(S_BK_DA_NO_RESPONSE, timeout_ms);
    if (ok()) field = static_cast<Field>(value);
  }
  template <class Wire, class Field, size_t N>
  void Get(Field (&fields)[N]) {
    for (Field& field : fields) Get<Wire>(field);
  }

  // There may be more than the report has room for.
  void GetNandIds(DA_REPORT* report) {
    uint16_t count = 0;
    Get<uint16_t>(count);
    auto& ids = report->m_nand_flash_dev_code;
    std::ranges::fill(ids, uint16_t{0});
    for (size_t i = 0; i < count && ok(); ++i) {
      const uint16_t id = Read16(S_BK_DA_NO_RESPONSE);
      if (i < std::size(ids)) ids[i] = id;
    }
    report->m_nand_flash_id_count = std::min<uint16_t>(count, std::size(ids));
  }
};

bool IsFirstGeneration(uint16_t hw_code) {
  return hw_code == 0x2610 || hw_code == 0x2630 || hw_code == 0x2640;
}

// What comes before it isn't the agent's.
STATUS_E WaitForSyncChar(DA_cmd& da) {
  const Deadline deadline(AnswerTime(30000));
  Exchange x(da);
  while (x.Read8(S_BK_DA_NO_RESPONSE, 5000) != SYNC_CHAR && x.ok()) {
    if (deadline.IsOver()) x.Fail(S_BK_DA_SYNC_INCORRECT);
  }
  return x.result();
}

// The pool of a NAND's spare blocks, in bytes when the layout knows the size of a block.
void SyncBmtInfoWithDA(Exchange& x, const DL_HANDLE& dl) {
  const auto& bmt = dl.m_bmt_size_info;
  const uint32_t size = bmt.block_size != 0 ? bmt.block_count * bmt.block_size : bmt.block_count;
  x.Write8(S_BK_DA_INIT_SYNC_ERROR, bmt.block_size != 0);
  x.Write32(S_BK_DA_INIT_SYNC_ERROR, dl.m_is_combo_nand ? 0 : size);
}

STATUS_E SendConfiguration(const Burnkit_Connect_Arg& arg, DA_cmd& da, const DA_REPORT& report) {
  constexpr STATUS_E kFailed = S_BK_DA_INIT_SYNC_ERROR;
  constexpr uint8_t kResetKey = 0x50;
  Exchange x(da);
  x.Write8(kFailed, report.m_brom_ver);
  x.Write8(kFailed, report.m_bloader_ver);
  for (const uint32_t chip_select : arg.m_nor_chip_select) {
    x.Write8(kFailed, static_cast<uint8_t>(chip_select));
  }
  x.Write8(kFailed, static_cast<uint8_t>(arg.m_nand_chip_select));
  x.Write32(kFailed, arg.m_p_nand_acccon ? *arg.m_p_nand_acccon : kUsualNandTiming);
  SyncBmtInfoWithDA(x, *arg.m_dl_handle);
  x.Write8(kFailed, arg.force_charge == 0 ? 1 : arg.force_charge == 1 ? 0 : 2);
  x.Write8(kFailed, arg.reset_key != kResetKey);
  x.Write8(kFailed, static_cast<uint8_t>(report.m_ext_clock));
  x.Write8(kFailed, static_cast<uint8_t>(arg.m_dl_handle->m_boot_channel));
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
  return bbchip_type == 141 || bbchip_type == 145 || bbchip_type == 153 || bbchip_type == 161;
}

STATUS_E FinishPreProcess(const Burnkit_Connect_Arg& arg, DA_cmd& da, DA_REPORT* report) {
  ReportReader x(da);
  if (x.Read8(S_BK_DA_NO_RESPONSE, 20000) == kFirstTime) {
    FuncTrace().Print("proceed 1st time download pre-process ... (it takes about 10~15 seconds) ");
    if (arg.m_cb_security_pre_process_notify) {
      arg.m_cb_security_pre_process_notify(arg.m_cb_security_pre_process_notify_arg);
    }
    x.Read8(S_BK_DA_NO_RESPONSE, 120000);
  }
  x.Get<uint32_t>(report->m_download_status);
  x.Get<uint32_t>(report->m_boot_style);
  if (x.Read8(S_BK_DA_NO_RESPONSE) != SOC_OK) x.Fail(S_DA_SOC_CHECK_FAIL);
  return x.result();
}

}  // namespace

STATUS_E DADownloadBase::DA_Download_Init(const Burnkit_Connect_Arg& arg, DA_cmd& da,
                                          DA_REPORT* report) {
  if (!report || !arg.m_dl_handle) return S_INVALID_ARGUMENTS;
  const STATUS_E synchronised = WaitForSyncChar(da);
  if (synchronised != S_DONE) return synchronised;
  report->m_extra_storage_ret = S_DA_INVALID_STORAGE_TYPE;
  if (IsFirstGeneration(report->m_bbchip_hw_code)) return S_DONE;
  da.m_send_phone_info = report->m_bbchip_hw_code == kQX2680;

  ReportReader x(da);
  x.Get<uint32_t>(report->m_nand_ret);
  x.GetNandIds(report);
  x.Get<uint32_t>(report->m_emmc_ret);
  x.Get<uint32_t>(report->m_emmc_cid);
  x.Write8(S_BK_DA_INIT_SYNC_ERROR, ACK);
  FuncTrace().Print("nand(%d), emmc(%d), ret(%d)", report->m_nand_ret, report->m_emmc_ret,
                    x.result());
  return x.result();
}

STATUS_E DADownloadBase::DA_Download_Loop(const Burnkit_Connect_Arg& arg, DA_cmd& da,
                                          DA_REPORT* report) {
  if (!report || !arg.m_dl_handle) return S_INVALID_ARGUMENTS;
  ReportReader x(da);
  x.Get<uint8_t>(report->m_da_major_ver);
  x.Get<uint8_t>(report->m_da_minor_ver);
  const uint8_t chip = x.Read8(S_BK_DA_NO_RESPONSE);
  const DACmd* const command_set = FindDACmd(report->m_bbchip_hw_code);
  if (!command_set) x.Fail(S_BK_DA_VERSION_INCORRECT);
  if (chip == kUnknownChip) x.Fail(S_DA_UNSUPPORTED_BBCHIP);
  FuncTrace().Print("DA_v%u.%u ", report->m_da_major_ver, report->m_da_minor_ver);

  x.Do(S_BK_DA_INIT_SYNC_ERROR, [&] { return SendConfiguration(arg, da, *report); });
  if (x.ok()) Pause(1000);
  x.Do(S_BK_DA_INIT_SYNC_ERROR, [&] { return command_set->SyncWithDA(arg, da, *report); });
  x.Do(S_BK_DA_NO_RESPONSE, [&] { return ReadReport(da, report); });
  if (!x.ok()) return x.result();
  DumpDAReport(*report);
  if (HasNoStorage(*report)) return S_BK_GET_MEMORY_FAIL;
  if (TellsBmtBlockCount(report->m_bbchip_type)) m_bmt_block_count = x.Read32(S_BK_DA_NO_RESPONSE);
  x.Do(S_BK_DA_NO_RESPONSE, [&] { return FinishPreProcess(arg, da, report); });
  return x.result();
}

void DADownloadBase::UpdateBmtInfo(const DA_REPORT& report, DL_HANDLE* dl) const {
  const uint32_t block_size = uint32_t{report.m_nand_pages_per_block} * report.m_nand_pagesize;
  if (report.m_nand_ret != S_DONE || block_size == 0) return;
  const auto updated = [&] {
    Layout::BmtSizeInfo bmt = dl->m_bmt_size_info;
    if (!dl->m_is_combo_nand && bmt.block_size != 0) {
      const uint64_t size = uint64_t{bmt.block_count} * bmt.block_size;
      bmt.block_count = static_cast<uint32_t>(size / block_size);
      bmt.block_size = block_size;
    }
    if (m_bmt_block_count) bmt.block_count = *m_bmt_block_count;
    if (dl->m_is_combo_nand) bmt = {bmt.block_count, block_size, bmt.block_count * block_size};
    return bmt;
  };
  {
    const rwlock_read_sentry lock(dl->m_rwlock);
    if (updated() == dl->m_bmt_size_info) return;
  }
  const rwlock_write_sentry lock(dl->m_rwlock);
  dl->m_bmt_size_info = updated();
}

}  // namespace burnkit
