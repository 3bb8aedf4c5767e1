// The crystal oscillator as the WCDMA radio sees it, and temperatures.
#include "ModemVELK/RF/WCDMA/urf.h"

namespace {

// The answer is that of VELK_3Grf_AFC, but for a wider frequency error.
VELK_RESULT GetAfcEx(Exchange& exchange, URfTestResultAFCEx* cnf) {
  return exchange.Get("param.afc", cnf).Get("param.afc_ex.freq_error", &cnf->freq_error);
}

}  // namespace

VELK_RESULT VELK_3Grf_AFC_r(int handle, unsigned ms_timeout, const URfTestCmdAFC* req,
                            URfTestResultAFC* cnf) {
  return Exchange(handle, __func__, UrfCommand(URF_TEST_CMD_AFC))
      .Need(cnf)
      .Put("param.afc", req)
      .Wait(Effective(ms_timeout))
      .Get("param.afc", cnf);
}

VELK_RESULT VELK_3Grf_AFC_Ex_r(int handle, unsigned ms_timeout, const URfTestCmdAFC* req,
                               URfTestResultAFCEx* cnf) {
  return Exchange(handle, __func__, UrfCommand(URF_TEST_CMD_AFC_EX))
      .Need(cnf)
      .Put("param.afc", req)
      .Wait(Effective(ms_timeout))
      .Then(GetAfcEx, cnf);
}

VELK_RESULT VELK_3Grf_AfcV3_r(int handle, unsigned ms_timeout, const URfTestCmdAFCV3* req,
                              URfTestResultAFCEx* cnf) {
  return Exchange(handle, __func__, UrfCommand(URF_TEST_CMD_AFC_V3))
      .Need(cnf)
      .Put("param.afc_v3", req)
      .Wait(Effective(ms_timeout))
      .Then(GetAfcEx, cnf);
}

VELK_RESULT VELK_3Grf_SetCapId_r(int handle, unsigned ms_timeout, uint32_t cap_id) {
  return VELK_3Grf_SetInternal_r({handle, __func__}, ms_timeout, URF_TEST_CMD_SET_CAPID,
                                 "param.m_u4CapId", cap_id);
}

VELK_RESULT VELK_3Grf_GetMaxCapId_r(int handle, unsigned ms_timeout, uint32_t* cap_id) {
  return Exchange(handle, __func__, UrfCommand(URF_TEST_CMD_GET_MAX_CAPID))
      .Need(cap_id)
      .Then([&] {
        *cap_id = 0;
        return VELK_SUCCESS;
      })
      .Wait(Effective(ms_timeout))
      .Get("param.m_u4MaxCapId", cap_id);
}

VELK_RESULT VELK_3Grf_GetRfTemperature_r(int handle, unsigned ms_timeout, uint32_t measure_count,
                                         URfTestResultRfTemperature* cnf) {
  return Exchange(handle, __func__, UrfCommand(URF_TEST_CMD_GET_RF_TEMP_BSI))
      .Need(cnf)
      .Put("param.rfTemperature.measure_count", static_cast<std::uint16_t>(measure_count))
      .Wait(Effective(ms_timeout))
      .Get("param.rfTemperature", cnf);
}

VELK_RESULT VELK_3Grf_GetTemperatureInfo_r(int handle, unsigned ms_timeout,
                                           VELK_Rf_TemperatureInfo_T* cnf) {
  return Exchange(handle, __func__, UrfCommand(URF_TEST_CMD_GET_TEMPERATURE_INFO))
      .Need(cnf)
      .Wait(Effective(ms_timeout))
      .Get("param.rfTemperatureInfo", cnf);
}
