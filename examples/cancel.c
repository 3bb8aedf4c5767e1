/* Lets Ctrl+C end a long call: here the wait for a modem that may never answer.
 *
 *   cc cancel.c $(pkg-config --cflags --libs velk) -pthread -o cancel
 *   ./cancel /dev/ttyACM0 */
#define _POSIX_C_SOURCE 200809L
#include <pthread.h>
#include <signal.h>
#include <stdio.h>
#include <velk.h>

/* A thread takes the signal, since a signal handler may not call the library. */
static void* end_calls(void* signals) {
  int signal;
  while (sigwait(signals, &signal) == 0) VELK_CancelAllBlockingCall();
  return NULL;
}

int main(int argc, char** argv) {
  static sigset_t signals;
  pthread_t thread;
  VELK_RESULT result;
  if (argc != 2) {
    fprintf(stderr, "usage: %s PORT\n", argv[0]);
    return 2;
  }
  sigemptyset(&signals);
  sigaddset(&signals, SIGINT);
  pthread_sigmask(SIG_BLOCK, &signals, NULL); /* before the library starts threads of its own */
  if (pthread_create(&thread, NULL, end_calls, &signals) != 0) return 1;

  const VELK_ConnectModemRequest modem = {.port.port_name = argv[1],
                                          .connection_kind = VELK_IO_CHANNEL_USB,
                                          .connectTimoutInMs = 3600000};
  result = VELK_Init(NULL);
  printf("  waiting for the modem; Ctrl+C ends that\n");
  fflush(stdout);
  if (result == VELK_SUCCESS) result = VELK_ConnectModem_r(0, &modem, NULL);
  if (result == VELK_SUCCESS) printf("  it answers\n");
  if (result != VELK_SUCCESS) fprintf(stderr, "%s: %s\n", argv[1], VELK_GetErrorString(result));
  VELK_Deinit();
  return result == VELK_SUCCESS ? 0 : 1;
}
