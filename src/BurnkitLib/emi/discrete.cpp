#include "BurnkitLib/emi/discrete.h"

#include <algorithm>
#include <map>

#include "BurnkitLib/emi/dump_emi_setting.h"
#include "BurnkitLib/emi/records.h"
#include "BurnkitLib/host/byte_reader.h"
#include "BurnkitLib/host/trace.h"

namespace burnkit {
namespace {

void SetEMI_SETTINGS_v10(EMI_SETTINGS* record) {
  EMI_SETTINGS_v10& r = record->m_v10;
  if (r.sub_version == 2) std::swap(r.m_dramc_addr_output_dly, r.m_dramc_actim1);
  r.sub_version = 0;
}

void SetEMI_SETTINGS_v12(EMI_SETTINGS* record) { record->m_v12.sub_version |= kChosenRecord; }

struct Writer {
  int version;
  size_t type_offset;
  uint32_t length;
  void (*adjust)(EMI_SETTINGS* record);
};
constexpr Writer kWriters[] = {
    {8, 0, 136, nullptr},
    {10, 4, 184, SetEMI_SETTINGS_v10},
    {11, 0, 168, nullptr},
    {14, 0, 168, nullptr},
    {12, 4, 188, SetEMI_SETTINGS_v12},
    {13, 4, 188, SetEMI_SETTINGS_v12},
    {16, 4, 188, SetEMI_SETTINGS_v12},
};

// Lists of several discrete records are of version 10, or of 12 and 13.
bool HasVersion10(const EMISetting& emi) { return emi.version == 10; }

void PlaceOfList(const EMISetting& emi, EMI_SETTINGS record, DRAM_SETTING* setting) {
  EMI_SETTINGS_v1001& r = record.m_v1001;
  if (HasVersion10(emi) && r.sub_version == 2)
    std::swap(r.m_dramc_clk_output_dly, r.m_dramc_actim1);
  Place(record, emi.length, static_cast<int>(emi.version), setting);
}

}  // namespace

STATUS_E DiscreteEMISetting(const EMIBloaderInfo& info, EMI_SETTINGS record, DRAM_SETTING* setting,
                            uint32_t* length) {
  const Writer* const writer = std::ranges::find(kWriters, info.m_bloader_ver, &Writer::version);
  if (writer == std::end(kWriters)) {
    FuncTrace(TraceKind::kError)
        .Print("%s is not supported discrete EMI!", info.m_emi_cfg_file.c_str());
    return S_DA_DRAM_NOT_SUPPORT;
  }
  if (!IsDiscrete(ByteReader(BytesOf(record)).U32(writer->type_offset))) {
    FuncTrace(TraceKind::kError)
        .Print("The %sEMI setting is not for discrete DRAM.", writer->version == 8 ? "last " : "");
    return S_DA_DRAM_NOT_SUPPORT;
  }
  if (writer->adjust) writer->adjust(&record);
  Place(record, writer->length, info.m_bloader_ver, setting);
  if (length) *length = writer->length;
  FuncTrace().Print("Applied discrete DRAM setting...");
  return S_DONE;
}

STATUS_E ComboDiscreteEMISetting(EMISetting& emi, std::vector<EMI_SETTINGS> list,
                                 DRAM_SETTING* setting) {
  emi.kind = DramKind::kComboDiscrete;
  emi.discrete_list = std::move(list);
  if (HasVersion10(emi) && emi.info.m_bloader_ver != 10) {
    FuncTrace(TraceKind::kError)
        .Print("Bootloader version(%s), sub-version(%s) is NOT supported!",
               BloaderInfoVerToString(emi.info.m_bloader_ver).c_str(),
               BloaderInfoSubVerToString(emi.info.m_bloader_sub_ver).c_str());
    return S_DA_DRAM_NOT_SUPPORT;
  }
  EMI_SETTINGS first = emi.discrete_list.front();
  if (!HasVersion10(emi)) first.m_v12.sub_version |= kFirstDiscreteRecord;
  PlaceOfList(emi, first, setting);
  return S_DONE;
}

STATUS_E TryDiscreteEMISetting(EMISetting& emi, DRAM_SETTING* setting) {
  const auto is_discrete = [](const EMI_SETTINGS& record) {
    return IsDiscrete(record.m_v12.m_type);
  };
  const std::vector<EMI_SETTINGS>& records = emi.records;
  if (std::ranges::count_if(records, is_discrete) == 1) {
    return DiscreteEMISetting(emi.info, *std::ranges::find_if(records, is_discrete), setting);
  }
  std::vector<EMI_SETTINGS> list;
  if (records.size() >= 3 && is_discrete(records.front())) {
    list.push_back(records.front());
    std::copy_if(
        records.begin() + 1, records.end(), std::back_inserter(list),
        [](const auto& record) { return record.m_v12.m_type == 2 || record.m_v12.m_type == 3; });
  }
  return list.size() < 2 ? S_DL_GET_DRAM_SETTING_FAIL
                         : ComboDiscreteEMISetting(emi, std::move(list), setting);
}

STATUS_E EMISetting::QueryDramEMISettingByManufacturerID(uint32_t id, DRAM_SETTING* setting) const {
  std::map<uint32_t, const EMI_SETTINGS*> by_maker;
  for (size_t i = 1; i < discrete_list.size(); ++i) {
    const EMI_SETTINGS& record = discrete_list[i];
    const uint32_t maker =
        HasVersion10(*this) ? record.m_v1001.ddr2.m_vender_id : record.m_v12.lp_ddr2.m_mode_reg_5;
    if (by_maker.emplace(maker, &record).second) continue;
    FuncTrace(TraceKind::kError).Print("Not all vendor ID for discrete DRAM is exclusive!");
    return CheckToDumpEMISetting(S_DA_DRAM_NOT_SUPPORT, info, *setting);
  }
  const auto found = by_maker.find(id);
  if (found == by_maker.end()) {
    FuncTrace(TraceKind::kError).Print("Key(0x%x) could not be found in EMI array!", id);
    return CheckToDumpEMISetting(S_DA_DRAM_NOT_SUPPORT, info, *setting);
  }
  PlaceOfList(*this, *found->second, setting);
  return CheckToDumpEMISetting(S_DONE, info, *setting);
}

}  // namespace burnkit
