// How the trace shows the commands of the TD-SCDMA radio and their answers: field by field, as far
// as their blocks reach. Ask first whether anybody reads it.
#pragma once

#include <cstdint>
#include <string_view>

#include "CommonUtility/handle_trace.h"

void Internal_TranslateTDACMD(const HandleTrace& trace, std::uint8_t code, std::string_view param);
// `code` is that of the command which is answered.
void Internal_TranslateTDACNF(const HandleTrace& trace, std::uint8_t code, std::string_view result);
