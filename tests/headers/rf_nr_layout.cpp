// Where targets expect the members of what the NR radio is sent, and answers.
#include "velk/rf_nr.h"

static_assert(sizeof(NRfTestCmd_StartPuschTxCaV7) == 96);
static_assert(offsetof(NRfTestCmd_StartPuschTxCaV7, puschTxInput) == 4);
static_assert(offsetof(NRfTestCmd_StartPuschTxCaV7, puschTxInput.normalPuschTxReq.carrier) == 8);
static_assert(sizeof(NRfPuschCarrierV7) == 44);
static_assert(offsetof(NRfPuschCarrierV7, txScs) == 20);
static_assert(offsetof(NRfTestCmd_StartPuschTxCaV7, puschTxInput.forcePuschTxReq.txScs) == 24);
static_assert(offsetof(NRfTestCmd_StartPuschTxCaV7, puschTxInput.sfftPuschTxReq.txScs) == 24);

static_assert(sizeof(NRfTestCmd_StartPuschMultiClusterTxCa_ReqParam) == 104);
static_assert(offsetof(NRfTestCmd_StartPuschMultiClusterTxCa_ReqParam, puschTxInput) == 4);
static_assert(sizeof(NRfPuschMcCarrier) == 48);
static_assert(offsetof(NRfPuschMcCarrier, txScs) == 20);
static_assert(offsetof(NRfNormalPuschMcTx, carrier) == 4);
static_assert(offsetof(NRfForcePuschMcTx, txScs) == 20);

static_assert(sizeof(NRfTestCmd_GetDlFreqV7) == 12);
static_assert(sizeof(NRfTestResult_GetDlFreqV7) == 8);
static_assert(sizeof(NRfTestCmd_TRX_Updt_ReqParam) == 12);
static_assert(offsetof(NRfTestCmd_TRX_Updt_ReqParam, updtInput) == 2);
