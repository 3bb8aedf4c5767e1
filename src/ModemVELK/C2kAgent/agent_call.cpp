#include "ModemVELK/C2kAgent/agent_call.h"

#include <chrono>

#include "VelkHandle/handle_table.h"

namespace c2k {

AgentCall::AgentCall(int handle, const char* function, std::uint32_t ms_timeout, const Here& here)
    : C2kCall(handle, function, ms_timeout, here),
      agent_(failed() ? nullptr : &sentry_.handle()->Get<CVirtualChannel>()),
      connection_(failed() ? 0 : agent_->connection()),
      channel_(failed() ? -1 : agent_->channel()) {}

AgentCall::~AgentCall() {
  if (agent_ != nullptr) agent_->last_result = *this;
}

void AgentCall::TakeTurn() {
  if (!turn_) turn_ = std::unique_lock(agent_->turn);
}

bool AgentCall::IsOver() const {
  return sentry_.WasCanceled() || agent_->connection() != connection_;
}

const BandTypes* AgentCall::bands() {
  TakeTurn();
  const auto& known = agent_->bands;
  return known && known->connection == connection_ ? &known->types : nullptr;
}

void AgentCall::SetBands(const std::optional<BandTypes>& types) {
  TakeTurn();
  agent_->bands.reset();
  if (types) agent_->bands = {connection_, *types};
}

C2kCall& AgentCall::Forget(std::uint16_t id) {
  return KeepLast(id, 0).Then([&] {
    const std::optional<std::uint8_t> echo = agent_->responses().Fence(id);
    return echo ? SendRequest(kLoopback, *echo) : VELK_SUCCESS;
  });
}

C2kCall& AgentCall::KeepLast(std::uint16_t id, std::size_t count) {
  return Then([&] {
    TakeTurn();
    agent_->Forget(id, count);
  });
}

VELK_RESULT AgentCall::Transact(std::uint16_t id, Bytes request, Room response) {
  if (Forget(id).failed()) return *this;
  if (IsOver()) return VELK_CANCELED;
  if (const VELK_RESULT result = Transmit(id, request)) return result;
  const VELK_RESULT result = GetResponse(id, response);
  agent_->log().WriteLogText("GetResponse() mr=%d", result);
  return result;
}

VELK_RESULT AgentCall::SendRequest(std::uint16_t id, Bytes request) {
  TakeTurn();
  const VELK_RESULT result = IsOver() ? VELK_CANCELED : Transmit(id, request);
  if (result == VELK_SUCCESS) agent_->log().WriteLogText("GetResponse() mr=%d", result);
  return result;
}

VELK_RESULT AgentCall::Transmit(std::uint16_t id, Bytes request) {
  Info().Print("---- Request ---->>> message ID=%d(0x%X)", id, id);
  const std::size_t size = sizeof kFrameSync + sizeof(U16) + sizeof id + request.size();
  if (size > kLongestFrame) {
    Error().Print("Request data length(%zu) exceeds max message size(%zu)", size, kLongestFrame);
    return VELK_BUFFER_SIZE_MISMATCH;
  }
  const std::string message = Join(id, request);
  agent_->log().WriteLogRecord(BinaryLog::kSent, message);
  agent_->log().WriteLogText("CmdID=%u(0x%04X), CmdLen=%zu", id, id, message.size());

  VELK_HANDLE& handle = *sentry_.handle();
  if (!MHA::Instance().IsValidHandle(handle.index())) return VELK_INVALID_HANDLE;
  if (channel_ < 0) {
    Error().Print("The agent isn't connected");
    return VELK_FAILED;
  }
  const std::string frame = Join(kFrameSync, U16(message.size())) + message;
  return handle.link().TxViaVirtualChannel(channel_, frame) == 0 ? VELK_SUCCESS : VELK_FAILED;
}

VELK_RESULT AgentCall::GetResponse(std::uint16_t id, Room room) {
  using std::chrono::milliseconds, std::chrono::steady_clock;
  TakeTurn();
  VELK_HANDLE& handle = *sentry_.handle();
  if (bell_ == nullptr) {
    bell_ = std::make_shared<PendingConfirm>();
    registration_.emplace(&handle.confirms());
    handle.confirms().InstallCb(registration_->token(), {}, bell_, sentry_.cancel_mark());
    agent_->responses().SetBell(bell_);
  }
  agent_->responses().Expect(id);
  const auto end = steady_clock::now() + milliseconds(ms_timeout_);
  for (bool is_time_up = false; !is_time_up;) {
    bell_->Restart();
    if (IsOver()) return VELK_CANCELED;
    const auto left = std::chrono::ceil<milliseconds>(end - steady_clock::now()).count();
    is_time_up = left <= 0;
    while (const std::optional<Response> response = agent_->responses().Pop(id, is_time_up)) {
      agent_->log().WriteLogText("RspID=%u(0x%04X), RspLen=%zu", response->id, response->id,
                                 sizeof id + response->data.size());
      if (response->id == id) return Take(*response, room);
    }
    Confirm ring;
    if (!is_time_up && bell_->Wait(left, &ring) == PendingConfirm::Result::kCanceled) {
      handle.link().NoteMissedAnswer();
      return VELK_CANCELED;
    }
  }
  agent_->log().WriteLogText("RspID=%u(0x%04X), Rsp not found", id, id);
  Error().Print("Confirm not found, timeout");
  handle.link().NoteMissedAnswer();
  return VELK_NO_RESPONSE;
}

VELK_RESULT AgentCall::Take(const Response& response, Room room) {
  Info().Print("<<<---- Confirm ----");
  if (response.data.size() >= room.size()) {
    response.data.copy(room.data(), room.size());
    return VELK_SUCCESS;
  }
  const std::size_t length = sizeof response.id + response.data.size();
  const std::size_t required = sizeof response.id + room.size();
  agent_->log().WriteLogText("Rsp length error, RspLen=%zu, ReqLen=%zu", length, required);
  Error().Print("Confirm data length error, confirm length=%zu, require length=%zu", length,
                required);
  return VELK_BUFFER_SIZE_MISMATCH;
}

}  // namespace c2k
