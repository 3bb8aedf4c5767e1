// The calibration tables of the GSM transmitter.
#include "velk/gsm/tx_data.h"
#include "ModemVELK/RF/GSM/gsm.h"
#include "ModemVELK/RF/GSM/table_transfer.h"

namespace {

constexpr std::uint16_t kRampBits[] = {0x1, 0x2, 0x4, 0x8, 0x100, 0x200, 0x400, 0x800};
constexpr std::uint16_t kInterRampBits[] = {0x100, 0x200, 0x400, 0x800};
constexpr std::uint16_t kTxpcBits[] = {0x1, 0x100};
constexpr std::uint16_t kPaBits[] = {0x1};

constexpr TableType kRamp{"type1_ramptable", "RfTestRampTable", kRampBits};
constexpr TableType kWideRamp{"type1_ramptable", "RfTestRampTableWideTemp", kRampBits};
constexpr TableType kInterRamp{"type2_epsk_interramptable", "RfTestEpskInterRampTable",
                               kInterRampBits, "type2_epskinterramp_table"};
constexpr TableType kTxpc{.name = "type3_txpc",
                          .struct_name = "RfTestTxpc",
                          .bits = kTxpcBits,
                          .has_results_by_bitmap = true};
constexpr TableType kPa{.name = "type4_epskpa",
                        .struct_name = "RfTestEpskPa",
                        .bits = kPaBits,
                        .has_results_by_bitmap = true};

// The wide ramp tables have the same members in the messages.
constexpr TableType kTypes[] = {kRamp, kInterRamp, kTxpc, kPa};
constexpr TableSet kTx{"setTxData", "getTxData", "TX", "tx", kTypes};

template <class Request>
VELK_RESULT SetTxData(const CVELKFunLogSentry& call, unsigned ms_timeout, std::uint32_t code,
                      const TableType& ramp, const Request* req) {
  Exchange exchange(call, StrictGsmCommand(code));
  const auto put = [&](RequestData& data) {
    const auto add = [&](const TableType& type, std::span<const std::uint8_t> flags, auto tables) {
      PutTables(exchange, data, kTx, type, type.BitmapOf(flags), tables);
    };
    const auto& tx = req->data;
    data.Fail(exchange.Put("param.setTxData.is_uplate_to_NVRAM", req->is_uplate_to_NVRAM));
    add(ramp, tx.has_ramp_table, tx.ramp_table);
    add(kInterRamp, tx.has_epsk_inter_ramp, tx.epsk_inter_ramp);
    add(kTxpc, tx.has_txpc, tx.txpc);
    add(kPa, {&tx.has_epsk_pa, 1}, &tx.epsk_pa);
  };
  return exchange.Need(req).PutData(put).Wait(Effective(ms_timeout)).Then(ExpectTablesWritten, kTx);
}

VELK_RESULT AskForTxData(Exchange& exchange, const RfTestCmdGetTxData* req) {
  const std::uint16_t bitmaps[] = {
      kRamp.BitmapOf(req->has_ramp_table), kInterRamp.BitmapOf(req->has_epsk_inter_ramp),
      kTxpc.BitmapOf(req->has_txpc), kPa.BitmapOf({&req->has_epsk_pa, 1})};
  return AskForTables(exchange, kTx, bitmaps);
}

template <class Result>
VELK_RESULT ReadTxData(Exchange& exchange, const TableType& ramp, Result* cnf) {
  const VELK_RESULT result = exchange.GetData([&](AnswerData& data) {
    const auto take = [&](const TableType& type, std::span<std::uint8_t> flags, auto tables) {
      type.SetFlags(GetTables(exchange, data, kTx, type, tables), flags);
    };
    take(ramp, cnf->has_ramp_table, cnf->ramp_table);
    take(kInterRamp, cnf->has_epsk_inter_ramp, cnf->epsk_inter_ramp);
    take(kTxpc, cnf->has_txpc, cnf->txpc);
    take(kPa, {&cnf->has_epsk_pa, 1}, &cnf->epsk_pa);
  });
  if (result != VELK_SUCCESS) {
    exchange.trace().Error().Print("Get Tx data from peer buffer error");
    ClearResult(exchange, cnf);  // no flag stays for a table that isn't there
  }
  return result;
}

template <class Result>
VELK_RESULT GetTxData(const CVELKFunLogSentry& call, unsigned ms_timeout, std::uint32_t code,
                      const TableType& ramp, const RfTestCmdGetTxData* req, Result* cnf) {
  return Exchange(call, StrictGsmCommand(code))
      .Need(req, cnf)
      .Then(AskForTxData, req)
      .Wait(Effective(ms_timeout))
      .Then(ClearResult, cnf)
      .Then(ExpectTablesRead, kTx)
      .Then(ReadTxData<Result>, ramp, cnf);
}

}  // namespace

VELK_RESULT VELK_Rf_SetTxData_r(int handle, unsigned ms_timeout, const RfTestCmdSetTxData* req) {
  return SetTxData({handle, __func__}, ms_timeout, RF_TEST_CMD_SET_TXDATA, kRamp, req);
}

VELK_RESULT VELK_Rf_GetTxData_r(int handle, unsigned ms_timeout, const RfTestCmdGetTxData* req,
                                RfTestResultGetTxData* cnf) {
  return GetTxData({handle, __func__}, ms_timeout, RF_TEST_CMD_GET_TXDATA, kRamp, req, cnf);
}

VELK_RESULT VELK_Rf_SetTxDataWideTemp_r(int handle, unsigned ms_timeout,
                                        const RfTestCmdSetTxDataWideTemp* req) {
  return SetTxData({handle, __func__}, ms_timeout, RF_TEST_CMD_SET_TXDATA_WIDE_TEMP, kWideRamp,
                   req);
}

VELK_RESULT VELK_Rf_GetTxDataWideTemp_r(int handle, unsigned ms_timeout,
                                        const RfTestCmdGetTxData* req,
                                        RfTestResultGetTxDataWideTemp* cnf) {
  return GetTxData({handle, __func__}, ms_timeout, RF_TEST_CMD_GET_TXDATA_WIDE_TEMP, kWideRamp, req,
                   cnf);
}
