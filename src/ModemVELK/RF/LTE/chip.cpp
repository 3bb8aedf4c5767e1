// The chip of the LTE radio.
#include "ModemVELK/RF/rf_chips.h"
#include "VelkHandle/handle_table.h"
#include "velk/rf_lte.h"

namespace {

constexpr RfChip kChips[] = {
    {1, "ERF_RF_ID_QX2200"},   {2, "ERF_RF_ID_QX2210"},   {3, "ERF_RF_ID_QX2230"},
    {4, "ERF_RF_ID_QX2220"},   {5, "ERF_RF_ID_QX2220M"},  {6, "ERF_RF_ID_QX2240"},
    {7, "ERF_RF_ID_QX2250E1"}, {8, "ERF_RF_ID_QX2240E2"}, {9, "ERF_RF_ID_QX2250"},
    {10, "ERF_RF_ID_QX2250M"}, {11, "ERF_RF_ID_QX2260"},  {12, "ERF_RF_ID_QX2260E2"},
    {13, "ERF_RF_ID_QX2260M"}, {14, "ERF_RF_ID_QX2270"},  {15, "ERF_RF_ID_QX2280"},
    {16, "ERF_RF_ID_QX2290"},  {17, "ERF_RF_ID_QX3020"},
};

}  // namespace

const char* VELK_ERf_GetRfChipIdName(uint32_t id) {
  return RfChipName(g_DefaultHandle, __func__, kChips, id);
}
