// The front end of the phone's LTE and NR radio. All their tables and lists of routes tell of it.
#pragma once

#include <cstdint>
#include <string>

namespace simulator {

// A band is received on one route, and sent on the routes from `first_tx_route` on.
struct FrontEndBand {
  std::uint16_t band;
  std::uint16_t rx_route;
  std::uint16_t first_tx_route;
  std::uint8_t tx_routes;
  char port[4];
  bool has_4x4 = false;
  bool has_high_power = false;
  // Where it covers only a part of its band, in 100 kHz.
  std::uint16_t start_freq = 0;
  std::uint16_t end_freq = 0;
};

inline constexpr FrontEndBand kLteFrontEnd[] = {
    {1, 10, 20, 1, "MB1"},
    {3, 11, 21, 2, "MB2", true},
    {41, 12, 23, 1, "HB1", true, true, 25350, 26550},
};

inline constexpr FrontEndBand kNrFrontEnd[] = {
    {41, 30, 40, 1, "HB1"},
    {78, 31, 41, 2, "UHB", true},
};

inline constexpr std::uint16_t kFr2Bands[] = {257, 260};

inline constexpr std::int16_t kReceivedLevel = -60 * 8;  // on every route, in 1/8 dBm

// Each adds one of its lists to the data of an answer, and tells how many entries that has.
std::uint16_t AddLteTxRoutes(std::string* data);
std::uint16_t AddLteHpueRoutes(std::string* data);
std::uint16_t AddLteMimoBands(std::string* data);
std::uint16_t AddNrTxRoutes(std::string* data);
std::uint16_t AddNrMimoBands(std::string* data);

}  // namespace simulator
