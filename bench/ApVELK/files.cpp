// A file of 64 MiB from the phone, beside a plain loop that reads the same frames from the same
// pseudo-terminal into a file.
#include "sp_velk/files.h"

#include <benchmark/benchmark.h>
#include <fcntl.h>
#include <poll.h>
#include <sys/resource.h>
#include <unistd.h>

#include <optional>
#include <stdexcept>
#include <thread>

#include "System/file.h"
#include "VelkHandle/handle_table.h"
#include "VelkHandle/velk_handle.h"
#include "messages/ap/codes/message_ids.h"
#include "messages/ap/codes/storage.h"
#include "messages/ap/files.h"
#include "simulator/frames/stream.h"
#include "simulator/message.h"
#include "simulator/pseudo_terminal.h"

extern const Family kApFiles;

namespace {

constexpr std::size_t kBlockSize = 24576;
constexpr std::size_t kBlocks = (64 << 20) / kBlockSize + 1;

std::string Frame(std::uint16_t token, std::uint8_t stage) {
  ap::FT_FILE_OPERATION_CNF answer{
      {token, ap_id::FT_FILE_OPERATION_CNF}, ap::FT_FILE_OP_RECEIVEFILE, {}, {}};
  answer.result.receivefile_cnf = {{kBlocks * kBlockSize, stage}, 0};
  std::string block(kBlockSize, '\0');
  for (std::size_t i = 0; i < block.size(); ++i) block[i] = static_cast<char>(i * 7);
  simulator::Message message;
  message.processor = simulator::Processor::kAp;
  message.Assign(answer);
  message.SetPayload(block);
  simulator::Packet packet;
  packet.content = simulator::Packet::kAp;
  packet.local = message.local;
  packet.peer = message.peer;
  return simulator::Stream(simulator::FlowControl::kNone, {}, 0).Write(packet);
}

void Await(int line, short event) {
  pollfd wait{line, event, 0};
  poll(&wait, 1, -1);
}

std::uint16_t AwaitRequest(int line) {
  simulator::Stream stream(simulator::FlowControl::kNone, {}, 0);
  std::optional<std::uint16_t> token;
  while (!token) {
    char bytes[4096];
    Await(line, POLLIN);
    const ssize_t size = read(line, bytes, sizeof bytes);
    if (size < 0) std::abort();
    stream.Read({bytes, static_cast<std::size_t>(size)}, [&](const simulator::Packet& packet) {
      token = simulator::Message{simulator::Processor::kAp, 0, packet.local, {}}.Token();
    });
  }
  return *token;
}

void SendFile(int line, std::uint16_t token) {
  const std::string block = Frame(token, ap::kMoreBlocks);
  const std::string last = Frame(token, ap::kLastBlock);
  for (std::size_t i = 1; i <= kBlocks; ++i) {
    for (std::string_view rest = i < kBlocks ? block : last; !rest.empty(); Await(line, POLLOUT)) {
      rest.remove_prefix(std::max<ssize_t>(write(line, rest.data(), rest.size()), 0));
    }
  }
}

void PlainReceive(benchmark::State& state) {
  const PseudoTerminal terminal;
  const std::string path = sys::CreateTempFile(sys::TempFolder(), "velk-bench");
  const int port = open(terminal.Device().c_str(), O_RDWR | O_NOCTTY);
  const std::size_t sent = kBlocks * Frame(0, ap::kLastBlock).size();
  std::string piece(65536, '\0');
  for (auto _ : state) {
    const std::jthread sender([&] { SendFile(terminal.Line(), 0); });
    const int file = open(path.c_str(), O_WRONLY | O_TRUNC);
    for (std::size_t got = 0; got < sent;) {
      const ssize_t size = read(port, piece.data(), piece.size());
      if (size < 0 || write(file, piece.data(), size) != size) std::abort();
      got += size;
    }
    fsync(file);
    close(file);
  }
  state.SetBytesProcessed(state.iterations() * kBlocks * kBlockSize);
  close(port);
  sys::RemoveFile(path);
}
BENCHMARK(PlainReceive)->UseRealTime()->Iterations(5)->Unit(benchmark::kMillisecond);

void ReceiveFile(benchmark::State& state) {
  const PseudoTerminal terminal;
  const std::string path = sys::CreateTempFile(sys::TempFolder(), "velk-bench");
  MHA::Instance().OccupyHandleByIndex(0, true);
  VELK_HANDLE& handle = MHA::Instance().GetHandle(0);
  CVelkAdaptationConnectParam link;
  link.port_name = terminal.Device();
  if (handle.session().StartAp(link) != VELK_SUCCESS) throw std::runtime_error("no connection");
  for (auto _ : state) {
    const std::jthread sender([&] { SendFile(terminal.Line(), AwaitRequest(terminal.Line())); });
    if (SP_VELK_File_Operation_ReceiveFile_r(0, 60000, "/data/file", path.c_str()) != VELK_SUCCESS)
      throw std::runtime_error("no file");
  }
  state.SetBytesProcessed(state.iterations() * kBlocks * kBlockSize);
  rusage usage;
  getrusage(RUSAGE_SELF, &usage);
  state.counters["peak_MiB"] = static_cast<double>(usage.ru_maxrss) / 1024;
  int index = 0;
  MHA::Instance().ReleaseHandle(&index);
  sys::RemoveFile(path);
}
BENCHMARK(ReceiveFile)->UseRealTime()->Iterations(5)->Unit(benchmark::kMillisecond);

}  // namespace

std::span<const Family* const> Families() {
  static constexpr const Family* kFamilies[] = {&kApFiles};
  return kFamilies;
}
