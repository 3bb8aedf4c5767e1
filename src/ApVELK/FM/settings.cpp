// How the receiver treats what it hears.
#include "ApVELK/FM/fm.h"

VELK_RESULT SP_VELK_FM_SetVolume_r(int handle, unsigned ms_timeout, const FM_VolumeSetting* req) {
  return FmOrder(handle, __func__, ap::AP_FT_FM_OP_SET_VOLUME, ms_timeout, "cmd.m_rVolumeSetting",
                 req);
}

VELK_RESULT SP_VELK_FM_SetMonoOrStereo_Blend_r(int handle, unsigned ms_timeout,
                                               const FM_MonoStereoSettings* req) {
  return FmOrder(handle, __func__, ap::AP_FT_FM_OP_SET_MONO_STEREO_BLEND, ms_timeout,
                 "cmd.m_rMonoStereoSettings", req);
}

VELK_RESULT SP_VELK_FM_SetStereoBlend_r(int handle, unsigned ms_timeout,
                                        const FM_StereoBlendControl* req) {
  return FmOrder(handle, __func__, ap::AP_FT_FM_OP_SET_STEREO_BLEND, ms_timeout,
                 "cmd.m_rStereoBlendControl", req);
}

VELK_RESULT SP_VELK_FM_SelectSBlendStage_r(int handle, unsigned ms_timeout, const FM_Stage* req) {
  return FmOrder(handle, __func__, ap::AP_FT_FM_OP_SELECT_STEREO_BLEND, ms_timeout, "cmd.m_rStage",
                 req);
}

VELK_RESULT SP_VELK_FM_SetSoftMute_r(int handle, unsigned ms_timeout, const FM_SoftMuteOnOff* req) {
  return FmOrder(handle, __func__, ap::AP_FT_FM_OP_SOFT_MUTE_ONOFF, ms_timeout,
                 "cmd.m_rSoftMuteOnOff", req);
}

VELK_RESULT SP_VELK_FM_SelectSoftMuteStage_r(int handle, unsigned ms_timeout, const FM_Stage* req) {
  return FmOrder(handle, __func__, ap::AP_FT_FM_OP_SELECT_SOFT_MUTE_STAGE, ms_timeout,
                 "cmd.m_rStage", req);
}

VELK_RESULT SP_VELK_FM_DROV_SetSoftmute_r(int handle, unsigned ms_timeout,
                                          const FM_SoftmuteEnable* req) {
  return FmOrder(handle, __func__, ap::AP_FT_FM_OP_SET_SOFTMUTE, ms_timeout,
                 "cmd.m_rSoftmuteEnable", req);
}

VELK_RESULT SP_VELK_FM_SetSoftmuteRate_r(int handle, unsigned ms_timeout,
                                         const FM_SoftmuteRate* req) {
  return FmOrder(handle, __func__, ap::AP_FT_FM_OP_SET_SOFTMUTE_RATE, ms_timeout,
                 "cmd.m_rSoftmuteRate", req);
}

VELK_RESULT SP_VELK_FM_SetRssiThreold_r(int handle, unsigned ms_timeout,
                                        const FM_RssiThreshold* req) {
  return FmOrder(handle, __func__, ap::AP_FT_FM_OP_SET_RSSI_THRESHOLD, ms_timeout,
                 "cmd.m_rRssiThreshold", req);
}

VELK_RESULT SP_VELK_FM_SetIfCntDelta_r(int handle, unsigned ms_timeout, const FM_IfCntDelta* req) {
  return FmOrder(handle, __func__, ap::AP_FT_FM_OP_SET_IF_CNT_DELTA, ms_timeout,
                 "cmd.m_rIfCntDelta", req);
}

VELK_RESULT SP_VELK_FM_SetPAMDThreshold_r(int handle, unsigned ms_timeout,
                                          const FM_PAMDThreshold* req) {
  return FmOrder(handle, __func__, ap::AP_FT_FM_OP_SET_PAMD_THRESHOLD, ms_timeout,
                 "cmd.m_rPAMDThreshold", req);
}

VELK_RESULT SP_VELK_FM_SetDecodeMode_r(int handle, unsigned ms_timeout, const FM_DecodeMode* req) {
  return FmOrder(handle, __func__, ap::AP_FT_FM_OP_SET_DECODE_MODE, ms_timeout, "cmd.m_rDecodeMode",
                 req);
}

VELK_RESULT SP_VELK_FM_SetHCC_r(int handle, unsigned ms_timeout, const FM_HCC* req) {
  return FmOrder(handle, __func__, ap::AP_FT_FM_OP_SET_HCC, ms_timeout, "cmd.m_rHCC", req);
}

VELK_RESULT SP_VELK_FM_SetDeemphasisLevel_r(int handle, unsigned ms_timeout,
                                            const FM_DeemphasisLevel* req) {
  return FmOrder(handle, __func__, ap::AP_FT_FM_OP_SET_DEEMPHASIS_LEVEL, ms_timeout,
                 "cmd.m_rDeemphasisLevel", req);
}

VELK_RESULT SP_VELK_FM_SetHLSide_r(int handle, unsigned ms_timeout, const FM_HLSide* req) {
  return FmOrder(handle, __func__, ap::AP_FT_FM_OP_SET_H_L_SIDE, ms_timeout, "cmd.m_rHLSide", req);
}

VELK_RESULT SP_VELK_FM_SetDemodBW_r(int handle, unsigned ms_timeout, const FM_DemodBandwidth* req) {
  return FmOrder(handle, __func__, ap::AP_FT_FM_OP_SET_DEMOD_BW, ms_timeout,
                 "cmd.m_rDemodBandwidth", req);
}

VELK_RESULT SP_VELK_FM_SetDynamicLimiter_r(int handle, unsigned ms_timeout,
                                           const FM_DynamicLimiter* req) {
  return FmOrder(handle, __func__, ap::AP_FT_FM_OP_SET_DYNAMIC_LIMITER, ms_timeout,
                 "cmd.m_rDynamicLimiter", req);
}

VELK_RESULT SP_VELK_FM_GetStatus_r(int /*handle*/, uint32_t, uint32_t, uint32_t) {
  return VELK_SUCCESS;
}

VELK_RESULT SP_VELK_FM_SetStatus_r(int /*handle*/, uint32_t, uint32_t, FM_Status) {
  return VELK_SUCCESS;
}
