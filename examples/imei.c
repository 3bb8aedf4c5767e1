/* Writes a phone's IMEI, and reads it back. 14 digits get their check digit.
 *
 *   cc imei.c $(pkg-config --cflags --libs velk) -o imei
 *   ./imei /dev/ttyACM0 49015420323751 */
#include <stdio.h>
#include <string.h>
#include <velk.h>

enum { kTimeout = 5000 /* ms */ };

/* Whether it worked. If not, says why. */
static int succeeded(VELK_RESULT result, const char* what) {
  if (result != VELK_SUCCESS) fprintf(stderr, "%s: %s\n", what, VELK_GetErrorString(result));
  return result == VELK_SUCCESS;
}

static int write_imei(const char* digits) {
  VELK_MISC_IMEI_SET_REQ_T request = {.record_index = 1};
  VELK_MISC_IMEI_VALUE_T stored = {.record_index = 1};
  uint16_t index;
  /* The version of the software stays. A phone without an IMEI fails to tell one. */
  const VELK_RESULT before = VELK_MISC_GetIMEIValue(kTimeout, &stored);
  if (before != VELK_FAILED && !succeeded(before, "Read")) return 0;
  request.svn = stored.svn;
  snprintf(request.imei, sizeof request.imei, "%s", digits);
  if (!succeeded(VELK_MISC_SetIMEIValue(kTimeout, &request, &index), "Write") ||
      !succeeded(VELK_MISC_GetIMEIValue(kTimeout, &stored), "Read back")) {
    return 0;
  }
  printf("  the phone's IMEI is %s\n", stored.imei);
  return succeeded(strncmp(stored.imei, digits, 14) == 0 ? VELK_SUCCESS : VELK_FAILED, digits);
}

int main(int argc, char** argv) {
  int ok;
  if (argc != 3 || strlen(argv[2]) < 14 || strlen(argv[2]) > 15) {
    fprintf(stderr, "usage: %s PORT IMEI      (14 digits, or 15)\n", argv[0]);
    return 2;
  }
  const VELK_ConnectModemRequest modem = {.port.port_name = argv[1],
                                          .connection_kind = VELK_IO_CHANNEL_USB,
                                          .connectTimoutInMs = 30000};
  ok = succeeded(VELK_Init(NULL), "Start") &&
       succeeded(VELK_ConnectModem_r(0, &modem, NULL), argv[1]) && write_imei(argv[2]);
  VELK_Deinit();
  return ok ? 0 : 1;
}
