#include <array>
#include <set>

#include "simulator/chip/power.h"
#include "simulator/chip/target.h"

namespace simulator::chip {
namespace {

constexpr std::uint16_t kDone = 0;
constexpr std::uint16_t kNothingLoaded = 0x1D0C;
constexpr std::uint16_t kRefused = 0x7017;
constexpr std::uint32_t kWantsChallenge = 2;

std::uint16_t WordsXored(const std::string& data) {
  std::uint16_t sum = 0;
  for (std::size_t i = 0; i < data.size(); ++i) {
    sum ^= static_cast<std::uint8_t>(data[i]) << (i % 2 == 0 ? 0 : 8);
  }
  return sum;
}

class BootRom {
 public:
  BootRom(Host& host, Hardware& hardware)
      : host_(host), hardware_(hardware), power_(host, hardware) {}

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

  void TakeSummed(std::size_t size, const std::string& wanted);
  void TellSum(const std::string& data, bool is_accepted);
  void TellChecksum();
  void SendAgent();
  void SendCertificate() { TakeSummed(host_.TakeWithEcho(4), hardware_.options.certificate); }
  void SendAuthentication() { TakeSummed(host_.TakeWithEcho(4), hardware_.options.auth_file); }
  void Challenge();
  void OpenLoaderChannel();
  void OldSendAuthentication();
  void OldGetChallenge() { host_.Answer(Join({{16, 4}}) + kChallenge); }
  void OldAnswerChallenge();
  void Synchronise() { Status(); }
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
  Power power_;
  SparseBytes reserved_;
  std::set<std::uint64_t> loaded_;  // where code begins that the host has sent
  bool is_convinced_ = false;       // by the answer to its challenge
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
    {Command::kSendCertificate, true, &BootRom::SendCertificate},
    {Command::kSendAuthentication, true, &BootRom::SendAuthentication},
    {Command::kChallenge, false, &BootRom::Challenge},
    {Command::kOldSendAuthentication, true, &BootRom::OldSendAuthentication},
    {Command::kOldGetChallenge, true, &BootRom::OldGetChallenge},
    {Command::kOldAnswerChallenge, true, &BootRom::OldAnswerChallenge},
    {Command::kChecksum, true, &BootRom::TellChecksum},
    {Command::kSynchronise, true, &BootRom::Synchronise},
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
    if (power_.Run(byte)) continue;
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
      if (access.width == 4 && hardware_.fuses.Write(address, value)) continue;
      hardware_.memory.Write(address, Reversed(Join({{value, access.width}})));
      power_.AfterWrite(address);
    } else {
      power_.BeforeRead(address);
      hardware_.fuses.BeforeRead(address);
      host_.Answer(Reversed(hardware_.memory.Read(address, access.width)));
    }
  }
  if (access.tells_status) Status();
}

// The host compares the sum with its own.
void BootRom::TakeSummed(std::size_t size, const std::string& wanted) {
  Status();
  const std::string data = host_.TakeData(size);
  TellSum(data, wanted.empty() || data == wanted);
}

void BootRom::TellSum(const std::string& data, bool is_accepted) {
  host_.Answer(WordsXored(data), 2);
  Status(is_accepted ? kDone : kRefused);
}

void BootRom::TellChecksum() {
  const std::uint64_t address = host_.TakeWithEcho(4), count = host_.TakeWithEcho(4);
  host_.Answer(WordsXored(hardware_.memory.Read(address, 2 * count)), 2);
}

void BootRom::SendAgent() {
  const std::uint64_t address = host_.TakeWithEcho(4);
  const std::uint64_t size = host_.TakeWithEcho(4);
  host_.TakeWithEcho(4);  // of which signature
  const Options& options = hardware_.options;
  if (options.security & kWantsChallenge && options.loader_version == 0xFE && !is_convinced_) {
    return Status(kRefused);
  }
  Status();
  const std::string code = host_.TakeData(size);
  hardware_.memory.Write(address, code);  // before the host hears of it: a test may look at once
  TellSum(code, true);
  loaded_.insert(address);
}

void BootRom::Challenge() {
  if (hardware_.options.loader_version != 0xFE) return OpenLoaderChannel();
  host_.Answer(static_cast<std::uint8_t>(Command::kChallenge), 1);
  Status();
  host_.Answer(Join({{16, 4}}) + kChallenge);
  const std::uint64_t size = host_.TakeWithEcho(4);
  Status();
  is_convinced_ = host_.TakeData(size) == Reversed(kChallenge);
  Status(is_convinced_ ? kDone : kRefused);
}

// Here it is the host that challenges.
void BootRom::OpenLoaderChannel() {
  host_.Answer(0x1C, 1);
  Status();
  host_.Answer(Reversed(host_.TakeData(16)));
}

void BootRom::OldSendAuthentication() {
  const std::uint64_t size = host_.TakeWithEcho(4);
  std::string file;
  while (file.size() < size) {
    const std::string packet = host_.TakeData(std::min<std::uint64_t>(size - file.size(), 1024));
    host_.Answer(packet);
    file += packet;
  }
  const bool fits = hardware_.options.auth_file.empty() || file == hardware_.options.auth_file;
  host_.Answer(fits ? Join({{0, 5}}) : Join({{0xAD, 4}}));
}

void BootRom::OldAnswerChallenge() {
  const std::string answer = host_.TakeData(host_.TakeWithEcho(4));
  host_.Answer(answer);
  is_convinced_ = answer == Reversed(kChallenge);
  host_.Answer(!is_convinced_, 1);
}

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
