// A link as it should be: it finds the start of a frame, and a good session leaves no complaint.
#include <gtest/gtest.h>

#include <mutex>
#include <string>

#include "messages/modem/codes/message_ids.h"
#include "support/connected_phone.h"
#include "support/scratch_folder.h"
#include "velk/baseband.h"
#include "velk/log.h"

namespace {

using enum modem_id::ModemMessage;

std::mutex g_lock;
std::string g_complaints;

class LinkHealth : public ConnectedPhone {
 protected:
  void SetUp() override { ASSERT_EQ(VELK_Init(nullptr), VELK_SUCCESS); }
};

// The parser waits for the rest of a long frame, and a quiet phone never sends that much.
TEST_F(LinkHealth, ConnectsAfterTheStartOfAFrameThatNeverEnds) {
  phone_.On(FT_IS_ALIVE_CNF).Peer(std::string(5000, 'x')).CutFrame(20).Then();
  EXPECT_EQ(Connect(), VELK_SUCCESS);
}

TEST_F(LinkHealth, HalfAnAnswerCostsOnlyItsOwnCall) {
  for (const VELK_MODEM_SRV protocol :
       {VELK_MODEM_SRV_TST, VELK_MODEM_SRV_DHL, VELK_MODEM_SRV_MIPC}) {
    SCOPED_TRACE(protocol);
    ASSERT_EQ(Connect(0, protocol), VELK_SUCCESS);
    phone_.On(FT_REG_READ_CNF).Peer(std::string(5000, 'x')).CutFrame(40).Then().Set("value", 7);
    const RegRead_Req req{1};
    RegRead_Cnf cnf;
    EXPECT_EQ(VELK_BB_RegRead_Ex(1500, &req, &cnf), VELK_TIMEOUT);
    EXPECT_EQ(VELK_BB_RegRead_Ex(10000, &req, &cnf), VELK_SUCCESS);
    EXPECT_EQ(VELK_DisconnectInVelkMode(), VELK_SUCCESS);
  }
}

TEST_F(LinkHealth, LeavesNoWarningInTheTraceOfAGoodSession) {
  constexpr int kWarningsAndErrors = 32 | 64;
  VELK_SetAPITimoutValue(10000, 10000);  // nothing is asked twice, however slow the machine is
  const ScratchFolder folder;
  ASSERT_EQ(VELK_DebugOn_With_FilePath((folder / "trace.log").c_str()), VELK_SUCCESS);
  const int observer = VELK_RegisterLogObserver_r(0, kWarningsAndErrors, [](int, const char* text) {
    const std::lock_guard guard(g_lock);
    g_complaints.append(text) += '\n';
  });
  ASSERT_GE(observer, 0);
  for (const VELK_MODEM_SRV protocol :
       {VELK_MODEM_SRV_TST, VELK_MODEM_SRV_DHL, VELK_MODEM_SRV_MIPC}) {
    EXPECT_EQ(Connect(0, protocol), VELK_SUCCESS);
    VerInfo_Cnf versions;
    EXPECT_EQ(VELK_GetTargetVerInfoEx_r(0, &versions), VELK_SUCCESS);
    const RegRead_Req req{1};
    RegRead_Cnf cnf;
    EXPECT_EQ(VELK_BB_RegRead_Ex(10000, &req, &cnf), VELK_SUCCESS);
    EXPECT_EQ(VELK_DisconnectInVelkMode(), VELK_SUCCESS);
  }
  VELK_UnRegisterLogObserver_r(0, observer);
  VELK_DebugOff();
  EXPECT_EQ(g_complaints, "");
}

}  // namespace
