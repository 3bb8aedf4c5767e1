// The miscellaneous commands that ask for a number or two, or set one.
#include <algorithm>
#include <bit>

#include "ModemVELK/Misc/misc_commands.h"
#include "ModemVELK/Misc/query.h"

namespace {

// Only a target that has stored no values may leave them out; they are 0 then.
VELK_RESULT TakeChannels(const Exchange& exchange, VELK_MISC_ADC_FROM_EFUSE_T* adc) {
  constexpr std::size_t kChannels = std::extent_v<decltype(adc->i4ADCSlope)>;
  const std::size_t count = std::min<std::size_t>(adc->u2ADCChnNum, kChannels);
  std::int32_t values[2 * kChannels];
  const std::size_t needed = adc->bADCStoredInEfuse != 0 ? 2 * count * sizeof values[0] : 0;
  if (!Padded(&values, needed).Take(exchange.answer().payload()))
    return exchange.RefusePeer(needed);
  std::copy_n(values, count, adc->i4ADCSlope);
  std::copy_n(values + count, count, adc->i4ADCOffset);
  return VELK_SUCCESS;
}

}  // namespace

// --- SIM slots and charger

VELK_RESULT VELK_MISC_CheckSIM1Inserted_r(int handle, unsigned ms_timeout, uint8_t* inserted) {
  return Query({handle, __func__}, MiscCommand(FT_MISC_OP_CHECK_SIM1_INSERTED), ms_timeout,
               "result.m_u1SIMInserted", inserted);
}

VELK_RESULT VELK_MISC_CheckSIM2Inserted_r(int handle, unsigned ms_timeout, uint8_t* inserted) {
  return Query({handle, __func__}, MiscCommand(FT_MISC_OP_CHECK_SIM2_INSERTED), ms_timeout,
               "result.m_u1SIMInserted", inserted);
}

VELK_RESULT VELK_MISC_CheckFanoliPlusSIMInserted_r(int handle, unsigned ms_timeout,
                                                   unsigned sim_index, uint8_t* inserted) {
  return Exchange(handle, __func__, MiscCommand(FT_MISC_OP_CHECK_FANOLI_PLUS_SIM_INSERTED))
      .Need(inserted)
      .Put("cmd.m_u1SimIndex", sim_index)
      .Wait(Exactly(ms_timeout))
      .Get("result.m_u1SIMInserted", inserted)
      .Expect("status", 0);
}

VELK_RESULT VELK_MISC_SimHwTest_r(int handle, unsigned ms_timeout, unsigned sim_index,
                                  uint32_t* hw_status) {
  std::int8_t statuses[4];
  return Exchange(handle, __func__, MiscCommand(FT_MISC_OP_CHECK_SIM_HW_TEST))
      .Need(hw_status)
      .Put("cmd.m_u1SimIndex", sim_index)
      .Wait(Exactly(ms_timeout))
      .Get("result.m_i4SimHwStatus", &statuses)
      .Then([&] { *hw_status = std::bit_cast<std::uint32_t>(statuses); })
      .Expect("status", 0);
}

VELK_RESULT VELK_MISC_SetMuicChargerMode_r(int handle, unsigned ms_timeout, const uint8_t* mode) {
  return Exchange(handle, __func__, MiscCommand(FT_MISC_OP_SET_MUIC_CHARGER_MODE))
      .Put("cmd.m_u1ChargerMode", mode)
      .Wait(Exactly(ms_timeout))
      .Expect("status", 0);
}

// --- The converter

VELK_RESULT VELK_MISC_GetADCFromEFuse_r(int handle, unsigned ms_timeout,
                                        VELK_MISC_ADC_FROM_EFUSE_T* adc) {
  std::uint8_t stored;
  std::uint16_t channels;
  return Exchange(handle, __func__, MiscCommand(FT_MISC_OP_GET_ADC_FROM_EFUSE))
      .Need(adc)
      .Wait(Exactly(ms_timeout))
      .Get("result.m_rGetAdcFromEfuse.bADCStoredInEfuse", &stored)
      .Get("result.m_rGetAdcFromEfuse.u2ADCChnNum", &channels)
      .Then([&] {
        adc->bADCStoredInEfuse = stored == 1;
        adc->u2ADCChnNum = channels;
      })
      .Then(TakeChannels, adc)
      .Expect("status", 0);
}

VELK_RESULT VELK_MISC_GetADCMaxChannel_r(int handle, unsigned ms_timeout, uint8_t* value) {
  return Query({handle, __func__}, MiscCommand(FT_MISC_OP_GET_ADC_MAX_CHANNEL), ms_timeout,
               "result.m_u1ADCMaxChannel", value);
}

VELK_RESULT VELK_MISC_GetTADCChannelIndex_r(int handle, unsigned ms_timeout, uint8_t* value) {
  return Query({handle, __func__}, MiscCommand(FT_MISC_OP_GET_TADC_INDEX), ms_timeout,
               "result.m_u1TADCChannelIndex", value);
}

// --- Places in the NVRAM

VELK_RESULT QueryNVRAMFolderAmount(const CVELKFunLogSentry& call, unsigned ms_timeout,
                                   std::uint8_t* amount) {
  return Query(call, MiscCommand(FT_MISC_OP_GET_NVRAM_FOLDER_AMOUNT), ms_timeout,
               "result.m_u1NVRAMFolderAmount", amount);
}

VELK_RESULT VELK_MISC_QueryNVRAMFolderAmount_r(int handle, unsigned ms_timeout, uint8_t* amount) {
  return QueryNVRAMFolderAmount({handle, __func__}, ms_timeout, amount);
}

VELK_RESULT VELK_MISC_GetCalFlagEnum_r(int handle, unsigned ms_timeout, uint16_t* value) {
  return Query({handle, __func__}, MiscCommand(FT_MISC_OP_GET_CALFLAG_ENUM), ms_timeout,
               "result.m_u2CalFlagEnum", value);
}

VELK_RESULT VELK_MISC_GetRfCalEnvEnum_r(int handle, unsigned ms_timeout, uint16_t* value) {
  return Query({handle, __func__}, MiscCommand(FT_MISC_OP_GET_RF_CAL_ENV_ENUM), ms_timeout,
               "result.m_u2Enum", value);
}

VELK_RESULT VELK_MISC_GetRfCalLossSettingEnum_r(int handle, unsigned ms_timeout, uint16_t* value) {
  return Query({handle, __func__}, MiscCommand(FT_MISC_OP_GET_RF_CAL_LOSS_SETTING_ENUM), ms_timeout,
               "result.m_u2Enum", value);
}

VELK_RESULT VELK_MISC_GetRfTestPowerResultEnum_r(int handle, unsigned ms_timeout, uint16_t* value) {
  return Query({handle, __func__}, MiscCommand(FT_MISC_OP_GET_RF_TEST_POWER_RESULT_ENUM),
               ms_timeout, "result.m_u2Enum", value);
}

VELK_RESULT GetMmiCacheEnumIndex(const CVELKFunLogSentry& call, unsigned ms_timeout,
                                 unsigned enum_value, std::uint16_t* index) {
  return Exchange(call, MiscCommand(FT_MISC_OP_GET_MMI_CACHE_ENUM_INDEX))
      .Need(index)
      .Put("cmd.m_u2MmiCacheEnumValue", enum_value)
      .Wait(Exactly(ms_timeout))
      .Get("result.m_u2NvramDataIndexOfMmiCacheEnumValue", index)
      .Expect("status", 0);
}

VELK_RESULT VELK_MISC_GetMmiCacheEnumIndex_r(int handle, unsigned ms_timeout, unsigned enum_value,
                                             uint16_t* index) {
  return GetMmiCacheEnumIndex({handle, __func__}, ms_timeout, enum_value, index);
}
