/* Measures a signal with each of a modem's radios.
 *
 *   cc measure.c $(pkg-config --cflags --libs velk) -o measure
 *   ./measure /dev/ttyACM0 */
#include <stdio.h>
#include <velk.h>

enum { kTimeout = 5000 /* ms */ };

/* Whether it worked. If not, says why. */
static int succeeded(VELK_RESULT result, const char* what) {
  if (result != VELK_SUCCESS) fprintf(stderr, "%s: %s\n", what, VELK_GetErrorString(result));
  return result == VELK_SUCCESS;
}

/* Some targets answer, but have no level to tell. The unit is that of the target's software: this
 * takes it for eighths of a dBm, as the simulated phone's are. */
static int show(const char* radio, int is_valid, int level) {
  if (is_valid) printf("  %s: %.1f dBm\n", radio, level / 8.0);
  return succeeded(is_valid ? VELK_SUCCESS : VELK_FAILED, radio);
}

static int measure_gsm(void) {
  const RfPm_Req request = {.arfcn = 62, .sampleNoPerFrame = 12, .gain = 40, .frames = 20};
  RfPm_Cnf result;
  return succeeded(VELK_Rf_PmEx(kTimeout, &request, &result), "GSM") &&
         show("GSM, channel 62", result.ok, result.power);
}

static int measure_wcdma(void) {
  const URfTestCmdRSSI request = {.num_freq = 1, .dl_freq = {10700}, .hwAGC = 1};
  URfTestResultRSSI result;
  return succeeded(VELK_3Grf_Rssi(kTimeout, &request, &result), "WCDMA") &&
         show("WCDMA, channel 10700", result.ok, result.rssi[0]);
}

static int measure_tdscdma(void) {
  int16_t level;
  uint16_t power;
  uint8_t gain;
  const AST_RESULT result = AST_CAL_agc_ex(kTimeout, 10055, 4096, 0, 40, 0, &level, &power, &gain);
  return show("TD-SCDMA, channel 10055", result == AST_SUCCESS, level);
}

static int measure_lte(void) {
  const ERfTestCmdRSSI request = {.band = 1, .num_freq = 1, .dl_freq = {21400}};
  ERfTestResultRSSI result;
  return succeeded(VELK_ERf_Rssi(&request, kTimeout, &result), "LTE") &&
         show("LTE, 2140 MHz", result.num_freq != 0, result.rssi[0]);
}

static int measure_nr(void) {
  const MMRfTestCmd_En_RssiV8 request = {
      .rat = MMTST_RAT_NR, .dl_freq = {3500000}, .band = 78, .num_freq = 1};
  MMRfTestResult_En_RssiV8 result;
  return succeeded(VELK_MMRf_EN_Rssi_V8_r(0, kTimeout, &request, &result), "NR") &&
         show("NR, 3500 MHz", result.num_freq != 0, result.output.sc.rssi[0][0]);
}

static int measure_all(void) {
  int (*const radios[])(void) = {measure_gsm, measure_wcdma, measure_tdscdma, measure_lte,
                                 measure_nr};
  int ok = 1;
  for (size_t i = 0; i < sizeof radios / sizeof *radios; ++i) ok = radios[i]() && ok;
  return ok;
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
       succeeded(VELK_ConnectModem_r(0, &modem, NULL), argv[1]) && measure_all();
  VELK_Deinit();
  return ok ? 0 : 1;
}
