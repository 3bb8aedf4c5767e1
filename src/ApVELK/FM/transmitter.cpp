#include "ApVELK/FM/fm.h"

VELK_RESULT SP_VELK_FM_TXPowerOn_r(int handle, unsigned ms_timeout) {
  return FmOrder(handle, __func__, ap::AP_FT_FM_OP_POWER_ON_TX, ms_timeout);
}

VELK_RESULT SP_VELK_FM_TxSetFreq_r(int handle, unsigned ms_timeout, const FM_CurFreq* req) {
  return FmOrder(handle, __func__, ap::AP_FT_FM_OP_SET_FREQ_TX, ms_timeout, "cmd.m_rCurFreq", req);
}

VELK_RESULT SP_VELK_FM_SetRDSTX_r(int handle, unsigned ms_timeout, FM_RDS_TX_REQ_T req) {
  return FmOrder(handle, __func__, ap::AP_FT_FM_OP_SET_RDS_TX, ms_timeout, "cmd.m_rRSATxReq", req);
}

VELK_RESULT SP_VELK_FM_SetTxAudioPath_r(int handle, unsigned ms_timeout, int32_t path) {
  return Exchange(handle, __func__,
                  FmCommand(ap::AP_FT_FM_OP_SET_AUDIO_PATH_TX, "CWFFMTxAudioPath"))
      .Put("cmd.m_rAudioPathCtrl.m_audioPath", path)
      .Wait(AtLeastMinimum(ms_timeout));
}

VELK_RESULT SP_VELK_FM_SetTxAudioFreq_r(int handle, unsigned ms_timeout, int32_t frequency) {
  return Exchange(handle, __func__,
                  FmCommand(ap::AP_FT_FM_OP_SET_AUDIO_FREQ_TX, "CWFFMTxAudioFreq"))
      .Put("cmd.m_rAudioFreqCtrl.m_audioFreq", frequency)
      .Wait(AtLeastMinimum(ms_timeout));
}
