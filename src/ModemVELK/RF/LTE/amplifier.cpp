// How the LTE radio programs and supplies its power amplifiers.
#include <algorithm>
#include <vector>

#include "CommonUtility/bounded.h"
#include "ModemVELK/RF/LTE/erf.h"
#include "ModemVELK/RF/mipi_words.h"

namespace {

using VELK_ERFCMD_CNF::ReturnCodeConfirmMessageHandler;

VELK_RESULT CheckWordCounts(const Exchange& exchange, const ERfSetMIPICodeWord* words) {
  if (words->power_level_num <= MAX_ERF_MIPI_POWER_LEVEL &&
      words->code_word_num <= MAX_ERF_MIPI_CODE_WORD_NUM) {
    return VELK_SUCCESS;
  }
  exchange.trace().Error().Print(
      "%s(): power_level_num(%d) > MAX_ERF_MIPI_POWER_LEVEL(%d) || code_word_num(%d) > "
      "MAX_ERF_MIPI_CODE_WORD_NUM(%d) ",
      exchange.function(), words->power_level_num, MAX_ERF_MIPI_POWER_LEVEL, words->code_word_num,
      MAX_ERF_MIPI_CODE_WORD_NUM);
  return VELK_INVALID_ARGUMENTS;
}

VELK_RESULT GetMipiCodeWordConfirmMessageHandler(Exchange& exchange, ERfGetMIPICodeWord* result) {
  std::uint8_t status;  // for the message log alone
  exchange.answer().Get("param.getMipiCwParam.status", &status);
  ERfGetMIPICodeWord told;
  return exchange.Get("param.getMipiCwParam", &told, {LeftOut("code_word")}).Then([&] {
    if (!UnpackMipiWords(exchange.answer().payload(), told.power_level_num, told.code_word_num,
                         told.code_word))
      return VELK_FAILED;
    *result = told;
    return VELK_SUCCESS;
  });
}

// Calls visit(place in the data, the routes' tables) for the form that `mipi_config` selects.
template <class Tables, class Visit>
void InPaMipiForm(std::uint16_t mipi_config, Tables& tables, Visit visit) {
  if (mipi_config == ERF_MIPI_CONFIG_ET) {
    visit(DataPlace("ERfTestCmdEtPaMipiData", "lte_et_mipi_tpc_sec_table"),
          tables.lte_et_mipi_tpc_sec_table);
  } else {
    visit(DataPlace("ERfTestCmdPaMipiData", "lte_mipi_tpc_sec_table"),
          tables.lte_mipi_tpc_sec_table);
  }
}

VELK_RESULT GetPaMipiDataConfirmMessageHandler(Exchange& exchange,
                                               const ERfTestCmdGetPaMipiDataReq* req,
                                               ERfTestCmdGetPaMipiDataCnf* cnf) {
  std::uint16_t mipi_config, count;
  return exchange.ExpectSet("param.getPaBiasDataResult.isOk", "the target has no PA MIPI data")
      .Get("param.getPaBiasDataResult.mipi_config", &mipi_config, {MayBeMissing()})
      .Get("param.getPaBiasDataResult.feRouteCount", &count)
      .GetData([&](AnswerData& data) {
        InPaMipiForm(
            mipi_config, *cnf,
            [&]<class Route, std::size_t kRoom>(const DataPlace& place, Route(&routes)[kRoom]) {
              // The caller has no count to see that some are missing. A band may have none at all.
              const bool lacks_some = count != 0 && count < req->feRouteCount;
              if (lacks_some || count > kRoom) return data.Fail(VELK_FAILED);
              std::vector<Route> told(routes, routes + count);
              data.Update(place, std::span(told));
              if (data.ok()) std::ranges::copy(told, routes);
            });
      });
}

}  // namespace

VELK_RESULT VELK_ERf_SetMIPICodeWord_r(int handle, const ERfSetMIPICodeWord* words,
                                       uint32_t ms_timeout) {
  return Exchange(handle, __func__, ErfCommand(ERF_TEST_CMD_SET_RF_MIPI_CODEWORD))
      .Need(words)
      .Then(CheckWordCounts, words)
      .PutData([=](RequestData& data) {
        data.AppendBytes(
            PackMipiWords(words->code_word, words->power_level_num, words->code_word_num));
      })
      .Put("param.setMipiCwParam", words, {LeftOut("code_word")})
      .Wait(Effective(ms_timeout))
      .Then(ReturnCodeConfirmMessageHandler);
}

VELK_RESULT VELK_ERf_GetMIPICodeWord_r(int handle, uint32_t ms_timeout, uint16_t band_index,
                                       ERfGetMIPICodeWord* result) {
  return Exchange(handle, __func__, ErfCommand(ERF_TEST_CMD_GET_RF_MIPI_CODEWORD))
      .Need(result)
      .Put("param.rf_band_idx", band_index)
      .Wait(Effective(ms_timeout))
      .Then(GetMipiCodeWordConfirmMessageHandler, result);
}

VELK_RESULT VELK_ERf_GetPaMipiData_r(int handle, uint32_t ms_timeout,
                                     const ERfTestCmdGetPaMipiDataReq* req,
                                     ERfTestCmdGetPaMipiDataCnf* cnf) {
  return Exchange(handle, __func__, ErfCommand(ERF_TEST_CMD_GET_PA_MIPI_DATA))
      .Need(cnf)
      .Put("param.getPaMipiDataReq", req)
      .Wait(Effective(ms_timeout))
      .Then(GetPaMipiDataConfirmMessageHandler, req, cnf);
}

VELK_RESULT VELK_ERf_SetPaMipiData_r(int handle, uint32_t ms_timeout,
                                     const ERfTestCmdSetPaMipiDataReq* req) {
  return Exchange(handle, __func__, ErfCommand(ERF_TEST_CMD_SET_PA_MIPI_DATA))
      .Put("param.setPaMipiDataReq", req, {LeftOut("tables")})
      .PutData([=](RequestData& data) {
        InPaMipiForm(req->mipi_config, req->tables,
                     [&](const DataPlace& place, const auto& routes) {
                       data.Resize(data.SizeOf(place.struct_name));
                       data.Put(place, data.Counted(routes, req->feRouteCount));
                     });
      })
      .Wait(Effective(ms_timeout))
      .Then(ReturnCodeConfirmMessageHandler);
}

VELK_RESULT VELK_ERf_SetHLTempDc2dc_r(int handle, uint32_t ms_timeout,
                                      ERFTestCmd_SetHLTempDc2dc_ReqParam* req,
                                      ERFTestCmd_SetHLTempDc2dc_ReqPdu* pdu,
                                      ERFTestCmd_SetHLTempDc2dc_CnfParam* cnf) {
  return Exchange(handle, __func__, VELK_ERF_TRANSACTION(ERF_TEST_CMD_SET_HIGH_LOW_DC2DC))
      .Need(cnf)
      .PutParam(req)
      .PutPeerBytes(pdu)
      .Wait(Effective(ms_timeout))
      .GetParam(Padded(cnf));
}

VELK_RESULT VELK_ERf_GetHLTempDc2dc_r(int handle, uint32_t ms_timeout,
                                      ERFTestCmd_GetHLTempDc2dc_ReqParam* req,
                                      ERFTestCmd_GetHLTempDc2dc_ReqPdu* pdu,
                                      ERFTestCmd_GetHLTempDc2dc_CnfParam* cnf,
                                      ERFTestCmd_GetHLTempDc2dc_CnfPdu* cnf_pdu) {
  ERFTestCmd_GetHLTempDc2dc_CnfParam told;
  return Exchange(handle, __func__, VELK_ERF_TRANSACTION(ERF_TEST_CMD_GET_HIGH_LOW_DC2DC))
      .Need(cnf, cnf_pdu)
      .PutParam(req)
      .PutPeerBytes(pdu)
      .Wait(Effective(ms_timeout))
      .GetParam(&told)
      .Then([&](Exchange& exchange) {
        // Only the sections that it tells of need be there.
        const auto sections = UpTo(cnf_pdu->get_widetemp_dc2dc_confirm, told.tx_section_nums);
        exchange.GetPeerBytes(Padded(cnf_pdu, sections.size_bytes()));
      })
      .Then([&] { *cnf = told; });
}
