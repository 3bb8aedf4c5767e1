// Turns records as callers hold them into the bytes of the modem's NVRAM (compose), and back
// (decompose). Nothing is sent: velk/nvram.h reads and writes the bytes.
//
// The handle's NVRAM database lays the bytes out, so it must be loaded: VELK_NVRAM_DB_NOT_LOADED.
// A function that ends in _Len tells the record's size in bytes. Unless it says otherwise below, a
// compose needs a buffer of at least that size and zeroes all of it first, and a decompose refuses
// a longer one: VELK_BUFFER_SIZE_MISMATCH.
//
// So a compose loses what the target keeps in the record and the library's struct lacks. To change
// calibration, compose the struct before and after the change, and take over only the bytes that
// differ (examples/calibration_record.c); or change a member in the target's own bytes with
// VELK_NVRAM_SetRecFieldValue.
//
// The database knows which logical ids hold such records: VELK_NVRAM_GetRecStructName tells the
// struct of each.
//
// VELK_INTERNAL_DB_ERROR when the database lacks a member, when one lies beyond the buffer, or when
// a value doesn't fit; the trace names the member, and the others have been moved.
#ifndef VELK_NVRAM_RECORDS_H
#define VELK_NVRAM_RECORDS_H

#include "velk/imei.h"
#include "velk/nvram_gsm_types.h"
#include "velk/nvram_wcdma_types.h"
#include "velk/types.h"

// --- The IMEI: NVRAM_EF_IMEI_IMEISV_LID, a record for each SIM

// The check digit of the first 14 digits. The text has 14 or 15 characters; no database is needed.
VELK_API VELK_RESULT VELK_NVRAM_Calculate_IMEI_CD(const char* imei, unsigned short* p_cd);
VELK_API VELK_RESULT VELK_NVRAM_Calculate_IMEI_CD_r(int handle, const char* imei,
                                                    unsigned short* p_cd);
VELK_API VELK_RESULT VELK_NVRAM_IMEISV_Len(int* len);
VELK_API VELK_RESULT VELK_NVRAM_IMEISV_Len_r(int handle, int* len);

// 14 digits get their check digit; a 15th that is another gives VELK_IMEI_CHECK_DIGIT_ERROR. The
// buffer's other bytes stay as they are, and its length is not checked.
VELK_API VELK_RESULT VELK_NVRAM_Compose_IMEISV(const IMEISV_struct_T* p_imeisv, char* buf,
                                               int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Compose_IMEISV_r(int handle, const IMEISV_struct_T* p_imeisv,
                                                 char* buf, int buf_len);

// Takes any characters, by their low bits; 14 of them get a 0.
VELK_API VELK_RESULT VELK_NVRAM_Compose_IMEISV_NoCheck(const IMEISV_struct_T* p_imeisv, char* buf,
                                                       int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Compose_IMEISV_NoCheck_r(int handle,
                                                         const IMEISV_struct_T* p_imeisv, char* buf,
                                                         int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Compose_IMEISV_ex(const IMEISV_struct_T* p_imeisv, char* buf,
                                                  int buf_len, bool check);
VELK_API VELK_RESULT VELK_NVRAM_Compose_IMEISV_ex_r(int handle, const IMEISV_struct_T* p_imeisv,
                                                    char* buf, int buf_len, bool check);

// VELK_FAILED for a record that holds other things than digits. The check digit isn't verified.
VELK_API VELK_RESULT VELK_NVRAM_Decompose_IMEISV(IMEISV_struct_T* p_imeisv, const char* buf,
                                                 int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_IMEISV_r(int handle, IMEISV_struct_T* p_imeisv,
                                                   const char* buf, int buf_len);

// --- The ports of the target's test and trace channels

typedef struct port_setting_struct {
  uint16_t tst_port_ps;
  uint16_t ps_port;
  uint32_t tst_baudrate_ps;
  uint32_t ps_baudrate;
  uint8_t High_Speed_SIM_Enabled;  // only 1 is composed as "on"
  uint8_t swdbg;
  uint8_t uart_power_setting;
  uint8_t cti_uart_port;
  uint32_t cti_baudrate;
  uint8_t tst_port_l1;
  uint32_t tst_baudrate_l1;
  uint8_t tst_output_mode;
  uint8_t usb_logging_mode;
  uint16_t tst_port_dsp;  // these two in the _ex forms only
  uint32_t tst_baud_rate_dsp;
} port_setting_struct;

VELK_API VELK_RESULT VELK_NVRAM_PortSetting_Len(int* len);
VELK_API VELK_RESULT VELK_NVRAM_PortSetting_Len_r(int handle, int* len);
VELK_API VELK_RESULT VELK_NVRAM_Compose_PortSetting(const port_setting_struct* setting, char* buf,
                                                    int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Compose_PortSetting_r(int handle,
                                                      const port_setting_struct* setting, char* buf,
                                                      int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_PortSetting(port_setting_struct* setting, const char* buf,
                                                      int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_PortSetting_r(int handle, port_setting_struct* setting,
                                                        const char* buf, int buf_len);

VELK_API VELK_RESULT VELK_NVRAM_Compose_PortSetting_ex(const port_setting_struct* setting,
                                                       char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Compose_PortSetting_ex_r(int handle,
                                                         const port_setting_struct* setting,
                                                         char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_PortSetting_ex(port_setting_struct* setting,
                                                         const char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_PortSetting_ex_r(int handle, port_setting_struct* setting,
                                                           const char* buf, int buf_len);

// --- GSM

VELK_API VELK_RESULT VELK_NVRAM_agcPathLoss_Len(int* len);
VELK_API VELK_RESULT VELK_NVRAM_agcPathLoss_Len_r(int handle, int* len);
VELK_API VELK_RESULT VELK_NVRAM_Compose_agcPathLoss(const l1cal_agcPathLoss_T* loss, char* buf,
                                                    int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Compose_agcPathLoss_r(int handle, const l1cal_agcPathLoss_T* loss,
                                                      char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_agcPathLoss(l1cal_agcPathLoss_T* loss, const char* buf,
                                                      int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_agcPathLoss_r(int handle, l1cal_agcPathLoss_T* loss,
                                                        const char* buf, int buf_len);

VELK_API VELK_RESULT VELK_NVRAM_lnaPathLoss_Len(int* len);
VELK_API VELK_RESULT VELK_NVRAM_lnaPathLoss_Len_r(int handle, int* len);
VELK_API VELK_RESULT VELK_NVRAM_Compose_lnaPathLoss(const l1cal_lnaPathLoss_T* loss, char* buf,
                                                    int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Compose_lnaPathLoss_r(int handle, const l1cal_lnaPathLoss_T* loss,
                                                      char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_lnaPathLoss(l1cal_lnaPathLoss_T* loss, const char* buf,
                                                      int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_lnaPathLoss_r(int handle, l1cal_lnaPathLoss_T* loss,
                                                        const char* buf, int buf_len);

VELK_API VELK_RESULT VELK_NVRAM_rampTable_Len(int* len);
VELK_API VELK_RESULT VELK_NVRAM_rampTable_Len_r(int handle, int* len);
VELK_API VELK_RESULT VELK_NVRAM_Compose_rampTable(const l1cal_rampTable_T* tbl, char* buf,
                                                  int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Compose_rampTable_r(int handle, const l1cal_rampTable_T* tbl,
                                                    char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_rampTable(l1cal_rampTable_T* tbl, const char* buf,
                                                    int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_rampTable_r(int handle, l1cal_rampTable_T* tbl,
                                                      const char* buf, int buf_len);

VELK_API VELK_RESULT VELK_NVRAM_rampTable_Len_Ex(int* len);
VELK_API VELK_RESULT VELK_NVRAM_rampTable_Len_Ex_r(int handle, int* len);
VELK_API VELK_RESULT VELK_NVRAM_Compose_rampTable_Ex(const l1cal_rampTable_T_Ex* tbl, char* buf,
                                                     int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Compose_rampTable_Ex_r(int handle, const l1cal_rampTable_T_Ex* tbl,
                                                       char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_rampTable_Ex(l1cal_rampTable_T_Ex* tbl, const char* buf,
                                                       int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_rampTable_Ex_r(int handle, l1cal_rampTable_T_Ex* tbl,
                                                         const char* buf, int buf_len);

VELK_API VELK_RESULT VELK_NVRAM_rampTable_Len_Ex2(int* len);
VELK_API VELK_RESULT VELK_NVRAM_rampTable_Len_Ex2_r(int handle, int* len);
VELK_API VELK_RESULT VELK_NVRAM_Compose_rampTable_Ex2(const l1cal_rampTable_T_Ex2* tbl, char* buf,
                                                      int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Compose_rampTable_Ex2_r(int handle,
                                                        const l1cal_rampTable_T_Ex2* tbl, char* buf,
                                                        int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_rampTable_Ex2(l1cal_rampTable_T_Ex2* tbl, const char* buf,
                                                        int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_rampTable_Ex2_r(int handle, l1cal_rampTable_T_Ex2* tbl,
                                                          const char* buf, int buf_len);

// The decomposes of these three take a longer buffer, and refuse a shorter one.
VELK_API VELK_RESULT VELK_NVRAM_interRampData_Len(int* len);
VELK_API VELK_RESULT VELK_NVRAM_interRampData_Len_r(int handle, int* len);
VELK_API VELK_RESULT VELK_NVRAM_Compose_interRampData(const l1cal_interRampData_T* tbl, char* buf,
                                                      int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Compose_interRampData_r(int handle,
                                                        const l1cal_interRampData_T* tbl, char* buf,
                                                        int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_interRampData(l1cal_interRampData_T* tbl, const char* buf,
                                                        int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_interRampData_r(int handle, l1cal_interRampData_T* tbl,
                                                          const char* buf, int buf_len);

VELK_API VELK_RESULT VELK_NVRAM_EPSK_interRampData_Len(int* len);
VELK_API VELK_RESULT VELK_NVRAM_EPSK_interRampData_Len_r(int handle, int* len);
VELK_API VELK_RESULT VELK_NVRAM_Compose_EPSK_interRampData(const l1cal_EPSK_interRampData_T* tbl,
                                                           char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Compose_EPSK_interRampData_r(int handle,
                                                             const l1cal_EPSK_interRampData_T* tbl,
                                                             char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_EPSK_interRampData(l1cal_EPSK_interRampData_T* tbl,
                                                             const char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_EPSK_interRampData_r(int handle,
                                                               l1cal_EPSK_interRampData_T* tbl,
                                                               const char* buf, int buf_len);

VELK_API VELK_RESULT VELK_NVRAM_crystalAfcData_Len(int* len);
VELK_API VELK_RESULT VELK_NVRAM_crystalAfcData_Len_r(int handle, int* len);
VELK_API VELK_RESULT VELK_NVRAM_Compose_crystalAfcData(const l1cal_crystalAfcData_T* xo_afc,
                                                       char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Compose_crystalAfcData_r(int handle,
                                                         const l1cal_crystalAfcData_T* xo_afc,
                                                         char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_crystalAfcData(l1cal_crystalAfcData_T* xo_afc,
                                                         const char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_crystalAfcData_r(int handle,
                                                           l1cal_crystalAfcData_T* xo_afc,
                                                           const char* buf, int buf_len);

// A compose leaves the buffer's other bytes as they are.
VELK_API VELK_RESULT VELK_NVRAM_BBTXParameters_Len(int* len);
VELK_API VELK_RESULT VELK_NVRAM_BBTXParameters_Len_r(int handle, int* len);
VELK_API VELK_RESULT VELK_NVRAM_Compose_BBTXParameters(const BBTXParameters_T* bbtx, char* buf,
                                                       int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Compose_BBTXParameters_r(int handle, const BBTXParameters_T* bbtx,
                                                         char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_BBTXParameters(BBTXParameters_T* bbtx, const char* buf,
                                                         int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_BBTXParameters_r(int handle, BBTXParameters_T* bbtx,
                                                           const char* buf, int buf_len);

VELK_API VELK_RESULT VELK_NVRAM_Compose_BBTXParametersWideTemp_r(
    int handle, const BBTXParametersWideTemp_T* bbtx, char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_BBTXParametersWideTemp_r(int handle,
                                                                   BBTXParametersWideTemp_T* bbtx,
                                                                   const char* buf, int buf_len);

VELK_API VELK_RESULT VELK_NVRAM_TX_Rollback_Len(int* len);
VELK_API VELK_RESULT VELK_NVRAM_TX_Rollback_Len_r(int handle, int* len);
VELK_API VELK_RESULT VELK_NVRAM_Compose_TX_Rollback(const l1cal_tx_power_rollback_T* tbl, char* buf,
                                                    int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Compose_TX_Rollback_r(int handle,
                                                      const l1cal_tx_power_rollback_T* tbl,
                                                      char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_TX_Rollback(l1cal_tx_power_rollback_T* tbl,
                                                      const char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_TX_Rollback_r(int handle, l1cal_tx_power_rollback_T* tbl,
                                                        const char* buf, int buf_len);

VELK_API VELK_RESULT VELK_NVRAM_ClosedLoopTXPC_Len(int* len);
VELK_API VELK_RESULT VELK_NVRAM_ClosedLoopTXPC_Len_r(int handle, int* len);
VELK_API VELK_RESULT VELK_NVRAM_Compose_ClosedLoopTXPC(const sTXPC_L1CAL* tbl, char* buf,
                                                       int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Compose_ClosedLoopTXPC_r(int handle, const sTXPC_L1CAL* tbl,
                                                         char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_ClosedLoopTXPC(sTXPC_L1CAL* tbl, const char* buf,
                                                         int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_ClosedLoopTXPC_r(int handle, sTXPC_L1CAL* tbl,
                                                           const char* buf, int buf_len);

// The length of these two is not checked.
VELK_API VELK_RESULT VELK_NVRAM_Compose_temperatureADC(const sTEMPERATURE_ADC_L1CAL* tbl, char* buf,
                                                       int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Compose_temperatureADC_r(int handle,
                                                         const sTEMPERATURE_ADC_L1CAL* tbl,
                                                         char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_temperatureADC(sTEMPERATURE_ADC_L1CAL* tbl,
                                                         const char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_temperatureADC_r(int handle, sTEMPERATURE_ADC_L1CAL* tbl,
                                                           const char* buf, int buf_len);

// Both leave the rest as it is. Without a database the decompose gives VELK_INTERNAL_DB_ERROR.
VELK_API VELK_RESULT VELK_NVRAM_Compose_gainRf(const l1cal_gainrf_T* tbl, char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Compose_gainRf_r(int handle, const l1cal_gainrf_T* tbl, char* buf,
                                                 int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_gainRf(l1cal_gainrf_T* tbl, const char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_gainRf_r(int handle, l1cal_gainrf_T* tbl, const char* buf,
                                                   int buf_len);

// --- The special coefficients of GSM transceivers. All lie in one record, whose length is not
// checked.

// A compose of these four zeroes the rest of the record.
VELK_API VELK_RESULT VELK_NVRAM_RFSpecialCoef_Len(int* len);
VELK_API VELK_RESULT VELK_NVRAM_RFSpecialCoef_Len_r(int handle, int* len);

VELK_API VELK_RESULT VELK_NVRAM_Compose_SKY74045_RFSpecialCoef(
    const RF_SKY74045_Coef_T* rf_mod_coef, char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Compose_SKY74045_RFSpecialCoef_r(
    int handle, const RF_SKY74045_Coef_T* rf_mod_coef, char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_SKY74045_RFSpecialCoef(RF_SKY74045_Coef_T* rf_mod_coef,
                                                                 const char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_SKY74045_RFSpecialCoef_r(int handle,
                                                                   RF_SKY74045_Coef_T* rf_mod_coef,
                                                                   const char* buf, int buf_len);

VELK_API VELK_RESULT VELK_NVRAM_Compose_SKY74117_RFSpecialCoef(
    const RF_SKY74117_Coef_T* rf_mod_coef, char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Compose_SKY74117_RFSpecialCoef_r(
    int handle, const RF_SKY74117_Coef_T* rf_mod_coef, char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_SKY74117_RFSpecialCoef(RF_SKY74117_Coef_T* rf_mod_coef,
                                                                 const char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_SKY74117_RFSpecialCoef_r(int handle,
                                                                   RF_SKY74117_Coef_T* rf_mod_coef,
                                                                   const char* buf, int buf_len);

VELK_API VELK_RESULT VELK_NVRAM_Compose_QX2090B_RFSpecialCoef(const RF_QX2090B_Coef_T* rf_mod_coef,
                                                              char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Compose_QX2090B_RFSpecialCoef_r(
    int handle, const RF_QX2090B_Coef_T* rf_mod_coef, char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_QX2090B_RFSpecialCoef(RF_QX2090B_Coef_T* rf_mod_coef,
                                                                const char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_QX2090B_RFSpecialCoef_r(int handle,
                                                                  RF_QX2090B_Coef_T* rf_mod_coef,
                                                                  const char* buf, int buf_len);

VELK_API VELK_RESULT VELK_NVRAM_Compose_BRIGHT5P_RFSpecialCoef(
    const RF_BRIGHT5P_Coef_T* rf_mod_coef, char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Compose_BRIGHT5P_RFSpecialCoef_r(
    int handle, const RF_BRIGHT5P_Coef_T* rf_mod_coef, char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_BRIGHT5P_RFSpecialCoef(RF_BRIGHT5P_Coef_T* rf_mod_coef,
                                                                 const char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_BRIGHT5P_RFSpecialCoef_r(int handle,
                                                                   RF_BRIGHT5P_Coef_T* rf_mod_coef,
                                                                   const char* buf, int buf_len);

// A compose of those from here on leaves the rest as it is.
VELK_API VELK_RESULT VELK_NVRAM_Compose_QX2100tx_PaVbias(const qx2100tx* pavbias, char* buf,
                                                         int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Compose_QX2100tx_PaVbias_r(int handle, const qx2100tx* pavbias,
                                                           char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_QX2100tx_PaVbias(qx2100tx* pavbias, const char* buf,
                                                           int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_QX2100tx_PaVbias_r(int handle, qx2100tx* pavbias,
                                                             const char* buf, int buf_len);

VELK_API VELK_RESULT VELK_NVRAM_Compose_AvgW_RFSpecialCoef(const RF_AvgW_Coef_T* rf_mod_coef,
                                                           char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Compose_AvgW_RFSpecialCoef_r(int handle,
                                                             const RF_AvgW_Coef_T* rf_mod_coef,
                                                             char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_AvgW_RFSpecialCoef(RF_AvgW_Coef_T* rf_mod_coef,
                                                             const char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_AvgW_RFSpecialCoef_r(int handle,
                                                               RF_AvgW_Coef_T* rf_mod_coef,
                                                               const char* buf, int buf_len);

VELK_API VELK_RESULT VELK_NVRAM_Compose_ad6546tx(const ad6546tx* tx, char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Compose_ad6546tx_r(int handle, const ad6546tx* tx, char* buf,
                                                   int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_ad6546tx(ad6546tx* tx, const char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_ad6546tx_r(int handle, ad6546tx* tx, const char* buf,
                                                     int buf_len);

// A wrong last level gives VELK_NVRAM_VALUE_ILLEGAL, with the buffer filled all the same.
// Without a database the decompose gives VELK_INTERNAL_DB_ERROR.
VELK_API VELK_RESULT VELK_NVRAM_Compose_EPSKtxPaOctLevData(const RF_EPSK_8PA_SPECIAL_Coef_T* tbl,
                                                           char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Compose_EPSKtxPaOctLevData_r(int handle,
                                                             const RF_EPSK_8PA_SPECIAL_Coef_T* tbl,
                                                             char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_DeCompose_EPSKtxPaOctLevData(RF_EPSK_8PA_SPECIAL_Coef_T* tbl,
                                                             const char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_DeCompose_EPSKtxPaOctLevData_r(int handle,
                                                               RF_EPSK_8PA_SPECIAL_Coef_T* tbl,
                                                               const char* buf, int buf_len);

// --- TD-SCDMA

VELK_API VELK_RESULT VELK_NVRAM_TD_A_TempADC_Len(int* len);
VELK_API VELK_RESULT VELK_NVRAM_TD_A_TempADC_Len_r(int handle, int* len);
VELK_API VELK_RESULT VELK_NVRAM_Compose_TD_A_TempADC(const a_tl1cal_tempdacData_T* tbl, char* buf,
                                                     int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Compose_TD_A_TempADC_r(int handle,
                                                       const a_tl1cal_tempdacData_T* tbl, char* buf,
                                                       int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_TD_A_TempADC(a_tl1cal_tempdacData_T* tbl, const char* buf,
                                                       int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_TD_A_TempADC_r(int handle, a_tl1cal_tempdacData_T* tbl,
                                                         const char* buf, int buf_len);

VELK_API VELK_RESULT VELK_NVRAM_TD_A_AFCData_Len(int* len);
VELK_API VELK_RESULT VELK_NVRAM_TD_A_AFCData_Len_r(int handle, int* len);
VELK_API VELK_RESULT VELK_NVRAM_Compose_TD_A_AFCData(const a_tl1cal_afcData_T* tbl, char* buf,
                                                     int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Compose_TD_A_AFCData_r(int handle, const a_tl1cal_afcData_T* tbl,
                                                       char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_TD_A_AFCData(a_tl1cal_afcData_T* tbl, const char* buf,
                                                       int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_TD_A_AFCData_r(int handle, a_tl1cal_afcData_T* tbl,
                                                         const char* buf, int buf_len);

VELK_API VELK_RESULT VELK_NVRAM_TD_A_PathLossData_Len(int* len);
VELK_API VELK_RESULT VELK_NVRAM_TD_A_PathLossData_Len_r(int handle, int* len);
VELK_API VELK_RESULT VELK_NVRAM_Compose_TD_A_PathLossData(const a_tl1cal_pathlossData_T* tbl,
                                                          char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Compose_TD_A_PathLossData_r(int handle,
                                                            const a_tl1cal_pathlossData_T* tbl,
                                                            char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_TD_A_PathLossData(a_tl1cal_pathlossData_T* tbl,
                                                            const char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_TD_A_PathLossData_r(int handle,
                                                              a_tl1cal_pathlossData_T* tbl,
                                                              const char* buf, int buf_len);

VELK_API VELK_RESULT VELK_NVRAM_TD_A_TxDacData_Len(int* len);
VELK_API VELK_RESULT VELK_NVRAM_TD_A_TxDacData_Len_r(int handle, int* len);
VELK_API VELK_RESULT VELK_NVRAM_Compose_TD_A_TxDacData(const a_tl1cal_txdacData_T* tbl, char* buf,
                                                       int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Compose_TD_A_TxDacData_r(int handle,
                                                         const a_tl1cal_txdacData_T* tbl, char* buf,
                                                         int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_TD_A_TxDacData(a_tl1cal_txdacData_T* tbl, const char* buf,
                                                         int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_TD_A_TxDacData_r(int handle, a_tl1cal_txdacData_T* tbl,
                                                           const char* buf, int buf_len);

VELK_API VELK_RESULT VELK_NVRAM_TD_A_TxPdData_Len(int* len);
VELK_API VELK_RESULT VELK_NVRAM_TD_A_TxPdData_Len_r(int handle, int* len);
VELK_API VELK_RESULT VELK_NVRAM_Compose_TD_A_TxPdData(const a_tl1cal_txPdData_T* tbl, char* buf,
                                                      int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Compose_TD_A_TxPdData_r(int handle, const a_tl1cal_txPdData_T* tbl,
                                                        char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_TD_A_TxPdData(a_tl1cal_txPdData_T* tbl, const char* buf,
                                                        int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_Decompose_TD_A_TxPdData_r(int handle, a_tl1cal_txPdData_T* tbl,
                                                          const char* buf, int buf_len);

// --- WCDMA. No length is checked.

VELK_API VELK_RESULT VELK_NVRAM_3G_Compose_tempdacData(const ul1cal_tempdacData_T* dac, char* buf,
                                                       int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_3G_Compose_tempdacData_r(int handle,
                                                         const ul1cal_tempdacData_T* dac, char* buf,
                                                         int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_3G_Decompose_tempdacData(ul1cal_tempdacData_T* dac, const char* buf,
                                                         int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_3G_Decompose_tempdacData_r(int handle, ul1cal_tempdacData_T* dac,
                                                           const char* buf, int buf_len);

VELK_API VELK_RESULT VELK_NVRAM_3G_Compose_pathlossData(const ul1cal_pathlossData_T* loss,
                                                        char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_3G_Compose_pathlossData_r(int handle,
                                                          const ul1cal_pathlossData_T* loss,
                                                          char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_3G_Decompose_pathlossData(ul1cal_pathlossData_T* loss,
                                                          const char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_3G_Decompose_pathlossData_r(int handle, ul1cal_pathlossData_T* loss,
                                                            const char* buf, int buf_len);

VELK_API VELK_RESULT VELK_NVRAM_3G_Compose_pathlossRxdData(const ul1cal_pathlossRxdData_T* loss,
                                                           char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_3G_Compose_pathlossRxdData_r(int handle,
                                                             const ul1cal_pathlossRxdData_T* loss,
                                                             char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_3G_Decompose_pathlossRxdData(ul1cal_pathlossRxdData_T* loss,
                                                             const char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_3G_Decompose_pathlossRxdData_r(int handle,
                                                               ul1cal_pathlossRxdData_T* loss,
                                                               const char* buf, int buf_len);

VELK_API VELK_RESULT VELK_NVRAM_3G_Compose_txPaDriftCompData(
    const ul1Cal_txPaDriftCompData_T* drift, char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_3G_Compose_txPaDriftCompData_r(
    int handle, const ul1Cal_txPaDriftCompData_T* drift, char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_3G_Decompose_txPaDriftCompData(ul1Cal_txPaDriftCompData_T* drift,
                                                               const char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_3G_Decompose_txPaDriftCompData_r(int handle,
                                                                 ul1Cal_txPaDriftCompData_T* drift,
                                                                 const char* buf, int buf_len);

VELK_API VELK_RESULT VELK_NVRAM_3G_Compose_txPRACHTempCompData(
    const ul1cal_txPrachTmCompData_T* prach, char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_3G_Compose_txPRACHTempCompData_r(
    int handle, const ul1cal_txPrachTmCompData_T* prach, char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_3G_Decompose_txPRACHTempCompData(ul1cal_txPrachTmCompData_T* prach,
                                                                 const char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_3G_Decompose_txPRACHTempCompData_r(
    int handle, ul1cal_txPrachTmCompData_T* prach, const char* buf, int buf_len);

// These three give VELK_FAILED when the database has such a record for none of the bands 1 to 10.
VELK_API VELK_RESULT VELK_NVRAM_3G_Compose_txdacData(const ul1cal_txdacData_T* txdac, char* buf,
                                                     int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_3G_Compose_txdacData_r(int handle, const ul1cal_txdacData_T* txdac,
                                                       char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_3G_Decompose_txdacData(ul1cal_txdacData_T* txdac, const char* buf,
                                                       int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_3G_Decompose_txdacData_r(int handle, ul1cal_txdacData_T* txdac,
                                                         const char* buf, int buf_len);

VELK_API VELK_RESULT VELK_NVRAM_3G_Compose_txdacData_B(const ul1cal_txdacData_T_B* txdac, char* buf,
                                                       int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_3G_Compose_txdacData_B_r(int handle,
                                                         const ul1cal_txdacData_T_B* txdac,
                                                         char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_3G_Decompose_txdacData_B(ul1cal_txdacData_T_B* txdac,
                                                         const char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_3G_Decompose_txdacData_B_r(int handle, ul1cal_txdacData_T_B* txdac,
                                                           const char* buf, int buf_len);

VELK_API VELK_RESULT VELK_NVRAM_3G_Compose_txPaOctLevData(const ul1cal_txPaOctLevData_T* levels,
                                                          char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_3G_Compose_txPaOctLevData_r(int handle,
                                                            const ul1cal_txPaOctLevData_T* levels,
                                                            char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_3G_Decompose_txPaOctLevData(ul1cal_txPaOctLevData_T* levels,
                                                            const char* buf, int buf_len);
VELK_API VELK_RESULT VELK_NVRAM_3G_Decompose_txPaOctLevData_r(int handle,
                                                              ul1cal_txPaOctLevData_T* levels,
                                                              const char* buf, int buf_len);

#endif
