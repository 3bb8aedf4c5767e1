#include "burnkit/status.h"

#include <gtest/gtest.h>

#include "burnkit/enums.h"

namespace {

TEST(StatusTest, NamesEveryCodeAndNothingElse) {
  const std::pair<uint32_t, const char*> kCases[] = {
      {0, "S_DONE"},
      {1000, "S_STOP"},
      {1042, "S_TIMEOUT"},
      {1043, "??"},
      {2048, "S_BROM_EFUSE_UNKNOW_EXCEPTION_WITHOUT_EFUSE_VERIFY"},
      {3185, "S_DA_EXCEED_MAX_PARTITION_COUNT"},
      {4059, "S_BK_GET_MODEM_FAIL"},
      {5079, "S_DL_SCAT_VERSION_UNSUPPORTED"},
      {5080, "??"},
      {5081, "S_DL_RSC_FILE_NOT_FOUND"},
      {6128, "S_SECURITY_AC_REGION_NOT_FOUND_IN_SECROIMG"},
      {10007, "S_PL_WRITE_TIMEOUT"},
      {0xC0010001, "STATUS_ERR"},
      {0xC0020039, "STATUS_SEC_INVALID_ADDRESS"},
      {0xC002003A, "??"},
      {0xC0040210, "STATUS_EFUSE_RSA_ERROR"},
      {0x40060001, "STATUS_BROM_CONNECT_NOT_PL"},
      {0xFFFFFFFF, "??"},
  };
  for (const auto& [status, name] : kCases) {
    EXPECT_STREQ(StatusToString(static_cast<STATUS_E>(status)), name) << status;
  }
}

TEST(StatusTest, NamesExternalClocks) {
  EXPECT_STREQ(ExtClockToName(0), "??");
  EXPECT_STREQ(ExtClockToName(EXT_52M), "EXT_52M");
  EXPECT_STREQ(ExtClockToName(5), "??");
  EXPECT_STREQ(ExtClockToName(254), "AUTO_DETECT_EXT_CLOCK");
}

}  // namespace
