// Tables that travel to and from the GSM radio as the records that NVRAM stores.
#include "velk/nvram_records.h"

#include <string>

#include "ModemVELK/RF/GSM/gsm.h"
#include "ModemVELK/RF/GSM/unexported.h"
#include "VelkHandle/handle_table.h"
#include "velk/gsm/records.h"

namespace {

// The names are for the trace.
struct Length {
  const char* name;
  VELK_RESULT (*get)(int handle, int* len);
};
template <class Table>
struct Codec {
  Length length;
  const char* name;
  VELK_RESULT (*compose)(int handle, const Table* table, char* buf, int buf_len);
};

constexpr Codec<l1cal_rampTable_T> kRamp{{"VELK_NVRAM_rampTable_Len_r", VELK_NVRAM_rampTable_Len_r},
                                         "VELK_NVRAM_Compose_rampTable_r",
                                         VELK_NVRAM_Compose_rampTable_r};
constexpr Codec<l1cal_rampTable_T_Ex> kRampEx{
    {"VELK_NVRAM_rampTable_Len_Ex_r", VELK_NVRAM_rampTable_Len_Ex_r},
    "VELK_NVRAM_Compose_rampTable_Ex_r",
    VELK_NVRAM_Compose_rampTable_Ex_r};
constexpr Codec<l1cal_rampTable_T_Ex2> kRampEx2{
    {"VELK_NVRAM_rampTable_Len_Ex2_r", VELK_NVRAM_rampTable_Len_Ex2_r},
    "VELK_NVRAM_Compose_rampTable_Ex2_r",
    VELK_NVRAM_Compose_rampTable_Ex2_r};
constexpr Codec<l1cal_tx_power_rollback_T> kRollback{
    {"VELK_NVRAM_TX_Rollback_Len_r", VELK_NVRAM_TX_Rollback_Len_r},
    "VELK_NVRAM_Compose_TX_Rollback_r",
    VELK_NVRAM_Compose_TX_Rollback_r};

constexpr Length kCoefLength{"VELK_NVRAM_RFSpecialCoef_Len_r", VELK_NVRAM_RFSpecialCoef_Len_r};
constexpr Codec<RF_SKY74045_Coef_T> kSky74045{kCoefLength,
                                              "VELK_NVRAM_Compose_SKY74045_RFSpecialCoef_r",
                                              VELK_NVRAM_Compose_SKY74045_RFSpecialCoef_r};
constexpr Codec<RF_SKY74117_Coef_T> kSky74117{kCoefLength,
                                              "VELK_NVRAM_Compose_SKY74117_RFSpecialCoef_r",
                                              VELK_NVRAM_Compose_SKY74117_RFSpecialCoef_r};
constexpr Codec<RF_QX2090B_Coef_T> kQx2090B{kCoefLength,
                                            "VELK_NVRAM_Compose_QX2090B_RFSpecialCoef_r",
                                            VELK_NVRAM_Compose_QX2090B_RFSpecialCoef_r};
constexpr Codec<RF_BRIGHT5P_Coef_T> kBright5P{kCoefLength,
                                              "VELK_NVRAM_Compose_BRIGHT5P_RFSpecialCoef_r",
                                              VELK_NVRAM_Compose_BRIGHT5P_RFSpecialCoef_r};
constexpr Codec<ad6546tx> kAd6546{kCoefLength, "VELK_NVRAM_Compose_ad6546tx_r",
                                  VELK_NVRAM_Compose_ad6546tx_r};

// A caller's own record, over which the table is written.
struct Image {
  const char* bytes;
  int size;
};

// Whatever a codec has failed with, the command says that the database is at fault.
VELK_RESULT Checked(const Exchange& exchange, const char* name, VELK_RESULT result) {
  if (result == VELK_SUCCESS) return result;
  exchange.trace().Error().Print("%s(): %s(velk_handle, ) failed! ,mr(%d).", exchange.function(),
                                 name, result);
  return VELK_INTERNAL_DB_ERROR;
}

VELK_RESULT BeginRecord(const Exchange& exchange, const Length& length, const Image* image,
                        std::string* record) {
  int size;
  if (const VELK_RESULT result =
          Checked(exchange, length.name, length.get(exchange.trace().handle(), &size))) {
    return result;
  }
  if (image == nullptr) {
    record->assign(size, '\0');
  } else if (image->bytes != nullptr && image->size == size) {
    record->assign(image->bytes, size);
  } else {
    exchange.trace().Error().Print("%s(): buf(%p), buf_len(%d), need (%d) bytes buffer.",
                                   exchange.function(), static_cast<const void*>(image->bytes),
                                   image->size, size);
    return VELK_INVALID_ARGUMENTS;
  }
  return VELK_SUCCESS;
}

// Only ramp tables have a band.
template <class Table>
VELK_RESULT SendRecord(const CVELKFunLogSentry& call, unsigned ms_timeout, std::uint32_t code,
                       const Codec<Table>& codec, const Table* table,
                       const FrequencyBand* band = nullptr, const Image* image = nullptr) {
  Exchange exchange(call, GsmCommand(code));
  std::string record;
  const auto compose = [&] {
    const int handle = exchange.trace().handle();
    return Checked(exchange, codec.name,
                   codec.compose(handle, table, record.data(), record.size()));
  };
  exchange.NeedFirst(table).Then(BeginRecord, codec.length, image, &record).Then(compose);
  if (band != nullptr) exchange.Put("param.setRampTable.rf_band", band);
  return exchange.PutPeerBytes(record).Wait(Effective(ms_timeout)).Then(ExpectGsmOk);
}

// The trace knows all transceivers by this name.
template <class Coef>
VELK_RESULT VELK_Rf_SetSpecialCoef_r(int handle, unsigned ms_timeout, const Codec<Coef>& codec,
                                     const Coef* coef, const Image* image = nullptr) {
  return SendRecord({handle, __func__}, ms_timeout, RF_TEST_CMD_SET_SPECIALCOEF, codec, coef,
                    nullptr, image);
}

VELK_RESULT ReadWeights(const Exchange& exchange, std::uint32_t chip, RF_AvgW_Coef_T* coef) {
  constexpr std::uint32_t kQx2500 = 0x10000009, kQx2460 = 0x1000000A, kQx2490 = 0x1000000F;
  if (chip != kQx2500 && chip != kQx2460 && chip < kQx2490) {
    exchange.trace().Error().Print(
        "%s(): this function can't be used to decompose g_RFID.id(0x%08X)!", exchange.function(),
        chip);
    return GsmVerdict(exchange, false);
  }
  const std::string_view record = exchange.answer().payload();
  const VELK_RESULT result = VELK_NVRAM_Decompose_AvgW_RFSpecialCoef_r(
      exchange.trace().handle(), coef, record.data(), record.size());
  return GsmVerdict(exchange, result == VELK_SUCCESS);
}

}  // namespace

// --- Ramps and roll-backs

VELK_RESULT VELK_Rf_SetRampTable_r(int handle, unsigned ms_timeout, FrequencyBand band,
                                   const l1cal_rampTable_T* table) {
  return SendRecord({handle, __func__}, ms_timeout, RF_TEST_CMD_SET_RAMPTABLE, kRamp, table, &band);
}

VELK_RESULT VELK_Rf_SetRampTable_Ex_r(int handle, unsigned ms_timeout, FrequencyBand band,
                                      const l1cal_rampTable_T_Ex* table) {
  return SendRecord({handle, __func__}, ms_timeout, RF_TEST_CMD_SET_RAMPTABLE, kRampEx, table,
                    &band);
}

VELK_RESULT VELK_Rf_SetRampTable_Ex2_r(int handle, unsigned ms_timeout, FrequencyBand band,
                                       const l1cal_rampTable_T_Ex2* table) {
  return SendRecord({handle, __func__}, ms_timeout, RF_TEST_CMD_SET_RAMPTABLE, kRampEx2, table,
                    &band);
}

VELK_RESULT VELK_Rf_EPSK_SetRampTable_r(int handle, unsigned ms_timeout, FrequencyBand band,
                                        const l1cal_rampTable_T* table) {
  return SendRecord({handle, __func__}, ms_timeout, RF_TEST_CMD_EPSK_SET_RAMPTABLE, kRamp, table,
                    &band);
}

VELK_RESULT VELK_Rf_EPSK_SetRampTable_Ex_r(int handle, unsigned ms_timeout, FrequencyBand band,
                                           const l1cal_rampTable_T_Ex* table) {
  return SendRecord({handle, __func__}, ms_timeout, RF_TEST_CMD_EPSK_SET_RAMPTABLE, kRampEx, table,
                    &band);
}

VELK_RESULT VELK_Rf_EPSK_SetRampTable_Ex(unsigned ms_timeout, FrequencyBand band,
                                         const l1cal_rampTable_T_Ex* table) {
  return VELK_Rf_EPSK_SetRampTable_Ex_r(g_DefaultHandle, ms_timeout, band, table);
}

VELK_RESULT VELK_Rf_EPSK_SetRampTable_Ex2_r(int handle, unsigned ms_timeout, FrequencyBand band,
                                            const l1cal_rampTable_T_Ex2* table) {
  return SendRecord({handle, __func__}, ms_timeout, RF_TEST_CMD_EPSK_SET_RAMPTABLE, kRampEx2, table,
                    &band);
}

VELK_RESULT VELK_Rf_EPSK_SetRampTable_Ex2(unsigned ms_timeout, FrequencyBand band,
                                          const l1cal_rampTable_T_Ex2* table) {
  return VELK_Rf_EPSK_SetRampTable_Ex2_r(g_DefaultHandle, ms_timeout, band, table);
}

VELK_RESULT VELK_Rf_SetTXPowerRollbackTableGMSK_r(int handle, unsigned ms_timeout,
                                                  const l1cal_tx_power_rollback_T* table) {
  return SendRecord({handle, __func__}, ms_timeout, RF_TEST_CMD_SET_TX_POWER_ROLLBACK_TABLE_GMSK,
                    kRollback, table);
}

VELK_RESULT VELK_Rf_SetTXPowerRollbackTableEPSK_r(int handle, unsigned ms_timeout,
                                                  const l1cal_tx_power_rollback_T* table) {
  return SendRecord({handle, __func__}, ms_timeout, RF_TEST_CMD_SET_TX_POWER_ROLLBACK_TABLE_EPSK,
                    kRollback, table);
}

// --- Special coefficients

VELK_RESULT VELK_Rf_SKY74045_SetSpecialCoef_r(int handle, unsigned ms_timeout,
                                              const RF_SKY74045_Coef_T* coef) {
  return VELK_Rf_SetSpecialCoef_r(handle, ms_timeout, kSky74045, coef);
}

VELK_RESULT VELK_Rf_SKY74117_SetSpecialCoef_r(int handle, unsigned ms_timeout,
                                              const RF_SKY74117_Coef_T* coef) {
  return VELK_Rf_SetSpecialCoef_r(handle, ms_timeout, kSky74117, coef);
}

VELK_RESULT VELK_Rf_QX2090B_SetSpecialCoef_r(int handle, unsigned ms_timeout,
                                             const RF_QX2090B_Coef_T* coef) {
  return VELK_Rf_SetSpecialCoef_r(handle, ms_timeout, kQx2090B, coef);
}

VELK_RESULT VELK_Rf_BRIGHT5P_SetSpecialCoef_r(int handle, unsigned ms_timeout,
                                              const RF_BRIGHT5P_Coef_T* coef) {
  return VELK_Rf_SetSpecialCoef_r(handle, ms_timeout, kBright5P, coef);
}

VELK_RESULT VELK_Rf_AD6546_SetSpecialCoef_r(int handle, unsigned ms_timeout, const ad6546tx* coef,
                                            const char* buf, int buf_len) {
  const Image image{buf, buf_len};
  return VELK_Rf_SetSpecialCoef_r(handle, ms_timeout, kAd6546, coef, &image);
}

VELK_RESULT VELK_Rf_GetSpecialCoef_r(int handle, unsigned ms_timeout, uint32_t rf_id,
                                     RF_AvgW_Coef_T* coef) {
  return Exchange(handle, __func__, GsmCommand(RF_TEST_CMD_GET_SPECIALCOEF))
      .Need(coef)
      .Wait(Effective(ms_timeout))
      .Then(ClearResult, coef)
      .Then(ReadWeights, rf_id, coef);
}
