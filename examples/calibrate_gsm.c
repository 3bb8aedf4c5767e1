/* Calibrates the GSM radio's receiver in one band: measures some channels, and gives the phone the
 * path losses that follow, to use and to store. A generator is expected to send each channel at -58
 * dBm.
 *
 *   cc calibrate_gsm.c $(pkg-config --cflags --libs velk) -o calibrate_gsm
 *   ./calibrate_gsm /dev/ttyACM0 */
#include <stdio.h>
#include <velk.h>

enum { kTimeout = 10000 /* ms */ };
enum { kSent = -58 * 8 }; /* in eighths of a dBm, as the simulated phone tells levels */
enum { kChannels = 3 };
static const FrequencyBand kBand = FrequencyBand900;
static const int16_t kArfcn[kChannels] = {1, 62, 124};

/* Whether it worked. If not, says why. */
static int succeeded(VELK_RESULT result, const char* what) {
  if (result != VELK_SUCCESS) fprintf(stderr, "%s: %s\n", what, VELK_GetErrorString(result));
  return result == VELK_SUCCESS;
}

static int measure(RfFdtPathLossResult50P* levels) {
  Rf_DTS_REQ_T list = {.pl_cal = 1, .step_cnt = kChannels};
  Rf_DTS_CNF_T result;
  for (int i = 0; i < kChannels; ++i) {
    list.PathLossDSS[i] = (RfFdtPathLossStep){.band = kBand, .arfcn = kArfcn[i], .repeat_cnt = 1};
  }
  if (!succeeded(VELK_Rf_StartFdtDL(kTimeout, &list, &result), "Measurement")) return 0;
  *levels = result.PLResult;
  if (!levels->ok) fprintf(stderr, "Measurement: the radio didn't finish it\n");
  return levels->ok;
}

/* The table has all bands, so the others are read first. */
static int calibrate(const RfFdtPathLossResult50P* levels) {
  RfSetRxPathLoss_Req all = {.is_uplate_to_NVRAM = 1};
  if (!succeeded(VELK_Rf_GetRxPathLoss(kTimeout, &all.table), "Old path losses")) return 0;
  for (int i = 0; i < kChannels; ++i) {
    const int loss = kSent - levels->power[i];
    RfRxPathLossEntry* entry = &all.table.rx_pathloss[kBand][i];
    printf("  channel %3d: %.1f dBm, so the path loses %.1f dB\n", kArfcn[i],
           levels->power[i] / 8.0, loss / 8.0);
    if (loss < INT8_MIN || loss > INT8_MAX) {
      fprintf(stderr, "Channel %d: is the generator connected?\n", kArfcn[i]);
      return 0;
    }
    entry->max_arfcn = kArfcn[i];
    entry->path_loss_H = (int8_t)loss;
  }
  return succeeded(VELK_Rf_SetRxPathLoss(kTimeout, &all), "New path losses");
}

int main(int argc, char** argv) {
  RfFdtPathLossResult50P levels;
  int ok;
  if (argc != 2) {
    fprintf(stderr, "usage: %s PORT\n", argv[0]);
    return 2;
  }
  const VELK_ConnectModemRequest modem = {.port.port_name = argv[1],
                                          .connection_kind = VELK_IO_CHANNEL_USB,
                                          .connectTimoutInMs = 30000};
  ok = succeeded(VELK_Init(NULL), "Start") &&
       succeeded(VELK_ConnectModem_r(0, &modem, NULL), argv[1]) && measure(&levels) &&
       calibrate(&levels);
  VELK_Deinit();
  return ok ? 0 : 1;
}
