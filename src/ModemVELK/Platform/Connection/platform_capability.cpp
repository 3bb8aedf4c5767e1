#include "ModemVELK/Platform/Connection/platform_capability.h"

#include <iterator>
#include <utility>

extern const Family kPlatform{
    .name = "platform", .make_state = [](VELK_HANDLE& handle) -> std::unique_ptr<IHandleState> {
      return std::make_unique<PlatformCapability>(&handle);
    }};

namespace {

constexpr const char* kProtocols[] = {"TST", "TST", "DHL", "ETS", "MIPC"};
constexpr const char* kChannelTypes[] = {"Native", "Native", "Tunnel", "Tunnel without checksum",
                                         "Native ETS"};

void TraceWord(const HandleTrace::Line& line, const char* source,
               const VELK_MD_Query_Result_T& word) {
  const std::pair<const char*, unsigned> kFields[] = {
      {"number_of_md", +word.number_of_md},
      {"active_md_idx", +word.active_md_idx},
      {"multi_talk", +word.multi_talk},
      {"number_of_mdSwImg", +word.number_of_mdSwImg},
      {"active_mdtype_idx", +word.active_mdtype_idx},
      {"multi_mdtype", +word.multi_mdtype},
  };
  for (const auto& [name, value] : kFields) {
    line.Print("VELK_HANDLE::QueryPlatformMdCapability(): %s Query %-17s: %u", source, name, value);
  }
  line.Print("VELK_HANDLE::QueryPlatformMdCapability(): %s Query done", source);
}

}  // namespace

VELK_RESULT PlatformCapability::QueryPlatformMdCapability() {
  const HandleTrace& trace = handle_.trace();
  const HandleSession::Claim claim(handle_.session());
  const ToolCallbacks callbacks = handle_.callbacks();
  VELK_MD_Query_Result_T word = word_;
  if (callbacks.m_MdQuery_CB != nullptr) {
    trace.Info().Print("%s(): [Custom] Querying", __func__);
    word = callbacks.m_MdQuery_CB(callbacks.m_MdQuery_CB_Arg);
    if (callbacks.m_MdTypeSwitch_CB == nullptr) {  // nobody could start another software
      word.number_of_mdSwImg = 1;
      word.active_mdtype_idx = 0;
      word.multi_mdtype = 0;
    }
    const VELK_RESULT stored = claim.Run([&] {
      word_ = word;
      return VELK_SUCCESS;
    });
    if (stored != VELK_SUCCESS) return stored;
    TraceWord(trace.Info(), "[Custom]", word);
  } else {
    trace.Info().Print("%s(): [Custom][No_MdQuery_CB] No MdQuery_CallBack", __func__);
    TraceWord(trace.Info(), "[Custom][No_MdQuery_CB]", word);
  }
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
  const HandleTrace& trace = handle_.trace();
  trace.Info().Print("%s: md_idx=%u, mdtype_idx=%u, protocol=%d, channel_type=%d", __func__, modem,
                     modem_type, protocol, channel_type);
  const struct {
    const char* name;
    unsigned value;
    unsigned end;
  } kChecks[] = {
      {"MODEM Index", modem, LinkDatabases::kModems},
      {"MODEM SW Index", modem_type, LinkDatabases::kModemTypes},
      {"Protocol", static_cast<unsigned>(protocol), std::size(kProtocols)},
      {"Channel Type", static_cast<unsigned>(channel_type), std::size(kChannelTypes)},
  };
  for (const auto& [name, value, end] : kChecks) {
    if (value < end) continue;
    trace.Error().Print("%s: %s (%u) is not supported", __func__, name, value);
    return VELK_INVALID_ARGUMENTS;
  }
  trace.Info().Print("%s: Protocol(0x%02X): %s, Channel type(0x%02X): %s", __func__, protocol,
                     kProtocols[protocol], channel_type, kChannelTypes[channel_type]);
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
  const HandleTrace::Line line = handle_.trace().Info();
  line.Print("%s(): [Custom] Querying", __func__);
  callbacks.m_MdTypeSwitch_CB(target, callbacks.m_MdTypeSwitch_CB_Arg);
  line.Print("%s(): [Custom] Query md_idx: %u", __func__, modem);
  line.Print("%s(): [Custom] Query mdtype_idx: %u", __func__, modem_type);
  line.Print("%s(): [Custom] Query done", __func__);
}

// A tool that can choose a modem's software does so between two connections.
void PlatformCapability::ResetState() {
  VELK_MD_Query_Result_T word = kOneModem;
  word.multi_md_capability_support = Get().multi_md_capability_support;
  word_ = word;
}
