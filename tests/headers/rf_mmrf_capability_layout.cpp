#include "velk/mmrf/capability.h"

static_assert(sizeof(MMRfTestCmdRfCapabilityReq) == 8);
static_assert(offsetof(MMRfTestCmdRfCapabilityReq, calibrationItemsSize) == 4);
static_assert(sizeof(MMRfCalibrationItems) == 440);
static_assert(offsetof(MMRfCalibrationItems, support_en_dynamic_query_cfg_v8) == 260);
static_assert(offsetof(MMRfCalibrationItems, support_split_band_info) == 288);
static_assert(offsetof(MMRfCalibrationItems, support_dynamic_query_bimap) == 344);
static_assert(sizeof(MMRfTestCmdRfCapabilityCnf) == 452);
static_assert(offsetof(MMRfTestCmdRfCapabilityCnf, sizeFlags) == 4);
static_assert(offsetof(MMRfTestCmdRfCapabilityCnf, capabilityItems) == 8);
static_assert(offsetof(MMRfTestCmdRfCapabilityCnf, calibrationItems) == 12);
