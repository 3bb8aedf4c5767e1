// The chip of the NR radio.
#include "ModemVELK/RF/rf_chips.h"
#include "velk/rf_nr.h"

namespace {

constexpr RfChip kChips[] = {
    {1, "NRF_RF_ID_QX2260"}, {2, "NRF_RF_ID_QX2260E2"}, {3, "NRF_RF_ID_QX2260M"},
    {4, "NRF_RF_ID_QX2270"}, {5, "NRF_RF_ID_QX2280"},   {6, "NRF_RF_ID_QX2290"},
    {7, "NRF_RF_ID_QX3020"},
};

}  // namespace

const char* VELK_NRf_GetRfChipIdName_r(int handle, uint32_t id) {
  return RfChipName(handle, __func__, kChips, id);
}
