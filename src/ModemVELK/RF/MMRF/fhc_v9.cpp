// Fast hopping calibration of V9. Plan and report travel as the caller and the target make them;
// they are walked for the trace, and for the checks that decide a result.
#include <algorithm>
#include <array>
#include <span>
#include <string_view>

#include "ModemVELK/RF/MMRF/transaction.h"

namespace {

struct TrxType {
  MMTST_TRX_TYPE_E number;
  const char* name;
  EntryKind block, request, confirm;
};

constexpr EntryKind kTxRequest = KindOf<MMTST_VELK_TX_REQ_ELM_T>();
constexpr EntryKind kTxExtRequest = KindOf<MMTST_VELK_TX_REQ_ELM_PD_EXT1_T>();
constexpr EntryKind kRxRequest = KindOf<MMTST_VELK_RX_REQ_ELM_T>();
constexpr EntryKind kTxConfirm = KindOf<MMTST_VELK_TX_CNF_ELM_RAW_T>();
constexpr EntryKind kTxExtConfirm = KindOf<MMTST_VELK_TX_CNF_ELM_RAW_PD_EXT1_T>();
constexpr EntryKind kRxConfirm = KindOf<MMTST_VELK_RX_CNF_ELM_BASE_T>();
constexpr EntryKind kRxSxConfirm = KindOf<MMTST_VELK_RX_CNF_ELM_SX_T>();

// In the order in which a plan has their blocks.
constexpr TrxType kTypes[] = {
    {MMTST_BASE_TX_TYPE, "TX Base", KindOf<MMTST_VELK_TX_REQ_BLK_IND_T>(), kTxRequest, kTxConfirm},
    {MMTST_TX_TAS_TYPE, "TX TAS", KindOf<MMTST_VELK_TX_TAS_REQ_BLK_IND_LTE_T>(), kTxRequest,
     kTxConfirm},
    {MMTST_PD_EXT1_BASE_TX_TYPE, "TX PD EXT1 Base", KindOf<MMTST_VELK_TX_REQ_BLK_IND_PD_EXT1_T>(),
     kTxExtRequest, kTxExtConfirm},
    {MMTST_PD_EXT1_TX_TAS_TYPE, "TX PD EXT1 TAS", KindOf<MMTST_VELK_TX_TAS_REQ_BLK_IND_PD_EXT1_T>(),
     kTxExtRequest, kTxExtConfirm},
    {MMTST_BASE_RX_TYPE, "RX Base", KindOf<MMTST_VELK_RX_REQ_BLK_IND_T>(), kRxRequest, kRxConfirm},
    {MMTST_RX_SX_LMHB_TYPE, "RX LMHB", KindOf<MMTST_VELK_RX_LMHB_REQ_BLK_IND_T>(), kRxRequest,
     kRxSxConfirm},
    {MMTST_RX_SX_CB_TYPE, "RX CB", KindOf<MMTST_VELK_RX_CB_REQ_BLK_IND_T>(), kRxRequest,
     kRxSxConfirm},
    {MMTST_RX_TAS_TYPE, "RX TAS", KindOf<MMTST_VELK_RX_TAS_REQ_BLK_IND_T>(), kRxRequest,
     KindOf<MMTST_VELK_RX_CNF_ELM_TAS_T>()},
    {MMTST_CYS1_BASE_TX_TYPE, "TX CYS1 Base", KindOf<MMTST_VELK_TX_REQ_BLK_IND_CYS1_T>(),
     kTxExtRequest, kTxExtConfirm},
    {MMTST_CYS1_BASE_RX_TYPE, "RX CYS1 Base", KindOf<MMTST_VELK_RX_REQ_BLK_IND_CYS1_T>(),
     kRxRequest, kRxConfirm},
};

// By the number of a type.
using Counts = std::array<int, std::size(kTypes)>;

const TrxType* FindType(MMTST_TRX_TYPE_E number) {
  const auto found = std::ranges::find(kTypes, number, &TrxType::number);
  return found == std::end(kTypes) ? nullptr : found;
}

// So many bytes, or what there is.
std::string_view Take(std::string_view* rest, std::size_t size) {
  const std::string_view taken = rest->substr(0, size);
  rest->remove_prefix(taken.size());
  return taken;
}

void PrintBanner(const Exchange& exchange, const char* name, const char* what) {
  exchange.trace().Info().Print("-------------------------%s %s-------------------------", name,
                                what);
}

// --- The plan

class PlanWalk {
 public:
  PlanWalk(Exchange& exchange, std::string_view plan, bool is_triggered)
      : exchange_(exchange), plan_(plan), is_triggered_(is_triggered) {}

  // False for a type that a triggered plan can't have. The walk ends where the plan does.
  template <class Request>
  bool Walk(const Request& req) {
    if (!CountBlocks(req.verify_seq_cnt)) return false;
    PrintBanner(exchange_, "Verify Sequence", "Request Start");
    CheckEntries(exchange_, KindOf<MMTST_VELK_VERIFY_SEQ_T>(),
                 Take(&plan_, req.blk_ind_data_offset));
    PrintBanner(exchange_, "Verify Sequence", "Request End");
    for (const TrxType& type : kTypes) {
      if (Allows(type.number)) WalkBlocks(type, req.rat);
    }
    return WalkElements(req.elm_raw_cnt);
  }

 private:
  bool Allows(MMTST_TRX_TYPE_E type) const {
    return !is_triggered_ || type == MMTST_BASE_RX_TYPE || type == MMTST_CYS1_BASE_RX_TYPE;
  }
  bool Expects(MMTST_TRX_TYPE_E type) const {
    if (!Allows(type)) exchange_.trace().Error().Print("Unexpected type: %d", type);
    return Allows(type);
  }

  bool CountBlocks(std::size_t steps) {
    using Step = MMTST_VELK_VERIFY_SEQ_T;
    for (std::size_t i = 0; i < std::min(steps, plan_.size() / sizeof(Step)); ++i) {
      const auto step = RecordIn<Step>(plan_, i);
      if (!Expects(step.trx_type)) return false;
      if (FindType(step.trx_type)) blocks_[step.trx_type] += step.blk_ind_cnt;
    }
    return true;
  }

  void WalkBlocks(const TrxType& type, MMTST_RAT_E rat) {
    const std::string_view blocks = Take(&plan_, blocks_[type.number] * type.block.size);
    PrintBanner(exchange_, type.name, "Request Start");
    if (type.number != MMTST_TX_TAS_TYPE || rat == MMTST_RAT_LTE) {
      CheckEntries(exchange_, type.block, blocks);
    } else if (rat == MMTST_RAT_NR) {
      CheckEntries(exchange_, KindOf<MMTST_VELK_TX_TAS_REQ_BLK_IND_NR_T>(), blocks);
    }
    PrintBanner(exchange_, type.name, "Request End");
  }

  bool WalkElements(int count) {
    Counts n{};
    PrintBanner(exchange_, "ELM RAW Request Sequence", "Start");
    for (int i = 0; i < count && plan_.size() >= sizeof(MMTST_TRX_TYPE_E); ++i) {
      const auto number = RecordIn<MMTST_TRX_TYPE_E>(plan_);
      if (!Expects(number)) return false;
      const TrxType* const type = FindType(number);
      if (type == nullptr) break;
      CheckEntries(exchange_, type->request, Take(&plan_, type->request.size));
      ++n[number];
    }
    const auto line = exchange_.trace().Info();
    if (is_triggered_) {
      line.Print("rxCys1BaseElmCount:%d, rxBaseElmCount:%d", n[MMTST_CYS1_BASE_RX_TYPE],
                 n[MMTST_BASE_RX_TYPE]);
    } else {
      line.Print(
          "txBaseElmCount:%d, txTasElmCount:%d, txPdExt1BaseElmCount:%d, txPdExt1TasElmCount:%d, "
          "rxBaseElmCount:%d, rxLmhbElmCount:%d, rxCbElmCount:%d, rxRasElmCount:%d, "
          "txCys1BaseElmCount:%d, rxCys1BaseElmCount:%d",
          n[0], n[1], n[6], n[7], n[2], n[3], n[4], n[5], n[8], n[9]);
    }
    PrintBanner(exchange_, "ELM RAW Request Sequence", "End");
    return true;
  }

  Exchange& exchange_;
  std::string_view plan_;  // what is left of it
  const bool is_triggered_;
  Counts blocks_{};
};

bool PrintFHCCommand(Exchange& exchange, const MMRfTestCmd_EnFhcSxOffsetCal_ReqParam& req,
                     std::string_view plan) {
  return PlanWalk(exchange, plan, false).Walk(req);
}

bool PrintFHCCommand(Exchange& exchange, const MMRfTestCmd_RXTriggerFhc_Reqparam& req,
                     std::string_view plan) {
  return PlanWalk(exchange, plan, true).Walk(req);
}

template <class Request>
VELK_RESULT SendPlan(Exchange& exchange, std::uint32_t ms_timeout, const Request* req,
                     const void* plan, std::int32_t length) {
  if (!req) exchange.trace().Error().Print("localbuffer is null");
  if (!plan) exchange.trace().Error().Print("peerbuffer is null");
  if (!req || !plan || length < 0) return VELK_INVALID_ARGUMENTS;
  exchange.PutParam(req);
  if (!PrintFHCCommand(exchange, *req, Buffer(plan, length))) return VELK_FAILED;
  return exchange.PutPeerBytes(Buffer(plan, length)).Wait(Effective(ms_timeout))
             ? VELK_COMMUNICATION_ERROR
             : VELK_SUCCESS;
}

// --- The report

// False when the report ends before its last element. An unknown type is taken to have no body.
bool PrintFHCConfirm(Exchange& exchange, const MMRfTestCmd_EnFhcSxOffsetCal_CnfParam& told) {
  const auto line = exchange.trace().Info();
  line.Print("Start FHC V9 status: %d, %s", told.status,
             told.status == 1 ? "Successful" : "Failed");
  PrintBanner(exchange, "ELM RAW Confirm Sequence", "Start");
  std::string_view rest = exchange.answer().payload();
  Counts n{};
  for (int i = 0; i < told.elm_raw_cnt; ++i) {
    if (rest.size() < sizeof(MMTST_TRX_TYPE_E)) return false;
    const TrxType* const type =
        FindType(RecordIn<MMTST_TRX_TYPE_E>(Take(&rest, sizeof(MMTST_TRX_TYPE_E))));
    if (type == nullptr) continue;
    if (rest.size() < type->confirm.size) return false;
    CheckEntries(exchange, type->confirm, Take(&rest, type->confirm.size));
    ++n[type->number];
  }
  line.Print(
      "Cnf: tx_base_elm_raw_cnt:%d, tx_tas_elm_raw_cnt:%d, tx_pd_ext1_base_elm_raw_cnt:%d, "
      "tx_pd_ext1_tas_elm_raw_cnt:%d, rx_base_elm_raw_cnt:%d, rx_lmhb_elm_raw_cnt:%d, "
      "rx_cb_elm_raw_cnt:%d, rx_tas_elm_raw_cnt:%d, tx_cys1_base_elm_raw_cnt:%d, "
      "rx_cys1_base_elm_raw_cnt:%d",
      n[0], n[1], n[6], n[7], n[2], n[3], n[4], n[5], n[8], n[9]);
  PrintBanner(exchange, "ELM RAW Confirm Sequence", "End");
  return true;
}

// The caller gets it also when the status is bad.
VELK_RESULT ReadReport(Exchange& exchange, MMRfTestCmd_EnFhcSxOffsetCal_CnfParam* cnf,
                       std::span<char> room) {
  if (exchange.GetParam(Padded(cnf))) return exchange;
  const auto error = exchange.trace().Error();
  const std::string_view report = exchange.answer().payload();
  const bool fits = report.size() <= room.size();
  if (fits) {
    report.copy(room.data(), report.size());
  } else {
    error.Print("%s(): Receive data length(%zu) from DUT is larger than expected(%zu)!",
                exchange.function(), report.size(), room.size());
  }
  const bool is_whole = PrintFHCConfirm(exchange, *cnf);
  if (!is_whole)
    error.Print("%s(): the report lacks some of its %d elements", exchange.function(),
                cnf->elm_raw_cnt);
  if (cnf->status != 1)
    error.Print("%s status(%d) != SUCCESS(1)", exchange.function(), cnf->status);
  return fits && is_whole && cnf->status == 1 ? exchange : VELK_FAILED;
}

}  // namespace

VELK_RESULT VELK_MMRf_EN_FHC_TAS_SX_OFFSET_CAL_V9_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EnFhcSxOffsetCal_ReqParam* req,
    const void* plan, int32_t plan_length, MMRfTestCmd_EnFhcSxOffsetCal_CnfParam* cnf, void* report,
    int32_t report_room) {
  const std::span<char> room = Room(report, report_room);
  return Exchange(handle, __func__,
                  VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_EN_FHC_TAS_SX_OFFSET_CAL_V9))
      .Require(cnf && std::ssize(room) == report_room)
      .Then(SendPlan<MMRfTestCmd_EnFhcSxOffsetCal_ReqParam>, ms_timeout, req, plan, plan_length)
      .Then(ReadReport, cnf, room);
}

VELK_RESULT VELK_MMRf_EN_RX_TRIGGER_FHC_r(int handle, uint32_t ms_timeout,
                                          const MMRfTestCmd_RXTriggerFhc_Reqparam* req,
                                          const void* plan, int32_t plan_length,
                                          MMRfTestCmd_RXTriggerFhc_CnfParam* cnf) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(kMmrfRxTriggerFhc))
      .Need(cnf)
      .Then(SendPlan<MMRfTestCmd_RXTriggerFhc_Reqparam>, ms_timeout, req, plan, plan_length)
      .GetParam(Padded(cnf, 0));
}

VELK_RESULT VELK_MMRf_EN_RX_TRIGGER_FHC_GET_REPORT_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_RXTriggerFhc_GetReport_ReqParam* req,
    MMRfTestCmd_EnFhcSxOffsetCal_CnfParam* cnf, void* report, int32_t report_room) {
  constexpr int kTriggerFailed = 2;
  const std::span<char> room = Room(report, report_room);
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(kMmrfRxTriggerFhcGetReport))
      .Require(req && cnf && std::ssize(room) == report_room)
      .Then([&](Exchange& exchange) {
        if (exchange.PutParam(req).Wait(Effective(ms_timeout))) return VELK_COMMUNICATION_ERROR;
        const VELK_RESULT result = ReadReport(exchange, cnf, room);
        if (cnf->status != 1) {
          exchange.trace().Error().Print("RX FHC %s fail!",
                                         cnf->status == kTriggerFailed ? "trigger" : "start");
        }
        return result;
      });
}
