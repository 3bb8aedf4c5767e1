// The one wait of all blocking calls.
#pragma once

#include <cstdint>

#include "CommonUtility/handle_trace.h"
#include "Utilities/DutCommunication/cb_map.h"
#include "velk/types.h"

// VELK_TIMEOUT or VELK_CANCELED when there is no confirm; the trace then tells it of `name`.
VELK_RESULT WaitConfirmMessage(const HandleTrace& trace, std::uint32_t timeout_ms,
                               std::int16_t token, const char* name, PendingConfirm& pending,
                               Confirm* confirm,
                               const HandleTrace::Here& here = HandleTrace::Here::current());
