// Turns records as callers hold them into the bytes of the application processor's NVRAM (compose),
// and back (decompose). Nothing is sent: sp_velk/nvram.h reads and writes the bytes.
//
// The application processor's NVRAM database lays the bytes out, so it must be loaded:
// VELK_NVRAM_DB_NOT_LOADED. A function that ends in _Len tells the record's size there, or
// VELK_FAILED when it has no such record. Unless it says otherwise below, a compose zeroes the
// whole buffer first.
//
// So a compose loses what the phone keeps in the record and the library's struct lacks. Compose the
// struct before and after a change, and take over only the bytes that differ; or change a member in
// the phone's own bytes with SP_VELK_NVRAM_SetRecFieldValue, as for a Wi-Fi address alone.
//
// The database knows which logical ids hold such records: SP_VELK_NVRAM_GetRecStructName tells the
// struct of each.
//
// VELK_INTERNAL_DB_ERROR when the database lacks a member, when one lies beyond the buffer, or when
// a value doesn't fit; the trace names the member, and the others have been moved.
#ifndef SP_VELK_NVRAM_RECORDS_H
#define SP_VELK_NVRAM_RECORDS_H

#include "sp_velk/nvram_record_types.h"
#include "velk/imei.h"
#include "velk/nvram_gsm_types.h"
#include "velk/nvram_wcdma_types.h"
#include "velk/types.h"

// --- The IMEI, as in velk/nvram_records.h
VELK_API VELK_RESULT SP_VELK_NVRAM_Calculate_IMEI_CD(const char* imei, unsigned short* p_cd);
VELK_API VELK_RESULT SP_VELK_NVRAM_Calculate_IMEI_CD_r(int handle, const char* imei,
                                                       unsigned short* p_cd);
VELK_API VELK_RESULT SP_VELK_NVRAM_IMEISV_Len(int* len);
VELK_API VELK_RESULT SP_VELK_NVRAM_IMEISV_Len_r(int handle, int* len);
VELK_API VELK_RESULT SP_VELK_NVRAM_Compose_IMEISV_ex(const IMEISV_struct_T* p_imeisv, char* buf,
                                                     int buf_len, bool check_cd);
VELK_API VELK_RESULT SP_VELK_NVRAM_Compose_IMEISV_ex_r(int handle, const IMEISV_struct_T* p_imeisv,
                                                       char* buf, int buf_len, bool check_cd);
VELK_API VELK_RESULT SP_VELK_NVRAM_Decompose_IMEISV(IMEISV_struct_T* p_imeisv, const char* buf,
                                                    int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_Decompose_IMEISV_r(int handle, IMEISV_struct_T* p_imeisv,
                                                      const char* buf, int buf_len);

// These two lay the record out by the modem's database.
VELK_API VELK_RESULT SP_VELK_NVRAM_Compose_IMEISV(const IMEISV_struct_T* p_imeisv, char* buf,
                                                  int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_Compose_IMEISV_r(int handle, const IMEISV_struct_T* p_imeisv,
                                                    char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_Compose_IMEISV_NoCheck(const IMEISV_struct_T* p_imeisv,
                                                          char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_Compose_IMEISV_NoCheck_r(int handle,
                                                            const IMEISV_struct_T* p_imeisv,
                                                            char* buf, int buf_len);

// --- GSM. These hold the buffer against the record's size in the modem's database, so that must be
// loaded too: a compose refuses a shorter one, a decompose a longer one.

VELK_API VELK_RESULT SP_VELK_NVRAM_agcPathLoss_Len(int* len);
VELK_API VELK_RESULT SP_VELK_NVRAM_agcPathLoss_Len_r(int handle, int* len);
VELK_API VELK_RESULT SP_VELK_NVRAM_Compose_agcPathLoss(const l1cal_agcPathLoss_T* loss, char* buf,
                                                       int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_Compose_agcPathLoss_r(int handle,
                                                         const l1cal_agcPathLoss_T* loss, char* buf,
                                                         int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_Decompose_agcPathLoss(l1cal_agcPathLoss_T* loss, const char* buf,
                                                         int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_Decompose_agcPathLoss_r(int handle, l1cal_agcPathLoss_T* loss,
                                                           const char* buf, int buf_len);

VELK_API VELK_RESULT SP_VELK_NVRAM_rampTable_Len(int* len);
VELK_API VELK_RESULT SP_VELK_NVRAM_rampTable_Len_r(int handle, int* len);
VELK_API VELK_RESULT SP_VELK_NVRAM_Compose_rampTable(const l1cal_rampTable_T* tbl, char* buf,
                                                     int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_Compose_rampTable_r(int handle, const l1cal_rampTable_T* tbl,
                                                       char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_Decompose_rampTable(l1cal_rampTable_T* tbl, const char* buf,
                                                       int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_Decompose_rampTable_r(int handle, l1cal_rampTable_T* tbl,
                                                         const char* buf, int buf_len);

VELK_API VELK_RESULT SP_VELK_NVRAM_rampTable_Len_Ex(int* len);
VELK_API VELK_RESULT SP_VELK_NVRAM_rampTable_Len_Ex_r(int handle, int* len);
VELK_API VELK_RESULT SP_VELK_NVRAM_Compose_rampTable_Ex(const l1cal_rampTable_T_Ex* tbl, char* buf,
                                                        int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_Compose_rampTable_Ex_r(int handle,
                                                          const l1cal_rampTable_T_Ex* tbl,
                                                          char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_Decompose_rampTable_Ex(l1cal_rampTable_T_Ex* tbl,
                                                          const char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_Decompose_rampTable_Ex_r(int handle, l1cal_rampTable_T_Ex* tbl,
                                                            const char* buf, int buf_len);

VELK_API VELK_RESULT SP_VELK_NVRAM_rampTable_Len_Ex2(int* len);
VELK_API VELK_RESULT SP_VELK_NVRAM_rampTable_Len_Ex2_r(int handle, int* len);
VELK_API VELK_RESULT SP_VELK_NVRAM_Compose_rampTable_Ex2(const l1cal_rampTable_T_Ex2* tbl,
                                                         char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_Compose_rampTable_Ex2_r(int handle,
                                                           const l1cal_rampTable_T_Ex2* tbl,
                                                           char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_Decompose_rampTable_Ex2(l1cal_rampTable_T_Ex2* tbl,
                                                           const char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_Decompose_rampTable_Ex2_r(int handle, l1cal_rampTable_T_Ex2* tbl,
                                                             const char* buf, int buf_len);

// The decomposes of these three take a longer buffer, and refuse a shorter one.
VELK_API VELK_RESULT SP_VELK_NVRAM_interRampData_Len(int* len);
VELK_API VELK_RESULT SP_VELK_NVRAM_interRampData_Len_r(int handle, int* len);
VELK_API VELK_RESULT SP_VELK_NVRAM_Compose_interRampData(const l1cal_interRampData_T* tbl,
                                                         char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_Compose_interRampData_r(int handle,
                                                           const l1cal_interRampData_T* tbl,
                                                           char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_Decompose_interRampData(l1cal_interRampData_T* tbl,
                                                           const char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_Decompose_interRampData_r(int handle, l1cal_interRampData_T* tbl,
                                                             const char* buf, int buf_len);

VELK_API VELK_RESULT SP_VELK_NVRAM_EPSK_interRampData_Len(int* len);
VELK_API VELK_RESULT SP_VELK_NVRAM_EPSK_interRampData_Len_r(int handle, int* len);
VELK_API VELK_RESULT SP_VELK_NVRAM_Compose_EPSK_interRampData(const l1cal_EPSK_interRampData_T* tbl,
                                                              char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_Compose_EPSK_interRampData_r(
    int handle, const l1cal_EPSK_interRampData_T* tbl, char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_Decompose_EPSK_interRampData(l1cal_EPSK_interRampData_T* tbl,
                                                                const char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_Decompose_EPSK_interRampData_r(int handle,
                                                                  l1cal_EPSK_interRampData_T* tbl,
                                                                  const char* buf, int buf_len);

VELK_API VELK_RESULT SP_VELK_NVRAM_crystalAfcData_Len(int* len);
VELK_API VELK_RESULT SP_VELK_NVRAM_crystalAfcData_Len_r(int handle, int* len);
VELK_API VELK_RESULT SP_VELK_NVRAM_Compose_crystalAfcData(const l1cal_crystalAfcData_T* xo_afc,
                                                          char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_Compose_crystalAfcData_r(int handle,
                                                            const l1cal_crystalAfcData_T* xo_afc,
                                                            char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_Decompose_crystalAfcData(l1cal_crystalAfcData_T* xo_afc,
                                                            const char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_Decompose_crystalAfcData_r(int handle,
                                                              l1cal_crystalAfcData_T* xo_afc,
                                                              const char* buf, int buf_len);

// A compose leaves the buffer's other bytes as they are.
VELK_API VELK_RESULT SP_VELK_NVRAM_BBTXParameters_Len(int* len);
VELK_API VELK_RESULT SP_VELK_NVRAM_BBTXParameters_Len_r(int handle, int* len);
VELK_API VELK_RESULT SP_VELK_NVRAM_Compose_BBTXParameters(const BBTXParameters_T* bbtx, char* buf,
                                                          int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_Compose_BBTXParameters_r(int handle,
                                                            const BBTXParameters_T* bbtx, char* buf,
                                                            int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_Decompose_BBTXParameters(BBTXParameters_T* bbtx, const char* buf,
                                                            int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_Decompose_BBTXParameters_r(int handle, BBTXParameters_T* bbtx,
                                                              const char* buf, int buf_len);

// --- The special coefficients of GSM transceivers. All lie in one record, whose length is not
// checked.

// A compose of these four zeroes the rest of the record.
VELK_API VELK_RESULT SP_VELK_NVRAM_RFSpecialCoef_Len(int* len);
VELK_API VELK_RESULT SP_VELK_NVRAM_RFSpecialCoef_Len_r(int handle, int* len);

VELK_API VELK_RESULT SP_VELK_NVRAM_Compose_SKY74045_RFSpecialCoef(
    const RF_SKY74045_Coef_T* rf_mod_coef, char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_Compose_SKY74045_RFSpecialCoef_r(
    int handle, const RF_SKY74045_Coef_T* rf_mod_coef, char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_Decompose_SKY74045_RFSpecialCoef(RF_SKY74045_Coef_T* rf_mod_coef,
                                                                    const char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_Decompose_SKY74045_RFSpecialCoef_r(
    int handle, RF_SKY74045_Coef_T* rf_mod_coef, const char* buf, int buf_len);

VELK_API VELK_RESULT SP_VELK_NVRAM_Compose_SKY74117_RFSpecialCoef_r(
    int handle, const RF_SKY74117_Coef_T* rf_mod_coef, char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_Decompose_SKY74117_RFSpecialCoef_r(
    int handle, RF_SKY74117_Coef_T* rf_mod_coef, const char* buf, int buf_len);

VELK_API VELK_RESULT SP_VELK_NVRAM_Compose_QX2090B_RFSpecialCoef(
    const RF_QX2090B_Coef_T* rf_mod_coef, char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_Compose_QX2090B_RFSpecialCoef_r(
    int handle, const RF_QX2090B_Coef_T* rf_mod_coef, char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_Decompose_QX2090B_RFSpecialCoef(RF_QX2090B_Coef_T* rf_mod_coef,
                                                                   const char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_Decompose_QX2090B_RFSpecialCoef_r(int handle,
                                                                     RF_QX2090B_Coef_T* rf_mod_coef,
                                                                     const char* buf, int buf_len);

VELK_API VELK_RESULT SP_VELK_NVRAM_Compose_BRIGHT5P_RFSpecialCoef(
    const RF_BRIGHT5P_Coef_T* rf_mod_coef, char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_Compose_BRIGHT5P_RFSpecialCoef_r(
    int handle, const RF_BRIGHT5P_Coef_T* rf_mod_coef, char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_Decompose_BRIGHT5P_RFSpecialCoef(RF_BRIGHT5P_Coef_T* rf_mod_coef,
                                                                    const char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_Decompose_BRIGHT5P_RFSpecialCoef_r(
    int handle, RF_BRIGHT5P_Coef_T* rf_mod_coef, const char* buf, int buf_len);

// A compose of this one leaves the rest as it is.
VELK_API VELK_RESULT SP_VELK_NVRAM_Compose_QX2100tx_PaVbias(const qx2100tx* pavbias, char* buf,
                                                            int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_Compose_QX2100tx_PaVbias_r(int handle, const qx2100tx* pavbias,
                                                              char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_Decompose_QX2100tx_PaVbias(qx2100tx* pavbias, const char* buf,
                                                              int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_Decompose_QX2100tx_PaVbias_r(int handle, qx2100tx* pavbias,
                                                                const char* buf, int buf_len);

// --- WCDMA

VELK_API VELK_RESULT SP_VELK_NVRAM_3G_Compose_tempdacData(const ul1cal_tempdacData_T* dac,
                                                          char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_3G_Compose_tempdacData_r(int handle,
                                                            const ul1cal_tempdacData_T* dac,
                                                            char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_3G_Decompose_tempdacData(ul1cal_tempdacData_T* dac,
                                                            const char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_3G_Decompose_tempdacData_r(int handle, ul1cal_tempdacData_T* dac,
                                                              const char* buf, int buf_len);

VELK_API VELK_RESULT SP_VELK_NVRAM_3G_Compose_pathlossData(const ul1cal_pathlossData_T* loss,
                                                           char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_3G_Compose_pathlossData_r(int handle,
                                                             const ul1cal_pathlossData_T* loss,
                                                             char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_3G_Decompose_pathlossData(ul1cal_pathlossData_T* loss,
                                                             const char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_3G_Decompose_pathlossData_r(int handle,
                                                               ul1cal_pathlossData_T* loss,
                                                               const char* buf, int buf_len);

// pa_dc2dc isn't stored.
VELK_API VELK_RESULT SP_VELK_NVRAM_3G_Compose_txdacData(const ul1cal_txdacData_T* txdac, char* buf,
                                                        int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_3G_Compose_txdacData_r(int handle,
                                                          const ul1cal_txdacData_T* txdac,
                                                          char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_3G_Decompose_txdacData(ul1cal_txdacData_T* txdac,
                                                          const char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_3G_Decompose_txdacData_r(int handle, ul1cal_txdacData_T* txdac,
                                                            const char* buf, int buf_len);

// --- Wi-Fi

// The address is a part of the whole Wi-Fi configuration (WIFI_CFG_PARAM_STRUCT), whose rest a
// compose zeroes.
VELK_API VELK_RESULT SP_VELK_NVRAM_WiFi_MacAddress_Len(int* len);
VELK_API VELK_RESULT SP_VELK_NVRAM_WiFi_MacAddress_Len_r(int handle, int* len);
VELK_API VELK_RESULT SP_VELK_NVRAM_WiFi_Compose_MacAddress(const WiFi_MacAddress_S* mac, char* buf,
                                                           int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_WiFi_Compose_MacAddress_r(int handle,
                                                             const WiFi_MacAddress_S* mac,
                                                             char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_WiFi_Decompose_MacAddress(WiFi_MacAddress_S* mac,
                                                             const char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_WiFi_Decompose_MacAddress_r(int handle, WiFi_MacAddress_S* mac,
                                                               const char* buf, int buf_len);

VELK_API VELK_RESULT SP_VELK_NVRAM_WiFi_TxPower2400M_Len(int* len);
VELK_API VELK_RESULT SP_VELK_NVRAM_WiFi_TxPower2400M_Len_r(int handle, int* len);
VELK_API VELK_RESULT SP_VELK_NVRAM_WiFi_Compose_TxPower2400M(const WiFi_TxPower_2400M_S* txpwr,
                                                             char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_WiFi_Compose_TxPower2400M_r(int handle,
                                                               const WiFi_TxPower_2400M_S* txpwr,
                                                               char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_WiFi_Decompose_TxPower2400M(WiFi_TxPower_2400M_S* txpwr,
                                                               const char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_WiFi_Decompose_TxPower2400M_r(int handle,
                                                                 WiFi_TxPower_2400M_S* txpwr,
                                                                 const char* buf, int buf_len);

VELK_API VELK_RESULT SP_VELK_NVRAM_WiFi_TxPower5000M_Len(int* len);
VELK_API VELK_RESULT SP_VELK_NVRAM_WiFi_TxPower5000M_Len_r(int handle, int* len);
VELK_API VELK_RESULT SP_VELK_NVRAM_WiFi_Compose_TxPower5000M(const WiFi_TxPower_5000M_S* txpwr,
                                                             char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_WiFi_Compose_TxPower5000M_r(int handle,
                                                               const WiFi_TxPower_5000M_S* txpwr,
                                                               char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_WiFi_Decompose_TxPower5000M(WiFi_TxPower_5000M_S* txpwr,
                                                               const char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_WiFi_Decompose_TxPower5000M_r(int handle,
                                                                 WiFi_TxPower_5000M_S* txpwr,
                                                                 const char* buf, int buf_len);

VELK_API VELK_RESULT SP_VELK_NVRAM_WiFi_DacDcOffset_Len(int* len);
VELK_API VELK_RESULT SP_VELK_NVRAM_WiFi_DacDcOffset_Len_r(int handle, int* len);
VELK_API VELK_RESULT SP_VELK_NVRAM_WiFi_Compose_DacDcOffset(const WiFi_DAC_DC_Offset_S* dac,
                                                            char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_WiFi_Compose_DacDcOffset_r(int handle,
                                                              const WiFi_DAC_DC_Offset_S* dac,
                                                              char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_WiFi_Decompose_DacDcOffset(WiFi_DAC_DC_Offset_S* dac,
                                                              const char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_WiFi_Decompose_DacDcOffset_r(int handle,
                                                                WiFi_DAC_DC_Offset_S* dac,
                                                                const char* buf, int buf_len);

VELK_API VELK_RESULT SP_VELK_NVRAM_WiFi_ALC_2400M_Len(int* len);
VELK_API VELK_RESULT SP_VELK_NVRAM_WiFi_ALC_2400M_Len_r(int handle, int* len);
VELK_API VELK_RESULT SP_VELK_NVRAM_WiFi_Compose_ALC_2400M(const WiFi_ALC_2400M_S* alc, char* buf,
                                                          int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_WiFi_Compose_ALC_2400M_r(int handle, const WiFi_ALC_2400M_S* alc,
                                                            char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_WiFi_Decompose_ALC_2400M(WiFi_ALC_2400M_S* alc, const char* buf,
                                                            int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_WiFi_Decompose_ALC_2400M_r(int handle, WiFi_ALC_2400M_S* alc,
                                                              const char* buf, int buf_len);

VELK_API VELK_RESULT SP_VELK_NVRAM_WiFi_TxALC2400M_Len(int* len);
VELK_API VELK_RESULT SP_VELK_NVRAM_WiFi_TxALC2400M_Len_r(int handle, int* len);
VELK_API VELK_RESULT SP_VELK_NVRAM_WiFi_Compose_TxALC2400M(const WiFi_TxALC_2400M_S* txalc,
                                                           char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_WiFi_Compose_TxALC2400M_r(int handle,
                                                             const WiFi_TxALC_2400M_S* txalc,
                                                             char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_WiFi_Decompose_TxALC2400M(WiFi_TxALC_2400M_S* txalc,
                                                             const char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_WiFi_Decompose_TxALC2400M_r(int handle,
                                                               WiFi_TxALC_2400M_S* txalc,
                                                               const char* buf, int buf_len);

// --- Bluetooth

// Which of the chips QX2720 and QX2730 the database's record is made for. VELK_INTERNAL_DB_ERROR
// when it is neither, also without a database.
VELK_API VELK_RESULT SP_VELK_NVRAM_BT_QueryChipByStructSize(BT_CHIP_ID_E* chip);
VELK_API VELK_RESULT SP_VELK_NVRAM_BT_QueryChipByStructSize_r(int handle, BT_CHIP_ID_E* chip);

VELK_API VELK_RESULT SP_VELK_NVRAM_BT_Compose_RFMD3500Radio(
    const nvram_ef_btradio_rfmd3500_struct* radio, char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_BT_Compose_RFMD3500Radio_r(
    int handle, const nvram_ef_btradio_rfmd3500_struct* radio, char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_BT_Decompose_RFMD3500Radio(
    nvram_ef_btradio_rfmd3500_struct* radio, const char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_BT_Decompose_RFMD3500Radio_r(
    int handle, nvram_ef_btradio_rfmd3500_struct* radio, const char* buf, int buf_len);

VELK_API VELK_RESULT SP_VELK_NVRAM_BT_Compose_QX2700Radio(
    const nvram_ef_btradio_qx2700_struct* radio, char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_BT_Compose_QX2700Radio_r(
    int handle, const nvram_ef_btradio_qx2700_struct* radio, char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_BT_Decompose_QX2700Radio(nvram_ef_btradio_qx2700_struct* radio,
                                                            const char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_BT_Decompose_QX2700Radio_r(int handle,
                                                              nvram_ef_btradio_qx2700_struct* radio,
                                                              const char* buf, int buf_len);

VELK_API VELK_RESULT SP_VELK_NVRAM_BT_Compose_QX2720Radio(const NVRAM_BTRADIO_QX2720_S* radio,
                                                          char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_BT_Compose_QX2720Radio_r(int handle,
                                                            const NVRAM_BTRADIO_QX2720_S* radio,
                                                            char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_BT_Decompose_QX2720Radio(NVRAM_BTRADIO_QX2720_S* radio,
                                                            const char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_BT_Decompose_QX2720Radio_r(int handle,
                                                              NVRAM_BTRADIO_QX2720_S* radio,
                                                              const char* buf, int buf_len);

VELK_API VELK_RESULT SP_VELK_NVRAM_BT_Compose_QX2730Radio(const NVRAM_BTRADIO_QX2730_S* radio,
                                                          char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_BT_Compose_QX2730Radio_r(int handle,
                                                            const NVRAM_BTRADIO_QX2730_S* radio,
                                                            char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_BT_Decompose_QX2730Radio(NVRAM_BTRADIO_QX2730_S* radio,
                                                            const char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_BT_Decompose_QX2730Radio_r(int handle,
                                                              NVRAM_BTRADIO_QX2730_S* radio,
                                                              const char* buf, int buf_len);

VELK_API VELK_RESULT SP_VELK_NVRAM_BT_Compose_QX2740Radio(const NVRAM_BTRADIO_QX2740_S* radio,
                                                          char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_BT_Compose_QX2740Radio_r(int handle,
                                                            const NVRAM_BTRADIO_QX2740_S* radio,
                                                            char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_BT_Decompose_QX2740Radio(NVRAM_BTRADIO_QX2740_S* radio,
                                                            const char* buf, int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_BT_Decompose_QX2740Radio_r(int handle,
                                                              NVRAM_BTRADIO_QX2740_S* radio,
                                                              const char* buf, int buf_len);

// --- The key for protected video. No trace shows it.

VELK_API VELK_RESULT SP_VELK_NVRAM_Compose_HDCP(const FILE_CUSTOM_HDCP_KEY_STRUCT* key, char* buf,
                                                int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_Compose_HDCP_r(int handle,
                                                  const FILE_CUSTOM_HDCP_KEY_STRUCT* key, char* buf,
                                                  int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_Decompose_HDCP(FILE_CUSTOM_HDCP_KEY_STRUCT* key, const char* buf,
                                                  int buf_len);
VELK_API VELK_RESULT SP_VELK_NVRAM_Decompose_HDCP_r(int handle, FILE_CUSTOM_HDCP_KEY_STRUCT* key,
                                                    const char* buf, int buf_len);

#endif
