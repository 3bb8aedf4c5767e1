// Reading and blowing fuses.
#include "BurnkitLib/api/burnkit_api_handle.h"
#include "BurnkitLib/efuse/efuse_legacy.h"
#include "BurnkitLib/efuse/efuse_log.h"
#include "burnkit/efuse.h"

using namespace burnkit;

namespace {

EfuseLink ThroughBootRom(BRom_Base& brom, const BURNKIT_API_HANDLE& ft) {
  return {brom.GetBBChipType(), &brom, ft.m_com, brom.stopflag()};
}

std::unique_ptr<EfuseBase> Burnkit_CreateEfuseInternal(BURNKIT_API_HANDLE& ft, bool for_writing) {
  const EfuseLink link =
      ft.m_brom ? ThroughBootRom(*ft.m_brom, ft)
                : EfuseLink{ft.m_da_report.m_bbchip_type, nullptr, ft.m_com, ft.m_p_stopflag};
  FuncTrace().Print("BBCHIP is %s", BBChipTypeToName(link.bbchip_type));
  std::unique_ptr<EfuseBase> efuse;
  if (ft.m_brom || ft.m_agent_runs) efuse = EfuseBase::Create(link, for_writing);
  if (!efuse) FuncTrace(TraceKind::kError).Print("Its fuses can't be reached on this link.");
  return efuse;
}

// Reads and blows share the type, and a blow changes no record.
EfuseRecords ForBlow(const EfuseCommonArg* common, const EfuseSecureArg* secure,
                     const EfuseLockArg* lock, const EfuseStbKeyArg* stb = nullptr,
                     const EfuseExtraArg* extra = nullptr) {
  return {const_cast<EfuseCommonArg*>(common), const_cast<EfuseSecureArg*>(secure),
          const_cast<EfuseLockArg*>(lock), const_cast<EfuseStbKeyArg*>(stb),
          const_cast<EfuseExtraArg*>(extra)};
}

template <class Work>
STATUS_E OnOlderChip(const Checkpoint& checkpoint, BRom_Base* brom, BURNKIT_API_HANDLE* ft_handle,
                     Work work) {
  return ExportOn(checkpoint, ft_handle, [&](BURNKIT_API_HANDLE& ft) -> STATUS_E {
    const uint32_t type = brom ? brom->GetBBChipType() : uint32_t{UNKNOWN_BBCHIP_TYPE};
    const LegacyFuses* const row = FindLegacyFuses(type);
    if (!row) {
      FuncTrace(TraceKind::kError, checkpoint.where)
          .Print("Efuse thru BROM not supported for %s!", BBChipTypeToName(type));
    }
    if (!row || brom->com().hCOM() != ft.m_com->hCOM()) return S_INVALID_ARGUMENTS;
    const std::string name = FunctionName(checkpoint.where);
    VelkTrace().Print("%s Start", name.c_str());
    EfuseLegacy efuse(ThroughBootRom(*brom, ft), *row);
    const STATUS_E result = work(efuse);
    VelkTrace().Print("%s End", name.c_str());
    return result;
  });
}

// Of one record.
STATUS_E BlowOlderChip(const Checkpoint& checkpoint, BRom_Base* brom, BURNKIT_API_HANDLE* ft_handle,
                       const EfuseRecords& records) {
  return OnOlderChip(checkpoint, brom, ft_handle, [&](EfuseLegacy& efuse) -> STATUS_E {
    if (!records.common && !records.secure && !records.lock) return S_INVALID_ARGUMENTS;
    return efuse.WriteAll(records);
  });
}

}  // namespace

STATUS_E Burnkit_WriteEfuseAll(BURNKIT_API_HANDLE* ft_handle, const EfuseCommonArg* common,
                               const EfuseSecureArg* secure, const EfuseLockArg* lock) {
  return Export(155, [&] {
    return Burnkit_WriteEfuseAll_Ex(ft_handle, common, secure, lock, nullptr, nullptr);
  });
}

STATUS_E Burnkit_WriteEfuseAll_Ex(BURNKIT_API_HANDLE* ft_handle, const EfuseCommonArg* common,
                                  const EfuseSecureArg* secure, const EfuseLockArg* lock,
                                  const EfuseStbKeyArg* stb, const EfuseExtraArg* extra) {
  return ExportOn(156, ft_handle, [&](BURNKIT_API_HANDLE& ft) -> STATUS_E {
    const std::unique_ptr<EfuseBase> efuse = Burnkit_CreateEfuseInternal(ft, /*for_writing=*/true);
    if (!efuse) return S_INVALID_ARGUMENTS;
    EfuseLogger::Open();
    const auto& id = ft.m_da_report.m_random_id;
    EfuseFuncTrace().Print("Efuse ME_ID = {%08X %08X %08X %08X}", id[0], id[1], id[2], id[3]);
    return efuse->WriteAll(ForBlow(common, secure, lock, stb, extra));
  });
}

STATUS_E Burnkit_ReadEfuseAll(BURNKIT_API_HANDLE* ft_handle, EfuseCommonArg* common,
                              EfuseSecureArg* secure, EfuseLockArg* lock) {
  return Export(157, [&] {
    return Burnkit_ReadEfuseAll_Ex(ft_handle, common, secure, lock, nullptr, nullptr);
  });
}

STATUS_E Burnkit_ReadEfuseAll_Ex(BURNKIT_API_HANDLE* ft_handle, EfuseCommonArg* common,
                                 EfuseSecureArg* secure, EfuseLockArg* lock, EfuseStbKeyArg* stb,
                                 EfuseExtraArg* extra) {
  return ExportOn(158, ft_handle, [&](BURNKIT_API_HANDLE& ft) -> STATUS_E {
    const std::unique_ptr<EfuseBase> efuse = Burnkit_CreateEfuseInternal(ft, /*for_writing=*/false);
    if (!efuse) return S_INVALID_ARGUMENTS;
    return efuse->ReadAll({common, secure, lock, stb, extra});
  });
}

STATUS_E Brom_WriteEfuseCommon(BRom_Base* brom, BURNKIT_API_HANDLE* ft_handle,
                               const EfuseCommonArg* common, uint32_t /*unused*/) {
  return BlowOlderChip(420, brom, ft_handle, ForBlow(common, nullptr, nullptr));
}

STATUS_E Brom_WriteEfuseSecure(BRom_Base* brom, BURNKIT_API_HANDLE* ft_handle,
                               const EfuseSecureArg* secure, uint32_t /*unused*/) {
  return BlowOlderChip(421, brom, ft_handle, ForBlow(nullptr, secure, nullptr));
}

STATUS_E Brom_WriteEfuseLock(BRom_Base* brom, BURNKIT_API_HANDLE* ft_handle,
                             const EfuseLockArg* lock, uint32_t /*unused*/) {
  return BlowOlderChip(422, brom, ft_handle, ForBlow(nullptr, nullptr, lock));
}

STATUS_E Brom_ReadEfuseAll(BRom_Base* brom, BURNKIT_API_HANDLE* ft_handle, EfuseCommonArg* common,
                           EfuseSecureArg* secure, EfuseLockArg* lock, uint32_t /*unused*/) {
  return OnOlderChip(423, brom, ft_handle, [&](EfuseLegacy& efuse) {
    return efuse.ReadAll({common, secure, lock});
  });
}

STATUS_E Test_WriteEfuse(BRom_Base* brom, BURNKIT_API_HANDLE* ft_handle) {
  return OnOlderChip(424, brom, ft_handle,
                     [](EfuseLegacy& efuse) { return efuse.Test_WriteEfuse(); });
}
