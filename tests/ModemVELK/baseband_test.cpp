#include "velk/baseband.h"

#include <gtest/gtest.h>

#include "support/connected_phone.h"

namespace {

using BasebandTest = ConnectedPhone;

TEST_F(BasebandTest, ReadsAndWritesRegisters) {
  const RegWrite_Req write{0x80000010, 0x1234};
  RegWrite_Cnf written{};
  EXPECT_EQ(VELK_BB_RegWrite_Ex_r(0, 1000, &write, &written), VELK_SUCCESS);
  const RegRead_Req read{0x80000010};
  RegRead_Cnf value{};
  EXPECT_EQ(VELK_BB_RegRead_Ex(1000, &read, &value), VELK_SUCCESS);
  EXPECT_EQ(value.value, 0x1234);
}

}  // namespace
