#include "BurnkitLib/storage/nand_download.h"

#include <algorithm>

#include "BurnkitLib/agent/agent_exchange.h"
#include "BurnkitLib/agent/command_codes.h"
#include "BurnkitLib/host/debugconf.h"
#include "BurnkitLib/host/progress.h"
#include "BurnkitLib/storage/image_checksum.h"
#include "CommonUtility/stop_word.h"

namespace burnkit {
namespace {

constexpr uint32_t kUsualPacket = 0x100000;
constexpr uint32_t kFtlPacket = 0x100800;
constexpr uint32_t kYaffsPages = 10;  // in a packet
constexpr uint32_t kMostRetries = 3;
constexpr uint32_t kProgrammingTime = 120000;
constexpr uint32_t kPostProcessTime = 30000;

bool IsTransmissionError(STATUS_E status) {
  return status >= S_DA_UART_GET_DATA_TIMEOUT && status <= S_DA_UART_RX_BUF_FULL;
}

// The packets of all images of one command. Each is its data and their sum. The agent accepts it,
// and is then told whether to go on: a stop request has to wait for that.
class PacketSender {
 public:
  PacketSender(DA_cmd& da, const Burnkit_Download_Arg& arg, uint64_t total)
      : m_da(da),
        m_arg(arg),
        m_total(total),
        m_progress(total, arg.m_nand_write_param != 0 ? arg.m_nand_write_param
                                                      : da.EstimateProgressSteps(total)) {}

  STATUS_E SendImage(const RomFile& rom, uint32_t packet_length, RomUnitCheckSum* sum);

 private:
  STATUS_E SendPacket(std::span<const uint8_t> data, uint64_t number);
  void Count(const RomFile& rom, uint64_t length);

  DA_cmd& m_da;
  const Burnkit_Download_Arg& m_arg;
  const uint64_t m_total;
  const bool m_traces_progress = debugconf::instance().get_bool("nand_write_image.progress", false);
  Progress m_progress;
  uint64_t m_sent = 0;
};

STATUS_E PacketSender::SendPacket(std::span<const uint8_t> data, uint64_t number) {
  const FuncTrace error(TraceKind::kError);
  AgentExchange x(m_da, /*check_stop=*/false);
  for (uint32_t retries = 0; x.ok(); ++retries) {
    // When the port takes only a part, the agent asks for the packet again.
    AgentExchange packet(m_da, /*check_stop=*/false);
    packet.Write(1, data.data(), static_cast<uint32_t>(data.size()));
    packet.Write16(1, CalcCheckSum16(data));
    if (x.Read8(9) == CONT_CHAR) break;
    if (!x.ok()) error.Print("PKT[%lu]: wait for CONT_CHAR(0x%02X) timeout!", number, CONT_CHAR);
    const STATUS_E status = static_cast<STATUS_E>(x.Read32(10));
    if (!x.ok()) break;
    if (!IsTransmissionError(status)) {
      error.Print("PKT[%lu]: \"%s\"(%d), abort transmission!", number, StatusToString(status),
                  status);
      return status != S_DONE ? status : 10;
    }
    x.Ack(14, 15);  // it has emptied its buffer
    if (retries == kMostRetries) {
      error.Print("PKT[%lu]: Retry(%u): stop to re-transmit! retry %u times fail!", number, retries,
                  retries);
      m_da.WriteNumber<uint8_t>(NACK, DA_cmd::kTimeout, /*check_stop=*/false);
      return 13;
    }
    FuncTrace(TraceKind::kWarn)
        .Print("PKT[%lu]: Retry(%u): \"%s\"(%d) received, start to re-transmit.", number,
               retries + 1, StatusToString(status), status);
    x.Write8(16, CONT_CHAR);
  }
  if (!x.ok()) return x.result();
  if (HoldsStop(m_da.stopflag())) return EndEarly(m_da, S_STOP);
  x.Write8(9, ACK);
  if (!x.ok()) error.Print("CONT transmission fails!!");
  return x.result();
}

void PacketSender::Count(const RomFile& rom, uint64_t length) {
  m_sent += length;
  if (!m_progress.Reaches(m_sent)) return;
  if (m_traces_progress) {
    VelkTrace().Print("DA_cmd::CMD_NAND_WriteImage(%s): (%10lu/%10lu = %u%%)", rom.m_name.c_str(),
                      m_sent, m_total, m_progress.percent());
  }
  if (m_arg.m_cb_download_flash) {
    m_arg.m_cb_download_flash(m_progress.percent(), m_sent, m_total, m_arg.m_cb_download_flash_arg);
  }
}

STATUS_E PacketSender::SendImage(const RomFile& rom, uint32_t packet_length, RomUnitCheckSum* sum) {
  const FileLoadUnit& unit = rom.m_flu;
  DLBufReader reader(unit, packet_length, sum);
  STATUS_E result = StartReading(reader, rom, packet_length);
  uint64_t sent = 0;
  while (result == S_DONE && sent < unit.length()) {
    const std::span<const uint8_t> data = reader.GetDLBuf();
    if (data.size() != std::min<uint64_t>(packet_length, unit.length() - sent)) {
      FuncTrace(TraceKind::kError).Print("GetDLBuf() is not ready!");
      return unit.IsFileUpdated() ? S_BKHND_FILE_IS_UPDATED : S_BK_FS_READ_FAIL;
    }
    result = SendPacket(data, sent / packet_length);
    if (result != S_DONE) break;
    sent += data.size();
    Count(rom, data.size());
  }
  FuncTrace(result == S_DONE ? TraceKind::kDebug : TraceKind::kError)
      .Print("(%u%%): %lu bytes sent, total_bytes=%lu/%lu.", m_progress.percent(), sent, m_sent,
             m_total);
  return result == S_DONE && !DoRomBufferCheck(rom, sum->GetCheckSum()) ? 26 : result;
}

uint32_t AgreeOnYaffsPackets(AgentExchange& x, const RomFile& rom, RomUnitCheckSum* sum) {
  const uint32_t page_size = x.Read32(21);
  if (x.ok()) FuncTrace().Print("Get page size (0x%08X)=%u. ", page_size, page_size);
  if (page_size != 2048 && page_size != 4096) x.Fail(23);
  if (!x.ok()) return 0;
  const uint32_t spare_size = SpareSize(page_size);
  if (rom.m_flu.length() % (page_size + spare_size) != 0) {
    FuncTrace(TraceKind::kError)
        .Print("YAFFS image(%s) size(%lu) is not alignment by page+spare size(%u)",
               rom.m_name.c_str(), rom.m_flu.length(), page_size + spare_size);
    x.Fail(S_BK_NAND_READLEN_NOT_PAGE_ALIGNMENT);
  }
  sum->SetNandImage(rom.m_rom_type, page_size, spare_size);
  const uint32_t packet_length = kYaffsPages * (page_size + spare_size);
  x.Write32(24, packet_length);
  return packet_length;
}

uint32_t AgreeOnPackets(AgentExchange& x, const RomFile& rom, RomUnitCheckSum* sum) {
  if (rom.m_rom_type == YAFFS_IMG) return AgreeOnYaffsPackets(x, rom, sum);
  if (rom.m_rom_type != FTL20_IMG) return kUsualPacket;
  x.Write32(25, kFtlPacket);
  return kFtlPacket;
}

// A target that gets its first download has more to do.
void AwaitPostProcess(AgentExchange& x, const Burnkit_Download_Arg& arg) {
  if (x.Read8(20) != NACK) return;
  FuncTrace().Print("proceed 1st time download post-process ... (it takes about 10~15 seconds) ");
  if (arg.m_cb_security_post_process_notify) {
    arg.m_cb_security_post_process_notify(arg.m_cb_security_post_process_notify_arg);
  }
  x.Read8(21, kPostProcessTime);
}

}  // namespace

STATUS_E CMD_NAND_WriteImage(DA_cmd& da, const Layout& layout, uint8_t checksum_level,
                             const Burnkit_Download_Arg& arg) {
  if (std::ranges::none_of(layout.m_rom_list, &RomFile::m_enable)) return 1;
  const std::vector<size_t> images = layout.FlashImages();
  for (const size_t index : images) {
    const RomFile& rom = layout.m_rom_list[index];
    if (rom.IsLoaded()) continue;
    FuncTrace(TraceKind::kError).Print("[%zu]: %s is not loaded yet!", index, rom.m_name.c_str());
    return 2;
  }
  FuncTrace().Print("send DA_WRITE_CMD(0x%02X). ", DA_WRITE_CMD);
  AgentExchange x(da);
  x.Write8(3, DA_WRITE_CMD);
  x.Permission(4, 5);
  x.Write32(6, kUsualPacket);
  if (!x.ok()) return x.result();
  const DownloadProgress whom{arg.m_cb_download_flash_init, arg.m_cb_download_flash_init_arg};
  PacketSender sender(da, arg, BeginProgress(layout, images, whom).total);
  x.Permission(7, 8);    // it has read the boot loader's header
  x.Permission(99, 98);  // and its table of bad blocks

  for (const size_t index : images) {
    const RomFile& rom = layout.m_rom_list[index];
    // It has found the image's blocks.
    x.Consent({.no_answer = 9, .no_status = 10, .refused = 11, .other = 12});
    RomUnitCheckSum& sum = UpdateCheckSumObjMap(da, rom.m_name);
    const uint32_t packet_length = AgreeOnPackets(x, rom, &sum);
    if (!x.ok()) return x.result();
    FuncTrace().Print("\"%s\": begin addr (0x%08lx), %lu bytes, PACKET_LENGTH(0x%08X).",
                      rom.m_name.c_str(), rom.m_begin_addr, rom.m_flu.length(), packet_length);
    x.Fail(sender.SendImage(rom, packet_length, &sum));
  }

  x.Ack(17, 18, kProgrammingTime);
  AwaitPostProcess(x, arg);
  const uint8_t verifies = checksum_level & kVerifyAtEnd;
  x.Write8(22, verifies);
  x.Permission(23, 24);
  if (!x.ok()) return x.result();
  FuncTrace().Print(verifies ? "start to calculate checksum!" : "checksum is skipped!");
  if (!verifies) return S_DONE;
  const STATUS_E result = VerifyImageChecksum(da, layout, ChecksumProgress::Of(arg));
  if (result != S_DONE) FuncTrace(TraceKind::kError).Print("VerifyImageChecksum() failed");
  return MapFailure(result, 25);
}

STATUS_E CMD_NAND_WriteData(DA_cmd& da, const NandBlocks& blocks, std::span<const uint8_t> data,
                            const TransferProgress& whom) {
  FuncTrace().Print(
      "%u - %u (%u blocks, containerLength=%u, inputLength=%zu) addr(%s), program(%s), "
      "packetlength=%u",
      blocks.start, blocks.start + blocks.count - 1, blocks.count, blocks.container_length,
      data.size(), AddrTypeFlagToString(blocks.addr_type), ProgramFlagToString(blocks.program_flag),
      blocks.packet_length);
  if (data.empty()) return 1;
  AgentExchange x(da);
  x.Write8(2, DA_NAND_WRITE_DATA_CMD);
  x.Write8(3, blocks.addr_type);
  x.Write8(4, blocks.program_flag);
  x.Write32(5, blocks.start);
  x.Write32(6, blocks.count);
  x.Write32(7, blocks.packet_length);
  x.Write32(8, blocks.container_length);
  x.Consent({.no_answer = 9, .no_status = 10, .refused = 11, .other = 12});
  return x.ok() ? SendDataWithRetransmission(da, data, blocks.packet_length, whom) : x.result();
}

}  // namespace burnkit
