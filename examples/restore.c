/* Gives a phone the calibration data back that backup.c has taken from it.
 *
 *   cc restore.c $(pkg-config --cflags --libs velk) -o restore
 *   ./restore /dev/ttyACM0 settings.ini FOLDER
 *
 * The settings file may be empty; velk/backup.h tells what it can add. */
#include <signal.h>
#include <stdio.h>
#include <velk.h>

/* Whether it worked. If not, says why. */
static int succeeded(VELK_RESULT result, const char* what) {
  if (result != VELK_SUCCESS) fprintf(stderr, "%s: %s\n", what, VELK_GetErrorString(result));
  return result == VELK_SUCCESS;
}

static int show_progress(int goal, int done, void* unused) {
  (void)unused;
  printf("\r  %d of %d files%s", done, goal, done == goal ? "\n" : "");
  return fflush(stdout);
}

int main(int argc, char** argv) {
  int stop = 0; /* another thread may store BOOT_STOP */
  int ok;
  if (argc != 4) {
    fprintf(stderr, "usage: %s PORT SETTINGS FOLDER\n", argv[0]);
    return 2;
  }
  /* A reader of this output, such as head, may leave before the phone has all its files. */
  signal(SIGPIPE, SIG_IGN);
  const VELK_ConnectModemRequest modem = {.port.port_name = argv[1],
                                          .connection_kind = VELK_IO_CHANNEL_USB,
                                          .connectTimoutInMs = 30000};
  const MISC_RESTORE_REQ_T restore = {argv[2], argv[3], show_progress, NULL};
  ok = succeeded(VELK_Init(NULL), "Start") &&
       succeeded(VELK_ConnectModem_r(0, &modem, NULL), argv[1]) &&
       succeeded(VELK_RestoreCalibrationData(&restore, &stop), argv[3]);
  VELK_Deinit();
  return ok ? 0 : 1;
}
