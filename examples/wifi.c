/* Asks a smartphone's Wi-Fi chip who it is, and how warm.
 *
 *   cc wifi.c $(pkg-config --cflags --libs velk) -o wifi
 *   ./wifi /dev/ttyACM0 */
#include <sp_velk.h>
#include <stdio.h>

enum { kTimeout = 5000 /* ms */ };

/* Whether it worked. If not, says why. */
static int succeeded(VELK_RESULT result, const char* what) {
  if (result != VELK_SUCCESS) fprintf(stderr, "%s: %s\n", what, SP_VELK_GetErrorString(result));
  return result == VELK_SUCCESS;
}

static int show_chip(void) {
  uint32_t chip, heat;
  int32_t is_on = 1;
  if (!succeeded(SP_VELK_WiFi_GetChipVersion(kTimeout, &chip), "Chip") || /* always first */
      !succeeded(SP_VELK_WiFi_setThermoEn(kTimeout, 1), "Thermometer") ||
      !succeeded(SP_VELK_WiFi_queryThermoInfo(kTimeout, &is_on, &heat), "Thermometer")) {
    return 0;
  }
  printf("  Wi-Fi chip %04X, its thermometer at %u\n", chip, heat);
  return 1;
}

static int try_wifi(void) {
  if (!succeeded(SP_VELK_WIFI_OPEN(kTimeout), "Switching on")) return 0;
  const int ok = show_chip();
  return succeeded(SP_VELK_WIFI_CLOSE(kTimeout), "Switching off") && ok;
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
       try_wifi();
  SP_VELK_Deinit();
  return ok ? 0 : 1;
}
