#include "BurnkitLib/efuse/legacy_voltages.h"

#include "BurnkitLib/bootrom/brom_registers.h"
#include "BurnkitLib/bootrom/pmic.h"
#include "BurnkitLib/efuse/efuse_log.h"
#include "BurnkitLib/host/debugconf.h"

namespace burnkit {
namespace {

// By VCoreLevel.
struct VCoreCode {
  uint16_t code;
  const char* volts;
};
constexpr VCoreCode kQX2610Codes[] = {{0x1E, "1.15"}, {0x00, "1.2"}, {0x04, "1.3"}};
constexpr VCoreCode kQX2630Codes[] = {{0x0C, "1.0"}, {0x10, "1.1"}, {0x14, "1.2"}};
constexpr VCoreCode kQX2670Codes[] = {{0x30, "1"}, {0x38, "1.05"}, {0x49, "1.155"}};

void OnRegisters(EfuseComm& comm, const std::function<void(BRomRegisters&)>& work) {
  comm.OnBootRom([&](BRom_Base& brom) {
    BRomRegisters registers(brom);
    work(registers);
    return registers.result();
  });
}

void pmic_config(EfuseComm& comm, uint16_t address, uint16_t mask, int shift, uint16_t value) {
  if (!comm.ok()) return;
  comm.WritePwr16(address, (comm.ReadPwr16(address) & ~(mask << shift)) | value << shift);
  if (!comm.ok()) EfuseFuncTrace(TraceKind::kError).Print("Config PMIC error ");
}

void SetWrappedVCore(EfuseComm& comm, VCoreCode vcore) {
  if (comm.ok()) EfuseFuncTrace().Print("Set vCore to %sV ", vcore.volts);
  pmic_config(comm, 0x026A, 0x7F, 0, vcore.code);
}

// 1.8 V, which the trim raises to 1.96 V.
void SetVGP6(EfuseComm& comm, bool trims) {
  if (comm.ok()) EfuseFuncTrace().Print("Set VGP6 to %sV ", trims ? "1.96" : "1.8");
  pmic_config(comm, 0x045A, 0x07, 5, 3);
  if (trims) pmic_config(comm, 0x045A, 0x0F, 8, 8);
  pmic_config(comm, 0x0434, 0x01, 15, 1);
}

void TakePllsInHand(BRomRegisters& r) {
  EfuseFuncTrace().Print("set MDPLL and MEMPLL to SW control ...");
  r.Write16(0xC0007048, r.Read16(0xC0007048) | 0x0140);
}

void PowerDown(BRomRegisters& r, const char* name, uint32_t control) {
  const uint16_t value = r.Read16(control) | 1;
  r.Write16(control, value);
  if (r.ok()) EfuseFuncTrace().Print("%s reg val set to (0x%x)  ...", name, value);
}

}  // namespace

void SetQX2610VCore(EfuseComm& comm, VCoreLevel level) {
  constexpr uint32_t kRegister = 0x7002F900;
  const uint16_t before = comm.Agreed([&] {
    uint16_t word = 0;
    OnRegisters(comm, [&](BRomRegisters& r) { word = r.Read16(kRegister); });
    return word;
  });
  OnRegisters(comm, [&](BRomRegisters& r) {
    EfuseFuncTrace().Print("Ready to set Vcore to %sV ...", kQX2610Codes[level].volts);
    r.Write16(kRegister, (before & 0xFE0F) | kQX2610Codes[level].code << 4);
    const uint16_t found = r.Read16(kRegister);
    if (r.ok()) EfuseFuncTrace().Print("New Vcore setting (0x%x)  ...", found);
  });
}

void SetQX2630VCore(EfuseComm& comm, VCoreLevel level) {
  comm.OnBootRom([&](BRom_Base& brom) -> STATUS_E {
    const auto i2c = CreateBRomI2C(brom, BRom_I2C::BRom_I2C_CMDV1, 2);
    if (!i2c) return S_UNSUPPORTED_OPERATION;
    const uint8_t address[] = {0x57}, code[] = {static_cast<uint8_t>(kQX2630Codes[level].code)};
    uint8_t before[1] = {}, after[1] = {};
    EfuseFuncTrace().Print("Set vCore to %sV ", kQX2630Codes[level].volts);
    STATUS_E result = InitPMIC(brom);
    if (result == S_DONE) result = i2c_read(*i2c, kPmicSlave, address, before);
    if (result == S_DONE) result = i2c_write(*i2c, kPmicSlave, address, code);
    if (result == S_DONE) result = i2c_read(*i2c, kPmicSlave, address, after);
    if (result == S_DONE) result = i2c->deinit();
    EfuseFuncTrace().Print("Current vCore value : %02X, New vCore value : %02X (err=%d)", before[0],
                           after[0], result);
    return result;
  });
}

void SetQX2670VCore(EfuseComm& comm, VCoreLevel level) {
  SetWrappedVCore(comm, kQX2670Codes[level]);
}

void SetBlowFSourceVol(EfuseComm& comm) { SetVGP6(comm, /*trims=*/true); }

void SetBlowTestVol(EfuseComm& comm) {
  const int vcore = debugconf::instance().get_int("efuse.vcore", 1050);
  if (vcore == 945) SetWrappedVCore(comm, {0x27, "0.945"});
  if (vcore == 1050) SetQX2670VCore(comm, kNormalVol);
  if (vcore == 1155) SetQX2670VCore(comm, kHighVol);
  const int fsource = debugconf::instance().get_int("efuse.fsource", 196);
  if (fsource == 180 || fsource == 196) SetVGP6(comm, fsource == 196);
  if (fsource == 220) EfuseFuncTrace(TraceKind::kError).Print("Set FSource to 2.2V by manually ");
}

void PowerDownMEMPLL(EfuseComm& comm) {
  OnRegisters(comm, [](BRomRegisters& r) {
    TakePllsInHand(r);
    PowerDown(r, "MEMPLL", 0xC0007200);
  });
}

void PowerDownMDPLL(EfuseComm& comm) {
  constexpr uint32_t TOP_CKMUXSEL = 0xC0001000;
  OnRegisters(comm, [](BRomRegisters& r) {
    TakePllsInHand(r);
    if (r.ok()) EfuseFuncTrace().Print("Switch MMSYS clock source to 26Mhz  ...");
    r.Update32(TOP_CKMUXSEL, 0x30, 0);
    PowerDown(r, "MDPLL", 0xC0007180);
  });
}

}  // namespace burnkit
