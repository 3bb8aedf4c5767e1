// What V9 keeps for each CID beside its calibration.
#include "CommonUtility/bounded.h"
#include "ModemVELK/RF/MMRF/transaction.h"

namespace {

template <class Told>
bool IsGood(const Exchange& exchange, const char* what, int cids, const Told& told) {
  const auto line = exchange.trace().Error();
  if (told.status != 0) {
    line.Print("Get TRX %s data status(%d) != SUCCESS(0)", what, told.status);
  } else if (told.cid_num != cids) {
    line.Print("cnf->cnfLocal.cid_num(%d) != req->reqLocal.cid_num(%d)", told.cid_num, cids);
  }
  return told.status == 0 && told.cid_num == cids;
}

VELK_RESULT GetCompensation(Exchange& exchange, std::uint32_t ms_timeout,
                            const MMRfTestCmd_EnGetTrxTempComp_V9* req,
                            MMRfTestResult_EnGetTrxTempComp_V9* cnf) {
  const std::size_t cids = req->reqLocal.cid_num;
  exchange.Require(cids <= std::size(cnf->entries))
      .TraceStructure(req)
      .PutParam(&req->reqLocal, NotShown());
  if (PutCounted(exchange, req->cid, cids).Wait(Effective(ms_timeout)).GetParam(&cnf->cnfLocal))
    return exchange;
  if (!IsGood(exchange, "temperature compensation", cids, cnf->cnfLocal)) return VELK_FAILED;
  return exchange
      .GetData([&](AnswerData& data) {
        constexpr std::size_t kSize = sizeof cnf->entries[0].data;
        data.Holds(0, cids, kSize);
        for (std::size_t i = 0; i < cids; ++i) {
          auto& entry = cnf->entries[i];
          data.Slice(i * kSize,
                     req->reqLocal.is_head_only ? RawDestination(&entry.head) : &entry.data);
        }
      })
      .TraceStructure(UpTo(cnf->entries, cids));
}

template <class Data>
void TraceTuning(Exchange& exchange, bool is_rx, const Data& data) {
  exchange.TraceStructure(is_rx ? RawSource(&data.rx) : &data.tx);
}

VELK_RESULT GetTuning(Exchange& exchange, std::uint32_t ms_timeout,
                      const MMRfTestCmd_EnGetTrxRfTunningData* req,
                      MMRfTestResult_EnGetTrxRfTunningData* cnf) {
  const std::size_t cids = req->reqLocal.cid_num;
  exchange.Require(cids <= std::size(req->cids)).PutParam(&req->reqLocal);
  if (PutCounted(exchange, req->cids, cids)
          .Wait(Effective(ms_timeout))
          .GetParam(Padded(&cnf->cnfLocal)))
    return exchange;
  if (!IsGood(exchange, "tunnung", cids, cnf->cnfLocal)) return VELK_FAILED;
  exchange.GetData([&](AnswerData& data) { data.Slice(0, cids, cnf->trxTuningData); });
  for (const auto& data : UpTo(cnf->trxTuningData, cids))
    TraceTuning(exchange, req->reqLocal.is_rx, data);
  return exchange;
}

VELK_RESULT PutTuning(Exchange& exchange, const MMRfTestCmd_EnSetTrxRfTunningData* req) {
  const auto line = exchange.trace().Info();
  const auto entries = UpTo(req->trxTuningData, req->reqLocal.cid_num);
  exchange.PutParam(&req->reqLocal);
  if (entries.size() != req->reqLocal.cid_num) {
    line.Print("req cid num=%d exceeds %zu, failed", req->reqLocal.cid_num, entries.size() + 1);
    return VELK_INVALID_ARGUMENTS;
  }
  for (std::size_t i = 0; i < entries.size(); ++i) {
    line.Print("trxTuningData[%zu].cid=%d", i, entries[i].cid);
    TraceTuning(exchange, req->reqLocal.is_rx, entries[i].data);
  }
  return exchange.PutPeerBytes(entries, NotShown());
}

}  // namespace

VELK_RESULT VELK_MMRf_EN_GetTRxTempCompensation_V9_r(int handle, uint32_t ms_timeout,
                                                     const MMRfTestCmd_EnGetTrxTempComp_V9* req,
                                                     MMRfTestResult_EnGetTrxTempComp_V9* cnf) {
  return Exchange(handle, __func__,
                  VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_EN_GET_TRX_TEMPERATURE_COMPENSATE))
      .Need(req, cnf)
      .Then(GetCompensation, ms_timeout, req, cnf);
}

VELK_RESULT VELK_MMRf_EN_GET_TRX_RF_TUNNING_DATA_r(int handle, uint32_t ms_timeout,
                                                   const MMRfTestCmd_EnGetTrxRfTunningData* req,
                                                   MMRfTestResult_EnGetTrxRfTunningData* cnf) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_EN_GET_TRX_RF_TUNING_DATA))
      .Need(req, cnf)
      .Then(GetTuning, ms_timeout, req, cnf);
}

VELK_RESULT VELK_MMRf_EN_SET_TRX_RF_TUNNING_DATA_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EnSetTrxRfTunningData* req,
    MMRfTestCmd_En_Set_Trx_Rf_Tuning_Data_CnfParam* cnf) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_EN_SET_TRX_RF_TUNING_DATA))
      .Require(req && cnf, "req or cnf is null, failed")
      .Then(PutTuning, req)
      .Wait(Effective(ms_timeout))
      .GetParam(Padded(cnf, 0));
}
