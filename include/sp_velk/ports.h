// Which serial ports there are, and on which one a phone turns up.
#ifndef SP_VELK_PORTS_H
#define SP_VELK_PORTS_H

#include "velk/types.h"

typedef enum COM_ENUM_RESULT VELK_ENUM {
  COM_ENUM_DONE = 0,
  COM_ENUM_BAD_ARGUMENTS = 1,
  COM_ENUM_NO_PORT = 2,
  COM_ENUM_TOO_SMALL = 3,  // the array; the count says what is needed
} COM_ENUM_RESULT;

// The numbers of all ports, in ascending order. *count is the capacity of `ports` on entry, at
// least 1. A machine without ports gives COM_ENUM_DONE and a count of 0.
VELK_API COM_ENUM_RESULT SP_VELK_ComPortEnumerate(uint16_t* ports, uint16_t* count);

// These wait for a port that wasn't there when the call began, or that has gone and come back. So a
// loop over them misses phones that come between two calls, or together with another: list all
// ports again and again instead (GetCurrentCOMPortInfoWithFilter in burnkit/ports.h).
// `scanstop` may be null. They clear it; SCAN_STOP, written there by another thread, ends them with
// VELK_USB_ENUMERATION_STOPPED. `hw_id` gets the port's hardware id ("USB\VID_1234&PID_5678…"), as
// far as there is room, and is empty after a failure.

// VELK_FAILED when the time is over.
VELK_API VELK_RESULT SP_VELK_GetDynamicUSBComPort(unsigned ms_scan_time_out, uint16_t* com_port,
                                                  int* scanstop);
VELK_API VELK_RESULT SP_VELK_GetDynamicUSBComPort_r(int handle, unsigned ms_scan_time_out,
                                                    uint16_t* com_port, int* scanstop);
VELK_API VELK_RESULT SP_VELK_GetDynamicUSBComPortEx_r(int handle, unsigned ms_scan_time_out,
                                                      uint16_t* com_port, int* scanstop,
                                                      char* hw_id, int hw_id_size);
// Also waits until the port can be opened: VELK_TIMEOUT when there is no new port, VELK_FAILED when
// it never opens. `filter` has beginnings of the ids that are meant, separated by blanks and in any
// letter case: "VID_1234&PID_5678 VID_ABCD".
VELK_API VELK_RESULT SP_VELK_GetDynamicUSBComPortExWithFilter(unsigned ms_scan_time_out,
                                                              uint16_t* com_port, int* scanstop,
                                                              char* hw_id, int hw_id_size,
                                                              const char* filter);
VELK_API VELK_RESULT SP_VELK_GetDynamicUSBComPortExWithFilter_r(int handle,
                                                                unsigned ms_scan_time_out,
                                                                uint16_t* com_port, int* scanstop,
                                                                char* hw_id, int hw_id_size,
                                                                const char* filter);

#endif
