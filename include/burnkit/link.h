// The link to a running download agent: its speed, its port, and how it ends.
#ifndef BURNKIT_LINK_H
#define BURNKIT_LINK_H

#include "burnkit/brom.h"
#include "burnkit/connection.h"

typedef enum BaudrateId {
  UART_BAUD_921600 = 1,
  UART_BAUD_460800,
  UART_BAUD_230400,
  UART_BAUD_115200,
  UART_BAUD_57600,
  UART_BAUD_38400,
  UART_BAUD_19200,
  UART_BAUD_9600,
  UART_BAUD_4800,
  UART_BAUD_2400,
  UART_BAUD_1200,
  UART_BAUD_300,
  UART_BAUD_110,
} BaudrateId;

// Gives the port that speed, for cables that need more than its settings. 0 is success.
typedef int (*CALLBACK_SET_HIGHSPEED_BAUDRATE)(BURNKIT_HCOM port, uint32_t baudrate_id, void* arg);

typedef struct Burnkit_ChangeBaudrate_Arg {
  uint32_t m_baudrate_id;      // a BaudrateId
  uint32_t m_full_sync_count;  // how often each byte value is echoed as a proof; its low 8 bits
  CALLBACK_SET_HIGHSPEED_BAUDRATE m_cb_set_high_speed_baudrate;  // above 115200; may be null
  void* m_cb_set_high_speed_baudrate_arg;
} Burnkit_ChangeBaudrate_Arg;

// When the proof fails, both sides stay at the new speed.
VELK_API STATUS_E Burnkit_ChangeBaudrate(BURNKIT_API_HANDLE* ft_handle,
                                         const Burnkit_ChangeBaudrate_Arg* p_arg);
// Goes to 115200 baud, then gives S_DA_UNSUPPORTED_BBCHIP: no agent relays.
VELK_API STATUS_E Burnkit_RelayDA(BURNKIT_API_HANDLE* ft_handle, uint32_t relay_arg);

typedef struct USB_Setup_Info {
  uint16_t enable_hs;  // not 0: high speed
  uint16_t pid, vid;   // under which the target is to appear
} USB_Setup_Info;

// Send the agent to USB and close the port; the second form also when it fails. All commands fail
// until Burnkit_ChangeCOM_Ex has opened the port on which the target appears next.
VELK_API STATUS_E Burnkit_SetupUSBDL(BURNKIT_API_HANDLE** p_ft_handle, uint8_t enable_hs);
VELK_API STATUS_E Burnkit_SetupUSBDL_EX(BURNKIT_API_HANDLE** p_ft_handle,
                                        const USB_Setup_Info* p_usb_setup_info);
// At 115200 baud, with the time-outs of the connect. A port is waited for until the stop word ends
// that: 100 seconds by its name, 3 by its number. One by its handle is refused.
// S_COM_PORT_OPEN_FAIL also while the old port is open.
VELK_API STATUS_E Burnkit_ChangeCOM_Ex(BURNKIT_API_HANDLE** p_ft_handle,
                                       const COM_PORT_SETTING* p_com);
VELK_API STATUS_E Burnkit_ChangeCOM(BURNKIT_API_HANDLE** p_ft_handle, uint16_t com_port);

// With 1 Burnkit_Disconnect leaves the agent running, with 0 it ends it. Others change nothing.
VELK_API STATUS_E Burnkit_EnableDAFinishCMD(BURNKIT_API_HANDLE* ft_handle, int status);
// Ends the agent now, in the way of a DADeviceStatus. The connection is still to be disconnected.
VELK_API STATUS_E Burnkit_Rehabilitate(BURNKIT_API_HANDLE* ft_handle, uint32_t device_status);

// All but the first are flags: 0, or not.
typedef struct Burnkit_WatchDog_Arg {
  uint32_t m_timeout_interval;  // milliseconds, in steps of 15.6; its low 16 bits
  uint32_t m_async;             // without it, Burnkit_Disconnect says nothing more to the agent
  uint32_t m_reboot;
  uint32_t m_dlbit;
  uint32_t m_bNotResetRTCTime;
} Burnkit_WatchDog_Arg;

VELK_API STATUS_E Burnkit_EnableWatchDogTimeout(BURNKIT_API_HANDLE* ft_handle,
                                                const Burnkit_WatchDog_Arg* p_arg);

#endif
