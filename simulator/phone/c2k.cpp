// The test task of the CDMA2000 radio sends back the blocks that it gets.
#include "messages/modem/codes/message_ids.h"
#include "simulator/phone/behaviour.h"

namespace simulator {
namespace {

void Echo(Phone&, const Message& request, Message* answer) {
  answer->SetPayload(request.Payload());
}

constexpr Behaviour kBehaviours[] = {{modem_id::FT_CRF_TEST_REQ, Echo}};

}  // namespace

std::span<const Behaviour> C2kBehaviours() { return kBehaviours; }

}  // namespace simulator
