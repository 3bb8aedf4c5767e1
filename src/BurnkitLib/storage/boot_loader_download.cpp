#include "BurnkitLib/storage/boot_loader_download.h"

#include <algorithm>

#include "BurnkitLib/agent/agent_exchange.h"
#include "BurnkitLib/agent/command_codes.h"
#include "BurnkitLib/agent/commands.h"
#include "BurnkitLib/host/pause.h"
#include "BurnkitLib/images/boot_loader.h"
#include "CommonUtility/stop_word.h"

namespace burnkit {
namespace {

// A boot loader with this part id is sent twice.
constexpr uint32_t kBothBootParts = 10;

struct FlashDevice {
  uint32_t storage_type;
  uint8_t type;
  uint32_t packet_size;
};
constexpr FlashDevice kFlashDevices[] = {
    {HW_STORAGE_NOR, 1, 1024},
    {HW_STORAGE_NAND, 2, 1024},
    {HW_STORAGE_EMMC, 5, 8192},
    {HW_STORAGE_SDMMC, 8, 8192},
};

FlashDevice FindFlashDevice(uint32_t storage_type) {
  const auto row = std::ranges::find(kFlashDevices, storage_type, &FlashDevice::storage_type);
  if (row != std::end(kFlashDevices)) return *row;
  FuncTrace().Print("storage type not supported. m_storage_type(0x%02X).", storage_type);
  return {storage_type, 0, 1024};
}

struct BootLoader {
  RomFile rom;
  uint32_t boundary;  // where what follows it begins
};

// Which boot loaders go in which run of the command.
struct Passes {
  std::span<const BootLoader> Of(size_t pass) const {
    return std::span(loaders).subspan(diff_pl ? pass : 0, num_of_pl);
  }

  std::vector<BootLoader> loaders;
  size_t num_of_pl = 0;  // in each pass
  size_t dl_pl_times = 1;
  bool diff_pl = false;  // the second pass begins one boot loader later
  std::array<uint8_t, 32> key_hash{};
};

STATUS_E PlanPasses(const Layout& layout, const BBChipID& chip, Passes* passes) {
  const std::vector<RomFile>& roms = layout.m_rom_list;
  for (size_t i = 0; i < roms.size(); ++i) {
    const RomFile& rom = roms[i];
    if (rom.m_rom_type != SV5_BL_BIN) continue;
    if (rom.m_begin_addr > UINT32_MAX) {
      FuncTrace(TraceKind::kError)
          .Print("Bootloader address exceeds 4G range!(0x%016lX)", rom.m_begin_addr);
      return 1;
    }
    const uint64_t boundary =
        i + 1 < roms.size() ? roms[i + 1].m_begin_addr : rom.m_begin_addr + rom.m_partition_size;
    passes->loaders.push_back({rom, static_cast<uint32_t>(boundary)});
    passes->diff_pl = layout.BeginsAnotherPart(i);
    if (passes->diff_pl || rom.m_part_id == kBothBootParts) passes->dl_pl_times = 2;
    if (!passes->diff_pl) ++passes->num_of_pl;
  }
  const size_t own = passes->loaders.size();
  for (size_t i = 0; i < own; ++i) {
    if (!passes->loaders[i].rom.IsPreloader()) continue;
    passes->key_hash = passes->loaders[i].rom.m_bl_headers.m_key_hash;
    std::optional<RomFile> extension = GetPreloaderExt(chip, passes->loaders[i].rom);
    if (!extension) continue;
    passes->loaders.push_back({std::move(*extension), passes->loaders.back().boundary});
    if (!passes->diff_pl) ++passes->num_of_pl;
  }
  FuncTrace().Print("dl_pl_times: %zu, diff_pl: %d, num_of_pl: %zu", passes->dl_pl_times,
                    passes->diff_pl, passes->num_of_pl);

  const size_t sent = passes->num_of_pl == 0 ? 0 : passes->num_of_pl + passes->diff_pl;
  for (size_t i = sent; i < own; ++i) {
    const RomFile& rom = passes->loaders[i].rom;
    if (!rom.m_enable) continue;
    FuncTrace(TraceKind::kError).Print("%s fits into no pass.", rom.m_name.c_str());
    return S_INVALID_ARGUMENTS;
  }
  return S_DONE;
}

STATUS_E WriteBootRecord(DA_cmd& da, const Layout& layout, uint8_t checksum_level,
                         const DownloadProgress& whom) {
  const auto count = std::ranges::count(layout.m_rom_list, MBR_BIN, &RomFile::m_rom_type);
  if (count > 1) {
    FuncTrace(TraceKind::kError).Print("num_of_mbr(%td) > 1!", count);
    return 1;
  }
  if (count == 0 || !layout.IsOnSdmmc()) return S_DONE;
  const STATUS_E result = CMD_SDMMC_WriteMBR(da, layout, checksum_level, whom);
  if (result != S_DONE) {
    FuncTrace(TraceKind::kError).Print("CMD_SDMMC_WriteMBR failed(ret = %d)!", result);
  }
  return MapFailure(result, 1);
}

void Announce(AgentExchange& x, DA_cmd& da, const Passes& passes, const FlashDevice& device) {
  FuncTrace().Print("send DA_DOWNLOAD_BLOADER_CMD(0x%02X).", DA_DOWNLOAD_BLOADER_CMD);
  x.Write8(2, DA_DOWNLOAD_BLOADER_CMD);
  x.Permission(33, 34);
  x.Do(2, [&] { return SendPhoneInfo(da); });
  x.Write32(3, passes.key_hash.size());
  x.Write(4, passes.key_hash.data(), passes.key_hash.size());
  const STATUS_E key_check = static_cast<STATUS_E>(x.Read32(5));
  if (key_check != S_DONE) {
    FuncTrace(TraceKind::kError)
        .Print("error code: \"%s\"(%d). ", StatusToString(key_check), key_check);
    x.Fail(key_check);
  }
  x.Write32(6, device.packet_size);
  x.Write8(7, device.type);
  x.Permission(8, 9);
  const uint8_t header_block = x.Read8(10);
  if (header_block != ACK && header_block != CONT_CHAR) x.Refusal(11);
  if (x.ok()) FuncTrace().Print(header_block == ACK ? "1st download ... " : "updating ... ");
  x.Write32(12, static_cast<uint32_t>(passes.num_of_pl));
  if (x.ok()) Pause(1000);
}

void SendProfile(AgentExchange& x, const BootLoader& loader, const FlashDevice& device) {
  const RomFile& rom = loader.rom;
  if (!rom.m_enable) {
    x.Write8(13, NACK);
    return;
  }
  const BootLoaderHeaders& headers = rom.m_bl_headers;
  FuncTrace().Print(
      "rom(%s) BL_TYPE(0x%04X), BL_BEGIN_DEV_ADDR(0x%016lX), BL_BOUNDARY_DEV_ADDR(0x%08X), "
      "BL_ATTRIBUTE(0x%08X), BL_MAX_SIZE(0x%08X), AC_C enable (0x%02X), BL_SIZE(0x%08X).",
      rom.m_name.c_str(), headers.m_file_type, rom.m_begin_addr, loader.boundary, headers.m_bl_attr,
      headers.m_max_size, headers.m_ac_enable, headers.m_file_len);
  x.Write8(14, ACK);
  x.Write8(15, device.type);
  x.Write16(16, headers.m_file_type);
  x.Write32(17, static_cast<uint32_t>(rom.m_begin_addr));
  x.Write32(18, loader.boundary);
  x.Write32(19, headers.m_bl_attr);
  x.Write32(20, headers.m_max_size);
  x.Write8(21, headers.m_ac_enable);
  x.Write32(22, headers.m_content_offset + headers.m_ac_offset);
  x.Write32(23, headers.m_ac_len);
  x.Write32(24, headers.m_file_len);
  x.Write8(25, 0);  // reserved blocks
  x.Write8(26, 0);  // alignment
  x.Permission(27, 28);
}

STATUS_E SendPass(DA_cmd& da, const Passes& passes, size_t pass, const FlashDevice& device,
                  const DownloadProgress& whom) {
  TransferProgress progress{whom.progress, whom.progress_arg};
  AgentExchange x(da);
  Announce(x, da, passes, device);
  for (const BootLoader& loader : passes.Of(pass)) {
    SendProfile(x, loader, device);
    if (loader.rom.m_enable) progress.total += loader.rom.m_flu.length();
  }
  x.Permission(29, 30);
  if (!x.ok()) return x.result();

  if (whom.init) whom.init(whom.init_arg, nullptr);
  for (const BootLoader& loader : passes.Of(pass)) {
    if (!loader.rom.m_enable) continue;
    const STATUS_E result =
        SendDataWithRetransmission(da, loader.rom, device.packet_size, progress);
    if (result != S_DONE) return result;
    progress.sent_base += loader.rom.m_flu.length();
  }
  FuncTrace().Print("wait for post-process of download bootloader.");
  x.Permission(31, 32, 5000);
  return x.result();
}

}  // namespace

STATUS_E CMD_NandBmtRemark(DA_cmd& da, const DownloadProgress& whom) {
  constexpr STATUS_E kLost = S_DA_UART_GET_DATA_TIMEOUT;
  FuncTrace().Print("DA_NAND_BMT_REMARK_CMD.");
  AgentExchange x(da, /*check_stop=*/false);
  da.DropLateAnswers();
  x.Do(kLost, [&] { return da.WriteNumber<uint8_t>(DA_NAND_BMT_REMARK_CMD); });
  const uint8_t answer = x.Read8(kLost);
  if (!x.ok()) return x.result();
  if (answer == NACK) {
    FuncTrace().Print("No need DA_NAND_BMT_REMARK_CMD.");
    return S_DONE;
  }
  if (answer != ACK) {
    FuncTrace(TraceKind::kError).Print("Invalid Response: 0x%x.", answer);
    return S_INVALID_BUF;
  }
  if (da.m_ftl20_info_valid) {
    FuncTrace().Print("tell DA ftl20_img_begin_addr: 0x%lx", da.m_ftl20_img_begin_addr);
    x.Do(kLost, [&] { return da.WriteNumber<uint64_t>(da.m_ftl20_img_begin_addr); });
  }
  if (x.ok() && whom.init) whom.init(whom.init_arg, nullptr);
  for (uint8_t percent = 0; (percent = x.Read8(kLost, 30000)) != STOP_CHAR && x.ok();) {
    if (percent == NACK) {
      FuncTrace(TraceKind::kError).Print("DA_NAND_BMT_REMARK_CMD return Error.");
      return S_DA_NAND_BAD_BLOCK;
    }
    if (whom.progress) whom.progress(percent, 0, 0, whom.progress_arg);
    if (HoldsStop(da.stopflag())) return S_STOP;
  }
  return x.result();
}

STATUS_E CMD_DownloadBootLoader(DA_cmd& da, const Layout& layout, uint8_t checksum_level,
                                const BBChipID& chip, const DownloadProgress& whom) {
  Passes passes;
  STATUS_E result = PlanPasses(layout, chip, &passes);
  if (result == S_DONE) result = WriteBootRecord(da, layout, checksum_level, whom);
  const FlashDevice device = FindFlashDevice(layout.m_storage_type);
  for (size_t pass = 0; pass < passes.dl_pl_times && result == S_DONE; ++pass) {
    result = SendPass(da, passes, pass, device, whom);
  }
  return result;
}

}  // namespace burnkit
