// The operation codes of the customer's commands, which both processors have.
#pragma once

#include <cstdint>

// In FT_CUSTOMER_REQ.
enum CustomerOperation : std::uint32_t {
  FT_CUSTOMER_OP_BASIC = 0,
  FT_CUSTOMER_OP_END = 1,
};
