// The three kinds of place in which a CDMA2000 modem keeps data. All of these are steps of a call.
#pragma once

#include "ModemVELK/C2kAgent/agent_call.h"

namespace c2k {

C2kCall& ReadSegment(AgentCall& call, std::uint16_t segment, Room data);
C2kCall& WriteSegment(AgentCall& call, std::uint16_t segment, Bytes data);

// In chunks. VELK_INVALID_ARGUMENTS for an id or a size beyond 16 bits.
struct RecordId {
  std::uint32_t lid;
  std::uint16_t rid;
};
C2kCall& ReadRecord(AgentCall& call, RecordId id, Room data);
C2kCall& WriteRecord(AgentCall& call, RecordId id, Bytes data);

C2kCall& ReadIdentity(AgentCall& call, C2K_DB_IDENTITY* identity);
C2kCall& WriteIdentity(AgentCall& call, const C2K_DB_IDENTITY& identity);
// No step: the number that stands in "target.ini", perhaps with a note behind it. 0 for any other
// text, since a part of a word is no word.
std::uint32_t ParseMakersWord(const std::string& text);

}  // namespace c2k
