#include "sp_velk/modem.h"

#include "messages/ap/codes/modems.h"
#include "sp_velk/sim.h"
#include "support/connected_smartphone.h"
#include "support/sweep.h"

namespace {

constexpr std::uint16_t kSimCount = 149, kRadioModes = 167;

using ApModemTest = ConnectedSmartphone;

TEST_F(ApModemTest, CarriesEveryMember) {
  const Sweep sweep(phone_, 147, kToAp);
  sweep(
      {"SP_VELK_MODEM_Query_Info", 0},
      [](auto req, auto cnf) { return SP_VELK_MODEM_Query_Info(kLong, req, cnf); },
      Put<MODEM_RESERVED>("cmd.query_modem_info_req"),
      Get<MODEM_QUERY_INFO_CNF>("result.query_modem_info_cnf"));
  sweep(
      {"SP_VELK_MODEM_Capability", 1},
      [](auto req, auto cnf) { return SP_VELK_MODEM_Capability(kLong, req, cnf); },
      Put<MODEM_RESERVED>("cmd.query_modem_cap_req"),
      Get<MODEM_CAPABILITY_LIST_CNF>("result.query_modem_cap_cnf"));
  sweep(
      {"SP_VELK_MODEM_Set_ModemType", 2},
      [](auto req, auto cnf) { return SP_VELK_MODEM_Set_ModemType(kLong, req, cnf); },
      Put<MODEM_SET_MODEMTYPE_REQ>("cmd.set_modem_type_req"),
      Get<MODEM_RESERVED>("result.set_modem_type_cnf"));
  sweep(
      {"SP_VELK_MODEM_Get_CurrentModemType", 3},
      [](auto req, auto cnf) { return SP_VELK_MODEM_Get_CurrentModemType(kLong, req, cnf); },
      Put<MODEM_ID_REQ>("cmd.get_currentmodem_type_req"),
      Get<MODEM_GET_CURRENTMODEMTYPE_CNF>("result.get_currentmodem_type_cnf"));
  sweep(
      {"SP_VELK_MODEM_Query_MDIMGType", 4},
      [](auto req, auto cnf) { return SP_VELK_MODEM_Query_MDIMGType(kLong, req, cnf); },
      Put<MODEM_ID_REQ>("cmd.query_modem_imgtype_req"),
      Get<MODEM_QUERY_MDIMGTYPE_CNF>("result.query_modem_imgtype_cnf"));
  sweep(
      {"SP_VELK_MODEM_Query_Download_Status", 5},
      [](auto req, auto cnf) { return SP_VELK_MODEM_Query_Download_Status(kLong, req, cnf); },
      Put<MODEM_RESERVED>("cmd.query_modem_download_status_req"),
      Get<MODEM_QUERY_DOWNLOAD_STATUS_CNF>("result.query_modem_download_status_cnf"));
  int unused;
  sweep(
      {"SP_VELK_MODEM_TRIGGER_NATIVE_DOWNLOAD", 6, kNoSupportRow},
      [&](auto req) { return SP_VELK_MODEM_TRIGGER_NATIVE_DOWNLOAD(kLong, req, &unused); },
      Put<MODEM_INDEX_REQ>("cmd.trigger_native_download_req"));
  sweep(
      {"SP_VELK_MODEM_Reboot_Modem", 7, kNoSupportRow},
      [&](auto req) { return SP_VELK_MODEM_Reboot_Modem(kLong, req, &unused); },
      Put<MODEM_REBOOT_REQ>("cmd.reboot_modem_req"));
  sweep(
      {"SP_VELK_MODEM_Get_ModemMode", 8, kNoSupportRow},
      [](auto req, auto cnf) { return SP_VELK_MODEM_Get_ModemMode(kLong, req, cnf); },
      Put<MODEM_INDEX_REQ>("cmd.get_modem_mode_req"),
      Get<MODEM_GET_MODEMMODE_CNF>("result.get_modem_mode_cnf"));
  sweep(
      {"SP_VELK_MODEM_Query_MDDBPath", 9},
      [](auto req, auto cnf) { return SP_VELK_MODEM_Query_MDDBPath(kLong, req, cnf); },
      Put<MODEM_ID_REQ>("cmd.query_mddbpath_req"),
      Get<MODEM_QUERY_MDDBPATH_CNF>("result.query_mddbpath_cnf"));
  sweep(
      {"SP_VELK_MODEM_Support_Compress", 10},
      [](auto req, auto cnf) { return SP_VELK_MODEM_Support_Compress(kLong, req, cnf); },
      Put<MODEM_SUPPORT_COMPRESS_REQ>("cmd.set_compress_req"),
      Get<MODEM_SUPPORT_COMPRESS_CNF>("result.set_compress_cnf"));
  sweep(
      {"SP_VELK_MODEM_Get_EEInfo", 12},
      [](auto req, auto cnf) { return SP_VELK_MODEM_Get_EEInfo(kLong, req, cnf); },
      Put<MODEM_GET_EEINFO_REQ>("cmd.get_eeinfo_req"),
      Get<MODEM_GET_EEINFO_CNF>("result.get_eeinfo_cnf"));

  // Its answer is the byte of another command's.
  MODEM_GET_MODEMSTATE_CNF cnf{static_cast<MODEM_STATE>(-1)};
  phone_.With([](simulator::Phone& phone) { phone.ap.modem_state = MODEM_STATE{0xF3}; });
  sweep(
      {"SP_VELK_MODEM_Get_ModemState", 11},
      [&](auto req) { return SP_VELK_MODEM_Get_ModemState(kLong, req, &cnf); },
      Put<MODEM_GET_MODEMSTATE_REQ>("cmd.get_modem_state_req"));
  EXPECT_EQ(cnf.state, 0xF3);
}

TEST_F(ApModemTest, LeavesTheThirdWordOfEachCapabilityAlone) {
  const MODEM_RESERVED req{};
  MODEM_CAPABILITY_LIST_CNF cnf{{{7, 8, 9}}};
  ASSERT_EQ(SP_VELK_MODEM_Capability(kLong, &req, &cnf), VELK_SUCCESS);
  EXPECT_EQ(cnf.modem_cap[0].ch_type, 0);
  EXPECT_EQ(cnf.modem_cap[0].reserved, 9);
}

TEST_F(ApModemTest, CarriesTheRadioAccessTechnologies) {
  const Sweep sweep(phone_, 167, kToAp);
  sweep(
      {"SP_VELK_RATConfig_ReadOptr", 0},
      [](auto cnf) { return SP_VELK_RATConfig_ReadOptr(kLong, cnf); },
      Get<RATCONFIG_OPTR_CNF>("result.read_optr_cnf"));
  sweep(
      {"SP_VELK_RATConfig_ReadOptrSeg", 1, kNoSupportRow},
      [](auto cnf) { return SP_VELK_RATConfig_ReadOptrSeg(kLong, cnf); },
      Get<RATCONFIG_OPTRSEG_CNF>("result.read_optrseg_cnf"));
  sweep(
      {"SP_VELK_RATConfig_GetCurrentRat", 2, kNoSupportRow},
      [](auto cnf) { return SP_VELK_RATConfig_GetCurrentRat(kLong, cnf); },
      Get<RATCONFIG_CURRENT_RAT_CNF>("result.get_currentrat_cnf"));
  sweep(
      {"SP_VELK_RATConfig_SetNewRat", 3, kNoSupportRow},
      [](auto req, auto cnf) { return SP_VELK_RATConfig_SetNewRat(kLong, req, cnf); },
      Put<RATCONFIG_SET_RAT_REQ>("cmd.set_rat_req"), Get<SIM_SETTING_CNF>("result.set_newrat_cnf"));

  RATCONFIG_OPTR_CNF cnf{"mine"};
  On(kRadioModes, ap::FT_RAT_OP_READOPTR).Set("drv_status", 0).Then().Set("drv_status", 2);
  EXPECT_EQ(SP_VELK_RATConfig_ReadOptr(kLong, &cnf), VELK_FAILED);
  EXPECT_STREQ(cnf.optr, "mine");
  EXPECT_EQ(SP_VELK_RATConfig_ReadOptr(kLong, &cnf), VELK_SUCCESS);
}

TEST_F(ApModemTest, CarriesTheSettingForSeveralCards) {
  const Sweep sweep(phone_, 169, kToAp);
  sweep(
      {"SP_VELK_MSIM_GetValue", 0}, [](auto cnf) { return SP_VELK_MSIM_GetValue(kLong, cnf); },
      Get<MSIM_VALUE>("result.msim_getvalue_cnf"));
  sweep(
      {"SP_VELK_MSIM_SetValue", 1, kNoSupportRow},
      [](auto req, auto cnf) { return SP_VELK_MSIM_SetValue(kLong, req, cnf); },
      Put<MSIM_VALUE>("cmd.msim_setvalue_req"), Get<SIM_SETTING_CNF>("result.msim_setvalue_cnf"));
}

TEST_F(ApModemTest, AsksAboutTheSlots) {
  const Sweep sweep(phone_, 161, kToAp);
  sweep(
      {"SP_VELK_SIM_Check_ExtMd", 0},
      [](auto req, auto cnf) { return SP_VELK_SIM_Check_ExtMd(kLong, req, cnf); },
      Put<SIM_QUERY_REQ>("cmd.sim_query_mdtype_req"),
      Get<SIM_QUERY_MDTYPE_CNF>("result.sim_query_mdtype_cnf"));
  sweep(
      {"SP_VELK_SIM_Query_PrjType", 1},
      [](auto req, auto cnf) { return SP_VELK_SIM_Query_PrjType(kLong, req, cnf); },
      Put<SIM_QUERY_REQ>("cmd.sim_query_prjtype_req"),
      Get<SIM_QUERY_PRJTYPE_CNF>("result.sim_query_prjtype_cnf"));
  sweep(
      {"SP_VELK_SIM_Query_MdIdxSet", 2},
      [](auto req, auto cnf) { return SP_VELK_SIM_Query_MdIdxSet(kLong, req, cnf); },
      Put<SIM_QUERY_REQ>("cmd.sim_query_mdidxset_req"),
      Get<SIM_QUERY_MDIDXSET_CNF>("result.sim_query_mdidxset_cnf"));
  sweep(
      {"SP_VELK_SIM_Set_Switcher", 3},
      [](auto req, auto cnf) { return SP_VELK_SIM_Set_Switcher(kLong, req, cnf); },
      Put<SIM_SET_SWITCHER_REQ>("cmd.sim_set_switcher_req"),
      Get<SIM_SET_SWITCHER_CNF>("result.sim_set_switcher_cnf"));
  sweep(
      {"SP_VELK_SIM_Query_SSW", 4},
      [](auto req, auto cnf) { return SP_VELK_SIM_Query_SSW(kLong, req, cnf); },
      Put<SIM_QUERY_REQ>("cmd.sim_query_ssw_req"),
      Get<SIM_QUERY_SSW_CNF>("result.sim_query_ssw_cnf"));
  uint32_t number = 0;
  EXPECT_EQ(SP_VELK_GetSimCardNum(kLong, &number), VELK_SUCCESS);
  EXPECT_EQ(number, 2);
  Sent(kSimCount, ap::FT_GET_SIM_NUM);
}

}  // namespace
