// What a factory asks and tells a target around its calibration, from V7 on.
#include <array>
#include <vector>

#include "ModemVELK/RF/MMRF/list_delivery.h"
#include "ModemVELK/RF/MMRF/transaction.h"
#include "messages/modem/rf_mmrf_lists.h"

namespace {

constexpr const char* kCddcRadios[] = {"GSM", "WCDMA", "LTE", "Multi-Rat", "TDSCDMA", "C2K", "NR"};
constexpr const char* kCddcModules[] = {"TADC",         "AFC/Co-TMS", "Rx",  "Tx",
                                        "FR1 Self-cal", "ET",         "DPD", "FR2 Self-cal"};

using MMRfTestCmd_QueryCddcInfo_DYN =
    std::array<std::vector<MMTST_CddcEntry_T>, std::size(kCddcRadios)>;

// The lists stay empty when it fails.
VELK_RESULT VELK_MMRf_QueryCddcInfo_r(Exchange& exchange, std::uint32_t ms_timeout,
                                      const MMRfTestCmd_QueryCddcInfo_ReqParam* req,
                                      MMRfTestCmd_QueryCddcInfo_DYN* missing) {
  modem::MMRfTestCmd_QueryCddcInfo_CnfParam told;
  MMRfTestCmd_QueryCddcInfo_DYN lists;
  exchange.PutParam(req).Wait(Effective(ms_timeout)).GetParam(&told).GetData([&](AnswerData& data) {
    for (std::size_t i = 0; i < lists.size(); ++i) {
      lists[i] =
          ListAt<MMTST_CddcEntry_T>(data, told.status[i].mem_offset, told.status[i].entry_count);
    }
  });
  if (exchange != VELK_SUCCESS) return exchange;
  for (std::size_t i = 0; i < lists.size(); ++i) {
    for (const MMTST_CddcEntry_T& entry : lists[i]) {
      exchange.trace().Info().Print(
          "[Missing cal data] Rat: %s, Module: %s, Lid: %d, Rid: %d", kCddcRadios[i],
          entry.module < std::size(kCddcModules) ? kCddcModules[entry.module] : "Unknown",
          entry.lid, entry.rid);
    }
  }
  missing->swap(lists);
  return VELK_SUCCESS;
}

// The count and the word behind it are the parameter in both directions.
constexpr std::size_t kIdsHead = offsetof(MMTST_RF_HWID_SWID_V9_Cnf, hwid_data);

VELK_RESULT ReadIds(Exchange& exchange, MMTST_RF_HWID_SWID_V9_Cnf* ids) {
  if (exchange.GetParam(Padded(Room(ids, kIdsHead), sizeof ids->HWID_cnt))) return exchange;
  if (ids->HWID_cnt > MMTST_MAX_HWID_SWID_CNT) {
    exchange.trace().Error().Print(
        "%s() extract result fail: cnf->HWID_cnt(%d), MMTST_MAX_HWID_SWID_CNT(%d)",
        exchange.function(), ids->HWID_cnt, MMTST_MAX_HWID_SWID_CNT);
    return VELK_FAILED;
  }
  return GetCounted(exchange, ids->hwid_data, ids->HWID_cnt);
}

VELK_RESULT PutIds(Exchange& exchange, const MMTST_RF_HWID_SWID_V9_Cnf* ids) {
  if (ExceedsPeerBuffer(exchange, ids->HWID_cnt * sizeof ids->hwid_data[0]))
    return VELK_INTERNAL_DB_ERROR;
  return PutCounted(exchange.PutParam(Buffer(ids, kIdsHead)), ids->hwid_data, ids->HWID_cnt);
}

}  // namespace

VELK_RESULT VELK_MMRf_QueryCddcInfo_DQ_cnt_r(int handle, uint32_t ms_timeout,
                                             const MMRfTestCmd_QueryCddcInfo_ReqParam* req,
                                             MMRfTestCmd_QueryCddcInfo_Cnt_T* cnt) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_QUERY_CDDC_INFO))
      .Need(req, cnt)
      .Then([&](Exchange& exchange) {
        MMRfTestCmd_QueryCddcInfo_DYN got;
        const VELK_RESULT result = VELK_MMRf_QueryCddcInfo_r(exchange, ms_timeout, req, &got);
        const auto count = [&](int radio) { return std::uint32_t(got[radio].size()); };
        *cnt = {count(0), count(1), count(2), count(3), count(4), count(5), count(6)};
        return result;
      });
}

VELK_RESULT VELK_MMRf_QueryCddcInfo_DQ_data_r(int handle, uint32_t ms_timeout,
                                              const MMRfTestCmd_QueryCddcInfo_DynSize_T* req,
                                              MMRfTestCmd_QueryCddcInfo_DataPtr_T* data) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_QUERY_CDDC_INFO))
      .Need(req, data)
      .Then([&](Exchange& exchange) {
        MMRfTestCmd_QueryCddcInfo_DYN got;
        if (const VELK_RESULT result =
                VELK_MMRf_QueryCddcInfo_r(exchange, ms_timeout, &req->req, &got))
          return result;
        const Delivery lists[] = {
            {got[0], data->gsm, "gsm_entry_cnt", req->cnt.gsm_entry_cnt},
            {got[1], data->wcdma, "wcdma_entry_cnt", req->cnt.wcdma_entry_cnt},
            {got[2], data->lte, "lte_entry_cnt", req->cnt.lte_entry_cnt},
            {got[3], data->multi_rat, "multi_rat_entry_cnt", req->cnt.multi_rat_entry_cnt},
            {got[4], data->tdscdma, "tdscdma_entry_cnt", req->cnt.tdscdma_entry_cnt},
            {got[5], data->c2k, "c2k_entry_cnt", req->cnt.c2k_entry_cnt},
            {got[6], data->nr, "nr_entry_cnt", req->cnt.nr_entry_cnt},
        };
        if (const VELK_RESULT result = CompareCounts(exchange.trace(), lists)) return result;
        return DeliverAll(lists);
      });
}

VELK_RESULT VELK_MMRf_CheckMipiComponentInfo_r(int handle, uint32_t ms_timeout,
                                               MMRfTestCmd_GetMipiHwCheckInfo* cnf) {
  return AskRaw({handle, __func__}, ms_timeout, MMRF_TEST_CMD_GET_MIPI_HW_CHECK_INFO, {},
                Padded(cnf));
}

VELK_RESULT VELK_MMRf_DEFECT_ETM_DETECTION_r(int handle, uint32_t ms_timeout,
                                             MMRfTestCmd_Defect_Etm_Detection_CnfParam* cnf) {
  return AskRaw({handle, __func__}, ms_timeout, MMRF_TEST_CMD_DEFECT_ETM_DETECTION, {},
                Padded(cnf));
}

VELK_RESULT VELK_MMRf_QueryCoTmsDegree_r(int handle, uint32_t ms_timeout,
                                         const MMRfTestCmd_QueryCotmsDegreeC_ReqParam* req,
                                         MMRfTestCmd_QueryCotmsDegreeC_CnfParam* cnf) {
  return AskRaw({handle, __func__}, ms_timeout, MMRF_TEST_CMD_QUERY_COTMS_DEGREE_C, {req}, cnf);
}

VELK_RESULT VELK_MMRf_DAT_Force_r(int handle, uint32_t ms_timeout,
                                  const MMRfTestCmd_DAT_Force_ReqParam* req) {
  return VELK_MMRf_SendCommandInternal({handle, __func__}, ms_timeout, MMRF_TEST_CMD_DAT_FORCE,
                                       req);
}

VELK_RESULT VELK_MMRf_Set_Environment_r(int handle, uint32_t ms_timeout,
                                        const MMRfTestCmd_Fr2SetPhoneEnv_ReqParam* req) {
  return VELK_MMRf_SendCommandInternal({handle, __func__}, ms_timeout,
                                       MMRF_TEST_CMD_FR2_SET_PHONE_ENV, req);
}

VELK_RESULT VELK_MMRf_EN_SetEMIDataReference_r(int handle, uint32_t ms_timeout,
                                               const MMRfTestCmd_EnSetEmiDataRef_ReqParam* req) {
  return VELK_MMRf_SendCommandInternal({handle, __func__}, ms_timeout,
                                       MMRF_TEST_CMD_EN_SET_EMI_DATA_REF, req);
}

VELK_RESULT VELK_MMRf_NotifyFactoryEvent_r(int handle, uint32_t ms_timeout,
                                           const MMRfTestCmd_NotifyFactoryEvent_ReqParam* req) {
  return VELK_MMRf_SendCommandInternal({handle, __func__}, ms_timeout,
                                       MMRF_TEST_CMD_NOTIFY_FACTORY_EVENT, req);
}

VELK_RESULT VELK_GetTargetHwidSwid_r(int handle, uint32_t ms_timeout,
                                     const MMRfTestCmd_EnGetSWIDHWID_V9_ReqParam* req,
                                     MMTST_RF_HWID_SWID_V9_Cnf* cnf) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_EN_GET_HWID_SWID_V9))
      .Require(req != nullptr, "req == NULL!")
      .Require(cnf != nullptr, "cnf == NULL!")
      .PutParam(req)
      .Wait(Effective(ms_timeout))
      .Then(ReadIds, cnf);
}

VELK_RESULT VELK_SetNvramHwidSwid_r(int handle, uint32_t ms_timeout,
                                    const MMTST_RF_HWID_SWID_V9_Cnf* ids) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_EN_SET_HWID_SWID_V9))
      .Need(ids)
      .Then(PutIds, ids)
      .Wait(Effective(ms_timeout));
}
