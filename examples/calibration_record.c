/* Adds an offset to the GSM path losses in a modem's NVRAM. The library turns the record into a
 * struct, and back.
 *
 *   cc calibration_record.c $(pkg-config --cflags --libs velk) -o calibration_record
 *   ./calibration_record /dev/ttyACM0 nvram_database 4 */
#include <stdio.h>
#include <velk.h>

enum { kTimeout = 5000 /* ms */ };
static const char lid[] = "NVRAM_EF_L1_AGCPATHLOSS_LID";
static const FrequencyBand kBand = FrequencyBand900;

/* Whether it worked. If not, says why. */
static int succeeded(VELK_RESULT result, const char* what) {
  if (result != VELK_SUCCESS) fprintf(stderr, "%s: %s\n", what, VELK_GetErrorString(result));
  return result == VELK_SUCCESS;
}

static int correct(int offset) {
  l1cal_agcPathLoss_T losses;
  char bytes[sizeof losses + 64], before[sizeof bytes], after[sizeof bytes];
  int length;
  if (!succeeded(VELK_NVRAM_agcPathLoss_Len(&length), "Length") || length > (int)sizeof bytes)
    return 0;
  const FT_NVRAM_READ_REQ read = {.LID = lid, .RID = 1};
  const FT_NVRAM_WRITE_REQ write = {.LID = lid, .RID = 1, .len = length, .buf = bytes};
  FT_NVRAM_4BYTES_LID_READ_CNF old = {.len = length, .buf = bytes};
  FT_NVRAM_4BYTES_LID_WRITE_CNF written;
  if (!succeeded(VELK_NVRAM_4Bytes_LID_Read_Ex_r(0, kTimeout, &read, &old), "Read") ||
      !succeeded(VELK_NVRAM_Decompose_agcPathLoss(&losses, bytes, length), "Record") ||
      !succeeded(VELK_NVRAM_Compose_agcPathLoss(&losses, before, length), "Record")) {
    return 0;
  }
  for (int i = 0; i < 3; ++i) {
    const int loss = losses.agcPathLoss[kBand][i].gain_offset;
    printf("  up to channel %d: %d, from now on %d\n", losses.agcPathLoss[kBand][i].max_arfcn, loss,
           loss + offset);
    losses.agcPathLoss[kBand][i].gain_offset = loss + offset;
    if (losses.agcPathLoss[kBand][i].gain_offset != loss + offset) {
      fprintf(stderr, "That doesn't fit into the record\n");
      return 0;
    }
  }
  if (!succeeded(VELK_NVRAM_Compose_agcPathLoss(&losses, after, length), "Record")) return 0;
  /* The modem may keep more in its record than the struct has. */
  for (int i = 0; i < length; ++i) {
    if (after[i] != before[i]) bytes[i] = after[i];
  }
  return succeeded(VELK_NVRAM_4Bytes_LID_Write_Ex_r(0, kTimeout, &write, &written), "Write");
}

int main(int argc, char** argv) {
  int ok, offset;
  char rest;
  if (argc != 4 || sscanf(argv[3], "%d%c", &offset, &rest) != 1) {
    fprintf(stderr, "usage: %s PORT DATABASE OFFSET\n", argv[0]);
    return 2;
  }
  const VELK_ConnectModemRequest modem = {.port.port_name = argv[1],
                                          .connection_kind = VELK_IO_CHANNEL_USB,
                                          .connectTimoutInMs = 30000};
  ok = succeeded(VELK_Init(NULL), "Start") &&
       succeeded(VELK_ConnectModem_r(0, &modem, NULL), argv[1]) &&
       succeeded(VELK_NVRAM_Init(argv[2], NULL), argv[2]) && correct(offset);
  VELK_Deinit();
  return ok ? 0 : 1;
}
