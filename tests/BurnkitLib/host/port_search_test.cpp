#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <atomic>
#include <cstring>
#include <memory>
#include <thread>

#include "BurnkitLib/host/device_scan.h"
#include "BurnkitLib/host/pause.h"
#include "System/ports.h"
#include "System/serial.h"
#include "System/wait.h"
#include "support/PtyPeer.h"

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

  uint16_t numbers[1] = {};
  uint16_t capacity = 1;
  EXPECT_EQ(ComPortEnumerate(true, numbers, &capacity), 3);
  EXPECT_GE(capacity, 2);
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
  int stop = SCAN_STOP;
  EXPECT_EQ(GetCOMPortWithFilter(&filter, &port, &stop, 0), S_STOP);
  sys::CloseHandle(holder);
}

TEST_F(PortSearchTest, FindsThePortThatIsNew) {
  const PluggedPort old(980, "USB\\VID_F00D&PID_0001\\OLD");
  const Filter filter({"VID_F00D", "VID_CAFE"});
  COM_PORT_INFO port{};
  STATUS_E status = S_UNDEFINED_ERROR;
  std::atomic<bool> found = false;
  std::thread search([&] {
    status = GetIncrementCOMPortWithFilter(&filter, &port, nullptr, 1, nullptr, 20);
    found = true;
  });
  // Those that come before its first look are known to the search, the next one is new.
  std::vector<std::unique_ptr<PluggedPort>> added;
  for (int number = 981; !found; ++number) {
    added.push_back(
        std::make_unique<PluggedPort>(number, "USB\\VID_CAFE&PID_0001\\" + std::to_string(number)));
    sys::Sleep(1);
  }
  search.join();
  EXPECT_EQ(status, S_DONE);
  EXPECT_GE(port.m_uNumber, 981u);
  EXPECT_EQ(port.m_iFilterIndex, 1);
}

}  // namespace
}  // namespace burnkit
