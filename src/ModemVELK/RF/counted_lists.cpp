// The lists of the LTE and the NR radio that may have any length. The multi-mode query tells them:
// once for the count, and once more when the caller has room.
#include <algorithm>
#include <bit>
#include <string>
#include <vector>

#include "ModemVELK/RF/MMRF/dynamic_query.h"
#include "ModemVELK/RF/MMRF/list_delivery.h"
#include "VelkHandle/trace_table.h"
#include "velk/lte/capability.h"
#include "velk/lte/routes.h"
#include "velk/nr/capability.h"

namespace {

using Lists = MMRfTestResult_EN_QueryConfigV7_DYN;

template <class Entry>
struct List {
  MMRfTestCmd_EN_QueryV7_Dynamic request;
  std::vector<Entry> Lists::*entries;
  std::uint32_t most;  // that the caller's count can tell
  void (*show)(const HandleTrace& trace, const std::vector<Entry>& entries) = nullptr;
};

void TraceNrTxRoutes(const HandleTrace& trace, const std::vector<MMTST_RX_TO_TX_ROUTE_T>& routes) {
  const std::string end(103, '-');
  TraceTable(trace,
             {"------------------------------TX route by rx route information "
              "table------------------------------",
              "Rx Route, Tx Route", end.c_str()},
             routes, routes.size(), [](const auto& line, const auto& pair) {
               line.Print("%8d, %8d", pair.rx_route, pair.tx_route);
             });
}

constexpr List<MMTST_RX_TO_TX_ROUTE_T> kLteTxRoutes{
    {MMTST_RAT_LTE, kQueryLteTxRoutes}, &Lists::lte_tx_route_list, UINT32_MAX};
constexpr List<MMTST_HPUE_ROUTE_INFO_T> kLteHpueRoutes{
    {MMTST_RAT_LTE, kQueryLteHpueRoutes}, &Lists::lte_hpue_route_info, UINT8_MAX};
constexpr List<MMTST_LTE_MIMO_BAND_INFO_T> kLteMimoBands{
    {MMTST_RAT_LTE, kQueryLteMimoBands}, &Lists::lte_mimo_band_info, UINT8_MAX};
constexpr List<MMTST_RX_TO_TX_ROUTE_T> kNrTxRoutes{
    {MMTST_RAT_NR, kQueryNrTxRoutes}, &Lists::nr_tx_route_list, UINT32_MAX, TraceNrTxRoutes};
constexpr List<MMTST_NR_MIMO_BAND_INFO_T> kNrMimoBands{
    {MMTST_RAT_NR, kQueryNrMimoBands}, &Lists::nr_mimo_band_info, UINT8_MAX};

// Gives what take(the query's result, entries) makes of them, unless the caller's record is missing
// or his count can't tell so many.
template <class Entry, class Take>
VELK_RESULT Query(const CVELKFunLogSentry& call, const List<Entry>& list, std::uint32_t ms_timeout,
                  const void* record, Take take) {
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  if (record == nullptr) return VELK_INVALID_ARGUMENTS;
  return call.Run([&] {
    Lists lists;
    const VELK_RESULT result = VELK_MMRf_EN_Dynamic_Query_r(call, ms_timeout, list.request, &lists);
    const std::vector<Entry>& entries = lists.*list.entries;
    if (entries.size() > list.most) {
      call.trace().Error().Print("%s(): %zu entries are more than the count can tell",
                                 call.function(), entries.size());
      return result != VELK_SUCCESS ? result : VELK_FAILED;
    }
    return take(result, entries);
  });
}

// After a failure it counts those that have come.
template <class Entry, class Counter>
VELK_RESULT Count(const CVELKFunLogSentry& call, const List<Entry>& list, std::uint32_t ms_timeout,
                  Counter* cnt) {
  if (cnt != nullptr) cnt->count = 0;
  return Query(call, list, ms_timeout, cnt, [&](VELK_RESULT result, const auto& entries) {
    cnt->count = static_cast<decltype(cnt->count)>(entries.size());
    const Delivery lists[] = {{entries.size(), nullptr}};
    RememberCounts(call, {}, lists);
    return result;
  });
}

template <class Entry, class CallersEntry>
VELK_RESULT Fetch(const CVELKFunLogSentry& call, const List<Entry>& list, std::uint32_t ms_timeout,
                  CallersEntry* room) {
  return Query(call, list, ms_timeout, room, [&](VELK_RESULT result, const auto& entries) {
    const Delivery lists[] = {{entries.size(), room}};
    if (result == VELK_SUCCESS) result = CompareWithTold(call, {}, lists);
    if (result != VELK_SUCCESS) return result;
    std::ranges::transform(entries, room,
                           [](const Entry& entry) { return std::bit_cast<CallersEntry>(entry); });
    if (list.show != nullptr) list.show(call.trace(), entries);
    return result;
  });
}

}  // namespace

VELK_RESULT VELK_ERf_GetTxRouteList_V7_DQ_cnt_r(int handle, uint32_t ms_timeout,
                                                MMRfTestCmd_GetTxRouteListV7_DynSize_Cnt_T* cnt) {
  return Count({handle, __func__}, kLteTxRoutes, ms_timeout, cnt);
}

VELK_RESULT VELK_ERf_GetTxRouteList_V7_DQ_data_r(
    int handle, uint32_t ms_timeout, MMRfTestCmd_GetTxRouteListV7_DynSize_DataPtr_T* data) {
  return Fetch({handle, __func__}, kLteTxRoutes, ms_timeout,
               data != nullptr ? data->routes : nullptr);
}

VELK_RESULT VELK_ERf_GetHpueRouteInfo_DQ_cnt_r(int handle, uint32_t ms_timeout,
                                               ERfTestCmd_GetHpueRouteInfo_DynSize_Cnt_T* cnt) {
  return Count({handle, __func__}, kLteHpueRoutes, ms_timeout, cnt);
}

VELK_RESULT VELK_ERf_GetHpueRouteInfo_DQ_data_r(
    int handle, uint32_t ms_timeout, ERfTestCmd_GetHpueRouteInfo_DynSize_DataPtr_T* data) {
  return Fetch({handle, __func__}, kLteHpueRoutes, ms_timeout,
               data != nullptr ? data->routes : nullptr);
}

VELK_RESULT VELK_ERf_GetMIMOBandInfo_V7_DQ_cnt_r(int handle, uint32_t ms_timeout,
                                                 ERfTestCmd_GetMIMOBandInfo_DynSize_Cnt_T* cnt) {
  return Count({handle, __func__}, kLteMimoBands, ms_timeout, cnt);
}

VELK_RESULT VELK_ERf_GetMIMOBandInfo_V7_DQ_data_r(
    int handle, uint32_t ms_timeout, ERfTestCmd_GetMIMOBandInfoV7_DynSize_DataPtr_T* data) {
  return Fetch({handle, __func__}, kLteMimoBands, ms_timeout,
               data != nullptr ? data->bands : nullptr);
}

VELK_RESULT VELK_NRf_GetTxRouteList_V7_DQ_cnt_r(int handle, uint32_t ms_timeout,
                                                MMRfTestCmd_GetTxRouteListV7_DynSize_Cnt_T* cnt) {
  return Count({handle, __func__}, kNrTxRoutes, ms_timeout, cnt);
}

VELK_RESULT VELK_NRf_GetTxRouteList_V7_DQ_data_r(
    int handle, uint32_t ms_timeout, MMRfTestCmd_GetTxRouteListV7_DynSize_DataPtr_T* data) {
  return Fetch({handle, __func__}, kNrTxRoutes, ms_timeout,
               data != nullptr ? data->routes : nullptr);
}

VELK_RESULT VELK_NRf_GetMIMOBandInfo_V7_DQ_cnt_r(int handle, uint32_t ms_timeout,
                                                 NRfTestCmd_GetMIMOBandInfo_DynSize_Cnt_T* cnt) {
  return Count({handle, __func__}, kNrMimoBands, ms_timeout, cnt);
}

VELK_RESULT VELK_NRf_GetMIMOBandInfo_V7_DQ_data_r(
    int handle, uint32_t ms_timeout, NRfTestCmd_GetMIMOBandInfoV7_DynSize_DataPtr_T* data) {
  return Fetch({handle, __func__}, kNrMimoBands, ms_timeout,
               data != nullptr ? data->bands : nullptr);
}
