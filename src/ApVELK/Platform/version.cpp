// Who the application processor is.
#include "sp_velk/version.h"

#include <algorithm>

#include "ApVELK/Platform/ap_versions.h"
#include "ApVELK/Utility/function_support.h"
#include "ApVELK/workflow.h"
#include "ModemVELK/Platform/requirements.h"
#include "VelkHandle/velk_handle.h"

namespace {

using enum ap_id::ApMessage;

constexpr std::uint32_t kVersionTimeout = 5000;
constexpr std::uint32_t kChipTimeout = 1000;

constexpr ConfirmRoute kRoutes[] = {
    {FT_CHECK_VELK_VER_CNF, "cb_wait_for_target_ready"},
    {FT_VER_INFO_CNF, "AP_GetTargetVerInfo_Cnf"},
    {FT_VER_INFO_V2_CNF, "GetTargetVerInfo_V2_Cnf"},
    {FT_VER_INFO_V2_Ex_CNF, "GetTargetVerInfo_V2_Ex_Cnf"},
    {FT_CHIP_INFO_CNF, "GetTargetChipInfo_Cnf"},
};

constexpr SupportRow kSupport[] = {
    {"SP_VELK_GetTargetVerInfo", FT_VER_INFO_REQ},
    {"SP_VELK_GetTargetVerInfoV2", FT_VER_INFO_V2_REQ},
    {"SP_VELK_GetTargetVerInfoV2_Ex", FT_VER_INFO_V2_Ex_REQ},
    {"SP_VELK_GetTargetChipInfo", FT_CHIP_INFO_REQ},
};

// Phones differ in the texts that they tell.
constexpr Message TextQuery(std::uint16_t request, std::uint16_t confirm) {
  Message message = ApCommand(request, confirm, 0);
  message.skip_unknown = true;
  return message;
}

VELK_RESULT SilenceFails(VELK_RESULT result) {
  return result == VELK_TIMEOUT ? VELK_FAILED : result;
}

// The three records name their texts alike.
template <class Record>
Exchange& AskForVersions(Exchange& exchange, std::int16_t* token, Record* record) {
  return exchange.TellToken(token).Wait(Exactly(kVersionTimeout)).Get(record).Then([&] {
    const std::string chip = AP_StringToUpper(TextOf(record->BB_CHIP));
    const std::string software = TextOf(record->SW_VER);
    chip.copy(record->BB_CHIP, chip.size());
    exchange.call().handle()->template Get<ApVersions>().Set(chip, software);
    exchange.trace().Info().Print("GetTargetVerInfo_Cnf m_Chip_Ver: %s,m_AP_SW_Ver:%s",
                                  chip.c_str(), software.c_str());
  });
}

// Its answer would have nowhere to go.
VELK_RESULT NeedCallback(const Exchange& exchange, bool is_given) {
  if (!is_given) exchange.trace().Error().Print("%s(): callback is NULL!", exchange.function());
  return is_given ? VELK_SUCCESS : VELK_FAILED;
}

}  // namespace

extern const Family kApVersion{
    .name = "the phone's versions",
    .ap = kRoutes,
    .make_state = [](VELK_HANDLE& handle) -> std::unique_ptr<IHandleState> {
      return std::make_unique<ApVersions>(&handle);
    },
    .support = kSupport};

VELK_RESULT SP_VELK_GetTargetVerInfo_r(int handle, VELK_VerInfoCallback callback, int16_t* token,
                                       void* usrData) {
  VerInfo_Cnf cnf;
  Exchange exchange(handle, __func__, TextQuery(FT_VER_INFO_REQ, FT_VER_INFO_CNF));
  exchange.Then(NeedCallback, callback != nullptr);
  return SilenceFails(AskForVersions(exchange, token, &cnf).Then([&] {
    std::ranges::fill(cnf.SW_FLAVOR, '\0');  // only modems have one
    callback(&cnf, exchange.answer().confirm().token, usrData);
  }));
}

VELK_RESULT SP_VELK_GetTargetVerInfoV2_r(int handle, VerInfo_V2_Cnf* cnf, int16_t* token,
                                         void* /*usrData*/) {
  Exchange exchange(handle, __func__, TextQuery(FT_VER_INFO_V2_REQ, FT_VER_INFO_V2_CNF));
  return SilenceFails(AskForVersions(exchange.Need(cnf), token, cnf));
}

VELK_RESULT SP_VELK_GetTargetVerInfoV2_Ex_r(int handle, VerInfo_V2_Ex_Cnf* cnf, int16_t* token,
                                            void* /*usrData*/) {
  Exchange exchange(handle, __func__, TextQuery(FT_VER_INFO_V2_Ex_REQ, FT_VER_INFO_V2_Ex_CNF));
  const VELK_RESULT support = exchange.Need(cnf).Then([&] {
    return SP_VELK_QueryIfFunctionSupportedByTargetInternal_r(exchange.call(), kVersionTimeout,
                                                              exchange.function());
  });
  return support != VELK_SUCCESS ? support : SilenceFails(AskForVersions(exchange, token, cnf));
}

VELK_RESULT SP_VELK_GetTargetChipInfo_r(int handle, SP_VELK_ChipInfoCallback callback,
                                        int16_t* token, void* usrData) {
  ChipInfo_Cnf cnf;
  Exchange exchange(handle, __func__, TextQuery(FT_CHIP_INFO_REQ, FT_CHIP_INFO_CNF));
  exchange.Then(NeedCallback, callback != nullptr)
      .TellToken(token)
      .Wait(Exactly(kChipTimeout))
      .Get(&cnf)
      .Then([&] {
        exchange.trace().Info().Print(
            "GetTargetChipInfo_Cnf func: %.64s, proj: %.64s, date: %.64s, fab: %.64s",
            cnf.code_func, cnf.code_proj, cnf.code_date, cnf.code_fab);
        callback(&cnf, exchange.answer().confirm().token, usrData);
      });
  return SilenceFails(exchange);
}

VELK_RESULT SP_VELK_GetTargetRequiredVelkVer_r(int handle, uint32_t* version) {
  return AskForRequiredVersion({handle, __func__},
                               ApMessage(FT_CHECK_VELK_VER_REQ, FT_CHECK_VELK_VER_CNF), version);
}
