// The tables by which the LTE radio controls its transmit power on a band.
#include <algorithm>
#include <cstring>

#include "ModemVELK/RF/LTE/erf.h"
#include "messages/modem/rf_lte.h"

namespace {

using Compact = modem::ERfTestCmdGetSetTpcSetting_Bc;

constexpr char kFullForm[] = "ERfTestCmdGetSetTpcSetting";
constexpr int kRoomTemperature = 3;  // the row of the power detector's tables
constexpr int kHysteresisUnit = 32;  // of the compact form

// Calls pair(compact's member, full form's member) for all but the hystereses.
template <class CompactForm, class FullForm, class Pair>
void PairMembers(CompactForm& compact, FullForm& full, Pair pair) {
  pair(compact.paControlLevel, full.paControlLevel);
  pair(compact.paMode, full.paMode);
  pair(compact.pRf, full.pRf);
  pair(compact.paGain, full.paGain);
  pair(compact.dc2dcLevel, full.dc2dcLevel);
  pair(compact.vBiasDac, full.vBiasDac);
  pair(compact.vm0, full.vm0);
  pair(compact.vm1, full.vm1);
  pair(compact.ulFrequency, full.ulFrequency);
  pair(compact.paGainHigh, full.paGainHigh);
  pair(compact.paGainMiddle, full.paGainMiddle);
  pair(compact.paGainLow, full.paGainLow);
  pair(compact.couplerLossHigh, full.couplerLossHigh);
  pair(compact.couplerLossMiddle, full.couplerLossMiddle);
  pair(compact.couplerLossLow, full.couplerLossLow);
  pair(compact.powerDetectorHigh, full.powerDetectorHigh[full.calRoomTempIdx]);
  pair(compact.powerDetectorMiddle, full.powerDetectorMiddle[full.calRoomTempIdx]);
  pair(compact.powerDetectorLow, full.powerDetectorLow[full.calRoomTempIdx]);
}

template <class Member>
void Copy(const Member& from, Member& to) {
  std::memcpy(&to, &from, sizeof to);
}

void ERF_GetTpcSettingBc(const Compact& compact, ERfTestCmdGetSetTpcSetting* setting) {
  setting->calRoomTempIdx = kRoomTemperature;
  setting->hysteresisStart0 = static_cast<std::int16_t>(compact.hysteresisStart0 * kHysteresisUnit);
  setting->hysteresisEnd0 = static_cast<std::int16_t>(compact.hysteresisEnd0 * kHysteresisUnit);
  setting->hysteresisStart1 = static_cast<std::int16_t>(compact.hysteresisStart1 * kHysteresisUnit);
  setting->hysteresisEnd1 = static_cast<std::int16_t>(compact.hysteresisEnd1 * kHysteresisUnit);
  PairMembers(compact, *setting, [](const auto& told, auto& member) { Copy(told, member); });
}

VELK_RESULT ERF_FillTpcSettingBc(Exchange& exchange, const ERfTestCmdGetSetTpcSetting* setting) {
  if (setting->calRoomTempIdx >= std::size(setting->powerDetectorHigh)) {
    return exchange.Require(false, "calRoomTempIdx is no row of the power detector's tables");
  }
  Compact compact;
  std::memset(&compact, 0, sizeof compact);  // the padding travels too
  compact.hysteresisStart0 = setting->hysteresisStart0 / kHysteresisUnit;
  compact.hysteresisEnd0 = setting->hysteresisEnd0 / kHysteresisUnit;
  compact.hysteresisStart1 = setting->hysteresisStart1 / kHysteresisUnit;
  compact.hysteresisEnd1 = setting->hysteresisEnd1 / kHysteresisUnit;
  PairMembers(compact, *setting, [](auto& sent, const auto& member) { Copy(member, sent); });
  return exchange.PutPeerBytes(&compact);
}

VELK_RESULT ERF_FillTpcSetting(Exchange& exchange, const ERfTestCmdGetSetTpcSetting* setting) {
  return exchange.PutPeer(kFullForm, setting);
}

// Only its length tells which form the target has sent. Older ones needn't know the full form.
VELK_RESULT ERF_GetTpcSetting(Exchange& exchange, ERfTestCmdGetSetTpcSetting* setting) {
  Compact compact;
  if (exchange.answer().payload().size() == sizeof compact) {
    return exchange.GetPeerBytes(&compact).Then([&] { ERF_GetTpcSettingBc(compact, setting); });
  }
  return exchange.GetData([&](AnswerData& data) {
    const std::size_t size = data.SizeOf(kFullForm);
    if (data.size() != size) return data.Fail(exchange.RefusePeer(size));
    data.Get(kFullForm, setting);
  });
}

struct TpcCommand {
  ErfOperation code;
  int last_band = ERF_MAX_TPC_BAND_INDEX;
  decltype(&ERF_FillTpcSetting) fill = ERF_FillTpcSetting;
};

VELK_RESULT GetTpc(const CVELKFunLogSentry& call, const TpcCommand& command,
                   std::uint8_t band_index, std::uint32_t ms_timeout,
                   ERfTestCmdGetSetTpcSetting* result) {
  return Exchange(call,
                  ErfCommand(command.code, "VELK_ERFCMD_CNF::GetTpcSettingConfirmMessageHandler"))
      .Need(result)
      .Require(band_index != 0 && band_index <= command.last_band)
      .Put("param.tpcSettingBandIndex", band_index)
      .Wait(Effective(ms_timeout))
      .Then(VELK_ERFCMD_CNF::ReturnCodeConfirmMessageHandler)
      .Then(ERF_GetTpcSetting, result);
}

VELK_RESULT SetTpc(const CVELKFunLogSentry& call, const TpcCommand& command,
                   std::uint8_t band_index, const ERfTestCmdGetSetTpcSetting* setting,
                   std::uint32_t ms_timeout) {
  return Exchange(call, ErfCommand(command.code))
      .Need(setting)
      .Require(band_index != 0 && band_index <= command.last_band)
      .Then(command.fill, setting)
      .Put("param.tpcSettingBandIndex", band_index)
      .Wait(Effective(ms_timeout))
      .Then(VELK_ERFCMD_CNF::ReturnCodeConfirmMessageHandler);
}

}  // namespace

VELK_RESULT VELK_ERf_GetTpcSetting_r(int handle, uint8_t band_index, uint32_t ms_timeout,
                                     ERfTestCmdGetSetTpcSetting* result) {
  return GetTpc({handle, __func__}, {ERF_TEST_CMD_GET_TX_TPC_SETTING, UINT8_MAX}, band_index,
                ms_timeout, result);
}

VELK_RESULT VELK_ERf_SetTpcSetting_r(int handle, uint8_t band_index,
                                     ERfTestCmdGetSetTpcSetting* setting, uint32_t ms_timeout) {
  return SetTpc({handle, __func__}, {ERF_TEST_CMD_SET_TX_TPC_SETTING, UINT8_MAX}, band_index,
                setting, ms_timeout);
}

VELK_RESULT VELK_ERf_GetTpcSetting_Bc_r(int handle, uint8_t band_index, uint32_t ms_timeout,
                                        ERfTestCmdGetSetTpcSetting* result) {
  return GetTpc({handle, __func__}, {ERF_TEST_CMD_GET_TX_TPC_SETTING}, band_index, ms_timeout,
                result);
}

VELK_RESULT VELK_ERf_SetTpcSetting_Bc_r(int handle, uint8_t band_index,
                                        ERfTestCmdGetSetTpcSetting* setting, uint32_t ms_timeout) {
  return SetTpc({handle, __func__},
                {.code = ERF_TEST_CMD_SET_TX_TPC_SETTING, .fill = ERF_FillTpcSettingBc}, band_index,
                setting, ms_timeout);
}

VELK_RESULT VELK_ERf_GetFilterModeTpcSetting_r(int handle, uint8_t band_index, uint32_t ms_timeout,
                                               ERfTestCmdGetSetTpcSetting* result) {
  return GetTpc({handle, __func__}, {ERF_TEST_CMD_GET_FILTER_TX_TPC_SET}, band_index, ms_timeout,
                result);
}

VELK_RESULT VELK_ERf_SetFilterModeTpcSetting_r(int handle, uint8_t band_index,
                                               ERfTestCmdGetSetTpcSetting* setting,
                                               uint32_t ms_timeout) {
  return SetTpc({handle, __func__}, {ERF_TEST_CMD_SET_FILTER_TX_TPC_SET}, band_index, setting,
                ms_timeout);
}

VELK_RESULT VELK_ERf_GetHrmTpcSetting_r(int handle, uint8_t band_index, uint32_t ms_timeout,
                                        ERfTestCmdGetSetTpcSetting* result) {
  return GetTpc({handle, __func__}, {ERF_TEST_CMD_GET_HRM_TX_TPC_SET}, band_index, ms_timeout,
                result);
}

VELK_RESULT VELK_ERf_SetHrmTpcSetting_r(int handle, uint8_t band_index,
                                        ERfTestCmdGetSetTpcSetting* setting, uint32_t ms_timeout) {
  return SetTpc({handle, __func__}, {ERF_TEST_CMD_SET_HRM_TX_TPC_SET}, band_index, setting,
                ms_timeout);
}

VELK_RESULT VELK_ERf_SetPathFlag_r(int handle, uint32_t ms_timeout) {
  return VELK_ERf_SendGenericCommand({handle, __func__}, ms_timeout,
                                     ERF_TEST_CMD_SET_FILTER_PATH_FLAG);
}

VELK_RESULT VELK_ERf_SetHrmFlag_r(int handle, uint32_t ms_timeout) {
  return VELK_ERf_SendGenericCommand({handle, __func__}, ms_timeout, ERF_TEST_CMD_SET_HRM_FLAG);
}
