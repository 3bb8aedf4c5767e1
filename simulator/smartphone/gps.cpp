// A GPS receiver that acknowledges each command, and then tells where it is.
#include "messages/ap/gps.h"

#include "messages/ap/codes/wireless.h"
#include "simulator/smartphone/behaviour.h"

namespace simulator {
namespace {

void Say(std::string_view sentence, ap::FT_GPS_CNF& answer) {
  answer.result = {static_cast<std::uint32_t>(sentence.size()), {}};
  CopyText(sentence, answer.result.buff);
}

void Receiver(Phone& phone, const ap::FT_GPS_REQ& request, ap::FT_GPS_CNF& answer) {
  answer.gps_status = 1;
  if (request.type != ap::GPS_OP_SEND_CMD) return;
  Say("$GPGLL,4916.45,N,12311.12,W,225444,A*31", answer);
  AnswerAlso(phone, answer);
  Say("$PSIM,ACK*62", answer);
}

constexpr ApBehaviour kBehaviours[] = {{ap_id::FT_GPS_REQ, {}, Structs<Receiver>}};

}  // namespace

std::span<const ApBehaviour> ApGpsBehaviours() { return kBehaviours; }

}  // namespace simulator
