#include <gtest/gtest.h>

#include <future>
#include <string>

#include "VelkHandle/occupied_handle.h"
#include "support/bytes.h"

namespace {

class StructureTraceTest : public OccupiedHandle {
 protected:
  // The one line that the call writes.
  std::string Trace(const char* name, const std::string& bytes, bool expected) {
    std::promise<std::string> written;
    TLogger::ILogger& logger = *handle_.trace().logger();
    const int id = logger.AddListener(TLogger::kMessageLog,
                                      [&](int, const char* line) { written.set_value(line); });
    EXPECT_EQ(handle_.TraceStructure(name, std::as_bytes(std::span(bytes)), {}, true), expected);
    const std::string line = written.get_future().get();
    logger.RemoveListener(id);
    return line;
  }
};

TEST_F(StructureTraceTest, ShowsEveryMemberOfEachElement) {
  const std::string line = Trace("KAL_UINT32", Bytes("11 00 00 00  12 00 00 00  13 00"), true);
  EXPECT_NE(line.find("KAL_UINT32[0]"), std::string::npos) << line;
  EXPECT_NE(line.find("18"), std::string::npos) << line;
  EXPECT_EQ(line.find("KAL_UINT32[2]"), std::string::npos) << "it isn't whole";
}

TEST_F(StructureTraceTest, TellsThatItDoesntKnowTheStructure) {
  EXPECT_NE(Trace("no_such", "", false).find("Cannot find specified logging structure:no_such"),
            std::string::npos);
}

}  // namespace
