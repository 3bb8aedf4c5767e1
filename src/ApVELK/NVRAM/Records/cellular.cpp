// The records of the modem's radios and its IMEI, where the application processor keeps them.
#include "ModemVELK/NVRAM/Records/cellular.h"

#include "ApVELK/NVRAM/Records/ap_codec.h"
#include "ModemVELK/NVRAM/Records/imei.h"

namespace {

// These two know no older layouts here.
constexpr Codec<l1cal_crystalAfcData_T> kApCrystalAfc{
    {.struct_name = "l1cal_crystalAfcData_T",
     .length = CodecFrame::kWholeRecord,
     .clearing = CodecFrame::kClearsCheckedRecord}};
constexpr MemberRule kWithoutLevels[] = {LeftOut("pa_dc2dc")};
constexpr Codec<ul1cal_txdacData_T> kApTxDac{
    {.struct_name = "ul1cal_txdacData_T", .rules = kWithoutLevels}};

}  // namespace

VELK_RESULT SP_VELK_NVRAM_Calculate_IMEI_CD_r(int handle, const char* imei, unsigned short* p_cd) {
  return CalculateImeiCheckDigit(OnAp(handle, __func__), imei, p_cd);
}

VELK_RESULT SP_VELK_NVRAM_IMEISV_Len_r(int handle, int* len) {
  return GetNVRAMStructureSize(handle, __func__, len, kImeiStruct);
}

VELK_RESULT SP_VELK_NVRAM_Compose_IMEISV_ex_r(int handle, const IMEISV_struct_T* p_imeisv,
                                              char* buf, int buf_len, bool check_cd) {
  return ComposeImei(OnAp(handle, __func__), p_imeisv, buf, buf_len, check_cd);
}

VELK_RESULT SP_VELK_NVRAM_Decompose_IMEISV_r(int handle, IMEISV_struct_T* p_imeisv, const char* buf,
                                             int buf_len) {
  return DecomposeImei(OnAp(handle, __func__), p_imeisv, buf, buf_len);
}

VELK_RESULT SP_VELK_NVRAM_Compose_IMEISV_r(int handle, const IMEISV_struct_T* p_imeisv, char* buf,
                                           int buf_len) {
  return ComposeImei({handle, __func__}, p_imeisv, buf, buf_len, true);
}

VELK_RESULT SP_VELK_NVRAM_Compose_IMEISV_NoCheck_r(int handle, const IMEISV_struct_T* p_imeisv,
                                                   char* buf, int buf_len) {
  return ComposeImei({handle, __func__}, p_imeisv, buf, buf_len, false);
}

VELK_RESULT SP_VELK_NVRAM_agcPathLoss_Len_r(int handle, int* len) {
  return GetNVRAMStructureSize(handle, __func__, len, kAgcPathLoss.frame.struct_name);
}

VELK_RESULT SP_VELK_NVRAM_Compose_agcPathLoss_r(int handle, const l1cal_agcPathLoss_T* loss,
                                                char* buf, int buf_len) {
  return kAgcPathLoss.Compose(OnAp(handle, __func__), loss, buf, buf_len);
}

VELK_RESULT SP_VELK_NVRAM_Decompose_agcPathLoss_r(int handle, l1cal_agcPathLoss_T* loss,
                                                  const char* buf, int buf_len) {
  return kAgcPathLoss.Decompose(OnAp(handle, __func__), loss, buf, buf_len);
}

VELK_RESULT SP_VELK_NVRAM_rampTable_Len_r(int handle, int* len) {
  return GetNVRAMStructureSize(handle, __func__, len, kRampTable.frame.struct_name);
}

VELK_RESULT SP_VELK_NVRAM_Compose_rampTable_r(int handle, const l1cal_rampTable_T* tbl, char* buf,
                                              int buf_len) {
  return kRampTable.Compose(OnAp(handle, __func__), tbl, buf, buf_len);
}

VELK_RESULT SP_VELK_NVRAM_Decompose_rampTable_r(int handle, l1cal_rampTable_T* tbl, const char* buf,
                                                int buf_len) {
  return kRampTable.Decompose(OnAp(handle, __func__), tbl, buf, buf_len);
}

VELK_RESULT SP_VELK_NVRAM_rampTable_Len_Ex_r(int handle, int* len) {
  return GetNVRAMStructureSize(handle, __func__, len, kRampTableEx.frame.struct_name);
}

VELK_RESULT SP_VELK_NVRAM_Compose_rampTable_Ex_r(int handle, const l1cal_rampTable_T_Ex* tbl,
                                                 char* buf, int buf_len) {
  return kRampTableEx.Compose(OnAp(handle, __func__), tbl, buf, buf_len);
}

VELK_RESULT SP_VELK_NVRAM_Decompose_rampTable_Ex_r(int handle, l1cal_rampTable_T_Ex* tbl,
                                                   const char* buf, int buf_len) {
  return kRampTableEx.Decompose(OnAp(handle, __func__), tbl, buf, buf_len);
}

VELK_RESULT SP_VELK_NVRAM_rampTable_Len_Ex2_r(int handle, int* len) {
  return GetNVRAMStructureSize(handle, __func__, len, kRampTableEx2.frame.struct_name);
}

VELK_RESULT SP_VELK_NVRAM_Compose_rampTable_Ex2_r(int handle, const l1cal_rampTable_T_Ex2* tbl,
                                                  char* buf, int buf_len) {
  return kRampTableEx2.Compose(OnAp(handle, __func__), tbl, buf, buf_len);
}

VELK_RESULT SP_VELK_NVRAM_Decompose_rampTable_Ex2_r(int handle, l1cal_rampTable_T_Ex2* tbl,
                                                    const char* buf, int buf_len) {
  return kRampTableEx2.Decompose(OnAp(handle, __func__), tbl, buf, buf_len);
}

VELK_RESULT SP_VELK_NVRAM_interRampData_Len_r(int handle, int* len) {
  return GetNVRAMStructureSize(handle, __func__, len, kInterRamp.frame.struct_name);
}

VELK_RESULT SP_VELK_NVRAM_Compose_interRampData_r(int handle, const l1cal_interRampData_T* tbl,
                                                  char* buf, int buf_len) {
  return kInterRamp.Compose(OnAp(handle, __func__), tbl, buf, buf_len);
}

VELK_RESULT SP_VELK_NVRAM_Decompose_interRampData_r(int handle, l1cal_interRampData_T* tbl,
                                                    const char* buf, int buf_len) {
  return kInterRamp.Decompose(OnAp(handle, __func__), tbl, buf, buf_len);
}

VELK_RESULT SP_VELK_NVRAM_EPSK_interRampData_Len_r(int handle, int* len) {
  return GetNVRAMStructureSize(handle, __func__, len, kEpskInterRamp.frame.struct_name);
}

VELK_RESULT SP_VELK_NVRAM_Compose_EPSK_interRampData_r(int handle,
                                                       const l1cal_EPSK_interRampData_T* tbl,
                                                       char* buf, int buf_len) {
  return kEpskInterRamp.Compose(OnAp(handle, __func__), tbl, buf, buf_len);
}

VELK_RESULT SP_VELK_NVRAM_Decompose_EPSK_interRampData_r(int handle,
                                                         l1cal_EPSK_interRampData_T* tbl,
                                                         const char* buf, int buf_len) {
  return kEpskInterRamp.Decompose(OnAp(handle, __func__), tbl, buf, buf_len);
}

VELK_RESULT SP_VELK_NVRAM_crystalAfcData_Len_r(int handle, int* len) {
  return GetNVRAMStructureSize(handle, __func__, len, kApCrystalAfc.frame.struct_name);
}

VELK_RESULT SP_VELK_NVRAM_Compose_crystalAfcData_r(int handle, const l1cal_crystalAfcData_T* xo_afc,
                                                   char* buf, int buf_len) {
  return kApCrystalAfc.Compose(OnAp(handle, __func__), xo_afc, buf, buf_len);
}

VELK_RESULT SP_VELK_NVRAM_Decompose_crystalAfcData_r(int handle, l1cal_crystalAfcData_T* xo_afc,
                                                     const char* buf, int buf_len) {
  return kApCrystalAfc.Decompose(OnAp(handle, __func__), xo_afc, buf, buf_len);
}

VELK_RESULT SP_VELK_NVRAM_BBTXParameters_Len_r(int handle, int* len) {
  return GetNVRAMStructureSize(handle, __func__, len, kBasebandTx.frame.struct_name);
}

VELK_RESULT SP_VELK_NVRAM_Compose_BBTXParameters_r(int handle, const BBTXParameters_T* bbtx,
                                                   char* buf, int buf_len) {
  return kBasebandTx.Compose(OnAp(handle, __func__), bbtx, buf, buf_len);
}

VELK_RESULT SP_VELK_NVRAM_Decompose_BBTXParameters_r(int handle, BBTXParameters_T* bbtx,
                                                     const char* buf, int buf_len) {
  return kBasebandTx.Decompose(OnAp(handle, __func__), bbtx, buf, buf_len);
}

VELK_RESULT SP_VELK_NVRAM_RFSpecialCoef_Len_r(int handle, int* len) {
  return GetNVRAMStructureSize(handle, __func__, len, kSky74045.frame.struct_name);
}

VELK_RESULT SP_VELK_NVRAM_Compose_SKY74045_RFSpecialCoef_r(int handle,
                                                           const RF_SKY74045_Coef_T* rf_mod_coef,
                                                           char* buf, int buf_len) {
  return kSky74045.Compose(OnAp(handle, __func__), rf_mod_coef, buf, buf_len);
}

VELK_RESULT SP_VELK_NVRAM_Decompose_SKY74045_RFSpecialCoef_r(int handle,
                                                             RF_SKY74045_Coef_T* rf_mod_coef,
                                                             const char* buf, int buf_len) {
  return kSky74045.Decompose(OnAp(handle, __func__), rf_mod_coef, buf, buf_len);
}

VELK_RESULT SP_VELK_NVRAM_Compose_SKY74117_RFSpecialCoef_r(int handle,
                                                           const RF_SKY74117_Coef_T* rf_mod_coef,
                                                           char* buf, int buf_len) {
  return kSky74117.Compose(OnAp(handle, __func__), rf_mod_coef, buf, buf_len);
}

VELK_RESULT SP_VELK_NVRAM_Decompose_SKY74117_RFSpecialCoef_r(int handle,
                                                             RF_SKY74117_Coef_T* rf_mod_coef,
                                                             const char* buf, int buf_len) {
  return kSky74117.Decompose(OnAp(handle, __func__), rf_mod_coef, buf, buf_len);
}

VELK_RESULT SP_VELK_NVRAM_Compose_QX2090B_RFSpecialCoef_r(int handle,
                                                          const RF_QX2090B_Coef_T* rf_mod_coef,
                                                          char* buf, int buf_len) {
  return kQx2090B.Compose(OnAp(handle, __func__), rf_mod_coef, buf, buf_len);
}

VELK_RESULT SP_VELK_NVRAM_Decompose_QX2090B_RFSpecialCoef_r(int handle,
                                                            RF_QX2090B_Coef_T* rf_mod_coef,
                                                            const char* buf, int buf_len) {
  return kQx2090B.Decompose(OnAp(handle, __func__), rf_mod_coef, buf, buf_len);
}

VELK_RESULT SP_VELK_NVRAM_Compose_BRIGHT5P_RFSpecialCoef_r(int handle,
                                                           const RF_BRIGHT5P_Coef_T* rf_mod_coef,
                                                           char* buf, int buf_len) {
  return kBright5P.Compose(OnAp(handle, __func__), rf_mod_coef, buf, buf_len);
}

VELK_RESULT SP_VELK_NVRAM_Decompose_BRIGHT5P_RFSpecialCoef_r(int handle,
                                                             RF_BRIGHT5P_Coef_T* rf_mod_coef,
                                                             const char* buf, int buf_len) {
  return kBright5P.Decompose(OnAp(handle, __func__), rf_mod_coef, buf, buf_len);
}

VELK_RESULT SP_VELK_NVRAM_Compose_QX2100tx_PaVbias_r(int handle, const qx2100tx* pavbias, char* buf,
                                                     int buf_len) {
  return kQx2100PaBias.Compose(OnAp(handle, __func__), pavbias, buf, buf_len);
}

VELK_RESULT SP_VELK_NVRAM_Decompose_QX2100tx_PaVbias_r(int handle, qx2100tx* pavbias,
                                                       const char* buf, int buf_len) {
  return kQx2100PaBias.Decompose(OnAp(handle, __func__), pavbias, buf, buf_len);
}

VELK_RESULT SP_VELK_NVRAM_3G_Compose_tempdacData_r(int handle, const ul1cal_tempdacData_T* dac,
                                                   char* buf, int buf_len) {
  return kWcdmaTemperatureDac.Compose(OnAp(handle, __func__), dac, buf, buf_len);
}

VELK_RESULT SP_VELK_NVRAM_3G_Decompose_tempdacData_r(int handle, ul1cal_tempdacData_T* dac,
                                                     const char* buf, int buf_len) {
  return kWcdmaTemperatureDac.Decompose(OnAp(handle, __func__), dac, buf, buf_len);
}

VELK_RESULT SP_VELK_NVRAM_3G_Compose_pathlossData_r(int handle, const ul1cal_pathlossData_T* loss,
                                                    char* buf, int buf_len) {
  return kWcdmaPathLoss.Compose(OnAp(handle, __func__), loss, buf, buf_len);
}

VELK_RESULT SP_VELK_NVRAM_3G_Decompose_pathlossData_r(int handle, ul1cal_pathlossData_T* loss,
                                                      const char* buf, int buf_len) {
  return kWcdmaPathLoss.Decompose(OnAp(handle, __func__), loss, buf, buf_len);
}

VELK_RESULT SP_VELK_NVRAM_3G_Compose_txdacData_r(int handle, const ul1cal_txdacData_T* txdac,
                                                 char* buf, int buf_len) {
  return kApTxDac.Compose(OnAp(handle, __func__), txdac, buf, buf_len);
}

VELK_RESULT SP_VELK_NVRAM_3G_Decompose_txdacData_r(int handle, ul1cal_txdacData_T* txdac,
                                                   const char* buf, int buf_len) {
  return kApTxDac.Decompose(OnAp(handle, __func__), txdac, buf, buf_len);
}
