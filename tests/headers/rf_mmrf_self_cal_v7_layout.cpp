#include "velk/mmrf/self_cal_v7.h"

static_assert(sizeof(MMRfTestCmdStartRfSelfKReqV7) == 2);
static_assert(sizeof(MMRfTestResultStartRfSelfKCnfV7) == 4);
static_assert(offsetof(MMRfTestResultStartRfSelfKCnfV7, status) == 2);
static_assert(sizeof(MMRfTestCmdRfSelfKDataStringInfo_T) == 68);
static_assert(sizeof(MMRfTestCmdGetRfSelfKStrCnfV7) == 65282);
static_assert(offsetof(MMRfTestCmdGetRfSelfKStrCnfV7, items) == 2);
static_assert(sizeof(MMRfTestResultGetRfSelfKDbgInfoCnfV7) == 32770);
static_assert(offsetof(MMRfTestResultGetRfSelfKDbgInfoCnfV7, data) == 2);
static_assert(sizeof(MMRfTestCmdGetRfSelfKReqV7) == 2);
static_assert(sizeof(MMRfTestCmdSetRfSelfKReqV7) == 61444);
static_assert(offsetof(MMRfTestCmdSetRfSelfKReqV7, item_size) == 2);
static_assert(offsetof(MMRfTestCmdSetRfSelfKReqV7, data) == 4);
