/*
 * Checks how status objects turn codes, items and details into text, including codes and items
 * they don't know.
 */
#include "CommonUtility/velk_status.h"

#include <gtest/gtest.h>

#include "CommonUtility/status_texts.h"

namespace {

TEST(VelkStatus, TellsCodeItemAndDetail) {
  // The item number supplies the description, and the detail goes in brackets behind the message
  // of the code.
  const CVelkErrorStatus full(3000, 50, 0, 1, "not found");
  EXPECT_EQ(full.description(), "General Calibration");
  EXPECT_EQ(full.FullText(), "Tool - Tool flow exception, please contact tool owner(not found)");
  EXPECT_EQ(CVelkErrorStatus(4003).FullText(), "DUT - Write calibration Data to DUT failed");
  EXPECT_EQ(CVelkErrorStatus(1234, "x").FullText(), "Undefined error.(x)");

  // Codes of the other kind.
  EXPECT_EQ(CVelkErrorStatus(4).code(), 999);
  // A code that belongs to the other class is replaced, by 999 for errors and by 0 for infos.
  EXPECT_EQ(CVelkErrorStatus(4).message(), "Undefined error.");
  EXPECT_EQ(CVelkInfoStatus(2000).code(), 0);
  EXPECT_EQ(CVelkInfoStatus(2000).message(), "Undefined info.");
}

TEST(VelkStatus, DescribesWhatHasAName) {
  const struct {
    int category, item, mode;
    const char* description;
  } cases[] = {{6, 52, 2, "LTE TPC Calibration List"},
               {12, 61, 6, ""},
               {0, 2, 0, " IMEI"},
               {11, 60, 5, "BT BIFT APT"},
               {-1, -1, 99, ""}};
  // A fresh status says "Undefined Item", while describing an unknown item leaves an empty text
  // instead.
  for (const auto& row : cases) {
    CVelkStatus status;
    EXPECT_EQ(status.description(), "Undefined Item");
    status.Describe(row.category, row.item, row.mode);
    EXPECT_EQ(status.description(), row.description);
  }
}

TEST(VelkStatus, BuildsDetails) {
  // 255 is shown as a dash; zeros and empty texts at the front are left out, but a zero behind
  // "Carkit" is printed.
  EXPECT_EQ(TestPointText(0, 0, "", "", 1, 255, 3), "Carkit:1/-/3");
  EXPECT_EQ(TestPointText(7, 3, "a", "b", 255, 0, 0),
            "Testcase:7, Band:3, TestPath:a, SyncPath:b, Carkit:-/0/0");
  EXPECT_EQ(CableLossRangeText(1842.5, 'A'),
            "Check XML if 1842.5MHz is out of range for carkitA in cable loss table.");
}

}  // namespace
