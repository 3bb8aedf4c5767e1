#include "BurnkitLib/emi/dram_config_file.h"

#include <algorithm>

#include "BurnkitLib/host/last_error.h"
#include "BurnkitLib/host/trace.h"
#include "BurnkitLib/host/yaml_values.h"
#include "System/file.h"
#include "System/text.h"
#include "burnkit/enums.h"

namespace burnkit {
namespace {

using namespace yaml_values;
using Setting = ExternalMemorySetting;

constexpr size_t kLargestFile = 1 << 20;

struct Register {
  std::string_view name;
  uint32_t Setting::*word;
};
constexpr Register kRegisters[] = {
    {"EMI_CONI", &Setting::EMI_CONI}, {"EMI_DRVA", &Setting::EMI_DRVA},
    {"EMI_DRVB", &Setting::EMI_DRVB}, {"EMI_CONJ", &Setting::EMI_CONJ},
    {"EMI_CONK", &Setting::EMI_CONK}, {"EMI_CONL", &Setting::EMI_CONL},
    {"EMI_IOCL", &Setting::EMI_IOCL}, {"EMI_GENA", &Setting::EMI_GENA},
    {"EMI_GEND", &Setting::EMI_GEND}, {"EMI_DRCT", &Setting::EMI_DRCT},
    {"EMI_PPCT", &Setting::EMI_PPCT}, {"EMI_SLCT", &Setting::EMI_SLCT},
    {"EMI_ABCT", &Setting::EMI_ABCT}, {"EMI_DUTB", &Setting::EMI_DUTB},
};

Setting ReadSetting(const YAML::Node& document) {
  const YAML::Node memory = Get(document, "external_memory");
  if (Text(memory, "type") != "DDR") Refuse(memory, "type is not DDR");
  Setting setting{};
  setting.m_ram_type = HW_RAM_DRAM;
  setting.m_init_flow_version = Number<uint32_t>(memory, "init_flow_version");
  if (setting.m_init_flow_version != 1) Refuse(memory, "init_flow_version is not 1");

  const YAML::Node config = Get(memory, "config");
  if (!config.IsMap() && !config.IsNull()) Refuse(config, "config is no list of registers");
  for (const auto& entry : config) {
    const std::string name = entry.first.Scalar();
    const Register* const row = std::ranges::find(kRegisters, name, &Register::name);
    if (row == std::end(kRegisters)) Refuse(entry.first, name + " is no register");
    setting.*row->word = Number<uint32_t>(config, name.c_str());  // the first of that name
  }
  return setting;
}

}  // namespace

STATUS_E LoadDramConfigFile(const std::string& path, ExternalMemorySetting* setting) {
  const std::optional<std::string> text = sys::ReadWholeFile(path, kLargestFile);
  if (!text) return S_BKHND_FILE_LOAD_FAIL;
  try {
    *setting = ReadSetting(YAML::Load(*text));
    return S_DONE;
  } catch (const YAML::Exception& error) {
    const std::string reason = sys::Format("Line %d of the DRAM configuration: %s",
                                           error.mark.line + 1, error.msg.c_str());
    FuncTrace(TraceKind::kError).Print("%s", reason.c_str());
    SetLastErrorMessage(reason);
    return S_DL_GET_DRAM_SETTING_FAIL;
  }
}

}  // namespace burnkit
