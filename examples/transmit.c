/* Transmits a test signal with a modem's NR radio, until Enter or Ctrl+C is pressed.
 *
 *   cc transmit.c $(pkg-config --cflags --libs velk) -o transmit
 *   ./transmit /dev/ttyACM0 */
#define _GNU_SOURCE /* for ppoll */
#include <poll.h>
#include <signal.h>
#include <stdio.h>
#include <velk.h>

enum { kTimeout = 5000 /* ms */ };

/* Whether it worked. If not, says why. */
static int succeeded(VELK_RESULT result, const char* what) {
  if (result != VELK_SUCCESS) fprintf(stderr, "%s: %s\n", what, VELK_GetErrorString(result));
  return result == VELK_SUCCESS;
}

static void wake(int signal) { (void)signal; }

/* Signals wait until there is something to stop: else the phone would go on transmitting. */
static void hold_signals(sigset_t* before) {
  const int endings[] = {SIGINT, SIGTERM, SIGHUP};
  const struct sigaction action = {.sa_handler = wake};
  sigset_t held;
  sigemptyset(&held);
  for (int i = 0; i < 3; ++i) {
    sigaddset(&held, endings[i]);
    sigaction(endings[i], &action, NULL);
  }
  sigprocmask(SIG_BLOCK, &held, before);
}

static int transmit(void) {
  const NRfTestCmd_StartPuschTxCaV7 signal = {
      .puschOpMode = NRF_PUSCH_NORMAL,
      .puschTxInput.normalPuschTxReq = {.ulCCNum = 1, .carrier = {{.txScs = NRF_SCS_30KHZ}}}};
  struct pollfd keys = {.fd = 0, .events = POLLIN};
  sigset_t before;
  uint32_t status;
  hold_signals(&before);
  if (!succeeded(VELK_NRf_TxPusch_V7_r(0, kTimeout, &signal, &status), "Start")) return 0;
  /* The call succeeds when the target has taken the request; layer 1 may still refuse it. */
  if (status != 0) {
    fprintf(stderr, "Start: status %u\n", status);
  } else {
    printf("  it transmits; press Enter to stop\n");
    fflush(stdout);
    if (ppoll(&keys, 1, NULL, &before) > 0) getchar();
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
