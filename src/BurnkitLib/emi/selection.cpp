#include "BurnkitLib/emi/selection.h"

#include <algorithm>
#include <cstring>

#include "BurnkitLib/emi/discrete.h"
#include "BurnkitLib/emi/dump_emi_setting.h"
#include "BurnkitLib/emi/records.h"
#include "BurnkitLib/host/byte_reader.h"
#include "BurnkitLib/host/trace.h"

namespace burnkit {
namespace {

using Id = std::vector<uint8_t>;

Id CalcEMMCIDByDA(const DA_REPORT& report) {
  Id id(sizeof(report.m_emmc_cid));
  std::memcpy(id.data(), report.m_emmc_cid, id.size());
  return id;
}

// A code above 0xFF counts as two bytes.
Id CalcNandIDByDA(const DA_REPORT& report) {
  Id id;
  for (const uint16_t code : report.m_nand_flash_dev_code) {
    if (code > 0xFF) id.push_back(static_cast<uint8_t>(code >> 8));
    id.push_back(static_cast<uint8_t>(code));
  }
  return id;
}

bool HasNand(const EMISetting& emi) { return emi.report.m_nand_ret == S_DONE; }
bool HasSdmmc(const EMISetting& emi) {
  return emi.report.m_emmc_ret == S_DONE || emi.report.m_sdmmc_ret == S_DONE;
}

// Where a record tells the flash that it is for. It matches one whose identity begins so.
struct IdentityRule {
  size_t id;
  std::optional<size_t> length;
  int32_t default_length;     // without such a field, and where that is 0 or less; 0 for none
  int32_t shortest, longest;  // a record with another length matches nothing
  size_t tail = 0;            // where the bytes beyond the ninth are, when they are apart
};
constexpr IdentityRule kV09Nand{4, 16, 0, 1, 5};
constexpr IdentityRule kV08Nand{4, {}, 5, 5, 5};
constexpr IdentityRule kV08Emmc{4, {}, 9, 9, 9};
constexpr IdentityRule kV0801Nand{4, 108, 0, 1, 5};
constexpr IdentityRule kV0801Emmc{4, 108, 9, 9, 16, 100};
constexpr IdentityRule kV10Emmc{16, 8, 0, 0, 16};
constexpr IdentityRule kV11Flash{4, 20, 0, 0, 16};
constexpr IdentityRule kV12Nand{16, 8, 0, 1, 5};
constexpr IdentityRule kV12Emmc{16, 8, 0, 1, 16};

bool IsFlashIDMatched(const IdentityRule& rule, const EMI_SETTINGS& record, const Id& device) {
  const std::span<const uint8_t> bytes = BytesOf(record);
  int32_t length = rule.length ? static_cast<int32_t>(ByteReader(bytes).U32(*rule.length)) : 0;
  if (length <= 0 && rule.default_length != 0) length = rule.default_length;
  if (length < rule.shortest || length > rule.longest) return false;
  Id id;
  for (int32_t i = 0; i < length; ++i) {
    id.push_back(bytes[rule.tail != 0 && i >= 9 ? rule.tail + i - 9 : rule.id + i]);
  }
  const std::span<const uint8_t> begin(device.data(), id.size());
  FuncTrace().Print("Device ID by DA Report(%s). Device ID by EMI setting (%s).",
                    BytesToHexString(begin).c_str(), BytesToHexString(id).c_str());
  return std::ranges::equal(id, begin);
}

// The first that is wanted; null when none is.
template <class Predicate>
const EMI_SETTINGS* FindRecord(const EMISetting& emi, Predicate is_wanted) {
  const auto record = std::ranges::find_if(emi.records, is_wanted);
  return record == emi.records.end() ? nullptr : &*record;
}

const EMI_SETTINGS* FindRecord(const EMISetting& emi, const IdentityRule& rule, const Id& device) {
  return FindRecord(emi,
                    [&](const auto& record) { return IsFlashIDMatched(rule, record, device); });
}

// Of versions 10 and later.
uint32_t TypeOf(const EMI_SETTINGS& record) { return record.m_v12.m_type; }
bool HasType(const EMI_SETTINGS& record, uint32_t first, uint32_t last) {
  return TypeOf(record) >= first && TypeOf(record) <= last;
}

// A preloader with a single record, for a discrete DRAM, is announced with its own version.
STATUS_E OnlyDiscrete(EMISetting& emi, DRAM_SETTING* setting) {
  emi.version = emi.info.m_bloader_ver;
  return CheckToDumpEMISetting(
      DiscreteEMISetting(emi.info, emi.records.front(), setting, &emi.length), emi.info, *setting);
}

// Its records of the types from 2 to `last_type`, when there are several.
STATUS_E SeveralDiscrete(EMISetting& emi, uint32_t last_type, DRAM_SETTING* setting) {
  std::vector<EMI_SETTINGS> list;
  std::ranges::copy_if(emi.records, std::back_inserter(list),
                       [&](const EMI_SETTINGS& record) { return HasType(record, 2, last_type); });
  if (list.size() >= 2) {
    return CheckToDumpEMISetting(ComboDiscreteEMISetting(emi, std::move(list), setting), emi.info,
                                 *setting);
  }
  if (!emi.records.empty()) {
    FuncTrace(TraceKind::kError)
        .Print("Discrete EMI list size (%zu), first index EMI type(0x%x).", list.size(),
               TypeOf(emi.records.front()));
  }
  return DummyEMISetting(emi, setting);
}

// `nand_flag` is set in a record that is found by a NAND's identity.
STATUS_E SelectVersion12(EMISetting& emi, uint32_t nand_flag, DRAM_SETTING* setting) {
  const bool is_default = emi.info.m_bloader_ver == 0;
  const bool has_package = FindRecord(emi, [](const EMI_SETTINGS& record) {
    return (TypeOf(record) & 0xFF00) == 0x100 || (TypeOf(record) & 0xFF00) == 0x200;
  });
  if (!is_default && !has_package) {
    const bool is_single = emi.records.size() == 1 && HasType(emi.records.front(), 1, 4);
    return is_single ? OnlyDiscrete(emi, setting) : SeveralDiscrete(emi, 3, setting);
  }
  if (!HasSdmmc(emi) && !HasNand(emi)) return DummyEMISetting(emi, setting);
  if (is_default && !HasSdmmc(emi)) {
    FuncTrace(TraceKind::kError).Print("Not supported!");
    Place({}, 0, -1, setting);
    return CheckToDumpEMISetting(S_DA_DRAM_NOT_SUPPORT, emi.info, *setting);
  }

  const EMI_SETTINGS built_in = ApplyDefaultEMISetting();
  const EMI_SETTINGS* const record = is_default ? &built_in
                                     : HasSdmmc(emi)
                                         ? FindRecord(emi, kV12Emmc, CalcEMMCIDByDA(emi.report))
                                         : FindRecord(emi, kV12Nand, CalcNandIDByDA(emi.report));
  if (!record)
    return CheckToDumpEMISetting(TryDiscreteEMISetting(emi, setting), emi.info, *setting);
  Place(*record, emi.length, static_cast<int>(emi.version), setting);
  setting->emi_setting.m_v12.sub_version |= HasSdmmc(emi) ? kChosenRecord : nand_flag;
  return CheckToDumpEMISetting(S_DONE, emi.info, *setting);
}

// Preloaders for one eMMC were shipped with records that don't work.
bool CheckIsV8DummyPreloader(const EMISetting& emi) {
  return emi.info.m_bloader_sub_ver == 0 &&
         IsFlashIDMatched(kV10Emmc, ConvertDummyV8ToV10EMI(), CalcEMMCIDByDA(emi.report));
}

// `matched` is null when the preloader's records are of no use.
STATUS_E QX2670EMMCComboEMISetting(EMISetting& emi, const EMI_SETTINGS* matched,
                                   DRAM_SETTING* setting) {
  const bool is_dummy = CheckIsV8DummyPreloader(emi);
  if (!is_dummy && !matched) return S_DA_DRAM_NOT_SUPPORT;
  EMI_SETTINGS record = is_dummy ? ConvertDummyV8ToV10EMI() : *matched;
  AdaptV10EMI(emi.info.m_bloader_sub_ver, &record);
  EMI_SETTINGS_v1001& r = record.m_v1001;
  if (r.sub_version == 2) std::swap(r.m_dramc_clk_output_dly, r.m_dramc_actim1);
  Place(record, emi.length, is_dummy ? 10 : emi.info.m_bloader_ver, setting);
  return S_DONE;
}

bool IsDramInfoMatched(const EMI_SETTINGS_v11& record, const DRAM_INFO& dram) {
  const uint32_t kind = record.m_type & 0xF;
  if (kind != dram.dram_type) return false;
  if (record.m_reserved[0] == 0 || kind == 1 || kind == 3) return true;
  return static_cast<uint32_t>(record.m_reserved[0]) == dram.vendor_id &&
         static_cast<uint32_t>(record.m_dram_rank_size[0]) == dram.rank0_size &&
         static_cast<uint32_t>(record.m_dram_rank_size[1]) == dram.rank1_size;
}

// Among the records for this DRAM: its package, else a discrete one that names this flash, else a
// discrete one that names another.
const EMI_SETTINGS* FindEmiSetting(const EMISetting& emi) {
  const Id device = HasSdmmc(emi) ? CalcEMMCIDByDA(emi.report) : CalcNandIDByDA(emi.report);
  const EMI_SETTINGS *best = nullptr, *good = nullptr;
  for (const EMI_SETTINGS& record : emi.records) {
    if (!IsDramInfoMatched(record.m_v11, emi.dram_info)) continue;
    const uint32_t package = record.m_v11.m_type & 0xF00;
    const bool names_flash = IsFlashIDMatched(kV11Flash, record, device);
    if (names_flash && (package == 0x100 || package == 0x200)) {
      FuncTrace().Print("Perfect EMI setting is found");
      return &record;
    }
    const EMI_SETTINGS*& candidate = names_flash ? best : good;
    if (package != 0 || candidate) continue;
    FuncTrace().Print("%s discrete EMI setting is found", names_flash ? "Best" : "Good");
    candidate = &record;
  }
  return best ? best : good;
}

}  // namespace

STATUS_E QX2610NandComboEMISetting(EMISetting& emi, DRAM_SETTING* setting) {
  if (!HasNand(emi)) return DummyEMISetting(emi, setting);
  const Id device = CalcNandIDByDA(emi.report);
  EMIBloaderInfo placed = emi.info;
  // The older records have two codes as one number, which must fill four digits.
  const uint32_t number = uint32_t{device[0]} << 8 | device[1];
  const EMI_SETTINGS* const record =
      placed.m_bloader_ver == 9 ? FindRecord(emi, kV09Nand, device)
                                : FindRecord(emi, [&](const auto& record) {
                                    return number >= 0x1000 && record.m_v06.m_nand_id == number;
                                  });
  if (!record) return CheckToDumpEMISetting(S_DA_DRAM_NOT_SUPPORT, placed, *setting);
  if (placed.m_bloader_ver == 9) {
    DumpEMISetting(*record, 9, 0);
    emi.version = placed.m_bloader_ver = 7;
    Place(*record, sizeof(EMI_SETTINGS_v09), 7, setting);
    ConvertEMI09ToEMI07(&setting->emi_setting);
  } else {
    const bool is_6 = placed.m_bloader_ver == 6;
    Place(*record, is_6 ? sizeof(EMI_SETTINGS_v06) : sizeof(EMI_SETTINGS_v07), placed.m_bloader_ver,
          setting);
  }
  return CheckToDumpEMISetting(S_DONE, placed, *setting);
}

STATUS_E QX2630ComboEMISetting(EMISetting& emi, DRAM_SETTING* setting) {
  if (!HasNand(emi) && !HasSdmmc(emi)) return DummyEMISetting(emi, setting);
  const bool has_lengths = emi.info.m_bloader_sub_ver == 1;
  const EMI_SETTINGS* const record =
      HasNand(emi)
          ? FindRecord(emi, has_lengths ? kV0801Nand : kV08Nand, CalcNandIDByDA(emi.report))
          : FindRecord(emi, has_lengths ? kV0801Emmc : kV08Emmc, CalcEMMCIDByDA(emi.report));
  STATUS_E result = S_DONE;
  if (record) {
    Place(*record, emi.length, 8, setting);
  } else if (!emi.records.empty()) {
    result = DiscreteEMISetting(emi.info, emi.records.back(), setting);
  } else {
    FuncTrace(TraceKind::kError)
        .Print("Version(%s), empty table!", BloaderInfoVerToString(8).c_str());
    result = S_DA_DRAM_NOT_SUPPORT;
  }
  return CheckToDumpEMISetting(result, emi.info, *setting);
}

STATUS_E QX2660ComboEMISetting(EMISetting& emi, DRAM_SETTING* setting) {
  return SelectVersion12(emi, kChosenRecord, setting);
}

STATUS_E QX2680ComboEMISetting(EMISetting& emi, DRAM_SETTING* setting) {
  return SelectVersion12(emi, 0, setting);
}

STATUS_E QX2670ComboEMISetting(EMISetting& emi, DRAM_SETTING* setting) {
  if (emi.records.size() == 1 && HasType(emi.records.front(), 1, 3))
    return OnlyDiscrete(emi, setting);
  const bool is_dummy_version = emi.report.m_emmc_ret == S_DONE && emi.info.m_bloader_ver == 8;
  if (is_dummy_version) FuncTrace().Print("EMMC Dummy V8 version.");
  const Id device = CalcEMMCIDByDA(emi.report);
  const EMI_SETTINGS* const matched = FindRecord(emi, [&](const EMI_SETTINGS& record) {
    return !is_dummy_version && !HasType(record, 1, 3) &&
           IsFlashIDMatched(kV10Emmc, record, device);
  });
  if (is_dummy_version || matched) {
    if (!HasSdmmc(emi)) return DummyEMISetting(emi, setting);
    return CheckToDumpEMISetting(QX2670EMMCComboEMISetting(emi, matched, setting), emi.info,
                                 *setting);
  }
  if (emi.info.m_bloader_sub_ver == 1) return SeveralDiscrete(emi, 2, setting);
  FuncTrace(TraceKind::kError)
      .Print("Bootloader sub-version (%s) is not supported!",
             BloaderInfoSubVerToString(emi.info.m_bloader_sub_ver).c_str());
  return DummyEMISetting(emi, setting);
}

STATUS_E QX2590ComboEMISetting(EMISetting& emi, DRAM_SETTING* setting) {
  if (!HasSdmmc(emi) && !HasNand(emi)) return DummyEMISetting(emi, setting);
  if (emi.version == kAgentsOwnSetting) {
    FuncTrace().Print("Default EMI setting applied.");
    Place({}, emi.length, -1, setting);
    return S_DONE;
  }
  const DRAM_INFO& dram = emi.dram_info;
  FuncTrace().Print(
      "DRAM_INFO: \n\tdram_type  = 0x%04x\n\tvendor_id  = 0x%08x\n\trank0_size = "
      "0x%08x\n\trank1_size = 0x%08x",
      dram.dram_type, dram.vendor_id, dram.rank0_size, dram.rank1_size);
  const EMI_SETTINGS* const record = FindEmiSetting(emi);
  if (!record) {
    FuncTrace(TraceKind::kError).Print("No proper EMI setting is found.");
    return S_DA_DRAM_NOT_SUPPORT;
  }
  Place(*record, emi.length, emi.info.m_bloader_ver, setting);
  DumpEMISetting(*record, 11, 0);
  return S_DONE;
}

STATUS_E ByAgent(EMISetting&, DRAM_SETTING*) { return S_DA_DRAM_NOT_SUPPORT; }

STATUS_E RefuseVersion(EMISetting&, DRAM_SETTING* setting) {
  *setting = {};
  return S_DA_DRAM_NOT_SUPPORT;
}

STATUS_E DummyEMISetting(EMISetting& emi, DRAM_SETTING* setting) {
  FuncTrace(TraceKind::kError).Print("Unsupported!");
  emi.kind = DramKind::kNone;
  *setting = {};
  return S_UNSUPPORTED_VER_OF_BOOTLOADER;
}

}  // namespace burnkit
