/* Copies a file to a smartphone, or from it.
 *
 *   cc phone_files.c $(pkg-config --cflags --libs velk) -o phone_files
 *   ./phone_files /dev/ttyACM0 put logo.bin /data/logo.bin
 *   ./phone_files /dev/ttyACM0 get logo.bin /data/logo.bin */
#include <sp_velk.h>
#include <stdio.h>
#include <string.h>

/* Whether it worked. If not, says why. */
static int succeeded(VELK_RESULT result, const char* what) {
  if (result != VELK_SUCCESS) fprintf(stderr, "%s: %s\n", what, SP_VELK_GetErrorString(result));
  return result == VELK_SUCCESS;
}

/* The first time-out is for each block of the file, the second for all of it. */
static VELK_RESULT copy(int puts, const char* here, const char* there) {
  return puts ? SP_VELK_File_Operation_SendFile(5000, here, there)
              : SP_VELK_File_Operation_ReceiveFile(60000, there, here);
}

int main(int argc, char** argv) {
  int ok;
  if (argc != 5 || (strcmp(argv[2], "put") != 0 && strcmp(argv[2], "get") != 0)) {
    fprintf(stderr, "usage: %s PORT put|get FILE_HERE FILE_THERE\n", argv[0]);
    return 2;
  }
  const VELK_COMPORT_INFO port = {.port_name = argv[1]};
  const VELK_ConnectByUSB_Req phone = {.ms_connect_timeout = 30000};
  VELK_ConnectByUSB_Report report;
  ok = succeeded(SP_VELK_Init(NULL), "Start") &&
       succeeded(SP_VELK_ConnectInVelkModeByUSB_Ex_r(0, &phone, NULL, &report, &port), argv[1]) &&
       succeeded(copy(argv[2][0] == 'p', argv[3], argv[4]), argv[4]);
  SP_VELK_Deinit();
  return ok ? 0 : 1;
}
