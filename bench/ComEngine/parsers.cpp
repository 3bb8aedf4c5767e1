// Bytes a second through each frame parser, alone and through a whole engine with its queue and
// threads, beside a copy of the same stream.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <atomic>
#include <cstring>
#include <memory>
#include <random>
#include <string>
#include <utility>
#include <vector>

#include "ComEngine/com_engine.h"
#include "ComEngine/demux.h"
#include "ComEngine/flow_control.h"
#include "ComEngine/mipc_frame_parser.h"
#include "ComEngine/tst_frame_parser.h"

namespace {

using Bytes = std::vector<std::uint8_t>;

constexpr std::size_t kStreamSize = 16 << 20;
constexpr std::size_t kBlockSize = 65'536;  // as a channel hands them on

void Append(Bytes* stream, const Bytes& bytes) {
  stream->insert(stream->end(), bytes.begin(), bytes.end());
}

std::uint8_t Low(std::size_t value) { return value & 0xFF; }
std::uint8_t High(std::size_t value) { return value >> 8 & 0xFF; }

Bytes Payload(std::size_t size) {
  static std::mt19937 random(1);
  Bytes bytes(size);
  for (std::uint8_t& byte : bytes) byte = random();
  return bytes;
}

// A multiplexed payload with one frame.
void AppendDhl(Bytes* stream, const Bytes& payload) {
  const std::size_t size = 4 + payload.size();
  Append(stream, {0xAC, 0xCA, 0x00, 0xFF, Low(size), High(size)});
  Append(stream, {0x00, 0x02, Low(payload.size()), High(payload.size())});
  Append(stream, payload);
}

void AppendTst(Bytes* stream, const Bytes& payload) {
  const std::size_t length = payload.size() + 1;
  const Bytes header = {0x55, High(length), Low(length), 0x64};
  std::uint8_t checksum = 0;
  Append(stream, header);
  const auto append = [&](std::uint8_t byte) {
    checksum ^= byte;
    if (byte == 0x5A || byte == 0xA5) {
      Append(stream, {0x5A, static_cast<std::uint8_t>(byte == 0x5A ? 0x5A : 0x01)});
    } else {
      stream->push_back(byte);
    }
  };
  for (const std::uint8_t byte : header) checksum ^= byte;
  for (const std::uint8_t byte : payload) append(byte);
  append(checksum);
}

void AppendMipc(Bytes* stream, const Bytes& payload) {
  Append(stream, {0x84, 0x19, 0x54, 0x24, 0, 0, 0, 0, 0, 0, 0x6E, 0, 0, 0, Low(payload.size()),
                  High(payload.size())});
  Append(stream, payload);
}

struct Protocol {
  const char* name;
  int engine;
  void (*append)(Bytes* stream, const Bytes& payload);
  std::unique_ptr<StreamParser> (*parser)();
};

template <class Parser>
std::unique_ptr<StreamParser> Make() {
  return std::make_unique<Parser>();
}

const Protocol kDhl{"DHL", kDhlEngine, AppendDhl, Make<Demux>};
const Protocol kTst{"TST", kTstEngine, AppendTst, Make<TstFrameParser>};
const Protocol kMipc{"MIPC", kMipcEngine, AppendMipc, Make<MipcFrameParser>};

struct Stream {
  Bytes bytes;
  std::size_t frames = 0;
};

Stream MakeStream(const Protocol& protocol, std::size_t payload_size) {
  Stream stream;
  if (protocol.engine == kDhlEngine) {
    stream.bytes = {0xAC, 0xCA, 0x00, 0xFF, 4, 0, 0xAC, 0xDB, 0xCF, 0xE5};
    ++stream.frames;
  }
  while (stream.bytes.size() < kStreamSize) {
    protocol.append(&stream.bytes, Payload(payload_size));
    ++stream.frames;
  }
  return stream;
}

struct Counter {
  std::atomic<std::size_t> frames{0};
  std::atomic<std::size_t> wanted{0};

  FrameCallback Callback() {
    return {[](std::uint16_t, const std::uint8_t*, std::uint32_t, const FCRxExtraParam_s*,
               void* context) {
              auto& self = *static_cast<Counter*>(context);
              if (++self.frames == self.wanted) self.frames.notify_all();
            },
            this};
  }
};

FrameCommConfig Config(Counter* counter) {
  FrameCommConfig config;
  config.channel_type = ChannelType::kReplay;
  config.dhl_callbacks.fill(counter->Callback());
  config.tst_callback = config.mipc_callback = counter->Callback();
  return config;
}

template <class Take>
void InBlocks(const Bytes& bytes, Take take) {
  for (std::size_t i = 0; i < bytes.size(); i += kBlockSize) {
    take(bytes.data() + i, std::min(kBlockSize, bytes.size() - i));
  }
}

void Copy(benchmark::State& state, const Protocol& protocol) {
  const Stream stream = MakeStream(protocol, state.range(0));
  Bytes block(kBlockSize);
  for (auto _ : state) {
    InBlocks(stream.bytes, [&](const std::uint8_t* data, std::size_t size) {
      std::memcpy(block.data(), data, size);
      benchmark::ClobberMemory();
    });
  }
  state.SetBytesProcessed(state.iterations() * stream.bytes.size());
}

void Parse(benchmark::State& state, const Protocol& protocol) {
  const Stream stream = MakeStream(protocol, state.range(0));
  Counter counter;
  const auto parser = protocol.parser();
  parser->Configure(Config(&counter));
  for (auto _ : state) {
    InBlocks(stream.bytes, [&](const std::uint8_t* data, std::size_t size) {
      parser->Consume({data, size});
    });
  }
  if (counter.frames != stream.frames * state.iterations()) state.SkipWithError("Lost frames");
  state.SetBytesProcessed(state.iterations() * stream.bytes.size());
}

void Engine(benchmark::State& state, const Protocol& protocol) {
  const Stream stream = MakeStream(protocol, state.range(0));
  Counter counter;
  const std::unique_ptr<ComEngine, decltype(&DeleteComEngine)> engine(
      CreateComEngine(protocol.engine), DeleteComEngine);
  engine->Configure(Config(&counter));
  if (engine->Connect() != 0) return state.SkipWithError("No connection");
  for (auto _ : state) {
    counter.wanted += stream.frames;
    InBlocks(stream.bytes,
             [&](const std::uint8_t* data, std::size_t size) { engine->Write(data, size); });
    for (std::size_t now = counter.frames; now != counter.wanted; now = counter.frames) {
      counter.frames.wait(now);
    }
  }
  state.SetBytesProcessed(state.iterations() * stream.bytes.size());
}

// Software flow control, where one random byte in 85 is escaped.
void Escape(benchmark::State& state) {
  const Bytes block = Payload(kBlockSize);
  Bytes escaped;
  for (auto _ : state) EscapeFlowControl(kNumberedEscapes, block, &escaped);
  state.SetBytesProcessed(state.iterations() * block.size());
}

void Unescape(benchmark::State& state) {
  Bytes escaped;
  EscapeFlowControl(kNumberedEscapes, Payload(kBlockSize), &escaped);
  Bytes block;
  FlowControlUnescaper unescaper;
  for (auto _ : state) {
    block = escaped;
    benchmark::DoNotOptimize(unescaper.Unescape(kNumberedEscapes, block));
  }
  state.SetBytesProcessed(state.iterations() * escaped.size());
}

using Measurement = void(benchmark::State& state, const Protocol& protocol);
const std::pair<const char*, Measurement*> kMeasurements[] = {
    {"/copy", Copy}, {"/parser", Parse}, {"/engine", Engine}};

const bool kRegistered = [] {
  benchmark::RegisterBenchmark("flow control/escape", Escape);
  benchmark::RegisterBenchmark("flow control/unescape", Unescape);
  for (const Protocol* protocol : {&kDhl, &kTst, &kMipc}) {
    for (const auto& [name, run] : kMeasurements) {
      benchmark::RegisterBenchmark((protocol->name + std::string(name)).c_str(), run, *protocol)
          ->ArgName("payload")
          ->Arg(100)
          ->Arg(2000)
          ->UseRealTime();
    }
  }
  return true;
}();

}  // namespace
