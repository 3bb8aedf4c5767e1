// The search for the delay of the pre-distortion path.
#include <algorithm>
#include <vector>

#include "CommonUtility/bounded.h"
#include "ModemVELK/RF/MMRF/by_path.h"

namespace {

// The names of the unions and their arms.
struct Generation {
  const char* request;
  RadioNames request_arms;
  const char* answer;
  RadioNames report_arms, status_arms;
};

constexpr Generation kV2{"mm_req",
                         {"lte_info", "wcdma_info"},
                         "mm_cnf",
                         {"lte_rpt", "wcdma_rpt"},
                         {"lte_dpd_delay_status", "wcdma_dpd_delay_status"}};
constexpr Generation kV3{
    "mm_dpd_delay_req",
    {"lte_dpd_delay_req", "wcdma_dpd_delay_req", "c2k_dpd_delay_req"},
    "mm_dpd_delay_cnf",
    {"lte_dpd_delay_cnf", "wcdma_dpd_delay_cnf", "c2k_dpd_delay_cnf"},
    {"lte_dpd_delay_status", "wcdma_dpd_delay_status", "c2k_dpd_delay_status"}};

Radio ServedRadio(const Generation& generation, std::uint16_t rat_idx) {
  const Radio radio = RadioByBits(rat_idx);
  return generation.request_arms.Of(radio) != nullptr ? radio : Radio::kNone;
}

// --- Requests

VELK_RESULT RefuseRadio(const Exchange& exchange, std::uint16_t rat_idx) {
  exchange.trace().Error().Print("%s(): req->rat_idx(%02x) is not supported !", exchange.function(),
                                 rat_idx);
  return VELK_INVALID_ARGUMENTS;
}

template <class Request>
Exchange& PutSearch(Exchange& exchange, const Generation& generation, const char* path,
                    const Request* req) {
  return exchange.Need(req).Then([&]() -> VELK_RESULT {
    const char* const arm = generation.request_arms.Of(RadioByBits(req->rat_idx));
    if (arm == nullptr) return RefuseRadio(exchange, req->rat_idx);
    return exchange.Put(path, req, {Arm(generation.request, arm)});
  });
}

// The data are as long as the count says, even when the caller's array is shorter.
template <class Entry, std::size_t kRoom>
VELK_RESULT PutEntries(Exchange& exchange, const char* count_name, std::size_t count,
                       const Entry (&entries)[kRoom], const char* entry_name,
                       const DataPlace& place) {
  if (count == 0) {
    exchange.trace().Error().Print("%s(): req->%s(00) == 0 !", exchange.function(), count_name);
    return VELK_INVALID_ARGUMENTS;
  }
  return exchange.PutData([&](RequestData& data) {
    data.Resize(count * data.SizeOf(entry_name));
    data.Put(place, UpTo(entries, count));
  });
}

VELK_RESULT PutSettingData(Exchange& exchange, Radio radio,
                           const MMRfTestCmdSetDpdPathDelaySearchV2& req) {
  if (radio == Radio::kWcdma) {
    const auto& wcdma = req.mm_dpd_delay_req.wcdma_dpd_delay_req;
    return PutEntries(exchange, "wcdma_dpd_delay_req.band_num", wcdma.band_num, wcdma.band_info,
                      "MMRfTestCmdSetWcdmaDpdPathDelaySearchBandInfoV2",
                      {"MMRfTestCmdSetWcdmaDpdPathDelaySearchInfoPeerV2", "band_info"});
  }
  if (radio == Radio::kC2k) {
    const auto& c2k = req.mm_dpd_delay_req.c2k_dpd_delay_req;
    return PutEntries(exchange, "c2k_dpd_delay_req.band_num", c2k.band_num, c2k.band_info,
                      "MMRfTestCmdSetC2kDpdPathDelaySearchBandInfoV3",
                      {"MMRfTestCmdSetC2kDpdPathDelaySearchInfoPeerV3", "band_info"});
  }
  const auto& lte = req.mm_dpd_delay_req.lte_dpd_delay_req;
  if (radio == Radio::kNone && lte.route_num != 0) return RefuseRadio(exchange, req.rat_idx);
  return PutEntries(exchange, "lte_dpd_delay_req.route_num", lte.route_num, lte.route_info,
                    "MMRfTestCmdSetLteDpdPathDelaySearchRouteInfoV2",
                    {"MMRfTestCmdSetLteDpdPathDelaySearchInfoPeerV2", "route_info"});
}

// Both generations take one record, which has the names of V3.
Exchange& PutSetting(Exchange& exchange, const Generation& generation, const char* path,
                     const MMRfTestCmdSetDpdPathDelaySearchV2* req) {
  return exchange.Need(req).Then([&] {
    const Radio radio = ServedRadio(generation, req->rat_idx);
    exchange.Then(PutSettingData, radio, *req).Then([&] {
      const char* const arm = kV3.request_arms.Of(radio);
      exchange.Put(path, req,
                   {Arm(kV3.request, arm), Called(kV3.request, generation.request),
                    Called(arm, generation.request_arms.Of(radio))});
    });
  });
}

// --- Answers

// Reads the answer's `rat_idx`, and calls read(radio, path of its arm).
template <class Read>
VELK_RESULT ReadArm(Exchange& exchange, const Generation& generation, const RadioNames& arms,
                    const char* path, std::uint16_t* rat_idx, Read read) {
  return exchange.Get(Path(path, "rat_idx"), rat_idx).Then([&]() -> VELK_RESULT {
    const Radio radio = ServedRadio(generation, *rat_idx);
    if (radio != Radio::kNone)
      return read(radio, Path(Path(path, generation.answer), arms.Of(radio)));
    exchange.trace().Error().Print("rat_idx(%02x) is not supported !", *rat_idx);
    return VELK_FAILED;
  });
}

// The status of the whole and those of its routes or bands, of which no more than `most` are told.
VELK_RESULT ExpectAllGood(Exchange& exchange, const std::string& arm, const char* count_name,
                          const char* list_name, std::size_t most) {
  std::uint16_t count = 0;
  exchange.Get(Path(arm, count_name), &count).Expect(Path(arm, "coarse_status"), 1);
  std::vector<std::uint16_t> statuses(std::min<std::size_t>(count, most));
  return exchange.Get(Path(arm, list_name), std::span(statuses)).Then([&] {
    return std::ranges::all_of(statuses, [](auto status) { return status == 1; }) ? VELK_SUCCESS
                                                                                  : VELK_FAILED;
  });
}

VELK_RESULT CheckSetting(Exchange& exchange, const Generation& generation, const char* path,
                         std::uint16_t* rat_idx) {
  return ReadArm(exchange, generation, generation.report_arms, path, rat_idx,
                 [&](Radio radio, const std::string& arm) -> VELK_RESULT {
                   if (radio == Radio::kLte) {
                     return ExpectAllGood(exchange, arm, "route_num", "route_status", 210);
                   }
                   if (&generation == &kV2) {
                     return ExpectAllGood(exchange, arm, "band_num", "band_status", 5);
                   }
                   std::uint16_t band_num;
                   return exchange.Get(Path(arm, "band_num"), &band_num)
                       .Expect(Path(arm, radio == Radio::kC2k ? "set_status" : "status"), 1);
                 });
}

VELK_RESULT JudgeSearch(const Exchange& exchange, Radio radio, std::uint16_t status) {
  constexpr RadioNames kRadios{"LTE", "WCDMA", "C2K"};
  constexpr const char* kOutcomes[] = {"invalid", "valid", "timout", "fail"};
  if (status == MMRF_DPD_DELAY_VALID) return VELK_SUCCESS;
  if (status < std::size(kOutcomes)) {
    exchange.trace().Error().Print("Start %s DPD delay search %s !", kRadios.Of(radio),
                                   kOutcomes[status]);
  }
  return VELK_FAILED;
}

VELK_RESULT CheckSearch(Exchange& exchange, const Generation& generation, const char* path,
                        std::uint16_t* rat_idx, std::uint16_t* status) {
  return ReadArm(exchange, generation, generation.status_arms, path, rat_idx,
                 [&](Radio radio, const std::string& arm) -> VELK_RESULT {
                   return exchange.Get(arm, status).Then([&] {
                     return JudgeSearch(exchange, radio, *status);
                   });
                 });
}

// The entries are delivered also with a bad status.
template <class Result>
VELK_RESULT TakeDelays(Exchange& exchange, const Generation& generation, const char* path,
                       Result* cnf) {
  std::uint16_t rat_idx, count;
  exchange.Then(NeedResult, cnf);
  return ReadArm(
      exchange, generation, generation.report_arms, path, &rat_idx,
      [&](Radio radio, const std::string& arm) -> VELK_RESULT {
        return exchange.Get(Path(arm, radio == Radio::kLte ? "route_num" : "band_num"), &count)
            .GetData([&](AnswerData& data) {
              if (radio == Radio::kLte) {
                data.Update({"MMRfTestResultGetLteDpdPathDelaySearchRptPeerV2", "route_info"},
                            UpTo(cnf->lte.route_info, count));
              } else if (radio == Radio::kWcdma) {
                data.Update({"MMRfTestResultGetWcdmaDpdPathDelaySearchRptPeerV2", "band_info"},
                            UpTo(cnf->wcdma.band_info, count));
              } else if constexpr (requires { cnf->c2k; }) {
                data.Update({"MMRfTestResultGetC2kDpdPathDelaySearchRptPeerV3", "band_info"},
                            UpTo(cnf->c2k.band_info, count));
              }
            })
            .Expect(Path(arm, "get_status"), 1);
      });
}

}  // namespace

VELK_RESULT VELK_MMRf_GetDpdPathDelayCheckResult_r(int handle, uint32_t ms_timeout,
                                                   const MMRfTestCmdDpdPathDelayCheckResult* req,
                                                   MMRfTestResultDpdPathDelayCheckResult* cnf) {
  return Exchange(handle, __func__,
                  MmrfCommand(MMRF_TEST_CMD_CHECK_DPD_PATH_DELAY_SEARCH,
                              "GetDpdPathDelayCheckResultMessageHandler"))
      .Put("param.dpd_path_delay_check_dim", req)
      .Wait(Effective(ms_timeout))
      .Then(ExpectReport<std::uint16_t>,
            Report{"param.dpd_path_delay_check_rpt", "dpd_path_delay_check_status",
                   "dpd_path_delay_check_error_code", "dpd_path_delay_check_dim.rat_idx"})
      .Then(UpdateFromData, "MMRfTestCmdDpdPathDelayCheckResult", cnf);
}

VELK_RESULT VELK_MMRf_StartDpdPathDelaySearch_r(int handle, uint32_t ms_timeout,
                                                const MMRfTestCmdDpdPathDelayStartSetting* req) {
  return Exchange(handle, __func__,
                  MmrfCommand(MMRF_TEST_CMD_START_DPD_PATH_DELAY_SEARCH,
                              "GetStartDpdPathDelaySearchMessageHandler"))
      .Put("param.dpd_path_delay_start_dim", req)
      .Wait(Effective(ms_timeout))
      .Then(ExpectReport<MMRfTestCmdDpdPathDelayStartSetting>,
            Report{"param.dpd_path_delay_start_rpt", "dpd_path_delay_start_status",
                   "dpd_path_delay_start_error_code", "dpd_path_delay_start_set"});
}

VELK_RESULT VELK_MMRf_SetDpdPathDelaySearchSettingV2_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmdSetDpdPathDelaySearchV2* req) {
  Exchange exchange(handle, __func__,
                    MmrfCommand(MMRF_TEST_CMD_SET_DPD_PATH_DELAY_SEARCH_V2,
                                "CheckSetDpdPathDelaySearchV2MessageHandler"));
  std::uint16_t rat_idx;
  return PutSetting(exchange, kV2, "param.dpd_set_path_delay_start_dim_v2", req)
      .Wait(Effective(ms_timeout))
      .Then(CheckSetting, kV2, "param.setDpdPathDelaySearchRptV2", &rat_idx);
}

VELK_RESULT VELK_MMRf_StartDpdPathDelaySearchV2_r(int handle, uint32_t ms_timeout,
                                                  const MMRfTestCmdStartDpdPathDelayV2* req,
                                                  MMRfTestResultStartDpdPathDelayV2* cnf) {
  Exchange exchange(handle, __func__,
                    MmrfCommand(MMRF_TEST_CMD_START_DPD_PATH_DELAY_SEARCH_V2,
                                "CheckStartDpdPathDelaySearchV2MessageHandler"));
  std::uint16_t rat_idx;
  return PutSearch(exchange, kV2, "param.dpd_start_path_delay_dim_v2", req)
      .Wait(Effective(ms_timeout))
      .Then(NeedResult, cnf)
      .Then([&] {
        return CheckSearch(exchange, kV2, "param.startDpdPathDelaySearchRptV2", &rat_idx,
                           &cnf->status);
      });
}

VELK_RESULT VELK_MMRf_GetDpdPathDelaySearchResultV2_r(int handle, uint32_t ms_timeout,
                                                      const MMRfTestCmdGetDpdPathDelaySearchV2* req,
                                                      MMRfTestResultGetDpdPathDelaySearchV2* cnf) {
  Exchange exchange(handle, __func__,
                    MmrfCommand(MMRF_TEST_CMD_GET_DPD_PATH_DELAY_SEARCH_V2,
                                "CheckGetDpdCalPathDelaySearchV2MessageHandler"));
  PutSearch(exchange, kV2, "param.dpd_get_path_delay_start_dim_v2", req)
      .Wait(Effective(ms_timeout));
  return TakeDelays(exchange, kV2, "param.getDpdPathDelaySearchRptV2", cnf);
}

VELK_RESULT VELK_MMRf_SetDpdPathDelaySearchSettingV3_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmdSetDpdPathDelaySearchV2* req,
    MMRfTestResultSetDpdPathDelaySearchV3* cnf) {
  Exchange exchange(handle, __func__,
                    MmrfCommand(MMRF_TEST_CMD_SET_DPD_PATH_DELAY_SEARCH_V3,
                                "CheckSetDpdPathDelaySearchV3MessageHandler"));
  return PutSetting(exchange, kV3, "param.set_dpd_delay_req", req)
      .Wait(Effective(ms_timeout))
      .Then(NeedResult, cnf)
      .Then([&] { return CheckSetting(exchange, kV3, "param.set_dpd_delay_cnf", &cnf->rat_idx); });
}

VELK_RESULT VELK_MMRf_StartDpdPathDelaySearchV3_r(int handle, uint32_t ms_timeout,
                                                  const MMRfTestCmdStartDpdPathDelayV3* req,
                                                  MMRfTestResultStartDpdPathDelayV3* cnf) {
  Exchange exchange(handle, __func__,
                    MmrfCommand(MMRF_TEST_CMD_START_DPD_PATH_DELAY_SEARCH_V3,
                                "CheckStartDpdPathDelaySearchV3MessageHandler"));
  return PutSearch(exchange, kV3, "param.start_dpd_delay_req", req)
      .Wait(Effective(ms_timeout))
      .Then(NeedResult, cnf)
      .Then([&] {
        return CheckSearch(exchange, kV3, "param.start_dpd_delay_cnf", &cnf->rat_idx, &cnf->status);
      });
}

VELK_RESULT VELK_MMRf_GetDpdPathDelaySearchResultV3_r(int handle, uint32_t ms_timeout,
                                                      const MMRfTestCmdGetDpdPathDelaySearchV3* req,
                                                      MMRfTestResultGetDpdPathDelaySearchV3* cnf) {
  Exchange exchange(handle, __func__,
                    MmrfCommand(MMRF_TEST_CMD_GET_DPD_PATH_DELAY_SEARCH_V3,
                                "CheckGetDpdCalPathDelaySearchV3MessageHandler"));
  PutSearch(exchange, kV3, "param.get_dpd_delay_req", req).Wait(Effective(ms_timeout));
  return TakeDelays(exchange, kV3, "param.get_dpd_delay_cnf", cnf);
}
