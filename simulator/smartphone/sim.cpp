// Its radio access technologies and its two SIM slots.
#include "messages/ap/sim.h"

#include "messages/ap/codes/modems.h"
#include "simulator/smartphone/behaviour.h"

namespace simulator {
namespace {

void Rat(Phone& phone, const ap::FT_RATCONFIG_REQ& request, ap::FT_RATCONFIG_CNF& answer) {
  answer.drv_status = 1;
  switch (request.type) {
    case ap::FT_RAT_OP_READOPTR:
      return CopyText("OP00", answer.result.read_optr_cnf.optr);
    case ap::FT_RAT_OP_READOPTRSEG:
      return CopyText("SEGDEFAULT", answer.result.read_optrseg_cnf.optrseg);
    case ap::FT_RAT_OP_GETCURRENT_RAT:
      return CopyText(phone.ap.rat, answer.result.get_currentrat_cnf.rat_value);
    default:
      phone.ap.rat = TextIn(request.cmd.set_rat_req.set_rat_value);
  }
}

void MultiSim(Phone& phone, const ap::FT_MSIM_REQ& request, ap::FT_MSIM_CNF& answer) {
  answer.drv_status = 1;
  if (request.type == ap::FT_MSIM_OP_GETVALUE) {
    CopyText(phone.ap.multi_sim, answer.result.msim_getvalue_cnf.msim_value);
  } else {
    phone.ap.multi_sim = TextIn(request.cmd.msim_setvalue_req.msim_value);
  }
}

void Slots(Phone&, const ap::FT_GET_SIM_REQ&, ap::FT_GET_SIM_CNF& answer) { answer.number = 2; }

constexpr ApBehaviour kBehaviours[] = {
    {ap_id::FT_RATCONFIG_REQ, {}, Structs<Rat>},
    {ap_id::FT_MSIM_REQ, {}, Structs<MultiSim>},
    {ap_id::FT_GET_SIM_REQ, {}, Structs<Slots>},
    {ap_id::FT_SIM_DETECT_REQ, {}, Confirm},
};

}  // namespace

std::span<const ApBehaviour> ApSimBehaviours() { return kBehaviours; }

}  // namespace simulator
