// The small questions and settings that share one message.
#include "messages/ap/utility.h"

#include "messages/modem/codes/utility.h"
#include "simulator/smartphone/behaviour.h"

namespace simulator {
namespace {

void CheckIfFuncExist(Phone& phone, const ap::FT_UTILITY_COMMAND_REQ& request,
                      ap::FT_UTILITY_COMMAND_CNF& answer) {
  const auto& asked = request.cmd.CheckIfFuncExist;
  answer.status = !phone.Knows(static_cast<std::uint16_t>(asked.query_ft_msg_id),
                               asked.query_op_code, Processor::kAp);
}

constexpr ApBehaviour kBehaviours[] = {
    {ap_id::FT_UTILITY_COMMAND_REQ, FT_UTILCMD_CHECK_IF_FUNC_EXIST, Structs<CheckIfFuncExist>},
};

}  // namespace

std::span<const ApBehaviour> ApUtilityBehaviours() { return kBehaviours; }

}  // namespace simulator
