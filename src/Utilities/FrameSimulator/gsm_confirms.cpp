// What the engine answers for the GSM radio.
#include "Utilities/FrameSimulator/confirm_table.h"
#include "messages/modem/codes/rf_gsm.h"

namespace {

void Power(SimulatedConfirm& cnf) {
  cnf.Local("param.pm").Set({{"power", -480}, {"deviation", -2}, {"usedGain", -160}, {"ok", 1}});
  cnf.Local("param.pm").Set({{"iOffset", -1}, {"qOffset", 1}, {"validSamples", 10}});
}

// These two commands answer 0 when all went well.
void SetPathLoss(SimulatedConfirm& cnf) { cnf.Local("param.ok").Set(0); }

void GetPathLoss(SimulatedConfirm& cnf) {
  cnf.Local("param.ok").Set(0);
  for (int band = 0; band < 5; ++band) {
    for (int i = 0; i < 13; ++i) {
      const auto loss = cnf.Peer().At("rx_pathloss", band, i);
      loss.Set({{"max_arfcn", 20}, {"path_loss_H", 17}, {"path_loss_M", 34}});
      loss.Set({{"path_loss_M_Sawless", 51}, {"path_loss_L", 68}});
    }
  }
}

void GenerateNsftListModeResult(SimulatedConfirm& cnf) {
  constexpr int kReports = 30;
  enum Kind { kSync = 1, kTrigger, kTest };
  cnf.Local("param.result_List_Mode_NSFT_start.report_count").Set(kReports);
  for (int i = 0; i < kReports; ++i) {
    const int kind = kSync + i % 3;
    cnf.Peer().At("cmd_type", i).Set(kind);
    const auto report = cnf.Peer().At("report", i);
    if (kind == kSync) {
      report.At("sync").Set(
          {{"common.status", 3}, {"retry_counts", 1}, {"new_afc_dac", 2}, {"detected_foe", 3}});
    } else if (kind == kTrigger) {
      report.At("trigger.common.status").Set(3);
    } else {
      report.At("test").Set(
          {{"common.status", 3}, {"RX_level", 4}, {"BER_sum", 5}, {"BER_frame_count", 6}});
    }
  }
}

void GenerateFdtExBigV2Result(SimulatedConfirm& cnf) {
  ParamOk(cnf);
  const auto loss = cnf.Peer().At("PLResult");
  loss.At("power").Fill(510, 128);
  loss.At("valid_sample").Fill(510, 1);
  loss.At("ok").Set(1);

  const auto afc = cnf.Peer().At("AfcResult");
  afc.At("freq_offset").Fill(33, 90);
  afc.At("deviation").Fill(33, 30);
  afc.At("fcb_ok_number").Fill(33, 10);
  afc.Set({{"capid", 10}, {"init_dac_value", 4096}, {"slope", 3}, {"ok", 1}});

  const auto info = cnf.Peer().At("m_rDtsmInfo");
  info.Set({{"path_loss_cnt", 10}, {"freq_offset", 90}, {"capid_freq_offset_min", 12}});
  info.At("capid_freq_offset").Fill(16, 13);
  info.At("capid_search_order").Fill(16, 14);
  info.Set({{"capid", 10}, {"capid_high", 16}, {"capid_low", 17}, {"capid_best", 18}});
  info.Set({{"afc_dac", 19}, {"capid_cnt", 21}, {"repeat_index", 22}, {"state", 23}});
  info.Set({{"capid_index", 24}, {"capid_okay_cnt", 25}, {"afc_dac_index", 26}});
  info.Set({{"sb_okay_cnt", 27}, {"sb_fail_cnt", 28}, {"fb_fail_cnt", 29}, {"pl_started", 30}});
  info.At("pre_capid_cal_ok").Fill(9, 0);

  cnf.Peer().At("LpmResult").Set({{"cload_freq_offset", 31}, {"ok", 1}, {"is_perform_cal", 32}});
}

constexpr ConfirmRow kRows[] = {
    {RF_TEST_CMD_PM, Power},
    {RF_TEST_CMD_START_FDT_UL_100P, ParamOk},
    {RF_TEST_CMD_LIST_MODE_NSFT_START, GenerateNsftListModeResult, "RfTestResultListModeNSFTParam",
     "GenerateNsftListModeResult"},
    {RF_TEST_CMD_START_FDT_UL_512P, ParamOk},
    {RF_TEST_CMD_START_FDT_DL_NOT_WAIT_RESULT_LPM_512P, ParamOk},
    {RF_TEST_CMD_GET_FDT_RESULT_EX_BIG_V2, GenerateFdtExBigV2Result, "RfTestResultDTS_Lpm_512P",
     "GenerateFdtExBigV2Result"},
    {RF_TEST_CMD_SET_RX_PATH_LOSS, SetPathLoss},
    {RF_TEST_CMD_GET_RX_PATH_LOSS, GetPathLoss, "RfTestCmdSetGetRxPathLoss"},
    {RF_TEST_CMD_SET_NSFT_RXLEV_PRECISION, ParamOk},
};

}  // namespace

std::span<const ConfirmRow> GsmConfirms() { return kRows; }
