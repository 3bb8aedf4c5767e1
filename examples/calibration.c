/* Lets the GSM radio measure a list of channels, writes the path losses that follow from it, and
 * reads them back. A generator is expected to send each channel at -58 dBm.
 *
 *   cc calibration.c $(pkg-config --cflags --libs velk) -o calibration
 *   ./calibration /dev/ttyACM0 */
#include <stdio.h>
#include <string.h>
#include <velk.h>

enum { kTimeout = 1000 }; /* ms */
enum { kSent = -58 * 8 }; /* in eighths of a dBm, as targets tell levels */
enum { kChannels = 3, kMostPolls = 1000 };
static const int16_t kArfcn[kChannels] = {1, 62, 124};

/* Whether it worked. If not, says why. */
static int succeeded(VELK_RESULT result, const char* what) {
  if (result != VELK_SUCCESS) fprintf(stderr, "%s: %s\n", what, VELK_GetErrorString(result));
  return result == VELK_SUCCESS;
}

static int measure(Rf_DTS_CNF_T* measured) {
  Rf_DTS_REQ_T list = {.pl_cal = 1, .step_cnt = kChannels};
  VELK_RESULT result = VELK_RF_NOT_FINISHED;
  for (int i = 0; i < kChannels; ++i) {
    list.PathLossDSS[i] =
        (RfFdtPathLossStep){.band = FrequencyBand900, .arfcn = kArfcn[i], .repeat_cnt = 1};
  }
  if (!succeeded(VELK_Rf_StartFdtDLNotWaitResult(kTimeout, &list), "Start of the list")) return 0;
  for (int polls = 0; polls < kMostPolls && result == VELK_RF_NOT_FINISHED; ++polls) {
    result = VELK_Rf_GetFdtDL(kTimeout, measured);
  }
  return succeeded(result, "Result of the list");
}

/* The table has all bands, so those of the others are read first. */
static int calibrate(const Rf_DTS_CNF_T* measured) {
  RfSetRxPathLoss_Req written = {.is_uplate_to_NVRAM = 0}; /* until the phone is switched off */
  RfTestCmdSetGetRxPathLoss told;
  if (!succeeded(VELK_Rf_GetRxPathLoss(kTimeout, &written.table), "Path losses")) return 0;
  for (int i = 0; i < kChannels; ++i) {
    RfRxPathLossEntry* entry = &written.table.rx_pathloss[FrequencyBand900][i];
    entry->max_arfcn = kArfcn[i];
    entry->path_loss_H = (int8_t)(kSent - measured->PLResult.power[i]);
    printf("  Channel %3d: %.1f dBm, path loss %.1f dB\n", kArfcn[i],
           measured->PLResult.power[i] / 8.0, entry->path_loss_H / 8.0);
  }
  if (!succeeded(VELK_Rf_SetRxPathLoss(kTimeout, &written), "Writing") ||
      !succeeded(VELK_Rf_GetRxPathLoss(kTimeout, &told), "Reading back")) {
    return 0;
  }
  if (memcmp(&told, &written.table, sizeof told) != 0) {
    fprintf(stderr, "The phone tells other path losses than it got\n");
    return 0;
  }
  printf("  Path losses written and read back\n");
  return 1;
}

int main(int argc, char** argv) {
  int ok;
  Rf_DTS_CNF_T measured;
  VELK_ConnectModemRequest request = {.connection_kind = VELK_IO_CHANNEL_USB,
                                      .connectTimoutInMs = 30000};
  if (argc < 2) {
    fprintf(stderr, "usage: %s DEVICE\n", argv[0]);
    return 2;
  }
  request.port.port_name = argv[1];
  if (!succeeded(VELK_Init(NULL), "Start")) return 1;
  ok = succeeded(VELK_ConnectModem_r(0, &request, NULL), "Connect") && measure(&measured) &&
       calibrate(&measured);
  VELK_Deinit();
  return ok ? 0 : 1;
}
