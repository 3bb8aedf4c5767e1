// A row for each multi-mode command from V7 on, but for the queries of the configuration.
#include <tuple>
#include <type_traits>

#include "mmrf_phone.h"

#define NAMED(function) #function, function##_r

namespace {

class MultiModeCommandsTest : public MmrfPhone {
 protected:
  template <class... Argument>
  using Function = VELK_RESULT (*)(int, std::uint32_t, Argument...);

  // With zeros everywhere it is content with the phone's usual answer. It refuses each null record.
  template <class... Argument>
  void Runs(const char* name, Function<Argument...> function, std::uint32_t code,
            bool has_support_row = true) {
    ExpectRuns({name, code, has_support_row}, {std::is_class_v<std::remove_pointer_t<Argument>>...},
               [&](int missing) {
                 [[maybe_unused]] const auto is_missing = [&] { return missing-- == 0; };
                 const std::tuple<Argument...> arguments{Zeroed<Argument>(is_missing())...};
                 return std::apply(
                     [=](auto... argument) { return function(0, kLong, argument...); }, arguments);
               });
  }

  // Besides, its records travel as they are: in each direction the first as the parameter, and the
  // second as the data.
  template <class... Record>
  void Passes(const char* name, Function<Record*...> function, std::uint32_t code,
              bool has_support_row = true) {
    Runs(name, function, code, has_support_row);
    int seen[2] = {};
    const auto place = [&](bool is_sent) { return seen[is_sent]++; };
    const std::tuple records{Whole<Record>(place(std::is_const_v<Record>))...};
    const auto call = [=](auto... record) { return function(0, kLong, record...); };
    std::apply(
        [&](auto... record) {
          sweep_({name, code, has_support_row}, call, record...);
        },
        records);
    if (seen[false] < 2) return;
    On(code).Peer(Zeros(std::get<sizeof...(Record) - 1>(records).size - 1));
    EXPECT_EQ(call(Zeroed<Record*>(false)...), VELK_FAILED)
        << name << " with data that lack a byte";
  }

 private:
  template <class Record>
  static Swept<std::remove_const_t<Record>> Whole(int place) {
    return {{std::is_const_v<Record>, place == 0 ? SweptRecord::kParam : SweptRecord::kPeerBytes,
             sizeof(Record)}};
  }

  template <class Argument>
  Argument Zeroed(bool is_missing) {
    if constexpr (std::is_pointer_v<Argument>) {
      using Target = std::remove_pointer_t<Argument>;
      const std::size_t size = sizeof(std::conditional_t<std::is_void_v<Target>, char, Target>);
      return is_missing
                 ? nullptr
                 : static_cast<Argument>(static_cast<void*>(zeros_.emplace_back(size).data()));
    } else {
      return {};
    }
  }

  void ExpectRuns(const Sweep::Command& command, const std::vector<bool>& is_record,
                  const std::function<VELK_RESULT(int missing)>& call) {
    SCOPED_TRACE(command.function);
    phone_.ForgetRequests();
    for (std::size_t i = 0; i < is_record.size(); ++i) {
      if (!is_record[i]) continue;
      EXPECT_EQ(call(i), VELK_INVALID_ARGUMENTS) << "without argument " << i;
    }
    EXPECT_EQ(call(-1), VELK_SUCCESS);
    EXPECT_EQ(Sent(command.code).size(), 1u);
    sweep_.ExpectSupportRow(command);
    zeros_.clear();
  }

  std::vector<std::vector<char>> zeros_;
};

TEST_F(MultiModeCommandsTest, PassTheirRecords) {
  Passes(NAMED(VELK_MMRf_ForceTasState_V7), 130);
  Passes(NAMED(VELK_MMRf_GetTpcInfo), 240, kNoSupportRow);
  Passes(NAMED(VELK_MMRf_GetTpcInfo_2), 249, kNoSupportRow);
  Passes(NAMED(VELK_MMRf_CheckMipiComponentInfo), 252);
  Passes(NAMED(VELK_MMRf_DEFECT_ETM_DETECTION), 348, kNoSupportRow);
  Passes(NAMED(VELK_MMRf_QueryCoTmsDegree), 199);
  Passes(NAMED(VELK_MMRf_DAT_Force), 261);
  Passes(NAMED(VELK_MMRf_Set_Environment), 207);
  Passes(NAMED(VELK_MMRf_EN_SetEMIDataReference), 186);
  Passes(NAMED(VELK_MMRf_NotifyFactoryEvent), 305, kNoSupportRow);
  Passes(NAMED(VELK_MMRf_EN_ContRx_V8), 296, kNoSupportRow);
  Passes(NAMED(VELK_MMRf_EN_ContRx_V9), 267, kNoSupportRow);
  Passes(NAMED(VELK_MMRf_AfcSingleToneTx), 318, kNoSupportRow);
  Passes(NAMED(VELK_MMRf_StartDpdPaAndDpdFacCal_V7), 125);
  Passes(NAMED(VELK_MMRf_StartDpdPaAndDpdFacCal_V7_Ext), 125);
  Passes(NAMED(VELK_MMRf_SetDpdPaAndDpdFacCalAll_V7), 126);
  Passes(NAMED(VELK_MMRf_SetDpdPaAndDpdFacCalPartial_V7), 127);
  Passes(NAMED(VELK_MMRf_SetDpdPaAndDpdFacCalPartial_V7_Ext), 127);
  Passes(NAMED(VELK_MMRf_StartEtCalibration_V7), 121);
  Passes(NAMED(VELK_MMRf_StartEtCalibration_V7_Ext), 121);
  Passes(NAMED(VELK_MMRf_StartEtCalibration_V7_2), 179);
  Passes(NAMED(VELK_MMRf_StartEtCalibration_V7_3), 198);
  Passes(NAMED(VELK_MMRf_SetEtCalibrationResult_V7), 123);
  Passes(NAMED(VELK_MMRf_SetEtCalibrationResult_V7_2), 178);
  Passes(NAMED(VELK_MMRf_SetEtCalibrationResult_V7_3), 196);
  Passes(NAMED(VELK_MMRf_GetEtCalibrationLog_V8), 246, kNoSupportRow);
  Passes(NAMED(VELK_MMRf_GetEtCalibrationLog_V9), 283, kNoSupportRow);
  Passes(NAMED(VELK_MMRf_StartEtDelayTuning), 168);
  Passes(NAMED(VELK_MMRf_GetEtDelayTuningResult), 169);
  Passes(NAMED(VELK_MMRf_GetEtDelayTuningRpt), 170);
  Passes(NAMED(VELK_MMRf_StartEtmBiasTuning), 171);
  Passes(NAMED(VELK_MMRf_SetEtmBiasTuningResult), 172);
  Passes(NAMED(VELK_MMRf_StartEtPaBiasTuning), 173);
  Passes(NAMED(VELK_MMRf_SetEtPaBiasTuningResult), 174);
  Passes(NAMED(VELK_MMRf_StartEtGcTuning), 175);
  Passes(NAMED(VELK_MMRf_GetEtFullGcOptResult), 176);
  Passes(NAMED(VELK_MMRf_EnQueryEtSmartCharDb), 177);
  Passes(NAMED(VELK_MMRf_GetDpdSmartCharParameter), 209, kNoSupportRow);
  Passes(NAMED(VELK_MMRf_SetEtDelayOffset_V7), 137);
  Passes(NAMED(VELK_MMRf_SetPaBias_V7), 148);
  Passes(NAMED(VELK_MMRf_EnGetPaBiasCw_V9), 288, kNoSupportRow);
  Passes(NAMED(VELK_MMRf_EnSetPaBiasCw_V9), 289, kNoSupportRow);
  Passes(NAMED(VELK_NRf_QueryFr2DpdConfig), 190);
  Passes(NAMED(VELK_NRf_SetFr2DpdPattern_V8), 194);
  Passes(NAMED(VELK_NRf_StartFr2DpdFacCal_V8), 191);
  Passes(NAMED(VELK_NRf_SetFr2DpdFacCal_V8), 192);
  Passes(NAMED(VELK_MMRf_CheckDpdFunctionality), 208, kNoSupportRow);
  Passes(NAMED(VELK_MMRf_DpdSCInitDeinit_V8), 263, kNoSupportRow);
  Passes(NAMED(VELK_MMRf_EnQueryDpdSmartCharDb), 220, kNoSupportRow);
  Passes(NAMED(VELK_MMRf_EnQueryDpdSmartCharDb_V8_2), 250, kNoSupportRow);
  Passes(NAMED(VELK_MMRf_SetDpdPaBiasResult_V8), 221, kNoSupportRow);
  Passes(NAMED(VELK_MMRf_GetDpdFullVpaResult_V8), 222, kNoSupportRow);
  Passes(NAMED(VELK_MMRf_GetEtDelayTuningRpt_V8), 230, kNoSupportRow);
  Passes(NAMED(VELK_MMRf_SetEtmBiasTuningResult_V8), 231, kNoSupportRow);
  Passes(NAMED(VELK_MMRf_SetEtPaBiasTuningResult_V8), 232, kNoSupportRow);
  Passes(NAMED(VELK_MMRf_GetEtFullGcOptResult_V8), 233, kNoSupportRow);
  Passes(NAMED(VELK_MMRf_EtSCInitDeinit_V8), 262, kNoSupportRow);
  Passes(NAMED(VELK_MMRf_EnQueryEtSmartCharDb_V8), 227, kNoSupportRow);
  Passes(NAMED(VELK_MMRf_EnQueryEtSmartCharDb_V8_2), 251, kNoSupportRow);
  Passes(NAMED(VELK_MMRf_QueryEtCandidateSet_V8), 235, kNoSupportRow);
  Passes(NAMED(VELK_MMRf_QueryEtCandidateResult_V8), 236, kNoSupportRow);
  Passes(NAMED(VELK_MMRf_EnQuerySmartCharDb_V9), 287, kNoSupportRow);
  Passes(NAMED(VELK_MMRf_GetEtDelayTuningRpt_V9R), 310, kNoSupportRow);
}

TEST_F(MultiModeCommandsTest, ReadTheirRecordsFromBothPartsOfTheAnswer) {
  MMRfTestCmd_EnGetRxGainInfoV9_ReqParam modes;
  Scramble(&modes);
  MMRfTestCmd_EnGetRxGainInfoV9_Cnf gains{};
  Answers(265, U32({7}), Pattern(10));
  ASSERT_EQ(VELK_MMRf_EN_GetRxGainInfo_V9_r(0, kLong, &modes, &gains), VELK_SUCCESS);
  EXPECT_EQ(LastParam(265), Raw(modes));
  EXPECT_EQ(Raw(gains), U32({7}) + Pattern(10) + Zeros(2));

  MMRfTestCmd_EnCwRssiV9_ReqParam wave;
  Scramble(&wave);
  MMRfTestCmd_EnCwRssiV9_CnfPdu levels;
  Answers(266, "", Pattern(sizeof levels));
  ASSERT_EQ(VELK_MMRf_EN_Rssi_V9_r(0, kLong, &wave, &levels), VELK_SUCCESS);
  EXPECT_EQ(LastParam(266), Raw(wave));
  EXPECT_EQ(Raw(levels), Pattern(sizeof levels));

  MMRfTestCmd_En_TrxRouteCalculatorV7 carriers;
  FillDistinct(&carriers, 1);
  MMRfTestResult_En_TrxRouteCalculatorV7 routes{}, told{};
  FillDistinct(&told, 1);
  Answers(105, Raw(told).substr(0, 65), Raw(told).substr(66));
  ASSERT_EQ(VELK_MMRf_EN_TRxRouteCalculator_V7_r(0, kLong, &carriers, &routes), VELK_SUCCESS);
  EXPECT_EQ(LastParam(105).substr(0, sizeof carriers), Raw(carriers));
  EXPECT_EQ(Raw(routes), Raw(told));
}

TEST_F(MultiModeCommandsTest, RunAgainstThePhone) {
  // These two want data, which the report on an empty plan doesn't have.
  Answers(157, "\1" + Zeros(1585), Zeros(2));
  Answers(215, "\1" + Zeros(2841), Zeros(2));
  Runs(NAMED(VELK_MMRf_GetTasStateCfg_V7), 131);
  Runs(NAMED(VELK_MMRf_QueryTasVerifyList_V7), 146);
  Runs(NAMED(VELK_MMRf_EN_QueryTasVerifyListV7_DQ_cnt), 146, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_EN_QueryTasVerifyListV7_DQ_data), 146, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_QueryAtcInfo_DQ_cnt), 306, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_QueryAtcInfo_DQ_data), 306, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_QueryAntInfo), 292);
  Runs(NAMED(VELK_MMRf_EN_TRxRouteCalculator_V7), 105);
  Runs(NAMED(VELK_MMRf_EN_QueryTxRxRouteHwSetting_V7), 113, kNoSupportRow);
  Runs("VELK_MMRf_EN_QueryTxRxRouteHwSetting_V8", VELK_MMRf_EN_QueryTxRxRouteHwSetting_V8, 243,
       kNoSupportRow);
  Runs(NAMED(VELK_MMRf_GetShareRouteInfo), 139, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_GetShareRouteInfo_V7), 139, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_EnQueryCaUsageByRoute), 184, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_EN_QueryNsftRouteRelation), 195);
  Runs(NAMED(VELK_MMRf_EN_QueryNsftRouteRelation_DQ_cnt), 195, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_EN_QueryNsftRouteRelation_DQ_data), 195, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_GetSfftSyncDlFreq), 153);
  Runs(NAMED(VELK_MMRf_EN_SetTRxSetting_V7), 106, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_EN_SetTRxSetting_V8), 217, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_EN_GetTRxSetting_V7), 107, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_EN_GetTRxSetting_V8), 218, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_EN_SetAnchorRxSetting_V8), 216, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_EN_SetTRxSetting_V9), 268, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_EN_GetTRxSetting_V9), 269, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_EN_SetTRxSetting_MRx10_V9), 300, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_EN_GetTRxSetting_MRx10_V9), 301, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_EN_SetMultiTRxCalData), 315, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_EN_GetMultiTRxCalData), 316, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_EN_SetTasSetting_V9), 294, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_EN_GetTasSetting_V9), 295, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_EN_SetTasSetting_MRx10_V9), 313, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_EN_GetTasSetting_MRx10_V9), 314, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_EN_GetTRxTempCompensation_V9), 320, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_EN_GET_TRX_RF_TUNNING_DATA), 324, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_EN_SET_TRX_RF_TUNNING_DATA), 323, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_EN_SetTPWO), 241, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_EN_GetTPWO), 242, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_QueryAdjustedTxPowerInfo), 304, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_EN_SetPCMaxCustomSetting), 328, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_EN_GetPCMaxCustomSetting), 329, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_WritePowerLimitInfo), 247, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_ReadPowerLimitInfo_DQ_cnt), 248, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_ReadPowerLimitInfo_DQ_data), 248, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_EN_FHC_V7), 114, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_EN_FHC_V7_2), 157);
  Runs(NAMED(VELK_MMRf_EnGetPaPdTempComp_V7), 142, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_EN_FHC_ANCHOR_CAL_V8), 215);
  Runs(NAMED(VELK_MMRf_EN_FHC_TAS_SX_OFFSET_CAL_V9), 284, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_EN_RX_TRIGGER_FHC), 331, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_EN_RX_TRIGGER_FHC_GET_REPORT), 332, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_EnQuerySrsTxCalInfo_V7), 132);
  Runs(NAMED(VELK_MMRf_EnQuerySrsTxCalInfo_V8), 253, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_EnSrsTxCal_V7), 135);
  Runs(NAMED(VELK_MMRf_EnSetSrsTxCal_V7), 133);
  Runs(NAMED(VELK_MMRf_EnSetSrsTxCal_V7_DQ_cnt), 133);
  Runs(NAMED(VELK_MMRf_EnGetSrsTxCal_V7), 134);
  Runs(NAMED(VELK_MMRf_EnQueryMultiCPL), 257);
  Runs(NAMED(VELK_MMRf_EnSetMultiCPL), 258);
  Runs(NAMED(VELK_MMRf_EnGetMultiCPL), 259);
  Runs(NAMED(VELK_MMRf_EnMultiCPLCal), 260);
  Runs(NAMED(VELK_MMRf_StartSelfCal_V7), 95);
  Runs(NAMED(VELK_MMRf_GetSelfCalDataString_V7), 99);
  Runs(NAMED(VELK_MMRf_GetSelfCalData_V7), 96);
  Runs(NAMED(VELK_MMRf_SetSelfCalData_V7), 97);
  Runs(NAMED(VELK_MMRf_GetSelfCalDebugInfo_V7), 98);
  Runs(NAMED(VELK_MMRf_QueryCddcInfo_DQ_cnt), 229, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_QueryCddcInfo_DQ_data), 229, kNoSupportRow);
  Runs(NAMED(VELK_GetTargetHwidSwid), 272, kNoSupportRow);
  Runs(NAMED(VELK_SetNvramHwidSwid), 273, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_EN_GetRxGainInfo_V9), 265, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_EN_Rssi_V9), 266, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_RxAfcCal), 337, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_GetDpdRfCapability_V7), 129);
  Runs(NAMED(VELK_MMRf_GetDpdRfCapability_V7_2), 185);
  Runs(NAMED(VELK_MMRf_GetDpdPaAndDpdFacCalAll_V7), 128);
  Runs(NAMED(VELK_MMRf_GetEtRfCapability_V7), 124);
  Runs(NAMED(VELK_MMRf_GetEtRfCapability_V7_2), 167);
  Runs(NAMED(VELK_MMRf_GetEtCalibrationResult_V7), 122);
  Runs(NAMED(VELK_MMRf_GetEtCalibrationResult_V7_2), 183);
  Runs(NAMED(VELK_MMRf_GetEtCalibrationResult_V7_3), 197);
  Runs(NAMED(VELK_MMRf_GetEtCalibrationLog_V5), 143);
  Runs(NAMED(VELK_MMRf_GetEtCalibrationLog_V7), 144, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_GetEtLabTuningParameter_V7), 136);
  Runs(NAMED(VELK_MMRf_GetPaBiasTuningFrequency_V7), 147);
  Runs(NAMED(VELK_MMRf_PaBiasTuningReset_V7), 149);
  Runs(NAMED(VELK_NRf_GetFr2DpdFacCalAll_V8), 193);
  Runs(NAMED(VELK_MMRf_SetDpd_V8), 211, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_GetDpd_V8), 212, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_SetDpdPattern_V8), 214, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_StartDpdPaAndDpdFacCal_V8), 219, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_SetDpdCandidate_V8), 223, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_SetEt_V8), 225, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_GetEt_V8), 226, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_StartEtFacCal_V8), 224, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_SetEtCandidate_V8), 228, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_EtSmartCharEnd_V8), 234, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_SetDpd_V9), 277, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_GetDpd_V9), 278, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_SetDpdPattern_V9), 279, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_StartDpdPaAndDpdFacCal_V9), 276, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_SetEt_V9), 281, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_GetEt_V9), 282, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_StartEtFacCal_V9), 280, kNoSupportRow);
  Runs(NAMED(VELK_MMRf_SetEtCandidate_V9R), 311, kNoSupportRow);
}

}  // namespace
