#include "simulator/phone/mmrf.h"

namespace simulator::mmrf {

void Answer(Phone& phone, const Message& request, Message* answer) {
  for (const auto& commands : {ConfigCommands()}) {
    const auto found = std::ranges::find(commands, request.Code(), &Command::code);
    if (found != commands.end()) found->fill(phone, request, answer);
  }
}

}  // namespace simulator::mmrf
