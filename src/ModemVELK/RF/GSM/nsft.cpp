// The final test of the GSM radio without signalling, step by step and as a list.
#include <string>

#include "CommonUtility/bounded.h"
#include "ModemVELK/RF/GSM/enumerators.h"
#include "ModemVELK/RF/GSM/gsm.h"
#include "System/text.h"
#include "velk/gsm/nsft.h"

namespace {

template <class Request>
VELK_RESULT SendSettings(const CVELKFunLogSentry& call, unsigned ms_timeout, std::uint32_t code,
                         std::string_view path, const Request* req) {
  Exchange exchange(call, GsmCommand(code));
  const auto put = [&] {
    Request sent = *req;
    sent.band = GetFrequencyBandEnumValue(exchange, req->band);
    sent.is_EPSK_tx = req->is_EPSK_tx == 1;
    sent.epsk_cs = GetCodingSchemeEnumValue(exchange, req->epsk_cs);
    exchange.Put(path, sent);
  };
  return exchange.Need(req).Then(put).Wait(Effective(ms_timeout)).Then(ExpectGsmOk);
}

VELK_RESULT PutEpsk(Exchange& exchange, const RfNsftChangeToEpsk_Req* req) {
  RfNsftChangeToEpsk_Req sent = *req;
  sent.epsk_cs = GetCodingSchemeEnumValue(exchange, req->epsk_cs);
  return exchange.Put("param.NSFT_change_to_EPSK", sent);
}

// --- The list

struct ListNames {
  const char* head;      // in the request
  const char* commands;  // the struct after it
  const char* reports;   // the struct after the answer
};

constexpr int kEighths = 8;
constexpr int kSynchronised = 3;

template <class Command>
void PutCommand(RequestData& data, const char* struct_name, int index, const Command& command) {
  const auto put = [&](const char* path, const Source& source, MemberRules rules = {}) {
    data.Put({struct_name, sys::Format("param[%d].%s", index, path)}, source, rules);
  };
  switch (command.sync.common.cmd_type) {
    case RF_NSFT_SYNC:
      put("sync", command.sync, {LeftOut("sync_power")});
      put("sync.sync_power", command.sync.sync_power * kEighths);
      break;
    case RF_NSFT_TRIGGER:
      put("trigger", command.trigger);
      break;
    case RF_NSFT_MEASURE:
      put("measure", command.measure, {LeftOut("rx_power")});
      put("measure.rx_power", command.measure.rx_power * kEighths);
      break;
  }
}

template <class Report>
void GetReport(AnswerData& data, const char* struct_name, int index, Report* report) {
  const auto get = [&](const char* path, const Destination& destination) {
    data.Get({struct_name, sys::Format("report[%d].%s", index, path)}, destination);
  };
  std::uint8_t type = 0;
  data.Get({struct_name, sys::Format("cmd_type[%d]", index)}, &type);
  switch (type) {
    case RF_NSFT_SYNC:
      get("sync.common.status", &report->status);
      get("sync", &report->result.sync);
      break;
    case RF_NSFT_TRIGGER:
      get("trigger.common.status", &report->status);
      break;
    case RF_NSFT_MEASURE:
      get("test.common.status", &report->status);
      get("test", &report->result.test);
      break;
    default:
      return;
  }
  report->cmd_type = type;
}

template <class Result>
VELK_RESULT GetReports(Exchange& exchange, const char* struct_name, Result* cnf) {
  std::uint8_t count;
  exchange.answer().Get("param.result_List_Mode_NSFT_start.report_count", &count);
  const auto reports = UpTo(cnf->report, count);
  cnf->report_count = static_cast<std::uint8_t>(reports.size());
  bool ok = !reports.empty();
  return exchange
      .GetData([&](AnswerData& data) {
        for (int i = 0; i < std::ssize(reports); ++i) {
          GetReport(data, struct_name, i, &reports[i]);
          if (reports[i].cmd_type == RF_NSFT_SYNC) ok = reports[i].status == kSynchronised;
        }
      })
      .Then([&] { return GsmVerdict(exchange, ok); });
}

template <class Request, class Result>
VELK_RESULT RunList(const CVELKFunLogSentry& call, unsigned ms_timeout, std::uint32_t code,
                    const ListNames& names, const Request* req, Result* cnf) {
  return Exchange(call, GsmCommand(code))
      .Need(req, cnf)
      .Put(names.head, req, {LeftOut("command")})
      .PutData([&](RequestData& data) {
        const auto commands = data.Counted(req->command, req->cmd_count);
        data.Resize(data.SizeOf(names.commands));
        for (int i = 0; i < std::ssize(commands); ++i)
          PutCommand(data, names.commands, i, commands[i]);
      })
      .Wait(Effective(ms_timeout))
      .Then(ClearResult, cnf)
      .Then(GetReports<Result>, names.reports, cnf);
}

}  // namespace

VELK_RESULT VELK_Rf_NSFT_Start_r(int handle, unsigned ms_timeout, const RfNsft_Req* req) {
  return SendSettings({handle, __func__}, ms_timeout, RF_TEST_CMD_NSFT_START, "param.NSFT_start",
                      req);
}

VELK_RESULT VELK_Rf_NSFT_Start_V5_r(int handle, unsigned ms_timeout, const RfNsft_V5_Req* req) {
  return SendSettings({handle, __func__}, ms_timeout, RF_TEST_CMD_NSFT_START_V5,
                      "param.NSFT_start_V5", req);
}

VELK_RESULT VELK_Rf_NSFT_ChangeSettings_r(int handle, unsigned ms_timeout, const RfNsft_Req* req) {
  return SendSettings({handle, __func__}, ms_timeout, RF_TEST_CMD_NSFT_CHANGE_SETTING,
                      "param.NSFT_start", req);
}

VELK_RESULT VELK_Rf_NSFT_ChangeSettings_V5_r(int handle, unsigned ms_timeout,
                                             const RfNsft_V5_Req* req) {
  return SendSettings({handle, __func__}, ms_timeout, RF_TEST_CMD_NSFT_CHANGE_SETTING_V5,
                      "param.NSFT_start_V5", req);
}

VELK_RESULT VELK_Rf_NSFT_ChangePower_r(int handle, unsigned ms_timeout,
                                       const RfNsftChangePower_Req* req) {
  return VELK_RF_InternalGeneralFunction_r({handle, __func__}, ms_timeout,
                                           RF_TEST_CMD_NSFT_CHANGE_POWER, "param.NSFT_change_power",
                                           req);
}

VELK_RESULT VELK_Rf_NSFT_ChangeToEPSK_r(int handle, unsigned ms_timeout,
                                        const RfNsftChangeToEpsk_Req* req) {
  return Exchange(handle, __func__, GsmCommand(RF_TEST_CMD_NSFT_START_EPSK_TX))
      .Need(req)
      .Then(PutEpsk, req)
      .Wait(Effective(ms_timeout))
      .Then(ExpectGsmOk);
}

VELK_RESULT VELK_Rf_NSFT_Stop_r(int handle, unsigned ms_timeout) {
  return VELK_RF_InternalGeneralFunction_r({handle, __func__}, ms_timeout, RF_TEST_CMD_NSFT_STOP);
}

VELK_RESULT VELK_Rf_NSFT_ConfigSBER_r(int handle, unsigned ms_timeout, uint32_t test_count) {
  return VELK_RF_InternalGeneralFunction_r({handle, __func__}, ms_timeout,
                                           RF_TEST_CMD_NSFT_CONFIG_SBER,
                                           "param.m_u4NSFTSBERTestCount", test_count);
}

VELK_RESULT VELK_Rf_NSFT_GetSBER_r(int handle, unsigned ms_timeout, RfNsftSber_Cnf* cnf) {
  return Exchange(handle, __func__, GsmCommand(RF_TEST_CMD_NSFT_GET_SBER))
      .Need(cnf)
      .Wait(Effective(ms_timeout))
      .Then(GetGsmValue, "param.m_rNSFTSBER", cnf);
}

VELK_RESULT VELK_Rf_SetNsftRxlevPrecision_r(int handle, unsigned ms_timeout,
                                            const uint8_t* precision) {
  return Exchange(handle, __func__, StrictGsmCommand(RF_TEST_CMD_SET_NSFT_RXLEV_PRECISION))
      .Put("param.rxlev_precision", precision)
      .Wait(Effective(ms_timeout))
      .Then(ExpectGsmOk);
}

VELK_RESULT VELK_Rf_NSFT_StartRxLevel_r(int handle, unsigned ms_timeout) {
  return VELK_RF_InternalGeneralFunction_r({handle, __func__}, ms_timeout,
                                           RF_TEST_CMD_NSFT_START_RXLEV);
}

VELK_RESULT VELK_Rf_NSFT_GetRxLevel_r(int handle, unsigned ms_timeout, uint16_t* rx_level) {
  return Exchange(handle, __func__, GsmCommand(RF_TEST_CMD_NSFT_GET_RXLEV))
      .Need(rx_level)
      .Wait(Effective(ms_timeout))
      .Then(GetGsmValue, "param.m_u2NSFTRxLevel", rx_level);
}

VELK_RESULT VELK_Rf_NSFT_GetRxLevel_V5_r(int handle, unsigned ms_timeout,
                                         RfNsftRxLevel_V5_Cnf* cnf) {
  return Exchange(handle, __func__, GsmCommand(RF_TEST_CMD_NSFT_GET_RXLEV_V5))
      .Need(cnf)
      .Wait(Effective(ms_timeout))
      .Then([&](const Exchange& exchange) {
        return GetGsmValue(exchange, "param.m_u2NSFTRxLevelV5", &cnf->rx_level);
      });
}

VELK_RESULT VELK_Rf_NSFT_GetRxQual_r(int handle, unsigned ms_timeout, uint32_t ber_decile,
                                     uint8_t* rx_qual) {
  return Exchange(handle, __func__, GsmCommand(RF_TEST_CMD_NSFT_GET_RXQUAL))
      .Need(rx_qual)
      .Put("param.m_u2NSFTRxQualBerDecile", static_cast<std::uint16_t>(ber_decile))
      .Wait(Effective(ms_timeout))
      .Then(GetGsmValue, "param.m_u1NSFTRxQual", rx_qual);
}

VELK_RESULT VELK_Rf_List_Mode_NSFT_Start_r(int handle, unsigned ms_timeout,
                                           const RfNsftList_Req* req, RfNsftList_Cnf* cnf) {
  return RunList(
      {handle, __func__}, ms_timeout, RF_TEST_CMD_LIST_MODE_NSFT_START,
      {"param.List_Mode_NSFT_start", "RfTestCmdListModeNSFT", "RfTestResultListModeNSFTParam"}, req,
      cnf);
}

VELK_RESULT VELK_Rf_List_Mode_NSFT_Start_V5_r(int handle, unsigned ms_timeout,
                                              const RfNsftList_V5_Req* req,
                                              RfNsftList_V5_Cnf* cnf) {
  return RunList({handle, __func__}, ms_timeout, RF_TEST_CMD_LIST_MODE_NSFT_START_V5,
                 {"param.List_Mode_NSFT_startV5", "RfTestCmdListModeNSFTV5",
                  "RfTestResultListModeNSFTParamV5"},
                 req, cnf);
}
