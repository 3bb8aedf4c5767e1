// The power of the GSM transmitter: levels, offsets, and the closed loop.
#include "velk/gsm/power.h"
#include "ModemVELK/RF/GSM/gsm.h"

namespace {

constexpr char kWantedPowers[] = "RfTestCmdGetGmskWantedPowerV8";

VELK_RESULT GetDetectorValue(const CVELKFunLogSentry& call, unsigned ms_timeout, std::uint32_t code,
                             const RfTxpcDetector_Req* req, std::uint16_t* value) {
  return Exchange(call, GsmCommand(code))
      .Need(value)
      .Put("param.txpc_req", req)
      .Wait(Effective(ms_timeout))
      .Get("param.txpc_cnf.m_u2PDValue", value)
      .ExpectSet("param.txpc_cnf.ok", kGsmRefused);
}

VELK_RESULT GetDetectorValues(const CVELKFunLogSentry& call, unsigned ms_timeout,
                              std::uint32_t code, RfTestResultTXPCAllPD* cnf) {
  return Exchange(call, GsmCommand(code))
      .Need(cnf)
      .Wait(Effective(ms_timeout))
      .Then(GetPeerAndVerdict, "RfTestResultTXPCAllPD", cnf, "param.txpc_cnf.ok");
}

VELK_RESULT ReadSubbands(const Exchange& exchange, RfTxpcSubbandCompensation* cnf) {
  return GetGsmValue(exchange, "param.m_txpc_subband_compensation", &cnf->compensation);
}

VELK_RESULT ReadSubbandsIntoTable(const Exchange& exchange, l1cal_rampTable_T* table) {
  RfTxpcSubbandCompensation told;
  if (const VELK_RESULT result = ReadSubbands(exchange, &told)) return result;
  for (std::size_t i = 0; i < std::size(told.compensation); ++i) {
    table->arfcn_weight[i].hi_weight = told.compensation[i];
  }
  return VELK_SUCCESS;
}

template <class Result>
VELK_RESULT GetSubbands(const CVELKFunLogSentry& call, unsigned ms_timeout, std::uint32_t code,
                        FrequencyBand band, VELK_RESULT (*read)(const Exchange&, Result*),
                        Result* cnf) {
  return Exchange(call, GsmCommand(code))
      .Need(cnf)
      .Put("param.band", static_cast<std::uint8_t>(band))
      .Wait(Effective(ms_timeout))
      .Then(read, cnf);
}

}  // namespace

// --- Levels

VELK_RESULT VELK_Rf_SetRampApcLevel_r(int handle, const RfSetRampApcLevel_Req* req,
                                      VELK_RfOkCallback callback, int16_t* token, void* user) {
  return Exchange(handle, __func__, GsmCommand(RF_TEST_CMD_SET_RAMPAPCLVL))
      .NeedFirst(req)
      .Put("param.setRampApcLevel", req)
      .Post(CallBack(callback, user), token);
}

VELK_RESULT VELK_Rf_SetRampApcLevel_Ex_r(int handle, unsigned ms_timeout,
                                         const RfSetRampApcLevel_Req* req) {
  return VELK_RF_InternalGeneralFunction_r(
      {handle, __func__}, ms_timeout, RF_TEST_CMD_SET_RAMPAPCLVL, "param.setRampApcLevel", req);
}

VELK_RESULT VELK_Rf_EPSK_SetRampApcLevel_r(int handle, unsigned ms_timeout,
                                           const RfSetRampApcLevel_Req* req) {
  return Exchange(handle, __func__, GsmCommand(RF_TEST_CMD_EPSK_SET_RAMPAPCLVL))
      .NeedFirst(req)
      .Put("param.setRampApcLevel", req)
      .Wait(Effective(ms_timeout))
      .Then(ExpectGsmOk);
}

VELK_RESULT VELK_Rf_QueryIfTwoApcDCOffsetSupport_r(int handle, unsigned ms_timeout) {
  return VELK_RF_InternalGeneralFunction_r({handle, __func__}, ms_timeout,
                                           RF_TEST_CMD_IF_TWO_APC_DC_OFFSET_SUPPORT);
}

VELK_RESULT VELK_Rf_EPSK_SetTxPaOctLevData_Ex_r(int handle, unsigned ms_timeout,
                                                const RfSetTxOctPaCoef_Req* req) {
  return VELK_RF_InternalGeneralFunction_r({handle, __func__}, ms_timeout,
                                           RF_TEST_CMD_SET_EDGE_TX_OCT_PA_SPECIAL_COEF,
                                           "param.setTxOctPaCoef", req);
}

VELK_RESULT VELK_Rf_SetTXPowerRollbackGMSK_r(int handle, unsigned ms_timeout,
                                             const RfPowerRollback_Req* req) {
  return VELK_RF_InternalGeneralFunction_r({handle, __func__}, ms_timeout,
                                           RF_TEST_CMD_SET_TX_POWER_ROLLBACK_GMSK,
                                           "param.PowerRollbackTable", req);
}

VELK_RESULT VELK_Rf_SetTXPowerRollbackEPSK_r(int handle, unsigned ms_timeout,
                                             const RfPowerRollback_Req* req) {
  return VELK_RF_InternalGeneralFunction_r({handle, __func__}, ms_timeout,
                                           RF_TEST_CMD_SET_TX_POWER_ROLLBACK_EPSK,
                                           "param.PowerRollbackTable", req);
}

VELK_RESULT VELK_Rf_SetGmskWantedTxPowerV8_r(int handle, unsigned ms_timeout,
                                             const RfTestCmdGetGmskWantedPowerV8* req) {
  return Exchange(handle, __func__, StrictGsmCommand(RF_TEST_CMD_SET_GMSK_WANTED_TX_POWR_V8))
      .Need(req)
      .PutPeer(kWantedPowers, req)
      .Wait(Effective(ms_timeout))
      .Then(ExpectGsmOk);
}

VELK_RESULT VELK_Rf_GetGmskWantedTxPowerV8_r(int handle, unsigned ms_timeout,
                                             RfTestCmdGetGmskWantedPowerV8* cnf) {
  return Exchange(handle, __func__, GsmCommand(RF_TEST_CMD_GET_GMSK_WANTED_TX_POWR_V8))
      .Need(cnf)
      .Wait(Effective(ms_timeout))
      .Then(GetPeerAndVerdict, kWantedPowers, cnf, "param.ok");
}

// --- The offset of a band's power

VELK_RESULT VELK_Rf_GetTpoValue_r(int handle, unsigned ms_timeout, const RfGetTpo_Req* req,
                                  RfGetTpo_Cnf* cnf) {
  return Exchange(handle, __func__, StrictGsmCommand(RF_TEST_CMD_GET_TPO_VALUE))
      .Need(cnf)
      .Put("param.getTpo", req)
      .Wait(Effective(ms_timeout))
      .Then(GetGsmValue, "param.getTpo", cnf);
}

VELK_RESULT VELK_Rf_GetTpoValueV5_r(int handle, unsigned ms_timeout, const RfGetTpo_Req* req,
                                    RfGetTpo_V5_Cnf* cnf) {
  return Exchange(handle, __func__, StrictGsmCommand(RF_TEST_CMD_GET_TPO_VALUE_V5))
      .Need(cnf)
      .Put("param.getTpoV5", req)
      .Wait(Effective(ms_timeout))
      .Then(GetGsmValue, "param.getTpoV5", cnf);
}

VELK_RESULT VELK_Rf_SetTpoValue_r(int handle, unsigned ms_timeout, const RfSetTpo_Req* req) {
  return Exchange(handle, __func__, StrictGsmCommand(RF_TEST_CMD_SET_TPO_VALUE))
      .Put("param.setTpo", req)
      .Wait(Effective(ms_timeout))
      .Then(ExpectNvramAccess);
}

VELK_RESULT VELK_Rf_SetTpoValueV5_r(int handle, unsigned ms_timeout, const RfSetTpo_V5_Req* req) {
  return Exchange(handle, __func__, StrictGsmCommand(RF_TEST_CMD_SET_TPO_VALUE_V5))
      .Put("param.setTpoV5", req)
      .Wait(Effective(ms_timeout))
      .Then(ExpectNvramAccess);
}

// --- The closed loop

VELK_RESULT VELK_Rf_GetTXPCDetectorValueByPCLGMSK_r(int handle, unsigned ms_timeout,
                                                    const RfTxpcDetector_Req* req,
                                                    uint16_t* value) {
  return GetDetectorValue({handle, __func__}, ms_timeout, RF_TEST_CMD_GET_TXPC_PD_VALUE_BY_PCL_GMSK,
                          req, value);
}

VELK_RESULT VELK_Rf_GetTXPCDetectorValueByPCLEPSK_r(int handle, unsigned ms_timeout,
                                                    const RfTxpcDetector_Req* req,
                                                    uint16_t* value) {
  return GetDetectorValue({handle, __func__}, ms_timeout, RF_TEST_CMD_GET_TXPC_PD_VALUE_BY_PCL_EPSK,
                          req, value);
}

VELK_RESULT VELK_Rf_GetTXPCDetectorValueGMSK_r(int handle, unsigned ms_timeout,
                                               RfTestResultTXPCAllPD* cnf) {
  return GetDetectorValues({handle, __func__}, ms_timeout, RF_TEST_CMD_GET_TXPC_PD_VALUE_GMSK, cnf);
}

VELK_RESULT VELK_Rf_GetTXPCDetectorValueEPSK_r(int handle, unsigned ms_timeout,
                                               RfTestResultTXPCAllPD* cnf) {
  return GetDetectorValues({handle, __func__}, ms_timeout, RF_TEST_CMD_GET_TXPC_PD_VALUE_EPSK, cnf);
}

VELK_RESULT VELK_Rf_GetTXPCSubbandCompensationGMSK_r(int handle, unsigned ms_timeout,
                                                     FrequencyBand band, l1cal_rampTable_T* table) {
  return GetSubbands({handle, __func__}, ms_timeout, RF_TEST_CMD_GET_TXPC_SUBBAND_GMSK, band,
                     ReadSubbandsIntoTable, table);
}

VELK_RESULT VELK_Rf_GetTXPCSubbandCompensationEPSK_r(int handle, unsigned ms_timeout,
                                                     FrequencyBand band, l1cal_rampTable_T* table) {
  return GetSubbands({handle, __func__}, ms_timeout, RF_TEST_CMD_GET_TXPC_SUBBAND_EPSK, band,
                     ReadSubbandsIntoTable, table);
}

VELK_RESULT VELK_Rf_GetTXPCSubbandCompensationGMSKEx_r(int handle, unsigned ms_timeout,
                                                       FrequencyBand band,
                                                       RfTxpcSubbandCompensation* cnf) {
  return GetSubbands({handle, __func__}, ms_timeout, RF_TEST_CMD_GET_TXPC_SUBBAND_GMSK, band,
                     ReadSubbands, cnf);
}

VELK_RESULT VELK_Rf_GetTXPCSubbandCompensationEPSKEx_r(int handle, unsigned ms_timeout,
                                                       FrequencyBand band,
                                                       RfTxpcSubbandCompensation* cnf) {
  return GetSubbands({handle, __func__}, ms_timeout, RF_TEST_CMD_GET_TXPC_SUBBAND_EPSK, band,
                     ReadSubbands, cnf);
}

VELK_RESULT VELK_Rf_GetTXPCTemperature_r(int handle, unsigned ms_timeout, uint16_t* temperature) {
  return Exchange(handle, __func__, GsmCommand(RF_TEST_CMD_GET_TXPC_TEMPERATURE))
      .Need(temperature)
      .Wait(Effective(ms_timeout))
      .Then(GetGsmValue, "param.temperature", temperature);
}

VELK_RESULT VELK_Rf_TXPC_CL_ResetPdData_r(int handle, unsigned ms_timeout,
                                          const RfTxpcResetPdData_Req* req) {
  return VELK_RF_InternalGeneralFunction_r({handle, __func__}, ms_timeout,
                                           RF_TEST_CMD_TXPC_CL_RESET_PD_DATA,
                                           "param.resetTxPcPdData", req);
}
