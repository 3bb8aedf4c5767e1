#include <string>

#include "ApVELK/WiFi/wifi.h"
#include "System/file.h"
#include "System/text.h"
#include "sp_velk/device.h"
#include "sp_velk/wifi_chip.h"

VELK_RESULT SP_VELK_BackupEFuseToFile_r(int handle, unsigned ms_timeout, const char* prefix) {
  return WifiCall(handle, __func__, prefix != nullptr, [&](const CVELKFunLogSentry& call) {
    std::uint8_t chip_id[17];  // ends with a zero
    if (const VELK_RESULT result = SP_VELK_GetChipID_r(handle, ms_timeout, chip_id)) return result;
    std::string path = prefix;
    for (const std::uint8_t* byte = chip_id; *byte != 0; ++byte) path += sys::Format("%02x", *byte);
    if (sys::ReplaceFile(path + ".txt", "#*#*")) return VELK_SUCCESS;
    call.trace().Info().Print("Creat flie fail");
    return VELK_FAILED;
  });
}
