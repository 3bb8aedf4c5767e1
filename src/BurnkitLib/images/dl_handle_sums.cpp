// The sums of a layout's images, by which a caller proves that it has the right files.
#include <algorithm>
#include <optional>

#include "BurnkitLib/host/copy_text.h"
#include "BurnkitLib/host/last_error.h"
#include "BurnkitLib/host/trace.h"
#include "BurnkitLib/images/dl_handle.h"
#include "CommonUtility/stop_word.h"
#include "System/text.h"

namespace burnkit {
namespace {

constexpr uint32_t kChunk = 2u << 20;

// Of one stretch of a file; the progress is that of the whole. `Arg` is one of the caller's two
// records, which name their callbacks alike. Nothing when the file can't be read, or the caller
// stops.
template <class Arg>
std::optional<uint16_t> CalcFileSum(const FileLoadUnit& unit, Stretch range, const Arg& arg) {
  if (arg.m_cb_checksum_init) {
    arg.m_cb_checksum_init(arg.m_cb_checksum_init_arg, unit.filepath().c_str());
  }
  FileLoadUnit part = unit;
  if (!part.Narrow(range.offset, range.length)) return 0;
  RomUnitCheckSum sum;
  DLBufReader reader(part, kChunk, &sum);
  if (reader.Start() != S_DONE) return std::nullopt;
  for (uint64_t done = range.offset; done < range.offset + range.length;) {
    const size_t size = reader.GetDLBuf().size();
    if (size == 0) return std::nullopt;
    done += size;
    if (arg.m_cb_checksum) {
      arg.m_cb_checksum(static_cast<uint8_t>(done * 100 / unit.length()), done, unit.length(),
                        arg.m_cb_checksum_arg);
    }
    if (HoldsStop(arg.m_p_stopflag)) {
      FuncTrace(TraceKind::kError).Print("User press stop button!");
      return std::nullopt;
    }
  }
  return sum.GetCheckSum();
}

struct RomSums {
  uint16_t whole = 0;    // which the caller knows
  uint16_t content = 0;  // which a download sends
};

template <class Arg>
std::optional<RomSums> CalcRomChecksum(const FileLoadUnit& unit, const Arg& arg) {
  std::vector<Stretch> ranges = {{0, unit.length()}};
  if (IsSignedMagic(FirstWord(unit))) {
    SignedImage image;
    if (ParseSignedImage(unit, &image) != S_DONE) return std::nullopt;
    const uint64_t end = image.content.offset + image.content.length;
    ranges = {{0, image.content.offset}, image.content, {end, unit.length() - end}};
  }
  RomSums sums;
  for (size_t i = 0; i < ranges.size(); ++i) {
    const std::optional<uint16_t> sum = CalcFileSum(unit, ranges[i], arg);
    if (!sum) return std::nullopt;
    sums.whole += *sum;
    if (i == ranges.size() / 2) sums.content = *sum;
  }
  return sums;
}

STATUS_E CalculationFailed(const RomFile& rom, const int* stop_loading, const int* stop) {
  if (IsLoadStopped(stop_loading) || HoldsStop(stop)) return S_STOP;
  FuncTrace(TraceKind::kError).Print("Calculate file(%s) failed!", rom.m_flu.filepath().c_str());
  return S_CHKSUM_ERROR;
}

}  // namespace

STATUS_E DL_HANDLE::VerifyROMMemBuf(const RomChecksumArg* arg) {
  if (IsLoadStopped(m_p_stop_flag)) return S_STOP;
  if (!arg || m_is_sci_dl || arg->m_index >= m_rom_list.size()) return S_INVALID_ARGUMENTS;
  const uint16_t index = arg->m_index;
  RomFile& rom = m_rom_list[index];
  if (!rom.m_enable) {
    FuncTrace().Print("m_rom_list[%u] is not enabled => Skipped", index);
    return S_DONE;
  }
  if (!rom.IsLoaded()) return S_BKHND_FILE_IS_NOT_LOADED_YET;
  FuncTrace().Print("Verifying %s[%d], ROM TYPE = %u", rom.m_flu.filepath().c_str(), index,
                    rom.m_rom_type);
  const STATUS_E reloaded = ReloadIfUpdated(index);
  if (reloaded != S_DONE) return reloaded;

  const std::optional<RomSums> sum = CalcRomChecksum(rom.m_flu, *arg);
  if (!sum) return CalculationFailed(rom, m_p_stop_flag, arg->m_p_stopflag);
  if (sum->whole != arg->m_chksum) {
    const std::string message = sys::Format(
        "Verify checksum fail. ROM[%s] Index[%d], cheksum = 0x%x, checksum_ref = 0x%x, "
        "checksum_ini = 0x%x",
        rom.m_name.c_str(), index, sum->whole, arg->m_chksum, arg->m_chksum);
    FuncTrace(TraceKind::kError).Print("%s", message.c_str());
    SetLastErrorMessage(message);
    return S_CHKSUM_ERROR;
  }
  rom.m_checksum.SetCheckSum(sum->content);
  FuncTrace().Print("[%d] Passed! checksum = %x", index, sum->whole);
  return S_DONE;
}

STATUS_E DL_HANDLE::CalculateROMsMemBuf(const ROMS_MEM_BUF_ARG* arg, ROMS_MEM_BUF_RESULT* result) {
  if (!arg || !result) return S_INVALID_ARGUMENTS;
  if (!arg->m_scatter_filepath) return S_DONE;
  STATUS_E status = LoadScatter(arg->m_scatter_filepath, nullptr);
  if (status == S_DONE) status = AutoLoadRomImages(arg->m_scatter_filepath);
  if (status != S_DONE) return status;

  m_checksum_list.clear();
  for (uint32_t i = 0; i < m_rom_list.size(); ++i) {
    const RomFile& rom = m_rom_list[i];
    if (!rom.m_is_download) continue;
    const std::optional<RomSums> sum = CalcRomChecksum(rom.m_flu, *arg);
    if (!sum) return CalculationFailed(rom, m_p_stop_flag, arg->m_p_stopflag);
    m_checksum_list.push_back(
        {i, rom.m_name.c_str(), rom.m_flu.filepath().c_str(), sum->whole, {}});
    CopyText(sys::Format("%x", sum->whole), m_checksum_list.back().chksum_text);
  }
  if (!m_checksum_list.empty()) {
    *result = {static_cast<uint32_t>(m_checksum_list.size()), m_checksum_list.data()};
  }
  return S_DONE;
}

}  // namespace burnkit
