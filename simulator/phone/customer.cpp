// The customer's code on this phone sends back what it gets.
#include "messages/modem/customer.h"

#include "messages/modem/codes/message_ids.h"
#include "simulator/phone/behaviour.h"

namespace simulator {
namespace {

void Echo(Phone&, const Message& request, Message* answer) {
  auto values = answer->As<modem::FT_CUSTOMER_CNF>();
  values.type = static_cast<std::int8_t>(request.As<modem::FT_CUSTOMER_REQ>().type);
  answer->Assign(values);
  answer->SetPayload(request.Payload());
}

constexpr Behaviour kBehaviours[] = {{modem_id::FT_CUSTOMER_REQ, Echo}};

}  // namespace

std::span<const Behaviour> CustomerBehaviours() { return kBehaviours; }

}  // namespace simulator
