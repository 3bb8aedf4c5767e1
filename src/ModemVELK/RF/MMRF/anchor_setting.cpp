// The results of an anchor calibration. Only what is counted travels: each route, behind it each of
// its frequencies, and behind that each result at the frequency.
#include "ModemVELK/RF/MMRF/trace_list.h"
#include "ModemVELK/RF/MMRF/transaction.h"
#include "messages/modem/rf_mmrf_blocks.h"

namespace {

void PrintSetAnchorT1Result(TraceLine line, const MMTST_SET_ANCHOR_RX_SETTING_T1_RESULT_T& result) {
  for (int i = 0; i < 2; ++i) {
    const auto& entry = result.anchor_sc_pathloss_result[i];
    line.Print("anchor_sc_pathloss_result[%d]:elna_name_idx=%d,ilna_name_idx=%d,pathloss=%d", i,
               entry.elna_name_idx, entry.ilna_name_idx, entry.pathloss);
  }
}

void PrintSetAnchorT2ScResult(TraceLine line,
                              const MMTST_SET_ANCHOR_RX_SETTING_T2_SC_RESULT_T& result) {
  for (int i = 0; i < 4; ++i) {
    const auto& entry = result.anchor_sc_pathloss_result[i / 2][i % 2];
    line.Print("anchor_sc_pathloss_result[%d][%d]:elna_name_idx=%d,ilna_name_idx=%d,pathloss=%d",
               i / 2, i % 2, entry.elna_name_idx, entry.ilna_name_idx, entry.pathloss);
  }
}

void PrintSetAnchorT2GbgResult(TraceLine line,
                               const MMTST_SET_ANCHOR_RX_SETTING_T2_GBG_RESULT_T& result) {
  for (int i = 0; i < 4; ++i) {
    const auto& entry = result.anchor_gbg_pathloss_result[i / 2][i % 2];
    line.Print(
        "anchor_gbg_pathloss_result[%d][%d]:elna_name_idx=%d,ilna_p0_name_idx=%d,ilna_p1_name_idx=%"
        "d,pathloss=%d",
        i / 2, i % 2, entry.elna_name_idx, entry.ilna_p0_name_idx, entry.ilna_p1_name_idx,
        entry.pathloss);
  }
}

// Appends the routes of one type, and tells the trace where each piece stands.
class RouteWriter {
 public:
  RouteWriter(Exchange& exchange, RequestData& data, int type)
      : exchange_(exchange), data_(data), line_(exchange.trace().Info()), type_(type) {
    line_.Print(
        "----------------------------- Set Anchor RX Type%d Data Start "
        "------------------------------",
        type_);
  }
  ~RouteWriter() {
    line_.Print(
        "----------------------------- Set Anchor RX Type%d Data End "
        "------------------------------",
        type_);
  }

  template <class Info>
  void Route(const Info& info) {
    ++route_;
    frequency_ = -1;
    line_.Print("T%d_main_info[%d] (offset=%d): ", type_, route_, data_.AppendBytes(&info));
    exchange_.TraceStructure(&info);
  }

  void Frequency(const MMTST_SET_ANCHOR_RX_SETTING_FREQ_INFO_T& info) {
    ++frequency_;
    line_.Print("T%d_main_info[%d].T%d_freq_info[%d] (offset=%d): ", type_, route_, type_,
                frequency_, data_.AppendBytes(&info));
    line_.Print("anchor_rx_t%d_freq_info.freq_khz=%d", type_, info.freq_khz);
  }

  template <class Result, std::size_t kRoom>
  void Results(const char* kind, const Result (&results)[kRoom], int count,
               void (*print)(TraceLine, const Result&)) {
    int step = 0;
    for (const Result& result : data_.Counted(results, count)) {
      const int offset = data_.AppendBytes(&result);
      line_.Print("T%d_main_info[%d].T%d_freq_info[%d].T%d_%s_result[%d] (offset=%d): ", type_,
                  route_, type_, frequency_, type_, kind, step++, offset);
      print(line_, result);
    }
  }

 private:
  Exchange& exchange_;
  RequestData& data_;
  const HandleTrace::Line line_;
  const int type_;
  int route_ = -1, frequency_ = -1;
};

void AppendType1(Exchange& exchange, RequestData& data,
                 const MMRfTestCmd_EnSetAnchorRxSetting_V8& req) {
  RouteWriter writer(exchange, data, 1);
  for (const auto& [info, frequencies] :
       data.Counted(req.anchor_rx_t1_by_route, req.anchor_rx_t1_route_count)) {
    writer.Route(info);
    for (const auto& at : data.Counted(frequencies, info.freq_num)) {
      writer.Frequency(at.anchor_rx_t1_freq_info);
      writer.Results("HPM", at.anchor_rx_t1_hpm_result, req.anchor_rx_t1_hpm_step_count,
                     PrintSetAnchorT1Result);
      writer.Results("LPM", at.anchor_rx_t1_lpm_result, req.anchor_rx_t1_lpm_step_count,
                     PrintSetAnchorT1Result);
    }
  }
}

void AppendType2(Exchange& exchange, RequestData& data,
                 const MMRfTestCmd_EnSetAnchorRxSetting_V8& req) {
  RouteWriter writer(exchange, data, 2);
  for (const auto& [info, frequencies] :
       data.Counted(req.anchor_rx_t2_by_route, req.anchor_rx_t2_route_count)) {
    writer.Route(info);
    for (const auto& at : data.Counted(frequencies, info.freq_num)) {
      writer.Frequency(at.anchor_rx_t2_freq_info);
      writer.Results("SC_HPM", at.anchor_rx_sc_t2_hpm_result, req.anchor_rx_t2_sc_hpm_step_count,
                     PrintSetAnchorT2ScResult);
      writer.Results("SC_LPM", at.anchor_rx_sc_t2_lpm_result, req.anchor_rx_t2_sc_lpm_step_count,
                     PrintSetAnchorT2ScResult);
      writer.Results("GBG_HPM", at.anchor_rx_gbg_t2_hpm_result, req.anchor_rx_t2_gbg_hpm_step_count,
                     PrintSetAnchorT2GbgResult);
      writer.Results("GBG_LPM", at.anchor_rx_gbg_t2_lpm_result, req.anchor_rx_t2_gbg_lpm_step_count,
                     PrintSetAnchorT2GbgResult);
    }
  }
}

void PutAnchors(Exchange& exchange, const MMRfTestCmd_EnSetAnchorRxSetting_V8* req) {
  modem::MMRfTestCmd_EnSetAnchorRxSetting_ReqParam param;
  Clear(&param);
  param.rat = req->rat;
  param.is_update_nvram = req->is_update_nvram;
  exchange
      .PutData([&](RequestData& data) {
        param.anchor_rx_t1_data = {req->anchor_rx_t1_route_count, req->anchor_rx_t1_hpm_step_count,
                                   req->anchor_rx_t1_lpm_step_count, data.size()};
        AppendType1(exchange, data, *req);
        param.anchor_rx_t2_data = {
            req->anchor_rx_t2_route_count,        req->anchor_rx_t2_sc_hpm_step_count,
            req->anchor_rx_t2_sc_lpm_step_count,  req->anchor_rx_t2_gbg_hpm_step_count,
            req->anchor_rx_t2_gbg_lpm_step_count, data.size()};
        AppendType2(exchange, data, *req);
        if (ExceedsPeerBuffer(exchange, data.size())) data.Fail(VELK_INVALID_ARGUMENTS);
      })
      .PutParam(&param);
}

}  // namespace

VELK_RESULT VELK_MMRf_EN_SetAnchorRxSetting_V8_r(int handle, uint32_t ms_timeout,
                                                 const MMRfTestCmd_EnSetAnchorRxSetting_V8* req,
                                                 MMRfTestCmd_EnSetAnchorRxSetting_CnfParam* cnf) {
  Message message = VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_EN_SET_ANCHOR_RX_SETTING_V8);
  message.peer_too_long = VELK_INVALID_ARGUMENTS;
  return Exchange(handle, __func__, message)
      .Need(req, cnf)
      .Then(PutAnchors, req)
      .Wait(Effective(ms_timeout))
      .GetParam(cnf);
}
