// The records of the memory controller as text for the log.
#pragma once

#include <span>
#include <string>

#include "BurnkitLib/emi/bloader_info.h"
#include "burnkit/dram.h"

namespace burnkit {

// Two capital digits for each byte.
std::string BytesToHexString(std::span<const uint8_t> bytes);

// A line for each field. Empty for a version without a layout.
std::string EMISettingText(const EMI_SETTINGS& record, int version, int sub_version);
void DumpEMISetting(const EMI_SETTINGS& record, int version, int sub_version);

// Logs the outcome of a query, and gives its status back.
STATUS_E CheckToDumpEMISetting(STATUS_E status, const EMIBloaderInfo& info,
                               const DRAM_SETTING& setting);

}  // namespace burnkit
