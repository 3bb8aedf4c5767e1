/* Installs an attestation key in a smartphone.
 *
 *   cc install_key.c $(pkg-config --cflags --libs velk) -o install_key
 *   ./install_key /dev/ttyACM0 key.bin */
#include <sp_velk.h>
#include <stdio.h>

enum { kTimeout = 5000 /* ms */ };

/* Whether it worked. If not, says why. */
static int succeeded(VELK_RESULT result, const char* what) {
  if (result != VELK_SUCCESS) fprintf(stderr, "%s: %s\n", what, SP_VELK_GetErrorString(result));
  return result == VELK_SUCCESS;
}

int main(int argc, char** argv) {
  int ok;
  if (argc != 3) {
    fprintf(stderr, "usage: %s PORT KEY_FILE\n", argv[0]);
    return 2;
  }
  const VELK_COMPORT_INFO port = {.port_name = argv[1]};
  const VELK_ConnectByUSB_Req phone = {.ms_connect_timeout = 30000};
  VELK_ConnectByUSB_Report report;
  ok = succeeded(SP_VELK_Init(NULL), "Start") &&
       succeeded(SP_VELK_ConnectInVelkModeByUSB_Ex_r(0, &phone, NULL, &report, &port), argv[1]) &&
       succeeded(SP_VELK_AttestationKey_Install_Set(kTimeout, argv[2], NULL), argv[2]);
  SP_VELK_Deinit();
  return ok ? 0 : 1;
}
