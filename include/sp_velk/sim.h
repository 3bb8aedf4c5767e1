// A phone's radio access technologies (RAT) and SIM slots. What the values mean is the phone's
// affair.
#ifndef SP_VELK_SIM_H
#define SP_VELK_SIM_H

#include "velk/types.h"

typedef struct RATCONFIG_OPTR_CNF {
  char optr[64];  // the operator's code
} RATCONFIG_OPTR_CNF;

typedef struct RATCONFIG_OPTRSEG_CNF {
  char optrseg[64];  // the operator's segment
} RATCONFIG_OPTRSEG_CNF;

typedef struct RATCONFIG_CURRENT_RAT_CNF {
  char rat_value[64];
} RATCONFIG_CURRENT_RAT_CNF;

typedef struct RATCONFIG_SET_RAT_REQ {
  char set_rat_value[64];
} RATCONFIG_SET_RAT_REQ;

typedef struct SIM_SETTING_CNF {
  uint32_t set_result;
} SIM_SETTING_CNF;

typedef struct MSIM_VALUE {
  char msim_value[16];
} MSIM_VALUE;

VELK_API VELK_RESULT SP_VELK_RATConfig_ReadOptr(unsigned ms_timeout, RATCONFIG_OPTR_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_RATConfig_ReadOptr_r(int handle, unsigned ms_timeout,
                                                  RATCONFIG_OPTR_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_RATConfig_ReadOptrSeg(unsigned ms_timeout, RATCONFIG_OPTRSEG_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_RATConfig_ReadOptrSeg_r(int handle, unsigned ms_timeout,
                                                     RATCONFIG_OPTRSEG_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_RATConfig_GetCurrentRat(unsigned ms_timeout,
                                                     RATCONFIG_CURRENT_RAT_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_RATConfig_GetCurrentRat_r(int handle, unsigned ms_timeout,
                                                       RATCONFIG_CURRENT_RAT_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_RATConfig_SetNewRat(unsigned ms_timeout,
                                                 const RATCONFIG_SET_RAT_REQ* req,
                                                 SIM_SETTING_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_RATConfig_SetNewRat_r(int handle, unsigned ms_timeout,
                                                   const RATCONFIG_SET_RAT_REQ* req,
                                                   SIM_SETTING_CNF* cnf);
// The setting for several SIM cards.
VELK_API VELK_RESULT SP_VELK_MSIM_GetValue(unsigned ms_timeout, MSIM_VALUE* cnf);
VELK_API VELK_RESULT SP_VELK_MSIM_GetValue_r(int handle, unsigned ms_timeout, MSIM_VALUE* cnf);
VELK_API VELK_RESULT SP_VELK_MSIM_SetValue(unsigned ms_timeout, const MSIM_VALUE* req,
                                           SIM_SETTING_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_MSIM_SetValue_r(int handle, unsigned ms_timeout, const MSIM_VALUE* req,
                                             SIM_SETTING_CNF* cnf);

// The number of slots.
VELK_API VELK_RESULT SP_VELK_GetSimCardNum(unsigned ms_timeout, uint32_t* number);
VELK_API VELK_RESULT SP_VELK_GetSimCardNum_r(int handle, unsigned ms_timeout, uint32_t* number);

typedef struct SIM_QUERY_REQ {
  uint32_t reserved;
} SIM_QUERY_REQ;

typedef struct SIM_QUERY_MDTYPE_CNF {
  uint32_t md_type;
} SIM_QUERY_MDTYPE_CNF;

typedef struct SIM_QUERY_PRJTYPE_CNF {
  uint32_t prj_type;
} SIM_QUERY_PRJTYPE_CNF;

typedef struct SIM_QUERY_MDIDXSET_CNF {
  uint32_t md_idxset;
} SIM_QUERY_MDIDXSET_CNF;

typedef struct SIM_SET_SWITCHER_REQ {
  uint32_t mode_cmd;
} SIM_SET_SWITCHER_REQ;

typedef struct SIM_SET_SWITCHER_CNF {
  uint32_t reserved;
} SIM_SET_SWITCHER_CNF;

typedef struct SIM_QUERY_SSW_CNF {
  uint32_t ssw_val;
} SIM_QUERY_SSW_CNF;

// Whether the modem is an external one.
VELK_API VELK_RESULT SP_VELK_SIM_Check_ExtMd(unsigned ms_timeout, const SIM_QUERY_REQ* req,
                                             SIM_QUERY_MDTYPE_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_SIM_Check_ExtMd_r(int handle, unsigned ms_timeout,
                                               const SIM_QUERY_REQ* req, SIM_QUERY_MDTYPE_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_SIM_Query_PrjType(unsigned ms_timeout, const SIM_QUERY_REQ* req,
                                               SIM_QUERY_PRJTYPE_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_SIM_Query_PrjType_r(int handle, unsigned ms_timeout,
                                                 const SIM_QUERY_REQ* req,
                                                 SIM_QUERY_PRJTYPE_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_SIM_Query_MdIdxSet(unsigned ms_timeout, const SIM_QUERY_REQ* req,
                                                SIM_QUERY_MDIDXSET_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_SIM_Query_MdIdxSet_r(int handle, unsigned ms_timeout,
                                                  const SIM_QUERY_REQ* req,
                                                  SIM_QUERY_MDIDXSET_CNF* cnf);
// The switch between the slots.
VELK_API VELK_RESULT SP_VELK_SIM_Set_Switcher(unsigned ms_timeout, const SIM_SET_SWITCHER_REQ* req,
                                              SIM_SET_SWITCHER_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_SIM_Set_Switcher_r(int handle, unsigned ms_timeout,
                                                const SIM_SET_SWITCHER_REQ* req,
                                                SIM_SET_SWITCHER_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_SIM_Query_SSW(unsigned ms_timeout, const SIM_QUERY_REQ* req,
                                           SIM_QUERY_SSW_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_SIM_Query_SSW_r(int handle, unsigned ms_timeout,
                                             const SIM_QUERY_REQ* req, SIM_QUERY_SSW_CNF* cnf);

#endif
