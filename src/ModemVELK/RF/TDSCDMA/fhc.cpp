// The calibration of the TD-SCDMA radio over a list of frequencies.
#include <algorithm>

#include "ModemVELK/RF/TDSCDMA/tda.h"

using namespace modem;

namespace {

// False when the caller hasn't so many values, or the block no room for them.
template <class Value, class Slot, std::size_t kRoom>
bool CopyList(const Value* list, std::size_t count, Slot (&slots)[kRoom]) {
  if (count > kRoom || (count != 0 && list == nullptr)) return false;
  std::transform(list, list + count, slots, [](Value value) { return static_cast<Slot>(value); });
  return true;
}

// For the trace.
template <class Value>
int First(const Value* list, std::size_t count) {
  return list != nullptr && count != 0 ? list[0] : 0;
}

// What all forms of the start have.
template <class Request, class Block>
bool CopyReception(const Request& req, Block* block) {
  block->freq_num = req.freq_num;
  block->agc_step_num = req.agc_step_num;
  block->agc_freq_retune_num = req.agc_freq_retune_num;
  block->apc_freq_retune_num = req.apc_freq_retune_num;
  return CopyList(req.freq_list, req.freq_num, block->freq_list) &&
         CopyList(req.agc_mode_list, req.agc_step_num, block->agc_mode_list);
}

template <class Block>
AST_RESULT StartEx(int handle, unsigned ms_timeout, const char* name, FtaCommand code,
                   const T_AST_FHC_START_EX* req) {
  if (req == nullptr) return AST_INVALID_ARGUMENTS;
  AstPrint(handle,
           "%s(freq_num=%d,agc_freq_retune_num=%d,agc_step_num=%d,rf_gain=%d,"
           "apc_freq_retune_num=%d,pow_step_num=%d,pow_list=%d)",
           name, req->freq_num, req->agc_freq_retune_num, req->agc_step_num,
           First(req->rf_gain_list, req->agc_step_num), req->apc_freq_retune_num, req->pow_step_num,
           First(req->pow_list, req->pow_step_num));
  Block block{};
  block.pow_step_num = req->pow_step_num;
  if (!CopyReception(*req, &block) ||
      !CopyList(req->rf_gain_list, req->agc_step_num, block.rf_gain_list) ||
      !CopyList(req->pow_list, req->pow_step_num, block.pow_list)) {
    return AST_INVALID_ARGUMENTS;
  }
  return AST_SendTdaCommand({handle, ms_timeout}, code, block);
}

template <class Block>
AST_RESULT GetResult(int handle, unsigned ms_timeout, const char* name, FtaCommand code,
                     T_AST_FHC_RESULT* res) {
  if (res == nullptr || res->rssi_list == nullptr) return AST_INVALID_ARGUMENTS;
  AstPrint(handle, "%s(rssi_list=%d)", name, res->rssi_list[0]);
  Block told;
  if (AST_SendTdaCommand({handle, ms_timeout}, code, {}, &told) != AST_SUCCESS ||
      told.rssi_num > std::size(told.rssi)) {
    return AST_FAILED;
  }
  std::copy_n(told.rssi, told.rssi_num, res->rssi_list);
  return AST_SUCCESS;
}

}  // namespace

AST_RESULT AST_FHC_start_r(int handle, unsigned ms_timeout, const T_AST_FHC_START* req) {
  if (req == nullptr) return AST_INVALID_ARGUMENTS;
  AstPrint(handle,
           "AST_FHC_start(freq_num=%d,agc_freq_retune_num=%d,agc_step_num=%d,"
           "apc_freq_retune_num=%d,apc_step_num=%d,apc_data_list=%d)",
           req->freq_num, req->agc_freq_retune_num, req->agc_step_num, req->apc_freq_retune_num,
           req->apc_step_num, First(req->apc_data_list, req->apc_step_num));
  TdaFhcStart block{};
  block.apc_step_num = req->apc_step_num;
  if (!CopyReception(*req, &block) ||
      !CopyList(req->pa_mode_list, req->apc_step_num, block.pa_mode_list) ||
      !CopyList(req->apc_data_list, req->apc_step_num, block.apc_data_list)) {
    return AST_INVALID_ARGUMENTS;
  }
  return AST_SendTdaCommand({handle, ms_timeout}, FTA_FHC_START, block);
}

AST_RESULT AST_FHC_start_ex_r(int handle, unsigned ms_timeout, const T_AST_FHC_START_EX* req) {
  return StartEx<TdaFhcStartEx>(handle, ms_timeout, "AST_FHC_start_ex", FTA_FHC_START_EX, req);
}

AST_RESULT AST_FHC_start_ex2_r(int handle, unsigned ms_timeout, const T_AST_FHC_START_EX* req) {
  return StartEx<TdaFhcStartEx>(handle, ms_timeout, "AST_FHC_start_ex2", FTA_FHC_START_EX2, req);
}

AST_RESULT AST_FHC_start_ex3_r(int handle, unsigned ms_timeout, const T_AST_FHC_START_EX* req) {
  return StartEx<TdaFhcStartEx3>(handle, ms_timeout, "AST_FHC_start_ex3", FTA_FHC_START_EX2, req);
}

AST_RESULT AST_FHC_check_r(int handle, unsigned ms_timeout, uint8_t* done) {
  if (done == nullptr) return AST_INVALID_ARGUMENTS;
  AstPrint(handle, "AST_FHC_check(ms_timeout=%d)", ms_timeout);
  const AST_RESULT result = AST_SendTdaCommand({handle, ms_timeout}, FTA_FHC_CHECK);
  *done = result == AST_SUCCESS;
  return result;
}

AST_RESULT AST_FHC_get_result_r(int handle, unsigned ms_timeout, T_AST_FHC_RESULT* res) {
  return GetResult<TdaFhcResult>(handle, ms_timeout, "AST_FHC_get_result", FTA_FHC_GET_RESULT, res);
}

AST_RESULT AST_FHC_get_result_ex_r(int handle, unsigned ms_timeout, T_AST_FHC_RESULT* res) {
  return GetResult<TdaFhcResultEx>(handle, ms_timeout, "AST_FHC_get_result_ex",
                                   FTA_FHC_GET_RESULT_EX, res);
}

AST_RESULT AST_FHC_get_result_ex2_r(int handle, unsigned ms_timeout, T_AST_FHC_RESULT_EX2* res) {
  if (res == nullptr || res->rssi_list == nullptr || res->pd_value_list == nullptr) {
    return AST_INVALID_ARGUMENTS;
  }
  AstPrint(handle,
           "AST_FHC_get_result_ex2(freq_num=%d,agc_step_num=%d,pow_step_num=%d,rssi_list=%d,"
           "pd_value_list=%d)",
           res->freq_num, res->agc_step_num, res->pow_step_num, res->rssi_list[0],
           res->pd_value_list[0]);
  TdaFhcResultEx2 told;
  if (AST_SendTdaCommand({handle, ms_timeout}, FTA_FHC_GET_RESULT_EX2, {}, &told) != AST_SUCCESS) {
    return AST_FAILED;
  }
  const std::size_t rssi_count = told.agc_step_num * told.freq_num;
  const std::size_t pd_count = told.pow_step_num * told.freq_num;
  if (rssi_count > std::size(told.rssi) || pd_count > std::size(told.pd_value)) return AST_FAILED;
  res->freq_num = told.freq_num;
  res->agc_step_num = told.agc_step_num;
  res->pow_step_num = told.pow_step_num;
  std::copy_n(told.rssi, rssi_count, res->rssi_list);
  std::copy_n(told.pd_value, pd_count, res->pd_value_list);
  return AST_SUCCESS;
}
