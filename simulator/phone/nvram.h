// The NVRAM of the simulated phone.
#pragma once

#include "simulator/phone/phone.h"

namespace simulator {

// Gives both processors the records of their nvram.xml, filled with zeros.
void FillNvram(Phone& phone);

void UseLongNvramIds(Phone& phone);
// With the key that the database holds.
void UseNvramSecurity(Phone& phone);

// Null for a record that the modem doesn't have.
std::string* FindRecord(Phone& phone, const Phone::Record& record);

// --- What both processors do alike

using NvramRecords = decltype(Phone::nvram);

// Gives the record that a request names, and names it in the answer.
Phone::Record AboutTheSameRecord(const Message& request, Message* answer);
void ResetRecords(std::uint8_t category, std::uint32_t id, NvramRecords* records);
void TellDiskInfo(const NvramRecords& records, Message* answer);

}  // namespace simulator
