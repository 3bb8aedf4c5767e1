// Connecting a handle to a modem, and what the modem says about itself.
#ifndef VELK_CONNECT_H
#define VELK_CONNECT_H

#include "velk/types.h"

typedef enum VELK_IO_CHANNEL_TYPE VELK_ENUM {
  VELK_IO_CHANNEL_SERIAL = 0,
  VELK_IO_CHANNEL_USB = 1,
  VELK_IO_CHANNEL_SHARED_MEMORY = 2,    // to a modem simulator on this host
  VELK_IO_CHANNEL_SWITCH_PROTOCOL = 3,  // speak ETS through the tunnel that is open
} VELK_IO_CHANNEL_TYPE;

// How the modem is spoken to, and over what kind of channel.
typedef enum VELK_MODEM_SRV VELK_ENUM {
  VELK_MODEM_SRV_TST = 1,  // as is 0
  VELK_MODEM_SRV_DHL = 2,  // its answers carry no checksum: what the cable spoils may go unseen
  VELK_MODEM_SRV_ETS = 3,
  VELK_MODEM_SRV_MIPC = 4,
} VELK_MODEM_SRV;

typedef enum VELK_MODEM_CH VELK_ENUM {
  VELK_MODEM_CH_NATIVE = 1,  // as is 0
  VELK_MODEM_CH_TUNNEL = 2,
  VELK_MODEM_CH_TUNNEL_NO_CHECKSUM = 3,
  VELK_MODEM_CH_NATIVE_ETS = 4,
} VELK_MODEM_CH;

// The modem's trace while it is in test mode.
typedef struct VELK_MODE_TRACE_PARA_T {
  uint32_t mode;            // 0 general, 1 relay to a logging tool, 2 dump into a file
  uint32_t md_index;        // from 0
  const char* dump_folder;  // needed for mode 2
} VELK_MODE_TRACE_PARA_T;

// A copy of all bytes on the port.
typedef struct VELK_COMM_TRACE_PARA_T {
  uint8_t enable;
  const char* dump_folder;
} VELK_COMM_TRACE_PARA_T;

typedef struct VELK_ConnectModemRequest {
  VELK_COMPORT_INFO port;
  VELK_COMM_BAUDRATE baudrate;  // of a serial port
  VELK_MODEM_SRV md_srv;
  VELK_MODEM_CH md_ch_type;
  VELK_IO_CHANNEL_TYPE connection_kind;
  VELK_MODE_TRACE_PARA_T trace_para;
  VELK_COMM_TRACE_PARA_T comrEdede_para;
  uint32_t connectTimoutInMs;
} VELK_ConnectModemRequest;

typedef struct VELK_Connect_Ex_Req {
  VELK_Connect_Req connect;
  uint32_t connect_options;  // bit 0 USB port, bit 2 escape software flow control
  VELK_MODE_TRACE_PARA_T trace_para;
  uint32_t md_protocol_channel;  // VELK_MODEM_SRV + 16 * VELK_MODEM_CH
  VELK_COMM_TRACE_PARA_T comrEdede_para;
} VELK_Connect_Ex_Req;

typedef struct VELK_ConnectInVELK_Req {
  int32_t com_port;
  VELK_COMM_BAUDRATE baudrate[11];  // the first is used
  VELK_FLOWCTRL flowctrl;
  uint32_t ms_connect_timeout;
} VELK_ConnectInVELK_Req;

typedef struct VELK_ConnectInVELK_Ex_Req {
  VELK_ConnectInVELK_Req connect;
  uint8_t escape;
} VELK_ConnectInVELK_Ex_Req;

typedef struct VELK_ConnectInVELK_Report {
  VELK_COMM_BAUDRATE final_baudrate;
} VELK_ConnectInVELK_Report;

typedef struct ModemVerInfo_cnf {
  char text[6][256];  // text[3] is the software's version, text[4] the hardware's
} ModemVerInfo_cnf;

typedef struct DBSignatureInfo_cnf {
  uint32_t m_db_signature_len;
  uint8_t m_db_signature[64] VELK_COUNTED_BY(m_db_signature_len);
} DBSignatureInfo_cnf;

typedef void (*VELK_VerInfoCallback)(const VerInfo_Cnf* cnf, int16_t token, void* usrData);

// The functions that connect open the port, wait until the modem answers, which may take as long as
// it boots, and learn its versions. After a failure the port is closed; only after
// VELK_NVRAM_DB_INCONSISTENT, when the modem's database is of other software than the modem, is it
// left open. A handle that is connected elsewhere gives VELK_ALREADY_STARTED and stays so. One that
// is released meanwhile gives VELK_INVALID_HANDLE.
//
// Take VELK_ConnectModem_r. On a serial port it works with software flow control; for a modem that
// has none take VELK_ConnectWithTargetEx_r, without its option to escape. The wrong one connects,
// too, but then some requests get no answer.
//
// VELK_COMMUNICATION_ERROR stands for a port that is missing and for one that is in use; the trace
// (velk/log.h) tells which. VELK_BOOT_TIMEOUT when the modem hasn't answered in time, as one that
// speaks another protocol than `md_srv` never does.
//
// `bootstop` may be null. BOOT_STOP, written there by another thread, ends the wait with
// VELK_BOOT_STOPPED; 0xEEEE ends it with success and an open port, though the modem hasn't
// answered. VELK_CancelAllBlockingCall ends it with VELK_CANCELED, but not on a serial port.
// Reports may be null, where nothing else is said.
VELK_API VELK_RESULT VELK_ConnectModem_r(int handle, const VELK_ConnectModemRequest* req,
                                         const int* bootstop);

// On a serial port, at the first baud rate of the list. `flowctrl` counts only together with
// `escape`, so the first four forms ignore it.
VELK_API VELK_RESULT VELK_ConnectWithTarget(const VELK_Connect_Req* req, const int* bootstop,
                                            VELK_Connect_Report* report);
VELK_API VELK_RESULT VELK_ConnectWithTarget_r(int handle, const VELK_Connect_Req* req,
                                              const int* bootstop, VELK_Connect_Report* report);
// These need a report.
VELK_API VELK_RESULT VELK_ConnectInVelkMode(const VELK_ConnectInVELK_Req* req, const int* bootstop,
                                            VELK_ConnectInVELK_Report* report);
VELK_API VELK_RESULT VELK_ConnectInVelkMode_r(int handle, const VELK_ConnectInVELK_Req* req,
                                              const int* bootstop,
                                              VELK_ConnectInVELK_Report* report);
VELK_API VELK_RESULT VELK_ConnectInVelkMode_Ex(const VELK_ConnectInVELK_Ex_Req* req,
                                               const int* bootstop,
                                               VELK_ConnectInVELK_Report* report);
VELK_API VELK_RESULT VELK_ConnectInVelkMode_Ex_r(int handle, const VELK_ConnectInVELK_Ex_Req* req,
                                                 const int* bootstop,
                                                 VELK_ConnectInVELK_Report* report);

// On a USB port, where baud rates mean nothing. The last argument of the second form is unused.
VELK_API VELK_RESULT VELK_ConnectWithTargetByUSB(const VELK_ConnectByUSB_Req* req,
                                                 const int* bootstop,
                                                 VELK_ConnectByUSB_Report* report);
VELK_API VELK_RESULT VELK_ConnectWithTargetByUSB_r(int handle, const VELK_ConnectByUSB_Req* req,
                                                   const int* bootstop,
                                                   VELK_ConnectByUSB_Report* report);
VELK_API VELK_RESULT VELK_ConnectWithTargetByUSBEx(const VELK_ConnectByUSB_Req* req,
                                                   const int* bootstop,
                                                   VELK_ConnectByUSB_Report* report,
                                                   unsigned unused);
VELK_API VELK_RESULT VELK_ConnectWithTargetByUSBEx_r(int handle, const VELK_ConnectByUSB_Req* req,
                                                     const int* bootstop,
                                                     VELK_ConnectByUSB_Report* report,
                                                     unsigned unused);
VELK_API VELK_RESULT VELK_ConnectInVelkModeByUSB(const VELK_ConnectByUSB_Req* req,
                                                 const int* bootstop,
                                                 VELK_ConnectByUSB_Report* report);
VELK_API VELK_RESULT VELK_ConnectInVelkModeByUSB_r(int handle, const VELK_ConnectByUSB_Req* req,
                                                   const int* bootstop,
                                                   VELK_ConnectByUSB_Report* report);

// On either port, with a choice of the protocol. `request_length` is the size of the record that
// the caller was built with; what it lacks is 0.
VELK_API VELK_RESULT VELK_ConnectWithTargetEx(int unused, const VELK_Connect_Ex_Req* req,
                                              const int* bootstop, VELK_Connect_Report* report);
VELK_API VELK_RESULT VELK_ConnectWithTargetEx_r(int handle, const VELK_Connect_Ex_Req* req,
                                                const int* bootstop, VELK_Connect_Report* report);
VELK_API VELK_RESULT VELK_ConnectWithMultiModeTarget(const VELK_Connect_Ex_Req* req,
                                                     unsigned request_length, const int* bootstop,
                                                     VELK_Connect_Report* report);
VELK_API VELK_RESULT VELK_ConnectWithMultiModeTarget_r(int handle, const VELK_Connect_Ex_Req* req,
                                                       unsigned request_length, const int* bootstop,
                                                       VELK_Connect_Report* report);
VELK_API VELK_RESULT VELK_ConnectCOMChannelWithMultiTarget_r(int handle,
                                                             const VELK_Connect_Ex_Req* req);
// To a modem simulator on this host.
VELK_API VELK_RESULT VELK_ConnectWithMultiModeTargetXl1Sim_r(int handle,
                                                             const VELK_Connect_Ex_Req* req,
                                                             unsigned unused1, const int* bootstop,
                                                             VELK_Connect_Report* unused2);

// The first form switches the target off. A later request on the handle opens the port again, as
// the last connect did. If a transfer was interrupted, connect again instead: what the target still
// sends of it may cost the first request its answer.
VELK_API VELK_RESULT VELK_DisconnectWithTarget(void);
VELK_API VELK_RESULT VELK_DisconnectWithTarget_r(int handle);
VELK_API VELK_RESULT VELK_DisconnectInVelkMode(void);
VELK_API VELK_RESULT VELK_DisconnectInVelkMode_r(int handle);
VELK_API VELK_RESULT VELK_DisconnectCOMChannelWithMultiTarget_r(int handle);

// The port alone: nobody waits for the modem. A start keeps the baud rate and the chosen modem of
// the connection before; the first is set here.
VELK_API VELK_RESULT VELK_COMM_Set_Baudrate(VELK_COMM_BAUDRATE baudrate);
VELK_API VELK_RESULT VELK_COMM_Set_Baudrate_r(int handle, VELK_COMM_BAUDRATE baudrate);
VELK_API VELK_RESULT VELK_COMM_Start(int com_port, int unused);
VELK_API VELK_RESULT VELK_COMM_Start_r(int handle, int com_port, int unused);
VELK_API VELK_RESULT VELK_COMM_StartCommModule_r(int handle, int com_port, int unused1,
                                                 VELK_MODEM_SRV md_srv, VELK_MODEM_CH md_ch_type,
                                                 int unused2, int unused3);
VELK_API VELK_RESULT VELK_COMM_Stop(void);
VELK_API VELK_RESULT VELK_COMM_Stop_r(int handle);

// Asks the modem up to `retry_count` times for a sign of life. VELK_TIMEOUT when there is none.
VELK_API VELK_RESULT VELK_WaitForTargetReady(unsigned ms_timeout, unsigned retry_count);
VELK_API VELK_RESULT VELK_WaitForTargetReady_r(int handle, unsigned ms_timeout,
                                               unsigned retry_count);
VELK_API VELK_RESULT VELK_ShutDownTarget(void);
VELK_API VELK_RESULT VELK_ShutDownTarget_r(int handle);

// The versions of the modem's hardware and software. The forms with a callback call it before they
// return. Without a time-out they wait 5 seconds, the others 30.
VELK_API VELK_RESULT VELK_GetTargetVerInfo(VELK_VerInfoCallback callback, int16_t* token,
                                           void* usrData);
VELK_API VELK_RESULT VELK_GetTargetVerInfo_r(int handle, VELK_VerInfoCallback callback,
                                             int16_t* token, void* usrData);
VELK_API VELK_RESULT VELK_GetTargetVerInfo2(int ms_timeout, VELK_VerInfoCallback callback,
                                            int16_t* token, void* usrData);
VELK_API VELK_RESULT VELK_GetTargetVerInfo2_r(int handle, int ms_timeout,
                                              VELK_VerInfoCallback callback, int16_t* token,
                                              void* usrData);
VELK_API VELK_RESULT VELK_GetTargetVerInfoEx(VerInfo_Cnf* cnf);
VELK_API VELK_RESULT VELK_GetTargetVerInfoEx_r(int handle, VerInfo_Cnf* cnf);
VELK_API VELK_RESULT VELK_GetTargetVerInfoEx2(int ms_timeout, VerInfo_Cnf* cnf);
VELK_API VELK_RESULT VELK_GetTargetVerInfoEx2_r(int handle, int ms_timeout, VerInfo_Cnf* cnf);
VELK_API VELK_RESULT VELK_GetModemVersionInfo_r(int handle, int ms_timeout, ModemVerInfo_cnf* cnf);
// Of the message database that the modem's software was built with.
VELK_API VELK_RESULT VELK_GetDBSignatureInfo_r(int handle, int ms_timeout,
                                               DBSignatureInfo_cnf* cnf);

#endif
