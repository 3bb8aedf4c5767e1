// The TD-SCDMA radio itself: what it can do, its registers, its mode and its temperature.
#include <strings.h>

#include <algorithm>
#include <cstring>
#include <string_view>

#include "ModemVELK/RF/TDSCDMA/tda.h"
#include "VelkHandle/byte_channel.h"

using namespace modem;

namespace {

constexpr unsigned kApiVersion = 0x0106B700;

// These need no target.
constexpr std::string_view kLibraryFunctions[] = {"AST_CAL_get_verion"};

// Targets know each by FTA_RFCAL_QUERY_API plus its place here. For the last two that is one less
// than the command that they send.
constexpr std::string_view kCommandFunctions[] = {
    "AST_CAL_QueryAPISupported_r",
    "AST_CAL_afc_start_r",
    "AST_CAL_agc_r",
    "AST_CAL_apc_start_r",
    "AST_CAL_stop_r",
    "AST_CAL_tl1_reset_r",
    "AST_CAL_get_chipid_r",
    "AST_CAL_get_capability_r",
    "AST_CAL_read_abb_reg_r",
    "AST_CAL_write_abb_reg_r",
    "AST_NSFT_Start_r",
    "AST_NSFT_GetBitCount_r",
    "AST_NSFT_Stop_r",
    "AST_RFTEST_RXOn_r",
    "AST_RFTEST_TXOn_r",
    "AST_CAL_agc_ex_r",
    "AST_NSFT_Modify_r",
    "AST_FHC_start_r",
    "AST_FHC_check_r",
    "AST_FHC_get_result_r",
    "AST_CAL_get_pastage_r",
    "AST_CAL_apc_start_ex_r",
    "AST_FHC_start_ex_r",
    "AST_FHC_get_result_ex_r",
    "AST_NSFT_GetRscp_r",
    "AST_GetRfCapability_r",
    "AST_GetRfTemperature_r",
    "AST_CAL_get_pdmeasurement_r",
    "AST_GetTemperatureInfo_r",
    "AST_FHC_start_ex2_r",
    "AST_FHC_get_result_ex2_r",
    "AST_LIST_MODE_start_r",
    "AST_Velk_NVRAM_Read_r",
    "AST_Velk_NVRAM_Write_r",
};

// -1 for a name that isn't there, in whatever case and with or without "_r".
int AST_FindApiIndex(std::span<const std::string_view> list, std::string_view name) {
  const auto found = std::ranges::find_if(list, [name](std::string_view entry) {
    if (entry.size() != name.size() && entry.ends_with("_r")) entry.remove_suffix(2);
    return entry.size() == name.size() && strncasecmp(entry.data(), name.data(), name.size()) == 0;
  });
  return found == list.end() ? -1 : static_cast<int>(found - list.begin());
}

AST_RESULT GetTwoWords(const TdaCall& call, FtaCommand code, std::uint16_t* first,
                       std::uint16_t* second) {
  TdaTwoWords told{};
  const AST_RESULT result = AST_SendTdaCommand(call, code, {}, &told);
  *first = told.first;
  *second = told.second;
  return result;
}

// The block begins with the offsets of its one or two items; so the first is also their size.
bool ReadCapability(std::span<const std::uint32_t> block, std::size_t size,
                    T_AST_RF_CAPABILITY* res) {
  constexpr std::size_t kWord = sizeof block[0];
  const std::size_t first = block[0];
  if (first != kWord && first != 2 * kWord) return false;
  const bool has_calibration = first == 2 * kWord;
  const std::size_t second = has_calibration ? block[1] : size;
  if (second <= first || (has_calibration && (second % kWord != 0 || second >= size))) return false;
  res->capability_item_offset = first;
  std::memcpy(&res->capability_item, &block[first / kWord],
              std::min(second - first, sizeof res->capability_item));
  if (has_calibration) {
    res->calibration_item_offset = second;
    std::memcpy(&res->calibration_items, &block[second / kWord],
                std::min(size - second, sizeof res->calibration_items));
  }
  return true;
}

}  // namespace

AST_RESULT AST_CAL_get_verion(unsigned* version) {
  if (version == nullptr) return AST_FAILED;
  *version = kApiVersion;
  return AST_SUCCESS;
}

AST_RESULT AST_CAL_QueryAPISupported_r(int handle, unsigned ms_timeout, const char* func_name) {
  if (func_name == nullptr) return AST_FAILED;
  AstPrint(handle, "AST_CAL_QueryAPISupported(func_name=%d)", func_name[0]);
  if (AST_FindApiIndex(kLibraryFunctions, func_name) >= 0) return AST_SUCCESS;
  const int index = AST_FindApiIndex(kCommandFunctions, func_name);
  if (index < 0) return AST_FAILED;
  std::uint32_t support = 0;
  AST_SendTdaCommand({handle, ms_timeout}, FTA_RFCAL_QUERY_API,
                     TdaQueryApi{LowByte(FTA_RFCAL_QUERY_API + index)}, &support);
  return support != 0 ? AST_SUCCESS : AST_FAILED;
}

AST_RESULT AST_CAL_get_chipid_r(int handle, unsigned ms_timeout, uint16_t* bb_chip_id,
                                uint16_t* rf_chip_id) {
  if (bb_chip_id == nullptr || rf_chip_id == nullptr) return AST_INVALID_ARGUMENTS;
  AstPrint(handle, "AST_CAL_get_chipid(BB_chipID=%d,RF_chipID=%d)", *bb_chip_id, *rf_chip_id);
  return GetTwoWords({handle, ms_timeout}, FTA_RFCAL_GET_CHIPID, bb_chip_id, rf_chip_id);
}

AST_RESULT AST_CAL_get_capability_r(int handle, unsigned ms_timeout, uint16_t* capability,
                                    uint16_t* band_support) {
  if (capability == nullptr || band_support == nullptr) return AST_INVALID_ARGUMENTS;
  AstPrint(handle, "AST_CAL_get_capability(capability=%d,band_support=%d)", *capability,
           *band_support);
  return GetTwoWords({handle, ms_timeout}, FTA_RFCAL_GET_CAPABILITY, capability, band_support);
}

AST_RESULT AST_GetRfCapability_r(int handle, unsigned ms_timeout, T_AST_RF_CAPABILITY* res,
                                 int res_length) {
  if (res == nullptr) return AST_INVALID_ARGUMENTS;
  AstPrint(
      handle,
      "AST_GetRfCapability(capability_item_offset=%d,calibration_item_offset=%d,res_length=%d)",
      res->capability_item_offset, res->calibration_item_offset, res_length);
  if (res_length != sizeof *res) return AST_FAILED;
  *res = {};
  std::uint32_t block[kByteChannelLimit / sizeof(std::uint32_t)] = {};
  const auto size = SendTdaQuery({handle, ms_timeout}, FTA_RFCAL_GET_CAPABILITY_EX, &block);
  return size && ReadCapability(block, *size, res) ? AST_SUCCESS : AST_FAILED;
}

AST_RESULT AST_GetRfTemperature_r(int handle, unsigned ms_timeout, uint16_t measure_count,
                                  T_AST_RF_TEMPERATURE* res) {
  if (res == nullptr) return AST_INVALID_ARGUMENTS;
  AstPrint(handle, "AST_GetRfTemperature(measure_count=%d,ok=%d,sum=%d)", measure_count, res->ok,
           res->sum);
  return AST_SendTdaCommand({handle, ms_timeout}, FTA_RFCAL_GET_TEMP, measure_count, res);
}

AST_RESULT AST_GetTemperatureInfo_r(int handle, unsigned ms_timeout, T_AST_TEMPERATURE_INFO* res) {
  if (res == nullptr) return AST_INVALID_ARGUMENTS;
  AstPrint(handle, "AST_GetTemperatureInfo(status=%d,tadc_dac=%d,temperature=%d,temp_idx=%d)",
           res->status, res->tadc_dac, res->temperature, res->temp_idx);
  return AST_SendTdaCommand({handle, ms_timeout}, FTA_RFCAL_TEMP_INFO, {}, res);
}

AST_RESULT AST_CAL_read_abb_reg_r(int handle, unsigned ms_timeout, uint16_t addr, uint16_t* val) {
  if (val == nullptr) return AST_INVALID_ARGUMENTS;
  AstPrint(handle, "AST_CAL_read_abb_reg(addr=%d,val=%d)", addr, *val);
  TdaTwoWords told{};
  const AST_RESULT result =
      AST_SendTdaCommand({handle, ms_timeout}, FTA_RFCAL_READ_ABBREG, TdaRegister{addr}, &told);
  *val = told.first;
  return result;
}

AST_RESULT AST_CAL_write_abb_reg_r(int handle, unsigned ms_timeout, uint16_t addr, uint16_t val) {
  AstPrint(handle, "AST_CAL_write_abb_reg(addr=%d,val=%d)", addr, val);
  return AST_SendTdaCommand({handle, ms_timeout}, FTA_RFCAL_WRITE_ABBREG, TdaRegister{addr, val});
}

AST_RESULT AST_CAL_get_pastage_r(int handle, unsigned ms_timeout, uint16_t* stage) {
  if (stage == nullptr) return AST_INVALID_ARGUMENTS;
  AstPrint(handle, "AST_CAL_get_pastage(stage=%d)", *stage);
  std::uint16_t unused;
  return GetTwoWords({handle, ms_timeout}, FTA_RFCAL_GET_PASTAGE, stage, &unused);
}

AST_RESULT AST_CAL_tl1_reset_r(int handle, unsigned ms_timeout) {
  AstPrint(handle, "AST_CAL_tl1_reset(ms_timeout=%d)", ms_timeout);
  return AST_SendTdaCommand({handle, ms_timeout}, FTA_RFCAL_TL1_RESET, TdaReset{TDA_RESET_PLAIN});
}

AST_RESULT AST_UBIN_MODE_SETUP_r(int handle, unsigned ms_timeout,
                                 const uint16_t* ubin_tdd_mode_init) {
  if (ubin_tdd_mode_init == nullptr) return AST_INVALID_ARGUMENTS;
  AstPrint(handle, "AST_UBIN_MODE_SETUP(ubin_tdd_mode_init=%d)", *ubin_tdd_mode_init);
  return AST_SendTdaCommand({handle, ms_timeout}, FTA_RFCAL_UBIN_SETUP, *ubin_tdd_mode_init);
}
