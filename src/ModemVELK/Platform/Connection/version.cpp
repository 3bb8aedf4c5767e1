// Whether the modem is there, and what it says of its versions.
#include "ModemVELK/Platform/Connection/version.h"

#include <algorithm>
#include <string>

#include "ModemVELK/Platform/Connection/target_versions.h"
#include "VelkHandle/exchange.h"
#include "VelkHandle/processor.h"
#include "VelkHandle/velk_handle.h"
#include "messages/modem/codes/message_ids.h"
#include "velk/connect.h"
#include "velk/utility.h"

namespace {

constexpr Message kIsAlive{modem_id::FT_IS_ALIVE_REQ, modem_id::FT_IS_ALIVE_CNF};
constexpr Message kPowerOff{modem_id::FT_POWER_OFF_REQ};
constexpr Message kVersionInfo{modem_id::FT_VER_INFO_REQ, modem_id::FT_VER_INFO_CNF};
constexpr Message kSignature{
    .request = modem_id::FT_DB_SIG_REQ, .confirm = modem_id::FT_DB_SIG_CNF, .skip_unknown = true};
constexpr Message kVersionTexts{modem_id::FT_VER_INFO_V2_REQ, modem_id::FT_VER_INFO_V2_CNF};
constexpr std::size_t kSizeWithoutFlavor = 396;  // of the versions that older targets tell

// False when nobody waits for it.
bool Deliver(VELK_HANDLE& handle, const char* handler, const Confirm& confirm) {
  const auto pending = handle.confirms().Get_cb({confirm.key.id}, confirm.token);
  if (pending == nullptr) return false;
  handle.trace().Info().Print("%s(token=%d): callback OK.", handler, confirm.token);
  pending->Complete(confirm);
  return true;
}

// A target that boots answers questions that were given up long ago. That is no error of the
// tool's.
VELK_CNF_ERR_CODE FtTaskTestAlive_Cnf(VELK_HANDLE& handle, const Confirm& confirm) {
  if (!Deliver(handle, __func__, confirm)) {
    handle.trace().Warning().Print("%s(token=%d): FT_IS_ALIVE_CNF(%u): callback not found!",
                                   __func__, confirm.token, confirm.key.id);
  }
  return VELK_CNF_OK;
}

VELK_CNF_ERR_CODE GetDBSignatureInfo_Cnf(VELK_HANDLE& handle, const Confirm& confirm) {
  std::uint32_t length;
  Answer(handle.trace(), *kModem.layout(handle), "FT_DB_SIG_CNF", confirm)
      .Get("m_db_signature_len", &length);
  if (length == 0 || length >= sizeof DBSignatureInfo_cnf::m_db_signature) {
    handle.trace().Warning().Print("Get DB Signature length of m_db_signature_len failed");
    return VELK_CNF_CB_PARAM_INVALID;
  }
  return Deliver(handle, __func__, confirm) ? VELK_CNF_OK : VELK_CNF_CB_NOT_FOUND;
}

constexpr ConfirmRoute kRoutes[] = {
    {.id = modem_id::FT_IS_ALIVE_CNF,
     .handler = "FtTaskTestAlive_Cnf",
     .receive = FtTaskTestAlive_Cnf},
    {.id = modem_id::FT_VER_INFO_CNF,
     .handler = "GetTargetVerInfo_Cnf",
     .shortest = kSizeWithoutFlavor},
    {.id = modem_id::FT_DB_SIG_CNF,
     .handler = "GetDBSignatureInfo_Cnf",
     .shortest = 76,
     .receive = GetDBSignatureInfo_Cnf},
    {.id = modem_id::FT_VER_INFO_V2_CNF, .handler = "GetModemVerInfo_Cnf", .shortest = 20},
};
constexpr SupportRow kSupport[] = {
    {"VELK_WaitForTargetReady", modem_id::FT_IS_ALIVE_REQ},
    {"VELK_ShutDownTarget", modem_id::FT_POWER_OFF_REQ},
    {"VELK_GetTargetVerInfo", modem_id::FT_VER_INFO_REQ},
    {"VELK_GetDBSignatureInfo", modem_id::FT_DB_SIG_REQ},
    {"VELK_GetModemVersionInfo", modem_id::FT_VER_INFO_V2_REQ},
};

// The record's other members are the application processor's.
VELK_RESULT CopyVersions(const Exchange& exchange, VerInfo_Cnf* cnf) {
  const Answer& answer = exchange.answer();
  *cnf = {};
  answer.Get("BB_CHIP", &cnf->BB_CHIP);
  answer.Get("ECO_VER", &cnf->ECO_VER);
  answer.Get("DSP_FW", &cnf->DSP_FW);
  answer.Get("DSP_PATCH", &cnf->DSP_PATCH);
  answer.Get("SW_VER", &cnf->SW_VER);
  answer.Get("HW_VER", &cnf->HW_VER);
  answer.Get("MELODY_VER", &cnf->MELODY_VER);
  if (answer.confirm().local.size() > kSizeWithoutFlavor) answer.Get("SW_FLAVOR", &cnf->SW_FLAVOR);
  return VELK_SUCCESS;
}

// The texts stand one behind the other; the message tells their lengths.
VELK_RESULT ReadTexts(const Exchange& exchange, ModemVerInfo_cnf* cnf) {
  *cnf = {};
  const Answer& answer = exchange.answer();
  std::string_view payload = answer.payload();
  for (std::size_t index = 0; index < std::size(cnf->text); ++index) {
    std::uint16_t length;
    answer.Get("text_length[" + std::to_string(index) + "]", &length);
    if (length > payload.size()) {
      exchange.trace().Error().Print("%s(): text %zu is cut, %zu of %u bytes", exchange.function(),
                                     index, payload.size(), length);
      *cnf = {};
      return VELK_FAILED;
    }
    payload.substr(0, length).copy(cnf->text[index], sizeof cnf->text[index] - 1);
    payload.remove_prefix(length);
  }
  return VELK_SUCCESS;
}

VELK_RESULT ReadVersions(VELK_HANDLE& handle) {
  constexpr unsigned kTimeout = 5000;
  const VELK_RESULT support = VELK_QueryIfFunctionSupportedByTarget_r(handle.index(), kTimeout,
                                                                      "VELK_GetModemVersionInfo_r");
  if (support == VELK_CANCELED) return support;
  if (support != VELK_SUCCESS) return VELK_GetTargetVerInfoEx_r(handle.index(), nullptr);
  ModemVerInfo_cnf texts;
  const VELK_RESULT result = VELK_GetModemVersionInfo_r(handle.index(), kTimeout, &texts);
  if (result == VELK_SUCCESS) handle.Get<TargetVersions>().SetTexts(texts.text[4], texts.text[3]);
  return result;
}

}  // namespace

extern const Family kVersion{.name = "version", .modem = kRoutes, .support = kSupport};

VELK_RESULT GetActiveTargetVersionInfo(VELK_HANDLE& handle, bool with_flavor) {
  const HandleTrace& trace = handle.trace();
  const LinkDatabases& databases = handle.link().databases();
  const unsigned modem = databases.GetActiveMdIndex();
  const unsigned modem_type = databases.GetMdTypeIndex(modem);
  trace.Info().Print("%s(): GetActiveMdIndex()=%u, GetActiveMdTypeIndex()=%u", __func__, modem,
                     modem_type);
  TargetVersions& versions = handle.Get<TargetVersions>();
  if (versions.Get(modem, modem_type).IsKnown(/*with_flavor=*/false)) {
    trace.Info().Print("%s() use cached result", __func__);
  } else {
    if (const VELK_RESULT result = ReadVersions(handle)) return result;
    trace.Info().Print("%s() Get target version info", __func__);
  }
  const TargetVersions::Version told = versions.Get(modem, modem_type);
  if (told.flavor || !with_flavor) return VELK_SUCCESS;
  if (const VELK_RESULT result = VELK_GetTargetVerInfoEx_r(handle.index(), nullptr)) return result;
  versions.SetTexts(told.hardware, told.software);  // that answer has room for shorter ones only
  return VELK_SUCCESS;
}

VELK_RESULT VELK_WaitForTargetReady_r(int handle, unsigned ms_timeout, unsigned retry_count) {
  const CVELKFunLogSentry call(handle, __func__);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  const HandleTrace& trace = call.handle()->trace();
  trace.Info().Print("%s(): waiting for target ready confirm ...", __func__);
  VELK_RESULT result = VELK_TIMEOUT;
  for (unsigned attempt = 0; attempt < retry_count && result == VELK_TIMEOUT; ++attempt) {
    result = Exchange(call, kIsAlive).Wait(Effective(ms_timeout));
  }
  if (result == VELK_SUCCESS) trace.Info().Print("%s(): OK.", __func__);
  if (result == VELK_TIMEOUT) trace.Info().Print("%s(): target had no responses!", __func__);
  return result;
}

VELK_RESULT VELK_ShutDownTarget_r(int handle) {
  return Exchange(handle, __func__, kPowerOff).Send();
}

VELK_RESULT VELK_GetTargetVerInfo_r(int handle, VELK_VerInfoCallback callback, int16_t* token,
                                    void* usrData) {
  return VELK_GetTargetVerInfo2_r(handle, 5000, callback, token, usrData);
}

VELK_RESULT VELK_GetTargetVerInfo2_r(int handle, int ms_timeout, VELK_VerInfoCallback callback,
                                     int16_t* token, void* usrData) {
  VerInfo_Cnf cnf;
  Exchange exchange(handle, __func__, kVersionInfo);
  exchange.Then([&] {
    if (callback != nullptr) return VELK_SUCCESS;
    exchange.trace().Error().Print("%s(): invalid argument cb is NULL", exchange.function());
    return VELK_INVALID_ARGUMENTS;
  });
  return exchange.TellToken(token).Wait(Effective(ms_timeout)).Then(CopyVersions, &cnf).Then([&] {
    callback(&cnf, exchange.answer().confirm().token, usrData);
    return VELK_SUCCESS;
  });
}

VELK_RESULT VELK_GetTargetVerInfoEx_r(int handle, VerInfo_Cnf* cnf) {
  return VELK_GetTargetVerInfoEx2_r(handle, 30000, cnf);
}

VELK_RESULT VELK_GetTargetVerInfoEx2_r(int handle, int ms_timeout, VerInfo_Cnf* cnf) {
  VerInfo_Cnf received;
  const CVELKFunLogSentry call(handle, __func__);
  Exchange exchange(call, kVersionInfo);
  return exchange.Wait(Exactly(ms_timeout)).Then(CopyVersions, &received).Then([&] {
    call.handle()->Get<TargetVersions>().SetTargetVerInfo(received);
    if (cnf != nullptr) *cnf = received;
    return VELK_SUCCESS;
  });
}

VELK_RESULT VELK_GetModemVersionInfo_r(int handle, int ms_timeout, ModemVerInfo_cnf* cnf) {
  ModemVerInfo_cnf unwanted;
  return Exchange(handle, __func__, kVersionTexts)
      .Wait(Effective(ms_timeout))
      .Then(ReadTexts, cnf != nullptr ? cnf : &unwanted);
}

VELK_RESULT VELK_GetDBSignatureInfo_r(int handle, int ms_timeout, DBSignatureInfo_cnf* cnf) {
  DBSignatureInfo_cnf unwanted;
  return Exchange(handle, __func__, kSignature)
      .Wait(Effective(ms_timeout))
      .Get(cnf != nullptr ? cnf : &unwanted);
}
