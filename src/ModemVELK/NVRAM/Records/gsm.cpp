// The records of the GSM radio, but for its special coefficients.
#include <iterator>
#include <string>

#include "ModemVELK/NVRAM/Records/cellular.h"
#include "velk/nvram_records.h"

using enum CodecFrame::Length;
using enum CodecFrame::Clearing;

namespace {

// The record has no member for the AFC's offset, and gives it the place of the last middle level.
template <class Table>
void MoveRamps(RecordMover& mover, Table& table) {
  const std::size_t last = std::size(table.arfcn_weight) - 1;
  table.arfcn_weight[last].mid_level = 0;
  mover.Move("rampData", &table, {LeftOut("tx_afc_offset"), LeftOut("battery_compensate")});
  mover.Move("rampData.arfcn_weight[" + std::to_string(last) + "].mid_level", &table.tx_afc_offset);
  // Older targets lack it, and their records may end before it.
  constexpr std::string_view kBattery = "rampData.battery_compensate";
  if (mover.is_composing()) {
    mover.Move(kBattery, &table.battery_compensate, {MayBeMissing()});
  } else {
    mover.TryMove(kBattery, &table.battery_compensate);
  }
  if (!mover.ok()) return;
  mover.trace().Info().Print(
      mover.is_composing()
          ? "FillMemberValueByNvramDb(): Fill tx_afc_offset(0x%04X) in mid_level[%zu]"
          : "GetMemberValue(): Get tx_afc_offset(0x%04X) from mid_level[%zu]",
      table.tx_afc_offset, last);
}

void MoveGains(RecordMover& mover, l1cal_gainrf_T& gains) {
  if (gains.gain_rf_count <= std::size(gains.gain_rf[0])) return mover.Move({}, &gains);
  mover.trace().Error().Print("%s(): invalid arguments! gain_rf_count(%u)", mover.function(),
                              gains.gain_rf_count);
  mover.Fail(VELK_INVALID_ARGUMENTS);
}

constexpr CodecFrame kRampFrame{.struct_name = "l1cal_rampTable_T", .length = kWithinRecord};
constexpr CodecFrame kBasebandTxFrame{.struct_name = "sBBTXParameters",
                                      .length = kWithinRecord,
                                      .clears_buffer = false,
                                      .clearing = kKeepsRecord};
constexpr MemberRule kSlopeMayBeMissing[] = {MayBeMissing("inv_slope")};

constexpr Codec<l1cal_lnaPathLoss_T> kLnaPathLoss{
    {.struct_name = "l1cal_lnaPathLoss_T", .length = kWithinRecord}};
constexpr Codec<BBTXParametersWideTemp_T> kBasebandTxWide{kBasebandTxFrame};
constexpr Codec<l1cal_tx_power_rollback_T> kRollback{{.struct_name = "l1cal_tx_power_rollback_T",
                                                      .length = kWithinRecord,
                                                      .clearing = kKeepsRecord,
                                                      .says_ok = false}};
constexpr Codec<sTXPC_L1CAL> kClosedLoop{{.struct_name = "l1cal_txpc_T",
                                          .length = kWithinRecord,
                                          .clearing = kKeepsRecord,
                                          .says_ok = false}};
constexpr Codec<sTEMPERATURE_ADC_L1CAL> kTemperatureAdc{{"l1cal_temperatureADC_T"}};
constexpr Codec<l1cal_gainrf_T> kGainRf{{.struct_name = "l1cal_gainrf_T",
                                         .clears_buffer = false,
                                         .clearing = kKeepsRecord,
                                         .decomposes_unloaded = true},
                                        MoveGains};

}  // namespace

constexpr Codec<l1cal_agcPathLoss_T> kAgcPathLoss{
    {.struct_name = "l1cal_agcPathLoss_T", .length = kWithinRecord}};
constexpr Codec<l1cal_rampTable_T> kRampTable{kRampFrame, MoveRamps};
constexpr Codec<l1cal_rampTable_T_Ex> kRampTableEx{kRampFrame, MoveRamps};
constexpr Codec<l1cal_rampTable_T_Ex2> kRampTableEx2{kRampFrame, MoveRamps};
constexpr Codec<l1cal_interRampData_T> kInterRamp{
    {.struct_name = "l1cal_interRampData_T", .length = kWholeRecord}};
constexpr Codec<l1cal_EPSK_interRampData_T> kEpskInterRamp{
    {.struct_name = "l1cal_EPSK_interRampData_T", .length = kWholeRecord}};
constexpr Codec<BBTXParameters_T> kBasebandTx{kBasebandTxFrame};
constexpr Codec<l1cal_crystalAfcData_T> kCrystalAfc{{.struct_name = "l1cal_crystalAfcData_T",
                                                     .length = kWholeRecord,
                                                     .clearing = kClearsCheckedRecord,
                                                     .rules = kSlopeMayBeMissing}};

VELK_RESULT VELK_NVRAM_agcPathLoss_Len_r(int handle, int* len) {
  return kAgcPathLoss.Length({handle, __func__}, len);
}

VELK_RESULT VELK_NVRAM_Compose_agcPathLoss_r(int handle, const l1cal_agcPathLoss_T* loss, char* buf,
                                             int buf_len) {
  return kAgcPathLoss.Compose({handle, __func__}, loss, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_Decompose_agcPathLoss_r(int handle, l1cal_agcPathLoss_T* loss,
                                               const char* buf, int buf_len) {
  return kAgcPathLoss.Decompose({handle, __func__}, loss, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_lnaPathLoss_Len_r(int handle, int* len) {
  return kLnaPathLoss.Length({handle, __func__}, len);
}

VELK_RESULT VELK_NVRAM_Compose_lnaPathLoss_r(int handle, const l1cal_lnaPathLoss_T* loss, char* buf,
                                             int buf_len) {
  return kLnaPathLoss.Compose({handle, __func__}, loss, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_Decompose_lnaPathLoss_r(int handle, l1cal_lnaPathLoss_T* loss,
                                               const char* buf, int buf_len) {
  return kLnaPathLoss.Decompose({handle, __func__}, loss, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_rampTable_Len_r(int handle, int* len) {
  return kRampTable.Length({handle, __func__}, len);
}

VELK_RESULT VELK_NVRAM_Compose_rampTable_r(int handle, const l1cal_rampTable_T* tbl, char* buf,
                                           int buf_len) {
  return kRampTable.Compose({handle, __func__}, tbl, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_Decompose_rampTable_r(int handle, l1cal_rampTable_T* tbl, const char* buf,
                                             int buf_len) {
  return kRampTable.Decompose({handle, __func__}, tbl, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_rampTable_Len_Ex_r(int handle, int* len) {
  return kRampTableEx.Length({handle, __func__}, len);
}

VELK_RESULT VELK_NVRAM_Compose_rampTable_Ex_r(int handle, const l1cal_rampTable_T_Ex* tbl,
                                              char* buf, int buf_len) {
  return kRampTableEx.Compose({handle, __func__}, tbl, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_Decompose_rampTable_Ex_r(int handle, l1cal_rampTable_T_Ex* tbl,
                                                const char* buf, int buf_len) {
  return kRampTableEx.Decompose({handle, __func__}, tbl, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_rampTable_Len_Ex2_r(int handle, int* len) {
  return kRampTableEx2.Length({handle, __func__}, len);
}

VELK_RESULT VELK_NVRAM_Compose_rampTable_Ex2_r(int handle, const l1cal_rampTable_T_Ex2* tbl,
                                               char* buf, int buf_len) {
  return kRampTableEx2.Compose({handle, __func__}, tbl, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_Decompose_rampTable_Ex2_r(int handle, l1cal_rampTable_T_Ex2* tbl,
                                                 const char* buf, int buf_len) {
  return kRampTableEx2.Decompose({handle, __func__}, tbl, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_interRampData_Len_r(int handle, int* len) {
  return kInterRamp.Length({handle, __func__}, len);
}

VELK_RESULT VELK_NVRAM_Compose_interRampData_r(int handle, const l1cal_interRampData_T* tbl,
                                               char* buf, int buf_len) {
  return kInterRamp.Compose({handle, __func__}, tbl, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_Decompose_interRampData_r(int handle, l1cal_interRampData_T* tbl,
                                                 const char* buf, int buf_len) {
  return kInterRamp.Decompose({handle, __func__}, tbl, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_EPSK_interRampData_Len_r(int handle, int* len) {
  return kEpskInterRamp.Length({handle, __func__}, len);
}

VELK_RESULT VELK_NVRAM_Compose_EPSK_interRampData_r(int handle,
                                                    const l1cal_EPSK_interRampData_T* tbl,
                                                    char* buf, int buf_len) {
  return kEpskInterRamp.Compose({handle, __func__}, tbl, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_Decompose_EPSK_interRampData_r(int handle, l1cal_EPSK_interRampData_T* tbl,
                                                      const char* buf, int buf_len) {
  return kEpskInterRamp.Decompose({handle, __func__}, tbl, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_crystalAfcData_Len_r(int handle, int* len) {
  return kCrystalAfc.Length({handle, __func__}, len);
}

VELK_RESULT VELK_NVRAM_Compose_crystalAfcData_r(int handle, const l1cal_crystalAfcData_T* xo_afc,
                                                char* buf, int buf_len) {
  return kCrystalAfc.Compose({handle, __func__}, xo_afc, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_Decompose_crystalAfcData_r(int handle, l1cal_crystalAfcData_T* xo_afc,
                                                  const char* buf, int buf_len) {
  return kCrystalAfc.Decompose({handle, __func__}, xo_afc, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_BBTXParameters_Len_r(int handle, int* len) {
  return kBasebandTx.Length({handle, __func__}, len);
}

VELK_RESULT VELK_NVRAM_Compose_BBTXParameters_r(int handle, const BBTXParameters_T* bbtx, char* buf,
                                                int buf_len) {
  return kBasebandTx.Compose({handle, __func__}, bbtx, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_Decompose_BBTXParameters_r(int handle, BBTXParameters_T* bbtx,
                                                  const char* buf, int buf_len) {
  return kBasebandTx.Decompose({handle, __func__}, bbtx, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_Compose_BBTXParametersWideTemp_r(int handle,
                                                        const BBTXParametersWideTemp_T* bbtx,
                                                        char* buf, int buf_len) {
  return kBasebandTxWide.Compose({handle, __func__}, bbtx, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_Decompose_BBTXParametersWideTemp_r(int handle,
                                                          BBTXParametersWideTemp_T* bbtx,
                                                          const char* buf, int buf_len) {
  return kBasebandTxWide.Decompose({handle, __func__}, bbtx, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_TX_Rollback_Len_r(int handle, int* len) {
  return kRollback.Length({handle, __func__}, len);
}

VELK_RESULT VELK_NVRAM_Compose_TX_Rollback_r(int handle, const l1cal_tx_power_rollback_T* tbl,
                                             char* buf, int buf_len) {
  return kRollback.Compose({handle, __func__}, tbl, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_Decompose_TX_Rollback_r(int handle, l1cal_tx_power_rollback_T* tbl,
                                               const char* buf, int buf_len) {
  return kRollback.Decompose({handle, __func__}, tbl, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_ClosedLoopTXPC_Len_r(int handle, int* len) {
  return kClosedLoop.Length({handle, __func__}, len);
}

VELK_RESULT VELK_NVRAM_Compose_ClosedLoopTXPC_r(int handle, const sTXPC_L1CAL* tbl, char* buf,
                                                int buf_len) {
  return kClosedLoop.Compose({handle, __func__}, tbl, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_Decompose_ClosedLoopTXPC_r(int handle, sTXPC_L1CAL* tbl, const char* buf,
                                                  int buf_len) {
  return kClosedLoop.Decompose({handle, __func__}, tbl, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_Compose_temperatureADC_r(int handle, const sTEMPERATURE_ADC_L1CAL* tbl,
                                                char* buf, int buf_len) {
  return kTemperatureAdc.Compose({handle, __func__}, tbl, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_Decompose_temperatureADC_r(int handle, sTEMPERATURE_ADC_L1CAL* tbl,
                                                  const char* buf, int buf_len) {
  return kTemperatureAdc.Decompose({handle, __func__}, tbl, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_Compose_gainRf_r(int handle, const l1cal_gainrf_T* tbl, char* buf,
                                        int buf_len) {
  return kGainRf.Compose({handle, __func__}, tbl, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_Decompose_gainRf_r(int handle, l1cal_gainrf_T* tbl, const char* buf,
                                          int buf_len) {
  return kGainRf.Decompose({handle, __func__}, tbl, buf, buf_len);
}
