#include "BurnkitLib/agent/da_sync.h"

#include <algorithm>
#include <cstring>

#include "BurnkitLib/agent/exchange.h"
#include "BurnkitLib/host/trace.h"
#include "BurnkitLib/images/da_handle.h"
#include "BurnkitLib/images/dl_handle.h"

namespace burnkit {
namespace {

constexpr uint32_t kStagePacket = 4096;

STATUS_E FindSecondStage(const Burnkit_Connect_Arg& arg, const DA_REPORT& report,
                         DALoadRegion* stage) {
  if (!arg.m_boot_arg.m_da_handle) return S_DA_HANDLE_IS_NOT_READY;
  const DAEntry* const entry = arg.m_boot_arg.m_da_handle->m_da_entry_set.GetDAEntry(
      report.m_bbchip_hw_code, report.m_bbchip_sw_ver);
  return entry ? entry->QueryDALoadRegion(DA_SECTION_DA_LOOP, stage) : S_UNSUPPORTED_VER_OF_DA;
}

// Agents of the first generation look for a NAND flash in a table that they are sent.
STATUS_E DACmdV3(const Burnkit_Connect_Arg& arg, DA_cmd& da, const DA_REPORT& report) {
  Exchange x(da);
  if (x.Read8(S_BK_DA_INIT_SYNC_ERROR) != ACK) return x.result();  // no NAND controller
  DALoadRegion table;
  x.Do(S_INVALID_DA_FILE, [&] { return FindSecondStage(arg, report, &table); });
  const uint32_t entry_size = x.Read32(S_BK_DA_INIT_SYNC_ERROR);
  if (entry_size == 0) x.Fail(S_BK_DA_INIT_SYNC_ERROR);
  if (!x.ok()) return x.result();
  const uint32_t count = static_cast<uint32_t>(table.m_buf.size() / entry_size);
  x.Write32(S_BK_DA_INIT_SYNC_ERROR, count);
  x.Ack(S_BK_DA_INIT_SYNC_ERROR, S_BK_DA_INIT_SYNC_ERROR);
  for (uint32_t i = 0; i < count && x.ok(); ++i) {
    x.Write(S_BK_DA_INIT_SYNC_ERROR, &table.m_buf[size_t{i} * entry_size], entry_size);
    const uint8_t answer = x.Read8(S_BK_DA_INIT_SYNC_ERROR, 3000);
    if (answer == ACK) break;  // that's it
    if (answer != CONT_CHAR) x.Fail(S_BK_DA_INIT_SYNC_ERROR);
  }
  return x.result();
}

STATUS_E SendSecondStage(DA_cmd& da, const DALoadRegion& stage) {
  const uint32_t length = static_cast<uint32_t>(stage.m_buf.size());
  const uint32_t rest = length % kStagePacket;
  Exchange x(da);
  x.Write32(S_TIMEOUT, stage.m_start_addr);
  x.Write32(S_TIMEOUT, length);
  x.Write32(S_TIMEOUT, kStagePacket);
  x.Ack(S_TIMEOUT, S_TIMEOUT);
  for (uint32_t sent = 0; sent < length - rest && x.ok(); sent += kStagePacket) {
    x.Write(S_TIMEOUT, &stage.m_buf[sent], kStagePacket);
    x.Ack(S_TIMEOUT, S_TIMEOUT);
  }
  // The agent answers the rest, too, when it is empty.
  if (rest != 0) x.Write(S_TIMEOUT, &stage.m_buf[length - rest], rest);
  x.Read8(S_TIMEOUT);
  const uint8_t started = x.Read8(S_TIMEOUT);
  x.Write8(S_TIMEOUT, ACK);
  FuncTrace().Print("baseaddr=%x, length=%x, received=%x, ret(%d)", stage.m_start_addr, length,
                    started, x.result());
  return x.result();
}

STATUS_E DACmdV4(const Burnkit_Connect_Arg& arg, DA_cmd& da, const DA_REPORT& report) {
  Exchange x(da);
  if (x.Read32(S_BK_DA_NO_RESPONSE) != 0) {
    // The second stage has no room until a boot loader's settings have brought the DRAM up.
    FuncTrace(TraceKind::kError).Print("DRAM isn't ready to use.");
    return S_UNSUPPORTED_OPERATION;
  }
  if (report.m_bbchip_hw_code == kQX2680) {
    for (int i = 0; i < 5; ++i) x.Read32(S_BK_DA_NO_RESPONSE);  // for people only
  }
  DALoadRegion stage;
  x.Do(S_INVALID_DA_FILE, [&] { return FindSecondStage(arg, report, &stage); });
  x.Do(S_TIMEOUT, [&] { return SendSecondStage(da, stage); });
  return x.result();
}

STATUS_E SendFlag(DA_cmd& da, const char* name, bool value) {
  FuncTrace().Print("%s(%u)", name, value);
  return MapFailure(da.WriteNumber<uint32_t>(value), S_BK_DA_INIT_SYNC_ERROR);
}

STATUS_E NewComboDASyncCmdDecorator(const Burnkit_Connect_Arg& arg, DA_cmd& da, const DA_REPORT&) {
  return SendFlag(da, "is_new_combo", arg.m_dl_handle->IsNewCombo());
}

STATUS_E GPTDASyncCmdDecorator(const Burnkit_Connect_Arg& arg, DA_cmd& da, const DA_REPORT&) {
  return SendFlag(da, "is_gpt_solution", arg.m_dl_handle->IsGPTLayout());
}

STATUS_E QX2670DASyncCmdDecorator(const Burnkit_Connect_Arg& arg, DA_cmd& da, const DA_REPORT&) {
  const RomFile* const preloader = arg.m_dl_handle->Preloader();
  return SendFlag(da, "is_force_enable_dram", preloader && preloader->m_flu.IsLoaded());
}

STATUS_E SkipDLInfoDASyncCmdDecorator(const Burnkit_Connect_Arg& arg, DA_cmd& da,
                                      const DA_REPORT&) {
  return SendFlag(da, "skip_dl_info", arg.m_dl_handle->m_general_setting.skip_write_dl_info);
}

// How much of which partition the storage keeps in its faster, single-level cells.
STATUS_E SLCDASyncCmdDecorator(const Burnkit_Connect_Arg& arg, DA_cmd& da, const DA_REPORT&) {
  struct Record {
    char name[16];
    uint32_t percent;  // little-endian
  };
  std::map<std::string, uint32_t> percentages = arg.m_dl_handle->m_slc_percentage;
  if (percentages.empty()) percentages["FF"] = 255;
  Record records[4] = {};
  uint32_t count = 0;
  for (const auto& [name, percent] : percentages) {
    if (count == std::size(records) || name.size() > sizeof(Record::name)) {
      return S_DL_SCAT_INCORRECT_FORMAT;
    }
    Record& record = records[count++];
    std::memcpy(record.name, name.data(), name.size());
    record.percent = percent;
  }
  Exchange x(da);
  x.Write32(S_BK_DA_INIT_SYNC_ERROR, count);
  x.Write(S_BK_DA_INIT_SYNC_ERROR, records, count * sizeof(Record));
  return x.result();
}

constexpr DACmd kDACmds[] = {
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
    {0x9300, DACmdV4, {}},
    {0x9301, DACmdV4, {}},
    {0x9310, DACmdV4, {}},
    {0x9311, DACmdV4, {}},
};

}  // namespace

const DACmd* FindDACmd(uint16_t bbchip_hw_code) {
  const auto* const found =
      std::find_if(std::begin(kDACmds), std::end(kDACmds),
                   [&](const DACmd& row) { return row.bbchip_hw_code == bbchip_hw_code; });
  return found == std::end(kDACmds) ? nullptr : found;
}

STATUS_E DACmd::SyncWithDA(const Burnkit_Connect_Arg& arg, DA_cmd& da,
                           const DA_REPORT& report) const {
  for (const Sync decorator : decorators) {
    const STATUS_E result = decorator ? decorator(arg, da, report) : S_DONE;
    if (result != S_DONE) return result;
  }
  return command_set(arg, da, report);
}

}  // namespace burnkit
