// What a MIPC target does besides carrying messages: it opens and closes its port, and reads files.
#pragma once

#include <vector>

#include "simulator/frames/framing.h"
#include "simulator/phone/phone.h"

namespace simulator {

std::vector<Packet> DoMipcCommand(const Phone& phone, const Packet& command);

}  // namespace simulator
