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

bool HasData(const Exchange& exchange) {
  if (!exchange.answer().payload().empty()) return true;
  exchange.trace().Error().Print("%s() peer_buf_data_len = 0", exchange.handler());
  return false;
}

VELK_RESULT AskRaw(const CVELKFunLogSentry& call, std::uint32_t ms_timeout, RawCommand command,
                   const RawRequest& request, const RawDestination& param,
                   const std::optional<RawDestination>& data) {
  const ShownAs shown = command.is_shown ? ShownAs() : NotShown();
  Exchange exchange(call, VELK_MMRF_TRANSACTION(command.code));
  exchange.Require(!param.is_null && !(data && data->is_null))
      .NeedOurLayout(param)
      .NeedOurLayout(data ? *data : param)
      .PutParam(request.param, shown)
      .PutPeerBytes(request.data, shown)
      .Wait(Effective(ms_timeout))
      .GetParam(param, shown);
  return data ? exchange.GetPeerBytes(*data, shown) : exchange;
}
