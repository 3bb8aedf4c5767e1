/* Backs the NVRAM of a smartphone's application processor up, or restores it. backup.c does the
 * same for the modem's calibration data.
 *
 *   cc phone_backup.c $(pkg-config --cflags --libs velk) -o phone_backup
 *   ./phone_backup /dev/ttyACM0 save nvram.map nvram.dat
 *   ./phone_backup /dev/ttyACM0 restore nvram.map nvram.dat */
#include <sp_velk.h>
#include <stdio.h>
#include <string.h>

enum { kTimeout = 5000 /* ms */ };

/* Whether it worked. If not, says why. */
static int succeeded(VELK_RESULT result, const char* what) {
  if (result != VELK_SUCCESS) fprintf(stderr, "%s: %s\n", what, SP_VELK_GetErrorString(result));
  return result == VELK_SUCCESS;
}

static VELK_RESULT move(int saves, const char* map, const char* data) {
  return saves ? SP_VELK_Nvram_Backup(kTimeout, map, data)
               : SP_VELK_Nvram_Restore(kTimeout, map, data);
}

int main(int argc, char** argv) {
  int ok;
  if (argc != 5 || (strcmp(argv[2], "save") != 0 && strcmp(argv[2], "restore") != 0)) {
    fprintf(stderr, "usage: %s PORT save|restore MAP DATA\n", argv[0]);
    return 2;
  }
  const VELK_COMPORT_INFO port = {.port_name = argv[1]};
  const VELK_ConnectByUSB_Req phone = {.ms_connect_timeout = 30000};
  VELK_ConnectByUSB_Report report;
  ok = succeeded(SP_VELK_Init(NULL), "Start") &&
       succeeded(SP_VELK_ConnectInVelkModeByUSB_Ex_r(0, &phone, NULL, &report, &port), argv[1]) &&
       succeeded(move(argv[2][0] == 's', argv[3], argv[4]), argv[2]);
  SP_VELK_Deinit();
  return ok ? 0 : 1;
}
