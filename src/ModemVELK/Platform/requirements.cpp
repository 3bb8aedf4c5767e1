// What a modem and its host ask of each other before a test: the version of this library, and the
// mode of the modem's upper layer. And the modem's notice that it refused a request.
#include "ModemVELK/Platform/requirements.h"

#include "CommonUtility/library_info.h"
#include "VelkHandle/processor.h"
#include "VelkHandle/velk_handle.h"
#include "messages/modem/access.h"
#include "messages/modem/codes/message_ids.h"
#include "messages/modem/version.h"
#include "velk/baseband.h"

namespace {

constexpr Message kCheckVelkVersion{modem_id::FT_CHECK_VELK_VER_REQ,
                                    modem_id::FT_CHECK_VELK_VER_CNF};
constexpr Message kSwitchL4Mode{modem_id::FT_L4_ATCMD_REQ, modem_id::FT_L4_ATCMD_CNF};

VELK_CNF_ERR_CODE FtTaskDeniedMsgId_Cnf(VELK_HANDLE& handle, const Confirm& notice) {
  const HandleTrace& trace = handle.trace();
  std::uint32_t denied, status;
  const Answer answer(trace, *kModem.layout(handle), "FT_DENIED_MSG_ID_CNF", notice);
  answer.Get("deniedMsgId", &denied);
  answer.Get("status", &status);
  trace.Info().Print("%s(token=%d): deniedMsgId(%u), status(%u), ", __func__, notice.token, denied,
                     status);
  const auto pending = handle.confirms().GetNearestCb({kDeniedNotice, denied}, notice.token);
  if (pending != nullptr) pending->Complete(notice);
  return VELK_CNF_OK;
}

constexpr ConfirmRoute kRoutes[] = {
    {modem_id::FT_CHECK_VELK_VER_CNF, "FtTaskCheckTargetRequiredVelkDllVer_Cnf", nullptr,
     sizeof(modem::FT_CHECK_VELK_VER_CNF)},
    {modem_id::FT_L4_ATCMD_CNF, "FtCheckL4Require_Cnf", nullptr, sizeof(modem::FT_L4_ATCMD_CNF)},
    {kDeniedNotice, "FtTaskDeniedMsgId_Cnf", nullptr, sizeof(modem::FT_DENIED_MSG_ID_CNF),
     FtTaskDeniedMsgId_Cnf},
};

constexpr SupportRow kSupport[] = {
    {"VELK_GetTargetRequiredVelkVer", modem_id::FT_CHECK_VELK_VER_REQ},
    {"VELK_L4_SwitchVelkModeReady", modem_id::FT_L4_ATCMD_REQ}};

std::uint32_t OwnVersion() {
  return kLibraryVersion.major << 24 | kLibraryVersion.minor << 16 | kLibraryVersion.build;
}

// Later builds of the same version will do.
VELK_RESULT CheckVersion(const Exchange& exchange, std::uint32_t required) {
  constexpr std::uint32_t kBuild = 0xFFFF;
  const std::uint32_t own = OwnVersion();
  exchange.trace().Info().Print("%s(): p_velk_ver_required_by_target=0x%08X.", exchange.function(),
                                required);
  if (required >> 16 == own >> 16 && (required & kBuild) <= (own & kBuild)) return VELK_SUCCESS;
  exchange.trace().Error().Print(
      "%s(): target required VELK_DLL doesn't match the VELK_DLL you used now!, "
      "velk_ver_required_by_target(0x%08X) != velk_ver_from_pc(0x%08X).",
      exchange.function(), required, own);
  return VELK_REQUIRED_VERSION_MISMATCH;
}

VELK_RESULT CheckModeSwitch(const Exchange& exchange) {
  constexpr std::uint32_t kRetry = 4;
  const Answer& answer = exchange.answer();
  std::uint32_t mode, status;
  answer.Get("mode", &mode);
  const bool is_done = answer.Get("result", &status) && status == 0;
  const HandleTrace::Line line = exchange.trace().Info();
  line.Print("FtCheckL4Require_Cnf(token=%d): Modem mode(%s).", answer.confirm().token,
             mode != 0 ? "VELK" : "Normal");
  line.Print("%s(): Status = %u.", exchange.function(), status);
  line.Print("%s(): %s", exchange.function(),
             is_done            ? "OK."
             : status == kRetry ? "Need Retry."
                                : "Failed.");
  return is_done ? VELK_SUCCESS : status == kRetry ? VELK_L4C_SWITCH_RETRY : VELK_FAILED;
}

}  // namespace

extern const Family kRequirements{.name = "requirements", .modem = kRoutes, .support = kSupport};

VELK_RESULT AskForRequiredVersion(const CVELKFunLogSentry& call, const Message& message,
                                  std::uint32_t* version) {
  constexpr std::uint32_t kTimeout = 1500;
  Exchange exchange(call, message);
  exchange.Require(version != nullptr, "invalid argument!")
      .Put("velk_ver_from_pc", OwnVersion())
      .Wait(Exactly(kTimeout))
      .Get("velk_ver_required_by_target", version)
      .Then([&] { return CheckVersion(exchange, *version); });
  return exchange == VELK_TIMEOUT ? VELK_FAILED : VELK_RESULT(exchange);
}

VELK_RESULT VELK_GetTargetRequiredVelkVer_r(int handle, uint32_t* version) {
  return AskForRequiredVersion({handle, __func__}, kCheckVelkVersion, version);
}

VELK_RESULT VELK_L4_SwitchVelkModeReady_r(int handle, unsigned ms_timeout, unsigned mode) {
  Exchange exchange(handle, __func__, kSwitchL4Mode);
  return exchange.Put("mode", mode).Wait(Effective(ms_timeout)).Then([&] {
    return CheckModeSwitch(exchange);
  });
}
