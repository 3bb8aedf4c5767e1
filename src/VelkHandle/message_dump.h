// The bytes of a message for the trace. Of one that holds keys or challenges, only its length.
#pragma once

#include <string>
#include <string_view>

#include "VelkHandle/processor.h"

std::string MessageDump(const Processor& processor, unsigned id, std::string_view bytes,
                        bool is_secret = false);
