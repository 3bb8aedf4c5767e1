// The final test of the TD-SCDMA radio without signalling, step by step and as a list.
#include "ModemVELK/RF/TDSCDMA/tda.h"

using namespace modem;

namespace {

AST_RESULT StartNsft(int handle, unsigned ms_timeout, const char* name, const TdaNsftStart& param) {
  AstPrint(handle,
           "%s(dpch_freq=%d,cp_id=%d,dl_timeslot=%d,dl_code=%d,ul_timeslot=%d,ul_code=%d,"
           "afc_dac=%d,ul_dpdch_pwr=%d,ul_ma=%d)",
           name, param.freq, param.cp_id, param.dl_timeslot, param.dl_code, param.ul_timeslot,
           param.ul_code, param.afc_dac, param.ul_dpdch_pwr, param.ul_ma);
  return ResetAndSend({handle, ms_timeout}, TDA_RESET_FOR_NSFT, FTA_NSFT_START, param);
}

}  // namespace

AST_RESULT AST_NSFT_Start_r(int handle, unsigned ms_timeout, uint16_t dpch_freq, uint16_t cp_id,
                            uint8_t dl_timeslot, int dl_code, uint8_t ul_timeslot, int ul_code,
                            uint8_t single_end_loop_enable, uint8_t b_afc_dac_valid,
                            uint16_t afc_dac, uint8_t loopback_type, uint8_t b_bit_pattern_allzero,
                            int8_t ul_dpdch_pwr, uint8_t ul_ma) {
  return StartNsft(handle, ms_timeout, "AST_NSFT_Start",
                   {dpch_freq, cp_id, single_end_loop_enable, loopback_type, dl_timeslot,
                    ul_timeslot, std::uint32_t(dl_code), std::uint32_t(ul_code),
                    b_bit_pattern_allzero, b_afc_dac_valid, afc_dac, ul_dpdch_pwr, ul_ma});
}

AST_RESULT AST_NSFT_Start_Ex_r(int handle, unsigned ms_timeout, uint16_t dpch_freq, uint16_t cp_id,
                               uint8_t dl_timeslot, int dl_code, uint8_t ul_timeslot, int ul_code,
                               uint8_t single_end_loop_enable, uint8_t b_afc_dac_valid,
                               uint16_t afc_dac, uint8_t loopback_type,
                               uint8_t b_bit_pattern_allzero, int8_t ul_dpdch_pwr, uint8_t ul_ma,
                               int extension) {
  return StartNsft(
      handle, ms_timeout, "AST_NSFT_Start_Ex",
      {dpch_freq, cp_id, single_end_loop_enable, loopback_type, dl_timeslot, ul_timeslot,
       std::uint32_t(dl_code), std::uint32_t(ul_code), b_bit_pattern_allzero, b_afc_dac_valid,
       afc_dac, ul_dpdch_pwr, ul_ma, LowByte(extension) != 0});
}

AST_RESULT AST_NSFT_Modify_r(int handle, unsigned ms_timeout, int8_t ul_dpdch_pwr,
                             uint8_t ul_tpc_step) {
  AstPrint(handle, "AST_NSFT_Modify(ul_dpdch_pwr=%d,ul_tpc_step=%d)", ul_dpdch_pwr, ul_tpc_step);
  return AST_SendTdaCommand({handle, ms_timeout}, FTA_NSFT_MODIFY_START,
                            TdaNsftModify{ul_dpdch_pwr, ul_tpc_step});
}

AST_RESULT AST_NSFT_GetBitCount_r(int handle, unsigned ms_timeout, uint32_t* total_bits,
                                  uint32_t* error_bits) {
  if (total_bits == nullptr || error_bits == nullptr) return AST_INVALID_ARGUMENTS;
  AstPrint(handle, "AST_NSFT_GetBitCount(total_bits=%d,error_bits=%d)", *total_bits, *error_bits);
  TdaBitCount told{};
  const AST_RESULT result = AST_SendTdaCommand({handle, ms_timeout}, FTA_NSFT_GETBER, {}, &told);
  *total_bits = told.total_bits;
  *error_bits = told.error_bits;
  return result;
}

AST_RESULT AST_NSFT_GetRscp_r(int handle, unsigned ms_timeout, int16_t* rscp) {
  if (rscp == nullptr) return AST_INVALID_ARGUMENTS;
  AstPrint(handle, "AST_NSFT_GetRscp(ms_timeout=%d,rscp=%d)", ms_timeout, *rscp);
  *rscp = 0;
  return AST_SendTdaCommand({handle, ms_timeout}, FTA_NSFT_GETRSCP, {}, rscp);
}

AST_RESULT AST_NSFT_Stop_r(int handle, unsigned ms_timeout) {
  AstPrint(handle, "AST_NSFT_Stop(ms_timeout=%d)", ms_timeout);
  return AST_SendTdaCommand({handle, ms_timeout}, FTA_NSFT_STOP);
}

AST_RESULT AST_LIST_MODE_start_r(int handle, unsigned ms_timeout, const T_AST_LIST_MODE_START* req,
                                 T_AST_LIST_MODE_GETBER_RES* res) {
  if (req == nullptr || res == nullptr) return AST_INVALID_ARGUMENTS;
  AstPrint(handle,
           "AST_LIST_MODE_start(cp_id=%d,dl_k=%d,ul_k=%d,switch_band_timedelay=%d,afc_dac=%d)",
           req->cp_id, req->dl_k, req->ul_k, req->switch_band_timedelay, req->afc_dac);
  return ResetAndSend({handle, ms_timeout}, TDA_RESET_FOR_LIST_MODE, FTA_LIST_MODE_START, *req,
                      res);
}
