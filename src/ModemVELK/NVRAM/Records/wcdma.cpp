// The records of the WCDMA radio.
#include <type_traits>
#include <vector>

#include "ModemVELK/NVRAM/Records/cellular.h"
#include "velk/nvram_records.h"

namespace {

template <class Data>
void MoveTxDac(RecordMover& mover, Data& data) {
  const auto has = [&](const char* path) {
    return mover.LidHas(mover.band_lid(), path).value_or(false);
  };
  const bool bDc2Dc2Level = has("txdacData.pa_dc2dc");
  std::vector<MemberRule> rules{bDc2Dc2Level ? Called("dc2dc_dac", "dc2dc_level")
                                             : LeftOut("pa_dc2dc")};
  if constexpr (std::is_same_v<Data, ul1cal_txdacData_T_B>) {
    const bool bDacNumExceed10 = has("txdacData.power_dac[0].vga_dac[10]");
    if (!bDacNumExceed10) rules.push_back(First("vga_dac", 10));
    mover.trace().Info().Print(
        "%s(): NVRAM structure characterisitcs:bDc2Dc2Level(%d), bDacNumExceed10(%d) ",
        mover.function(), bDc2Dc2Level, bDacNumExceed10);
  } else {
    mover.trace().Info().Print("%s(): NVRAM structure characterisitcs:bDc2Dc2Level(%d) ",
                               mover.function(), bDc2Dc2Level);
  }
  mover.Move({}, &data, rules);
}

constexpr CodecFrame kTxDacFrame{.struct_name = "ul1cal_txdacData_T",
                                 .band_lid = "NVRAM_EF_UL1_TXDAC_BAND"};
constexpr MemberRule kFirstColumn[] = {First("vga_comp_by_temperature", 1)};

constexpr Codec<ul1cal_pathlossRxdData_T> kDiversityPathLoss{{"ul1cal_pathlossRxdData_T"}};
constexpr Codec<ul1Cal_txPaDriftCompData_T> kPaDrift{{"ul1cal_txPaDriftCompData_T"}};
constexpr Codec<ul1cal_txPrachTmCompData_T> kPrach{
    {.struct_name = "ul1cal_txPrachTmCompData_T", .rules = kFirstColumn}};
constexpr Codec<ul1cal_txdacData_T> kTxDac{kTxDacFrame, MoveTxDac};
constexpr Codec<ul1cal_txdacData_T_B> kTxDacB{kTxDacFrame, MoveTxDac};
constexpr Codec<ul1cal_txPaOctLevData_T> kPaLevels{
    {.struct_name = "ul1cal_txPaOctLevData_T", .band_lid = "NVRAM_EF_UL1_TXPAOCTLEV_BAND"}};

}  // namespace

constexpr Codec<ul1cal_tempdacData_T> kWcdmaTemperatureDac{{"ul1cal_tempdacData_T"}};
constexpr Codec<ul1cal_pathlossData_T> kWcdmaPathLoss{{"ul1cal_pathlossData_T"}};

VELK_RESULT VELK_NVRAM_3G_Compose_tempdacData_r(int handle, const ul1cal_tempdacData_T* dac,
                                                char* buf, int buf_len) {
  return kWcdmaTemperatureDac.Compose({handle, __func__}, dac, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_3G_Decompose_tempdacData_r(int handle, ul1cal_tempdacData_T* dac,
                                                  const char* buf, int buf_len) {
  return kWcdmaTemperatureDac.Decompose({handle, __func__}, dac, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_3G_Compose_pathlossData_r(int handle, const ul1cal_pathlossData_T* loss,
                                                 char* buf, int buf_len) {
  return kWcdmaPathLoss.Compose({handle, __func__}, loss, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_3G_Decompose_pathlossData_r(int handle, ul1cal_pathlossData_T* loss,
                                                   const char* buf, int buf_len) {
  return kWcdmaPathLoss.Decompose({handle, __func__}, loss, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_3G_Compose_pathlossRxdData_r(int handle,
                                                    const ul1cal_pathlossRxdData_T* loss, char* buf,
                                                    int buf_len) {
  return kDiversityPathLoss.Compose({handle, __func__}, loss, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_3G_Decompose_pathlossRxdData_r(int handle, ul1cal_pathlossRxdData_T* loss,
                                                      const char* buf, int buf_len) {
  return kDiversityPathLoss.Decompose({handle, __func__}, loss, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_3G_Compose_txPaDriftCompData_r(int handle,
                                                      const ul1Cal_txPaDriftCompData_T* drift,
                                                      char* buf, int buf_len) {
  return kPaDrift.Compose({handle, __func__}, drift, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_3G_Decompose_txPaDriftCompData_r(int handle,
                                                        ul1Cal_txPaDriftCompData_T* drift,
                                                        const char* buf, int buf_len) {
  return kPaDrift.Decompose({handle, __func__}, drift, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_3G_Compose_txPRACHTempCompData_r(int handle,
                                                        const ul1cal_txPrachTmCompData_T* prach,
                                                        char* buf, int buf_len) {
  return kPrach.Compose({handle, __func__}, prach, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_3G_Decompose_txPRACHTempCompData_r(int handle,
                                                          ul1cal_txPrachTmCompData_T* prach,
                                                          const char* buf, int buf_len) {
  return kPrach.Decompose({handle, __func__}, prach, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_3G_Compose_txdacData_r(int handle, const ul1cal_txdacData_T* txdac,
                                              char* buf, int buf_len) {
  return kTxDac.Compose({handle, __func__}, txdac, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_3G_Decompose_txdacData_r(int handle, ul1cal_txdacData_T* txdac,
                                                const char* buf, int buf_len) {
  return kTxDac.Decompose({handle, __func__}, txdac, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_3G_Compose_txdacData_B_r(int handle, const ul1cal_txdacData_T_B* txdac,
                                                char* buf, int buf_len) {
  return kTxDacB.Compose({handle, __func__}, txdac, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_3G_Decompose_txdacData_B_r(int handle, ul1cal_txdacData_T_B* txdac,
                                                  const char* buf, int buf_len) {
  return kTxDacB.Decompose({handle, __func__}, txdac, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_3G_Compose_txPaOctLevData_r(int handle,
                                                   const ul1cal_txPaOctLevData_T* levels, char* buf,
                                                   int buf_len) {
  return kPaLevels.Compose({handle, __func__}, levels, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_3G_Decompose_txPaOctLevData_r(int handle, ul1cal_txPaOctLevData_T* levels,
                                                     const char* buf, int buf_len) {
  return kPaLevels.Decompose({handle, __func__}, levels, buf, buf_len);
}
