/* Changes a field and a bit field of a record in the NVRAM of a smartphone's application processor.
 *
 *   cc smartphone_nvram.c $(pkg-config --cflags --libs velk) -pthread -o smartphone_nvram
 *   ./smartphone_nvram /dev/ttyACM0 DATABASE
 *
 * The names are those of the simulated phone's database, simulator/smartphone/nvram.xml. */
#define _POSIX_C_SOURCE 200809L
#include <semaphore.h>
#include <sp_velk.h>
#include <stdio.h>
#include <string.h>
#include <time.h>

static const char lid[] = "AP_DISPLAY_LID";

/* The answers come on another thread, and a late one until the handle is disconnected: what they
 * fill outlives the functions that ask. */
static sem_t answered;
static uint8_t status;
static char record[4];
static AP_FT_NVRAM_READ_CNF content;

static void on_read(const AP_FT_NVRAM_READ_CNF* answer, int16_t token, void* user) {
  (void)token, (void)user;
  status = answer->status;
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
  clock_gettime(CLOCK_REALTIME, &end);
  end.tv_sec += 5;
  if (sem_timedwait(&answered, &end) != 0) return VELK_TIMEOUT;
  return status == 0 ? VELK_SUCCESS : VELK_FAILED;
}

static VELK_RESULT read_record(void) {
  const AP_FT_NVRAM_READ_REQ request = {.LID = lid, .para = 1};
  memset(record, 0, sizeof record);
  content = (AP_FT_NVRAM_READ_CNF){.len = sizeof record, .buf = (unsigned char*)record};
  return await(SP_VELK_NVRAM_Read(&request, &content, on_read, NULL, NULL));
}

static VELK_RESULT write_record(void) {
  const AP_FT_NVRAM_WRITE_REQ request = {
      .LID = lid, .para = 1, .len = content.len, .buf = content.buf};
  return await(SP_VELK_NVRAM_Write(&request, on_write, NULL, NULL));
}

static VELK_RESULT change_fields(void) {
  const int size = sizeof record;
  uint16_t brightness = 900;
  int rotation = 3;
  VELK_RESULT result;
  if ((result = read_record()) ||
      (result = SP_VELK_NVRAM_SetRecFieldValue(lid, "brightness", record, size, &brightness, 2)) ||
      (result =
           SP_VELK_NVRAM_SetRecFieldBitValue(lid, "panel", "rotation", record, size, rotation)) ||
      (result = write_record()) || (result = read_record()) ||
      (result = SP_VELK_NVRAM_GetRecFieldValue(lid, "brightness", record, size, &brightness, 2)) ||
      (result =
           SP_VELK_NVRAM_GetRecFieldBitValue(lid, "panel", "rotation", record, size, &rotation))) {
    return result;
  }
  printf("  written and read back: brightness %u, rotation %d\n", brightness, rotation);
  return VELK_SUCCESS;
}

int main(int argc, char** argv) {
  const VELK_ConnectByUSB_Req request = {.ms_connect_timeout = 30000};
  VELK_ConnectByUSB_Report report;
  VELK_COMPORT_INFO port = {0};
  VELK_RESULT result;
  if (argc != 3) {
    fprintf(stderr, "usage: %s DEVICE DATABASE\n", argv[0]);
    return 2;
  }
  port.port_name = argv[1];
  sem_init(&answered, 0, 0);
  result = SP_VELK_Init(NULL);
  if (result == VELK_SUCCESS)
    result = SP_VELK_ConnectInVelkModeByUSB_Ex_r(0, &request, NULL, &report, &port);
  if (result == VELK_SUCCESS) result = SP_VELK_NVRAM_Init(argv[2], NULL);
  if (result == VELK_SUCCESS) result = change_fields();
  if (result != VELK_SUCCESS) fprintf(stderr, "%s\n", SP_VELK_GetErrorString(result));
  SP_VELK_Deinit();
  return result == VELK_SUCCESS ? 0 : 1;
}
