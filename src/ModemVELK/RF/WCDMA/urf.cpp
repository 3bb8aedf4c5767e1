#include "ModemVELK/RF/WCDMA/urf.h"

VELK_RESULT LogUrfMember(const Exchange& exchange, std::string_view path) {
  std::int64_t value;
  exchange.answer().Get(path, &value);
  return VELK_SUCCESS;
}
