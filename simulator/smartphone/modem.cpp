// What it knows of its modem.
#include "messages/ap/modem.h"

#include "messages/ap/codes/modems.h"
#include "simulator/smartphone/behaviour.h"

namespace simulator {
namespace {

void State(Phone& phone, const ap::FT_MODEM_REQ&, ap::FT_MODEM_CNF& answer) {
  Smartphone& ap = phone.ap;
  answer.result.get_modem_mode_cnf.mode = static_cast<std::uint8_t>(ap.modem_state);
  if (ap.modem_boot_questions > 0 && --ap.modem_boot_questions == 0) {
    ap.modem_state = MODEM_STATE_READY;
  }
}

void Report(Phone& phone, const ap::FT_MODEM_REQ&, ap::FT_MODEM_CNF& answer) {
  CopyText(phone.ap.modem_report, answer.result.get_eeinfo_cnf.buffer);
}

constexpr ApBehaviour kBehaviours[] = {
    {ap_id::FT_MODEM_REQ, ap::FT_MODEM_OP_GET_MODEMSTATE, Structs<State>},
    {ap_id::FT_MODEM_REQ, ap::FT_MODEM_OP_GET_EEINFO, Structs<Report>},
};

}  // namespace

std::span<const ApBehaviour> ApModemBehaviours() { return kBehaviours; }

}  // namespace simulator
