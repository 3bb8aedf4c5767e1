// Calibration blocks of several kinds in one buffer, which is checked in both directions.
#include <algorithm>
#include <span>
#include <string_view>

#include "ModemVELK/RF/MMRF/trace_list.h"
#include "ModemVELK/RF/MMRF/transaction.h"

namespace {

using Request = MMRfTestCmd_En_Set_Get_Multi_CalData_ReqParam;
using Result = MMRfTestCmd_En_Set_Get_Multi_CalData_CnfParam;

struct Version {
  std::int32_t number;
  EntryKind block;
};

constexpr Version kTxVersions[] = {
    {MMTST_D_CYS1_TX_CALDATA, KindOf<MMTST_TX_TPC_CYS1_FOR_BLK_T>()},
    {MMTST_T_CYS1_TX_CALDATA, KindOf<MMTST_TX_SRS_LOSS_COMPENSATION_CARKIT_PARAM_CYS1_T>()},
    {MMTST_D_MRX3_TX_CALDATA, KindOf<MMTST_TX_TPC_V9_FOR_BLK_T>()},
    {MMTST_D_MRX10_TX_CALDATA, KindOf<MMTST_TX_TPC_V9R_FOR_BLK_T>()},
    {MMTST_T_MRX3_TX_CALDATA, KindOf<MMTST_EN_TX_SRS_LOSS_COMPENSATION_CARKIT_PARAM_T>()},
    {MMTST_T_MRX10_TX_CALDATA, KindOf<MMTST_EN_TX_SRS_LOSS_COMPENSATION_CARKIT_PARAM_PD_EXT1_T>()},
};
constexpr Version kRxVersions[] = {
    {MMTST_D_CYS1_RX_CALDATA, KindOf<MMTST_RX_PL_BS_CYS1_FOR_BLK_T>()},
    {MMTST_T_CYS1_RX_CALDATA, KindOf<MMTST_VELK_RX_CARKIT_CALDATA_CYS1_T>()},
    {MMTST_D_GEAR8_RX_CALDATA, KindOf<MMTST_RX_PL_BS_V9_FOR_BLK_T>()},
    {MMTST_D_GEAR2_SB1_SX_LMHB_RX_CALDATA, KindOf<MMTST_RX_PL_SX_OFFSET_LMHB_GROUP_V9_T>()},
    {MMTST_D_GEAR2_SB2_SX_CB_RX_CALDATA, KindOf<MMTST_RX_PL_SX_OFFSET_CB_LAA_GROUP_V9_T>()},
    {MMTST_T_GEAR1_CKT7_RX_CALDATA, KindOf<MMTST_VELK_RX_CARKIT_CALDATA_T>()},
    {MMTST_T_GEAR1_CKT2_RX_CALDATA, KindOf<MMTST_VELK_RX_CARKIT_CALDATA_V9R_T>()},
};

std::int32_t ShowHeader(TraceLine line, const char* prefix, int index,
                        const MMTST_TX_MULTI_CALDATA_HEADER_T& header) {
  line.Print(
      "%sTX CalData Index: %u, Ver: %u, blk_num: %u, cal_idx: %u, carkit_idx: %u, bw_idx: %u, "
      "is_golden: %u",
      prefix, index, header.tx_caldata_version, header.blk_num, header.cal_idx, header.carkit_idx,
      header.bw_idx, header.is_golden_caldata);
  return header.tx_caldata_version;
}

std::int32_t ShowHeader(TraceLine line, const char* prefix, int index,
                        const MMTST_RX_MULTI_CALDATA_HEADER_T& header) {
  line.Print("%sRX CalData Index: %u, Ver: %u, blk_num: %u, cal_idx: %u, is_golden: %u", prefix,
             index, header.rx_caldata_version, header.blk_num, header.cal_idx,
             header.is_golden_caldata);
  return header.rx_caldata_version;
}

// Goes through the items of a buffer, or through their bare headers.
class ItemWalk {
 public:
  ItemWalk(Exchange& exchange, const char* name, std::string_view buffer, bool has_blocks)
      : exchange_(exchange), name_(name), buffer_(buffer), rest_(buffer), has_blocks_(has_blocks) {}

  // They must end at `length`, and the buffer there too.
  VELK_RESULT Check(const Request& req, std::size_t length) {
    const auto line = exchange_.trace().Info();
    line.Print(
        "MMRfTestCmd_En_Set_Get_Multi_CalData_ReqParam:{ Rat: %d, Tx Caldata Num: %u, Rx Caldata "
        "Num: %u }",
        req.rat, req.tx_cal_data_num, req.rx_cal_data_num);
    line.Print("----------------------------- TX CalData ------------------------------");
    if (!Items<MMTST_TX_MULTI_CALDATA_HEADER_T>(req.tx_cal_data_num, "Tx", kTxVersions))
      return VELK_FAILED;
    line.Print("----------------------------- RX CalData ------------------------------");
    if (!Items<MMTST_RX_MULTI_CALDATA_HEADER_T>(req.rx_cal_data_num, "Rx", kRxVersions))
      return VELK_FAILED;
    const std::size_t used = buffer_.size() - rest_.size();
    if (used == length) return VELK_SUCCESS;
    exchange_.trace().Error().Print(
        "%s() Unequal length, parsing total length: %zu, bufLength: %zu", name_, used, length);
    return VELK_FAILED;
  }

 private:
  template <class Header>
  bool Items(int count, const char* side, std::span<const Version> versions) {
    for (int index = 0; index < count; ++index) {
      if (!Has(sizeof(Header))) return false;
      const auto header = RecordIn<Header>(Take(sizeof(Header)));
      const std::int32_t number =
          ShowHeader(exchange_.trace().Info(), has_blocks_ ? "" : "[Get] ", index, header);
      if (!has_blocks_) continue;
      const auto version = std::ranges::find(versions, number, &Version::number);
      if (version == versions.end()) {
        exchange_.trace().Error().Print("%s() Unsupported %s multi caldata ver: %u", name_, side,
                                        number);
        return false;
      }
      const std::size_t size = header.blk_num * version->block.size;
      if (!Has(size)) return false;
      exchange_.TraceStructure(std::span(Take(size)), {version->block.name});
    }
    return true;
  }

  bool Has(std::size_t size) const {
    if (size <= rest_.size()) return true;
    exchange_.trace().Error().Print("%s() parse buff fail: bufSize(%zu) is to small", name_,
                                    buffer_.size());
    return false;
  }
  std::string_view Take(std::size_t size) {
    const std::string_view taken = rest_.substr(0, size);
    rest_.remove_prefix(size);
    return taken;
  }

  Exchange& exchange_;
  const char* const name_;
  const std::string_view buffer_;
  std::string_view rest_;
  const bool has_blocks_;
};

VELK_RESULT CheckMultiTRxCalDataBuffer(Exchange& exchange, const Request* req,
                                       std::string_view items, std::size_t length) {
  return ItemWalk(exchange, __func__, items, true).Check(*req, length);
}

VELK_RESULT CheckMultiGetTRxCalDataReqBuffer(Exchange& exchange, const Request* req,
                                             std::string_view headers) {
  return ItemWalk(exchange, __func__, headers, false).Check(*req, headers.size());
}

VELK_RESULT ReadEcho(Exchange& exchange, const Request* req, Result* cnf) {
  if (exchange.GetParam(cnf)) return exchange;
  exchange.trace().Info().Print("status_code: %.128s", cnf->status_code);
  const bool repeats =
      Repeats(exchange, "rat", req->rat, cnf->rat) &&
      Repeats(exchange, "tx cal data number", req->tx_cal_data_num, cnf->tx_cal_data_num) &&
      Repeats(exchange, "rx cal data number", req->rx_cal_data_num, cnf->rx_cal_data_num);
  return repeats ? VELK_SUCCESS : VELK_FAILED;
}

// What has arrived is checked, so that nothing passes which was in the caller's buffer before.
VELK_RESULT ReadItems(Exchange& exchange, const Request* req, std::span<char> room) {
  const std::string_view items = exchange.answer().payload();
  if (items.size() > room.size()) {
    exchange.trace().Info().Print(
        "Peer buffer size incorrect, expect size:(%zu), confirm size:(%zu)", room.size(),
        items.size());
    return VELK_FAILED;
  }
  items.copy(room.data(), items.size());
  return CheckMultiTRxCalDataBuffer(exchange, req, items, room.size());
}

}  // namespace

VELK_RESULT VELK_MMRf_EN_SetMultiTRxCalData_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_En_Set_Get_Multi_CalData_ReqParam* req,
    const void* items, uint32_t items_length, MMRfTestCmd_En_Set_Get_Multi_CalData_CnfParam* cnf) {
  const std::string_view bytes = Buffer(items, items_length);
  // Without a buffer the target still gets data.
  constexpr std::string_view kOneZero("", 1);
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_EN_SET_MULTI_TRX_CALDATA))
      .Require(req && cnf && bytes.size() == items_length, "req or cnf is null, failed")
      .Then(RefuseAbovePeerBuffer, items_length, "")
      .Then(CheckMultiTRxCalDataBuffer, req, bytes, items_length)
      .PutParam(req)
      .PutPeerBytes(items ? bytes : kOneZero)
      .Wait(Effective(ms_timeout))
      .Then(ReadEcho, req, cnf);
}

VELK_RESULT VELK_MMRf_EN_GetMultiTRxCalData_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_En_Set_Get_Multi_CalData_ReqParam* req,
    const void* headers, uint32_t headers_length,
    MMRfTestCmd_En_Set_Get_Multi_CalData_CnfParam* cnf, void* items, uint32_t items_length) {
  const std::string_view wanted = Buffer(headers, headers_length);
  const std::span<char> room = Room(items, items_length);
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_EN_GET_MULTI_TRX_CALDATA))
      .Require(req && cnf && wanted.size() == headers_length && room.size() == items_length,
               "req or cnf is null, failed")
      .Then(RefuseAbovePeerBuffer, items_length, "Wanted confirm buffer ")
      .Then(CheckMultiGetTRxCalDataReqBuffer, req, wanted)
      .PutParam(req)
      .PutPeerBytes(wanted)
      .Wait(Effective(ms_timeout))
      .Then(ReadEcho, req, cnf)
      .Then(ReadItems, req, room);
}
