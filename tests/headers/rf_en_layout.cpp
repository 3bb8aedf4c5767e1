// Where targets expect the members of the records that LTE and NR share.
#include "velk/rf_en.h"

static_assert(sizeof(MMRfTestCmd_EnRxTrigger_ReqParam) == 36);
static_assert(offsetof(MMRfTestCmd_EnRxTrigger_ReqParam, dl_power) == 4);
static_assert(offsetof(MMRfTestCmd_EnRxTrigger_ReqParam, verify_idx) == 12);
static_assert(offsetof(MMRfTestCmd_EnRxTrigger_ReqParam, dl_freq_khz) == 16);
static_assert(offsetof(MMRfTestCmd_EnRxTrigger_ReqParam, rx_trigger_stage) == 32);
static_assert(sizeof(MMRfTestCmd_EnRxTrigger_CnfParam) == 12);
static_assert(offsetof(MMRfTestCmd_EnRxTrigger_CnfParam, rssi_report_num) == 8);
static_assert(sizeof(NL1TSTCmd_GetTxRouteElement) == 4);
static_assert(sizeof(RfTxRoutesOfRxRoute) == 204);
