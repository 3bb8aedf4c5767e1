#include "BurnkitLib/images/find_image.h"

#include <algorithm>
#include <functional>

#include "BurnkitLib/host/trace.h"
#include "BurnkitLib/images/cust_part_info.h"
#include "BurnkitLib/images/partition_defaults.h"
#include "System/file.h"
#include "System/text.h"

namespace burnkit {
namespace {

// Only an image that is surely missing may be left out. One that can't be reached, as behind a
// broken link or in another user's folder, counts, and then fails to load.
bool IsThere(const std::string& path) { return sys::MayExist(path) && !sys::FolderExists(path); }

// --- Named by a YAML layout

// "boot-sign.img" for "boot.img".
std::string WithMark(const std::string& file_name, std::string_view mark) {
  const size_t dot = std::min(file_name.rfind('.'), file_name.size());
  return std::string(file_name).insert(dot, mark);
}

// --- Beside a text layout

// The sum, the signature, the copy or the archive of an image, or a file that becomes one when it
// is whole.
bool IsAboutAnImage(const std::string& file_name, const std::string& partition) {
  constexpr std::string_view kEndings[] = {
      ".md5",    ".md5sum",    ".sha1", ".sha1sum", ".sha256", ".sha256sum",
      ".sha512", ".sha512sum", ".sig",  ".asc",     ".bak",    "~",
      ".tmp",    ".part",      ".zip",  ".7z",      ".rar",    ".crdownload"};
  constexpr std::string_view kPacked[] = {".gz", ".xz", ".bz2", ".lz4", ".zst"};
  const std::string name = sys::FoldCase(file_name);
  const auto has_ending = [&](std::string_view ending) { return name.ends_with(ending); };
  if (std::ranges::any_of(kEndings, has_ending)) return true;
  // A partition that only "CustPT.ini" knows may want its "initrd.img.gz" as it is.
  return !ImagePrefix(partition).empty() && std::ranges::any_of(kPacked, has_ending) &&
         (name.find(".img.") != name.npos || name.find(".bin.") != name.npos);
}

bool IsNameOfImage(const std::string& file_name, const std::string& partition) {
  const RomCustPartInfo& custom = RomCustPartInfo::Instance();
  return custom.IsImagePrefixMatched(file_name, partition) &&
         !custom.IsImageSuffixMatched(file_name, partition);
}

// "system_old" of "system_old.img". A partition's own name is one, too. Empty for all others, as
// "system.map", which may be anything.
std::string_view ImageStem(std::string_view name, std::string_view partition) {
  const std::string folded = sys::FoldCase(name);
  if (folded.ends_with(".img") || folded.ends_with(".bin")) return name.substr(0, name.size() - 4);
  return name == partition ? name : "";
}

// Of several images the last by name counts, but for variants: "system_old.img" goes on where
// "system.img" ends.
ImageChoice Choose(std::vector<std::string> names, std::string_view partition) {
  std::ranges::sort(names, std::greater());
  std::vector<std::string_view> stems;
  for (const std::string& name : names) stems.push_back(ImageStem(name, partition));
  for (size_t i = 0; i < names.size(); ++i) {
    const bool is_variant = std::ranges::any_of(stems, [&](std::string_view stem) {
      return !stem.empty() && stem != stems[i] && stems[i].starts_with(stem);
    });
    if (!stems[i].empty() && !is_variant) return {names[i], {}};
  }
  return {"", std::move(names)};
}

// --- In a folder whose files are called like their partitions

// Of the boot loader at the head of a layout, and of a main code image that stands alone.
std::optional<std::string> FindStandIn(const std::string& folder,
                                       const std::vector<RomFile>& partitions, size_t index) {
  const std::string& partition = partitions[index].m_name;
  const bool is_loader = partition == "BOOTLOADER" && index == 0;
  const bool is_code =
      partition == "ROM" && partitions.size() <= 2 && index + 1 == partitions.size();
  if (!is_loader && !is_code) return std::nullopt;
  for (const sys::FolderEntry& entry : sys::ListFolder(folder)) {
    const std::string name = sys::FoldCase(entry.name);
    if (entry.is_folder || !name.ends_with(".bin") || name.ends_with("_da.bin")) continue;
    if ((name.find("bootloader") != name.npos) == is_loader) return folder + entry.name;
  }
  FuncTrace(TraceKind::kWarning)
      .Print("[%zu]: %s, file doesn't exist and no bin file was found!!!", index,
             partition.c_str());
  return std::nullopt;
}

}  // namespace

std::optional<std::string> FindNamedImage(const std::string& folder, const std::string& file_name) {
  for (const std::string_view mark : {"-sign", "-verified", ""}) {
    const auto path = sys::JoinInside(folder, WithMark(file_name, mark));
    if (path && IsThere(*path)) return path;
  }
  return std::nullopt;
}

std::vector<ImageChoice> ChooseImages(const std::vector<std::string>& names,
                                      const std::vector<RomFile>& partitions) {
  std::vector<std::vector<std::string>> own(partitions.size());
  for (const std::string& name : names) {
    const auto rom = std::ranges::find_if(
        partitions, [&](const RomFile& rom) { return IsNameOfImage(name, rom.m_name); });
    if (rom == partitions.end() || IsAboutAnImage(name, rom->m_name)) continue;
    own[rom - partitions.begin()].push_back(name);
  }
  std::vector<ImageChoice> choices;
  for (size_t i = 0; i < own.size(); ++i) {
    choices.push_back(Choose(std::move(own[i]), partitions[i].m_name));
  }
  return choices;
}

std::optional<std::string> FindImageByPartition(const std::string& folder,
                                                const std::vector<RomFile>& partitions,
                                                size_t index) {
  const auto path = sys::JoinInside(folder, partitions[index].m_name);
  return path && IsThere(*path) ? path : FindStandIn(folder, partitions, index);
}

}  // namespace burnkit
