// The supply of the LTE radio's power amplifier, which follows the envelope of the signal.
#include "ModemVELK/RF/LTE/erf.h"

VELK_RESULT VELK_ERf_GetEtRfCapability_V5_r(int handle, uint32_t ms_timeout,
                                            ERfTestResultGetEtRfCapability* result) {
  return VELK_ERf_SendGenericCommand({handle, __func__}, ms_timeout, 109, ErfResult::kBehindMessage,
                                     result, "ERfTestResultGetEtRfCapabilityV5");
}

VELK_RESULT VELK_ERf_StartEtCal_r(int handle, uint32_t ms_timeout) {
  return VELK_ERf_SendGenericCommand({handle, __func__}, ms_timeout, 32);
}

VELK_RESULT VELK_ERf_GetEtPathDelayCheckResult_r(int handle, uint32_t ms_timeout,
                                                 ERfTestCmdEtPathDelayCheckResult* result) {
  return VELK_ERf_SendGenericCommand({handle, __func__}, ms_timeout, 39, ErfResult::kBehindMessage,
                                     result, "ERfEtPathDelayCheckResult");
}
