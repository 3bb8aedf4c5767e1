// An FM tuner with a few stations, which send their names by RDS.
#include "messages/ap/fm.h"

#include "messages/ap/codes/audio.h"
#include "simulator/smartphone/behaviour.h"

namespace simulator {
namespace {

using Req = ap::AP_FT_FM_REQ;
using Cnf = ap::AP_FT_FM_CNF;

// In steps of 0.1 MHz: from 87.5 to 108.0.
constexpr std::int16_t kLowest = 875, kHighest = 1080;

// Only a view, so the record must live until the bytes are copied. A temporary does so to the end
// of its statement.
template <class Record>
std::string_view Bytes(const Record& record) {
  return {reinterpret_cast<const char*>(&record), sizeof record};
}

// The first station behind `from`, up to `to`.
FM_ValidFreq Search(FmTuner& tuner, int from, int to, int step) {
  // A range that runs against the step would never reach its end. From here on the start itself
  // isn't tried but the end is: from 875 to 900 finds a station at 900. Only a find retunes the
  // tuner; otherwise the result is all zero.
  if ((to - from) * step < 0) return {0, -1};
  for (int frequency = from; frequency != to;) {
    if (tuner.stations.contains(frequency += step)) return {1, tuner.frequency = frequency};
  }
  return {};
}

void Tuner(Phone& phone, const Req& request, Cnf& answer) {
  constexpr std::int32_t kNoise = -110;
  FmTuner& tuner = phone.ap.fm;
  const auto& cmd = request.cmd;
  switch (request.type) {
    case ap::AP_FT_FM_OP_READ_CHIP_ID:
      answer.result.m_rChipId = {0x80};
      return;
    case ap::AP_FT_FM_OP_SET_FREQ:
      tuner.frequency = cmd.m_rCurFreq.m_i2CurFreq;
      return;
    case ap::AP_FT_FM_OP_GET_SIGNAL_VAL: {
      // Asks about the given frequency without tuning to it.
      const auto station = tuner.stations.find(cmd.m_rCurFreq.m_i2CurFreq);
      answer.result.m_rSignalValue = {station != tuner.stations.end() ? station->second.level
                                                                      : kNoise};
      return;
    }
    case ap::AP_FT_FM_OP_SEARCH_NEXT_STAT:
    case ap::AP_FT_FM_OP_SEARCH_PREV_STAT:
      answer.result.m_rValidFreq =
          Search(tuner, cmd.m_rFreqRange.m_i2StartFreq, cmd.m_rFreqRange.m_i2StopFreq,
                 request.type == ap::AP_FT_FM_OP_SEARCH_NEXT_STAT ? 1 : -1);
      return;
    case ap::AP_FT_FM_OP_HWSEEK: {
      const bool is_up = cmd.m_rHWSeek.m_ucDirection != 0;
      // Only the frequency is told, so a failure shows as 0, or as -1 when the start lies beyond
      // the band's end: upwards, 1080 gives 0 and 1090 gives -1.
      answer.result.m_rHWSeek = {
          Search(tuner, cmd.m_rHWSeek.m_i2StartFreq, is_up ? kHighest : kLowest, is_up ? 1 : -1)
              .m_i2ValidFreq};
      return;
    }
    case ap::AP_FT_FM_OP_READ_ANY_BYTE:
      answer.result.m_rReadByte = {tuner.registers[cmd.m_rReadAddr.m_ucAddr]};
      return;
    case ap::AP_FT_FM_OP_WRITE_ANY_BYTE:
      tuner.registers[cmd.m_rWriteByte.m_ucAddr] = cmd.m_rWriteByte.m_u2WriteByte;
      return;
  }
}

// A bit for each frequency, from the lowest on.
void Scan(Phone& phone, const Message&, Message* answer) {
  FM_AutoScan_CNF_T scan{};
  for (int bit = 0; bit <= kHighest - kLowest; ++bit) {
    // A station at 1000 is bit 125, and so bit 13 of word 7. The last bit, 205, needs a word 12.
    scan.m_u2Bitmap[bit / 16] |= phone.ap.fm.stations.contains(kLowest + bit) << bit % 16;
  }
  answer->SetPayload(Bytes(scan));
}

// The name comes only when RDS is switched on while the tuner stands on a station; otherwise the
// request is just confirmed. So tune or search first.
void Rds(Phone& phone, const Message& request, Message* answer) {
  constexpr std::uint32_t kName = 8;
  const auto station = phone.ap.fm.stations.find(phone.ap.fm.frequency);
  if (!request.As<Req>().cmd.m_rSetRDS.m_ucRDSOn || station == phone.ap.fm.stations.end()) return;
  ap::FM_RDS_CNF_T event{kName, {}};
  auto& text = event.m_rRDS.m_rRDSInfo.m_buffer;
  // A longer name is cut; behind a shorter one the zeros stay.
  station->second.name.copy(reinterpret_cast<char*>(text), sizeof text);
  // The event goes into a copy, so that the answer itself stays a plain confirmation before it.
  phone.further_answers.emplace_back(*answer).SetPayload(Bytes(event));
}

template <class Statistics>
void NothingCounted(Phone&, const Message&, Message* answer) {
  answer->SetPayload(Bytes(Statistics{}));
}

// The last entry takes the operations that the others leave. In front, it would take theirs as
// well, and Scan or Rds would never be called.
constexpr ApBehaviour kBehaviours[] = {
    {ap_id::AP_FT_FM_REQ, ap::AP_FT_FM_OP_FM_AUTOSCAN, Scan},
    {ap_id::AP_FT_FM_REQ, ap::AP_FT_FM_OP_SET_RDS, Rds},
    {ap_id::AP_FT_FM_REQ, ap::AP_FT_FM_OP_GET_GROUP_COUNTER, NothingCounted<FM_RDSGroupCounter>},
    {ap_id::AP_FT_FM_REQ, ap::AP_FT_FM_OP_GET_RDS_BLER, NothingCounted<std::uint16_t>},
    {ap_id::AP_FT_FM_REQ, {}, Structs<Tuner>},
};

}  // namespace

std::span<const ApBehaviour> ApFmBehaviours() { return kBehaviours; }

}  // namespace simulator
