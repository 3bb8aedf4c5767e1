/* Runs a final test of the LTE radio: it receives a cell's signal once on each of its first routes.
 * A tester plays the cell.
 *
 *   cc final_test.c $(pkg-config --cflags --libs velk) -o final_test
 *   ./final_test /dev/ttyACM0 */
#include <stdio.h>
#include <velk.h>

enum { kTimeout = 20000 /* ms */, kMostBands = 8 };

/* Whether it worked. If not, says why. */
static int succeeded(VELK_RESULT result, const char* what) {
  if (result != VELK_SUCCESS) fprintf(stderr, "%s: %s\n", what, VELK_GetErrorString(result));
  return result == VELK_SUCCESS;
}

static int plan(ERf_NSFT_List_RxTx_V3_Cmd* list) {
  static ERfTestCmdCaConfig_V5 front_end; /* it is large */
  if (!succeeded(VELK_ERf_QueryCaConfigTableV5(kTimeout, &front_end), "Routes")) return 0;
  for (int i = 0; i < kMostBands && front_end.rx_type1_ca_info[i].band != 0; ++i) {
    const ERfRxType1CaInfoV5* route = &front_end.rx_type1_ca_info[i];
    list->rxtxCmd.band_param[list->rxtxCmd.band_num++] =
        (ERfNsftRxTxBandV3){.band_index = (uint8_t)route->band,
                            .freq_num = 1,
                            .freq_param = {{.rx_route_num = 1,
                                            .rx_route_id = {route->comp_route_idx},
                                            .rx_step_num = 1,
                                            .rx_step_width = {20}}}};
  }
  return succeeded(list->rxtxCmd.band_num != 0 ? VELK_SUCCESS : VELK_FAILED, "Routes");
}

static int run(const ERf_NSFT_List_RxTx_V3_Cmd* list) {
  static ERf_NSFT_List_RxTx_Rpt report; /* this too */
  int good = 0;
  if (!succeeded(VELK_ERf_Start_TrxNsftV3(list, kTimeout, &report), "Final test")) return 0;
  /* The call succeeds when the target has taken the list; layer 1 may still fail at it. */
  if (report.l1cStatus != ERF_NSFT_NO_ERROR) {
    fprintf(stderr, "Final test: status %u\n", report.l1cStatus);
    return 0;
  }
  for (int i = 0; i < report.band_num && i < kMostBands; ++i) {
    const ERfNsftRouteReport* route = &report.band[i].freq[0].rx_route[0];
    const ERfNsftStepReport* step = &route->rx_step[0];
    printf("  band %d on route %d: level %d, %d good blocks, %d bad\n", report.band[i].band_idx,
           route->route_idx, step->rssiPath0, step->crcOK_cnt, step->crcNG_cnt);
    good += step->crcOK_cnt != 0 && step->crcNG_cnt == 0;
  }
  if (good == list->rxtxCmd.band_num) return 1;
  fprintf(stderr, "Final test: good on %d of %d bands\n", good, list->rxtxCmd.band_num);
  return 0;
}

int main(int argc, char** argv) {
  static ERf_NSFT_List_RxTx_V3_Cmd list = {.op_mode = 1};
  int ok;
  if (argc != 2) {
    fprintf(stderr, "usage: %s PORT\n", argv[0]);
    return 2;
  }
  const VELK_ConnectModemRequest modem = {.port.port_name = argv[1],
                                          .connection_kind = VELK_IO_CHANNEL_USB,
                                          .connectTimoutInMs = 30000};
  ok = succeeded(VELK_Init(NULL), "Start") &&
       succeeded(VELK_ConnectModem_r(0, &modem, NULL), argv[1]) && plan(&list) && run(&list);
  VELK_Deinit();
  return ok ? 0 : 1;
}
