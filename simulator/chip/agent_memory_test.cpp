// The agent tests and dumps its DRAM and its eMMC, and looks for the bad blocks of its NAND.
#include <algorithm>
#include <bit>

#include "simulator/chip/agent.h"
#include "simulator/chip/file_fields.h"

namespace simulator::chip {
namespace {

constexpr std::uint64_t kDumpPacket = 4096;
constexpr std::uint64_t kStretch = 1 << 16;  // between two reports

struct Test {
  Agent& agent;
  std::uint64_t device, address, size, width, method, pattern;

  bool IsRam() const { return device == HW_MEM_EXT_SRAM || device == HW_MEM_EXT_DRAM; }
  SparseBytes& Cells() const {
    return IsRam() ? agent.hardware.memory : agent.hardware.partitions[agent.part];
  }
  std::string Read(std::uint64_t at, std::uint64_t count) const {
    std::string bytes = Cells().Read(at, count);
    const StuckBit& stuck = agent.hardware.options.stuck_bit;
    if (IsRam() && stuck.address - at < count) bytes[stuck.address - at] &= ~stuck.mask;
    return bytes;
  }
  // False when the host wants no more.
  bool Report(std::uint32_t status, std::uint64_t progress) const {
    return agent.host.Answer(Join({{status, 4}, {progress, 4}})) && agent.HostGoesOn();
  }
  void Fail(std::uint32_t status, std::uint64_t at, std::uint64_t found, std::uint64_t wanted,
            std::uint64_t pin) const {
    agent.host.Answer(
        Join({{status, 4}, {at, 8}, {found, 4}, {wanted, 4}, {found, 4}, {pin, 4}, {0, 4}}));
  }
};

// The methods give true when the memory has passed.

bool Dump(const Test& test) {
  Host& host = test.agent.host;
  if (!host.Answer(kDumpPacket, 4)) return false;
  for (std::uint64_t done = 0; done < test.size;) {
    const std::string data = test.Read(test.address + done, kDumpPacket);
    host.Answer(data + Join({{Sum(data), 2}}), Command::kReadBackPacket);
    const std::uint8_t answer = host.line().TakeByte();
    if (answer == kNack) continue;
    if (answer != kAck) {
      host.line().PutBack(answer);
      return false;
    }
    done += kDumpPacket;
  }
  return true;
}

std::uint64_t NumberIn(std::string_view bytes) {
  std::uint64_t value = 0;
  for (std::size_t i = bytes.size(); i-- > 0;) value = value << 8 | std::uint8_t(bytes[i]);
  return value;
}

bool TestPatterns(const Test& test) {
  const int unit = test.IsRam() ? 1 << test.width : 4;
  const bool counts = test.method == HW_MEM_INC_DEC_TEST;
  for (std::uint64_t done = 0; done < test.size;) {
    const std::uint64_t at = test.address + done, size = std::min(kStretch, test.size - done);
    std::string wanted;
    for (std::uint64_t i = 0; i < size; i += unit) {
      wanted += Number(counts ? (done + i) / unit : test.pattern, unit);
    }
    test.Cells().Write(at, wanted);
    const std::string found = test.Read(at, wanted.size());
    if (found != wanted) {
      const auto i = (std::ranges::mismatch(found, wanted).in1 - found.begin()) / unit * unit;
      test.Fail(counts ? S_DA_MT_INC_PATTERN_ERROR : S_DA_MT_DEDICATED_PATTERN_ERROR, at + i,
                NumberIn(found.substr(i, unit)), NumberIn(wanted.substr(i, unit)), 0);
      return false;
    }
    done += size;
    if (!test.Report(S_DA_IN_PROGRESS, done)) return false;
  }
  return true;
}

bool TestBus(const Test& test) {
  const StuckBit& stuck = test.agent.hardware.options.stuck_bit;
  if (test.method != HW_MEM_DATA_BUS_TEST || stuck.mask == 0) return true;
  test.Fail(S_DA_MT_PIN_LOW, stuck.address, 0, stuck.mask,
            stuck.address % 4 * 8 + std::countr_zero(stuck.mask));
  return false;
}

bool FindBadBlocks(const Test& test) {
  const NandGeometry& geometry = test.agent.hardware.nand.geometry;
  return std::ranges::all_of(geometry.bad_blocks, [&](std::uint64_t block) {
    const std::uint64_t offset = block * geometry.block_size() - test.address;
    return offset >= test.size || test.Report(S_DA_NAND_BAD_BLOCK, offset);
  });
}

void TestMemory(Agent& agent) {
  Host& host = agent.host;
  const Test test{agent,        host.Take(4), host.Take(8), host.Take(8),
                  host.Take(4), host.Take(4), host.Take(4)};
  if (!host.Acknowledge()) return;
  const auto method = test.method == HW_MEM_DUMP          ? Dump
                      : test.device == HW_MEM_NAND        ? FindBadBlocks
                      : test.method > HW_MEM_INC_DEC_TEST ? TestBus
                                                          : TestPatterns;
  if (method(test)) host.Answer(S_DONE, 4);
}

}  // namespace

AgentTopic MemoryTestCommands() { return {{Command::kTestMemory, TestMemory}}; }

}  // namespace simulator::chip
