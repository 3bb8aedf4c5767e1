#include "BurnkitLib/efuse/efuse_base.h"

#include <algorithm>

#include "BurnkitLib/efuse/efuse_legacy.h"
#include "BurnkitLib/efuse/efuse_log.h"
#include "BurnkitLib/efuse/efuse_read.h"
#include "BurnkitLib/efuse/efuse_tmpl.h"
#include "BurnkitLib/host/export.h"
#include "BurnkitLib/host/target_settings.h"

namespace burnkit {
namespace {

// Which fuses each lock holds.
constexpr struct {
  int32_t reg_id;
  uint32_t mask;
  int32_t first;  // from this register on
  uint32_t size;
} kLocks[] = {
    {EFUSE_LOCK, 4, EFUSE_CTRL, 4},        {EFUSE_LOCK, 2, EFUSE_USBPID, 12},
    {EFUSE_LOCK, 1, EFUSE_SPARE0, 12},     {EFUSE_SEC_LOCK, 4, EFUSE_SEC_CTRL, 4},
    {EFUSE_SEC_LOCK, 2, EFUSE_AC_KEY, 16}, {EFUSE_SEC_LOCK, 1, EFUSE_SBC_PUBK_HASH, 32},
};

}  // namespace

std::unique_ptr<EfuseBase> EfuseBase::Create(EfuseLink link, bool for_writing) {
  link.bbchip_type = EfuseTypeOf(link.bbchip_type);
  if (const LegacyFuses* const row = FindLegacyFuses(link.bbchip_type)) {
    return link.brom ? std::make_unique<EfuseLegacy>(link, *row) : nullptr;
  }
  const EfuseChip* const chip = FindEfuseChip(link.bbchip_type);
  if (!chip) return nullptr;
  const bool brom_serves = chip->links == EfuseChip::kEither ||
                           (chip->links == EfuseChip::kBootRomReadsToo && !for_writing);
  if (link.brom && !brom_serves) return nullptr;
  FuncTrace().Print("Create %s by %s.", chip->class_name, link.brom ? "brom" : "DA");
  return std::make_unique<EfuseTmpl>(link, *chip);
}

STATUS_E EfuseBase::WriteAll(const EfuseRecords& records) {
  EfuseLogger::Open();
  EfuseFuncTrace().Print("enter...");
  Write(records);
  EfuseFuncTrace().Print("returns %d", m_comm.result());
  return m_comm.result();
}

STATUS_E EfuseBase::ReadAll(const EfuseRecords& records) {
  EfuseLogger::Open();
  EfuseFuncTrace().Print("enter...");
  if (!CanBeReadInto(records)) m_comm.Fail(S_INVALID_ARGUMENTS);
  m_comm.CheckStop();
  if (m_comm.ok()) Read(records);
  EfuseFuncTrace().Print("Done (ret=%d)", m_comm.result());
  return m_comm.result();
}

void EfuseBase::NeedUnlockWord() {
  const Setting<uint32_t> setting = TargetSettings::Current()->efuse_unlock_word;
  m_unlock_word = setting.value.value_or(0);
  if (setting.value || !m_comm.ok()) return;
  EfuseFuncTrace(TraceKind::kError).Print("%s is not set in target.ini.", setting.key);
  m_comm.Fail(S_UNSUPPORTED_OPERATION);
}

void EfuseBase::RefuseLocked(const std::vector<uint32_t>& addresses) {
  for (const auto& [reg_id, mask, first, size] : kLocks) {
    const std::optional<uint32_t> begin = m_comm.map()[first];
    const auto is_held = [&](uint32_t address) {
      return begin && address >= *begin && address < *begin + size;
    };
    if (std::ranges::none_of(addresses, is_held)) continue;
    if (m_comm.ReadBitsTwice(m_comm.Address(reg_id), mask) == 0) continue;
    EfuseFuncTrace(TraceKind::kError)
        .Print("Register[%08x] is locked, and lacks fuses of the value.", *begin);
    m_comm.Fail(S_BROM_EFUSE_VALUE_IS_NOT_ZERO);
  }
}

EfuseBase::Guard::~Guard() {
  m_comm.Fail(WithoutExceptions([&]() -> STATUS_E {
    m_close();
    return S_DONE;
  }));
}

}  // namespace burnkit
