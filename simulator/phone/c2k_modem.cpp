/*
 * Plays a modem that talks in frames over a stream of bytes. Receive gathers the bytes, cuts out
 * whole frames, notes each request and passes it to Answer, which handles a few ids itself and
 * leaves the others to the storage and radio parts. What a request writes stays in the object, so
 * a later read finds it. Some answers build on earlier requests: the list mode uses the number of
 * powers set before, and hopping collects results until its last message has come. After Crash,
 * requests are still noted but get no answer.
 */
#include "simulator/phone/c2k_modem.h"

#include <algorithm>

#include "messages/c2k/agent.h"
#include "messages/c2k/nvram.h"
#include "simulator/phone/c2k_bytes.h"

namespace simulator {
namespace {

using namespace c2k;
using namespace std::string_view_literals;

constexpr std::string_view kSync = "\xFE\xDC\xBA\x98";
constexpr double kCellPower = -75, kDiversityLoss = 1.5;

// The length counts the id and the data, but neither the sync nor itself: 3 bytes of data give a
// length of 5 and a frame of 11 bytes. As it is a U16, the data may have at most 65533 bytes.
std::string Framed(std::string_view sync, std::uint16_t id, std::string_view data) {
  return std::string(sync) + BytesOf(U16(sizeof id + data.size())) + BytesOf(id) +
         std::string(data);
}

// Gives nothing when the data are shorter than size, where substr alone would throw.
std::string_view Behind(std::string_view data, std::size_t size) {
  return data.substr(std::min(size, data.size()));
}

// Works on a copy, so reading past the end pads the answer with zeros and leaves the stored string
// alone. Of 3 kept bytes, offset 2 and length 4 give the last byte and three zeros.
std::string Part(std::string kept, std::size_t offset, std::size_t length) {
  kept.resize(offset + length);
  return kept.substr(offset);
}

// Sends one frame of RSSI for each power, then one of frame errors; with 0 powers only the latter.
std::string ListReports(const ListMode& list, int powers) {
  std::string reports;
  ListRssiReport rssi{list.count, 0, static_cast<U8>(powers), {}, {}};
  for (; rssi.index < powers; ++rssi.index) {
    for (int step = 0; step < 50; ++step) {
      // Falls by 1 with each step and by a quarter with each power: step 3 of index 2 has -75 - 3
      // - 0.5 = -78.5, and diversity -80.
      rssi.main[step] = kCellPower - step - rssi.index / 4.0;
      rssi.diversity[step] = rssi.main[step] - kDiversityLoss;
    }
    reports += C2kModem::Frame(kNsftListRssi, BytesOf(rssi));
  }
  ListFerReport fer{list.count};
  std::ranges::copy(list.index, fer.index);
  std::ranges::copy(list.band, fer.band);
  std::ranges::copy(list.channel, fer.channel);
  std::ranges::copy(list.frames, fer.total_frames);
  // One frame in a hundred is bad, rounded down: 250 frames give 2, and 99 give none.
  for (int step = 0; step < 50; ++step) fer.bad_frames[step] = list.frames[step] / 100;
  return reports + C2kModem::Frame(kNsftListMode, BytesOf(fer));
}

}  // namespace

std::string C2kModem::Frame(std::uint16_t id, std::string_view data) {
  return Framed(kSync, id, data);
}

// Cuts the memory into frames with a sync of their own and the id 0: 2000 bytes become pieces of
// 998, 998 and 4. The end mark follows without a frame, and is all that empty memory gives.
std::string C2kModem::Crash(std::string_view memory) {
  constexpr std::size_t kPiece = 998;
  has_crashed = true;
  std::string bytes;
  for (; !memory.empty(); memory = Behind(memory, kPiece)) {
    bytes += Framed("\x0F\xED\xCB\xA9", 0, memory.substr(0, kPiece));
  }
  // The suffix sv keeps the zeros in the middle; as a plain C string the mark would end after four
  // bytes.
  return bytes.append("\xED\xCB\xA9\x87\0\0\xED\xDE"sv);
}

std::string C2kModem::Receive(std::string_view bytes) {
  constexpr std::size_t kHeader = kSync.size() + sizeof(U16);
  // A frame may come in several calls, so what is incomplete waits here for the next.
  received_ += bytes;
  std::string answers;
  for (std::size_t start; (start = received_.find(kSync)) != received_.npos;) {
    const std::string_view frame = std::string_view(received_).substr(start);
    const std::size_t length = StructOf<U16>(frame.substr(kSync.size()));
    // With the length itself cut short, StructOf fills it with zeros, but the frame is then
    // shorter than kHeader and this check still stops.
    if (frame.size() < kHeader + length) break;
    // Must be a copy, made before the erase, which moves the bytes that frame looks at. The erase
    // also drops anything ahead of the sync.
    const std::string request(frame.substr(kHeader, length));
    received_.erase(0, start + kHeader + length);
    requests.push_back(request);
    if (has_crashed) continue;

    const std::uint16_t id = StructOf<U16>(request);
    // Runs even when a script replaces its result, so the request still changes the modem's state.
    // An empty scripted string makes the modem silent for one request.
    std::string answer = Answer(id, Behind(request, sizeof id));
    if (auto& script = scripted[id]; !script.empty()) {
      answer = std::move(script.front());
      script.pop_front();
    }
    late_ += answer;
    // Clearing is_busy sends nothing by itself: what is held in late_ leaves with the next whole
    // request.
    if (!is_busy) answers += std::exchange(late_, {});
  }
  return answers;
}

std::string C2kModem::Answer(std::uint16_t id, std::string_view data) {
  switch (id) {
    case kLoopback:
      return Frame(id, data);
    case kChipCapability:
      return Frame(
          id, BytesOf(ChipCapability{.chip = chip, .has_diversity = 1, .capabilities = {1, 2, 3}}));
    case kBandCapability: {
      BandCapability told{};
      for (const auto& [band, type] : bands) {
        // Bands beyond the room in the message are left out, and the count covers only those told.
        if (told.count < std::size(told.entries))
          told.entries[told.count++] = {.band_class = band, .type = type};
      }
      return Frame(id, BytesOf(told));
    }
    case kSimState:
      return Frame(id, BytesOf(SimState{0, 1}));
    case kAtCommand:
      return Frame(id, "OK\r\n");
    default:
      // Each part returns nothing for ids it doesn't have, so an unknown request gets no answer.
      // An id belongs in one part only, and neither may rely on running first.
      return AnswerStorage(id, data) + AnswerRadio(id, data);
  }
}

std::string C2kModem::AnswerStorage(std::uint16_t id, std::string_view data) {
  const auto segment = StructOf<SegmentPlace>(data);
  const auto chunk = StructOf<RecordPlace>(data);
  switch (id) {
    case kReadSegment:
      return Frame(id, BytesOf(segment) + Part(segments[segment.segment], 0, segment.length));
    case kWriteSegment:
      // Replaces the whole segment by the data behind the header, whatever its length was before.
      segments[segment.segment] = Behind(data, sizeof(SegmentWrite));
      return Frame(id);
    case kReadRecord: {
      const std::string& record = records[{chunk.lid, chunk.rid}];
      // Length 0 tells that the record is missing; other ids get the asked number of zeros.
      // Reading 20 bytes of the record {4, 1} as it is at the start gives its 13 characters and 7
      // zeros.
      const U16 length = record.empty() && chunk.lid <= 4 ? U16() : chunk.length;
      return Frame(id, BytesOf(std::array{chunk.lid, chunk.rid, length}) +
                           Part(record, chunk.offset, length));
    }
    case kWriteRecord: {
      std::string& record = records[{chunk.lid, chunk.rid}];
      // Fills a gap before the offset with zeros, as replace throws when it starts past the end.
      // The maximum keeps a write near the front from cutting off the rest.
      record.resize(std::max<std::size_t>(record.size(), chunk.offset));
      record.replace(chunk.offset, chunk.length, Behind(data, sizeof chunk));
      return Frame(id, BytesOf(RecordWritten{}));
    }
    case kClearRfNvram:
      // Only the segments go; records, identity and calibration flag stay.
      segments.clear();
      return Frame(id);
    case kFlushNvram:
    case kCalInitNvram:
    case kCalInitNvramEx:
      return Frame(id);
    case kSetCalibrationFlag:
      calibration_flag = StructOf<U8>(data);
      return Frame(id);
    case kGetCalibrationFlag:
      return Frame(id, BytesOf(WordResponse{calibration_flag}));
    case kReadIdentity:
      return Frame(id, BytesOf(Identity{.meid = meid, .esn = esn}));
    case kIdentityMode:
      takes_identity = StructOf<U8>(data) != 0;
      return {};
    case kWriteIdentity: {
      const auto identity = StructOf<NewIdentity>(data);
      // The identity changes only after kIdentityMode has allowed it, and the answer tells whether
      // it was allowed.
      if (takes_identity && identity.type == kMeid) meid = identity.value;
      if (takes_identity && identity.type == kEsn) esn = identity.value;
      return Frame(id, BytesOf(IdentityWritten{takes_identity}));
    }
    default:
      return {};
  }
}

std::string C2kModem::AnswerRadio(std::uint16_t id, std::string_view data) {
  // The bus is part of the key, so a MIPI register and another with the same address stay apart.
  // Writing and reading both go through here and so agree on the place.
  const auto place_of = [](const auto& request) {
    return std::pair<U8, std::uint32_t>(request.is_mipi,
                                        request.is_mipi ? request.mipi_address : request.address);
  };
  switch (id) {
    case kWriteRegister: {
      const auto request = StructOf<WriteRegister>(data);
      registers[place_of(request)] = request.is_mipi ? request.mipi_data : request.data;
      return Frame(id);
    }
    case kReadRegister:
      return Frame(id, BytesOf(registers[place_of(StructOf<ReadRegister>(data))]));
    case kTemperatureAdc:
    case kTemperatureAdcEx:
      return Frame(id, BytesOf(U16(2048)));
    case kCurrentTemperature:
      return Frame(id, BytesOf(U16(25)));
    case kAfcGetParam:
      return Frame(id, BytesOf(AfcParam{128, 4096}));
    case kPocCalibration:
      return Frame(id, BytesOf(WordResponse{512}));
    case kTxTone:
      return Frame(id, BytesOf(StructOf<TxTone>(data).frequency_hz));
    case kTxAgcConfig:
      // Both power queries below report this value, so the modem always sends at the power last
      // asked for, and at 0 before that.
      tx_power_ = StructOf<TxAgcConfig>(data).prf;
      return Frame(id);
    case kCurrentTxPower:
      return Frame(id, BytesOf(Q5(tx_power_)));
    case kCurrentTxPowerEx:
      return Frame(id, BytesOf(TxPowerEx{tx_power_}));
    case kReceiverCtrl:
    case kRxTxSpy: {
      const RssiReport report{{1, kCellPower}, {1, kCellPower - kDiversityLoss}};
      std::string bytes = Frame(id);
      // A first byte other than 0 turns reception on and brings 100 reports at once behind the
      // confirm; 0 brings the confirm alone.
      for (int i = StructOf<U8>(data) ? 100 : 0; i > 0; --i)
        bytes += Frame(kRssiReport, BytesOf(report));
      return bytes;
    }
    case kFhcRequest:
      return AnswerHopping(data);
    case kNsftPowerUp: {
      const U16 frames = StructOf<NsftPowerUp>(data).frames;
      return Frame(id, BytesOf(FerReport{frames / 100, frames}));
    }
    case kNsftTrafficChannel:
      return Frame(id, "OK");
    case kNsftRssi:
      return Frame(id, BytesOf(NsftRssi{1, 12, 40, kCellPower, kCellPower - kDiversityLoss}));
    case kNsftListPower:
      list_powers_ = StructOf<U8>(data);
      return Frame(id);
    case kNsftListMode:
      return ListReports(StructOf<ListMode>(data), list_powers_);
    case kLogIq:
    case kTransmitterCtrl:
    case kAfcConfig:
    case kTxCdma:
    case kRxAgcSetGain:
    case kNsftExitTestMode:
      return Frame(id);
    default:
      return {};
  }
}

// It measures what each step expects, and begins when it has as many messages as they announce.
std::string C2kModem::AnswerHopping(std::string_view data) {
  const auto header = StructOf<FhcHeader>(data);
  if (header.type == kFhcCommon) {
    // The common message starts a new run. Results stay after they are sent, so this is what keeps
    // them out of the next one.
    hopping_results_.clear();
  } else if (header.type == kFhcTx) {
    const auto request = StructOf<FhcTxSteps>(data);
    FhcTxResults results{{kFhcTxResults}, request.count};
    std::ranges::transform(request.steps, results.detector, &FhcTxStep::prf);
    hopping_results_.push_back(BytesOf(results));
  } else {
    const auto request = StructOf<FhcRxSteps>(data);
    FhcRxResults results{{kFhcRxResults}, request.count};
    std::ranges::transform(request.steps, results.main, &FhcRxStep::cell_power);
    // Comes after main is filled, since it is derived from it.
    std::ranges::transform(results.main, results.diversity,
                           [](Q5 main) { return main - kDiversityLoss; });
    std::ranges::fill(results.temperature, 25);
    hopping_results_.push_back(BytesOf(results));
  }
  // The index counts from 0: of 3 messages, those with index 0 and 1 get no answer, and index 2
  // sends all results.
  if (header.index + 1 != header.total) return {};
  std::string frames;
  for (std::size_t i = 0; i < hopping_results_.size(); ++i) {
    // Total and index are known only now. Results of both kinds pass through the transmit struct
    // to reach the header, so the two structs must have the same size and the header in front.
    auto results = StructOf<FhcTxResults>(hopping_results_[i]);
    results.header.total = hopping_results_.size();
    results.header.index = i;
    frames += Frame(kFhcConfirm, BytesOf(results));
  }
  return frames;
}

}  // namespace simulator
