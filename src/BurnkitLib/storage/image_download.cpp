#include "BurnkitLib/storage/image_download.h"

#include "BurnkitLib/agent/agent_exchange.h"
#include "BurnkitLib/agent/command_codes.h"
#include "BurnkitLib/agent/commands.h"
#include "BurnkitLib/host/trace.h"
#include "BurnkitLib/storage/image_checksum.h"

namespace burnkit {
namespace {

constexpr uint32_t kValidationTime = 5000;
constexpr uint32_t kBootRecordPacket = 0x20000;
constexpr uint32_t kImageProgressSteps = 10000;

void SendRange(AgentExchange& x, const RomFile& rom, uint8_t checksum_level) {
  FuncTrace().Print(
      "send DA_SDMMC_WRITE_IMAGE_CMD(0x%02X). send checksum level(%X). send partition %s(0x%02X). "
      "Send begin address => 0x%016lX, Send image length => 0x%016lX",
      DA_SDMMC_WRITE_IMAGE_CMD, checksum_level, EmmcPartToString(rom.m_part_id), rom.m_part_id,
      rom.m_begin_addr, rom.m_flu.length());
  x.Write8(3, checksum_level);
  x.Write8(4, static_cast<uint8_t>(rom.m_part_id));
  x.Write64(5, rom.m_begin_addr);
  x.Write64(6, rom.m_flu.length());
}

void AwaitRangeValidation(AgentExchange& x) {
  if (x.ok()) FuncTrace().Print("wait for image range validation ...");
  x.Consent({.no_answer = 7, .no_status = 9, .refused = 10, .other = 8}, kValidationTime);
}

// `images` are all that this download writes.
STATUS_E AnnounceImage(DA_cmd& da, const RomFile& rom, size_t index, std::span<const size_t> images,
                       uint8_t checksum_level, uint32_t* packet_length) {
  const uint8_t image_status = DA_cmd::GetDLImageStatus(index, images.front(), images.back());
  AgentExchange x(da);
  x.Write8(2, DA_SDMMC_WRITE_IMAGE_CMD);
  x.Do(2, [&] { return SendPhoneInfo(da); });
  SendRange(x, rom, checksum_level);
  FuncTrace().Print("send index %zu,first: %zu, end %zu, dl_image_status(%d)", index,
                    images.front(), images.back(), image_status);
  x.Write8(13, static_cast<uint8_t>(index));
  x.Write8(14, image_status);
  *packet_length = x.Read32(9);
  AwaitRangeValidation(x);
  if (x.ok() && !DA_cmd::IsPacketLength(*packet_length)) {
    FuncTrace(TraceKind::kError).Print("invalid packet length(%u).", *packet_length);
    x.Write8(9, STOP_CHAR);  // instead of the first packet
    x.Fail(9);
  }
  return x.result();
}

STATUS_E PreDo_CMD_SDMMC_WriteData(DA_cmd& da, uint32_t part, uint64_t address, uint64_t length,
                                   uint32_t packet_length, const TransferProgress& whom) {
  FuncTrace().Print("0x%016lX - 0x%016lX (%lu bytes)", address, address + length - 1, length);
  if (length == 0 || packet_length == 0) return 1;
  AgentExchange x(da);
  if (whom.total == 0) {
    da.DropLateAnswers();
  } else if (DropCopies(da) == NACK) {
    x.Refusal(11);  // of the last packet before, which nobody has waited for
  }
  x.Write8(2, uint8_t{DA_SDMMC_WRITE_DATA_CMD});
  x.Do(2, [&] { return SendPhoneInfo(da); });
  x.Write8(3, 1);
  x.Write8(4, static_cast<uint8_t>(part));
  x.Write64(5, address);
  x.Write64(6, length);
  x.Write32(7, packet_length);
  uint8_t answer = x.Read8(8, kValidationTime);
  for (int copies = 0; answer == CONT_CHAR && copies < kMostCopies; ++copies) {
    answer = x.Read8(8, kValidationTime);  // CONT_CHAR was for an earlier packet
  }
  if (answer == NACK) x.Refused(static_cast<STATUS_E>(x.Read32(9)), 11);
  if (answer != ACK) x.Fail(11);
  if (!x.ok()) {
    FuncTrace(TraceKind::kError).Print("pre do CMD_SDMMC_WriteData fail.error(%d)", x.result());
  }
  return x.result();
}

}  // namespace

TransferProgress BeginProgress(const Layout& layout, std::span<const size_t> images,
                               const DownloadProgress& whom) {
  if (whom.init) whom.init(whom.init_arg, nullptr);
  TransferProgress progress{whom.progress, whom.progress_arg};
  for (const size_t index : images) progress.total += layout.m_rom_list[index].m_flu.length();
  return progress;
}

STATUS_E VerifyWrittenImage(DA_cmd& da, const RomFile& rom, size_t index) {
  FuncTrace().Print("Start Verify Download Image (%s)", rom.m_flu.filepath().c_str());
  const STATUS_E result = VerifyOneImageChecksum(da, rom);
  if (result != S_DONE) {
    FuncTrace(TraceKind::kError)
        .Print("VerifyOneImageChecksum() bin(%zu) failed, ret(%d)", index, result);
  }
  return MapStepResult(result, 12);
}

STATUS_E CMD_SDMMC_WriteImage(DA_cmd& da, const Layout& layout, uint8_t checksum_level,
                              const DownloadProgress& whom) {
  if (layout.m_rom_list.empty()) return 1;
  const std::vector<size_t> images = layout.OrdinaryImages();
  TransferProgress progress = BeginProgress(layout, images, whom);
  progress.total += layout.SuperLength();  // which follow
  progress.steps = kImageProgressSteps;
  for (const size_t index : images) {
    const RomFile& rom = layout.m_rom_list[index];
    FuncTrace().Print("Downloading m_rom_list[%zu]...", index);
    uint32_t packet_length = 0;
    STATUS_E result = AnnounceImage(da, rom, index, images, checksum_level, &packet_length);
    if (result == S_DONE) {
      result = SendDataWithRetransmission(da, rom, packet_length, progress);
    }
    if (result == S_DONE) result = VerifyWrittenImage(da, rom, index);
    if (result != S_DONE) return result;
    progress.sent_base += rom.m_flu.length();
  }
  return S_DONE;
}

STATUS_E CMD_SDMMC_WriteMBR(DA_cmd& da, const Layout& layout, uint8_t checksum_level,
                            const DownloadProgress& whom) {
  if (layout.m_rom_list.empty()) return 1;
  const std::vector<size_t> records = layout.EnabledImages(MBR_BIN);
  TransferProgress progress = BeginProgress(layout, records, whom);
  AgentExchange x(da);
  for (const size_t index : records) {
    const RomFile& rom = layout.m_rom_list[index];
    const std::span<const uint8_t> record = rom.m_flu.buffer();
    if (record.empty()) return 1;  // too large to be held, so no boot record
    FuncTrace().Print("Downloading m_rom_list[%zu]...", index);
    UpdateCheckSumObjMap(da, rom.m_name).UpdateDLBufCheckSum(record);
    x.Write8(2, DA_SDMMC_WRITE_IMAGE_CMD);
    SendRange(x, rom, checksum_level);
    AwaitRangeValidation(x);
    x.Do(11, [&] {
      return MapFailure(SendDataWithRetransmission(da, record, kBootRecordPacket, progress), 11);
    });
    x.Do(12, [&] { return VerifyWrittenImage(da, rom, index); });
    if (!x.ok()) break;
    progress.sent_base += record.size();
  }
  return x.result();
}

STATUS_E CMD_SDMMC_WriteData(DA_cmd& da, uint32_t part, uint64_t address,
                             std::span<const uint8_t> data, uint32_t packet_length,
                             const TransferProgress& whom) {
  const STATUS_E result =
      PreDo_CMD_SDMMC_WriteData(da, part, address, data.size(), packet_length, whom);
  return result != S_DONE ? result : SendDataWithRetransmission(da, data, packet_length, whom);
}

STATUS_E CMD_SDMMC_WriteData(DA_cmd& da, uint32_t part, uint64_t address, CStreamIoMgr& stream,
                             uint64_t length, uint32_t packet_length,
                             const TransferProgress& whom) {
  const STATUS_E result = PreDo_CMD_SDMMC_WriteData(da, part, address, length, packet_length, whom);
  if (result != S_DONE) return result;
  return SendDataWithRetransmission(da, stream, length, packet_length, whom);
}

STATUS_E CMD_SDMMC_WriteData(DA_cmd& da, uint32_t part, const RomFile& rom, uint32_t packet_length,
                             const TransferProgress& whom) {
  const STATUS_E result = PreDo_CMD_SDMMC_WriteData(da, part, rom.m_begin_addr, rom.m_flu.length(),
                                                    packet_length, whom);
  if (result != S_DONE) return result;
  return SendDataWithRetransmission(da, rom, packet_length, whom);
}

}  // namespace burnkit
