// The records of the Wi-Fi radio.
#include "ApVELK/NVRAM/Records/ap_codec.h"

namespace {

constexpr Codec<WiFi_MacAddress_S> kMacAddress{{"WIFI_CFG_PARAM_STRUCT"}};
constexpr Codec<WiFi_TxPower_2400M_S> kTxPower2400{{"wndrv_cal_txpwr_2400M_struct"}};
constexpr Codec<WiFi_TxPower_5000M_S> kTxPower5000{{"wndrv_cal_txpwr_5000M_struct"}};
constexpr Codec<WiFi_DAC_DC_Offset_S> kDacOffset{{"wndrv_cal_dac_dc_offset_struct"}};
constexpr Codec<WiFi_ALC_2400M_S> kLevelControl{{"wndrv_cal_tx_ALC_2400M_struct"}};
constexpr Codec<WiFi_TxALC_2400M_S> kLevelSlopes{{"wndrv_cal_ALC_Slope_2400M_struct"}};

}  // namespace

VELK_RESULT SP_VELK_NVRAM_WiFi_MacAddress_Len_r(int handle, int* len) {
  return GetNVRAMStructureSize(handle, __func__, len, kMacAddress.frame.struct_name);
}

VELK_RESULT SP_VELK_NVRAM_WiFi_Compose_MacAddress_r(int handle, const WiFi_MacAddress_S* mac,
                                                    char* buf, int buf_len) {
  return kMacAddress.Compose(OnAp(handle, __func__), mac, buf, buf_len);
}

VELK_RESULT SP_VELK_NVRAM_WiFi_Decompose_MacAddress_r(int handle, WiFi_MacAddress_S* mac,
                                                      const char* buf, int buf_len) {
  return kMacAddress.Decompose(OnAp(handle, __func__), mac, buf, buf_len);
}

VELK_RESULT SP_VELK_NVRAM_WiFi_TxPower2400M_Len_r(int handle, int* len) {
  return GetNVRAMStructureSize(handle, __func__, len, kTxPower2400.frame.struct_name);
}

VELK_RESULT SP_VELK_NVRAM_WiFi_Compose_TxPower2400M_r(int handle, const WiFi_TxPower_2400M_S* txpwr,
                                                      char* buf, int buf_len) {
  return kTxPower2400.Compose(OnAp(handle, __func__), txpwr, buf, buf_len);
}

VELK_RESULT SP_VELK_NVRAM_WiFi_Decompose_TxPower2400M_r(int handle, WiFi_TxPower_2400M_S* txpwr,
                                                        const char* buf, int buf_len) {
  return kTxPower2400.Decompose(OnAp(handle, __func__), txpwr, buf, buf_len);
}

VELK_RESULT SP_VELK_NVRAM_WiFi_TxPower5000M_Len_r(int handle, int* len) {
  return GetNVRAMStructureSize(handle, __func__, len, kTxPower5000.frame.struct_name);
}

VELK_RESULT SP_VELK_NVRAM_WiFi_Compose_TxPower5000M_r(int handle, const WiFi_TxPower_5000M_S* txpwr,
                                                      char* buf, int buf_len) {
  return kTxPower5000.Compose(OnAp(handle, __func__), txpwr, buf, buf_len);
}

VELK_RESULT SP_VELK_NVRAM_WiFi_Decompose_TxPower5000M_r(int handle, WiFi_TxPower_5000M_S* txpwr,
                                                        const char* buf, int buf_len) {
  return kTxPower5000.Decompose(OnAp(handle, __func__), txpwr, buf, buf_len);
}

VELK_RESULT SP_VELK_NVRAM_WiFi_DacDcOffset_Len_r(int handle, int* len) {
  return GetNVRAMStructureSize(handle, __func__, len, kDacOffset.frame.struct_name);
}

VELK_RESULT SP_VELK_NVRAM_WiFi_Compose_DacDcOffset_r(int handle, const WiFi_DAC_DC_Offset_S* dac,
                                                     char* buf, int buf_len) {
  return kDacOffset.Compose(OnAp(handle, __func__), dac, buf, buf_len);
}

VELK_RESULT SP_VELK_NVRAM_WiFi_Decompose_DacDcOffset_r(int handle, WiFi_DAC_DC_Offset_S* dac,
                                                       const char* buf, int buf_len) {
  return kDacOffset.Decompose(OnAp(handle, __func__), dac, buf, buf_len);
}

VELK_RESULT SP_VELK_NVRAM_WiFi_ALC_2400M_Len_r(int handle, int* len) {
  return GetNVRAMStructureSize(handle, __func__, len, kLevelControl.frame.struct_name);
}

VELK_RESULT SP_VELK_NVRAM_WiFi_Compose_ALC_2400M_r(int handle, const WiFi_ALC_2400M_S* alc,
                                                   char* buf, int buf_len) {
  return kLevelControl.Compose(OnAp(handle, __func__), alc, buf, buf_len);
}

VELK_RESULT SP_VELK_NVRAM_WiFi_Decompose_ALC_2400M_r(int handle, WiFi_ALC_2400M_S* alc,
                                                     const char* buf, int buf_len) {
  return kLevelControl.Decompose(OnAp(handle, __func__), alc, buf, buf_len);
}

VELK_RESULT SP_VELK_NVRAM_WiFi_TxALC2400M_Len_r(int handle, int* len) {
  return GetNVRAMStructureSize(handle, __func__, len, kLevelSlopes.frame.struct_name);
}

VELK_RESULT SP_VELK_NVRAM_WiFi_Compose_TxALC2400M_r(int handle, const WiFi_TxALC_2400M_S* txalc,
                                                    char* buf, int buf_len) {
  return kLevelSlopes.Compose(OnAp(handle, __func__), txalc, buf, buf_len);
}

VELK_RESULT SP_VELK_NVRAM_WiFi_Decompose_TxALC2400M_r(int handle, WiFi_TxALC_2400M_S* txalc,
                                                      const char* buf, int buf_len) {
  return kLevelSlopes.Decompose(OnAp(handle, __func__), txalc, buf, buf_len);
}
