// What the commands of the LTE radio have in common.
#pragma once

#include <cstdint>
#include <string_view>

#include "VelkHandle/exchange.h"
#include "messages/modem/codes/message_ids.h"
#include "messages/modem/codes/rf_lte.h"
#include "velk/rf_lte.h"

// A command whose records travel by the names of their members. Targets differ in the members that
// they know; the others are left out. The trace names `handler` when the answer can't be read.
constexpr Message ErfCommand(std::uint32_t code, const char* handler = nullptr) {
  return {.request = modem_id::FT_ERF_TEST_REQ,
          .confirm = modem_id::FT_ERF_TEST_CNF,
          .operation = code,
          .skip_unknown = true,
          .waiter = "ERF",
          .handler = handler};
}

// The same where the target must know every member.
constexpr Message ErfStrictCommand(std::uint32_t code, const char* handler = nullptr) {
  Message message = ErfCommand(code, handler);
  message.skip_unknown = false;
  return message;
}

// One whose records travel as they are.
constexpr Message VELK_ERF_TRANSACTION(std::uint32_t code) {
  Message message = ErfCommand(code);
  message.pads_param = true;
  message.failure = "SendPrimitive fail!";
  return message;
}

// The verdicts that answers have. Not all have one, so a command names its own after Wait.
namespace VELK_ERFCMD_CNF {

// "param.result" must be 1.
VELK_RESULT ReturnCodeConfirmMessageHandler(const Exchange& exchange);
// And the status of layer 1 must be 0. The caller, who may not want it, gets it also when the
// target refuses.
VELK_RESULT GeneralResultConfirmMessageHandler(const Exchange& exchange, std::uint32_t* l1_status);
// The same, with a warning when the target refuses without a status.
VELK_RESULT GetPuschTxMessageHandler(const Exchange& exchange, std::uint32_t* l1_status);

}  // namespace VELK_ERFCMD_CNF

// In place of Wait: VELK_COMMUNICATION_ERROR when no answer comes, for whatever reason.
VELK_RESULT WaitOrCommunicationError(Exchange& exchange, std::uint32_t ms_timeout);
// The verdict of the answers about routes. The status is the caller's to judge.
VELK_RESULT ReadRouteStatus(const Exchange& exchange, std::uint8_t* get_status);

// Commands without parameters. Any failure is VELK_FAILED.
VELK_RESULT VELK_ERf_SendGenericCommand(const CVELKFunLogSentry& call, std::uint32_t ms_timeout,
                                        std::uint32_t code);

// The same for an answer that is the result, byte by byte, or has it behind it. What it lacks
// becomes 0. Nobody need want the result. `type_name` is for the trace, where the record has
// another.
enum class ErfResult { kInMessage, kBehindMessage };
VELK_RESULT VELK_ERf_SendGenericCommand(const CVELKFunLogSentry& call, std::uint32_t ms_timeout,
                                        std::uint32_t code, ErfResult place,
                                        const RawDestination& result,
                                        std::string_view type_name = {});
