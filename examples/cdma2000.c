/* Reaches a CDMA2000 modem through the tunnel, measures with it and changes one of its tables.
 *
 *   cc cdma2000.c $(pkg-config --cflags --libs velk) -o cdma2000
 *   ./cdma2000 /dev/ttyACM0 7      (the port, and the modem's virtual channel) */
#include <stdio.h>
#include <stdlib.h>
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
  if (!succeeded(VELK_C2K_LoopbackTest_r(0, kTimeout, 1), "Loopback") ||
      !succeeded(VELK_C2K_QueryTargetCapability(kTimeout, &capability), "Capability") ||
      !succeeded(VELK_C2K_ReadNvram(kTimeout, 0, kIdentity, &identity, sizeof identity), "MEID"))
    return 0;
  printf("  MEID %s has the chip %s and the bands 0x%X\n", identity.meid,
         VELK_C2K_GetRfChipIdName(capability.rfId), capability.bandSupport);
  return 1;
}

/* A running receiver reports by itself. */
static int calibrate(double cell_power) {
  C2K_RSSI_CNF report;
  C2K_DB_TRIPLE table;
  if (!succeeded(VELK_C2K_ReceiverCtrl(kTimeout, 1, 0, 1, kBand, kChannel), "Receiver on") ||
      !succeeded(VELK_C2K_Rssi(kTimeout, 1, &report), "RSSI") ||
      !succeeded(VELK_C2K_ReceiverCtrl(kTimeout, 0, 0, 1, kBand, kChannel), "Receiver off") ||
      !succeeded(VELK_C2K_ReadNvram(kTimeout, kBand, kTable, &table, sizeof table), "Read"))
    return 0;
  table.v[0] += cell_power - report.dMainPower;
  printf("  It hears %.2f dBm of %.2f; the table gets %.2f\n", report.dMainPower, cell_power,
         table.v[0]);
  return succeeded(VELK_C2K_WriteNvram(kTimeout, kBand, kTable, &table, sizeof table), "Write") &&
         succeeded(VELK_C2K_FlushNvram(kTimeout), "Flush");
}

int main(int argc, char** argv) {
  VELK_ConnectModemRequest link = {.connection_kind = VELK_IO_CHANNEL_USB,
                                   .connectTimoutInMs = 30000,
                                   .md_srv = VELK_MODEM_SRV_DHL,
                                   .md_ch_type = VELK_MODEM_CH_TUNNEL};
  const C2K_LIB_CONFIG config = {0};
  const C2K_CONNECT_REQ agent = {0};
  int ok;
  if (argc != 3) {
    fprintf(stderr, "usage: %s PORT CHANNEL\n", argv[0]);
    return 2;
  }
  link.port.port_name = argv[1];
  ok = succeeded(VELK_Init(NULL), "Init") &&
       succeeded(VELK_ConnectModem_r(0, &link, NULL), "Connect") &&
       succeeded(VELK_C2K_Init(0, &config, 0), "Agent") &&
       succeeded(VELK_C2K_ConnectWithTarget(atoi(argv[2]), &agent), "Channel") && introduce() &&
       calibrate(-73.5);
  VELK_C2K_DisconnectWithTarget();
  VELK_C2K_DeInit(0);
  VELK_Deinit();
  return !ok;
}
