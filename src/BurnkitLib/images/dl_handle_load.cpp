// Reading a layout file and the images that go with it.
#include <optional>

#include "BurnkitLib/host/host_info.h"
#include "BurnkitLib/host/trace.h"
#include "BurnkitLib/images/boot_loader.h"
#include "BurnkitLib/images/dl_handle.h"
#include "BurnkitLib/images/find_image.h"
#include "System/file.h"
#include "System/text.h"

namespace burnkit {
namespace {

constexpr uint64_t kLargestLayoutFile = 1 << 20;

// With its slash; empty for a name alone.
std::string GetFileDirectory(const std::string& path) {
  return path.substr(0, path.find_last_of("/\\") + 1);
}

// Nothing has been read of a file that is too large, as packages are.
STATUS_E RefuseUnknownFile(const std::string& filepath, bool is_empty) {
  FuncTrace(TraceKind::kError).Print("Unknown layout configuration file!");
  const bool is_missing = is_empty && sys::FileSize(filepath).value_or(0) <= kLargestLayoutFile;
  return RefuseLayout(
      STATUS_SCATTER_FILE_INVALID,
      '"' + filepath + (is_missing ? "\" can't be read, or is empty." : "\" is no layout file."));
}

}  // namespace

STATUS_E DL_HANDLE::ReadLayoutFile(const std::string& filepath, std::string* text) const {
  if (!IsRemoteFile(filepath) || !m_callbacks.get_file_len || !m_callbacks.read_file) {
    *text = sys::ReadWholeFile(filepath, kLargestLayoutFile).value_or("");
    return S_DONE;
  }
  uint64_t length = 0;
  if (m_callbacks.get_file_len(filepath.c_str(), &length, m_callbacks.get_file_len_arg) != 0 ||
      length > kLargestLayoutFile) {
    FuncTrace(TraceKind::kError).Print("fail to get file length from \"%s\" !!!", filepath.c_str());
    return S_BKHND_CALLBACK_REMOTE_GET_FILE_LEN_FAIL;
  }
  text->resize(length);
  if (m_callbacks.read_file(filepath.c_str(), reinterpret_cast<uint8_t*>(text->data()),
                            static_cast<uint32_t>(length), m_callbacks.read_file_arg) != 0) {
    FuncTrace(TraceKind::kError).Print("fail to read file from \"%s\" !!!", filepath.c_str());
    return S_BKHND_CALLBACK_REMOTE_READ_FILE_FAIL;
  }
  return S_DONE;
}

STATUS_E DL_HANDLE::LoadScatter(const char* scatter_filepath, const char* bbchip_name) {
  if (!scatter_filepath || !*scatter_filepath) return S_INVALID_ARGUMENTS;
  FuncTrace().Print("scatter_filepath(%s)", scatter_filepath);
  std::string text;
  STATUS_E result = ReadLayoutFile(scatter_filepath, &text);
  if (result != S_DONE) return result;
  const LayoutFileType type = UpdateLayoutFileType(text);
  if (type == LAYOUT_UNKNWON_FILE) return RefuseUnknownFile(scatter_filepath, text.empty());

  Layout layout;
  layout.m_layout_file_type = type;
  const char* const file_name = scatter_filepath + GetFileDirectory(scatter_filepath).size();
  result = type == LAYOUT_CONFIG_FILE ? ParseLayoutConfigFile(text, m_p_stop_flag, &layout)
                                      : ParseScatterFile(text, file_name, m_p_stop_flag, &layout);
  if (result == S_DONE) result = ScatterValidateCheck(layout);
  if (result != S_DONE) return result;
  if (layout.m_bbchip_type == UNKNOWN_BBCHIP_TYPE && bbchip_name) {
    layout.m_bbchip_type = BBChipIDMap::FindByName(bbchip_name).m_bbchip_type;
    layout.m_general_setting.platform = bbchip_name;
  } else if (layout.m_bbchip_type == UNKNOWN_BBCHIP_TYPE) {
    FuncTrace(TraceKind::kWarning).Print("load scatter with UNKNOWN_BBCHIP_TYPE");
  }
  m_scatter_filepath = scatter_filepath;
  Adopt(std::move(layout));
  return S_DONE;
}

STATUS_E DL_HANDLE::LoadSCIScatter(const char* sci_filepath) {
  if (!sci_filepath || !*sci_filepath) return S_INVALID_ARGUMENTS;
  FileLoadUnit package;
  package.SetCallback(m_callbacks);
  Layout layout;
  STATUS_E result = package.ReferToPackage(sci_filepath);
  if (result == S_DONE) result = ParsePackage(package, m_img_type_tbl, m_p_stop_flag, &layout);
  if (result == S_DONE) result = ScatterValidateCheck(layout);
  if (result == S_DONE) Adopt(std::move(layout));
  return result;
}

void DL_HANDLE::Adopt(Layout layout) {
  Rom_UnloadAll();
  static_cast<Layout&>(*this) = std::move(layout);
  SetCallback(m_callbacks);
  DumpDebug();
}

STATUS_E DL_HANDLE::Rom_Load(uint16_t index, const char* filepath) {
  if (!filepath || !*filepath) return S_INVALID_ARGUMENTS;
  if (IsLoadStopped(m_p_stop_flag)) return S_STOP;
  if (m_is_sci_dl) {
    FuncTrace(TraceKind::kError).Print("SCI load can not use DL_HANDLE()::Rom_Load(): function.");
    return S_INVALID_ARGUMENTS;
  }
  if (index >= m_rom_list.size()) return S_BKHND_ILLEGAL_INDEX;
  RomFile& rom = m_rom_list[index];
  if (!rom.m_is_download) {
    FuncTrace().Print("ROM: %s is invisible.", rom.m_name.c_str());
    return S_DONE;
  }
  FuncTrace().Print("index(%d), name(%s)", index, filepath);
  const STATUS_E result = LoadRomFile(index, filepath);
  if (result == S_DONE) {
    rom.m_enable = true;
  } else {
    Rom_Unload(index);  // an image that doesn't fit must not stay in an enabled partition
    if (rom.IsMainCode()) m_rom_id = {};
  }
  DumpDebug(index);
  return result;
}

STATUS_E DL_HANDLE::LoadRomFile(uint16_t index, const std::string& filepath) {
  Rom_Unload(index);
  RomFile& rom = m_rom_list[index];
  STATUS_E result = rom.m_flu.Load(filepath, m_p_stop_flag);
  if (result == S_DONE) result = CheckWhole(rom);
  if (result == S_DONE && rom.m_rom_type == SV5_BL_BIN) {
    result = UpdateRomFileInfoByPreloader(&rom, m_bbchip_type, m_p_stop_flag);
    if (result != S_DONE && result != S_STOP) {
      return RefuseRom(result, rom, '"' + filepath + "\" is no valid boot loader.");
    }
  }
  if (result == S_DONE && rom.IsMainCode()) result = LoadIdentity(&rom);
  if (result != S_DONE) return result;
  if (!rom.m_flu.signature().empty()) m_rom_id.m_is_signature_present = true;
  if (!rom.m_flu.IsDLByPkg()) rom.m_checksum.SetCheckSum(CalcCheckSum16(rom.m_flu.buffer()));
  rom.m_end_addr = rom.m_begin_addr + rom.m_flu.length() - 1;
  if (rom.m_end_addr < rom.m_begin_addr) {
    return RefuseRom(S_DL_LOAD_REGION_IS_OVERLAP, rom, "its image ends behind all addresses.");
  }
  UpdateRomFileInfoByFileLoadUnit(index);
  return RomFileAddressLegalCheck(index);
}

// The image loses the tail that tells it.
STATUS_E DL_HANDLE::LoadIdentity(RomFile* rom) {
  m_rom_id = ROM_ID_Class(rom->m_flu);
  if (const STATUS_E result = CheckIdentity(*rom)) return result;
  if (!rom->m_flu.Narrow(0, rom->m_flu.length() - m_rom_id.m_rom_tail_len)) {
    FuncTrace(TraceKind::kError).Print("%s has nothing but its tail!", rom->m_name.c_str());
    return S_SECURITY_DOWNLOAD_FILE_IS_CORRUPTED;
  }
  m_bl_handle.Unload();  // it was that of the code before
  return S_DONE;
}

// Partitions with a relative address follow the end of the one before them. No layout file has such
// addresses today.
void DL_HANDLE::UpdateRomFileInfoByFileLoadUnit(uint16_t index) {
  for (size_t i = index; i + 1 < m_rom_list.size(); ++i) {
    const RomFile& current = m_rom_list[i];
    RomFile& next = m_rom_list[i + 1];
    if (current.m_rom_type == SV5_BL_BIN) return;
    if (!next.m_is_relative_addr || current.IsRsv() || next.IsRsv()) continue;
    const uint64_t base = current.IsLoaded() ? current.m_end_addr + 1 : current.m_begin_addr;
    next.m_begin_addr = next.m_region_addr + (base + 3) / 4 * 4;
    if (next.IsLoaded()) next.m_end_addr = next.m_begin_addr + next.m_flu.length() - 1;
  }
}

STATUS_E DL_HANDLE::TryRom_Load(uint16_t index, const std::string& filepath) {
  const std::vector<RomFile> before = m_rom_list;
  const ROM_ID_Class identity = m_rom_id;
  const STATUS_E result = Rom_Load(index, filepath.c_str());
  if (result == S_DONE) return S_DONE;
  m_rom_list = before;
  m_rom_id = identity;
  return result;
}

// An image that can't be loaded now, as while it is being built, is tried again the next time.
STATUS_E DL_HANDLE::ReloadIfUpdated(uint16_t index) {
  if (!m_rom_list[index].m_flu.IsFileUpdated()) return S_DONE;
  const std::string filepath = m_rom_list[index].m_flu.filepath();
  const STATUS_E result = TryRom_Load(index, filepath);
  if (result != S_DONE) {
    FuncTrace(TraceKind::kError)
        .Print("DL_Rom_Load fail %s(%d),filename(%s).", StatusToString(result), result,
               filepath.c_str());
  }
  return result;
}

STATUS_E DL_HANDLE::AutoReloadUpdatedImage() {
  for (uint16_t i = 0; i < m_rom_list.size(); ++i) {
    const STATUS_E result = m_rom_list[i].m_enable ? ReloadIfUpdated(i) : S_DONE;
    if (result != S_DONE) return result;
  }
  FuncTrace().Print("Auto Reload Updated Image success");
  return S_DONE;
}

STATUS_E DL_HANDLE::AutoLoadRomImages(const char* scatter_filepath) {
  if (!scatter_filepath || !*scatter_filepath) return S_INVALID_ARGUMENTS;
  if (IsLoadStopped(m_p_stop_flag)) return S_STOP;
  std::string text;
  const STATUS_E result = ReadLayoutFile(scatter_filepath, &text);
  if (result != S_DONE) return result;
  switch (UpdateLayoutFileType(text)) {
    case LAYOUT_CONFIG_FILE:
      return LoadCfgRomImage(GetFileDirectory(scatter_filepath));
    case LAYOUT_SCATTER_FILE:
      return LoadScatterRomImages(GetFileDirectory(scatter_filepath));
    default:
      return S_FILEPATH_NOT_SPECIFIED_YET;
  }
}

// A failure doesn't keep the other images out, and their success doesn't hide it.
STATUS_E DL_HANDLE::LoadScatterRomImages(const std::string& folder) {
  std::vector<std::string> names;
  const auto note = [&](const std::string& name) { names.push_back(name); };
  const bool is_listed = GetFileList(folder, note, m_p_stop_flag);
  const std::vector<ImageChoice> choices = ChooseImages(names, m_rom_list);
  STATUS_E failure = S_DONE;
  for (uint16_t i = 0; i < choices.size(); ++i) {
    const auto& [image, guesses] = choices[i];
    if (!image.empty()) {
      const STATUS_E result = Rom_Load(i, (folder + image).c_str());
      if (result != S_DONE) failure = result;
    }
    for (const std::string& guess : guesses) {
      const STATUS_E result = TryRom_Load(i, folder + guess);
      if (result == S_DONE) break;
      FuncTrace(TraceKind::kWarning).Print("%s is passed over, ret(%d).", guess.c_str(), result);
    }
  }
  if (IsLoadStopped(m_p_stop_flag)) return S_STOP;
  return is_listed ? failure : S_FILEPATH_NOT_SPECIFIED_YET;
}

// Images that aren't there are left out.
STATUS_E DL_HANDLE::LoadCfgRomImage(const std::string& folder) {
  STATUS_E result = S_FILEPATH_NOT_SPECIFIED_YET;
  for (uint16_t i = 0; i < m_rom_list.size(); ++i) {
    if (IsLoadStopped(m_p_stop_flag)) return S_STOP;
    const std::string& file_name = m_rom_list[i].m_file_name;
    if (file_name.empty() || file_name == kNoFile) continue;
    if (!sys::JoinInside(folder, file_name)) {
      return RefuseRom(S_DL_SCAT_INCORRECT_FORMAT, m_rom_list[i],
                       "file_name(" + file_name + ") leaves the layout's folder!");
    }
    const std::optional<std::string> path = FindNamedImage(folder, file_name);
    if (!path) continue;
    result = Rom_Load(i, path->c_str());
    if (result != S_DONE) return result;
  }
  return result;
}

// A failure doesn't keep the other images out, and their success doesn't hide it.
STATUS_E DL_HANDLE::AutoLoadByScatRegionName(const char* folder, uint8_t rom_type_mask) {
  if (!folder || !*folder) return S_INVALID_ARGUMENTS;
  const std::string base = GetFileFolder(folder) + '/';
  FuncTrace().Print("allow_rom_type(0x%02X). base_dir(%s)", rom_type_mask, base.c_str());

  STATUS_E failure = S_DONE;  // of the first partition that has one: the loop runs backwards
  for (size_t i = m_rom_list.size(); i-- > 0;) {
    if (IsLoadStopped(m_p_stop_flag)) return S_STOP;
    const RomFile& rom = m_rom_list[i];
    if ((rom.m_rom_type & rom_type_mask) == 0) continue;
    const std::optional<std::string> own = sys::JoinInside(base, rom.m_name);
    if (!own) return RefuseRom(S_DL_SCAT_INCORRECT_FORMAT, rom, "its name leaves the folder.");
    // What has been loaded from this folder was the caller's choice.
    const std::string loaded = sys::NativePath(rom.m_flu.filepath());
    const bool is_outdated = loaded == *own && rom.m_flu.IsFileUpdated();
    if (GetFileDirectory(loaded) == base && !is_outdated) continue;

    const std::optional<std::string> path = FindImageByPartition(base, m_rom_list, i);
    if (path) {
      const STATUS_E result = Rom_Load(static_cast<uint16_t>(i), path->c_str());
      if (result == S_DONE) continue;
      FuncTrace(TraceKind::kWarning)
          .Print("Rom_Load(%zu): fail! ret(%d), filepath=\"%s\"", i, result, path->c_str());
      failure = result;
    } else if (rom.m_name == "BOOTLOADER" || rom.m_name == "DSP_BL") {
      FuncTrace(TraceKind::kWarning).Print("%s does not exist", rom.m_name.c_str());
      failure = S_FILEPATH_NOT_SPECIFIED_YET;
    }
  }
  return failure;
}

}  // namespace burnkit
