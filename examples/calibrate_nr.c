/* Asks a target whose multi-mode radio is a V9 which calibration blocks its NR receiver has,
 * changes one and reads it back.
 *
 *   cc calibrate_nr.c $(pkg-config --cflags --libs velk) -o calibrate_nr
 *   ./calibrate_nr /dev/ttyACM0 */
#include <stdio.h>
#include <stdlib.h>
#include <string.h>
#include <velk.h>

enum { kTimeout = 5000 }; /* ms */

/* Whether it worked. If not, says why. */
static int succeeded(VELK_RESULT result, const char* what) {
  if (result != VELK_SUCCESS) fprintf(stderr, "%s: %s\n", what, VELK_GetErrorString(result));
  return result == VELK_SUCCESS;
}

/* A list of the configuration is counted, given room, and fetched. */
static int find_first_cid(MMTST_CID_BLK_INFO_RX_V9_T* first) {
  enum { kItem = MMTST_ITEM_RX_BLK };
  const MMRfTestCmd_EN_QueryConfigV9 query = {MMTST_RAT_NR, {1u << kItem}};
  MMRfTestResult_EN_QueryConfigV9 lists = {.item_num = {0}};
  MMTST_CID_BLK_INFO_RX_V9_T* cids;
  int ok;
  if (!succeeded(VELK_MMRf_EN_Dynamic_Query_V9_DQ_cnt_r(0, kTimeout, &query, &lists), "Count"))
    return 0;
  lists.item_data[kItem] = cids = calloc(lists.item_num[kItem], sizeof *cids);
  ok = cids != NULL &&
       succeeded(VELK_MMRf_EN_Dynamic_Query_V9_DQ_data_r(0, kTimeout, &query, &lists), "Fetch");
  if (ok) printf("  the receiver has %u CIDs\n", lists.item_num[kItem]);
  ok = ok && lists.item_num[kItem] != 0;
  if (ok) *first = cids[0];
  free(cids);
  return ok;
}

static int calibrate(MMTST_CID_BLK_INFO_RX_V9_T cid, uint32_t frequency_khz) {
  static MMRfTestCmd_EnGetTrxSetting_V9 read = {
      .reqLocal = {MMTST_RAT_NR, .rx_base_access_cid_num = 1}};
  static MMRfTestResult_EnGetTrxSetting_V9 blocks; /* these are large */
  static MMRfTestCmd_EnSetTrxSetting_V9 write = {
      .reqLocal = {MMTST_RAT_NR, .last_cal_data = 1, .rx_base_entry = {.cid_count = 1}}};
  MMRfTestResult_EnSetTrxSetting_V9_CnfParam written;
  read.data_info.rx_base[0].cid_idx = write.data_info.rx_base[0].cid_idx = cid.cid;
  read.data_info.rx_base[0].used_blk_this_round = cid.total_blk_num;
  write.data_info.rx_base[0].total_blk_num = cid.total_blk_num;
  if (!succeeded(VELK_MMRf_EN_GetTRxSetting_V9_r(0, kTimeout, &read, &blocks), "Read")) return 0;

  memcpy(write.rx_base_blk_data, blocks.rx_base_blk_data, sizeof write.rx_base_blk_data);
  write.rx_base_blk_data[0].subbandFrequency[0] = frequency_khz;
  if (!succeeded(VELK_MMRf_EN_SetTRxSetting_V9_r(0, kTimeout, &write, &written), "Write")) return 0;
  /* The call succeeds when the target has answered; it may still have refused the blocks. */
  if (written.status != 1) {
    fprintf(stderr, "Write: %.128s\n", written.rx_base_status_code);
    return 0;
  }
  if (!succeeded(VELK_MMRf_EN_GetTRxSetting_V9_r(0, kTimeout, &read, &blocks), "Read back"))
    return 0;
  const uint32_t stored = blocks.rx_base_blk_data[0].subbandFrequency[0];
  printf("  first frequency of CID %d: wrote %u kHz, read %u kHz\n", cid.cid, frequency_khz,
         stored);
  return succeeded(stored == frequency_khz ? VELK_SUCCESS : VELK_FAILED, "Comparison");
}

int main(int argc, char** argv) {
  MMTST_CID_BLK_INFO_RX_V9_T cid;
  int ok;
  if (argc != 2) {
    fprintf(stderr, "usage: %s PORT\n", argv[0]);
    return 2;
  }
  const VELK_ConnectModemRequest modem = {.port.port_name = argv[1],
                                          .connection_kind = VELK_IO_CHANNEL_USB,
                                          .connectTimoutInMs = 30000};
  ok = succeeded(VELK_Init(NULL), "Start") &&
       succeeded(VELK_ConnectModem_r(0, &modem, NULL), argv[1]) && find_first_cid(&cid) &&
       calibrate(cid, 2140000);
  VELK_Deinit();
  return ok ? 0 : 1;
}
