// The FM receiver and transmitter.
#pragma once

#include "messages/ap/link.h"
#include "sp_velk/fm_types.h"

namespace ap {

struct AP_FT_FM_REQ {
  AP_FT_H header;
  uint8_t type;
  union {
    FM_CurFreq m_rCurFreq;
    FM_MonoStereoSettings m_rMonoStereoSettings;
    FM_FreqRange m_rFreqRange;
    FM_ReadAddr m_rReadAddr;
    FM_WriteByte m_rWriteByte;
    FM_SoftMuteOnOff m_rSoftMuteOnOff;
    FM_Stage m_rStage;
    FM_RssiThreshold m_rRssiThreshold;
    FM_IfCntDelta m_rIfCntDelta;
    FM_VolumeSetting m_rVolumeSetting;
    FM_SetRDS m_rSetRDS;
    FM_DecodeMode m_rDecodeMode;
    FM_HCC m_rHCC;
    FM_PAMDThreshold m_rPAMDThreshold;
    FM_SoftmuteEnable m_rSoftmuteEnable;
    FM_DeemphasisLevel m_rDeemphasisLevel;
    FM_HLSide m_rHLSide;
    FM_DemodBandwidth m_rDemodBandwidth;
    FM_DynamicLimiter m_rDynamicLimiter;
    FM_SoftmuteRate m_rSoftmuteRate;
    FM_HWSeekReq m_rHWSeek;
    FM_StereoBlendControl m_rStereoBlendControl;
    FM_RDS_TX_REQ_T m_rRSATxReq;
    struct {
      int32_t m_audioPath;
    } m_rAudioPathCtrl;
    struct {
      int32_t m_audioFreq;
    } m_rAudioFreqCtrl;
    struct {
      int32_t ana;
    } m_rAntenna;
  } cmd;
};

// A scan's bitmap, RDS events and RDS statistics follow it as data.
struct AP_FT_FM_CNF {
  AP_FT_H header;
  uint8_t type;
  uint32_t status;
  uint32_t drv_status;  // 0 when the driver has succeeded
  union {
    FM_ChipId m_rChipId;
    FM_SignalValue m_rSignalValue;
    FM_IfCnt m_rIfCnt;
    FM_ValidFreq m_rValidFreq;
    FM_ReadByte m_rReadByte;
    FM_HighOrLow m_rHLSide;
    FM_StereoMono m_rStereoMono;
    FM_RXFilterBW m_rRXFilterBW;
    FM_PAMDLevel m_rPAMDLevel;
    FM_MR m_rMR;
    FM_RDSGoodBlockCounter m_rRDSGoodBlockCounter;
    FM_RDSBadBlockCounter m_rRDSBadBlockCounter;
    FM_HWSeekCnf m_rHWSeek;
    struct {
      uint32_t m_uCapArray;
    } m_rCapArray;
    struct {
      int32_t m_i4Step;
    } m_rStepMode;
  } result;
};

struct FM_RDS_CNF_T {
  uint32_t eventtype;  // 1 for a status
  union {
    FM_RDS_Status_CNF_T m_rRDSStatus;
    FM_RDS_Info_CNF_T m_rRDSInfo;
  } m_rRDS;
};

}  // namespace ap
