#include "BurnkitLib/bootrom/brom_exchange.h"

#include <algorithm>
#include <string>
#include <type_traits>

#include "BurnkitLib/host/trace.h"
#include "System/text.h"

namespace burnkit {

template <class Transfer>
void BRomExchange::Try(STATUS_E step, const char* call, const char* what, Transfer transfer) {
  if (!ok() || Do(step, [&] { return m_cause = transfer(); })) return;
  ++m_brom.m_broken_commands;
  FuncTrace(TraceKind::kError, m_where).Print("%s(): %s fail!, Err(%d).", call, what, m_cause);
}

void BRomExchange::Command(STATUS_E step, uint8_t code) {
  Try(step, "Write8DataWithEcho", "send command", [&] { return m_brom.Write8DataWithEcho(code); });
}

void BRomExchange::Echo16(STATUS_E step, uint16_t value, const char* what) {
  Try(step, "Write16DataWithEcho", what, [&] { return m_brom.Write16DataWithEcho(value); });
}

void BRomExchange::Echo32(STATUS_E step, uint32_t value, const char* what) {
  Try(step, "Write32DataWithEcho", what, [&] { return m_brom.Write32DataWithEcho(value); });
}

void BRomExchange::Write(STATUS_E step, std::span<const uint8_t> bytes, const char* what) {
  Try(step, "WriteData", what,
      [&] { return m_brom.WriteData(bytes.data(), static_cast<uint32_t>(bytes.size())); });
}

void BRomExchange::Read(STATUS_E step, std::span<uint8_t> bytes, const char* what,
                        uint32_t timeout_ms) {
  Try(step, "ReadData", what, [&] {
    return m_brom.ReadData(bytes.data(), static_cast<uint32_t>(bytes.size()), timeout_ms);
  });
}

uint8_t BRomExchange::Read8(STATUS_E step, const char* what, uint32_t timeout_ms) {
  uint8_t value = 0;
  Read(step, {&value, 1}, what, timeout_ms);
  return value;
}

uint16_t BRomExchange::Read16(STATUS_E step, const char* what, uint32_t timeout_ms) {
  uint16_t value = 0;
  Try(step, "Read16Data", what, [&] { return m_brom.Read16Data(&value, timeout_ms); });
  return value;
}

uint32_t BRomExchange::Read32(STATUS_E step, const char* what) {
  uint32_t value = 0;
  Try(step, "Read32Data", what, [&] { return m_brom.Read32Data(&value); });
  return value;
}

void BRomExchange::ZeroStatus(STATUS_E step) {
  const uint16_t status = Read16(step, "read status", kBusTime);
  if (status == 0) return;
  FuncTrace(TraceKind::kError, m_where).Print("fail, status = 0x%04X", status);
  Fail(step + 1);
}

void BRomExchange::Accept(uint16_t status) {
  if (status < 0x1000) return;
  FuncTrace(TraceKind::kError, m_where)
      .Print("Read16Data(): Status returns error (0x%04X)!", status);
  Fail(status);
}

template <class Word>
STATUS_E BRomExchange::Memory(const BRomMemoryCommand& command, uint32_t address,
                              std::span<Word> words) {
  constexpr bool kIsWide = sizeof(Word) == 4;
  const STATUS_E step = command.word_step;
  Command(1, command.code);
  Echo32(2, address, "send base address");
  Echo32(3, static_cast<uint32_t>(words.size()),
         kIsWide ? "send number of dword" : "send number of word");
  if (command.statuses > 0) Status(4);
  for (Word& word : words) {
    if (!ok()) break;
    if constexpr (!std::is_const_v<Word>) {
      word = kIsWide ? Read32(step, "get data32") : Read16(step, "get data16");
    } else if constexpr (kIsWide) {
      Echo32(step, word, "write data32");
    } else {
      Try(step, "Write16DataWithEcho", "write data16", [&] {
        return command.echoes ? m_brom.Write16DataWithEcho(word) : m_brom.Write16Data(word);
      });
    }
  }
  if (command.statuses > 1) Status(step + 1);
  if (!ok() || !BromDebug::Library().IsOn()) return result();

  std::string list;
  for (const uint32_t word : words) {
    list += sys::Format(list.empty() ? "0x%0*X" : ", 0x%0*X", kIsWide ? 8 : 4, word);
  }
  FuncTrace(TraceKind::kDebug, m_where)
      .Print("0x%08X[%zu]={ %s }%s    ", address, words.size(), list.c_str(), kIsWide ? "." : "");
  return S_DONE;
}

template STATUS_E BRomExchange::Memory(const BRomMemoryCommand&, uint32_t, std::span<uint16_t>);
template STATUS_E BRomExchange::Memory(const BRomMemoryCommand&, uint32_t, std::span<uint32_t>);
template STATUS_E BRomExchange::Memory(const BRomMemoryCommand&, uint32_t,
                                       std::span<const uint16_t>);
template STATUS_E BRomExchange::Memory(const BRomMemoryCommand&, uint32_t,
                                       std::span<const uint32_t>);

uint16_t BRomExchange::Upload(STATUS_E step, std::span<const uint8_t> data,
                              const std::function<void(size_t)>& on_packet) {
  for (size_t sent = 0; sent < data.size() && ok(); sent += kPacketLength) {
    const auto packet = data.subspan(sent, std::min(kPacketLength, data.size() - sent));
    Write(step, packet, "send data");
    if (ok() && on_packet) on_packet(packet.size());
  }
  const uint16_t brom_checksum = Read16(step + 1, "get chksum");
  Status(step + 2);
  return brom_checksum;
}

void BRomExchange::ExpectCheckSum(std::span<const uint8_t> data, uint16_t brom_checksum) {
  if (!ok()) return;
  uint16_t checksum = 0;
  for (size_t i = 0; i < data.size(); ++i) checksum ^= data[i] << (i % 2 * 8);
  if (checksum == brom_checksum) {
    FuncTrace(TraceKind::kDebug, m_where)
        .Print("checksum ok!, checksum(0x%04X) == brom_checksum(0x%04X).", checksum, brom_checksum);
    return;
  }
  FuncTrace(TraceKind::kError, m_where)
      .Print("checksum error!, checksum(0x%04X) != brom_checksum(0x%04X).", checksum,
             brom_checksum);
  Fail(S_BROM_CHKSUM16_MEM_RESULT_DIFF);
}

BRomUploadProgress::BRomUploadProgress(BRom_Base& brom, std::span<const BRomDataBlock> blocks,
                                       const BRomUploadCallbacks& callbacks,
                                       std::source_location where)
    : m_callbacks(callbacks) {
  for (const BRomDataBlock& block : blocks) m_total += static_cast<uint32_t>(block.m_data.size());
  FuncTrace(TraceKind::kDebug, where)
      .Print("block_count(%zu), total_length(%u). ", blocks.size(), m_total);
  uint32_t accuracy = 0, error = 0;
  if (!brom.com().GetCommPreference(m_total, nullptr, &accuracy, &error)) {
    FuncTrace(TraceKind::kError, where).Print("GetCommPreference() fail! , Err(%u).", error);
    return;
  }
  m_progress.emplace(m_total, accuracy);
  if (callbacks.init) callbacks.init(callbacks.init_arg);
}

void BRomUploadProgress::Add(size_t length) {
  m_sent += static_cast<uint32_t>(length);
  if (m_progress->Reaches(m_sent) && m_callbacks.progress) {
    m_callbacks.progress(m_progress->percent(), m_sent, m_total, m_callbacks.progress_arg);
  }
}

bool IsValidBlockCount(size_t count, std::source_location where) {
  if (count != 0 && count <= BROM_MAX_DATA_BLOCKS) return true;
  FuncTrace(TraceKind::kError, where).Print("invalid block count! m_block_count(%zu).", count);
  return false;
}

}  // namespace burnkit
