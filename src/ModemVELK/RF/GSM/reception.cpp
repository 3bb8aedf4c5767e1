// Measurements of what the GSM radio receives, and of its crystal.
#include <string>

#include "ModemVELK/RF/GSM/gsm.h"
#include "velk/gsm/reception.h"

namespace {

// Older targets tell no verdict: all went well when they tell the measurement.
void ReadOk(const Answer& answer, std::string_view path, bool measured, std::uint8_t* ok) {
  if (!answer.Get(path, ok)) *ok = measured;
}

// Whether the answer tells the measurement.
bool ReadPmValues(const Answer& answer, RfPm_Cnf* cnf) {
  *cnf = {};
  bool measured = answer.Get("param.pm.power", &cnf->power);
  measured &= answer.Get("param.pm.deviation", &cnf->deviation);
  measured &= answer.Get("param.pm.usedGain", &cnf->usedGain);
  ReadOk(answer, "param.pm.ok", measured, &cnf->ok);
  cnf->iqOffsetValid = answer.Get("param.pm.iOffset", &cnf->iOffset);
  cnf->iqOffsetValid &= answer.Get("param.pm.qOffset", &cnf->qOffset);
  cnf->iqOffsetValid &= answer.Get("param.pm.validSamples", &cnf->validSamples);
  return measured;
}

RfPm_Cnf ReadPm(const Answer& answer) {
  RfPm_Cnf cnf;
  ReadPmValues(answer, &cnf);
  return cnf;
}

bool ReadPmValues(const Answer& answer, RfPm_V5_Cnf* cnf) {
  *cnf = {};
  bool measured = true;
  for (int receiver = 0; receiver < 2; ++receiver) {
    const auto read = [&](const char* name, auto& values) {
      const std::string path =
          "param.pm_v5." + std::string(name) + "[" + std::to_string(receiver) + "]";
      return answer.Get(path, &values[receiver]);
    };
    measured &= read("power", cnf->power);
    measured &= read("deviation", cnf->deviation);
    measured &= read("usedGain", cnf->usedGain);
    measured &= read("elna_mode", cnf->elna_mode);
    cnf->iqOffsetValid[receiver] = read("iOffset", cnf->iOffset);
    cnf->iqOffsetValid[receiver] &= read("qOffset", cnf->qOffset);
    cnf->iqOffsetValid[receiver] &= read("validSamples", cnf->validSamples);
  }
  if (!answer.Get("param.pm_v5.ok", &cnf->ok)) cnf->ok = measured;
  return measured;
}

template <class Result>
VELK_RESULT MeasurePower(const CVELKFunLogSentry& call, unsigned ms_timeout, std::uint32_t code,
                         std::string_view path, const Source& req, Result* cnf) {
  Exchange exchange(call, StrictGsmCommand(code));
  return exchange.Need(cnf).Put(path, req).Wait(Effective(ms_timeout)).Then([&] {
    return GsmVerdict(exchange, ReadPmValues(exchange.answer(), cnf));
  });
}

RfAfc_Cnf ReadAfc(const Answer& answer) {
  RfAfc_Cnf cnf{};
  bool measured = answer.Get("param.afc.fcb_ok_number", &cnf.fcb_ok_number);
  measured &= answer.Get("param.afc.freqOffset", &cnf.freqOffset);
  measured &= answer.Get("param.afc.deviation", &cnf.deviation);
  ReadOk(answer, "param.afc.ok", measured, &cnf.ok);
  return cnf;
}

}  // namespace

// --- Power

VELK_RESULT VELK_Rf_PM_r(int handle, const RfPm_Req* req, VELK_RfPmCallback callback,
                         int16_t* token, void* user) {
  return Exchange(handle, __func__, GsmCommand(RF_TEST_CMD_PM))
      .NeedFirst(req)
      .Put("param.pm", req)
      .Post(CallBack<ReadPm>(callback, user), token);
}

VELK_RESULT VELK_Rf_PmEx_r(int handle, unsigned ms_timeout, const RfPm_Req* req, RfPm_Cnf* cnf) {
  return MeasurePower({handle, __func__}, ms_timeout, RF_TEST_CMD_PM, "param.pm", req, cnf);
}

VELK_RESULT VELK_Rf_IfPm_r(int handle, unsigned ms_timeout, const RfIfPm_Req* req, RfPm_Cnf* cnf) {
  return MeasurePower({handle, __func__}, ms_timeout, RF_TEST_CMD_IF_PM, "param.m_IfPm", req, cnf);
}

VELK_RESULT VELK_Rf_Sawless_Pm_r(int handle, unsigned ms_timeout, const RfPm_Req* req,
                                 RfPm_Cnf* cnf) {
  return MeasurePower({handle, __func__}, ms_timeout, RF_TEST_CMD_SAWLESS_PM, "param.pm", req, cnf);
}

VELK_RESULT VELK_Rf_Pm_V5_r(int handle, unsigned ms_timeout, const RfPm_V5_Req* req,
                            RfPm_V5_Cnf* cnf) {
  return MeasurePower({handle, __func__}, ms_timeout, RF_TEST_CMD_PM_V5, "param.pm_v5", req, cnf);
}

VELK_RESULT VELK_Rf_IfPm_V5_r(int handle, unsigned ms_timeout, const RfIfPm_V5_Req* req,
                              RfPm_V5_Cnf* cnf) {
  return MeasurePower({handle, __func__}, ms_timeout, RF_TEST_CMD_IF_PM_V5, "param.m_IfPm_v5", req,
                      cnf);
}

// --- Continuous reception

VELK_RESULT VELK_Rf_CONTINUE_RX_r(int handle, const RfCnRx_Req* req, VELK_RfOkCallback callback,
                                  int16_t* token, void* user) {
  return Exchange(handle, __func__, GsmCommand(RF_TEST_CMD_CONTINUOUS_RX))
      .NeedFirst(req)
      .Put("param.contRx", req)
      .Post(CallBack(callback, user), token);
}

VELK_RESULT VELK_Rf_CONTINUE_RX_Ex_r(int handle, unsigned ms_timeout, const RfCnRx_Req* req) {
  return VELK_RF_InternalGeneralFunction_r({handle, __func__}, ms_timeout,
                                           RF_TEST_CMD_CONTINUOUS_RX, "param.contRx", req);
}

VELK_RESULT VELK_Rf_CONTINUE_RX_V5_r(int handle, unsigned ms_timeout, const RfCnRx_V5_Req* req) {
  return VELK_RF_InternalGeneralFunction_r({handle, __func__}, ms_timeout,
                                           RF_TEST_CMD_CONTINUOUS_RX_V5, "param.contRxV5", req);
}

VELK_RESULT VELK_Rf_RX_Gain_Calculate_V5_r(int handle, unsigned ms_timeout,
                                           const RfRxGainCalculate_V5_Req* req,
                                           RfRxGainCalculate_V5_Cnf* cnf) {
  return Exchange(handle, __func__, StrictGsmCommand(RF_TEST_CMD_RX_GAIN_CALCULATE_V5))
      .Need(cnf)
      .Put("param.rx_gain_calculate_req", req)
      .Wait(Effective(ms_timeout))
      .Then(GetGsmValue, "param.rx_gain_calculate_cnf", cnf);
}

// --- The crystal

VELK_RESULT VELK_Rf_AFC_r(int handle, const RfAfc_Req* req, VELK_RfAfcCallback callback,
                          int16_t* token, void* user) {
  return Exchange(handle, __func__, GsmCommand(RF_TEST_CMD_AFC))
      .NeedFirst(req)
      .Put("param.afc", req)
      .Post(CallBack<ReadAfc>(callback, user), token);
}

VELK_RESULT VELK_Rf_AFC_Ex_r(int handle, unsigned ms_timeout, const RfAfc_Req* req,
                             RfAfc_Cnf* cnf) {
  return Exchange(handle, __func__, GsmCommand(RF_TEST_CMD_AFC))
      .Need(cnf)
      .Put("param.afc", req)
      .Wait(Effective(ms_timeout))
      .Get("param.afc", cnf, {LeftOut("ok")})  // fails when the answer ends before them
      .Then([&](const Exchange& exchange) { *cnf = ReadAfc(exchange.answer()); });
}

VELK_RESULT VELK_Rf_SetAfcDacValue_r(int handle, const RfSetAfcDacValue_Req* req,
                                     VELK_RfOkCallback callback, int16_t* token, void* user) {
  return Exchange(handle, __func__, GsmCommand(RF_TEST_CMD_SET_AFCDACVALUE))
      .NeedFirst(req)
      .Put("param.setAfcDacValue", req)
      .Post(CallBack(callback, user), token);
}

VELK_RESULT VELK_Rf_SetAfcDacValue_Ex_r(int handle, unsigned ms_timeout,
                                        const RfSetAfcDacValue_Req* req) {
  return VELK_RF_InternalGeneralFunction_r(
      {handle, __func__}, ms_timeout, RF_TEST_CMD_SET_AFCDACVALUE, "param.setAfcDacValue", req);
}

VELK_RESULT VELK_Rf_GetAfcDacValueAtRTXOffsetCal_r(int handle, unsigned ms_timeout,
                                                   RfGetAfcDacValueAtRTXOffsetCal* cnf) {
  return Exchange(handle, __func__, GsmCommand(RF_TEST_CMD_GET_AFCDACVALUE_AT_RTX_OFFSET_CAL))
      .NeedFirst(cnf)
      .Wait(Effective(ms_timeout))
      .ExpectSet("param.GetAfcDacValueAtRTXOffsetCal.ok", kGsmRefused)
      .Get("param.GetAfcDacValueAtRTXOffsetCal", cnf)
      .Then([&](const Exchange& exchange) {
        exchange.trace().Info().Print("%s(token=%d): cnf(%p)->dacValue(%d). ", exchange.function(),
                                      exchange.answer().confirm().token, static_cast<void*>(cnf),
                                      cnf->dacValue);
      });
}

VELK_RESULT VELK_Rf_SetAFCDacTRxOffset_r(int handle, unsigned ms_timeout,
                                         const RF_SET_AFC_DAC_OFFSET_REQ_T* req) {
  return VELK_RF_InternalGeneralFunction_r({handle, __func__}, ms_timeout,
                                           RF_TEST_CMD_SET_AFC_DAC_OFFSET,
                                           "param.set_afc_offset_req", req);
}

VELK_RESULT VELK_Rf_GetAFCDacTRxOffset_r(int handle, unsigned ms_timeout,
                                         RF_GET_AFC_DAC_OFFSET_CNF_T* cnf) {
  return Exchange(handle, __func__, GsmCommand(RF_TEST_CMD_GET_AFC_DAC_OFFSET))
      .Need(cnf)
      .Wait(Effective(ms_timeout))
      .Get("param.afc_result", cnf)
      .ExpectSet("param.afc_result.ok", kGsmRefused);
}

VELK_RESULT VELK_Rf_SetAfcSinWaveDetection_r(int handle, unsigned ms_timeout,
                                             AFC_SINWAVE_DETECTION_E mode) {
  return VELK_RF_InternalGeneralFunction_r(
      {handle, __func__}, ms_timeout, RF_TEST_CMD_SET_AFC_SINWAVE_DETECTION,
      "param.setAfcSinWave.is_sinwave", static_cast<std::uint8_t>(mode));
}

VELK_RESULT VELK_Rf_SetCrystalCapId_r(int handle, unsigned ms_timeout,
                                      const RfSetCrystalCfg_Req* req) {
  return Exchange(handle, __func__, GsmCommand(RF_TEST_CMD_SET_CRYSTAL_CFG))
      .NeedFirst(req)
      .Put("param.setCrystalCfg", req)
      .Wait(Effective(ms_timeout))
      .Then(ExpectGsmOk);
}

VELK_RESULT VELK_Rf_SetDcxoPowerMode_r(int handle, unsigned ms_timeout, uint32_t mode) {
  return VELK_RF_InternalGeneralFunction_r({handle, __func__}, ms_timeout,
                                           RF_TEST_CMD_SET_DCXO_POWER_MODE, "param.dcxoMode",
                                           static_cast<std::uint8_t>(mode));
}

VELK_RESULT VELK_Rf_32kCalibration_r(int handle, unsigned ms_timeout, int32_t* result) {
  return Exchange(handle, __func__, GsmCommand(RF_TEST_CMD_CALIBRATE_32K))
      .NeedFirst(result)
      .Wait(Effective(ms_timeout))
      .ExpectSet("param.calibration_32k.ok", kGsmRefused)
      .Get("param.calibration_32k.calibra_result_32k", result);
}
