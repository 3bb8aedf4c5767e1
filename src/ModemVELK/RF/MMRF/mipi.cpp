// The buses to the components of the front end: MIPI and BPI.
#include "CommonUtility/bounded.h"
#include "ModemVELK/RF/MMRF/by_path.h"
#include "ModemVELK/RF/MMRF/transaction.h"
#include "ModemVELK/RF/MMRF/unexported.h"

namespace {

constexpr char kCodeWords[] = "MMRfTestCmdGetSetMipiData";
enum Access : std::uint8_t { kWrite = 0, kRead = 1 };

constexpr Message CodeWordCommand() {
  Message message = MmrfCommand(MMRF_TEST_CMD_GET_SET_MIPI_CW, "GetMipiDataMessageHandler");
  message.skip_unknown = true;
  return message;
}

void PutCodeWord(Exchange& exchange, Access access, const Source& word) {
  exchange.PutPeer(kCodeWords, "mipi[0].w_r", access)
      .PutPeer(kCodeWords, "mipi[0].gpt_mipi_enable", 1)
      .PutPeer(kCodeWords, "mipi[0].mipi_ctrl", word);
}

// --- V7

constexpr Message Transaction(std::uint32_t code, const char* failure) {
  Message message = MmrfCommand(code);
  message.failure = failure;
  return message;
}
constexpr Message kWriteMipi = MmrfCommand(MMRF_TEST_CMD_GET_SET_MIPI_CW_V7);
constexpr Message kReadMipi =
    Transaction(MMRF_TEST_CMD_GET_SET_MIPI_CW_V7, "send MMRF_TEST_CMD_GET_SET_MIPI_CW_V7 fail");
constexpr Message kBpi =
    Transaction(MMRF_TEST_CMD_GET_SET_BPI_DATA_V7, "send MMRF_TEST_CMD_GET_SET_BPI_DATA_V7 fail");

void SendEntries(Exchange& exchange, std::uint32_t ms_timeout, const RawSource& entries) {
  const modem::MMRfTestCmd_GetSetMIPICW_V7_ReqParam param{};
  exchange.PutParam(&param, NotShown())
      .PutPeerBytes(entries, NotShown())
      .Wait(Effective(ms_timeout));
}

VELK_RESULT TakeEntries(Exchange& exchange, const RawDestination& entries) {
  const std::string_view data = exchange.answer().payload();
  if (exchange.NeedOurLayout(entries) || entries.Take(data)) return exchange;
  exchange.trace().Error().Print("%s(): peer buffer len error, should be :%zu, but only : %zu.",
                                 exchange.function(), entries.room.size(), data.size());
  return VELK_FAILED;
}

VELK_RESULT CheckAllWrite(const Exchange& exchange,
                          const modem::MMRfTestCmd_GetSetBPIDATA_V7_ReqPdu* req) {
  for (std::size_t i = 0; i < std::size(req->bpi); ++i) {
    if (req->bpi[i].w_r == kWrite) continue;
    exchange.trace().Error().Print("the %zu element w_r should be write,but param is %d", i,
                                   req->bpi[i].w_r);
    return VELK_INVALID_ARGUMENTS;
  }
  return VELK_SUCCESS;
}

}  // namespace

VELK_RESULT VELK_MMRf_CheckMipiComponent_r(int handle, uint32_t ms_timeout,
                                           MMRfTestResultCheckMipiComponent* cnf) {
  return Exchange(
             handle, __func__,
             MmrfCommand(MMRF_TEST_CMD_CHECK_MIPI_COMPONENT, "GetCheckMipiComponentMessageHandler"))
      .Wait(Effective(ms_timeout))
      .Get("param.check_mipi_component", cnf)
      .GetData([&](AnswerData& data) {
        data.Get({"MMRfTestCmd_CheckMipiComponent_CnfPeerData", "mipi"},
                 UpTo(cnf->mipi, cnf->entry_count));
      });
}

VELK_RESULT VELK_MMRf_SetMipiData_r(int handle, uint32_t ms_timeout,
                                    const MMRfTestCmdSetMipiDataReq* req) {
  return Exchange(handle, __func__, CodeWordCommand())
      .Need(req)
      .Then([&](Exchange& exchange) { PutCodeWord(exchange, kWrite, req->mipi_ctrl[0]); })
      .Wait(Effective(ms_timeout));
}

VELK_RESULT VELK_MMRf_GetMipiData_r(int handle, uint32_t ms_timeout,
                                    const MMRfTestCmdGetMipiDataReq* req,
                                    MMRfTestCmdSetMipiDataReq* cnf) {
  return Exchange(handle, __func__, CodeWordCommand())
      .Need(req)
      .Then(PutCodeWord, kRead, req)
      .Wait(Effective(ms_timeout))
      .Then(NeedResult, cnf)
      .GetData([&](AnswerData& data) {
        Clear(cnf);
        data.Get({kCodeWords, "mipi[0].mipi_ctrl"}, &cnf->mipi_ctrl[0]);
      });
}

VELK_RESULT VELK_MMRf_SetMipiData_V7_r(int handle, uint32_t ms_timeout,
                                       const MMRfTestCmd_GetSetMIPICW_V7_ReqPdu* req) {
  return Exchange(handle, __func__, kWriteMipi).Need(req).Then(SendEntries, ms_timeout, req);
}

VELK_RESULT VELK_MMRf_GetMipiData_V7_r(int handle, uint32_t ms_timeout,
                                       const MMRfTestCmd_GetSetMIPICW_V7_ReqPdu* req,
                                       MMRfTestCmd_GetSetMIPICW_V7_CnfPdu* cnf) {
  return Exchange(handle, __func__, kReadMipi)
      .Need(req, cnf)
      .Then(SendEntries, ms_timeout, req)
      .Then(TakeEntries, cnf);
}

VELK_RESULT VELK_MMRf_SetBpiData_v7_r(int handle, std::uint32_t ms_timeout,
                                      const modem::MMRfTestCmd_GetSetBPIDATA_V7_ReqPdu* req) {
  return Exchange(handle, __func__, kBpi)
      .Need(req)
      .Then(CheckAllWrite, req)
      .Then(SendEntries, ms_timeout, req);
}

VELK_RESULT VELK_MMRf_GetBpiData_v7_r(int handle, std::uint32_t ms_timeout,
                                      const modem::MMRfTestCmd_GetSetBPIDATA_V7_ReqPdu* req,
                                      modem::MMRfTestCmd_Get_SetBPIDATA_V7_CnfPdu* cnf) {
  return Exchange(handle, __func__, kBpi)
      .Need(req, cnf)
      .Then(SendEntries, ms_timeout, req)
      .Then(TakeEntries, cnf);
}
