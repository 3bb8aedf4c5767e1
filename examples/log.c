/* Writes the library's log of a connect, which tells why it fails.
 *
 *   cc log.c $(pkg-config --cflags --libs velk) -o log
 *   ./log /dev/ttyACM0 velk.log */
#include <stdio.h>
#include <string.h>
#include <velk.h>

/* Whether it worked. If not, says why. */
static int succeeded(VELK_RESULT result, const char* what) {
  if (result != VELK_SUCCESS) fprintf(stderr, "%s: %s\n", what, VELK_GetErrorString(result));
  return result == VELK_SUCCESS;
}

/* A full disk cuts a log short, and the library goes on without it. What a pipe or terminal got
 * can't be read again; a pipe that is opened for reading alone would wait for a writer. */
static int is_whole(const char* path) {
  char end[200] = "";
  int is_gone;
  FILE* const log = fopen(path, "r+b");
  if (log == NULL) return 0;
  is_gone = fseek(log, 0, SEEK_END) != 0;
  if (fseek(log, -(long)sizeof end + 1, SEEK_END) == 0) fread(end, 1, sizeof end - 1, log);
  fclose(log);
  return is_gone || strstr(end, "trace is OFF") != NULL;
}

int main(int argc, char** argv) {
  int ok;
  if (argc != 3) {
    fprintf(stderr, "usage: %s PORT LOG_FILE\n", argv[0]);
    return 2;
  }
  const VELK_ConnectModemRequest modem = {.port.port_name = argv[1],
                                          .connection_kind = VELK_IO_CHANNEL_USB,
                                          .connectTimoutInMs = 30000};
  /* The log comes first, so that it also tells why the library can't start. */
  ok = succeeded(VELK_DebugOn_With_FilePath(argv[2]), argv[2]) &&
       succeeded(VELK_Init(NULL), "Start") &&
       succeeded(VELK_ConnectModem_r(0, &modem, NULL), argv[1]);
  VELK_Deinit();
  VELK_DebugOff();
  return succeeded(is_whole(argv[2]) ? VELK_SUCCESS : VELK_FILE_ERROR, argv[2]) && ok ? 0 : 1;
}
