// The GSM radio of the simulated phone.
#pragma once

#include "messages/modem/codes/rf_gsm.h"
#include "messages/modem/rf_gsm.h"
#include "simulator/phone/struct_call.h"

namespace simulator {

using GsmCall = StructCall<modem::FT_RF_TEST_REQ, modem::FT_RF_TEST_CNF>;

// Each is false for a command that isn't its own.
bool AnswerGsmTables(GsmCall& call);
bool AnswerGsmLists(GsmCall& call);

}  // namespace simulator
