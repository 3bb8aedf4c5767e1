// Connecting a handle to a phone's application processor, and taking leave of it.
//
// A handle remembers the port of its last connect, also of one that failed: a request that finds
// the port closed opens it again. After an interrupted transfer connect again instead: what the
// phone still sends of it may cost the first request its answer. Whatever closes the port also
// closes the handle's link to the modem, and the reverse.
#ifndef SP_VELK_CONNECT_H
#define SP_VELK_CONNECT_H

#include "velk/types.h"

typedef struct WM_VELK_ConnectInVELK_Req {
  int32_t com_port;
  // One to ten rates up to VELK_BAUD921600, ended by VELK_BAUD_END. The last is tried first.
  VELK_COMM_BAUDRATE baudrate[11];
  VELK_FLOWCTRL flowctrl;  // checked; requests to this processor travel without
  uint32_t ms_connect_timeout;
} WM_VELK_ConnectInVELK_Req;

typedef struct WM_VELK_ConnectInVELK_Report {
  VELK_COMM_BAUDRATE final_baudrate;     // at which the phone answered
  uint32_t velk_ver_required_by_target;  // always 0
} WM_VELK_ConnectInVELK_Report;

// What the phone does after SP_VELK_Disconnection_r.
typedef enum FT_DISCONN_TARGET_OP VELK_ENUM {
  FT_CTRL_POWEROFF = 0,
  FT_CTRL_REBOOT = 1,
  FT_CTRL_REBOOT_RECOVERY = 2,
  FT_CTRL_REBOOT_BYDELAY = 3,
  FT_CTRL_DISCONN_ATM = 4,
  FT_CTRL_CHECKUSB_POWEROFF = 5,
  FT_CTRL_DONOTHING = 6,  // from here on the phone is told nothing
  FT_CTRL_TARGET_OP_END = 0x0FFFFFFF,
} FT_DISCONN_TARGET_OP;

// And what the host does. Any other value closes the port.
typedef enum VELK_DISCONN_CLOSE_MODE VELK_ENUM {
  VELK_DISCONN_CLOSE_PORT = 0,
  VELK_DISCONN_KEEP_PORT = 1,
  VELK_DISCONN_UNMOUNT_AND_CLOSE = 2,  // the phone's data partition is unmounted first
} VELK_DISCONN_CLOSE_MODE;

typedef struct VELK_DISCONN_REQ {
  VELK_DISCONN_CLOSE_MODE close_mode;
  FT_DISCONN_TARGET_OP type;
  uint32_t delay;  // for FT_CTRL_REBOOT_BYDELAY
} VELK_DISCONN_REQ;

typedef struct VELK_DISCONN_CNF {
  uint8_t unmount_status;  // as SP_VELK_Unmount_Data tells it; 0 when that fails
} VELK_DISCONN_CNF;

// --- Connecting to a phone that runs in test mode. A port that the handle has open is closed
// first. They ask the phone until it answers, or until the request's time is over
// (VELK_BOOT_TIMEOUT). After a failure no port is open, but bad rates or a bad flow control change
// nothing. Request and report are needed.
//
// `bootstop` may be null. BOOT_STOP, written there by another thread, ends them with
// VELK_BOOT_STOPPED. SP_VELK_CancelAllBlockingCall ends only one attempt.

// On a serial port, at one rate of the list after the other; at all that the port takes, if it
// takes none of those. A port above 511 keeps its rate and gets a single attempt of 8 seconds. They
// clear the stop word first.
VELK_API VELK_RESULT SP_VELK_ConnectInVelkMode(const WM_VELK_ConnectInVELK_Req* req, int* bootstop,
                                               WM_VELK_ConnectInVELK_Report* report);
VELK_API VELK_RESULT SP_VELK_ConnectInVelkMode_r(int handle, const WM_VELK_ConnectInVELK_Req* req,
                                                 int* bootstop,
                                                 WM_VELK_ConnectInVELK_Report* report);
// The same, after the handle's requests were cancelled. `to_usb` only chooses a word in the log.
VELK_API VELK_RESULT SP_VELK_SwitchUsbChnl(int to_usb, const WM_VELK_ConnectInVELK_Req* req,
                                           int* bootstop, WM_VELK_ConnectInVELK_Report* report);
VELK_API VELK_RESULT SP_VELK_SwitchUsbChnl_r(int handle, int to_usb,
                                             const WM_VELK_ConnectInVELK_Req* req, int* bootstop,
                                             WM_VELK_ConnectInVELK_Report* report);
// Would have to boot the phone: VELK_BOOTROM_COMMUNICATION_ERROR for every valid request. See
// SP_BootROM_BootMode.
VELK_API VELK_RESULT SP_VELK_ConnectWithTarget(const VELK_Connect_Req* req, int* bootstop,
                                               VELK_Connect_Report* report);
VELK_API VELK_RESULT SP_VELK_ConnectWithTarget_r(int handle, const VELK_Connect_Req* req,
                                                 int* bootstop, VELK_Connect_Report* report);

// On a USB port. Set the stop word to 0 before: one that is there already ends them. Before their
// time begins, they wait up to a minute until the port is there and can be opened. `port`, if
// given, stands for the request's number.
VELK_API VELK_RESULT SP_VELK_ConnectInVelkModeByUSB(const VELK_ConnectByUSB_Req* req, int* bootstop,
                                                    VELK_ConnectByUSB_Report* report);
VELK_API VELK_RESULT SP_VELK_ConnectInVelkModeByUSB_r(int handle, const VELK_ConnectByUSB_Req* req,
                                                      int* bootstop,
                                                      VELK_ConnectByUSB_Report* report);
VELK_API VELK_RESULT SP_VELK_ConnectInVelkModeByUSB_Ex_r(int handle,
                                                         const VELK_ConnectByUSB_Req* req,
                                                         int* bootstop,
                                                         VELK_ConnectByUSB_Report* report,
                                                         const VELK_COMPORT_INFO* port);
VELK_API VELK_RESULT SP_VELK_ConnectWithTargetByUSB(const VELK_ConnectByUSB_Req* req, int* bootstop,
                                                    VELK_ConnectByUSB_Report* report);
VELK_API VELK_RESULT SP_VELK_ConnectWithTargetByUSB_r(int handle, const VELK_ConnectByUSB_Req* req,
                                                      int* bootstop,
                                                      VELK_ConnectByUSB_Report* report);

// --- Taking leave. The phone confirms none of these. One that restarts may answer until it goes
// down, so a connect that follows at once can still find it, and lose it again.

// They switch the phone off and close the port, and succeed when the port is closed, whatever
// became of their requests. The second first unmounts as SP_VELK_Unmount_Data does, and tells its
// status, 0 when that fails; the pointer may be null. When the phone is gone that takes 50 seconds,
// unless SP_VELK_CancelAllBlockingCall ends it. The third sends a mode of the caller's.
VELK_API VELK_RESULT SP_VELK_DisconnectWithTarget(void);
VELK_API VELK_RESULT SP_VELK_DisconnectWithTarget_r(int handle);
VELK_API VELK_RESULT SP_VELK_DisconnectWithTarget_Ex_r(int handle, uint8_t* unmount_status);
VELK_API VELK_RESULT SP_VELK_Disconneted(int handle, int mode);
// Only closes the port.
VELK_API VELK_RESULT SP_VELK_DisconnectInVelkMode(void);
VELK_API VELK_RESULT SP_VELK_DisconnectInVelkMode_r(int handle);

// They send the power-off request with the modes 0 and 3, and leave the port open.
VELK_API VELK_RESULT SP_VELK_ShutDownTarget(void);
VELK_API VELK_RESULT SP_VELK_ShutDownTarget_r(int handle);
VELK_API VELK_RESULT SP_VELK_DisconnectATMVelk(unsigned unused);
VELK_API VELK_RESULT SP_VELK_DisconnectATMVelk_r(int handle, unsigned unused);
// They close the port once their request is sent: the power-off request with the modes 1 and 2, and
// that for a reboot after a delay.
VELK_API VELK_RESULT SP_VELK_CloseComPort(void);
VELK_API VELK_RESULT SP_VELK_CloseComPort_r(int handle);
VELK_API VELK_RESULT SP_VELK_CloseComPortReboot(void);
VELK_API VELK_RESULT SP_VELK_CloseComPortReboot_r(int handle);
VELK_API VELK_RESULT SP_VELK_RebootTarget(unsigned delay);
VELK_API VELK_RESULT SP_VELK_RebootTarget_r(int handle, unsigned delay);
// `cnf` is needed only for VELK_DISCONN_UNMOUNT_AND_CLOSE. It goes on when the unmount fails, which
// may take as long as above.
VELK_API VELK_RESULT SP_VELK_Disconnection_r(int handle, const VELK_DISCONN_REQ* req,
                                             VELK_DISCONN_CNF* cnf);

// --- The port alone: nobody waits for the phone.

// A handle whose port is open keeps it as it is. A start keeps the baud rate of the connection
// before. The flow control is only checked: messages to this processor go without one.
VELK_API VELK_RESULT SP_VELK_COMM_Start(int com_port, VELK_FLOWCTRL flowctrl);
VELK_API VELK_RESULT SP_VELK_COMM_Start_r(int handle, int com_port, VELK_FLOWCTRL flowctrl);
VELK_API VELK_RESULT SP_VELK_COMM_Start_Ex_r(int handle, const VELK_COMPORT_INFO* port,
                                             VELK_FLOWCTRL flowctrl);
// Requests that wait end with VELK_CANCELED.
VELK_API VELK_RESULT SP_VELK_COMM_Stop(void);
VELK_API VELK_RESULT SP_VELK_COMM_Stop_r(int handle);
// For the next start; up to VELK_BAUD921600.
VELK_API VELK_RESULT SP_VELK_COMM_Set_Baudrate(VELK_COMM_BAUDRATE baudrate);
VELK_API VELK_RESULT SP_VELK_COMM_Set_Baudrate_r(int handle, VELK_COMM_BAUDRATE baudrate);
// The same setting as VELK_SetTstMsgFormat's. VELK_COMMUNICATION_ERROR while the port is open.
VELK_API VELK_RESULT SP_VELK_SetTstMsgFormat(VELK_TST_MSG_FORMAT format);
VELK_API VELK_RESULT SP_VELK_SetTstMsgFormat_r(int handle, VELK_TST_MSG_FORMAT format);

// Asks the phone up to `attempts` times for a sign of life; with 0 for either, 150 times. Each
// waits at least 300 ms, or 10 s while the modem's mode is traced. VELK_TIMEOUT when there is none.
VELK_API VELK_RESULT SP_VELK_WaitForTargetReady(unsigned ms_timeout, unsigned attempts);
VELK_API VELK_RESULT SP_VELK_WaitForTargetReady_r(int handle, unsigned ms_timeout,
                                                  unsigned attempts);

#endif
