// The records of the TD-SCDMA radio.
#include "ModemVELK/NVRAM/Records/codec.h"
#include "velk/nvram_records.h"

namespace {

constexpr CodecFrame Frame(const char* struct_name) {
  return {.struct_name = struct_name,
          .length = CodecFrame::kWithinRecord,
          .clearing = CodecFrame::kKeepsRecord,
          .says_ok = false};
}

void MoveTxDac(RecordMover& mover, a_tl1cal_txdacData_T& data) {
  if (mover.Has("maxPaPower")) return mover.Move({}, &data);
  mover.Move({}, &data, {LeftOut("maxPaPower"), LeftOut("maxPaData")});
  mover.trace().Warning().Print(
      "%s(): %sMemberValueByNvramDb_r() without maxPaPower and maxPaData.", mover.function(),
      mover.is_composing() ? "Fill" : "Get");
}

constexpr Codec<a_tl1cal_tempdacData_T> kTemperatureAdc{Frame("ast_tl1cal_tempdacData_T")};
constexpr Codec<a_tl1cal_afcData_T> kAfc{Frame("ast_tl1cal_afcData_T")};
constexpr Codec<a_tl1cal_pathlossData_T> kPathLoss{Frame("ast_tl1cal_pathlossData_T")};
constexpr Codec<a_tl1cal_txdacData_T> kTxDac{Frame("ast_tl1cal_txdacData_T"), MoveTxDac};
constexpr Codec<a_tl1cal_txPdData_T> kPowerDetector{Frame("ast_tl1cal_txPdData_T")};

}  // namespace

VELK_RESULT VELK_NVRAM_TD_A_TempADC_Len_r(int handle, int* len) {
  return kTemperatureAdc.Length({handle, __func__}, len);
}

VELK_RESULT VELK_NVRAM_Compose_TD_A_TempADC_r(int handle, const a_tl1cal_tempdacData_T* tbl,
                                              char* buf, int buf_len) {
  return kTemperatureAdc.Compose({handle, __func__}, tbl, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_Decompose_TD_A_TempADC_r(int handle, a_tl1cal_tempdacData_T* tbl,
                                                const char* buf, int buf_len) {
  return kTemperatureAdc.Decompose({handle, __func__}, tbl, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_TD_A_AFCData_Len_r(int handle, int* len) {
  return kAfc.Length({handle, __func__}, len);
}

VELK_RESULT VELK_NVRAM_Compose_TD_A_AFCData_r(int handle, const a_tl1cal_afcData_T* tbl, char* buf,
                                              int buf_len) {
  return kAfc.Compose({handle, __func__}, tbl, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_Decompose_TD_A_AFCData_r(int handle, a_tl1cal_afcData_T* tbl,
                                                const char* buf, int buf_len) {
  return kAfc.Decompose({handle, __func__}, tbl, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_TD_A_PathLossData_Len_r(int handle, int* len) {
  return kPathLoss.Length({handle, __func__}, len);
}

VELK_RESULT VELK_NVRAM_Compose_TD_A_PathLossData_r(int handle, const a_tl1cal_pathlossData_T* tbl,
                                                   char* buf, int buf_len) {
  return kPathLoss.Compose({handle, __func__}, tbl, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_Decompose_TD_A_PathLossData_r(int handle, a_tl1cal_pathlossData_T* tbl,
                                                     const char* buf, int buf_len) {
  return kPathLoss.Decompose({handle, __func__}, tbl, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_TD_A_TxDacData_Len_r(int handle, int* len) {
  return kTxDac.Length({handle, __func__}, len);
}

VELK_RESULT VELK_NVRAM_Compose_TD_A_TxDacData_r(int handle, const a_tl1cal_txdacData_T* tbl,
                                                char* buf, int buf_len) {
  return kTxDac.Compose({handle, __func__}, tbl, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_Decompose_TD_A_TxDacData_r(int handle, a_tl1cal_txdacData_T* tbl,
                                                  const char* buf, int buf_len) {
  return kTxDac.Decompose({handle, __func__}, tbl, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_TD_A_TxPdData_Len_r(int handle, int* len) {
  return kPowerDetector.Length({handle, __func__}, len);
}

VELK_RESULT VELK_NVRAM_Compose_TD_A_TxPdData_r(int handle, const a_tl1cal_txPdData_T* tbl,
                                               char* buf, int buf_len) {
  return kPowerDetector.Compose({handle, __func__}, tbl, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_Decompose_TD_A_TxPdData_r(int handle, a_tl1cal_txPdData_T* tbl,
                                                 const char* buf, int buf_len) {
  return kPowerDetector.Decompose({handle, __func__}, tbl, buf, buf_len);
}
