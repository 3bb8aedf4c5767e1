// Blocking requests a second through the library, beside a bare exchange of the same bytes over the
// same pseudo-terminal with the same peer.
#include <benchmark/benchmark.h>
#include <fcntl.h>
#include <poll.h>
#include <unistd.h>

#include <array>
#include <atomic>
#include <string>
#include <thread>

#include "VelkHandle/exchange.h"
#include "VelkHandle/handle_table.h"
#include "simulator/PseudoTerminal.h"
#include "velk/baseband.h"

namespace {

constexpr Message kRegRead{2, 3};
constexpr ConfirmRoute kRoutes[] = {{3, "ProcessRegRead_cnf"}};
constexpr Family kFamily{.name = "bench", .modem = kRoutes};

// Answers each register read at once, and does no more than that needs.
class Peer {
 public:
  Peer() : thread_([this] { Serve(); }) {}
  ~Peer() {
    done_ = true;
    const int port = open(Device().c_str(), O_RDWR | O_NOCTTY);  // a last byte ends the wait
    if (write(port, "", 1) < 0) std::abort();
    thread_.join();
    close(port);
  }
  const std::string& Device() const { return terminal_.Device(); }

 private:
  static constexpr std::size_t kTokenOffset = 4 + 10 + 4;  // of a request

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
    if (byte == '\x55') {
      frame_.clear();
      escaped_ = false;
    } else if (byte == '\x5A' && !escaped_) {
      escaped_ = true;
      return;
    } else if (escaped_) {
      escaped_ = false;
      if (byte == '\x01') byte = '\x55';
    }
    frame_ += byte;
    if (frame_.size() >= 4 && frame_[0] == '\x55' && frame_.size() == std::size_t(frame_[2]) + 5) {
      Answer(frame_.substr(kTokenOffset, 2));
      frame_.clear();
    }
  }

  void Answer(const std::string& token) {
    const std::string plain = std::string("\x55\x00\x21\x60", 4) + std::string(14, '\0') +
                              std::string("\x0C\0\0\0\0\0", 6) + std::string("\x01\0\x0C\0", 4) +
                              token + std::string("\x03\0\x34\x12\0\0", 6);
    std::string wire;
    char checksum = 0;
    for (const char byte : plain) {
      checksum ^= byte;
      Append(byte, &wire);
    }
    Append(checksum, &wire);
    if (write(terminal_.Line(), wire.data(), wire.size()) < 0) std::abort();
  }

  static void Append(char byte, std::string* wire) {
    if (byte == '\xA5') {
      *wire += "\x5A\x01";
    } else if (byte == '\x5A') {
      *wire += "\x5A\x5A";
    } else {
      *wire += byte;
    }
  }

  PseudoTerminal terminal_;
  std::string frame_;
  bool escaped_ = false;
  std::atomic<bool> done_{false};
  std::thread thread_;
};

void BareExchange(benchmark::State& state) {
  Peer peer;
  const int port = open(peer.Device().c_str(), O_RDWR | O_NOCTTY);
  const std::string request =
      std::string("\x55\x00\x16\x64\x03\x00\xC8\x00\x01\x00\x0C\x00\x00\x00", 14) +
      std::string("\x01\x00\x0C\x00\x01\x00\x02\x00\x10\x00\x00\x80\x00", 13);
  for (auto _ : state) {
    if (write(port, request.data(), request.size()) < 0) std::abort();
    std::array<char, 64> answer;
    for (std::size_t got = 0; got < 37;) got += read(port, answer.data(), answer.size());
  }
  close(port);
}
BENCHMARK(BareExchange)->UseRealTime();

void BlockingRequest(benchmark::State& state) {
  Peer peer;
  MHA::Instance().OccupyHandleByIndex(0, true);
  VELK_COMM_START_PARAM parameters;
  parameters.link.port_name = peer.Device();
  if (MHA::Instance().GetHandle(0).session().VELK_COMM_Start(parameters) != VELK_SUCCESS) {
    return state.SkipWithError("no connection");
  }
  const RegRead_Req req{0x80000010};
  RegRead_Cnf cnf{};
  for (auto _ : state) {
    const VELK_RESULT result =
        Exchange(0, __func__, kRegRead).Put(req).Wait(Exactly(1000)).Get(&cnf).Expect("status", 0);
    if (result != VELK_SUCCESS || cnf.value != 0x1234) return state.SkipWithError("no answer");
  }
  int handle = 0;
  MHA::Instance().ReleaseHandle(&handle);
}
BENCHMARK(BlockingRequest)->UseRealTime();

}  // namespace

std::span<const Family* const> Families() {
  static constexpr const Family* kFamilies[] = {&kFamily};
  return kFamilies;
}
