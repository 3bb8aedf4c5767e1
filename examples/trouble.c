/* What a program sees when a modem doesn't answer, when another thread has enough of waiting, and
 * when somebody pulls the cable.
 *
 *   cc trouble.c $(pkg-config --cflags --libs velk) -o trouble
 *   velk-simulator &
 *   ./trouble DEVICE
 *
 * The simulated phone makes the trouble: nobody answers at one of its registers, and another one
 * hangs up. */
#include <stdio.h>
#include <threads.h>
#include <time.h>
#include <velk.h>

enum { SILENT_REGISTER = 0x7FFFFFFE, UNPLUGGING_REGISTER = 0x7FFFFFFF };

static void read_register(const char* what, uint32_t address, unsigned ms_timeout) {
  const RegRead_Req req = {.addr = address};
  RegRead_Cnf cnf;
  struct timespec start, end;
  VELK_RESULT result;
  timespec_get(&start, TIME_UTC);
  result = VELK_BB_RegRead_Ex(ms_timeout, &req, &cnf);
  timespec_get(&end, TIME_UTC);
  printf("  %-32s %-50s %4.0f ms\n", what, VELK_GetErrorString(result),
         (end.tv_sec - start.tv_sec) * 1e3 + (end.tv_nsec - start.tv_nsec) / 1e6);
}

static int cancel_soon(void* unused) {
  (void)unused;
  thrd_sleep(&(struct timespec){.tv_nsec = 100000000}, NULL);
  VELK_CancelAllBlockingCall();
  return 0;
}

int main(int argc, char** argv) {
  thrd_t other;
  VELK_RESULT result;
  VELK_ConnectModemRequest request = {.connection_kind = VELK_IO_CHANNEL_USB,
                                      .connectTimoutInMs = 1000};
  if (argc != 2) {
    fprintf(stderr, "usage: %s DEVICE\n", argv[0]);
    return 2;
  }
  request.port.port_name = argv[1];
  result = VELK_Init(NULL);
  if (result == VELK_SUCCESS) result = VELK_ConnectModem_r(0, &request, NULL);
  if (result != VELK_SUCCESS) {
    fprintf(stderr, "Connect: %s\n", VELK_GetErrorString(result));
    return 1;
  }
  read_register("An answer:", 1, 5000);
  read_register("No answer within 200 ms:", SILENT_REGISTER, 200);
  if (thrd_create(&other, cancel_soon, NULL) == thrd_success) {
    read_register("Cancelled by another thread:", SILENT_REGISTER, 5000);
    thrd_join(other, NULL);
  }
  read_register("Meanwhile the modem is well:", 1, 5000);
  read_register("Somebody pulls the cable:", UNPLUGGING_REGISTER, 200);
  read_register("The next request:", 1, 5000);
  VELK_Deinit();
  return 0;
}
