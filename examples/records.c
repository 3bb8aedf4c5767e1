/* Writes an IMEI and a GSM ramp table into a modem's NVRAM, and reads both back.
 *
 *   cc records.c $(pkg-config --cflags --libs velk) -o records
 *   ./records /dev/ttyACM0 DATABASE IMEI
 *
 * The logical ids are those of simulator/phone/calibration.xml. */
#include <stdio.h>
#include <string.h>
#include <velk.h>

/* Whether it worked. If not, says why. */
static int succeeded(VELK_RESULT result, const char* what) {
  if (result != VELK_SUCCESS) fprintf(stderr, "%s: %s\n", what, VELK_GetErrorString(result));
  return result == VELK_SUCCESS;
}

/* Afterwards `raw` holds what the modem has stored. */
static int write_and_read(const char* lid, char* raw, int length) {
  const FT_NVRAM_WRITE_REQ write = {.LID = lid, .RID = 1, .len = length, .buf = raw};
  const FT_NVRAM_READ_REQ read = {.LID = lid, .RID = 1};
  FT_NVRAM_4BYTES_LID_WRITE_CNF written;
  FT_NVRAM_4BYTES_LID_READ_CNF stored = {.len = length, .buf = raw};
  if (!succeeded(VELK_NVRAM_4Bytes_LID_Write_Ex_r(0, 5000, &write, &written), lid)) return 0;
  memset(raw, 0, length);
  return succeeded(VELK_NVRAM_4Bytes_LID_Read_Ex_r(0, 5000, &read, &stored), lid);
}

static int store_imei(const char* digits) {
  IMEISV_struct_T imeisv = {.svn = 1};
  char raw[64] = {0};
  int length;
  snprintf(imeisv.imei, sizeof imeisv.imei, "%s", digits);
  if (!succeeded(VELK_NVRAM_IMEISV_Len(&length), "Length") || length > (int)sizeof raw ||
      !succeeded(VELK_NVRAM_Compose_IMEISV(&imeisv, raw, length), "IMEI") ||
      !write_and_read("NVRAM_EF_IMEI_IMEISV_LID", raw, length) ||
      !succeeded(VELK_NVRAM_Decompose_IMEISV(&imeisv, raw, length), "IMEI")) {
    return 0;
  }
  printf("  IMEI with its check digit: %s\n", imeisv.imei);
  return 1;
}

static int store_ramps(void) {
  l1cal_rampTable_T table = {.lowest_power = 5, .power = {61, 68, 78}, .tx_afc_offset = -3};
  char raw[2048];
  int length;
  if (!succeeded(VELK_NVRAM_rampTable_Len(&length), "Length") || length > (int)sizeof raw ||
      !succeeded(VELK_NVRAM_Compose_rampTable(&table, raw, length), "Ramps") ||
      !write_and_read("NVRAM_EF_L1_RAMPTABLE_GSM900_LID", raw, length) ||
      !succeeded(VELK_NVRAM_Decompose_rampTable(&table, raw, length), "Ramps")) {
    return 0;
  }
  printf("  ramp table of %d bytes: third power %u, AFC offset %d\n", length, table.power[2],
         table.tx_afc_offset);
  return 1;
}

int main(int argc, char** argv) {
  VELK_ConnectModemRequest request = {.connection_kind = VELK_IO_CHANNEL_USB,
                                      .connectTimoutInMs = 30000};
  uintptr_t database;
  int ok;
  if (argc != 4) {
    fprintf(stderr, "usage: %s DEVICE DATABASE IMEI\n", argv[0]);
    return 2;
  }
  request.port.port_name = argv[1];
  if (!succeeded(VELK_Init(NULL), "Start")) return 1;
  ok = succeeded(VELK_ConnectModem_r(0, &request, NULL), "Connect") &&
       succeeded(VELK_NVRAM_Init(argv[2], &database), "Database") && store_imei(argv[3]) &&
       store_ramps();
  VELK_Deinit();
  return ok ? 0 : 1;
}
