/*
 * Turns the constant LTE and NR band tables into packed entries, appended behind whatever the
 * caller's string already holds, and returns how many were added, since the string itself carries
 * no count.
 */
#include "simulator/phone/front_end.h"

#include <span>

#include "simulator/phone/radio_call.h"
#include "velk/mmrf/config_items.h"

namespace simulator {
namespace {

// A band with several transmit routes gives one entry for each: LTE band 3 receives on 11 and
// gives {11, 21} and {11, 22}, so the three LTE bands make 4 entries.
std::uint16_t AddTxRoutes(std::span<const FrontEndBand> front_end, std::string* data) {
  std::uint16_t count = 0;
  for (const FrontEndBand& band : front_end) {
    for (std::uint16_t tx = band.first_tx_route; tx < band.first_tx_route + band.tx_routes; ++tx) {
      *data += RadioCall::Bytes(MMTST_RX_TO_TX_ROUTE_T{band.rx_route, tx});
      ++count;
    }
  }
  return count;
}

}  // namespace

std::uint16_t AddLteTxRoutes(std::string* data) { return AddTxRoutes(kLteFrontEnd, data); }
std::uint16_t AddNrTxRoutes(std::string* data) { return AddTxRoutes(kNrFrontEnd, data); }

std::uint16_t AddLteHpueRoutes(std::string* data) {
  std::uint16_t count = 0;
  for (const FrontEndBand& band : kLteFrontEnd) {
    // The count can't be the table's length here, since bands without high power are left out: of
    // the three, just band 41 remains.
    if (!band.has_high_power) continue;
    *data += RadioCall::Bytes(MMTST_HPUE_ROUTE_INFO_T{band.band, band.first_tx_route});
    ++count;
  }
  return count;
}

std::uint16_t AddLteMimoBands(std::string* data) {
  for (const FrontEndBand& band : kLteFrontEnd) {
    *data += RadioCall::Bytes(MMTST_LTE_MIMO_BAND_INFO_T{band.band, band.has_4x4});
  }
  return std::size(kLteFrontEnd);
}

std::uint16_t AddNrMimoBands(std::string* data) {
  for (const FrontEndBand& band : kNrFrontEnd) {
    *data +=
        RadioCall::Bytes(MMTST_NR_MIMO_BAND_INFO_T{band.band, band.tx_routes > 1, band.has_4x4});
  }
  return std::size(kNrFrontEnd);
}

}  // namespace simulator
