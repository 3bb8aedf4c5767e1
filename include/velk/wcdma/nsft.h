// The final test of the WCDMA radio without signalling (NSFT), step by step or as a list.
#ifndef VELK_WCDMA_NSFT_H
#define VELK_WCDMA_NSFT_H

#include "velk/rf_types.h"

// --- Step by step

typedef struct UL1D_RF_NSFT_REQ_T {
  uint8_t b_afc_dac_valid;
  uint16_t u2_afc_dac;
  uint8_t u1_loopbackType;
  uint8_t u1_frame_shift;
  uint8_t u1_rmc_type;
  uint8_t u1_ctfc[4];
  uint8_t u1_bit_pattern;
  int16_t i2_dl_freq;
  int16_t i2_dl_psc;
  int16_t i2_dl_ovsf;
  int16_t i2_ul_freq;
  uint16_t u2_ul_tfci;
  uint32_t u4_ul_sc_code;
  uint8_t b_iq_pwr_valid;
  uint8_t u1_dpcch_pwr;
  uint8_t u1_dpdch_pwr;
} UL1D_RF_NSFT_REQ_T;

typedef struct URfTestCmdHspaNsft {
  uint8_t b_afc_dac_valid;
  uint16_t u2_afc_dac;
  uint8_t u1_loopbackType;
  uint8_t u1_frame_shift;
  uint8_t u1_rmc_type;
  uint8_t u1_ctfc[4];
  uint8_t u1_bit_pattern;
  int16_t i2_dl_freq;
  int16_t i2_dl_psc;
  int16_t i2_dl_ovsf;
  int16_t i2_ul_freq;
  uint16_t u2_ul_tfci;
  uint32_t u4_ul_sc_code;
  uint8_t b_iq_pwr_valid;
  uint8_t u1_dpcch_pwr;
  uint8_t u1_dpdch_pwr;
  uint8_t subTest;
} URfTestCmdHspaNsft;

typedef struct URfNsftLinkStatusReport {
  bool ok;
  uint8_t link_status;
} URfNsftLinkStatusReport;

typedef struct URfNsftBerResult {
  bool bDataValid;
  uint32_t u4TotalBits;
  uint32_t u4ErrorBits;
} URfNsftBerResult;

typedef struct URfNsftResetBerResult {
  bool ok;
  uint32_t u4TotalBits;
  uint32_t u4ErrorBits;
} URfNsftResetBerResult;

typedef struct URfNsftRssiResult {
  bool ok;
  int32_t NSFT_RSSI;
  int32_t NSFT_RSSI_RXD;
  int32_t cmd_location;
} URfNsftRssiResult;

VELK_API VELK_RESULT VELK_3Grf_NSFT_Start(unsigned ms_timeout, const UL1D_RF_NSFT_REQ_T* req);
VELK_API VELK_RESULT VELK_3Grf_NSFT_Start_r(int handle, unsigned ms_timeout,
                                            const UL1D_RF_NSFT_REQ_T* req);
// Only the lowest byte of the step counts.
VELK_API VELK_RESULT VELK_3Grf_NSFT_SetILPCStep(unsigned ms_timeout, uint32_t step);
VELK_API VELK_RESULT VELK_3Grf_NSFT_SetILPCStep_r(int handle, unsigned ms_timeout, uint32_t step);
// VELK_SUCCESS for any answer: the verdict is `bDataValid`.
VELK_API VELK_RESULT VELK_3Grf_NSFT_GetBitCountForSingleEndedBER(unsigned ms_timeout,
                                                                 URfNsftBerResult* cnf);
VELK_API VELK_RESULT VELK_3Grf_NSFT_GetBitCountForSingleEndedBER_r(int handle, unsigned ms_timeout,
                                                                   URfNsftBerResult* cnf);

// When the target refuses, these give VELK_FAILED, and the result too.
VELK_API VELK_RESULT VELK_3Grf_NSFT_StartEx(unsigned ms_timeout, const UL1D_RF_NSFT_REQ_T* req,
                                            URfNsftLinkStatusReport* cnf);
VELK_API VELK_RESULT VELK_3Grf_NSFT_StartEx_r(int handle, unsigned ms_timeout,
                                              const UL1D_RF_NSFT_REQ_T* req,
                                              URfNsftLinkStatusReport* cnf);
VELK_API VELK_RESULT VELK_3Grf_HsdpaNsftStart(unsigned ms_timeout, const URfTestCmdHspaNsft* req,
                                              URfNsftLinkStatusReport* cnf);
VELK_API VELK_RESULT VELK_3Grf_HsdpaNsftStart_r(int handle, unsigned ms_timeout,
                                                const URfTestCmdHspaNsft* req,
                                                URfNsftLinkStatusReport* cnf);
VELK_API VELK_RESULT VELK_3Grf_HsupaNsftStart(unsigned ms_timeout, const URfTestCmdHspaNsft* req,
                                              URfNsftLinkStatusReport* cnf);
VELK_API VELK_RESULT VELK_3Grf_HsupaNsftStart_r(int handle, unsigned ms_timeout,
                                                const URfTestCmdHspaNsft* req,
                                                URfNsftLinkStatusReport* cnf);
VELK_API VELK_RESULT VELK_3Grf_NSFT_Reset_BER_Result(unsigned ms_timeout,
                                                     URfNsftResetBerResult* cnf);
VELK_API VELK_RESULT VELK_3Grf_NSFT_Reset_BER_Result_r(int handle, unsigned ms_timeout,
                                                       URfNsftResetBerResult* cnf);
VELK_API VELK_RESULT VELK_3Grf_QueryNsftRssi(unsigned ms_timeout, URfNsftRssiResult* cnf);
VELK_API VELK_RESULT VELK_3Grf_QueryNsftRssi_r(int handle, unsigned ms_timeout,
                                               URfNsftRssiResult* cnf);

// --- As a list, of which all entries are sent

typedef struct URfNsftListModeReq {
  uint8_t afc_dac_valid;
  uint16_t afc_dac;
  uint8_t loopbackType;
  uint8_t frame_shift;
  uint8_t rmc_type;
  uint8_t ctfc[4];
  uint8_t bit_pattern;
  int16_t dl_freq[50];
  int16_t dl_psc;
  int16_t dl_ovsf;
  int16_t ul_freq[50];
  uint16_t ul_tfci;
  uint32_t ul_sc_code;
  uint8_t iq_pwr_valid;
  uint8_t dpcch_pwr;
  uint8_t dpdch_pwr;
  uint8_t valid_freq;
  uint16_t test_item[50];
  uint16_t full_test_time;
  uint8_t ready_time;
  uint8_t sync_time;
  uint8_t retrial;
  uint16_t test_time;
  uint16_t rx_rssi_start_time[3];
  uint8_t rx_rssi_duration[3];
  uint16_t rx_ber_start_time;
  uint8_t rx_ber_duration;
  uint16_t ILPC_ABC_time;
  uint16_t ILPC_EF_time;
  uint16_t ILPC_GH_time;
  uint16_t transition_time;
} URfNsftListModeReq;

typedef struct URfNsftListModeCnf {
  uint8_t status;
  uint8_t current_idx;
  int16_t total_bits[50][2];
  int16_t error_bits[50][2];
  int16_t rssi[50][3];
  int16_t rssi_rxd[50][3];  // 0 from older targets
} URfNsftListModeCnf;

// Returns when the list has run. The target's verdict is the result's `status`.
VELK_API VELK_RESULT VELK_3Grf_NSFT_List_Mode_Start(unsigned ms_timeout,
                                                    const URfNsftListModeReq* req,
                                                    URfNsftListModeCnf* cnf);
VELK_API VELK_RESULT VELK_3Grf_NSFT_List_Mode_Start_r(int handle, unsigned ms_timeout,
                                                      const URfNsftListModeReq* req,
                                                      URfNsftListModeCnf* cnf);

#endif
