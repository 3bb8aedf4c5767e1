/* Connects to a modem in test mode, asks who it is and uses one of its registers.
 *
 *   cc modem.c $(pkg-config --cflags --libs velk) -o modem
 *   ./modem /dev/ttyACM0 dhl
 *
 * Without a protocol it speaks TST. */
#include <stdio.h>
#include <string.h>
#include <velk.h>

enum { kTimeout = 5000 /* ms */ };

/* Whether it worked. If not, says why. */
static int succeeded(VELK_RESULT result, const char* what) {
  if (result != VELK_SUCCESS) fprintf(stderr, "%s: %s\n", what, VELK_GetErrorString(result));
  return result == VELK_SUCCESS;
}

static int show_versions(void) {
  VerInfo_Cnf info;
  if (!succeeded(VELK_GetTargetVerInfoEx(&info), "Versions")) return 0;
  printf("  chip %s, software %s, hardware %s\n", info.BB_CHIP, info.SW_VER, info.HW_VER);
  return 1;
}

static int use_register(uint32_t address, uint16_t value) {
  const RegWrite_Req write = {.addr = address, .value = value};
  const RegRead_Req read = {.addr = address};
  RegWrite_Cnf written;
  RegRead_Cnf content;
  if (!succeeded(VELK_BB_RegWrite_Ex(kTimeout, &write, &written), "Register write") ||
      !succeeded(VELK_BB_RegRead_Ex(kTimeout, &read, &content), "Register read")) {
    return 0;
  }
  printf("  register 0x%08X holds 0x%04X\n", address, content.value);
  return 1;
}

/* 0 for an unknown one. */
static VELK_MODEM_SRV find_protocol(const char* name) {
  if (strcmp(name, "tst") == 0) return VELK_MODEM_SRV_TST;
  if (strcmp(name, "dhl") == 0) return VELK_MODEM_SRV_DHL;
  return strcmp(name, "mipc") == 0 ? VELK_MODEM_SRV_MIPC : 0;
}

int main(int argc, char** argv) {
  const VELK_MODEM_SRV protocol = find_protocol(argc > 2 ? argv[2] : "tst");
  int ok;
  if (argc < 2 || protocol == 0) {
    fprintf(stderr, "usage: %s PORT [tst|dhl|mipc]\n", argv[0]);
    return 2;
  }
  const VELK_ConnectModemRequest modem = {
      .port.port_name = argv[1],
      .connection_kind = VELK_IO_CHANNEL_USB,
      .md_srv = protocol,
      .connectTimoutInMs = 30000, /* it may still boot */
  };
  ok = succeeded(VELK_Init(NULL), "Start") &&
       succeeded(VELK_ConnectModem_r(0, &modem, NULL), argv[1]) && show_versions() &&
       use_register(0x80000010, 0x1234);
  VELK_Deinit(); /* closes the port; VELK_DisconnectWithTarget would switch the modem off */
  return ok ? 0 : 1;
}
