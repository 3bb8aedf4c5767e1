#include "BurnkitLib/storage/packet_transfer.h"

#include <algorithm>
#include <vector>

#include "BurnkitLib/agent/exchange.h"
#include "BurnkitLib/host/progress.h"
#include "BurnkitLib/host/stop.h"
#include "BurnkitLib/host/trace.h"
#include "BurnkitLib/images/rom_checksum.h"

namespace burnkit {
namespace {

constexpr int kMostRepeats = 3;

struct Style {
  bool repeats_refused;  // sends again what the agent says was damaged on its way
  uint32_t answer_time;
};
constexpr Style kImageStyle{false, 60000};
constexpr Style kStreamStyle{false, DA_cmd::kTimeout};
constexpr Style kBufferStyle{true, DA_cmd::kTimeout};

bool IsTransmissionError(STATUS_E status) {
  return status == S_DA_UART_GET_DATA_TIMEOUT || status == S_DA_UART_GET_CHKSUM_LSB_TIMEOUT ||
         status == S_DA_UART_DATA_CKSUM_ERROR || status == S_DA_UART_RX_BUF_FULL;
}

// A stop request has to wait: the agent can't be told in the middle of a packet.
STATUS_E SendPacket(DA_cmd& da, std::span<const uint8_t> packet, const Style& style, bool is_last) {
  for (int repeats = 0;; ++repeats) {
    Exchange x(da, /*check_stop=*/false);
    x.Write(2, packet.data(), static_cast<uint32_t>(packet.size()));
    const uint8_t answer = x.Read8(5, style.answer_time);
    const STATUS_E reason = answer == NACK ? static_cast<STATUS_E>(x.Read32(6)) : 8;
    if (!x.ok()) return x.result();
    if (answer == CONT_CHAR || (answer == STOP_CHAR && is_last)) return S_DONE;

    FuncTrace(TraceKind::kError)
        .Print("answer(0x%02X), errorCode(%s).", answer, StatusToString(reason));
    const bool repeat =
        answer == NACK ? style.repeats_refused && IsTransmissionError(reason) : answer != STOP_CHAR;
    if (!repeat || repeats == kMostRepeats) return reason != S_DONE ? reason : 6;
  }
}

// Instead of the next packet: the agent takes commands again.
STATUS_E EndEarly(DA_cmd& da, STATUS_E reason) {
  const STATUS_E told = da.WriteNumber<uint8_t>(STOP_CHAR, DA_cmd::kTimeout, /*check_stop=*/false);
  return told == S_DONE ? reason : 9;
}

// `next` gives the data of one packet after the other.
template <class Next>
STATUS_E SendPackets(DA_cmd& da, const Style& style, uint64_t length, uint32_t packet_length,
                     const TransferProgress& whom, Next next) {
  if (length == 0 || packet_length == 0) return 1;
  Progress progress(whom.total,
                    whom.steps != 0 ? whom.steps : da.EstimateProgressSteps(whom.total));
  // Each packet leaves in one piece: ACK, the data, their sum.
  std::vector<uint8_t> packet(std::min<uint64_t>(packet_length, length) + 3);
  packet[0] = ACK;
  for (uint64_t sent = 0; sent < length;) {
    const size_t size = std::min<uint64_t>(packet_length, length - sent);
    const std::span<const uint8_t> data = next();
    if (data.size() != size) {
      FuncTrace(TraceKind::kError)
          .Print("get buffer fail.read len(%zu), package length(%zu)", data.size(), size);
      return EndEarly(da, S_BK_FS_READ_FAIL);
    }
    std::ranges::copy(data, packet.begin() + 1);
    std::ranges::copy(ToBigEndian(CalcCheckSum16(data)), packet.begin() + 1 + size);
    sent += size;
    const STATUS_E result = SendPacket(da, {packet.data(), size + 3}, style, sent == length);
    if (result != S_DONE) return result;

    if (IsStopRequested(da.stopflag())) return EndEarly(da, S_STOP);
    if (progress.Reaches(whom.sent_base + sent) && whom.progress) {
      whom.progress(progress.percent(), whom.sent_base + sent, whom.total, whom.progress_arg);
    }
  }
  return S_DONE;
}

}  // namespace

STATUS_E SendDataWithRetransmission(DA_cmd& da, const RomFile& rom, uint32_t packet_length,
                                    const TransferProgress& progress) {
  const auto checksum = std::make_shared<RomUnitCheckSum>();
  da.m_rom_chksum_obj_map[rom.m_name] = checksum;
  DLBufReader reader(rom.m_flu, packet_length, checksum.get());
  const STATUS_E started = reader.Start();
  if (started != S_DONE) return EndEarly(da, started);
  FuncTrace().Print("ROM_FILE(%s): length(%llu), packet length(%u).", rom.m_name.c_str(),
                    static_cast<unsigned long long>(rom.m_flu.length()), packet_length);
  const STATUS_E result = SendPackets(da, kImageStyle, rom.m_flu.length(), packet_length, progress,
                                      [&] { return reader.GetDLBuf(); });
  return result == S_BK_FS_READ_FAIL && rom.m_flu.IsFileUpdated() ? S_BKHND_FILE_IS_UPDATED
                                                                  : result;
}

STATUS_E SendDataWithRetransmission(DA_cmd& da, std::span<const uint8_t> data,
                                    uint32_t packet_length, const TransferProgress& progress) {
  return SendPackets(da, kBufferStyle, data.size(), packet_length, progress,
                     [rest = data, packet_length]() mutable {
                       const auto packet = rest.first(std::min<size_t>(packet_length, rest.size()));
                       rest = rest.subspan(packet.size());
                       return packet;
                     });
}

STATUS_E SendDataWithRetransmission(DA_cmd& da, CStreamIoMgr& stream, uint64_t length,
                                    uint32_t packet_length, const TransferProgress& progress) {
  return SendPackets(da, kStreamStyle, length, packet_length, progress, [&] {
    const uint8_t* data = nullptr;
    const int64_t size = stream.GetNextPackage(&data);
    return std::span<const uint8_t>(data, size > 0 ? static_cast<size_t>(size) : 0);
  });
}

}  // namespace burnkit
