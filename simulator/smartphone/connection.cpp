// Its sign of life, and the host's leave.
#include "simulator/smartphone/behaviour.h"

namespace simulator {
namespace {

void IsAlive(Phone&, const Message&, Message*) {}

// It is back at once, since whoever tests it will connect again: with its data mounted, and with a
// modem that has forgotten its exception.
void Restart(Phone& phone, const Message&, Message* answer) {
  phone.ap.is_data_mounted = true;
  phone.ap.modem_state = MODEM_STATE_READY;
  phone.ap.modem_report.clear();
  answer->local.clear();
}

constexpr ApBehaviour kBehaviours[] = {
    {ap_id::FT_IS_ALIVE_REQ, {}, IsAlive},
    {ap_id::FT_POWER_OFF_REQ, {}, Restart},
    {ap_id::FT_VELK_REBOOT_REQ, {}, Restart},
    {ap_id::FT_DISCONNECT_REQ, {}, Restart},
};

}  // namespace

std::span<const ApBehaviour> ApConnectionBehaviours() { return kBehaviours; }

}  // namespace simulator
