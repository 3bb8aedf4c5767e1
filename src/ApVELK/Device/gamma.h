// Calibrates the display's gamma. None of these is exported. A table is loaded by its size, its
// pieces and the finish; the order is the caller's affair.
#pragma once

#include "VelkHandle/handle_table.h"
#include "sp_velk/device.h"

VELK_RESULT SP_VELK_GAMMA_PQ_ONOFF_r(int handle, unsigned ms_timeout,
                                     const GAMMA_PQ_ONOFF_REQ* req);
inline VELK_RESULT SP_VELK_GAMMA_PQ_ONOFF(unsigned ms_timeout, const GAMMA_PQ_ONOFF_REQ* req) {
  return SP_VELK_GAMMA_PQ_ONOFF_r(g_DefaultHandle, ms_timeout, req);
}
VELK_RESULT SP_VELK_GAMMA_SET_DISP_PATTERN_r(int handle, unsigned ms_timeout,
                                             const GAMMA_PATTERN_REQ* req);
inline VELK_RESULT SP_VELK_GAMMA_SET_DISP_PATTERN(unsigned ms_timeout,
                                                  const GAMMA_PATTERN_REQ* req) {
  return SP_VELK_GAMMA_SET_DISP_PATTERN_r(g_DefaultHandle, ms_timeout, req);
}
VELK_RESULT SP_VELK_GAMMA_SET_LUT_SIZE_r(int handle, unsigned ms_timeout,
                                         const GAMMA_LUT_SIZE_REQ* req);
inline VELK_RESULT SP_VELK_GAMMA_SET_LUT_SIZE(unsigned ms_timeout, const GAMMA_LUT_SIZE_REQ* req) {
  return SP_VELK_GAMMA_SET_LUT_SIZE_r(g_DefaultHandle, ms_timeout, req);
}
VELK_RESULT SP_VELK_GAMMA_WRITE_LUT_r(int handle, unsigned ms_timeout, const GAMMA_LUT_REQ* req);
inline VELK_RESULT SP_VELK_GAMMA_WRITE_LUT(unsigned ms_timeout, const GAMMA_LUT_REQ* req) {
  return SP_VELK_GAMMA_WRITE_LUT_r(g_DefaultHandle, ms_timeout, req);
}
VELK_RESULT SP_VELK_GAMMA_WRITE_LUT_FINISH_r(int handle, unsigned ms_timeout,
                                             const GAMMA_LUT_FINISH_REQ* req);
inline VELK_RESULT SP_VELK_GAMMA_WRITE_LUT_FINISH(unsigned ms_timeout,
                                                  const GAMMA_LUT_FINISH_REQ* req) {
  return SP_VELK_GAMMA_WRITE_LUT_FINISH_r(g_DefaultHandle, ms_timeout, req);
}
VELK_RESULT SP_VELK_GAMMA_WRITE_GAIN_r(int handle, unsigned ms_timeout, const GAMMA_GAIN_REQ* req);
inline VELK_RESULT SP_VELK_GAMMA_WRITE_GAIN(unsigned ms_timeout, const GAMMA_GAIN_REQ* req) {
  return SP_VELK_GAMMA_WRITE_GAIN_r(g_DefaultHandle, ms_timeout, req);
}
VELK_RESULT SP_VELK_GAMMA_READ_CHECKSUM_r(int handle, unsigned ms_timeout, GAMMA_CHECKSUM_CNF* cnf);
inline VELK_RESULT SP_VELK_GAMMA_READ_CHECKSUM(unsigned ms_timeout, GAMMA_CHECKSUM_CNF* cnf) {
  return SP_VELK_GAMMA_READ_CHECKSUM_r(g_DefaultHandle, ms_timeout, cnf);
}
