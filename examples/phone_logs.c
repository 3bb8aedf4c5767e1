/* Fetches the logs that a smartphone keeps, into a folder.
 *
 *   cc phone_logs.c $(pkg-config --cflags --libs velk) -o phone_logs
 *   ./phone_logs /dev/ttyACM0 /data/logs.bin FOLDER
 *
 * The phone's maker knows where it packs them, and what its types and states are. Logs of the same
 * name that lie in the folder are replaced. */
#include <sp_velk.h>
#include <stdio.h>
#include <unistd.h>

enum { kTimeout = 5000 /* ms */ };
enum { kType = 0, kDone = 1, kMostQuestions = 600 };

/* Whether it worked. If not, says why. */
static int succeeded(VELK_RESULT result, const char* what) {
  if (result != VELK_SUCCESS) fprintf(stderr, "%s: %s\n", what, SP_VELK_GetErrorString(result));
  return result == VELK_SUCCESS;
}

static VELK_RESULT pack(void) {
  const TARGETLOG_PULL_REQ pull = {.type = kType};
  const TARGETLOG_TYPE_REQ type = {.type = kType};
  TARGETLOG_STATUS_CNF state = {0};
  VELK_RESULT result = SP_VELK_Pull_Log(kTimeout, &pull, NULL);
  for (int i = 0; result == VELK_SUCCESS && state.status != kDone; ++i) {
    if (i == kMostQuestions) return VELK_TIMEOUT;
    if (i != 0) usleep(100000);
    result = SP_VELK_Query_Log_Pulling_Status(kTimeout, &type, &state);
  }
  return result;
}

static int fetch(const char* archive, const char* folder) {
  char copy[512];
  snprintf(copy, sizeof copy, "%s/archive", folder);
  return succeeded(pack(), "Packing") &&
         succeeded(SP_VELK_File_Operation_ReceiveFile(60000, archive, copy), archive) &&
         succeeded(extractLogFile_s(copy, NULL, folder) ? VELK_SUCCESS : VELK_FILE_ERROR, copy);
}

int main(int argc, char** argv) {
  int ok;
  if (argc != 4) {
    fprintf(stderr, "usage: %s PORT ARCHIVE FOLDER\n", argv[0]);
    return 2;
  }
  const VELK_COMPORT_INFO port = {.port_name = argv[1]};
  const VELK_ConnectByUSB_Req phone = {.ms_connect_timeout = 30000};
  VELK_ConnectByUSB_Report report;
  ok = succeeded(SP_VELK_Init(NULL), "Start") &&
       succeeded(SP_VELK_ConnectInVelkModeByUSB_Ex_r(0, &phone, NULL, &report, &port), argv[1]) &&
       fetch(argv[2], argv[3]);
  SP_VELK_Deinit();
  return ok ? 0 : 1;
}
