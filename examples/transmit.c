/* Transmits a test signal with a modem's NR radio, until a key is pressed.
 *
 *   cc transmit.c $(pkg-config --cflags --libs velk) -o transmit
 *   ./transmit /dev/ttyACM0 */
#include <stdio.h>
#include <velk.h>

enum { kTimeout = 5000 /* ms */ };

/* Whether it worked. If not, says why. */
static int succeeded(VELK_RESULT result, const char* what) {
  if (result != VELK_SUCCESS) fprintf(stderr, "%s: %s\n", what, VELK_GetErrorString(result));
  return result == VELK_SUCCESS;
}

static int transmit(void) {
  const NRfTestCmd_StartPuschTxCaV7 signal = {
      .puschOpMode = NRF_PUSCH_NORMAL,
      .puschTxInput.normalPuschTxReq = {.ulCCNum = 1, .carrier = {{.txScs = NRF_SCS_30KHZ}}}};
  uint32_t status;
  if (!succeeded(VELK_NRf_TxPusch_V7_r(0, kTimeout, &signal, &status), "Start")) return 0;
  /* The call succeeds when the target has taken the request; layer 1 may still refuse it. */
  if (status != 0) {
    fprintf(stderr, "Start: status %u\n", status);
  } else {
    printf("  it transmits; press Enter to stop\n");
    getchar();
  }
  return succeeded(VELK_NRf_TestStop_V7_r(0, kTimeout), "Stop") && status == 0;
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
       succeeded(VELK_ConnectModem_r(0, &modem, NULL), argv[1]) && transmit();
  VELK_Deinit();
  return ok ? 0 : 1;
}
