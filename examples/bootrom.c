/* Speaks to a chip's boot ROM directly: writes memory, reads it back, uploads code and runs it.
 *
 *   cc bootrom.c $(pkg-config --cflags --libs velk) -o bootrom
 *   ./bootrom /dev/ttyACM0 code.bin
 *
 * The program opens the port itself, so it also tells the library how to read and write it. */
#include <burnkit.h>
#include <fcntl.h>
#include <poll.h>
#include <stdio.h>
#include <string.h>
#include <termios.h>
#include <unistd.h>

enum { kScratch = 0x00100000, kCodeAddress = 0x00201000 };

static int write_port(BURNKIT_HCOM port, const void* data, uint32_t size, uint32_t* count,
                      const char* file, uint32_t line) {
  const ssize_t written = write((int)port, data, size);
  (void)file;
  (void)line;
  *count = written < 0 ? 0 : (uint32_t)written;
  return written >= 0;
}

/* The library asks again until its own time is over. */
static int read_port(BURNKIT_HCOM port, void* buffer, uint32_t size, uint32_t* count,
                     const char* file, uint32_t line) {
  struct pollfd wait = {.fd = (int)port, .events = POLLIN};
  const ssize_t got = poll(&wait, 1, 100) > 0 ? read((int)port, buffer, size) : 0;
  (void)file;
  (void)line;
  *count = got < 0 ? 0 : (uint32_t)got;
  return got >= 0;
}

static int open_port(const char* device) {
  struct termios line;
  const int port = open(device, O_RDWR | O_NOCTTY);
  if (port < 0 || tcgetattr(port, &line) != 0) return -1;
  cfmakeraw(&line);
  cfsetspeed(&line, B115200);
  return tcsetattr(port, TCSAFLUSH, &line) == 0 ? port : -1;
}

static int succeeded(STATUS_E status, const char* what) {
  if (status != S_DONE) fprintf(stderr, "%s: %s (%d)\n", what, StatusToString(status), status);
  return status == S_DONE;
}

static int try_memory(BRom_Base* brom, BURNKIT_HCOM port) {
  const uint32_t written[] = {0x12345678, 0x9ABCDEF0};
  uint32_t found[2];
  if (!succeeded(Brom_Write32Cmd(brom, port, kScratch, written, 2), "Write") ||
      !succeeded(Brom_Read32Cmd(brom, port, kScratch, found, 2), "Read")) {
    return 0;
  }
  printf("  memory at 0x%08X: %08X %08X\n", kScratch, found[0], found[1]);
  return succeeded(memcmp(written, found, sizeof found) == 0 ? S_DONE : S_CHKSUM_ERROR, "Memory");
}

static int run_code(BRom_Base* brom, BURNKIT_HCOM port, const uint8_t* code, uint32_t size) {
  const BROM_DATA_BLOCKS blocks = {1, {{kCodeAddress, code, size, 0}}};
  if (!succeeded(Brom_DownloadData(brom, port, &blocks, NULL, NULL, NULL, NULL), "Upload") ||
      !succeeded(Brom_JumpCmd(brom, port, kCodeAddress, 1), "Jump")) {
    return 0;
  }
  printf("  %u bytes run at 0x%08X\n", size, kCodeAddress);
  return 1;
}

int main(int argc, char** argv) {
  static uint8_t code[128 << 10];
  BRom_Base* brom = NULL;
  BOOT_RESULT chip;
  if (argc != 3) {
    fprintf(stderr, "usage: %s PORT CODE\n", argv[0]);
    return 2;
  }
  FILE* const file = fopen(argv[2], "rb");
  const size_t size = file ? fread(code, 1, sizeof code, file) : 0;
  if (size == 0 || fgetc(file) != EOF || fclose(file) != 0) {
    fprintf(stderr, "%s: can't be read, or isn't 1 to %zu bytes long\n", argv[2], sizeof code);
    return 1;
  }
  const int port = open_port(argv[1]);
  if (port < 0) {
    perror(argv[1]);
    return 1;
  }
  Burnkit_RegComFunctions(NULL, NULL, NULL, write_port, read_port, NULL, NULL, NULL, NULL, NULL,
                          NULL, NULL, NULL, NULL, NULL, NULL, NULL);
  int ok = succeeded(
      Brom_Create(&brom, port, AUTO_DETECT_BBCHIP, EXT_26M, 115200, NULL, 60000, 0, &chip),
      argv[1]);
  if (ok) printf("  found a %s\n", chip.m_bbchip_name);
  ok = ok && try_memory(brom, port) && run_code(brom, port, code, (uint32_t)size);
  Brom_Destroy(&brom);
  Burnkit_UnRegComFunctions();
  close(port);
  return ok ? 0 : 1;
}
