// Connecting to a target: from its boot ROM to the running download agent, and back.
#ifndef BURNKIT_CONNECTION_H
#define BURNKIT_CONNECTION_H

#include <assert.h>

#include "burnkit/enums.h"
#include "burnkit/report.h"

// Callbacks run on the calling thread; their last (or only) argument is the caller's own. Those
// that return an int stop the connect with anything but 0. None may load, unload or destroy the
// agent file of that connect: it would wait for itself for ever.
typedef int (*CALLBACK_COM_INIT_STAGE)(BURNKIT_HCOM port, void* arg);
// The boot ROM has answered, and has no agent yet.
typedef int (*CALLBACK_IN_BROM_STAGE)(BRom_Base* brom, BURNKIT_HCOM port, void* arg);
// The target may be powered on now.
typedef void (*CALLBACK_READY_TO_POWER_ON)(uint32_t message_id, uintptr_t wparam, uintptr_t lparam);
// Signs the target's challenge (for a preloader, see BOOT_ARG). The answer has an even number of
// bytes, 2048 at most, and stays valid until the end callback has run, which only follows a 0.
typedef int (*CALLBACK_SLA_CHALLENGE)(void* arg, const uint8_t* challenge, uint32_t challenge_len,
                                      uint8_t** response, uint32_t* response_len);
typedef int (*CALLBACK_SLA_CHALLENGE_END)(void* arg, uint8_t* response);
typedef void (*CALLBACK_DOWNLOAD_DA_INIT)(void* arg);
typedef void (*CALLBACK_DOWNLOAD_DA)(uint8_t percent, uint32_t sent, uint32_t total, void* arg);
// The agent prepares the target's security for its first download: 10 seconds and more.
typedef void (*CALLBACK_SECURITY_PRE_PROCESS_NOTIFY)(void* arg);

// How the boot ROM is reached, and what it is given. Times are milliseconds.
//
// A record of zeros doesn't connect: set the first three members, as shown, and m_da_handle. The
// others may stay 0, except that secure targets ask for m_auth_handle, for m_scert_handle or for
// the two SLA callbacks.
typedef struct BOOT_BURNKIT_ARG {
  uint32_t m_bbchip_type;    // AUTO_DETECT_BBCHIP (254): finds it out; nothing else is supported
  uint32_t m_ext_clock;      // AUTO_DETECT_EXT_CLOCK (254), or the target's: EXT_26M, ...
  uint32_t m_baud_rate;      // 115200
  uint32_t ms_boot_timeout;  // for the boot ROM's first answer; 0 waits without end
  uint32_t max_start_cmd_retry_count;  // when it answers, but doesn't tell who it is
  CALLBACK_COM_INIT_STAGE m_cb_com_init_stage;
  void* m_cb_com_init_stage_arg;
  CALLBACK_IN_BROM_STAGE m_cb_in_brom_stage;
  void* m_cb_in_brom_stage_arg;
  uint32_t m_reserved;
  CALLBACK_READY_TO_POWER_ON m_ready_power_on_wnd;
  uintptr_t m_ready_power_on_wparam;
  uintptr_t m_ready_power_on_lparam;
  AUTH_HANDLE* m_auth_handle;
  SCERT_HANDLE* m_scert_handle;
  CALLBACK_SLA_CHALLENGE m_cb_sla_challenge;
  void* m_cb_sla_challenge_arg;
  CALLBACK_SLA_CHALLENGE_END m_cb_sla_challenge_end;
  void* m_cb_sla_challenge_end_arg;
  uint32_t m_reserved2[4];
  // Null: an agent runs already, in the chip that *p_result names. One that asks for its second
  // stage can't be served then.
  DA_HANDLE* m_da_handle;
  CALLBACK_DOWNLOAD_DA_INIT m_cb_download_da_init;
  void* m_cb_download_da_init_arg;
  CALLBACK_DOWNLOAD_DA m_cb_download_da;
  void* m_cb_download_da_arg;
  uint32_t m_usb_cable;  // 1 over USB, where nothing need be echoed; 0 for a UART
  uint32_t m_reserved3;
} BOOT_BURNKIT_ARG;

// What the boot ROM told.
typedef struct BOOT_RESULT {
  uint32_t m_bbchip_type;  // UNKNOWN_BBCHIP_TYPE until it is found out
  char m_bbchip_name[32];
  uint16_t m_bbchip_hw_ver, m_bbchip_sw_ver, m_bbchip_hw_code;
  uint32_t m_ext_clock;               // EXT_...
  uint8_t m_brom_ver, m_bloader_ver;  // 0xFF and 0xFE from a target that doesn't tell them
  uint32_t m_fw_ver_len;
  char m_fw_ver[64];  // of longer ones the first 63 bytes
  uint8_t m_brom_error_code;
} BOOT_RESULT;
static_assert(sizeof(BOOT_RESULT) == 124, "part of the binary interface");

// Starts the agent's first stage over a port that the caller has opened, for callers that speak to
// it themselves. Burnkit_Connect does this, too.
VELK_API STATUS_E Boot_Burnkit(BURNKIT_HCOM hcom, const BOOT_BURNKIT_ARG* arg, BOOT_RESULT* result,
                               int* p_bootstop);

// Needs m_boot_arg (see there) and m_dl_handle.
typedef struct Burnkit_Connect_Arg {
  // The port's own time-outs once the agent runs, in milliseconds; commands have theirs besides. 0
  // stands for 100, 0x0FFFFFFF and above for 100 and 1500.
  uint32_t m_com_ms_read_timeout;
  uint32_t m_com_ms_write_timeout;
  BOOT_BURNKIT_ARG m_boot_arg;
  CALLBACK_SECURITY_PRE_PROCESS_NOTIFY m_cb_security_pre_process_notify;
  void* m_cb_security_pre_process_notify_arg;
  uint32_t m_nor_chip_select[2];    // CS_...
  uint32_t m_nand_chip_select;      // CS_...
  const uint32_t* m_p_nand_acccon;  // null: the agent's usual timing
  uint32_t m_storage_type;          // HW_STORAGE_..., that the layout is for
  DL_HANDLE* m_dl_handle;           // needs a layout for a check, and for a DRAM that is down
  uint8_t force_charge;             // 0 off, 1 on, 2 as the target decides
  uint8_t reset_key;                // 0x50: the target has a reset key
} Burnkit_Connect_Arg;

enum { COM_PORT_BY_NUMBER, COM_PORT_BY_HANDLE, COM_PORT_BY_NAME };

typedef struct COM_PORT_SETTING {
  uint32_t m_type;
  union {
    uint16_t m_number;
    BURNKIT_HCOM m_handle;  // stays open after the disconnect
    const char* m_name;     // a device, such as "/dev/ttyACM0"
  } m_value;
} COM_PORT_SETTING;

// Which message CALLBACK_READY_TO_POWER_ON gets, for all connections: from 0x8000 to 0xBFFF.
VELK_API STATUS_E GetReadyToPowerOnWinAppMsgID(uint32_t* id);
VELK_API STATUS_E SetReadyToPowerOnWinAppMsgID(uint32_t id);

// On success *p_ft_handle is the connection, to be ended with Burnkit_Disconnect; otherwise it is
// null. *p_result holds the agent's report as far as it came. With b_check_chip the connect fails
// when the layout of m_dl_handle is for another chip. *p_stopflag (which may be null) is set to 0
// first; it and m_auth_handle must outlive the connection. Several connections may share layouts,
// agents and security files, also at the same time. QX2610, QX2630 and QX2640 need the RTC words
// of target.ini, and a stop lets their running command end, so that their power can be released.
// S_NOT_ENOUGH_MEMORY also stands for a chip whose revision the library doesn't know. A forked
// child may go on with the connection, and keeps the port busy when its parent is killed.
VELK_API STATUS_E Burnkit_Connect_Ex(const COM_PORT_SETTING* p_com_port,
                                     const Burnkit_Connect_Arg* p_arg, DA_REPORT* p_result,
                                     uint32_t reserved, int* p_stopflag,
                                     BURNKIT_API_HANDLE** p_ft_handle, int b_check_chip);
VELK_API STATUS_E Burnkit_Connect(uint16_t com_port, const Burnkit_Connect_Arg* p_arg,
                                  DA_REPORT* p_result, uint32_t reserved, int* p_stopflag,
                                  BURNKIT_API_HANDLE** p_ft_handle, int b_check_chip);
VELK_API STATUS_E Burnkit_Connect_ByhCOM(BURNKIT_HCOM hcom, const Burnkit_Connect_Arg* p_arg,
                                         DA_REPORT* p_result, uint32_t reserved, int* p_stopflag,
                                         BURNKIT_API_HANDLE** p_ft_handle, int b_check_chip);
VELK_API STATUS_E Burnkit_Connect_ByName(const char* name, const Burnkit_Connect_Arg* p_arg,
                                         DA_REPORT* p_result, uint32_t reserved, int* p_stopflag,
                                         BURNKIT_API_HANDLE** p_ft_handle, int b_check_chip);

// The same in stages: the boot ROM, then the agent, which m_da_handle must have, in one call or in
// two (InitDA, then LoopDA). The stop word is the same in all of them. When b_check_chip finds
// another chip, the connection can still be asked for it; it also stays when the agent doesn't
// start, until Burnkit_Disconnect_BROM. S_STORAGE_NOT_MATCH when b_check_storage_type finds that
// the target lacks the storage of the layout.
VELK_API STATUS_E Burnkit_Connect_BROM_Ex(const COM_PORT_SETTING* p_com_port,
                                          const Burnkit_Connect_Arg* p_arg,
                                          BURNKIT_API_HANDLE** p_ft_handle, int* p_stopflag,
                                          int b_check_chip);
VELK_API STATUS_E Burnkit_Connect_BROM(uint16_t com_port, const Burnkit_Connect_Arg* p_arg,
                                       BURNKIT_API_HANDLE** p_ft_handle, int* p_stopflag,
                                       int b_check_chip);
VELK_API STATUS_E Burnkit_Connect_BROM_ByhCOM(BURNKIT_HCOM hcom, const Burnkit_Connect_Arg* p_arg,
                                              BURNKIT_API_HANDLE** p_ft_handle, int* p_stopflag,
                                              int b_check_chip);
VELK_API STATUS_E Burnkit_Connect_BROM_ByName(const char* name, const Burnkit_Connect_Arg* p_arg,
                                              BURNKIT_API_HANDLE** p_ft_handle, int* p_stopflag,
                                              int b_check_chip);
VELK_API STATUS_E Burnkit_Connect_Download_DA(const Burnkit_Connect_Arg* p_arg,
                                              BURNKIT_API_HANDLE** p_ft_handle, DA_REPORT* p_result,
                                              int* p_stopflag, int b_check_storage_type);
VELK_API STATUS_E Burnkit_Connect_Download_InitDA(const Burnkit_Connect_Arg* p_arg,
                                                  BURNKIT_API_HANDLE** p_ft_handle,
                                                  DA_REPORT* p_result, int* p_stopflag,
                                                  int b_check_storage_type);
VELK_API STATUS_E Burnkit_Connect_Download_LoopDA(const Burnkit_Connect_Arg* p_arg,
                                                  BURNKIT_API_HANDLE** p_ft_handle,
                                                  DA_REPORT* p_result, int* p_stopflag);

// Tells the agent that it is over and closes the port. The second form leaves the target alone.
VELK_API STATUS_E Burnkit_Disconnect(BURNKIT_API_HANDLE** p_ft_handle);
VELK_API STATUS_E Burnkit_Disconnect_BROM(BURNKIT_API_HANDLE** p_ft_handle);

// A connection that has no port yet: nothing is sent. Burnkit_ChangeCOM_Ex gives it one.
VELK_API STATUS_E Burnkit_Setup_API_Handle(uint32_t reserved, const Burnkit_Connect_Arg* p_arg,
                                           BURNKIT_API_HANDLE** p_ft_handle, int* p_stopflag);
VELK_API STATUS_E Burnkit_CloseComport(BURNKIT_API_HANDLE* ft_handle);
VELK_API STATUS_E Burnkit_SetDAReport(BURNKIT_API_HANDLE** p_ft_handle, const DA_REPORT* report);
VELK_API STATUS_E Burnkit_GetDAReport(BURNKIT_API_HANDLE** p_ft_handle, DA_REPORT* report);
VELK_API int Burnkit_IsToStop(BURNKIT_API_HANDLE* ft_handle);  // 1 once a stop is asked for
// After a connect in one call it tells only who the chip is; the report has the rest.
VELK_API const BOOT_RESULT* Burnkit_GetBootResult(BURNKIT_API_HANDLE* ft_handle);
// 1 when the target told the version of its boot ROM, for which it is asked as its agent is
// started; 0 before.
VELK_API STATUS_E Burnkit_IsConnectWithBootRom(BURNKIT_API_HANDLE* ft_handle, int* result);
// How many radio modes the chip has, 1 to 6. Only a connect in stages finds that out, and not of
// every chip: 0 otherwise.
VELK_API STATUS_E Burnkit_GetSupportModem(BURNKIT_API_HANDLE* ft_handle, uint32_t* modem_type);

typedef struct USB_STATUS_ARG {
  void (*m_cb_usb_status)(void* arg, const char* speed);  // "USB_HIGH_SPEED"
  void* m_cb_usb_status_arg;
} USB_STATUS_ARG;
VELK_API STATUS_E Burnkit_CheckUSBStatus(BURNKIT_API_HANDLE* ft_handle, const USB_STATUS_ARG* p_arg,
                                         uint32_t* p_usb_speed);  // USB_FULL_SPEED, ...

// What was wrong, in words, where a status alone doesn't say it: that a file can't be loaded, which
// line or partition of a layout or package is refused, what doesn't fit the storage, which chip or
// storage was found instead of the layout's, whose checksum differs, what a DRAM or resource file
// lacks. Empty after any other failure. There is one text for the process: ask on the thread whose
// call has failed. ft_handle may be null. `buffer` holds 512 characters.
VELK_API STATUS_E Burnkit_GetLastErrorMessage(BURNKIT_API_HANDLE* ft_handle, char* buffer);

#endif
