#include "BurnkitLib/storage/nor_download.h"

#include "BurnkitLib/agent/agent_exchange.h"
#include "BurnkitLib/agent/command_codes.h"
#include "BurnkitLib/storage/image_checksum.h"
#include "CommonUtility/stop_word.h"

namespace burnkit {
namespace {

constexpr uint32_t kPacketLength = 1024;
constexpr uint32_t kEraseTime = 5000;  // of the first block

STATUS_E WriteImage(DA_cmd& da, const RomFile& rom, const TransferProgress& progress) {
  const uint32_t address = rom.m_begin_addr & kNorAddressBits;
  const uint32_t length = static_cast<uint32_t>(rom.m_flu.length());
  FuncTrace().Print(
      "send DA_SF_WRITE_IMAGE_CMD(0x%02X). Send begin address => 0x%08X, Send image length => "
      "0x%08X",
      DA_SF_WRITE_IMAGE_CMD, address, length);
  AgentExchange x(da);
  x.Write8(2, DA_SF_WRITE_IMAGE_CMD);
  x.Write32(3, address);
  x.Write32(4, length);
  x.Consent({.no_answer = 5, .no_status = 7, .refused = 8, .other = 6}, kEraseTime);
  if (!x.ok()) return x.result();
  const STATUS_E sent = SendDataWithRetransmission(da, rom, kPacketLength, progress);
  return sent == S_BKHND_FILE_IS_UPDATED ? sent : MapFailure(sent, 9);
}

STATUS_E Convert(DA_cmd& da, DACommand command, uint32_t from, uint32_t* to) {
  AgentExchange x(da);
  x.Write8(1, command);
  x.Write32(2, from);
  *to = x.Read32(3);
  x.Ack(4, 5);
  return x.result();
}

}  // namespace

STATUS_E CMD_SF_WriteImage(DA_cmd& da, const Layout& layout, const DownloadProgress& whom) {
  if (layout.m_rom_list.empty()) return 1;
  const std::vector<size_t> images = layout.FlashImages();
  TransferProgress progress = BeginProgress(layout, images, whom);
  for (const size_t index : images) {
    const RomFile& rom = layout.m_rom_list[index];
    FuncTrace().Print("Downloading m_rom_list[%zu]...", index);
    STATUS_E result = WriteImage(da, rom, progress);
    if (result == S_DONE) result = VerifyWrittenImage(da, rom, index);
    if (result != S_DONE) return result;
    progress.sent_base += rom.m_flu.length();
  }
  return S_DONE;
}

STATUS_E CMD_NOR_WriteData(DA_cmd& da, uint32_t address, std::span<const uint8_t> data,
                           const TransferProgress& whom) {
  const uint32_t length = static_cast<uint32_t>(data.size());
  FuncTrace().Print("0x%08X - 0x%08x (%u bytes)", address, address + length - 1, length);
  if (data.empty()) return 1;
  // Later it waits for a packet's end: the agent erases before it answers.
  if (HoldsStop(da.stopflag())) return S_STOP;
  AgentExchange x(da, /*check_stop=*/false);
  x.Write8(2, DA_NOR_WRITE_DATA_CMD);
  x.Write32(3, address);
  x.Write32(4, length);
  x.Write32(5, kPacketLength);
  x.Consent({.no_answer = 6, .no_status = 7, .refused = 8, .other = 9}, kEraseTime);
  return x.ok() ? SendDataWithRetransmission(da, data, kPacketLength, whom) : x.result();
}

STATUS_E CMD_NOR_ConvertBlockIndexToAddress(DA_cmd& da, uint32_t block, uint32_t* address) {
  const STATUS_E result = Convert(da, DA_NOR_BLOCK_INDEX_TO_ADDR_CMD, block, address);
  if (result == S_DONE) FuncTrace().Print("blockIndex 0x%08X => address 0x%08X", block, *address);
  return result;
}

STATUS_E CMD_NOR_ConvertAddressToBlockIndex(DA_cmd& da, uint32_t address, uint32_t* block) {
  const STATUS_E result = Convert(da, DA_NOR_ADDR_TO_BLOCK_INDEX_CMD, address, block);
  if (result == S_DONE) FuncTrace().Print("address 0x%08X => blockIndex 0x%08X", address, *block);
  return result;
}

}  // namespace burnkit
