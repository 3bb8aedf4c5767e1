#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstring>
#include <list>

#include "BurnkitLib/host/host_info.h"
#include "BurnkitLib/host/pause.h"
#include "BurnkitLib/host/ports/com_functions.h"
#include "BurnkitLib/host/ports/device_scan.h"
#include "BurnkitLib/host/ports/unexported.h"
#include "System/ports.h"
#include "System/serial.h"
#include "burnkit/debug.h"
#include "support/pty_peer.h"

namespace burnkit {
namespace {

// A pseudo-terminal that is listed as a port on USB.
class PluggedPort {
 public:
  PluggedPort(int number, const std::string& instance_id) : m_number(number) {
    sys::PortInfo port;
    port.number = number;
    port.device = m_peer.Device();
    port.friendly_name = "Test port (COM" + std::to_string(number) + ")";
    port.instance_id = instance_id;
    port.usb = true;
    sys::RegisterPort(number, &port);
  }
  ~PluggedPort() { sys::RegisterPort(m_number, nullptr); }

  const std::string& device() const { return m_peer.Device(); }

 private:
  PtyPeer m_peer;
  const int m_number;
};

class Filter : public COM_FILTER_SETTING {
 public:
  explicit Filter(std::vector<const char*> texts, uint32_t type = COM_FILTER_WHITE)
      : COM_FILTER_SETTING{static_cast<uint32_t>(texts.size()), type, nullptr, nullptr},
        m_texts(std::move(texts)) {
    m_ppFilter = m_texts.data();
  }

 private:
  std::vector<const char*> m_texts;
};

class PortSearchTest : public testing::Test {
 protected:
  PortSearchTest() { LimitPauses(1); }
  ~PortSearchTest() override { LimitPauses(UINT32_MAX); }
};

TEST_F(PortSearchTest, FiltersByTextsInTheInstanceId) {
  const uint8_t kKinds[] = {0, 1};
  struct {
    std::vector<const char*> texts;
    uint32_t type;
    const uint8_t* kinds;
    bool accepted;
    int32_t index;
  } const kCases[] = {
      {{}, COM_FILTER_WHITE, nullptr, true, -1},
      {{}, COM_FILTER_BLACK, nullptr, true, -1},
      {{"VID_1234"}, COM_FILTER_WHITE, nullptr, true, 0},
      {{"vid_1234"}, COM_FILTER_BLACK, nullptr, false, 0},
      {{"VID_9999"}, COM_FILTER_WHITE, nullptr, false, -1},
      {{"VID_9999"}, COM_FILTER_BLACK, nullptr, true, -1},
      {{"PID_0001", "VID_1234"}, COM_FILTER_WHITE, nullptr, true, 0},
      {{"PID_0001", "VID_1234"}, COM_FILTER_WHITE, kKinds, true, 1},
  };
  for (const auto& [texts, type, kinds, accepted, index] : kCases) {
    Filter filter(texts, type);
    filter.m_pbInterface = kinds;
    COM_PORT_INFO port{};
    port.m_bInterface = 1;
    std::strcpy(port.m_szInstanceID, "usb\\vid_1234&pid_0001\\5&abc");
    EXPECT_EQ(IsValidCOMPort(filter, kinds != nullptr, &port), accepted);
    EXPECT_EQ(port.m_iFilterIndex, index);
    EXPECT_STREQ(port.m_szInstanceID,
                 texts.empty() ? "usb\\vid_1234&pid_0001\\5&abc" : "USB\\VID_1234&PID_0001\\5&ABC");
  }
}

TEST_F(PortSearchTest, ListsWhatFits) {
  const PluggedPort first(981, "USB\\VID_F00D&PID_0001\\A"), second(982, "USB\\VID_F00D&PID_2\\B");
  const Filter filter({"VID_F00D"});
  uint32_t count = 0;
  ASSERT_EQ(GetCurrentCOMPortNumberWithFilter(&filter, nullptr, 1, &count), S_DONE);
  EXPECT_EQ(count, 2u);

  COM_PORT_INFO ports[2] = {};
  count = 1;
  EXPECT_EQ(GetCurrentCOMPortInfoWithFilter(&filter, nullptr, 1, ports, &count),
            S_BUF_SIZE_TOO_SMALL);
  EXPECT_EQ(count, 2u);
  EXPECT_EQ(GetCurrentCOMPortInfoWithFilter(&filter, nullptr, 1, ports, &count), S_DONE);
  EXPECT_EQ(ports[1].m_uNumber, 982u);
  EXPECT_EQ(ports[1].m_szSymbolic, second.device());
  EXPECT_EQ(GetCurrentCOMPortInfoWithFilter(&filter, nullptr, 0, ports, &count), S_DONE);
  EXPECT_STREQ(ports[1].m_szSymbolic, "");
}

TEST_F(PortSearchTest, ListsNumbers) {
  const PluggedPort second(982, "B"), first(981, "A");
  uint16_t numbers[4] = {1, 1, 1, 1};
  uint16_t count = 1;
  EXPECT_EQ(UsbComPortEnumerate(numbers, &count), 3);
  EXPECT_GE(count, 2);
  count = 4;
  EXPECT_EQ(ComPortEnumerateByPrefix(numbers, &count, ToUpper(first.device())), 0);
  EXPECT_THAT(numbers, testing::ElementsAre(981, 0, 0, 0));
  EXPECT_EQ(ComPortEnumerateByPrefix(numbers, &count, "/dev/none"), 2);
  EXPECT_EQ(count, 0);
  EXPECT_EQ(ComPortEnumerate(COM_ENUM_BY_REGISTRY, numbers, &count), 1);

  const ComEnumArguments arguments{
      .prefixes = {second.device().c_str(), nullptr, first.device().c_str()}};
  ComPortName names[4];
  count = 4;
  ASSERT_EQ(ComPortEnumerateByArg(&arguments, names, &count), 0);
  EXPECT_STREQ(names[0].data(), "\\\\.\\COM981");
  EXPECT_STREQ(names[1].data(), "\\\\.\\COM982");

  const sys::Handle holder = sys::OpenSerial(first.device());
  EXPECT_TRUE(ProbeComPort(981));
  EXPECT_TRUE(ProbeComPort(982));
  EXPECT_FALSE(ProbeComPort(983));
  sys::CloseHandle(holder);
  for (const char* const text : {"COM", "COMx1", "LPT1"}) EXPECT_FALSE(IsComPortName(text)) << text;
}

TEST_F(PortSearchTest, RefusesFiltersThatCannotBeRead) {
  const Filter null_text({"VID_F00D", nullptr});
  COM_FILTER_SETTING no_list{2, COM_FILTER_WHITE, nullptr, nullptr};
  COM_PORT_INFO port;
  EXPECT_EQ(GetCOMPortWithFilter(&null_text, &port, nullptr, 1), S_INVALID_ARGUMENTS);
  EXPECT_EQ(GetCOMPortWithFilter(&no_list, &port, nullptr, 1), S_INVALID_ARGUMENTS);
  EXPECT_EQ(GetCOMPortWithFilter(nullptr, &port, nullptr, 1), S_INVALID_ARGUMENTS);
  const Filter filter({"VID_F00D"});
  EXPECT_EQ(GetCOMPortWithFilter(&filter, nullptr, nullptr, 1), S_INVALID_ARGUMENTS);
  EXPECT_EQ(GetSpecialCOMPortWithFilter(&filter, 0, &port, nullptr, 1), S_INVALID_ARGUMENTS);
}

TEST_F(PortSearchTest, FindsAPortThatCanBeOpened) {
  const PluggedPort busy(981, "USB\\VID_F00D&PID_0001\\A"), free(982, "USB\\VID_F00D&PID_0001\\B");
  const Filter filter({"VID_F00D"});
  const sys::Handle holder = sys::OpenSerial(busy.device());
  COM_PORT_INFO port{};
  EXPECT_EQ(GetUSBCOMPortWithFilter(&filter, &port, 1, nullptr, 5), S_DONE);
  EXPECT_EQ(port.m_uNumber, 982u);
  EXPECT_EQ(GetSpecialCOMPortWithFilter(&filter, 983, &port, nullptr, 0.01), S_TIMEOUT);
  // The busy one is among all ports too.
  EXPECT_EQ(GetSpecialCOMPortWithFilter(&filter, 981, &port, nullptr, 0.01), S_TIMEOUT);
  const Filter busy_one({"PID_0001\\A"});
  EXPECT_EQ(GetUSBCOMPortWithFilter(&busy_one, &port, 0, nullptr, 0.01), S_TIMEOUT);
  port.m_bInterface = 7;
  EXPECT_EQ(GetSpecialCOMPortWithFilter(&filter, 982, &port, nullptr, 5), S_DONE);
  EXPECT_EQ(port.m_szSymbolic, free.device());
  EXPECT_EQ(port.m_bInterface, 7);
  int stop = SCAN_STOP;
  EXPECT_EQ(GetCOMPortWithFilter(&filter, &port, &stop, 0), S_STOP);
  sys::CloseHandle(holder);
}

TEST_F(PortSearchTest, FindsTheMostWantedOfTheNewPorts) {
  const PluggedPort old(980, "USB\\VID_F00D&PID_0001\\OLD");
  const Filter filter({"VID_F00D", "VID_BEEF", "VID_CAFE"});
  // The log tells when the search has had its first look.
  std::list<PluggedPort> added;
  Brom_Debug_SetVelkCoreLogObserver(&added, [](void* context, uint32_t, const char* line) {
    if (!std::strstr(line, "End first scan.")) return;
    auto& ports = *static_cast<std::list<PluggedPort>*>(context);
    for (const char* const id : {"VID_CAFE\\A", "VID_BEEF\\B", "VID_0000\\C", "VID_CAFE\\D"}) {
      ports.emplace_back(981 + static_cast<int>(ports.size()), id);
    }
  });
  Brom_DebugOn();
  COM_PORT_INFO port{};
  EXPECT_EQ(GetIncrementCOMPortWithFilter(&filter, &port, nullptr, 1, nullptr, 20), S_DONE);
  Brom_DebugOff();
  Brom_Debug_SetVelkCoreLogObserver(nullptr, nullptr);
  EXPECT_EQ(port.m_uNumber, 982u);
  EXPECT_EQ(port.m_iFilterIndex, 1);
  EXPECT_EQ(GetIncrementCOMPortWithFilter(&filter, &port, nullptr, 1, nullptr, 0.01), S_TIMEOUT);
}

}  // namespace
}  // namespace burnkit
