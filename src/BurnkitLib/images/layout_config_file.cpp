#include <yaml-cpp/eventhandler.h>

#include <algorithm>
#include <cctype>
#include <sstream>

#include "BurnkitLib/host/host_info.h"
#include "BurnkitLib/host/trace.h"
#include "BurnkitLib/host/yaml_values.h"
#include "BurnkitLib/images/layout.h"
#include "BurnkitLib/images/layout_enums.h"
#include "BurnkitLib/images/partition_defaults.h"
#include "System/text.h"

namespace burnkit {
namespace {

constexpr std::string_view kVersions[] = {
    "V1.1.0", "V1.1.1", "V1.1.2", "V1.1.3", "V1.1.4", "V1.1.5", "V1.1.6",
    "V1.1.7", "V1.1.8", "V1.1.9", "V1.2.0", "V2.1.0", "V2.2.0",
};

bool IsScatterVersionSupported(std::string_view version) {
  return std::ranges::find(kVersions, version) != std::end(kVersions);
}

using namespace yaml_values;

bool Flag(const YAML::Node& map, const char* key) {
  bool value = false;
  const YAML::Node node = Get(map, key);
  if (!YAML::convert<bool>::decode(node, value)) {
    Refuse(node, std::string(key) + " is neither true nor false");
  }
  return value;
}

// Empty when there is none.
std::string OptionalText(const YAML::Node& map, const char* key) {
  const YAML::Node value = map[key];
  return value.IsDefined() && value.IsScalar() ? value.Scalar() : "";
}

// A misspelt key or "true" would change what a download does, so only a missing key means false.
bool OptionalFlag(const YAML::Node& map, const char* key) {
  if (map[key].IsDefined()) return Flag(map, key);
  for (const auto& entry : map) {
    const std::string& written = entry.first.Scalar();
    if (sys::IsMisspelling(written, key)) Refuse(entry.first, written + " should be " + key);
  }
  return false;
}

std::string_view LeadingWord(std::string_view text) {
  const auto end =
      std::ranges::find_if_not(text, [](unsigned char c) { return std::isalnum(c) || c == '_'; });
  return {text.begin(), end};
}

// Whether what follows a number belongs to it: "16,777,216", "0x100 0000", "16 MB", "16*1024".
// Anything else is a remark, and so is the "16 MB" behind "0x1000000".
bool GoesOn(std::string_view rest) {
  if (rest.size() > 1 && std::string_view(",.'").find(rest[0]) != rest.npos) {
    return std::isdigit(static_cast<unsigned char>(rest[1]));
  }
  rest.remove_prefix(std::min(rest.find_first_not_of(" \t"), rest.size()));
  if (rest.starts_with('*')) {
    const size_t factor = rest.find_first_not_of("* \t");
    return factor != rest.npos && std::isdigit(static_cast<unsigned char>(rest[factor]));
  }
  const std::string word = ToUpper(LeadingWord(rest));
  if (word.size() > 2 && word.find_first_not_of("0123456789ABCDEF") == word.npos) return true;
  return std::string_view("KMG").find(word[0]) != word.npos &&
         (word.size() == 1 || word.back() == 'B' || word.find("BYTE") != word.npos);
}

// An address or a size. What is read of a misspelt one would put an image elsewhere.
template <class T = uint64_t>
T Place(const YAML::Node& map, const char* key) {
  std::string rest;
  const T value = Number<T>(map, key, &rest);
  const std::string_view suffix = LeadingWord(rest);
  if (suffix.find_first_not_of("uUlL") != suffix.npos || GoesOn(rest.substr(suffix.size()))) {
    Refuse(Get(map, key), std::string(key) + " is no whole number");
  }
  return value;
}

// Of equal keys the first would count, though somebody may have changed the other one.
void RefuseDoubleKeys(const YAML::Node& map) {
  if (!map.IsMap()) return;
  std::map<std::string, std::string> values;
  for (const auto& entry : map) {
    const std::string& key = entry.first.Scalar();
    const std::string& value = entry.second.Scalar();
    const auto [first, is_new] = values.emplace(key, value);
    const bool is_same = entry.second.size() == 0 && first->second == value;
    if (!is_new && !is_same) Refuse(entry.first, key + " is there twice");
  }
}

YAML::Node List(const YAML::Node& map, const char* key) {
  RefuseDoubleKeys(map);
  const YAML::Node list = Get(map, key);
  if (!list.IsSequence() || list.size() == 0) Refuse(list, std::string(key) + " is no list");
  return list;
}

// --- The file

void LoadStorageGeneralSetting(const YAML::Node& info, GeneralSetting* setting) {
  RefuseDoubleKeys(info);
  setting->storage = Text(info, "storage");
  setting->boot_channel = Text(info, "boot_channel");
  const bool counts_blocks = QueryStorageEnumValue(setting->storage) == HW_STORAGE_NAND;
  setting->block_size =
      counts_blocks ? Place<uint32_t>(info, "block_size") : Number<uint32_t>(info, "block_size");
}

void LoadGeneralSetting(const YAML::Node& head, GeneralSetting* setting) {
  const YAML::Node info = List(head, "info")[0];
  RefuseDoubleKeys(info);
  setting->general = Text(head, "general");
  setting->platform = Text(info, "platform");
  setting->project = Text(info, "project");
  setting->skip_pmt_operate = OptionalFlag(info, "skip_pmt_operate");
  setting->skip_write_dl_info = OptionalFlag(info, "skip_write_dl_info");
  setting->type = OptionalText(info, "type");
  FuncTrace().Print("+++LAYOUT_SETTING_SKIP_PMT_OPERATE bool result : %d +++",
                    setting->skip_pmt_operate);
  FuncTrace().Print("Skip write download info: %d", setting->skip_write_dl_info);

  const std::string& version = setting->config_version;
  if (version == "V1.1.3") {
    setting->ext_id_check = Flag(info, "ext_id_check");
    setting->ext_id_reg = Number<uint32_t>(info, "ext_id_reg");
    setting->ext_id_value = Number<uint32_t>(info, "ext_id_value");
    FuncTrace().Print("Whether ext_id need check? (%d) Ext_id register = %u, Ext_id value = %u",
                      setting->ext_id_check, setting->ext_id_reg, setting->ext_id_value);
  } else if (version == "V1.1.4") {
    setting->platform = ToUpper(Text(info, "target_board_platform"));
  } else if (version == "V1.1.6") {
    setting->check_bootloaders_consistency = Flag(info, "check_bootloaders_consistency");
  } else if (version == "V1.1.8") {
    setting->modem_check = Flag(info, "modem_check");
    setting->modem = Text(info, "modem");
  }
}

uint32_t PartOf(uint32_t storage_type, std::string_view region) {
  switch (storage_type) {
    case HW_STORAGE_EMMC:
      return StrToEMMCPart(region);
    case HW_STORAGE_UFS:
      return StrToUFSPart(region);
    default:
      return EMMC_PART_UNKNOWN;
  }
}

uint32_t OperationOf(const YAML::Node& map, const std::string& version, const std::string& name) {
  const std::string operation = Text(map, "operation_type");
  const bool is_nvram = name == "NVRAM" || name == "__NODL_NVRAM";
  return version == "V1.1.0" && is_nvram ? BINREGION : StrToPartitionOperation(operation);
}

RomFile GetRomInfo(const YAML::Node& map, Layout* layout) {
  const std::string& version = layout->m_general_setting.config_version;
  const bool is_linear = version <= kLastLinearVersion;
  RefuseDoubleKeys(map);
  RomFile rom;
  rom.m_name = Text(map, "partition_name");
  if (rom.m_name.empty()) Refuse(map, "partition_name is empty");
  // YAML doesn't know such a remark, and makes it a part of the name.
  if (rom.m_name.find(" //") != rom.m_name.npos) Refuse(map, "a remark begins with #");
  rom.m_file_name = Text(map, "file_name");
  rom.m_is_download = Flag(map, "is_download");
  const uint64_t physical = Place(map, "physical_start_addr");
  rom.m_begin_addr = is_linear ? Place(map, "linear_start_addr") : physical;
  rom.m_region_addr = rom.m_begin_addr;
  rom.m_partition_size = Place(map, "partition_size");
  const std::string region = Text(map, "region");
  rom.m_part_id = is_linear ? kNoPart : PartOf(layout->m_storage_type, region);
  const std::string type = Text(map, "type");
  const std::string storage = Text(map, "storage");
  rom.m_rom_type = type == "NONE" ? QueryDefaultRomType(storage, rom.m_name) : StrToRomType(type);
  rom.m_must_fit = Flag(map, "boundary_check");
  rom.m_is_reserved = Flag(map, "is_reserved");
  rom.m_operation_type = OperationOf(map, version, rom.m_name);
  rom.m_download_type = StrToDownloadType(OptionalText(map, "download_type"));
  // Without these a partition isn't whole, though nothing depends on them.
  Text(map, "partition_index");
  Number<uint32_t>(map, "reserve");
  // Usually it comes last.
  if (Text(map, "reserve").find("partition_name") != std::string::npos) {
    Refuse(map, "a quotation mark has no end");
  }

  if (version == "V1.1.5") {
    const uint32_t percentage = Number<uint32_t>(map, "slc_percentage");
    if (percentage != 0) layout->m_slc_percentage.emplace(rom.m_name, percentage);
  }
  const uint32_t block_size = layout->m_general_setting.block_size;
  if (rom.m_is_reserved && block_size != 0) {
    const std::string name = ToUpper(rom.m_name);
    if (name.find("OTP") != std::string::npos) {
      layout->m_otp_block_num = (rom.m_begin_addr != 0 ? rom.m_begin_addr : physical) & 0xFFFF;
    }
    if (name.find("BMT") != std::string::npos) {
      layout->m_bmt_size_info.block_count =
          static_cast<uint32_t>(rom.m_partition_size / block_size);
      layout->m_bmt_size_info.size = rom.m_partition_size;
    }
  }
  return rom;
}

bool HasPartition(const YAML::Node& list) {
  return std::ranges::any_of(list, [](const YAML::Node& item) {
    return item.IsDefined() && item.IsMap() && item["partition_name"].IsDefined();
  });
}

// The partitions are all items of the list but the first.
STATUS_E LoadRomsSetting(const YAML::Node& list, const int* stop, Layout* layout) {
  const size_t count = list.size() - 1;
  if (count == 0 || count > kMostPartitions) Refuse(list, "1 to 128 partitions are allowed");
  // The head takes it in when its first line is missing, or stands too far to the right.
  if (list[0]["partition_name"].IsDefined() || HasPartition(list[0]["info"])) {
    Refuse(list[0], "the first partition is no item of the list");
  }
  std::vector<RomFile> roms;
  for (size_t i = 1; i <= count; ++i) {
    if (IsLoadStopped(stop)) return S_STOP;
    roms.push_back(GetRomInfo(list[i], layout));
  }
  for (size_t i = 0; i < count; ++i) {
    const bool has_neighbour = i + 1 < count && !roms[i + 1].m_is_reserved;
    roms[i].m_boundary_check = roms[i].m_must_fit && has_neighbour;
  }
  for (RomFile& rom : roms) layout->AddPartition(std::move(rom));
  layout->m_is_combo_nand = layout->m_bmt_size_info.size == 0;
  FuncTrace().Print("is_combo_nand(%d)", layout->m_is_combo_nand);
  return S_DONE;
}

STATUS_E ReadLayout(const YAML::Node& document, const int* stop, Layout* layout) {
  if (!document.IsSequence() || document.size() == 0) Refuse(document, "this is no layout");
  const YAML::Node info = List(document[0], "info")[0];
  GeneralSetting& setting = layout->m_general_setting;
  setting.config_version = Text(info, "config_version");
  if (!IsScatterVersionSupported(setting.config_version)) {
    FuncTrace(TraceKind::kError)
        .Print("scatter version(%s) is not supported.", setting.config_version.c_str());
    return S_DL_SCAT_VERSION_UNSUPPORTED;
  }
  // The second layout has a list of its own for each storage; the first of them counts.
  const bool has_description = setting.config_version.starts_with("V2");
  if (has_description && document.size() < 2) Refuse(document, "description is missing");
  const YAML::Node list = has_description ? List(document[1], "description") : document;
  LoadGeneralSetting(document[0], &setting);
  LoadStorageGeneralSetting(List(list[0], "info")[0], &setting);
  layout->m_storage_type = QueryStorageEnumValue(setting.storage);
  layout->m_names_storage = true;
  layout->m_bbchip_type = QueryBBChipEnumValue(setting.platform);
  layout->m_boot_channel = QueryBootChannelEnumValue(setting.boot_channel);
  layout->m_bmt_size_info.block_size = setting.block_size;
  FuncTrace().Print("scatter version(%s), storage(%s), BBChip(%s), BootChannel(%s)",
                    setting.config_version.c_str(), setting.storage.c_str(),
                    setting.platform.c_str(), setting.boot_channel.c_str());

  return LoadRomsSetting(list, stop, layout);
}

// Tells where a document begins, and nothing of what is in it.
struct DocumentStart : YAML::EventHandler {
  using Mark = YAML::Mark;
  using Anchor = YAML::anchor_t;
  using Style = YAML::EmitterStyle::value;

  void OnDocumentStart(const Mark& start) override { mark = start; }
  void OnDocumentEnd() override {}
  void OnNull(const Mark&, Anchor) override {}
  void OnAlias(const Mark&, Anchor) override {}
  void OnScalar(const Mark&, const std::string&, Anchor, const std::string&) override {}
  void OnSequenceStart(const Mark&, const std::string&, Anchor, Style) override {}
  void OnSequenceEnd() override {}
  void OnMapStart(const Mark&, const std::string&, Anchor, Style) override {}
  void OnMapEnd() override {}

  Mark mark;
};

// A line out of place ends the list, and the partitions behind it count as another document. Those
// that begin with "---" are meant to be others, and don't matter.
void RefuseLostPartitions(const std::string& text) {
  const size_t end = text.find("\n---", text.find("config_version"));
  const std::string first = text.substr(0, end) + '\n';
  std::istringstream stream(first);
  YAML::Parser parser(stream);
  DocumentStart rest;
  // No further: behind a stray comma the parser finds documents without end.
  if (!parser.HandleNextDocument(rest)) return;
  rest.mark = YAML::Mark::null_mark();
  try {
    if (!parser.HandleNextDocument(rest)) return;
  } catch (const YAML::Exception& error) {  // it may be any text
    if (rest.mark.is_null()) rest.mark = error.mark;
  }
  if (first.find("partition_", rest.mark.pos) == first.npos) return;
  throw YAML::RepresentationException(rest.mark, "this belongs to no partition");
}

}  // namespace

STATUS_E ParseLayoutConfigFile(const std::string& text, const int* stop, Layout* layout) {
  if (IsLoadStopped(stop)) return S_STOP;
  try {
    RefuseLostPartitions(text);
    return ReadLayout(YAML::Load(text), stop, layout);
  } catch (const YAML::Exception& error) {
    return RefuseLayout(
        S_DL_SCAT_INCORRECT_FORMAT,
        sys::Format("Line %d of the layout file: %s", error.mark.line + 1, error.msg.c_str()));
  }
}

}  // namespace burnkit
