// The settings of the GSM transmitter's baseband.
#include <string>

#include "ModemVELK/RF/GSM/gsm.h"
#include "System/text.h"
#include "velk/gsm/baseband.h"

namespace {

// Where a record stands in both messages.
template <class Config>
constexpr int kLayout = 4;
template <>
constexpr int kLayout<RfBBTXCfg2> = 2;
template <>
constexpr int kLayout<RfBBTXCfg3> = 3;

template <class Config>
std::string Path(const char* member = "") {
  return sys::Format("param.BBTxCfg%d%s", kLayout<Config>, member);
}

// All members are one signed byte.
std::string Settings(const Source& config) {
  std::string text;
  for (const records::Member& member : config.shape().record->members) {
    text += (text.empty() ? "" : ", ") + std::string(member.name);
    text += "(" + std::to_string(static_cast<std::int8_t>(config.data()[member.offset])) + ")";
  }
  return text;
}

template <class Config>
VELK_RESULT GetConfirmed(Exchange& exchange, Config* cnf) {
  return exchange.ExpectSet(Path<Config>(".ok"), kGsmRefused).Get(Path<Config>(".bbtx_cfg"), cnf);
}

template <class Config>
VELK_RESULT SetBBTxCfg(const CVELKFunLogSentry& call, unsigned ms_timeout, std::uint32_t code,
                       const Config* req, Config* cnf) {
  Exchange exchange(call, GsmCommand(code));
  Config confirmed;
  return exchange.NeedFirst(req)
      .Then([&] { exchange.Put(Path<Config>(), req); })
      .Wait(Effective(ms_timeout))
      .Then(GetConfirmed<Config>, &confirmed)
      .Then([&] {
        if (const auto line = exchange.trace().Info()) {
          line.Print(
              "%s(token=%d): confirm \n\t\t\t tx_cfg_req={ %s }.\n\t\t\tm_RFcnf.bbtx_cfg%d={ %s "
              "}. ",
              call.function(), exchange.answer().confirm().token, Settings(req).c_str(),
              kLayout<Config>, Settings(confirmed).c_str());
        }
        if (cnf != nullptr) *cnf = confirmed;
      });
}

template <class Config>
VELK_RESULT GetBBTxCfg(const CVELKFunLogSentry& call, unsigned ms_timeout, std::uint32_t code,
                       Config* cnf) {
  return Exchange(call, GsmCommand(code))
      .NeedFirst(cnf)
      .Wait(Effective(ms_timeout))
      .Then(GetConfirmed<Config>, cnf);
}

}  // namespace

VELK_RESULT VELK_Rf_SetBBTXCfg_r(int handle, const RfSetBBTXCfg_Req* req,
                                 VELK_RfOkCallback callback, int16_t* token, void* user) {
  return Exchange(handle, __func__, GsmCommand(RF_TEST_CMD_SET_BB_TX_CFG))
      .NeedFirst(req)
      .Put("param.setBBTXCfg", req)
      .Post(CallBack(callback, user), token);
}

VELK_RESULT VELK_Rf_SetBBTXCfg_Ex_r(int handle, unsigned ms_timeout, const RfSetBBTXCfg_Req* req) {
  return VELK_RF_InternalGeneralFunction_r({handle, __func__}, ms_timeout,
                                           RF_TEST_CMD_SET_BB_TX_CFG, "param.setBBTXCfg", req);
}

VELK_RESULT VELK_Rf_SetBBTxCfg2_r(int handle, unsigned ms_timeout, const RfBBTXCfg2* req,
                                  RfBBTXCfg2* cnf) {
  return SetBBTxCfg({handle, __func__}, ms_timeout, RF_TEST_CMD_SET_BBTXCFG2, req, cnf);
}

VELK_RESULT VELK_Rf_SetBBTxCfg3_r(int handle, unsigned ms_timeout, const RfBBTXCfg3* req,
                                  RfBBTXCfg3* cnf) {
  return SetBBTxCfg({handle, __func__}, ms_timeout, RF_TEST_CMD_SET_BBTXCFG3, req, cnf);
}

VELK_RESULT VELK_Rf_SetBBTxCfg4_r(int handle, unsigned ms_timeout, const RfBBTXCfg4* req,
                                  RfBBTXCfg4* cnf) {
  return SetBBTxCfg({handle, __func__}, ms_timeout, RF_TEST_CMD_SET_BBTXCFG4, req, cnf);
}

VELK_RESULT VELK_Rf_SetBBTxCfg5_r(int handle, unsigned ms_timeout, const RfBBTXCfg4* req,
                                  RfBBTXCfg4* cnf) {
  return SetBBTxCfg({handle, __func__}, ms_timeout, RF_TEST_CMD_SET_BBTXCFG5, req, cnf);
}

VELK_RESULT VELK_Rf_SetBBTxCfg6_r(int handle, unsigned ms_timeout, const RfBBTXCfg4* req,
                                  RfBBTXCfg4* cnf) {
  return SetBBTxCfg({handle, __func__}, ms_timeout, RF_TEST_CMD_SET_BBTXCFG6, req, cnf);
}

VELK_RESULT VELK_Rf_GetBBTxCfg2_r(int handle, unsigned ms_timeout, RfBBTXCfg2* cnf) {
  return GetBBTxCfg({handle, __func__}, ms_timeout, RF_TEST_CMD_GET_BBTXCFG2, cnf);
}

VELK_RESULT VELK_Rf_GetBBTxCfg3_r(int handle, unsigned ms_timeout, RfBBTXCfg3* cnf) {
  return GetBBTxCfg({handle, __func__}, ms_timeout, RF_TEST_CMD_GET_BBTXCFG3, cnf);
}

VELK_RESULT VELK_Rf_GetBBTxCfg4_r(int handle, unsigned ms_timeout, RfBBTXCfg4* cnf) {
  return GetBBTxCfg({handle, __func__}, ms_timeout, RF_TEST_CMD_GET_BBTXCFG4, cnf);
}

VELK_RESULT VELK_Rf_GetBBTxCfg5_r(int handle, unsigned ms_timeout, RfBBTXCfg4* cnf) {
  return GetBBTxCfg({handle, __func__}, ms_timeout, RF_TEST_CMD_GET_BBTXCFG5, cnf);
}

VELK_RESULT VELK_Rf_GetBBTxCfg6_r(int handle, unsigned ms_timeout, RfBBTXCfg4* cnf) {
  return GetBBTxCfg({handle, __func__}, ms_timeout, RF_TEST_CMD_GET_BBTXCFG6, cnf);
}

VELK_RESULT VELK_Rf_BBTXAutoCal_r(int handle, unsigned ms_timeout) {
  return VELK_RF_InternalGeneralFunction_r({handle, __func__}, ms_timeout,
                                           RF_TEST_CMD_BBTX_AUTOCAL);
}
