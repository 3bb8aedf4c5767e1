// Messages as lines for people.
#pragma once

#include <string>

#include "simulator/Framing.h"
#include "simulator/Message.h"

namespace simulator {

// "FT_REG_READ token 5: addr=0x80000000". Data are told by their length alone.
std::string Describe(const Message& message);
std::string Describe(const Packet& command);

}  // namespace simulator
