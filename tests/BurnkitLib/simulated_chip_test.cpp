// What the simulated chip says to a host, byte by byte, so that a failing download is never its
// fault.
#include "simulator/chip/target.h"

#include <gmock/gmock.h>

#include <span>
#include <string>
#include <thread>

#include "System/serial.h"
#include "simulator/chip/files.h"
#include "support/bytes.h"

namespace {

namespace chip = simulator::chip;
using chip::Command;
using chip::Join;

class Port {
 public:
  explicit Port(const std::string& device) : port_(sys::OpenSerial(device)) {
    sys::SetSerialTimeouts(port_, {0, 0, 2000, 0, 2000});
  }
  ~Port() { sys::CloseHandle(port_); }

  void SetBaudRate(std::uint32_t baud_rate) {
    sys::SetSerialState(port_, {.baud_rate = baud_rate});
  }

  void Write(const std::string& bytes) {
    std::uint32_t count;
    sys::WriteSerial(port_, bytes.data(), static_cast<std::uint32_t>(bytes.size()), &count);
  }
  // Shorter when no more comes.
  std::string Read(std::size_t size) {
    std::string bytes(size, '\0');
    std::uint32_t count = 0;
    sys::ReadSerial(port_, bytes.data(), static_cast<std::uint32_t>(size), &count);
    bytes.resize(count);
    return bytes;
  }

 private:
  const sys::Handle port_;
};

struct Row {
  std::string sent;
  std::string answer;
};

void Follow(Port& port, std::span<const Row> rows) {
  int number = 0;
  for (const Row& row : rows) {
    SCOPED_TRACE(number++);
    port.Write(row.sent);
    ASSERT_EQ(port.Read(row.answer.size()), row.answer);
  }
}

// A row in hexadecimal digits.
Row Hex(std::string_view sent, std::string_view answer) { return {Bytes(sent), Bytes(answer)}; }

TEST(SimulatedChip, BringsUpAnAgent) {
  chip::Target target;
  Port port(target.Device());
  const std::string code = "\x01\x02\x03";
  const std::string loop(5000, 'x');
  const Row rows[] = {
      Hex("A0", "5F"),
      Hex("A0", "5F"),  // the host may begin again
      Hex("0A", "F5"),
      Hex("50", "AF"),
      Hex("05", "FA"),
      Hex("FD", "FD 2690 0000"),
      Hex("FC", "FC 8A00 CA00 0000 0000"),
      Hex("D4", "D4"),  // the watchdog
      Hex("10007000", "10007000"),
      Hex("00000001", "00000001 0000"),
      Hex("22000000", "22000000 0000"),
      Hex("D1 10007000 00000001", "D1 10007000 00000001 0000 22000000 0000"),
      Hex("FE", "FE"),
      Hex("D8", "D8 00000000 0000"),
      Hex("FF", "05"),
      Hex("D5 00201000", "D5 00201000 1D0C"),  // nothing is there yet
      Hex("D7 00201000 00000003 00000000", "D7 00201000 00000003 00000000 0000"),
      {code, Bytes("0202 0000")},
      Hex("D5 00201000", "D5 00201000 0000"),
      // The agent.
      {"", Bytes("C0 00000BC8 0000 00000000") + "an eMMC of 8 GiB"},
      Hex("5A", "03 02 00"),
      {Bytes("05 FE 0000 00 7007FFFF 00 00000000 01 01 02 00"), Bytes("00000000")},
      Hex("40000000 00001388 00001000", "5A"),
      {loop.substr(0, 4096), "\x5A"},
      {loop.substr(4096), "\x5A\x78"},
  };
  Follow(port, rows);
  port.Write("\x5A");
  EXPECT_EQ(port.Read(212).substr(0, 4), Bytes("00000BC7"));
  EXPECT_EQ(port.Read(10), Bytes("5A 00000000 00000000 C1"));

  EXPECT_EQ(target.Memory().Read(0x201000, 3), code);
  EXPECT_EQ(target.Memory().Read(0x40000000, loop.size()), loop);
  EXPECT_THAT(target.Requests(Command::kWrite32),
              testing::ElementsAre(testing::ElementsAre(0x10007000, 1, 0x22000000)));
}

TEST(SimulatedChip, HearsTheHostAtItsSpeedAlone) {
  chip::Target target({.baud_rate = 19200});
  Port port(target.Device());
  port.Write("\xA0\x0A");
  while (target.Traffic() < 2) std::this_thread::yield();
  port.SetBaudRate(19200);
  port.Write("\xA0");
  EXPECT_EQ(port.Read(1), "\x5F");
  EXPECT_EQ(target.Traffic(), 4u);  // there was no other answer
}

TEST(SimulatedChip, StoresReadsAndErases) {
  chip::Target target({.stage = chip::Stage::kAgent, .packet_length = 4});
  target.Spoil(Command::kPacket, 1, {.instead = chip::Refusal(S_DA_UART_RX_BUF_FULL)});
  target.Spoil(Command::kReadBackPacket, 0, {.damaged = true});
  Port port(target.Device());
  const Row rows[] = {
      Hex("DA", "5A 0000"),
      Hex("E0 00000000", "5A"),
      Hex("61 00 08 0000000000001000 0000000000000006 01 03", "00000004 5A"),
      {"\x5A"
       "abcd\x01\x8A",
       "\x69"},
      {"\x5A"
       "ef" +
           Bytes("00CB"),
       chip::Refusal(S_DA_UART_RX_BUF_FULL)},
      {"\x5A"
       "eg" +
           Bytes("00CB"),
       chip::Refusal(S_DA_UART_DATA_CKSUM_ERROR)},
      {"\x5A"
       "ef" +
           Bytes("00CB"),
       "\x69"},
      Hex("0255", "5A"),
      Hex("60", "5A"),
      Hex("08", "5A"),
      Hex("D6 0B 02 0000000000001000 0000000000000006", "5A"),
      {Bytes("00000005"), "abcde\x01\x10"},
      {"\xA5", "abcde" + Bytes("01EF")},
      {"\x5A", "f" + Bytes("0066")},
      Hex("5A A3", "5A 00"),
      Hex("5A D4 02 00 00 00 0000000000001000 0000000000000004", "5A 5A 00000BD1 32"),
      Hex("5A", "00000000 64"),
      Hex("5A", "5A 5A"),
      Hex("D6 0B 02 0000000200000000 0000000000000001", "A5 00000BE0"),  // outside
      Hex("D9", "5A"),
      Hex("00000000", "5A"),
      Hex("A0", "5F"),  // the boot ROM again
  };
  Follow(port, rows);
  EXPECT_EQ(target.Storage(EMMC_PART_USER).Read(0x1000, 7), std::string("\0\0\0\0ef\0", 7));
  EXPECT_THAT(target.Requests(Command::kWriteImage),
              testing::ElementsAre(testing::ElementsAre(0, 8, 0x1000, 6, 1, 3, 0x255)));
}

TEST(SimulatedChip, IsCutOffAndComesBack) {
  chip::Target target({.stage = chip::Stage::kAgent});
  target.CutAfter(3);
  {
    Port port(target.Device());
    port.Write("\xDA");
    EXPECT_LT(port.Read(3).size(), 3u);
  }
  EXPECT_EQ(sys::OpenSerial(target.Device()), sys::kNoHandle);
  target.Restart();
  Port port(target.Device());
  port.Write("\xA0");
  EXPECT_EQ(port.Read(1), "\x5F");
}

}  // namespace
