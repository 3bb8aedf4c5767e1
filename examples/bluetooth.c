/* Asks a smartphone's Bluetooth controller for its address.
 *
 *   cc bluetooth.c $(pkg-config --cflags --libs velk) -o bluetooth
 *   ./bluetooth /dev/ttyACM0 */
#include <sp_velk.h>
#include <stdio.h>

enum { kTimeout = 5000 /* ms */, kCommandComplete = 0x0E };

/* Whether it worked. If not, says why. */
static int succeeded(VELK_RESULT result, const char* what) {
  if (result != VELK_SUCCESS) fprintf(stderr, "%s: %s\n", what, SP_VELK_GetErrorString(result));
  return result == VELK_SUCCESS;
}

/* The controller's event: a count, the command's code, a status, the address from its end. */
static void show_address(const BT_HCI_EVENT* event, int16_t token, void* is_shown) {
  const uint8_t* a = event->parms + 4;
  (void)token;
  if (event->event != kCommandComplete || event->len < 10 || event->parms[3] != 0) return;
  printf("  Bluetooth address %02X:%02X:%02X:%02X:%02X:%02X\n", a[5], a[4], a[3], a[2], a[1], a[0]);
  *(int*)is_shown = 1;
}

static int ask(void) {
  const BT_HCI_COMMAND read_address = {.opcode = 0x1009};
  int is_shown = 0, ok;
  if (!succeeded(SP_VELK_BT_OPEN(kTimeout), "Switching on")) return 0;
  ok = succeeded(SP_VELK_BT_SendHCICommand(kTimeout, &read_address, show_address, &is_shown,
                                           kCommandComplete),
                 "Address") &&
       succeeded(is_shown ? VELK_SUCCESS : VELK_FAILED, "Address");
  return succeeded(SP_VELK_BT_CLOSE(kTimeout), "Switching off") && ok;
}

int main(int argc, char** argv) {
  int ok;
  if (argc != 2) {
    fprintf(stderr, "usage: %s PORT\n", argv[0]);
    return 2;
  }
  const VELK_COMPORT_INFO port = {.port_name = argv[1]};
  const VELK_ConnectByUSB_Req phone = {.ms_connect_timeout = 30000};
  VELK_ConnectByUSB_Report report;
  ok = succeeded(SP_VELK_Init(NULL), "Start") &&
       succeeded(SP_VELK_ConnectInVelkModeByUSB_Ex_r(0, &phone, NULL, &report, &port), argv[1]) &&
       ask();
  SP_VELK_Deinit();
  return ok ? 0 : 1;
}
