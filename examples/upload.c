/* Puts files, IMEIs and a Wi-Fi address into a phone, as a settings file lists them.
 *
 *   cc upload.c $(pkg-config --cflags --libs velk) -o upload
 *   ./upload /dev/ttyACM0 settings.ini
 *
 * velk/upload.h shows such a file. */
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
  if (argc != 3) {
    fprintf(stderr, "usage: %s PORT SETTINGS\n", argv[0]);
    return 2;
  }
  /* A reader of this output, such as head, may leave before the phone has all its files. */
  signal(SIGPIPE, SIG_IGN);
  const VELK_ConnectModemRequest modem = {.port.port_name = argv[1],
                                          .connection_kind = VELK_IO_CHANNEL_USB,
                                          .connectTimoutInMs = 30000};
  /* Without callbacks for them, an IMEI or an address that can't be written fails the call. But a
   * modem that has no command for the address gets all the rest. */
  MISC_UPLOAD_REQ_EX2_T upload = {.m_pIniFilePath = argv[2], .progress = show_progress};
  ok = succeeded(VELK_Init(NULL), "Start") &&
       succeeded(VELK_ConnectModem_r(0, &modem, NULL), argv[1]) &&
       succeeded(VELK_UploadFilesToTarget_Ex2(&upload, &stop), argv[2]);
  VELK_Deinit();
  return ok ? 0 : 1;
}
