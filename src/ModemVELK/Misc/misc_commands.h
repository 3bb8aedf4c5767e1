// The miscellaneous commands that are a part of other calls. Each takes the scope of that call, and
// heeds its cancel. As the exported ones, they copy what the target answers before they judge it.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "VelkHandle/fun_log_sentry.h"
#include "VelkHandle/message.h"
#include "messages/modem/codes/message_ids.h"
#include "messages/modem/codes/misc.h"
#include "velk/misc.h"

constexpr Message MiscCommand(MiscOperation operation) {
  return {modem_id::FT_MISC_REQ, modem_id::FT_MISC_CNF, operation};
}

// --- identity.cpp

// An IMEI record as the target holds it.
struct VELK_MISC_IMEI_DATA_T {
  std::uint8_t buf[20];  // eight bytes of digits, the first in a low half; the SVN; further bytes
  std::uint8_t buf_len;
};

VELK_RESULT GetIMEIRecNum(const CVELKFunLogSentry& call, unsigned ms_timeout, std::uint16_t* count);
VELK_RESULT VELK_GetIMEIValue_r(const CVELKFunLogSentry& call, unsigned ms_timeout,
                                VELK_MISC_IMEI_DATA_T* imei, std::uint16_t record_index);
// `status` learns that of the answer, if there is one.
VELK_RESULT SetIMEIValue(const CVELKFunLogSentry& call, unsigned ms_timeout,
                         const VELK_MISC_IMEI_SET_REQ_T* req, std::uint16_t* written_index,
                         std::uint32_t* status);
VELK_RESULT SetWifiMacAddr(const CVELKFunLogSentry& call, unsigned ms_timeout,
                           const std::uint8_t* mac, std::uint32_t* status);

// --- queries.cpp

VELK_RESULT QueryNVRAMFolderAmount(const CVELKFunLogSentry& call, unsigned ms_timeout,
                                   std::uint8_t* amount);
VELK_RESULT GetMmiCacheEnumIndex(const CVELKFunLogSentry& call, unsigned ms_timeout,
                                 unsigned enum_value, std::uint16_t* index);

// --- calibration_files.cpp

// The kinds of NVRAM files. Targets may tell others, which are ordinary too.
inline constexpr std::uint8_t kOrdinaryFile = 0, kImeiFile = 1, kSmlFile = 2;

// A file that the target counts among its calibration data.
struct CalibrationFileRecord {
  std::string prefix;   // up to four characters of its name
  std::string version;  // up to three
  std::uint16_t lid_number;
  std::uint8_t type;
};

// In the target's order. The time-out counts anew for each of its answers.
VELK_RESULT VELK_FindCalibrFileInfo_Start_r(const CVELKFunLogSentry& call, unsigned ms_timeout,
                                            std::vector<CalibrationFileRecord>* records);
// The paths of the NVRAM folders, with "?" between them.
VELK_RESULT VELK_QueryNVRAMFolder_r(const CVELKFunLogSentry& call, unsigned ms_timeout,
                                    std::string* folders);
// How far the target got in checking the attributes of its records.
struct VELK_MISC_NVRAM_VERIFY_T {
  std::uint16_t m_stop_enum_value;
  std::uint16_t m_total_lid_num;
};
VELK_RESULT VELK_VerifyNVRAMAttrSettingComplete_r(const CVELKFunLogSentry& call,
                                                  unsigned ms_timeout, bool check_imei,
                                                  VELK_MISC_NVRAM_VERIFY_T* report);
// Whether a file on the target is the right SML file for it.
VELK_RESULT VELK_VerifyTempSMLFile_r(const CVELKFunLogSentry& call, unsigned ms_timeout,
                                     std::string_view path, bool* is_ok);
// The restriction keeps the host from the IMEI and SML files. Switching it on is a clean-up, which
// is sent after a cancel too.
VELK_RESULT VELK_DisablePathRestriction_r(const CVELKFunLogSentry& call, unsigned ms_timeout);
VELK_RESULT VELK_EnablePathRestriction_r(const CVELKFunLogSentry& call, unsigned ms_timeout);

// --- extended.cpp

VELK_RESULT BackupCalibrationToStorage(const CVELKFunLogSentry& call, unsigned ms_timeout,
                                       std::uint32_t sds_mode, std::uint32_t* sds_status);
