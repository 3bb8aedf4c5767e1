// The chip of the GSM radio: its name, its registers, its supply and its temperature.
#include "velk/gsm/chip.h"
#include "ModemVELK/RF/GSM/gsm.h"
#include "ModemVELK/RF/rf_chips.h"

namespace {

constexpr std::uint32_t Id(std::uint32_t number) { return 0x10000000 + number; }

constexpr RfChip kChips[] = {
    {Id(9), "RF_ID_QX2500RF"},  {Id(10), "RF_ID_QX2460RF"}, {Id(12), "RF_ID_QX2470RF"},
    {Id(13), "RF_ID_QX2150"},   {Id(14), "RF_ID_QX2160"},   {Id(15), "RF_ID_QX2490RF"},
    {Id(16), "RF_ID_QX2450RF"}, {Id(17), "RF_ID_QX2560RF"}, {Id(18), "RF_ID_QX2190RF"},
    {Id(19), "RF_ID_QX2510RF"}, {Id(20), "RF_ID_QX2180RF"}, {Id(21), "RF_ID_QX2200RF"},
    {Id(22), "RF_ID_QX2170RF"}, {Id(23), "RF_ID_QX2520RF"}, {Id(24), "RF_ID_QX2650RF"},
    {Id(25), "RF_ID_QX2210RF"}, {Id(26), "RF_ID_QX2230RF"}, {Id(27), "RF_ID_QX2580RF"},
    {Id(28), "RF_ID_QX2220"},   {Id(29), "RF_ID_QX2220M"},  {Id(30), "RF_ID_QX2240"},
    {Id(31), "RF_ID_QX2250E1"}, {Id(32), "RF_ID_QX2250"},   {Id(33), "RF_ID_QX2250M"},
    {Id(34), "RF_ID_QX2260"},   {Id(35), "RF_ID_QX2260E2"}, {Id(36), "RF_ID_QX2260M"},
    {Id(37), "RF_ID_QX2270"},   {Id(38), "RF_ID_QX2280"},   {Id(39), "RF_ID_QX2290"},
};

}  // namespace

const char* VELK_Rf_GetRfChipIdName_r(int handle, uint32_t id) {
  return RfChipName(handle, __func__, kChips, id);
}

VELK_RESULT VELK_Rf_GetRFID_r(int handle, unsigned ms_timeout, RFMod_ID* id) {
  return Exchange(handle, __func__, GsmCommand(RF_TEST_CMD_GET_RFID))
      .NeedFirst(id)
      .Wait(Effective(ms_timeout))
      .ExpectSet("param.rfid.ok", kGsmRefused)
      .Get("param.rfid", id);
}

VELK_RESULT VELK_Rf_SetRFImmediateBSI_r(int handle, unsigned ms_timeout, uint32_t bsi_data) {
  return VELK_RF_InternalGeneralFunction_r({handle, __func__}, ms_timeout,
                                           RF_TEST_CMD_SET_IMMEDIATE_BSI, "param.SetBSI.bsi_data",
                                           bsi_data);
}

VELK_RESULT VELK_Rf_GetRFImmediateBSI_r(int handle, unsigned ms_timeout, uint32_t bsi_addr,
                                        uint32_t* bsi_data) {
  return Exchange(handle, __func__, GsmCommand(RF_TEST_CMD_GET_IMMEDIATE_BSI))
      .NeedFirst(bsi_data)
      .Put("param.GetBSI.bsi_addr", bsi_addr)
      .Wait(Effective(ms_timeout))
      .ExpectSet("param.GetBSI.ok", kGsmRefused)
      .Get("param.GetBSI.bsi_data", bsi_data);
}

VELK_RESULT VELK_Rf_PowerOn_r(int handle, unsigned ms_timeout) {
  return VELK_RF_InternalGeneralFunction_r({handle, __func__}, ms_timeout, RF_TEST_CMD_POWER_ON);
}

VELK_RESULT VELK_Rf_PowerOff_r(int handle, unsigned ms_timeout) {
  return VELK_RF_InternalGeneralFunction_r({handle, __func__}, ms_timeout, RF_TEST_CMD_POWER_OFF);
}

VELK_RESULT VELK_Rf_QueryPowerState_r(int handle, unsigned ms_timeout, int8_t* state) {
  return Exchange(handle, __func__, GsmCommand(RF_TEST_CMD_QUERY_POWER_STATE_IN_FT))
      .Need(state)
      .Wait(Effective(ms_timeout))
      .Then(GetGsmValue, "param.m_i1RfPwrState_FT", state);
}

VELK_RESULT VELK_Rf_SetDtPathFlag_r(int handle, unsigned ms_timeout, uint32_t path_flag) {
  return VELK_RF_InternalGeneralFunction_r({handle, __func__}, ms_timeout,
                                           RF_TEST_CMD_SET_DT_PATH_FLAG, "param.path_flag",
                                           static_cast<std::uint8_t>(path_flag));
}

VELK_RESULT VELK_Rf_GetTemperatureInfo_r(int handle, unsigned ms_timeout,
                                         VELK_Rf_TemperatureInfo_T* cnf) {
  return Exchange(handle, __func__, GsmCommand(RF_TEST_CMD_GET_TEMPERATURE_INFO))
      .Need(cnf)
      .Wait(Effective(ms_timeout))
      .Get("param.rfTemperatureInfo", cnf)
      .Then(ExpectGsmZero, "param.rfTemperatureInfo.status");
}
