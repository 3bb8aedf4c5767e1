// The calibration blocks that the TD-SCDMA radio stores. They travel as they are.
//
// AST_SUCCESS means that the target has answered with a block of the right size. Its `result_code`
// isn't looked at.
#ifndef VELK_TDSCDMA_NVRAM_H
#define VELK_TDSCDMA_NVRAM_H

#include "velk/tdscdma/tests.h"

// What `common_code` is for a block of the transmitter.
typedef enum AST_NVRAM_TX_CODE VELK_ENUM {
  AST_NVRAM_READ_TX_BLOCK_1 = 0xABC0,  // 12 bytes with the header
  AST_NVRAM_WRITE_TX_BLOCK_1 = 0xABC1,
  AST_NVRAM_READ_TX_BLOCK_2 = 0xABC2,  // 24 bytes
  AST_NVRAM_WRITE_TX_BLOCK_2 = 0xABC3,
  AST_NVRAM_READ_TX_BLOCK_3 = 0xABC4,  // 12 bytes
  AST_NVRAM_WRITE_TX_BLOCK_3 = 0xABC5,
  AST_NVRAM_READ_TXPD_DATA = 0xABC6,  // T_FTA_RFCAL_NVRAM_TXPDDATA_RES
  AST_NVRAM_WRITE_TXPD_DATA = 0xABC7,
  AST_NVRAM_READ_TXDAC_DATA = 0xABC8,  // T_FTA_RFCAL_NVRAM_TXDAC_DATA_RES
  AST_NVRAM_WRITE_TXDAC_DATA = 0xABC9,
} AST_NVRAM_TX_CODE;

typedef struct T_FTA_RFCAL_NVRAM_READ {
  uint16_t band;
  uint16_t version;  // 2 for path losses of eight levels
  uint16_t common_code;
  uint16_t reserve;
} T_FTA_RFCAL_NVRAM_READ;

typedef struct T_FTA_RFCAL_NVRAM_WRITE_RES {
  uint16_t band;
  uint16_t version;
  uint16_t result_code;
  uint16_t common_code;
} T_FTA_RFCAL_NVRAM_WRITE_RES;

// A block that was read needs a new header before it is written back.
typedef union T_FTA_RFCAL_NVRAM_HEADER {
  T_FTA_RFCAL_NVRAM_READ request;
  T_FTA_RFCAL_NVRAM_WRITE_RES result;
} T_FTA_RFCAL_NVRAM_HEADER;

// Path losses.
typedef struct T_FTA_RFCAL_NVRAM_WRITE {
  T_FTA_RFCAL_NVRAM_HEADER header;
  struct {
    uint16_t freqTable[15];
    int16_t compByFreq[4][15];
    int16_t compByTemp[4][8];
  } agc_nvram_v1;
} T_FTA_RFCAL_NVRAM_WRITE;

typedef struct T_FTA_RFCAL_NVRAM_WRITE_8LEVEL {
  T_FTA_RFCAL_NVRAM_HEADER header;
  struct {
    uint16_t freqTable[15];
    int16_t compByFreq[8][15];
    int16_t compByTemp[8][8];
  } agc_nvram_v1;
} T_FTA_RFCAL_NVRAM_WRITE_8LEVEL;

typedef struct T_FTA_RFCAL_NVRAM_TXPDDATA_RES {
  T_FTA_RFCAL_NVRAM_HEADER header;
  int16_t pdCompMidChannel[3];
  int16_t pdCompByFreq[15];
} T_FTA_RFCAL_NVRAM_TXPDDATA_RES;

typedef struct T_FTA_RFCAL_NVRAM_TXDAC_DATA_RES {
  T_FTA_RFCAL_NVRAM_HEADER header;
  uint16_t paData[3][4];
  int16_t paPower[3][4];
  uint16_t freqTable[15];
  int16_t compByFreq[3][15];
  int16_t compByTemp[3][8];
  uint16_t paSwitch[2][2];
  int16_t maxPaPower;
  uint16_t maxPaData;
  int16_t max_power_offset;
  int16_t midle_gain_offset;
} T_FTA_RFCAL_NVRAM_TXDAC_DATA_RES;

VELK_API AST_RESULT AST_Velk_NVRAM_Pathloss_Read(unsigned ms_timeout,
                                                 const T_FTA_RFCAL_NVRAM_READ* req,
                                                 T_FTA_RFCAL_NVRAM_WRITE* res) VELK_ON_HANDLE(-1);
VELK_API AST_RESULT AST_Velk_NVRAM_Pathloss_Read_r(int handle, unsigned ms_timeout,
                                                   const T_FTA_RFCAL_NVRAM_READ* req,
                                                   T_FTA_RFCAL_NVRAM_WRITE* res);
VELK_API AST_RESULT AST_Velk_NVRAM_Pathloss_Write(unsigned ms_timeout,
                                                  const T_FTA_RFCAL_NVRAM_WRITE* req,
                                                  T_FTA_RFCAL_NVRAM_WRITE_RES* res)
    VELK_ON_HANDLE(-1);
VELK_API AST_RESULT AST_Velk_NVRAM_Pathloss_Write_r(int handle, unsigned ms_timeout,
                                                    const T_FTA_RFCAL_NVRAM_WRITE* req,
                                                    T_FTA_RFCAL_NVRAM_WRITE_RES* res);
VELK_API AST_RESULT AST_Velk_NVRAM_Pathloss_8level_Read(unsigned ms_timeout,
                                                        const T_FTA_RFCAL_NVRAM_READ* req,
                                                        T_FTA_RFCAL_NVRAM_WRITE_8LEVEL* res)
    VELK_ON_HANDLE(-1);
VELK_API AST_RESULT AST_Velk_NVRAM_Pathloss_8level_Read_r(int handle, unsigned ms_timeout,
                                                          const T_FTA_RFCAL_NVRAM_READ* req,
                                                          T_FTA_RFCAL_NVRAM_WRITE_8LEVEL* res);
VELK_API AST_RESULT AST_Velk_NVRAM_Pathloss_8level_Write(unsigned ms_timeout,
                                                         const T_FTA_RFCAL_NVRAM_WRITE_8LEVEL* req,
                                                         T_FTA_RFCAL_NVRAM_WRITE_RES* res)
    VELK_ON_HANDLE(-1);
VELK_API AST_RESULT AST_Velk_NVRAM_Pathloss_8level_Write_r(
    int handle, unsigned ms_timeout, const T_FTA_RFCAL_NVRAM_WRITE_8LEVEL* req,
    T_FTA_RFCAL_NVRAM_WRITE_RES* res);
// The request's `common_code` says what the block is: one of AST_NVRAM_TX_CODE for that direction.
VELK_API AST_RESULT AST_Velk_NVRAM_TX_Read(unsigned ms_timeout, const T_FTA_RFCAL_NVRAM_READ* req,
                                           void* res) VELK_ON_HANDLE(-1);
VELK_API AST_RESULT AST_Velk_NVRAM_TX_Read_r(int handle, unsigned ms_timeout,
                                             const T_FTA_RFCAL_NVRAM_READ* req, void* res);
VELK_API AST_RESULT AST_Velk_NVRAM_TX_Write(unsigned ms_timeout, const void* req,
                                            T_FTA_RFCAL_NVRAM_WRITE_RES* res) VELK_ON_HANDLE(-1);
VELK_API AST_RESULT AST_Velk_NVRAM_TX_Write_r(int handle, unsigned ms_timeout, const void* req,
                                              T_FTA_RFCAL_NVRAM_WRITE_RES* res);

// --- With which powers and gains the target wants its receiver to be calibrated

typedef struct T_FTA_RFCAL_GET_INF {
  uint32_t get_inf_type;  // 1
  uint8_t data[804];
} T_FTA_RFCAL_GET_INF;

typedef struct T_FTA_RFCAL_GET_INF_RSSI {
  uint8_t reserved1[8] VELK_UNUSED;
  uint32_t rssi_cal_mode_num_nromal;
  uint32_t rssi_cal_mode_num_elna;
  uint32_t rssi_cal_mode_num_elnabypass;
  uint8_t reserved2[4] VELK_UNUSED;
  int32_t rssi_p_dl_normal[8];
  int32_t rssi_p_dl_normal_elna[8];
  int32_t rssi_p_dl_normal_elna_bypass[8];
  int32_t rssi_gain_index_normal[8];
  int32_t rssi_gain_index_normal_elna[8];
  int32_t rssi_gain_index_normal_elna_bypass[8];
} T_FTA_RFCAL_GET_INF_RSSI;

// `req` is a T_FTA_RFCAL_GET_INF.
VELK_API AST_RESULT AST_RFCAL_GetCalInfo(unsigned ms_timeout, const void* req,
                                         T_FTA_RFCAL_GET_INF_RSSI* res) VELK_ON_HANDLE(-1);
VELK_API AST_RESULT AST_RFCAL_GetCalInfo_r(int handle, unsigned ms_timeout, const void* req,
                                           T_FTA_RFCAL_GET_INF_RSSI* res);

#endif
