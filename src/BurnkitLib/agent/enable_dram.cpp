#include "BurnkitLib/agent/enable_dram.h"

#include <algorithm>

#include "BurnkitLib/agent/agent_exchange.h"
#include "BurnkitLib/agent/command_codes.h"
#include "BurnkitLib/emi/records.h"
#include "BurnkitLib/host/debugconf.h"

namespace burnkit {
namespace {

constexpr uint32_t kApplyWord = 0x80000001;

// The pieces that all forms of the command are made of.
class DramExchange : public AgentExchange {
 public:
  DramExchange(DA_cmd& da, DA_REPORT* report) : AgentExchange(da), m_report(*report) {}

  void Open(uint32_t version) {
    m_report.m_ext_ram_ret = S_DA_DEVICE_NOT_FOUND;
    FuncTrace().Print("Send DA_ENABLE_DRAM(0x%02X).", DA_ENABLE_DRAM);
    Write8(2, DA_ENABLE_DRAM);
    Write32(4, version);
    if (Read8(5) == ACK || !ok()) return;
    FuncTrace(TraceKind::kError).Print("DA not support(%x)!!", version);
    Fail(6);
  }

  void SendRecord(std::span<const uint8_t> record) {
    const uint32_t expected = Read32(10);
    if (!Agree(expected == record.size(), 11)) {
      FuncTrace(TraceKind::kError)
          .Print("Information mismatch (%u != %zu)", expected, record.size());
    }
    SendWithSum(record);
  }

  void SendTable(std::span<const uint8_t> table) {
    const uint32_t record_length = Read32(10);
    if (!Agree(record_length != 0 && table.size() % record_length == 0, 11)) {
      FuncTrace(TraceKind::kError)
          .Print("EMI structure does not align(len(%zu)%%r_len(%u) != 0).", table.size(),
                 record_length);
    }
    Write32(9, static_cast<uint32_t>(table.size()));
    SendWithSum(table);
  }

  void Apply(uint32_t word) {
    if (ok()) FuncTrace().Print("Apply DRAM configuration (%x)", word);
    Write32(19, word);
    Detect(/*always_whole=*/false);
  }

  // After a first record the agent says no more than that the detection has failed.
  void Detect(bool always_whole) {
    if (ok()) m_report.m_ext_ram_ret = S_DA_DEVICE_NOT_FOUND;
    const STATUS_E found = static_cast<STATUS_E>(Read32(20));
    if (found == S_DONE || always_whole) {
      const uint8_t type = Read8(21), chip_select = Read8(21);
      const uint64_t size = Read64(22);
      if (!ok()) return;
      m_report.m_ext_ram_type = type;
      m_report.m_ext_ram_chip_select = chip_select;
      m_report.m_ext_ram_size = size;
      FuncTrace().Print(
          "DA_REPORT: EXT_RAM: m_ext_ram_ret=\"%s\"(%d), m_ext_ram_type(0x%02X)=\"%s\", "
          "m_ext_ram_chip_select(0x%02X)=\"%s\", m_ext_ram_size(0x%08lX).",
          StatusToString(found), found, type, HWRamTypeToString(type), chip_select,
          HWChipSelectToString(chip_select), size);
    }
    m_report.m_ext_ram_ret = found;
    if (found != S_DONE) FuncTrace(TraceKind::kError).Print("DRAM detection failed! ");
    Fail(found);
  }

 private:
  // Says ACK or NACK, as the steps from `step` on. False when it has said NACK.
  bool Agree(bool agrees, STATUS_E step) {
    if (!ok()) return true;
    Write8(agrees ? step : step + 1, agrees ? ACK : NACK);
    if (!agrees) Fail(step + 2);
    return agrees;
  }

  void SendWithSum(std::span<const uint8_t> bytes) {
    if (!bytes.empty()) Write(14, bytes.data(), static_cast<uint32_t>(bytes.size()));
    const uint16_t found = Read16(15), sent = CalcCheckSum16(bytes);
    if (!Agree(found == sent, 16)) {
      FuncTrace(TraceKind::kError).Print("checksum mismatch (%x != %x)", found, sent);
    }
  }

  DA_REPORT& m_report;
};

void DAEnableDramCmd(DramExchange& x, uint32_t version, std::span<const uint8_t> record,
                     uint32_t apply_word) {
  x.Open(version);
  if (version != kAgentsOwnSetting) x.SendRecord(record);
  x.Apply(apply_word);
}

// With the DRAM up, it can name its maker.
void DAComboDiscreteEnableDramCmd(DramExchange& x, const EMISetting& emi, DRAM_SETTING* setting) {
  x.Write8(1, ACK);
  const uint32_t maker = x.Read32(2);
  if (x.ok()) FuncTrace().Print("DRAM manufacture ID(%u).", maker);
  x.Do(3, [&] { return emi.QueryDramEMISettingByManufacturerID(maker, setting); });
  x.SendRecord(emi.GetDramEMISettingData(*setting));
  x.Detect(/*always_whole=*/true);
}

void DAComboMcpEncEnableDramCmd(DramExchange& x, EMISetting& emi, DRAM_SETTING* setting) {
  x.Open(emi.version);
  if (emi.version != kAgentsOwnSetting) {
    emi.dram_info = {x.Read32(7), x.Read32(7), x.Read32(7), x.Read32(7)};
    x.Do(7, [&] { return emi.GetDramEMISetting(setting); });
    x.SendRecord(emi.GetDramEMISettingData(*setting));
  }
  x.Apply(kApplyWord);
}

void DAComboPlatformDramCmd(DramExchange& x, const EMISetting& emi) {
  x.Open(emi.version);
  x.SendTable(emi.GetDramEMISettingData({}));
  x.Apply(kApplyWord);
}

}  // namespace

STATUS_E DoEnableDramCmd(DA_cmd& da, EMISetting& emi, DA_REPORT* report) {
  DRAM_SETTING setting{};
  const STATUS_E found = emi.GetDramEMISetting(&setting);  // which may change the kind
  FuncTrace().Print("dram type: %u", static_cast<uint32_t>(emi.kind));
  DramExchange x(da, report);
  if (emi.kind == DramKind::kWholeList) {
    DAComboPlatformDramCmd(x, emi);
  } else if (emi.kind == DramKind::kByDramInfo) {
    DAComboMcpEncEnableDramCmd(x, emi, &setting);
  } else if (found != S_DONE) {
    return found;
  } else {
    DAEnableDramCmd(x, emi.version, emi.GetDramEMISettingData(setting), kApplyWord);
    if (emi.kind == DramKind::kComboDiscrete) DAComboDiscreteEnableDramCmd(x, emi, &setting);
  }
  return x.result();
}

STATUS_E CMD_EnableDRAM(DA_cmd& da, const DRAM_SETTING& setting, DA_REPORT* report) {
  struct Row {
    int32_t version;
    size_t length;
  };
  static constexpr Row kRows[] = {{6, 60}, {7, 64}, {8, 136}, {10, 184}, {11, 168}};
  const Row* const row = std::ranges::find(kRows, setting.m_version, &Row::version);
  const bool is_known = row != std::end(kRows);
  if (!is_known) {
    FuncTrace(TraceKind::kWarning).Print("verion(%d) is not supported!!", setting.m_version);
  }
  DramExchange x(da, report);
  DAEnableDramCmd(x, is_known ? row->version : kAgentsOwnSetting,
                  BytesOf(setting.emi_setting).first(is_known ? row->length : 0),
                  debugconf::instance().get_hex("dram.cfg", kApplyWord));
  return x.result();
}

}  // namespace burnkit
