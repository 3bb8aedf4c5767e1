// A simulated chip behind a pseudo-terminal: its boot ROM, then the download agent that the host
// sends it, which writes, reads and erases a simulated eMMC, NAND or NOR flash.
//
//   chip::Target target;
//   target.Spoil(chip::Command::kPacket, 2, {.instead = chip::Refusal(S_DA_TIMEOUT)});
//   ... connect to target.Device() and download ...
//   EXPECT_EQ(target.Storage(EMMC_PART_USER).Read(address, image.size()), image);
#pragma once

#include <array>
#include <atomic>
#include <condition_variable>
#include <cstdint>
#include <functional>
#include <map>
#include <mutex>
#include <optional>
#include <string>
#include <thread>
#include <vector>

#include "burnkit/enums.h"
#include "burnkit/status.h"
#include "simulator/chip/fuses.h"
#include "simulator/chip/guarded.h"
#include "simulator/chip/host.h"
#include "simulator/chip/nand.h"
#include "simulator/chip/sparse_bytes.h"

namespace simulator::chip {

enum class Stage {
  kBootRom,     // it waits for the host
  kAgentStart,  // the agent was sent by somebody else
  kAgent,       // and takes commands
  kPreloader,   // its own boot loader runs, and offers boot modes
};

// The lines of a target.ini that fits the chip.
inline constexpr char kTargetSettings[] =
    "SoftwareResetKey=0x4B1D\nPreloaderChallengeAnswer=0x1C\n"
    "RtcPowerKey1=0x1A2B\nRtcPowerKey2=0x3C4D\nRtcUnlock1=0x5E6F\nRtcUnlock2=0x70F1\n"
    "RtcLatch=0x9A0D\nRtcRelease=0x9A00\nAesInitialValue=0f1e2d3c4b5a69788796a5b4c3d2e1f0\n"
    "EfuseUnlockWord=0x6B1F93D2\n";

// What a secured chip wants signed. Its signature is the same backwards.
inline constexpr char kChallenge[] = "Zq7#k2Wx9$mB4vT8";

struct Dram {
  // How the agent wants the settings of the memory controller.
  enum Form { kOneRecord, kSecondRecordByMaker, kRecordByIdentity, kWholeList };

  bool is_up = true;  // when the agent starts
  Form form = kWholeList;
  std::uint32_t record_size = 176;
  std::uint32_t maker = 0;
  std::array<std::uint32_t, 4> identity = {};  // kind, maker and the sizes of two ranks
};

// Its records as they came over the line. A new chip has none.
struct PartitionTable {
  std::uint8_t kind = 0;  // what the agent answers first: kAck for a PMT, 1 for a GPT
  std::string main = {}, mirror = {};
};

// Counts as one more part of the storage, beside those of the eMMC.
inline constexpr std::uint32_t kNorFlash = 0x100;

// What the agent expects in the list of a NAND's images.
struct NandList {
  bool has_long_addresses = false, has_architecture = false, has_security_info = false;
};

// Bits of a byte of the DRAM that a test or a dump always finds 0.
struct StuckBit {
  std::uint64_t address = 0;
  std::uint8_t mask = 0;
};

struct Options {
  std::string device = {};  // empty for a name that nobody else has
  Stage stage = Stage::kBootRom;

  std::uint16_t hw_code = 0x2690, hw_subcode = 0x8A00, hw_ver = 0xCA00, sw_ver = 0;
  std::uint32_t baud_rate = 0;  // the only one at which the boot ROM hears; 0 for any
  std::uint8_t rom_version = 5;
  std::uint8_t loader_version = 0xFE;  // another one when a boot loader answers
  std::uint32_t security = 0;          // the security word
  std::string customer_name = {};
  std::string certificate = {}, auth_file = {};  // the only ones that it takes; empty for any
  bool secure_download = false;                  // its agent checks all images

  // What the preloader says to a request for a mode, each word after the host's answer to the one
  // before: "KLEV0002", "RANDOM", "VELKFORB". Without any it accepts the request.
  std::vector<std::string> preloader_words = {};
  bool preloader_stammers = false;  // byte by byte

  std::uint32_t emmc_status = S_DONE;
  std::uint32_t sram_status = S_DONE;
  std::map<std::uint64_t, std::uint64_t> partition_sizes = {
      {EMMC_PART_BOOT1, 4 << 20},
      {EMMC_PART_BOOT2, 4 << 20},
      {EMMC_PART_RPMB, 4 << 20},
      {EMMC_PART_USER, std::uint64_t{8} << 30},
  };
  std::vector<std::uint16_t> nand_ids = {};  // none without a NAND
  NandGeometry nand = {};
  NandList nand_list = {};
  std::vector<std::uint64_t> nor_blocks = {};  // their sizes; none without a NOR
  std::uint32_t packet_length = 4096;          // in which the agent wants images
  Dram dram = {};
  StuckBit stuck_bit = {};
  std::chrono::milliseconds usb_delay = {};  // until its second port appears

  // Hears, on the chip's thread, of changes that the host can't see.
  std::function<void(const std::string& what)> tell = [](const std::string&) {};
};

// What the exchanges with the host work on.
struct Hardware {
  Options options;
  std::map<std::uint64_t, SparseBytes> partitions;  // EMMC_PART_...
  SparseBytes memory;                               // and registers, little-endian
  SparseBytes pmic = {};                            // the registers of the power-management chip
  std::atomic<bool> holds_power = false;            // by its real-time clock
  Guarded<PartitionTable> table = {};
  Guarded<std::string> dram_settings = {};  // all that it has been sent
  Nand nand{options.nand};
  bool has_had_a_download = false;  // to its NAND
  Guarded<std::string> otp{std::string(64, '\xFF')};
  bool otp_is_locked = false;
  Guarded<std::string> secure_area = {}, customer_info = {};
  std::uint64_t config = 0;
  Fuses fuses{options.hw_code, memory, pmic};
};

// The stages. Each returns when the host has led the chip out of it.
void RunBootRom(Host& host, Hardware& hardware);
void RunPreloader(Host& host, Hardware& hardware);
void StartAgent(Host& host, Hardware& hardware);
void RunAgent(Host& host, Hardware& hardware);

// The command, in the agent's start or later. False when the DRAM stays down.
bool EnableDram(Host& host, Hardware& hardware);

// Any thread may call.
class Target {
 public:
  explicit Target(Options options = {});
  ~Target();
  Target(const Target&) = delete;

  const std::string& Device() const { return host_.line().Device(); }
  std::string UsbDevice() const { return host_.line().UsbDevice(); }

  // Spoils an answer of the chip: the n-th that it gives to this command, from 0 and from now on.
  // Echoes are answers, too.
  void Spoil(Command command, int answer, Fault fault) {
    host_.Spoil(command, answer, std::move(fault));
  }

  // The cable is pulled when this many bytes more have passed, in both directions together.
  void CutAfter(std::uint64_t bytes) { host_.line().CutAt(Traffic() + bytes); }
  // Instead, this is called then, on the chip's thread.
  void CallAfter(std::uint64_t bytes, std::function<void()> call) {
    host_.line().CutAt(Traffic() + bytes, std::move(call));
  }
  std::uint64_t Traffic() const { return host_.line().Traffic(); }

  // Off and on again, with the cable plugged in. The storage keeps what it holds.
  void Restart(Stage stage = Stage::kBootRom);

  // What the host has asked for so far: all of it, or one command's arguments.
  std::vector<Request> Requests() const { return host_.Requests(); }
  std::vector<std::vector<std::uint64_t>> Requests(Command command) const;

  SparseBytes& Storage(std::uint32_t part) { return hardware_.partitions.at(part); }
  Nand& NandFlash() { return hardware_.nand; }
  std::string Otp() const { return hardware_.otp.Get(); }
  std::string CustomerInfo() const { return hardware_.customer_info.Get(); }
  Guarded<PartitionTable>& Table() { return hardware_.table; }
  std::string DramSettings() const { return hardware_.dram_settings.Get(); }
  SparseBytes& Memory() { return hardware_.memory; }
  SparseBytes& Pmic() { return hardware_.pmic; }
  Fuses& Efuses() { return hardware_.fuses; }
  bool HoldsPower() const { return hardware_.holds_power; }

 private:
  void Serve();

  Hardware hardware_;
  Host host_;

  std::mutex lock_;
  std::condition_variable applied_;
  std::optional<Stage> restart_;
  bool end_ = false;
  std::thread thread_;
};

}  // namespace simulator::chip
