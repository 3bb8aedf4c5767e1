/* Works with several phones side by side: a thread and a handle for each.
 *
 *   cc many_phones.c $(pkg-config --cflags --libs velk) -pthread -o many_phones
 *   ./many_phones /dev/ttyACM0 /dev/ttyACM1 */
#include <stdio.h>
#include <threads.h>
#include <velk.h>

enum { MOST_PHONES = 32 };

/* Whether it worked. If not, says why. */
static int succeeded(VELK_RESULT result, const char* what) {
  if (result != VELK_SUCCESS) fprintf(stderr, "%s: %s\n", what, VELK_GetErrorString(result));
  return result == VELK_SUCCESS;
}

/* A function whose name ends in _r works with any handle, the others with the first. */
static int work(void* port) {
  const VELK_ConnectModemRequest modem = {
      .port.port_name = port, .connection_kind = VELK_IO_CHANNEL_USB, .connectTimoutInMs = 30000};
  VerInfo_Cnf info;
  int handle, ok;
  if (!succeeded(VELK_GetAvailableHandle(&handle), port)) return 0;
  ok = succeeded(VELK_ConnectModem_r(handle, &modem, NULL), port) &&
       succeeded(VELK_GetTargetVerInfoEx_r(handle, &info), port);
  if (ok) printf("  %s runs %s\n", (const char*)port, info.SW_VER);
  VELK_Deinit_r(&handle);
  return ok;
}

int main(int argc, char** argv) {
  thrd_t threads[MOST_PHONES];
  int count = 0, good = 0;
  if (argc < 2 || argc > 1 + MOST_PHONES) {
    fprintf(stderr, "usage: %s PORT...\n", argv[0]);
    return 2;
  }
  while (count < argc - 1 && thrd_create(&threads[count], work, argv[1 + count]) == thrd_success)
    ++count;
  for (int i = 0; i < count; ++i) {
    int ok;
    good += thrd_join(threads[i], &ok) == thrd_success && ok;
  }
  printf("  %d of %d phones are good\n", good, argc - 1);
  return good == argc - 1 ? 0 : 1;
}
