// What the library knows and doesn't export.
#pragma once

#include "VelkHandle/handle_table.h"
#include "messages/ap/unexported.h"

// --- The camera's calibration tool (CCT). A handle runs one of these at a time: another gives
// VELK_BUSY at once.

// `sensor` may be null.
VELK_RESULT VELK_CCT_PreviewOnLCD_Internal(int handle, bool start, const FT_CCT_SENSOR* sensor);
VELK_RESULT VELK_CCT_SubPreviewOnLCD_Internal(int handle, bool start, const FT_CCT_SENSOR* sensor);

VELK_RESULT SP_VELK_CCT_PhotoFlashControl_r(int handle);
inline VELK_RESULT SP_VELK_CCT_PhotoFlashControl() {
  return SP_VELK_CCT_PhotoFlashControl_r(g_DefaultHandle);
}
VELK_RESULT SP_VELK_CCT_PreviewOnLCD_Ex_r(int handle, bool start);
inline VELK_RESULT SP_VELK_CCT_PreviewOnLCD_Ex(bool start) {
  return SP_VELK_CCT_PreviewOnLCD_Ex_r(g_DefaultHandle, start);
}
VELK_RESULT SP_VELK_CCT_SubPreviewOnLCD_r(int handle, bool start);
inline VELK_RESULT SP_VELK_CCT_SubPreviewOnLCD(bool start) {
  return SP_VELK_CCT_SubPreviewOnLCD_r(g_DefaultHandle, start);
}

// --- The display's gamma. A table is loaded by its size, its pieces and the finish; the order is
// the caller's affair.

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

// --- The speakers

// VELK_SUCCESS when the registers of the audio front end can be reached.
VELK_RESULT SP_VELK_Audio_GetSupportAfeRegAccess_r(int handle, unsigned ms_timeout);
inline VELK_RESULT SP_VELK_Audio_GetSupportAfeRegAccess(unsigned ms_timeout) {
  return SP_VELK_Audio_GetSupportAfeRegAccess_r(g_DefaultHandle, ms_timeout);
}
