/* Opens each of a smartphone's five radios and shows one reading.
 *
 *   cc smartphone_radios.c $(pkg-config --cflags --libs velk) -o smartphone_radios
 *   ./smartphone_radios /dev/ttyACM0 */
#include <sp_velk.h>
#include <stdio.h>

enum { kTimeoutMs = 5000 };

static void show_address(const BT_HCI_EVENT* event, int16_t token, void* user) {
  (void)token, (void)user;
  if (event->event != 0x0E || event->len < 10) return;
  const uint8_t* a = event->parms + 4; /* behind a count, the opcode and a status */
  printf("  Bluetooth: address %02X:%02X:%02X:%02X:%02X:%02X\n", a[5], a[4], a[3], a[2], a[1],
         a[0]);
}

static VELK_RESULT bluetooth(void) {
  const BT_HCI_COMMAND read_address = {.opcode = 0x1009};
  const uint8_t command_complete = 0x0E;
  return SP_VELK_BT_SendHCICommand(kTimeoutMs, &read_address, show_address, NULL, command_complete);
}

static VELK_RESULT fm(void) {
  const FM_FreqRange band = {875, 1080};
  FM_ValidFreq found;
  VELK_RESULT result = SP_VELK_FM_SearchNextFreq(kTimeoutMs, &band, &found);
  if (result != VELK_SUCCESS) return result;
  const FM_CurFreq frequency = {found.m_ucExit == 1 ? found.m_i2ValidFreq : band.m_i2StartFreq};
  FM_SignalValue signal;
  result = SP_VELK_FM_GetRSSI(kTimeoutMs, &frequency, &signal);
  if (result == VELK_SUCCESS)
    printf("  FM: level %d at %.1f MHz\n", signal.m_ucSignalLevel, frequency.m_i2CurFreq / 10.0);
  return result;
}

static VELK_RESULT switch_nfc(unsigned ms_timeout, uint32_t on) {
  const NFC_SettingReq request = {.nfc_enable = on};
  NFC_SettingCnf settings;
  return SP_VELK_NFC_Setting(ms_timeout, &request, &settings);
}
static VELK_RESULT open_nfc(unsigned ms_timeout) { return switch_nfc(ms_timeout, 1); }
static VELK_RESULT close_nfc(unsigned ms_timeout) { return switch_nfc(ms_timeout, 0); }

static VELK_RESULT nfc(void) {
  const NFC_DiscoveryReq request = {0};
  NFC_DiscoveryCnf found;
  const VELK_RESULT result = SP_VELK_NFC_Discovery(kTimeoutMs, &request, &found);
  if (result == VELK_SUCCESS) printf("  NFC: tag %08X\n", found.nfc_device_info.nfc_tag_info.uid);
  return result;
}

static VELK_RESULT gps(void) {
  const GPS_CMD command = {8, "$PSIM*07"}; /* in the language of your receiver */
  GPS_ACK_BUF answer;
  const VELK_RESULT result = SP_VELK_GPS_SendCommand(kTimeoutMs, &command, &answer, NULL);
  if (result == VELK_SUCCESS) printf("  GPS: %.*s\n", (int)answer.len, answer.buff);
  return result;
}

static VELK_RESULT wifi(void) {
  uint32_t chip, heat;
  int32_t is_on = 1;
  VELK_RESULT result = SP_VELK_WiFi_GetChipVersion(kTimeoutMs, &chip); /* always first */
  if (result == VELK_SUCCESS) result = SP_VELK_WiFi_setThermoEn(kTimeoutMs, 1);
  if (result == VELK_SUCCESS) result = SP_VELK_WiFi_queryThermoInfo(kTimeoutMs, &is_on, &heat);
  if (result == VELK_SUCCESS) printf("  Wi-Fi: chip %04X, its thermometer at %u\n", chip, heat);
  return result;
}

static const struct Radio {
  const char* name;
  VELK_RESULT (*open)(unsigned ms_timeout);
  VELK_RESULT (*show)(void);
  VELK_RESULT (*close)(unsigned ms_timeout);
} radios[] = {
    {"Bluetooth", SP_VELK_BT_OPEN, bluetooth, SP_VELK_BT_CLOSE},
    {"FM", SP_VELK_FM_PowerOn, fm, SP_VELK_FM_PowerOff},
    {"NFC", open_nfc, nfc, close_nfc},
    {"GPS", SP_VELK_GPS_Open, gps, SP_VELK_GPS_Close},
    {"Wi-Fi", SP_VELK_WIFI_OPEN, wifi, SP_VELK_WIFI_CLOSE},
};

static VELK_RESULT test(const struct Radio* radio) {
  VELK_RESULT result = radio->open(kTimeoutMs);
  if (result != VELK_SUCCESS) return result;
  result = radio->show();
  const VELK_RESULT closed = radio->close(kTimeoutMs);
  return result != VELK_SUCCESS ? result : closed;
}

int main(int argc, char** argv) {
  if (argc != 2) {
    fprintf(stderr, "usage: %s DEVICE\n", argv[0]);
    return 2;
  }
  const VELK_COMPORT_INFO port = {.port_name = argv[1]};
  const VELK_ConnectByUSB_Req request = {.ms_connect_timeout = 30000};
  VELK_ConnectByUSB_Report report;
  const char* step = "Connect";
  VELK_RESULT result = SP_VELK_Init(NULL);
  if (result == VELK_SUCCESS)
    result = SP_VELK_ConnectInVelkModeByUSB_Ex_r(0, &request, NULL, &report, &port);
  for (size_t i = 0; i < sizeof radios / sizeof *radios && result == VELK_SUCCESS; ++i) {
    step = radios[i].name;
    result = test(&radios[i]);
  }
  if (result != VELK_SUCCESS) fprintf(stderr, "%s: %s\n", step, SP_VELK_GetErrorString(result));
  SP_VELK_Deinit();
  return result != VELK_SUCCESS;
}
