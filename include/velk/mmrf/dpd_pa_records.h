// What the calibration of power amplifier and pre-distortion keeps for one route or band, V2 to V5.
// A "partial" record has the power control alone (`dpdtpc_peer`), an "all" record the look-up
// tables too (`dpd_peer`).
#ifndef VELK_MMRF_DPD_PA_RECORDS_H
#define VELK_MMRF_DPD_PA_RECORDS_H

#include "velk/types.h"

// Those of LTE and WCDMA, with a table for each subband.
typedef struct MMRfDpdLutsV2 {
  int16_t dpdImplicitArray[256];
  struct {
    uint16_t lut[8][16];
  } am_lut_subband[15];
  struct {
    int16_t lut[8][16];
  } pm_lut_subband[15];
} MMRfDpdLutsV2;

typedef struct MMRfDpdAmLutV3 {
  uint8_t lut[8][16];
} MMRfDpdAmLutV3;

typedef struct MMRfDpdPmLutV3 {
  int8_t lut[8][16];
} MMRfDpdPmLutV3;

// --- LTE

typedef struct MMRfLteDpdTpcV2 {
  uint16_t rf_band;
  uint16_t route_idx;
  uint16_t path_select;
  uint8_t paControlLevel;
  uint8_t calRoomTempIdx;
  int16_t hysteresisStart0;
  int16_t hysteresisEnd0;
  int16_t hysteresisStart1;
  int16_t hysteresisEnd1;
  uint8_t paMode[8];
  int16_t pRf[8];
  uint16_t paGain[8];
  uint8_t dc2dcLevel[8];
  uint16_t vBiasDac[8];
  uint8_t vm0[8];
  uint8_t vm1[8];
  int16_t paGainSbWeight[3][8][15];
  uint16_t dpd_pa_dpd_cal_done;
  int16_t dpd_tr[15][6];
} MMRfLteDpdTpcV2;

typedef struct MMRfTestCmdSetLteDpdPaAndDpdFacCalPartialOneRoute {
  MMRfLteDpdTpcV2 dpdtpc_peer;
} MMRfTestCmdSetLteDpdPaAndDpdFacCalPartialOneRoute;

typedef struct MMRfTestCmdSetLteDpdPaAndDpdFacCalAllOneRoute {
  MMRfLteDpdTpcV2 dpdtpc_peer;
  MMRfDpdLutsV2 dpd_peer;
} MMRfTestCmdSetLteDpdPaAndDpdFacCalAllOneRoute;
typedef MMRfTestCmdSetLteDpdPaAndDpdFacCalAllOneRoute
    MMRfTestResultGetLteDpdPaAndDpdFacCalAllOneRoute;

typedef struct MMRfLteDpdTpcV3 {
  uint16_t rf_band;
  uint16_t comp_route;
  uint16_t path_select;
  uint8_t paControlLevel;
  uint8_t calRoomTempIdx;
  int16_t hysteresisStart0;
  int16_t hysteresisEnd0;
  int16_t hysteresisStart1;
  int16_t hysteresisEnd1;
  uint8_t paMode[8];
  int16_t pRf[8];
  uint16_t paGain[8];
  uint8_t dc2dcLevel[8];
  uint16_t vBiasDac[8];
  uint8_t vm0[8];
  uint8_t vm1[8];
  int16_t paGainSbWeight[3][8][15];
  uint8_t dpd_cal_done;
  int16_t dpd_tr[15][6];
} MMRfLteDpdTpcV3;

typedef struct ERfTestCmdSetDpdPaAndDpdFacCalPartialOneRouteV3 {
  MMRfLteDpdTpcV3 dpdtpc_peer;
} ERfTestCmdSetDpdPaAndDpdFacCalPartialOneRouteV3;

typedef struct MMRfLteDpdTpcV5 {
  uint16_t rf_band;
  uint16_t comp_route;
  uint16_t path_select;
  uint8_t paControlLevel;
  uint8_t calRoomTempIdx;
  int16_t pRf[8];
  uint16_t paGain[8];
  uint8_t dc2dcLevel[8];
  int16_t paGainSbWeight[8][15];
  uint16_t ulFrequency[15];
  uint8_t dpd_cal_done;
  int16_t dpd_tr[15][6];
} MMRfLteDpdTpcV5;

typedef struct ERfTestCmdSetDpdPaAndDpdFacCalPartialOneRouteV5 {
  MMRfLteDpdTpcV5 dpdtpc_peer;
} ERfTestCmdSetDpdPaAndDpdFacCalPartialOneRouteV5;

// These two are laid out by the target.
typedef struct ERfTestCmdSetDpdPaAndDpdFacCalAllOneRouteV3 {
  uint8_t bytes[5318];
} ERfTestCmdSetDpdPaAndDpdFacCalAllOneRouteV3;

typedef struct ERfTestCmdSetDpdPaAndDpdFacCalAllOneRouteV5 {
  uint8_t bytes[5060];
} ERfTestCmdSetDpdPaAndDpdFacCalAllOneRouteV5;

// --- WCDMA

typedef struct MMRfWcdmaHysteresis {
  uint16_t start;
  uint16_t end;
} MMRfWcdmaHysteresis;

typedef struct MMRfWcdmaPmuLevel {
  uint8_t pa_mode;
  int8_t prf;
  uint8_t dc2dc_lvl;
  uint8_t vm1;
  uint8_t vm2;
  uint16_t vbias_dac;
  uint16_t pa_gain;
} MMRfWcdmaPmuLevel;

typedef struct MMRfWcdmaDpdTpcV2 {
  uint16_t rf_band;
  uint16_t dpd_pa_dpd_cal_done;
  int16_t dpd_tr[15];
  int16_t vga_comp_subband[3][15];
  int16_t vga_comp_temperature[3][8];
  MMRfWcdmaHysteresis tx_hysteresis[2];
  uint8_t octlev_num_section;
  uint32_t pa_phase_compensation[3];
  MMRfWcdmaPmuLevel pmu_level_handle[8];
} MMRfWcdmaDpdTpcV2;

typedef struct MMRfTestCmdSetWcdmaDpdPaAndDpdFacCalPartialOneBand {
  MMRfWcdmaDpdTpcV2 dpdtpc_peer;
} MMRfTestCmdSetWcdmaDpdPaAndDpdFacCalPartialOneBand;

typedef struct MMRfTestCmdSetWcdmaDpdPaAndDpdFacCalAllOneBand {
  MMRfWcdmaDpdTpcV2 dpdtpc_peer;
  MMRfDpdLutsV2 dpd_peer;
} MMRfTestCmdSetWcdmaDpdPaAndDpdFacCalAllOneBand;
typedef MMRfTestCmdSetWcdmaDpdPaAndDpdFacCalAllOneBand
    MMRfTestResultGetWcdmaDpdPaAndDpdFacCalAllOneBand;

// V5 uses those of V3.
typedef struct MMRfWcdmaDpdTpcV3 {
  uint16_t rf_band;
  uint8_t dpd_cal_done;
  int16_t dpd_tr[15];
  int16_t vga_comp_subband[3][15];
  int16_t vga_comp_temperature[3][8];
  MMRfWcdmaHysteresis tx_hysteresis[2];
  uint8_t octlev_num_section;
  uint32_t pa_phase_compensation[3];
  MMRfWcdmaPmuLevel pmu_level_handle[8];
} MMRfWcdmaDpdTpcV3;

typedef struct URfTestCmdSetDpdPaAndDpdFacCalPartialOneBandV3 {
  MMRfWcdmaDpdTpcV3 dpdtpc_peer;
} URfTestCmdSetDpdPaAndDpdFacCalPartialOneBandV3;

typedef struct URfTestCmdSetDpdPaAndDpdFacCalAllOneBandV3 {
  MMRfWcdmaDpdTpcV3 dpdtpc_peer;
  struct {
    int16_t dpdImplicitArray[240];
    MMRfDpdAmLutV3 am_lut_subband[15];
    MMRfDpdPmLutV3 pm_lut_subband[15];
  } dpd_peer;
} URfTestCmdSetDpdPaAndDpdFacCalAllOneBandV3;

// --- CDMA2000

typedef struct MMRfC2kPaSection {
  int16_t refPwr;
  int16_t paGain;
  uint16_t paMode;
  uint16_t paVm0;
  uint16_t paVm1;
  uint16_t paVdd;
} MMRfC2kPaSection;

typedef struct MMRfC2kPaGainComp {
  int8_t tempCelsius[8];
  uint16_t chanNum[16];
  struct {
    int16_t tempFreqComp[8][16];
  } paGainComp[8];
  struct {
    int16_t FdB[8];
    int16_t PtarThTmp[8];
  } dpdComm[16];
  int16_t dpdTr[16];
} MMRfC2kPaGainComp;

typedef struct MMRfC2kDpdTpcV3 {
  uint8_t paSectionNum;
  MMRfC2kPaSection paSection[8];
  struct {
    int16_t start;
    int16_t end;
  } txHyst[2];
  int16_t paPhaseComp[3];
  struct {
    int16_t TH_OP_A2D;
    int16_t TH_OP_D2A;
  } aptDpdSwitchThd;
  MMRfC2kPaGainComp paGainComp;
} MMRfC2kDpdTpcV3;

typedef struct C2kTestCmdSetDpdPaAndDpdFacCalPartialOneBandV3 {
  MMRfC2kDpdTpcV3 dpdtpc_peer;
} C2kTestCmdSetDpdPaAndDpdFacCalPartialOneBandV3;

typedef struct C2kTestCmdSetDpdPaAndDpdFacCalAllOneBandV3 {
  MMRfC2kDpdTpcV3 dpdtpc_peer;
  struct {
    MMRfDpdAmLutV3 am_lut_subband[16];
    MMRfDpdPmLutV3 pm_lut_subband[16];
  } dpd_peer;
} C2kTestCmdSetDpdPaAndDpdFacCalAllOneBandV3;
typedef C2kTestCmdSetDpdPaAndDpdFacCalAllOneBandV3 C2kTestResultGetDpdPaAndDpdFacCalAllOneBandV3;

#endif
