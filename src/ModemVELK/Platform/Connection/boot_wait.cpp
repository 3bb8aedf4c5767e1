#include "ModemVELK/Platform/Connection/boot_wait.h"

#include <algorithm>

#include "CommonUtility/stop_word.h"
#include "ModemVELK/Platform/Connection/modem_state.h"
#include "System/wait.h"
#include "VelkHandle/confirm_wait.h"
#include "VelkHandle/timeout.h"

namespace {

using std::chrono::milliseconds;

constexpr int kSkipWait = 0xEEEE;

// A question without an answer tells nothing of the modem: it was cancelled, or the application
// processor starts anew, too.
bool IsHopeless(VELK_RESULT state) {
  return state != VELK_SUCCESS && state != VELK_CANCELED && state != VELK_TIMEOUT &&
         state != VELK_COMMUNICATION_ERROR;
}

}  // namespace

BootWait::BootWait(const CVELKFunLogSentry& call, const HandleSession::Claim& claim,
                   const ModemConnectRequest& request, const int* bootstop)
    : call_(call),
      claim_(claim),
      request_(request),
      bootstop_(bootstop),
      port_(PortText(request.start.link)) {}

VELK_RESULT BootWait::Repeat(const Attempt& attempt) {
  const WaitsEndWhen end_when([this] { return IsStopped(); });
  for (unsigned number = 0; claim_.holds(); ++number) {
    const int word = ReadBootStop(bootstop_);
    if (word == BOOT_STOP) {
      handle().trace().Error().Print("%s(%s): p_bootstop(%p)=BOOT_STOP.", attempt.name, port(),
                                     bootstop_);
      return VELK_BOOT_STOPPED;
    }
    skipped_ = word == kSkipWait && !attempt.is_needed;
    if (skipped_) return VELK_SUCCESS;

    const Clock::time_point begin = Clock::now();
    const std::uint32_t length = attempt.timeout_ms(number);
    const VELK_RESULT result = attempt.make(handle(), length);
    if (!claim_.holds()) break;
    if (result == VELK_SUCCESS || word == kSkipWait) return result;
    const VELK_RESULT end = CheckPatience(attempt, result);
    if (IsStopped()) continue;  // which has ended the attempt, or the questions after it
    if (end != VELK_SUCCESS) return end;
    if (result != VELK_TIMEOUT && result != VELK_CANCELED) {
      // It failed at once, and so would the next one. The port of a target that starts anew goes
      // and comes back; the next attempt opens it again.
      claim_.Run([&] { return handle().session().DisconnectVelkComm(); });
      Pause(std::min(begin + milliseconds(GetEffectiveTimeout(handle(), length)),
                     start_ + milliseconds(request_.timeout_ms)));
    }
  }
  return VELK_INVALID_HANDLE;
}

VELK_RESULT BootWait::CheckPatience(const Attempt& attempt, VELK_RESULT failure) const {
  // An attempt that begins after the cancel doesn't notice it.
  const bool is_canceled =
      failure == VELK_CANCELED || handle().confirms().cancel_mark() != call_.cancel_mark();
  if (attempt.heeds_cancel && is_canceled) return VELK_CANCELED;
  const VELK_RESULT state =
      watched_modem_ ? QueryModemState(handle(), *watched_modem_) : VELK_SUCCESS;
  if (IsHopeless(state)) return VELK_FAILED;
  if (attempt.heeds_cancel && state == VELK_CANCELED) return VELK_CANCELED;
  const Clock::duration elapsed = Clock::now() - start_;
  if (elapsed <= milliseconds(request_.timeout_ms)) return VELK_SUCCESS;
  handle().trace().Error().Print(
      "%s(%s): wait for target ready timeout! req->connectTimoutInMs(%u) < "
      "ms_total_bootup_time(%lld)",
      attempt.name, port(), request_.timeout_ms,
      static_cast<long long>(std::chrono::ceil<milliseconds>(elapsed).count()));
  // The tool may still learn of an exception.
  if (watched_modem_) QueryModemState(handle(), *watched_modem_);
  return VELK_BOOT_TIMEOUT;
}

bool BootWait::IsStopped() const { return HoldsStop(bootstop_); }

void BootWait::Sleep(std::uint32_t ms) {
  const Clock::time_point begin = Clock::now();
  sys::Sleep(ms);
  start_ += Clock::now() - begin;
}

bool BootWait::Watch() {
  const CVelkAdaptationConnectParam& link = request_.start.link;
  // Repeat sees to both.
  const WaitsEndWhen end_when([this] { return IsStopped() || !handle().session().IsOpen(); });
  if (link.channel_type != VELK_MODEM_CH_TUNNEL || !CanQueryModemState(handle())) return true;
  // A caller who names none means the one in operation.
  watched_modem_ = link.mode_trace.modem != 0 ? link.mode_trace.modem
                                              : handle().link().databases().GetActiveMdIndex();
  return !IsHopeless(QueryModemState(handle(), *watched_modem_));
}

void BootWait::Pause(Clock::time_point end) const {
  constexpr std::uint32_t kSliceMs = 20;
  const cb_map& confirms = handle().confirms();
  const std::uint32_t mark = confirms.cancel_mark();
  while (Clock::now() < end && claim_.holds() && confirms.cancel_mark() == mark && !IsStopped()) {
    sys::Sleep(kSliceMs);
  }
}
