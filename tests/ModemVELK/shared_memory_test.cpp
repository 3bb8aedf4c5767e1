// A modem simulator on the same host, at the other end of shared memory.
#include <fcntl.h>
#include <gtest/gtest.h>
#include <poll.h>
#include <unistd.h>

#include <string>
#include <thread>

#include "System/shmslot.h"
#include "messages/modem/codes/message_ids.h"
#include "support/connected_phone.h"
#include "support/turn.h"
#include "velk/baseband.h"

namespace {

using enum modem_id::ModemMessage;

// Carries bytes between the two slots and the simulated phone's line.
class Bridge {
 public:
  explicit Bridge(const std::string& device) : line_(open(device.c_str(), O_RDWR | O_NOCTTY)) {
    EXPECT_TRUE(from_host_.Open("VELK_UT", kSlotSize));
    EXPECT_TRUE(to_host_.Open("UT_VELK", kSlotSize));
    down_ = std::jthread([this] {
      std::string block(kSlotSize, '\0');
      while (const ssize_t size = from_host_.Read(block.data(), kSlotSize)) {
        EXPECT_EQ(write(line_, block.data(), size), size);
      }
    });
    up_ = std::jthread([this](const std::stop_token& stop) {
      char block[256];
      for (pollfd line{line_, POLLIN, 0}; !stop.stop_requested();) {
        const ssize_t size = poll(&line, 1, 10) > 0 ? read(line_, block, sizeof block) : 0;
        if (size > 0) to_host_.Write(block, size, 10000);
      }
    });
  }
  ~Bridge() {
    from_host_.Cancel();
    to_host_.Cancel();
    down_ = {};
    up_ = {};
    from_host_.Close();
    to_host_.Close();
    close(line_);
  }

 private:
  static constexpr std::uint32_t kSlotSize = 0x10000;

  const Turn turn_;
  const int line_;
  sys::SharedSlot from_host_, to_host_;
  std::jthread down_, up_;
};

class SharedMemoryThreads : public ConnectedPhone {
 protected:
  void SetUp() override { ASSERT_EQ(VELK_Init(nullptr), VELK_SUCCESS); }

  const Bridge bridge_{phone_.Device()};
};

TEST_F(SharedMemoryThreads, CarriesOneConnectionAfterTheOther) {
  VELK_ConnectModemRequest request{};
  request.connection_kind = VELK_IO_CHANNEL_SHARED_MEMORY;
  request.md_srv = VELK_MODEM_SRV_DHL;
  request.md_ch_type = VELK_MODEM_CH_NATIVE;
  request.connectTimoutInMs = 10000;
  for (const std::uint16_t value : {0x1234, 0x55A5}) {
    ASSERT_EQ(VELK_ConnectModem_r(0, &request, nullptr), VELK_SUCCESS);
    phone_.On(FT_REG_READ_CNF).Set("value", value);
    const RegRead_Req req{1};
    RegRead_Cnf cnf{};
    EXPECT_EQ(VELK_BB_RegRead_Ex(10000, &req, &cnf), VELK_SUCCESS);
    EXPECT_EQ(cnf.value, value);
    EXPECT_EQ(VELK_DisconnectInVelkMode(), VELK_SUCCESS);
  }
}

}  // namespace
