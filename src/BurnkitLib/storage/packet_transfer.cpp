#include "BurnkitLib/storage/packet_transfer.h"

#include <algorithm>
#include <optional>
#include <vector>

#include "BurnkitLib/agent/agent_exchange.h"
#include "BurnkitLib/host/deadline.h"
#include "BurnkitLib/host/pause.h"
#include "BurnkitLib/host/progress.h"
#include "BurnkitLib/host/trace.h"
#include "BurnkitLib/storage/image_checksum.h"
#include "CommonUtility/stop_word.h"

namespace burnkit {
namespace {

constexpr int kMostRepeats = 3;
constexpr size_t kEnd = 3;          // of a packet
constexpr size_t kRefusal = 5;      // NACK and a status
constexpr uint32_t kSilence = 100;  // ms

// In what the three sources differ.
struct Style {
  bool repeats_refused;  // sends again what the agent says was damaged on its way
  uint32_t answer_time;
  STATUS_E unreadable;  // the result when the source has no more
};
constexpr Style kImageStyle{false, 60000, S_BK_FS_READ_FAIL};
constexpr Style kStreamStyle{false, DA_cmd::kTimeout, 10};
constexpr Style kBufferStyle{true, DA_cmd::kTimeout, 10};

bool IsTransmissionError(STATUS_E status) {
  return status == S_DA_UART_GET_DATA_TIMEOUT || status == S_DA_UART_GET_CHKSUM_LSB_TIMEOUT ||
         status == S_DA_UART_DATA_CKSUM_ERROR || status == S_DA_UART_RX_BUF_FULL;
}

// Nothing once the line has been silent for kSilence, which begins when all packets have left.
std::optional<uint8_t> NextByte(DA_cmd& da) {
  da.com().FlushComm();
  for (const Deadline end(AnswerTime(kSilence)); !end.IsOver();) {
    uint8_t byte = 0;
    uint32_t count = 0;
    if (!da.com().ReadComm(&byte, 1, &count)) break;
    if (count == 0) continue;
    FuncTrace(TraceKind::kWarn).Print("0x%02X behind an answer.", byte);
    return byte;
  }
  return std::nullopt;
}

// The refusal of an earlier packet.
STATUS_E RefusedEarlier(DA_cmd& da, uint8_t refusal) {
  FuncTrace(TraceKind::kError).Print("the agent has refused an earlier packet!");
  AgentExchange x(da, /*check_stop=*/false);
  if (refusal == NACK) x.Fail(static_cast<STATUS_E>(x.Read32(6)));
  x.Fail(8);
  return x.result();
}

// Behind a refusal its copy may stand. But an acceptance is the answer to another packet, which the
// agent has taken in the place of the refused one.
bool IsInStep(DA_cmd& da) {
  for (size_t count = 0; count <= kRefusal; ++count) {
    const std::optional<uint8_t> byte = NextByte(da);
    if (!byte) return true;
    if (*byte == CONT_CHAR) return false;
  }
  return false;
}

// Nobody accepts a packet before its end has left: only a refusal may come so early. 0 without one.
uint8_t SendUnlessRefused(DA_cmd& da, AgentExchange& x, std::span<const uint8_t> packet) {
  uint8_t refusal = 0;
  if (packet.size() > DA_cmd::kLongestWrite) {  // its end leaves apart anyway
    x.Write(2, packet.data(), static_cast<uint32_t>(packet.size() - kEnd));
    if (x.ok()) refusal = DropCopies(da);
    packet = packet.last(kEnd);
  }
  x.Write(2, packet.data(), static_cast<uint32_t>(packet.size()));
  return refusal;
}

// A stop request has to wait: the agent can't be told in the middle of a packet.
STATUS_E SendPacket(DA_cmd& da, std::span<const uint8_t> packet, const Style& style, bool is_last) {
  if (const uint8_t refusal = DropCopies(da); refusal != 0) return RefusedEarlier(da, refusal);
  for (int repeats = 0;; ++repeats) {
    const bool may_repeat = repeats < kMostRepeats;
    AgentExchange x(da, /*check_stop=*/false);
    const uint8_t refusal = SendUnlessRefused(da, x, packet);
    if (!x.ok()) {
      FuncTrace(TraceKind::kError)
          .Print("WriteData8() data fail,currentPacketLength(%zu).", packet.size());
      return x.result();
    }
    const uint8_t answer = refusal != 0 ? refusal : x.Read8(5, style.answer_time);
    if (answer == CONT_CHAR) return S_DONE;

    if (!x.ok()) {
      FuncTrace(TraceKind::kError).Print("ReadData8(),handle download no response,");
    } else if (answer == NACK) {
      const STATUS_E reason = static_cast<STATUS_E>(x.Read32(6));
      if (x.ok()) FuncTrace(TraceKind::kError).Print("errorCode(%s).", StatusToString(reason));
      if (may_repeat && style.repeats_refused && IsTransmissionError(reason) && IsInStep(da)) {
        continue;
      }
      x.Fail(reason != S_DONE ? reason : 6);
    } else if (answer == STOP_CHAR) {
      FuncTrace(TraceKind::kWarn).Print("STOP!");
      if (!is_last) x.Fail(8);
    } else {
      // Never sent again: an agent that has taken the packet would read its bytes as commands.
      FuncTrace(TraceKind::kError).Print("unknown answer(0x%02X).", answer);
      x.Fail(8);
    }
    return x.result();
  }
}

// `next` gives the data of one packet after the other.
template <class Next>
STATUS_E SendPackets(DA_cmd& da, const Style& style, uint64_t length, uint32_t packet_length,
                     const TransferProgress& whom, Next next) {
  if (length == 0 || packet_length == 0) return 1;
  const uint64_t total = whom.total != 0 ? whom.total : length;
  Progress progress(total, whom.steps != 0 ? whom.steps : da.EstimateProgressSteps(total));
  // Each packet is ACK, the data, their sum.
  std::vector<uint8_t> packet(std::min<uint64_t>(packet_length, length) + 3);
  packet[0] = ACK;
  for (uint64_t sent = 0; sent < length;) {
    const size_t size = std::min<uint64_t>(packet_length, length - sent);
    const std::span<const uint8_t> data = next();
    // A stream may go on behind what is wanted of it, but none of its bytes may be left out.
    const bool is_last = sent + size == length;
    if (is_last ? data.size() < size : data.size() != size) {
      FuncTrace(TraceKind::kError)
          .Print("get buffer fail.read len(%zu),less than current package length(%zu)", data.size(),
                 size);
      return EndEarly(da, style.unreadable);
    }
    std::ranges::copy(data.first(size), packet.begin() + 1);
    std::ranges::copy(ToBigEndian(CalcCheckSum16(data.first(size))), packet.begin() + 1 + size);
    const STATUS_E result = SendPacket(da, {packet.data(), size + 3}, style, is_last);
    if (result != S_DONE) return result;
    sent += size;

    const bool hears_stop = is_last || (sent >= whom.stops_from && sent < whom.stops_until);
    if (hears_stop && HoldsStop(da.stopflag())) return EndEarly(da, S_STOP);
    if (whom.progress && progress.Reaches(whom.sent_base + sent)) {
      whom.progress(progress.percent(), whom.sent_base + sent, total, whom.progress_arg);
    }
  }
  // No copy can stand for the only answer.
  return whom.total != 0 || length <= packet_length ? S_DONE : AwaitLastAnswer(da);
}

}  // namespace

uint8_t DropCopies(DA_cmd& da) {
  for (uint32_t left = da.com().InputLength(); left != 0; --left) {
    uint8_t answer = 0;
    uint32_t count = 0;
    if (!da.com().ReadComm(&answer, 1, &count) || count == 0) break;
    if (answer == NACK || answer == STOP_CHAR) return answer;
    FuncTrace(TraceKind::kWarn).Print("0x%02X of an earlier answer.", answer);
  }
  return 0;
}

STATUS_E AwaitLastAnswer(DA_cmd& da) {
  for (int copies = 0; copies < kMostCopies; ++copies) {
    const std::optional<uint8_t> answer = NextByte(da);
    if (!answer) break;
    if (*answer == NACK) return RefusedEarlier(da, NACK);
  }
  return S_DONE;
}

STATUS_E EndEarly(DA_cmd& da, STATUS_E reason) {
  const STATUS_E told = da.WriteNumber<uint8_t>(STOP_CHAR, DA_cmd::kTimeout, /*check_stop=*/false);
  FuncTrace(TraceKind::kError)
      .Print(told == S_DONE ? "STOP transmission OKAY!!" : "STOP transmission fails!!");
  return told == S_DONE ? reason : 9;
}

STATUS_E StartReading(DLBufReader& reader, const RomFile& rom, uint32_t packet_length) {
  const STATUS_E result = reader.Start();
  if (result == S_DONE) return S_DONE;
  FuncTrace(TraceKind::kError)
      .Print("mgr.Start() failed, rom(%s), path(%s), packageLength(%u).", rom.m_name.c_str(),
             rom.m_flu.filepath().c_str(), packet_length);
  return result == S_BKHND_FILE_IS_UPDATED ? result : 7;
}

STATUS_E SendDataWithRetransmission(DA_cmd& da, const RomFile& rom, uint32_t packet_length,
                                    const TransferProgress& progress) {
  const FileLoadUnit& unit = rom.m_flu;
  FuncTrace().Print("ROM_FILE(%s): length(%lu), packet length(%u).", rom.m_name.c_str(),
                    unit.length(), packet_length);
  DLBufReader reader(unit, packet_length, &UpdateCheckSumObjMap(da, rom.m_name));
  const STATUS_E started = StartReading(reader, rom, packet_length);
  if (started != S_DONE) return EndEarly(da, started);
  const STATUS_E result = SendPackets(da, kImageStyle, unit.length(), packet_length, progress,
                                      [&] { return reader.GetDLBuf(); });
  return result == S_BK_FS_READ_FAIL && unit.IsFileUpdated() ? S_BKHND_FILE_IS_UPDATED : result;
}

STATUS_E SendDataWithRetransmission(DA_cmd& da, std::span<const uint8_t> data,
                                    uint32_t packet_length, const TransferProgress& progress) {
  FuncTrace().Print("CHAR*: Length=%zu, Packet Length=%u", data.size(), packet_length);
  return SendPackets(da, kBufferStyle, data.size(), packet_length, progress,
                     [rest = data, packet_length]() mutable {
                       const auto packet = rest.first(std::min<size_t>(packet_length, rest.size()));
                       rest = rest.subspan(packet.size());
                       return packet;
                     });
}

STATUS_E SendDataWithRetransmission(DA_cmd& da, CStreamIoMgr& stream, uint64_t length,
                                    uint32_t packet_length, const TransferProgress& progress) {
  FuncTrace().Print("stream io mgr: Length=%016lX, packet Length=%u", length, packet_length);
  return SendPackets(da, kStreamStyle, length, packet_length, progress, [&] {
    const uint8_t* data = nullptr;
    const int64_t size = stream.GetNextPackage(&data);
    return std::span<const uint8_t>(data, size > 0 ? static_cast<size_t>(size) : 0);
  });
}

}  // namespace burnkit
