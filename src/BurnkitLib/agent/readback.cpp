#include "BurnkitLib/agent/readback.h"

#include <algorithm>
#include <optional>
#include <vector>

#include "BurnkitLib/agent/agent_exchange.h"
#include "BurnkitLib/agent/command_codes.h"
#include "BurnkitLib/agent/packet_reader.h"
#include "BurnkitLib/host/progress.h"
#include "BurnkitLib/host/trace.h"
#include "CommonUtility/io_streams.h"
#include "CommonUtility/stop_word.h"

namespace burnkit {
namespace {

constexpr uint8_t kHostOS = 0x0B;
constexpr uint32_t kSectorSize = 512;
constexpr uint32_t kNandPacketTime = 20000;
constexpr uint64_t kLongestPacket = 32u << 20;

// Takes the good packets of one entry, and tells the caller how far they reach.
class Destination {
 public:
  Destination(const RB_ENTRY& entry, const Burnkit_Readback_Arg& arg)
      : m_entry(entry), m_arg(arg) {}

  // The entry's address and length must be multiples of `unit`.
  STATUS_E Open(uint32_t unit);
  void Expect(const DA_cmd& da, uint64_t total) {
    m_total = total;
    m_progress.emplace(total, m_arg.m_progress_steps != 0 ? m_arg.m_progress_steps
                                                          : da.EstimateProgressSteps(total));
  }
  bool Write(std::span<const uint8_t> data);
  // Gives `result` back, for the log.
  STATUS_E End(STATUS_E result) const {
    FuncTrace(result == S_DONE ? TraceKind::kDebug : TraceKind::kError)
        .Print("(%u%%): %lu/%lu bytes read. ret(%d)", m_progress->percent(), m_offset, m_total,
               result);
    return result;
  }

  uint64_t offset() const { return m_offset; }
  uint64_t rest() const { return m_total - m_offset; }
  bool IsLast(std::span<uint8_t> packet) const { return DataOf(packet).size() == rest(); }

 private:
  const RB_ENTRY& m_entry;
  const Burnkit_Readback_Arg& m_arg;
  std::unique_ptr<VELK_IO_BASE::IO_Base> m_output;
  std::optional<Progress> m_progress;
  uint64_t m_offset = 0, m_total = 0;
};

STATUS_E Destination::Open(uint32_t unit) {
  const uint64_t address = m_entry.m_readback_addr;
  const uint64_t length = m_entry.m_readback_len;
  const FuncTrace error(TraceKind::kError);
  if (!m_entry.m_enable) return 1;
  if (address % unit != 0) {
    error.Print("m_readback_addr(0x%08lX) is not %uB alignment!", address, unit);
    return S_BK_NAND_READADDR_NOT_PAGE_ALIGNMENT;
  }
  if (length % unit != 0) {
    error.Print("m_readback_len(0x%08lX) is not %uB alignment!", length, unit);
    return S_BK_NAND_READLEN_NOT_PAGE_ALIGNMENT;
  }
  const bool to_file = m_entry.m_rb_type == RB_TO_FILE;
  if (to_file) {
    // What an earlier read-back has saved stays there until there is something better.
    m_output = std::make_unique<VELK_IO_BASE::IO_FILE>(m_entry.m_filepath, "ab");
    if (!m_output->IsOK()) {
      VelkTrace(TraceKind::kError)
          .PrintTo(BromDebug::Fallback(), "IO_FILE::IO_FILE(): fopen(%s) failed.",
                   m_entry.m_filepath.c_str());
    }
  } else if (length <= m_entry.m_buf_len) {
    m_output = std::make_unique<VELK_IO_BASE::IO_BUFFER>(reinterpret_cast<char*>(m_entry.m_buf),
                                                         m_entry.m_buf_len);
  } else {
    error.Print("m_readback_len(0x%08lX) > m_buf_len(0x%08lX).", length, m_entry.m_buf_len);
    return S_BUF_SIZE_TOO_SMALL;
  }
  if (!m_output->IsOK()) {
    error.Print("no place for the data: \"%s\"", m_entry.m_filepath.c_str());
    return 3;
  }
  if (m_arg.m_cb_readback_flash_init) {
    m_arg.m_cb_readback_flash_init(m_arg.m_storage_type, address, length,
                                   to_file ? m_entry.m_filepath.c_str() : nullptr,
                                   m_arg.m_cb_readback_flash_init_arg);
  }
  return S_DONE;
}

bool Destination::Write(std::span<const uint8_t> data) {
  if (m_offset == 0 && m_entry.m_rb_type == RB_TO_FILE) {
    m_output = std::make_unique<VELK_IO_BASE::IO_FILE>(m_entry.m_filepath, "wb");
  }
  size_t written = 0;
  // A disk that is full may not show before the last bytes are flushed.
  if (!m_output->Write({reinterpret_cast<const char*>(data.data()), data.size()}, &written) ||
      written != data.size() || (data.size() == rest() && !m_output->Flush())) {
    FuncTrace(TraceKind::kError).Print("fwrite(%zu/%zu) fail!", written, data.size());
    return false;
  }
  m_offset += data.size();
  if (m_progress->Reaches(m_offset) && m_arg.m_cb_readback_flash) {
    m_arg.m_cb_readback_flash(m_progress->percent(), m_offset, m_total,
                              m_arg.m_cb_readback_flash_arg);
  }
  return true;
}

// --- NAND. A stop request is told to the agent between two packets, never in the middle of one.

// What the agent will send.
struct PageOffer {
  uint64_t packet_length = 0;  // of a full one
  uint64_t total = 0;
};

PageOffer AskForPages(AgentExchange& x, const RB_HANDLE& list, const RB_ENTRY& entry) {
  FuncTrace().Print(
      "send DA_NAND_READPAGE_CMD(0x%02X). send READ_FLAG(0x%02X)=\"%s\". send "
      "ADDR_FLAG(0x%02X)=\"%s\". send READBACK_ADDR(0x%016lX). send READBACK_LENGTH(0x%016lX). "
      "send CONTAINER_LENGTH(0x%08X).",
      DA_NAND_READPAGE_CMD, entry.m_read_flag, ReadFlagToString(entry.m_read_flag),
      entry.m_addr_type, AddrTypeFlagToString(entry.m_addr_type), entry.m_readback_addr,
      entry.m_readback_len, entry.m_container_len);
  x.Write8(4, DA_NAND_READPAGE_CMD);
  x.Write8(5, static_cast<uint8_t>(entry.m_read_flag));
  x.Write8(5, static_cast<uint8_t>(entry.m_addr_type));
  x.Write64(6, entry.m_readback_addr);
  x.Write64(7, entry.m_readback_len);
  x.Write32(8, entry.m_container_len);
  x.Permission(8, 9);
  const uint32_t page_size = x.Read32(8);
  const uint32_t spare_size = x.Read32(8);
  const uint32_t unit = x.Read32(8);  // what is read of each page
  if (!x.ok()) return {};
  FuncTrace().Print("get PageSize(0x%08X) and SpaeSize(0x%08X). get Unit of Page Read(0x%08X).",
                    page_size, spare_size, unit);

  const uint64_t own_pages = std::max(list.m_packet_length / list.m_nand_page_size, 1u);
  const uint64_t room = std::min(
      own_pages * (uint64_t{list.m_nand_page_size} + list.m_nand_spare_size), kLongestPacket);
  const uint64_t whole_page = uint64_t{page_size} + spare_size;
  if (unit == 0 || unit > whole_page || whole_page > room) {
    FuncTrace(TraceKind::kError).Print("pages that don't fit a packet of %lu bytes!", room);
    x.Fail(8);
    return {};
  }
  const uint32_t pages = static_cast<uint32_t>(room / whole_page);
  FuncTrace().Print("send Pages of Packet(0x%08X).", pages);
  x.Write32(11, pages);

  // Less than what was asked for is right only where a part of each page is read, or where a
  // container may end first.
  const uint64_t total = x.Read64(12);
  const uint64_t least =
      entry.m_readback_len / list.m_nand_page_size * std::min(unit, list.m_nand_page_size);
  if (x.ok() && (total == 0 || (total < least && entry.m_container_len == 0))) {
    FuncTrace(TraceKind::kError).Print("the agent offers %lu of %lu bytes!", total, least);
    x.Fail(12);
  }
  return {uint64_t{pages} * unit, total};
}

// With a container the agent says before each packet whether there is one.
void AwaitPages(AgentExchange& x) {
  if (x.Read8(14) != NACK) return;
  const STATUS_E status = static_cast<STATUS_E>(x.Read32(14));
  FuncTrace(TraceKind::kError).Print("\"%s\"", StatusToString(status));
  x.Fail(status != S_DONE ? status : 14);
}

void ReceivePages(PacketReader& reader, AgentExchange& x, std::span<uint8_t> packet, bool is_last,
                  uint64_t offset) {
  for (uint32_t retries = 0; x.ok(); ++retries) {
    const PacketReader::Outcome outcome = reader.Read(packet, is_last, kNandPacketTime);
    if (outcome == PacketReader::kGood) return;
    if (outcome != PacketReader::kOutOfStep && MayRetry(retries, offset)) {
      x.Write8(21, CONT_CHAR);
    } else {
      x.Write8(22, NACK);
      x.Fail(23);
    }
  }
}

}  // namespace

STATUS_E CMD_ReadBack(DA_cmd& da, const RB_HANDLE& list, const RB_ENTRY& entry,
                      const Burnkit_Readback_Arg& arg) {
  Destination destination(entry, arg);
  const STATUS_E opened = destination.Open(arg.m_storage_type == HW_STORAGE_NOR ? 1 : kSectorSize);
  if (opened != S_DONE) return opened;
  destination.Expect(da, entry.m_readback_len);

  FuncTrace().Print(
      "send DA_READ_CMD(0x%02X). send READBACK_ADDR(0x%016lX). send READBACK_LENGTH(0x%016lX). "
      "send PACKET_LENGTH(0x%08X).",
      DA_READ_CMD, entry.m_readback_addr, entry.m_readback_len, list.m_packet_length);
  AgentExchange x(da);
  x.Write8(4, DA_READ_CMD);
  x.Write8(5, kHostOS);
  x.Write8(5, static_cast<uint8_t>(arg.m_storage_type));
  x.Write64(6, entry.m_readback_addr);
  x.Write64(7, entry.m_readback_len);
  x.Permission(8, 9);
  x.Write32(11, list.m_packet_length);

  PacketReader reader(da, /*check_stop=*/true);
  std::vector<uint8_t> packet;
  while (x.ok() && destination.rest() != 0) {
    packet.resize(std::min<uint64_t>(list.m_packet_length, destination.rest()) + 2);
    x.Fail(reader.Receive(packet, destination.IsLast(packet), destination.offset()));
    if (HoldsStop(da.stopflag())) x.Fail(S_STOP);
    if (x.ok() && !destination.Write(DataOf(packet))) x.Fail(17);
    x.Write8(18, ACK);
  }
  return destination.End(x.result());
}

STATUS_E CMD_NAND_ReadBack(DA_cmd& da, const RB_HANDLE& list, const RB_ENTRY& entry,
                           const Burnkit_Readback_Arg& arg, uint64_t* bytes_read) {
  if (bytes_read) *bytes_read = 0;
  if (list.m_nand_page_size == 0) return 2;
  Destination destination(entry, arg);
  const STATUS_E opened = destination.Open(list.m_nand_page_size);
  if (opened != S_DONE) return opened;

  AgentExchange opening(da);
  const auto [packet_length, total] = AskForPages(opening, list, entry);
  if (!opening.ok()) return opening.result();
  FuncTrace().Print("TOTAL_READBACK_LENGTH(0x%016lX)=%lu. ", total, total);
  destination.Expect(da, total);

  AgentExchange x(da, /*check_stop=*/false);
  PacketReader reader(da, /*check_stop=*/false);
  std::vector<uint8_t> packet;
  while (x.ok() && destination.rest() != 0) {
    packet.resize(std::min(packet_length, destination.rest()) + 2);
    if (entry.m_container_len != 0) AwaitPages(x);
    ReceivePages(reader, x, packet, destination.IsLast(packet), destination.offset());
    if (x.ok() && !destination.Write(DataOf(packet))) x.Fail(24);
    const bool stop = HoldsStop(da.stopflag());
    x.Write8(25, stop ? STOP_CHAR : ACK);
    if (stop) x.Fail(S_STOP);
  }
  if (bytes_read) *bytes_read = destination.offset();
  return destination.End(x.result());
}

}  // namespace burnkit
