// The calibration tables of the GSM receiver: its path losses and its weight coefficients.
//
// With `is_uplate_to_NVRAM` the target also stores what it gets.
#ifndef VELK_GSM_RX_DATA_H
#define VELK_GSM_RX_DATA_H

#include "velk/gsm/types.h"

// --- Path losses: 13 entries for each FrequencyBand

typedef struct RfRxPathLossEntry {
  int16_t max_arfcn;
  int8_t path_loss_H;          // with the low-noise amplifier at its high gain
  int8_t path_loss_M;          // at its middle one
  int8_t path_loss_M_Sawless;  // the same without a SAW filter
  int8_t path_loss_L;          // at its low one
} RfRxPathLossEntry;

typedef struct RfRxPathLossEntryV3 {
  int16_t max_arfcn;
  int8_t path_loss_H;
  int8_t path_loss_M;
  int8_t path_loss_M_Sawless;
  int8_t path_loss_L;
  int8_t path_loss_H_sensitivity;
  int8_t path_loss_L_maxpin;
} RfRxPathLossEntryV3;

typedef struct RfTestCmdSetGetRxPathLoss {
  RfRxPathLossEntry rx_pathloss[5][13];
} RfTestCmdSetGetRxPathLoss;

typedef struct RfTestCmdSetGetRxPathLossV3 {
  RfRxPathLossEntryV3 rx_pathloss[5][13];
} RfTestCmdSetGetRxPathLossV3;

typedef struct RfSetRxPathLoss_Req {
  int8_t is_uplate_to_NVRAM;
  RfTestCmdSetGetRxPathLoss table;
} RfSetRxPathLoss_Req;

typedef struct RfSetRxPathLossV3_Req {
  int8_t is_uplate_to_NVRAM;
  RfTestCmdSetGetRxPathLossV3 table;
} RfSetRxPathLossV3_Req;

VELK_API VELK_RESULT VELK_Rf_SetRxPathLoss(unsigned ms_timeout, const RfSetRxPathLoss_Req* req);
VELK_API VELK_RESULT VELK_Rf_SetRxPathLoss_r(int handle, unsigned ms_timeout,
                                             const RfSetRxPathLoss_Req* req);
VELK_API VELK_RESULT VELK_Rf_GetRxPathLoss(unsigned ms_timeout, RfTestCmdSetGetRxPathLoss* cnf);
VELK_API VELK_RESULT VELK_Rf_GetRxPathLoss_r(int handle, unsigned ms_timeout,
                                             RfTestCmdSetGetRxPathLoss* cnf);
VELK_API VELK_RESULT VELK_Rf_SetRxPathLossV3(unsigned ms_timeout, const RfSetRxPathLossV3_Req* req);
VELK_API VELK_RESULT VELK_Rf_SetRxPathLossV3_r(int handle, unsigned ms_timeout,
                                               const RfSetRxPathLossV3_Req* req);
VELK_API VELK_RESULT VELK_Rf_GetRxPathLossV3(unsigned ms_timeout, RfTestCmdSetGetRxPathLossV3* cnf);
VELK_API VELK_RESULT VELK_Rf_GetRxPathLossV3_r(int handle, unsigned ms_timeout,
                                               RfTestCmdSetGetRxPathLossV3* cnf);

// --- Weight coefficients

typedef struct RfWcoef {
  int16_t w_re;
  int16_t w_im;
} RfWcoef;

typedef struct RfTestSetGetWcoefPdu {
  RfWcoef w_data[19];
} RfTestSetGetWcoefPdu;

typedef struct RfSetWcoef_Req {
  uint8_t is_uplate_to_NVRAM;
  RfTestSetGetWcoefPdu table;
} RfSetWcoef_Req;

VELK_API VELK_RESULT VELK_Rf_SetWCoef(unsigned ms_timeout, const RfSetWcoef_Req* req);
VELK_API VELK_RESULT VELK_Rf_SetWCoef_r(int handle, unsigned ms_timeout, const RfSetWcoef_Req* req);
VELK_API VELK_RESULT VELK_Rf_GetWCoef(unsigned ms_timeout, RfTestSetGetWcoefPdu* cnf);
VELK_API VELK_RESULT VELK_Rf_GetWCoef_r(int handle, unsigned ms_timeout, RfTestSetGetWcoefPdu* cnf);

// --- The fifth generation has two groups of both, and one call carries any choice of them.
//
// In `type1_bitmap` bit 8 * g + s - 1 stands for rx_pathloss[g][s]; the tables with s = 0 never
// travel. In `type2_bitmap` bit 8 * g stands for wcoef[g]. What the target says of a single table
// is only in the trace.

typedef struct SetGetRxPathLossEntryType1 {
  RfRxPathLossEntryV3 rx_pathloss_entry[13];
} SetGetRxPathLossEntryType1;

typedef struct WcoefType2 {
  RfWcoef Wcoef_data[19];
} WcoefType2;

typedef struct RfTestCmdSetRxDataV5 {
  uint16_t is_uplate_to_NVRAM;
  uint16_t reserved1[2] VELK_UNUSED;
  uint16_t type1_bitmap;
  uint16_t reserved2[3] VELK_UNUSED;
  uint16_t type2_bitmap;
  uint16_t reserved3 VELK_UNUSED;
  SetGetRxPathLossEntryType1 rx_pathloss[2][5];
  WcoefType2 wcoef[2];
} RfTestCmdSetRxDataV5;

typedef struct RfTestCmdGetRxDataV5 {
  uint16_t reserved[2] VELK_UNUSED;
  uint16_t type1_bitmap;
  uint16_t type2_bitmap;
} RfTestCmdGetRxDataV5;

// Tables that the target hasn't told are 0, and so are their bits.
typedef struct RfTestResultGetRxDataCnfV5 {
  uint16_t type1_bitmap;
  uint16_t type2_bitmap;
  uint8_t reserved[56] VELK_UNUSED;
  SetGetRxPathLossEntryType1 rx_pathloss[2][5];
  WcoefType2 wcoef[2];
} RfTestResultGetRxDataCnfV5;

// With which powers and gains the target wants a band to be calibrated.
typedef struct RfCalInfoBandV5 {
  uint8_t seq_num;
  int16_t dlpow_default[6];
  int16_t dlpow_lbound[6];
  int16_t dlpow_hbound[6];
  uint8_t lna_enum_type[2][6];
  uint8_t antenna_enable[2][6];
  int16_t dlpow_wcoef_default;
  int16_t dlpow_wcoef_lbound;
  int16_t dlpow_wcoef_hbound;
  int16_t wcoef_arfcn[8];
  int16_t gain_default[2][6];
  int16_t wcoef_gain_default[2];
  uint8_t elna_type[2];
  int16_t gain_hbound[2][6];
  int16_t gain_lbound[2][6];
} RfCalInfoBandV5;

typedef struct RfTestResultCalInfoAllBandV5 {
  RfCalInfoBandV5 GSM_Band_Info[4];
} RfTestResultCalInfoAllBandV5;

VELK_API VELK_RESULT VELK_Rf_SetRxDataV5(unsigned ms_timeout, const RfTestCmdSetRxDataV5* req);
VELK_API VELK_RESULT VELK_Rf_SetRxDataV5_r(int handle, unsigned ms_timeout,
                                           const RfTestCmdSetRxDataV5* req);
VELK_API VELK_RESULT VELK_Rf_GetRxDataV5(unsigned ms_timeout, const RfTestCmdGetRxDataV5* req,
                                         RfTestResultGetRxDataCnfV5* cnf);
VELK_API VELK_RESULT VELK_Rf_GetRxDataV5_r(int handle, unsigned ms_timeout,
                                           const RfTestCmdGetRxDataV5* req,
                                           RfTestResultGetRxDataCnfV5* cnf);
VELK_API VELK_RESULT VELK_Rf_GetCalInfoV5(unsigned ms_timeout, RfTestResultCalInfoAllBandV5* cnf);
VELK_API VELK_RESULT VELK_Rf_GetCalInfoV5_r(int handle, unsigned ms_timeout,
                                            RfTestResultCalInfoAllBandV5* cnf);

#endif
