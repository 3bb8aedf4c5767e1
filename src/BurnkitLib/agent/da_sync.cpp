#include "BurnkitLib/agent/da_sync.h"

#include <algorithm>
#include <cstring>

#include "BurnkitLib/agent/enable_dram.h"
#include "BurnkitLib/agent/report_reader.h"
#include "BurnkitLib/host/trace.h"
#include "BurnkitLib/images/da_handle.h"
#include "BurnkitLib/images/dl_handle.h"

namespace burnkit {
namespace {

constexpr uint32_t kStagePacket = 4096;
constexpr uint8_t kSecondStageRuns = 0x78;

STATUS_E FindSecondStage(const Burnkit_Connect_Arg& arg, const DA_REPORT& report,
                         DALoadRegion* stage) {
  if (!arg.m_boot_arg.m_da_handle) {
    FuncTrace(TraceKind::kError).Print("DA_HANDLE is NULL! ");
    return S_DA_HANDLE_IS_NOT_READY;
  }
  const DAEntry* const entry = arg.m_boot_arg.m_da_handle->m_da_entry_set.GetDAEntry(
      report.m_bbchip_hw_code, report.m_bbchip_sw_ver);
  return entry ? entry->QueryDALoadRegion(DA_SECTION_DA_LOOP, stage) : S_UNSUPPORTED_VER_OF_DA;
}

// Agents of the first generation look for a NAND flash in a table that they are sent.
STATUS_E DACmdV3(const Burnkit_Connect_Arg& arg, DA_cmd& da, DA_REPORT* report) {
  constexpr STATUS_E kFailed = S_BK_DA_INIT_SYNC_ERROR;
  FuncTrace().Print("detect NAND Flash ...");
  AgentExchange x(da);
  if (x.Read8(kFailed) != ACK) {
    if (x.ok()) FuncTrace(TraceKind::kError).Print("NFI not supported!");
    return x.result();
  }
  DALoadRegion table;
  x.Fail(FindSecondStage(arg, *report, &table));
  const uint32_t entry_size = x.Read32(kFailed);
  if (entry_size == 0) x.Fail(kFailed);
  if (!x.ok()) return x.result();
  const uint32_t count = static_cast<uint32_t>(table.m_buf.size() / entry_size);
  FuncTrace().Print("send the number of NAND flash entry (%zu/%u=%u) ...) ", table.m_buf.size(),
                    entry_size, count);
  x.Write32(kFailed, count);
  x.Ack(kFailed, kFailed);
  for (uint32_t i = 0; i < count && x.ok(); ++i) {
    x.Write(kFailed, &table.m_buf[size_t{i} * entry_size], entry_size);
    const uint8_t answer = x.Read8(kFailed, 3000);
    if (answer == ACK) {
      FuncTrace().Print("Times(%u): Find the NAND device...)", i);
      break;
    }
    if (x.ok() && answer != CONT_CHAR) {
      FuncTrace(TraceKind::kError).Print("detect NAND Flash fail! Response = 0x%02X!", answer);
      return kFailed;
    }
  }
  if (x.ok()) FuncTrace().Print("detect NAND Flash Done!");
  return x.result();
}

// The second stage has no room until a boot loader's settings have brought the DRAM up. The agent
// tells which storage it has, since the settings are chosen by that.
STATUS_E EnableDram(const DL_HANDLE& dl, DA_cmd& da, DA_REPORT* report) {
  report->m_sdmmc_ret = S_DA_DEVICE_NOT_FOUND;
  ReportReader x(da);
  x.Get<uint32_t>(report->m_emmc_ret);
  x.Get<uint32_t>(report->m_emmc_cid);
  x.Get<uint32_t>(report->m_nand_ret);
  x.GetNandIds(report);
  if (!x.ok()) return x.result();
  const auto& cid = report->m_emmc_cid;
  FuncTrace().Print("Receive EMMC status=%d ", report->m_emmc_ret);
  FuncTrace().Print("Receive eMMC ID=0x%x %x %x %x.", cid[0], cid[1], cid[2], cid[3]);
  FuncTrace().Print("Receive NAND status=%d ", report->m_nand_ret);

  const rwlock_read_sentry lock(dl.m_rwlock);
  std::optional<EMISetting> emi = CreateEMISetting(dl, *report);
  if (!emi) return S_DL_GET_DRAM_SETTING_FAIL;
  const STATUS_E result = DoEnableDramCmd(da, *emi, report);
  if (result != S_DONE) {
    FuncTrace(TraceKind::kError).Print("DoEnableDramCmd(): fail! ret(%d). ", result);
  }
  return MapFailure(result, S_BK_ENABLE_DRAM_FAIL);
}

STATUS_E SendSecondStage(DA_cmd& da, const DALoadRegion& stage) {
  const uint32_t length = static_cast<uint32_t>(stage.m_buf.size());
  const uint32_t rest = length % kStagePacket;
  FuncTrace().Print("baseaddr=%x, length=%x, packet size = %x", stage.m_start_addr, length,
                    kStagePacket);
  AgentExchange x(da);
  x.Write32(S_TIMEOUT, stage.m_start_addr);
  x.Write32(S_TIMEOUT, length);
  x.Write32(S_TIMEOUT, kStagePacket);
  x.Ack(S_TIMEOUT, S_TIMEOUT);
  for (uint32_t sent = 0; sent < length - rest && x.ok(); sent += kStagePacket) {
    x.Write(S_TIMEOUT, &stage.m_buf[sent], kStagePacket);
    x.Ack(S_TIMEOUT, S_TIMEOUT);
  }
  // The agent answers the rest, too, when it is empty. From here on its report tells whether it
  // runs, not what it answers.
  if (rest != 0) x.Write(S_BK_DA_NO_RESPONSE, &stage.m_buf[length - rest], rest);
  const uint8_t answer = x.Read8(S_BK_DA_NO_RESPONSE);
  if (!x.ok()) return x.result();
  if (answer != ACK) FuncTrace().Print("i=%x, %x.", length / kStagePacket, answer);
  FuncTrace().Print("send finished");
  const uint8_t started = x.Read8(S_BK_DA_NO_RESPONSE);
  if (started == kSecondStageRuns) {
    FuncTrace().Print("receive from DADram().");
  } else if (x.ok()) {
    FuncTrace().Print("receive = %x", started);
  }
  x.Write8(S_BK_DA_NO_RESPONSE, ACK);
  return x.result();
}

STATUS_E DACmdV4(const Burnkit_Connect_Arg& arg, DA_cmd& da, DA_REPORT* report) {
  AgentExchange x(da);
  if (x.Read32(S_TIMEOUT) != 0) {
    x.Fail(EnableDram(*arg.m_dl_handle, da, report));
  } else if (x.ok()) {
    FuncTrace().Print("DRAM is ready to use.");
  }
  if (report->m_bbchip_hw_code == kHwCodeQX2680) {
    uint32_t words[5];
    for (uint32_t& word : words) word = x.Read32(S_TIMEOUT);
    if (words[0] == 3) {
      FuncTrace().Print("Raw_0=0x%x, Raw_1=0x%x, CJ_0=%d, CJ_1=%d.", words[1], words[2], words[3],
                        words[4]);
    }
  }
  DALoadRegion stage;
  x.Do(S_INVALID_DA_FILE, [&] { return FindSecondStage(arg, *report, &stage); });
  x.Do(S_TIMEOUT, [&] { return SendSecondStage(da, stage); });
  return x.result();
}

STATUS_E SendFlag(DA_cmd& da, const char* name, bool value) {
  const STATUS_E result = da.WriteNumber<uint32_t>(value);
  VelkTrace(result == S_DONE ? TraceKind::kDebug : TraceKind::kError)
      .Print(result == S_DONE ? "Write %s(%u) OK!" : "Write %s(%u) failed!", name, value);
  return MapFailure(result, S_BK_DA_INIT_SYNC_ERROR);
}

STATUS_E NewComboDASyncCmdDecorator(const DL_HANDLE& dl, DA_cmd& da) {
  return SendFlag(da, "is_new_combo", dl.IsNewCombo());
}

STATUS_E GPTDASyncCmdDecorator(const DL_HANDLE& dl, DA_cmd& da) {
  return SendFlag(da, "is_gpt_solution", dl.IsGPTLayout());
}

STATUS_E QX2670DASyncCmdDecorator(const DL_HANDLE& dl, DA_cmd& da) {
  const RomFile* const preloader = dl.Preloader();
  return SendFlag(da, "is_force_enable_dram", preloader && preloader->m_flu.IsLoaded());
}

STATUS_E SkipDLInfoDASyncCmdDecorator(const DL_HANDLE& dl, DA_cmd& da) {
  return SendFlag(da, "skip_dl_info", dl.m_general_setting.skip_write_dl_info);
}

// How much of which partition the storage keeps in its faster, single-level cells.
STATUS_E SLCDASyncCmdDecorator(const DL_HANDLE& dl, DA_cmd& da) {
  struct Record {
    char name[16];
    uint32_t percent;  // little-endian
  };
  std::map<std::string, uint32_t> percentages = dl.m_slc_percentage;
  if (percentages.empty()) {
    FuncTrace().Print("no partition need SLC percent! -----sent default value to DA!!!");
    percentages["FF"] = 255;
  }
  Record records[4] = {};
  uint32_t count = 0;
  for (const auto& [name, percent] : percentages) {
    FuncTrace().Print("SLC_PERCENT[%u]=[name:%s, percent:%u]", count, name.c_str(), percent);
    if (count == std::size(records) || name.size() > sizeof(Record::name)) {
      FuncTrace(TraceKind::kError).Print("The agent takes four names of 16 characters at most.");
      return S_DL_SCAT_INCORRECT_FORMAT;
    }
    Record& record = records[count++];
    std::memcpy(record.name, name.data(), name.size());
    record.percent = percent;
  }
  AgentExchange x(da);
  x.Write32(S_BK_DA_INIT_SYNC_ERROR, count);
  x.Write(S_BK_DA_INIT_SYNC_ERROR, records, count * sizeof(Record));
  if (!x.ok()) FuncTrace(TraceKind::kError).Print("Write SLC_percent failed!ret(0x%x)", x.result());
  return x.result();
}

constexpr DACmdBase kDACmds[] = {
    {0x2610, DACmdV3, {}},
    {0x2630, DACmdV3, {}},
    {0x2640, DACmdV3, {}},
    {0x2590, DACmdV4, {NewComboDASyncCmdDecorator}},
    {0x2660, DACmdV4, {NewComboDASyncCmdDecorator}},
    {0x2670, DACmdV4, {QX2670DASyncCmdDecorator}},
    {0x2680, DACmdV4, {GPTDASyncCmdDecorator}},
    {0x2650, DACmdV4, {SLCDASyncCmdDecorator}},
    {0x3250, DACmdV4, {SLCDASyncCmdDecorator}},
    {0x3230, DACmdV4, {SkipDLInfoDASyncCmdDecorator, SLCDASyncCmdDecorator}},
    {0x2000, DACmdV4, {}},
    {0x2030, DACmdV4, {}},
    {0x2600, DACmdV4, {}},
    {0x2690, DACmdV4, {}},
    {0x2770, DACmdV4, {}},
    {0x2820, DACmdV4, {}},
    {0x2830, DACmdV4, {}},
    {0x2840, DACmdV4, {}},
    {0x2990, DACmdV4, {}},
    {0x3000, DACmdV4, {}},
    {0x3190, DACmdV4, {}},
    {0x3200, DACmdV4, {}},
    {0x3240, DACmdV4, {}},
    {0x3280, DACmdV4, {}},
    {0x3390, DACmdV4, {}},
    {0x9301, DACmdV4, {}},
    {0x9310, DACmdV4, {}},
    {0x9311, DACmdV4, {}},
};

const DACmdBase* FindRow(uint16_t hw_code) {
  const auto* const row = std::ranges::find(kDACmds, hw_code, &DACmdBase::bbchip_hw_code);
  return row == std::end(kDACmds) ? nullptr : row;
}

}  // namespace

const DACmdBase* DACmdBaseFactory::DACmdBaseCreator(uint16_t bbchip_hw_code) {
  if (const DACmdBase* const row = FindRow(bbchip_hw_code)) return row;
  const uint32_t type = BBChipIDMap::Find(bbchip_hw_code).m_bbchip_type;
  return FindRow(BBChipIDMap::FindByType(type).DigitalDie.hw_code);
}

bool DACmdBase::IsFirstGeneration() const { return command_set == DACmdV3; }

STATUS_E DACmdBase::SyncWithDA(const Burnkit_Connect_Arg& arg, DA_cmd& da,
                               DA_REPORT* report) const {
  for (const Decorator decorator : decorators) {
    if (!decorator) continue;
    const rwlock_read_sentry lock(arg.m_dl_handle->m_rwlock);
    const STATUS_E result = decorator(*arg.m_dl_handle, da);
    if (result != S_DONE) return result;
  }
  return command_set(arg, da, report);
}

}  // namespace burnkit
