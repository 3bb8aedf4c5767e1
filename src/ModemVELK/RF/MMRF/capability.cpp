#include "ModemVELK/RF/MMRF/capability.h"

#include <array>
#include <bit>
#include <string>

#include "CommonUtility/bit_picture.h"
#include "ModemVELK/Platform/function_support.h"
#include "ModemVELK/RF/MMRF/mmrf.h"
#include "ModemVELK/RF/rf_capability.h"

namespace {

using CalibrationWords =
    std::array<std::uint32_t, sizeof(MMRfCalibrationItems) / sizeof(std::uint32_t)>;

void TraceCapability(const Exchange& exchange, const MMRfTestCmdRfCapabilityCnf& told) {
  const auto line = exchange.trace().Info();
  if (!line) return;
  line.Print("MMRfCapability->capabilityItems[%d] %-10s = %s ", 0, "dummy",
             FormatBitRangeString(told.capabilityItems[0]).c_str());
  const auto words = std::bit_cast<CalibrationWords>(told.calibrationItems);
  int index = 0;
  for (const records::Member& item : records::RecordOf(&told.calibrationItems).members) {
    line.Print("MMRfCapability->calibrationItems[%3d] %-54s = %s ", index,
               std::string(item.name).c_str(), FormatBitRangeString(words[index]).c_str());
    ++index;
  }
}

std::optional<std::uint32_t> ReadTables(const Answer& answer, const MMRfTestCmdRfCapabilityReq& req,
                                        MMRfTestCmdRfCapabilityCnf* told) {
  constexpr char kStruct[] = "MMRfTestResultRfCapability";
  std::uint32_t version, capability, calibration;
  if (!answer.GetPeer(kStruct, "mmrf_capability_verno", &version) ||
      !answer.GetPeer(kStruct, "capability_item_offset", &capability) ||
      !answer.GetPeer(kStruct, "calibration_item_offset", &calibration)) {
    return {};
  }
  CalibrationWords words{};
  const auto flags = ReadCapability(answer.payload(), capability, calibration,
                                    {told->capabilityItems, req.capabilityItemsSize},
                                    {words, req.calibrationItemsSize});
  told->calibrationItems = std::bit_cast<MMRfCalibrationItems>(words);
  return flags;
}

constexpr CapabilityQuery<MMRfTestCmdRfCapabilityReq, MMRfTestCmdRfCapabilityCnf> kCapability{
    MmrfCommand(MMRF_TEST_CMD_GET_RF_CAPABILITY, "VELK_MMRFCMD_CNF::GetRfCapabilityMessageHandler"),
    ReadTables, TraceCapability};

}  // namespace

VELK_RESULT QueryCalibrationItems(const CVELKFunLogSentry& call, std::uint32_t ms_timeout,
                                  MMRfCalibrationItems* items) {
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  if (const VELK_RESULT support =
          QueryIfFunctionSupported(call, ms_timeout, "VELK_MMRf_GetRfCapability_r")) {
    call.trace().Info().Print(support == VELK_NOT_IMPLEMENTED
                                  ? "The interface for get MMRF capability is not supported."
                                  : "VELK_QueryIfFunctionSupportedByTarget_r Error");
    return support;
  }
  MMRfTestCmdRfCapabilityCnf cnf{};
  const MMRfTestCmdRfCapabilityReq req{sizeof cnf.capabilityItems, sizeof cnf.calibrationItems};
  const VELK_RESULT result =
      QueryCapability(call, kCapability, ms_timeout, &req, sizeof req, &cnf, sizeof cnf);
  *items = cnf.calibrationItems;
  return result;
}

VELK_RESULT VELK_MMRf_GetRfCapability_r(int handle, uint32_t ms_timeout,
                                        const MMRfTestCmdRfCapabilityReq* req,
                                        uint32_t request_length, MMRfTestCmdRfCapabilityCnf* cnf,
                                        uint32_t response_length) {
  return QueryCapability({handle, __func__}, kCapability, ms_timeout, req, request_length, cnf,
                         response_length);
}
