// The code words that the WCDMA radio sends over its MIPI bus.
#include <cstring>

#include "ModemVELK/RF/WCDMA/urf.h"
#include "ModemVELK/RF/mipi_words.h"

namespace {

VELK_RESULT GetWords(Exchange& exchange, URfTestResultGetMIPICodeWord* cnf) {
  if (const VELK_RESULT result =
          exchange.Get("param.get_mipi_cw_param", cnf, {LeftOut("code_word")})) {
    return result;
  }
  const std::size_t levels = cnf->power_level_num, words = cnf->code_word_num;
  if (UnpackMipiWords(exchange.answer().payload(), levels, words, cnf->code_word))
    return VELK_SUCCESS;
  *cnf = {};
  return exchange.RefusePeer(levels * words * sizeof(std::uint32_t));
}

}  // namespace

VELK_RESULT VELK_3Grf_SetMIPICodeWord_r(int handle, unsigned ms_timeout,
                                        const URfTestCmdSetMIPICodeWord* req) {
  Exchange exchange(handle, __func__, UrfCommand(URF_TEST_CMD_SET_RF_MIPI_CODEWORD));
  // The counts come before the handle.
  if (req != nullptr &&
      (req->power_level_num > std::size(req->code_word) || req->code_word_num > kMipiWordsInRow)) {
    exchange.trace().Error().Print(
        "%s(): power_level_num(%d) > MAX_URF_MIPI_POWER_LEVEL(%zu) || code_word_num(%d) > "
        "MAX_URF_MIPI_CODE_WORD_NUM(%zu) ",
        __func__, req->power_level_num, std::size(req->code_word), req->code_word_num,
        kMipiWordsInRow);
    return VELK_INVALID_ARGUMENTS;
  }
  return exchange.NeedFirst(req)
      .Put("param.set_mipi_cw_param", req, {LeftOut("code_word")})
      .PutData([&](RequestData& data) {
        data.AppendBytes(PackMipiWords(req->code_word, req->power_level_num, req->code_word_num));
      })
      .Wait(Effective(ms_timeout))
      .ExpectSet("param.ok", kUrfRefused);
}

VELK_RESULT VELK_3Grf_GetMIPICodeWord_r(int handle, unsigned ms_timeout, uint32_t rf_band_idx,
                                        URfTestResultGetMIPICodeWord* cnf) {
  if (cnf != nullptr) std::memset(cnf->code_word, 0, sizeof cnf->code_word);
  return Exchange(handle, __func__, UrfCommand(URF_TEST_CMD_GET_RF_MIPI_CODEWORD))
      .NeedFirst(cnf)
      .Put("param.rf_band_idx", static_cast<std::uint16_t>(rf_band_idx))
      .Wait(Effective(ms_timeout))
      .Then(ExpectNoRefusal, "param.get_mipi_cw_param.status")
      .Then(GetWords, cnf);
}
