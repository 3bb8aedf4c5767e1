// The calibration tables of the GSM receiver.
#include "velk/gsm/rx_data.h"
#include "ModemVELK/RF/GSM/gsm.h"
#include "ModemVELK/RF/GSM/table_transfer.h"

namespace {

// --- One table in a call

template <class Request>
VELK_RESULT SetTable(const CVELKFunLogSentry& call, unsigned ms_timeout, std::uint32_t code,
                     const char* struct_name, const Request* req) {
  Exchange exchange(call, StrictGsmCommand(code));
  const auto put = [&] {
    exchange.Put("param.is_uplate_to_NVRAM", req->is_uplate_to_NVRAM)
        .PutPeer(struct_name, req->table);
  };
  return exchange.Need(req).Then(put).Wait(Effective(ms_timeout)).Then(ExpectNvramAccess);
}

VELK_RESULT GetTable(const CVELKFunLogSentry& call, unsigned ms_timeout, std::uint32_t code,
                     const char* struct_name, const Destination& cnf) {
  return Exchange(call, StrictGsmCommand(code))
      .Need(cnf.data())
      .Wait(Effective(ms_timeout))
      .Then(ClearResult, cnf)
      .Then(ExpectNvramAccess)
      .GetPeer(struct_name, cnf);
}

// --- Any choice of them

constexpr std::uint16_t kPathLossBits[] = {0, 0x1, 0x2, 0x4, 0x8, 0, 0x100, 0x200, 0x400, 0x800};
constexpr std::uint16_t kWcoefBits[] = {0x1, 0x100};

constexpr TableType kPathLoss{"type1_rxpathloss", "SetGetRxPathLossEntryType1", kPathLossBits};
constexpr TableType kWcoef{"type2_wcoef", "WcoefType2", kWcoefBits};
constexpr TableType kTypes[] = {kPathLoss, kWcoef};
constexpr TableSet kRx{"setRxDataV5", "getRxDataV5", "RX", "rx", kTypes};

VELK_RESULT PutRxData(Exchange& exchange, const RfTestCmdSetRxDataV5* req) {
  return exchange.Put("param.setRxDataV5.is_uplate_to_NVRAM", req->is_uplate_to_NVRAM)
      .PutData([&](RequestData& data) {
        PutTables(exchange, data, kRx, kPathLoss, req->type1_bitmap, &req->rx_pathloss[0][0]);
        PutTables(exchange, data, kRx, kWcoef, req->type2_bitmap, req->wcoef);
      });
}

VELK_RESULT AskForRxData(Exchange& exchange, const RfTestCmdGetRxDataV5* req) {
  const std::uint16_t bitmaps[] = {req->type1_bitmap, req->type2_bitmap};
  return AskForTables(exchange, kRx, bitmaps);
}

VELK_RESULT ReadRxData(Exchange& exchange, RfTestResultGetRxDataCnfV5* cnf) {
  return exchange.GetData([&](AnswerData& data) {
    cnf->type1_bitmap = GetTables(exchange, data, kRx, kPathLoss, &cnf->rx_pathloss[0][0]);
    cnf->type2_bitmap = GetTables(exchange, data, kRx, kWcoef, cnf->wcoef);
  });
}

}  // namespace

VELK_RESULT VELK_Rf_SetRxPathLoss_r(int handle, unsigned ms_timeout,
                                    const RfSetRxPathLoss_Req* req) {
  return SetTable({handle, __func__}, ms_timeout, RF_TEST_CMD_SET_RX_PATH_LOSS,
                  "RfTestCmdSetGetRxPathLoss", req);
}

VELK_RESULT VELK_Rf_GetRxPathLoss_r(int handle, unsigned ms_timeout,
                                    RfTestCmdSetGetRxPathLoss* cnf) {
  return GetTable({handle, __func__}, ms_timeout, RF_TEST_CMD_GET_RX_PATH_LOSS,
                  "RfTestCmdSetGetRxPathLoss", cnf);
}

VELK_RESULT VELK_Rf_SetRxPathLossV3_r(int handle, unsigned ms_timeout,
                                      const RfSetRxPathLossV3_Req* req) {
  return SetTable({handle, __func__}, ms_timeout, RF_TEST_CMD_SET_RX_PATH_LOSS_V3,
                  "RfTestCmdSetGetRxPathLossV3", req);
}

VELK_RESULT VELK_Rf_GetRxPathLossV3_r(int handle, unsigned ms_timeout,
                                      RfTestCmdSetGetRxPathLossV3* cnf) {
  return GetTable({handle, __func__}, ms_timeout, RF_TEST_CMD_GET_RX_PATH_LOSS_V3,
                  "RfTestCmdSetGetRxPathLossV3", cnf);
}

VELK_RESULT VELK_Rf_SetWCoef_r(int handle, unsigned ms_timeout, const RfSetWcoef_Req* req) {
  return SetTable({handle, __func__}, ms_timeout, RF_TEST_CMD_SET_WCOEF, "RfTestSetGetWcoefPdu",
                  req);
}

VELK_RESULT VELK_Rf_GetWCoef_r(int handle, unsigned ms_timeout, RfTestSetGetWcoefPdu* cnf) {
  return GetTable({handle, __func__}, ms_timeout, RF_TEST_CMD_GET_WCOEF, "RfTestSetGetWcoefPdu",
                  cnf);
}

VELK_RESULT VELK_Rf_SetRxDataV5_r(int handle, unsigned ms_timeout,
                                  const RfTestCmdSetRxDataV5* req) {
  return Exchange(handle, __func__, StrictGsmCommand(RF_TEST_CMD_SET_RX_DATA_V5))
      .Need(req)
      .Then(PutRxData, req)
      .Wait(Effective(ms_timeout))
      .Then(ExpectTablesWritten, kRx);
}

VELK_RESULT VELK_Rf_GetRxDataV5_r(int handle, unsigned ms_timeout, const RfTestCmdGetRxDataV5* req,
                                  RfTestResultGetRxDataCnfV5* cnf) {
  return Exchange(handle, __func__, StrictGsmCommand(RF_TEST_CMD_GET_RX_DATA_V5))
      .Need(req, cnf)
      .Then(AskForRxData, req)
      .Wait(Effective(ms_timeout))
      .Then(ClearResult, cnf)
      .Then(ExpectTablesRead, kRx)
      .Then(ReadRxData, cnf);
}

VELK_RESULT VELK_Rf_GetCalInfoV5_r(int handle, unsigned ms_timeout,
                                   RfTestResultCalInfoAllBandV5* cnf) {
  return Exchange(handle, __func__, StrictGsmCommand(RF_TEST_CMD_GET_CALIBRATION_INFO_FOR_RXD_V5))
      .Need(cnf)
      .Wait(Effective(ms_timeout))
      .Then(GetPeerAndVerdict, "RfTestResultCalInfoAllBandV5", cnf, "param.ok");
}
