#include "ModemVELK/RF/MMRF/by_path.h"

std::string Path(std::string_view parent, std::string_view member) {
  return std::string(parent).append(".").append(member);
}

VELK_RESULT NeedResult(const Exchange& exchange, const void* result) {
  if (result != nullptr) return VELK_SUCCESS;
  exchange.trace().Error().Print("%s: without confirm buffer to fetch result.", exchange.handler());
  return VELK_FAILED;
}

void UpdateFromData(Exchange& exchange, const DataPlace& place, const Destination& destination) {
  exchange.GetData([&](AnswerData& data) { data.Update(place, destination); });
}

Radio RadioByValue(std::uint16_t rat_idx) {
  const bool is_one = rat_idx != 0 && (rat_idx & (rat_idx - 1)) == 0;
  return is_one ? RadioByBits(rat_idx) : Radio::kNone;
}

Radio RadioByBits(std::uint16_t rat_idx) {
  if (rat_idx & (MMRF_RAT_LTE | MMRF_RAT_LTE_2)) return Radio::kLte;
  if (rat_idx & MMRF_RAT_WCDMA) return Radio::kWcdma;
  return rat_idx & MMRF_RAT_C2K ? Radio::kC2k : Radio::kNone;
}

const char* RadioNames::Of(Radio radio) const {
  if (radio == Radio::kLte) return lte;
  if (radio == Radio::kWcdma) return wcdma;
  return radio == Radio::kC2k ? c2k : nullptr;
}

void ExpectGood(Exchange& exchange, const Report& report) {
  std::int32_t error_code;
  exchange.Get(Path(report.path, report.error_code), &error_code)
      .Expect(Path(report.path, report.status), 1);
}
