// Booting a target into another mode than its usual system, through its boot ROM or its preloader.
#ifndef BURNKIT_BOOT_MODE_H
#define BURNKIT_BOOT_MODE_H

#include "burnkit/connection.h"

// The modes that a preloader knows. A boot ROM keeps any number for the preloader to find.
enum {
  BOOT_AS_VELK = 1,
  BOOT_AS_FACTORY = 4,
  BOOT_AS_ADVANCED_VELK = 5,
  BOOT_AS_ATE_FACTORY = 6,
  BOOT_AS_DUAL_TALK_SWITCH = 8,
  BOOT_AS_FASTBOOT = 99,
};

typedef struct BOOT_ARG {
  uint32_t m_bbchip_type;      // AUTO_DETECT_BBCHIP
  uint32_t m_ext_clock;        // AUTO_DETECT_EXT_CLOCK, or the clock that the target has
  uint32_t m_ms_boot_timeout;  // milliseconds; 0 waits without end
  // How often the handshake is repeated when the chip wasn't recognised.
  uint32_t m_max_start_cmd_retry_count;
  // A preloader's answer is looked for m_pl_retry_time times, with the interval between them.
  uint32_t m_ms_pl_timeout;  // only goes into the log
  uint32_t m_pl_retry_time;  // not 0
  uint32_t m_ms_pl_retry_interval;
  uint32_t m_baud_rate;
  int* m_p_bootstop;               // the caller's stop word; may be null
  uint8_t m_usb_enable;            // only goes into the log
  uint8_t m_symbolic_name_enable;  // the port is m_symbolic_name, not m_port_number
  // 0 or 1, for a preloader to hand on with BOOT_AS_VELK; the factory modes take the first alone.
  uint8_t m_composite_device_enable;
  uint8_t m_mobile_log_disable;
  uint8_t m_modem_log_enable;
  uint32_t m_boot_mode;  // BOOT_AS_...
  uint16_t m_md_mode;    // the modem's, for a preloader to hand on in those modes
  uint32_t m_port_number;
  char m_symbolic_name[256];  // "/dev/ttyACM0"
  AUTH_HANDLE* m_auth_handle;
  SCERT_HANDLE* m_scert_handle;
  // For a boot ROM it succeeds with 0. For a preloader it succeeds with anything BUT 0, and the end
  // callback doesn't run.
  CALLBACK_SLA_CHALLENGE m_cb_sla_challenge;
  void* m_cb_sla_challenge_arg;
  CALLBACK_SLA_CHALLENGE_END m_cb_sla_challenge_end;
  void* m_cb_sla_challenge_end_arg;
  uint8_t m_parameter_extension;  // for preloaders that ask for the longer parameter record
} BOOT_ARG;

// Opens the port, waits for the boot ROM, and closes the port again when the target goes its way.
// S_COM_PORT_OPEN_FAIL, S_BROM_CMD_STARTCMD_TIMEOUT when no boot ROM answers, S_STOP.
VELK_API STATUS_E BootROM_BootMode(const BOOT_ARG* arg);

// The same with a target whose preloader runs. S_PL_MODE_FORBIDDEN when it refuses the mode,
// S_PL_MODE_UNSUPPORTED for a mode that isn't listed above, S_PL_READ_TIMEOUT without an answer.
VELK_API STATUS_E Preloader_BootMode(const BOOT_ARG* arg);

#endif
