#include "ModemVELK/RF/GSM/gsm.h"

std::function<void(const Answer&)> CallBack(VELK_RfOkCallback callback, void* user) {
  if (callback == nullptr) return nullptr;
  return [=](const Answer& answer) {
    std::uint8_t ok;
    answer.Get("param.ok", &ok);
    callback(ok, answer.confirm().token, user);
  };
}
