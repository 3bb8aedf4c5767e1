#include "ModemVELK/RF/WCDMA/urf.h"

VELK_RESULT LogUrfMember(const Exchange& exchange, std::string_view path) {
  std::int64_t value;
  exchange.answer().Get(path, &value);
  return VELK_SUCCESS;
}

VELK_RESULT ExpectNoRefusal(Exchange& exchange, std::string_view path) {
  std::int64_t verdict = 1;
  exchange.Update(path, &verdict, {MayBeMissing()});
  return verdict == 0 ? exchange.ExpectSet(path, kUrfRefused) : exchange;
}

VELK_RESULT ExpectUrfStatus(const Exchange& exchange, std::string_view path, int good,
                            const char* complaint) {
  std::int64_t status;
  if (exchange.answer().Get(path, &status) && status == good) return VELK_SUCCESS;
  exchange.trace().Error().Print("%s(token=%d): %s", exchange.function(),
                                 exchange.answer().confirm().token, complaint);
  return VELK_FAILED;
}

VELK_RESULT VELK_3Grf_SetInternal_r(const CVELKFunLogSentry& call, unsigned ms_timeout,
                                    std::uint32_t code, std::string_view path, const Source& source,
                                    const char* refusal) {
  Exchange exchange(call, UrfCommand(code));
  exchange.Put(path, source).Wait(Effective(ms_timeout));
  return refusal != nullptr ? exchange.ExpectSet("param.ok", refusal)
                            : exchange.Then(ExpectNoRefusal, "param.ok");
}
