// The phone's CDMA2000 modem, behind a virtual channel of the tunnel.
#pragma once

#include <cstdint>
#include <deque>
#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace simulator {

inline constexpr unsigned kC2kChannel = 7;

struct C2kModem {
  // 15 to 17 are those with a name.
  std::uint8_t chip = 16;
  std::map<std::uint8_t, std::uint8_t> bands{{0, 0}, {1, 1}, {6, 2}};  // the type of each class

  // What was never written reads as zeros, but a record of the logical ids 0 to 4 is then missing.
  std::map<std::uint16_t, std::string> segments;
  std::map<std::pair<std::uint16_t, std::uint16_t>, std::string> records{{{4, 1}, "SIMULATED.C2K"}};
  std::map<std::pair<std::uint8_t, std::uint32_t>, std::uint32_t> registers;  // by bus and address
  std::uint8_t calibration_flag = 0;
  std::uint64_t meid = 0xA1000012345678;
  std::uint32_t esn = 0x80ABCDEF;
  bool takes_identity = false;
  bool has_crashed = false;

  // Bytes that take the place of all that the next requests with that id would get.
  std::map<std::uint16_t, std::deque<std::string>> scripted;
  // Its answers come late, ahead of those to the first request after that.
  bool is_busy = false;
  // Each with its id in front.
  std::vector<std::string> requests;

  // Both give the bytes that it sends. After a crash it answers nothing.
  std::string Receive(std::string_view bytes);
  std::string Crash(std::string_view memory);
  static std::string Frame(std::uint16_t id, std::string_view data = {});

 private:
  std::string Answer(std::uint16_t id, std::string_view data);
  std::string AnswerStorage(std::uint16_t id, std::string_view data);
  std::string AnswerRadio(std::uint16_t id, std::string_view data);
  std::string AnswerHopping(std::string_view data);

  std::string received_, late_;
  double tx_power_ = 0;
  int list_powers_ = 1;
  std::vector<std::string> hopping_results_;  // of the steps that have come
};

}  // namespace simulator
