// The supplies that a blow needs: fSource burns the fuses, and vCore is moved to verify them.
#pragma once

#include <array>
#include <optional>
#include <span>

#include "BurnkitLib/efuse/efuse_comm.h"

namespace burnkit {

// Its register chooses one of eight voltages, and trims that in steps of 20 mV.
struct FSourcePin {
  uint16_t voltage_register, index_shift, trim_shift;
  uint16_t enable_register, enable_mask;
  std::array<uint16_t, 8> millivolts;
};

struct PmicRow {
  using Registers = std::array<uint16_t, 4>;  // all get the same code; 0 for none

  uint32_t base;  // the microvolts of code 0
  Registers vcore;
  const FSourcePin& fsource;
  Registers vcore_pdn = {};   // of a second rail
  bool is_i2c = false;        // vCore is on the 8-bit bus
  bool reads_either = false;  // the second register tells vCore when the first doesn't
};

extern const PmicRow EfusePMIC_QX2590, EfusePMIC_QX2650, EfusePMIC_QX2680, EfusePMIC_QX2690,
    EfusePMIC_QX2770, EfusePMIC_2820, EfusePMIC_QX2840, EfusePMIC_QX2990, EfusePMIC_QX3240,
    EfusePMIC_QX3250, EfusePMIC_QX3390;

// A QX3230 has one of three. Null for an unknown one.
const PmicRow* FindQX3230Pmic(EfuseComm& comm, bool is_fixed);

// Microvolts.
struct VCore {
  uint64_t main;     // vCore_AO where there are two rails
  uint64_t pdn = 0;  // vCore_PDN
};

// Failures become the result of `comm`; a voltage that can't be set is S_INVALID_ARGUMENTS. Without
// a row nothing is read or set.
class EfusePMIC {
 public:
  EfusePMIC(EfuseComm& comm, const PmicRow* row) : m_comm(comm), m_row(row) {}

  // Only the verdict; nothing is sent.
  void CheckVCore(VCore voltage);
  void CheckFSrc(uint32_t millivolts);

  void SetVCoreVol(VCore voltage);
  void SetFSrcVol(uint32_t millivolts);
  void EnableFSrc(bool on);
  uint64_t GetVCoreDefaultVol();  // as it is at the first question
  uint64_t GetVCoreVol();
  uint16_t GetFSrcVol();  // the register as it is

 private:
  void Update(bool is_i2c, uint16_t address, uint16_t mask, uint16_t value);
  void SetRail(const PmicRow::Registers& registers, uint64_t microvolts);
  uint64_t GetRail(uint16_t address);
  void SetVcorePinsVol(VCore target);

  EfuseComm& m_comm;
  const PmicRow* const m_row;
  std::optional<uint64_t> m_default_vcore;
};

}  // namespace burnkit
