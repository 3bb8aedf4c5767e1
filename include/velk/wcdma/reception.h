// Measurements of what the WCDMA radio receives. A scan sends all its frequencies, whatever their
// number says.
#ifndef VELK_WCDMA_RECEPTION_H
#define VELK_WCDMA_RECEPTION_H

#include "velk/rf_types.h"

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
// The power is taken as a signed number.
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

#endif
