#include "ModemVELK/C2kAgent/multimode_call.h"

#include <algorithm>

#include "System/wait.h"
#include "VelkHandle/exchange.h"
#include "VelkHandle/handle_table.h"

namespace c2k::multimode {
namespace {

VELK_RESULT Take(const ConfirmHeader& header, std::string_view record, Room room) {
  if (header.status != kDone) return header.status == kFailed ? VELK_FAILED : VELK_NOT_IMPLEMENTED;
  const bool is_whole = record.copy(room.data(), room.size()) == room.size();
  // Older targets have fewer capabilities to tell.
  return is_whole || header.id == kQueryCapability ? VELK_SUCCESS : VELK_BUFFER_SIZE_MISMATCH;
}

}  // namespace

VELK_RESULT MultiModeCall::Transact(std::uint16_t id, Bytes request, Room answer) {
  if (request.size() > kLongestRequest) return VELK_BUFFER_SIZE_MISMATCH;
  if (!MHA::Instance().IsValidHandle(sentry_.handle()->index())) return VELK_INVALID_HANDLE;
  if (sentry_.WasDisconnected()) return VELK_CANCELED;

  const std::uint32_t start = sys::TickCount();
  Exchange exchange(sentry_, {modem_id::FT_CRF_TEST_REQ, modem_id::FT_CRF_TEST_CNF});
  exchange.PutPeerBytes(Join(U32(id), request)).Wait(Exactly(ms_timeout_));
  while (exchange == VELK_SUCCESS) {
    const std::string_view block = exchange.answer().payload();
    ConfirmHeader header;
    if (block.copy(Room(&header).data(), sizeof header) < sizeof header) {
      Error().Print("RxFrameHandler frame length error, length(%zu) < %zu", block.size(),
                    sizeof header);
    } else if (header.id == id) {
      return Take(header, block.substr(sizeof header), answer);
    }
    const std::uint32_t waited = sys::TickCount() - start;
    if (waited > ms_timeout_) return VELK_NO_RESPONSE;
    exchange.WaitForNext(Exactly(ms_timeout_ - waited));
  }
  return exchange == VELK_TIMEOUT ? VELK_NO_RESPONSE : exchange;
}

}  // namespace c2k::multimode
