#include "VelkHandle/handle_table.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "VelkHandle/fun_log_sentry.h"
#include "VelkHandle/unexported.h"

namespace {

TEST(HandleTableTest, GivesOutEachHandleOnce) {
  MHA& table = MHA::Instance();
  int index = -2;
  for (int expected = 0; expected < MHA::kHandles; ++expected) {
    ASSERT_EQ(table.GetAvailableHandle(&index, DATA_LIBRARY_MODE_CONTAINER), MHA::kDone);
    EXPECT_EQ(index, expected);
  }
  EXPECT_EQ(table.GetAvailableHandle(&index, DATA_LIBRARY_MODE_CONTAINER), MHA::kNoHandle);
  EXPECT_EQ(index, 31);
  EXPECT_EQ(table.OccupyHandleByIndex(5, false), MHA::kOccupied);
  EXPECT_EQ(table.OccupyHandleByIndex(32, true), MHA::kNoHandle);
  EXPECT_FALSE(table.IsValidHandle(32));
  EXPECT_FALSE(table.IsValidHandle(-1));

  for (const int released : {31, 7, 9}) {
    index = released;
    EXPECT_EQ(table.ReleaseHandle(&index), MHA::kDone);
    EXPECT_EQ(index, -1);
    EXPECT_FALSE(table.IsValidHandle(released));
  }
  EXPECT_EQ(table.ReleaseHandle(&index), MHA::kNoHandle);
  EXPECT_EQ(table.GetAvailableHandle(&index, DATA_LIBRARY_MODE_XML), MHA::kDone);
  EXPECT_EQ(index, 7);
  for (int used = 0; used < MHA::kHandles; ++used) table.ReleaseHandle(&(index = used));
}

TEST(HandleTableTest, LeavesNothingToTheNextOwner) {
  MHA& table = MHA::Instance();
  ASSERT_EQ(table.OccupyHandleByIndex(5, false), MHA::kDone);
  VELK_HANDLE& handle = table.GetHandle(5);
  handle.SetCallbacks({.confirm_error = [](VELK_CNF_ERR_CODE) {}});
  handle.link().SetCurrentCommBaudrate(921600);
  handle.link().databases().SetActiveMdIndex(2);
  handle.timer().Start();
  const auto pending = std::make_shared<PendingConfirm>();
  const std::int16_t token = handle.confirms().NewToken();
  handle.confirms().InstallCb(token, {3}, pending, handle.confirms().cancel_mark());

  ASSERT_EQ(table.OccupyHandleByIndex(5, true), MHA::kDone);
  EXPECT_EQ(handle.callbacks().confirm_error, nullptr);
  EXPECT_EQ(handle.link().GetCurrentCommBaudrate(), 115200u);
  EXPECT_EQ(handle.link().databases().GetActiveMdIndex(), 0u);
  EXPECT_FALSE(handle.timer().running());
  EXPECT_EQ(handle.confirms().Get_cb({3}, token), nullptr);
  Confirm confirm;
  EXPECT_EQ(pending->Wait(1000, &confirm), PendingConfirm::Result::kCanceled);
  int index = 5;
  table.ReleaseHandle(&index);
}

// Threads of a program may still call while it exits.
TEST(HandleTableTest, KeepsItsDatabasesForTheCallsUnderWay) {
  VELK_HANDLE& handle = MHA::Instance().GetHandle(3);
  ASSERT_EQ(handle.link().databases().Initialize(DATA_LIBRARY_MODE_CONTAINER), 0);
  {
    const CVELKFunLogSentry call(3, __func__, CVELKFunLogSentry::kAnySlot);
    handle.ForgetDatabases();
    EXPECT_NE(handle.link().databases().GetPrimitive(), nullptr);
  }
  handle.ForgetDatabases();
  EXPECT_EQ(handle.link().databases().GetPrimitive(), nullptr);
}

TEST(HandleTableTest, KeepsThePlaceForDumpsFromBeforeAHandleIsTakenUntilItIsReleased) {
  MHA& table = MHA::Instance();
  ModeTrace& trace = table.GetHandle(0).link().mode_trace();
  trace.SetVelkModeTraceDumpPath("/early");
  for (const char* folder : {"/early/", "/connect/"}) {
    int index = -1;
    ASSERT_EQ(table.OccupyHandle(&index), MHA::kDone);
    ASSERT_TRUE(trace.ConfigureVelkModeTrace({ModeTraceParameters::kDump, 0, "/connect"}, true, 1));
    EXPECT_THAT(trace.dump_file(), testing::StartsWith(folder));
    EXPECT_THAT(trace.dump_file(), testing::EndsWith("MD2.muxraw"));
    table.ReleaseHandle(&index);
  }
}

TEST(HandleTableTest, LoadsTheDatabaseOfTheApplicationProcessorInBothForms) {
  MHA& table = MHA::Instance();
  for (const DATA_LIBRARY_MODE mode : {DATA_LIBRARY_MODE_XML, DATA_LIBRARY_MODE_CONTAINER}) {
    int index = -1;
    ASSERT_EQ(table.GetAvailableHandle(&index, mode), MHA::kDone);
    const auto addresses = GetApAddresses(table.GetHandle(index));
    EXPECT_EQ(addresses.source, 3);
    EXPECT_EQ(addresses.service, 200);
    table.ReleaseHandle(&index);
  }
}

}  // namespace
