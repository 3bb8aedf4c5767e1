/* Copies a file to a modem, or from it.
 *
 *   cc modem_files.c $(pkg-config --cflags --libs velk) -o modem_files
 *   ./modem_files /dev/ttyACM0 put logo.bin 'Z:\@USER\LOGO.BIN'
 *   ./modem_files /dev/ttyACM0 get logo.bin 'Z:\@USER\LOGO.BIN' */
#include <stdio.h>
#include <string.h>
#include <velk.h>

/* Whether it worked. If not, says why. */
static int succeeded(VELK_RESULT result, const char* what) {
  if (result != VELK_SUCCESS) fprintf(stderr, "%s: %s\n", what, VELK_GetErrorString(result));
  return result == VELK_SUCCESS;
}

/* Whether there is a file to read. Opening the one on the modem for writing empties it. */
static int is_there(const char* here) {
  FILE* const file = fopen(here, "rb");
  const int ok = file != NULL && (fgetc(file) != EOF || !ferror(file));
  if (!ok) perror(here);
  if (file != NULL) fclose(file);
  return ok;
}

static int copy(int puts, const char* here, const char* there) {
  int file, size, ok;
  if (puts && !is_there(here)) return 0;
  if (!succeeded(VELK_FAT_Open(there, puts ? FAT_OPEN_WRITE : FAT_OPEN_READ, &file, NULL), there))
    return 0;
  ok = succeeded(puts ? VELK_FAT_Write_By_File(file, here, NULL, NULL, NULL)
                      : VELK_FAT_Read_To_File(file, here, NULL, NULL, NULL),
                 here) &&
       succeeded(VELK_FAT_GetFileSize(file, &size, NULL), there);
  ok = succeeded(VELK_FAT_Close(&file, NULL), there) && ok;
  if (ok) printf("  copied %d bytes\n", size);
  return ok;
}

int main(int argc, char** argv) {
  int ok;
  if (argc != 5 || (strcmp(argv[2], "put") != 0 && strcmp(argv[2], "get") != 0)) {
    fprintf(stderr, "usage: %s PORT put|get FILE_HERE FILE_THERE\n", argv[0]);
    return 2;
  }
  const VELK_ConnectModemRequest modem = {.port.port_name = argv[1],
                                          .connection_kind = VELK_IO_CHANNEL_USB,
                                          .connectTimoutInMs = 30000};
  ok = succeeded(VELK_Init(NULL), "Start") &&
       succeeded(VELK_ConnectModem_r(0, &modem, NULL), argv[1]) &&
       copy(argv[2][0] == 'p', argv[3], argv[4]);
  VELK_Deinit();
  return ok ? 0 : 1;
}
