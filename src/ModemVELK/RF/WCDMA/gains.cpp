// The WCDMA receivers of the later generations: levels, gains, samples and the equaliser.
#include <string>

#include "CommonUtility/bounded.h"
#include "ModemVELK/RF/WCDMA/urf.h"

namespace {

constexpr int kDone = 1;

// Request and result have the same place in their messages.
VELK_RESULT Ask(const CVELKFunLogSentry& call, unsigned ms_timeout, std::uint32_t code,
                const char* path, const Source& req, const Destination& cnf) {
  Exchange exchange(call, UrfCommand(code));
  return exchange.Need(cnf.data()).Put(path, req).Wait(Effective(ms_timeout)).Then([&] {
    exchange.ExpectSet(std::string(path) + ".ok", kUrfFailed).Get(path, cnf);
  });
}

}  // namespace

VELK_RESULT VELK_3Grf_GetRssiV3_r(int handle, unsigned ms_timeout, const URfTestCmdGetRssiV3* req,
                                  URfTestResultGetRssiV3* cnf) {
  return Ask({handle, __func__}, ms_timeout, URF_TEST_CMD_GET_RSSI_V3, "param.get_rssi_v3", req,
             cnf);
}

VELK_RESULT VELK_3Grf_GetRssiV5_r(int handle, unsigned ms_timeout, const URfTestCmdGetRssiV5* req,
                                  URfTestResultGetRssiV5* cnf) {
  return Ask({handle, __func__}, ms_timeout, URF_TEST_CMD_GET_RSSI_V5, "param.get_rssi_v5", req,
             cnf);
}

VELK_RESULT VELK_3Grf_GetRssiV7_r(int handle, unsigned ms_timeout, const URfTestCmdGetRssiV7* req,
                                  URfTestResultGetRssiV7* cnf) {
  return Ask({handle, __func__}, ms_timeout, URF_TEST_CMD_GET_RSSI_V7, "param.get_rssi_v7", req,
             cnf);
}

VELK_RESULT VELK_3Grf_GainSelectFromPowerV3_r(int handle, unsigned ms_timeout,
                                              const URfTestCmdPowerToGainV3* req,
                                              URfTestResultPowerToGain* cnf) {
  return Ask({handle, __func__}, ms_timeout, URF_TEST_CMD_GAIN_SELECT_PWR_V3,
             "param.pwr_to_gain_v3", req, cnf);
}

VELK_RESULT VELK_3Grf_GainSelectFromPowerV5_r(int handle, unsigned ms_timeout,
                                              const URfTestCmdPowerToGainV5* req,
                                              URfTestResultPowerToGain* cnf) {
  return Ask({handle, __func__}, ms_timeout, URF_TEST_CMD_GAIN_SELECT_PWR_V5,
             "param.pwr_to_gain_v5", req, cnf);
}

VELK_RESULT VELK_3Grf_GainSelectFromPowerV7_r(int handle, unsigned ms_timeout,
                                              const URfTestCmdPowerToGainV7* req,
                                              URfTestResultPowerToGain* cnf) {
  return Ask({handle, __func__}, ms_timeout, URF_TEST_CMD_GAIN_SELECT_PWR_V7,
             "param.pwr_to_gain_v7", req, cnf);
}

VELK_RESULT VELK_3Grf_GainSelectFromLnaModeV3_r(int handle, unsigned ms_timeout,
                                                const URfTestCmdLnaToGainV3* req,
                                                URfTestResultLnaToGain* cnf) {
  return Ask({handle, __func__}, ms_timeout, URF_TEST_CMD_GAIN_SELECT_LNA_V3,
             "param.lna_to_gain_v3", req, cnf);
}

VELK_RESULT VELK_3Grf_GainSelectFromLnaModeV5_r(int handle, unsigned ms_timeout,
                                                const URfTestCmdLnaToGainV5* req,
                                                URfTestResultLnaToGain* cnf) {
  return Ask({handle, __func__}, ms_timeout, URF_TEST_CMD_GAIN_SELECT_LNA_V5,
             "param.lna_to_gain_v5", req, cnf);
}

VELK_RESULT VELK_3Grf_GainSelectFromLnaModeV7_r(int handle, unsigned ms_timeout,
                                                const URfTestCmdLnaToGainV7* req,
                                                URfTestResultLnaToGain* cnf) {
  return Ask({handle, __func__}, ms_timeout, URF_TEST_CMD_GAIN_SELECT_LNA_V7,
             "param.lna_to_gain_v7", req, cnf);
}

VELK_RESULT VELK_3Grf_TriggerIqDumpModeV3_r(int handle, unsigned ms_timeout,
                                            const URfTestCmdTriggerIqDumpV3* req) {
  return Exchange(handle, __func__, UrfCommand(URF_TEST_CMD_TRIGGER_IQ_DUMP_MODE_V3))
      .Put("param.trigger_iq_dump_v3", req)
      .Wait(Effective(ms_timeout))
      .Then(ExpectUrfStatus, "param.trigger_iq_dump_v3.dump_status", kDone, kUrfFailed);
}

VELK_RESULT VELK_3Grf_GetIqDumpResultV3_r(int handle, unsigned ms_timeout,
                                          URfTestResultIqDumpV3* cnf) {
  return Exchange(handle, __func__, UrfCommand(URF_TEST_CMD_GET_IQ_DUMP_RESULT_V3))
      .Need(cnf)
      .Wait(Effective(ms_timeout))
      .Then(ExpectUrfStatus, "param.get_iq_dump_v3.is_data_ready", kDone, kUrfFailed)
      .Get("param.get_iq_dump_v3", cnf, {LeftOut("iq_dump_result")})
      .GetData([&](AnswerData& data) {
        data.Get({"URfTestResultIqDumpResult", "iq_dump_result"},
                 UpTo(cnf->iq_dump_result, cnf->data_section_length));
      });
}

VELK_RESULT VELK_3Grf_SetRfEqSubbandResultV3_r(int handle, unsigned ms_timeout,
                                               const URfTestCmdSetRfEqV3* req) {
  return Exchange(handle, __func__, UrfCommand(URF_TEST_CMD_SET_RFEQ_SUBBAND_RESULT_V3))
      .Put("param.set_rf_eq_v3", req, {LeftOut("rfEqData")})
      .PutData([&](RequestData& data) {
        const auto subbands = data.Counted(req->rfEqData, req->rfeq_set_num);
        data.Resize(subbands.size() * data.SizeOf("URfEqSubbandData"));
        data.Put({"UTSTReqSetRfeqSubbandV3pb", "rfEqData"}, subbands);
      })
      .Wait(Effective(ms_timeout))
      .Then(ExpectUrfStatus, "param.set_rf_eq_v3.rfeq_set_status", kDone, kUrfFailed);
}
