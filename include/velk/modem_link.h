// The link to the modem below its requests: which of a target's modems it leads to, what carries
// it, virtual channels, relays, ports and the modem's log.
#ifndef VELK_MODEM_LINK_H
#define VELK_MODEM_LINK_H

#include "velk/connect.h"

// Gets what arrives on a virtual channel, on the thread of the handle's callbacks.
typedef void (*VELK_VCReceiveHandler)(const unsigned char* data, unsigned int length,
                                      void* argument);

// Connects the handle to another of its target's modems. The first two forms speak TST to it. The
// traces may be null. VELK_NOT_IMPLEMENTED when the tool's query callback knows of no second modem
// to talk to. Modems are numbered from 0 to 8. The port closes for a moment: a request of another
// thread, also one to the application processor, may lose its answer and time out.
VELK_API VELK_RESULT VELK_SwitchCurrentModem(unsigned ms_timeout, unsigned md_index);
VELK_API VELK_RESULT VELK_SwitchCurrentModem_r(int handle, unsigned ms_timeout, unsigned md_index);
VELK_API VELK_RESULT VELK_SwitchCurrentModemEx(unsigned ms_timeout, unsigned md_index,
                                               VELK_MODEM_SRV protocol, VELK_MODEM_CH channel_type,
                                               const VELK_MODE_TRACE_PARA_T* mode_trace,
                                               const VELK_COMM_TRACE_PARA_T* port_trace);
VELK_API VELK_RESULT VELK_SwitchCurrentModemEx_r(int handle, unsigned ms_timeout, unsigned md_index,
                                                 VELK_MODEM_SRV protocol,
                                                 VELK_MODEM_CH channel_type,
                                                 const VELK_MODE_TRACE_PARA_T* mode_trace,
                                                 const VELK_COMM_TRACE_PARA_T* port_trace);
VELK_API VELK_RESULT VELK_QueryCurrentModem(unsigned* md_index);
VELK_API VELK_RESULT VELK_QueryCurrentModem_r(int handle, unsigned* md_index);
VELK_API VELK_RESULT VELK_QueryCurrentModemEx(unsigned* md_index, unsigned* unused1,
                                              unsigned* unused2);
VELK_API VELK_RESULT VELK_QueryCurrentModemEx_r(int handle, unsigned* md_index, unsigned* unused1,
                                                unsigned* unused2);

// Which modem, and which software of it, requests, databases and the next switch are about. The
// target learns nothing of it, and a connect goes by the tool's query callback again.
VELK_API VELK_RESULT VELK_SetInfo4SwitchModemType(unsigned md_index, unsigned mdtype_index,
                                                  unsigned unused);
VELK_API VELK_RESULT VELK_SetInfo4SwitchModemType_r(int handle, unsigned md_index,
                                                    unsigned mdtype_index, unsigned unused);
VELK_API VELK_RESULT VELK_GetInfo4SwitchModemType_r(int handle, unsigned unused, unsigned* md_index,
                                                    unsigned* mdtype_index);

// The generation of the modem's traces on a TST link, but only for what the log says: they are read
// in their 2G form either way. It can be set before a connect and while that waits for the modem;
// VELK_COMMUNICATION_ERROR afterwards.
VELK_API VELK_RESULT VELK_SetTstMsgFormat(VELK_TST_MSG_FORMAT format);
VELK_API VELK_RESULT VELK_SetTstMsgFormat_r(int handle, VELK_TST_MSG_FORMAT format);

// The port of the last connect, and its kind; without a connection that is USB.
VELK_API VELK_RESULT VELK_QueryConnectionMedia(unsigned* is_usb, unsigned* com_port);
VELK_API VELK_RESULT VELK_QueryConnectionMedia_r(int handle, unsigned* is_usb, unsigned* com_port);
VELK_API VELK_RESULT VELK_QueryConnectionMedia_Ex_r(int handle, VELK_IO_CHANNEL_TYPE* kind,
                                                    VELK_COMPORT_INFO* port);
// A VELK_MODEM_SRV and a VELK_MODEM_CH.
VELK_API VELK_RESULT VELK_QueryConnectionInfo(unsigned* protocol, unsigned* channel_type);
VELK_API VELK_RESULT VELK_QueryConnectionInfo_r(int handle, unsigned* protocol,
                                                unsigned* channel_type);
// How much the modem has sent since the connect. The first form stops at UINT32_MAX.
VELK_API VELK_RESULT VELK_GetReadBytes(uint32_t* bytes);
VELK_API VELK_RESULT VELK_GetReadBytes_r(int handle, uint32_t* bytes);
VELK_API VELK_RESULT VELK_GetReadBytesEx(uint64_t* bytes);
VELK_API VELK_RESULT VELK_GetReadBytesEx_r(int handle, uint64_t* bytes);

// Compresses what is sent through a tunnel. It stays on for the handle's next phone, until the
// handle is given back.
VELK_API VELK_RESULT VELK_EnableLocalFrameCompression(bool enabled);
VELK_API VELK_RESULT VELK_EnableLocalFrameCompression_r(int handle, bool enabled);

// The virtual channels of a tunnel, one for each modem: 0 to 8, of which the last can only send.
// Sending fails without a tunnel. A handler replaces the one before, even that of the library.
VELK_API VELK_RESULT VELK_VC_SendData_r(int handle, int channel, const char* buffer,
                                        unsigned length);
VELK_API VELK_RESULT VELK_VC_RegisterReceiveHandler_r(int handle, int channel,
                                                      VELK_VCReceiveHandler handler,
                                                      void* argument);

// Relays the traffic of an open connection to a tool in another process, which finds it by the name
// and may send to the target too: docs/relay.md.
VELK_API VELK_RESULT VELK_COMM_CreateRelayChannel_r(int handle, const char* name);
VELK_API VELK_RESULT VELK_COMM_CloseRelayChannel_r(int handle, const char* name);

// Wait for a port that wasn't there before and can be opened (sp_velk/ports.h says how to watch for
// many). They set `p_scanstop` to 0; only SCAN_STOP, written there by another thread, ends the wait
// with VELK_USB_ENUMERATION_STOPPED. The prefix has no effect. A filter lists the beginnings of
// hardware ids, separated by blanks: "VID_1234&PID_5678 VID_4321".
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
