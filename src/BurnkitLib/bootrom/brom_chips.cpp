// Which chips there are, and the object for each.
#include <algorithm>
#include <iterator>
#include <optional>

#include "BurnkitLib/bootrom/brom_autoboot.h"
#include "BurnkitLib/bootrom/brom_qx2550.h"
#include "BurnkitLib/host/last_error.h"
#include "BurnkitLib/host/steps.h"
#include "BurnkitLib/host/trace.h"
#include "System/text.h"

namespace burnkit {
namespace {

// Two models each report the same code. A fuse tells them apart.
class BRom_QX2770 : public BRom_QX2550 {
 public:
  using BRom_QX2550::BRom_QX2550;

  bool IsChipTypeMatch(uint32_t layout_chip_type) override {
    const std::optional<uint32_t> fuse = ReadModelFuse();
    const bool is_first =
        layout_chip_type == 155 || layout_chip_type == 157 || layout_chip_type == 158;
    const bool is_second = layout_chip_type == 159 || layout_chip_type == 160;
    if (fuse && (*fuse == 0 ? is_first : is_second)) return true;
    const std::string text =
        sys::Format("CHIP TYPE NOT match!!  \nscatterChipType: \t%u\ntargetChipType: \t%u",
                    layout_chip_type, GetBBChipType());
    FuncTrace(TraceKind::kError).Print("%s, fuse(%d)", text.c_str(), fuse ? int(*fuse) : -1);
    SetLastErrorMessage(text);
    return false;
  }

  void RefineBBChipType() override {
    constexpr uint32_t kModels[][2] = {{155, 159}, {157, 160}};
    const std::optional<uint32_t> fuse = ReadModelFuse();
    uint32_t& type = m_bbchip_id.m_bbchip_type;
    for (const auto& models : kModels) {
      if (fuse && (type == models[0] || type == models[1])) type = models[*fuse];
    }
  }

 private:
  std::optional<uint32_t> ReadModelFuse() {
    uint32_t fuses = 0;
    if (BRom_ReadCmd32(0x102061B0, {&fuses, 1}) != S_DONE) return std::nullopt;
    return fuses >> 31;
  }
};

// Its external id can be read only while display and graphics have power.
class BRom_QX3250 : public BRom_QX2550 {
 public:
  using BRom_QX2550::BRom_QX2550;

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
    Steps steps;
    for (const auto& reg : GPU_reg) {
      steps.Do(1, [&] { return BRom_WriteCmd32(reg.address, {&reg.value, 1}); });
    }
    return steps.result();
  }
};

template <class Chip>
std::unique_ptr<BRom_Base> Make(BRomSettings settings, const BBChipID& chip,
                                const BRomChipRow& row) {
  return std::make_unique<Chip>(std::move(settings), chip, row);
}

constexpr BRomChipRow kRows[] = {
    {135, "BRom_QX2660", 0, 0, false, 0x10206008},
    {136, "BRom_QX2600", 0x10007000, 0, false, 0x10009008},
    {137, "BRom_QX3240", 0x10000000, 0x2224, false, 0x10009008},
    {139, "BRom_QX2590", 0x10007400, 0, false, 0x10009008},
    {140, "BRom_QX2690", 0x10007000, 0, false, 0x10206008},
    {141, "BRom_QX2660", 0, 0, false, 0x10206008},
    {142, "BRom_QX3280", 0, 0, false, 0x10206008},
    {143, "BRom_QX2820", 0, 0, false, 0x10206008},
    {144, "BRom_QX2030", 0x10007000, 0, false, 0x10009008},
    {145, "BRom_QX3390", 0, 0, false, 0x10206008},
    {146, "BRom_QX3390", 0, 0, false, 0x10206008},
    {147, "BRom_QX3390", 0, 0, false, 0x10206008},
    {153, "BRom_QX3390", 0, 0, false, 0x10206008},
    {154, "BRom_QX2990", 0, 0, false, 0x10206008},
    {155, "BRom_QX2770", 0x10212000, 0, true, 0x10206008, Make<BRom_QX2770>},
    {156, "BRom_QX2650", 0x10007000, 0x64, true, 0x10009008},
    {157, "BRom_QX2770", 0x10212000, 0, true, 0x10206008, Make<BRom_QX2770>},
    {158, "BRom_QX2770", 0x10212000, 0, true, 0x10206008, Make<BRom_QX2770>},
    {159, "BRom_QX2770", 0x10212000, 0, true, 0x10206008, Make<BRom_QX2770>},
    {160, "BRom_QX2770", 0x10212000, 0, true, 0x10206008, Make<BRom_QX2770>},
    {161, "BRom_QX3250", 0, 0, false, 0x10206008, Make<BRom_QX3250>},
    {162, "BRom_QX3300", 0x10007000, 0, true, 0},
    {180, "BRom_QX2840", 0x10007000, 0, true, 0x10206008},
    {181, "BRom_QX3000", 0x10007000, 0, true, 0x10206008},
    {182, "BRom_QX3010", 0x10211000, 0, true, 0},
    {183, "BRom_QX2000", 0x10007000, 0, true, 0x10206008},
    {185, "BRom_QX2010", 0x10211000, 0, true, 0},
    {186, "BRom_QX2850", 0x10007000, 0, true, 0},
    {187, "BRom_QX2850D", 0x10007000, 0, true, 0},
    {188, "BRom_QX2870", 0x10211000, 0, true, 0},
    {189, "BRom_QX3260", 0x10007000, 0x64, true, 0},
    {190, "BRom_QX2580", 0x10007000, 0x64, true, 0},
    {191, "BRom_QX2890", 0x10007000, 0, true, 0},
    {192, "BRom_QX2860", 0x10211000, 0, true, 0},
    {193, "BRom_QX2800", 0x10007000, 0, true, 0},
    {194, "BRom_QX3430", 0x10007000, 0x64, true, 0},
    {196, "BRom_QX2900", 0x10007000, 0, true, 0},
    {197, "BRom_QX2930", 0x10007000, 0, true, 0},
    {198, "BRom_QX3360", 0x10007000, 0, true, 0},
    {200, "BRom_QX2880", 0x10007000, 0, true, 0},
    {201, "BRom_QX2950", 0x10007000, 0, true, 0},
    {202, "BRom_QX3270", 0x10007000, 0, true, 0},
    {203, "BRom_QX2920", 0x10007000, 0, true, 0},
    {205, "BRom_QX2970", 0x10007000, 0, true, 0},
    {206, "BRom_QX3110", 0x10007000, 0, true, 0},
    {207, "BRom_QX3340", 0x10007000, 0, true, 0},
    {208, "BRom_QX3070", 0x10007000, 0, true, 0},
    {209, "BRom_QX2020", 0x10007000, 0, true, 0},
    {210, "BRom_QX3050", 0x10007000, 0, true, 0},
    {211, "BRom_QX3130", 0x10007000, 0, true, 0},
    {212, "BRom_QX3030", 0x10007000, 0, true, 0},
    {213, "BRom_QX3440", 0x10007000, 0, true, 0},
    {214, "BRom_QX3310", 0x10007000, 0, true, 0},
    {215, "BRom_QX3080", 0x10007000, 0, true, 0},
    {216, "BRom_QX2960", 0x10007000, 0, true, 0},
    {217, "BRom_QX3160", 0x1C007000, 0, true, 0},
    {218, "BRom_QX3100", 0x1C007000, 0, true, 0},
    {219, "BRom_QX3140", 0x1C007000, 0, true, 0},
    {220, "BRom_QX3060", 0x1C007000, 0, true, 0},
    {221, "BRom_QX2980", 0x10007000, 0, true, 0},
    {222, "BRom_QX3170", 0x1C007000, 0, true, 0},
    {223, "BRom_QX3150", 0x1C00A000, 0, true, 0},
    {224, "BRom_QX3120", 0x1C007000, 0, true, 0},
    {225, "BRom_QX3040", 0x1C007000, 0, true, 0},
    {226, "BRom_QX3090", 0x1C00A000, 0, true, 0},
    {227, "BRom_QX3180", 0x1C00B000, 0, true, 0},
};

// Older chips, whose boot ROMs want preparations of their own.
constexpr uint32_t kLegacyChips[] = {131, 132, 133, 134, 138};

const BRomChipRow* FindBRomChip(uint32_t bbchip_type) {
  const auto* const row =
      std::find_if(std::begin(kRows), std::end(kRows),
                   [&](const BRomChipRow& row) { return row.bbchip_type == bbchip_type; });
  return row == std::end(kRows) ? nullptr : row;
}

}  // namespace

void ResetBootResult(BOOT_RESULT* result) {
  *result = {};
  result->m_bbchip_type = UNKNOWN_BBCHIP_TYPE;
  result->m_ext_clock = UNKNOWN_EXT_CLOCK;
}

STATUS_E CreateBromObject_Internal(const char* caller, uint32_t bbchip_type, BRomSettings settings,
                                   BOOT_RESULT* result, std::unique_ptr<BRom_Base>* out) {
  out->reset();
  VelkTrace().Print("%s(): %s(%u), %s(%u). ", caller, BBChipTypeToName(bbchip_type), bbchip_type,
                    ExtClockToName(settings.ext_clock), settings.ext_clock);
  if (bbchip_type == UNKNOWN_BBCHIP_TYPE) return S_INVALID_BBCHIP_TYPE;
  if (settings.ext_clock != AUTO_DETECT_EXT_CLOCK &&
      (settings.ext_clock < EXT_13M || settings.ext_clock > EXT_52M)) {
    return S_INVALID_EXT_CLOCK;
  }
  if (result) ResetBootResult(result);
  if (bbchip_type != AUTO_DETECT_BBCHIP) {
    VelkTrace(TraceKind::kError)
        .Print("%s(): manual boot is not supported in (%s) ", caller,
               BBChipTypeToName(bbchip_type));
    return S_UNSUPPORTED_OPERATION;
  }
  BRom_AutoBoot detection(settings, result);
  const STATUS_E status = MapStepResult(detection.BRom_StartCmd(), S_BROM_CMD_STARTCMD_FAIL);
  if (status != S_DONE) return status;

  const BBChipID& chip = detection.bbchip_id();
  const BRomChipRow* const row = FindBRomChip(chip.m_bbchip_type);
  if (!row) {
    VelkTrace(TraceKind::kError)
        .Print("%s(): no Brom object for %s(%u)", caller, chip.m_bbchip_name, chip.m_bbchip_type);
    const bool is_legacy =
        std::count(std::begin(kLegacyChips), std::end(kLegacyChips), chip.m_bbchip_type) != 0;
    return is_legacy ? S_UNSUPPORTED_OPERATION : S_NOT_ENOUGH_MEMORY;
  }
  FuncTrace().Print("%s", row->class_name);
  settings.ext_clock = detection.ext_clock();
  const auto make = row->make ? row->make : Make<BRom_QX2550>;
  *out = make(std::move(settings), chip, *row);
  return S_DONE;
}

}  // namespace burnkit
