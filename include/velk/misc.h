// The modem's miscellaneous commands: who a phone is, its SIM slots, and the bookkeeping around its
// calibration data.
//
// They wait just as long as they are told. When the target refuses, they give VELK_FAILED, and what
// it has answered is in the caller's record all the same.
#ifndef VELK_MISC_H
#define VELK_MISC_H

#include "velk/types.h"

// --- Identity

// The IMEI lies in the file system. At the locations 1 and 2 it outlives that, and so tells one
// phone from another.
enum { VELK_MISC_IMEI_IN_FAT = 0 };

typedef struct VELK_MISC_IMEI_VALUE_T {
  uint16_t record_index;  // the caller's, from 1
  char imei[16];          // 15 digits
  uint8_t svn;
} VELK_MISC_IMEI_VALUE_T;

typedef struct VELK_MISC_IMEI_SET_REQ_T {
  char imei[16];          // 14 digits, or 15 with the check digit
  uint16_t record_index;  // from 1
  uint8_t svn;
} VELK_MISC_IMEI_SET_REQ_T;

typedef struct VELK_MISC_BARCODE_T {
  uint16_t record_index;
  uint32_t buf_len;  // the room at `buf`, with that of a terminator; a barcode has up to 200 bytes
  char* buf;
} VELK_MISC_BARCODE_T;

VELK_API VELK_RESULT VELK_MISC_GetIMEILocation(unsigned ms_timeout, uint32_t* location);
VELK_API VELK_RESULT VELK_MISC_GetIMEILocation_r(int handle, unsigned ms_timeout,
                                                 uint32_t* location);
VELK_API VELK_RESULT VELK_MISC_GetIMEIRecNum(unsigned ms_timeout, uint16_t* rec_num);
VELK_API VELK_RESULT VELK_MISC_GetIMEIRecNum_r(int handle, unsigned ms_timeout, uint16_t* rec_num);
// Waits five seconds, whatever it is told.
VELK_API VELK_RESULT VELK_MISC_GetIMEIValue(unsigned ms_timeout, VELK_MISC_IMEI_VALUE_T* value);
VELK_API VELK_RESULT VELK_MISC_GetIMEIValue_r(int handle, unsigned ms_timeout,
                                              VELK_MISC_IMEI_VALUE_T* value);
// VELK_IMEI_CHECK_DIGIT_ERROR, with nothing sent, for a wrong 15th digit.
VELK_API VELK_RESULT VELK_MISC_SetIMEIValue(unsigned ms_timeout,
                                            const VELK_MISC_IMEI_SET_REQ_T* req,
                                            uint16_t* written_index);
VELK_API VELK_RESULT VELK_MISC_SetIMEIValue_r(int handle, unsigned ms_timeout,
                                              const VELK_MISC_IMEI_SET_REQ_T* req,
                                              uint16_t* written_index);
// Six bytes. The status is the target's, 0 when it did it.
VELK_API VELK_RESULT VELK_MISC_SetWifiMacAddr(unsigned ms_timeout, const uint8_t* mac,
                                              uint32_t* status);
VELK_API VELK_RESULT VELK_MISC_SetWifiMacAddr_r(int handle, unsigned ms_timeout, const uint8_t* mac,
                                                uint32_t* status);
// A barcode is written as an NVRAM record, NVRAM_EF_BARCODE_NUM_LID (velk/nvram.h).
VELK_API VELK_RESULT VELK_MISC_GetBarCodeValue(unsigned ms_timeout, VELK_MISC_BARCODE_T* barcode);
VELK_API VELK_RESULT VELK_MISC_GetBarCodeValue_r(int handle, unsigned ms_timeout,
                                                 VELK_MISC_BARCODE_T* barcode);
// `length` bytes, 1 to 16, as hexadecimal digits: the text needs room for 2 * length + 1.
VELK_API VELK_RESULT VELK_MISC_GetRID(unsigned ms_timeout, char* rid_text, unsigned length);
VELK_API VELK_RESULT VELK_MISC_GetRID_r(int handle, unsigned ms_timeout, char* rid_text,
                                        unsigned length);

// --- SIM slots and charger

VELK_API VELK_RESULT VELK_MISC_CheckSIM1Inserted(unsigned ms_timeout, uint8_t* inserted);
VELK_API VELK_RESULT VELK_MISC_CheckSIM1Inserted_r(int handle, unsigned ms_timeout,
                                                   uint8_t* inserted);
VELK_API VELK_RESULT VELK_MISC_CheckSIM2Inserted(unsigned ms_timeout, uint8_t* inserted);
VELK_API VELK_RESULT VELK_MISC_CheckSIM2Inserted_r(int handle, unsigned ms_timeout,
                                                   uint8_t* inserted);
VELK_API VELK_RESULT VELK_MISC_CheckFanoliPlusSIMInserted(unsigned ms_timeout, unsigned sim_index,
                                                          uint8_t* inserted);
VELK_API VELK_RESULT VELK_MISC_CheckFanoliPlusSIMInserted_r(int handle, unsigned ms_timeout,
                                                            unsigned sim_index, uint8_t* inserted);
// Four statuses of a byte each, the first in the lowest.
VELK_API VELK_RESULT VELK_MISC_SimHwTest(unsigned ms_timeout, unsigned sim_index,
                                         uint32_t* hw_status);
VELK_API VELK_RESULT VELK_MISC_SimHwTest_r(int handle, unsigned ms_timeout, unsigned sim_index,
                                           uint32_t* hw_status);
VELK_API VELK_RESULT VELK_MISC_SetMuicChargerMode(unsigned ms_timeout, const uint8_t* mode);
VELK_API VELK_RESULT VELK_MISC_SetMuicChargerMode_r(int handle, unsigned ms_timeout,
                                                    const uint8_t* mode);

// --- The target's list of the calibration records whose integrity it watches
//
// Those that end in _Ex are for targets that count more than 255.

typedef struct VELK_MISC_CAL_DATA_ONE_T {
  const char* lid_name;  // in the NVRAM database that is loaded; its number must fit into 16 bits
  uint16_t rid;          // the record's index
} VELK_MISC_CAL_DATA_ONE_T;

typedef struct VELK_MISC_CAL_CHECK_ALL_T {
  uint8_t bAllPass;  // 1 or 0
  uint16_t u2LastLID;
  uint16_t u2LastRID;
} VELK_MISC_CAL_CHECK_ALL_T;

VELK_API VELK_RESULT VELK_MISC_CalDataIntegrity_StartRec(unsigned ms_timeout);
VELK_API VELK_RESULT VELK_MISC_CalDataIntegrity_StartRec_r(int handle, unsigned ms_timeout);
VELK_API VELK_RESULT VELK_MISC_CalDataIntegrity_StartRec_Ex(unsigned ms_timeout);
VELK_API VELK_RESULT VELK_MISC_CalDataIntegrity_StartRec_Ex_r(int handle, unsigned ms_timeout);
VELK_API VELK_RESULT VELK_MISC_CalDataIntegrity_StopRec(unsigned ms_timeout, uint32_t* cur_rec_num);
VELK_API VELK_RESULT VELK_MISC_CalDataIntegrity_StopRec_r(int handle, unsigned ms_timeout,
                                                          uint32_t* cur_rec_num);
VELK_API VELK_RESULT VELK_MISC_CalDataIntegrity_StopRec_Ex(unsigned ms_timeout,
                                                           uint32_t* cur_rec_num);
VELK_API VELK_RESULT VELK_MISC_CalDataIntegrity_StopRec_Ex_r(int handle, unsigned ms_timeout,
                                                             uint32_t* cur_rec_num);
VELK_API VELK_RESULT VELK_MISC_CalDataIntegrity_AddOne(unsigned ms_timeout,
                                                       const VELK_MISC_CAL_DATA_ONE_T* item);
VELK_API VELK_RESULT VELK_MISC_CalDataIntegrity_AddOne_r(int handle, unsigned ms_timeout,
                                                         const VELK_MISC_CAL_DATA_ONE_T* item);
VELK_API VELK_RESULT VELK_MISC_CalDataIntegrity_AddOne_Ex(unsigned ms_timeout,
                                                          const VELK_MISC_CAL_DATA_ONE_T* item);
VELK_API VELK_RESULT VELK_MISC_CalDataIntegrity_AddOne_Ex_r(int handle, unsigned ms_timeout,
                                                            const VELK_MISC_CAL_DATA_ONE_T* item);
VELK_API VELK_RESULT VELK_MISC_CalDataIntegrity_DelOne(unsigned ms_timeout,
                                                       const VELK_MISC_CAL_DATA_ONE_T* item);
VELK_API VELK_RESULT VELK_MISC_CalDataIntegrity_DelOne_r(int handle, unsigned ms_timeout,
                                                         const VELK_MISC_CAL_DATA_ONE_T* item);
VELK_API VELK_RESULT VELK_MISC_CalDataIntegrity_DelOne_Ex(unsigned ms_timeout,
                                                          const VELK_MISC_CAL_DATA_ONE_T* item);
VELK_API VELK_RESULT VELK_MISC_CalDataIntegrity_DelOne_Ex_r(int handle, unsigned ms_timeout,
                                                            const VELK_MISC_CAL_DATA_ONE_T* item);
VELK_API VELK_RESULT VELK_MISC_CalDataIntegrity_DelAll(unsigned ms_timeout);
VELK_API VELK_RESULT VELK_MISC_CalDataIntegrity_DelAll_r(int handle, unsigned ms_timeout);
VELK_API VELK_RESULT VELK_MISC_CalDataIntegrity_DelAll_Ex(unsigned ms_timeout);
VELK_API VELK_RESULT VELK_MISC_CalDataIntegrity_DelAll_Ex_r(int handle, unsigned ms_timeout);
VELK_API VELK_RESULT VELK_MISC_CalDataIntegrity_CheckOne(unsigned ms_timeout,
                                                         const VELK_MISC_CAL_DATA_ONE_T* item);
VELK_API VELK_RESULT VELK_MISC_CalDataIntegrity_CheckOne_r(int handle, unsigned ms_timeout,
                                                           const VELK_MISC_CAL_DATA_ONE_T* item);
VELK_API VELK_RESULT VELK_MISC_CalDataIntegrity_CheckAll(unsigned ms_timeout,
                                                         VELK_MISC_CAL_CHECK_ALL_T* result);
VELK_API VELK_RESULT VELK_MISC_CalDataIntegrity_CheckAll_r(int handle, unsigned ms_timeout,
                                                           VELK_MISC_CAL_CHECK_ALL_T* result);

// --- The converter for measurements

// Channels beyond the count stay as they were.
typedef struct VELK_MISC_ADC_FROM_EFUSE_T {
  uint8_t bADCStoredInEfuse;  // 1 or 0
  uint32_t u2ADCChnNum;       // as the target tells it, also above 20
  int32_t i4ADCSlope[20];
  int32_t i4ADCOffset[20];
} VELK_MISC_ADC_FROM_EFUSE_T;

VELK_API VELK_RESULT VELK_MISC_GetADCFromEFuse(unsigned ms_timeout,
                                               VELK_MISC_ADC_FROM_EFUSE_T* adc);
VELK_API VELK_RESULT VELK_MISC_GetADCFromEFuse_r(int handle, unsigned ms_timeout,
                                                 VELK_MISC_ADC_FROM_EFUSE_T* adc);
VELK_API VELK_RESULT VELK_MISC_GetADCMaxChannel(unsigned ms_timeout, uint8_t* value);
VELK_API VELK_RESULT VELK_MISC_GetADCMaxChannel_r(int handle, unsigned ms_timeout, uint8_t* value);
VELK_API VELK_RESULT VELK_MISC_GetTADCChannelIndex(unsigned ms_timeout, uint8_t* value);
VELK_API VELK_RESULT VELK_MISC_GetTADCChannelIndex_r(int handle, unsigned ms_timeout,
                                                     uint8_t* value);

// --- Where the target keeps things in its NVRAM

VELK_API VELK_RESULT VELK_MISC_QueryNVRAMFolderAmount(unsigned ms_timeout, uint8_t* amount);
VELK_API VELK_RESULT VELK_MISC_QueryNVRAMFolderAmount_r(int handle, unsigned ms_timeout,
                                                        uint8_t* amount);
VELK_API VELK_RESULT VELK_MISC_GetCalFlagEnum(unsigned ms_timeout, uint16_t* value);
VELK_API VELK_RESULT VELK_MISC_GetCalFlagEnum_r(int handle, unsigned ms_timeout, uint16_t* value);
VELK_API VELK_RESULT VELK_MISC_GetRfCalEnvEnum(unsigned ms_timeout, uint16_t* value);
VELK_API VELK_RESULT VELK_MISC_GetRfCalEnvEnum_r(int handle, unsigned ms_timeout, uint16_t* value);
VELK_API VELK_RESULT VELK_MISC_GetRfCalLossSettingEnum(unsigned ms_timeout, uint16_t* value);
VELK_API VELK_RESULT VELK_MISC_GetRfCalLossSettingEnum_r(int handle, unsigned ms_timeout,
                                                         uint16_t* value);
VELK_API VELK_RESULT VELK_MISC_GetRfTestPowerResultEnum(unsigned ms_timeout, uint16_t* value);
VELK_API VELK_RESULT VELK_MISC_GetRfTestPowerResultEnum_r(int handle, unsigned ms_timeout,
                                                          uint16_t* value);
VELK_API VELK_RESULT VELK_MISC_GetMmiCacheEnumIndex(unsigned ms_timeout, unsigned enum_value,
                                                    uint16_t* index);
VELK_API VELK_RESULT VELK_MISC_GetMmiCacheEnumIndex_r(int handle, unsigned ms_timeout,
                                                      unsigned enum_value, uint16_t* index);

// --- The extended commands

typedef struct VELK_MISC_EX_ERS_DATA_INFO {
  char text[200];  // terminated
  uint8_t sec;     // these seven as the target's clock told them
  uint8_t min;
  uint8_t hour;
  uint8_t day;
  uint8_t mon;
  uint8_t wday;
  uint8_t year;
} VELK_MISC_EX_ERS_DATA_INFO;

// The target gets any value. On a QX2550 the library does the work, and knows these two.
typedef enum SYSTEM_EX_CMD VELK_ENUM {
  SYSTEM_EX_CMD_SET = 0,    // bit 0 of register 0x80170060; 0x80170074 becomes 1
  SYSTEM_EX_CMD_CLEAR = 1,  // the same bit; 0x80170074 becomes 0
} SYSTEM_EX_CMD;

VELK_API VELK_RESULT VELK_MISC_EX_GetErsCount(unsigned ms_timeout, int32_t* count);
VELK_API VELK_RESULT VELK_MISC_EX_GetErsCount_r(int handle, unsigned ms_timeout, int32_t* count);
VELK_API VELK_RESULT VELK_MISC_EX_GetErsDataInfoByIndex(unsigned ms_timeout, int index,
                                                        VELK_MISC_EX_ERS_DATA_INFO* info);
VELK_API VELK_RESULT VELK_MISC_EX_GetErsDataInfoByIndex_r(int handle, unsigned ms_timeout,
                                                          int index,
                                                          VELK_MISC_EX_ERS_DATA_INFO* info);
VELK_API VELK_RESULT VELK_MISC_EX_InitBPAreaFromNVRAM(unsigned ms_timeout);
VELK_API VELK_RESULT VELK_MISC_EX_InitBPAreaFromNVRAM_r(int handle, unsigned ms_timeout);
// The status is 0 to 4; the target's higher ones become 4.
VELK_API VELK_RESULT VELK_MISC_EX_VerifyBPArea(unsigned ms_timeout, const uint8_t* fast_check,
                                               uint32_t* bp_status);
VELK_API VELK_RESULT VELK_MISC_EX_VerifyBPArea_r(int handle, unsigned ms_timeout,
                                                 const uint8_t* fast_check, uint32_t* bp_status);
// Lets the target copy its calibration data into a storage of its own.
VELK_API VELK_RESULT VELK_MISC_EX_BackupCalibrationToStorage(unsigned ms_timeout, unsigned sds_mode,
                                                             uint32_t* sds_status);
VELK_API VELK_RESULT VELK_MISC_EX_BackupCalibrationToStorage_r(int handle, unsigned ms_timeout,
                                                               unsigned sds_mode,
                                                               uint32_t* sds_status);
// VELK_FAILED also for a target that doesn't know it.
VELK_API VELK_RESULT VELK_MISC_EX_SetCommandToSystem(unsigned ms_timeout, SYSTEM_EX_CMD command);
VELK_API VELK_RESULT VELK_MISC_EX_SetCommandToSystem_r(int handle, unsigned ms_timeout,
                                                       SYSTEM_EX_CMD command);

#endif
