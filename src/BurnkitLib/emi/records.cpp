#include "BurnkitLib/emi/records.h"

#include <cstring>

#include "BurnkitLib/host/trace.h"

namespace burnkit {
namespace {

// The registers are signed in the records.
constexpr int32_t Bits(uint32_t value) { return static_cast<int32_t>(value); }

}  // namespace

void Place(const EMI_SETTINGS& record, size_t length, int version, DRAM_SETTING* setting) {
  setting->m_valid = 1;
  setting->m_version = version;
  std::memcpy(&setting->emi_setting, &record, length);
}

EMI_SETTINGS ApplyDefaultEMISetting() {
  EMI_SETTINGS record{};
  EMI_SETTINGS_v12& r = record.m_v12;
  r.m_type = 0x202;
  r.m_emi_cona_val = 0x212E;
  r.m_dramc_drvctl0_val = r.m_dramc_drvctl1_val = Bits(0xAA00AA00);
  r.m_dramc_actim_val = 0x44584493;
  r.m_dramc_gddr3ctl1_val = 0x1000000;
  r.m_dramc_conf1_val = Bits(0xF0048683);
  r.m_dramc_ddr2ctl_val = Bits(0xA00632D1);
  r.m_dramc_test2_3_val = Bits(0xBF080401);
  r.m_dramc_conf2_val = 0x340633F;
  r.m_dramc_pd_ctrl_val = 0x51642342;
  r.m_dramc_padctl3_val = 0x8888;
  r.m_dramc_dqodly_val = Bits(0xEEEEEEEE);
  r.m_dramc_actim1_val = 0x1000510;
  r.m_dramc_misctl0_val = 0x7800000;
  r.m_dramc_actim05t_val = 0x4002600;
  r.m_dram_rank_size[0] = 0x20000000;
  r.lp_ddr2 = {0xC30001, 0x60002, 0x20003, 0x6, 0xFF000A, 0x3F};
  return record;
}

EMI_SETTINGS ConvertDummyV8ToV10EMI() {
  constexpr uint8_t kId[] = {0x15, 0x01, 0x00, 0x4B, 0x4A, 0x53, 0x30, 0x30, 0x4D};
  EMI_SETTINGS record{};
  EMI_SETTINGS_v10& r = record.m_v10;
  r.m_type = 0x202;
  r.m_id_length = sizeof(kId);
  std::memcpy(r.m_id, kId, sizeof(kId));
  r.m_fw_id_length = 1;
  r.m_emmc_fw_version[0] = 0x17;
  r.m_emi_cona = 0x2A3AE;
  r.m_dramc_dvctl0 = r.m_dramc_dvctl1 = Bits(0xCC00CC00);
  r.m_dramc_dle = 7;
  r.m_dramc_actim = 0x666844B4;
  r.m_dramc_gddr3ctl = 0x11000000;
  r.m_dramc_conf1 = Bits(0xF07486E1);
  r.m_dramc_ddr2ctl = Bits(0xC0063201);
  r.m_dramc_test2_3 = Bits(0x9F098CA0);
  r.m_dramc_conf2 = 0x3406341;
  r.m_dramc_pd_ctrl = 0x11672342;
  r.m_dramc_padctl3 = 0x8888;
  r.m_dramc_dqodly = Bits(0xEEEEEEEE);
  r.m_dramc_actim1 = 0x1000E10;
  r.m_dramc_misctl0 = 0x7000000;
  r.ddr2 = {0x330001, 0x60002, 0x20003, 0xA00FF, 0x3F};
  return record;
}

void AdaptV10EMI(int bloader_sub_ver, EMI_SETTINGS* record) {
  if (bloader_sub_ver == 1) {
    record->m_v1001.sub_version = 0;
    return;
  }
  FuncTrace().Print("Begin to convert from V10 to V1001...");
  record->m_v1001.m_mmd = 1;
  std::memmove(&record->m_v1001.ddr2, &record->m_v10.ddr2, sizeof(EMI_DDR2_MODES));
}

void ConvertEMI09ToEMI07(EMI_SETTINGS* record) {
  constexpr size_t kTo = offsetof(EMI_SETTINGS_v07, m_emi_coni);
  uint8_t* const bytes = reinterpret_cast<uint8_t*>(record);
  FuncTrace().Print("Converting...");
  std::memmove(bytes + kTo, bytes + offsetof(EMI_SETTINGS_v09, m_emi_coni),
               sizeof(EMI_SETTINGS_v07) - kTo);
}

}  // namespace burnkit
