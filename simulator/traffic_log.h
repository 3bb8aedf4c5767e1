// Messages as lines for people.
#pragma once

#include <string>

#include "simulator/frames/framing.h"
#include "simulator/message.h"

namespace simulator {

// "FT_REG_READ(2) token 5: addr=0x80000000". Data are told by their length alone.
std::string Describe(const Message& message);
std::string Describe(const Packet& command);

}  // namespace simulator
