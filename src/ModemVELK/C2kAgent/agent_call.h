// A call of the CDMA2000 agent. From its first message to its end no other call of the handle talks
// to the modem. Its result becomes the agent's last one.
#pragma once

#include <memory>
#include <mutex>
#include <optional>

#include "ModemVELK/C2kAgent/c2k_call.h"
#include "ModemVELK/C2kAgent/virtual_channel.h"
#include "messages/c2k/agent.h"
#include "velk/c2k.h"

namespace c2k {

class AgentCall final : public C2kCall {
 public:
  AgentCall(int handle, const char* function, std::uint32_t ms_timeout = 0,
            const Here& here = Here::current());
  ~AgentCall();

  // Without waiting.
  C2kCall& Send(std::uint16_t id, Bytes request = {}) {
    return Then([&] { return SendRequest(id, request); });
  }
  // Waits for a response or report, and discards those with other ids that came before it, but for
  // the reports of final tests.
  C2kCall& Await(std::uint16_t id, Room response) {
    return Then([&] { return GetResponse(id, response); });
  }
  // Before a request that is answered later: what is queued with that id isn't meant for it, nor
  // what the modem still owes.
  C2kCall& Forget(std::uint16_t id);
  // Drops the reports that have come but the last ones, which tell how things are now.
  C2kCall& KeepLast(std::uint16_t id, std::size_t count);
  // Takes the steps of `body` with a mode of the modem switched on. It is switched off whatever
  // became of them, as long as the connection lasts.
  template <class Body>
  C2kCall& InMode(std::uint16_t switch_id, Body body) {
    if (Send(switch_id, true).failed()) return *this;
    Then(body);
    const VELK_RESULT switched_off = sentry_.Run(
        [&] { return sentry_.WasDisconnected() ? VELK_CANCELED : Transmit(switch_id, false); });
    return Then([&] { return switched_off; });
  }

  // These are no steps: they need a valid handle, and their result isn't the call's.
  VELK_RESULT SendRequest(std::uint16_t id, Bytes request);
  CVirtualChannel& agent() const { return *agent_; }
  const CVELKFunLogSentry& sentry() const { return sentry_; }
  std::uint32_t ms_timeout() const { return ms_timeout_; }
  // Null while no capability query has found them on this connection.
  const BandTypes* bands();
  void SetBands(const std::optional<BandTypes>& types);

  // It has shorter forms of some commands, and tells no versions.
  bool HasOldestChip() const { return agent_ != nullptr && agent_->rf_id == C2K_RF_QX2110; }

 private:
  VELK_RESULT Transact(std::uint16_t id, Bytes request, Room response) override;
  VELK_RESULT GetResponse(std::uint16_t id, Room response);
  VELK_RESULT Transmit(std::uint16_t id, Bytes request);
  VELK_RESULT Take(const Response& response, Room room);
  void TakeTurn();
  bool IsOver() const;

  CVirtualChannel* const agent_;
  const std::uint32_t connection_;
  const int channel_;
  std::unique_lock<std::mutex> turn_;
  std::shared_ptr<PendingConfirm> bell_;
  std::optional<CCallbackTokenSentry> registration_;  // of the bell
};

// Asks the modem, and tells the agent.
C2kCall& QueryCapability(AgentCall& call, C2K_MS_CAPABILITY* capability);

}  // namespace c2k
