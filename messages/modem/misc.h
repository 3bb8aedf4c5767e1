// The miscellaneous commands and the extended ones; `type` tells which.
#pragma once

#include "messages/modem/link.h"

namespace modem {

struct FT_MISC_SET_IMEI_VALUE_REQ_T {
  uint16_t record_index;
  uint8_t imei[8];  // two digits in a byte, the first in its low half
  uint8_t svn;
};

struct FT_MISC_CAL_DATA_INTEGRITY_ENTRY {
  uint16_t u2LIDEnum;
  uint16_t u2RID;
};

union FT_MISC_CMD_U {
  uint8_t m_bcheckImeiFlag;
  uint8_t buffer[6];
  uint8_t m_u1ChargerMode;
  uint8_t m_RIDLength;
  uint8_t m_u1SimIndex;
  uint16_t m_u1RecordIndex;
  uint16_t m_u2MmiCacheEnumValue;
  FT_MISC_SET_IMEI_VALUE_REQ_T m_rIMEIData;
  FT_MISC_CAL_DATA_INTEGRITY_ENTRY m_rCalDataOne;
};

struct FT_MISC_REQ {
  FT_H header;
  uint8_t type;
  FT_MISC_CMD_U cmd;
};
static_assert(offsetof(FT_MISC_REQ, cmd) == 10 && sizeof(FT_MISC_REQ) == 22);

struct FT_IMEI_DATA_T {
  uint8_t buf[20];
  uint8_t buf_len;
};

struct VELK_RID_DATA_T {
  uint8_t buf_len;
  uint8_t buf[16];
};

struct FT_NVRAM_SETTINGS_VERIFY_T {
  uint16_t m_stop_enum_value;
  uint16_t m_total_lid_num;
  uint16_t m_stop_index;
};

// The channels' slopes follow the message, then their offsets, each of 32 bits.
struct FT_MISC_GET_ADC_FROM_EFUSE_CNF_T {
  uint8_t bADCStoredInEfuse;
  uint16_t u2ADCChnNum;
};

struct FT_MISC_CAL_DATA_INTEGRITY_CHECK_CNF_T {
  uint8_t bAllPass;
  uint16_t u2LastLID;
  uint16_t u2LastRID;
};

union FT_MISC_CNF_U {
  uint8_t m_bCheckResult;
  uint8_t m_u1IMEILoc;
  uint8_t m_u1LastFrame;
  uint8_t m_u1VerifyResult;  // 0 for a good file, 1 for a wrong one
  uint8_t m_u1NVRAMFolderAmount;
  uint8_t m_u1SIMInserted;
  uint8_t m_u1CurRecNum;
  uint8_t m_u1ADCMaxChannel;
  uint8_t m_u1TADCChannelIndex;
  int8_t m_i4SimHwStatus[4];
  uint16_t m_u2IMEIRecords;
  uint16_t m_u2RecordIndex;
  uint16_t m_u2NvramDataIndexOfMmiCacheEnumValue;
  uint16_t m_u2CalFlagEnum;
  uint16_t m_u2Enum;
  uint16_t m_u1CurRecNumEx;
  FT_IMEI_DATA_T m_rIMEIData;
  VELK_RID_DATA_T m_rRIDData;
  FT_NVRAM_SETTINGS_VERIFY_T m_rNvramVerifyResult;
  FT_MISC_GET_ADC_FROM_EFUSE_CNF_T m_rGetAdcFromEfuse;
  FT_MISC_CAL_DATA_INTEGRITY_CHECK_CNF_T m_rCalCheckAll;
};

struct FT_MISC_CNF {
  FT_H header;
  uint8_t type;
  FT_MISC_CNF_U result;
  uint32_t status;  // 0 when the target did it
};
static_assert(offsetof(FT_MISC_CNF, result) == 10 && offsetof(FT_MISC_CNF, status) == 32);
static_assert(sizeof(FT_MISC_CNF) == 36);

union FT_MISC_EX_CMD_U {
  uint32_t Dummy;
  int32_t m_i4ErsDataIndex;
  uint8_t u1BPAreaFastCheck;
  uint32_t m_u4SDSMode;
  uint32_t m_u4RamDiskReqOffset;
  uint32_t m_u4SetCmd2System;
};

struct FT_MISC_EX_REQ {
  FT_H header;
  uint8_t type;
  FT_MISC_EX_CMD_U cmd;
};
static_assert(offsetof(FT_MISC_EX_REQ, cmd) == 12 && sizeof(FT_MISC_EX_REQ) == 16);

// The piece itself follows the message.
struct FT_MISC_EX_GET_ERS_DATA_CNF_T {
  uint32_t m_u4TotalSize;
  uint32_t m_u4CurOffset;
  uint8_t m_bLastFrm;
};

struct FT_MISC_EX_RCT_INFO_T {
  uint8_t sec;
  uint8_t min;
  uint8_t hour;
  uint8_t day;
  uint8_t mon;
  uint8_t wday;
  uint8_t year;
};

union FT_MISC_EX_CNF_U {
  uint32_t m_u4ErsDataSize;
  int32_t m_i4ErsDataCount;
  FT_MISC_EX_GET_ERS_DATA_CNF_T m_rErsDataFrm;
  FT_MISC_EX_GET_ERS_DATA_CNF_T m_rRamDiskFrm;
  FT_MISC_EX_RCT_INFO_T m_rErsDataTime;
  uint32_t m_u4BPStatus;
  uint32_t m_u4SDSStatus;
  uint32_t m_u4SDSMode;
  uint32_t m_u4RamDiskSize;
  int8_t m_cRamDiskExist;
};

struct FT_MISC_EX_CNF {
  FT_H header;
  uint8_t type;
  uint32_t status;
  FT_MISC_EX_CNF_U result;
};
static_assert(offsetof(FT_MISC_EX_CNF, status) == 12 && offsetof(FT_MISC_EX_CNF, result) == 16);
static_assert(sizeof(FT_MISC_EX_CNF) == 28);

}  // namespace modem
