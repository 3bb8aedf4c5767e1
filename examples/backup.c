/* Backs a phone's calibration up, and restores it. In between it spoils one of the phone's files,
 * to show that the restore mends it: don't run it on a phone that you need.
 *
 *   cc backup.c $(pkg-config --cflags --libs velk) -o backup
 *   ./backup /dev/ttyACM0 SETTINGS.INI EMPTY_FOLDER
 *
 * The settings file may be empty; velk/backup.h tells what it can add. */
#include <stdio.h>
#include <string.h>
#include <velk.h>

static const char victim[] = "Z:\\NVRAM\\CALIBRAT\\QX05_000"; /* of the simulated phone */
static int stop; /* another thread may store BOOT_STOP */

/* Whether it worked. If not, says why. */
static int succeeded(VELK_RESULT result, const char* what) {
  if (result != VELK_SUCCESS) fprintf(stderr, "%s: %s\n", what, VELK_GetErrorString(result));
  return result == VELK_SUCCESS;
}

static int show_progress(int goal, int done, void* activity) {
  if (done == goal) printf("  %s %d files\n", (const char*)activity, done);
  return 0;
}

static int read_victim(char* bytes, int room, int* size) {
  int file, ok;
  if (!succeeded(VELK_FAT_Open(victim, FAT_OPEN_READ, &file, NULL), victim)) return 0;
  ok = succeeded(VELK_FAT_GetFileSize(file, size, NULL), "Size") &&
       succeeded(VELK_FAT_Read(file, bytes, room, NULL, NULL, NULL), "Read");
  return succeeded(VELK_FAT_Close(&file, NULL), "Close") && ok;
}

static int write_victim(const char* bytes, int size) {
  int file, ok;
  if (!succeeded(VELK_FAT_Open(victim, FAT_OPEN_WRITE, &file, NULL), victim)) return 0;
  ok = succeeded(VELK_FAT_Write(file, bytes, size, NULL, NULL, NULL), "Write");
  return succeeded(VELK_FAT_Close(&file, NULL), "Close") && ok;
}

static int back_up_spoil_and_restore(const char* settings, const char* folder) {
  const MISC_BACKUP_REQ_T backup = {settings, folder, show_progress, "backed up"};
  const MISC_RESTORE_REQ_T restore = {settings, folder, show_progress, "restored"};
  static char before[65536], zeros[65536], after[65536];
  BACKUP_RESULT_T info;
  int size, is_same;
  if (!succeeded(VELK_BackupCalibrationData(&backup, &stop), "Backup") ||
      !succeeded(VELK_GetBackupResultInfo(folder, &info), folder) ||
      !read_victim(before, sizeof before, &size) || !write_victim(zeros, size)) {
    return 0;
  }
  printf("  the backup %s is whole; overwrote the %d bytes of %s\n", info.folder, size, victim);
  if (!succeeded(VELK_RestoreCalibrationData(&restore, &stop), "Restore") ||
      !read_victim(after, sizeof after, &size)) {
    return 0;
  }
  is_same = memcmp(before, after, sizeof before) == 0;
  printf("  the file is %s\n", is_same ? "as it was" : "NOT as it was");
  return is_same;
}

int main(int argc, char** argv) {
  VELK_ConnectModemRequest request = {.connection_kind = VELK_IO_CHANNEL_USB,
                                      .connectTimoutInMs = 30000};
  int ok;
  if (argc != 4) {
    fprintf(stderr, "usage: %s DEVICE SETTINGS.INI EMPTY_FOLDER\n", argv[0]);
    return 2;
  }
  request.port.port_name = argv[1];
  if (!succeeded(VELK_Init(NULL), "Start")) return 1;
  ok = succeeded(VELK_ConnectModem_r(0, &request, NULL), "Connect") &&
       back_up_spoil_and_restore(argv[2], argv[3]);
  VELK_DisconnectInVelkMode();
  VELK_Deinit();
  return ok ? 0 : 1;
}
