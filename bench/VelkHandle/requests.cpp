// Blocking requests a second through the library, beside a bare exchange of the same bytes over the
// same pseudo-terminal with the same peer.
#include <benchmark/benchmark.h>
#include <fcntl.h>
#include <poll.h>
#include <unistd.h>

#include <array>
#include <atomic>
#include <functional>
#include <numeric>
#include <stdexcept>
#include <string>
#include <thread>

#include "System/text.h"
#include "VelkHandle/exchange.h"
#include "VelkHandle/handle_table.h"
#include "messages/ap/codes/message_ids.h"
#include "messages/ap/codes/storage.h"
#include "messages/ap/storage.h"
#include "simulator/pseudo_terminal.h"
#include "velk/baseband.h"
#include "velk/nvram.h"

extern const Family kDatabaseKey, kNvram, kUtility;

namespace {

using namespace std::string_literals;

constexpr Message kRegRead{2, 3};
constexpr ConfirmRoute kRoutes[] = {{3, "ProcessRegRead_cnf"}};
constexpr Message kUnmount{ap_id::FT_EMMC_REQ, ap_id::FT_EMMC_CNF, ap::FT_EMMC_OP_UNMOUNT, &kAp};
constexpr ConfirmRoute kApRoutes[] = {{ap_id::FT_EMMC_CNF, "EMMC_Cnf", "type"}};
constexpr Family kFamily{.name = "bench", .modem = kRoutes, .ap = kApRoutes};

// A register read and its answer, as one protocol frames them.
struct Frames {
  VELK_MODEM_SRV protocol;
  std::string request;
  std::size_t request_mark;  // so many of its first bytes are always the same
  std::size_t request_token;
  std::string answer;
  std::size_t answer_token;
};

const std::string kRequest = "\x01\0\x0C\0\x01\0\x02\0\x10\0\0\x80"s;
const std::string kAnswer = "\x01\0\x0C\0\x01\0\x03\0\x34\x12\0\0"s;

const Frames kTst{VELK_MODEM_SRV_TST,
                  "\x55\0\x16\x64\x03\0\xC8\0\x01\0\x0C\0\0\0"s + kRequest + '\x7F',
                  4,
                  18,
                  "\x55\0\x21\x60"s + std::string(14, '\0') + "\x0C\0\0\0\0\0"s + kAnswer,
                  28};

const std::string kDhlHeader = "\x03\0\0\0\0\0\0\0\xC8\0\0\0\x01\0\0\0\x0C\0\0\0"s;
const Frames kDhl{
    VELK_MODEM_SRV_DHL,
    "\xAC\xDB\xCF\xE5\x40\x01\x20\0"s + kDhlHeader + kRequest + "\0\xFF\x04\0\0\0\0\0"s,
    6,
    32,
    "\xAC\xCA\0\xFF\x28\0\xAC\xDB\xCF\xE5\0\x09\x20\0"s + kDhlHeader + kAnswer,
    38};

const Frames kMipc{VELK_MODEM_SRV_MIPC,
                   "\x84\x19\x54\x24\0\0\0\0\x10\0\x6D\0\x01\0\x18\0\0\x01\x0C\0"s + kRequest +
                       "\x02\x01\x01\0\0\0\0\0"s,
                   12,
                   24,
                   "\x84\x19\x54\x24\0\0\0\0\x10\0\x6E\0\x01\0\x10\0\0\x01\x0C\0"s + kAnswer,
                   24};

// A request of that size to the application processor.
static_assert(sizeof(ap::FT_EMMC_REQ) == 12 && sizeof(ap::FT_EMMC_CNF) == 16);
const Frames kToAp{VELK_MODEM_SRV_TST,
                   "\x55\0\x10\x66\x0C\0\0\0\x01\0\x8F\0\x03\0\0\0\x30\0\0\0\x7F"s,
                   4,
                   8,
                   "\x55\0\x15\x60\x10\0\0\0\x01\0\x90\0\x03\0\0\0\0\0\0\0\x01\0\0\0"s,
                   8};

// A read of an NVRAM record of 8 bytes. Of the request the peer needs the header and the length.
const Frames kMipcNvram{VELK_MODEM_SRV_MIPC,
                        "\x84\x19\x54\x24\0\0\0\0\x10\0\x6D\0\x01\0\x20\0"s + std::string(32, '\0'),
                        12,
                        24,
                        "\x84\x19\x54\x24\0\0\0\0\x10\0\x6E\0\x01\0\x30\0"s +
                            "\0\x01\x0E\0\x01\0\x0E\0\x01\0\x17\0\xD2\x04\x01\0\0\0\0\0\0\0\0\0"s +
                            "\x01\x01\x10\0\x08\0\x01\0\0\0\0\0RECORD_8\0\0\0\0"s,
                        24};

// Answers each request at once, and does no more than that needs.
class Peer {
 public:
  explicit Peer(const Frames& frames) : frames_(frames), thread_([this] { Serve(); }) {}
  ~Peer() {
    done_ = true;
    const int port = open(Device().c_str(), O_RDWR | O_NOCTTY);  // a last byte ends the wait
    if (write(port, "", 1) < 0) std::abort();
    thread_.join();
    close(port);
  }
  const std::string& Device() const { return terminal_.Device(); }

 private:
  void Serve() {
    std::array<char, 4096> block;
    while (!done_) {
      pollfd line{terminal_.Line(), POLLIN, 0};
      poll(&line, 1, -1);
      const ssize_t size = read(terminal_.Line(), block.data(), block.size());
      for (ssize_t i = 0; i < size; ++i) Take(block[i]);
    }
  }

  void Take(char byte) {
    if (HasEscapes()) {
      if (byte == '\x5A' && !escaped_) {
        escaped_ = true;
        return;
      }
      if (escaped_ && byte == '\x01') byte = '\x55';
      escaped_ = false;
    }
    const bool fits =
        received_.size() >= frames_.request_mark || byte == frames_.request[received_.size()];
    if (!fits) received_.clear();
    if (fits || byte == frames_.request[0]) received_ += byte;
    if (received_.size() < frames_.request.size()) return;
    Answer(received_.substr(frames_.request_token, 2));
    received_.clear();
  }

  void Answer(const std::string& token) {
    std::string answer = frames_.answer;
    answer.replace(frames_.answer_token, token.size(), token);
    if (HasEscapes()) answer = Escape(answer);
    if (write(terminal_.Line(), answer.data(), answer.size()) < 0) std::abort();
  }

  bool HasEscapes() const { return frames_.protocol == VELK_MODEM_SRV_TST; }

  // With the checksum.
  static std::string Escape(std::string plain) {
    plain += std::accumulate(plain.begin(), plain.end(), char{}, std::bit_xor<char>());
    std::string wire;
    for (const char byte : plain) {
      if (byte == '\xA5') {
        wire += "\x5A\x01";
      } else if (byte == '\x5A') {
        wire += "\x5A\x5A";
      } else {
        wire += byte;
      }
    }
    return wire;
  }

  const Frames& frames_;
  PseudoTerminal terminal_;
  std::string received_;
  bool escaped_ = false;
  std::atomic<bool> done_{false};
  std::thread thread_;
};

void BareExchange(benchmark::State& state, const Frames& frames) {
  Peer peer(frames);
  const int port = open(peer.Device().c_str(), O_RDWR | O_NOCTTY);
  const std::size_t answer_size =
      frames.answer.size() + (frames.protocol == VELK_MODEM_SRV_TST ? 1 : 0);
  for (auto _ : state) {
    if (write(port, frames.request.data(), frames.request.size()) < 0) std::abort();
    std::array<char, 64> answer;
    for (std::size_t got = 0; got < answer_size;) got += read(port, answer.data(), answer.size());
  }
  close(port);
}
BENCHMARK_CAPTURE(BareExchange, Tst, kTst)->UseRealTime();
BENCHMARK_CAPTURE(BareExchange, Dhl, kDhl)->UseRealTime();
BENCHMARK_CAPTURE(BareExchange, Mipc, kMipc)->UseRealTime();

bool Connect(const Peer& peer, const Frames& frames) {
  MHA::Instance().OccupyHandleByIndex(0, true);
  VELK_COMM_START_PARAM parameters;
  parameters.link.port_name = peer.Device();
  parameters.link.protocol = frames.protocol;
  return MHA::Instance().GetHandle(0).session().VELK_COMM_Start(parameters) == VELK_SUCCESS;
}

void BlockingRequest(benchmark::State& state, const Frames& frames) {
  Peer peer(frames);
  if (!Connect(peer, frames)) throw std::runtime_error("no connection");
  const RegRead_Req req{0x80000010};
  RegRead_Cnf cnf{};
  for (auto _ : state) {
    const VELK_RESULT result =
        Exchange(0, __func__, kRegRead).Put(req).Wait(Exactly(1000)).Get(&cnf).Expect("status", 0);
    if (result != VELK_SUCCESS || cnf.value != 0x1234) throw std::runtime_error("no answer");
  }
  int handle = 0;
  MHA::Instance().ReleaseHandle(&handle);
}
BENCHMARK_CAPTURE(BlockingRequest, Tst, kTst)->UseRealTime();
BENCHMARK_CAPTURE(BlockingRequest, Dhl, kDhl)->UseRealTime();
BENCHMARK_CAPTURE(BlockingRequest, Mipc, kMipc)->UseRealTime();

void BlockingApRequest(benchmark::State& state) {
  Peer peer(kToAp);
  MHA::Instance().OccupyHandleByIndex(0, true);
  CVelkAdaptationConnectParam link;
  link.port_name = peer.Device();
  if (MHA::Instance().GetHandle(0).session().StartAp(link) != VELK_SUCCESS) {
    throw std::runtime_error("no connection");
  }
  std::uint8_t status = 0;
  for (auto _ : state) {
    const VELK_RESULT result = Exchange(0, __func__, kUnmount)
                                   .Put("cmd.unmount_req.sign", std::uint8_t{'0'})
                                   .Wait(Exactly(1000))
                                   .Expect("status", 0)
                                   .Get("result.unmount_cnf.status", &status);
    if (result != VELK_SUCCESS || status != 1) throw std::runtime_error("no answer");
  }
  int handle = 0;
  MHA::Instance().ReleaseHandle(&handle);
}
BENCHMARK(BlockingApRequest)->UseRealTime();

std::string DatabaseOfManyLids() {
  std::string xml =
      "<DB version=\"1.0\"><Structs><Struct name=\"record\" size=\"8\"/></Structs><NVRAM_LIDs>";
  for (int id = 0; id < 2000; ++id) {
    xml += sys::Format(
        "<NVRAM_LID name=\"NVRAM_EF_SETTING_%d_LID\" id=\"%d\" record_count=\"1\" "
        "type_name=\"record\" is_struct=\"true\"/>",
        id, id);
  }
  return xml + "</NVRAM_LIDs></DB>";
}

void BlockingNvramRead(benchmark::State& state, const Frames& frames) {
  Peer peer(frames);
  if (!Connect(peer, frames)) throw std::runtime_error("no connection");
  MHA::Instance().GetHandle(0).link().databases().InitDbHandleFromBuffer(0, 0,
                                                                         DatabaseOfManyLids());
  const FT_NVRAM_READ_REQ req{"NVRAM_EF_SETTING_1234_LID", 1};
  char record[8];
  FT_NVRAM_READ_CNF cnf{0, 0, 0, sizeof record, record};
  // The first read asks about the width of ids and about security. Like an old target, the peer
  // lets both questions run into their time-outs; hence the fixed number of iterations.
  VELK_NVRAM_Read_Ex_r(0, 1000, &req, &cnf);
  for (auto _ : state) {
    const VELK_RESULT result = VELK_NVRAM_Read_Ex_r(0, 1000, &req, &cnf);
    if (result != VELK_SUCCESS || cnf.len != 8) throw std::runtime_error("no answer");
  }
  int handle = 0;
  MHA::Instance().ReleaseHandle(&handle);
}
BENCHMARK_CAPTURE(BlockingNvramRead, Mipc, kMipcNvram)->UseRealTime()->Iterations(30000);

}  // namespace

std::span<const Family* const> Families() {
  static constexpr const Family* kFamilies[] = {&kFamily, &kDatabaseKey, &kNvram, &kUtility};
  return kFamilies;
}
