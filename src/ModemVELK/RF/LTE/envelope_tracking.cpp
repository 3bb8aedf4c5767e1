// The supply of the LTE radio's power amplifier, which follows the envelope of the signal.
#include "ModemVELK/RF/LTE/erf.h"

VELK_RESULT VELK_ERf_GetEtRfCapability_V5_r(int handle, uint32_t ms_timeout,
                                            ERfTestResultGetEtRfCapability* result) {
  return VELK_ERf_SendGenericCommand(
      {handle, __func__}, ms_timeout, ERF_TEST_CMD_GET_ET_RF_CAPABILITY_V5,
      ErfResult::kBehindMessage, result, "ERfTestResultGetEtRfCapabilityV5");
}

VELK_RESULT VELK_ERf_StartEtCal_r(int handle, uint32_t ms_timeout) {
  return VELK_ERf_SendGenericCommand({handle, __func__}, ms_timeout, ERF_TEST_CMD_START_ETCAL);
}

VELK_RESULT VELK_ERf_GetEtPathDelayCheckResult_r(int handle, uint32_t ms_timeout,
                                                 ERfTestCmdEtPathDelayCheckResult* result) {
  return VELK_ERf_SendGenericCommand(
      {handle, __func__}, ms_timeout, ERF_TEST_CMD_CHECK_ET_PATH_DELAY_SEARCH,
      ErfResult::kBehindMessage, result, "ERfEtPathDelayCheckResult");
}
