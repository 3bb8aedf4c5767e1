// The records of sp_velk/fm.h. Frequencies, levels and choices are numbered by the phone's tuner; a
// frequency is, for example, 907.
#ifndef SP_VELK_FM_TYPES_H
#define SP_VELK_FM_TYPES_H

#include "velk/types.h"

// --- Tuning

typedef struct FM_CurFreq {
  int16_t m_i2CurFreq;
} FM_CurFreq;

typedef struct FM_FreqRange {
  int16_t m_i2StartFreq;
  int16_t m_i2StopFreq;
} FM_FreqRange;

typedef struct FM_ValidFreq {
  uint8_t m_ucExit;       // 1 when a station was found, else 0
  int16_t m_i2ValidFreq;  // without a station, -1 says that the range is wrong
} FM_ValidFreq;

typedef struct FM_HWSeekReq {
  int16_t m_i2StartFreq;
  uint8_t m_ucDirection;
} FM_HWSeekReq;

typedef struct FM_HWSeekCnf {
  int16_t m_i2EndFreq;
} FM_HWSeekCnf;

typedef struct FM_AutoScan_CNF_T {
  uint16_t m_u2Bitmap[26];
} FM_AutoScan_CNF_T;

// --- Readings

typedef struct FM_ChipId {
  uint8_t m_ucChipId;
} FM_ChipId;

typedef struct FM_SignalValue {
  int32_t m_ucSignalLevel;
} FM_SignalValue;

typedef struct FM_IfCnt {
  uint16_t m_u2IfCnt;
} FM_IfCnt;

typedef struct FM_HighOrLow {
  uint8_t m_ucHighOrLow;
} FM_HighOrLow;

typedef struct FM_StereoMono {
  uint8_t m_ucStereoOrMono;
} FM_StereoMono;

typedef struct FM_RXFilterBW {
  uint8_t m_ucRXFilterBW;
} FM_RXFilterBW;

typedef struct FM_PAMDLevel {
  uint8_t m_ucPAMDLevel;
} FM_PAMDLevel;

typedef struct FM_MR {
  uint8_t m_ucMR;
} FM_MR;

// --- Registers

typedef struct FM_ReadAddr {
  uint8_t m_ucAddr;
} FM_ReadAddr;

typedef struct FM_ReadByte {
  uint16_t m_u2ReadByte;
} FM_ReadByte;

typedef struct FM_WriteByte {
  uint8_t m_ucAddr;
  uint16_t m_u2WriteByte;
} FM_WriteByte;

// --- Settings

typedef struct FM_MonoStereoSettings {
  uint16_t m_u2MonoOrStereo;
  uint16_t m_u2SblendOnOrOff;  // the stereo blend
  uint32_t m_u4ItemValue;
} FM_MonoStereoSettings;

typedef struct FM_StereoBlendControl {
  uint16_t m_u2StereoBlendControl;
} FM_StereoBlendControl;

typedef struct FM_SoftMuteOnOff {
  uint8_t m_bOnOff;
} FM_SoftMuteOnOff;

typedef struct FM_Stage {
  uint8_t m_ucStage;
} FM_Stage;

typedef struct FM_VolumeSetting {
  uint8_t m_ucVolume;
  int8_t m_cDigitalGainIndex;
} FM_VolumeSetting;

typedef struct FM_RssiThreshold {
  uint32_t m_u4RssiThreshold;
} FM_RssiThreshold;

typedef struct FM_IfCntDelta {
  uint32_t m_u4IfCntDelta;
} FM_IfCntDelta;

typedef struct FM_DecodeMode {
  uint32_t m_u4DecodeMode;
} FM_DecodeMode;

typedef struct FM_HCC {
  uint32_t m_u4HCC;
} FM_HCC;

typedef struct FM_PAMDThreshold {
  uint32_t m_u4PAMDThreshold;
} FM_PAMDThreshold;

typedef struct FM_SoftmuteEnable {
  uint32_t m_u4SoftmuteEnable;
} FM_SoftmuteEnable;

typedef struct FM_SoftmuteRate {
  uint32_t m_u4SoftmuteRate;
} FM_SoftmuteRate;

typedef struct FM_DeemphasisLevel {
  uint32_t m_u4DeemphasisLevel;
} FM_DeemphasisLevel;

typedef struct FM_HLSide {
  uint32_t m_u4HLSide;
} FM_HLSide;

typedef struct FM_DemodBandwidth {
  uint32_t m_u4DemodBandwidth;
} FM_DemodBandwidth;

typedef struct FM_DynamicLimiter {
  uint32_t m_u4DynamicLimiter;
} FM_DynamicLimiter;

// --- RDS

typedef struct FM_SetRDS {
  uint8_t m_ucRDSOn;  // 1 on, 0 off
} FM_SetRDS;

typedef struct FM_RDS_Status_CNF_T {
  uint32_t m_eFlag;
  uint8_t m_buffer[64];
} FM_RDS_Status_CNF_T;

typedef struct FM_RDS_Info_CNF_T {
  uint8_t m_buffer[64];
} FM_RDS_Info_CNF_T;

typedef struct FM_RDSGoodBlockCounter {
  uint16_t m_u2GoodBlock;
} FM_RDSGoodBlockCounter;

typedef struct FM_RDSBadBlockCounter {
  uint16_t m_u2BadBlock;
} FM_RDSBadBlockCounter;

typedef struct FM_RDSGroupCounter {
  uint32_t total;
  uint32_t groups[32];
} FM_RDSGroupCounter;

typedef struct FM_RDSLogData {
  uint32_t length;
  uint8_t data[1500];
} FM_RDSLogData;

// What the transmitter sends.
typedef struct FM_RDS_TX_REQ_T {
  uint8_t pty;  // programme type
  uint8_t rds_rbds;
  uint8_t dyn_pty;
  uint16_t pi_code;   // programme identification
  uint8_t ps_buf[8];  // programme service name
  uint8_t ps_len;
  uint8_t af;
  uint8_t ah;
  uint8_t stereo;
  uint8_t compress;
  uint8_t tp;  // traffic programme
  uint8_t ta;  // traffic announcement
  uint8_t speech;
} FM_RDS_TX_REQ_T;

// Nothing looks at it.
typedef struct FM_Status {
  uint32_t words[8];
} FM_Status;

#endif
