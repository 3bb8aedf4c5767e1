// The self-calibration of V7. Its messages have room for 64 items, of which a call moves one.
#include "ModemVELK/RF/MMRF/transaction.h"
#include "messages/modem/rf_mmrf_lists.h"

namespace {

VELK_RESULT GetItem(Exchange& exchange, std::uint32_t ms_timeout,
                    const MMRfTestCmdGetRfSelfKReqV7* req, MMRfTestCmdSetRfSelfKReqV7* item) {
  const modem::MMRfTestCmdGetRfSelfKV7 param{1, {req->item_index}};
  modem::MMRfTestResultGetRfSelfKV7 told;
  const auto& entry = told.entry[0];
  if (exchange.PutParam(&param)
          .Wait(Effective(ms_timeout))
          .GetParam(Padded(&told, sizeof told.total_item_cnt + sizeof entry)))
    return exchange;
  item->item_index = entry.item_index;
  item->item_size = entry.item_size;
  const int arrived = exchange.answer().payload().size();
  if (entry.mem_offset + entry.item_size > arrived) {
    exchange.trace().Error().Print(
        "%s: mem_offset + item_size (%d + %d > %d) is over peer buffer's length.",
        exchange.function(), entry.mem_offset, entry.item_size, arrived);
    return VELK_FAILED;
  }
  return exchange.GetData(
      [&](AnswerData& data) { data.Slice(entry.mem_offset, entry.item_size, item->data); });
}

void PutItem(Exchange& exchange, const MMRfTestCmdSetRfSelfKReqV7* item) {
  const modem::MMRfTestCmdSetRfSelfKV7 param{1, {{item->item_index, item->item_size, 0}}};
  PutCounted(exchange.PutParam(&param), item->data, item->item_size);
}

}  // namespace

VELK_RESULT VELK_MMRf_StartSelfCal_V7_r(int handle, uint32_t ms_timeout,
                                        const MMRfTestCmdStartRfSelfKReqV7* req,
                                        MMRfTestResultStartRfSelfKCnfV7* cnf) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(kMmrfStartSelfCalV7))
      .Need(cnf)
      .PutParam(req, {"MMRfTestCmdStartRfSelfKV7"})
      .Wait(Effective(ms_timeout))
      .GetParam(Padded(cnf), {"MMRfTestResultStartRfSelfKV7"})
      .Then([&] { return cnf->status == 1 ? VELK_SUCCESS : VELK_FAILED; });
}

VELK_RESULT VELK_MMRf_GetSelfCalDataString_V7_r(int handle, uint32_t ms_timeout,
                                                MMRfTestCmdGetRfSelfKStrCnfV7* cnf) {
  modem::MMRfTestResultGetRfSelfKStrV7 told;
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(kMmrfGetSelfCalDataStringV7))
      .Need(cnf)
      .PutParam()
      .Wait(Effective(ms_timeout))
      .GetParam(&told)
      .Then([&](Exchange& exchange) {
        cnf->count = told.total_item_cnt;
        GetCounted(exchange, cnf->items, cnf->count);
      });
}

VELK_RESULT VELK_MMRf_GetSelfCalData_V7_r(int handle, uint32_t ms_timeout,
                                          const MMRfTestCmdGetRfSelfKReqV7* req,
                                          MMRfTestCmdSetRfSelfKReqV7* item) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(kMmrfGetSelfCalDataV7))
      .Need(req, item)
      .Then(GetItem, ms_timeout, req, item);
}

VELK_RESULT VELK_MMRf_SetSelfCalData_V7_r(int handle, uint32_t ms_timeout,
                                          const MMRfTestCmdSetRfSelfKReqV7* item) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(kMmrfSetSelfCalDataV7))
      .Need(item)
      .Then(PutItem, item)
      .Wait(Effective(ms_timeout));
}

VELK_RESULT VELK_MMRf_GetSelfCalDebugInfo_V7_r(int handle, uint32_t ms_timeout,
                                               MMRfTestResultGetRfSelfKDbgInfoCnfV7* cnf) {
  modem::MMRfTestResultGetRfSelfKDbgInfoV7 told;
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(kMmrfGetSelfCalDebugInfoV7))
      .Need(cnf)
      .PutParam()
      .Wait(Effective(ms_timeout))
      .GetParam(Padded(&told))
      .Then([&](Exchange& exchange) {
        cnf->dbg_info_entry_num = told.dbg_info_entry_num;
        GetCounted(exchange, cnf->data, exchange.answer().payload().size());
      });
}
