// The record of the target's ports.
#include "ModemVELK/NVRAM/Records/codec.h"
#include "velk/nvram_records.h"

namespace {

template <bool kHasDsp>
void MovePorts(RecordMover& mover, port_setting_struct& setting) {
  static constexpr MemberRule kRules[] = {LeftOut("High_Speed_SIM_Enabled"),
                                          LeftOut("tst_port_dsp"), LeftOut("tst_baud_rate_dsp")};
  mover.Move({}, &setting, MemberRules(kRules, kHasDsp ? 1 : 3));
  bool is_fast = setting.High_Speed_SIM_Enabled == 1;
  mover.Move("High_Speed_SIM_Enabled", &is_fast);
  setting.High_Speed_SIM_Enabled = is_fast;
}

constexpr CodecFrame kFrame{.struct_name = "port_setting_struct",
                            .length = CodecFrame::kWithinRecord};
constexpr Codec<port_setting_struct> kPortSetting{kFrame, MovePorts<false>};
constexpr Codec<port_setting_struct> kPortSettingEx{kFrame, MovePorts<true>};

}  // namespace

VELK_RESULT VELK_NVRAM_PortSetting_Len_r(int handle, int* len) {
  return kPortSetting.Length({handle, __func__}, len);
}

VELK_RESULT VELK_NVRAM_Compose_PortSetting_r(int handle, const port_setting_struct* setting,
                                             char* buf, int buf_len) {
  return kPortSetting.Compose({handle, __func__}, setting, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_Decompose_PortSetting_r(int handle, port_setting_struct* setting,
                                               const char* buf, int buf_len) {
  return kPortSetting.Decompose({handle, __func__}, setting, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_Compose_PortSetting_ex_r(int handle, const port_setting_struct* setting,
                                                char* buf, int buf_len) {
  return kPortSettingEx.Compose({handle, __func__}, setting, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_Decompose_PortSetting_ex_r(int handle, port_setting_struct* setting,
                                                  const char* buf, int buf_len) {
  return kPortSettingEx.Decompose({handle, __func__}, setting, buf, buf_len);
}
