// What the LTE radio of a target can do.
#include <algorithm>
#include <cstring>

#include "ModemVELK/RF/LTE/erf.h"
#include "ModemVELK/RF/rf_capability.h"
#include "VelkHandle/handle_table.h"
#include "velk/rf_lte.h"

namespace {

VELK_RESULT Decode(const Exchange& exchange, const ERfTestCmdRfCapabilityReq& req,
                   ERfTestCmdRfCapabilityCnf* cnf) {
  constexpr char kStruct[] = "ERfTestResultRfCapability";
  const Answer& answer = exchange.answer();
  std::uint32_t capability, calibration;
  answer.GetPeer(kStruct, "rfId", &cnf->rfId);
  answer.GetPeer(kStruct, "capability_item_offset", &capability);
  answer.GetPeer(kStruct, "calibration_item_offset", &calibration);
  const auto flags = ReadCapability(answer.payload(), capability, calibration,
                                    {cnf->capabilityItems, req.capabilityItemsSize},
                                    {cnf->calibrationItems, req.calibrationItemsSize});
  if (answer.payload().empty() || !flags) {
    exchange.trace().Error().Print("VELK_ERf_GetRfCapability_r(): peer_buf_data_len = %zu",
                                   answer.payload().size());
    return VELK_FAILED;
  }
  cnf->done = 1;
  cnf->sizeFlags = *flags;
  if (const auto line = exchange.trace().Info()) {
    for (std::size_t i = 0; i < std::size(cnf->capabilityItems); ++i) {
      line.Print("ErfCapability->capabilityItems[%zu] =%s ", i,
                 CapabilityBits(cnf->capabilityItems[i]).c_str());
    }
    for (std::size_t i = 0; i < std::size(cnf->calibrationItems); ++i) {
      line.Print("ErfCapability->calibrationItems[%zu]=%s ", i,
                 CapabilityBits(cnf->calibrationItems[i]).c_str());
    }
  }
  return VELK_SUCCESS;
}

}  // namespace

VELK_RESULT VELK_ERf_GetRfCapability_r(int handle, uint32_t ms_timeout,
                                       const ERfTestCmdRfCapabilityReq* req,
                                       uint32_t request_length, ERfTestCmdRfCapabilityCnf* cnf,
                                       uint32_t response_length) {
  Exchange exchange(handle, __func__, ErfCommand(10));
  return exchange.Need(req, cnf)
      .Step([&] {
        const VELK_RESULT result =
            CheckCapabilityLengths(exchange, records::RecordOf(req), request_length,
                                   records::RecordOf(cnf), response_length);
        if (result == VELK_SUCCESS) std::memset(static_cast<void*>(cnf), 0, response_length);
        return result;
      })
      .Wait(Effective(ms_timeout))
      .Step([&] {
        ERfTestCmdRfCapabilityCnf told{};
        const VELK_RESULT result = Decode(exchange, *req, &told);
        if (result == VELK_SUCCESS) {
          std::memcpy(cnf, &told, std::min<std::size_t>(response_length, sizeof told));
        }
        return result;
      });
}

VELK_RESULT VELK_ERf_GetEtRfCapability_V5_r(int handle, uint32_t ms_timeout,
                                            ERfTestResultGetEtRfCapability* result) {
  return VELK_ERf_SendGenericCommand(handle, __func__, ms_timeout, 109, ErfResult::kBehindMessage,
                                     result);
}

VELK_RESULT VELK_ERf_GetDpdRfCapability_V5_r(int handle, uint32_t ms_timeout,
                                             ERfTestResultGetDpdRfCapabilityV5* result) {
  return VELK_ERf_SendGenericCommand(handle, __func__, ms_timeout, 108, ErfResult::kBehindMessage,
                                     result);
}

VELK_RESULT VELK_ERf_GetPaBiasBandInfo_r(int handle, uint32_t ms_timeout,
                                         ERfTestCmdGetPaBiasBandInfoCnf* result) {
  return VELK_ERf_SendGenericCommand(handle, __func__, ms_timeout, 125, ErfResult::kBehindMessage,
                                     result);
}

VELK_RESULT VELK_ERf_GetHpueRouteInfo_r(int handle, uint32_t ms_timeout,
                                        ERfTestResultHpueRouteInfo* result) {
  return VELK_ERf_SendGenericCommand(handle, __func__, ms_timeout, 130, ErfResult::kInMessage,
                                     result);
}

VELK_RESULT VELK_ERf_GetMIMOBandInfo_V7_r(int handle, uint32_t ms_timeout,
                                          ERfTestCmd_GetMimoBandInfo_CnfParam* result) {
  if (result == nullptr) return VELK_INVALID_ARGUMENTS;
  const VELK_RESULT sent =
      VELK_ERf_SendGenericCommand(handle, __func__, ms_timeout, 133, ErfResult::kInMessage, result);
  if (sent != VELK_SUCCESS) return sent;
  if (const auto line = MHA::Instance().GetHandle(handle).trace().Info()) {
    const std::size_t count = std::min<std::size_t>(result->band_num, std::size(result->band));
    line.Print("------------------------------MIMO band info (%zu)------------------------------",
               count);
    line.Print("Band,  RX Type(0: 2x2, 1:4x4)");
    for (std::size_t i = 0; i < count; ++i) {
      line.Print("%5d, %20d                        ", result->band[i], result->rx_type[i]);
    }
    line.Print("------------------------------MIMO band info------------------------------");
  }
  return VELK_SUCCESS;
}

VELK_RESULT VELK_ERf_StartEtCal_r(int handle, uint32_t ms_timeout) {
  return VELK_ERf_SendGenericCommand(handle, __func__, ms_timeout, 32);
}

VELK_RESULT VELK_ERf_GetEtPathDelayCheckResult_r(int handle, uint32_t ms_timeout,
                                                 ERfTestCmdEtPathDelayCheckResult* result) {
  return VELK_ERf_SendGenericCommand(handle, __func__, ms_timeout, 39, ErfResult::kBehindMessage,
                                     result);
}
