// A test that has handle 0 to itself.
#pragma once

#include <gtest/gtest.h>

#include "VelkHandle/handle_table.h"

class OccupiedHandle : public testing::Test {
 protected:
  void SetUp() override {
    ASSERT_EQ(MHA::Instance().OccupyHandleByIndex(0, false), MHA::kDone);
    handle_.link().callbacks().Open();
  }
  void TearDown() override {
    int index = 0;
    MHA::Instance().ReleaseHandle(&index);
  }

  VELK_HANDLE& handle_ = MHA::Instance().GetHandle(0);
};
