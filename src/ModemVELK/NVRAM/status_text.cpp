#include "ModemVELK/NVRAM/status_text.h"

#include <algorithm>

namespace {

struct StatusText {
  std::uint8_t status;
  const char* text;
};
constexpr StatusText kTexts[] = {
    {1, "Operation fail"},
    {2, "Storage is broken, NVRAM is not avaliable,or Invalid parameter"},
    {3, "NVRAM status not ready"},
    {4, "LID is invalid"},
    {5, "User buffer size is less than the LID size"},
    {6, "Record index is invalid"},
    {7, "NVRAM detect file with empty content"},
    {8, "Error code for FS or storage driver error code"},
    {10, "NVRAM file checksum error or NVRAM data content is corrupted"},
    {11,
     "Global software lock status is locked and this logical data item's attribute is "
     "write-protected"},
    {12, "Wrtie LID with NVRAM_ATTR_RING attribute fail. Invalid ring index"},
    {13,
     "In Velk mode, we cannot access the data belongs to custom sensitve area. We cannot access "
     "OTP region before NVRAM status ready"},
    {15, "Checksum fail"},
    {16, "SDS backup/restore operation fail"},
    {18, "OTP not support"},
    {19, "Requsted address exceeds OTP range"},
    {20, "OTP write fail"},
    {22, "Data content is all 0xFF, not need to write"},
    {23, "Write out of OTP range"},
    {24, "Cannot write OTP region twice"},
    {25, "Backup partition status. Backup partition is not in init nor lock stage"},
    {26, "Backup partition status. Current backup partition is not sync with data in file system"},
    {27, "Data content is all 0xFF, not need to write"},
    {28, "Backup partition status. Current backup partition is not sync with data in file system"},
    {29, "NVRAM internal status"},
    {30, "SDS partition status. SDS partition already backup data"},
    {31, "SDS partition status. SDS partition is empty"},
    {32, "Unknown NVRAM Access Error(errCode)"},
    {33, "NVRAM Access Denied, SDS partition check fail"},
    {34, "NVRAM Access Denied, cannot access customer data from VELK."},
};

}  // namespace

void Internal_TranslateNVRAMErrCode(const HandleTrace& trace, std::uint8_t status) {
  const auto row = std::ranges::find(kTexts, status, &StatusText::status);
  if (row != std::end(kTexts)) trace.Error().Print("%s(): %d --> %s.", __func__, status, row->text);
}
