// The configuration of a V9 target and of its bands, as numbered lists in the caller's arrays.
#include <algorithm>
#include <array>
#include <cstring>
#include <vector>

#include "ModemVELK/RF/MMRF/capability.h"
#include "ModemVELK/RF/MMRF/config_v9_trace.h"
#include "ModemVELK/RF/MMRF/mmrf.h"
#include "ModemVELK/RF/MMRF/query_rounds.h"

namespace {

using Request = MMRfTestCmd_EN_QueryConfigV9;
using Result = MMRfTestResult_EN_QueryConfigV9;

// In the order of MMTST_CONFIG_ITEM_V9_E and MMTST_BAND_ITEM_E.
constexpr EntryKind kConfigEntries[] = {
    KindOf<MMTST_TRX_BAND_INFO_T>(),
    KindOf<MMTST_VERIFY_IDX_INFO_V9_T>(),
    KindOf<MMTST_VERIFY_IDX_INFO_V9_T>(),
    KindOf<MMRfTestResult_QUERY_RX_HW_INFO_V9_T>(),
    KindOf<MMRfTestResult_QUERY_TX_HW_INFO_V9_T>(),
    KindOf<MMTST_TX_RX_VERIFY_INFO_V9_T>(),
    KindOf<MMTST_RX_TX_VERIFY_INFO_V9_T>(),
    KindOf<MMTST_CID_BLK_INFO_RX_V9_T>(),
    KindOf<MMTST_CID_BLK_INFO_TX_BW_V9_T>(),
    KindOf<MMTST_TX_INFO_V9_T>(),
    KindOf<MMTST_GET_MIMO_BAND_INFO_V9_T>(),
    KindOf<MMTST_DPD_ROUTE_INFO_V8_T>(),
    KindOf<MMTST_ET_ROUTE_INFO_V8_T>(),
    KindOf<MMTST_DPD_CAL_DATA_INFO_V8_T>(),
    KindOf<MMTST_ET_CAL_DATA_INFO_V8_T>(),
    KindOf<MMTST_MRX_CAL_PRF_USED_BOUNDARY_INFO_V8_T>(),
    KindOf<MMTST_RX_ELNA_INFO_V9_T>(),
    KindOf<MMTST_RX_GM_INFO_V9_T>(),
    KindOf<MMTST_RX_GM_INFO_V9_T>(),
    KindOf<MMTST_SPLIT_BAND_INFO_V9_T>(),
    KindOf<MMTST_SPLIT_BAND_INFO_V9_T>(),
    KindOf<MMTST_GDN_BLK_INFO_RX_V9_T>(),
    KindOf<MMTST_GDN_BLK_INFO_TX_BW_V9_T>(),
    KindOf<MMTST_MRX_CAL_INFO_T>(),
    KindOf<MMTST_RX_TAS_CAL_GAIN_INFO_V9_T>(),
    KindOf<MMTST_TRX_CALDATA_VERSION_INFO_T>(),
    KindOf<MMTST_FHC_TRX_TYPE_VERSION_INFO_T>(),
};
constexpr EntryKind kBandEntries[] = {KindOf<MMTST_DUPLEX_MODE_INFO_T>(),
                                      KindOf<MMTST_SCS_CBW_INFO_T>(),
                                      KindOf<MMTST_SCS_CBW_INFO_T>()};

ItemMask FirstItems(std::size_t count) { return (1ULL << count) - 1; }

// What is known of the target before the first round.
struct TargetItems {
  ItemMask supported;
  bool has_slot_for_each = true;  // or else only for those that it supports
};

// Any refusal is VELK_NOT_IMPLEMENTED. An answer that was cut is none.
VELK_RESULT ToldOrRefused(const Exchange& exchange) {
  std::uint32_t result;
  if (!exchange.answer().Get("result", &result)) return VELK_FAILED;
  return MmrfVerdict(exchange) == VELK_SUCCESS ? VELK_SUCCESS : VELK_NOT_IMPLEMENTED;
}

// `supported` keeps its default when the target refuses to tell. Silence is no refusal but a
// failure: with a wrong guess, one list would be taken for another.
VELK_RESULT FindSupported(const CVELKFunLogSentry& call, std::uint32_t ms_timeout,
                          std::uint32_t code, const ShownAs& shown, ItemMask* supported) {
  MMRfTestCmd_EN_GetSupportedDQConfig_CnfParam told;
  Message message = VELK_MMRF_TRANSACTION(code);
  message.verdict = ToldOrRefused;
  Exchange exchange(call, message);
  exchange.PutParam().Wait(Effective(ms_timeout));
  if (exchange == VELK_TIMEOUT) exchange.Retry().Wait(Effective(ms_timeout));
  if (exchange == VELK_NOT_IMPLEMENTED) return VELK_SUCCESS;
  return exchange.GetParam(Padded(&told), shown).Then([&] {
    *supported = MaskOf(told.supported_bit);
  });
}

// A target that can't tell is taken to have the items that V9 began with.
VELK_RESULT FindConfigItems(const CVELKFunLogSentry& call, std::uint32_t ms_timeout,
                            TargetItems* target) {
  constexpr std::uint32_t kTellsItems = 0x3, kFullSlotTable = 0x4;
  *target = {FirstItems(MMTST_ITEM_RX_SPLIT_BAND + 1), false};
  MMRfCalibrationItems capability;
  if (const VELK_RESULT result = QueryCalibrationItems(call, ms_timeout, &capability))
    return result;
  if ((capability.support_dynamic_query_bimap & kTellsItems) != kTellsItems) return VELK_SUCCESS;
  target->has_slot_for_each = (capability.support_dynamic_query_bimap & kFullSlotTable) != 0;
  return FindSupported(call, ms_timeout, MMRF_TEST_CMD_EN_GET_SUPPORTED_DQ_CONFIG, {},
                       &target->supported);
}

// One that can't tell has none.
VELK_RESULT VELK_MMRf_EN_Get_SupportedBandDQBitmap_r(const CVELKFunLogSentry& call,
                                                     std::uint32_t ms_timeout,
                                                     TargetItems* target) {
  return FindSupported(call, ms_timeout, MMRF_TEST_CMD_EN_GET_EXTRA_BAND_INFO_BITMAP,
                       {"MMRfTestCmd_EN_GetSupportedBandDQConfig_CnfParam"}, &target->supported);
}

struct Query {
  const char* name;
  const char* storage_name;
  std::uint32_t code;
  std::span<const EntryKind> entries;
  VELK_RESULT (*find_items)(const CVELKFunLogSentry&, std::uint32_t, TargetItems*);
  void (*print)(const HandleTrace&, MMTST_RAT_E, const Result&);
};

constexpr Query kConfig{"VELK_MMRf_EN_Dynamic_Query_V9_r",
                        "VELK_MMRf_EN_Dynamic_Query_V9_set_data",
                        MMRF_TEST_CMD_EN_DYNAMIC_QUERY_CONFIG_V9,
                        kConfigEntries,
                        FindConfigItems,
                        VELK_MMRf_EN_QueryConfig_Log_Print_V9};
constexpr Query kBands{
    "VELK_MMRf_EN_Band_Info_Dynamic_Query_r",   "VELK_MMRf_EN_Band_Dynamic_Query_set_data",
    MMRF_TEST_CMD_EN_EXTRA_BAND_INFO_DQ_CONFIG, kBandEntries,
    VELK_MMRf_EN_Get_SupportedBandDQBitmap_r,   VELK_MMRf_EN_Band_QueryConfig_Log_Print};

enum class Phase { kCount, kData };

// Puts what arrives into the caller's record. Its `item_num` are the counts that the first phase
// finds, and then the room in his arrays for the second.
class Storage {
 public:
  Storage(const Query& query, Phase phase, Result* result)
      : query_(query), phase_(phase), result_(*result), copied_(*result) {
    std::ranges::fill(copied_.item_num, 0);
  }

  std::vector<QueryItem> Begin() {
    if (phase_ == Phase::kCount) std::ranges::fill(result_.item_num, 0);
    std::vector<QueryItem> items;
    for (const EntryKind& entry : query_.entries) {
      items.push_back(
          {entry, [this, item = items.size()](Exchange& exchange, std::string_view entries) {
             Store(exchange.trace(), item, entries);
           }});
    }
    return items;
  }

  // For the end of a fetch that has succeeded: the counts take the place of the room.
  void TellCounts(const ItemMask& asked) {
    for (std::size_t item = 0; item < asked.size(); ++item) {
      if (asked[item]) result_.item_num[item] = told_[item];
    }
  }

  // The record for the trace, which counts only what the arrays hold.
  const Result& copied() const { return copied_; }
  bool has_overflowed() const { return has_overflowed_; }

 private:
  void Store(const HandleTrace& trace, std::size_t item, std::string_view entries) {
    const std::uint32_t count = entries.size() / query_.entries[item].size;
    if (count == 0) return;
    if (phase_ == Phase::kCount) {
      result_.item_num[item] = count;
      return;
    }
    told_[item] = count;
    if (result_.item_data[item] == nullptr) {
      trace.Warning().Print("%s(): Should allocate memory first for dynamic query item: %zu",
                            query_.storage_name, item);
    } else if (count > result_.item_num[item]) {
      trace.Error().Print("%s(): dynamic query item %zu has %u entries, but room for %u",
                          query_.storage_name, item, count, result_.item_num[item]);
      has_overflowed_ = true;
    } else {
      std::memcpy(result_.item_data[item], entries.data(), entries.size());
      copied_.item_num[item] = count;
    }
  }

  const Query& query_;
  const Phase phase_;
  Result& result_;
  Result copied_;
  std::array<std::uint32_t, ItemMask().size()> told_ = {};
  bool has_overflowed_ = false;
};

void PrintMask(const HandleTrace::Line& line, const std::string& what, const ItemMask& mask) {
  const MaskWords words = WordsOf(mask);
  line.Print("%s bit [%8x, %8x, %8x, %8x]", what.c_str(), words[0], words[1], words[2], words[3]);
}

void TraceRound(const HandleTrace::Line& line, const QueryRound& round) {
  const std::string number = "Round(" + std::to_string(round.number) + ")";
  PrintMask(line, number + "          request", round.asked);
  PrintMask(line, number + "          confirm", round.told);
  PrintMask(line, number + "         assemble", round.assembled);
}

VELK_RESULT RunQuery(const CVELKFunLogSentry& call, std::uint32_t ms_timeout, const Query& query,
                     const Request& req, Storage& storage) {
  const HandleTrace trace = call.trace();
  const auto line = trace.Info();
  const ItemMask wanted = MaskOf(req.req_bit), known = FirstItems(query.entries.size());
  TraceQueryRequest(trace, req.rat, wanted);
  if ((wanted & ~known).any()) {
    const std::string radio = std::string("RAT: ") + RatName(req.rat);
    PrintMask(line, radio + ",        request", wanted);
    PrintMask(line, radio + ", Tool supported", known);
    trace.Error().Print(
        "%s(): Not suppoted item has been found. Please check the request bitmap or update the "
        "tool",
        query.name);
    return VELK_INVALID_ARGUMENTS;
  }

  TargetItems target;
  if (const VELK_RESULT result = query.find_items(call, ms_timeout, &target)) return result;
  const ItemMask adjusted = wanted & target.supported;
  if (adjusted != wanted) {
    trace.Warning().Print("%s(): Target not suppoted item has been found. will ignore these items",
                          query.name);
  }
  if (line) {
    PrintMask(line, "Round(-)      api request", wanted);
    PrintMask(line, "Round(-)   tool supported", known);
    PrintMask(line, "Round(-) target supported", target.supported);
    PrintMask(line, "Round(-) adjusted request", adjusted);
  }
  return QueryInRounds(call, ms_timeout, req.rat, adjusted,
                       {.code = query.code,
                        .read_words = 4,
                        .narrows = true,
                        .without_slot = target.has_slot_for_each ? 0 : ~target.supported,
                        .trace_round = TraceRound},
                       storage.Begin());
}

VELK_RESULT CountOrFetch(const CVELKFunLogSentry& call, std::uint32_t ms_timeout,
                         const Query& query, Phase phase, const Request* req, Result* lists) {
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  if (!req || !lists) return VELK_INVALID_ARGUMENTS;
  return call.Run([&] {
    Storage storage(query, phase, lists);
    const VELK_RESULT result = RunQuery(call, ms_timeout, query, *req, storage);
    if (phase == Phase::kCount) return result;
    query.print(call.trace(), req->rat, storage.copied());
    if (result != VELK_SUCCESS) return result;
    if (storage.has_overflowed()) return VELK_FAILED;
    storage.TellCounts(MaskOf(req->req_bit));
    return VELK_SUCCESS;
  });
}

}  // namespace

VELK_RESULT VELK_MMRf_EN_Dynamic_Query_V9_DQ_cnt_r(int handle, uint32_t ms_timeout,
                                                   const MMRfTestCmd_EN_QueryConfigV9* req,
                                                   MMRfTestResult_EN_QueryConfigV9* result) {
  return CountOrFetch({handle, __func__}, ms_timeout, kConfig, Phase::kCount, req, result);
}

VELK_RESULT VELK_MMRf_EN_Dynamic_Query_V9_DQ_data_r(int handle, uint32_t ms_timeout,
                                                    const MMRfTestCmd_EN_QueryConfigV9* req,
                                                    MMRfTestResult_EN_QueryConfigV9* result) {
  return CountOrFetch({handle, __func__}, ms_timeout, kConfig, Phase::kData, req, result);
}

VELK_RESULT VELK_MMRf_EN_Band_Info_Dynamic_Query_cnt_r(int handle, uint32_t ms_timeout,
                                                       const MMRfTestCmd_EN_Band_QueryConfig* req,
                                                       MMRfTestResult_EN_Band_QueryConfig* result) {
  return CountOrFetch({handle, __func__}, ms_timeout, kBands, Phase::kCount, req, result);
}

VELK_RESULT VELK_MMRf_EN_Band_Info_Dynamic_Query_data_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EN_Band_QueryConfig* req,
    MMRfTestResult_EN_Band_QueryConfig* result) {
  return CountOrFetch({handle, __func__}, ms_timeout, kBands, Phase::kData, req, result);
}

VELK_RESULT VELK_MMRf_EN_Get_SupportedDQBitmap_r(
    int handle, uint32_t ms_timeout, MMRfTestCmd_EN_GetSupportedDQConfig_CnfParam* cnf) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_EN_GET_SUPPORTED_DQ_CONFIG))
      .Require(cnf != nullptr, "cnf is null")
      .PutParam()
      .Wait(Effective(ms_timeout))
      .GetParam(Padded(cnf));
}
