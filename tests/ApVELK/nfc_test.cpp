#include "sp_velk/nfc.h"

#include "ApVELK/radio_fixture.h"
#include "System/text.h"
#include "messages/ap/codes/message_ids.h"
#include "messages/ap/codes/wireless.h"
#include "support/recorded_trace.h"

namespace {

using enum ap_id::ApMessage;
using enum ap::ApNfcOperation;

using NfcTest = RadioFixture<139>;
using NfcThreads = NfcTest;

// The support query knows none of them.
Sweep::Command Code(uint32_t code) { return {"NFC " + std::to_string(code), code, kNoSupportRow}; }

TEST_F(NfcTest, CarriesEveryMember) {
  Row(Code(1), SP_VELK_NFC_RegNotify, Put<NFC_RegNotifyReq>("cmd.m_reg_notify_req"),
      Get<NFC_RegNotifyCnf>("result.m_reg_notify_cnf"));
  Row(Code(2), SP_VELK_NFC_SecureElement, Put<NFC_SecureReq>("cmd.m_secure_req"),
      Get<NFC_StatusCnf>("result.m_secure_cnf"));
  Row(Code(6), SP_VELK_NFC_TagDisconnect, Put<NFC_ActionReq>("cmd.m_tagdisconnect_req"),
      Get<NFC_StatusCnf>("result.m_tagdisconnect_cnf"));
  Row(Code(7), SP_VELK_NFC_TagFormatNDEF, Put<NFC_ActionReq>("cmd.m_tagdisconnect_req"),
      Get<NFC_StatusCnf>("result.m_tagformat2ndef_cnf"));
  Row(Code(9), SP_VELK_NFC_P2PComm, Put<NFC_CommReq>("cmd.m_p2pcomm_req"),
      Get<NFC_CommCnf>("result.m_p2pcomm_cnf"));
  Row(Code(10), SP_VELK_NFC_RDComm, Put<NFC_CommReq>("cmd.m_rdcomm_req"),
      Get<NFC_CommCnf>("result.m_rdcomm_cnf"));
  Row(Code(11), SP_VELK_NFC_TxAlwaysOn, Put<NFC_TxAlwaysOnReq>("cmd.m_txalways_req"),
      Get<NFC_ResultCnf>("result.m_script_cnf"));
  Row(Code(12), SP_VELK_NFC_TxAlwaysOnWOACK, Put<NFC_TxAlwaysOnReq>("cmd.m_txalways_req"),
      Get<NFC_ResultCnf>("result.m_script_cnf"));
  Row(Code(13), SP_VELK_NFC_ReaderModeTest, Put<NFC_ScriptReq>("cmd.m_script_req"),
      Get<NFC_ResultCnf>("result.m_script_cnf"));
  Row(Code(14), SP_VELK_NFC_P2PModeTest, Put<NFC_ScriptReq>("cmd.m_script_req"),
      Get<NFC_ResultCnf>("result.m_script_cnf"));
  Row(Code(15), SP_VELK_NFC_SWPSelfTest, Put<NFC_ScriptReq>("cmd.m_script_req"),
      Get<NFC_ResultCnf>("result.m_script_cnf"));
  Row(Code(16), SP_VELK_NFC_AntennaSelfTest, Put<NFC_ScriptReq>("cmd.m_script_req"),
      Get<NFC_ResultCnf>("result.m_script_cnf"));
  Row(Code(17), SP_VELK_NFC_TagUidRW, Put<NFC_TagUidReq>("cmd.m_script_uid_req"),
      Get<NFC_TagUidCnf>("result.m_script_uid_cnf"));
  Row(Code(18), SP_VELK_NFC_CardModeTest, Put<NFC_CardModeTestReq>("cmd.m_cardmode_req"),
      Get<NFC_ResultCnf>("result.m_script_cnf"));
  Row(Code(21), SP_VELK_NFC_CardMode, Put<NFC_CardModeReq>("cmd.m_Nfc_als_cardm_req"),
      Get<NFC_ResultCnf>("result.m_Nfc_als_cardm_cnf"));
  Row(Code(23), SP_VELK_NFC_TX_Carrier_Signal_AlsOn,
      Put<NFC_ActionReq>("cmd.m_Nfc_tx_carr_als_on_req"),
      Get<NFC_ResultCnf>("result.m_Nfc_tx_carr_als_on_cnf"));
  Row(Code(24), SP_VELK_NFC_Virtural_Card_Func,
      Put<NFC_VirtualCardReq>("cmd.m_Nfc_virtual_card_req"),
      Get<NFC_ResultCnf>("result.m_Nfc_virtual_card_cnf"));
  Row(Code(26), SP_VELK_NFC_VERSION_QUERY, Get<NFC_VersionCnf>("result.m_Nfc_sw_Version_cnf"));
  Row(Code(27), SP_VELK_NFC_Option, Put<NFC_OptionReq>("cmd.m_Nfc_test_mode_Setting_req"),
      Get<NFC_ResultCnf>("result.m_Nfc_test_mode_Setting_cnf"));
  Row(Code(28), SP_VELK_NFC_Loopback_Test, Put<NFC_LoopbackReq>("cmd.m_Nfc_loopback_test_req"),
      Get<NFC_ResultCnf>("result.m_Nfc_loopback_test_cnf"));
  Row(Code(29), SP_VELK_NFC_SWP_Test, Put<NFC_SwpTestReq>("cmd.m_Nfc_swp_test_req"),
      Get<NFC_ResultCnf>("result.m_Nfc_swp_test_cnf"));
  Row(Code(31), SP_VELK_NFC_CardMode_SetSE, Get<NFC_SeListCnf>("result.m_Nfc_als_se_get_list"));
  Row(Code(32), SP_VELK_NFC_HW_Version_Test, Get<NFC_ChipVersionCnf>("result.m_Nfc_chip_ver_cnf"));
}

TEST_F(NfcTest, CarriesTheRecordsThatDifferFromTheirMessages) {
  Row(
      Code(0),
      [](unsigned ms, auto req, auto cnf) {
        const VELK_RESULT result = SP_VELK_NFC_Setting(ms, req, cnf);
        EXPECT_EQ(cnf->feature_enable, cnf->debug_enable);
        return result;
      },
      Put<NFC_SettingReq>("cmd.m_setting_req"),
      Get<NFC_SettingCnf>("result.m_setting_cnf").Without("feature_enable"));
  Row(Code(3), SP_VELK_NFC_Discovery, Put<NFC_DiscoveryReq>("cmd.m_discovery_req"),
      Get<NFC_DiscoveryCnf>("result.m_discovery_cnf").Arm("nfc_device_info", "nfc_tag_info"));
  Row(Code(4), SP_VELK_NFC_TagRead, Put<NFC_TagReadReq>("cmd.m_tagread_req"),
      Get<NFC_TagReadCnf>("result.m_tagread_cnf").Arm("nfc_read_data", "nfc_ndef_data"));
  Row(Code(5), SP_VELK_NFC_TagWrite,
      Put<NFC_TagWriteReq>("cmd.m_tagwrite_req").Arm("nfc_write_data", "nfc_Mifare4K_data"),
      Get<NFC_TagWriteCnf>("result.m_tagwrite_cnf"));
  Row(
      Code(5),
      [](unsigned ms, auto ndef) {
        const NFC_TagWriteReq req{0, {.nfc_ndef_data = *ndef}};
        NFC_TagWriteCnf cnf;
        return SP_VELK_NFC_TagWrite(ms, &req, &cnf);
      },
      Put<NFC_NdefData>("cmd.m_tagwrite_req.nfc_ndef_data"));
  const auto short_frame = [](NFC_RawFrame& frame) { frame.length = 3; };
  Row(
      Code(8),
      [](unsigned ms, auto req, auto frame, auto cnf, auto response) {
        req->req_data = *frame;
        const VELK_RESULT result = SP_VELK_NFC_TagRawComm(ms, req, cnf);
        *response = cnf->rsp_data;
        return result;
      },
      Put<NFC_RawCommReq>("cmd.m_tagrawcomm_req").Without("req_data"),
      Put<NFC_RawFrame>("cmd.m_tagrawcomm_req.req_data.req_data_typeJewel").With(short_frame),
      Get<NFC_RawCommCnf>("result.m_tagrawcomm_cnf").Without("rsp_data"),
      Get<NFC_RawFrame>("result.m_tagrawcomm_cnf.rsp_data.rsp_data_typeJewel").With(short_frame));
  Row(Code(25), SP_VELK_NFC_PNFC_COMMAND,
      Put<NFC_PnfcReq>("cmd.m_Nfc_pnfc_req.pnfc_req").With([](NFC_PnfcReq& req) {
        req.datalen = 256;
      }),
      Get<NFC_PnfcCnf>("result.m_Nfc_pnfc_cnf"));
  const NFC_ReaderOptReq read{};
  Row(
      Code(30),
      [&](unsigned ms, auto cnf) { return SP_VELK_NFC_Em_Als_Reader_Mode_OPT(ms, &read, cnf); },
      Get<NFC_ReaderOptCnf>("result.m_Nfc_als_readerm_opt_cnf"));

  NFC_ResultCnf cnf;
  Row(
      Code(19),
      [&](unsigned ms, auto req) {
        return SP_VELK_NFC_Em_Als_Reader_Mode(ms, req, &cnf, nullptr, NFC_MODE_START);
      },
      Put<NFC_ReaderModeReq>("cmd.m_Nfc_als_readerm_req"));
  Row(
      Code(20),
      [&](unsigned ms, auto req) { return SP_VELK_NFC_Em_Als_P2P_Mode(ms, req, &cnf, nullptr); },
      Put<NFC_P2pModeReq>("cmd.m_Nfc_als_p2p_req"));
  Row(
      Code(22),
      [&](unsigned ms, auto req) { return SP_VELK_NFC_PollingLoopMode(ms, req, &cnf, nullptr); },
      Put<NFC_PollingReq>("cmd.m_Nfc_polling_req"));
}

TEST_F(NfcTest, WritesAnNdefMessageOfAKnownTypeAndReadsItBack) {
  const NFC_ReaderOptReq read{};
  for (const auto& [type, text] : {std::pair{0, "a.b"}, {1, "a.b"}, {2, ""}}) {
    const NFC_ReaderOptReq write{1, 0, NFC_NDEF_TYPE(type), 0, 3, "a.b/beyond"};
    NFC_ReaderOptCnf cnf;
    EXPECT_EQ(SP_VELK_NFC_Em_Als_Reader_Mode_OPT(kLong, &write, &cnf), VELK_SUCCESS);
    EXPECT_EQ(SP_VELK_NFC_Em_Als_Reader_Mode_OPT(kLong, &read, &cnf), VELK_SUCCESS);
    EXPECT_EQ(cnf.ndef_read.ndef_type, uint32_t(type));
    EXPECT_STREQ(reinterpret_cast<char*>(cnf.ndef_read.data), text);
  }
}

TEST_F(NfcTest, ShowsNoTagsKeyInTheTrace) {
  RecordedTrace trace;
  VELK_SetDebugLevel_r(0, TLogger::kVerbose);
  const NFC_TagReadReq req{0, 0, 0, 0, 0xA7};
  NFC_TagReadCnf cnf;
  ASSERT_EQ(SP_VELK_NFC_TagRead(kLong, &req, &cnf), VELK_SUCCESS);
  NFC_TagWriteReq write{};
  write.nfc_write_data.nfc_Mifare1K_data.data[2] = 0xA7;
  NFC_TagWriteCnf written;
  ASSERT_EQ(SP_VELK_NFC_TagWrite(kLong, &write, &written), VELK_SUCCESS);
  const NFC_RawCommReq raw{0, 0, {1, {0xA7}}};
  NFC_RawCommCnf answer;
  ASSERT_EQ(SP_VELK_NFC_TagRawComm(kLong, &raw, &answer), VELK_SUCCESS);
  EXPECT_EQ(trace.Take().find(" A7 00 00 "), std::string::npos);
}

TEST_F(NfcTest, RefusesLengthsBeyondTheirBuffers) {
  NFC_PnfcReq pnfc{0, 257, {9}};
  NFC_ReaderOptReq ndef{1, 0, NFC_NDEF_URL, 0, 516, {}};
  NFC_RawCommReq raw{0, 0, {257, {}}};
  NFC_PnfcCnf pnfc_cnf{7, 0, {}};
  NFC_ReaderOptCnf ndef_cnf{7, {}};
  NFC_RawCommCnf raw_cnf{7, 0, {}};
  NFC_SeListCnf list{7, {}, 0};
  const auto call_all = [&](VELK_RESULT result) {
    EXPECT_EQ(SP_VELK_NFC_PNFC_COMMAND(kLong, &pnfc, &pnfc_cnf), result);
    EXPECT_EQ(SP_VELK_NFC_Em_Als_Reader_Mode_OPT(kLong, &ndef, &ndef_cnf), result);
    EXPECT_EQ(SP_VELK_NFC_TagRawComm(kLong, &raw, &raw_cnf), result);
  };
  call_all(VELK_INVALID_ARGUMENTS);
  EXPECT_TRUE(phone_.Requests().empty());

  pnfc.datalen = -1;
  ndef.action = raw.req_data.length = 0;
  On(FT_NFC_REQ, NFC_OP_PNFC_CMD).Set("result.m_Nfc_pnfc_cnf.datalen", 257);
  On(FT_NFC_REQ, NFC_OP_ALS_READER_MODE_OPT)
      .Set("result.m_Nfc_als_readerm_opt_cnf.ndef_read.length", 516);
  On(FT_NFC_REQ, NFC_OP_TAG_RAW_COMM)
      .Set("result.m_tagrawcomm_cnf.rsp_data.rsp_data_typeJewel.length", 257);
  On(FT_NFC_REQ, NFC_OP_GET_SELIST).Set("result.m_Nfc_als_se_get_list.SeCount", 4);
  call_all(VELK_FAILED);
  EXPECT_EQ(SP_VELK_NFC_CardMode_SetSE(kLong, &list), VELK_FAILED);
  for (const uint32_t first : {pnfc_cnf.result, ndef_cnf.result, raw_cnf.type, list.status})
    EXPECT_EQ(first, 7u);
  EXPECT_EQ(Sent(FT_NFC_REQ, NFC_OP_PNFC_CMD).Get("cmd.m_Nfc_pnfc_req.pnfc_req.datalen"), -1);
  EXPECT_EQ(Sent(FT_NFC_REQ, NFC_OP_PNFC_CMD).Get("cmd.m_Nfc_pnfc_req.pnfc_req.data[0]"), 0);
}

TEST_F(NfcThreads, KeepsEachModeGoingWhateverHappensToAnother) {
  NFC_ResultCnf cnf;
  const auto reader = [&](NFC_MODE_ACTION action) {
    const NFC_ReaderModeReq req{action, 0, 0, 0, 0, 0, 0};
    return SP_VELK_NFC_Em_Als_Reader_Mode(
        kLong, &req, &cnf,
        [](const NFC_ReaderNtf* tag) { g_heard.Add(sys::Format("tag %u", tag->UidLen)); }, action);
  };
  const auto tag = [&](std::size_t start, int length) {
    Report(Sent(FT_NFC_REQ, NFC_OP_ALS_READER_MODE, start),
           [&](auto& report) { report.Set("result.m_Nfc_als_readerm_ntf.UidLen", length); });
  };
  const auto link = [&](int status) {
    Report(Sent(FT_NFC_REQ, NFC_OP_ALS_P2P_MODE),
           [&](auto& report) { report.Set("result.m_nNfc_als_p2p_ntf.link_status", status); });
  };
  const NFC_P2pModeReq p2p{};
  EXPECT_EQ(SP_VELK_NFC_Em_Als_P2P_Mode(kLong, &p2p, &cnf,
                                        [](const NFC_P2pNtf* peer) {
                                          g_heard.Add(sys::Format("link %d", peer->link_status));
                                        }),
            VELK_SUCCESS);
  On(FT_NFC_REQ, NFC_OP_ALS_READER_MODE);  // without the usual detection
  EXPECT_EQ(reader(NFC_MODE_START), VELK_SUCCESS);
  EXPECT_EQ(reader(NFC_MODE_START), VELK_SUCCESS) << "whose confirm is no detection";
  On(FT_NFC_REQ, NFC_OP_ALS_READER_MODE).Set("status", 1).Then();
  EXPECT_EQ(reader(NFC_MODE_STOP), VELK_FAILED);
  tag(2, 553);
  tag(2, 552);
  link(-1);
  EXPECT_EQ(g_heard.Await(2), (Texts{"tag 552", "link -1"}));

  EXPECT_EQ(reader(NFC_MODE_STOP), VELK_SUCCESS);
  tag(2, 4);
  link(2);
  EXPECT_EQ(g_heard.Await(1), Texts{"link 2"});
}

TEST_F(NfcThreads, ReadsADetectionOfThePollingLoopByItsType) {
  {
    simulator::Script script = On(FT_NFC_REQ, NFC_OP_POLLING_MODE);
    for (const int type : {1, 2, 3, 4}) {
      script.Also()
          .Set("result.m_Nfc_polling_func_ntf.detecttype", type)
          .Set("result.m_Nfc_polling_func_ntf.ntf.reader.result", -7)
          .Set("result.m_Nfc_polling_func_ntf.ntf.reader.UidLen", 2)
          .Set("result.m_Nfc_polling_func_ntf.ntf.reader.Uid", "abc");
    }
  }
  const NFC_PollingReq req{};
  NFC_ResultCnf cnf;
  const auto hear = [](const NFC_PollingNtf* found) {
    g_heard.Add(sys::Format("%d %d %.8s", found->detecttype, found->ntf.reader.result,
                            found->ntf.reader.Uid));
  };
  EXPECT_EQ(SP_VELK_NFC_PollingLoopMode(kLong, &req, &cnf, hear), VELK_SUCCESS);
  EXPECT_EQ(g_heard.Await(4), (Texts{"1 -7 ab", "2 -7 ", "3 0 ", "4 -7 "}));
}

}  // namespace
