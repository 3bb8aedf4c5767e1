/* Reads a tag with a smartphone's NFC controller.
 *
 *   cc nfc.c $(pkg-config --cflags --libs velk) -o nfc
 *   ./nfc /dev/ttyACM0 */
#include <sp_velk.h>
#include <stdio.h>

enum { kTimeout = 5000 /* ms */ };

/* Whether it worked. If not, says why. */
static int succeeded(VELK_RESULT result, const char* what) {
  if (result != VELK_SUCCESS) fprintf(stderr, "%s: %s\n", what, SP_VELK_GetErrorString(result));
  return result == VELK_SUCCESS;
}

static int switch_nfc(int on) {
  const NFC_SettingReq request = {.nfc_enable = on};
  NFC_SettingCnf settings;
  return succeeded(SP_VELK_NFC_Setting(kTimeout, &request, &settings),
                   on ? "Switching on" : "Switching off");
}

static int read_tag(void) {
  const NFC_DiscoveryReq request = {0};
  NFC_DiscoveryCnf found;
  if (!switch_nfc(1)) return 0;
  /* The call succeeds when the phone has asked its controller; that may have found nothing. */
  const int ok = succeeded(SP_VELK_NFC_Discovery(kTimeout, &request, &found), "Tag") &&
                 succeeded(found.status == 0 ? VELK_SUCCESS : VELK_FAILED, "Tag");
  if (ok) printf("  NFC tag %08X\n", found.nfc_device_info.nfc_tag_info.uid);
  return switch_nfc(0) && ok;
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
       read_tag();
  SP_VELK_Deinit();
  return ok ? 0 : 1;
}
