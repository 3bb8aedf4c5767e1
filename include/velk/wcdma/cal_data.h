// The calibration data of the WCDMA radio: for each band those of the transmitter, and the path
// losses of the main receiver (RXM) and of the one for diversity (RXD), in its high-power (HPM) and
// low-power mode (LPM).
//
// With `is_uplate_to_NVRAM` the target also stores what it gets.
#ifndef VELK_WCDMA_CAL_DATA_H
#define VELK_WCDMA_CAL_DATA_H

#include "velk/rf_types.h"

// --- The transmitter, in all generations

typedef struct URfSubbandCompensation {
  uint16_t max_uarfcn;
  int16_t pwr_offset_dB;
  int16_t pwr_offset_txdac;
} URfSubbandCompensation;

typedef struct URfTxPowerDac {
  struct {
    uint16_t dc2dc_level;
    uint16_t vbias_dac;
    uint8_t vm1;
    uint8_t vm2;
  } pa_data;
  uint16_t vga_dac[10];
  URfSubbandCompensation vga_comp_by_subband[15];
  int16_t vga_comp_by_temperature[8][2];
} URfTxPowerDac;

typedef struct URfTxPowerDetector {
  uint8_t pwr_dt_thr;
  uint8_t pwr_dt_section;
  uint16_t pwr_dt_dac[32];
  int16_t pwr_dt_value[32];
  URfSubbandCompensation pwr_dt_comp_by_subband[15];
  int16_t pwr_dt_comp_by_temperature[8][2];
} URfTxPowerDetector;

typedef struct URfTxDacData {
  struct {
    uint16_t level_0;
    uint16_t level_1;
  } pa_dc2dc;
  URfTxPowerDac power_dac[3];
  struct {
    uint16_t start;
    uint16_t end;
  } tx_hysteresis[2];
  URfTxPowerDetector pwr_dt_data;
} URfTxDacData;

typedef struct URfPmuLevel {
  uint8_t pa_mode;
  int8_t prf;
  uint8_t dc2dc_lvl;
  uint8_t vm1;
  uint8_t vm2;
  uint16_t vbias_dac;
  uint16_t pa_gain;
} URfPmuLevel;

typedef struct URfTxPaOctLevelData {
  uint8_t octlev_num_section;
  uint8_t reserved_byte;
  uint32_t pa_phase_compensation[3];
  URfPmuLevel pmu_level_handle[8];
  uint16_t pa_gain_g12a;
  uint16_t pa_gain_g12b;
} URfTxPaOctLevelData;

typedef struct URfTestTXDataItem {
  uint8_t band;
  URfTxDacData txdacData;
  URfTxPaOctLevelData txPAOCTLevelData;
} URfTestTXDataItem;

// --- The first generation: one band in a call

typedef struct URfPathlossDataEx {
  int8_t temper_offset[8];
  struct {
    uint16_t max_uarfcn;
    int8_t path_loss_H;
    int8_t path_loss_M;
    int8_t path_loss_L;
    int8_t path_loss_LPM_offset;
  } gain_of_uarfcn[15];
} URfPathlossDataEx;

typedef struct URfTestCmdSetRxPathLoss {
  int8_t band;
  int8_t rxAntPath;
  URfPathlossDataEx pathlossDataEx;
} URfTestCmdSetRxPathLoss;

typedef struct URfTestCmdGetRxPathLoss {
  int8_t band;
  int8_t rxAntPath;
} URfTestCmdGetRxPathLoss;

typedef struct URfTestResultGetRxPathLoss {
  URfPathlossDataEx pathlossDataEx;
} URfTestResultGetRxPathLoss;

typedef struct URfTestPathlossItem {
  uint8_t band;
  uint8_t rxantpath;
  int8_t temper_offset[8];
  struct {
    uint16_t max_uarfcn;
    int8_t path_loss_HPM[6];
    int8_t path_loss_LPM[6];
  } loss_of_uarfcn[15];
} URfTestPathlossItem;

typedef struct URfTestCmdSetRxCalData {
  uint8_t version_number;
  uint8_t is_uplate_to_NVRAM;
  URfTestPathlossItem item;
} URfTestCmdSetRxCalData;

typedef struct URfTestCmdGetRxCalData {
  uint8_t version_number;
  uint8_t band;
  uint8_t rxantpath;
} URfTestCmdGetRxCalData;

typedef struct URfTestCmdSetTxCalData {
  uint8_t version_number;
  uint8_t is_uplate_to_NVRAM;
  URfTestTXDataItem item;
} URfTestCmdSetTxCalData;

typedef struct URfTestCmdGetTxCalData {
  uint8_t version_number;
  uint8_t band;
} URfTestCmdGetTxCalData;

VELK_API VELK_RESULT VELK_3Grf_SetRxPathLoss(unsigned ms_timeout,
                                             const URfTestCmdSetRxPathLoss* req);
VELK_API VELK_RESULT VELK_3Grf_SetRxPathLoss_r(int handle, unsigned ms_timeout,
                                               const URfTestCmdSetRxPathLoss* req);
VELK_API VELK_RESULT VELK_3Grf_GetRxPathLoss(unsigned ms_timeout,
                                             const URfTestCmdGetRxPathLoss* req,
                                             URfTestResultGetRxPathLoss* cnf);
VELK_API VELK_RESULT VELK_3Grf_GetRxPathLoss_r(int handle, unsigned ms_timeout,
                                               const URfTestCmdGetRxPathLoss* req,
                                               URfTestResultGetRxPathLoss* cnf);
VELK_API VELK_RESULT VELK_3Grf_Set_RX_CalibrationData(unsigned ms_timeout,
                                                      const URfTestCmdSetRxCalData* req);
VELK_API VELK_RESULT VELK_3Grf_Set_RX_CalibrationData_r(int handle, unsigned ms_timeout,
                                                        const URfTestCmdSetRxCalData* req);
VELK_API VELK_RESULT VELK_3Grf_Get_RX_CalibrationData(unsigned ms_timeout,
                                                      const URfTestCmdGetRxCalData* req,
                                                      URfTestPathlossItem* cnf);
VELK_API VELK_RESULT VELK_3Grf_Get_RX_CalibrationData_r(int handle, unsigned ms_timeout,
                                                        const URfTestCmdGetRxCalData* req,
                                                        URfTestPathlossItem* cnf);
VELK_API VELK_RESULT VELK_3Grf_Set_TX_CalibrationData(unsigned ms_timeout,
                                                      const URfTestCmdSetTxCalData* req);
VELK_API VELK_RESULT VELK_3Grf_Set_TX_CalibrationData_r(int handle, unsigned ms_timeout,
                                                        const URfTestCmdSetTxCalData* req);
VELK_API VELK_RESULT VELK_3Grf_Get_TX_CalibrationData(unsigned ms_timeout,
                                                      const URfTestCmdGetTxCalData* req,
                                                      URfTestTXDataItem* cnf);
VELK_API VELK_RESULT VELK_3Grf_Get_TX_CalibrationData_r(int handle, unsigned ms_timeout,
                                                        const URfTestCmdGetTxCalData* req,
                                                        URfTestTXDataItem* cnf);

// --- The later generations: up to five (V3) or eight bands in a call
//
// A write with a count above its array gives VELK_INVALID_ARGUMENTS. The counts of a result are the
// target's own: of a larger one only as many records are there as the array holds.

// Also of the fifth generation.
typedef struct URfPathlossV3 {
  uint8_t band;
  uint8_t rxantpath;
  int8_t temper_offset[8];
  struct {
    uint16_t uarfcn;
    int16_t path_loss_HPM[7];
    int16_t path_loss_LPM[7];
  } loss_of_uarfcn[15];
} URfPathlossV3;

typedef struct URfPathlossV7 {
  uint8_t band;
  uint8_t rxantpath;
  int16_t temper_offset[8];
  struct {
    uint16_t uarfcn;
    int16_t path_loss_HPM[8];
    int16_t path_loss_LPM[8];
    int16_t path_loss_TKM[8];
  } loss_of_uarfcn[15];
} URfPathlossV7;

typedef struct URfTestCmdSetCalDataV3 {
  uint8_t is_uplate_to_NVRAM;
  uint8_t rxm_count;
  uint8_t rxd_count;
  uint8_t tx_count;
  URfPathlossV3 rxm_cal_data[5] VELK_COUNTED_BY(rxm_count);
  URfPathlossV3 rxd_cal_data[5] VELK_COUNTED_BY(rxd_count);
  URfTestTXDataItem tx_cal_data[5] VELK_COUNTED_BY(tx_count);
} URfTestCmdSetCalDataV3;

typedef struct URfTestCmdSetCalDataV5 {
  uint8_t is_uplate_to_NVRAM;
  uint8_t rxm_count;
  uint8_t rxd_count;
  uint8_t tx_count;
  URfPathlossV3 rxm_cal_data[8] VELK_COUNTED_BY(rxm_count);
  URfPathlossV3 rxd_cal_data[8] VELK_COUNTED_BY(rxd_count);
  URfTestTXDataItem tx_cal_data[8] VELK_COUNTED_BY(tx_count);
} URfTestCmdSetCalDataV5;

typedef struct URfTestCmdSetCalDataV7 {
  uint8_t is_uplate_to_NVRAM;
  uint8_t rxm_count;
  uint8_t rxd_count;
  uint8_t tx_count;
  URfPathlossV7 rxm_cal_data[8] VELK_COUNTED_BY(rxm_count);
  URfPathlossV7 rxd_cal_data[8] VELK_COUNTED_BY(rxd_count);
  URfTestTXDataItem tx_cal_data[8] VELK_COUNTED_BY(tx_count);
} URfTestCmdSetCalDataV7;

typedef struct URfTestCmdGetCalDataV3 {
  uint8_t rxm_band_num;
  uint8_t rxd_band_num;
  uint8_t tx_band_num;
  uint8_t rxm_cal_band[5] VELK_CAPPED_BY(rxm_band_num);
  uint8_t rxd_cal_band[5] VELK_CAPPED_BY(rxd_band_num);
  uint8_t tx_cal_band[5] VELK_CAPPED_BY(tx_band_num);
} URfTestCmdGetCalDataV3;

typedef struct URfTestCmdGetCalDataV5 {
  uint8_t rxm_band_num;
  uint8_t rxd_band_num;
  uint8_t tx_band_num;
  uint8_t rxm_cal_band[8] VELK_CAPPED_BY(rxm_band_num);
  uint8_t rxd_cal_band[8] VELK_CAPPED_BY(rxd_band_num);
  uint8_t tx_cal_band[8] VELK_CAPPED_BY(tx_band_num);
} URfTestCmdGetCalDataV5;
typedef URfTestCmdGetCalDataV5 URfTestCmdGetCalDataV7;

typedef struct URfTestResultGetCalDataV3 {
  uint8_t rxm_count;
  uint8_t rxd_count;
  uint8_t tx_count;
  URfPathlossV3 rxm_cal_data[5];
  URfPathlossV3 rxd_cal_data[5];
  URfTestTXDataItem tx_cal_data[5];
} URfTestResultGetCalDataV3;

typedef struct URfTestResultGetCalDataV5 {
  uint8_t rxm_count;
  uint8_t rxd_count;
  uint8_t tx_count;
  URfPathlossV3 rxm_cal_data[8];
  URfPathlossV3 rxd_cal_data[8];
  URfTestTXDataItem tx_cal_data[8];
} URfTestResultGetCalDataV5;

typedef struct URfTestResultGetCalDataV7 {
  uint8_t rxm_count;
  uint8_t rxd_count;
  uint8_t tx_count;
  URfPathlossV7 rxm_cal_data[8];
  URfPathlossV7 rxd_cal_data[8];
  URfTestTXDataItem tx_cal_data[8];
} URfTestResultGetCalDataV7;

VELK_API VELK_RESULT VELK_3Grf_SetRxTxCalibrationDataV3(unsigned ms_timeout,
                                                        const URfTestCmdSetCalDataV3* req);
VELK_API VELK_RESULT VELK_3Grf_SetRxTxCalibrationDataV3_r(int handle, unsigned ms_timeout,
                                                          const URfTestCmdSetCalDataV3* req);
VELK_API VELK_RESULT VELK_3Grf_GetRxTxCalibrationDataV3(unsigned ms_timeout,
                                                        const URfTestCmdGetCalDataV3* req,
                                                        URfTestResultGetCalDataV3* cnf);
VELK_API VELK_RESULT VELK_3Grf_GetRxTxCalibrationDataV3_r(int handle, unsigned ms_timeout,
                                                          const URfTestCmdGetCalDataV3* req,
                                                          URfTestResultGetCalDataV3* cnf);
VELK_API VELK_RESULT VELK_3Grf_SetRxTxCalibrationDataV5(unsigned ms_timeout,
                                                        const URfTestCmdSetCalDataV5* req);
VELK_API VELK_RESULT VELK_3Grf_SetRxTxCalibrationDataV5_r(int handle, unsigned ms_timeout,
                                                          const URfTestCmdSetCalDataV5* req);
VELK_API VELK_RESULT VELK_3Grf_GetRxTxCalibrationDataV5(unsigned ms_timeout,
                                                        const URfTestCmdGetCalDataV5* req,
                                                        URfTestResultGetCalDataV5* cnf);
VELK_API VELK_RESULT VELK_3Grf_GetRxTxCalibrationDataV5_r(int handle, unsigned ms_timeout,
                                                          const URfTestCmdGetCalDataV5* req,
                                                          URfTestResultGetCalDataV5* cnf);
VELK_API VELK_RESULT VELK_3Grf_SetRxTxCalibrationDataV7_r(int handle, unsigned ms_timeout,
                                                          const URfTestCmdSetCalDataV7* req);
VELK_API VELK_RESULT VELK_3Grf_GetRxTxCalibrationDataV7_r(int handle, unsigned ms_timeout,
                                                          const URfTestCmdGetCalDataV7* req,
                                                          URfTestResultGetCalDataV7* cnf);

#endif
