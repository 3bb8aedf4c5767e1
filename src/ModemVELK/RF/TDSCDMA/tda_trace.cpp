#include "ModemVELK/RF/TDSCDMA/tda_trace.h"

#include <algorithm>
#include <string>

#include "CommonUtility/bit_picture.h"
#include "ModemVELK/RF/TDSCDMA/tda_fields.h"
#include "System/text.h"
#include "Utilities/Primitive/ft_names.h"
#include "VelkHandle/structure_trace.h"

using namespace modem;
using namespace tda_fields;

namespace {

// Else a line says how long the block is. `what` is "param" or "result".
template <class Block>
bool Holds(const TdaPrinter& block, const char* what) {
  if (block.size() >= sizeof(Block)) return true;
  block.Line("param: %s_len = %zu, sizeof(%s) = %zu", what, block.size(),
             std::string(StructNameOf<Block>()).c_str(), sizeof(Block));
  return false;
}

template <class Block, const auto& kFields>
void WholeParam(const TdaPrinter& block) {
  if (Holds<Block>(block, "param")) block.Fields(kFields);
}

template <class Block, const auto& kFields>
void WholeResult(const TdaPrinter& block) {
  if (Holds<Block>(block, "result")) block.Fields(kFields);
}

// What stands behind the header of a stored block.
void StoredBlock(const TdaPrinter& block, std::size_t code_at, int txdac_code, int txpd_code) {
  constexpr int kEightLevels = 2;
  const auto code = block.Read(kU16, code_at);
  if (!code) return;
  if (code == txdac_code) {
    WholeParam<T_FTA_RFCAL_NVRAM_TXDAC_DATA_RES, kTxDacData>(block.As("Aux_TxDacDataTranslate_V3"));
  } else if (code == txpd_code) {
    WholeParam<T_FTA_RFCAL_NVRAM_TXPDDATA_RES, kTxPdData>(block.As("Aux_TxPdDataTranslate_V3"));
  } else if (block.Read(kU16, offsetof(T_FTA_RFCAL_NVRAM_READ, version)) == kEightLevels) {
    WholeParam<T_FTA_RFCAL_NVRAM_WRITE_8LEVEL, kPathLoss8Level>(
        block.As("Aux_PathLossTranslate_V3"));
  } else {
    WholeParam<T_FTA_RFCAL_NVRAM_WRITE, kPathLoss>(block.As("Aux_PathLossTranslate"));
  }
}

void WrittenBlock(const TdaPrinter& block) {
  StoredBlock(block, offsetof(T_FTA_RFCAL_NVRAM_READ, common_code), AST_NVRAM_WRITE_TXDAC_DATA,
              AST_NVRAM_WRITE_TXPD_DATA);
}

void ReadBlock(const TdaPrinter& block) {
  StoredBlock(block, offsetof(T_FTA_RFCAL_NVRAM_WRITE_RES, common_code), AST_NVRAM_READ_TXDAC_DATA,
              AST_NVRAM_READ_TXPD_DATA);
}

void RegisterAddress(const TdaPrinter& block) {
  if (block.Number("BB Addr", kU16, 0)) return;
  block.trace().Error().Print("%s(): %d, param_len(%zu) is invalid", block.function(),
                              FTA_RFCAL_READ_ABBREG, block.size());
}

void UbinMode(const TdaPrinter& block) {
  block.Number("ubin_tdd_mode_init", kU8, 0,
               block.Read(kU8, 0) != 0 ? " UBIN INIT" : " UBIN DEINIT");
}

void Support(const TdaPrinter& block) {
  if (block.size() == kU32.size) block.Number("support", kU32, 0);
}

void AgcResultEx(const TdaPrinter& block) {
  using Result = TdaAgcResultEx;
  const double rssi = block.Read(kI16, offsetof(Result, rssi)).value_or(0) / 8.0;
  block.Number("power", kU16, offsetof(Result, power));
  block.Number("rssi_ex", kI16, offsetof(Result, rssi), sys::Format(": %.3f", rssi).c_str());
  block.Number("used_gain", kU8, offsetof(Result, used_gain));
}

void Capability(const TdaPrinter& block) {
  if (!block.Number("capability ", kU16, 0)) return;
  const int word = static_cast<int>(*block.Read(kU16, 0));
  block.Line("FHC(%d),NSFT(%d),CoCrystal(%d),CoTempCal(%d),QueryExApi(%d)",
             word & AST_CAPABILITY_FHC, word & AST_CAPABILITY_NSFT,
             word & AST_CAPABILITY_CO_CRYSTAL, word & AST_CAPABILITY_CO_TEMP_CAL,
             word & AST_CAPABILITY_QUERY_EX_API);
  block.Line("ListMode(%d),PathlossRscp(%d),PdCheck(%d),AgcExtLevel(%d)",
             word & AST_CAPABILITY_LIST_MODE, word & AST_CAPABILITY_PATHLOSS_RSCP,
             word & AST_CAPABILITY_PD_CHECK, word & AST_CAPABILITY_AGC_EXT_LEVEL);
  block.Number("band support", kU16, kU16.size);
}

void CalibrationItems(const TdaPrinter& block) {
  constexpr const char* kNames[] = {"tadc",      "multi_rat_tadc_bitmap", "multi_rat_afc_bitmap",
                                    "apc_cal",   "temperature_info",      "ex_temp_sensor_info",
                                    "ubin_info", "Nvram_ver_Access_Con",  "elna_info"};
  const auto first = block.Read(kU32, offsetof(T_AST_RF_CAPABILITY, calibration_item_offset));
  for (std::size_t i = 0; first && i < std::size(kNames); ++i) {
    const auto item = block.Read(kU32, *first + i * kU32.size);
    if (!item) return;
    block.trace().Info().Print("calibrationItems[%zu] %-21s = %s ", i, kNames[i],
                               FormatBitRangeString(static_cast<std::uint32_t>(*item)).c_str());
  }
}

template <std::size_t kMost>
void Levels(const TdaPrinter& block) {
  if (block.size() < kU32.size + kMost * kI16.size) return;
  block.Number("rssi_num", kU32, 0);
  const std::size_t count = std::min<std::size_t>(*block.Read(kU32, 0), kMost);
  for (std::size_t i = 0; i < count; ++i) block.Number("rssi", kI16, kU32.size + i * kI16.size);
}

struct Form {
  FtaCommand code;
  std::span<const TdaField> fields;
  void (*more)(const TdaPrinter& block) = nullptr;  // behind the fields
  std::size_t shortest = 0;                         // of a shorter block nothing is shown
};

constexpr Form kCommands[] = {
    {FTA_RFCAL_QUERY_API, kQueryApi},
    {FTA_RFCAL_AFC_START, kAfcStart},
    {FTA_RFCAL_AGC_START, kAgcStart},
    {FTA_RFCAL_AGC_START_EX, kAgcStart},
    {FTA_RFCAL_APC_START, kApcStart},
    {FTA_RFCAL_APC_START_EX, kApcStartEx},
    {FTA_RFCAL_READ_ABBREG, {}, RegisterAddress},
    {FTA_RFCAL_WRITE_ABBREG, kWriteRegister},
    {FTA_NSFT_START, kNsftStart},
    {FTA_RFTEST_RXON, kSwitch},
    {FTA_RFTEST_TXON, kSwitch},
    {FTA_NSFT_MODIFY_START, kNsftModify},
    {FTA_FHC_START, kFhcStart, nullptr, sizeof(Fhc)},
    {FTA_FHC_START_EX, kFhcStartEx, nullptr, sizeof(FhcEx)},
    {FTA_LIST_MODE_START, kListModeStart},
    {FTA_RFCAL_UBIN_SETUP, {}, UbinMode},
    {FTA_NVRAM_READ, {}, WholeParam<T_FTA_RFCAL_NVRAM_READ, kRequestHeader>},
    {FTA_NVRAM_WRITE, kRequestHeader, WrittenBlock},
    {FTA_RFCAL_GET_CAL_INFO, kGetCalInfo},
};

constexpr Form kResults[] = {
    {FTA_RFCAL_QUERY_API, {}, Support},
    {FTA_RFCAL_AGC_START, kAgcResult},
    {FTA_RFCAL_AGC_START_EX, {}, AgcResultEx},
    {FTA_RFCAL_GET_CHIPID, kChipIds},
    {FTA_RFCAL_GET_CAPABILITY, {}, Capability},
    {FTA_RFCAL_READ_ABBREG, kRegisterValue},
    {FTA_NSFT_GETBER, kBitCount},
    {FTA_FHC_GET_RESULT, {}, Levels<90>},
    {FTA_RFCAL_GET_PASTAGE, kPaStage},
    {FTA_FHC_GET_RESULT_EX, {}, Levels<225>},
    {FTA_RFCAL_GET_CAPABILITY_EX, kCapabilityOffsets, CalibrationItems},
};

// The fields of these answers are called "param", as those of commands are.
constexpr Form kResultsAsParam[] = {
    {FTA_NSFT_GETRSCP, kRscp},
    {FTA_RFCAL_GET_TEMP, kTemperature, nullptr, sizeof(T_AST_RF_TEMPERATURE)},
    {FTA_RFCAL_GET_PDINFO, kPowerDetector},
    {FTA_RFCAL_TEMP_INFO, kTemperatureInfo, nullptr, sizeof(T_AST_TEMPERATURE_INFO)},
    {FTA_LIST_MODE_START, {}, WholeResult<T_AST_LIST_MODE_GETBER_RES, kListModeResult>},
    {FTA_NVRAM_READ, kResultHeader, ReadBlock},
    {FTA_NVRAM_WRITE, {}, WholeResult<T_FTA_RFCAL_NVRAM_WRITE_RES, kResultHeader>},
    {FTA_RFCAL_GET_CAL_INFO, {}, WholeResult<T_FTA_RFCAL_GET_INF_RSSI, kCalInfo>},
};

void Show(const TdaPrinter& block, std::span<const Form> forms, std::uint8_t code) {
  const auto form = std::ranges::find(forms, FtaCommand{code}, &Form::code);
  if (form == forms.end() || block.size() < form->shortest) return;
  block.Fields(form->fields);
  if (form->more != nullptr) form->more(block);
}

}  // namespace

void Internal_TranslateTDACMD(const HandleTrace& trace, std::uint8_t code, std::string_view param) {
  const TdaPrinter block(trace, __func__, code, "param", param);
  block.Line(" %s.", GetFtaCommandName(code));
  Show(block, kCommands, code);
}

void Internal_TranslateTDACNF(const HandleTrace& trace, std::uint8_t code,
                              std::string_view result) {
  const TdaPrinter block(trace, __func__, code, "result", result);
  block.Line(" %s.", GetFtaCommandName(code));
  if (code < FTA_RFCAL_QUERY_API) {
    trace.Warning().Print("%s(): %d(0x%x) -->result_len(%zu) is un-handled!", __func__, code, code,
                          result.size());
  }
  Show(block, kResults, code);
  Show({trace, __func__, code, "param", result}, kResultsAsParam, code);
}
