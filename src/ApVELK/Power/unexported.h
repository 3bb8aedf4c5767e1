// What the library knows and doesn't export.
//
// The settings of a BQ27500 fuel gauge. After a refusal the record's Drv_Status is 0, and the rest
// as it was.
#pragma once

#include "VelkHandle/handle_table.h"
#include "messages/ap/unexported.h"

VELK_RESULT SP_VELK_Battery_Read_FW_INFO_r(int handle, unsigned ms_timeout,
                                           const WM_BAT_FW_READ_REQ* req, WM_BAT_FW_READ_CNF* cnf);
inline VELK_RESULT SP_VELK_Battery_Read_FW_INFO(unsigned ms_timeout, const WM_BAT_FW_READ_REQ* req,
                                                WM_BAT_FW_READ_CNF* cnf) {
  return SP_VELK_Battery_Read_FW_INFO_r(g_DefaultHandle, ms_timeout, req, cnf);
}
VELK_RESULT SP_VELK_Battery_Read_SOC_r(int handle, unsigned ms_timeout,
                                       const WM_BAT_SOC_READ_REQ* req, WM_BAT_SOC_READ_CNF* cnf);
inline VELK_RESULT SP_VELK_Battery_Read_SOC(unsigned ms_timeout, const WM_BAT_SOC_READ_REQ* req,
                                            WM_BAT_SOC_READ_CNF* cnf) {
  return SP_VELK_Battery_Read_SOC_r(g_DefaultHandle, ms_timeout, req, cnf);
}
VELK_RESULT SP_VELK_Battery_Write_SOC_r(int handle, unsigned ms_timeout,
                                        const WM_BAT_SOC_WRITE_REQ* req, WM_BAT_SOC_WRITE_CNF* cnf);
inline VELK_RESULT SP_VELK_Battery_Write_SOC(unsigned ms_timeout, const WM_BAT_SOC_WRITE_REQ* req,
                                             WM_BAT_SOC_WRITE_CNF* cnf) {
  return SP_VELK_Battery_Write_SOC_r(g_DefaultHandle, ms_timeout, req, cnf);
}
VELK_RESULT SP_VELK_Battery_Enable_IT_r(int handle, unsigned ms_timeout);
inline VELK_RESULT SP_VELK_Battery_Enable_IT(unsigned ms_timeout) {
  return SP_VELK_Battery_Enable_IT_r(g_DefaultHandle, ms_timeout);
}
