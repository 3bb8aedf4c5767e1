// Where callers of the application-processor API expect the members.
#include "sp_velk/connect.h"
#include "sp_velk/version.h"

static_assert(offsetof(WM_VELK_ConnectInVELK_Req, flowctrl) == 48);
static_assert(offsetof(WM_VELK_ConnectInVELK_Req, ms_connect_timeout) == 52);
static_assert(offsetof(VELK_DISCONN_REQ, type) == 4 && offsetof(VELK_DISCONN_REQ, delay) == 8);
static_assert(sizeof(VerInfo_V2_Cnf) == 517 && offsetof(VerInfo_V2_Cnf, SW_VER) == 260);
static_assert(sizeof(VerInfo_V2_Ex_Cnf) == 1029 && offsetof(VerInfo_V2_Ex_Cnf, SW_VER) == 516);
static_assert(sizeof(ChipInfo_Cnf) == 257);
