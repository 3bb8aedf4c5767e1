#include "velk/mmrf/self_cal.h"

static_assert(sizeof(MMRfTestResultStartRfSelfKCnf) == 6);
static_assert(sizeof(MMRfTestCmdGetRfSelfKCnf) == 16390);
static_assert(offsetof(MMRfTestCmdGetRfSelfKCnf, data) == 6);
static_assert(offsetof(MMRfTestCmdSetRfSelfKReq, data) == 6);
static_assert(sizeof(MMRfTestCmdGetRfSelfKStrCnf) == 4100);
static_assert(sizeof(MMRfTestResultGetRfSelfKDbgInfo) == 8196);
static_assert(sizeof(MMRfTestCmdStartRfSelfKReqV2) == 6);
static_assert(sizeof(MMRfTestResultStartRfSelfKCnfV2) == 1032);
static_assert(offsetof(MMRfTestResultStartRfSelfKCnfV2, items) == 8);
static_assert(offsetof(MMRfTestResultStartRfSelfKCnfV2, items.item_size) == 520);
static_assert(sizeof(MMRfTestCmdGetRfSelfKReqV2) == 38);
static_assert(sizeof(MMRfTestCmdGetRfSelfKCnfV2) == 61544);
static_assert(offsetof(MMRfTestCmdGetRfSelfKCnfV2, item_size) == 40);
static_assert(offsetof(MMRfTestCmdGetRfSelfKCnfV2, mem_offset) == 72);
static_assert(offsetof(MMRfTestCmdGetRfSelfKCnfV2, data_buffer) == 104);
static_assert(sizeof(MMRfTestCmdSetRfSelfKReqV2) == 61542);
static_assert(offsetof(MMRfTestCmdSetRfSelfKReqV2, item_size) == 38);
static_assert(offsetof(MMRfTestCmdSetRfSelfKReqV2, mem_offset) == 70);
static_assert(offsetof(MMRfTestCmdSetRfSelfKReqV2, data_buffer) == 102);
static_assert(sizeof(MMRfTestResultSetRfSelfKCnfV2) == 40);
static_assert(sizeof(MMRfTestCmdGetRfSelfKStrCnfV2) == 16392);
static_assert(sizeof(MMRfTestResultGetRfSelfKDbgInfoCnfV2) == 16392);
