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
// to talk to.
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

// Which modem, and which software of it, the next connect and the databases are about. The target
// learns nothing of it.
VELK_API VELK_RESULT VELK_SetInfo4SwitchModemType(unsigned md_index, unsigned mdtype_index,
                                                  unsigned unused);
VELK_API VELK_RESULT VELK_SetInfo4SwitchModemType_r(int handle, unsigned md_index,
                                                    unsigned mdtype_index, unsigned unused);
VELK_API VELK_RESULT VELK_GetInfo4SwitchModemType_r(int handle, unsigned unused, unsigned* md_index,
                                                    unsigned* mdtype_index);

// The generation of the modem's traces on a TST link. It can be set before a connect and while that
// waits for the modem; VELK_COMMUNICATION_ERROR afterwards.
VELK_API VELK_RESULT VELK_SetTstMsgFormat(VELK_TST_MSG_FORMAT format);
VELK_API VELK_RESULT VELK_SetTstMsgFormat_r(int handle, VELK_TST_MSG_FORMAT format);

// The port of the last connect, and its kind; without a connection that is USB.
VELK_API VELK_RESULT VELK_QueryConnectionMedia(unsigned* is_usb, unsigned* com_port);
VELK_API VELK_RESULT VELK_QueryConnectionMedia_r(int handle, unsigned* is_usb, unsigned* com_port);
VELK_API VELK_RESULT VELK_QueryConnectionMedia_Ex_r(int handle, VELK_IO_CHANNEL_TYPE* kind,
                                                    VELK_COMPORT_INFO* port);
VELK_API VELK_RESULT VELK_QueryConnectionInfo(unsigned* protocol, unsigned* channel_type);
VELK_API VELK_RESULT VELK_QueryConnectionInfo_r(int handle, unsigned* protocol,
                                                unsigned* channel_type);
// How much the modem has sent since the connect. The first form stops at UINT32_MAX.
VELK_API VELK_RESULT VELK_GetReadBytes(uint32_t* bytes);
VELK_API VELK_RESULT VELK_GetReadBytes_r(int handle, uint32_t* bytes);
VELK_API VELK_RESULT VELK_GetReadBytesEx(uint64_t* bytes);
VELK_API VELK_RESULT VELK_GetReadBytesEx_r(int handle, uint64_t* bytes);

// Compresses what is sent through a tunnel.
VELK_API VELK_RESULT VELK_EnableLocalFrameCompression(bool enabled);
VELK_API VELK_RESULT VELK_EnableLocalFrameCompression_r(int handle, bool enabled);

#endif
