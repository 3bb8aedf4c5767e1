// The second half of a connect: waits until the modem answers, and then asks it for what the
// library must know of it.
#pragma once

#include "ModemVELK/Platform/boot_wait.h"
#include "ModemVELK/Platform/modem_connection.h"

// The port is open. The report, which may be null, learns the final baud rate. VELK_SUCCESS, what
// BootWait gives, VELK_COMMUNICATION_ERROR when the port can't be set, or
// VELK_NVRAM_DB_INCONSISTENT from a modem that otherwise is connected.
VELK_RESULT CheckAlive(VELK_HANDLE& handle, const ModemConnectRequest& request, BootWait* wait,
                       VELK_Connect_Report* report);

// Connects the handle to another of its target's modems, or over another protocol, by the port that
// it has.
struct ModemHandover {
  std::uint32_t timeout_ms;
  unsigned modem;
  VELK_MODEM_SRV protocol;
  VELK_MODEM_CH channel_type;
  const VELK_MODE_TRACE_PARA_T* mode_trace = nullptr;
  const VELK_COMM_TRACE_PARA_T* port_trace = nullptr;
};
VELK_RESULT ModemConnectionHandover(const CVELKFunLogSentry& call, const ModemHandover& handover);
