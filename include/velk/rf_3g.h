// Tests and calibration of the WCDMA radio.
//
// All functions wait for the target, at least as long as VELK_SetAPITimoutValue says. Those with a
// result give VELK_SUCCESS for any answer that isn't too short for a scan or a table: the target's
// verdict is the result's "ok" or "status", where it has one, and what a target doesn't tell is 0.
// Those without a result give VELK_FAILED when the target refuses, but for VELK_3Grf_SetCapId,
// VELK_3Grf_SetRxBandwidth, VELK_3Grf_SetRxAntenna, VELK_3Grf_SetTxPaDriftCompEnable and
// VELK_3Grf_Set_Initial_Cellpower, which only leave a refusal in the message log.
#ifndef VELK_RF_3G_H
#define VELK_RF_3G_H

#include "velk/rf_types.h"

// The target's verdict, where there is nothing else to tell.
typedef struct URfTestResultOk {
  bool ok;
} URfTestResultOk;

// --- Transmission

typedef struct URfTestCmdTxAccess {
  uint16_t ul_uarfcn;
  uint16_t dl_uarfcn;
  uint16_t dl_psc;
  uint16_t signature;
  uint8_t pa_mode;
  int8_t init_power;
  uint8_t power_step;
  uint8_t max_retrans;
  uint8_t asc;
} URfTestCmdTxAccess;

typedef struct URfTestCmdTxDpch {
  uint16_t ul_freq;
  int16_t psc;
  uint32_t sc_code;
  uint8_t power_ctrl_mode;
  uint8_t pa_mode;
  uint16_t idx;
  uint16_t afc_dac;
  uint8_t dpcch_pwr;
  uint8_t dpdch_pwr;
  uint8_t rf_band;
  uint8_t vm1;
  uint8_t vm2;
  uint16_t dc2dc_dac;
  uint16_t vbias_dac;
  uint8_t pwr_det;
  uint16_t apc_dac;
} URfTestCmdTxDpch;

typedef struct URfTestCmdDpchTxFixPga {
  uint8_t fix_pga_gain;
} URfTestCmdDpchTxFixPga;

typedef struct URfTestCmdTxPaApc {
  int8_t m_cRfBand;
  uint16_t m_u2Idx;
  uint8_t m_ucPaMode;
  uint8_t m_ucVm1;
  uint8_t m_ucVm2;
  uint16_t m_u2DC2DC_Dac;
  uint16_t m_u2Vbias_Dac;
  uint16_t m_u2ApcDac;
} URfTestCmdTxPaApc;

VELK_API VELK_RESULT VELK_3Grf_TxAccess(unsigned ms_timeout, const URfTestCmdTxAccess* req,
                                        URfTestResultOk* cnf);
VELK_API VELK_RESULT VELK_3Grf_TxAccess_r(int handle, unsigned ms_timeout,
                                          const URfTestCmdTxAccess* req, URfTestResultOk* cnf);
VELK_API VELK_RESULT VELK_3Grf_TxDpch(unsigned ms_timeout, const URfTestCmdTxDpch* req,
                                      URfTestResultOk* cnf);
VELK_API VELK_RESULT VELK_3Grf_TxDpch_r(int handle, unsigned ms_timeout,
                                        const URfTestCmdTxDpch* req, URfTestResultOk* cnf);
VELK_API VELK_RESULT VELK_3Grf_TxDpchFixGain(unsigned ms_timeout,
                                             const URfTestCmdDpchTxFixPga* req);
VELK_API VELK_RESULT VELK_3Grf_TxDpchFixGain_r(int handle, unsigned ms_timeout,
                                               const URfTestCmdDpchTxFixPga* req);
VELK_API VELK_RESULT VELK_3Grf_Set_Tx_PaApc(unsigned ms_timeout, const URfTestCmdTxPaApc* req);
VELK_API VELK_RESULT VELK_3Grf_Set_Tx_PaApc_r(int handle, unsigned ms_timeout,
                                              const URfTestCmdTxPaApc* req);
VELK_API VELK_RESULT VELK_3Grf_SetPowerControlMode(unsigned ms_timeout, const uint8_t* mode);
VELK_API VELK_RESULT VELK_3Grf_SetPowerControlMode_r(int handle, unsigned ms_timeout,
                                                     const uint8_t* mode);
VELK_API VELK_RESULT VELK_3Grf_SetTxPaDriftCompEnable(unsigned ms_timeout, uint32_t on);
VELK_API VELK_RESULT VELK_3Grf_SetTxPaDriftCompEnable_r(int handle, unsigned ms_timeout,
                                                        uint32_t on);
VELK_API VELK_RESULT VELK_3Grf_TestStop(unsigned ms_timeout, URfTestResultOk* cnf);
VELK_API VELK_RESULT VELK_3Grf_TestStop_r(int handle, unsigned ms_timeout, URfTestResultOk* cnf);

// Power detection.
VELK_API VELK_RESULT VELK_3Grf_GetPwrDtStep(unsigned ms_timeout, uint16_t* step);
VELK_API VELK_RESULT VELK_3Grf_GetPwrDtStep_r(int handle, unsigned ms_timeout, uint16_t* step);
VELK_API VELK_RESULT VELK_3Grf_GetPwrDtDac(unsigned ms_timeout, uint16_t* dac);
VELK_API VELK_RESULT VELK_3Grf_GetPwrDtDac_r(int handle, unsigned ms_timeout, uint16_t* dac);
VELK_API VELK_RESULT VELK_3Grf_GetPwrDtDefaultThr(unsigned ms_timeout, const uint8_t* rf_band,
                                                  uint8_t* threshold);
VELK_API VELK_RESULT VELK_3Grf_GetPwrDtDefaultThr_r(int handle, unsigned ms_timeout,
                                                    const uint8_t* rf_band, uint8_t* threshold);
VELK_API VELK_RESULT VELK_3Grf_GetPwrDtMeasureResult(unsigned ms_timeout,
                                                     const uint16_t* tx_pcl_index, int16_t* result);
VELK_API VELK_RESULT VELK_3Grf_GetPwrDtMeasureResult_r(int handle, unsigned ms_timeout,
                                                       const uint16_t* tx_pcl_index,
                                                       int16_t* result);

// --- Reception. A scan sends all its frequencies, whatever their number says.

typedef struct URfTestCmdRxDpch {
  uint16_t dl_freq;
  int16_t psc;
  uint8_t ssc;
  int16_t ovsf;
  uint16_t afc_dac;
  uint8_t hwAGC;
  uint8_t mode;
  int16_t gain;
  uint8_t LNAmode;
  uint16_t pga;
} URfTestCmdRxDpch;

typedef struct URfTestResultRxDpch {
  bool ok;
  uint32_t ber;
} URfTestResultRxDpch;

typedef struct URfTestCmdRSSI {
  uint8_t num_freq;
  uint16_t dl_freq[36];
  uint8_t temperature;
  uint8_t hwAGC;
  uint8_t mode;
  int16_t gain;
  uint8_t LNAmode;
  uint16_t pga;
} URfTestCmdRSSI;

typedef struct URfTestCmdLPMRSSI {
  uint8_t num_freq;
  uint16_t dl_freq[36];
  uint8_t temperature;
  uint8_t hwAGC;
  uint8_t mode;
  int16_t gain;
  uint8_t LNAmode;
  uint16_t pga;
  uint8_t lpm_mode;
} URfTestCmdLPMRSSI;

typedef struct URfTestCmdELNARSSI {
  uint8_t num_freq;
  uint16_t dl_freq[36];
  uint8_t temperature;
  uint8_t hwAGC;
  uint8_t mode;
  uint8_t lpm_mode;
  int16_t rx_gain;
  uint8_t rx_LNAmode;
  uint16_t rx_pga;
  int16_t rxd_gain;
  uint8_t rxd_LNAmode;
  uint16_t rxd_pga;
  uint8_t antenna_path;
  uint8_t is_cal;
} URfTestCmdELNARSSI;

typedef struct URfTestResultRSSI {
  bool ok;
  uint8_t num_freq;
  int16_t dl_freq[36];
  int32_t rssi[36];
} URfTestResultRSSI;

typedef struct URfTestResultRSSIRxD {
  bool ok;
  uint8_t num_freq;
  int16_t dl_freq[36];
  int32_t rssi[36];
  int32_t rssi_rxd[36];
} URfTestResultRSSIRxD;

typedef struct URfTestResultELNARSSI {
  uint8_t num_freq;
  int16_t dl_freq[36];
  int32_t rx_rssi[36];
  int32_t rxd_rssi[36];
  uint8_t rx_LNAmode[36];
  uint8_t rxd_LNAmode[36];
} URfTestResultELNARSSI;

typedef URfTestCmdRSSI URfTestCmdRxGainSweep;

typedef struct URfTestResultRxGainSweep {
  bool ok;
  uint8_t num_freq;
  int16_t dl_freq[36];
  int32_t inband_pow[36];
} URfTestResultRxGainSweep;

typedef struct URfTestCmdRSCP {
  uint8_t pscan_before_cell_search;
  uint16_t dl_freq;
  uint8_t sample_num_per_cell;
  uint8_t read_sfn;
  uint8_t hwAGC;
  uint8_t mode;
  int16_t gain;
  uint8_t LNAmode;
  uint16_t pga;
} URfTestCmdRSCP;

typedef struct URfTestCmdRSCPV3 {
  uint16_t dl_freq;
} URfTestCmdRSCPV3;

typedef struct URfCpichResult {
  uint16_t psc;
  int32_t tm;
  int16_t off;
  bool sttd;
  uint8_t sample_num;
  int16_t rscp_sum;
  int16_t freq_error;
} URfCpichResult;

typedef struct URfTestResultRSCP {
  bool ok;
  uint8_t num_cell;
  URfCpichResult cpich_result[32];
} URfTestResultRSCP;

VELK_API VELK_RESULT VELK_3Grf_RxDpch(unsigned ms_timeout, const URfTestCmdRxDpch* req,
                                      URfTestResultRxDpch* cnf);
VELK_API VELK_RESULT VELK_3Grf_RxDpch_r(int handle, unsigned ms_timeout,
                                        const URfTestCmdRxDpch* req, URfTestResultRxDpch* cnf);
VELK_API VELK_RESULT VELK_3Grf_Rssi(unsigned ms_timeout, const URfTestCmdRSSI* req,
                                    URfTestResultRSSI* cnf);
VELK_API VELK_RESULT VELK_3Grf_Rssi_r(int handle, unsigned ms_timeout, const URfTestCmdRSSI* req,
                                      URfTestResultRSSI* cnf);
VELK_API VELK_RESULT VELK_3Grf_RxDRssi(unsigned ms_timeout, const URfTestCmdRSSI* req,
                                       URfTestResultRSSIRxD* cnf);
VELK_API VELK_RESULT VELK_3Grf_RxDRssi_r(int handle, unsigned ms_timeout, const URfTestCmdRSSI* req,
                                         URfTestResultRSSIRxD* cnf);
VELK_API VELK_RESULT VELK_3Grf_ContinuousRX(unsigned ms_timeout, const URfTestCmdRSSI* req);
VELK_API VELK_RESULT VELK_3Grf_ContinuousRX_r(int handle, unsigned ms_timeout,
                                              const URfTestCmdRSSI* req);
VELK_API VELK_RESULT VELK_3Grf_Lpm_Rssi(unsigned ms_timeout, const URfTestCmdLPMRSSI* req,
                                        URfTestResultRSSI* cnf);
VELK_API VELK_RESULT VELK_3Grf_Lpm_Rssi_r(int handle, unsigned ms_timeout,
                                          const URfTestCmdLPMRSSI* req, URfTestResultRSSI* cnf);
VELK_API VELK_RESULT VELK_3Grf_Lpm_RxDRssi(unsigned ms_timeout, const URfTestCmdLPMRSSI* req,
                                           URfTestResultRSSIRxD* cnf);
VELK_API VELK_RESULT VELK_3Grf_Lpm_RxDRssi_r(int handle, unsigned ms_timeout,
                                             const URfTestCmdLPMRSSI* req,
                                             URfTestResultRSSIRxD* cnf);
VELK_API VELK_RESULT VELK_3Grf_Lpm_ContinuousRX(unsigned ms_timeout, const URfTestCmdLPMRSSI* req);
VELK_API VELK_RESULT VELK_3Grf_Lpm_ContinuousRX_r(int handle, unsigned ms_timeout,
                                                  const URfTestCmdLPMRSSI* req);
VELK_API VELK_RESULT VELK_3Grf_ELNA_Rssi(unsigned ms_timeout, const URfTestCmdELNARSSI* req,
                                         URfTestResultELNARSSI* cnf);
VELK_API VELK_RESULT VELK_3Grf_ELNA_Rssi_r(int handle, unsigned ms_timeout,
                                           const URfTestCmdELNARSSI* req,
                                           URfTestResultELNARSSI* cnf);
VELK_API VELK_RESULT VELK_3Grf_ELNA_ContinuousRssi(unsigned ms_timeout,
                                                   const URfTestCmdELNARSSI* req);
VELK_API VELK_RESULT VELK_3Grf_ELNA_ContinuousRssi_r(int handle, unsigned ms_timeout,
                                                     const URfTestCmdELNARSSI* req);
VELK_API VELK_RESULT VELK_3Grf_RxGainSweep(unsigned ms_timeout, const URfTestCmdRxGainSweep* req,
                                           URfTestResultRxGainSweep* cnf);
VELK_API VELK_RESULT VELK_3Grf_RxGainSweep_r(int handle, unsigned ms_timeout,
                                             const URfTestCmdRxGainSweep* req,
                                             URfTestResultRxGainSweep* cnf);
VELK_API VELK_RESULT VELK_3Grf_Rscp(unsigned ms_timeout, const URfTestCmdRSCP* req,
                                    URfTestResultRSCP* cnf);
VELK_API VELK_RESULT VELK_3Grf_Rscp_r(int handle, unsigned ms_timeout, const URfTestCmdRSCP* req,
                                      URfTestResultRSCP* cnf);
VELK_API VELK_RESULT VELK_3Grf_RscpV3(unsigned ms_timeout, const URfTestCmdRSCPV3* req,
                                      URfTestResultRSCP* cnf);
VELK_API VELK_RESULT VELK_3Grf_RscpV3_r(int handle, unsigned ms_timeout,
                                        const URfTestCmdRSCPV3* req, URfTestResultRSCP* cnf);

// Settings of the receiver. Of flags only the lowest byte counts.
VELK_API VELK_RESULT VELK_3Grf_QueryCurrentLnaMode(unsigned ms_timeout, uint8_t* mode);
VELK_API VELK_RESULT VELK_3Grf_QueryCurrentLnaMode_r(int handle, unsigned ms_timeout,
                                                     uint8_t* mode);
VELK_API VELK_RESULT VELK_3Grf_QueryCurrentRxDLnaMode(unsigned ms_timeout, uint8_t* mode);
VELK_API VELK_RESULT VELK_3Grf_QueryCurrentRxDLnaMode_r(int handle, unsigned ms_timeout,
                                                        uint8_t* mode);
VELK_API VELK_RESULT VELK_3Grf_SetRxBandwidth(unsigned ms_timeout, uint32_t is_5mhz);
VELK_API VELK_RESULT VELK_3Grf_SetRxBandwidth_r(int handle, unsigned ms_timeout, uint32_t is_5mhz);
VELK_API VELK_RESULT VELK_3Grf_SetRxAntenna(unsigned ms_timeout, uint32_t is_main);
VELK_API VELK_RESULT VELK_3Grf_SetRxAntenna_r(int handle, unsigned ms_timeout, uint32_t is_main);
VELK_API VELK_RESULT VELK_3Grf_Set_Initial_Cellpower(unsigned ms_timeout, uint32_t power);
VELK_API VELK_RESULT VELK_3Grf_Set_Initial_Cellpower_r(int handle, unsigned ms_timeout,
                                                       uint32_t power);
// VELK_FAILED when the target refuses. It tells the current table then too.
VELK_API VELK_RESULT VELK_3Grf_ReplaceGainTableforCal(unsigned ms_timeout,
                                                      const uint8_t* table_type,
                                                      int8_t* current_table);
VELK_API VELK_RESULT VELK_3Grf_ReplaceGainTableforCal_r(int handle, unsigned ms_timeout,
                                                        const uint8_t* table_type,
                                                        int8_t* current_table);

// --- Crystal and temperature

typedef struct URfTestCmdAFC {
  int16_t dl_freq;
  int16_t afc_dac;
  uint8_t hwAGC;
  uint8_t mode;
  int16_t gain;
  uint8_t LNAmode;
  uint16_t pga;
} URfTestCmdAFC;

typedef struct URfTestCmdAFCV3 {
  int16_t dl_freq;
  int16_t afc_dac;
} URfTestCmdAFCV3;

typedef struct URfTestResultAFC {
  bool ok;
  uint16_t psc;
  int32_t tm;
  bool sttd;
  uint8_t rscp_sum;
  int16_t freq_error;
} URfTestResultAFC;

typedef struct URfTestResultAFCEx {
  bool ok;
  uint16_t psc;
  int32_t tm;
  bool sttd;
  uint8_t rscp_sum;
  int32_t freq_error;
} URfTestResultAFCEx;

typedef struct URfTestResultRfTemperature {
  bool ok;
  uint32_t sum;
} URfTestResultRfTemperature;

VELK_API VELK_RESULT VELK_3Grf_AFC(unsigned ms_timeout, const URfTestCmdAFC* req,
                                   URfTestResultAFC* cnf);
VELK_API VELK_RESULT VELK_3Grf_AFC_r(int handle, unsigned ms_timeout, const URfTestCmdAFC* req,
                                     URfTestResultAFC* cnf);
VELK_API VELK_RESULT VELK_3Grf_AFC_Ex(unsigned ms_timeout, const URfTestCmdAFC* req,
                                      URfTestResultAFCEx* cnf);
VELK_API VELK_RESULT VELK_3Grf_AFC_Ex_r(int handle, unsigned ms_timeout, const URfTestCmdAFC* req,
                                        URfTestResultAFCEx* cnf);
VELK_API VELK_RESULT VELK_3Grf_AfcV3(unsigned ms_timeout, const URfTestCmdAFCV3* req,
                                     URfTestResultAFCEx* cnf);
VELK_API VELK_RESULT VELK_3Grf_AfcV3_r(int handle, unsigned ms_timeout, const URfTestCmdAFCV3* req,
                                       URfTestResultAFCEx* cnf);
VELK_API VELK_RESULT VELK_3Grf_SetCapId(unsigned ms_timeout, uint32_t cap_id);
VELK_API VELK_RESULT VELK_3Grf_SetCapId_r(int handle, unsigned ms_timeout, uint32_t cap_id);
VELK_API VELK_RESULT VELK_3Grf_GetMaxCapId(unsigned ms_timeout, uint32_t* cap_id);
VELK_API VELK_RESULT VELK_3Grf_GetMaxCapId_r(int handle, unsigned ms_timeout, uint32_t* cap_id);
VELK_API VELK_RESULT VELK_3Grf_GetRfTemperature(unsigned ms_timeout, uint32_t measure_count,
                                                URfTestResultRfTemperature* cnf);
VELK_API VELK_RESULT VELK_3Grf_GetRfTemperature_r(int handle, unsigned ms_timeout,
                                                  uint32_t measure_count,
                                                  URfTestResultRfTemperature* cnf);
VELK_API VELK_RESULT VELK_3Grf_GetTemperatureInfo(unsigned ms_timeout,
                                                  VELK_Rf_TemperatureInfo_T* cnf);
VELK_API VELK_RESULT VELK_3Grf_GetTemperatureInfo_r(int handle, unsigned ms_timeout,
                                                    VELK_Rf_TemperatureInfo_T* cnf);

// --- The radio itself

typedef struct URfTargetCapability {
  uint32_t capability;
  uint32_t band_support;
  uint32_t rxd_band_support;      // 0 unless `capability` has the bit 0x40
  uint32_t padrift_band_support;  // 0 unless it has 0x200
  uint32_t dpd_band_support;      // only written when it has 0x40000
} URfTargetCapability;

// How many bytes the caller's record has for each table.
typedef struct URfTestCmdGetRfCapabilityReq {
  uint32_t capabilityItemsSize;
  uint32_t calibrationItemsSize;
} URfTestCmdGetRfCapabilityReq;

typedef struct URfTestResultGetRfCapabilityCnf {
  uint32_t done;  // 1 when the target has answered
  // 1: the target has told more than this record holds; 2: the request names less room for a table
  // than this record has; 4: more.
  uint32_t sizeFlags;
  uint32_t capabilityItems[2];
  uint32_t calibrationItems[22];
} URfTestResultGetRfCapabilityCnf;

VELK_API VELK_RESULT VELK_3Grf_GetRFID(unsigned ms_timeout, uint32_t* id);
VELK_API VELK_RESULT VELK_3Grf_GetRFID_r(int handle, unsigned ms_timeout, uint32_t* id);
VELK_API VELK_RESULT VELK_3Grf_SetImmediateBSI(unsigned ms_timeout, const uint32_t* data);
VELK_API VELK_RESULT VELK_3Grf_SetImmediateBSI_r(int handle, unsigned ms_timeout,
                                                 const uint32_t* data);
VELK_API VELK_RESULT VELK_3Grf_GetImmediateBSI(unsigned ms_timeout, const uint32_t* address,
                                               uint32_t* data);
VELK_API VELK_RESULT VELK_3Grf_GetImmediateBSI_r(int handle, unsigned ms_timeout,
                                                 const uint32_t* address, uint32_t* data);
VELK_API VELK_RESULT VELK_3Grf_UbinModeSetup(unsigned ms_timeout, uint32_t fdd_mode);
VELK_API VELK_RESULT VELK_3Grf_UbinModeSetup_r(int handle, unsigned ms_timeout, uint32_t fdd_mode);
// Older targets don't know the question. `capability` is 0 then, `band_support` is what their radio
// chip can do, and the rest isn't written.
VELK_API VELK_RESULT VELK_3Grf_QueryTargetCapability(unsigned ms_timeout, URfTargetCapability* cnf);
VELK_API VELK_RESULT VELK_3Grf_QueryTargetCapability_r(int handle, unsigned ms_timeout,
                                                       URfTargetCapability* cnf);
// Each table gets as many bytes as the request says. Behind the end of this record they are 0, and
// written only as far as `response_length` reaches.
VELK_API VELK_RESULT VELK_3Grf_GetRfCapability(unsigned ms_timeout,
                                               const URfTestCmdGetRfCapabilityReq* req,
                                               unsigned request_length,
                                               URfTestResultGetRfCapabilityCnf* cnf,
                                               unsigned response_length);
VELK_API VELK_RESULT VELK_3Grf_GetRfCapability_r(int handle, unsigned ms_timeout,
                                                 const URfTestCmdGetRfCapabilityReq* req,
                                                 unsigned request_length,
                                                 URfTestResultGetRfCapabilityCnf* cnf,
                                                 unsigned response_length);

// "Unknown ID" for an unknown one.
VELK_API const char* VELK_3Grf_GetRfChipIdName(uint32_t id);

#endif
