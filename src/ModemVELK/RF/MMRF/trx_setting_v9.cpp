// The calibration blocks of CIDs, V9.
#include <algorithm>
#include <cstring>

#include "ModemVELK/RF/MMRF/block_groups.h"
#include "messages/modem/rf_mmrf_blocks.h"

namespace {

constexpr char kRxHeader[] = "  CID,   Blknum";
constexpr GroupText kRxBase{
    "----------------------------- RX base info ------------------------------", kRxHeader,
    "RX base", "CID"};
constexpr GroupText kRxLmhb{
    "----------------------------- RX offset lmhb info ------------------------------", kRxHeader,
    "RX offset lmhb", "CID"};
constexpr GroupText kRxCbLaa{
    "----------------------------- RX offset cblaa info ------------------------------", kRxHeader,
    "RX offset cblaa", "CID"};
constexpr GroupText kTx{"----------------------------- TX info ------------------------------",
                        "  CID,      BWKhz,   Blknum", "TX", "CID"};

// What the target has room for.
constexpr WriteRules kWrite{60928};
constexpr WriteRules kWriteMRx10{61140};

void TraceStatus(const Exchange& exchange, const char* label, const char (&text)[128]) {
  exchange.trace().Info().Print("%-22s: %.*s", label, static_cast<int>(sizeof text), text);
}

template <class Param>
void BeginParam(const Param& callers, Param* param) {
  Clear(param);
  param->rat = callers.rat;
  param->last_cal_data = callers.last_cal_data;
  param->rx_base_entry = callers.rx_base_entry;
  param->tx_entry = callers.tx_entry;
}

void PutWrite(Exchange& exchange, const MMRfTestCmd_EnSetTrxSetting_V9* req) {
  MMRfTestCmd_EnSetTrxSetting_V9_ReqParam param;
  BeginParam(req->reqLocal, &param);
  param.rx_offset_lmhb_entry = req->reqLocal.rx_offset_lmhb_entry;
  param.rx_offset_cblaa_entry = req->reqLocal.rx_offset_cblaa_entry;
  const auto& table = req->data_info;
  PutGroups(exchange, kWrite, table,
            BlockGroup(kRxBase, param.rx_base_entry, table.rx_base, req->rx_base_blk_data),
            BlockGroup(kRxLmhb, param.rx_offset_lmhb_entry, table.rx_offset_lmhb,
                       req->rx_offset_lmhb_blk_data),
            BlockGroup(kRxCbLaa, param.rx_offset_cblaa_entry, table.rx_offset_cblaa,
                       req->rx_offset_cblaa_blk_data),
            BlockGroup(kTx, param.tx_entry, table.tx, req->tx_blk_data))
      .PutParam(&param);
}

void PutWriteMRx10(Exchange& exchange, const MMRfTestCmd_EnSetTrxSetting_MRx10_V9* req) {
  MMRfTestCmd_EnSetTrxSetting_MRx10_V9_ReqParam param;
  BeginParam(req->reqLocal, &param);
  const auto& table = req->data_info;
  PutGroups(exchange, kWriteMRx10, table,
            BlockGroup(kRxBase, param.rx_base_entry, table.rx_base, req->rx_base_blk_data),
            BlockGroup(kTx, param.tx_entry, table.tx, req->tx_blk_data))
      .PutParam(&param);
}

void PutRead(Exchange& exchange, const MMRfTestCmd_EnGetTrxSetting_V9* req) {
  const auto& [rat, rx_base, rx_lmhb, rx_cb_laa, tx] = req->reqLocal;
  const auto& table = req->data_info;
  exchange
      .Require(rx_base <= std::size(table.rx_base) && rx_lmhb <= std::size(table.rx_offset_lmhb) &&
               rx_cb_laa <= std::size(table.rx_offset_cblaa) && tx <= std::size(table.tx))
      .PutParam(&req->reqLocal)
      .PutPeerBytes(&table, {"MMRfTestCmd_EnGetTrxSetting_V9_ReqPdu"});
}

void PutReadMRx10(Exchange& exchange, const MMRfTestCmd_EnGetTrxSetting_MRx10_V9* req) {
  modem::MMRfTestCmd_EnGetTrxSetting_MRx10_V9_ReqParam param;
  Clear(&param);
  param.rat = req->rat;
  param.rx_base_access_cid_num = req->rx_base_access_cid_num;
  param.tx_access_cid_num = req->tx_access_cid_num;
  modem::MMRfTestCmd_EnGetTrxSetting_MRx10_V9_ReqPdu table;
  std::ranges::copy(req->rx_base, table.data_info.rx_base);
  std::ranges::copy(req->tx, table.data_info.tx);
  exchange
      .Require(req->rx_base_access_cid_num <= std::size(req->rx_base) &&
               req->tx_access_cid_num <= std::size(req->tx))
      .PutParam(&param)
      .PutPeerBytes(&table);
}

// A result begins as the answer does: with the status and its texts.
VELK_RESULT ReadBlocks(Exchange& exchange, MMRfTestResult_EnGetTrxSetting_V9* cnf) {
  modem::MMRfTestCmd_EnGetTrxSetting_V9_CnfParam told;
  if (exchange.GetParam(&told)) return exchange;
  std::memcpy(cnf, &told.verdict, sizeof told.verdict);
  TraceStatus(exchange, "RX base status", cnf->rx_base_status_code);
  TraceStatus(exchange, "RX offset lmhb status", cnf->rx_offset_lmhb_status_code);
  TraceStatus(exchange, "RX offset cblaa status", cnf->rx_offset_cblaa_status_code);
  TraceStatus(exchange, "TX status", cnf->tx_status_code);
  if (!WasServed(exchange, cnf->status)) return VELK_FAILED;
  return GetGroups(
             exchange,
             BlockGroup(kRxBase, told.rx_base_entry, cnf->rx_base_blk_info, cnf->rx_base_blk_data),
             BlockGroup(kRxLmhb, told.rx_offset_lmhb_entry, cnf->rx_offset_lmhb_blk_info,
                        cnf->rx_offset_lmhb_blk_data),
             BlockGroup(kRxCbLaa, told.rx_offset_cblaa_entry, cnf->rx_offset_cblaa_blk_info,
                        cnf->rx_offset_cblaa_blk_data),
             BlockGroup(kTx, told.tx_entry, cnf->tx_blk_info, cnf->tx_blk_data))
      .Then([&] {
        cnf->rx_base_access_cid_num = told.rx_base_entry.cid_count;
        cnf->rx_offset_lmhb_access_cid_num = told.rx_offset_lmhb_entry.cid_count;
        cnf->rx_offset_cblaa_access_cid_num = told.rx_offset_cblaa_entry.cid_count;
        cnf->tx_access_cid_num = told.tx_entry.cid_count;
      });
}

VELK_RESULT ReadBlocksMRx10(Exchange& exchange, MMRfTestResult_EnGetTrxSetting_MRx10_V9* cnf) {
  modem::MMRfTestCmd_EnGetTrxSetting_MRx10_V9_CnfParam told;
  if (exchange.GetParam(&told)) return exchange;
  std::memcpy(cnf, &told.verdict, sizeof told.verdict);
  TraceStatus(exchange, "RX base status", cnf->rx_base_status_code);
  TraceStatus(exchange, "TX status", cnf->tx_status_code);
  if (!WasServed(exchange, cnf->status)) return VELK_FAILED;
  return GetGroups(
             exchange,
             BlockGroup(kRxBase, told.rx_base_entry, cnf->rx_base_blk_info, cnf->rx_base_blk_data),
             BlockGroup(kTx, told.tx_entry, cnf->tx_blk_info, cnf->tx_blk_data))
      .Then([&] {
        cnf->rx_base_access_cid_num = told.rx_base_entry.cid_count;
        cnf->tx_access_cid_num = told.tx_entry.cid_count;
      });
}

}  // namespace

VELK_RESULT VELK_MMRf_EN_SetTRxSetting_V9_r(int handle, uint32_t ms_timeout,
                                            const MMRfTestCmd_EnSetTrxSetting_V9* req,
                                            MMRfTestResult_EnSetTrxSetting_V9_CnfParam* cnf) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_EN_SET_TRX_SETTING_V9))
      .Need(req, cnf)
      .Then(PutWrite, req)
      .Wait(Effective(ms_timeout))
      .GetParam(cnf);
}

VELK_RESULT VELK_MMRf_EN_GetTRxSetting_V9_r(int handle, uint32_t ms_timeout,
                                            const MMRfTestCmd_EnGetTrxSetting_V9* req,
                                            MMRfTestResult_EnGetTrxSetting_V9* cnf) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_EN_GET_TRX_SETTING_V9))
      .Need(req, cnf)
      .Then(PutRead, req)
      .Wait(Effective(ms_timeout))
      .Then(ReadBlocks, cnf);
}

VELK_RESULT VELK_MMRf_EN_SetTRxSetting_MRx10_V9_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EnSetTrxSetting_MRx10_V9* req,
    MMRfTestResult_EnSetTrxSetting_MRx10_V9_CnfParam* cnf) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_EN_SET_TRX_SETTING_MRX10))
      .Need(req, cnf)
      .Then(PutWriteMRx10, req)
      .Wait(Effective(ms_timeout))
      .GetParam(cnf);
}

VELK_RESULT VELK_MMRf_EN_GetTRxSetting_MRx10_V9_r(int handle, uint32_t ms_timeout,
                                                  const MMRfTestCmd_EnGetTrxSetting_MRx10_V9* req,
                                                  MMRfTestResult_EnGetTrxSetting_MRx10_V9* cnf) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_EN_GET_TRX_SETTING_MRX10))
      .Need(req, cnf)
      .Then(PutReadMRx10, req)
      .Wait(Effective(ms_timeout))
      .Then(ReadBlocksMRx10, cnf);
}
