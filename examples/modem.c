/* Connects to a modem in test mode, asks who it is, uses a register and runs some commands.
 *
 *   cc modem.c $(pkg-config --cflags --libs velk) -o modem
 *   ./modem /dev/ttyACM0 dhl
 *
 * Without a protocol it speaks TST. */
#include <stdio.h>
#include <string.h>
#include <velk.h>

/* Whether it worked. If not, says why. */
static int succeeded(VELK_RESULT result, const char* what) {
  if (result != VELK_SUCCESS) fprintf(stderr, "%s: %s\n", what, VELK_GetErrorString(result));
  return result == VELK_SUCCESS;
}

/* Whether there is a protocol of this name. */
static int find_protocol(const char* name, VELK_MODEM_SRV* protocol) {
  *protocol = strcmp(name, "mipc") == 0  ? VELK_MODEM_SRV_MIPC
              : strcmp(name, "dhl") == 0 ? VELK_MODEM_SRV_DHL
                                         : VELK_MODEM_SRV_TST;
  return *protocol != VELK_MODEM_SRV_TST || strcmp(name, "tst") == 0;
}

static int connect_modem(const char* device, VELK_MODEM_SRV protocol) {
  const VELK_ConnectModemRequest request = {
      .port.port_name = device,
      .connection_kind = VELK_IO_CHANNEL_USB,
      .md_srv = protocol,
      .connectTimoutInMs = 30000, /* it may still boot */
  };
  return succeeded(VELK_ConnectModem_r(0, &request, NULL), "Connect");
}

static int show_versions(void) {
  VerInfo_Cnf info;
  if (!succeeded(VELK_GetTargetVerInfoEx(&info), "Versions")) return 0;
  printf("  chip %s, software %s, hardware %s\n", info.BB_CHIP, info.SW_VER, info.HW_VER);
  return 1;
}

static int use_register(void) {
  const RegWrite_Req write = {.addr = 0x80000010, .value = 0x1234};
  const RegRead_Req read = {.addr = 0x80000010};
  RegWrite_Cnf written;
  RegRead_Cnf content;
  if (!succeeded(VELK_BB_RegWrite_Ex(1000, &write, &written), "Register write") ||
      !succeeded(VELK_BB_RegRead_Ex(1000, &read, &content), "Register read")) {
    return 0;
  }
  printf("  register 0x%08X holds 0x%04X\n", read.addr, content.value);
  return 1;
}

static int run_commands(void) {
  VelkLocalTime time;
  uint8_t pmic;
  uint32_t longest;
  if (!succeeded(VELK_QueryLocalTime(1000, &time), "Local time") ||
      !succeeded(VELK_QueryPMICID(1000, &pmic), "Power-management chip") ||
      !succeeded(VELK_Util_QueryMaxControlBuffer(1000, &longest), "Longest message")) {
    return 0;
  }
  printf(
      "  its clock says %02u:%02u:%02u, its power-management chip is 0x%02X, messages may have "
      "%u bytes\n",
      time.hour, time.minute, time.second, pmic, longest);
  return 1;
}

int main(int argc, char** argv) {
  VELK_MODEM_SRV protocol;
  int ok;
  if (argc < 2 || !find_protocol(argc > 2 ? argv[2] : "tst", &protocol)) {
    fprintf(stderr, "usage: %s DEVICE [tst|dhl|mipc]\n", argv[0]);
    return 2;
  }
  if (!succeeded(VELK_Init(NULL), "Start")) return 1;
  ok = connect_modem(argv[1], protocol) && show_versions() && use_register() && run_commands();
  VELK_DisconnectInVelkMode(); /* VELK_DisconnectWithTarget would switch the modem off */
  VELK_Deinit();
  return ok ? 0 : 1;
}
