// The target's list of the calibration records whose integrity it watches.
#include <utility>

#include "ModemVELK/Misc/misc_commands.h"
#include "ModemVELK/NVRAM/nvram_database.h"
#include "VelkHandle/exchange.h"

namespace {

VELK_RESULT Tell(const CVELKFunLogSentry& call, MiscOperation operation, unsigned ms_timeout) {
  return Exchange(call, MiscCommand(operation)).Wait(Exactly(ms_timeout)).Expect("status", 0);
}

VELK_RESULT Stop(const CVELKFunLogSentry& call, MiscOperation operation, unsigned ms_timeout,
                 const char* path, uint32_t* count) {
  return Exchange(call, MiscCommand(operation))
      .Need(count)
      .Wait(Exactly(ms_timeout))
      .Get(path, count)
      .Expect("status", 0);
}

VELK_RESULT PutItem(Exchange& exchange, const VELK_MISC_CAL_DATA_ONE_T* item) {
  const NvramDatabase database(*exchange.call().handle(), exchange.function());
  const NVram_ID* const lid = database.GetNVram_ID(item->lid_name);
  if (lid == nullptr) return VELK_INVALID_ARGUMENTS;
  // Its low bits would be another record.
  return exchange.Require(std::in_range<std::uint16_t>(lid->lid_enum), "the LID exceeds 16 bits")
      .Put("cmd.m_rCalDataOne.u2LIDEnum", lid->lid_enum)
      .Put("cmd.m_rCalDataOne.u2RID", item->rid);
}

VELK_RESULT TellOf(const CVELKFunLogSentry& call, MiscOperation operation, unsigned ms_timeout,
                   const VELK_MISC_CAL_DATA_ONE_T* item) {
  return Exchange(call, MiscCommand(operation))
      .Need(item)
      .Then(PutItem, item)
      .Wait(Exactly(ms_timeout))
      .Expect("status", 0);
}

}  // namespace

VELK_RESULT VELK_MISC_CalDataIntegrity_StartRec_r(int handle, unsigned ms_timeout) {
  return Tell({handle, __func__}, FT_MISC_OP_CALDATA_INTEGRITY_START_REC, ms_timeout);
}
VELK_RESULT VELK_MISC_CalDataIntegrity_StartRec_Ex_r(int handle, unsigned ms_timeout) {
  return Tell({handle, __func__}, FT_MISC_OP_CALDATA_INTEGRITY_START_REC_EX, ms_timeout);
}

VELK_RESULT VELK_MISC_CalDataIntegrity_StopRec_r(int handle, unsigned ms_timeout,
                                                 uint32_t* cur_rec_num) {
  return Stop({handle, __func__}, FT_MISC_OP_CALDATA_INTEGRITY_STOP_REC, ms_timeout,
              "result.m_u1CurRecNum", cur_rec_num);
}
VELK_RESULT VELK_MISC_CalDataIntegrity_StopRec_Ex_r(int handle, unsigned ms_timeout,
                                                    uint32_t* cur_rec_num) {
  return Stop({handle, __func__}, FT_MISC_OP_CALDATA_INTEGRITY_STOP_REC_EX, ms_timeout,
              "result.m_u1CurRecNumEx", cur_rec_num);
}

VELK_RESULT VELK_MISC_CalDataIntegrity_AddOne_r(int handle, unsigned ms_timeout,
                                                const VELK_MISC_CAL_DATA_ONE_T* item) {
  return TellOf({handle, __func__}, FT_MISC_OP_CALDATA_INTEGRITY_ADD_ONE, ms_timeout, item);
}
VELK_RESULT VELK_MISC_CalDataIntegrity_AddOne_Ex_r(int handle, unsigned ms_timeout,
                                                   const VELK_MISC_CAL_DATA_ONE_T* item) {
  return TellOf({handle, __func__}, FT_MISC_OP_CALDATA_INTEGRITY_ADD_ONE_EX, ms_timeout, item);
}

VELK_RESULT VELK_MISC_CalDataIntegrity_DelOne_r(int handle, unsigned ms_timeout,
                                                const VELK_MISC_CAL_DATA_ONE_T* item) {
  return TellOf({handle, __func__}, FT_MISC_OP_CALDATA_INTEGRITY_DEL_ONE, ms_timeout, item);
}
VELK_RESULT VELK_MISC_CalDataIntegrity_DelOne_Ex_r(int handle, unsigned ms_timeout,
                                                   const VELK_MISC_CAL_DATA_ONE_T* item) {
  return TellOf({handle, __func__}, FT_MISC_OP_CALDATA_INTEGRITY_DEL_ONE_EX, ms_timeout, item);
}

VELK_RESULT VELK_MISC_CalDataIntegrity_DelAll_r(int handle, unsigned ms_timeout) {
  return Tell({handle, __func__}, FT_MISC_OP_CALDATA_INTEGRITY_DEL_ALL, ms_timeout);
}
VELK_RESULT VELK_MISC_CalDataIntegrity_DelAll_Ex_r(int handle, unsigned ms_timeout) {
  return Tell({handle, __func__}, FT_MISC_OP_CALDATA_INTEGRITY_DEL_ALL_EX, ms_timeout);
}

VELK_RESULT VELK_MISC_CalDataIntegrity_CheckOne_r(int handle, unsigned ms_timeout,
                                                  const VELK_MISC_CAL_DATA_ONE_T* item) {
  return TellOf({handle, __func__}, FT_MISC_OP_CALDATA_INTEGRITY_CHECK_ONE, ms_timeout, item);
}

VELK_RESULT VELK_MISC_CalDataIntegrity_CheckAll_r(int handle, unsigned ms_timeout,
                                                  VELK_MISC_CAL_CHECK_ALL_T* result) {
  return Exchange(handle, __func__, MiscCommand(FT_MISC_OP_CALDATA_INTEGRITY_CHECK_ALL))
      .Need(result)
      .Wait(Exactly(ms_timeout))
      .Get("result.m_rCalCheckAll", result)
      .Then([&] { result->bAllPass = result->bAllPass == 1; })
      .Expect("status", 0);
}
