/* Changes a path loss in the LTE radio's calibration data, and reads it back.
 *
 *   cc calibrate_lte.c $(pkg-config --cflags --libs velk) -o calibrate_lte
 *   ./calibrate_lte /dev/ttyACM0 */
#include <stdio.h>
#include <velk.h>

enum { kTimeout = 5000 /* ms */, kBandIndex = 1 };

/* Whether it worked. If not, says why. */
static int succeeded(VELK_RESULT result, const char* what) {
  if (result != VELK_SUCCESS) fprintf(stderr, "%s: %s\n", what, VELK_GetErrorString(result));
  return result == VELK_SUCCESS;
}

/* Leaves the other values of the table as they are. */
static int calibrate(uint16_t frequency, int16_t loss) {
  ERfRSSIBandGainTable table, back;
  if (!succeeded(VELK_ERf_GetPathLossSetting(kBandIndex, kTimeout, &table), "Read")) return 0;
  table.dlMainFrequency[0] = frequency;
  table.pathlossMainData[0].gain_of_dl_freq[0].lna_mode[0] = loss;
  if (!succeeded(VELK_ERf_SetPathLossSetting(kBandIndex, &table, kTimeout), "Write") ||
      !succeeded(VELK_ERf_GetPathLossSetting(kBandIndex, kTimeout, &back), "Read back")) {
    return 0;
  }
  const int16_t stored = back.pathlossMainData[0].gain_of_dl_freq[0].lna_mode[0];
  printf("  path loss at %.1f MHz: wrote %d, read %d\n", frequency / 10.0, loss, stored);
  return succeeded(stored == loss ? VELK_SUCCESS : VELK_FAILED, "Comparison");
}

int main(int argc, char** argv) {
  int ok;
  if (argc != 2) {
    fprintf(stderr, "usage: %s PORT\n", argv[0]);
    return 2;
  }
  const VELK_ConnectModemRequest modem = {.port.port_name = argv[1],
                                          .connection_kind = VELK_IO_CHANNEL_USB,
                                          .connectTimoutInMs = 30000};
  ok = succeeded(VELK_Init(NULL), "Start") &&
       succeeded(VELK_ConnectModem_r(0, &modem, NULL), argv[1]) && calibrate(21400, 12);
  VELK_Deinit();
  return ok ? 0 : 1;
}
