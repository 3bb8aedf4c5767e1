// Copying a stretch of the target's storage to the host.
#include <algorithm>
#include <vector>

#include "BurnkitLib/agent/commands.h"
#include "BurnkitLib/agent/exchange.h"
#include "BurnkitLib/host/progress.h"
#include "BurnkitLib/host/trace.h"
#include "BurnkitLib/images/rb_handle.h"
#include "BurnkitLib/images/rom_checksum.h"
#include "CommonUtility/IoStreams.h"

namespace burnkit {
namespace {

using VELK_IO_BASE::IO_Base;
using VELK_IO_BASE::IO_BUFFER;
using VELK_IO_BASE::IO_FILE;

constexpr uint8_t DA_READ_CMD = 0xD6;
constexpr uint8_t DA_NAND_READPAGE_CMD = 0xDF;
constexpr uint8_t kHostOS = 0x0B;
constexpr uint32_t kSectorSize = 512;
constexpr uint32_t kLongestPacket = 16u << 20;

// What the agent is about to send, in packets that each end with their sum.
struct Stretch {
  uint64_t length = 0;
  uint32_t packet_length = 0;
  uint8_t ask_again = NACK;     // makes the agent repeat a packet
  bool can_be_stopped = false;  // the agent ends at STOP_CHAR
};

STATUS_E ReceivePacket(DA_cmd& da, uint8_t ask_again, std::span<uint8_t> packet) {
  const auto data = packet.first(packet.size() - 2);
  for (int retry = 0;; ++retry) {
    const STATUS_E result = da.ReadData(packet.data(), static_cast<uint32_t>(packet.size()));
    if (result == S_STOP) return S_STOP;
    const uint16_t sum = static_cast<uint16_t>(packet[data.size()] << 8 | packet.back());
    if (result == S_DONE && sum == CalcCheckSum16(data)) return S_DONE;
    FuncTrace(TraceKind::kWarning).Print("Retry(%d): ReadData()=%d", retry, result);
    // The rest of a packet that broke off must not pass for the next one.
    if (result != S_DONE && da.com().Reopen() != 0) return 13;
    if (retry == 3) return 15;
    const STATUS_E asked = da.WriteNumber(ask_again);
    if (asked != S_DONE) return MapFailure(asked, 16);
  }
}

STATUS_E ReceiveStretch(DA_cmd& da, const Stretch& stretch, IO_Base& output,
                        const Burnkit_Readback_Arg& arg) {
  std::vector<uint8_t> packet(std::min<uint64_t>(stretch.packet_length, stretch.length) + 2);
  Progress progress(stretch.length, arg.m_progress_steps != 0
                                        ? arg.m_progress_steps
                                        : da.EstimateProgressSteps(stretch.length));
  Steps steps;
  for (uint64_t offset = 0; offset < stretch.length && steps.ok();) {
    const uint32_t length =
        static_cast<uint32_t>(std::min<uint64_t>(packet.size() - 2, stretch.length - offset));
    std::size_t written = 0;
    steps.Do(12, [&] { return ReceivePacket(da, stretch.ask_again, {packet.data(), length + 2}); });
    steps.Do(17, [&] {
      const std::string_view data(reinterpret_cast<const char*>(packet.data()), length);
      return output.Write(data, &written) && written == length ? 0 : 1;
    });
    if (!steps.ok()) break;
    offset += length;
    if (progress.Reaches(offset) && arg.m_cb_readback_flash) {
      arg.m_cb_readback_flash(progress.percent(), offset, stretch.length,
                              arg.m_cb_readback_flash_arg);
    }
    steps.Do(18, [&] { return da.WriteNumber<uint8_t>(ACK); });
  }
  if (steps.result() == S_STOP && stretch.can_be_stopped) {
    da.WriteNumber<uint8_t>(STOP_CHAR, DA_cmd::kTimeout, /*check_stop=*/false);
  }
  return steps.result();
}

// Both forms begin alike and end when the agent has said what it will send.
STATUS_E AskForSectors(DA_cmd& da, const RB_ENTRY& entry, uint32_t storage_type, Stretch* stretch) {
  Exchange x(da);
  x.Write8(4, DA_READ_CMD);
  x.Write8(5, kHostOS);
  x.Write8(5, static_cast<uint8_t>(storage_type));
  x.Write64(6, entry.m_readback_addr);
  x.Write64(7, entry.m_readback_len);
  x.Permission(8, 9);
  x.Write32(11, stretch->packet_length);
  return x.result();
}

STATUS_E AskForPages(DA_cmd& da, const RB_ENTRY& entry, Stretch* stretch) {
  Exchange x(da);
  x.Write8(4, DA_NAND_READPAGE_CMD);
  x.Write8(5, static_cast<uint8_t>(entry.m_read_flag));
  x.Write8(5, static_cast<uint8_t>(entry.m_addr_type));
  x.Write64(6, entry.m_readback_addr);
  x.Write64(7, entry.m_readback_len);
  x.Write32(8, 0);  // no containers
  x.Permission(8, 9);
  const uint32_t page_size = x.Read32(8);
  x.Read32(8);                        // the spare size
  const uint32_t unit = x.Read32(8);  // what is read of each page
  if (page_size == 0 || unit == 0 || unit > kLongestPacket) x.Fail(8);
  if (!x.ok()) return x.result();
  const uint32_t pages = std::clamp(stretch->packet_length / page_size, 1u, kLongestPacket / unit);
  x.Write32(11, pages);
  *stretch = {x.Read64(12), pages * unit, CONT_CHAR, true};
  return x.result();
}

STATUS_E CheckAlignment(const RB_ENTRY& entry, uint32_t unit) {
  if (entry.m_readback_addr % unit != 0) return S_BK_NAND_READADDR_NOT_PAGE_ALIGNMENT;
  if (entry.m_readback_len % unit != 0) return S_BK_NAND_READLEN_NOT_PAGE_ALIGNMENT;
  return S_DONE;
}

}  // namespace

STATUS_E CMD_ReadBack(DA_cmd& da, const RB_HANDLE& list, const RB_ENTRY& entry,
                      const Burnkit_Readback_Arg& arg) {
  uint32_t unit = kSectorSize;
  switch (arg.m_storage_type) {
    case HW_STORAGE_NOR:
      unit = 1;
      break;
    case HW_STORAGE_NAND:
      unit = std::max(list.m_nand_page_size, 1u);
      break;
    case HW_STORAGE_EMMC:
    case HW_STORAGE_SDMMC:
      break;
    default:
      return S_UNSUPPORTED_OPERATION;
  }
  const STATUS_E aligned = CheckAlignment(entry, unit);
  if (aligned != S_DONE) return aligned;

  std::unique_ptr<IO_Base> output;
  if (entry.m_rb_type == RB_TO_FILE) {
    output = std::make_unique<IO_FILE>(entry.m_filepath, "wb");
  } else {
    if (entry.m_readback_len > entry.m_buf_len) return S_BUF_SIZE_TOO_SMALL;
    output = std::make_unique<IO_BUFFER>(reinterpret_cast<char*>(entry.m_buf), entry.m_buf_len);
  }
  if (!output->IsOK()) {
    FuncTrace(TraceKind::kError).Print("no place for the data: \"%s\"", entry.m_filepath.c_str());
    return 3;
  }
  if (arg.m_cb_readback_flash_init) {
    arg.m_cb_readback_flash_init(arg.m_storage_type, entry.m_readback_addr, entry.m_readback_len,
                                 entry.m_rb_type == RB_TO_FILE ? entry.m_filepath.c_str() : nullptr,
                                 arg.m_cb_readback_flash_init_arg);
  }

  Stretch stretch{entry.m_readback_len, list.m_packet_length};
  STATUS_E result = arg.m_storage_type == HW_STORAGE_NAND
                        ? AskForPages(da, entry, &stretch)
                        : AskForSectors(da, entry, arg.m_storage_type, &stretch);
  if (result == S_DONE) result = ReceiveStretch(da, stretch, *output, arg);
  FuncTrace().Print("%llu bytes from 0x%016llX, ret(%d)",
                    static_cast<unsigned long long>(stretch.length),
                    static_cast<unsigned long long>(entry.m_readback_addr), result);
  return result;
}

}  // namespace burnkit
