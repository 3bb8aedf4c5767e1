#include "BurnkitLib/storage/partition_table.h"

#include <algorithm>

#include "BurnkitLib/agent/agent_exchange.h"
#include "BurnkitLib/agent/command_codes.h"
#include "BurnkitLib/host/copy_text.h"
#include "BurnkitLib/images/layout.h"
#include "BurnkitLib/storage/partition_records.h"
#include "System/text.h"

namespace burnkit {
namespace {

using Records = std::vector<PART_INFO>;

// What the agent answers when it has a table.
enum : uint8_t { kGpt = 1, kGptWantsMirror = 2, kGptWantsMain = 4, kOtherGpt = 6, kPmt = ACK };

enum class Copy { kMirror, kMain };

struct PMTHandle {
  uint32_t storage_type;
  DACommand read, write;
};
constexpr PMTHandle kPMTHandles[] = {
    {HW_STORAGE_NOR, DA_NOR_READ_PMT_CMD, DA_NOR_WRITE_PMT_CMD},
    {HW_STORAGE_NAND, DA_NAND_READ_PMT_CMD, DA_NAND_WRITE_PMT_CMD},
    {HW_STORAGE_EMMC, DA_SDMMC_READ_PMT_CMD, DA_SDMMC_WRITE_PMT_CMD},
    {HW_STORAGE_SDMMC, DA_SDMMC_READ_PMT_CMD, DA_SDMMC_WRITE_PMT_CMD},
};

// Null for a storage that can't hold a PMT.
const PMTHandle* FindPMTHandle(uint32_t storage_type) {
  const auto row = std::ranges::find(kPMTHandles, storage_type, &PMTHandle::storage_type);
  if (row != std::end(kPMTHandles)) return row;
  FuncTrace(TraceKind::kError)
      .Print("No storage(%s) is found.", HWStorageTypeToString(storage_type));
  return nullptr;
}

void Dump(const char* title, const Records& records) {
  for (size_t i = 0; i < records.size(); ++i) {
    const PART_INFO& part = records[i];
    VelkTrace(TraceKind::kDebug)
        .Print("%s[%-2zu](%-14s) - offset (0x%016lX) - size (0x%016lX) - part_id (0x%X)", title, i,
               part.name, part.begin_addr, part.length, part.part_id);
  }
}

// Behind the agent's first answer. Nothing for a length that is refused, or 0.
template <class Record>
std::optional<Records> ReadRecords(AgentExchange& x) {
  const uint32_t length = x.Read32(S_DL_READ_PT_FAIL);
  std::vector<Record> received(std::min<size_t>(length / sizeof(Record), kMostPartitions));
  if (length != received.size() * sizeof(Record)) {
    FuncTrace(TraceKind::kError)
        .Print("%s: total_len(%u), entry_len(%zu).",
               length % sizeof(Record) != 0 ? "Size not match" : "Insufficient memory", length,
               sizeof(Record));
    x.Write8(S_DL_READ_PT_FAIL, NACK);
    return std::nullopt;
  }
  x.Write8(S_DL_READ_PT_FAIL, ACK);
  if (length != 0) x.Read(S_DL_READ_PT_FAIL, received.data(), length);
  x.Write8(S_DL_READ_PT_FAIL, ACK);
  if (!x.ok() || length == 0) return std::nullopt;
  Records records;
  for (const Record& record : received) records.push_back(ToPartInfo(record));
  Dump("PART", records);
  return records;
}

STATUS_E CMD_WritePartitionInfo(DA_cmd& da, DACommand command, const Records& records, Copy copy) {
  constexpr uint32_t kAnswerTime = 3000;
  FuncTrace().Print("send DA_WRITE_PARTITION_CMD(0x%02X). ", command);
  AgentExchange x(da);
  x.Write8(2, command);
  x.Permission(3, 4);
  x.Write32(5, static_cast<uint32_t>(records.size()));
  x.Ack(6, 7);
  for (const PART_INFO& info : records) {
    const PMT_PART_INFO record = ToPmtPartInfo(info);
    x.Write(6, &record, sizeof(record));
    const uint8_t answer = x.Read8(7, kAnswerTime);
    // An agent that has had enough before the last record would write a table without the rest.
    if (!x.ok() || answer == CONT_CHAR || (answer == ACK && &info == &records.back())) continue;
    FuncTrace(TraceKind::kError).Print("Something Wrong: 0x%02X after %s", answer, info.name);
    x.Fail(6);
  }
  x.Write32(7, copy == Copy::kMain);
  x.Read8(6);  // says nothing
  x.Permission(8, 8, kAnswerTime);
  if (x.ok())
    FuncTrace().Print("(%s) Partition table Done ...", copy == Copy::kMain ? "UPDATE" : "NEW");
  return MapStepResult(x.result(), S_DL_WRITE_PT_FAIL);
}

STATUS_E GPTWriteCmd(DA_cmd& da, const Records& records, Copy copy) {
  AgentExchange x(da);
  x.Write8(1, DA_WRITE_GPT_CMD);
  x.Permission(1, 1);
  x.Write8(1, copy == Copy::kMirror);
  x.Write32(1, static_cast<uint32_t>(records.size()));
  x.Write(1, records.data(), static_cast<uint32_t>(records.size() * sizeof(PART_INFO)));
  x.Permission(1, 1);
  return MapFailure(x.result(), S_DL_WRITE_PT_FAIL);
}

// An agent may have kept less of a name: 16 characters, with or without the end, one size of
// letters, or nothing. Some fill names up with blanks.
bool IsSameName(std::string_view wanted, std::string_view found) {
  found = found.substr(0, found.find_last_not_of(" \xFF") + 1);
  if (found.empty()) return true;
  if (found.size() == 15 || found.size() == 16) wanted = wanted.substr(0, found.size());
  return sys::EqualsIgnoringCase(wanted, found);
}

STATUS_E WriteTable(DA_cmd& da, uint32_t storage_type, bool is_gpt, const Records& records,
                    Copy copy) {
  STATUS_E result = S_UNDEFINED_ERROR;
  if (is_gpt) {
    result = GPTWriteCmd(da, records, copy);
  } else if (const PMTHandle* const handle = FindPMTHandle(storage_type)) {
    result = CMD_WritePartitionInfo(da, handle->write, records, copy);
  }
  if (result != S_DONE) {
    FuncTrace(TraceKind::kError)
        .Print("Update %s PT failed, ret(%u)!", copy == Copy::kMain ? "main" : "mirror", result);
  }
  return result;
}

}  // namespace

// S_DONE while the agent is in step, also when it has no table or one that can't be right.
STATUS_E PTCmd::ReadPTInfos(uint32_t storage_type, uint8_t* kind) {
  m_table.reset();
  m_storage_type = storage_type;
  const PMTHandle* const handle = FindPMTHandle(storage_type);
  AgentExchange x(m_da);
  x.Write8(S_DL_READ_PT_FAIL, handle ? handle->read : DA_SDMMC_READ_PMT_CMD);
  *kind = x.Read8(S_DL_READ_PT_FAIL);
  if (*kind == kPmt) {
    m_table = ReadRecords<PMT_PART_INFO>(x);
  } else if (*kind == kGpt || *kind == kGptWantsMirror || *kind == kGptWantsMain ||
             *kind == kOtherGpt) {
    m_table = ReadRecords<PART_INFO>(x);
  } else {
    const uint32_t reason = x.Read32(S_DL_READ_PT_FAIL);
    if (x.ok()) FuncTrace(TraceKind::kWarning).Print("Invalid PT, error_code(%u).", reason);
  }
  if (!x.ok()) FuncTrace(TraceKind::kError).Print("Read data failed!");
  return x.result();
}

STATUS_E PTCmd::ReadPT(uint32_t storage_type, std::vector<PART_INFO>* records) {
  uint8_t kind = 0;
  const bool is_known = m_table && m_storage_type == storage_type;
  const STATUS_E result = is_known ? S_DONE : ReadPTInfos(storage_type, &kind);
  if (result != S_DONE) return result;
  if (!m_table) return S_DL_READ_PT_FAIL;
  *records = *m_table;
  return S_DONE;
}

// Part ids take no part.
bool PTCmd::IsPTChanged(const std::vector<PART_INFO>& wanted) const {
  if (!m_table || m_table->size() != wanted.size()) return true;
  const auto [host, target] =
      std::ranges::mismatch(wanted, *m_table, [](const PART_INFO& a, const PART_INFO& b) {
        return a.begin_addr == b.begin_addr && a.length == b.length && IsSameName(a.name, b.name);
      });
  if (host == wanted.end()) return false;
  const FuncTrace trace(TraceKind::kWarning);
  trace.Print("Name: Host(%s) VS Target(%s)", host->name, target->name);
  trace.Print("Begin addr: Host(0x%016lX) VS Target(0x%016lX)", host->begin_addr,
              target->begin_addr);
  trace.Print("Len: Host(0x%016lX) VS Target(0x%016lX)", host->length, target->length);
  trace.Print("Part ID: Host(%u) VS Target(%u).", host->part_id, target->part_id);
  return true;
}

STATUS_E PTCmd::UpdatePT(uint32_t storage_type, bool is_gpt,
                         const std::vector<RomFile>& partitions) {
  if (partitions.empty()) {
    FuncTrace(TraceKind::kError).Print("Invalid ROM list");
    return S_DL_WRITE_PT_FAIL;
  }
  Records wanted;
  for (const RomFile& rom : partitions) {
    wanted.push_back(
        {{}, rom.m_begin_addr, rom.m_partition_size, static_cast<uint16_t>(rom.m_part_id), {}});
    CopyText(rom.m_name, wanted.back().name);
  }
  uint8_t kind = 0;
  STATUS_E result = ReadPTInfos(storage_type, &kind);
  if (result != S_DONE) return result;
  const bool is_changed = IsPTChanged(wanted);
  FuncTrace().Print("is_pt_changed=%d, gpt_type=%d", is_changed, kind);
  if (is_changed) Dump("NEW_PART", wanted);

  if (is_changed || kind == kGptWantsMirror) {
    result = WriteTable(m_da, storage_type, is_gpt, wanted, Copy::kMirror);
  }
  if (result == S_DONE && (is_changed || kind == kGptWantsMain)) {
    result = WriteTable(m_da, storage_type, is_gpt, wanted, Copy::kMain);
    m_table = std::move(wanted);
  }
  if (result != S_DONE) m_table.reset();
  return result;
}

STATUS_E PTCmd::load_exist_part_tab(uint32_t storage_type, std::vector<PART_INFO>* records) {
  if (!FindPMTHandle(storage_type)) return S_UNDEFINED_ERROR;
  const STATUS_E result = ReadPT(storage_type, records);
  if (result != S_DONE) return result;
  const auto empty = std::ranges::find(*records, uint64_t{0}, &PART_INFO::length);
  if (empty == records->end()) {
    FuncTrace(TraceKind::kError).Print("The table may be corrupted!");
    return S_PART_NO_VALID_TABLE;
  }
  records->erase(empty + 1, records->end());
  return S_DONE;
}

}  // namespace burnkit
