#include "Utilities/MemoryDump/memory_dumper.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <future>
#include <regex>

#include "System/file.h"
#include "Utilities/DutCommunication/dhl_comm_module.h"
#include "Utilities/FrameCodec/library_database.h"
#include "Utilities/MemoryDump/dump_target.h"
#include "simulator/target.h"
#include "support/bytes.h"
#include "support/scratch_folder.h"
#include "support/target_database.h"

namespace {

std::string Word(std::size_t value) {
  return {static_cast<char>(value), static_cast<char>(value >> 8), static_cast<char>(value >> 16),
          static_cast<char>(value >> 24)};
}

std::string Entry(const std::string& name, const std::string& content) {
  std::string veiled;
  for (const char letter : name) veiled.insert(0, 1, static_cast<char>(letter ^ 0xFF));
  return Word(7 - name.size()) + veiled + Word(content.size()) + content;
}

const std::string kHead = "EDBGINFO" + Word(2);

std::string Pattern(std::size_t size) {
  std::string bytes;
  for (std::size_t i = 0; i < size; ++i) bytes += static_cast<char>(i * 7 ^ i >> 8);
  return bytes;
}

std::string ReadFile(const std::string& path) { return sys::ReadWholeFile(path).value_or(""); }

struct Generation {
  int number;
  std::string swla_header;
  std::string type_2;  // the file's names for the memory of these types
  std::string type_3;
};

void PrintTo(const Generation& generation, std::ostream* out) { *out << generation.number; }

// Over a real connection.
class ConnectedDump : public testing::Test {
 protected:
  void SetUp() override {
    ChannelConfig config;
    config.port_name = phone_.Device();
    ASSERT_TRUE(module_.Connect(config));
  }
  VELK_RESULT Dump(int generation) {
    return module_.StartMemoryDump(CVelkDbParser::LoadFromFile(TargetDatabasePath(generation)),
                                   path_, [] { return false; });
  }

  class : public FrameReceiver {
    void Internal_psCB(const PrimitiveMessage&) override {}
    void Internal_sysCB(const std::string&) override {}
  } receiver_;
  simulator::Target phone_;
  CVelkDhlFrameCommModule module_{{}, LibraryDatabase(), &receiver_};
  const ScratchFolder folder_;
  const std::string path_ = folder_ / "memory.bin";
};

class MemoryDumpTest : public ConnectedDump, public testing::WithParamInterface<Generation> {};

TEST_P(MemoryDumpTest, CopiesAllMemory) {
  const Generation& generation = GetParam();
  DumpTarget dump(generation.number);
  dump.swla_header = generation.swla_header;
  dump.memory = {{0, 0x10000000, Pattern(100'000)},
                 {2, 0x40000000, Pattern(20)},
                 {0, 0x20000000, "ABC"},
                 {1, 0x30000000, ""},
                 {2, 0x50000000, "DEF"},
                 {3, 0x60000000, "GHI"}};
  // A copy: the phone's thread outlives this function.
  phone_.OnCommand([dump](const simulator::Packet& command) {
    std::vector<simulator::Packet> frames;
    for (std::string& content : dump.Answer(command.command, command.local)) {
      frames.push_back(command);
      frames.back().command = 0;
      frames.back().local = std::move(content);
    }
    return frames;
  });

  ASSERT_EQ(Dump(generation.number), VELK_SUCCESS);

  const std::string swla = generation.swla_header + dump.memory[1].content + "DEF";
  const std::string expected =
      kHead + Entry("sys_mem_0x10000000.bin", dump.memory[0].content) +
      Entry("sys_mem_0x20000000.bin", "ABC") + Entry(generation.type_2, swla) +
      Entry("dsp_mem_0x30000000.bin", "") +
      Entry(generation.type_3, generation.number == 90 ? "GHI" : generation.swla_header + "GHI");
  EXPECT_TRUE(ReadFile(path_) == expected);
  EXPECT_EQ(std::filesystem::status(path_).permissions(), std::filesystem::perms(0600));
  EXPECT_EQ(phone_.Rubbish(), 0u);
}

const std::string kDescriptors =
    "SWLA_BIN" + Word(4 + 12 + 6) + Word(1) + Word(2) + Word(3) + "abbccc";

INSTANTIATE_TEST_SUITE_P(
    Generations, MemoryDumpTest,
    testing::Values(Generation{90, kDescriptors, "sla_mem.bin", "slave_swla_0x60000000.bin"},
                    Generation{91, kDescriptors, "sla_mem.bin", "slave_sla_mem.bin"},
                    Generation{92, "header", "md_sla_mem.bin", "core1_swla_sla_mem.bin"}),
    testing::PrintToStringParamName());

using MemoryDumpThreads = ConnectedDump;

TEST_F(MemoryDumpThreads, EndWithTheConnection) {
  const auto asked = std::make_shared<std::promise<void>>();
  const std::future<void> was_asked = asked->get_future();
  phone_.OnCommand([asked](const simulator::Packet&) {
    asked->set_value();
    return std::vector<simulator::Packet>();
  });
  auto dump = std::async(std::launch::async, [this] { return Dump(91); });
  was_asked.wait();
  EXPECT_EQ(Dump(91), VELK_FAILED) << "one at a time";
  EXPECT_TRUE(module_.Disconnect());
  EXPECT_EQ(dump.wait_for(std::chrono::seconds(10)), std::future_status::ready);
  EXPECT_EQ(dump.get(), VELK_CANCELED);
}

class DamagedDumpTest : public testing::Test {
 protected:
  bool Dump(const std::string& path, const CVelkDbParser::Pointer& database =
                                         CVelkDbParser::LoadFromFile(TargetDatabasePath(91))) {
    std::unique_ptr<MemoryDumper> dumper;
    const auto answer = [&](std::string_view command) {
      for (const std::string& content : target_.Answer(command[5], command.substr(8))) {
        for (int left = command[5] == 0x32 ? copies_of_memory_ : 1; left > 0; --left) {
          dumper->OnFrameNotification(std::string(2, '\0') + Word(content.size()).substr(0, 2) +
                                      content);
        }
      }
      return true;
    };
    constexpr std::uint32_t kTimeoutMs = 10;
    dumper = std::make_unique<MemoryDumper>(
        HandleTrace(), database, answer, [this] { return canceled_; }, kTimeoutMs);
    result_ = dumper->DumpMemory(path);
    return result_ == VELK_SUCCESS;
  }

  const ScratchFolder folder_;
  const std::string path_ = folder_ / "memory.bin";
  DumpTarget target_{91};
  int copies_of_memory_ = 1;  // of each report
  bool canceled_ = false;
  VELK_RESULT result_ = VELK_SUCCESS;
};

TEST_F(DamagedDumpTest, KeepsWhatCanBeRead) {
  const std::string half(16384, 'x');
  const std::string rest(half.size(), '\0');
  const struct {
    const char* what;
    std::function<void(DumpTarget::Report&)> damage;
  } cases[] = {
      {"a token that doesn't follow", [](auto& report) { ++report.local[0]; }},
      {"more than there is", [](auto& report) { report.local[10] = 1; }},
      {"less than there must be", [](auto& report) { report.peer.resize(100); }},
      {"no lengths", [](auto& report) { report.local.resize(8); }},
      {"no report", [](auto& report) { report.id = 0; }},
  };
  target_.memory = {{0, 0x1000, half + half}, {0, 0x9000, "given up"}, {1, 0x2000, "next"}};
  for (const auto& [what, damage] : cases) {
    target_.damage = [&](DumpTarget::Report& report) {
      if (report.id == 701 && report.local[0] == 1) damage(report);  // the second
    };
    EXPECT_FALSE(Dump(path_)) << what;
    EXPECT_TRUE(ReadFile(path_) == kHead + Entry("sys_mem_0x00001000.bin", half + rest) +
                                       Entry("dsp_mem_0x00002000.bin", "next"))
        << what;
  }
}

TEST_F(DamagedDumpTest, TakesNoBeginningOfAHugeRangeForAll) {
  constexpr std::uint32_t kMissing = 3u << 30;
  target_.memory = {{0, 0x1000, "beginning", kMissing}};
  EXPECT_FALSE(Dump(path_));
  EXPECT_EQ(sys::FileSize(path_),
            (kHead + Entry("sys_mem_0x00001000.bin", "beginning")).size() + kMissing);
}

// It has the token with which the next type begins.
TEST_F(DamagedDumpTest, ForgetsAReportThatComesTwice) {
  target_.memory = {{0, 0x1000, "this"}, {1, 0x2000, "next"}};
  copies_of_memory_ = 2;
  EXPECT_TRUE(Dump(path_));
  EXPECT_EQ(ReadFile(path_), kHead + Entry("sys_mem_0x00001000.bin", "this") +
                                 Entry("dsp_mem_0x00002000.bin", "next"));
}

TEST_F(DamagedDumpTest, FailsWithADatabaseThatLacksSomething) {
  target_.memory = {{2, 0x1000, "memory"}};
  target_.swla_header = kDescriptors;
  const std::string database = ReadFile(TargetDatabasePath(91));
  for (const std::string name : {"dhl_cmd_read_memory_addr_struct", "dhl_memory_type",
                                 "MOD_DHL_READER", "mem_type_num", "init_blk_len"}) {
    const std::string without = std::regex_replace(database, std::regex(name), "other");
    EXPECT_FALSE(Dump(path_, CVelkDbParser::LoadFromBuffer(without))) << name;
  }
  EXPECT_TRUE(Dump(path_, CVelkDbParser::LoadFromBuffer(database)));
}

TEST_F(DamagedDumpTest, LeavesOutWhatBeginsBadly) {
  target_.memory = {{0, 0x1000, "bad"}, {1, 0x2000, "next"}};
  target_.damage = [](DumpTarget::Report& report) {
    if (report.id == 701 && report.peer == "bad") ++report.local[0];  // the token
  };
  EXPECT_FALSE(Dump(path_));
  EXPECT_EQ(ReadFile(path_), kHead + Entry("dsp_mem_0x00002000.bin", "next"));
}

TEST_F(DamagedDumpTest, KeepsAnEarlierDumpWithoutAListOfRanges) {
  ASSERT_TRUE(sys::ReplaceFile(path_, "earlier"));
  target_.memory = {{0, 0x1000, "memory"}};
  const std::function<void(DumpTarget::Report&)> damages[] = {
      [](auto& report) { report.peer.pop_back(); },
      [](auto& report) { report.peer[7] = 0x7F; },  // so many ranges
      [](auto& report) { report.local.clear(); },
      [](auto& report) { report.local[4] = 0; },  // not the last
  };
  for (const auto& damage : damages) {
    target_.damage = damage;
    EXPECT_FALSE(Dump(path_));
    EXPECT_EQ(ReadFile(path_), "earlier");
  }
  target_.damage = nullptr;
  EXPECT_FALSE(Dump(path_, CVelkDbParser::LoadFromFile(kRfDatabase)));
  EXPECT_FALSE(Dump(folder_ / "no/such/folder"));
  EXPECT_FALSE(Dump("/dev/full"));
  EXPECT_TRUE(Dump(path_));
  target_.damage = [](auto& report) { report.local[0] = 0; };  // no memory
  EXPECT_TRUE(Dump(path_));
  EXPECT_EQ(ReadFile(path_), kHead);
}

TEST_F(DamagedDumpTest, ChecksTheHeaderThatMemoryNeeds) {
  target_.memory = {{2, 0x1000, "memory"}};
  target_.swla_header = kDescriptors;
  target_.damage = [](DumpTarget::Report& report) {
    if (report.id == 702) report.local[3] = 0x7F;  // its length
  };
  EXPECT_FALSE(Dump(path_));
  EXPECT_EQ(ReadFile(path_), "");
}

TEST_F(DamagedDumpTest, AsksForNothingMoreOnceItIsCanceled) {
  target_.memory = {{0, 0x1000, "this"}, {1, 0x2000, "next"}};
  int reads = 0;
  target_.damage = [&](DumpTarget::Report& report) {
    canceled_ = report.id == 701;
    reads += canceled_;
  };
  EXPECT_FALSE(Dump(path_));
  EXPECT_EQ(result_, VELK_CANCELED);
  EXPECT_EQ(reads, 1);
}

TEST_F(DamagedDumpTest, TakesTheLastSizeOfARange) {
  target_.memory = {{0, 0x1000, ""}, {0, 0x1000, "memory"}, {0, 0x1000, ""}};
  EXPECT_TRUE(Dump(path_));
  EXPECT_EQ(ReadFile(path_), kHead + Entry("sys_mem_0x00001000.bin", "memory"));
}

}  // namespace
