// The commands of the GSM radio that are a record or a number each way.
#include <gtest/gtest.h>

#include <algorithm>
#include <cstring>

#include "messages/modem/codes/rf_gsm.h"
#include "support/radio_test.h"
#include "support/recorded_trace.h"
#include "velk/rf_gsm.h"

namespace {

// Calls the exported functions against a simulated phone and checks both directions: what went out
// in the request, and what the caller gets from the answer. Calls with records go through the
// sweeps of the base class, which take a command, the call itself and the paths where the record
// lies in the message. Calls with one number go through Sent and Tells, where the test states the
// expected number itself. Answers are prepared with On before the call. Requests pile up in phone_
// until they are forgotten, so a check that depends on the newest one, or on there being none, has
// to clear them at the right moment.
class GsmCommandsTest : public RadioTest {
 protected:
  GsmCommandsTest() : RadioTest(kGsm) {}

  // The last request has that code, and the number at the path if there is one.
  void Sent(const Command& command, VELK_RESULT result, std::int64_t number = 0) {
    // The call under test has already run by now, since its result is an argument; this body only
    // looks at what it left behind.
    SCOPED_TRACE(command.function);
    EXPECT_EQ(result, VELK_SUCCESS);
    const simulator::Message request = WaitForRequest(command.code);
    // Forgetting comes after the request is copied out, so that the next Sent with the same code,
    // such as VELK_Rf_Stop and VELK_Rf_Stop_Ex with 7, cannot be satisfied by this one.
    phone_.ForgetRequests();
    sweep_.ExpectSupportRow(command);
    // With an empty path the check ends at the result, the code and the support row.
    if (command.sent.empty()) return;
    EXPECT_EQ(request.Get(command.sent), number);
  }

  // An answer without the number is no success.
  template <class Number, class Call>
  void Tells(const Command& command, Call call, std::int64_t sent = 0) {
    // 123 fits the narrowest type used with this helper, std::int8_t, whose largest value is 127,
    // so one number serves for all of them.
    On(command.code).Set(command.answered, 123);
    Number told = 0;
    Sent(command, call(&told), sent);
    EXPECT_EQ(told, 123) << command.function;
    // The same call now meets an answer cut short. Only its result is checked, so a call may leave
    // anything in told.
    On(command.code).CutMessage(12);
    EXPECT_EQ(call(&told), VELK_FAILED) << command.function;
    // The failed call sent a request too, which would otherwise be left for the next check.
    phone_.ForgetRequests();
  }
};

TEST_F(GsmCommandsTest, CarriesTheRecordsOfReceiverAndCrystal) {
  // One expectation serves three calls: VELK_Rf_IfPm sends its request under param.m_IfPm, but its
  // answer is read from param.pm like that of the other two. iqOffsetValid is left out of the
  // comparison. A lambda builds it afresh for each sweep.
  const auto pm = [] { return Get<RfPm_Cnf>("param.pm").Without("iqOffsetValid"); };
  sweep_(
      {"VELK_Rf_PmEx", 0}, [](auto req, auto cnf) { return VELK_Rf_PmEx(kLong, req, cnf); },
      Put<RfPm_Req>("param.pm"), pm());
  sweep_(
      {"VELK_Rf_IfPm", 66}, [](auto req, auto cnf) { return VELK_Rf_IfPm(kLong, req, cnf); },
      Put<RfIfPm_Req>("param.m_IfPm"), pm());
  sweep_(
      {"VELK_Rf_Sawless_Pm", 98},
      [](auto req, auto cnf) { return VELK_Rf_Sawless_Pm(kLong, req, cnf); },
      Put<RfPm_Req>("param.pm"), pm());
  // The V5 pair repeats this pattern: two request paths, one answer path.
  const auto pm_v5 = [] { return Get<RfPm_V5_Cnf>("param.pm_v5").Without("iqOffsetValid"); };
  sweep_(
      {"VELK_Rf_Pm_V5", 119, kNoSupportRow},
      [](auto req, auto cnf) { return VELK_Rf_Pm_V5(kLong, req, cnf); },
      Put<RfPm_V5_Req>("param.pm_v5"), pm_v5());
  sweep_(
      {"VELK_Rf_IfPm_V5", 120, kNoSupportRow},
      [](auto req, auto cnf) { return VELK_Rf_IfPm_V5(kLong, req, cnf); },
      Put<RfIfPm_V5_Req>("param.m_IfPm_v5"), pm_v5());
  Sends<RfCnRx_Req>({"VELK_Rf_CONTINUE_RX_Ex", 3, "param.contRx", "", kNoSupportRow},
                    [](auto req) { return VELK_Rf_CONTINUE_RX_Ex(kLong, req); });
  Sends<RfCnRx_V5_Req>({"VELK_Rf_CONTINUE_RX_V5", 121, "param.contRxV5", "", kNoSupportRow},
                       [](auto req) { return VELK_Rf_CONTINUE_RX_V5(kLong, req); });
  Exchanges<RfRxGainCalculate_V5_Req, RfRxGainCalculate_V5_Cnf>(
      {"VELK_Rf_RX_Gain_Calculate_V5", 126, "param.rx_gain_calculate_req",
       "param.rx_gain_calculate_cnf", kNoSupportRow},
      [](auto req, auto cnf) { return VELK_Rf_RX_Gain_Calculate_V5(kLong, req, cnf); });
  // Request and answer lie at the same path but are different types, so the direction decides how
  // param.afc is read.
  Exchanges<RfAfc_Req, RfAfc_Cnf>(
      {"VELK_Rf_AFC_Ex", 1, "param.afc", "param.afc", kNoSupportRow},
      [](auto req, auto cnf) { return VELK_Rf_AFC_Ex(kLong, req, cnf); });
  Sends<RfSetAfcDacValue_Req>(
      {"VELK_Rf_SetAfcDacValue_Ex", 10, "param.setAfcDacValue", "", kNoSupportRow},
      [](auto req) { return VELK_Rf_SetAfcDacValue_Ex(kLong, req); });
  Gets<RfGetAfcDacValueAtRTXOffsetCal>(
      {"VELK_Rf_GetAfcDacValueAtRTXOffsetCal", 30, "", "param.GetAfcDacValueAtRTXOffsetCal"},
      [](auto cnf) { return VELK_Rf_GetAfcDacValueAtRTXOffsetCal(kLong, cnf); });
  Sends<RF_SET_AFC_DAC_OFFSET_REQ_T>(
      {"VELK_Rf_SetAFCDacTRxOffset", 41, "param.set_afc_offset_req"},
      [](auto req) { return VELK_Rf_SetAFCDacTRxOffset(kLong, req); });
  Gets<RF_GET_AFC_DAC_OFFSET_CNF_T>(
      {"VELK_Rf_GetAFCDacTRxOffset", 40, "", "param.afc_result"},
      [](auto cnf) { return VELK_Rf_GetAFCDacTRxOffset(kLong, cnf); });
  Gets<RfMsCapability_S>({"VELK_Rf_QueryMSCapability", 15, "", "param.ms_capability"},
                         [](auto cnf) { return VELK_Rf_QueryMSCapability(kLong, cnf); });
  Gets<RfMsCapabilityEx_S>({"VELK_Rf_QueryMSCapabilityEx", 29, "", "param.ms_capability_ex"},
                           [](auto cnf) { return VELK_Rf_QueryMSCapabilityEx(kLong, cnf); });
  // VELK_Rf_QueryMSCapabilityEx2 is answered at the same path as VELK_Rf_QueryMSCapabilityEx. Only
  // the code, 36 instead of 29, and the type of the caller's record differ.
  Gets<RfMsCapabilityEx2_S>({"VELK_Rf_QueryMSCapabilityEx2", 36, "", "param.ms_capability_ex"},
                            [](auto cnf) { return VELK_Rf_QueryMSCapabilityEx2(kLong, cnf); });
  Gets<RFMod_ID>({"VELK_Rf_GetRFID", 20, "", "param.rfid"},
                 [](auto cnf) { return VELK_Rf_GetRFID(kLong, cnf); });
  // The status is pinned to 0 because the call judges the answer by it: AnswersEachByItsOwnVerdict
  // shows that -2 makes the same call fail, so an arbitrary swept number could not go with
  // success.
  sweep_(
      {"VELK_Rf_GetTemperatureInfo", 91},
      [](auto cnf) { return VELK_Rf_GetTemperatureInfo(kLong, cnf); },
      Get<VELK_Rf_TemperatureInfo_T>("param.rfTemperatureInfo").With([](auto& cnf) {
        cnf.status = 0;
      }));
  // A path without "param." names a structure in the peer data that follows the message, not a
  // member of the message.
  Gets<RfTestResultCalInfoAllBandV5>(
      {"VELK_Rf_GetCalInfoV5", 113, "", "RfTestResultCalInfoAllBandV5"},
      [](auto cnf) { return VELK_Rf_GetCalInfoV5(kLong, cnf); });
}

TEST_F(GsmCommandsTest, CarriesTheRecordsOfTheTransmitter) {
  // The burst type is pinned to a named enumerator, while the other fields are left to the sweep.
  const auto burst = [] {
    return Put<RfNbtx_Req>("param.nbTx").With([](auto& req) {
      req.burstTypeNB = NB_TX_RANDOM_WITH_TSC;
    });
  };
  // The older form takes three further arguments and no timeout, the Ex form takes a timeout. Both
  // send code 2 with the same record, so they share burst(), and the support row is expected under
  // the first name only.
  sweep_(
      {"VELK_Rf_NB_TX", 2}, [](auto req) { return VELK_Rf_NB_TX(req, nullptr, nullptr, nullptr); },
      burst());
  // The sweep returns a message, so one more field can be checked: bitmask has to be 1.
  EXPECT_EQ(sweep_(
                {"VELK_Rf_NB_TX_Ex", 2, kNoSupportRow},
                [](auto req) { return VELK_Rf_NB_TX_Ex(kLong, req); }, burst())
                .Get("param.nbTx.bitmask"),
            1);
  // The four slots get the schemes 3, 4, 5 and 6. They differ so that a slot copied to the wrong
  // place shows. The values are chosen, not swept, because the call examines them:
  // SendsNothingForBadArguments has a mix of CS and MCS schemes refused.
  const auto slots = [] {
    return Put<RfMultiSlotTX_Req>("param.msTx").With([](auto& req) {
      for (int i = 0; i < 4; ++i) req.cs[i] = CodingScheme{3 + i};
    });
  };
  std::uint16_t temperature = 0;
  sweep_(
      {"VELK_Rf_MultiSlot_TX", 8},
      [](auto req) { return VELK_Rf_MultiSlot_TX(req, nullptr, nullptr, nullptr); }, slots());
  sweep_(
      {"VELK_Rf_MultiSlot_TX_Ex1", 8, kNoSupportRow},
      [](auto req) { return VELK_Rf_MultiSlot_TX_Ex1(kLong, req); }, slots());
  sweep_(
      {"VELK_Rf_MultiSlot_TX_Ex_AuxADCRead", 86},
      [&](auto req) { return VELK_Rf_MultiSlot_TX_Ex_AuxADCRead(kLong, req, &temperature); },
      slots());
  // The temperature comes from the simulator's own answer, as nothing was set up for it here. It
  // starts at 0, so 25 proves that the call wrote through the extra pointer.
  EXPECT_EQ(temperature, 25);
  // This record carries its own pattern beside the schemes, here 12 to 15, so both have to be
  // pinned.
  sweep_(
      {"VELK_Rf_MultiSlot_TX_Ex", 18}, [](auto req) { return VELK_Rf_MultiSlot_TX_Ex(kLong, req); },
      Put<Rf_MultiSlotTXEx_Req>("param.msTxEx").With([](auto& req) {
        for (int i = 0; i < 4; ++i) req.cs[i] = CodingScheme{12 + i};
        req.pattern = NB_TX_FIXED_OE_PATTERN_WITH_TSC;
      }));
  sweep_(
      {"VELK_Rf_GainRf_TX", 87}, [](auto req) { return VELK_Rf_GainRf_TX(kLong, req); },
      Put<RfGainRfTx_Req>("param.gainRfTx").With([](auto& req) {
        req.cs = CodingSchemeMCS1;
        req.pattern = NB_TX_PATTERN_WITHOUT_TSC;
      }));
  // Generic in its parameter, because the records of the continuous transmission are three
  // different types that share the member pattern.
  const auto random = [](auto& req) { req.pattern = CONT_TX_PSEUDO_RANDOM; };
  sweep_(
      {"VELK_Rf_CONTINUE_TX", 4},
      [](auto req) { return VELK_Rf_CONTINUE_TX(req, nullptr, nullptr, nullptr); },
      Put<RfCnTx_Req>("param.contTx").With(random));
  sweep_(
      {"VELK_Rf_CONTINUE_TX_Ex1", 4, kNoSupportRow},
      [](auto req) { return VELK_Rf_CONTINUE_TX_Ex1(kLong, req); },
      Put<RfCnTx_Req>("param.contTx").With(random));
  sweep_(
      {"VELK_Rf_CONTINUE_TX_Ex", 24}, [](auto req) { return VELK_Rf_CONTINUE_TX_Ex(kLong, req); },
      Put<RfCnTxEx_Req>("param.contTxEx").With(random));
  sweep_(
      {"VELK_Rf_CONTINUE_TX_Ex2", 28}, [](auto req) { return VELK_Rf_CONTINUE_TX_Ex2(kLong, req); },
      Put<RfCnTxEx2_Req>("param.contTxEx2").With(random));

  Sends<RfSetBBTXCfg_Req>({"VELK_Rf_SetBBTXCfg", 5, "param.setBBTXCfg"}, [](auto req) {
    return VELK_Rf_SetBBTXCfg(req, nullptr, nullptr, nullptr);
  });
  Sends<RfSetBBTXCfg_Req>({"VELK_Rf_SetBBTXCfg_Ex", 5, "param.setBBTXCfg", "", kNoSupportRow},
                          [](auto req) { return VELK_Rf_SetBBTXCfg_Ex(kLong, req); });
  // The request is written at param.BBTxCfg2, but the answer wraps the same record one level
  // deeper, in bbtx_cfg. Next to it the answer has an ok flag, which AnswersEachByItsOwnVerdict
  // sets to 0 to make the matching get fail.
  Exchanges<RfBBTXCfg2, RfBBTXCfg2>(
      {"VELK_Rf_SetBBTxCfg2", 11, "param.BBTxCfg2", "param.BBTxCfg2.bbtx_cfg"},
      [](auto req, auto cnf) { return VELK_Rf_SetBBTxCfg2(kLong, req, cnf); });
  Exchanges<RfBBTXCfg3, RfBBTXCfg3>(
      {"VELK_Rf_SetBBTxCfg3", 25, "param.BBTxCfg3", "param.BBTxCfg3.bbtx_cfg"},
      [](auto req, auto cnf) { return VELK_Rf_SetBBTxCfg3(kLong, req, cnf); });
  Exchanges<RfBBTXCfg4, RfBBTXCfg4>(
      {"VELK_Rf_SetBBTxCfg4", 31, "param.BBTxCfg4", "param.BBTxCfg4.bbtx_cfg"},
      [](auto req, auto cnf) { return VELK_Rf_SetBBTxCfg4(kLong, req, cnf); });
  // Versions 5 and 6 reuse the record and the path of version 4. Nothing but the code tells them
  // apart: 31, 33 and 42.
  Exchanges<RfBBTXCfg4, RfBBTXCfg4>(
      {"VELK_Rf_SetBBTxCfg5", 33, "param.BBTxCfg4", "param.BBTxCfg4.bbtx_cfg"},
      [](auto req, auto cnf) { return VELK_Rf_SetBBTxCfg5(kLong, req, cnf); });
  // The pointer for the answer is null here, so this call is swept as one that only sends.
  Sends<RfBBTXCfg4>({"VELK_Rf_SetBBTxCfg6", 42, "param.BBTxCfg4"},
                    [](auto req) { return VELK_Rf_SetBBTxCfg6(kLong, req, nullptr); });
  // Each get has the code right after its set: 11 and 12, 25 and 26, 31 and 32, 33 and 34, 42 and
  // 43. A mix-up of neighbours would therefore reach a real command, and the codes are spelled out
  // here to catch that.
  Gets<RfBBTXCfg2>({"VELK_Rf_GetBBTxCfg2", 12, "", "param.BBTxCfg2.bbtx_cfg"},
                   [](auto cnf) { return VELK_Rf_GetBBTxCfg2(kLong, cnf); });
  Gets<RfBBTXCfg3>({"VELK_Rf_GetBBTxCfg3", 26, "", "param.BBTxCfg3.bbtx_cfg"},
                   [](auto cnf) { return VELK_Rf_GetBBTxCfg3(kLong, cnf); });
  Gets<RfBBTXCfg4>({"VELK_Rf_GetBBTxCfg4", 32, "", "param.BBTxCfg4.bbtx_cfg"},
                   [](auto cnf) { return VELK_Rf_GetBBTxCfg4(kLong, cnf); });
  Gets<RfBBTXCfg4>({"VELK_Rf_GetBBTxCfg5", 34, "", "param.BBTxCfg4.bbtx_cfg"},
                   [](auto cnf) { return VELK_Rf_GetBBTxCfg5(kLong, cnf); });
  Gets<RfBBTXCfg4>({"VELK_Rf_GetBBTxCfg6", 43, "", "param.BBTxCfg4.bbtx_cfg"},
                   [](auto cnf) { return VELK_Rf_GetBBTxCfg6(kLong, cnf); });

  Sends<RfSetRampApcLevel_Req>(
      {"VELK_Rf_SetRampApcLevel", 9, "param.setRampApcLevel"},
      [](auto req) { return VELK_Rf_SetRampApcLevel(req, nullptr, nullptr, nullptr); });
  Sends<RfSetRampApcLevel_Req>(
      {"VELK_Rf_SetRampApcLevel_Ex", 9, "param.setRampApcLevel", "", kNoSupportRow},
      [](auto req) { return VELK_Rf_SetRampApcLevel_Ex(kLong, req); });
  // The EPSK form sends the same record at the same path as VELK_Rf_SetRampApcLevel, so code 19
  // instead of 9 is the only difference on the wire.
  Sends<RfSetRampApcLevel_Req>({"VELK_Rf_EPSK_SetRampApcLevel", 19, "param.setRampApcLevel"},
                               [](auto req) { return VELK_Rf_EPSK_SetRampApcLevel(kLong, req); });
  Sends<RfSetTxOctPaCoef_Req>(
      {"VELK_Rf_EPSK_SetTxPaOctLevData_Ex", 78, "param.setTxOctPaCoef"},
      [](auto req) { return VELK_Rf_EPSK_SetTxPaOctLevData_Ex(kLong, req); });
  // GMSK and EPSK share record and path here too; 56 and 57 select the modulation.
  Sends<RfPowerRollback_Req>({"VELK_Rf_SetTXPowerRollbackGMSK", 56, "param.PowerRollbackTable"},
                             [](auto req) { return VELK_Rf_SetTXPowerRollbackGMSK(kLong, req); });
  Sends<RfPowerRollback_Req>({"VELK_Rf_SetTXPowerRollbackEPSK", 57, "param.PowerRollbackTable"},
                             [](auto req) { return VELK_Rf_SetTXPowerRollbackEPSK(kLong, req); });
  // One record type goes both ways: it is the request of the set and the answer of the get, in the
  // peer data each time.
  Sends<RfTestCmdGetGmskWantedPowerV8>(
      {"VELK_Rf_SetGmskWantedTxPowerV8", 132, "RfTestCmdGetGmskWantedPowerV8"},
      [](auto req) { return VELK_Rf_SetGmskWantedTxPowerV8(kLong, req); });
  Gets<RfTestCmdGetGmskWantedPowerV8>(
      {"VELK_Rf_GetGmskWantedTxPowerV8", 133, "", "RfTestCmdGetGmskWantedPowerV8"},
      [](auto cnf) { return VELK_Rf_GetGmskWantedTxPowerV8(kLong, cnf); });
  Exchanges<RfGetTpo_Req, RfGetTpo_Cnf>(
      {"VELK_Rf_GetTpoValue", 111, "param.getTpo", "param.getTpo"},
      [](auto req, auto cnf) { return VELK_Rf_GetTpoValue(kLong, req, cnf); });
  // The request type is the one of the older call, but it goes to param.getTpoV5, and the answer
  // has a type of its own.
  Exchanges<RfGetTpo_Req, RfGetTpo_V5_Cnf>(
      {"VELK_Rf_GetTpoValueV5", 128, "param.getTpoV5", "param.getTpoV5", kNoSupportRow},
      [](auto req, auto cnf) { return VELK_Rf_GetTpoValueV5(kLong, req, cnf); });
  Sends<RfSetTpo_Req>({"VELK_Rf_SetTpoValue", 112, "param.setTpo"},
                      [](auto req) { return VELK_Rf_SetTpoValue(kLong, req); });
  Sends<RfSetTpo_V5_Req>({"VELK_Rf_SetTpoValueV5", 129, "param.setTpoV5", "", kNoSupportRow},
                         [](auto req) { return VELK_Rf_SetTpoValueV5(kLong, req); });
  // Both detector tables arrive as peer data. An answer that reports success but brings no such
  // data counts as a failure, which AnswersEachByItsOwnVerdict checks for the GMSK call.
  Gets<RfTestResultTXPCAllPD>(
      {"VELK_Rf_GetTXPCDetectorValueGMSK", 69, "", "RfTestResultTXPCAllPD"},
      [](auto cnf) { return VELK_Rf_GetTXPCDetectorValueGMSK(kLong, cnf); });
  Gets<RfTestResultTXPCAllPD>(
      {"VELK_Rf_GetTXPCDetectorValueEPSK", 70, "", "RfTestResultTXPCAllPD"},
      [](auto cnf) { return VELK_Rf_GetTXPCDetectorValueEPSK(kLong, cnf); });
  Sends<RfTxpcResetPdData_Req>({"VELK_Rf_TXPC_CL_ResetPdData", 79, "param.resetTxPcPdData"},
                               [](auto req) { return VELK_Rf_TXPC_CL_ResetPdData(kLong, req); });
}

TEST_F(GsmCommandsTest, CarriesTheRecordsOfTheFinalTest) {
  // is_EPSK_tx has to be 1 here, because the flag does not travel as an arbitrary number: the end
  // of this test passes 2 and finds 0 in the request. Band and scheme are set to named values as
  // well. The parameter is generic to fit both the old and the V5 record.
  const auto named = [](auto& req) {
    req.band = FrequencyBand1900;
    req.is_EPSK_tx = 1;
    req.epsk_cs = CodingSchemeMCS5;
  };
  sweep_(
      {"VELK_Rf_NSFT_Start", 47}, [](auto req) { return VELK_Rf_NSFT_Start(kLong, req); },
      Put<RfNsft_Req>("param.NSFT_start").With(named));
  // Changing the settings reuses the record and even the path param.NSFT_start of the start
  // command; only the code is another, 46 instead of 47.
  sweep_(
      {"VELK_Rf_NSFT_ChangeSettings", 46},
      [](auto req) { return VELK_Rf_NSFT_ChangeSettings(kLong, req); },
      Put<RfNsft_Req>("param.NSFT_start").With(named));
  sweep_(
      {"VELK_Rf_NSFT_Start_V5", 122}, [](auto req) { return VELK_Rf_NSFT_Start_V5(kLong, req); },
      Put<RfNsft_V5_Req>("param.NSFT_start_V5").With(named));
  sweep_(
      {"VELK_Rf_NSFT_ChangeSettings_V5", 124},
      [](auto req) { return VELK_Rf_NSFT_ChangeSettings_V5(kLong, req); },
      Put<RfNsft_V5_Req>("param.NSFT_start_V5").With(named));
  Sends<RfNsftChangePower_Req>({"VELK_Rf_NSFT_ChangePower", 49, "param.NSFT_change_power"},
                               [](auto req) { return VELK_Rf_NSFT_ChangePower(kLong, req); });
  sweep_(
      {"VELK_Rf_NSFT_ChangeToEPSK", 50},
      [](auto req) { return VELK_Rf_NSFT_ChangeToEPSK(kLong, req); },
      Put<RfNsftChangeToEpsk_Req>("param.NSFT_change_to_EPSK").With([](auto& req) {
        req.epsk_cs = CodingSchemeMCS6;
      }));
  Gets<RfNsftSber_Cnf>({"VELK_Rf_NSFT_GetSBER", 62, "", "param.m_rNSFTSBER"},
                       [](auto cnf) { return VELK_Rf_NSFT_GetSBER(kLong, cnf); });

  // The sweep over VELK_Rf_NSFT_Start left requests with code 47 behind. Without this line Sent
  // could look at one of those, where the flag is 1.
  phone_.ForgetRequests();
  RfNsft_Req req{};
  // Only 1 means yes: 2 is sent as 0, neither as 2 nor as 1.
  req.is_EPSK_tx = 2;
  Sent({"VELK_Rf_NSFT_Start", 47, "param.NSFT_start.is_EPSK_tx"}, VELK_Rf_NSFT_Start(kLong, &req),
       0);
}

TEST_F(GsmCommandsTest, CarriesSingleNumbers) {
  using std::uint16_t, std::uint8_t;
  // The flag is 1 or 0 on the wire. 2 becomes 0, while 0x101, whose low byte is 1, becomes 1 in
  // the Ex form.
  Sent({"VELK_Rf_SelectFrequencyBand1900", 6, "param.selectPCS1900"},
       VELK_Rf_SelectFrequencyBand1900(2, nullptr, nullptr, nullptr), 0);
  Sent({"VELK_Rf_SelectFrequencyBand1900_Ex", 6, "param.selectPCS1900", "", kNoSupportRow},
       VELK_Rf_SelectFrequencyBand1900_Ex(kLong, 0x101), 1);
  // The caller passes no number, yet the request carries 1 in param.dummy.
  Sent({"VELK_Rf_Stop", 7, "param.dummy"}, VELK_Rf_Stop(nullptr, nullptr, nullptr), 1);
  Sent({"VELK_Rf_Stop_Ex", 7, "param.dummy", "", kNoSupportRow}, VELK_Rf_Stop_Ex(kLong), 1);
  Sent({"VELK_Rf_BBTXAutoCal", 14}, VELK_Rf_BBTXAutoCal(kLong));
  // The top bit is set on purpose. The expected number is the positive 2271560481; a detour
  // through a signed 32-bit type would give -2023406815.
  Sent({"VELK_Rf_SetRFImmediateBSI", 21, "param.SetBSI.bsi_data"},
       VELK_Rf_SetRFImmediateBSI(kLong, 0x87654321), 0x87654321);
  Sent({"VELK_Rf_QueryIfTwoApcDCOffsetSupport", 27}, VELK_Rf_QueryIfTwoApcDCOffsetSupport(kLong));
  Sent({"VELK_Rf_NSFT_Stop", 48}, VELK_Rf_NSFT_Stop(kLong));
  Sent({"VELK_Rf_PowerOn", 52}, VELK_Rf_PowerOn(kLong));
  Sent({"VELK_Rf_PowerOff", 53}, VELK_Rf_PowerOff(kLong));
  // 70000 does not fit 16 bits. If it were narrowed on the way, 4464 would arrive.
  Sent({"VELK_Rf_NSFT_ConfigSBER", 61, "param.m_u4NSFTSBERTestCount"},
       VELK_Rf_NSFT_ConfigSBER(kLong, 70000), 70000);
  Sent({"VELK_Rf_NSFT_StartRxLevel", 63}, VELK_Rf_NSFT_StartRxLevel(kLong));
  // Only the low byte travels: 0x102 arrives as 2, and 0x103 in the next call as 3.
  Sent({"VELK_Rf_SetDcxoPowerMode", 75, "param.dcxoMode"}, VELK_Rf_SetDcxoPowerMode(kLong, 0x102),
       2);
  Sent({"VELK_Rf_SetDtPathFlag", 92, "param.path_flag"}, VELK_Rf_SetDtPathFlag(kLong, 0x103), 3);
  // This setter takes its number by pointer, unlike the ones above.
  const uint8_t precision = 4;
  Sent({"VELK_Rf_SetNsftRxlevPrecision", 127, "param.rxlev_precision"},
       VELK_Rf_SetNsftRxlevPrecision(kLong, &precision), 4);
  // For these two names just the support rows are checked, without a call.
  ExpectSupportRow("VELK_Rf_OE_Pattern_Ready", 51);
  ExpectSupportRow("VELK_Rf_AFC_Type_Query_Ready", 55);

  // The address 9 goes out in one member, GetBSI.bsi_addr, and the data comes back in another, so
  // both paths are given.
  Tells<std::uint32_t>(
      {"VELK_Rf_GetRFImmediateBSI", 22, "param.GetBSI.bsi_addr", "param.GetBSI.bsi_data"},
      [](auto told) { return VELK_Rf_GetRFImmediateBSI(kLong, 9, told); }, 9);
  Tells<std::int32_t>(
      {"VELK_Rf_32kCalibration", 35, "", "param.calibration_32k.calibra_result_32k"},
      [](auto told) { return VELK_Rf_32kCalibration(kLong, told); });
  Tells<std::int8_t>({"VELK_Rf_QueryPowerState", 54, "", "param.m_i1RfPwrState_FT"},
                     [](auto told) { return VELK_Rf_QueryPowerState(kLong, told); });
  Tells<uint16_t>({"VELK_Rf_NSFT_GetRxLevel", 64, "", "param.m_u2NSFTRxLevel"},
                  [](auto told) { return VELK_Rf_NSFT_GetRxLevel(kLong, told); });
  // The count is cut to 16 bits in the request, so 0x12345 arrives as 0x2345, while the answer is
  // a single byte.
  Tells<uint8_t>(
      {"VELK_Rf_NSFT_GetRxQual", 65, "param.m_u2NSFTRxQualBerDecile", "param.m_u1NSFTRxQual"},
      [](auto told) { return VELK_Rf_NSFT_GetRxQual(kLong, 0x12345, told); }, 0x2345);
  // One record serves two calls, and each checks a different field of it: the GMSK call finds -5
  // in pcl, with its sign kept, and the EPSK call finds 2 in band.
  const RfTxpcDetector_Req level{2, -5};
  Tells<uint16_t>(
      {"VELK_Rf_GetTXPCDetectorValueByPCLGMSK", 67, "param.txpc_req.pcl",
       "param.txpc_cnf.m_u2PDValue"},
      [&](auto told) { return VELK_Rf_GetTXPCDetectorValueByPCLGMSK(kLong, &level, told); }, -5);
  Tells<uint16_t>(
      {"VELK_Rf_GetTXPCDetectorValueByPCLEPSK", 68, "param.txpc_req.band",
       "param.txpc_cnf.m_u2PDValue"},
      [&](auto told) { return VELK_Rf_GetTXPCDetectorValueByPCLEPSK(kLong, &level, told); }, 2);
  Tells<uint16_t>({"VELK_Rf_GetTXPCTemperature", 73, "", "param.temperature"},
                  [](auto told) { return VELK_Rf_GetTXPCTemperature(kLong, told); });
  Tells<uint8_t>({"VELK_Rf_QueryNumOfGainRf", 88, "", "param.m_ucNumOfGainRf"},
                 [](auto told) { return VELK_Rf_QueryNumOfGainRf(kLong, told); });
  // This call answers with a record instead of one number. The lambda picks element 1, the same
  // element that the answer path sets, so that Tells can treat it like the others. The result is
  // handed on unchanged, because Tells needs to see the failure after the cut.
  Tells<uint16_t>({"VELK_Rf_NSFT_GetRxLevel_V5", 123, "", "param.m_u2NSFTRxLevelV5[1]"},
                  [](auto told) {
                    RfNsftRxLevel_V5_Cnf cnf;
                    const VELK_RESULT result = VELK_Rf_NSFT_GetRxLevel_V5(kLong, &cnf);
                    *told = cnf.rx_level[1];
                    return result;
                  });
}

TEST_F(GsmCommandsTest, PutsSubbandsIntoARampTableOrInARow) {
  // On without a code prepares the answer for the GMSK and the EPSK command alike. Only the first
  // and the last of the eleven values are set, which leaves 0 for the nine between them.
  On().Set("param.m_txpc_subband_compensation[0]", 7)
      .Set("param.m_txpc_subband_compensation[10]", 900);
  l1cal_rampTable_T table, wanted;
  // The table starts with distinct numbers in its other members, and wanted begins as the same
  // content. A call that touched more than hi_weight would break the comparison below.
  FillDistinct(&wanted, 1);
  table = wanted;
  // The expected weights are 7, then nine times 0, then 900. The zeros matter: they have to
  // replace the old numbers too.
  for (int i = 0; i < 11; ++i) wanted.arfcn_weight[i].hi_weight = i == 0 ? 7 : i == 10 ? 900 : 0;
  // The enumerator is translated for the wire: FrequencyBand1800 is sent as 3, and
  // FrequencyBand850 further down as 1.
  Sent({"VELK_Rf_GetTXPCSubbandCompensationGMSK", 71, "param.band"},
       VELK_Rf_GetTXPCSubbandCompensationGMSK(kLong, FrequencyBand1800, &table), 3);
  Sent({"VELK_Rf_GetTXPCSubbandCompensationEPSK", 72},
       VELK_Rf_GetTXPCSubbandCompensationEPSK(kLong, FrequencyBand1800, &table));
  EXPECT_EQ(Numbers(table), Numbers(wanted));
  // The Ex forms send the same codes, 71 and 72, but put the values in a plain row and need no
  // ramp table.
  RfTxpcSubbandCompensation row{};
  Sent({"VELK_Rf_GetTXPCSubbandCompensationGMSKEx", 71},
       VELK_Rf_GetTXPCSubbandCompensationGMSKEx(kLong, FrequencyBand850, &row));
  Sent({"VELK_Rf_GetTXPCSubbandCompensationEPSKEx", 72, "param.band"},
       VELK_Rf_GetTXPCSubbandCompensationEPSKEx(kLong, FrequencyBand850, &row), 1);
  EXPECT_EQ(row.compensation[10], 900);
}

TEST_F(GsmCommandsTest, ReadsThePowerListFromEitherPlace) {
  // -1 marks the entries that no call has written yet.
  std::vector<std::int16_t> powers(70, -1);
  On(RF_TEST_CMD_GET_BB_POWER_LIST).Set("param.m_sBBPowerArrary[19]", -19);
  // 21 entries are asked for, and the value set at index 19 arrives. Entry 20 is inside the
  // request but has no value, so it becomes 0, and entry 21 is outside it and keeps its -1.
  Sent({"VELK_Rf_QueryBBPowerList", 89}, VELK_Rf_QueryBBPowerList(kLong, powers.data(), 21));
  EXPECT_EQ(std::tuple(powers[19], powers[20], powers[21]), std::tuple(-19, 0, -1));
  // Now the list comes as peer data, 300 bytes or 150 numbers of 0x0101. The caller has room for
  // 70, but 64 are taken at most: entry 63 is 0x101, and entries 64 to 69 are set to 0.
  On(RF_TEST_CMD_GET_BB_POWER_LIST).Peer(std::string(300, '\1'));
  ASSERT_EQ(VELK_Rf_QueryBBPowerList(kLong, powers.data(), 70), VELK_SUCCESS);
  EXPECT_EQ(std::tuple(powers[63], powers[64], powers[69]), std::tuple(0x101, 0, 0));
  EXPECT_EQ(VELK_Rf_QueryBBPowerList(kLong, nullptr, 1), VELK_INVALID_ARGUMENTS);
}

TEST_F(GsmCommandsTest, FitsTheCapabilityTablesToTheCallersRoom) {
  RfMsCapabilityEx3_Cnf cnf;
  const auto query = [&](std::uint32_t capability_size, std::uint32_t calibration_size) {
    const RfMsCapabilityEx3_Req req{capability_size, calibration_size};
    // Every byte starts as 0xFF, so an entry that was left alone reads 0xFFFF, and a valid of 0
    // must have been written by the call.
    std::memset(&cnf, 0xFF, sizeof cnf);
    return VELK_Rf_QueryMSCapabilityEx3(kLong, &req, &cnf);
  };
  RecordedTrace trace;
  // The sizes are in bytes. 114 bytes make 57 calibration items of 16 bits, with 56 as the last
  // index.
  Sent({"VELK_Rf_QueryMSCapabilityEx3", 74}, query(2, 114));
  EXPECT_EQ(std::tuple(cnf.valid, cnf.status, cnf.capabilityItems, cnf.calibrationItems[30]),
            std::tuple(1u, 0u, 0xF6F, 1));
  const std::string lines = trace.Take();
  // The trace splits the capability word into bits. In 0xF6F bit 7 is clear, hence the 0 on this
  // line.
  EXPECT_NE(lines.find("capabilityItems[ 7] band_gsm400          = 0"), lines.npos);
  EXPECT_NE(lines.find("calibrationItems[30] list_mode_nsft                  = 00000000|00000001"),
            lines.npos);
  // The last item is traced by its index alone, without a name.
  EXPECT_NE(lines.find("calibrationItems[56] = 00000000|00000000"), lines.npos);

  // 100 bytes hold 50 items. Item 49 is filled, item 50 keeps its 0xFFFF, and the call still
  // succeeds; status reports the shortage with 2.
  ASSERT_EQ(query(2, 100), VELK_SUCCESS);
  EXPECT_EQ(std::tuple(cnf.status, cnf.calibrationItems[49], cnf.calibrationItems[50]),
            std::tuple(2u, 1, 0xFFFF));
  // The peer data begins with two little-endian words, 4 and 6, and the tables follow. With 206
  // bytes in all there is more than the caller's 114 bytes can take, so the items are filled up to
  // 56.
  On(RF_TEST_CMD_QUERY_MS_CAPABILITY_EX3).Peer(std::string("\4\0\6\0", 4) + std::string(202, '\1'));
  ASSERT_EQ(query(4, 114), VELK_SUCCESS);
  EXPECT_EQ(std::tuple(cnf.status, cnf.calibrationItems[0], cnf.calibrationItems[56]),
            std::tuple(5u, 0x101, 0x101));
  // The second word is 7 although the answer is just six bytes long. Such an answer is refused,
  // and valid is cleared.
  On(RF_TEST_CMD_QUERY_MS_CAPABILITY_EX3).Peer(std::string("\4\0\7\0\1\1", 6));
  EXPECT_EQ(query(2, 114), VELK_FAILED);
  EXPECT_EQ(cnf.valid, 0u);
}

TEST_F(GsmCommandsTest, AnswersEachByItsOwnVerdict) {
  // Each block below changes one verdict in the answer. Here the message arrives, but the result
  // of the NVRAM access is 1, and that alone fails the call.
  On(RF_TEST_CMD_SET_TPO_VALUE).Set("param.nvramAccessResult", 1);
  const RfSetTpo_Req offset{};
  EXPECT_EQ(VELK_Rf_SetTpoValue(kLong, &offset), VELK_FAILED);
  On(RF_TEST_CMD_GET_TPO_VALUE).Set("param.getTpo.ok", 0);
  const RfGetTpo_Req band{};
  // ok starts as 1, so the 0 below must come from the answer. For this command ok is data for the
  // caller and not a verdict: the call succeeds.
  RfGetTpo_Cnf told{1, 1};
  EXPECT_EQ(VELK_Rf_GetTpoValue(kLong, &band, &told), VELK_SUCCESS);
  EXPECT_EQ(told.ok, 0);
  On(RF_TEST_CMD_GET_TEMPERATURE_INFO).Set("param.rfTemperatureInfo.status", -2);
  VELK_Rf_TemperatureInfo_T info{};
  EXPECT_EQ(VELK_Rf_GetTemperatureInfo(kLong, &info), VELK_FAILED);
  // The record is filled in although the call fails, so the caller can read the status.
  EXPECT_EQ(info.status, -2);
  On(RF_TEST_CMD_GET_BBTXCFG2).Set("param.BBTxCfg2.ok", 0);
  RfBBTXCfg2 config{};
  // In contrast to the temperature, a failed get leaves the caller's record alone; the 5 has to
  // survive.
  config.TxGain = 5;
  EXPECT_EQ(VELK_Rf_GetBBTxCfg2(kLong, &config), VELK_FAILED);
  EXPECT_EQ(config.TxGain, 5);
  On(RF_TEST_CMD_GET_TXPC_PD_VALUE_GMSK).Peer("");
  RfTestResultTXPCAllPD detector;
  EXPECT_EQ(VELK_Rf_GetTXPCDetectorValueGMSK(kLong, &detector), VELK_FAILED) << "good, but empty";
  On(RF_TEST_CMD_PM).CutMessage(20);
  const RfPm_Req pm{};
  RfPm_Cnf power;
  EXPECT_EQ(VELK_Rf_PmEx(kLong, &pm, &power), VELK_FAILED);
}

TEST_F(GsmCommandsTest, SendsNothingForBadArguments) {
  // The check for an empty request list at the end means something only if the list is empty now.
  phone_.ForgetRequests();
  // The third slot has an MCS scheme among CS schemes, which is refused before anything is sent.
  const RfMultiSlotTX_Req slots{
      0, 0, 0, {}, {CodingSchemeCS1, CodingSchemeCS2, CodingSchemeMCS1, CodingSchemeCS1}, 0, 0, 0};
  EXPECT_EQ(VELK_Rf_MultiSlot_TX(&slots, nullptr, nullptr, nullptr), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(VELK_Rf_NB_TX_Ex(kLong, nullptr), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(VELK_Rf_NSFT_GetRxLevel(kLong, nullptr), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(VELK_Rf_QueryMSCapabilityEx3(kLong, nullptr, nullptr), VELK_INVALID_ARGUMENTS);
  // Handle and pointer are both wrong in these two calls, and the results show which one is
  // examined first: the pointer for the calibration, the handle for the offset.
  EXPECT_EQ(VELK_Rf_32kCalibration_r(7, kLong, nullptr), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(VELK_Rf_GetAFCDacTRxOffset_r(7, kLong, nullptr), VELK_INVALID_HANDLE);
  EXPECT_TRUE(phone_.Requests().empty());

  EXPECT_STREQ(VELK_Rf_GetRfChipIdName(0x10000014), "RF_ID_QX2180RF");
  // The name is looked up from the number alone: even handle 99 gets an answer, and an id without
  // an entry gets "Unknown ID".
  EXPECT_STREQ(VELK_Rf_GetRfChipIdName_r(99, 0x1000000B), "Unknown ID");
}

}  // namespace
