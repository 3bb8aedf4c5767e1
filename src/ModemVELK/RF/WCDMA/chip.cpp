// The chip of the WCDMA radio: its name, its registers and its mode.
#include "ModemVELK/RF/WCDMA/urf.h"
#include "ModemVELK/RF/rf_chips.h"
#include "VelkHandle/handle_table.h"

namespace {

constexpr RfChip kChips[] = {
    {2, "UL1D_RF_ID_QX2120B"},  {3, "UL1D_RF_ID_SMARTI3G"}, {4, "UL1D_RF_ID_QX2120C"},
    {5, "UL1D_RF_ID_QX2120D"},  {6, "UL1D_RF_ID_QX2120E"},  {7, "UL1D_RF_ID_QX2130"},
    {16, "UL1D_RF_ID_QX2140"},  {8, "UL1D_RF_ID_QX2150"},   {9, "UL1D_RF_ID_QX2150_DUAL"},
    {11, "UL1D_RF_ID_QX2560"},  {12, "UL1D_RF_ID_QX2190"},  {13, "UL1D_RF_ID_QX2180"},
    {14, "UL1D_RF_ID_QX2200"},  {15, "UL1D_RF_ID_QX2650"},  {17, "UL1D_RF_ID_QX2210"},
    {18, "UL1D_RF_ID_QX2230"},  {19, "UL1D_RF_ID_QX2580"},  {20, "UL1D_RF_ID_QX2220"},
    {21, "UL1D_RF_ID_QX2220M"}, {22, "UL1D_RF_ID_QX2240"},  {23, "UL1D_RF_ID_QX2250E1"},
    {24, "UL1D_RF_ID_QX2250"},  {25, "UL1D_RF_ID_QX2250M"}, {32, "UL1D_RF_ID_QX2260"},
    {33, "UL1D_RF_ID_QX2260M"}, {34, "UL1D_RF_ID_QX2270"},  {35, "UL1D_RF_ID_QX2280"},
    {36, "UL1D_RF_ID_QX2290"},
};

}  // namespace

const char* VELK_3Grf_GetRfChipIdName(uint32_t id) {
  return RfChipName(g_DefaultHandle, __func__, kChips, id);
}

VELK_RESULT VELK_3Grf_SetImmediateBSI_r(int handle, unsigned ms_timeout, const uint32_t* data) {
  return VELK_3Grf_SetInternal_r({handle, __func__}, ms_timeout, URF_TEST_CMD_SET_IMMEDIATE_BSI,
                                 "param.m_rBSIData", data, kUrfBadStatus);
}

VELK_RESULT VELK_3Grf_GetImmediateBSI_r(int handle, unsigned ms_timeout, const uint32_t* address,
                                        uint32_t* data) {
  return Exchange(handle, __func__, UrfCommand(URF_TEST_CMD_GET_IMMEDIATE_BSI))
      .Need(data)
      .Put("param.m_rBSIAddr", address)
      .Wait(Effective(ms_timeout))
      .Get("param.bsi_data", data);
}

VELK_RESULT VELK_3Grf_UbinModeSetup_r(int handle, unsigned ms_timeout, uint32_t fdd_mode) {
  return Exchange(handle, __func__, UrfCommand(URF_TEST_CMD_UBIN_MODE_SETUP))
      .Put("param.ubin_fdd_mode_init", static_cast<std::uint8_t>(fdd_mode))
      .Wait(Effective(ms_timeout))
      .Then(LogUrfMember, "param.ubinModeSteup.setup_result")
      .ExpectSet("param.ubinModeSteup.ok", kUrfFailed);
}
