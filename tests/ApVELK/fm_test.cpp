#include "sp_velk/fm.h"

#include "ApVELK/radio_fixture.h"
#include "System/text.h"
#include "messages/ap/codes/audio.h"
#include "messages/ap/codes/message_ids.h"
#include "support/recorded_trace.h"

namespace {

constexpr std::uint32_t kRdsLog = 49, kAudioPath = 54, kAudioFrequency = 55, kAntenna = 56,
                        kStepMode = 58;

using enum ap_id::ApMessage;
using enum ap::ApFmRadioOperation;

using FmTest = RadioFixture<69>;
using FmThreads = FmTest;

TEST_F(FmTest, CarriesEveryMember) {
  Row({"SP_VELK_FM_GetChipId", 0}, SP_VELK_FM_GetChipId, Get<FM_ChipId>("result.m_rChipId"));
  Row({"SP_VELK_FM_PowerOn", 1}, SP_VELK_FM_PowerOn);
  Row({"SP_VELK_FM_PowerOff", 2}, SP_VELK_FM_PowerOff);
  Row({"SP_VELK_FM_SetFreq", 3}, SP_VELK_FM_SetFreq, Put<FM_CurFreq>("cmd.m_rCurFreq"));
  Row({"SP_VELK_FM_SetMonoOrStereo_Blend", 4}, SP_VELK_FM_SetMonoOrStereo_Blend,
      Put<FM_MonoStereoSettings>("cmd.m_rMonoStereoSettings"));
  Row({"SP_VELK_FM_GetRSSI", 5}, SP_VELK_FM_GetRSSI, Put<FM_CurFreq>("cmd.m_rCurFreq"),
      Get<FM_SignalValue>("result.m_rSignalValue"));
  Row({"SP_VELK_FM_GetIfCnt", 6}, SP_VELK_FM_GetIfCnt, Put<FM_CurFreq>("cmd.m_rCurFreq"),
      Get<FM_IfCnt>("result.m_rIfCnt"));
  Row({"SP_VELK_FM_SearchNextFreq", 7}, SP_VELK_FM_SearchNextFreq,
      Put<FM_FreqRange>("cmd.m_rFreqRange"), Get<FM_ValidFreq>("result.m_rValidFreq"));
  Row({"SP_VELK_FM_SearchPrevFreq", 8}, SP_VELK_FM_SearchPrevFreq,
      Put<FM_FreqRange>("cmd.m_rFreqRange"), Get<FM_ValidFreq>("result.m_rValidFreq"));
  Row({"SP_VELK_FM_ReadByte", 9}, SP_VELK_FM_ReadByte, Put<FM_ReadAddr>("cmd.m_rReadAddr"),
      Get<FM_ReadByte>("result.m_rReadByte"));
  Row({"SP_VELK_FM_WriteByte", 10}, SP_VELK_FM_WriteByte, Put<FM_WriteByte>("cmd.m_rWriteByte"));
  Row({"SP_VELK_FM_SetSoftMute", 11}, SP_VELK_FM_SetSoftMute,
      Put<FM_SoftMuteOnOff>("cmd.m_rSoftMuteOnOff"));
  Row({"SP_VELK_FM_SelectSoftMuteStage", 12}, SP_VELK_FM_SelectSoftMuteStage,
      Put<FM_Stage>("cmd.m_rStage"));
  Row({"SP_VELK_FM_SelectSBlendStage", 13}, SP_VELK_FM_SelectSBlendStage,
      Put<FM_Stage>("cmd.m_rStage"));
  Row({"SP_VELK_FM_SetRssiThreold", 14}, SP_VELK_FM_SetRssiThreold,
      Put<FM_RssiThreshold>("cmd.m_rRssiThreshold"));
  Row({"SP_VELK_FM_SetIfCntDelta", 15}, SP_VELK_FM_SetIfCntDelta,
      Put<FM_IfCntDelta>("cmd.m_rIfCntDelta"));
  Row({"SP_VELK_FM_GetHighOrLowSide", 16}, SP_VELK_FM_GetHighOrLowSide,
      Put<FM_CurFreq>("cmd.m_rCurFreq"), Get<FM_HighOrLow>("result.m_rHLSide"));
  Row({"SP_VELK_FM_GetStereoOrMono", 17}, SP_VELK_FM_GetStereoOrMono,
      Get<FM_StereoMono>("result.m_rStereoMono"));
  Row({"SP_VELK_FM_SetVolume", 18, kNoSupportRow}, SP_VELK_FM_SetVolume,
      Put<FM_VolumeSetting>("cmd.m_rVolumeSetting"));
  Row({"SP_VELK_FM_SetRDS", 20, kNoSupportRow}, SP_VELK_FM_SetRDS, Put<FM_SetRDS>("cmd.m_rSetRDS"));
  Row({"SP_VELK_FM_GetRXFilterBW", 21, kNoSupportRow}, SP_VELK_FM_GetRXFilterBW,
      Get<FM_RXFilterBW>("result.m_rRXFilterBW"));
  Row({"SP_VELK_FM_GetPAMDLevel", 22, kNoSupportRow}, SP_VELK_FM_GetPAMDLevel,
      Put<FM_CurFreq>("cmd.m_rCurFreq"), Get<FM_PAMDLevel>("result.m_rPAMDLevel"));
  Row({"SP_VELK_FM_GetMR", 23, kNoSupportRow}, SP_VELK_FM_GetMR, Get<FM_MR>("result.m_rMR"));
  Row({"SP_VELK_FM_SetDecodeMode", 24, kNoSupportRow}, SP_VELK_FM_SetDecodeMode,
      Put<FM_DecodeMode>("cmd.m_rDecodeMode"));
  Row({"SP_VELK_FM_SetHCC", 25, kNoSupportRow}, SP_VELK_FM_SetHCC, Put<FM_HCC>("cmd.m_rHCC"));
  Row({"SP_VELK_FM_SetPAMDThreshold", 26, kNoSupportRow}, SP_VELK_FM_SetPAMDThreshold,
      Put<FM_PAMDThreshold>("cmd.m_rPAMDThreshold"));
  Row({"SP_VELK_FM_DROV_SetSoftmute", 27, kNoSupportRow}, SP_VELK_FM_DROV_SetSoftmute,
      Put<FM_SoftmuteEnable>("cmd.m_rSoftmuteEnable"));
  Row({"SP_VELK_FM_SetDeemphasisLevel", 28, kNoSupportRow}, SP_VELK_FM_SetDeemphasisLevel,
      Put<FM_DeemphasisLevel>("cmd.m_rDeemphasisLevel"));
  Row({"SP_VELK_FM_SetHLSide", 29, kNoSupportRow}, SP_VELK_FM_SetHLSide,
      Put<FM_HLSide>("cmd.m_rHLSide"));
  Row({"SP_VELK_FM_SetDemodBW", 30, kNoSupportRow}, SP_VELK_FM_SetDemodBW,
      Put<FM_DemodBandwidth>("cmd.m_rDemodBandwidth"));
  Row({"SP_VELK_FM_SetDynamicLimiter", 31, kNoSupportRow}, SP_VELK_FM_SetDynamicLimiter,
      Put<FM_DynamicLimiter>("cmd.m_rDynamicLimiter"));
  Row({"SP_VELK_FM_SetSoftmuteRate", 32, kNoSupportRow}, SP_VELK_FM_SetSoftmuteRate,
      Put<FM_SoftmuteRate>("cmd.m_rSoftmuteRate"));
  Row({"SP_VELK_FM_GetGoodBlockCounter", 41, kNoSupportRow}, SP_VELK_FM_GetGoodBlockCounter,
      Get<FM_RDSGoodBlockCounter>("result.m_rRDSGoodBlockCounter"));
  Row({"SP_VELK_FM_GetBadBlockCounter", 42, kNoSupportRow}, SP_VELK_FM_GetBadBlockCounter,
      Get<FM_RDSBadBlockCounter>("result.m_rRDSBadBlockCounter"));
  Row({"SP_VELK_FM_ResetBlockCounter", 43, kNoSupportRow}, SP_VELK_FM_ResetBlockCounter);
  Row({"SP_VELK_FM_ResetGroupCounter", 45, kNoSupportRow}, SP_VELK_FM_ResetGroupCounter);
  Row({"SP_VELK_FM_HWSeek", 46, kNoSupportRow}, SP_VELK_FM_HWSeek,
      Put<FM_HWSeekReq>("cmd.m_rHWSeek"), Get<FM_HWSeekCnf>("result.m_rHWSeek"));
  Row({"SP_VELK_FM_HWSearch_Stop", 47, kNoSupportRow}, SP_VELK_FM_HWSearch_Stop);
  Row({"SP_VELK_FM_SetStereoBlend", 48, kNoSupportRow}, SP_VELK_FM_SetStereoBlend,
      Put<FM_StereoBlendControl>("cmd.m_rStereoBlendControl"));
  Row({"SP_VELK_FM_TXPowerOn", 51, kNoSupportRow}, SP_VELK_FM_TXPowerOn);
  Row({"SP_VELK_FM_TxSetFreq", 52, kNoSupportRow}, SP_VELK_FM_TxSetFreq,
      Put<FM_CurFreq>("cmd.m_rCurFreq"));
  Row({"SP_VELK_FM_AudioTest", 59}, SP_VELK_FM_AudioTest);
  Row({"SP_VELK_FM_AutoScan", 19}, SP_VELK_FM_AutoScan,
      GetPeer<FM_AutoScan_CNF_T>("FM_AutoScan_CNF_T"));
  Row({"SP_VELK_FM_GetRDSGroupCounter", 44, kNoSupportRow}, SP_VELK_FM_GetRDSGroupCounter,
      GetPeerBytes<FM_RDSGroupCounter>());
  Row({"SP_VELK_FM_GetRDSBlerRatio", 50, kNoSupportRow}, SP_VELK_FM_GetRDSBlerRatio,
      GetPeerBytes<uint16_t>());
  Row(
      {"SP_VELK_FM_SetRDSTX", 53, kNoSupportRow},
      [](unsigned ms, auto req) { return SP_VELK_FM_SetRDSTX(ms, *req); },
      Put<FM_RDS_TX_REQ_T>("cmd.m_rRSATxReq"));

  const int32_t antenna = -5;
  EXPECT_EQ(SP_VELK_FM_SetTxAudioPath(kLong, -3), VELK_SUCCESS);
  EXPECT_EQ(SP_VELK_FM_SetTxAudioFreq(kLong, -4), VELK_SUCCESS);
  EXPECT_EQ(SP_VELK_FM_SetAntenna(kLong, &antenna), VELK_SUCCESS);
  EXPECT_EQ(Sent(AP_FT_FM_REQ, kAudioPath).Get("cmd.m_rAudioPathCtrl.m_audioPath"), -3);
  EXPECT_EQ(Sent(AP_FT_FM_REQ, kAudioFrequency).Get("cmd.m_rAudioFreqCtrl.m_audioFreq"), -4);
  EXPECT_EQ(Sent(AP_FT_FM_REQ, kAntenna).Get("cmd.m_rAntenna.ana"), -5);

  uint32_t capacitors, step;
  On(AP_FT_FM_REQ, AP_FT_FM_OP_GET_CAPARRY).Set("result.m_rCapArray.m_uCapArray", 70001);
  On(AP_FT_FM_REQ, kStepMode).Set("result.m_rStepMode.m_i4Step", -2);
  EXPECT_EQ(SP_VELK_FM_GetCapArray(kLong, &capacitors), VELK_SUCCESS);
  EXPECT_EQ(SP_VELK_FM_GetStepMode(kLong, &step), VELK_SUCCESS);
  EXPECT_EQ(capacitors, 70001u);
  EXPECT_EQ(step, 0xFFFFFFFE);
}

TEST_F(FmTest, SendsNothingForItsStatus) {
  EXPECT_EQ(SP_VELK_FM_GetStatus_r(32, 1, 2, 3), VELK_SUCCESS);
  EXPECT_EQ(SP_VELK_FM_SetStatus(1, 2, {}), VELK_SUCCESS);
  EXPECT_TRUE(phone_.Requests().empty());
}

TEST_F(FmTest, JudgesTheDriverAndTheLengthOfData) {
  FM_ChipId id{7};
  uint32_t step = 7;
  On(AP_FT_FM_REQ).Set("drv_status", 3);
  EXPECT_EQ(SP_VELK_FM_GetChipId(kLong, &id), VELK_FAILED);
  EXPECT_EQ(SP_VELK_FM_GetStepMode(kLong, &step), VELK_FAILED);
  EXPECT_EQ(id.m_ucChipId, 7);
  EXPECT_EQ(step, 0u);
  const FM_SetRDS on{1};
  EXPECT_EQ(SP_VELK_FM_SetRDS(kLong, &on), VELK_FAILED);
  EXPECT_EQ(SP_VELK_FM_GetTP(kLong, &step), VELK_FAILED);

  uint16_t ratio = 7;
  On(AP_FT_FM_REQ, AP_FT_FM_OP_GET_RDS_BLER).Peer("four");
  EXPECT_EQ(SP_VELK_FM_GetRDSBlerRatio(kLong, &ratio), VELK_FAILED);
  EXPECT_EQ(ratio, 7);

  FM_RDSLogData log{};
  On(AP_FT_FM_REQ, kRdsLog).Peer(std::string(1500, 'a')).Then().Peer(std::string(1501, 'b'));
  EXPECT_EQ(SP_VELK_FM_GetRDSLogData(kLong, &log), VELK_SUCCESS);
  EXPECT_EQ(log.length, 1500u);
  EXPECT_EQ(SP_VELK_FM_GetRDSLogData(kLong, &log), VELK_FAILED);
  EXPECT_EQ(log.data[1499], 'a');

  FM_AutoScan_CNF_T scan{{1}};
  On(AP_FT_FM_REQ, AP_FT_FM_OP_FM_AUTOSCAN).CutPeer(0);
  EXPECT_EQ(SP_VELK_FM_AutoScan(kLong, &scan), VELK_SUCCESS);
  EXPECT_EQ(scan.m_u2Bitmap[0], 0);
}

TEST_F(FmTest, TellsTheTraceWhatASearchHasFound) {
  RecordedTrace trace;
  FM_ValidFreq found;
  for (const FM_FreqRange range : {FM_FreqRange{900, 1080}, {1020, 1080}, {1080, 900}}) {
    EXPECT_EQ(SP_VELK_FM_SearchNextFreq(kLong, &range, &found), VELK_SUCCESS);
  }
  trace.Expect({"find valid freq: 1017 !", "can not find valid freq between: (1020, 1080)!",
                "Freq Settings Wrong: (1080, 900)!"});
}

TEST_F(FmTest, SendsTheRdsQuestionsWhoseAnswersAreEvents) {
  uint32_t item, cnf = 7;
  const struct {
    decltype(&SP_VELK_FM_GetPI) function;
    uint32_t code, item;
  } with_item[] = {{SP_VELK_FM_GetPI, 33, 1},
                   {SP_VELK_FM_GetPTY, 34, 2},
                   {SP_VELK_FM_GetPS, 36, 3},
                   {SP_VELK_FM_GetAF, 37, 8},
                   {SP_VELK_FM_GetRT, 40, 6}};
  for (const auto& row : with_item) {
    EXPECT_EQ(row.function(kLong, nullptr, &cnf), VELK_INVALID_ARGUMENTS);
    EXPECT_EQ(row.function(kLong, &item, &cnf), VELK_NOT_IMPLEMENTED);
    EXPECT_EQ(phone_.Requests().back().Code(), row.code);
    EXPECT_EQ(item, row.item);
  }
  for (const auto& [function, code] :
       {std::pair{&SP_VELK_FM_GetTP, 35u}, {SP_VELK_FM_GetTA, 38}, {SP_VELK_FM_GetMS, 39}}) {
    EXPECT_EQ(function(kLong, &cnf), VELK_NOT_IMPLEMENTED);
    EXPECT_EQ(phone_.Requests().back().Code(), code);
  }
  EXPECT_EQ(cnf, 7u);
}

TEST_F(FmThreads, DeliversRdsEventsByTheirTypes) {
  SP_VELK_FM_RegisterRDSInfoUpdateCallback([](const FM_RDS_Info_CNF_T* info, int16_t, void* type) {
    g_heard.Add(sys::Format("%u %.64s", *static_cast<uint32_t*>(type), info->m_buffer));
  });
  SP_VELK_FM_RegisterRDSStatusUpdateCallback([](const FM_RDS_Status_CNF_T* status, int16_t, void*) {
    g_heard.Add(sys::Format("flag %u %.64s", status->m_eFlag, status->m_buffer));
  });
  const FM_SetRDS on{1};
  {
    simulator::Script script = On(AP_FT_FM_REQ, AP_FT_FM_OP_SET_RDS);
    const auto info = [&](int type) -> auto& {
      return script.Peer("FM_RDS_CNF_T",
                         {{"eventtype", type}, {"m_rRDS.m_rRDSInfo.m_buffer", "text"}});
    };
    for (const int type : {4, 3, 0, 4096}) info(type).Also();
    info(8).CutPeer(40).Also();
    info(16).Set("status", 1).Also();
    script
        .Peer("FM_RDS_CNF_T", {{"eventtype", 1},
                               {"m_rRDS.m_rRDSStatus.m_eFlag", 5},
                               {"m_rRDS.m_rRDSStatus.m_buffer", "on"}})
        .Also();
    info(2048);
  }
  EXPECT_EQ(SP_VELK_FM_SetRDS(kLong, &on), VELK_SUCCESS);
  EXPECT_EQ(g_heard.Await(3), (Texts{"4 text", "flag 5 on", "2048 text"}));

  EXPECT_EQ(SP_VELK_FM_RemoveRDSStatusUpdateCallback(), VELK_SUCCESS);
  EXPECT_EQ(SP_VELK_FM_SetRDS(kLong, &on), VELK_SUCCESS);
  EXPECT_EQ(g_heard.Await(2), (Texts{"4 text", "2048 text"}));

  EXPECT_EQ(SP_VELK_FM_RemoveRDSInfoUpdateCallback(), VELK_SUCCESS);
  EXPECT_EQ(SP_VELK_FM_SetRDS(kLong, &on), VELK_SUCCESS);
  EXPECT_EQ(g_heard.Await(0), Texts{}) << "the first event has come during the call";
}

}  // namespace
