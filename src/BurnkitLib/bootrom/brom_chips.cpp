// Which chips there are, and the object for each.
#include <algorithm>
#include <iterator>
#include <string>

#include "BurnkitLib/bootrom/brom_qx2550.h"
#include "BurnkitLib/bootrom/legacy_chips.h"
#include "BurnkitLib/host/chip_types.h"
#include "BurnkitLib/host/last_error.h"
#include "BurnkitLib/host/steps.h"
#include "BurnkitLib/host/trace.h"
#include "System/text.h"

namespace burnkit {
namespace {

// What sets the boot ROM of one type of chip apart from the others.
struct BRomChipRow {
  uint32_t bbchip_type;
  const char* class_name;  // in the log

  uint32_t watchdog;       // its mode register; 0: the agent disarms it
  uint32_t watchdog_mode;  // what disarms it, below the write key
  bool arms_watchdog;      // by the same register, to reset the target into a new boot mode

  // Where the boot mode is kept: in this register, or in a byte of the boot ROM's reserved region
  // when it is 0.
  uint32_t boot_mode_register;

  // For chips that want code of their own.
  std::unique_ptr<BRom_Base> (*make)(BRomSettings, const BBChipID&, const BRomChipRow&) = nullptr;
};

// A chip that its row describes. It keeps its power and needs no other map of its memory.
class BRom_Chip : public BRom_QX2550 {
 public:
  BRom_Chip(BRomSettings settings, const BBChipID& chip, const BRomChipRow& row)
      : BRom_QX2550(std::move(settings), chip), m_row(row) {}

  STATUS_E SetReg_LockPowerKey() override { return S_DONE; }
  STATUS_E SetReg_ReleasePowerKey() override { return S_DONE; }
  STATUS_E SetReg_Remap() override { return S_DONE; }

  STATUS_E SetReg_DisableWatchDogTimer() override {
    if (m_row.watchdog == 0) {
      TraceWatchdog(
          "Move disable WDT to DA!!!(Since this will effect the adjustment of DDR_Reserve mode)");
      return S_DONE;
    }
    TraceWatchdog("Start to disable WDT");
    const uint32_t mode = WatchdogMode(m_row.watchdog_mode);
    const STATUS_E result = BRom_WriteCmd32(m_row.watchdog, {&mode, 1});
    if (result == S_DONE) TraceWatchdog("End to disable WDT");
    return MapFailure(result, 1);
  }

  STATUS_E SetReg_EnableWatchDogTimer() override {
    return m_row.arms_watchdog ? ResetByWatchdog(m_row.watchdog, m_row.watchdog + 0x14)
                               : BRom_QX2550::SetReg_EnableWatchDogTimer();
  }

  STATUS_E SetReg_BootMode(uint32_t mode) override {
    uint32_t stored = 0;
    STATUS_E result = S_DONE;
    if (m_row.boot_mode_register != 0) {
      result = BRom_WriteCmd32(m_row.boot_mode_register, {&mode, 1});
      if (result == S_DONE) result = BRom_ReadCmd32(m_row.boot_mode_register, {&stored, 1});
    } else {
      uint8_t byte = static_cast<uint8_t>(mode);
      mode = byte;
      result = BRom_WriteSysReserved(0, {&byte, 1});
      if (result == S_DONE) result = BRom_ReadSysReserved(0, {&byte, 1});
      stored = byte;
    }
    return CheckBootMode(m_row.class_name, result, mode, stored);
  }

 private:
  void TraceWatchdog(const char* text) const {
    VelkTrace(TraceKind::kDebug)
        .Print("%s::SetReg_DisableWatchDogTimer(): %s", m_row.class_name, text);
  }

  const BRomChipRow& m_row;
};

// Two models each report the same code. A fuse tells them apart.
class BRom_QX2770 : public BRom_Chip {
 public:
  using BRom_Chip::BRom_Chip;

  bool IsChipTypeMatch(uint32_t layout_chip_type) override {
    const bool is_first =
        layout_chip_type == QX2770 || layout_chip_type == QX2770M || layout_chip_type == QX2830;
    const bool is_second = layout_chip_type == QX2780T || layout_chip_type == QX2780M;
    uint32_t fuses = 0;
    if ((!is_first && !is_second) || ReadFuses(&fuses) != S_DONE) {
      return Mismatch(
          sys::Format("CHIP TYPE NOT match!!  \nscatterChipType: \t%u\ntargetChipType: \t%u",
                      layout_chip_type, GetBBChipType()));
    }
    return IsSecondModel(fuses) == is_second ||
           Mismatch(sys::Format("CHIP TYPE NOT match!!  target efuse value: 0x%08X", fuses));
  }

  STATUS_E RefineBBChipType() override {
    constexpr uint32_t kModels[][2] = {{QX2770, QX2780T}, {QX2770M, QX2780M}};
    uint32_t fuses = 0;
    const STATUS_E result = ReadFuses(&fuses);
    if (result != S_DONE) return MapFailure(result, S_BROM_CMD_READ32_REG_FAIL);
    uint32_t& type = m_bbchip_id.m_bbchip_type;
    for (const auto& models : kModels) {
      if (type == models[0] || type == models[1]) type = models[IsSecondModel(fuses)];
    }
    return S_DONE;
  }

 private:
  STATUS_E ReadFuses(uint32_t* fuses) { return BRom_ReadCmd32(0x102061B0, {fuses, 1}); }
  static bool IsSecondModel(uint32_t fuses) { return fuses >> 31; }

  static bool Mismatch(const std::string& text) {
    VelkTrace(TraceKind::kError).Print("BRom_QX2770::IsChipTypeMatch(): %s", text.c_str());
    SetLastErrorMessage(text);
    return false;
  }
};

// It needs no help to run without a battery.
class BRom_QX3240 : public BRom_Chip {
 public:
  using BRom_Chip::BRom_Chip;

  STATUS_E ForceCharge(uint32_t) override { return S_DONE; }
  bool IsPWRCmdSupported(uint32_t version) const override { return version == 1; }
};

// Its external id can be read only while display and graphics have power.
class BRom_QX3250 : public BRom_Chip {
 public:
  using BRom_Chip::BRom_Chip;

  STATUS_E SetReg_PowerOnDISPMFG() override {
    constexpr struct {
      uint32_t address, value;
    } GPU_reg[] = {
        {0x100062C0, 0x0000000D}, {0x1000C240, 0x00000101}, {0x1000C244, 0x820EA000},
        {0x10000048, 0x80000000}, {0x10006000, 0x0B160001}, {0x1000623C, 0x00000F16},
        {0x1000623C, 0x00000F1E}, {0x1000623C, 0x00000F0E}, {0x1000623C, 0x00000F0C},
        {0x1000623C, 0x00000F0D}, {0x100062C4, 0x00000F16}, {0x100062C4, 0x00000F1E},
        {0x100062C4, 0x00000F0E}, {0x100062C4, 0x00000F0C}, {0x100062C4, 0x00000F0D},
        {0x10006214, 0x00003F16}, {0x10006214, 0x00003F1E}, {0x10006214, 0x00003F0E},
        {0x10006214, 0x00003F0C}, {0x10006214, 0x00003F0D}, {0x10001220, 0x00000000},
    };
    for (const auto& [address, value] : GPU_reg) {
      const STATUS_E result = BRom_WriteCmd32(address, {&value, 1});
      if (result == S_DONE) continue;
      VelkTrace(TraceKind::kError).Print("BRom_QX3250::BRom_WriteCmd32 fail!");
      return MapFailure(result, 1);
    }
    return S_DONE;
  }
};

template <class Chip>
std::unique_ptr<BRom_Base> Make(BRomSettings settings, const BBChipID& chip,
                                const BRomChipRow& row) {
  return std::make_unique<Chip>(std::move(settings), chip, row);
}

constexpr BRomChipRow kRows[] = {
    {QX2660, "BRom_QX2660", 0, 0, false, 0x10206008},
    {QX2600, "BRom_QX2600", 0x10007000, 0, false, 0x10009008},
    {QX3240, "BRom_QX3240", 0x10000000, 0x2224, false, 0x10009008, Make<BRom_QX3240>},
    {QX2590, "BRom_QX2590", 0x10007400, 0, false, 0x10009008},
    {QX2690, "BRom_QX2690", 0x10007000, 0, false, 0x10206008},
    {QX3230, "BRom_QX2660", 0, 0, false, 0x10206008},
    {QX3280, "BRom_QX3280", 0, 0, false, 0x10206008},
    {QX2820, "BRom_QX2820", 0, 0, false, 0x10206008},
    {QX2030, "BRom_QX2030", 0x10007000, 0, false, 0x10009008},
    {QX3390, "BRom_QX3390", 0, 0, false, 0x10206008},
    {QX3190, "BRom_QX3390", 0, 0, false, 0x10206008},
    {QX3200, "BRom_QX3390", 0, 0, false, 0x10206008},
    {QX3370, "BRom_QX3390", 0, 0, false, 0x10206008},
    {QX2990, "BRom_QX2990", 0, 0, false, 0x10206008},
    {QX2770, "BRom_QX2770", 0x10212000, 0, true, 0x10206008, Make<BRom_QX2770>},
    {QX2650, "BRom_QX2650", 0x10007000, 0x64, true, 0x10009008},
    {QX2770M, "BRom_QX2770", 0x10212000, 0, true, 0x10206008, Make<BRom_QX2770>},
    {QX2830, "BRom_QX2770", 0x10212000, 0, true, 0x10206008, Make<BRom_QX2770>},
    {QX2780T, "BRom_QX2770", 0x10212000, 0, true, 0x10206008, Make<BRom_QX2770>},
    {QX2780M, "BRom_QX2770", 0x10212000, 0, true, 0x10206008, Make<BRom_QX2770>},
    {QX3250, "BRom_QX3250", 0, 0, false, 0x10206008, Make<BRom_QX3250>},
    {QX3300, "BRom_QX3300", 0x10007000, 0, true, 0},
    {QX2840, "BRom_QX2840", 0x10007000, 0, true, 0x10206008},
    {QX3000, "BRom_QX3000", 0x10007000, 0, true, 0x10206008},
    {QX3010, "BRom_QX3010", 0x10211000, 0, true, 0},
    {QX2000, "BRom_QX2000", 0x10007000, 0, true, 0x10206008},
    {TORVAN, "BRom_QX2010", 0x10211000, 0, true, 0},
    {QX2850, "BRom_QX2850", 0x10007000, 0, true, 0},
    {QX2850D, "BRom_QX2850D", 0x10007000, 0, true, 0},
    {QX2870, "BRom_QX2870", 0x10211000, 0, true, 0},
    {QX3260, "BRom_QX3260", 0x10007000, 0x64, true, 0},
    {QX2580, "BRom_QX2580", 0x10007000, 0x64, true, 0},
    {QX2890, "BRom_QX2890", 0x10007000, 0, true, 0},
    {QX2860, "BRom_QX2860", 0x10211000, 0, true, 0},
    {QX2800, "BRom_QX2800", 0x10007000, 0, true, 0},
    {QX3430, "BRom_QX3430", 0x10007000, 0x64, true, 0},
    {QX2900, "BRom_QX2900", 0x10007000, 0, true, 0},
    {QX2930, "BRom_QX2930", 0x10007000, 0, true, 0},
    {QX3360, "BRom_QX3360", 0x10007000, 0, true, 0},
    {QX2880, "BRom_QX2880", 0x10007000, 0, true, 0},
    {QX2950, "BRom_QX2950", 0x10007000, 0, true, 0},
    {QX3270, "BRom_QX3270", 0x10007000, 0, true, 0},
    {QX2920, "BRom_QX2920", 0x10007000, 0, true, 0},
    {QX2970, "BRom_QX2970", 0x10007000, 0, true, 0},
    {QX3110, "BRom_QX3110", 0x10007000, 0, true, 0},
    {QX3340, "BRom_QX3340", 0x10007000, 0, true, 0},
    {QX3070, "BRom_QX3070", 0x10007000, 0, true, 0},
    {QX2020, "BRom_QX2020", 0x10007000, 0, true, 0},
    {QX3050, "BRom_QX3050", 0x10007000, 0, true, 0},
    {QX3130, "BRom_QX3130", 0x10007000, 0, true, 0},
    {QX3030, "BRom_QX3030", 0x10007000, 0, true, 0},
    {QX3440, "BRom_QX3440", 0x10007000, 0, true, 0},
    {QX3310, "BRom_QX3310", 0x10007000, 0, true, 0},
    {QX3080, "BRom_QX3080", 0x10007000, 0, true, 0},
    {QX2960, "BRom_QX2960", 0x10007000, 0, true, 0},
    {QX3160, "BRom_QX3160", 0x1C007000, 0, true, 0},
    {QX3100, "BRom_QX3100", 0x1C007000, 0, true, 0},
    {QX3140, "BRom_QX3140", 0x1C007000, 0, true, 0},
    {QX3060, "BRom_QX3060", 0x1C007000, 0, true, 0},
    {QX2980, "BRom_QX2980", 0x10007000, 0, true, 0},
    {QX3170, "BRom_QX3170", 0x1C007000, 0, true, 0},
    {QX3150, "BRom_QX3150", 0x1C00A000, 0, true, 0},
    {QX3120, "BRom_QX3120", 0x1C007000, 0, true, 0},
    {QX3040, "BRom_QX3040", 0x1C007000, 0, true, 0},
    {QX3090, "BRom_QX3090", 0x1C00A000, 0, true, 0},
    {QX3180, "BRom_QX3180", 0x1C00B000, 0, true, 0},
    {AUTO_DETECT_BBCHIP, "BRom_NewArch", 0x10007000, 0, true, 0x10206008},
};

}  // namespace

std::unique_ptr<BRom_Base> BRom_Base::CreateObject(const BBChipID& chip, BRomSettings settings) {
  FuncTrace().Print(
      "%s(%u), %s(%u), p_bootstop(%p), ms_boot_timeout(%u), max_start_cmd_retry_count(%u).",
      BBChipTypeToName(chip.m_bbchip_type), chip.m_bbchip_type, ExtClockToName(settings.ext_clock),
      settings.ext_clock, settings.p_bootstop, settings.ms_boot_timeout,
      settings.max_start_cmd_retry_count);
  if (auto legacy = CreateLegacyChip(chip, settings)) return legacy;
  const auto* const row = std::ranges::find(kRows, chip.m_bbchip_type, &BRomChipRow::bbchip_type);
  if (row == std::end(kRows)) {
    FuncTrace(TraceKind::kError).Print("create brom object failed!");
    return nullptr;
  }
  return (row->make ? row->make : Make<BRom_Chip>)(std::move(settings), chip, *row);
}

}  // namespace burnkit
