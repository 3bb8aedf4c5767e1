#include "simulator/phone/mmrf.h"

namespace simulator::mmrf {

void Answer(Phone& phone, const Message& request, Message* answer) {
  for (const auto& commands : {BlockCommands(), ConfigCommands(), DpdCommands(), EtCommands(),
                               FrontEndCommands(), HoppingCommands(), ReportCommands()}) {
    const auto found = std::ranges::find(commands, request.Code(), &Command::code);
    if (found != commands.end()) found->fill(phone, request, answer);
  }
}

void Tell(Message* answer, std::string_view param, std::string_view data) {
  constexpr std::size_t kLongest = 65000;
  answer->local.resize(offsetof(modem::FT_MMRF_TEST_CNF, param));
  if (param.size() + data.size() > kLongest) return answer->Set("result", 0);
  answer->local += param;
  if (!data.empty()) answer->SetPayload(data);
}

void GoodStatus(Phone&, const Message&, Message* answer) {
  answer->local[offsetof(modem::FT_MMRF_TEST_CNF, param)] = 1;
}

}  // namespace simulator::mmrf
