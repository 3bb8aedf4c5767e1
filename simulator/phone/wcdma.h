// The WCDMA radio of the simulated phone.
#pragma once

#include "messages/modem/codes/rf_wcdma.h"
#include "messages/modem/rf_wcdma.h"
#include "simulator/phone/struct_call.h"

namespace simulator {

using WcdmaCall = StructCall<modem::FT_URF_TEST_REQ, modem::FT_URF_TEST_CNF>;

// Each is false for a command that isn't its own.
bool AnswerWcdmaTables(WcdmaCall& call);
bool AnswerWcdmaLists(WcdmaCall& call);

}  // namespace simulator
