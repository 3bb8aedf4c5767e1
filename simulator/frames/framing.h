// The frames of the three protocols, as a target reads and writes them.
//
// This code shares nothing with the library that it tests: a mistake in one would otherwise be
// undone by the same mistake in the other.
#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "simulator/frames/flow_control.h"

namespace simulator {

enum class Protocol { kTst, kDhl, kMipc };

// A link's bytes inside TST frames of another one.
struct Tunnel {
  unsigned modem = 0;
  bool compressed = false;
};

// What may be wrong with a frame that goes to the host.
struct Damage {
  bool checksum = false;
  std::optional<std::uint16_t> length = {};  // it says this of both its parts
};

struct Packet {
  enum Content {
    kModem,    // a message of the modem
    kAp,       // a message of the application processor
    kTrace,    // a text for the log, in `local`
    kTunnel,   // what comes through a tunnel, as it is, in `local`
    kCommand,  // anything else that a protocol has: a DHL frame of another type, a MIPC command
  };
  Content content = kModem;
  Protocol protocol = Protocol::kTst;
  std::optional<Tunnel> tunnel;  // which it comes or goes through
  unsigned modem = 0;            // TST only
  std::uint16_t command = 0;     // the type of a DHL frame, the id of a MIPC command
  std::uint16_t token = 0;       // of a MIPC command
  std::string local;
  std::string peer;

  Damage damage;
};

// What stands at the start of the bytes.
struct Cut {
  enum Kind {
    kIncomplete,  // more bytes must come
    kPacket,
    kFiller,   // wakes the target or keeps it sending; has no meaning
    kRubbish,  // belongs to no frame, or to a damaged one
  };
  Kind kind = kIncomplete;
  std::size_t size = 0;
  Packet packet = {};
};

// What the host sends. A DHL frame stands behind the synchronisation word.
Cut CutFrame(std::string_view bytes, FlowControl flow_control);

// What the target sends.
std::string MakeFrame(const Packet& packet);

}  // namespace simulator
