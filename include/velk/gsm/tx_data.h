// The calibration tables of the GSM transmitter, of which one call writes or reads any choice.
//
// The call fails when the target refuses the whole. What it says of a single table, such as that it
// hasn't that band, is only in the trace.
#ifndef VELK_GSM_TX_DATA_H
#define VELK_GSM_TX_DATA_H

#include "velk/gsm/types.h"

typedef struct RfRamp {
  uint8_t point[2][16];
} RfRamp;

typedef struct RfArfcnWeight {
  int16_t max_arfcn;
  uint16_t mid_level;
  uint16_t hi_weight;
  uint16_t low_weight;
} RfArfcnWeight;

typedef struct RfTestRampTable {
  int32_t lowest_power;
  uint16_t power[16];
  RfRamp ramp[16];
  RfArfcnWeight arfcn_weight[12];
  uint16_t battery_compensate[3][3];
  int16_t tx_afc_offset;
} RfTestRampTable;

typedef struct RfTestRampTableWideTemp {
  int32_t lowest_power;
  uint16_t power[16];
  RfRamp ramp[16];
  RfArfcnWeight arfcn_weight[12];
  uint16_t battery_compensate[5][5];
} RfTestRampTableWideTemp;

typedef struct RfTestEpskInterRampTable {
  uint8_t EPSK_interRampData[4][16];
} RfTestEpskInterRampTable;

typedef struct RfTestTxpc {
  int8_t is_calibrated;
  int16_t temperature;
} RfTestTxpc;

typedef struct RfPaVbias {
  int16_t pcl_index;
  uint8_t pa_vbias;
  uint16_t pa_gain;
} RfPaVbias;

typedef struct RfTestEpskPa {
  RfPaVbias GSM850_pa_vbias[16];
  RfPaVbias GSM900_pa_vbias[16];
  RfPaVbias DCS1800_pa_vbias[16];
  RfPaVbias PCS1900_pa_vbias[16];
} RfTestEpskPa;

// A table is sent, or was told, when its flag isn't 0. The ramp tables are two groups of four.
typedef struct RfTestResultGetTxData {
  uint8_t has_ramp_table[8];
  RfTestRampTable ramp_table[8];
  uint8_t has_epsk_inter_ramp[4];
  RfTestEpskInterRampTable epsk_inter_ramp[4];
  uint8_t has_txpc[2];
  RfTestTxpc txpc[2];
  uint8_t has_epsk_pa;
  RfTestEpskPa epsk_pa;
} RfTestResultGetTxData;

typedef struct RfTestResultGetTxDataWideTemp {
  uint8_t has_ramp_table[8];
  RfTestRampTableWideTemp ramp_table[8];
  uint8_t has_epsk_inter_ramp[4];
  RfTestEpskInterRampTable epsk_inter_ramp[4];
  uint8_t has_txpc[2];
  RfTestTxpc txpc[2];
  uint8_t has_epsk_pa;
  RfTestEpskPa epsk_pa;
} RfTestResultGetTxDataWideTemp;

typedef struct RfTestCmdSetTxData {
  uint8_t is_uplate_to_NVRAM;  // the target also stores the tables
  RfTestResultGetTxData data;
} RfTestCmdSetTxData;

typedef struct RfTestCmdSetTxDataWideTemp {
  uint8_t is_uplate_to_NVRAM;
  RfTestResultGetTxDataWideTemp data;
} RfTestCmdSetTxDataWideTemp;

// The tables that are wanted.
typedef struct RfTestCmdGetTxData {
  uint8_t has_ramp_table[8];
  uint8_t has_epsk_inter_ramp[4];
  uint8_t has_txpc[2];
  uint8_t has_epsk_pa;
} RfTestCmdGetTxData;

VELK_API VELK_RESULT VELK_Rf_SetTxData(unsigned ms_timeout, const RfTestCmdSetTxData* req);
VELK_API VELK_RESULT VELK_Rf_SetTxData_r(int handle, unsigned ms_timeout,
                                         const RfTestCmdSetTxData* req);
VELK_API VELK_RESULT VELK_Rf_GetTxData(unsigned ms_timeout, const RfTestCmdGetTxData* req,
                                       RfTestResultGetTxData* cnf);
VELK_API VELK_RESULT VELK_Rf_GetTxData_r(int handle, unsigned ms_timeout,
                                         const RfTestCmdGetTxData* req, RfTestResultGetTxData* cnf);
VELK_API VELK_RESULT VELK_Rf_SetTxDataWideTemp(unsigned ms_timeout,
                                               const RfTestCmdSetTxDataWideTemp* req);
VELK_API VELK_RESULT VELK_Rf_SetTxDataWideTemp_r(int handle, unsigned ms_timeout,
                                                 const RfTestCmdSetTxDataWideTemp* req);
VELK_API VELK_RESULT VELK_Rf_GetTxDataWideTemp(unsigned ms_timeout, const RfTestCmdGetTxData* req,
                                               RfTestResultGetTxDataWideTemp* cnf);
VELK_API VELK_RESULT VELK_Rf_GetTxDataWideTemp_r(int handle, unsigned ms_timeout,
                                                 const RfTestCmdGetTxData* req,
                                                 RfTestResultGetTxDataWideTemp* cnf);

#endif
