#include "CommonUtility/library_info.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "System/file.h"
#include "System/text.h"

namespace {

TEST(LibraryInfoTest, TellsOfTheFileThatIsLoaded) {
  EXPECT_THAT(GetDllVersionString(),
              testing::MatchesRegex("VELK_DLL_v[0-9]+\\.[0-9]+\\.[0-9][0-9]"));
  EXPECT_THAT(GetDllFileTimeString(), testing::StartsWith("20"));
  EXPECT_TRUE(sys::FileExists(sys::Narrow(GetDllFilePathW())));
}

}  // namespace
