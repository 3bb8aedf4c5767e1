// What the utility commands have in common.
#pragma once

#include "ApVELK/workflow.h"
#include "messages/ap/codes/system.h"
#include "messages/modem/codes/utility.h"
#include "sp_velk/utility.h"

constexpr Message ApUtilityCommand(std::uint32_t operation, const char* leaf = nullptr) {
  return ApCommand(ap_id::FT_UTILITY_COMMAND_REQ, ap_id::FT_UTILITY_COMMAND_CNF, operation, leaf);
}

// For ExpectSet, where the phone's driver has a word of its own.
inline constexpr char kDriverFailed[] = "the driver's result is 0!";
