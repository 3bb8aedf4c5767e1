/* Sends a command to a smartphone's GPS receiver.
 *
 *   cc gps.c $(pkg-config --cflags --libs velk) -o gps
 *   ./gps /dev/ttyACM0 '$PSIM*07'
 *
 * The command is in the language of your receiver. */
#include <sp_velk.h>
#include <stdio.h>
#include <string.h>

enum { kTimeout = 5000 /* ms */ };

/* Whether it worked. If not, says why. */
static int succeeded(VELK_RESULT result, const char* what) {
  if (result != VELK_SUCCESS) fprintf(stderr, "%s: %s\n", what, SP_VELK_GetErrorString(result));
  return result == VELK_SUCCESS;
}

static int ask(const char* text) {
  GPS_CMD command;
  GPS_ACK_BUF answer;
  snprintf(command.buff, sizeof command.buff, "%s\r\n", text); /* which end each sentence */
  command.len = strlen(command.buff);
  if (!succeeded(SP_VELK_GPS_Open(kTimeout), "Switching on")) return 0;
  const int ok = succeeded(SP_VELK_GPS_SendCommand(kTimeout, &command, &answer, NULL), text);
  if (ok) printf("  %.*s\n", (int)answer.len, answer.buff);
  return succeeded(SP_VELK_GPS_Close(kTimeout), "Switching off") && ok;
}

int main(int argc, char** argv) {
  int ok;
  if (argc != 3) {
    fprintf(stderr, "usage: %s PORT COMMAND\n", argv[0]);
    return 2;
  }
  const VELK_COMPORT_INFO port = {.port_name = argv[1]};
  const VELK_ConnectByUSB_Req phone = {.ms_connect_timeout = 30000};
  VELK_ConnectByUSB_Report report;
  ok = succeeded(SP_VELK_Init(NULL), "Start") &&
       succeeded(SP_VELK_ConnectInVelkModeByUSB_Ex_r(0, &phone, NULL, &report, &port), argv[1]) &&
       ask(argv[2]);
  SP_VELK_Deinit();
  return ok ? 0 : 1;
}
