#include <array>
#include <set>

#include "simulator/chip/target.h"

namespace simulator::chip {
namespace {

constexpr std::uint16_t kDone = 0;
constexpr std::uint16_t kNothingLoaded = 0x1D0C;

std::string Reversed(const std::string& bytes) { return {bytes.rbegin(), bytes.rend()}; }

class BootRom {
 public:
  BootRom(Host& host, Hardware& hardware) : host_(host), hardware_(hardware) {}

  void Run();

 private:
  // How registers and memory are read and written.
  struct Access {
    Command command;
    int width;
    bool writes;
    bool echoes;        // what is written
    bool tells_status;  // before and after the data
  };
  struct Row {
    Command command;
    bool echoes;  // the command
    void (BootRom::*run)();
  };
  static const Access kAccesses[];
  static const Row kRows[];

  bool Hears() const {
    const std::uint32_t wanted = hardware_.options.baud_rate;
    return wanted == 0 || wanted == host_.line().BaudRate();
  }
  void WaitForStart();
  void MoveData(const Access& access);
  void Status(std::uint16_t status = kDone) { host_.Answer(status, 2); }

  std::string TakeSummed(std::size_t size);
  void SendAgent();
  void SendFile();
  void MoveReserved();
  void JumpToAgent();
  void JumpAndVerify();
  void JumpToLoader();

  void GetChip() { host_.Answer(Join({{hardware_.options.hw_code, 2}, {kDone, 2}})); }
  void GetVersions() {
    const Options& options = hardware_.options;
    host_.Answer(
        Join({{options.hw_subcode, 2}, {options.hw_ver, 2}, {options.sw_ver, 2}, {kDone, 2}}));
  }
  void GetSecurity() { host_.Answer(Join({{hardware_.options.security, 4}, {kDone, 2}})); }
  void GetIdentity() { host_.Answer(Join({{16, 4}, {0x1122, 8}, {0x3344, 8}, {kDone, 2}})); }
  void GetRomVersion() { host_.Answer(hardware_.options.rom_version, 1); }
  void GetLoaderVersion() { host_.Answer(hardware_.options.loader_version, 1); }
  void GetFirmwareVersion() { host_.Answer("\4FW 1"); }

  Host& host_;
  Hardware& hardware_;
  SparseBytes reserved_;
  std::set<std::uint64_t> loaded_;  // where code begins that the host has sent
  bool agent_runs_ = false;
};

const BootRom::Access BootRom::kAccesses[] = {
    {Command::kOldWrite16, 2, true, true, false},    {Command::kOldRead16, 2, false, false, false},
    {Command::kOldRead32, 4, false, false, false},   {Command::kRead16, 2, false, false, true},
    {Command::kRead32, 4, false, false, true},       {Command::kWrite16, 2, true, true, true},
    {Command::kWrite16NoEcho, 2, true, false, true}, {Command::kWrite32, 4, true, true, true},
};

const BootRom::Row BootRom::kRows[] = {
    {Command::kGetChip, true, &BootRom::GetChip},
    {Command::kGetVersions, true, &BootRom::GetVersions},
    {Command::kGetSecurity, true, &BootRom::GetSecurity},
    {Command::kGetIdentity, true, &BootRom::GetIdentity},
    {Command::kGetRomVersion, false, &BootRom::GetRomVersion},
    {Command::kGetLoaderVersion, false, &BootRom::GetLoaderVersion},
    {Command::kGetFirmwareVersion, true, &BootRom::GetFirmwareVersion},
    {Command::kSendCertificate, true, &BootRom::SendFile},
    {Command::kSendAuthentication, true, &BootRom::SendFile},
    {Command::kReserved, true, &BootRom::MoveReserved},
    {Command::kSendAgent, true, &BootRom::SendAgent},
    {Command::kJumpToAgent, true, &BootRom::JumpToAgent},
    {Command::kJumpAndVerify, true, &BootRom::JumpAndVerify},
    {Command::kJumpToLoader, true, &BootRom::JumpToLoader},
};

void BootRom::Run() {
  WaitForStart();
  while (!agent_runs_) {
    const std::uint8_t byte = host_.line().TakeByte();
    const Command command{byte};
    if (command == Command::kStart) {
      host_.line().PutBack(byte);
      WaitForStart();
    }
    for (const Access& access : kAccesses) {
      if (access.command == command) MoveData(access);
    }
    for (const Row& row : kRows) {
      if (row.command != command) continue;
      host_.Begin(command);
      if (row.echoes) host_.Answer(byte, 1);
      (this->*row.run)();
    }
  }
}

// The host finds out whether somebody is there, and at which speed.
void BootRom::WaitForStart() {
  static constexpr std::array<std::uint8_t, 4> kSequence = {0xA0, 0x0A, 0x50, 0x05};
  host_.Begin(Command::kStart);
  for (std::size_t next = 0; next < kSequence.size();) {
    const std::uint8_t byte = host_.line().TakeByte();
    if (byte == kSequence[0]) next = 0;
    if (byte != kSequence[next] || !Hears()) {
      next = 0;
      continue;
    }
    host_.Answer(static_cast<std::uint8_t>(~byte), 1);
    ++next;
  }
}

void BootRom::MoveData(const Access& access) {
  host_.Begin(access.command);
  host_.Answer(static_cast<std::uint8_t>(access.command), 1);
  std::uint64_t address = host_.TakeWithEcho(4);
  const std::uint64_t count = host_.TakeWithEcho(4);
  if (access.tells_status) Status();
  for (std::uint64_t i = 0; i < count; ++i, address += access.width) {
    if (access.writes) {
      const std::uint64_t value =
          access.echoes ? host_.TakeWithEcho(access.width) : host_.Take(access.width);
      hardware_.memory.Write(address, Reversed(Join({{value, access.width}})));
    } else {
      host_.Answer(Reversed(hardware_.memory.Read(address, access.width)));
    }
  }
  if (access.tells_status) Status();
}

// The host compares the sum with its own.
std::string BootRom::TakeSummed(std::size_t size) {
  Status();
  std::string data = host_.TakeData(size);
  std::uint16_t sum = 0;
  for (std::size_t i = 0; i < data.size(); ++i) {
    sum ^= static_cast<std::uint8_t>(data[i]) << (i % 2 == 0 ? 0 : 8);
  }
  host_.Answer(sum, 2);
  Status();
  return data;
}

void BootRom::SendAgent() {
  const std::uint64_t address = host_.TakeWithEcho(4);
  const std::uint64_t size = host_.TakeWithEcho(4);
  host_.TakeWithEcho(4);  // of which signature
  hardware_.memory.Write(address, TakeSummed(size));
  loaded_.insert(address);
}

void BootRom::SendFile() { TakeSummed(host_.TakeWithEcho(4)); }

// A region that outlives a reset.
void BootRom::MoveReserved() {
  const bool writes = host_.TakeWithEcho(4) & 1;
  const std::uint64_t offset = host_.TakeWithEcho(4);
  const std::uint64_t size = host_.TakeWithEcho(4);
  Status();
  if (writes) {
    reserved_.Write(offset, host_.TakeData(size));
  } else {
    host_.Answer(reserved_.Read(offset, size));
  }
  Status();
}

void BootRom::JumpToAgent() {
  agent_runs_ = loaded_.contains(host_.TakeWithEcho(4));
  Status(agent_runs_ ? kDone : kNothingLoaded);
}

void BootRom::JumpAndVerify() {
  for (std::uint64_t regions = host_.TakeWithEcho(4); regions > 0; --regions) {
    for (int i = 0; i < 4; ++i) host_.TakeWithEcho(4);  // address, size, signature
    host_.Answer(kDone, 1);
  }
  agent_runs_ = loaded_.contains(host_.TakeWithEcho(4));
}

void BootRom::JumpToLoader() {
  Status();
  Status();
  host_.line().Ignore();  // the loader has nothing to say
}

}  // namespace

void RunBootRom(Host& host, Hardware& hardware) { BootRom(host, hardware).Run(); }

}  // namespace simulator::chip
