// What the commands of the application processor have in common.
//
// A command is an Exchange with a message of ApCommand. That is the workflow, CWorkFlowBase::Start,
// and its steps stand for the workflow's operations:
//
//   InitValue, CheckVelkHandle                  the constructor
//   CheckArguments (STATE_REQ_CNF), CheckReq,
//     CheckCnf, CheckReqCnf, PreSend            Need, Require
//   PrepareBuffers, FillFTHeader                done by the first step that needs the request:
//     (AP_ConstructPrimitive)                     the route of the confirm says where the code is
//   FillPrimitiveMemberValue                    Put, PutPeerBytes (AP_FillMemberValue)
//   RegisterConfirm, SendRequest,
//     WaitForReadyEvent                         Wait, mostly AtLeastMinimum (AP_SendPrimitive)
//   SetConfirmHolder, CheckOkStatus             the message's verdict, then Expect or ExpectSet
//   FetchConfirmValue                           Get, Update (AP_GetMemberValue, AP_GetMemberBuf)
//
// PendingConfirm is the AP_ConfirmHolder of every family with its AP_EventObject, and the
// exchange's token is the AP_VELK_Callback_Sentry. The standard locks are AP_VELK_Mutex_Try_Sentry
// and CLockableObjectGuard. The verdict comes before the values, so after a refusal the caller's
// record is untouched.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "VelkHandle/exchange.h"
#include "VelkHandle/handle_state.h"
#include "messages/ap/codes/message_ids.h"

// The verdict of nearly all answers: their "status" is 0. Else VELK_FAILED.
VELK_RESULT CheckOkStatus(const Exchange& exchange);

// For a request that gets no answer, or one whose command judges the answer itself.
constexpr Message ApMessage(std::uint16_t request, std::uint16_t confirm = 0,
                            std::uint32_t operation = 0) {
  return {.request = request,
          .confirm = confirm,
          .operation = operation,
          .processor = &kAp,
          .peer_too_long = VELK_PEER_BUFFER_EXCEEDED};
}

// `leaf` is the name under which the trace reports an answer that can't be read.
constexpr Message ApCommand(std::uint16_t request, std::uint16_t confirm, std::uint32_t operation,
                            const char* leaf) {
  Message message = ApMessage(request, confirm, operation);
  message.verdict = CheckOkStatus;
  message.handler = leaf;
  return message;
}

// For a command that writes something also after a refusal, and calls the verdict itself then.
constexpr Message Unjudged(Message message) {
  message.verdict = nullptr;
  return message;
}

constexpr Message Secret(Message message) {
  message.is_secret = true;
  return message;
}

// The older commands have no code, and their confirm has the next id (Simple_Cmd_Req_r,
// Simple_Cmd_Cnf, WaitOnEvent). They wait just as long as they are told.
VELK_RESULT CheckSimpleStatus(const Exchange& exchange);
constexpr Message SimpleCommand(std::uint16_t request) {
  Message message = ApMessage(request, request + 1);
  message.verdict = CheckSimpleStatus;
  return message;
}

class VELK_HANDLE;

// Writes the caller's bytes to the port as they are, without a frame.
bool AP_SendPrimitive_SpecialTest(VELK_HANDLE& handle, std::string_view bytes);

// Whether the handle's database has a member, for messages that differ between phones.
bool AP_CheckIfStructMemberExist(VELK_HANDLE& handle, const char* struct_name, const char* path);

// Of a text that may fill its array.
std::string TextOf(std::span<const char> array);
// Only "a" to "z" change.
std::string AP_StringToUpper(std::string text);
