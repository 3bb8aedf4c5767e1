/* Looks for a station with a smartphone's FM receiver, and shows how strong it is.
 *
 *   cc fm.c $(pkg-config --cflags --libs velk) -o fm
 *   ./fm /dev/ttyACM0 */
#include <sp_velk.h>
#include <stdio.h>

enum { kTimeout = 5000 /* ms */ };

/* Whether it worked. If not, says why. */
static int succeeded(VELK_RESULT result, const char* what) {
  if (result != VELK_SUCCESS) fprintf(stderr, "%s: %s\n", what, SP_VELK_GetErrorString(result));
  return result == VELK_SUCCESS;
}

static int listen(void) {
  const FM_FreqRange band = {875, 1080}; /* in 100 kHz */
  FM_ValidFreq found;
  FM_SignalValue signal;
  if (!succeeded(SP_VELK_FM_SearchNextFreq(kTimeout, &band, &found), "Search") ||
      !succeeded(found.m_ucExit == 1 ? VELK_SUCCESS : VELK_FAILED, "No station")) {
    return 0;
  }
  const FM_CurFreq station = {found.m_i2ValidFreq};
  if (!succeeded(SP_VELK_FM_GetRSSI(kTimeout, &station, &signal), "Level")) return 0;
  printf("  FM station at %.1f MHz, level %d\n", station.m_i2CurFreq / 10.0,
         signal.m_ucSignalLevel);
  return 1;
}

static int try_receiver(void) {
  if (!succeeded(SP_VELK_FM_PowerOn(kTimeout), "Switching on")) return 0;
  const int ok = listen();
  return succeeded(SP_VELK_FM_PowerOff(kTimeout), "Switching off") && ok;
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
       try_receiver();
  SP_VELK_Deinit();
  return ok ? 0 : 1;
}
