#include "BurnkitLib/emi/emi_setting.h"

#include <algorithm>
#include <cstring>

#include "BurnkitLib/emi/dump_emi_setting.h"
#include "BurnkitLib/emi/records.h"
#include "BurnkitLib/emi/selection.h"
#include "BurnkitLib/host/chip_types.h"
#include "BurnkitLib/host/ini_reader.h"
#include "BurnkitLib/host/trace.h"
#include "System/file.h"

namespace burnkit {
namespace {

// Which records are taken from a preloader of version 0, whose count may be anything.
enum class Version0 {
  kRefused,
  kNoRecord,
  kZeroRecord,  // one, all zero
  kCount,
  kCountOr1,  // when it is 0
  kCountOr2,
  kUpTo10Or1,
};

// The preloader's own version is announced.
constexpr uint32_t kAsLoaded = 0;

struct RecordVersion {
  int version;
  uint32_t size;
};

// The chips that share a memory controller. Unused places in the arrays are 0.
struct EMIFamily {
  const char* name;
  uint32_t chip_types[5];
  RecordVersion versions[3];
  Version0 version0;
  DramKind kind;
  uint32_t announced;
  EMISetting::Select select;
  EMISetting::Select refuse = DummyEMISetting;  // in its place, for a version that isn't accepted
};

using enum DramKind;
using enum Version0;
// clang-format off
constexpr EMIFamily kFamilies[] = {
    {"QX2610EMISettingFactory", {QX2610}, {{7, 64}, {6, 60}, {9, 100}}, kRefused, kOneRecord,
     kAsLoaded, QX2610NandComboEMISetting, RefuseVersion},
    {"QX2630EMISettingFactory", {QX2630, QX2640}, {{8, 136}}, kRefused, kOneRecord, 8,
     QX2630ComboEMISetting, RefuseVersion},
    {"QX2670EMISettingFactory", {QX2670, QX3240}, {{10, 184}, {8, 184}}, kRefused, kOneRecord, 10,
     QX2670ComboEMISetting},
    {"QX2660EMISettingFactory", {QX2660}, {{12, 188}}, kNoRecord, kOneRecord, 12,
     QX2660ComboEMISetting},
    {"QX2680EMISettingFactory", {QX2680, QX3230}, {{13, 188}, {12, 188}, {16, 188}}, kRefused,
     kOneRecord, 13, QX2680ComboEMISetting},
    {"QX2590EMISettingFactory", {QX2600, QX2590, QX2030}, {{11, 168}, {14, 168}, {-1, 0}},
     kNoRecord, kByDramInfo, kAsLoaded, QX2590ComboEMISetting, RefuseVersion},

    {"QX2690EMISettingFactory", {QX2690, QX2990},
                                          {{15, 176}}, kZeroRecord, kWholeList, 15, ByAgent},
    {"QX3250EMISettingFactory", {QX3250}, {{16, 188}}, kUpTo10Or1,  kWholeList, 16, ByAgent},
    {"QX2820EMISettingFactory", {QX2820}, {{17, 176}}, kCountOr1,   kWholeList, 17, ByAgent},
    {"QX3390EMISettingFactory", {QX3390, QX3370},
                                          {{18, 188}}, kZeroRecord, kWholeList, 18, ByAgent},
    {"QX3280EMISettingFactory", {QX3280, QX3190, QX3200},
                                          {{19, 176}}, kUpTo10Or1,  kWholeList, 19, ByAgent},
    {"QX2770EMISettingFactory", {QX2770, QX2770M, QX2830, QX2780T, QX2780M},
                                          {{20, 188}}, kCountOr2,   kWholeList, 20, ByAgent},
    {"QX2000EMISettingFactory", {QX2000}, {{20, 188}}, kCountOr2,   kWholeList, 20, ByAgent},
    {"QX2650EMISettingFactory", {QX2650}, {{21, 188}}, kCount,      kWholeList, 21, ByAgent},
    {"QX2840EMISettingFactory", {QX2840}, {{22, 176}}, kCountOr2,   kWholeList, 22, ByAgent},
    {"QX3000EMISettingFactory", {QX3000}, {{23, 156}}, kCountOr2,   kWholeList, 23, ByAgent},
};
// clang-format on

const EMIFamily* FindFamily(uint32_t chip_type) {
  const auto row = std::ranges::find_if(kFamilies, [&](const EMIFamily& family) {
    return chip_type != 0 && std::ranges::count(family.chip_types, chip_type) != 0;
  });
  return row == std::end(kFamilies) ? nullptr : row;
}

uint32_t CountOfVersion0(Version0 rule, uint32_t count) {
  if (rule == kNoRecord || rule == kZeroRecord) return 0;
  if (rule == kUpTo10Or1 && count > 10) return 1;
  return count != 0 || rule == kCount ? count : rule == kCountOr2 ? 2 : 1;
}

// False for a version that the family doesn't know, and for records that aren't all there.
bool LoadEMICfgSetting(const EMIFamily& family, EMISetting* emi) {
  const EMIBloaderInfo& info = emi->info;
  uint64_t count = info.m_num_emi_settings;
  uint64_t size = family.versions[0].size;
  uint64_t room = info.m_emi_cfg_info_length;
  if (info.m_bloader_ver == 0) {
    if (family.version0 == kRefused) return false;
    if (family.version0 == kZeroRecord) {
      FuncTrace().Print("It's default version, dummy EMI is applied.");
      emi->records.emplace_back();
    }
    count = CountOfVersion0(family.version0, info.m_num_emi_settings);
    room = std::min<uint64_t>(room, info.m_records.size());
  } else {
    const auto row =
        std::ranges::find(family.versions, info.m_bloader_ver, &RecordVersion::version);
    if (row == std::end(family.versions)) return false;
    size = row->size;
    room -= EMIBloaderInfo::kHeaderSize;
  }
  if (count * size > room) return false;
  for (uint64_t offset = 0; offset < count * size; offset += size) {
    std::memcpy(&emi->records.emplace_back(), &info.m_records[offset], size);
  }
  return true;
}

}  // namespace

std::optional<EMISetting> CreateEMISetting(const Layout& layout, const DA_REPORT& report) {
  const RomFile* const preloader = layout.Preloader();
  if (!preloader) {
    FuncTrace(TraceKind::kError).Print("Fail to get boot-loader info.");
    return std::nullopt;
  }
  const FileLoadUnit& file = preloader->m_flu;
  if (file.buffer().empty()) {
    FuncTrace(TraceKind::kError).Print("EMI setting (%s) is not ready!", file.filepath().c_str());
    return std::nullopt;
  }
  EMISetting emi{.info = ParseEMIInforFromBloaderBuff(file.filepath(), file.buffer()),
                 .report = report,
                 .select = DummyEMISetting};
  const EMIFamily* const family = FindFamily(report.m_bbchip_type);
  if (!family) return emi;
  const int version = emi.info.m_bloader_ver;
  if (!LoadEMICfgSetting(*family, &emi)) {
    FuncTrace(TraceKind::kError)
        .Print("%s: %s is NOT supported!", family->name, BloaderInfoVerToString(version).c_str());
    emi.select = family->refuse;
    return emi;
  }

  emi.select = family->select;
  emi.kind = family->kind;
  emi.length = family->versions[0].size;
  emi.version = family->announced == kAsLoaded ? version : family->announced;
  if (version == 0 && emi.kind != kOneRecord) emi.version = kAgentsOwnSetting;
  for (size_t i = 0; emi.kind == kWholeList && i < emi.records.size(); ++i) {
    FuncTrace().Print("The number (%zu) EMI setting.", i);
    DumpEMISetting(emi.records[i], static_cast<int>(family->announced), 0);
  }
  return emi;
}

std::vector<uint8_t> EMISetting::GetDramEMISettingData(const DRAM_SETTING& setting) const {
  std::vector<uint8_t> data;
  for (const EMI_SETTINGS& record :
       kind == kWholeList ? records : std::vector{setting.emi_setting}) {
    std::ranges::copy(BytesOf(record).first(length), std::back_inserter(data));
  }
  return data;
}

// A record tells as many bytes of the firmware's version as its identity has beyond the ninth.
bool EMISetting::IsEMMCFWVerMatched(const DRAM_SETTING& setting) const {
  if (select != QX2630ComboEMISetting || report.m_nand_ret == S_DONE ||
      report.m_emmc_ret != S_DONE || info.m_bloader_sub_ver != 1) {
    return true;
  }
  const EMI_SETTINGS_v0801& record = setting.emi_setting.m_v0801;
  const size_t count = std::clamp(record.m_id_length, 9, 17) - 9;
  return std::memcmp(record.m_emmc_fw_version, report.m_emmc_fwver, count) == 0;
}

bool DoEMMCFWVerCheck(const EMISetting& emi, const DRAM_SETTING& setting) {
  const bool is_skip =
      IniReader(sys::ProgramFolder() + "brom.ini").GetBool("EMMC FW Check", "DISABLE", false);
  const bool passes = is_skip || emi.IsEMMCFWVerMatched(setting);
  FuncTrace().Print("is_skip_emmc_fw_check(%s), m_is_emmc_fw_check_pass(%s).",
                    is_skip ? "true" : "false", passes ? "true" : "false");
  return passes;
}

}  // namespace burnkit
