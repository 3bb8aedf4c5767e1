// The receiver's power, tuning, readings and registers.
#include "ApVELK/FM/fm.h"

namespace {

void TraceSearch(Exchange& exchange, const FM_FreqRange* range, const FM_ValidFreq* found) {
  const HandleTrace& trace = exchange.trace();
  const int token = exchange.answer().confirm().token;
  if (found->m_ucExit == 1) {
    trace.Info().Print("[AP_VELK] %s(token=%d): find valid freq: %d !", exchange.function(), token,
                       found->m_i2ValidFreq);
  } else if (found->m_ucExit == 0 && found->m_i2ValidFreq == -1) {
    trace.Error().Print("[AP_VELK] %s(token=%d): Freq Settings Wrong: (%d, %d)!",
                        exchange.function(), token, range->m_i2StartFreq, range->m_i2StopFreq);
  } else if (found->m_ucExit == 0) {
    trace.Info().Print("[AP_VELK] %s(token=%d): can not find valid freq between: (%d, %d)!",
                       exchange.function(), token, range->m_i2StartFreq, range->m_i2StopFreq);
  }
}

VELK_RESULT Search(int handle, const char* function, ap::ApFmRadioOperation operation,
                   unsigned ms_timeout, const FM_FreqRange* req, FM_ValidFreq* cnf) {
  return Exchange(handle, function, FmCommand(operation))
      .Need(req, cnf)
      .Put("cmd.m_rFreqRange", req)
      .Wait(Exactly(ms_timeout))
      .Get("result.m_rValidFreq", cnf)
      .Then(TraceSearch, req, cnf);
}

VELK_RESULT GetWord(Exchange&& exchange, unsigned ms_timeout, const char* path, const char* name,
                    std::uint32_t* value) {
  if (exchange.Need(value).Wait(AtLeastMinimum(ms_timeout)) == VELK_FAILED) *value = 0;
  return exchange.Get(path, value).Then([&] {
    exchange.trace().Info().Print("%s: %d", name, *value);
  });
}

}  // namespace

VELK_RESULT SP_VELK_FM_PowerOn_r(int handle, unsigned ms_timeout) {
  return FmOrder(handle, __func__, ap::AP_FT_FM_OP_POWER_ON, ms_timeout);
}

VELK_RESULT SP_VELK_FM_PowerOff_r(int handle, unsigned ms_timeout) {
  return FmOrder(handle, __func__, ap::AP_FT_FM_OP_POWER_OFF, ms_timeout);
}

VELK_RESULT SP_VELK_FM_GetChipId_r(int handle, unsigned ms_timeout, FM_ChipId* cnf) {
  return FmQuery(handle, __func__, ap::AP_FT_FM_OP_READ_CHIP_ID, ms_timeout, "result.m_rChipId",
                 cnf);
}

VELK_RESULT SP_VELK_FM_SetFreq_r(int handle, unsigned ms_timeout, const FM_CurFreq* req) {
  return FmOrder(handle, __func__, ap::AP_FT_FM_OP_SET_FREQ, ms_timeout, "cmd.m_rCurFreq", req);
}

VELK_RESULT SP_VELK_FM_HWSeek_r(int handle, unsigned ms_timeout, const FM_HWSeekReq* req,
                                FM_HWSeekCnf* cnf) {
  return FmQuery(handle, __func__, ap::AP_FT_FM_OP_HWSEEK, ms_timeout, "cmd.m_rHWSeek", req,
                 "result.m_rHWSeek", cnf);
}

VELK_RESULT SP_VELK_FM_HWSearch_Stop_r(int handle, unsigned ms_timeout) {
  return FmOrder(handle, __func__, ap::AP_FT_FM_OP_HWSEARCH_STOP, ms_timeout);
}

VELK_RESULT SP_VELK_FM_AudioTest_r(int handle, unsigned ms_timeout) {
  return FmOrder(handle, __func__, ap::AP_FT_FM_OP_BIST_TEST, ms_timeout);
}

VELK_RESULT SP_VELK_FM_SearchNextFreq_r(int handle, unsigned ms_timeout, const FM_FreqRange* req,
                                        FM_ValidFreq* cnf) {
  return Search(handle, __func__, ap::AP_FT_FM_OP_SEARCH_NEXT_STAT, ms_timeout, req, cnf);
}

VELK_RESULT SP_VELK_FM_SearchPrevFreq_r(int handle, unsigned ms_timeout, const FM_FreqRange* req,
                                        FM_ValidFreq* cnf) {
  return Search(handle, __func__, ap::AP_FT_FM_OP_SEARCH_PREV_STAT, ms_timeout, req, cnf);
}

VELK_RESULT SP_VELK_FM_AutoScan_r(int handle, unsigned ms_timeout, FM_AutoScan_CNF_T* cnf) {
  constexpr const char* kBitmap = "FM_AutoScan_CNF_T";
  return Exchange(handle, __func__, FmCommand(ap::AP_FT_FM_OP_FM_AUTOSCAN))
      .Need(cnf)
      .Wait(Exactly(ms_timeout))
      .GetData([&](AnswerData& data) {
        data.PadTo(data.SizeOf(kBitmap));
        data.Get(kBitmap, cnf);
      });
}

VELK_RESULT SP_VELK_FM_SetAntenna_r(int handle, unsigned ms_timeout, const int32_t* antenna) {
  return Exchange(handle, __func__, FmCommand(ap::AP_FT_FM_OP_SET_ANTENNA, "CWFFMSetAntenna"))
      .Put("cmd.m_rAntenna.ana", antenna)
      .Wait(AtLeastMinimum(ms_timeout));
}

VELK_RESULT SP_VELK_FM_GetRSSI_r(int handle, unsigned ms_timeout, const FM_CurFreq* req,
                                 FM_SignalValue* cnf) {
  return FmQuery(handle, __func__, ap::AP_FT_FM_OP_GET_SIGNAL_VAL, ms_timeout, "cmd.m_rCurFreq",
                 req, "result.m_rSignalValue", cnf);
}

VELK_RESULT SP_VELK_FM_GetIfCnt_r(int handle, unsigned ms_timeout, const FM_CurFreq* req,
                                  FM_IfCnt* cnf) {
  return FmQuery(handle, __func__, ap::AP_FT_FM_OP_GET_IF_CNT, ms_timeout, "cmd.m_rCurFreq", req,
                 "result.m_rIfCnt", cnf);
}

VELK_RESULT SP_VELK_FM_GetHighOrLowSide_r(int handle, unsigned ms_timeout, const FM_CurFreq* req,
                                          FM_HighOrLow* cnf) {
  return FmQuery(handle, __func__, ap::AP_FT_FM_OP_GET_H_L_SIDE, ms_timeout, "cmd.m_rCurFreq", req,
                 "result.m_rHLSide", cnf);
}

VELK_RESULT SP_VELK_FM_GetPAMDLevel_r(int handle, unsigned ms_timeout, const FM_CurFreq* req,
                                      FM_PAMDLevel* cnf) {
  return FmQuery(handle, __func__, ap::AP_FT_FM_OP_GET_PAMD_LEVEL, ms_timeout, "cmd.m_rCurFreq",
                 req, "result.m_rPAMDLevel", cnf);
}

VELK_RESULT SP_VELK_FM_GetStereoOrMono_r(int handle, unsigned ms_timeout, FM_StereoMono* cnf) {
  return FmQuery(handle, __func__, ap::AP_FT_FM_OP_GET_STEREO_MONO, ms_timeout,
                 "result.m_rStereoMono", cnf);
}

VELK_RESULT SP_VELK_FM_GetRXFilterBW_r(int handle, unsigned ms_timeout, FM_RXFilterBW* cnf) {
  return FmQuery(handle, __func__, ap::AP_FT_FM_OP_GET_RXFILTER_BW, ms_timeout,
                 "result.m_rRXFilterBW", cnf);
}

VELK_RESULT SP_VELK_FM_GetMR_r(int handle, unsigned ms_timeout, FM_MR* cnf) {
  return FmQuery(handle, __func__, ap::AP_FT_FM_OP_GET_MR, ms_timeout, "result.m_rMR", cnf);
}

VELK_RESULT SP_VELK_FM_ReadByte_r(int handle, unsigned ms_timeout, const FM_ReadAddr* req,
                                  FM_ReadByte* cnf) {
  return FmQuery(handle, __func__, ap::AP_FT_FM_OP_READ_ANY_BYTE, ms_timeout, "cmd.m_rReadAddr",
                 req, "result.m_rReadByte", cnf);
}

VELK_RESULT SP_VELK_FM_WriteByte_r(int handle, unsigned ms_timeout, const FM_WriteByte* req) {
  return FmOrder(handle, __func__, ap::AP_FT_FM_OP_WRITE_ANY_BYTE, ms_timeout, "cmd.m_rWriteByte",
                 req);
}

VELK_RESULT SP_VELK_FM_GetCapArray_r(int handle, unsigned ms_timeout, uint32_t* cap_array) {
  return GetWord({handle, __func__, FmCommand(ap::AP_FT_FM_OP_GET_CAPARRY, "CWFFMGetCapArray")},
                 ms_timeout, "result.m_rCapArray.m_uCapArray", "Cap array", cap_array);
}

VELK_RESULT SP_VELK_FM_GetStepMode_r(int handle, unsigned ms_timeout, uint32_t* step_mode) {
  return GetWord({handle, __func__, FmCommand(ap::AP_FT_FM_OP_GET_STEP_MODE, "CWFFMGetStepMode")},
                 ms_timeout, "result.m_rStepMode.m_i4Step", "Step Mode", step_mode);
}
