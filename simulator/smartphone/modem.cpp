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

void Control(Phone& phone, const ap::FT_MODEM_REQ& request, ap::FT_MODEM_CNF& answer) {
  switch (request.type) {
    case ap::FT_MODEM_OP_QUERY_INFO:
      answer.result.query_modem_info_cnf = {1, 1};
      break;
    case ap::FT_MODEM_OP_SET_MODEMTYPE:
      phone.ap.modem_type = request.cmd.set_modem_type_req.modem_type;
      break;
    case ap::FT_MODEM_OP_GET_CURENTMODEMTYPE:
      answer.result.get_currentmodem_type_cnf = {phone.ap.modem_type};
      break;
    case ap::FT_MODEM_OP_QUERY_MDDOWNLOADSTATUS:
      answer.result.query_modem_download_status_cnf = {100, 0};
      break;
    case ap::FT_MODEM_OP_QUERY_MDDBPATH:
      CopyText("/vendor/etc/mddb", answer.result.query_mddbpath_cnf.mddb_path);
      break;
  }
}

constexpr ApBehaviour kBehaviours[] = {
    {ap_id::FT_MODEM_REQ, ap::FT_MODEM_OP_GET_MODEMSTATE, Structs<State>},
    {ap_id::FT_MODEM_REQ, ap::FT_MODEM_OP_GET_EEINFO, Structs<Report>},
    {ap_id::FT_MODEM_REQ, {}, Structs<Control>},
};

}  // namespace

std::span<const ApBehaviour> ApModemBehaviours() { return kBehaviours; }

}  // namespace simulator
