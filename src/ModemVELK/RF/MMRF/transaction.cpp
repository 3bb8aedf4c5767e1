#include "ModemVELK/RF/MMRF/transaction.h"

bool ExceedsPeerBuffer(const Exchange& exchange, std::size_t size, const char* what) {
  if (size <= MMTST_MAX_PEER_BUF_SIZE) return false;
  exchange.trace().Info().Print("%sData size (%zu bytes) is larger than MAX_PEER_BUF_SIZE %d bytes",
                                what, size, MMTST_MAX_PEER_BUF_SIZE);
  return true;
}

std::string_view EntriesAt(AnswerData& data, std::size_t offset, std::size_t count,
                           std::size_t size) {
  if (count == 0 || !data.Holds(offset, count, size)) return {};
  return data.bytes().substr(offset, count * size);
}

VELK_RESULT RefuseParam(const Exchange& exchange, std::size_t struct_size) {
  exchange.trace().Error().Print("%s() extract result fail: localBufferLen(%zu), struct_size(%zu)",
                                 exchange.function(), exchange.answer().param().size(),
                                 struct_size);
  return VELK_FAILED;
}

bool Repeats(const Exchange& exchange, const char* what, std::uint32_t asked, std::uint32_t told) {
  if (asked == told) return true;
  exchange.trace().Error().Print("%s() return %s mismatch: request(%d), confirm(%d)",
                                 exchange.function(), what, asked, told);
  return false;
}
