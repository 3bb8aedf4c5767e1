#include "BurnkitLib/agent/registers.h"

#include <gtest/gtest.h>

#include "BurnkitLib/agent/unexported.h"
#include "BurnkitLib/host/ports/com_functions.h"
#include "BurnkitLib/session.h"
#include "support/bytes.h"

namespace burnkit {
namespace {

using simulator::chip::Command;
using simulator::chip::Stage;

TEST(AgentRegistersTest, HaveTheirWidths) {
  Session session({.stage = Stage::kAgent});
  session.Attach();
  DA_cmd& da = session.ft->m_da_cmd;
  EXPECT_EQ(CMD_WriteReg32(da, 0x10208000, 0x11223344), S_DONE);
  EXPECT_EQ(CMD_WriteReg16(da, 0x10208002, 0x5566), S_DONE);
  EXPECT_EQ(CMD_WritePwr16(da, 0x00A0, 0x7788), S_DONE);
  EXPECT_EQ(CMD_WritePwr8(da, 0xA1, 0x99), S_DONE);
  EXPECT_EQ(session.target.Memory().Read(0x10208000, 5), Bytes("44 33 66 55 00"));

  uint32_t word = 0;
  uint16_t half = 0, power = 0;
  uint8_t byte = 0;
  EXPECT_EQ(CMD_ReadReg32(da, 0x10208000, &word), S_DONE);
  EXPECT_EQ(CMD_ReadReg16(da, 0x10208000, &half), S_DONE);
  EXPECT_EQ(CMD_ReadPwr16(da, 0x00A0, &power), S_DONE);
  EXPECT_EQ(CMD_ReadPwr8(da, 0xA0, &byte), S_DONE);
  EXPECT_EQ(std::tuple(word, half, power, byte), std::tuple(0x55663344, 0x3344, 0x7799, 0x77));

  session.target.Spoil(Command::kWriteRegister32, 0, {.damaged = true});
  EXPECT_EQ(CMD_WriteReg32(da, 0, 0), 5);
  const uint64_t traffic = session.target.Traffic();
  session.stop = BOOT_STOP;
  EXPECT_EQ(CMD_WriteReg32(da, 0, 0), S_STOP);
  EXPECT_EQ(session.target.Traffic(), traffic);
}

// Every value would be that of the register before, and each of them would seem right.
TEST(AgentRegistersTest, ALateAnswerIsNotThatToTheNextCommand) {
  Session session({.stage = Stage::kAgent});
  session.Attach();
  DA_cmd& da = session.ft->m_da_cmd;
  session.target.Memory().Write(0x10208000, "firstnext");
  session.ExpectSilence();
  session.target.Spoil(Command::kReadRegister32, 0, {.late = std::chrono::milliseconds(400)});
  uint32_t word = 0;
  EXPECT_EQ(CMD_ReadReg32(da, 0x10208000, &word), 3);
  uint32_t errors = 0;
  for (BURNKIT_COM_STATUS status{}; status.in_queue < 5;) {
    CBurnkit_Com::Instance().ClearCommError(da.com().hCOM(), &errors, &status);
  }
  ASSERT_EQ(CMD_ReadReg32(da, 0x10208005, &word), S_DONE);
  EXPECT_EQ(std::string(reinterpret_cast<char*>(&word), 4), "next");
}

}  // namespace
}  // namespace burnkit
