// Writing and reading the calibration data of the WCDMA radio.
#include <string>

#include "CommonUtility/bounded.h"
#include "ModemVELK/RF/WCDMA/urf.h"
#include "System/text.h"

namespace {

// --- The first generation: one band in a call

VELK_RESULT ExpectNvramAccess(const Exchange& exchange) {
  return ExpectUrfStatus(exchange, "param.nvramAccessResult", 0,
                         "fail, param.nvramAccessResult != 0(CNF_SUCCESS) ");
}

VELK_RESULT ExpectProcessed(Exchange& exchange) {
  return exchange.Then(LogUrfMember, "param.calDataProcessResult.error_check")
      .Then(LogUrfMember, "param.calDataProcessResult.version_number")
      .ExpectSet("param.calDataProcessResult.ok", kUrfFailed);
}

// The data are as long as a union of the item's versions.
struct Item {
  const char* union_name;
  const char* struct_name;
};
constexpr Item kRxItem{"URfRxCalData", "URfTestPathlossItem"};
constexpr Item kTxItem{"URfTxCalData", "URfTestTXDataItem"};

void PutItem(RequestData& data, const Item& item, const Source& values, MemberRules rules = {}) {
  data.Resize(data.SizeOf(item.union_name));
  data.Put(item.struct_name, values, rules);
}

template <class Request>
VELK_RESULT WriteItem(const CVELKFunLogSentry& call, unsigned ms_timeout, std::uint32_t code,
                      const Item& item, const Request* req) {
  return Exchange(call, UrfCommand(code))
      .Put("param.set_cal_data_command_lp", req, {LeftOut("item")})
      .PutData([&](RequestData& data) { PutItem(data, item, req->item); })
      .Wait(Effective(ms_timeout))
      .Then(ExpectProcessed);
}

// An item that is empty but for the band says which one is wanted.
VELK_RESULT ReadItem(const CVELKFunLogSentry& call, unsigned ms_timeout, std::uint32_t code,
                     const Item& item, const Source& req, const Destination& cnf) {
  return Exchange(call, UrfCommand(code))
      .Need(cnf.data())
      .Put("param.get_cal_data_command_lp", req, {LeftOut("band"), LeftOut("rxantpath")})
      .PutData([&](RequestData& data) { PutItem(data, item, req, {LeftOut("version_number")}); })
      .Wait(Effective(ms_timeout))
      .Then(ExpectProcessed)
      .GetPeer(item.struct_name, cnf);
}

// --- The later ones: three blocks of records, each under a struct of its own

struct Generation {
  const char* write;  // in both messages
  const char* read;
  const char* pathloss;
  const char* rxm_block;
  const char* rxd_block;
  const char* tx_block;
};
constexpr Generation kV3{"param.set_cal_data_v3",
                         "param.get_cal_data_v3",
                         "URfPathlossV3",
                         "URfTestRxmCalDataV3PeerBuffer",
                         "URfTestRxdCalDataV3PeerBuffer",
                         "URfTestTxCalDataV3PeerBuffer"};
constexpr Generation kV5{"param.set_cal_data_v5",
                         "param.get_cal_data_v5",
                         "URfPathlossV5",
                         "URfTestRxmCalDataV5PeerBuffer",
                         "URfTestRxdCalDataV5PeerBuffer",
                         "URfTestTxCalDataV5PeerBuffer"};
constexpr Generation kV7{"param.set_cal_data_v7",
                         "param.get_cal_data_v7",
                         "URfPathlossV7",
                         "URfTestRxmCalDataV7PeerBuffer",
                         "URfTestRxdCalDataV7PeerBuffer",
                         "URfTestTxCalDataV7PeerBuffer"};

template <class Request>
VELK_RESULT PutBlocks(Exchange& exchange, const Generation& generation, const Request* req) {
  const std::string head = generation.write;
  std::uint16_t rxd_offset = 0, tx_offset = 0;
  exchange.PutData([&](RequestData& data) {
    const auto rxm = data.Counted(req->rxm_cal_data, req->rxm_count);
    const auto rxd = data.Counted(req->rxd_cal_data, req->rxd_count);
    const auto tx = data.Counted(req->tx_cal_data, req->tx_count);
    const auto append = [&](const char* block, const char* array, const char* record, auto run) {
      const std::uint16_t offset = data.size();
      data.Resize(offset + run.size() * data.SizeOf(record));
      data.Put({block, array, offset}, run);
      return offset;
    };
    append(generation.rxm_block, "rxm_cal_data", generation.pathloss, rxm);
    rxd_offset = append(generation.rxd_block, "rxd_cal_data", generation.pathloss, rxd);
    tx_offset = append(generation.tx_block, "tx_cal_data", kTxItem.struct_name, tx);
  });
  return exchange
      .Put(head, req, {LeftOut("rxm_cal_data"), LeftOut("rxd_cal_data"), LeftOut("tx_cal_data")})
      .Put(head + ".rxm_offset", 0)
      .Put(head + ".rxd_offset", rxd_offset)
      .Put(head + ".tx_offset", tx_offset);
}

// What became of each record is only for the message log.
VELK_RESULT ExpectWritten(Exchange& exchange, const char* head, std::size_t room) {
  LogUrfMember(exchange, sys::Format("%s.error_check", head));
  for (const char* block : {"rxm", "rxd", "tx"}) {
    std::size_t count;
    exchange.answer().Get(sys::Format("%s.%s_result_num", head, block), &count);
    for (std::size_t i = 0; i < std::min(count, room); ++i) {
      LogUrfMember(exchange, sys::Format("%s.%s_result[%zu]", head, block, i));
    }
  }
  return exchange.ExpectSet(sys::Format("%s.ok", head), kUrfFailed);
}

template <class Request>
VELK_RESULT WriteBands(const CVELKFunLogSentry& call, unsigned ms_timeout, std::uint32_t code,
                       const Generation& generation, const Request* req) {
  return Exchange(call, UrfCommand(code))
      .Need(req)
      .Then(PutBlocks<Request>, generation, req)
      .Wait(Effective(ms_timeout))
      .Then(ExpectWritten, generation.write, std::extent_v<decltype(req->tx_cal_data)>);
}

// Here each offset counts from the start of the block before it. Older radios have no second
// receiver, and the first block needs no offset.
template <class Result>
VELK_RESULT GetBlocks(Exchange& exchange, const Generation& generation, Result* cnf) {
  const std::string head = generation.read;
  std::uint32_t rxm, rxd, tx;
  return exchange.Then(LogUrfMember, head + ".error_check")
      .ExpectSet(head + ".ok", kUrfFailed)
      .Get(head, cnf, {LeftOut("rxm_cal_data"), LeftOut("rxd_cal_data"), LeftOut("tx_cal_data")})
      .Get(head + ".rxm_offset", &rxm, {MayBeMissing()})
      .Get(head + ".rxd_offset", &rxd, {MayBeMissing()})
      .Get(head + ".tx_offset", &tx)
      .GetData([&](AnswerData& data) {
        std::size_t offset = rxm;
        data.Get({generation.rxm_block, "rxm_cal_data", offset},
                 UpTo(cnf->rxm_cal_data, cnf->rxm_count));
        data.Get({generation.rxd_block, "rxd_cal_data", offset += rxd},
                 UpTo(cnf->rxd_cal_data, cnf->rxd_count));
        data.Get({generation.tx_block, "tx_cal_data", offset += tx},
                 UpTo(cnf->tx_cal_data, cnf->tx_count));
      });
}

template <class Result>
VELK_RESULT ReadBands(const CVELKFunLogSentry& call, unsigned ms_timeout, std::uint32_t code,
                      const Generation& generation, const Source& req, Result* cnf) {
  return Exchange(call, UrfCommand(code))
      .Need(cnf)
      .Put(generation.read, req)
      .Wait(Effective(ms_timeout))
      .Then(GetBlocks<Result>, generation, cnf);
}

}  // namespace

VELK_RESULT VELK_3Grf_SetRxPathLoss_r(int handle, unsigned ms_timeout,
                                      const URfTestCmdSetRxPathLoss* req) {
  return Exchange(handle, __func__, UrfCommand(URF_TEST_CMD_SET_RX_PATH_LOSS))
      .Need(req)
      .PutPeer("URfTestCmdSetRxPathLoss", req)
      .Wait(Effective(ms_timeout))
      .Then(ExpectNvramAccess);
}

VELK_RESULT VELK_3Grf_GetRxPathLoss_r(int handle, unsigned ms_timeout,
                                      const URfTestCmdGetRxPathLoss* req,
                                      URfTestResultGetRxPathLoss* cnf) {
  return Exchange(handle, __func__, UrfCommand(URF_TEST_CMD_GET_RX_PATH_LOSS))
      .Need(cnf)
      .Put("param.getRxPathLossParam", req)
      .Wait(Effective(ms_timeout))
      .Then(ExpectNvramAccess)
      .GetPeer("URfTestResultGetRxPathLoss", cnf);
}

VELK_RESULT VELK_3Grf_Set_RX_CalibrationData_r(int handle, unsigned ms_timeout,
                                               const URfTestCmdSetRxCalData* req) {
  return WriteItem({handle, __func__}, ms_timeout, URF_TEST_CMD_SET_RX_CALIBRATION_DATA, kRxItem,
                   req);
}

VELK_RESULT VELK_3Grf_Get_RX_CalibrationData_r(int handle, unsigned ms_timeout,
                                               const URfTestCmdGetRxCalData* req,
                                               URfTestPathlossItem* cnf) {
  return ReadItem({handle, __func__}, ms_timeout, URF_TEST_CMD_GET_RX_CALIBRATION_DATA, kRxItem,
                  req, cnf);
}

VELK_RESULT VELK_3Grf_Set_TX_CalibrationData_r(int handle, unsigned ms_timeout,
                                               const URfTestCmdSetTxCalData* req) {
  return WriteItem({handle, __func__}, ms_timeout, URF_TEST_CMD_SET_TX_CALIBRATION_DATA, kTxItem,
                   req);
}

VELK_RESULT VELK_3Grf_Get_TX_CalibrationData_r(int handle, unsigned ms_timeout,
                                               const URfTestCmdGetTxCalData* req,
                                               URfTestTXDataItem* cnf) {
  return ReadItem({handle, __func__}, ms_timeout, URF_TEST_CMD_GET_TX_CALIBRATION_DATA, kTxItem,
                  req, cnf);
}

VELK_RESULT VELK_3Grf_SetRxTxCalibrationDataV3_r(int handle, unsigned ms_timeout,
                                                 const URfTestCmdSetCalDataV3* req) {
  return WriteBands({handle, __func__}, ms_timeout, URF_TEST_CMD_SET_RXTX_CALIBRATION_DATA_V3, kV3,
                    req);
}

VELK_RESULT VELK_3Grf_GetRxTxCalibrationDataV3_r(int handle, unsigned ms_timeout,
                                                 const URfTestCmdGetCalDataV3* req,
                                                 URfTestResultGetCalDataV3* cnf) {
  return ReadBands({handle, __func__}, ms_timeout, URF_TEST_CMD_GET_RXTX_CALIBRATION_DATA_V3, kV3,
                   req, cnf);
}

VELK_RESULT VELK_3Grf_SetRxTxCalibrationDataV5_r(int handle, unsigned ms_timeout,
                                                 const URfTestCmdSetCalDataV5* req) {
  return WriteBands({handle, __func__}, ms_timeout, URF_TEST_CMD_SET_RXTX_CALIBRATION_DATA_V5, kV5,
                    req);
}

VELK_RESULT VELK_3Grf_GetRxTxCalibrationDataV5_r(int handle, unsigned ms_timeout,
                                                 const URfTestCmdGetCalDataV5* req,
                                                 URfTestResultGetCalDataV5* cnf) {
  return ReadBands({handle, __func__}, ms_timeout, URF_TEST_CMD_GET_RXTX_CALIBRATION_DATA_V5, kV5,
                   req, cnf);
}

VELK_RESULT VELK_3Grf_SetRxTxCalibrationDataV7_r(int handle, unsigned ms_timeout,
                                                 const URfTestCmdSetCalDataV7* req) {
  return WriteBands({handle, __func__}, ms_timeout, URF_TEST_CMD_SET_RXTX_CALIBRATION_DATA_V7, kV7,
                    req);
}

VELK_RESULT VELK_3Grf_GetRxTxCalibrationDataV7_r(int handle, unsigned ms_timeout,
                                                 const URfTestCmdGetCalDataV7* req,
                                                 URfTestResultGetCalDataV7* cnf) {
  return ReadBands({handle, __func__}, ms_timeout, URF_TEST_CMD_GET_RXTX_CALIBRATION_DATA_V7, kV7,
                   req, cnf);
}
