// Which request has which answer.
#pragma once

#include <cstdint>
#include <string_view>

#include "simulator/members.h"

namespace simulator {

struct Exchange {
  std::uint16_t request;
  std::uint16_t answer;           // 0 when there is none
  std::string_view request_name;  // of the message's struct
  std::string_view answer_name;
};

// By the id of either message. Null when the processor doesn't know it.
const Exchange* FindExchange(Processor processor, std::uint16_t id);

}  // namespace simulator
