#include "sp_velk/ports.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <atomic>
#include <future>
#include <optional>

#include "ApVELK/Platform/unexported.h"
#include "simulator/pseudo_terminal.h"
#include "sp_velk/session.h"
#include "support/plugged_port.h"

namespace {

class ApPortsTest : public testing::Test {
 protected:
  void SetUp() override { ASSERT_EQ(SP_VELK_Init(nullptr), VELK_SUCCESS); }
  void TearDown() override { SP_VELK_Deinit(); }

  // Plugs a port in and out until the search has seen it come.
  template <class Search>
  static VELK_RESULT WhilePlugging(const std::string& device, Search search) {
    using std::chrono::milliseconds;
    std::future<VELK_RESULT> result = std::async(std::launch::async, search);
    while (result.wait_for(milliseconds(100)) != std::future_status::ready) {
      const PluggedPort stranger(900, device, "USB\\VID_0BAD&PID_0001");
      const PluggedPort phone(901, device, "USB\\VID_ABCD&PID_0002");
      result.wait_for(milliseconds(500));
    }
    return result.get();
  }

  PseudoTerminal terminal_;
  std::uint16_t found_ = 0;
  char id_[13] = "not touched";
};

TEST_F(ApPortsTest, ListsPortsInAscendingOrder) {
  const PluggedPort later(9010, terminal_.Device(), "USB\\VID_ABCD&PID_0010");
  const PluggedPort earlier(901, terminal_.Device());
  std::uint16_t ports[300] = {7}, count = 1;
  EXPECT_EQ(SP_VELK_ComPortEnumerate(ports, &count), COM_ENUM_TOO_SMALL);
  EXPECT_EQ(ports[0], 7);
  ASSERT_EQ(SP_VELK_ComPortEnumerate(ports, &count), COM_ENUM_DONE);
  EXPECT_EQ(std::pair(ports[count - 2], ports[count - 1]),
            (std::pair<uint16_t, uint16_t>(901, 9010)));

  const char* const kIds[] = {"vid_abcd"};
  const COM_USB_Valid_ID filter{1, kIds};
  ASSERT_EQ(AP_ComPortEnumerateWithFilter(ports, &count, &filter), COM_ENUM_DONE);
  EXPECT_EQ(std::tuple(count, ports[0], ports[1]), std::tuple(1, 9010, 0));
  EXPECT_TRUE(AP_GetComPortsHardwareId(901, id_, sizeof id_));
  EXPECT_STREQ(id_, "USB\\VID_1234");
  count = 0;
  EXPECT_EQ(SP_VELK_ComPortEnumerate(ports, &count), COM_ENUM_BAD_ARGUMENTS);
}

TEST_F(ApPortsTest, FindsAPortThatTurnsUp) {
  EXPECT_EQ(WhilePlugging(terminal_.Device(),
                          [&] {
                            return SP_VELK_GetDynamicUSBComPortExWithFilter(
                                60000, &found_, nullptr, id_, sizeof id_, "vid_1111 vid_abcd");
                          }),
            VELK_SUCCESS);
  EXPECT_EQ(found_, 901);

  // No serial port is behind this one. Only the search with a filter opens it.
  EXPECT_EQ(WhilePlugging("/dev/null",
                          [&] { return SP_VELK_GetDynamicUSBComPort(60000, &found_, nullptr); }),
            VELK_SUCCESS);
  EXPECT_EQ(found_, 900);
}

TEST_F(ApPortsTest, EndsByTimeOrByTheStopWord) {
  const PluggedPort old(901, terminal_.Device());
  int stop = SCAN_STOP;  // from an earlier call
  EXPECT_EQ(SP_VELK_GetDynamicUSBComPortEx_r(5, 30, &found_, &stop, id_, sizeof id_), VELK_FAILED);
  EXPECT_STREQ(id_, "");
  EXPECT_EQ(SP_VELK_GetDynamicUSBComPortExWithFilter(30, &found_, &stop, nullptr, 0, ""),
            VELK_TIMEOUT);
  EXPECT_EQ(SP_VELK_GetDynamicUSBComPort_r(32, 30, &found_, &stop), VELK_INVALID_HANDLE);

  auto search = std::async([&] { return SP_VELK_GetDynamicUSBComPort(60000, &found_, &stop); });
  while (search.wait_for(std::chrono::milliseconds(10)) != std::future_status::ready) {
    std::atomic_ref(stop).store(SCAN_STOP);
  }
  EXPECT_EQ(search.get(), VELK_USB_ENUMERATION_STOPPED);
}

}  // namespace
