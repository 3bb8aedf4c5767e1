// The power amplifiers of the LTE radio: the words that program them over MIPI, and the levels of
// their supply.
#ifndef VELK_LTE_AMPLIFIER_H
#define VELK_LTE_AMPLIFIER_H

#include "velk/types.h"

// --- The code words of a band

enum { MAX_ERF_MIPI_POWER_LEVEL = 16, MAX_ERF_MIPI_CODE_WORD_NUM = 16 };

typedef struct ERfSetMIPICodeWord {
  uint16_t rf_band_idx;
  uint16_t power_level_num;
  uint16_t code_word_num;  // for each level
  uint32_t code_word[MAX_ERF_MIPI_POWER_LEVEL][MAX_ERF_MIPI_CODE_WORD_NUM];
} ERfSetMIPICodeWord;

typedef struct ERfGetMIPICodeWord {
  uint16_t power_level_num;
  uint16_t code_word_num;
  uint32_t code_word[MAX_ERF_MIPI_POWER_LEVEL][MAX_ERF_MIPI_CODE_WORD_NUM];  // 0 beyond the counts
} ERfGetMIPICodeWord;

VELK_API VELK_RESULT VELK_ERf_SetMIPICodeWord(const ERfSetMIPICodeWord* words, uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_SetMIPICodeWord_r(int handle, const ERfSetMIPICodeWord* words,
                                                uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_GetMIPICodeWord(uint32_t ms_timeout, uint16_t band_index,
                                              ERfGetMIPICodeWord* result);
VELK_API VELK_RESULT VELK_ERf_GetMIPICodeWord_r(int handle, uint32_t ms_timeout,
                                                uint16_t band_index, ERfGetMIPICodeWord* result);

// --- The tables of a route

// With this mipi_config they are those for envelope tracking, with any other the plain ones.
enum { ERF_MIPI_CONFIG_ET = 1 };

typedef struct ERfMipiWrite {
  uint16_t mipi_addr;
  uint16_t mipi_data;
} ERfMipiWrite;

typedef struct ERfMipiSection {
  ERfMipiWrite mipi_tpc_sec_data[5];
} ERfMipiSection;

typedef struct ERfPaMipiSubband {
  uint16_t mipi_subband_freq;
  uint16_t mipi_usid;
  ERfMipiSection mipi_tpc_section_table[9];
} ERfPaMipiSubband;

typedef struct ERfPaMipiRoute {
  ERfPaMipiSubband single_carrier[5];
  ERfPaMipiSubband cca[5];
} ERfPaMipiRoute;

typedef struct ERfEtPaMipiSubband {
  uint16_t mipi_subband_freq;
  uint16_t mipi_usid;
  ERfMipiSection mipi_tpc_section_table[2];
} ERfEtPaMipiSubband;

typedef struct ERfEtPaMipiRoute {
  ERfEtPaMipiSubband single_carrier[8];
  ERfEtPaMipiSubband cca[8];
} ERfEtPaMipiRoute;

typedef struct ERfTestCmdGetPaMipiDataReq {
  uint16_t mipi_config;
  uint16_t feRouteCount;  // 0 to 27
  uint16_t mipi_fe_route_idx[27] VELK_COUNTED_BY(feRouteCount);
} ERfTestCmdGetPaMipiDataReq;

// In the order of the request's routes.
typedef union ERfTestCmdGetPaMipiDataCnf {
  ERfPaMipiRoute lte_mipi_tpc_sec_table[27];
  ERfEtPaMipiRoute lte_et_mipi_tpc_sec_table[27];
} ERfTestCmdGetPaMipiDataCnf;

typedef struct ERfTestCmdSetPaMipiDataReq {
  uint16_t mipi_config;
  uint16_t feRouteCount;  // 0 to 27
  uint16_t mipi_fe_route_idx[27] VELK_COUNTED_BY(feRouteCount);
  ERfTestCmdGetPaMipiDataCnf tables;
} ERfTestCmdSetPaMipiDataReq;

// VELK_FAILED when the target tells fewer routes than were asked for. It may have none at all: that
// succeeds and leaves `cnf` as it is, so clear it before.
VELK_API VELK_RESULT VELK_ERf_GetPaMipiData(uint32_t ms_timeout,
                                            const ERfTestCmdGetPaMipiDataReq* req,
                                            ERfTestCmdGetPaMipiDataCnf* cnf);
VELK_API VELK_RESULT VELK_ERf_GetPaMipiData_r(int handle, uint32_t ms_timeout,
                                              const ERfTestCmdGetPaMipiDataReq* req,
                                              ERfTestCmdGetPaMipiDataCnf* cnf);
VELK_API VELK_RESULT VELK_ERf_SetPaMipiData(uint32_t ms_timeout,
                                            const ERfTestCmdSetPaMipiDataReq* req);
VELK_API VELK_RESULT VELK_ERf_SetPaMipiData_r(int handle, uint32_t ms_timeout,
                                              const ERfTestCmdSetPaMipiDataReq* req);

// --- The supply at high and low temperatures. Where path_select is two bytes, the low one is
// first.

typedef struct MMTST_CAL_SET_H_L_TEMP_DC2DC_RPB {
  uint16_t band;
  uint8_t dc2dc_info[2][8];
  uint16_t path_select;
  uint32_t route_idx;
} MMTST_CAL_SET_H_L_TEMP_DC2DC_RPB;

typedef struct MMTST_CAL_SET_H_L_TEMP_DC2DC_CLP {
  uint32_t ok;
  uint8_t band;
  uint8_t path_select[2];
  uint32_t route_idx;
} MMTST_CAL_SET_H_L_TEMP_DC2DC_CLP;

typedef struct MMTST_GET_DC2DC_BY_ROUTE {
  uint16_t band;
  uint16_t path_select;
  uint32_t route_idx;
} MMTST_GET_DC2DC_BY_ROUTE;

typedef struct MMTST_CAL_GET_H_L_TEMP_DC2DC_CPB {
  uint8_t band;
  uint8_t dc2dc_info[2][8];
  uint8_t path_select[2];
  uint32_t route_idx;
} MMTST_CAL_GET_H_L_TEMP_DC2DC_CPB;

typedef struct ERFTestCmd_SetHLTempDc2dc_ReqParam {
  uint8_t update_nvram;
  uint32_t tx_section_nums;  // entries of the table
} ERFTestCmd_SetHLTempDc2dc_ReqParam;

typedef struct ERFTestCmd_SetHLTempDc2dc_ReqPdu {
  MMTST_CAL_SET_H_L_TEMP_DC2DC_RPB widetemp_dc2dc_info[500];
} ERFTestCmd_SetHLTempDc2dc_ReqPdu;

typedef struct ERFTestCmd_SetHLTempDc2dc_CnfParam {
  MMTST_CAL_SET_H_L_TEMP_DC2DC_CLP set_widetemp_dc2dc_confirm[500];
} ERFTestCmd_SetHLTempDc2dc_CnfParam;

typedef struct ERFTestCmd_GetHLTempDc2dc_ReqParam {
  uint32_t tx_section_nums;
} ERFTestCmd_GetHLTempDc2dc_ReqParam;

typedef struct ERFTestCmd_GetHLTempDc2dc_ReqPdu {
  MMTST_GET_DC2DC_BY_ROUTE get_widetemp_dc2dc_request[500];
} ERFTestCmd_GetHLTempDc2dc_ReqPdu;

typedef struct ERFTestCmd_GetHLTempDc2dc_CnfParam {
  uint32_t tx_section_nums;
} ERFTestCmd_GetHLTempDc2dc_CnfParam;

typedef struct ERFTestCmd_GetHLTempDc2dc_CnfPdu {
  MMTST_CAL_GET_H_L_TEMP_DC2DC_CPB get_widetemp_dc2dc_confirm[500];
} ERFTestCmd_GetHLTempDc2dc_CnfPdu;

// What the target leaves out of a table is 0.
VELK_API VELK_RESULT VELK_ERf_SetHLTempDc2dc_r(int handle, uint32_t ms_timeout,
                                               ERFTestCmd_SetHLTempDc2dc_ReqParam* req,
                                               ERFTestCmd_SetHLTempDc2dc_ReqPdu* pdu,
                                               ERFTestCmd_SetHLTempDc2dc_CnfParam* cnf);
VELK_API VELK_RESULT VELK_ERf_GetHLTempDc2dc_r(int handle, uint32_t ms_timeout,
                                               ERFTestCmd_GetHLTempDc2dc_ReqParam* req,
                                               ERFTestCmd_GetHLTempDc2dc_ReqPdu* pdu,
                                               ERFTestCmd_GetHLTempDc2dc_CnfParam* cnf,
                                               ERFTestCmd_GetHLTempDc2dc_CnfPdu* cnf_pdu);

#endif
