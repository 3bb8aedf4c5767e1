// The profile by which the NR radio calibrates its millimetre waves, and the results of that.
#include <algorithm>
#include <ranges>

#include "ModemVELK/RF/NR/nrf.h"

namespace {

VELK_RESULT PutBlock(Exchange& exchange, const FR2SelfCalDataResult* block) {
  return exchange.PutPeerBytes(std::span<const char>(block->data, block->length));
}

// A count, and as many items as it says; the message needn't be longer.
template <class Items>
VELK_RESULT ReadItems(Exchange& exchange, Items* told) {
  std::uint16_t count;
  if (exchange.NeedOurLayout(RawDestination(told)).GetParam(&count)) return exchange;
  if (count > std::size(told->items)) {
    exchange.trace().Error().Print("%s(): %d items are more than %zu", exchange.function(), count,
                                   std::size(told->items));
    return VELK_FAILED;
  }
  const std::size_t size = offsetof(Items, items) + count * sizeof told->items[0];
  return exchange.GetParam(std::span(reinterpret_cast<char*>(told), size))
      .TraceStructure(std::span(told->items, count));
}

VELK_RESULT ReadResult(Exchange& exchange, NL1TST_FR2_GetRfSelfCalResult_CnfParam* cnf,
                       char* bytes) {
  NL1TST_FR2_GetRfSelfCalResult_CnfParam told = *cnf;
  return exchange.Then(ReadItems<decltype(told)>, &told)
      .GetData([&](AnswerData& data) {
        if (told.total_item_cnt == 0) return;
        // The caller looks for each item there, also when they are not in order.
        const auto end_of = [](const auto& info) {
          return std::size_t{info.mem_offset} + info.item.item_size;
        };
        const std::span items(told.items, told.total_item_cnt);
        const std::size_t size = std::ranges::max(items | std::views::transform(end_of));
        data.Slice(0, size, std::span(bytes, NRF_FR2_SELF_CAL_DATA_SIZE));
      })
      .Then([&] { *cnf = told; });
}

VELK_RESULT AppendDebugRecords(Exchange& exchange, NL1TST_FR2_GetRfSelfCalDbgInfo_CnfParam* cnf,
                               NL1TST_FR2_GetRfSelfCalDbgInfo_CnfPdu* list) {
  std::uint16_t count;
  return exchange.GetParam(&count)
      .GetData([&](AnswerData& data) {
        exchange.trace().Info().Print(
            "----------------------------------------------------------- %hu", count);
        if (!data.Holds(0, count, sizeof *list->records)) return;
        cnf->record_count = count;
        const auto room = std::span(list->records, list->capacity).subspan(list->count);
        if (count > room.size()) return data.Fail(VELK_BUFFER_SIZE_MISMATCH);
        data.Slice(0, count, room);
      })
      .Then([&] { list->count += count; });
}

}  // namespace

VELK_RESULT VELK_NRf_GetFR2ProfileInfo(int handle, uint32_t ms_timeout,
                                       NL1TST_FR2_GetProfileInfo_CnfParam* cnf,
                                       NL1TST_FR2_GetProfileInfo_CnfPdu* pdu) {
  NL1TST_FR2_GetProfileInfo_CnfParam told;
  return Exchange(handle, __func__, VELK_NRF_TRANSACTION(NL1TST_FR2_GET_PROFILE_INFO))
      .Need(cnf, pdu)
      .PutParam()
      .Wait(Effective(ms_timeout))
      .GetParam(&told)
      .GetData([=](AnswerData& data) { data.Slice(0, Padded(pdu)); })
      .Then([&] { *cnf = told; });
}

VELK_RESULT VELK_NRf_WriteFR2ProfileInfo(int handle, uint32_t ms_timeout,
                                         NL1TST_FR2_WriteProfile_ReqParam* req,
                                         FR2SelfCalDataResult* data,
                                         NL1TST_FR2_WriteProfile_CnfParam* cnf) {
  return Exchange(handle, __func__, VELK_NRF_TRANSACTION(NL1TST_FR2_WRITE_PROFILE))
      .Need(data, cnf)
      .PutParam(req)
      .Then(PutBlock, data)
      .Wait(Effective(ms_timeout))
      .GetParam(cnf);
}

VELK_RESULT VELK_NRf_StartFR2SelfCal(int handle, uint32_t ms_timeout,
                                     NL1TST_FR2_StartSelfCal_CnfParam* cnf) {
  return Exchange(handle, __func__, VELK_NRF_TRANSACTION(NL1TST_FR2_START_SELF_CAL))
      .Need(cnf)
      .PutParam()
      .Wait(Effective(ms_timeout))
      .GetParam(Padded(cnf))
      .Then([=](const Exchange& exchange) {
        exchange.trace().Info().Print(
            "-------------- Start Self-k result (%d) ------------------------------", cnf->result);
      });
}

VELK_RESULT VELK_NRf_GetFR2SelfCalInfo(int handle, uint32_t ms_timeout,
                                       NL1TST_FR2_GetRfSelfCalInfo_CnfParam* cnf,
                                       NL1TST_FR2_GetRfSelfCalInfo_CnfPdu* pdu) {
  std::uint16_t count;
  return Exchange(handle, __func__, VELK_NRF_TRANSACTION(NL1TST_FR2_GET_SELF_CAL_INFO))
      .Need(cnf, pdu)
      .PutParam()
      .Wait(Effective(ms_timeout))
      .GetParam(&count)
      .GetData([&](AnswerData& data) { data.Slice(0, count, pdu->records); })
      .Then([&] { cnf->record_count = count; });
}

VELK_RESULT VELK_NRf_GetFR2SelfCalDebugInfo(int handle, uint32_t ms_timeout,
                                            NL1TST_FR2_GetRfSelfCalDbgInfo_CnfParam* cnf,
                                            NL1TST_FR2_GetRfSelfCalDbgInfo_CnfPdu* pdu) {
  return Exchange(handle, __func__, VELK_NRF_TRANSACTION(NL1TST_FR2_GET_SELF_CAL_DBG_INFO))
      .Need(cnf)
      .Require(pdu != nullptr && pdu->count <= pdu->capacity &&
               (pdu->records != nullptr || pdu->capacity == 0))
      .PutParam()
      .Wait(Effective(ms_timeout))
      .Then(AppendDebugRecords, cnf, pdu);
}

VELK_RESULT VELK_NRf_GetFR2SelfCalResult(int handle, uint32_t ms_timeout,
                                         const NL1TST_FR2_GetRfSelfCalResult_ReqParam* req,
                                         NL1TST_FR2_GetRfSelfCalResult_CnfParam* cnf, char* data) {
  return Exchange(handle, __func__, VELK_NRF_TRANSACTION(NL1TST_FR2_GET_SELF_CAL_RESULT))
      .Need(cnf, data)
      .PutParam(req)
      .Wait(Effective(ms_timeout))
      .Then(ReadResult, cnf, data);
}

VELK_RESULT VELK_NRf_SetFR2SelfCalResult(int handle, uint32_t ms_timeout,
                                         NL1TST_FR2_SetRfSelfCalResult_ReqParam* req,
                                         FR2SelfCalDataResult* data,
                                         NL1TST_FR2_SetRfSelfCalResult_CnfParam* cnf) {
  NL1TST_FR2_SetRfSelfCalResult_CnfParam whole;
  return Exchange(handle, __func__, VELK_NRF_TRANSACTION(NL1TST_FR2_SET_SELF_CAL_RESULT))
      .Need(data, cnf)
      .PutParam(req)
      .Then(PutBlock, data)
      .Wait(Effective(ms_timeout))
      .GetParam(std::span(reinterpret_cast<char*>(&whole), sizeof whole))
      .Then(ReadItems<decltype(whole)>, cnf);
}
