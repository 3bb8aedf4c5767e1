// The data after the messages of the WCDMA radio, where they aren't a caller's record of their
// name. Of the arrays of bands and records only the counted elements travel.
#pragma once

#include "velk/rf_3g.h"

namespace modem {

using URfTestCmdRxGainSweep = URfTestCmdRSSI;

// The two tables follow, at these offsets.
struct UL1TSTResultGetRfCapability {
  uint32_t capability_item_offset;
  uint32_t calibration_item_offset;
};

struct UL1D_RF_HWTPC_CONFIG_REQ_T {
  uint8_t pc_algo;
  uint8_t tpc_used_frame;
  int16_t p_ini;
  URfHwtpcExtra hw_tpc_r5r6_extra;
  URfHwtpcFrameInfo frame_info[9];
  URfHwtpcFrameCommon frame_info_r5r6_common[9];
  URfHwtpcFrameHspa frame_info_r5r6[9];
};

// --- Calibration data

union URfRxCalData {
  URfTestPathlossItem item;
};

union URfTxCalData {
  URfTestTXDataItem item;
};

using URfPathlossV5 = URfPathlossV3;

struct URfTestRxmCalDataV3PeerBuffer {
  URfPathlossV3 rxm_cal_data[5];
};
struct URfTestRxdCalDataV3PeerBuffer {
  URfPathlossV3 rxd_cal_data[5];
};
struct URfTestTxCalDataV3PeerBuffer {
  URfTestTXDataItem tx_cal_data[5];
};

struct URfTestRxmCalDataV5PeerBuffer {
  URfPathlossV5 rxm_cal_data[8];
};
struct URfTestRxdCalDataV5PeerBuffer {
  URfPathlossV5 rxd_cal_data[8];
};
struct URfTestTxCalDataV5PeerBuffer {
  URfTestTXDataItem tx_cal_data[8];
};

struct URfTestRxmCalDataV7PeerBuffer {
  URfPathlossV7 rxm_cal_data[8];
};
struct URfTestRxdCalDataV7PeerBuffer {
  URfPathlossV7 rxd_cal_data[8];
};
using URfTestTxCalDataV7PeerBuffer = URfTestTxCalDataV5PeerBuffer;

// --- Several bands in one run

struct URfCalBandInfoV3Pb {
  URfCalBandInfoV3 band_info_v3[5];
};
struct URfCalBandInfoV5Pb {
  URfCalBandInfoV5 band_info_v5[8];
};
struct URfCalBandInfoV7Pb {
  URfCalBandInfoV7 band_info_v7[8];
};

struct URfTestCmdFhcV3PeerBuffer {
  URfFhcBandParamV3 band_param[5];
};
struct URfTestCmdFhcV5PeerBuffer {
  URfFhcBandParamV5 band_param[8];
};
struct URfTestCmdFhcV7PeerBuffer {
  URfFhcBandParamV7 band_param[8];
};

struct URfTestResultGetFhcResultV3Pb {
  URfFhcBandReportV3 band_report[5];
};
struct URfTestResultGetFhcResultV5Pb {
  URfFhcBandReportV5 band_report[8];
};
struct URfTestResultGetFhcResultV7Pb {
  URfFhcBandReportV7 band_report[8];
};

// --- Samples and the equaliser

using URfIqDumpDataV3 = URfIqSample;

struct URfTestResultIqDumpResult {
  URfIqSample iq_dump_result[20000];
};

struct UTSTReqSetRfeqSubbandV3pb {
  URfEqSubbandData rfEqData[150];
};

// What older targets tell: the beginning of UL1D_RF_FHC_EX2_CNF_T.
struct UL1D_RF_FHC_EX_CNF_T {
  uint8_t ok;
  uint8_t freq_count;
  uint8_t pwr_count;
  uint8_t freq_start_idx;
  uint8_t pwr_start_idx;
  uint8_t rx_lna_mode[400];
  int16_t rssi[400];
  int16_t pwr_det_value[40][3];
};

}  // namespace modem
