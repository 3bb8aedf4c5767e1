// Where tools that were built with older headers expect the members.
#include "velk/rf_gsm.h"

static_assert(sizeof(RfPm_Cnf) == 28);
static_assert(offsetof(RfPm_Cnf, iqOffsetValid) == 12);
static_assert(sizeof(RfAfc_Cnf) == 16);
static_assert(sizeof(AFC_SINWAVE_DETECTION_E) == 4);
