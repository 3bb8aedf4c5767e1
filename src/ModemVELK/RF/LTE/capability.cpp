// What the LTE radio of a target can do.
#include <algorithm>
#include <cstring>

#include "ModemVELK/RF/LTE/erf.h"
#include "ModemVELK/RF/rf_capability.h"
#include "VelkHandle/trace_table.h"

namespace {

void TraceCapability(const HandleTrace& trace, const ERfTestCmdRfCapabilityCnf& cnf) {
  const auto line = trace.Info();
  if (!line) return;
  for (std::size_t i = 0; i < std::size(cnf.capabilityItems); ++i) {
    line.Print("ErfCapability->capabilityItems[%zu] =%s ", i,
               FormatBitRangeString(cnf.capabilityItems[i]).c_str());
  }
  for (std::size_t i = 0; i < std::size(cnf.calibrationItems); ++i) {
    line.Print("ErfCapability->calibrationItems[%zu]=%s ", i,
               FormatBitRangeString(cnf.calibrationItems[i]).c_str());
  }
}

VELK_RESULT GetRfCapabilityMessageHandler(const Exchange& exchange,
                                          const ERfTestCmdRfCapabilityReq* req,
                                          ERfTestCmdRfCapabilityCnf* cnf,
                                          std::uint32_t response_length) {
  constexpr char kStruct[] = "ERfTestResultRfCapability";
  const Answer& answer = exchange.answer();
  if (answer.payload().empty()) {
    exchange.trace().Error().Print("%s(): %s(): peer_buf_data_len = 0", exchange.handler(),
                                   exchange.handler());
    return VELK_FAILED;
  }
  ERfTestCmdRfCapabilityCnf told{};
  std::uint32_t capability, calibration;
  answer.GetPeer(kStruct, "rfId", &told.rfId);
  if (!answer.GetPeer(kStruct, "capability_item_offset", &capability) ||
      !answer.GetPeer(kStruct, "calibration_item_offset", &calibration)) {
    return VELK_FAILED;
  }
  const auto flags = ReadCapability(answer.payload(), capability, calibration,
                                    {told.capabilityItems, req->capabilityItemsSize},
                                    {told.calibrationItems, req->calibrationItemsSize});
  if (!flags) return exchange.RefusePeer(std::max(capability, calibration));
  told.done = 1;
  told.sizeFlags = *flags;
  TraceCapability(exchange.trace(), told);
  std::memcpy(cnf, &told, std::min<std::size_t>(response_length, sizeof told));
  return VELK_SUCCESS;
}

void TraceMimoBands(const HandleTrace& trace, const ERfTestCmd_GetMimoBandInfo_CnfParam& bands) {
  TraceTable(trace,
             {"------------------------------MIMO band info (%d)------------------------------",
              "Band,  RX Type(0: 2x2, 1:4x4)",
              "------------------------------MIMO band info------------------------------"},
             bands.band, bands.band_num, [&](const auto& line, int band, int i) {
               line.Print("%5d, %20d                        ", band, bands.rx_type[i]);
             });
}

}  // namespace

VELK_RESULT VELK_ERf_GetRfCapability_r(int handle, uint32_t ms_timeout,
                                       const ERfTestCmdRfCapabilityReq* req,
                                       uint32_t request_length, ERfTestCmdRfCapabilityCnf* cnf,
                                       uint32_t response_length) {
  return Exchange(handle, __func__,
                  ErfCommand(ERF_TEST_CMD_GET_RF_CAPABILITY,
                             "VELK_ERFCMD_CNF::GetRfCapabilityMessageHandler"))
      .Need(req, cnf)
      .Then(CheckCapabilityLengths, records::RecordOf(req), request_length, records::RecordOf(cnf),
            response_length)
      .Then([=] { std::memset(static_cast<void*>(cnf), 0, response_length); })
      .Wait(Effective(ms_timeout))
      .Then(GetRfCapabilityMessageHandler, req, cnf, response_length);
}

VELK_RESULT VELK_ERf_GetDpdRfCapability_V5_r(int handle, uint32_t ms_timeout,
                                             ERfTestResultGetDpdRfCapabilityV5* result) {
  return VELK_ERf_SendGenericCommand({handle, __func__}, ms_timeout,
                                     ERF_TEST_CMD_GET_DPD_RF_CAPABILITY_V5,
                                     ErfResult::kBehindMessage, result);
}

VELK_RESULT VELK_ERf_GetPaBiasBandInfo_r(int handle, uint32_t ms_timeout,
                                         ERfTestCmdGetPaBiasBandInfoCnf* result) {
  return VELK_ERf_SendGenericCommand({handle, __func__}, ms_timeout,
                                     ERF_TEST_CMD_GET_PA_TUNNING_BAND_INFO,
                                     ErfResult::kBehindMessage, result);
}

VELK_RESULT VELK_ERf_GetMIMOBandInfo_V7_r(int handle, uint32_t ms_timeout,
                                          ERfTestCmd_GetMimoBandInfo_CnfParam* result) {
  const CVELKFunLogSentry call(handle, __func__);
  if (result == nullptr) return VELK_INVALID_ARGUMENTS;
  return call.Run([&] {
    const VELK_RESULT sent = VELK_ERf_SendGenericCommand(
        call, ms_timeout, ERF_TEST_CMD_GET_MIMO_BAND_INFO, ErfResult::kInMessage, result,
        "ERfTestResultGetMimoBandInfoCnf");
    if (sent == VELK_SUCCESS) TraceMimoBands(call.trace(), *result);
    return sent;
  });
}
