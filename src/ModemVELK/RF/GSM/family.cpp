#include "ModemVELK/RF/GSM/gsm.h"

namespace {

constexpr ConfirmRoute kRoutes[] = {{1, "ProcessRf_cnf", "type"}};

constexpr SupportRow kSupport[] = {
    {"VELK_Rf_PM", 0, 0},
    {"VELK_Rf_AFC", 0, 1},
    {"VELK_Rf_CONTINUE_RX", 0, 3},
    {"VELK_Rf_SetAfcDacValue", 0, 10},
    {"VELK_Rf_SetCrystalCapId", 0, 13},
    {"VELK_Rf_SetAfcSinWaveDetection", 0, 17},
};

// Older targets don't tell whether all went well: it did when they answer.
void ReadOk(const Answer& answer, std::string_view path, std::uint8_t* ok) {
  if (!answer.Get(path, ok)) *ok = 1;
}

RfPm_Cnf ReadPm(const Answer& answer) {
  RfPm_Cnf cnf;
  answer.Get("param.pm.power", &cnf.power);
  answer.Get("param.pm.deviation", &cnf.deviation);
  answer.Get("param.pm.usedGain", &cnf.usedGain);
  ReadOk(answer, "param.pm.ok", &cnf.ok);
  const bool offsets[] = {answer.Get("param.pm.iOffset", &cnf.iOffset),
                          answer.Get("param.pm.qOffset", &cnf.qOffset),
                          answer.Get("param.pm.validSamples", &cnf.validSamples)};
  cnf.iqOffsetValid = offsets[0] && offsets[1] && offsets[2];
  return cnf;
}

RfAfc_Cnf ReadAfc(const Answer& answer) {
  RfAfc_Cnf cnf;
  answer.Get("param.afc.fcb_ok_number", &cnf.fcb_ok_number);
  answer.Get("param.afc.freqOffset", &cnf.freqOffset);
  answer.Get("param.afc.deviation", &cnf.deviation);
  ReadOk(answer, "param.afc.ok", &cnf.ok);
  return cnf;
}

}  // namespace

extern const Family kGsmRf{.name = "GSM radio", .modem = kRoutes, .support = kSupport};

std::function<void(const Answer&)> CallBack(VELK_RfPmCallback callback, void* user) {
  if (callback == nullptr) return nullptr;
  return [=](const Answer& answer) {
    const RfPm_Cnf cnf = ReadPm(answer);
    callback(&cnf, answer.confirm().token, user);
  };
}

std::function<void(const Answer&)> CallBack(VELK_RfAfcCallback callback, void* user) {
  if (callback == nullptr) return nullptr;
  return [=](const Answer& answer) {
    const RfAfc_Cnf cnf = ReadAfc(answer);
    callback(&cnf, answer.confirm().token, user);
  };
}

std::function<void(const Answer&)> CallBack(VELK_RfOkCallback callback, void* user) {
  if (callback == nullptr) return nullptr;
  return [=](const Answer& answer) {
    std::uint8_t ok;
    answer.Get("param.ok", &ok);
    callback(ok, answer.confirm().token, user);
  };
}
