// The record of special coefficients, in which each GSM transceiver has its part.
#include <iterator>
#include <string>

#include "ModemVELK/NVRAM/Records/cellular.h"
#include "velk/nvram_records.h"

using enum CodecFrame::Clearing;

namespace {

constexpr char kStruct[] = "l1cal_rfspecialcoef_T";
constexpr char kLid[] = "NVRAM_EF_L1_RFSPECIALCOEF_LID";

// The caller has two arrays, the record one of pairs.
void MoveWeights(RecordMover& mover, RF_AvgW_Coef_T& weights) {
  std::string root = "RFSpecialCoef.rx.qx2490_51rf.w_data[";
  const std::optional<bool> is_older = mover.LidHas(kLid, root + "0].w_re");
  if (!is_older) return mover.Fail(VELK_INTERNAL_DB_ERROR);
  if (!*is_older) {
    mover.trace().Warning().Print("%s(): rf_special_coefficient changed.", mover.function());
    root = "RFSpecialCoef.rx.qx2500_51rf.w_data[";
  }
  for (std::size_t i = 0; i < std::size(weights.w_re) && mover.ok(); ++i) {
    mover.Move(root + std::to_string(i) + "].w_re", &weights.w_re[i]);
    mover.Move(root + std::to_string(i) + "].w_im", &weights.w_im[i]);
  }
}

void MoveEpskLevels(RecordMover& mover, RF_EPSK_8PA_SPECIAL_Coef_T& table) {
  const std::string root = "RFSpecialCoef.tx.qx2560tx.data.";
  std::size_t levels = 16;
  if (!mover.LidHas(kLid, root + "GSM850_pa_vbias[8].pcl_index").value_or(false)) {
    mover.trace().Warning().Print("Guess this is an older load. Switched to 8-level.");
    levels = 8;
  }
  const struct {
    const char* name;
    RF_EPSK_PaLevel_T* entries;
    int last_pcl;
  } bands[] = {{"GSM850", table.GSM850_8pa_vbias, 19},
               {"GSM900", table.GSM900_8pa_vbias, 19},
               {"DCS1800", table.DCS1800_8pa_vbias, 15},
               {"PCS1900", table.PCS1900_8pa_vbias, 15}};
  for (const auto& band : bands) {
    mover.Move(root + band.name + "_pa_vbias", std::span(band.entries, levels));
  }
  if (!mover.is_composing() || !mover.ok()) return;
  for (const auto& band : bands) {
    const int last_pcl = band.entries[levels - 1].pcl_index;
    if (last_pcl == -1 || last_pcl == band.last_pcl) continue;
    mover.trace().Error().Print("%s(): %s_8pa_vbias[%zu].pcl_index != %d", mover.function(),
                                band.name, levels - 1, band.last_pcl);
    return mover.Fail(VELK_NVRAM_VALUE_ILLEGAL);
  }
}

constexpr Codec<RF_AvgW_Coef_T> kAverageWeights{
    {.struct_name = kStruct, .clears_buffer = false, .clearing = kKeepsRecord}, MoveWeights};
constexpr Codec<ad6546tx> kAd6546{
    {.struct_name = kStruct, .root = "RFSpecialCoef.tx.ad6546tx", .clears_buffer = false}};
constexpr Codec<RF_EPSK_8PA_SPECIAL_Coef_T> kEpskLevels{{.struct_name = kStruct,
                                                         .clears_buffer = false,
                                                         .clearing = kKeepsRecord,
                                                         .decomposes_unloaded = true},
                                                        MoveEpskLevels};

}  // namespace

constexpr Codec<RF_SKY74045_Coef_T> kSky74045{{kStruct, "RFSpecialCoef.rx.skyip2"}};
constexpr Codec<RF_SKY74117_Coef_T> kSky74117{{kStruct, "RFSpecialCoef.rx.sky117ip2"}};
constexpr Codec<RF_QX2090B_Coef_T> kQx2090B{{kStruct, "RFSpecialCoef.rx.qx2090ip2"}};
constexpr Codec<RF_BRIGHT5P_Coef_T> kBright5P{{kStruct, "RFSpecialCoef.tx.b5ptx.data"}};
constexpr Codec<qx2100tx> kQx2100PaBias{
    {.struct_name = kStruct, .root = "RFSpecialCoef.tx.qx2100tx.data", .clears_buffer = false}};

VELK_RESULT VELK_NVRAM_RFSpecialCoef_Len_r(int handle, int* len) {
  return kSky74045.Length({handle, __func__}, len);
}

VELK_RESULT VELK_NVRAM_Compose_SKY74045_RFSpecialCoef_r(int handle,
                                                        const RF_SKY74045_Coef_T* rf_mod_coef,
                                                        char* buf, int buf_len) {
  return kSky74045.Compose({handle, __func__}, rf_mod_coef, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_Decompose_SKY74045_RFSpecialCoef_r(int handle,
                                                          RF_SKY74045_Coef_T* rf_mod_coef,
                                                          const char* buf, int buf_len) {
  return kSky74045.Decompose({handle, __func__}, rf_mod_coef, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_Compose_SKY74117_RFSpecialCoef_r(int handle,
                                                        const RF_SKY74117_Coef_T* rf_mod_coef,
                                                        char* buf, int buf_len) {
  return kSky74117.Compose({handle, __func__}, rf_mod_coef, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_Decompose_SKY74117_RFSpecialCoef_r(int handle,
                                                          RF_SKY74117_Coef_T* rf_mod_coef,
                                                          const char* buf, int buf_len) {
  return kSky74117.Decompose({handle, __func__}, rf_mod_coef, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_Compose_QX2090B_RFSpecialCoef_r(int handle,
                                                       const RF_QX2090B_Coef_T* rf_mod_coef,
                                                       char* buf, int buf_len) {
  return kQx2090B.Compose({handle, __func__}, rf_mod_coef, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_Decompose_QX2090B_RFSpecialCoef_r(int handle, RF_QX2090B_Coef_T* rf_mod_coef,
                                                         const char* buf, int buf_len) {
  return kQx2090B.Decompose({handle, __func__}, rf_mod_coef, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_Compose_BRIGHT5P_RFSpecialCoef_r(int handle,
                                                        const RF_BRIGHT5P_Coef_T* rf_mod_coef,
                                                        char* buf, int buf_len) {
  return kBright5P.Compose({handle, __func__}, rf_mod_coef, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_Decompose_BRIGHT5P_RFSpecialCoef_r(int handle,
                                                          RF_BRIGHT5P_Coef_T* rf_mod_coef,
                                                          const char* buf, int buf_len) {
  return kBright5P.Decompose({handle, __func__}, rf_mod_coef, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_Compose_QX2100tx_PaVbias_r(int handle, const qx2100tx* pavbias, char* buf,
                                                  int buf_len) {
  return kQx2100PaBias.Compose({handle, __func__}, pavbias, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_Decompose_QX2100tx_PaVbias_r(int handle, qx2100tx* pavbias, const char* buf,
                                                    int buf_len) {
  return kQx2100PaBias.Decompose({handle, __func__}, pavbias, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_Compose_AvgW_RFSpecialCoef_r(int handle, const RF_AvgW_Coef_T* rf_mod_coef,
                                                    char* buf, int buf_len) {
  return kAverageWeights.Compose({handle, __func__}, rf_mod_coef, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_Decompose_AvgW_RFSpecialCoef_r(int handle, RF_AvgW_Coef_T* rf_mod_coef,
                                                      const char* buf, int buf_len) {
  return kAverageWeights.Decompose({handle, __func__}, rf_mod_coef, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_Compose_ad6546tx_r(int handle, const ad6546tx* tx, char* buf, int buf_len) {
  return kAd6546.Compose({handle, __func__}, tx, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_Decompose_ad6546tx_r(int handle, ad6546tx* tx, const char* buf,
                                            int buf_len) {
  return kAd6546.Decompose({handle, __func__}, tx, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_Compose_EPSKtxPaOctLevData_r(int handle,
                                                    const RF_EPSK_8PA_SPECIAL_Coef_T* tbl,
                                                    char* buf, int buf_len) {
  return kEpskLevels.Compose({handle, __func__}, tbl, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_DeCompose_EPSKtxPaOctLevData_r(int handle, RF_EPSK_8PA_SPECIAL_Coef_T* tbl,
                                                      const char* buf, int buf_len) {
  return kEpskLevels.Decompose({handle, __func__}, tbl, buf, buf_len);
}
