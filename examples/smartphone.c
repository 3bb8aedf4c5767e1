/* Connects to a smartphone's application processor and, through it, to its modem, and asks both who
 * they are.
 *
 *   cc smartphone.c $(pkg-config --cflags --libs velk) -o smartphone
 *   ./smartphone /dev/ttyACM0 */
#include <sp_velk.h>
#include <stdio.h>
#include <velk.h>

/* Whether it worked. If not, says why. */
static int succeeded(VELK_RESULT result, const char* what) {
  if (result != VELK_SUCCESS) fprintf(stderr, "%s: %s\n", what, SP_VELK_GetErrorString(result));
  return result == VELK_SUCCESS;
}

static int show_phone(void) {
  VerInfo_V2_Cnf info;
  if (!succeeded(SP_VELK_GetTargetVerInfoV2(&info, NULL, NULL), "Versions")) return 0;
  printf("  the smartphone has the chip %.64s and runs %.64s\n", info.BB_CHIP, info.SW_VER);
  return 1;
}

/* The same handle and port serve the modem too. */
static int show_modem(const VELK_COMPORT_INFO* port) {
  const VELK_ConnectModemRequest modem = {.port = *port,
                                          .connection_kind = VELK_IO_CHANNEL_USB,
                                          .md_srv = VELK_MODEM_SRV_DHL,
                                          .md_ch_type = VELK_MODEM_CH_TUNNEL,
                                          .connectTimoutInMs = 30000};
  VerInfo_Cnf info;
  if (!succeeded(VELK_ConnectModem_r(0, &modem, NULL), "Modem") ||
      !succeeded(VELK_GetTargetVerInfoEx(&info), "The modem's versions")) {
    return 0;
  }
  printf("  its modem runs %s\n", info.SW_VER);
  return 1;
}

int main(int argc, char** argv) {
  int ok;
  if (argc != 2) {
    fprintf(stderr, "usage: %s PORT\n", argv[0]);
    return 2;
  }
  const VELK_COMPORT_INFO port = {.port_name = argv[1]};
  const VELK_ConnectByUSB_Req phone = {.ms_connect_timeout = 30000};
  VELK_ConnectByUSB_Report report;
  ok = succeeded(SP_VELK_Init(NULL), "Start") &&
       succeeded(SP_VELK_ConnectInVelkModeByUSB_Ex_r(0, &phone, NULL, &report, &port), argv[1]) &&
       show_phone() && show_modem(&port);
  SP_VELK_Deinit(); /* closes the port; switch_off.c shows other ways to take leave */
  return ok ? 0 : 1;
}
