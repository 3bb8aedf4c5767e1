#include "BurnkitLib/storage/image_download.h"

#include <algorithm>

#include "BurnkitLib/agent/commands.h"
#include "BurnkitLib/agent/exchange.h"
#include "BurnkitLib/host/trace.h"

namespace burnkit {
namespace {

constexpr uint8_t DA_SDMMC_WRITE_IMAGE_CMD = 0x61;
constexpr uint8_t DA_SDMMC_WRITE_DATA_CMD = 0x62;
constexpr uint32_t kValidationTime = 5000;
constexpr uint32_t kLongestPacket = 4u << 20;
constexpr uint32_t kProgressSteps = 10000;

// Where an image stands among those that a download writes.
struct Place {
  size_t index = 0, first = 0, last = 0;
};

STATUS_E AnnounceImage(DA_cmd& da, const DL_HANDLE& dl, const Place& place,
                       uint32_t* packet_length) {
  const RomFile& rom = dl.m_rom_list[place.index];
  Exchange x(da);
  x.Write8(2, DA_SDMMC_WRITE_IMAGE_CMD);
  x.Do(2, [&] { return SendPhoneInfo(da); });
  x.Write8(3, dl.m_checksum_level);
  x.Write8(4, static_cast<uint8_t>(rom.m_part_id));
  x.Write64(5, rom.m_begin_addr);
  x.Write64(6, rom.m_flu.length());
  x.Write8(13, static_cast<uint8_t>(place.index));
  x.Write8(14, DA_cmd::GetDLImageStatus(place.index, place.first, place.last));
  *packet_length = x.Read32(9);
  const uint8_t answer = x.Read8(7, kValidationTime);
  if (answer == NACK) {
    const STATUS_E reason = static_cast<STATUS_E>(x.Read32(9));
    FuncTrace(TraceKind::kError).Print("%s(%d)", StatusToString(reason), reason);
    x.Fail(10);
  }
  if (answer != ACK) x.Fail(8);
  if (*packet_length == 0 || *packet_length > kLongestPacket) x.Fail(9);
  return x.result();
}

}  // namespace

std::vector<size_t> OrdinaryImages(const DL_HANDLE& dl) {
  std::vector<size_t> images;
  for (size_t i = 0; i < dl.m_rom_list.size(); ++i) {
    const RomFile& rom = dl.m_rom_list[i];
    if (rom.m_enable && rom.m_rom_type != SV5_BL_BIN && rom.m_rom_type != MBR_BIN) {
      images.push_back(i);
    }
  }
  return images;
}

STATUS_E CheckDownload(const DL_HANDLE& dl) {
  const bool has_storage =
      dl.m_storage_type == HW_STORAGE_EMMC || dl.m_storage_type == HW_STORAGE_SDMMC;
  const size_t enabled = std::ranges::count(dl.m_rom_list, true, &RomFile::m_enable);
  const bool is_ordinary = enabled == OrdinaryImages(dl).size();
  const bool keeps_table = dl.m_general_setting.skip_pmt_operate;
  FuncTrace().Print("storage(%d), ordinary images(%d), skip_pmt_operate(%d)", has_storage,
                    is_ordinary, keeps_table);
  return has_storage && is_ordinary && keeps_table ? S_DONE : S_UNSUPPORTED_OPERATION;
}

STATUS_E CMD_SDMMC_WriteImage(DA_cmd& da, const DL_HANDLE& dl, const DownloadProgress& progress) {
  if (dl.m_rom_list.empty()) return 1;
  if (progress.init) progress.init(progress.init_arg, nullptr);

  TransferProgress whom{progress.progress, progress.progress_arg, 0, 0, kProgressSteps};
  const std::vector<size_t> images = OrdinaryImages(dl);
  for (const size_t index : images) whom.total += dl.m_rom_list[index].m_flu.length();
  for (const size_t index : images) {
    const RomFile& rom = dl.m_rom_list[index];
    uint32_t packet_length = 0;
    Steps steps;
    steps.Do(2, [&] {
      return AnnounceImage(da, dl, {index, images.front(), images.back()}, &packet_length);
    });
    steps.Do(11, [&] { return SendDataWithRetransmission(da, rom, packet_length, whom); });
    steps.Do(12, [&] { return VerifyOneImageChecksum(da, rom); });
    FuncTrace().Print("m_rom_list[%zu] \"%s\": ret(%d)", index, rom.m_name.c_str(), steps.result());
    if (!steps.ok()) return steps.result();
    whom.sent_base += rom.m_flu.length();
  }
  return S_DONE;
}

STATUS_E CMD_SDMMC_WriteData(DA_cmd& da, uint32_t part, uint64_t address, uint64_t length,
                             uint32_t packet_length) {
  if (length == 0) return 1;
  Exchange x(da);
  x.Write8(2, DA_SDMMC_WRITE_DATA_CMD);
  x.Do(2, [&] { return SendPhoneInfo(da); });
  x.Write8(3, 1);
  x.Write8(4, static_cast<uint8_t>(part));
  x.Write64(5, address);
  x.Write64(6, length);
  x.Write32(7, packet_length);
  x.Permission(8, 9, kValidationTime);
  return x.result();
}

}  // namespace burnkit
