// What a modem and its host ask of each other before a test: the version of this library, and the
// mode of the modem's upper layer. And the modem's notice that it refused a request.
#include "VelkHandle/exchange.h"
#include "VelkHandle/library_info.h"
#include "messages/modem/access.h"
#include "messages/modem/version.h"
#include "velk/baseband.h"

namespace {

constexpr Message kCheckVelkVersion{12, 13};
constexpr Message kSwitchL4Mode{99, 100};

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
    {13, "FtTaskCheckTargetRequiredVelkDllVer_Cnf", nullptr, sizeof(modem::FT_CHECK_VELK_VER_CNF)},
    {100, "FtCheckL4Require_Cnf", nullptr, sizeof(modem::FT_L4_ATCMD_CNF)},
    {kDeniedNotice, "FtTaskDeniedMsgId_Cnf", nullptr, sizeof(modem::FT_DENIED_MSG_ID_CNF),
     FtTaskDeniedMsgId_Cnf},
};

constexpr SupportRow kSupport[] = {{"VELK_GetTargetRequiredVelkVer", 12},
                                   {"VELK_L4_SwitchVelkModeReady", 99}};

}  // namespace

extern const Family kRequirements{.name = "requirements", .modem = kRoutes, .support = kSupport};

VELK_RESULT VELK_GetTargetRequiredVelkVer_r(int handle, uint32_t* version) {
  constexpr std::uint32_t kTimeout = 1500;
  constexpr std::uint32_t kBuild = 0xFFFF;
  const std::uint32_t own =
      kLibraryVersion.major << 24 | kLibraryVersion.minor << 16 | kLibraryVersion.build;
  const VELK_RESULT result =
      Exchange(handle, __func__, kCheckVelkVersion)
          .Need(version)
          .Put("velk_ver_from_pc", own)
          .Wait(Exactly(kTimeout))
          .Get("velk_ver_required_by_target", version)
          .Step([&] {
            const bool fits = *version >> 16 == own >> 16 && (*version & kBuild) <= (own & kBuild);
            return fits ? VELK_SUCCESS : VELK_REQUIRED_VERSION_MISMATCH;
          });
  return result == VELK_TIMEOUT ? VELK_FAILED : result;
}

VELK_RESULT VELK_L4_SwitchVelkModeReady_r(int handle, unsigned ms_timeout, unsigned mode) {
  constexpr std::uint32_t kRetry = 4;
  std::uint32_t result = 0;
  return Exchange(handle, __func__, kSwitchL4Mode)
      .Put("mode", mode)
      .Wait(Effective(ms_timeout))
      .Get("result", &result)
      .Step([&] { return result == kRetry ? VELK_L4C_SWITCH_RETRY : VELK_SUCCESS; })
      .Expect("result", 0);
}
