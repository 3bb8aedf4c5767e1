// The YAML form of a layout: a list whose first item tells about the target, and each further one
// about a partition.
//
//   - general: QBT_PLATFORM_CFG
//     info:
//       - config_version: V1.1.2
//         storage: EMMC
//         ...
//   - partition_index: SYS0
//     partition_name: PRELOADER
//     ...
//
// In the second form, from V2 on, the partitions are a list in the second item, "description", and
// what concerns the storage is the "info" of that list's own first item.
#include <algorithm>

#include "BurnkitLib/host/host_info.h"
#include "BurnkitLib/host/trace.h"
#include "BurnkitLib/images/layout.h"
#include "BurnkitLib/images/layout_enums.h"
#include "BurnkitLib/images/layout_values.h"
#include "BurnkitLib/images/lost_partitions.h"
#include "BurnkitLib/images/partition_defaults.h"
#include "System/text.h"

namespace burnkit {
namespace {

using namespace yaml_values;

constexpr std::string_view kVersions[] = {
    "V1.1.0", "V1.1.1", "V1.1.2", "V1.1.3", "V1.1.4", "V1.1.5", "V1.1.6",
    "V1.1.7", "V1.1.8", "V1.1.9", "V1.2.0", "V2.1.0", "V2.2.0",
};

bool IsScatterVersionSupported(std::string_view version) {
  return std::ranges::find(kVersions, version) != std::end(kVersions);
}

// The settings at the head of a list.
YAML::Node InfoOf(const YAML::Node& list) {
  const YAML::Node info = List(list[0], "info")[0];
  RefuseDoubleKeys(info);
  return info;
}

void LoadGeneralSetting(const YAML::Node& info, GeneralSetting* setting) {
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

void LoadStorageGeneralSetting(const YAML::Node& info, GeneralSetting* setting) {
  setting->storage = Text(info, "storage");
  setting->boot_channel = Text(info, "boot_channel");
  setting->block_size = Number<uint32_t>(info, "block_size");
}

// What the settings' words stand for.
void ApplySettings(Layout* layout) {
  const GeneralSetting& setting = layout->m_general_setting;
  layout->m_storage_type = QueryStorageEnumValue(setting.storage);
  layout->m_names_storage = true;
  layout->m_bbchip_type = QueryBBChipEnumValue(setting.platform);
  layout->m_boot_channel = QueryBootChannelEnumValue(setting.boot_channel);
  layout->m_bmt_size_info.block_size = setting.block_size;
  FuncTrace().Print("scatter version(%s), storage(%s), BBChip(%s), BootChannel(%s)",
                    setting.config_version.c_str(), setting.storage.c_str(),
                    setting.platform.c_str(), setting.boot_channel.c_str());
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
  // What files of the first version say of it doesn't count.
  const bool is_nvram = name == "NVRAM" || name == "__NODL_NVRAM";
  return version == "V1.1.0" && is_nvram ? BINREGION : StrToPartitionOperation(operation);
}

RomFile GetRomInfo(const YAML::Node& map, const Layout& layout) {
  const std::string& version = layout.m_general_setting.config_version;
  const bool is_linear = version <= kLastLinearVersion;
  RefuseDoubleKeys(map);
  RomFile rom;
  rom.m_name = Text(map, "partition_name");
  if (rom.m_name.empty()) Refuse(map, "partition_name is empty");
  // YAML doesn't know such a remark, and makes it a part of the name.
  if (rom.m_name.find(" //") != rom.m_name.npos) Refuse(map, "a remark begins with #");
  rom.m_file_name = Text(map, "file_name");
  rom.m_is_download = Flag(map, "is_download");
  const uint64_t physical = WholeNumber(map, "physical_start_addr");
  rom.m_begin_addr = is_linear ? WholeNumber(map, "linear_start_addr") : physical;
  rom.m_region_addr = rom.m_begin_addr;
  rom.m_partition_size = WholeNumber(map, "partition_size");
  const std::string region = Text(map, "region");
  rom.m_part_id = is_linear ? kNoPart : PartOf(layout.m_storage_type, region);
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
  return rom;
}

// What a partition tells about a NAND as a whole. The pool for bad blocks and the OTP area are
// known by their names; the latter tells its size in the place of its address.
void NoteNandSettings(const YAML::Node& map, const RomFile& rom, Layout* layout) {
  const GeneralSetting& setting = layout->m_general_setting;
  if (setting.config_version == "V1.1.5") {
    const uint32_t percentage = Number<uint32_t>(map, "slc_percentage");
    if (percentage != 0) layout->m_slc_percentage.emplace(rom.m_name, percentage);
  }
  if (!rom.m_is_reserved || setting.block_size == 0) return;
  const std::string name = ToUpper(rom.m_name);
  if (name.find("OTP") != std::string::npos) {
    const uint64_t address =
        rom.m_begin_addr != 0 ? rom.m_begin_addr : WholeNumber(map, "physical_start_addr");
    layout->m_otp_block_num = address & 0xFFFF;
  }
  if (name.find("BMT") != std::string::npos) {
    layout->m_bmt_size_info.size = rom.m_partition_size;
    layout->m_bmt_size_info.block_count =
        static_cast<uint32_t>(rom.m_partition_size / setting.block_size);
  }
}

// The partitions are all items of the list but the first.
STATUS_E LoadRomsSetting(const YAML::Node& list, const int* stop, Layout* layout) {
  const size_t count = list.size() - 1;
  if (count == 0 || count > kMostPartitions) Refuse(list, "1 to 128 partitions are allowed");
  RefusePartitionsInHead(list[0]);
  std::vector<RomFile> roms;
  for (size_t i = 1; i <= count; ++i) {
    if (IsLoadStopped(stop)) return S_STOP;
    roms.push_back(GetRomInfo(list[i], *layout));
    NoteNandSettings(list[i], roms.back(), layout);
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
  const YAML::Node info = InfoOf(document);
  GeneralSetting& setting = layout->m_general_setting;
  setting.config_version = Text(info, "config_version");
  if (!IsScatterVersionSupported(setting.config_version)) {
    return RefuseLayout(S_DL_SCAT_VERSION_UNSUPPORTED,
                        "scatter version(" + setting.config_version + ") is not supported.");
  }
  const bool has_description = setting.config_version.starts_with("V2");
  if (has_description && document.size() < 2) Refuse(document, "description is missing");
  // There may be one for each storage; the first of them counts.
  const YAML::Node list = has_description ? List(document[1], "description") : document;
  setting.general = Text(document[0], "general");
  LoadGeneralSetting(info, &setting);
  LoadStorageGeneralSetting(InfoOf(list), &setting);
  ApplySettings(layout);
  return LoadRomsSetting(list, stop, layout);
}

}  // namespace

STATUS_E ParseLayoutConfigFile(const std::string& text, const int* stop, Layout* layout) {
  if (IsLoadStopped(stop)) return S_STOP;
  try {
    const YAML::Node document = YAML::Load(text);
    if (!document.IsSequence() || document.size() == 0) Refuse(document, "this is no layout");
    RefusePartitionsBehindList(text);
    return ReadLayout(document, stop, layout);
  } catch (const YAML::Exception& error) {
    return RefuseLine(error.mark.line + 1, error.msg);
  }
}

}  // namespace burnkit
