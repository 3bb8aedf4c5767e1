#include "ApVELK/FM/fm.h"

namespace {

using ap_id::AP_FT_FM_REQ;

constexpr ConfirmRoute kRoutes[] = {{ap_id::AP_FT_FM_CNF, "FM_Cnf", "type"}};

constexpr SupportRow kSupport[] = {
    {"SP_VELK_FM_GetChipId", AP_FT_FM_REQ, ap::AP_FT_FM_OP_READ_CHIP_ID},
    {"SP_VELK_FM_PowerOn", AP_FT_FM_REQ, ap::AP_FT_FM_OP_POWER_ON},
    {"SP_VELK_FM_PowerOff", AP_FT_FM_REQ, ap::AP_FT_FM_OP_POWER_OFF},
    {"SP_VELK_FM_SetFreq", AP_FT_FM_REQ, ap::AP_FT_FM_OP_SET_FREQ},
    {"SP_VELK_FM_SetMonoOrStereo_Blend", AP_FT_FM_REQ, ap::AP_FT_FM_OP_SET_MONO_STEREO_BLEND},
    {"SP_VELK_FM_GetRSSI", AP_FT_FM_REQ, ap::AP_FT_FM_OP_GET_SIGNAL_VAL},
    {"SP_VELK_FM_GetIfCnt", AP_FT_FM_REQ, ap::AP_FT_FM_OP_GET_IF_CNT},
    {"SP_VELK_FM_SearchNextFreq", AP_FT_FM_REQ, ap::AP_FT_FM_OP_SEARCH_NEXT_STAT},
    {"SP_VELK_FM_SearchPrevFreq", AP_FT_FM_REQ, ap::AP_FT_FM_OP_SEARCH_PREV_STAT},
    {"SP_VELK_FM_ReadByte", AP_FT_FM_REQ, ap::AP_FT_FM_OP_READ_ANY_BYTE},
    {"SP_VELK_FM_WriteByte", AP_FT_FM_REQ, ap::AP_FT_FM_OP_WRITE_ANY_BYTE},
    {"SP_VELK_FM_SetSoftMute", AP_FT_FM_REQ, ap::AP_FT_FM_OP_SOFT_MUTE_ONOFF},
    {"SP_VELK_FM_SelectSoftMuteStage", AP_FT_FM_REQ, ap::AP_FT_FM_OP_SELECT_SOFT_MUTE_STAGE},
    {"SP_VELK_FM_SelectSBlendStage", AP_FT_FM_REQ, ap::AP_FT_FM_OP_SELECT_STEREO_BLEND},
    {"SP_VELK_FM_SetRssiThreold", AP_FT_FM_REQ, ap::AP_FT_FM_OP_SET_RSSI_THRESHOLD},
    {"SP_VELK_FM_SetIfCntDelta", AP_FT_FM_REQ, ap::AP_FT_FM_OP_SET_IF_CNT_DELTA},
    {"SP_VELK_FM_GetHighOrLowSide", AP_FT_FM_REQ, ap::AP_FT_FM_OP_GET_H_L_SIDE},
    {"SP_VELK_FM_GetStereoOrMono", AP_FT_FM_REQ, ap::AP_FT_FM_OP_GET_STEREO_MONO},
    {"SP_VELK_FM_AutoScan", AP_FT_FM_REQ, ap::AP_FT_FM_OP_FM_AUTOSCAN},
    {"SP_VELK_FM_AudioTest", AP_FT_FM_REQ, ap::AP_FT_FM_OP_BIST_TEST},
};

}  // namespace

extern const Family kApFm{.name = "FM radio",
                          .ap = kRoutes,
                          .make_state = [](VELK_HANDLE&) -> std::unique_ptr<IHandleState> {
                            return std::make_unique<AP_FM_ConfirmHolder>();
                          },
                          .support = kSupport};

VELK_RESULT CheckFmStatus(const Exchange& exchange) {
  if (const VELK_RESULT result = CheckOkStatus(exchange)) return result;
  constexpr std::uint32_t kUnread = 65535;
  std::uint32_t status;
  if (!exchange.answer().Get("drv_status", &status)) status = kUnread;
  if (status == 0) return VELK_SUCCESS;
  exchange.trace().Error().Print("%s(token=%d): m_drvStatus != ZERO  m_drvStatus(%d). ",
                                 exchange.function(), exchange.answer().confirm().token, status);
  return VELK_FAILED;
}

VELK_RESULT FmOrder(int handle, const char* function, ap::ApFmRadioOperation operation,
                    unsigned ms_timeout) {
  return Exchange(handle, function, FmCommand(operation)).Wait(Exactly(ms_timeout));
}

VELK_RESULT FmOrder(int handle, const char* function, ap::ApFmRadioOperation operation,
                    unsigned ms_timeout, const char* path, const Source& req) {
  return Exchange(handle, function, FmCommand(operation)).Put(path, req).Wait(Exactly(ms_timeout));
}
