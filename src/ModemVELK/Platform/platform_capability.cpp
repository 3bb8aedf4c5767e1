#include "ModemVELK/Platform/platform_capability.h"

extern const Family kPlatform{
    .name = "platform", .make_state = [](VELK_HANDLE& handle) -> std::unique_ptr<IHandleState> {
      return std::make_unique<PlatformCapability>(&handle);
    }};

VELK_RESULT PlatformCapability::QueryPlatformMdCapability() {
  const ToolCallbacks callbacks = handle_.callbacks();
  VELK_MD_Query_Result_T word = word_;
  if (callbacks.m_MdQuery_CB != nullptr) {
    word = callbacks.m_MdQuery_CB(callbacks.m_MdQuery_CB_Arg);
    if (callbacks.m_MdTypeSwitch_CB == nullptr) {  // nobody could start another software
      word.number_of_mdSwImg = 1;
      word.active_mdtype_idx = 0;
      word.multi_mdtype = 0;
    }
    word_ = word;
  }
  const HandleTrace& trace = handle_.trace();
  trace.Info().Print(
      "%s(): [Custom]%s number_of_md(%u) active_md_idx(%u) multi_talk(%u) number_of_mdSwImg(%u) "
      "active_mdtype_idx(%u) multi_mdtype(%u)",
      __func__, callbacks.m_MdQuery_CB != nullptr ? "" : "[No_MdQuery_CB]", word.number_of_md,
      word.active_md_idx, word.multi_talk, word.number_of_mdSwImg, word.active_mdtype_idx,
      word.multi_mdtype);
  if (word.number_of_md != 0 && word.number_of_mdSwImg != 0) return VELK_SUCCESS;
  trace.Error().Print("%s(): [Custom] %s should not be 0", __func__,
                      word.number_of_md == 0 ? "number_of_md" : "number_of_mdSwImg");
  return VELK_NO_MODEM;
}

VELK_RESULT PlatformCapability::SetPlatformInfoByQueryResult(VELK_MODEM_SRV protocol,
                                                             VELK_MODEM_CH channel_type) {
  const VELK_MD_Query_Result_T word = word_;
  return SetPlatformInfoByIndex(word.active_md_idx, word.active_mdtype_idx, protocol, channel_type);
}

VELK_RESULT PlatformCapability::SetPlatformInfoByIndex(unsigned modem, unsigned modem_type,
                                                       VELK_MODEM_SRV protocol,
                                                       VELK_MODEM_CH channel_type) {
  const struct {
    const char* name;
    unsigned value;
    unsigned end;
  } kChecks[] = {
      {"MODEM Index", modem, LinkDatabases::kModems},
      {"MODEM SW Index", modem_type, LinkDatabases::kModemTypes},
      {"Protocol", static_cast<unsigned>(protocol), VELK_MODEM_SRV_MIPC + 1},
      {"Channel Type", static_cast<unsigned>(channel_type), VELK_MODEM_CH_NATIVE_ETS + 1},
  };
  for (const auto& [name, value, end] : kChecks) {
    if (value < end) continue;
    handle_.trace().Error().Print("%s: %s (%u) is not supported", __func__, name, value);
    return VELK_INVALID_ARGUMENTS;
  }
  handle_.trace().Info().Print("%s: md_idx=%u, mdtype_idx=%u, protocol=%d, channel_type=%d",
                               __func__, modem, modem_type, protocol, channel_type);
  LinkDatabases& databases = handle_.link().databases();
  databases.SetActiveMdIndex(modem);
  databases.SetActiveMdTypeIndex(modem_type);
  return VELK_SUCCESS;
}

void PlatformCapability::SwitchModemType(unsigned modem, unsigned modem_type) {
  const ToolCallbacks callbacks = handle_.callbacks();
  if (callbacks.m_MdTypeSwitch_CB == nullptr) return;
  const VELK_MDTYPE_Switch_Param_T target = {static_cast<std::uint8_t>(modem),
                                             static_cast<std::uint8_t>(modem_type), 0};
  handle_.trace().Info().Print("%s(): [Custom] md_idx: %u, mdtype_idx: %u", __func__, modem,
                               modem_type);
  callbacks.m_MdTypeSwitch_CB(target, callbacks.m_MdTypeSwitch_CB_Arg);
}
