// Who waits for which confirm of a target.
//
// A confirm repeats the token of its request. Before a request is sent, it is registered here under
// a fresh token, together with the id and the operation code of the confirm that it expects. The
// receive thread looks the registration up, moves a copy of the confirm into it and goes on: what
// the confirm says is worked out on the caller's thread. So nothing is ever written into a call
// that has gone, and requests of the same command run side by side.
#pragma once

#include <atomic>
#include <bitset>
#include <condition_variable>
#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <utility>

#include "CommonUtility/handle_trace.h"
#include "Utilities/DutCommunication/link_side.h"

// What a confirm is known by, beside its token. The operation code tells a family's commands apart;
// it is 0 where there is none.
struct ConfirmKey {
  // Takes every confirm with that id and token, before those who ask for a certain operation.
  static constexpr std::uint32_t kAnyOperation = 0xFFFFFFFF;

  std::uint16_t id = 0;
  std::uint32_t operation = 0;
  bool operator==(const ConfirmKey&) const = default;
};

// A confirm with its own copy of the bytes.
struct Confirm {
  ConfirmKey key;
  std::int16_t token = 0;
  std::string local;  // as in PrimitiveMessage
  std::string peer;
};

// What a request waits with. Its caller and the receive thread share it. Confirms queue up, since
// some requests get many.
class PendingConfirm {
 public:
  using Callback = std::function<void(Confirm confirm)>;

  PendingConfirm() = default;
  // Nobody waits: the function gets each confirm on the thread that serves the link, with no lock
  // held, and doesn't keep it long.
  explicit PendingConfirm(Callback callback) : callback_(std::move(callback)) {}
  // The same from now on, once in its life. The confirms that nobody took come first, on this
  // thread.
  void HandOver(Callback callback);

  enum class Result { kConfirmed, kTimeout, kCanceled };
  Result Wait(std::uint32_t timeout_ms, Confirm* confirm);

  // Before a request is sent: forgets the confirms that nobody took.
  void Restart();
  bool IsCanceled();

  void Complete(Confirm confirm);
  void Cancel();  // ends the waits, those to come too

 private:
  std::mutex lock_;
  Callback callback_;  // doesn't change once it is set
  std::condition_variable changed_;
  std::deque<Confirm> confirms_;
  bool canceled_ = false;
};

// The registrations of a handle. Any thread may call.
class cb_map {
 public:
  static constexpr std::uint32_t kUnlimited = 0xFFFFFFF;  // uses of a registration

  explicit cb_map(const HandleTrace& trace = {}) : trace_(trace) {}

  // Taken when a call begins. Whatever the call does when CancelAll comes, its next wait ends.
  std::uint32_t cancel_mark() const { return cancels_; }
  void CancelAll();
  // Changes when the connection goes.
  std::uint32_t connection_mark() const { return connections_; }
  // Lets time pass as a request does that nobody answers. False when it is cancelled.
  bool Pause(std::uint32_t ms, std::uint32_t cancel_mark);

  // Tokens run from 0 to 32767; what the target sends to a logging tool has negative ones. A busy
  // link has used them all within a second, so those that are still registered are skipped. The
  // first is a random one: a late confirm may still be on its way to a program that has ended.
  std::int16_t NewToken();
  // For a forked child, which mustn't go on with its parent's tokens.
  void BeginAnew() { has_begun_ = false; }
  std::int16_t last_token() const;
  // `uses` is how many confirms the registration takes. It replaces one with equal key and token.
  void InstallCb(std::int16_t token, ConfirmKey key, std::shared_ptr<PendingConfirm> pending,
                 std::uint32_t cancel_mark, std::uint32_t uses = kUnlimited,
                 LinkSide side = LinkSide::kModem);
  // Removes all registrations of a token. A callback that runs already isn't waited for.
  void UninstallCb(std::int16_t token);
  // The same if the token still belongs to that request.
  void UninstallCb(std::int16_t token, const PendingConfirm& pending);
  // No trace shows the answers to a token, late ones neither, until it is handed out again.
  void KeepSecret(std::int16_t token);
  bool IsSecret(std::int16_t token) const;
  // For when the connection is gone: nobody gets an answer any more, and who waits learns it at
  // once. Tokens count on, so that a late confirm answers no request of the next connection.
  void Clear();

  // Counts as a use. Null when nobody waits for such a confirm (any more).
  std::shared_ptr<PendingConfirm> Get_cb(ConfirmKey key, std::int16_t token);
  // For a notice that may not repeat the token: without a registration of that token, any will do.
  std::shared_ptr<PendingConfirm> GetNearestCb(ConfirmKey key, std::int16_t token);

 private:
  struct cb_node {
    ConfirmKey key;
    std::shared_ptr<PendingConfirm> pending;
    std::uint32_t uses;
  };

  void PrintCbInstallationLog(std::int16_t token, ConfirmKey key, const void* pending,
                              LinkSide side) const;

  const HandleTrace trace_;
  mutable std::mutex lock_;
  std::multimap<std::int16_t, cb_node> registrations_;
  std::int16_t last_token_ = 0;
  bool has_begun_ = false;
  std::bitset<INT16_MAX + 1> secret_tokens_;
  std::atomic<std::uint32_t> cancels_{0};  // both change under the lock
  std::atomic<std::uint32_t> connections_{0};
};

// Keeps a token's registrations while it lives.
class CCallbackTokenSentry {
 public:
  explicit CCallbackTokenSentry(cb_map* map) : map_(map), token_(map->NewToken()) {}
  ~CCallbackTokenSentry() {
    if (!keep_) Release();
  }
  CCallbackTokenSentry(const CCallbackTokenSentry&) = delete;
  CCallbackTokenSentry& operator=(const CCallbackTokenSentry&) = delete;

  std::int16_t token() const { return token_; }
  // For requests whose confirms come after the call has returned.
  void SetKeep(bool keep) { keep_ = keep; }
  void Release() { map_->UninstallCb(token_); }

 private:
  cb_map* const map_;
  const std::int16_t token_;
  bool keep_ = false;
};
