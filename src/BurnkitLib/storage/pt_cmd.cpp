#include "BurnkitLib/storage/pt_cmd.h"

#include "BurnkitLib/host/host_info.h"

namespace burnkit {

bool IsGPTLayout(const DL_HANDLE& dl) {
  return !dl.m_rsv_rom_list.empty() && ToUpper(dl.m_rsv_rom_list.back().m_name) == "SGPT";
}

bool IsNewEMMCLayout(const DL_HANDLE& dl) {
  return dl.m_general_setting.config_version > "V1.1.1" && dl.m_general_setting.storage == "EMMC";
}

}  // namespace burnkit
