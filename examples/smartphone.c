/* Connects to a smartphone's application processor, asks who it is and what it can do, reaches its
 * modem through it, and takes leave.
 *
 *   cc smartphone.c $(pkg-config --cflags --libs velk) -o smartphone
 *   ./smartphone /dev/ttyACM0 reboot      by USB
 *   ./smartphone 201                      on the UART /dev/ttyUSB0, at whichever rate it has
 *
 * Without an ending it only closes the port. */
#include <sp_velk.h>
#include <stdio.h>
#include <stdlib.h>
#include <string.h>
#include <velk.h>

/* Whether it worked. If not, says why. */
static int succeeded(VELK_RESULT result, const char* what) {
  if (result != VELK_SUCCESS) fprintf(stderr, "%s: %s\n", what, SP_VELK_GetErrorString(result));
  return result == VELK_SUCCESS;
}

static int connect_by_usb(const VELK_COMPORT_INFO* port) {
  const VELK_ConnectByUSB_Req request = {.ms_connect_timeout = 30000};
  VELK_ConnectByUSB_Report report;
  return succeeded(SP_VELK_ConnectInVelkModeByUSB_Ex_r(0, &request, NULL, &report, port),
                   "Connect");
}

static int connect_by_uart(const VELK_COMPORT_INFO* port) {
  const WM_VELK_ConnectInVELK_Req request = {
      .com_port = port->com_port,
      .baudrate = {VELK_BAUD115200, VELK_BAUD921600, VELK_BAUD_END},
      .ms_connect_timeout = 30000,
  };
  WM_VELK_ConnectInVELK_Report report;
  if (!succeeded(SP_VELK_ConnectInVelkMode(&request, NULL, &report), "Connect")) return 0;
  printf("  it answers at %s baud\n", SP_VELK_BaudrateEnumToName(report.final_baudrate));
  return 1;
}

static void show_chip(const ChipInfo_Cnf* chip, int16_t token, void* user) {
  (void)token, (void)user;
  printf("  project %.64s, made %.64s in %.64s\n", chip->code_proj, chip->code_date,
         chip->code_fab);
}

static int show_phone(void) {
  VerInfo_V2_Cnf info;
  if (!succeeded(SP_VELK_GetTargetVerInfoV2(&info, NULL, NULL), "Versions")) return 0;
  printf("  chip %.64s, software %.64s\n", info.BB_CHIP, info.SW_VER);
  if (!succeeded(SP_VELK_GetTargetChipInfo(show_chip, NULL, NULL), "Chip")) return 0;
  const VELK_RESULT support =
      SP_VELK_QueryIfFunctionSupportedByTarget(1000, "SP_VELK_Unmount_Data");
  if (support != VELK_NOT_IMPLEMENTED && !succeeded(support, "Support")) return 0;
  printf("  it %s unmount its data\n", support == VELK_SUCCESS ? "can" : "cannot");
  return 1;
}

/* The same handle and port serve the modem too. */
static int show_modem(const VELK_COMPORT_INFO* port) {
  const VELK_ConnectModemRequest request = {
      .port = *port,
      .connection_kind = VELK_IO_CHANNEL_USB, /* the port is set up already */
      .md_srv = VELK_MODEM_SRV_DHL,
      .md_ch_type = VELK_MODEM_CH_TUNNEL,
      .connectTimoutInMs = 30000,
  };
  VerInfo_Cnf info;
  if (!succeeded(VELK_ConnectModem_r(0, &request, NULL), "Connect to the modem") ||
      !succeeded(VELK_GetTargetVerInfoEx(&info), "The modem's versions")) {
    return 0;
  }
  printf("  its modem runs %.64s\n", info.SW_VER);
  return 1;
}

static VELK_RESULT unmount_and_switch_off(void) {
  uint8_t status;
  return SP_VELK_DisconnectWithTarget_Ex_r(0, &status);
}

static VELK_RESULT reboot_to_recovery(void) {
  const VELK_DISCONN_REQ request = {.type = FT_CTRL_REBOOT_RECOVERY};
  return SP_VELK_Disconnection_r(0, &request, NULL);
}

static const struct Ending {
  const char* name;
  VELK_RESULT (*end)(void);
} endings[] = {
    {"close", SP_VELK_DisconnectInVelkMode}, {"off", SP_VELK_DisconnectWithTarget},
    {"unmount", unmount_and_switch_off},     {"reboot", SP_VELK_CloseComPortReboot},
    {"recovery", reboot_to_recovery},
};

static const struct Ending* find_ending(const char* name) {
  for (size_t i = 0; i < sizeof endings / sizeof *endings; ++i) {
    if (strcmp(name, endings[i].name) == 0) return &endings[i];
  }
  return NULL;
}

int main(int argc, char** argv) {
  const struct Ending* ending = find_ending(argc > 2 ? argv[2] : "close");
  if (argc < 2 || ending == NULL) {
    fprintf(stderr, "usage: %s DEVICE|NUMBER [close|off|unmount|reboot|recovery]\n", argv[0]);
    return 2;
  }
  const int is_device = argv[1][0] == '/';
  const VELK_COMPORT_INFO port = {.com_port = is_device ? 0 : atoi(argv[1]),
                                  .port_name = is_device ? argv[1] : NULL};
  if (!succeeded(SP_VELK_Init(NULL), "Start")) return 1;
  const int ok = (is_device ? connect_by_usb(&port) : connect_by_uart(&port)) && show_phone() &&
                 show_modem(&port) && succeeded(ending->end(), ending->name);
  SP_VELK_Deinit();
  return ok ? 0 : 1;
}
