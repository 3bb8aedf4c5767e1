// An older target doesn't tell its calibration files. They are those of the GSM radio's bands,
// known by the prefixes of their names.
#include <algorithm>
#include <array>

#include "ModemVELK/Backup/names.h"
#include "ModemVELK/Backup/steps.h"
#include "VelkHandle/confirm_wait.h"
#include "velk/gsm/chip.h"

namespace {

struct LidPrefixes {
  std::string_view lid;
  const char* prefixes[2];  // a target has files with one of them
};
constexpr LidPrefixes LidPrefixSuperSet[] = {
    {"NVRAM_EF_WNDRV_TX_POWER_2400M_LID", {"WIFI"}},
    {"NVRAM_EF_WNDRV_TX_POWER_5000M_LID", {"WIFI"}},
    {"NVRAM_EF_WNDRV_DAC_DC_OFFSET_LID", {"WIFI"}},
    {"NVRAM_EF_WNDRV_TX_ALC_POWER_LID", {"WIFI"}},
    {"NVRAM_EF_WNDRV_ALC_SLOPE_LID", {"WIFI"}},
    {"NVRAM_EF_WNDRV_MAC_ADDRESS_LID", {"WIFI"}},
    {"NVRAM_EF_BTRADIO_QX2700_LID", {"MP27"}},
    {"NVRAM_EF_BTRADIO_QX2720_LID", {"MP28"}},
    {"NVRAM_EF_L1_AGCPATHLOSS_LID", {"QX05"}},
    {"NVRAM_EF_L1_RAMPTABLE_GSM850_LID", {"QX06"}},
    {"NVRAM_EF_L1_RAMPTABLE_GSM900_LID", {"QX07"}},
    {"NVRAM_EF_L1_RAMPTABLE_DCS1800_LID", {"QX08"}},
    {"NVRAM_EF_L1_RAMPTABLE_PCS1900_LID", {"QX09"}},
    {"NVRAM_EF_L1_EPSK_RAMPTABLE_GSM850_LID", {"QX0A"}},
    {"NVRAM_EF_L1_EPSK_RAMPTABLE_GSM900_LID", {"QX0B"}},
    {"NVRAM_EF_L1_EPSK_RAMPTABLE_DCS1800_LID", {"QX0C"}},
    {"NVRAM_EF_L1_EPSK_RAMPTABLE_PCS1900_LID", {"QX0D"}},
    {"NVRAM_EF_L1_INTERSLOT_RAMP_GSM850_LID", {"QX0L"}},
    {"NVRAM_EF_L1_INTERSLOT_RAMP_GSM900_LID", {"QX0M"}},
    {"NVRAM_EF_L1_INTERSLOT_RAMP_DCS1800_LID", {"QX0N"}},
    {"NVRAM_EF_L1_INTERSLOT_RAMP_PCS1900_LID", {"QX0O"}},
    {"NVRAM_EF_L1_EPSK_INTERSLOT_RAMP_GSM850_LID", {"QX0E"}},
    {"NVRAM_EF_L1_EPSK_INTERSLOT_RAMP_GSM900_LID", {"QX0F"}},
    {"NVRAM_EF_L1_EPSK_INTERSLOT_RAMP_DCS1800_LID", {"QX0G"}},
    {"NVRAM_EF_L1_EPSK_INTERSLOT_RAMP_PCS1900_LID", {"QX0H"}},
    {"NVRAM_EF_L1_AFCDATA_LID", {"QX0I"}},
    {"NVRAM_EF_L1_TXIQ_LID", {"QX0J"}},
    {"NVRAM_EF_L1_RFSPECIALCOEF_LID", {"QX0K"}},
    {"NVRAM_EF_L1_CRYSTAL_AFCDATA_LID", {"QX0P"}},
    {"NVRAM_EF_L1_CRYSTAL_CAPDATA_LID", {"QX0Q"}},
    {"NVRAM_EF_ADC_LID", {"MP00", "MP0w"}},
    {"NVRAM_EF_BARCODE_NUM_LID", {"MP09", "MP0x"}},
};

// Every target has these.
constexpr const char* CalibrationLidTable[] = {
    "NVRAM_EF_L1_AGCPATHLOSS_LID",
    "NVRAM_EF_L1_AFCDATA_LID",
    "NVRAM_EF_L1_TXIQ_LID",
    "NVRAM_EF_L1_RFSPECIALCOEF_LID",
    "NVRAM_EF_L1_CRYSTAL_AFCDATA_LID",
    "NVRAM_EF_L1_CRYSTAL_CAPDATA_LID",
    "NVRAM_EF_ADC_LID",
    "NVRAM_EF_BARCODE_NUM_LID",
};

// For each band. The last two exist where the radio transmits 8-PSK.
constexpr const char* BandRampLidTable[4][4] = {
    {"NVRAM_EF_L1_RAMPTABLE_GSM850_LID", "NVRAM_EF_L1_INTERSLOT_RAMP_GSM850_LID",
     "NVRAM_EF_L1_EPSK_RAMPTABLE_GSM850_LID", "NVRAM_EF_L1_EPSK_INTERSLOT_RAMP_GSM850_LID"},
    {"NVRAM_EF_L1_RAMPTABLE_GSM900_LID", "NVRAM_EF_L1_INTERSLOT_RAMP_GSM900_LID",
     "NVRAM_EF_L1_EPSK_RAMPTABLE_GSM900_LID", "NVRAM_EF_L1_EPSK_INTERSLOT_RAMP_GSM900_LID"},
    {"NVRAM_EF_L1_RAMPTABLE_DCS1800_LID", "NVRAM_EF_L1_INTERSLOT_RAMP_DCS1800_LID",
     "NVRAM_EF_L1_EPSK_RAMPTABLE_DCS1800_LID", "NVRAM_EF_L1_EPSK_INTERSLOT_RAMP_DCS1800_LID"},
    {"NVRAM_EF_L1_RAMPTABLE_PCS1900_LID", "NVRAM_EF_L1_INTERSLOT_RAMP_PCS1900_LID",
     "NVRAM_EF_L1_EPSK_RAMPTABLE_PCS1900_LID", "NVRAM_EF_L1_EPSK_INTERSLOT_RAMP_PCS1900_LID"},
};

struct Radio {
  int api_level;
  bool sends_8psk;
  std::array<bool, std::size(BandRampLidTable)> has_band;
};

// By the newest question that the target answers.
std::optional<Radio> AskRadio(const CVELKFunLogSentry& call) {
  // These are calls of their own, which know neither the stop word nor a cancel before them.
  const auto is_over = [&] { return call.WasCanceled() || HoldsStop(call.stop()); };
  const WaitsEndWhen over(is_over);
  const auto answers = [&](auto query, auto* record) {
    return !is_over() && query(call.trace().handle(), kQuestionMs, record) == VELK_SUCCESS;
  };
  RfMsCapabilityEx_S bits;
  const int level = answers(VELK_Rf_QueryMSCapabilityEx2_r, &bits)  ? 2
                    : answers(VELK_Rf_QueryMSCapabilityEx_r, &bits) ? 1
                                                                    : 0;
  if (level != 0) {
    const auto has = [&](int band) { return (bits.band_support >> band & 1) != 0; };
    return Radio{level,
                 (bits.capability & RF_CAPABILITY_EDGE_8PSK_TX) != 0,
                 {has(1), has(2), has(3), has(4)}};
  }
  RfMsCapability_S words;
  if (!answers(VELK_Rf_QueryMSCapability_r, &words)) return std::nullopt;
  const auto& bands = words.band_support;
  return Radio{0,
               words.capability == 3,
               {bands.GSM850 == 1, bands.GSM900 == 1, bands.DCS1800 == 1, bands.PCS1900 == 1}};
}

// False when no file has one of its usual prefixes.
bool MarkByUsualPrefixes(Procedure& procedure, const char* lid) {
  bool is_found = false;
  for (const LidPrefixes& row : LidPrefixSuperSet) {
    if (row.lid != lid) continue;
    for (const char* const prefix : row.prefixes) {
      if (prefix == nullptr || !UpdateNVRAMBackupFlag(procedure, prefix, lid, true)) continue;
      procedure.Note("Find File with File Prefix(%s) for LID: %s", prefix, lid);
      is_found = true;
    }
  }
  return is_found;
}

// The first prefix that the settings give it takes the place of the usual ones.
bool MarkFilesOf(Procedure& procedure, const char* lid) {
  for (const IniSettingEntry& entry : procedure.IniSettingsVec) {
    if (entry.type != SettingType::kNvramLid || entry.key != lid) continue;
    procedure.Note("customer re-define this LID: %s, file prefix: %s", lid, entry.value.c_str());
    return UpdateNVRAMBackupFlag(procedure, entry.value, lid, true);
  }
  return MarkByUsualPrefixes(procedure, lid);
}

std::string GetNVRAMFolderBase(const Procedure& procedure) {
  const char* const key = procedure.is_backup ? kBackupFolderKey : kRestoreFolderKey;
  for (const IniSettingEntry& entry : procedure.IniSettingsVec) {
    if (entry.type == SettingType::kBasic && entry.key == key) return entry.value;
  }
  return {};
}

}  // namespace

VELK_RESULT CollectEntireFileListOfNVRAMFolder(Procedure& procedure) {
  const std::string folder = WithoutLastBackslash(GetNVRAMFolderBase(procedure));
  if (const VELK_RESULT result = ListNvramFolder(procedure, folder)) {
    return procedure.Fail(VELK_INI_SETTINGS_ERROR,
                          "Collect entire file information in NVRAM folder fail. err_code(%d)",
                          result);
  }
  const std::size_t count = procedure.NvramFolderFileList.size();
  if (count >= std::size(CalibrationLidTable)) return VELK_SUCCESS;
  return procedure.Fail(VELK_INI_SETTINGS_ERROR,
                        "There should be at lease %zu files in %s, only find %zu files",
                        std::size(CalibrationLidTable), folder.c_str(), count);
}

VELK_RESULT QueryTargetCapability(Procedure& procedure) {
  const std::optional<Radio> radio = AskRadio(procedure.call);
  if (!radio)
    return procedure.Fail(VELK_CAPABILITY_QUERY_FAILED, "Get RF capability Fail until API level 0");
  const auto& [level, sends_8psk, has_band] = *radio;
  procedure.Note(
      "Get RF capability Result: support GSM850(%d), GSM900(%d), DCS1800(%d), PCS1900(%d) by API "
      "level %d",
      has_band[0], has_band[1], has_band[2], has_band[3], level);
  procedure.Note("Get RF capability Result: support EPSK_TX(%d) by API level %d", sends_8psk,
                 level);
  procedure.MustBackupLidList.assign(std::begin(CalibrationLidTable),
                                     std::end(CalibrationLidTable));
  for (std::size_t band = 0; band < has_band.size(); ++band) {
    auto& list = has_band[band] ? procedure.MustBackupLidList : procedure.SpareBackupLidList;
    std::copy_n(BandRampLidTable[band], sends_8psk ? 4 : 2, std::back_inserter(list));
  }
  procedure.Note(
      "After query target capability,  the must backup lid number:%zu, the spare backup lid "
      "num:%zu",
      procedure.MustBackupLidList.size(), procedure.SpareBackupLidList.size());
  return VELK_SUCCESS;
}

VELK_RESULT CheckININVRAMSecComplete(Procedure& procedure) {
  for (const char* const lid : procedure.MustBackupLidList) {
    if (MarkFilesOf(procedure, lid)) continue;
    return procedure.Fail(VELK_INI_SETTINGS_ERROR, "UpdateNVRAMBackupFlag() fail for LID: %s", lid);
  }
  // The check of the settings has found files for all of these.
  for (const IniSettingEntry& entry : procedure.IniSettingsVec) {
    if (entry.type == SettingType::kNvramLid)
      UpdateNVRAMBackupFlag(procedure, entry.value, entry.key, true);
  }
  if (procedure.is_backup) {
    for (const char* const lid : procedure.SpareBackupLidList) MarkByUsualPrefixes(procedure, lid);
  }
  return ApplyPrefixSections(procedure,
                             [](const IniSettingEntry&) { return VELK_INI_SETTINGS_ERROR; });
}
