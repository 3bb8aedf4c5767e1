// A file of 8 MiB from and to the simulated phone, beside as many single requests with the same
// bytes. The argument is the size of a piece.
#include <benchmark/benchmark.h>

#include <stdexcept>
#include <string>

#include "ModemVELK/Files/fat_request.h"
#include "simulator/target.h"
#include "velk/connect.h"
#include "velk/fat.h"
#include "velk/session.h"

namespace {

constexpr int kSize = 8 << 20;
constexpr char kPath[] = "Z:\\FILE";

// Calls transfer(fs_handle, buffer) in each iteration.
template <class Transfer>
void Measure(benchmark::State& state, FAT_OPEN_MODE mode, Transfer transfer) {
  std::string buffer(kSize, 'x');
  simulator::Target target({.keep_requests = false});
  target.With([&](simulator::Phone& phone) {
    phone.drives.piece = static_cast<std::size_t>(state.range());
    phone.max_control_buffer = static_cast<std::uint32_t>(state.range() + 8);
    phone.files[kPath] = buffer;
  });
  VELK_ConnectModemRequest request{};
  request.port.port_name = target.Device().c_str();
  request.connection_kind = VELK_IO_CHANNEL_USB;
  request.connectTimoutInMs = 5000;
  int file;
  if (VELK_Init(nullptr) || VELK_ConnectModem_r(0, &request, nullptr) ||
      VELK_FAT_Open(kPath, mode, &file, nullptr)) {
    throw std::runtime_error("no file");
  }
  for (auto _ : state) {
    if (transfer(file, buffer) != VELK_SUCCESS) throw std::runtime_error("no transfer");
  }
  state.SetBytesProcessed(state.iterations() * kSize);
  VELK_Deinit();
}

void SingleRequests(benchmark::State& state, FAT_OPEN_MODE mode) {
  const bool writes = mode == FAT_OPEN_WRITE;
  const Message message{modem_id::FT_FAT_OPERATION, modem_id::FT_FAT_OPERATION,
                        writes ? FT_FAT_OP_WRITE : FT_FAT_OP_READ};
  const int piece = static_cast<int>(state.range());
  Measure(state, mode, [&](int file, const std::string& buffer) {
    VELK_RESULT result = VELK_SUCCESS;
    for (int offset = 0; offset < kSize && result == VELK_SUCCESS; offset += piece) {
      result = Exchange(0, __func__, message)
                   .Put("fs_handle", file)
                   .Put("offset", offset)
                   .PutPeerBytes(std::string_view(buffer).substr(offset, writes ? piece : 0))
                   .Wait(Exactly(kFatTimeoutMs))
                   .Expect("status", 0);
    }
    return result;
  });
}

void ReadFile(benchmark::State& state) {
  Measure(state, FAT_OPEN_READ, [](int file, std::string& buffer) {
    return VELK_FAT_Read(file, buffer.data(), kSize, nullptr, nullptr, nullptr);
  });
}

void WriteFile(benchmark::State& state) {
  Measure(state, FAT_OPEN_WRITE, [](int file, std::string& buffer) {
    return VELK_FAT_Write(file, buffer.data(), kSize, nullptr, nullptr, nullptr);
  });
}

void WithPieces(benchmark::internal::Benchmark* benchmark) {
  benchmark->Arg(2048)->Arg(32768)->UseRealTime()->Unit(benchmark::kMillisecond);
}

BENCHMARK_CAPTURE(SingleRequests, Read, FAT_OPEN_READ)->Apply(WithPieces);
BENCHMARK(ReadFile)->Apply(WithPieces);
BENCHMARK_CAPTURE(SingleRequests, Write, FAT_OPEN_WRITE)->Apply(WithPieces);
BENCHMARK(WriteFile)->Apply(WithPieces);

}  // namespace
