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

void LocalTime(Phone&, const ap::FT_UTILITY_COMMAND_REQ&, ap::FT_UTILITY_COMMAND_CNF& answer) {
  answer.result.m_WatchDogCnf = {0, 30, 12, 1, 1, 3, 2025, 1};
}

// The drivers' words of all other commands share one place.
void Done(Phone&, const ap::FT_UTILITY_COMMAND_REQ&, ap::FT_UTILITY_COMMAND_CNF& answer) {
  answer.result.m_NLEDCnf.ret = 1;
}

constexpr ApBehaviour kBehaviours[] = {
    {ap_id::FT_UTILITY_COMMAND_REQ, FT_UTILCMD_CHECK_IF_FUNC_EXIST, Structs<CheckIfFuncExist>},
    {ap_id::FT_UTILITY_COMMAND_REQ, FT_UTILCMD_QUERY_LOCAL_TIME, Structs<LocalTime>},
    {ap_id::FT_UTILITY_COMMAND_REQ, {}, Structs<Done>},
};

}  // namespace

std::span<const ApBehaviour> ApUtilityBehaviours() { return kBehaviours; }

}  // namespace simulator
