#include "BurnkitLib/storage/flash_access.h"

#include <algorithm>
#include <memory>
#include <optional>
#include <vector>

#include "BurnkitLib/agent/commands.h"
#include "BurnkitLib/agent/readback.h"
#include "BurnkitLib/host/steps.h"
#include "BurnkitLib/host/trace.h"
#include "BurnkitLib/storage/nand_download.h"
#include "BurnkitLib/storage/nor_download.h"
#include "System/file.h"

namespace burnkit {
namespace {

using ReadArg = Burnkit_ReadFlashMemory_Arg;
using WriteArg = Burnkit_WriteFlashMemory_Arg;
using Bytes = std::span<const uint8_t>;

constexpr uint64_t kSector = 512;

STATUS_E Invalid(const char* why, std::source_location where = std::source_location::current()) {
  FuncTrace(TraceKind::kError, where).Print("%s", why);
  return S_INVALID_ARGUMENTS;
}

// Nothing for a range that 64 bits can't count.
std::optional<Stretch> InBytes(uint32_t mode, uint64_t address, uint64_t length, uint64_t block) {
  const uint64_t unit = mode == ADDRESSING_MODE_BLOCK ? block : 1;
  const uint64_t limit = INT64_MAX / unit;
  if (address > limit || length > limit - address) return std::nullopt;
  return Stretch{address * unit, length * unit};
}

uint64_t RoundUp(uint64_t value, uint64_t unit) { return (value + unit - 1) / unit * unit; }

TransferProgress ProgressOf(const WriteArg& arg) {
  return {arg.m_cb_progress, arg.m_cb_progress_arg};
}

Burnkit_Readback_Arg ReadbackOf(const ReadArg& arg, uint32_t storage_type) {
  Burnkit_Readback_Arg readback{};
  readback.m_storage_type = storage_type;
  readback.m_cb_readback_flash = arg.m_cb_progress;
  readback.m_cb_readback_flash_arg = arg.m_cb_progress_arg;
  return readback;
}

RB_ENTRY ToBuffer(const Stretch& range, void* buffer) {
  RB_ENTRY entry;
  entry.m_rb_type = RB_TO_BUF;
  entry.m_buf = static_cast<uint8_t*>(buffer);
  entry.m_readback_addr = range.offset;
  entry.m_readback_len = entry.m_buf_len = range.length;
  return entry;
}

// From NOR, eMMC and SD, to the output that `arg` names.
STATUS_E ReadRange(DA_cmd& da, uint32_t storage_type, const Stretch& range, const ReadArg& arg) {
  RB_ENTRY entry = ToBuffer(range, arg.m_output);
  if (arg.m_output_type == FLASH_DATA_FILE) {
    entry.m_rb_type = RB_TO_FILE;
    entry.m_filepath = static_cast<const char*>(arg.m_output);
  }
  return MapFailure(CMD_ReadBack(da, RB_HANDLE(), entry, ReadbackOf(arg, storage_type)),
                    S_BK_READBACK_FAIL);
}

// --- NOR

// Asks the agent about its blocks. The first failure stays, and makes all later answers 0.
class NorMap : public Steps {
 public:
  NorMap(DA_cmd& da, const DA_REPORT& report) : m_da(da), m_size(report.m_nor_flash_size) {}

  uint64_t AddressOf(uint64_t block) { return Ask(CMD_NOR_ConvertBlockIndexToAddress, block); }
  uint64_t BlockOf(uint64_t address) { return Ask(CMD_NOR_ConvertAddressToBlockIndex, address); }
  // Where some blocks lie. No length of the agent's is believed that the flash can't have.
  Stretch Blocks(uint64_t first, uint64_t count) {
    const uint64_t begin = AddressOf(first), end = AddressOf(first + count);
    Require(begin < end && end - begin <= m_size);
    return {begin, end - begin};
  }
  void Require(bool is_sound) {
    if (ok() && !is_sound) Fail(Invalid("no such blocks!"));
  }

 private:
  uint64_t Ask(STATUS_E (*convert)(DA_cmd&, uint32_t, uint32_t*), uint64_t from) {
    uint32_t to = 0;
    Require(from <= UINT32_MAX);
    Do(S_INVALID_ARGUMENTS, [&] { return convert(m_da, static_cast<uint32_t>(from), &to); });
    return to;
  }

  DA_cmd& m_da;
  const uint32_t m_size;
};

STATUS_E NORFlashReader(DA_cmd& da, const DA_REPORT& report, const ReadArg& arg, Stretch* range) {
  NorMap map(da, report);
  map.Require(arg.m_address <= UINT32_MAX && arg.m_length <= UINT32_MAX);
  *range = arg.m_addr_mode == ADDRESSING_MODE_BLOCK ? map.Blocks(arg.m_address, arg.m_length)
                                                    : Stretch{arg.m_address, arg.m_length};
  return map.ok() ? ReadRange(da, HW_STORAGE_NOR, *range, arg) : map.result();
}

// Blocks are erased whole: what the data leave of the first and the last is read before.
STATUS_E NORFlashWriter(DA_cmd& da, const DA_REPORT& report, const WriteArg& arg, Bytes data) {
  NorMap map(da, report);
  const bool by_block = arg.m_addr_mode == ADDRESSING_MODE_BLOCK;
  const uint64_t first_index = by_block ? arg.m_address : map.BlockOf(arg.m_address);
  const Stretch first = map.Blocks(first_index, 1);
  const uint64_t begin = by_block ? first.offset : arg.m_address;
  const uint64_t end = begin + data.size();
  const uint64_t last_index = map.BlockOf(end - 1);
  const Stretch last = last_index == first_index ? first : map.Blocks(last_index, 1);
  const uint64_t aligned_end = last.offset + last.length;
  const uint64_t aligned_length = aligned_end - first.offset;
  map.Require(first.offset <= begin && begin < first.offset + first.length &&
              first.offset <= last.offset && last.offset < end && end <= aligned_end &&
              first.length <= aligned_length && aligned_length <= report.m_nor_flash_size);
  if (!map.ok()) return map.result();
  FuncTrace().Print("Block-aligned address = 0x%08lX, Block-aligned length = 0x%08lX", first.offset,
                    aligned_length);

  std::vector<uint8_t> blocks(aligned_length);
  const auto keep = [&](const Stretch& block) {
    ReadArg into{};
    into.m_output = &blocks[block.offset - first.offset];
    return ReadRange(da, HW_STORAGE_NOR, block, into);
  };
  // The erased blocks lack what is kept of them until they are written to their ends.
  TransferProgress progress = ProgressOf(arg);
  STATUS_E result = S_DONE;
  if (begin != first.offset) {
    result = keep(first);
    progress.stops_from = first.length;
  }
  if (result == S_DONE && end != aligned_end) {
    result = keep(last);
    progress.stops_until = last.offset - first.offset;
  }
  if (result != S_DONE) return result;
  std::ranges::copy(data, &blocks[begin - first.offset]);
  result = CMD_NOR_WriteData(da, static_cast<uint32_t>(first.offset), blocks, progress);
  if (result != S_DONE) FuncTrace(TraceKind::kError).Print("Error(%u)", result);
  return MapFailure(result, S_BK_DOWNLOAD_FAIL);
}

// --- NAND

// What came before such an end has been transferred.
bool IsEndOfNand(STATUS_E result) {
  return result == S_DA_NAND_EXCEED_CONTAINER_LIMIT || result == S_DA_NAND_REACH_END_OF_FLASH;
}

STATUS_E NANDFlashReader(DA_cmd& da, const DA_REPORT& report, const ReadArg& arg,
                         uint64_t* delivered) {
  const uint64_t page = report.m_nand_pagesize, block = page * report.m_nand_pages_per_block;
  if (block == 0) return Invalid("the NAND has no pages!");
  const std::optional<Stretch> wanted =
      InBytes(arg.m_addr_mode, arg.m_address, arg.m_length, block);
  if (!wanted || wanted->length > report.m_nand_flash_size)
    return Invalid("more than the NAND has!");
  const uint64_t head = wanted->offset % page;
  const Stretch range{wanted->offset - head, RoundUp(head + wanted->length, page)};
  const auto pages = std::make_unique_for_overwrite<char[]>(range.length);

  RB_HANDLE list;
  list.m_nand_page_size = report.m_nand_pagesize;
  list.m_nand_spare_size = report.m_nand_sparesize;
  RB_ENTRY entry = ToBuffer(range, pages.get());
  entry.m_read_flag = NUTL_READ_PAGE_WITH_ECC;
  entry.m_container_len = arg.m_read_option;
  uint64_t read = 0;
  const STATUS_E result =
      CMD_NAND_ReadBack(da, list, entry, ReadbackOf(arg, HW_STORAGE_NAND), &read);
  if (result != S_DONE && !IsEndOfNand(result)) return MapFailure(result, S_BK_READBACK_FAIL);
  if (read <= head) return result;

  const std::string_view bytes(pages.get() + head, std::min(wanted->length, read - head));
  if (arg.m_output_type == FLASH_DATA_BUFFER) {
    std::ranges::copy(bytes, static_cast<char*>(arg.m_output));
  } else if (!sys::ReplaceFile(static_cast<const char*>(arg.m_output), bytes)) {
    return S_UNDEFINED_ERROR;
  }
  *delivered = bytes.size();
  return result;
}

STATUS_E NANDFlashWriter(DA_cmd& da, const DA_REPORT& report, const WriteArg& arg, Bytes data) {
  const bool with_spare = arg.m_write_flag == 1;
  const bool is_logical = arg.m_addr_mode == ADDRESSING_MODE_LOGICAL;
  const uint64_t pages = report.m_nand_pages_per_block, block = pages * report.m_nand_pagesize;
  if (block == 0) return Invalid("the NAND has no pages!");
  const uint32_t packet_length =
      report.m_nand_pagesize + (with_spare ? report.m_nand_sparesize : 0);
  const uint64_t start = arg.m_address / block, head = arg.m_address % block;
  if (head != 0 && (with_spare || !is_logical)) return Invalid("the address begins no block!");
  const uint64_t length = RoundUp(head + data.size(), pages * packet_length);
  if (start > UINT32_MAX || length > UINT32_MAX) return Invalid("more than 32 bits can tell!");

  std::vector<uint8_t> padded;
  if (length != data.size()) {
    padded.assign(length, 0xFF);
    std::ranges::copy(data, &padded[head]);
    data = padded;
  }
  const NandBlocks blocks{
      static_cast<uint32_t>(start),
      static_cast<uint32_t>(length / (pages * packet_length)),
      arg.m_container_length,
      uint8_t(is_logical ? NUTL_ADDR_LOGICAL : NUTL_ADDR_PHYSICAL),
      uint8_t(with_spare ? NUTL_PROGRAM_PAGE_SPARE_WITH_ECCENCODE : NUTL_PROGRAM_PAGE_ONLY),
      packet_length};
  const STATUS_E result = CMD_NAND_WriteData(da, blocks, data, ProgressOf(arg));
  if (result != S_DONE) FuncTrace(TraceKind::kError).Print("Error(%u)", result);
  return IsEndOfNand(result) ? result : MapFailure(result, S_BK_DOWNLOAD_FAIL);
}

// --- eMMC and SD

STATUS_E SDMMCFlashReader(DA_cmd& da, const ReadArg& arg, Stretch* range) {
  const std::optional<Stretch> bytes =
      InBytes(arg.m_addr_mode, arg.m_address, arg.m_length, kSector);
  if (!bytes || bytes->offset % kSector != 0 || bytes->length % kSector != 0) {
    return Invalid("no range of whole sectors!");
  }
  *range = *bytes;
  return ReadRange(da, HW_STORAGE_SDMMC, *range, arg);
}

STATUS_E SwitchTo(DA_cmd& da, uint32_t part) {
  const STATUS_E result = part == EMMC_PART_UNKNOWN ? S_DONE : CMD_SDMMC_SwitchPartition(da, part);
  if (result != S_DONE) {
    FuncTrace(TraceKind::kError)
        .Print("da_cmd.CMD_SDMMC_SwitchPartition(): fail! ret(%d). ", result);
  }
  return result;
}

// A file is read while it is sent.
STATUS_E SDMMCFlashWriter(DA_cmd& da, const DA_REPORT& report, const WriteArg& arg) {
  const std::optional<Stretch> place = InBytes(arg.m_addr_mode, arg.m_address, 0, kSector);
  if (!place || arg.m_region > UINT8_MAX) return Invalid("no such place!");
  const uint32_t packet_length = SdmmcPacketLength(report);
  const uint32_t part = arg.m_region != EMMC_PART_UNKNOWN ? arg.m_region : uint32_t{EMMC_PART_USER};
  if (arg.m_input_type == FLASH_DATA_BUFFER) {
    const STATUS_E result = SwitchTo(da, arg.m_region);
    if (result != S_DONE) return result;
    return CMD_SDMMC_WriteData(da, part, place->offset,
                               {static_cast<const uint8_t*>(arg.m_input), arg.m_length},
                               packet_length, ProgressOf(arg));
  }
  const char* const path = static_cast<const char*>(arg.m_input);
  const uint64_t length = sys::FileSize(path).value_or(0);
  std::unique_ptr<Iv_FileMgr> file = length != 0 ? CreateFileMgr(path, {}) : nullptr;
  if (!file) return Invalid("ObtainFileSize fail");
  CStreamIoMgr stream(std::move(file), packet_length);
  if (!stream.Start(0, length)) {
    FuncTrace(TraceKind::kError).Print("CStreamIoMgr::Start() failed, path(%s).", path);
    return S_UNDEFINED_ERROR;
  }
  const STATUS_E result = SwitchTo(da, arg.m_region);
  if (result != S_DONE) return result;
  return CMD_SDMMC_WriteData(da, part, place->offset, stream, length, packet_length,
                             ProgressOf(arg));
}

}  // namespace

STATUS_E ReadFlash(DA_cmd& da, const DA_REPORT& report, const ReadArg& arg, uint64_t* delivered) {
  *delivered = 0;
  if (arg.m_length == 0) return Invalid("nothing to read!");
  if (arg.m_storage_type == HW_STORAGE_NAND) return NANDFlashReader(da, report, arg, delivered);
  Stretch range;
  const STATUS_E result = arg.m_storage_type == HW_STORAGE_NOR
                              ? NORFlashReader(da, report, arg, &range)
                              : SDMMCFlashReader(da, arg, &range);
  if (result == S_DONE) *delivered = range.length;
  return result;
}

STATUS_E WriteFlash(DA_cmd& da, const DA_REPORT& report, const WriteArg& arg) {
  const bool is_nand = arg.m_storage_type == HW_STORAGE_NAND;
  if (is_nand && arg.m_addr_mode == ADDRESSING_MODE_PHYSICAL) {
    VelkTrace(TraceKind::kError)
        .Print("NANDFlashWriter::Write(): Physical Address is not supported!!");
    return S_UNSUPPORTED_OPERATION;
  }
  const bool is_file = arg.m_input_type == FLASH_DATA_FILE;
  if (!is_file && arg.m_length == 0) return Invalid("nothing to write!");
  if (!is_nand && arg.m_storage_type != HW_STORAGE_NOR) return SDMMCFlashWriter(da, report, arg);

  const auto write = is_nand ? NANDFlashWriter : NORFlashWriter;
  if (!is_file) {
    if (arg.m_length > UINT32_MAX) return Invalid("more than 32 bits can tell!");
    return write(da, report, arg, {static_cast<const uint8_t*>(arg.m_input), arg.m_length});
  }
  const auto content = sys::ReadWholeFile(static_cast<const char*>(arg.m_input), UINT32_MAX);
  if (!content || content->empty()) return Invalid("ObtainFileSize fail");
  return write(da, report, arg,
               {reinterpret_cast<const uint8_t*>(content->data()), content->size()});
}

STATUS_E WriteSdmmc(DA_cmd& da, const DA_REPORT& report, uint32_t part, const RomFile& rom,
                    const TransferProgress& whom) {
  const STATUS_E result = SwitchTo(da, part);
  if (result != S_DONE) return result;
  return CMD_SDMMC_WriteData(da, part, rom, SdmmcPacketLength(report), whom);
}

uint32_t SdmmcPacketLength(const DA_REPORT& report) {
  constexpr uint32_t kLarge = 0x100000;
  return report.m_ext_ram_ret == S_DONE && report.m_ext_ram_size >= kLarge ? kLarge : 8192;
}

}  // namespace burnkit
