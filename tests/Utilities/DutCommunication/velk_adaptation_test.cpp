#include "Utilities/DutCommunication/velk_adaptation.h"

#include <gtest/gtest.h>

#include <chrono>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <string>

#include "System/file.h"
#include "simulator/frames/framing.h"
#include "support/bytes.h"
#include "support/pty_peer.h"
#include "support/scratch_folder.h"

namespace {

using simulator::MakeFrame;
using simulator::Packet;

class Inbox : public FrameReceiver {
 public:
  void Internal_psCB(const PrimitiveMessage& message) override {
    Add(std::string(message.local) + '+' + std::string(message.peer));
  }
  void Internal_sysCB(const std::string& text) override { Add("trace " + text); }

  void Add(std::string text) {
    const std::lock_guard guard(lock_);
    texts_.push_back(std::move(text));
    changed_.notify_all();
  }
  std::string Next() {
    std::unique_lock lock(lock_);
    if (!changed_.wait_for(lock, std::chrono::seconds(20), [this] { return !texts_.empty(); })) {
      return "nothing";
    }
    const std::string text = texts_.front();
    texts_.pop_front();
    return text;
  }

 private:
  std::mutex lock_;
  std::condition_variable changed_;
  std::deque<std::string> texts_;
};

Packet Make(Packet::Content content, std::string local, std::string peer = {}) {
  Packet packet;
  packet.content = content;
  packet.local = std::move(local);
  packet.peer = std::move(peer);
  return packet;
}

std::string InTunnel(std::string bytes, unsigned modem = 0, bool compressed = false) {
  Packet packet = Make(Packet::kTunnel, std::move(bytes));
  packet.tunnel = simulator::Tunnel{modem, compressed};
  return MakeFrame(packet);
}

class LinkTest : public testing::Test {
 protected:
  void SetUp() override { ASSERT_EQ(link_.databases().Initialize(DATA_LIBRARY_MODE_XML), 0); }

  CVelkAdaptationConnectParam To(VELK_MODEM_SRV protocol, VELK_MODEM_CH channel) const {
    CVelkAdaptationConnectParam parameters;
    parameters.port_name = peer_.Device();
    parameters.protocol = protocol;
    parameters.channel_type = channel;
    return parameters;
  }
  bool WasSent(const std::string& bytes) { return peer_.ReceiveUntil(bytes).ends_with(bytes); }

  const ScratchFolder folder_;
  PtyPeer peer_;
  Inbox modem_, ap_;
  CVelkAdaptation link_{{}, &modem_, &ap_};
};

TEST_F(LinkTest, IsUpOnlyAfterAConnectThatWorked) {
  const struct {
    int protocol, channel;
    bool port_exists;
    int result;
    bool modem, tunnel;
  } kCases[] = {
      {1, 1, false, -1, false, false}, {2, 1, false, -1, false, false},
      {4, 1, false, -1, false, false}, {2, 2, false, -2, false, false},
      {3, 1, true, -3, false, false},  {9, 2, true, -3, false, false},
      {1, 1, true, 0, true, false},    {2, 3, true, 0, true, true},
      {3, 2, true, 0, true, true},     {0, 2, true, 0, false, true},
  };
  for (const auto& c : kCases) {
    SCOPED_TRACE(&c - kCases);
    auto parameters =
        To(static_cast<VELK_MODEM_SRV>(c.protocol), static_cast<VELK_MODEM_CH>(c.channel));
    if (!c.port_exists) parameters.port_name = folder_ / "none";
    EXPECT_EQ(link_.Connect(parameters), c.result);
    EXPECT_EQ(link_.IsMdFrameCommConnected(), c.modem);
    EXPECT_EQ(link_.IsTunnelConnected(), c.tunnel);
    EXPECT_EQ(link_.SendApVelkMessage({"ap", {}}), c.tunnel ? 0 : -1);
    if (c.result == 0) link_.Disconnect();
    EXPECT_EQ(link_.SendVelkMessage({"modem", {}}), -1);
  }
}

TEST_F(LinkTest, ReceivesConfirmsAndTracesInEachProtocol) {
  for (const auto& [protocol, framing] : {std::pair(VELK_MODEM_SRV_TST, simulator::Protocol::kTst),
                                          {VELK_MODEM_SRV_DHL, simulator::Protocol::kDhl},
                                          {VELK_MODEM_SRV_MIPC, simulator::Protocol::kMipc}}) {
    SCOPED_TRACE(protocol);
    ASSERT_EQ(link_.Connect(To(protocol, VELK_MODEM_CH_NATIVE)), 0);
    EXPECT_EQ(link_.GetReadBytes(), 0u);
    for (Packet packet : {Make(Packet::kTrace, "ready"), Make(Packet::kModem, "\xA5Z", "peer")}) {
      packet.protocol = framing;
      peer_.Send(MakeFrame(packet));
    }
    EXPECT_EQ(modem_.Next(), "trace ready");
    EXPECT_EQ(modem_.Next(), "\xA5Z+peer");
    EXPECT_GT(link_.GetReadBytes(), 0u);
  }
}

TEST_F(LinkTest, GivesEachModemItsChannel) {
  ASSERT_EQ(link_.Connect(To(VELK_MODEM_SRV_TST, VELK_MODEM_CH_NATIVE)), 0);
  for (const auto& [modem, channel] : {std::pair(0, "64"), {1, "A0"}, {8, "A7"}}) {
    link_.databases().SetActiveMdIndex(modem);
    EXPECT_EQ(link_.SendVelkMessage({"x", {}}), 0);
    EXPECT_TRUE(WasSent(Bytes("55 00 0B") + Bytes(channel))) << modem;
  }
}

TEST_F(LinkTest, CompressesFromFiftyBytesOn) {
  ASSERT_EQ(link_.Connect(To(VELK_MODEM_SRV{}, VELK_MODEM_CH_TUNNEL)), 0);
  link_.SetCompressionEnabled(true);
  EXPECT_EQ(link_.TxViaVirtualChannel(2, std::string(49, 'x')), 0);
  EXPECT_TRUE(WasSent(Bytes("55 00 31 D2") + std::string(49, 'x')));
  EXPECT_EQ(link_.TxViaVirtualChannel(2, std::string(50, 'x')), 0);
  EXPECT_TRUE(WasSent(Bytes("F2 32")));  // what is compressed begins with its length
}

TEST_F(LinkTest, SortsWhatATunnelBrings) {
  ASSERT_EQ(link_.Connect(To(VELK_MODEM_SRV_TST, VELK_MODEM_CH_TUNNEL)), 0);
  Inbox third;
  link_.virtual_channels().SetReceiver(3, [&](auto data) { third.Add(std::string(data)); });
  EXPECT_EQ(link_.SendVelkMessage({"the last request is the modem's", {}}), 0);
  peer_.Send(MakeFrame(Make(Packet::kAp, "ap", "!")) + MakeFrame(Make(Packet::kTrace, "of ap")) +
             InTunnel(MakeFrame(Make(Packet::kModem, "modem"))) + InTunnel("for nobody", 5) +
             InTunnel(Bytes("FF FF FF FF 0F 00 41"), 3, true) +  // claims 4 GiB
             InTunnel(Bytes("05 00 41"), 3, true) +              // holds less than it says
             InTunnel(Bytes("02 04 41 42"), 3, true));
  EXPECT_EQ(ap_.Next(), "ap+!");
  EXPECT_EQ(ap_.Next(), "trace of ap");
  EXPECT_EQ(modem_.Next(), "modem+");
  EXPECT_EQ(third.Next(), "AB");
  link_.Disconnect();
}

TEST_F(LinkTest, DropsWhatTheApSaysWhenNobodyListens) {
  CVelkAdaptation link({}, &modem_, nullptr);
  ASSERT_EQ(link.databases().Initialize(DATA_LIBRARY_MODE_XML), 0);
  ASSERT_EQ(link.Connect(To(VELK_MODEM_SRV_TST, VELK_MODEM_CH_TUNNEL)), 0);
  peer_.Send(MakeFrame(Make(Packet::kAp, "ap")) + MakeFrame(Make(Packet::kTrace, "of ap")) +
             InTunnel(MakeFrame(Make(Packet::kModem, "modem"))));
  EXPECT_EQ(modem_.Next(), "modem+");
}

TEST_F(LinkTest, SwitchesModemsInATunnelThatStaysOpen) {
  auto parameters = To(VELK_MODEM_SRV_TST, VELK_MODEM_CH_TUNNEL);
  ASSERT_EQ(link_.Connect(parameters), 0);
  link_.databases().SetActiveMdIndex(1);
  parameters.port_monitor_folder = folder_.path();
  ASSERT_EQ(link_.Connect(parameters), 0);
  const std::string frame = MakeFrame(Make(Packet::kModem, "second"));
  peer_.Send(InTunnel(frame.substr(0, 9), 1) + InTunnel(MakeFrame(Make(Packet::kModem, "first"))) +
             InTunnel(frame.substr(9), 1));
  EXPECT_EQ(modem_.Next(), "second+");

  link_.Disconnect();
  const auto files = sys::ListFolder(folder_.path());
  ASSERT_EQ(files.size(), 1u);
  EXPECT_NE(sys::ReadWholeFile(folder_ / files[0].name)->find("[IN]"), std::string::npos);
}

TEST_F(LinkTest, DumpsWhereItWasToldBeforeTheConnect) {
  auto parameters = To(VELK_MODEM_SRV_TST, VELK_MODEM_CH_NATIVE);
  parameters.mode_trace = {ModeTraceParameters::kDump, 0, folder_ / "missing"};
  EXPECT_EQ(link_.Connect(parameters), -1);
  link_.mode_trace().SetVelkModeTraceDumpPath(folder_.path());
  link_.mode_trace().SetVelkModeTraceDumpName("dump");
  ASSERT_TRUE(sys::ReplaceFile(folder_ / "dump", std::string(100, 'x')));
  ASSERT_EQ(link_.Connect(parameters), 0);
  const std::string header = Bytes("15 00 00 00 FF FF FF FF FF FF FF FF 00");
  EXPECT_EQ(sys::ReadWholeFile(folder_ / "dump"), header) << "nothing waits in a buffer";
  const std::string frame = MakeFrame(Make(Packet::kModem, "modem"));
  peer_.Send(frame);
  EXPECT_EQ(modem_.Next(), "modem+");
  link_.Disconnect();
  parameters.mode_trace.goes_on = true;
  ASSERT_EQ(link_.Connect(parameters), 0);
  EXPECT_EQ(sys::ReadWholeFile(folder_ / "dump"), header + frame);
}

TEST_F(LinkTest, GivesEachConnectionFilesOfItsOwn) {
  auto parameters = To(VELK_MODEM_SRV_TST, VELK_MODEM_CH_NATIVE);
  parameters.mode_trace = {ModeTraceParameters::kDump, 0, folder_.path()};
  parameters.port_monitor_folder = folder_.path();
  for (const std::size_t files : {2, 4, 6}) {  // within a second, as a row of phones would
    ASSERT_EQ(link_.Connect(parameters), 0);
    EXPECT_EQ(sys::ListFolder(folder_.path()).size(), files);
    link_.Disconnect();
  }
}

}  // namespace
