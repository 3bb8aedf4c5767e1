// The commands of the camera's calibration tool (CCT). None is exported. A handle runs one at a
// time: another gives VELK_BUSY at once.
#pragma once

#include "VelkHandle/handle_table.h"
#include "sp_velk/device.h"

// `sensor` may be null.
VELK_RESULT VELK_CCT_PreviewOnLCD_Internal(int handle, bool start, const FT_CCT_SENSOR* sensor);
VELK_RESULT VELK_CCT_SubPreviewOnLCD_Internal(int handle, bool start, const FT_CCT_SENSOR* sensor);

// VELK_PhotoFlashControl, VELK_CCT_PreviewOnLCD_Ex and VELK_CCT_SubPreviewOnLCD.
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
