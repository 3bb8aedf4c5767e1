#include "BurnkitLib/efuse/efuse_pmic.h"

#include <algorithm>
#include <cinttypes>
#include <cstdlib>

#include "BurnkitLib/efuse/efuse_log.h"
#include "BurnkitLib/host/pause.h"

namespace burnkit {
namespace {

constexpr uint64_t kStep = 6250;  // microvolts
constexpr uint32_t kSettlingTime = 10;
constexpr int kLowestTrim = -140, kHighestTrim = 160;

// clang-format off
constexpr FSourcePin
    kD1{0x0532, 5, 8, 0x050C, 0x8000, {1200, 1300, 1500, 1800, 2500, 2800, 3000, 3300}},
    kD2{0x0A54, 1, 4, 0x0A20, 0x0002, {1200, 1600, 1700, 1800, 1900, 2000, 2100, 2200}},
    kD3{0x0532, 5, 8, 0x050C, 0x8000, {1200, 1300, 1500, 1800, 2500, 2800, 3000, 2000}},
    kD4{0x0530, 5, 8, 0x050A, 0x8000, {1200, 1300, 1500, 1800, 2000, 2800, 3000, 3300}},
    kD5{0x0544, 5, 10, 0x0542, 0x8000, {1200, 1300, 1500, 1800, 2000, 2800, 3000, 3300}},
    kD6{0x0AF6, 8, 0, 0x0A8C, 0x0002, {1200, 1300, 1700, 1800, 1900, 2000, 2100, 2200}},
    kD7{0x0A5E, 4, 8, 0x0A30, 0x0002, {1200, 1300, 1500, 1800, 1900, 2000, 2100, 2200}},
    kD8{0x043E, 5, 8, 0x0422, 0x8000, {1200, 1300, 1500, 1800, 2500, 2800, 3000, 2000}},
    kD9{0x043A, 5, 8, 0x041E, 0x8000, {1200, 1300, 1500, 1800, 2000, 2800, 3000, 3300}},
    kD10{0x056C, 4, 8, 0x0556, 0x0400, {1200, 1300, 1500, 1800, 2500, 2800, 3000, 3300}};
// clang-format on

constexpr PmicRow kFixedQX3230Pmic = {700000, {0x0278}, kD9};

// The bits for the nearest voltage, and the first of equally near ones.
uint16_t NearestCode(const FSourcePin& pin, int millivolts) {
  int least = INT32_MAX, code = 0;
  for (int index = 0; index < std::ssize(pin.millivolts); ++index) {
    for (int trim = 0; trim < 16; ++trim) {
      const int voltage = pin.millivolts[index] + 20 * (trim < 8 ? -trim : 16 - trim);
      if (std::abs(voltage - millivolts) >= least) continue;
      least = std::abs(voltage - millivolts);
      code = trim << pin.trim_shift | index << pin.index_shift;
    }
  }
  return static_cast<uint16_t>(code);
}

uint64_t StepTowards(uint64_t now, uint64_t target) {
  return now < target ? std::min(now + kStep, target) : now - std::min(kStep, now - target);
}

}  // namespace

constexpr PmicRow EfusePMIC_QX2590 = {700000, {0x021E}, kD1};
constexpr PmicRow EfusePMIC_QX2650 = {700000, {0x021E}, kD3};
constexpr PmicRow EfusePMIC_QX2680 = {
    .base = 700000, .vcore = {0x6B, 0x6C}, .fsource = kD1, .is_i2c = true};
constexpr PmicRow EfusePMIC_QX2690 = {
    700000, {0x036A, 0x036C}, kD10, {0x024C, 0x024E, 0x0284, 0x0286}};
constexpr PmicRow EfusePMIC_QX2770 = {
    .base = 600000, .vcore = {0x0616, 0x0618}, .fsource = kD7, .reads_either = true};
constexpr PmicRow EfusePMIC_2820 = {600000, {0x0662, 0x0664}, kD2};
constexpr PmicRow EfusePMIC_QX2840 = {600000, {0x0608}, kD6};
constexpr PmicRow EfusePMIC_QX2990 = {700000, {0x024C, 0x024E}, kD10};
constexpr PmicRow EfusePMIC_QX3240 = {700000, {0x0278}, kD8};  // also a QX3280's
constexpr PmicRow EfusePMIC_QX3250 = {700000, {0x021E}, kD4};
constexpr PmicRow EfusePMIC_QX3390 = {700000, {0x021E}, kD5};

const PmicRow* FindQX3230Pmic(EfuseComm& comm, bool is_fixed) {
  if (is_fixed) return &kFixedQX3230Pmic;
  const uint16_t id = comm.ReadPwr16(0x0100);
  EfuseFuncTrace().Print("PMIC Chip ID is %08x (err=%d)", id, comm.result());
  if ((id & 0xFF) == 0x23) return &EfusePMIC_QX2590;
  if ((id & 0xFF) == 0x97) return &EfusePMIC_QX3240;
  if (comm.ok()) {
    EfuseFuncTrace(TraceKind::kWarning).Print("PMIC Chip ID is not match: no voltage is set.");
  }
  return nullptr;
}

void EfusePMIC::CheckVCore(VCore voltage) {
  if (!m_row) return;
  for (const uint64_t microvolts :
       {voltage.main, m_row->vcore_pdn[0] ? voltage.pdn : voltage.main}) {
    if (!m_comm.ok() || (microvolts >= m_row->base && microvolts <= m_row->base + 255 * kStep)) {
      continue;
    }
    EfuseFuncTrace(TraceKind::kError).Print("vCore can't be %" PRIu64 "mV.", microvolts / 1000);
    m_comm.Fail(S_INVALID_ARGUMENTS);
  }
}

void EfusePMIC::CheckFSrc(uint32_t millivolts) {
  if (!m_row || !m_comm.ok()) return;
  const auto [lowest, highest] = std::ranges::minmax(m_row->fsource.millivolts);
  if (int64_t{millivolts} >= lowest + kLowestTrim &&
      int64_t{millivolts} <= highest + kHighestTrim) {
    return;
  }
  EfuseFuncTrace(TraceKind::kError).Print("fSource can't be %umV.", millivolts);
  m_comm.Fail(S_INVALID_ARGUMENTS);
}

void EfusePMIC::Update(bool is_i2c, uint16_t address, uint16_t mask, uint16_t value) {
  if (!m_comm.ok()) return;
  const uint16_t before = is_i2c ? m_comm.ReadPwr8(address) : m_comm.ReadPwr16(address);
  const bool was_read = m_comm.ok();
  const uint16_t after = (before & ~mask) | value;
  if (after != before)
    is_i2c ? m_comm.WritePwr8(address, after) : m_comm.WritePwr16(address, after);
  if (m_comm.ok()) return;
  EfuseFuncTrace(TraceKind::kError)
      .Print("failed to %s PMIC reg[%04x] (err=%d)", was_read ? "write" : "read", address,
             m_comm.result());
}

void EfusePMIC::SetRail(const PmicRow::Registers& registers, uint64_t microvolts) {
  const uint16_t code = static_cast<uint16_t>((microvolts - m_row->base + kStep - 1) / kStep);
  for (const uint16_t address : registers) {
    if (address != 0) Update(m_row->is_i2c, address, 0xFF, code);
  }
  if (m_comm.ok()) Pause(kSettlingTime);
}

uint64_t EfusePMIC::GetRail(uint16_t address) {
  const uint16_t code = m_row->is_i2c ? m_comm.ReadPwr8(address) : m_comm.ReadPwr16(address);
  return m_row->base + code * kStep;
}

uint64_t EfusePMIC::GetVCoreVol() {
  if (!m_row) return 0;
  if (!m_row->reads_either) return GetRail(m_row->vcore[0]);
  uint64_t microvolts = 0;
  const bool was_told = m_comm.Try([&] { microvolts = GetRail(m_row->vcore[0]); });
  return was_told ? microvolts : GetRail(m_row->vcore[1]);
}

uint64_t EfusePMIC::GetVCoreDefaultVol() {
  if (m_default_vcore) return *m_default_vcore;
  const uint64_t microvolts = m_row ? GetVCoreVol() : 1150000;
  if (!m_comm.ok()) return 0;
  EfuseFuncTrace().Print("original vCore voltage = %.5fV", microvolts / 1e6);
  return m_default_vcore.emplace(microvolts);
}

// The two rails must not drift apart, so they move side by side in the smallest steps.
void EfusePMIC::SetVcorePinsVol(VCore target) {
  VCore now = {GetVCoreVol(), GetRail(m_row->vcore_pdn[0])};
  CheckVCore(now);
  if (!m_comm.ok()) return;
  EfuseFuncTrace().Print("vCore_PDN_Current(%" PRIu64 ")uV, vCore_AO_Current(%" PRIu64 ")uV.",
                         now.pdn, now.main);
  while (m_comm.ok() && (now.main != target.main || now.pdn != target.pdn)) {
    if (now.pdn != target.pdn)
      SetRail(m_row->vcore_pdn, now.pdn = StepTowards(now.pdn, target.pdn));
    if (now.main != target.main)
      SetRail(m_row->vcore, now.main = StepTowards(now.main, target.main));
  }
  EfuseFuncTrace(m_comm.ok() ? TraceKind::kDebug : TraceKind::kError)
      .Print("Adjust vCore_PDN(%" PRIu64 ")uV and vCore_AO(%" PRIu64 ")uV %s", now.pdn, now.main,
             m_comm.ok() ? "done." : "failed!");
}

void EfusePMIC::SetVCoreVol(VCore voltage) {
  CheckVCore(voltage);
  if (!m_row || !m_comm.ok()) return;
  if (m_row->vcore_pdn[0] != 0) return SetVcorePinsVol(voltage);
  SetRail(m_row->vcore, voltage.main);
  EfuseFuncTrace().Print("Set vCore to %" PRIu64 "mV (err=%d)", voltage.main / 1000,
                         m_comm.result());
}

void EfusePMIC::SetFSrcVol(uint32_t millivolts) {
  CheckFSrc(millivolts);
  if (!m_row || !m_comm.ok()) return;
  const FSourcePin& pin = m_row->fsource;
  Update(false, pin.voltage_register, 0xF << pin.trim_shift | 7 << pin.index_shift,
         NearestCode(pin, static_cast<int>(millivolts)));
  Update(false, pin.enable_register, pin.enable_mask, pin.enable_mask);
  if (m_comm.ok()) Pause(kSettlingTime);
  EfuseFuncTrace().Print("Set FSource to %umV (err=%d)", millivolts, m_comm.result());
}

void EfusePMIC::EnableFSrc(bool on) {
  if (!m_row || !m_comm.ok()) return;
  const FSourcePin& pin = m_row->fsource;
  Update(false, pin.enable_register, pin.enable_mask, on ? pin.enable_mask : 0);
  EfuseFuncTrace().Print("%s FSource(err=%d)", on ? "Enable" : "Disable", m_comm.result());
}

uint16_t EfusePMIC::GetFSrcVol() {
  return m_row ? m_comm.ReadPwr16(m_row->fsource.voltage_register) : 0;
}

}  // namespace burnkit
