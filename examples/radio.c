/* Measures a signal with each radio of a modem in test mode, and starts a transmission.
 *
 *   cc radio.c $(pkg-config --cflags --libs velk) -o radio
 *   ./radio /dev/ttyACM0 */
#include <stdio.h>
#include <velk.h>

enum { kTimeout = 1000 }; /* ms */

/* Whether it worked. If not, says why. */
static int succeeded(VELK_RESULT result, const char* what) {
  if (result != VELK_SUCCESS) fprintf(stderr, "%s: %s\n", what, VELK_GetErrorString(result));
  return result == VELK_SUCCESS;
}

/* Targets tell levels in eighths of a dBm. */
static void show(const char* radio, int level) { printf("  %s: %.1f dBm\n", radio, level / 8.0); }

/* The GSM radio calls back, on a thread of the library. */
static void show_gsm(const RfPm_Cnf* cnf, int16_t token, void* user) {
  (void)token;
  (void)user;
  show("GSM, channel 62", cnf->power);
}

static int measure_gsm(void) {
  const RfPm_Req request = {.arfcn = 62, .sampleNoPerFrame = 12, .gain = 40, .frames = 20};
  return succeeded(VELK_Rf_PM(&request, show_gsm, NULL, NULL), "GSM");
}

static int measure_wcdma(void) {
  const URfTestCmdRSSI request = {.num_freq = 1, .dl_freq = {10700}, .hwAGC = 1};
  URfTestResultRSSI result;
  if (!succeeded(VELK_3Grf_Rssi(kTimeout, &request, &result), "WCDMA")) return 0;
  show("WCDMA, channel 10700", result.rssi[0]);
  return 1;
}

static int measure_lte(void) {
  const ERfTestCmdRSSI request = {.band = 1, .num_freq = 1, .dl_freq = {21400}};
  ERfTestResultRSSI result;
  if (!succeeded(VELK_ERf_Rssi(&request, kTimeout, &result), "LTE")) return 0;
  show("LTE, 2140 MHz", result.rssi[0]);
  return 1;
}

static int measure_shared(void) {
  const MMRfTestCmd_En_RssiV8 request = {
      .rat = MMTST_RAT_NR, .dl_freq = {3500000}, .band = 78, .num_freq = 1};
  MMRfTestResult_En_RssiV8 result;
  if (!succeeded(VELK_MMRf_EN_Rssi_V8_r(0, kTimeout, &request, &result), "Multi-mode")) return 0;
  show("Multi-mode, NR at 3500 MHz", result.output.sc.rssi[0][0]);
  return 1;
}

static int transmit_nr(void) {
  const NRfTestCmd_StartPuschTxCaV7 request = {
      .puschOpMode = NRF_PUSCH_NORMAL,
      .puschTxInput.normalPuschTxReq = {.ulCCNum = 1, .carrier = {{.txScs = NRF_SCS_30KHZ}}}};
  uint32_t status;
  if (!succeeded(VELK_NRf_TxPusch_V7_r(0, kTimeout, &request, &status), "NR transmission") ||
      !succeeded(VELK_NRf_TestStop_V7_r(0, kTimeout), "NR stop")) {
    return 0;
  }
  /* The call succeeds when the target has taken the request; layer 1 may still refuse it. */
  if (status != 0) {
    fprintf(stderr, "NR transmission: status %u\n", status);
    return 0;
  }
  printf("  NR transmission started and stopped\n");
  return 1;
}

int main(int argc, char** argv) {
  int ok;
  VELK_ConnectModemRequest request = {.connection_kind = VELK_IO_CHANNEL_USB,
                                      .connectTimoutInMs = 30000};
  if (argc < 2) {
    fprintf(stderr, "usage: %s DEVICE\n", argv[0]);
    return 2;
  }
  request.port.port_name = argv[1];
  if (!succeeded(VELK_Init(NULL), "Start")) return 1;
  ok = succeeded(VELK_ConnectModem_r(0, &request, NULL), "Connect") && measure_gsm() &&
       measure_wcdma() && measure_lte() && measure_shared() && transmit_nr();
  VELK_Deinit();
  return ok ? 0 : 1;
}
