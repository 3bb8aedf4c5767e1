/* Some steps of a smartphone's factory line: reads its battery and a sensor, copies a file there
 * and back, and backs its NVRAM up.
 *
 *   cc factory.c $(pkg-config --cflags --libs velk) -o factory
 *   ./factory /dev/ttyACM0 FILE
 *
 * It writes FILE's copy and the backup into the current folder. */
#include <sp_velk.h>
#include <stdio.h>

enum { kTimeout = 5000 };

/* Whether it worked. If not, says why. */
static int succeeded(VELK_RESULT result, const char* what) {
  if (result != VELK_SUCCESS) fprintf(stderr, "%s: %s\n", what, SP_VELK_GetErrorString(result));
  return result == VELK_SUCCESS;
}

static int show_readings(void) {
  int32_t voltage, capacity;
  const SENSOR_READ_RAW_REQ request = {0};
  SENSOR_AXES axes;
  if (!succeeded(SP_VELK_ADC_GetBatVol(kTimeout, &voltage), "Voltage") ||
      !succeeded(SP_VELK_ADC_GetBatCapacity(kTimeout, &capacity), "Capacity") ||
      !succeeded(SP_VELK_GS_Read_Raw(kTimeout, &request, &axes), "Acceleration")) {
    return 0;
  }
  printf("  battery: voltage %d, capacity %d\n", voltage, capacity);
  printf("  acceleration: x %d, y %d, z %d\n", axes.x, axes.y, axes.z);
  return 1;
}

static int copy_there_and_back(const char* file) {
  const char* const there = "/data/factory.bin";
  const FILE_OPERATION_PARSE_REQ search = {.path_name = "/data", .filename_substr = "factory"};
  const FILE_OPERATION_GETFILEINFO_REQ first = {.index = 0};
  FILE_OPERATION_PARSE_CNF found;
  FILE_OPERATION_GETFILEINFO_CNF told;
  if (!succeeded(SP_VELK_File_Operation_SendFile(kTimeout, file, there), "Send") ||
      !succeeded(SP_VELK_File_Operation_Parse(kTimeout, &search, &found), "List") ||
      !succeeded(SP_VELK_File_Operation_GetFileInfo(kTimeout, &first, &told), "Describe")) {
    return 0;
  }
  printf("  the phone has %.256s, of %u bytes\n", told.file_info.file_name,
         told.file_info.file_size);
  /* This time-out is for the whole file. */
  return succeeded(SP_VELK_File_Operation_ReceiveFile(60000, there, "factory.copy"), "Receive");
}

static int back_up(void) {
  if (!succeeded(SP_VELK_Nvram_Backup(kTimeout, "nvram.map", "nvram.dat"), "Backup")) return 0;
  printf("  its NVRAM is in nvram.map and nvram.dat, and their checksum is good\n");
  return 1;
}

int main(int argc, char** argv) {
  if (argc != 3) {
    fprintf(stderr, "usage: %s DEVICE FILE\n", argv[0]);
    return 2;
  }
  const VELK_COMPORT_INFO port = {.port_name = argv[1]};
  const VELK_ConnectByUSB_Req request = {.ms_connect_timeout = 30000};
  VELK_ConnectByUSB_Report report;
  if (!succeeded(SP_VELK_Init(NULL), "Start")) return 1;
  const int ok = succeeded(SP_VELK_ConnectInVelkModeByUSB_Ex_r(0, &request, NULL, &report, &port),
                           "Connect") &&
                 show_readings() && copy_there_and_back(argv[2]) && back_up();
  SP_VELK_Deinit();
  return ok ? 0 : 1;
}
