#include "CommonUtility/msg_log.h"

#include <gtest/gtest.h>

#include <string>
#include <thread>

#include "System/file.h"
#include "support/scratch_folder.h"

namespace {

TEST(MsgLogEntry, NestsMembersByTheirPaths) {
  MsgLogEntry entry("T");
  entry.AddMember("a", 1);
  entry.AddMember(" hdr.x ", static_cast<signed char>('A'));
  entry.AddMember("b", static_cast<unsigned char>(200));
  entry.AddMember("hdr.list[0]", std::int16_t{-1});
  entry.AddMember("hdr.list[1]", ~std::uint64_t{0});
  entry.AddMember("odd..name.", "text");
  entry.AddMember("", static_cast<const char*>(nullptr));
  EXPECT_EQ(entry.ToString(1), R"(  T:{
    a:1, 
    hdr:{
      x:65, 
      list:{
        [0]:-1, [1]:18446744073709551615
      }
    },
    b:200, 
    odd:{
      :{
        name:text
      }
    },
    :
  })");
  EXPECT_EQ(entry.ToString(2), "");
}

TEST(MsgLogEntry, WritesFifteenFieldsALine) {
  MsgLogEntry entry("T");
  for (int i = 1; i <= 16; ++i) entry.AddField("f", i);
  EXPECT_EQ(entry.ToString(1),
            "  T:{\n    f:1, f:2, f:3, f:4, f:5, f:6, f:7, f:8, f:9, f:10, f:11, f:12, f:13, "
            "f:14, f:15, \n    f:16\n  }");
}

TEST(MsgLogEntry, WritesOneFieldALineInTheCompactStyle) {
  MsgLogEntry entry("T");
  entry.AddField("a", 1);
  entry.AddStructField("hdr").AddField("x", 5u);
  EXPECT_EQ(entry.ToString(0), "  T\n  {\n    a = 1\n    hdr\n    {\n      x = 5\n    }\n  }");
}

class MsgLog : public testing::Test {
 protected:
  void SetUp() override {
    const auto configuration = logger_->GetConfiguration();
    configuration->SetPattern("%msg(%file:%line)");
    configuration->SetLevel(TLogger::kInfo);
    configuration->SetFilePath((folder_ / "log").c_str());
    logger_->ApplyConfiguration(*configuration);
    logger_->SetEnabled(true);
  }

  static void Record(MsgLogKind kind, int handle, const char* structure, const char* path,
                     const char* value) {
    if (MsgLogEntry* entry = MsgLogFindOrAddEntry(kind, handle, structure))
      entry->AddMember(path, value);
  }

  std::string Written() const { return sys::ReadWholeFile(folder_ / "log").value_or("no file"); }

  ScratchFolder folder_;
  TLogger::ILogger* logger_ = TLogger::GetLogger("message log", true, true);
};

TEST_F(MsgLog, WritesOneBlockForAScope) {
  {
    CMsgLogSentry request(kMsgLogRequest, 31, logger_, "/src/a.cpp", "Send", 7);
    Record(kMsgLogRequest, 31, "T", "a", "100%s");
    Record(kMsgLogRequest, 31, "U", "b", "2");
    Record(kMsgLogRequest, 31, "T", "c", "3");
    Record(kMsgLogRequest, 30, "T", "of another handle", "");
    Record(kMsgLogConfirm, 31, "T", "of another kind", "");
    request.MsgLogWriteEntries("/src/b.cpp", "Send", 8);
    EXPECT_EQ(Written(), R"(<31> Send command :
  T:{
    a:100%s, c:3
  }
  U:{
    b:2
  }
(b.cpp:8)
)");
  }
  EXPECT_EQ(Written().find("a.cpp"), std::string::npos);  // nothing was left for the scope's end
}

TEST_F(MsgLog, KeepsScopesApart) {
  {
    CMsgLogSentry outer(kMsgLogConfirm, 0, logger_, "/a.cpp", "", 1);
    Record(kMsgLogConfirm, 0, "T", "outer", "1");
    std::thread([&] {
      CMsgLogSentry other(kMsgLogConfirm, 0, logger_, nullptr, nullptr, 2);
      Record(kMsgLogConfirm, 0, "T", "thread", "2");
    }).join();
    {
      CMsgLogSentry inner(kMsgLogConfirm, 0, logger_, "/a.cpp", "", 3);
      Record(kMsgLogConfirm, 0, "T", "inner", "3");
    }
  }
  EXPECT_EQ(Written(),
            "<0> Receive message :\n  T:{\n    thread:2\n  }\n(:2)\n"
            "<0> Receive message :\n  T:{\n    inner:3\n  }\n(a.cpp:3)\n"
            "<0> Receive message :\n  T:{\n    outer:1\n  }\n(a.cpp:1)\n");
}

TEST_F(MsgLog, CollectsNothingThatNobodyTakes) {
  EXPECT_EQ(MsgLogFindOrAddEntry(kMsgLogRequest, 0, "T"), nullptr);
  const CMsgLogSentry without_logger(kMsgLogRequest, 0, nullptr, "", "", 1);
  EXPECT_EQ(MsgLogFindOrAddEntry(kMsgLogRequest, 0, "T"), nullptr);
  logger_->SetEnabled(false);
  const CMsgLogSentry disabled(kMsgLogRequest, 1, logger_, "", "", 1);
  EXPECT_EQ(MsgLogFindOrAddEntry(kMsgLogRequest, 1, "T"), nullptr);
}

}  // namespace
