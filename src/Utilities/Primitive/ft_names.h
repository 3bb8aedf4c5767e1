// The names that messages and their operation codes have in traces. A message's struct in the
// message database has the same name. They are those of the enumerators in messages/*/codes/.
#pragma once

// "N/A" for an id that is not in use. Beyond the last id, "PRIMITIVE_TYPE_ERROR" for the modem and
// null for the application processor.
const char* GetFtMessageIdName(unsigned id);
const char* GetApMessageIdName(unsigned id);

// "NO_TYPE" where there is no name. Null for the families that the trace leaves out.
const char* GetModemFtOpTypeName(unsigned message_id, unsigned operation);
const char* GetFtOpTypeName(unsigned ap_message_id, unsigned operation);

// Of the commands of the TD-SCDMA radio, which travel after FT_AUX_REQ.
const char* GetFtaCommandName(unsigned code);
