// The names that messages and their operation codes have in traces. A modem message's struct in the
// message database has the same name.
#pragma once

// "PRIMITIVE_TYPE_ERROR" for an unknown message.
const char* GetFtMessageIdName(unsigned id);

// "NO_TYPE" where there is no name. Null for the families that the trace leaves out.
const char* GetModemFtOpTypeName(unsigned message_id, unsigned operation);
const char* GetFtOpTypeName(unsigned ap_message_id, unsigned operation);
