// What the LTE radio of a target can do.
#include "ModemVELK/RF/LTE/erf.h"
#include "ModemVELK/RF/rf_capability.h"
#include "VelkHandle/trace_table.h"

namespace {

void TraceCapability(const Exchange& exchange, const ERfTestCmdRfCapabilityCnf& cnf) {
  const auto line = exchange.trace().Info();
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

std::optional<std::uint32_t> ReadTables(const Answer& answer, const ERfTestCmdRfCapabilityReq& req,
                                        ERfTestCmdRfCapabilityCnf* told) {
  constexpr char kStruct[] = "ERfTestResultRfCapability";
  std::uint32_t capability, calibration;
  answer.GetPeer(kStruct, "rfId", &told->rfId);
  if (!answer.GetPeer(kStruct, "capability_item_offset", &capability) ||
      !answer.GetPeer(kStruct, "calibration_item_offset", &calibration)) {
    return {};
  }
  return ReadCapability(answer.payload(), capability, calibration,
                        {told->capabilityItems, req.capabilityItemsSize},
                        {told->calibrationItems, req.calibrationItemsSize});
}

constexpr CapabilityQuery<ERfTestCmdRfCapabilityReq, ERfTestCmdRfCapabilityCnf> kCapability{
    ErfCommand(ERF_TEST_CMD_GET_RF_CAPABILITY, "VELK_ERFCMD_CNF::GetRfCapabilityMessageHandler"),
    ReadTables, TraceCapability};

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
  return QueryCapability({handle, __func__}, kCapability, ms_timeout, req, request_length, cnf,
                         response_length);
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
