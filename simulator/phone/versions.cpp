// Who the phone is.
#include <algorithm>
#include <iterator>

#include "messages/modem/access.h"
#include "messages/modem/codes/message_ids.h"
#include "messages/modem/version.h"
#include "simulator/phone/behaviour.h"

namespace simulator {
namespace {

void IsAlive(Phone&, const modem::FT_IS_ALIVE_REQ&, modem::FT_IS_ALIVE_CNF& answer) {
  answer.dummy = 0x54242454;
}

void Versions(Phone& phone, const modem::FT_VER_INFO_REQ&, modem::FT_VER_INFO_CNF& answer) {
  CopyText("SIMULATED", answer.BB_CHIP);
  CopyText("E1", answer.ECO_VER);
  CopyText("DSP_FW_1", answer.DSP_FW);
  CopyText("DSP_PATCH_1", answer.DSP_PATCH);
  CopyText(phone.software_version, answer.SW_VER);
  CopyText(phone.hardware_version, answer.HW_VER);
  CopyText("MELODY_1", answer.MELODY_VER);
  CopyText("DEFAULT", answer.SW_FLAVOR);
}

void VersionTexts(Phone& phone, const Message&, Message* answer) {
  const std::string_view texts[] = {
      "SIMULATED", "DSP_FW_1", "DSP_PATCH_1", phone.software_version, phone.hardware_version,
      "DEFAULT"};
  auto values = answer->As<modem::FT_VER_INFO_V2_CNF>();
  static_assert(std::size(texts) == std::size(decltype(values.text_length){}));
  std::string payload;
  std::ranges::transform(texts, values.text_length, [&](std::string_view text) {
    payload += text;
    return static_cast<std::uint16_t>(text.size());
  });
  answer->Assign(values);
  answer->SetPayload(payload);
}

void DatabaseSignature(Phone& phone, const modem::FT_DB_SIG_REQ&, modem::FT_DB_SIG_CNF& answer) {
  answer.m_db_signature_len = static_cast<std::uint32_t>(
      phone.database_signature.copy(reinterpret_cast<char*>(answer.m_db_signature), 63));
}

// Any library will do.
void RequiredVersion(Phone&, const modem::FT_CHECK_VELK_VER_REQ& request,
                     modem::FT_CHECK_VELK_VER_CNF& answer) {
  answer.velk_ver_required_by_target = request.velk_ver_from_pc;
}

void SwitchMode(Phone&, const modem::FT_L4_ATCMD_REQ& request, modem::FT_L4_ATCMD_CNF& answer) {
  answer.mode = request.mode;
}

// Nobody has to authenticate.
void AccessStatus(Phone&, const modem::FT_GET_SLA_STATUS_REQ&, modem::FT_GET_SLA_STATUS_CNF&) {}

// It stays on: whoever tests it will connect again.
void PowerOff(Phone&, const Message&, Message*) {}

constexpr Behaviour kBehaviours[] = {
    {modem_id::FT_IS_ALIVE_REQ, Structs<IsAlive>},
    {modem_id::FT_POWER_OFF_REQ, PowerOff},
    {modem_id::FT_CHECK_VELK_VER_REQ, Structs<RequiredVersion>},
    {modem_id::FT_VER_INFO_REQ, Structs<Versions>},
    {modem_id::FT_L4_ATCMD_REQ, Structs<SwitchMode>},
    {modem_id::FT_GET_SLA_STATUS_REQ, Structs<AccessStatus>},
    {modem_id::FT_DB_SIG_REQ, Structs<DatabaseSignature>},
    {modem_id::FT_VER_INFO_V2_REQ, VersionTexts},
};

}  // namespace

std::span<const Behaviour> VersionBehaviours() { return kBehaviours; }

}  // namespace simulator
