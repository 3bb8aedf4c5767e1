// What kind of phone a procedure has before it.
#include <algorithm>

#include "ModemVELK/Backup/steps.h"
#include "ModemVELK/Platform/function_support.h"
#include "VelkHandle/exchange.h"
#include "messages/modem/codes/utility.h"

namespace {

constexpr Message kIsAlive{modem_id::FT_IS_ALIVE_REQ, modem_id::FT_IS_ALIVE_CNF};

// Only a target that tells its calibration files answers the second question. One that is silent
// there, and alive, gives VELK_NOT_IMPLEMENTED.
VELK_RESULT AskForImeiLocation(Procedure& procedure) {
  const CVELKFunLogSentry& call = procedure.call;
  // The answer to the first is for whoever reads the trace.
  if (QueryIfFunctionSupported(call, kQuestionMs, "VELK_Util_QueryTargetLimitedStateIndicator_r") ==
      VELK_SUCCESS) {
    Exchange(call, {modem_id::FT_UTILITY_COMMAND_REQ, modem_id::FT_UTILITY_COMMAND_CNF,
                    FT_UTILCMD_QUERY_LIMITED_STATE})
        .Wait(AtMostDebug(kQuestionMs));
  }
  // Twice in the usual time, since one answer may get lost.
  const Timeout half = Exactly(kQuestionMs / 2);
  Exchange exchange(call, MiscCommand(FT_MISC_OP_GET_IMEI_LOC));
  if (exchange.Wait(half) == VELK_TIMEOUT) exchange.Retry().Wait(half);
  exchange.Get("result.m_u1IMEILoc", &procedure.imei_location).Expect("status", 0);
  if (exchange != VELK_TIMEOUT) return exchange;
  const VELK_RESULT alive = Exchange(call, kIsAlive).Wait(Effective(half.ms));
  return alive == VELK_SUCCESS ? VELK_NOT_IMPLEMENTED : alive;
}

// Whether the target is neither old nor new, but not there.
bool IsGone(VELK_RESULT result) {
  return result == VELK_TIMEOUT || result == VELK_COMMUNICATION_ERROR;
}

}  // namespace

VELK_RESULT RequireNewLoad(Procedure& procedure) {
  const VELK_RESULT result = AskForImeiLocation(procedure);
  if (result == VELK_SUCCESS || IsGone(result)) return result;
  return result == VELK_NOT_IMPLEMENTED
             ? procedure.Fail(VELK_LOAD_NEEDS_PATCH,
                              "query IMEI Location fail, so load need to be patched.")
             : procedure.Fail(VELK_FAILED, "query IMEI Location fail, please check why (mr=%d).",
                              result);
}

VELK_RESULT RequireOldLoad(Procedure& procedure) {
  const VELK_RESULT result = AskForImeiLocation(procedure);
  if (result != VELK_SUCCESS) return IsGone(result) ? result : VELK_SUCCESS;
  return procedure.Fail(VELK_LOAD_NEEDS_NEW_API, "Using Wrong API for this Phone");
}

VELK_RESULT CheckNvramAttributes(Procedure& procedure) {
  VELK_MISC_NVRAM_VERIFY_T report{};
  const bool check_imei = procedure.imei_location == VELK_MISC_IMEI_IN_FAT;
  if (VELK_VerifyNVRAMAttrSettingComplete_r(procedure.call, kQuestionMs, check_imei, &report) ==
      VELK_SUCCESS) {
    return VELK_SUCCESS;
  }
  return procedure.Fail(
      VELK_NVRAM_CUSTOMIZATION_ERROR,
      "Check the correctness of customer NVRAM settings. lid num (%d), stop enum value(%d)",
      report.m_total_lid_num, report.m_stop_enum_value);
}

VELK_RESULT ReadImei(Procedure& procedure) {
  if (VELK_GetIMEIValue_r(procedure.call, kQuestionMs, &procedure.imei, 1) == VELK_SUCCESS)
    return VELK_SUCCESS;
  return procedure.Fail(VELK_IMEI_READ_FAILED, "Get IMEI value fail");
}

VELK_RESULT CheckSamePhone(Procedure& procedure) {
  const char* const hindrance =
      !procedure.Head().IdentifiesPhone()   ? "! because restore phase's IMEI is stored in FAT area"
      : !procedure.backup.is_full           ? " because backup phase load has no imei information!"
      : !procedure.backup.IdentifiesPhone() ? " because backup phases' IMEI is stored in FAT area!"
                                            : nullptr;
  if (hindrance != nullptr) {
    procedure.Warn("Can not use IMEI for phone checking%s", hindrance);
    return VELK_SUCCESS;
  }
  const auto& then = procedure.backup.imei;
  const auto& now = procedure.imei.buf;
  for (std::size_t i = 0; i < std::min<std::size_t>(procedure.imei.buf_len, then.size()); ++i) {
    if (then[i] == now[i]) continue;
    if (i < ResultHead::kDigitBytes) {
      return procedure.Fail(VELK_IMEI_DIFFERENT,
                            "IMEI Mismatch! Please find the correct phone to do restore!");
    }
    procedure.Warn("IMEI Mismatch! Previous IMEI buf[%zu]:%d != target IMEI buf[%zu]:%d!", i,
                   then[i], i, now[i]);
  }
  procedure.Note("IMEI is useful to sync the phone and it pass the checking!");
  return VELK_SUCCESS;
}
