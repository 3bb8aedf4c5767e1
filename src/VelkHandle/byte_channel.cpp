#include "VelkHandle/byte_channel.h"

#include <cstdint>

VELK_RESULT GetChannelBytes(const Exchange& exchange, const char* holder,
                            std::span<unsigned char> room, int* length) {
  const Answer& answer = exchange.answer();
  *length = 0;
  std::uint8_t status;
  if (!answer.Get("status", &status)) status = UINT8_MAX;
  if (status != 0) {
    exchange.trace().Error().Print("%s(token=%d): %s.m_Status(%d).", exchange.handler(),
                                   answer.confirm().token, holder, status);
    return VELK_FAILED;
  }
  const std::string_view bytes = answer.payload();
  if (bytes.size() > room.size()) {
    exchange.trace().Info().Print("data_out_len(%zu) exceed %zu, so truncate to %zu", bytes.size(),
                                  room.size(), room.size());
  }
  *length = static_cast<int>(bytes.copy(reinterpret_cast<char*>(room.data()), room.size()));
  return VELK_SUCCESS;
}
