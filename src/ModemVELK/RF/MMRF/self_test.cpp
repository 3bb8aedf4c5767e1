// The radio looks at itself: analyzer, temperature, checksums and the SERDES link.
#include <string>

#include "ModemVELK/RF/MMRF/by_path.h"
#include "ModemVELK/RF/MMRF/transaction.h"
#include "ModemVELK/RF/MMRF/unexported.h"
#include "VelkHandle/handle_table.h"

namespace {

using AnalyzerReport = MMRfTestResultStartRFSelfTestAnalyzerRpt;

void TraceAnalysis(const HandleTrace& trace, const MMRfSelfTestPostResult& result) {
  const HandleTrace::Line line = trace.Info();
  if (!line) return;
  const std::string rule(124, '-');
  const char* const dashes = rule.c_str();

  line.Print("%.45s Post result table (8 X 28) %.64s", dashes, dashes);
  line.Print(
      "    Index         Gain_Pos,  Gain_Neg,  Phase_Pos,  Phase_Neg,  Pos_RE,  Pos_IM,  Neg_RE,  "
      "Neg_IM%40s",
      "");
  line.Print("[gain][tone] %s", dashes);
  const MMRfSelfTestTables& tables = result.tables;
  for (std::size_t gain = 0; gain < std::size(tables.Gain_Pos); ++gain) {
    for (std::size_t tone = 0; tone < std::size(tables.Gain_Pos[0]); ++tone) {
      line.Print("[%1zu][%2zu],%15d,%10d,%10d,%10d,%9d,%9d,%8d,%8d%54s", gain, tone,
                 tables.Gain_Pos[gain][tone], tables.Gain_Neg[gain][tone],
                 tables.Phase_Pos[gain][tone], tables.Phase_Neg[gain][tone],
                 tables.Pos_RE[gain][tone], tables.Pos_IM[gain][tone], tables.Neg_RE[gain][tone],
                 tables.Neg_IM[gain][tone], "");
    }
  }

  line.Print("%.30sPost result  table for dump IQ%.30s", dashes, dashes);
  line.Print("Index,  Data Dump I,  Data Dump Q%57s", "");
  line.Print("%.90s", dashes);
  for (std::size_t i = 0; i < std::size(result.dump_i); ++i) {
    line.Print("[%4zu], %10d,%10d%68s", i, result.dump_i[i], result.dump_q[i], "");
  }

  line.Print("%.30sReserve data table%.30s", dashes, dashes);
  line.Print("Index,  Reserve Data%58s", "");
  line.Print("%.78s", dashes);
  for (std::size_t i = 0; i < std::size(result.reserve); ++i) {
    line.Print("[%4zu], %10d%66s", i, result.reserve[i], "");
  }
}

VELK_RESULT CheckReportSize(const Exchange& exchange) {
  const std::size_t size = exchange.answer().payload().size();
  if (size == sizeof(AnalyzerReport)) return VELK_SUCCESS;
  exchange.trace().Error().Print(
      "GetStartRfSelfTestAnalyzerMessageHandler: peer buffer size from L1(%zu) != VELK current "
      "buffer sizeof(MMRfTestResultStartRFSelfTestAnalyzerRpt)(%zu)",
      size, sizeof(AnalyzerReport));
  return VELK_FAILED;
}

// It must be there, though only the message log gets it.
void ReadEcho(Exchange& exchange) {
  constexpr char kEcho[] = "param.startRfSelfTestAnalyzerResult";
  MMRfTestCmdStartRFSelfTestAnalyzer echo;
  std::int32_t route;
  exchange
      .Get(kEcho, &echo,
           {LeftOut("opt_code"), LeftOut("opt_code2"), Called("meas_band_index", "band")})
      .Get(Path(kEcho, "route"), &route);
}

// The tables are taken by their places if they can, all else by its name.
VELK_RESULT ExtractRfSelfTestAnalyzerResult(Exchange& exchange, AnalyzerReport* report) {
  exchange.GetPeerBytes(Room(report, sizeof *report)).GetData([&](AnswerData& data) {
    constexpr char kStruct[] = "MMRfTestResultStartRFSelfTestAnalyzerRpt";
    if (data.KeepsOurLayout(kStruct)) {
      data.Update(kStruct, report,
                  {LeftOut("tables"), LeftOut("dump_i"), LeftOut("dump_q"), LeftOut("reserve")});
    } else {
      data.Update(kStruct, report,
                  {MayBeMissing("tables"), MayBeMissing("dump_i"), MayBeMissing("dump_q"),
                   MayBeMissing("reserve")});
    }
  });
  if (exchange != VELK_SUCCESS) return exchange;
  TraceAnalysis(exchange.trace(), report->post_result);
  if (report->post_result.status == 1) return VELK_SUCCESS;
  exchange.trace().Error().Print(
      "ExtractRfSelfCalAnalyzerResult: L1 returns failure, status code = %d (Successful case: "
      "Status code should be 1 )",
      report->post_result.status);
  return VELK_FAILED;
}

}  // namespace

VELK_RESULT VELK_MMRf_StartSelfTestAnalyzer_r(int handle, uint32_t ms_timeout,
                                              const MMRfTestCmdStartRFSelfTestAnalyzer* req,
                                              MMRfTestResultStartRFSelfTestAnalyzerRpt* cnf) {
  Message message = MmrfCommand(MMRF_TEST_CMD_START_RF_SELF_TEST_ANALYZER,
                                "GetStartRfSelfCalAnalyzerMessageHandler");
  // The result word is traced, but only the report decides.
  message.verdict = [](const Exchange& exchange) {
    MmrfVerdict(exchange);
    return VELK_SUCCESS;
  };
  return Exchange(handle, __func__, message)
      .Put("param.startRfSelfTestAnalyzer", req)
      .Wait(Effective(ms_timeout))
      .Then(NeedResult, cnf)
      .Then(CheckReportSize)
      .Then(ReadEcho)
      .Then(ExtractRfSelfTestAnalyzerResult, cnf);
}

VELK_RESULT VELK_MMRf_GetTadcSetting_r(int handle, uint32_t ms_timeout,
                                       MMRfTestResultGetTadcSetting* cnf) {
  return Exchange(handle, __func__,
                  MmrfCommand(MMRF_TEST_CMD_GET_TADC_SETTING, "GetTadcSettingMessageHandler"))
      .Wait(Effective(ms_timeout))
      .GetPeer("MMRfTestCmdGetTadcSetting", cnf);
}

VELK_RESULT VELK_MMRf_SetTadcSetting_r(int handle, uint32_t ms_timeout,
                                       const MMRfTestCmdSetTadcSetting* req) {
  return Exchange(handle, __func__, MmrfCommand(MMRF_TEST_CMD_SET_TADC_SETTING))
      .Need(req)
      .PutPeer("MMRfTestCmdSetTadcSetting", req)
      .Wait(Effective(ms_timeout));
}

VELK_RESULT VELK_MMRf_GetRfTemp_r(int handle, uint32_t ms_timeout, const MMRfTestCmdGetRfTemp* req,
                                  MMRfTestResultGetRfTemp* cnf) {
  return Exchange(handle, __func__,
                  MmrfCommand(MMRF_TEST_CMD_GET_RF_TEMP, "GetRfTempMessageHandler"))
      .Put("param.getRfTempParam", req)
      .Wait(Effective(ms_timeout))
      .Get("param.getRfTemp", cnf);
}

VELK_RESULT VELK_MMRf_GetTemperatureInfo_r(int handle, uint32_t ms_timeout,
                                           MMRfTestResultGetTemperatureInfo* cnf) {
  return Exchange(
             handle, __func__,
             MmrfCommand(MMRF_TEST_CMD_GET_TEMPERATURE_INFO, "GetTemperatureInfoMessageHandler"))
      .Wait(Effective(ms_timeout))
      .Get("param.getTemperatureInfo", cnf);
}

VELK_RESULT VELK_MMRf_CalcCalItemsCheckSum_r(int handle, uint32_t ms_timeout,
                                             MMRfTestResultCalcCheckSumCal* cnf) {
  return Exchange(handle, __func__,
                  MmrfCommand(MMRF_TEST_CMD_CALC_CHECKSUM_CAL, "GetCalcCheckSumCalMessageHandler"))
      .Wait(Effective(ms_timeout))
      .Get("param.calc_check_sum", cnf);
}

VELK_RESULT VELK_MMRf_VerifyCheckSum_r(int handle, uint32_t ms_timeout,
                                       MMRfTestResulVerifyCheckSum* cnf) {
  return Exchange(handle, __func__,
                  MmrfCommand(MMRF_TEST_CMD_VERIFY_CHECKSUM, "GetVerifyCheckSumMessageHandler"))
      .Wait(Effective(ms_timeout))
      .Get("param.verify_check_sum", cnf);
}

VELK_RESULT VELK_MMRf_Start_serdes_test_r(int handle, std::uint32_t ms_timeout,
                                          modem::MMRfTestCmd_SerdesTest_Cnf* cnf) {
  return Exchange(handle, __func__, MmrfCommand(MMRF_TEST_CMD_SERDES_TEST, "GetSerdesTestHandler"))
      .Wait(Effective(ms_timeout))
      .Update("param.SerDesTest.test_result", cnf != nullptr ? &cnf->test_result : nullptr);
}

VELK_RESULT VELK_MMRf_Start_serdes_test(std::uint32_t ms_timeout,
                                        modem::MMRfTestCmd_SerdesTest_Cnf* cnf) {
  return VELK_MMRf_Start_serdes_test_r(g_DefaultHandle, ms_timeout, cnf);
}
