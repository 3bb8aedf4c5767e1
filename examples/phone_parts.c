/* Tests some parts of a smartphone: its battery, a sensor and the memory card.
 *
 *   cc phone_parts.c $(pkg-config --cflags --libs velk) -o phone_parts
 *   ./phone_parts /dev/ttyACM0 */
#include <sp_velk.h>
#include <stdio.h>

enum { kTimeout = 5000 /* ms */ };

/* Whether it worked. If not, says why. */
static int succeeded(VELK_RESULT result, const char* what) {
  if (result != VELK_SUCCESS) fprintf(stderr, "%s: %s\n", what, SP_VELK_GetErrorString(result));
  return result == VELK_SUCCESS;
}

static int show_battery(void) {
  int32_t voltage, capacity;
  if (!succeeded(SP_VELK_ADC_GetBatVol(kTimeout, &voltage), "Voltage") ||
      !succeeded(SP_VELK_ADC_GetBatCapacity(kTimeout, &capacity), "Capacity")) {
    return 0;
  }
  printf("  battery: voltage %d, capacity %d\n", voltage, capacity);
  return 1;
}

static int show_sensor(void) {
  const SENSOR_READ_RAW_REQ request = {0};
  SENSOR_AXES axes;
  if (!succeeded(SP_VELK_GS_Read_Raw(kTimeout, &request, &axes), "Acceleration")) return 0;
  printf("  acceleration: x %d, y %d, z %d\n", axes.x, axes.y, axes.z);
  return 1;
}

static int show_card(void) {
  const FT_SDCARD_REQ request = {0};
  FT_SDCARD_CNF card;
  if (!succeeded(SP_VELK_SDCARD_Query(kTimeout, &request, &card), "Memory card")) return 0;
  printf("  memory card: speed class %u\n", card.SpeedClass);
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
       show_battery() && show_sensor() && show_card();
  SP_VELK_Deinit();
  return ok ? 0 : 1;
}
