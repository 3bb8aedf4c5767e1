// Measurements of what the WCDMA radio receives.
#include "ModemVELK/RF/WCDMA/urf.h"

VELK_RESULT VELK_3Grf_RxDpch_r(int handle, unsigned ms_timeout, const URfTestCmdRxDpch* req,
                               URfTestResultRxDpch* cnf) {
  return Exchange(handle, __func__, UrfCommand(URF_TEST_CMD_RX_DPCH))
      .Need(cnf)
      .Put("param.rxdpch", req)
      .Wait(Effective(ms_timeout))
      .Get("param.rx_dpch", cnf);
}

VELK_RESULT VELK_3Grf_Rssi_r(int handle, unsigned ms_timeout, const URfTestCmdRSSI* req,
                             URfTestResultRSSI* cnf) {
  return Exchange(handle, __func__, UrfCommand(URF_TEST_CMD_RSSI, "RSSI"))
      .Need(cnf)
      .PutPeer("URfTestCmdRSSI", req)
      .Wait(Effective(ms_timeout))
      .GetPeer("URfTestResultRSSI", cnf);
}

VELK_RESULT VELK_3Grf_RxDRssi_r(int handle, unsigned ms_timeout, const URfTestCmdRSSI* req,
                                URfTestResultRSSIRxD* cnf) {
  return Exchange(handle, __func__, UrfCommand(URF_TEST_CMD_RSSI_RXD, "RSSI"))
      .Need(cnf)
      .PutPeer("URfTestCmdRSSI", req)
      .Wait(Effective(ms_timeout))
      .GetPeer("URfTestResultRSSIRxD", cnf);
}

VELK_RESULT VELK_3Grf_ContinuousRX_r(int handle, unsigned ms_timeout, const URfTestCmdRSSI* req) {
  return Exchange(handle, __func__, UrfCommand(URF_TEST_CMD_CONTINUOUS_RX))
      .PutPeer("URfTestCmdRSSI", req)
      .Wait(Effective(ms_timeout))
      .ExpectSet("param.ok", kUrfBadStatus);
}

VELK_RESULT VELK_3Grf_Lpm_Rssi_r(int handle, unsigned ms_timeout, const URfTestCmdLPMRSSI* req,
                                 URfTestResultRSSI* cnf) {
  return Exchange(handle, __func__, UrfCommand(URF_TEST_CMD_RSSI_LPM, "RSSI"))
      .Need(cnf)
      .PutPeer("URfTestCmdLPMRSSI", req)
      .Wait(Effective(ms_timeout))
      .GetPeer("URfTestResultRSSI", cnf);
}

VELK_RESULT VELK_3Grf_Lpm_RxDRssi_r(int handle, unsigned ms_timeout, const URfTestCmdLPMRSSI* req,
                                    URfTestResultRSSIRxD* cnf) {
  return Exchange(handle, __func__, UrfCommand(URF_TEST_CMD_RSSI_RXD_LPM, "RSSI"))
      .Need(cnf)
      .PutPeer("URfTestCmdLPMRSSI", req)
      .Wait(Effective(ms_timeout))
      .GetPeer("URfTestResultRSSIRxD", cnf);
}

VELK_RESULT VELK_3Grf_Lpm_ContinuousRX_r(int handle, unsigned ms_timeout,
                                         const URfTestCmdLPMRSSI* req) {
  return Exchange(handle, __func__, UrfCommand(URF_TEST_CMD_CONTINUOUS_RX_LPM))
      .PutPeer("URfTestCmdLPMRSSI", req)
      .Wait(Effective(ms_timeout))
      .ExpectSet("param.ok", kUrfBadStatus);
}

VELK_RESULT VELK_3Grf_ELNA_Rssi_r(int handle, unsigned ms_timeout, const URfTestCmdELNARSSI* req,
                                  URfTestResultELNARSSI* cnf) {
  return Exchange(handle, __func__, UrfCommand(URF_TEST_CMD_GET_RSSI_ELNA, "RSSI"))
      .Need(cnf)
      .PutPeer("URfTestCmdELNARSSI", req)
      .Wait(Effective(ms_timeout))
      .GetPeer("URfTestResultELNARSSI", cnf);
}

VELK_RESULT VELK_3Grf_ELNA_ContinuousRssi_r(int handle, unsigned ms_timeout,
                                            const URfTestCmdELNARSSI* req) {
  return Exchange(handle, __func__, UrfCommand(URF_TEST_CMD_GET_CONTINUOUS_RSSI_ELNA))
      .PutPeer("URfTestCmdELNARSSI", req)
      .Wait(Effective(ms_timeout))
      .ExpectSet("param.ok", kUrfBadStatus);
}

VELK_RESULT VELK_3Grf_RxGainSweep_r(int handle, unsigned ms_timeout,
                                    const URfTestCmdRxGainSweep* req,
                                    URfTestResultRxGainSweep* cnf) {
  return Exchange(handle, __func__, UrfCommand(URF_TEST_CMD_RX_GAIN_SWEEP, "RX Gain Sweep"))
      .Need(cnf)
      .PutPeer("URfTestCmdRxGainSweep", req)
      .Wait(Effective(ms_timeout))
      .GetPeer("URfTestResultRxGainSweep", cnf);
}

VELK_RESULT VELK_3Grf_Rscp_r(int handle, unsigned ms_timeout, const URfTestCmdRSCP* req,
                             URfTestResultRSCP* cnf) {
  return Exchange(handle, __func__, UrfCommand(URF_TEST_CMD_RSCP, "RSCP"))
      .Need(cnf)
      .Put("param.rscp", req)
      .Wait(Effective(ms_timeout))
      .GetPeer("URfTestResultRSCP", cnf);
}

VELK_RESULT VELK_3Grf_RscpV3_r(int handle, unsigned ms_timeout, const URfTestCmdRSCPV3* req,
                               URfTestResultRSCP* cnf) {
  return Exchange(handle, __func__, UrfCommand(URF_TEST_CMD_RSCP_V3, "RSCP"))
      .Need(cnf)
      .Put("param.rscp_v3", req)
      .Wait(Effective(ms_timeout))
      .GetPeer("URfTestResultRSCP", cnf);
}

VELK_RESULT VELK_3Grf_QueryCurrentLnaMode_r(int handle, unsigned ms_timeout, uint8_t* mode) {
  return Exchange(handle, __func__, UrfCommand(URF_TEST_CMD_GET_CURRENT_LNA_MODE))
      .Need(mode)
      .Wait(Effective(ms_timeout))
      .Get("param.currentLnaMode", mode);
}

VELK_RESULT VELK_3Grf_QueryCurrentRxDLnaMode_r(int handle, unsigned ms_timeout, uint8_t* mode) {
  return Exchange(handle, __func__, UrfCommand(URF_TEST_CMD_GET_CURRENT_RXD_LNA_MODE))
      .Need(mode)
      .Wait(Effective(ms_timeout))
      .Get("param.currentLnaMode", mode);
}

VELK_RESULT VELK_3Grf_SetRxBandwidth_r(int handle, unsigned ms_timeout, uint32_t is_5mhz) {
  return VELK_3Grf_SetInternal_r({handle, __func__}, ms_timeout, URF_TEST_CMD_SET_RX_BANDWIDTH,
                                 "param.is_5mhz", static_cast<std::uint8_t>(is_5mhz));
}

VELK_RESULT VELK_3Grf_SetRxAntenna_r(int handle, unsigned ms_timeout, uint32_t is_main) {
  return VELK_3Grf_SetInternal_r({handle, __func__}, ms_timeout, URF_TEST_CMD_SET_RX_ANTENNA,
                                 "param.is_main", static_cast<std::uint8_t>(is_main));
}

VELK_RESULT VELK_3Grf_Set_Initial_Cellpower_r(int handle, unsigned ms_timeout, uint32_t power) {
  return VELK_3Grf_SetInternal_r({handle, __func__}, ms_timeout, URF_TEST_CMD_SET_ICS_CELL_POWER,
                                 "param.m_i4IcsCellPower", static_cast<std::int32_t>(power));
}

VELK_RESULT VELK_3Grf_ReplaceGainTableforCal_r(int handle, unsigned ms_timeout,
                                               const uint8_t* table_type, int8_t* current_table) {
  return Exchange(handle, __func__, UrfCommand(URF_TEST_CMD_REPLACE_GAIN_TABLE_FOR_CAL))
      .Need(current_table)
      .Put("param.m_u1TableType", table_type)
      .Wait(Effective(ms_timeout))
      .Get("param.replace_gain_table.m_i1CurGainTableState", current_table)
      .ExpectSet("param.replace_gain_table.ok", kUrfRefused);
}
