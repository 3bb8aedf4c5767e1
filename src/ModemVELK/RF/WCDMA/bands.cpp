// The calibration of several bands of the WCDMA radio in one run.
#include <string>

#include "CommonUtility/bounded.h"
#include "ModemVELK/RF/WCDMA/urf.h"

namespace {

// --- The points

struct InfoNames {
  const char* head;  // in both messages
  const char* struct_name;
  const char* array;
  const char* limit;
};
constexpr InfoNames kInfoV3{"param.get_cal_info_v3", "URfCalBandInfoV3Pb", "band_info_v3",
                            "UL1TST_WCDMA_BAND_SUPPORT_V3"};
constexpr InfoNames kInfoV5{"param.get_cal_info_v5", "URfCalBandInfoV5Pb", "band_info_v5",
                            "UL1TST_WCDMA_BAND_SUPPORT_V5"};
constexpr InfoNames kInfoV7{"param.get_cal_info_v7", "URfCalBandInfoV7Pb", "band_info_v7",
                            "UL1TST_WCDMA_BAND_SUPPORT_V7"};

template <class Request, class Result, class Bands>
VELK_RESULT GetCalInfo(const CVELKFunLogSentry& call, unsigned ms_timeout, std::uint32_t code,
                       const InfoNames& names, const Request* req, Result* cnf,
                       Bands Result::*bands) {
  Exchange exchange(call, UrfCommand(code));
  const auto check_count = [&] {
    if (req->cal_band_number <= std::size(req->cal_band)) return VELK_SUCCESS;
    exchange.trace().Warning().Print("%s req->cal_band_number(%u) > %s!", call.function(),
                                     req->cal_band_number, names.limit);
    return VELK_INVALID_ARGUMENTS;
  };
  return exchange.Need(req, cnf)
      .Then(check_count)
      .Put(names.head, req)
      .Wait(Effective(ms_timeout))
      .Get(names.head, cnf, {LeftOut(names.array)})
      .GetData([&](AnswerData& data) {
        data.Get({names.struct_name, names.array}, UpTo(cnf->*bands, cnf->support_band_number));
      });
}

// --- The run

struct RunNames {
  const char* head;
  const char* band;
  const char* bands;
  const char* result_head;
  const char* reports;
};
constexpr RunNames kRunV3{"param.fhc_v3", "URfFhcBandParamV3", "URfTestCmdFhcV3PeerBuffer",
                          "param.get_fhc_result_v3", "URfTestResultGetFhcResultV3Pb"};
constexpr RunNames kRunV5{"param.fhc_v5", "URfFhcBandParamV5", "URfTestCmdFhcV5PeerBuffer",
                          "param.get_fhc_result_v5", "URfTestResultGetFhcResultV5Pb"};
constexpr RunNames kRunV7{"param.fhc_v7", "URfFhcBandParamV7", "URfTestCmdFhcV7PeerBuffer",
                          "param.get_fhc_result_v7", "URfTestResultGetFhcResultV7Pb"};

template <class Request>
VELK_RESULT PutBands(Exchange& exchange, const RunNames& names, const Request* req) {
  return exchange.Put(names.head, req, {LeftOut("band_param")}).PutData([&](RequestData& data) {
    data.Resize(req->cal_band_number * data.SizeOf(names.band));
    data.Put({names.bands, "band_param"}, UpTo(req->band_param, req->cal_band_number));
  });
}

VELK_RESULT ExpectOkAndCode(Exchange& exchange, const std::string& head) {
  return exchange.Then(LogUrfMember, head + ".error_code").ExpectSet(head + ".ok", kUrfFailed);
}

template <class Request>
VELK_RESULT Start(const CVELKFunLogSentry& call, unsigned ms_timeout, std::uint32_t code,
                  const RunNames& names, const Request* req) {
  return Exchange(call, UrfCommand(code))
      .Need(req)
      .Then(PutBands<Request>, names, req)
      .Wait(Effective(ms_timeout))
      .Then(ExpectOkAndCode, names.head);
}

template <class Result>
VELK_RESULT GetReports(Exchange& exchange, const RunNames& names, Result* cnf) {
  return exchange.ExpectSet(std::string(names.result_head) + ".ok", kUrfFailed)
      .Get(names.result_head, cnf, {LeftOut("band_report")})
      .GetData([&](AnswerData& data) {
        data.Get({names.reports, "band_report"}, UpTo(cnf->band_report, cnf->band_number));
      });
}

template <class Result>
VELK_RESULT Fetch(const CVELKFunLogSentry& call, unsigned ms_timeout, std::uint32_t code,
                  const RunNames& names, Result* cnf) {
  return Exchange(call, UrfCommand(code))
      .Need(cnf)
      .Wait(Effective(ms_timeout))
      .Then(GetReports<Result>, names, cnf);
}

}  // namespace

VELK_RESULT VELK_3Grf_GetCalInfoV3_r(int handle, unsigned ms_timeout,
                                     const URfTestCmdGetCalInfoV3* req,
                                     URfTestResultGetCalInfoV3* cnf) {
  return GetCalInfo({handle, __func__}, ms_timeout, URF_TEST_CMD_GET_CALIBRATION_INFO_V3, kInfoV3,
                    req, cnf, &URfTestResultGetCalInfoV3::band_info_v3);
}

VELK_RESULT VELK_3Grf_GetCalInfoV5_r(int handle, unsigned ms_timeout,
                                     const URfTestCmdGetCalInfoV5* req,
                                     URfTestResultGetCalInfoV5* cnf) {
  return GetCalInfo({handle, __func__}, ms_timeout, URF_TEST_CMD_GET_CALIBRATION_INFO_V5, kInfoV5,
                    req, cnf, &URfTestResultGetCalInfoV5::band_info_v5);
}

VELK_RESULT VELK_3Grf_GetCalInfoV7_r(int handle, unsigned ms_timeout,
                                     const URfTestCmdGetCalInfoV7* req,
                                     URfTestResultGetCalInfoV7* cnf) {
  return GetCalInfo({handle, __func__}, ms_timeout, URF_TEST_CMD_GET_CALIBRATION_INFO_V7, kInfoV7,
                    req, cnf, &URfTestResultGetCalInfoV7::band_info_v7);
}

VELK_RESULT VELK_3Grf_FhcV3_r(int handle, unsigned ms_timeout, const URfTestCmdFhcV3* req) {
  return Start({handle, __func__}, ms_timeout, URF_TEST_CMD_START_FHC_V3, kRunV3, req);
}

VELK_RESULT VELK_3Grf_GetFhcResultV3_r(int handle, unsigned ms_timeout, URfTestResultFhcV3* cnf) {
  return Fetch({handle, __func__}, ms_timeout, URF_TEST_CMD_GET_FHC_RESULT_V3, kRunV3, cnf);
}

VELK_RESULT VELK_3Grf_FhcV5_r(int handle, unsigned ms_timeout, const URfTestCmdFhcV5* req) {
  return Start({handle, __func__}, ms_timeout, URF_TEST_CMD_START_FHC_V5, kRunV5, req);
}

VELK_RESULT VELK_3Grf_GetFhcResultV5_r(int handle, unsigned ms_timeout, URfTestResultFhcV5* cnf) {
  return Fetch({handle, __func__}, ms_timeout, URF_TEST_CMD_GET_FHC_RESULT_V5, kRunV5, cnf);
}

VELK_RESULT VELK_3Grf_FhcV7_r(int handle, unsigned ms_timeout, const URfTestCmdFhcV7* req,
                              URfTestResultFhcV7* cnf) {
  return Exchange(handle, __func__, UrfCommand(URF_TEST_CMD_START_FHC_V7))
      .Need(req, cnf)
      .Then(PutBands<URfTestCmdFhcV7>, kRunV7, req)
      .Wait(Effective(ms_timeout))
      .Then(ExpectOkAndCode, kRunV7.result_head)
      .Then(GetReports<URfTestResultFhcV7>, kRunV7, cnf)
      .Then([&] { cnf->ok = 0; });  // as tools know it
}
