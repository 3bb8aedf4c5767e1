// The customer's offsets of the highest transmit power.
#include <span>
#include <string_view>

#include "ModemVELK/RF/MMRF/transaction.h"

namespace {

// How the requests and answers of both directions begin.
struct Head {
  MMTST_RAT_E rat;
  std::uint32_t format_idx, count;
};

VELK_RESULT CheckRequest(Exchange& exchange, const Head& head, std::size_t size, bool is_write) {
  const auto line = exchange.trace().Info();
  if (head.format_idx != 0) {
    line.Print("Format Index(%d) is newer than tool support(%d).", head.format_idx, 0);
    return VELK_INVALID_ARGUMENTS;
  }
  if (head.count > MMTST_TPC_CUSTOM_MAX_SUPPORT_ROUTE_NUM) {
    line.Print("%s num (%d) is larger than MMTST_TPC_CUSTOM_MAX_SUPPORT_ROUTE_NUM(%d)",
               is_write ? "Set" : "get", head.count, MMTST_TPC_CUSTOM_MAX_SUPPORT_ROUTE_NUM);
    return VELK_INVALID_ARGUMENTS;
  }
  return RefuseAbovePeerBuffer(exchange, size, is_write ? "" : "Wanted confirm buffer ");
}

// The format is 0, the only one.
VELK_RESULT CheckPcmaxCustomSettingBuffer(Exchange& exchange, const Head& head,
                                          std::string_view entries) {
  constexpr EntryKind kLte = KindOf<MMTST_ERF_TX_PCMAX_OFFSET_FORMAT_IDX0_T>();
  constexpr EntryKind kNr{"MMTST_NRF_TX_PCMAX_OFFSET_FORMAT_IDX0_T", kLte.size};
  const auto line = exchange.trace().Info();
  line.Print(
      "MMRfTestCmd_EnSetPcmaxCustomSetting_ReqParam:{ Rat: %d, Format Idx : %u, CID Num: %u }",
      head.rat, head.format_idx, head.count);
  if (entries.size() != head.count * kLte.size) {
    exchange.trace().Error().Print(
        "%s() parse buff fail: bufSize(%zu) is not correct. Wanted buffer size is %zu", __func__,
        entries.size(), head.count * kLte.size);
    return VELK_FAILED;
  }
  line.Print("----------------------------- PC MAX format %d------------------------------",
             head.format_idx);
  if (head.rat == MMTST_RAT_LTE) CheckEntries(exchange, kLte, entries);
  if (head.rat == MMTST_RAT_NR) CheckEntries(exchange, kNr, entries);
  return exchange;
}

VELK_RESULT MMRF_GetPcmaxCustomSettingInternal(
    Exchange& exchange, const Head& asked, const MMRfTestCmd_EnGetPcmaxCustomSetting_CnfParam& told,
    std::span<char> room) {
  if (!Repeats(exchange, "rat", asked.rat, told.rat) ||
      !Repeats(exchange, "format_idx", asked.format_idx, told.format_idx) ||
      !Repeats(exchange, "set number", asked.count, told.get_num_result)) {
    return VELK_FAILED;
  }
  const std::string_view entries = exchange.answer().payload();
  if (entries.size() != room.size()) {
    exchange.trace().Error().Print(
        "%s() extract result fail: peerBufferLen(%zu), wanted length(%zu)", exchange.function(),
        entries.size(), room.size());
    return VELK_FAILED;
  }
  entries.copy(room.data(), room.size());
  return CheckPcmaxCustomSettingBuffer(exchange, asked, entries);
}

}  // namespace

VELK_RESULT VELK_MMRf_EN_SetPCMaxCustomSetting_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EnSetPcmaxCustomSetting_ReqParam* req,
    const void* entries, uint32_t entries_size, MMRfTestCmd_EnSetPcmaxCustomSetting_CnfParam* cnf) {
  const Head head = req ? Head{req->rat, req->format_idx, req->set_num} : Head{};
  return Exchange(handle, __func__,
                  VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_EN_SET_PCMAX_CUSTOM_SETTING))
      .Require(req && entries && cnf, "req or cnf is null, failed")
      .Then(CheckRequest, head, entries_size, /*is_write=*/true)
      .PutParam(req)
      .Then(CheckPcmaxCustomSettingBuffer, head, Buffer(entries, entries_size))
      .PutPeerBytes(Buffer(entries, entries_size))
      .Wait(Effective(ms_timeout))
      .GetParam(cnf)
      .Then([&](const Exchange& exchange) {
        return Repeats(exchange, "set number", head.count, cnf->set_num_result) ? VELK_SUCCESS
                                                                                : VELK_FAILED;
      });
}

VELK_RESULT VELK_MMRf_EN_GetPCMaxCustomSetting_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EnGetPcmaxCustomSetting_ReqParam* req,
    MMRfTestCmd_EnGetPcmaxCustomSetting_CnfParam* cnf, void* entries, uint32_t entries_size) {
  const Head head = req ? Head{req->rat, req->format_idx, req->get_num} : Head{};
  return Exchange(handle, __func__,
                  VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_EN_GET_PCMAX_CUSTOM_SETTING))
      .Require(req && entries && cnf, "req or cnf is null, failed")
      .Then(CheckRequest, head, entries_size, /*is_write=*/false)
      .PutParam(req)
      .Wait(Effective(ms_timeout))
      .GetParam(cnf)
      .Then([&](Exchange& exchange) {
        return MMRF_GetPcmaxCustomSettingInternal(exchange, head, *cnf,
                                                  Room(entries, entries_size));
      });
}
