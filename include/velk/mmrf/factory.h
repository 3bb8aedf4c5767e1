// What a factory asks and tells a target around its calibration, from V7 on. Reserved bytes are the
// target's, and travel as they are.
#ifndef VELK_MMRF_FACTORY_H
#define VELK_MMRF_FACTORY_H

#include "velk/mmrf/types.h"

#define MMTST_MAX_HWID_SWID_CNT 20

// --- Which calibration data are missing (CDDC)

typedef enum MMTST_CDDC_MODULE_E VELK_ENUM {
  MMTST_CDDC_TADC = 0,
  MMTST_CDDC_AFC_COTMS = 1,
  MMTST_CDDC_RX = 2,
  MMTST_CDDC_TX = 3,
  MMTST_CDDC_FR1_SELF_CAL = 4,
  MMTST_CDDC_ET = 5,
  MMTST_CDDC_DPD = 6,
  MMTST_CDDC_FR2_SELF_CAL = 7,
} MMTST_CDDC_MODULE_E;

typedef struct MMTST_CddcEntry_T {
  uint16_t module;  // one of MMTST_CDDC_MODULE_E
  uint16_t lid;     // the record in the NVRAM
  uint16_t rid;
  uint8_t reserved[2];
} MMTST_CddcEntry_T;

typedef struct MMRfTestCmd_QueryCddcInfo_ReqParam {
  uint8_t query_type;
} MMRfTestCmd_QueryCddcInfo_ReqParam;

typedef struct MMRfTestCmd_QueryCddcInfo_Cnt_T {
  uint32_t gsm_entry_cnt;
  uint32_t wcdma_entry_cnt;
  uint32_t lte_entry_cnt;
  uint32_t multi_rat_entry_cnt;
  uint32_t tdscdma_entry_cnt;
  uint32_t c2k_entry_cnt;
  uint32_t nr_entry_cnt;
} MMRfTestCmd_QueryCddcInfo_Cnt_T;

typedef struct MMRfTestCmd_QueryCddcInfo_DynSize_T {
  MMRfTestCmd_QueryCddcInfo_ReqParam req;
  MMRfTestCmd_QueryCddcInfo_Cnt_T cnt;
} MMRfTestCmd_QueryCddcInfo_DynSize_T;

// The pointer of an empty list may be null.
typedef struct MMRfTestCmd_QueryCddcInfo_DataPtr_T {
  MMTST_CddcEntry_T* gsm;
  MMTST_CddcEntry_T* wcdma;
  MMTST_CddcEntry_T* lte;
  MMTST_CddcEntry_T* multi_rat;
  MMTST_CddcEntry_T* tdscdma;
  MMTST_CddcEntry_T* c2k;
  MMTST_CddcEntry_T* nr;
} MMRfTestCmd_QueryCddcInfo_DataPtr_T;

VELK_API VELK_RESULT VELK_MMRf_QueryCddcInfo_DQ_cnt_r(int handle, uint32_t ms_timeout,
                                                      const MMRfTestCmd_QueryCddcInfo_ReqParam* req,
                                                      MMRfTestCmd_QueryCddcInfo_Cnt_T* cnt);
// Asks anew. VELK_FAILED, and nothing written, when the target now has other counts.
VELK_API VELK_RESULT VELK_MMRf_QueryCddcInfo_DQ_data_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_QueryCddcInfo_DynSize_T* req,
    MMRfTestCmd_QueryCddcInfo_DataPtr_T* data);

// --- Checks of the front end

typedef enum MMTST_MIPI_CHECK_E VELK_ENUM {
  MMTST_MIPI_CHECK_COMPONENT_NOT_FOUND = 0,
  MMTST_MIPI_CHECK_COMPONENT_FOUND = 1,
  MMTST_MIPI_CHECK_DONT_CARE = 2,
} MMTST_MIPI_CHECK_E;

typedef struct MMTST_MIPI_HW_CHECK_INFO_T {
  uint16_t mipi_elm_type;
  uint16_t mipi_port_sel;
  uint8_t usid;
  uint16_t product_id;
  uint16_t manufactory_id;
  uint16_t reserve;
  MMTST_MIPI_CHECK_E result;
} MMTST_MIPI_HW_CHECK_INFO_T;

typedef struct MMRfTestCmd_GetMipiHwCheckInfo {
  uint16_t drdi_set;
  MMTST_MIPI_HW_CHECK_INFO_T mipi_check_list[128];
} MMRfTestCmd_GetMipiHwCheckInfo;

VELK_API VELK_RESULT VELK_MMRf_CheckMipiComponentInfo(uint32_t ms_timeout,
                                                      MMRfTestCmd_GetMipiHwCheckInfo* cnf);
VELK_API VELK_RESULT VELK_MMRf_CheckMipiComponentInfo_r(int handle, uint32_t ms_timeout,
                                                        MMRfTestCmd_GetMipiHwCheckInfo* cnf);

// Looks for a defective modulator of the envelope tracking.
typedef struct MMRfTestCmd_Defect_Etm_Detection_CnfParam {
  uint8_t reserved[129];
} MMRfTestCmd_Defect_Etm_Detection_CnfParam;

VELK_API VELK_RESULT VELK_MMRf_DEFECT_ETM_DETECTION_r(
    int handle, uint32_t ms_timeout, MMRfTestCmd_Defect_Etm_Detection_CnfParam* cnf);

// The temperature at the crystal.
typedef struct MMRfTestCmd_QueryCotmsDegreeC_ReqParam {
  uint8_t void_param;
} MMRfTestCmd_QueryCotmsDegreeC_ReqParam;

typedef struct MMRfTestCmd_QueryCotmsDegreeC_CnfParam {
  uint32_t cotms_auxadc_value;
  int32_t cotms_auxadc_degree_c;
} MMRfTestCmd_QueryCotmsDegreeC_CnfParam;

VELK_API VELK_RESULT VELK_MMRf_QueryCoTmsDegree_r(int handle, uint32_t ms_timeout,
                                                  const MMRfTestCmd_QueryCotmsDegreeC_ReqParam* req,
                                                  MMRfTestCmd_QueryCotmsDegreeC_CnfParam* cnf);

// --- States of the target

typedef struct MMRfTestCmd_DAT_Force_ReqParam {
  uint8_t FORCE_Flag;
  uint16_t DAT_scenario_index;
  uint16_t reserve_0;
  uint16_t reserve_1;
  uint16_t reserve_2;
} MMRfTestCmd_DAT_Force_ReqParam;

VELK_API VELK_RESULT VELK_MMRf_DAT_Force(uint32_t ms_timeout,
                                         const MMRfTestCmd_DAT_Force_ReqParam* req);
VELK_API VELK_RESULT VELK_MMRf_DAT_Force_r(int handle, uint32_t ms_timeout,
                                           const MMRfTestCmd_DAT_Force_ReqParam* req);

// That of the millimetre-wave path.
typedef struct MMRfTestCmd_Fr2SetPhoneEnv_ReqParam {
  uint8_t environment;
} MMRfTestCmd_Fr2SetPhoneEnv_ReqParam;

VELK_API VELK_RESULT VELK_MMRf_Set_Environment_r(int handle, uint32_t ms_timeout,
                                                 const MMRfTestCmd_Fr2SetPhoneEnv_ReqParam* req);

typedef enum MMTST_SOURCE_E VELK_ENUM {
  MMTST_SOURCE_DEFAULT = 0,
  MMTST_SOURCE_NVRAM = 1,
} MMTST_SOURCE_E;

typedef struct MMRfTestCmd_EnSetEmiDataRef_ReqParam {
  MMTST_RAT_E rat;
  uint16_t source;  // one of MMTST_SOURCE_E
} MMRfTestCmd_EnSetEmiDataRef_ReqParam;

VELK_API VELK_RESULT VELK_MMRf_EN_SetEMIDataReference_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EnSetEmiDataRef_ReqParam* req);

typedef struct MMRfTestCmd_NotifyFactoryEvent_ReqParam {
  uint8_t reserved[8];
} MMRfTestCmd_NotifyFactoryEvent_ReqParam;

VELK_API VELK_RESULT VELK_MMRf_NotifyFactoryEvent_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_NotifyFactoryEvent_ReqParam* req);

// --- The ids of hardware and software. What a read fills can be passed to the write as it is.

typedef struct MMRfTestCmd_EnGetSWIDHWID_V9_ReqParam {
  uint8_t reserved[4];
} MMRfTestCmd_EnGetSWIDHWID_V9_ReqParam;

typedef struct MMTST_RF_HWID_SWID_V9_T {
  uint8_t reserved[12];
} MMTST_RF_HWID_SWID_V9_T;

typedef struct MMTST_RF_HWID_SWID_V9_Cnf {
  uint16_t HWID_cnt;
  uint16_t reserved;
  MMTST_RF_HWID_SWID_V9_T hwid_data[MMTST_MAX_HWID_SWID_CNT];
} MMTST_RF_HWID_SWID_V9_Cnf;

VELK_API VELK_RESULT VELK_GetTargetHwidSwid_r(int handle, uint32_t ms_timeout,
                                              const MMRfTestCmd_EnGetSWIDHWID_V9_ReqParam* req,
                                              MMTST_RF_HWID_SWID_V9_Cnf* cnf);
VELK_API VELK_RESULT VELK_SetNvramHwidSwid_r(int handle, uint32_t ms_timeout,
                                             const MMTST_RF_HWID_SWID_V9_Cnf* ids);

#endif
