/* Takes leave of a smartphone in test mode: it switches off, or starts anew.
 *
 *   cc switch_off.c $(pkg-config --cflags --libs velk) -o switch_off
 *   ./switch_off /dev/ttyACM0 reboot */
#include <sp_velk.h>
#include <stdio.h>
#include <string.h>

/* Whether it worked. If not, says why. */
static int succeeded(VELK_RESULT result, const char* what) {
  if (result != VELK_SUCCESS) fprintf(stderr, "%s: %s\n", what, SP_VELK_GetErrorString(result));
  return result == VELK_SUCCESS;
}

/* The phone confirms none of these. They succeed when they were sent and the port is closed. */
static VELK_RESULT leave(const char* how) {
  if (strcmp(how, "reboot") == 0) return SP_VELK_CloseComPortReboot();
  if (strcmp(how, "recovery") == 0) {
    const VELK_DISCONN_REQ request = {.type = FT_CTRL_REBOOT_RECOVERY};
    return SP_VELK_Disconnection_r(0, &request, NULL);
  }
  return strcmp(how, "off") == 0 ? SP_VELK_DisconnectWithTarget() : VELK_INVALID_ARGUMENTS;
}

int main(int argc, char** argv) {
  int ok;
  if (argc != 3) {
    fprintf(stderr, "usage: %s PORT off|reboot|recovery\n", argv[0]);
    return 2;
  }
  const VELK_COMPORT_INFO port = {.port_name = argv[1]};
  const VELK_ConnectByUSB_Req phone = {.ms_connect_timeout = 30000};
  VELK_ConnectByUSB_Report report;
  ok = succeeded(SP_VELK_Init(NULL), "Start") &&
       succeeded(SP_VELK_ConnectInVelkModeByUSB_Ex_r(0, &phone, NULL, &report, &port), argv[1]) &&
       succeeded(leave(argv[2]), argv[2]);
  SP_VELK_Deinit();
  return ok ? 0 : 1;
}
