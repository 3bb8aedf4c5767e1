// Free bytes for a customer's own code on the target. They follow both messages.
#pragma once

#include "messages/modem/link.h"

namespace modem {

struct FT_CUSTOMER_REQ {
  FT_H header;
  uint8_t type;  // 0
};

struct FT_CUSTOMER_CNF {
  FT_H header;
  int8_t type;
  uint8_t status;
};

}  // namespace modem
