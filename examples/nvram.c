/* Shows a field of a record in a modem's NVRAM. With a value it changes the field.
 *
 *   cc nvram.c $(pkg-config --cflags --libs velk) -o nvram
 *   ./nvram /dev/ttyACM0 database NVRAM_EF_L1_AGCPATHLOSS_LID 'agcPathLoss[1][0].gain_offset' 16
 *
 * The database belongs to the modem's software, and names its records and their fields. */
#include <stdio.h>
#include <stdlib.h>
#include <string.h>
#include <velk.h>

enum { kTimeout = 5000 /* ms */ };

/* Whether it worked. If not, says why. */
static int succeeded(VELK_RESULT result, const char* what) {
  if (result != VELK_SUCCESS) fprintf(stderr, "%s: %s\n", what, VELK_GetErrorString(result));
  return result == VELK_SUCCESS;
}

/* The forms for 4 bytes serve every modem, whatever the width of its logical ids. */
static int read_record(const char* lid, char* record, uint32_t length) {
  const FT_NVRAM_READ_REQ request = {.LID = lid, .RID = 1};
  FT_NVRAM_4BYTES_LID_READ_CNF answer = {.len = length, .buf = record};
  return succeeded(VELK_NVRAM_4Bytes_LID_Read_Ex_r(0, kTimeout, &request, &answer), "Read");
}

static int write_record(const char* lid, const char* record, uint32_t length) {
  const FT_NVRAM_WRITE_REQ request = {.LID = lid, .RID = 1, .len = length, .buf = record};
  FT_NVRAM_4BYTES_LID_WRITE_CNF answer;
  return succeeded(VELK_NVRAM_4Bytes_LID_Write_Ex_r(0, kTimeout, &request, &answer), "Write");
}

/* Whether the record took the number whole: a narrow field keeps the low bytes of a larger one. A
 * leading 0 means nothing. */
static int change(const char* lid, const char* field, char* record, int length, const char* text) {
  char* end;
  const long number = strtol(text, &end, strpbrk(text, "xX") ? 16 : 10);
  int32_t value = (int32_t)number;
  if (!succeeded(VELK_NVRAM_SetRecFieldValue(lid, field, record, length, &value, sizeof value),
                 field) ||
      !succeeded(VELK_NVRAM_GetRecFieldValue(lid, field, record, length, &value, sizeof value),
                 field)) {
    return 0;
  }
  if (end != text && *end == '\0' && (value == number || (uint32_t)value == number)) return 1;
  fprintf(stderr, "%s doesn't fit into %s\n", text, field);
  return 0;
}

static int show_or_change(const char* lid, const char* field, const char* text) {
  int32_t value = 0;
  char* record;
  int length, ok;
  if (!succeeded(VELK_NVRAM_GetRecLen(lid, &length), lid)) return 0;
  record = calloc(length, 1);
  ok = record != NULL && read_record(lid, record, length) &&
       succeeded(VELK_NVRAM_GetRecFieldValue(lid, field, record, length, &value, sizeof value),
                 field);
  if (ok) printf("  %s is %d\n", field, value);
  if (ok && text != NULL) {
    ok = change(lid, field, record, length, text) && write_record(lid, record, length);
    if (ok) printf("  and from now on %s\n", text);
  }
  free(record);
  return ok;
}

int main(int argc, char** argv) {
  int ok;
  if (argc != 5 && argc != 6) {
    fprintf(stderr, "usage: %s PORT DATABASE RECORD FIELD [VALUE]\n", argv[0]);
    return 2;
  }
  const VELK_ConnectModemRequest modem = {.port.port_name = argv[1],
                                          .connection_kind = VELK_IO_CHANNEL_USB,
                                          .connectTimoutInMs = 30000};
  ok = succeeded(VELK_Init(NULL), "Start") &&
       succeeded(VELK_ConnectModem_r(0, &modem, NULL), argv[1]) &&
       succeeded(VELK_NVRAM_Init(argv[2], NULL), argv[2]) &&
       show_or_change(argv[3], argv[4], argv[5]);
  VELK_Deinit();
  return ok ? 0 : 1;
}
