// Where tools that were built with older headers expect the members.
#include "velk/nvram_records.h"

static_assert(sizeof(IMEISV_struct_T) == 18);
static_assert(sizeof(port_setting_struct) == 36);
static_assert(offsetof(port_setting_struct, High_Speed_SIM_Enabled) == 12);
static_assert(offsetof(port_setting_struct, cti_baudrate) == 16);
static_assert(offsetof(port_setting_struct, tst_baudrate_l1) == 24);
static_assert(offsetof(port_setting_struct, tst_port_dsp) == 30);
static_assert(sizeof(l1cal_rampTable_T_Ex) == 1080);
static_assert(sizeof(l1cal_rampTable_T_Ex2) == 680);
static_assert(sizeof(ul1cal_tempdacData_T) == 16);
static_assert(sizeof(ul1cal_pathlossData_T) == 720);
static_assert(sizeof(ul1cal_txdacData_T) == 1188);
