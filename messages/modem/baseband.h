// Registers and measurements.
#pragma once

#include "messages/modem/link.h"

namespace modem {

struct FT_REG_READ {
  FT_H header;
  uint32_t addr;
};

struct FT_REG_READ_CNF {
  FT_H header;
  uint16_t value;
  uint8_t status;
};

struct FT_REG_WRITE {
  FT_H header;
  uint32_t addr;
  uint16_t value;
};

struct FT_REG_WRITE_CNF {
  FT_H header;
  uint8_t status;
};

struct FT_ADC_GETMEADATA {
  FT_H header;
  uint8_t channel;
  uint16_t Meacount;
};

struct FT_ADC_GETMEADATA_CNF {
  FT_H header;
  uint32_t value;
  uint8_t status;
};

// Registers of the power-management chip.
using FT_PMIC_REG_READ = FT_REG_READ;
using FT_PMIC_REG_READ_CNF = FT_REG_READ_CNF;
using FT_PMIC_REG_WRITE = FT_REG_WRITE;
using FT_PMIC_REG_WRITE_CNF = FT_REG_WRITE_CNF;

}  // namespace modem
