// The CDMA2000 agent of a modem handle: its settings, and all that happens to the bytes of its
// virtual channel. They arrive on the thread that serves the link. Any thread may call.
#pragma once

#include <array>
#include <atomic>
#include <cstdint>
#include <memory>
#include <mutex>
#include <optional>
#include <set>
#include <string>

#include "ModemVELK/C2kAgent/binary_log.h"
#include "ModemVELK/C2kAgent/crash_dump.h"
#include "ModemVELK/C2kAgent/frame_parser.h"
#include "ModemVELK/C2kAgent/response_queue.h"
#include "VelkHandle/family.h"
#include "VelkHandle/fun_log_sentry.h"

class CTrafficRelayer;

namespace c2k {

// The type of each band class that a phone has.
using BandTypes = std::array<std::optional<std::uint8_t>, 16>;

class CVirtualChannel final : public IHandleState, private FrameParser::Listener {
 public:
  // Also of a handle that nobody occupies. The index is a valid one.
  static CVirtualChannel& Of(int index);

  explicit CVirtualChannel(VELK_HANDLE& handle);
  ~CVirtualChannel() override;

  // Settings. They outlast the modem handle's owners, and count from the next connect on.
  void InitializeVC(bool logs, std::string log_path);
  void SetDebugLog(std::shared_ptr<BinaryLogFile> file);
  std::atomic<bool> is_occupied = false;
  std::atomic<bool> relays = false;
  std::atomic<int> target_generation = 0;
  std::atomic<VELK_RESULT> last_result = VELK_SUCCESS;

  VELK_RESULT ConnectWithTarget(int channel);
  // A cancel of that call ends its wait for a dump.
  void DisconnectWithTarget(const CVELKFunLogSentry& call);
  // Changes with each connect and disconnect, of the agent or the modem, and with the phone.
  std::uint32_t connection() const { return connection_; }
  // Negative from the modem's disconnect to the agent's next connect.
  int channel() const { return channel_; }

  BinaryLog& log() { return log_; }
  C2kResponseQueue& responses() { return responses_; }
  // Drops the responses with that id but the last ones, also those that came in one block with the
  // last one taken.
  void Forget(std::uint16_t id, std::size_t kept = 0);
  std::atomic<std::uint16_t> extra_accepted_id = 0xFFFF;
  std::atomic<bool> first_loopback = true;
  std::atomic<std::uint32_t> rf_id = 0;  // as the last capability query found it

  // A command holds this while it talks to the modem, and only it uses the bands and the reports.
  std::mutex turn;
  struct KnownBands {
    std::uint32_t connection;
    BandTypes types;
  };
  std::optional<KnownBands> bands;
  std::set<std::uint16_t> list_reports;  // kinds that nobody has taken since the last list began

 private:
  void Reset() override { responses_.Settle(); }
  void ResetState() override;
  void ForgetTarget() override;
  void Close();
  std::unique_ptr<CTrafficRelayer> StartRelay(int channel);
  void OnVcReceive(int channel, std::string_view bytes);

  void OnFrameComplete(std::string_view frame) override;
  void OnDumpData(std::string_view memory) override { dump_.Append(memory); }
  void OnDumpEnd() override { dump_.End(); }
  void OnWrongSync(const char* kind, std::size_t position, std::uint8_t expected,
                   std::uint8_t found) override;
  void OnWrongLength(std::size_t length) override;

  VELK_HANDLE& handle_;
  std::atomic<std::uint32_t> connection_ = 0;
  std::atomic<int> channel_ = -1;
  BinaryLog log_;
  C2kResponseQueue responses_;

  std::mutex lock_;  // for the rest, and held while a block is taken apart
  bool logs_ = false;
  std::string log_path_;
  std::shared_ptr<BinaryLogFile> debug_log_;  // takes its place
  FrameParser parser_;
  CrashDump dump_;
  std::unique_ptr<CTrafficRelayer> relay_;
};

}  // namespace c2k
