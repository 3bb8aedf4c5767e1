// Messages with a `rat_idx` and a union for the radios, of which only LTE is served. A caller's
// record has the members of that arm beside its `rat_idx`.
#pragma once

#include <cstring>

#include "ModemVELK/RF/MMRF/by_path.h"

struct LtePart {
  const char* path;
  const char* arm;  // from there on
};

inline VELK_RESULT OnlyLte(Radio radio) {
  return radio == Radio::kLte ? VELK_SUCCESS : VELK_FAILED;
}

template <class Request>
Exchange& PutArm(Exchange& exchange, const LtePart& part, const Request* req) {
  return exchange.Need(req).Then([&] {
    exchange.Put(Path(part.path, "rat_idx"), req->rat_idx)
        .Put(Path(part.path, part.arm), req, {LeftOut("rat_idx"), LeftOut("is_get_all")});
  });
}

// The same, but another radio gives VELK_FAILED.
template <class Request>
Exchange& PutLte(Exchange& exchange, const LtePart& part, const Request* req) {
  exchange.Need(req).Then([&] { return OnlyLte(RadioByValue(req->rat_idx)); });
  return PutArm(exchange, part, req);
}

// It clears the result. Of another radio's answer only the `rat_idx` is read.
template <class Confirm>
Exchange& GetLte(Exchange& exchange, const LtePart& part, Confirm* cnf,
                 Radio (*radio_of)(std::uint16_t) = RadioByValue) {
  const auto get_radio = [&](const char* name, std::uint16_t* rat_idx) {
    exchange.Get(Path(part.path, name), rat_idx)
        .Then([&] { return OnlyLte(radio_of(*rat_idx)); })
        .Update(Path(part.path, part.arm), cnf, {LeftOut(name), LeftOut("is_get_all")});
  };
  return exchange.Then(NeedResult, cnf).Then([&] {
    std::memset(cnf, 0, sizeof *cnf);
    if constexpr (requires { cnf->et_rat_idx; }) {
      get_radio("et_rat_idx", &cnf->et_rat_idx);
    } else {
      get_radio("rat_idx", &cnf->rat_idx);
    }
  });
}
