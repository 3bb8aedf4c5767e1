/* Calibrates the path loss of an LTE band, and runs a final test on the routes of all bands.
 *
 *   cc lte.c $(pkg-config --cflags --libs velk) -o lte
 *   ./lte /dev/ttyACM0 */
#include <stdio.h>
#include <velk.h>

enum { kTimeout = 5000 }; /* ms */

/* Whether it worked. If not, says why. */
static int succeeded(VELK_RESULT result, const char* what) {
  if (result != VELK_SUCCESS) fprintf(stderr, "%s: %s\n", what, VELK_GetErrorString(result));
  return result == VELK_SUCCESS;
}

/* Changes one value of a table, and leaves the others as they are. */
static int calibrate(uint8_t band_index, uint16_t frequency, int16_t loss) {
  ERfRSSIBandGainTable table, back;
  if (!succeeded(VELK_ERf_GetPathLossSetting(band_index, kTimeout, &table), "Read")) return 0;
  table.dlMainFrequency[0] = frequency;
  table.pathlossMainData[0].gain_of_dl_freq[0].lna_mode[0] = loss;
  if (!succeeded(VELK_ERf_SetPathLossSetting(band_index, &table, kTimeout), "Write") ||
      !succeeded(VELK_ERf_GetPathLossSetting(band_index, kTimeout, &back), "Read back")) {
    return 0;
  }
  printf("  Path loss at %.1f MHz: wrote %d, read %d\n", back.dlMainFrequency[0] / 10.0, loss,
         back.pathlossMainData[0].gain_of_dl_freq[0].lna_mode[0]);
  return 1;
}

/* One step of reception on each of the first routes that the target has. */
static int test_routes(void) {
  static ERfTestCmdCaConfig_V5 front_end; /* these are large */
  static ERf_NSFT_List_RxTx_V3_Cmd list = {.op_mode = 1};
  static ERf_NSFT_List_RxTx_Rpt report;
  if (!succeeded(VELK_ERf_QueryCaConfigTableV5(kTimeout, &front_end), "Routes")) return 0;
  for (int i = 0; i < 8 && front_end.rx_type1_ca_info[i].band != 0; ++i) {
    const ERfRxType1CaInfoV5* route = &front_end.rx_type1_ca_info[i];
    list.rxtxCmd.band_param[list.rxtxCmd.band_num++] =
        (ERfNsftRxTxBandV3){.band_index = (uint8_t)route->band,
                            .freq_num = 1,
                            .freq_param = {{.rx_route_num = 1,
                                            .rx_route_id = {route->comp_route_idx},
                                            .rx_step_num = 1,
                                            .rx_step_width = {20}}}};
  }
  if (!succeeded(VELK_ERf_Start_TrxNsftV3(&list, kTimeout, &report), "Final test")) return 0;
  /* The call succeeds when the target has taken the list; layer 1 may still fail at it. */
  if (report.l1cStatus != ERF_NSFT_NO_ERROR) {
    fprintf(stderr, "Final test: status %u\n", report.l1cStatus);
    return 0;
  }
  for (int i = 0; i < report.band_num && i < 8; ++i) {
    const ERfNsftRouteReport* route = &report.band[i].freq[0].rx_route[0];
    printf("  Band %d on route %d: %.1f dBm, %d good blocks, %d bad\n", report.band[i].band_idx,
           route->route_idx, route->rx_step[0].rssiPath0 / 8.0, route->rx_step[0].crcOK_cnt,
           route->rx_step[0].crcNG_cnt);
  }
  return 1;
}

int main(int argc, char** argv) {
  int ok;
  VELK_ConnectModemRequest request = {.connection_kind = VELK_IO_CHANNEL_USB,
                                      .connectTimoutInMs = 30000};
  if (argc < 2) {
    fprintf(stderr, "usage: %s DEVICE\n", argv[0]);
    return 2;
  }
  request.port.port_name = argv[1];
  if (!succeeded(VELK_Init(NULL), "Start")) return 1;
  ok = succeeded(VELK_ConnectModem_r(0, &request, NULL), "Connect") && calibrate(1, 21400, 12) &&
       test_routes();
  VELK_Deinit();
  return ok ? 0 : 1;
}
