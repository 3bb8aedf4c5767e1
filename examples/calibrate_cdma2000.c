/* Reaches a CDMA2000 modem through the tunnel, measures a cell with it and corrects one of its
 * tables.
 *
 *   cc calibrate_cdma2000.c $(pkg-config --cflags --libs velk) -o calibrate_cdma2000
 *   ./calibrate_cdma2000 /dev/ttyACM0 7 -73.5      (the modem's virtual channel, the cell's dBm) */
#include <stdio.h>
#include <velk.h>

enum { kTimeout = 5000 /* ms */, kBand = 1, kChannel = 600, kTable = 5, kIdentity = 12 };

/* Whether it worked. If not, says why. */
static int succeeded(VELK_RESULT result, const char* what) {
  if (result != VELK_SUCCESS) fprintf(stderr, "%s: %s\n", what, VELK_GetErrorString(result));
  return result == VELK_SUCCESS;
}

static int introduce(void) {
  C2K_MS_CAPABILITY capability;
  C2K_DB_IDENTITY identity;
  if (!succeeded(VELK_C2K_QueryTargetCapability(kTimeout, &capability), "Capability") ||
      !succeeded(VELK_C2K_ReadNvram(kTimeout, 0, kIdentity, &identity, sizeof identity), "MEID"))
    return 0;
  printf("  MEID %s has the chip %s and the bands 0x%X\n", identity.meid,
         VELK_C2K_GetRfChipIdName(capability.rfId), capability.bandSupport);
  return 1;
}

/* A running receiver reports by itself. */
static int measure(double* level) {
  C2K_RSSI_CNF report;
  int ok;
  if (!succeeded(VELK_C2K_ReceiverCtrl(kTimeout, 1, 0, 1, kBand, kChannel), "Receiver on"))
    return 0;
  ok = succeeded(VELK_C2K_Rssi(kTimeout, 1, &report), "RSSI");
  *level = report.dMainPower;
  return succeeded(VELK_C2K_ReceiverCtrl(kTimeout, 0, 0, 1, kBand, kChannel), "Receiver off") && ok;
}

static int correct(double heard, double sent) {
  C2K_DB_TRIPLE table;
  if (!succeeded(VELK_C2K_ReadNvram(kTimeout, kBand, kTable, &table, sizeof table), "Read"))
    return 0;
  table.v[0] += sent - heard;
  printf("  it hears %.2f dBm of %.2f; the table gets %.2f\n", heard, sent, table.v[0]);
  return succeeded(VELK_C2K_WriteNvram(kTimeout, kBand, kTable, &table, sizeof table), "Write") &&
         succeeded(VELK_C2K_FlushNvram(kTimeout), "Flush");
}

static int calibrate(int channel, double sent) {
  const C2K_CONNECT_REQ agent = {0};
  double heard;
  if (!succeeded(VELK_C2K_ConnectWithTarget(channel, &agent), "Channel")) return 0;
  const int ok = introduce() && measure(&heard) && correct(heard, sent);
  return succeeded(VELK_C2K_DisconnectWithTarget(), "Disconnect") && ok;
}

int main(int argc, char** argv) {
  const C2K_LIB_CONFIG config = {0};
  int ok, channel;
  double level;
  char rest;
  if (argc != 4 || sscanf(argv[2], "%d%c", &channel, &rest) != 1 ||
      sscanf(argv[3], "%lf%c", &level, &rest) != 1) {
    fprintf(stderr, "usage: %s PORT CHANNEL LEVEL\n", argv[0]);
    return 2;
  }
  const VELK_ConnectModemRequest modem = {.port.port_name = argv[1],
                                          .connection_kind = VELK_IO_CHANNEL_USB,
                                          .connectTimoutInMs = 30000,
                                          .md_srv = VELK_MODEM_SRV_DHL,
                                          .md_ch_type = VELK_MODEM_CH_TUNNEL};
  ok = succeeded(VELK_Init(NULL), "Start") &&
       succeeded(VELK_ConnectModem_r(0, &modem, NULL), argv[1]) &&
       succeeded(VELK_C2K_Init(0, &config, 0), "Agent") && calibrate(channel, level);
  VELK_C2K_DeInit(0);
  VELK_Deinit();
  return ok ? 0 : 1;
}
