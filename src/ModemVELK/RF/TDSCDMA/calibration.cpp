// Single measurements and transmissions of the TD-SCDMA radio.
#include "ModemVELK/RF/TDSCDMA/tda.h"

using namespace modem;

namespace {

template <class Result, class Rssi>
AST_RESULT MeasureAgc(const TdaCall& call, FtaCommand code, const TdaAgcStart& param, Rssi* rssi,
                      std::uint16_t* power, std::uint8_t* used_gain) {
  Result told{};
  const AST_RESULT result = AST_SendTdaCommand(call, code, param, &told);
  *rssi = told.rssi;
  *power = told.power;
  *used_gain = told.used_gain;
  return result;
}

}  // namespace

AST_RESULT AST_CAL_afc_start_r(int handle, unsigned ms_timeout, uint16_t freq, uint16_t afc_dac,
                               int pa_mode, uint16_t apc_data, uint16_t cap_id) {
  AstPrint(handle, "AST_CAL_afc_start(freq=%d,afc_dac=%d,pa_mode=%d,apc_data=%d,cap_id=%d)", freq,
           afc_dac, pa_mode, apc_data, cap_id);
  return AST_SendTdaCommand({handle, ms_timeout}, FTA_RFCAL_AFC_START,
                            TdaAfcStart{freq, afc_dac, apc_data, cap_id, LowByte(pa_mode)});
}

AST_RESULT AST_CAL_agc_r(int handle, unsigned ms_timeout, uint16_t freq, uint16_t afc_dac,
                         int agc_mode, uint8_t rf_gain, uint8_t bTracking, int8_t* rssi,
                         uint16_t* power, uint8_t* used_gain) {
  if (rssi == nullptr || power == nullptr || used_gain == nullptr) return AST_INVALID_ARGUMENTS;
  AstPrint(handle, "AST_CAL_agc(freq=%d,afc_dac=%d,agc_mode=%d,rf_gain=%d,power=%d,used_gain=%d)",
           freq, afc_dac, agc_mode, rf_gain, *power, *used_gain);
  return MeasureAgc<TdaAgcResult>({handle, ms_timeout}, FTA_RFCAL_AGC_START,
                                  {freq, afc_dac, LowByte(agc_mode), rf_gain, bTracking}, rssi,
                                  power, used_gain);
}

AST_RESULT AST_CAL_agc_ex_r(int handle, unsigned ms_timeout, uint16_t freq, uint16_t afc_dac,
                            int agc_mode, uint8_t rf_gain, uint8_t bTracking, int16_t* rssi_ex,
                            uint16_t* power, uint8_t* used_gain) {
  if (rssi_ex == nullptr || power == nullptr || used_gain == nullptr) return AST_INVALID_ARGUMENTS;
  AstPrint(handle,
           "AST_CAL_agc_ex(freq=%d,afc_dac=%d,agc_mode=%d,rf_gain=%d,power=%d,used_gain=%d)", freq,
           afc_dac, agc_mode, rf_gain, *power, *used_gain);
  return MeasureAgc<TdaAgcResultEx>({handle, ms_timeout}, FTA_RFCAL_AGC_START_EX,
                                    {freq, afc_dac, LowByte(agc_mode), rf_gain, bTracking}, rssi_ex,
                                    power, used_gain);
}

AST_RESULT AST_CAL_apc_start_r(int handle, unsigned ms_timeout, uint16_t freq, uint16_t afc_dac,
                               int pa_mode, uint16_t apc_data, uint8_t ts_bmp, uint8_t mod_bmp) {
  AstPrint(handle,
           "AST_CAL_apc_start(freq=%d,afc_dac=%d,pa_mode=%d,apc_data=%d,ts_bmp=%d,mod_bmp=%d)",
           freq, afc_dac, pa_mode, apc_data, ts_bmp, mod_bmp);
  return AST_SendTdaCommand(
      {handle, ms_timeout}, FTA_RFCAL_APC_START,
      TdaApcStart{freq, afc_dac, apc_data, LowByte(pa_mode), ts_bmp, mod_bmp});
}

AST_RESULT AST_CAL_apc_start_ex_r(int handle, unsigned ms_timeout, uint16_t freq, uint16_t afc_dac,
                                  int pa_mode, uint16_t apc_data, uint8_t ts_bmp, uint8_t mod_bmp,
                                  uint8_t powerfix, int8_t power) {
  AstPrint(handle,
           "AST_CAL_apc_start_ex(freq=%d,afc_dac=%d,pa_mode=%d,apc_data=%d,ts_bmp=%d,mod_bmp=%d,"
           "power=%d)",
           freq, afc_dac, pa_mode, apc_data, ts_bmp, mod_bmp, power);
  return AST_SendTdaCommand(
      {handle, ms_timeout}, FTA_RFCAL_APC_START_EX,
      TdaApcStart{freq, afc_dac, apc_data, LowByte(pa_mode), ts_bmp, mod_bmp, powerfix, power});
}

AST_RESULT AST_CAL_get_pdmeasurement_r(int handle, unsigned ms_timeout, int16_t* pd) {
  if (pd == nullptr) return AST_INVALID_ARGUMENTS;
  AstPrint(handle, "AST_CAL_get_pdmeasurement(pd=%d)", *pd);
  *pd = 0;
  return AST_SendTdaCommand({handle, ms_timeout}, FTA_RFCAL_GET_PDINFO, {}, pd);
}

AST_RESULT AST_CAL_stop_r(int handle, unsigned ms_timeout) {
  AstPrint(handle, "AST_CAL_stop(ms_timeout=%d)", ms_timeout);
  return AST_SendTdaCommand({handle, ms_timeout}, FTA_RFCAL_STOP);
}

AST_RESULT AST_RFTEST_RXOn_r(int handle, unsigned ms_timeout, uint16_t freq, uint8_t bOn) {
  AstPrint(handle, "AST_RFTEST_RXOn(freq=%d,bOn=%d)", freq, bOn);
  return AST_SendTdaCommand({handle, ms_timeout}, FTA_RFTEST_RXON, TdaSwitch{freq, bOn});
}

AST_RESULT AST_RFTEST_TXOn_r(int handle, unsigned ms_timeout, uint16_t freq, uint8_t bOn) {
  AstPrint(handle, "AST_RFTEST_TXOn(freq=%d,bOn=%d)", freq, bOn);
  return AST_SendTdaCommand({handle, ms_timeout}, FTA_RFTEST_TXON, TdaSwitch{freq, bOn});
}
