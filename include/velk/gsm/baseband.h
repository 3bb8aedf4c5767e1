// Trims, offsets and biases of the GSM transmitter's baseband. Each configuration adds to the one
// before it.
#ifndef VELK_GSM_BASEBAND_H
#define VELK_GSM_BASEBAND_H

#include "velk/gsm/types.h"

typedef struct RfSetBBTXCfg_Req {
  int8_t TxTrimI;
  int8_t TxTrimQ;
  int8_t TxOffsetI;
  int8_t TxOffsetQ;
} RfSetBBTXCfg_Req;

typedef struct RfBBTXCfg2 {
  int8_t TxTrimI;
  int8_t TxTrimQ;
  int8_t TxOffsetI;
  int8_t TxOffsetQ;
  int8_t TxCalbias;
  int8_t TxIQSwap;
  int8_t TxCMV;
  int8_t TxGain;
  int8_t TxCalrcsel;
} RfBBTXCfg2;

typedef struct RfBBTXCfg3 {
  int8_t TxTrimI;
  int8_t TxTrimQ;
  int8_t TxOffsetI;
  int8_t TxOffsetQ;
  int8_t TxCalbias;
  int8_t TxIQSwap;
  int8_t TxCMV;
  int8_t TxGain;
  int8_t TxCalrcsel;
  int8_t TxPhasesel;
} RfBBTXCfg3;

// Also of the configurations 5 and 6.
typedef struct RfBBTXCfg4 {
  int8_t TxTrimI;
  int8_t TxTrimQ;
  int8_t TxOffsetI;
  int8_t TxOffsetQ;
  int8_t TxCalbias;
  int8_t TxIQSwap;
  int8_t TxCMV;
  int8_t TxGain;
  int8_t TxCalrcsel;
  int8_t TxPhasesel;
  int8_t TxCoarseI;
  int8_t TxCoarseQ;
} RfBBTXCfg4;

VELK_API VELK_RESULT VELK_Rf_SetBBTXCfg(const RfSetBBTXCfg_Req* req, VELK_RfOkCallback callback,
                                        int16_t* token, void* user);
VELK_API VELK_RESULT VELK_Rf_SetBBTXCfg_r(int handle, const RfSetBBTXCfg_Req* req,
                                          VELK_RfOkCallback callback, int16_t* token, void* user);
VELK_API VELK_RESULT VELK_Rf_SetBBTXCfg_Ex(unsigned ms_timeout, const RfSetBBTXCfg_Req* req);
VELK_API VELK_RESULT VELK_Rf_SetBBTXCfg_Ex_r(int handle, unsigned ms_timeout,
                                             const RfSetBBTXCfg_Req* req);

// `cnf` gets what the target has taken; it may be null.
VELK_API VELK_RESULT VELK_Rf_SetBBTxCfg2(unsigned ms_timeout, const RfBBTXCfg2* req,
                                         RfBBTXCfg2* cnf);
VELK_API VELK_RESULT VELK_Rf_SetBBTxCfg2_r(int handle, unsigned ms_timeout, const RfBBTXCfg2* req,
                                           RfBBTXCfg2* cnf);
VELK_API VELK_RESULT VELK_Rf_SetBBTxCfg3(unsigned ms_timeout, const RfBBTXCfg3* req,
                                         RfBBTXCfg3* cnf);
VELK_API VELK_RESULT VELK_Rf_SetBBTxCfg3_r(int handle, unsigned ms_timeout, const RfBBTXCfg3* req,
                                           RfBBTXCfg3* cnf);
VELK_API VELK_RESULT VELK_Rf_SetBBTxCfg4(unsigned ms_timeout, const RfBBTXCfg4* req,
                                         RfBBTXCfg4* cnf);
VELK_API VELK_RESULT VELK_Rf_SetBBTxCfg4_r(int handle, unsigned ms_timeout, const RfBBTXCfg4* req,
                                           RfBBTXCfg4* cnf);
VELK_API VELK_RESULT VELK_Rf_SetBBTxCfg5(unsigned ms_timeout, const RfBBTXCfg4* req,
                                         RfBBTXCfg4* cnf);
VELK_API VELK_RESULT VELK_Rf_SetBBTxCfg5_r(int handle, unsigned ms_timeout, const RfBBTXCfg4* req,
                                           RfBBTXCfg4* cnf);
VELK_API VELK_RESULT VELK_Rf_SetBBTxCfg6(unsigned ms_timeout, const RfBBTXCfg4* req,
                                         RfBBTXCfg4* cnf);
VELK_API VELK_RESULT VELK_Rf_SetBBTxCfg6_r(int handle, unsigned ms_timeout, const RfBBTXCfg4* req,
                                           RfBBTXCfg4* cnf);

VELK_API VELK_RESULT VELK_Rf_GetBBTxCfg2(unsigned ms_timeout, RfBBTXCfg2* cnf);
VELK_API VELK_RESULT VELK_Rf_GetBBTxCfg2_r(int handle, unsigned ms_timeout, RfBBTXCfg2* cnf);
VELK_API VELK_RESULT VELK_Rf_GetBBTxCfg3(unsigned ms_timeout, RfBBTXCfg3* cnf);
VELK_API VELK_RESULT VELK_Rf_GetBBTxCfg3_r(int handle, unsigned ms_timeout, RfBBTXCfg3* cnf);
VELK_API VELK_RESULT VELK_Rf_GetBBTxCfg4(unsigned ms_timeout, RfBBTXCfg4* cnf);
VELK_API VELK_RESULT VELK_Rf_GetBBTxCfg4_r(int handle, unsigned ms_timeout, RfBBTXCfg4* cnf);
VELK_API VELK_RESULT VELK_Rf_GetBBTxCfg5(unsigned ms_timeout, RfBBTXCfg4* cnf);
VELK_API VELK_RESULT VELK_Rf_GetBBTxCfg5_r(int handle, unsigned ms_timeout, RfBBTXCfg4* cnf);
VELK_API VELK_RESULT VELK_Rf_GetBBTxCfg6(unsigned ms_timeout, RfBBTXCfg4* cnf);
VELK_API VELK_RESULT VELK_Rf_GetBBTxCfg6_r(int handle, unsigned ms_timeout, RfBBTXCfg4* cnf);

// The target finds the settings by itself.
VELK_API VELK_RESULT VELK_Rf_BBTXAutoCal(unsigned ms_timeout);
VELK_API VELK_RESULT VELK_Rf_BBTXAutoCal_r(int handle, unsigned ms_timeout);

#endif
