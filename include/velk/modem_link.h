// The link to the modem below its requests: virtual channels, relays, ports and the modem's log.
#ifndef VELK_MODEM_LINK_H
#define VELK_MODEM_LINK_H

#include "velk/types.h"

// Gets what arrives on a virtual channel, on the thread of the handle's callbacks.
typedef void (*VELK_VCReceiveHandler)(const unsigned char* data, unsigned int length,
                                      void* argument);

// The virtual channels of a tunnel, one for each modem: 0 to 8, of which the last can only send.
// Sending fails without a tunnel. A handler replaces the one before, even that of the library.
VELK_API VELK_RESULT VELK_VC_SendData_r(int handle, int channel, const char* buffer,
                                        unsigned length);
VELK_API VELK_RESULT VELK_VC_RegisterReceiveHandler_r(int handle, int channel,
                                                      VELK_VCReceiveHandler handler,
                                                      void* argument);

// Relays the traffic of an open connection to a tool in another process, which finds it by the name
// and may send to the target too.
VELK_API VELK_RESULT VELK_COMM_CreateRelayChannel_r(int handle, const char* name);
VELK_API VELK_RESULT VELK_COMM_CloseRelayChannel_r(int handle, const char* name);

// Wait for a port that wasn't there before and can be opened. SCAN_STOP in `p_scanstop`, written by
// another thread, ends the wait with VELK_USB_ENUMERATION_STOPPED. The prefix has no effect. A
// filter lists the beginnings of hardware ids, separated by blanks: "VID_1234&PID_5678 VID_4321".
VELK_API VELK_RESULT VELK_GetDynamicUSBComPort(unsigned ms_scan_time_out, uint16_t* com_port,
                                               int* p_scanstop);
VELK_API VELK_RESULT VELK_GetDynamicUSBComPort_r(int handle, unsigned ms_scan_time_out,
                                                 uint16_t* com_port, int* p_scanstop);
VELK_API VELK_RESULT VELK_GetDynamicUSBComPortWithPrefix(unsigned ms_scan_time_out,
                                                         uint16_t* com_port, int* p_scanstop,
                                                         const char* prefix);
VELK_API VELK_RESULT VELK_GetDynamicUSBComPortWithPrefix_r(int handle, unsigned ms_scan_time_out,
                                                           uint16_t* com_port, int* p_scanstop,
                                                           const char* prefix);
VELK_API VELK_RESULT VELK_GetDynamicUSBComPortEx(unsigned ms_scan_time_out, uint16_t* com_port,
                                                 int* p_scanstop, char* hw_id, int hw_id_size);
VELK_API VELK_RESULT VELK_GetDynamicUSBComPortEx_r(int handle, unsigned ms_scan_time_out,
                                                   uint16_t* com_port, int* p_scanstop, char* hw_id,
                                                   int hw_id_size);
VELK_API VELK_RESULT VELK_GetDynamicUSBComPortExWithFilter(unsigned ms_scan_time_out,
                                                           uint16_t* com_port, int* p_scanstop,
                                                           char* hw_id, int hw_id_size,
                                                           const char* filter);
VELK_API VELK_RESULT VELK_GetDynamicUSBComPortExWithFilter_r(int handle, unsigned ms_scan_time_out,
                                                             uint16_t* com_port, int* p_scanstop,
                                                             char* hw_id, int hw_id_size,
                                                             const char* filter);

// Ports that a user's serial I/O library ("QbtCommIODLL") reaches over the network. They succeed
// also without the library; the trace tells.
VELK_API VELK_RESULT VELK_SetIpComPortMap(int com_port, const char* address, int number);
VELK_API VELK_RESULT VELK_ClearIpComPortMap(void);

// What the modem writes into its log is chosen by a filter file. VELK_MDLOGGING_SET_FILTER_FAILED
// when the file is none; the modem doesn't confirm it.
VELK_API VELK_RESULT VELK_MDLogging_SetFilterToTarget(const char* path);
VELK_API VELK_RESULT VELK_MDLogging_SetFilterToTarget_r(int handle, const char* path);
VELK_API VELK_RESULT VELK_MDLogging_SetFilterToTarget_Unicode(const wchar_t* path);
VELK_API VELK_RESULT VELK_MDLogging_SetFilterToTarget_Unicode_r(int handle, const wchar_t* path);

// These two load the modem's NVRAM database first, unless one is loaded. The default filter becomes
// the file "trawlix_filter_velk.bin" in the folder; null stands for the current one.
VELK_API VELK_RESULT VELK_MDLogging_GetVelkDefaultFilterFile_r(int handle,
                                                               const char* database_path,
                                                               const char* folder);
VELK_API VELK_RESULT VELK_MDLogging_GetVelkDefaultFilterFile_rW(int handle,
                                                                const wchar_t* database_path,
                                                                const char* folder);
// Copies the modem's memory into a file, over a DHL connection.
VELK_API VELK_RESULT VELK_MDlogging_GetMemoryDumpFile_r(int handle, const char* database_path,
                                                        const char* dump_path);
VELK_API VELK_RESULT VELK_MDlogging_GetMemoryDumpFile_rW(int handle, const wchar_t* database_path,
                                                         const wchar_t* dump_path);

#endif
