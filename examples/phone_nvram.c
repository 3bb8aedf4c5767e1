/* Shows a field of a record in the NVRAM of a smartphone's application processor. With a value it
 * changes the field. nvram.c does the same for the modem.
 *
 *   cc phone_nvram.c $(pkg-config --cflags --libs velk) -pthread -o phone_nvram
 *   ./phone_nvram /dev/ttyACM0 nvram_database AP_DISPLAY_LID brightness 900 */
#define _GNU_SOURCE /* for sem_clockwait */
#include <semaphore.h>
#include <sp_velk.h>
#include <stdio.h>
#include <stdlib.h>
#include <string.h>
#include <time.h>

/* The answers come on another thread, a late one until SP_VELK_Deinit. */
static sem_t answered;
static uint8_t status;
static uint32_t received; /* bytes of the record */
static unsigned char record[65536];

/* Whether it worked. If not, says why. */
static int succeeded(VELK_RESULT result, const char* what) {
  if (result != VELK_SUCCESS) fprintf(stderr, "%s: %s\n", what, SP_VELK_GetErrorString(result));
  return result == VELK_SUCCESS;
}

static void on_read(const AP_FT_NVRAM_READ_CNF* answer, int16_t token, void* user) {
  (void)token, (void)user;
  status = answer->status;
  received = answer->len;
  sem_post(&answered);
}

static void on_write(const AP_FT_NVRAM_WRITE_CNF* answer, int16_t token, void* user) {
  (void)token, (void)user;
  status = answer->status;
  sem_post(&answered);
}

/* For the answer to a request, if that was sent. */
static VELK_RESULT await(VELK_RESULT sent) {
  struct timespec end;
  if (sent != VELK_SUCCESS) return sent;
  clock_gettime(CLOCK_MONOTONIC, &end);
  end.tv_sec += 5;
  if (sem_clockwait(&answered, CLOCK_MONOTONIC, &end) != 0) return VELK_TIMEOUT;
  return status == 0 ? VELK_SUCCESS : VELK_FAILED;
}

/* Whether the record took the number whole: a narrow field keeps the low bytes of a larger one. A
 * leading 0 means nothing. */
static int change(const char* lid, const char* field, char* record, int length, const char* text) {
  char* end;
  const long number = strtol(text, &end, strpbrk(text, "xX") ? 16 : 10);
  int32_t value = (int32_t)number;
  if (!succeeded(SP_VELK_NVRAM_SetRecFieldValue(lid, field, record, length, &value, sizeof value),
                 field) ||
      !succeeded(SP_VELK_NVRAM_GetRecFieldValue(lid, field, record, length, &value, sizeof value),
                 field)) {
    return 0;
  }
  if (end != text && *end == '\0' && (value == number || (uint32_t)value == number)) return 1;
  fprintf(stderr, "%s doesn't fit into %s\n", text, field);
  return 0;
}

static int show_or_change(const char* lid, const char* field, const char* text) {
  static AP_FT_NVRAM_READ_CNF answer = {.len = sizeof record, .buf = record};
  const AP_FT_NVRAM_READ_REQ read = {.LID = lid, .para = 1};
  char* const bytes = (char*)record;
  int32_t value = 0;
  int size;
  if (!succeeded(SP_VELK_NVRAM_GetRecLen(lid, &size), lid) ||
      !succeeded(await(SP_VELK_NVRAM_Read(&read, &answer, on_read, NULL, NULL)), "Read") ||
      /* The rest of a record that came back cut would be written as zeros. */
      !succeeded(received < (uint32_t)size ? VELK_BUFFER_SIZE_MISMATCH : VELK_SUCCESS, lid) ||
      !succeeded(SP_VELK_NVRAM_GetRecFieldValue(lid, field, bytes, size, &value, sizeof value),
                 field)) {
    return 0;
  }
  printf("  %s is %d\n", field, value);
  if (text == NULL) return 1;
  const AP_FT_NVRAM_WRITE_REQ write = {.LID = lid, .para = 1, .len = size, .buf = record};
  if (!change(lid, field, bytes, size, text) ||
      !succeeded(await(SP_VELK_NVRAM_Write(&write, on_write, NULL, NULL)), "Write")) {
    return 0;
  }
  printf("  and from now on %s\n", text);
  return 1;
}

int main(int argc, char** argv) {
  int ok;
  if (argc != 5 && argc != 6) {
    fprintf(stderr, "usage: %s PORT DATABASE RECORD FIELD [VALUE]\n", argv[0]);
    return 2;
  }
  const VELK_COMPORT_INFO port = {.port_name = argv[1]};
  const VELK_ConnectByUSB_Req phone = {.ms_connect_timeout = 30000};
  VELK_ConnectByUSB_Report report;
  sem_init(&answered, 0, 0);
  ok = succeeded(SP_VELK_Init(NULL), "Start") &&
       succeeded(SP_VELK_ConnectInVelkModeByUSB_Ex_r(0, &phone, NULL, &report, &port), argv[1]) &&
       succeeded(SP_VELK_NVRAM_Init(argv[2], NULL), argv[2]) &&
       show_or_change(argv[3], argv[4], argv[5]);
  SP_VELK_Deinit();
  return ok ? 0 : 1;
}
