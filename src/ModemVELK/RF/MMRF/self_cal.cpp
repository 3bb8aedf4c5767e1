// The radio's calibration of itself, V1 and V2.
#include <memory>

#include "CommonUtility/bounded.h"
#include "ModemVELK/RF/MMRF/by_path.h"

namespace {

// The caller's result is written only when all of it could be read: its head at the path, the rest
// by read(data, result).
template <class Confirm, class Read>
VELK_RESULT Deliver(Exchange& exchange, const char* path, Confirm* cnf, Read read) {
  const auto whole = std::make_unique<Confirm>();
  return exchange.Then(NeedResult, cnf)
      .Get(path, whole.get())
      .GetData([&](AnswerData& data) { read(data, *whole); })
      .Then([&] { *cnf = *whole; });
}

template <class Confirm>
VELK_RESULT Deliver(Exchange& exchange, const char* path, Confirm* cnf) {
  return Deliver(exchange, path, cnf, [](AnswerData&, Confirm&) {});
}

constexpr auto kTakeDebugInfo = [](AnswerData& data, auto& told) {
  data.Slice(0, Padded(std::span(told.dbg_info), 0));
};

}  // namespace

VELK_RESULT VELK_MMRf_StartSelfCal_r(int handle, uint32_t ms_timeout,
                                     const MMRfTestCmdStartRfSelfKReq* req,
                                     MMRfTestResultStartRfSelfKCnf* cnf) {
  return Deliver(
      Exchange(handle, __func__,
               MmrfCommand(MMRF_TEST_CMD_START_RF_SELF_CAL, "GetStartSelfCalMessageHandler"))
          .Put("param.startRfSelfKparam", req)
          .Wait(Effective(ms_timeout)),
      "param.rfSelfKStatus", cnf);
}

VELK_RESULT VELK_MMRf_GetSelfCalDataLen_r(int handle, uint32_t ms_timeout,
                                          const MMRfTestCmdGetRfSelfKDataLenReq* req,
                                          MMRfTestCmdGetRfSelfKDataLenCnf* cnf) {
  return Deliver(Exchange(handle, __func__,
                          MmrfCommand(MMRF_TEST_CMD_GET_RF_SELF_CAL_RESULT_LEN,
                                      "GetSelfCalDataLenMessageHandler"))
                     .Put("param.getRfSelfKparam", req)
                     .Wait(Effective(ms_timeout)),
                 "param.getRfSelfKResultLen", cnf);
}

VELK_RESULT VELK_MMRf_GetSelfCalData_r(int handle, uint32_t ms_timeout,
                                       const MMRfTestCmdGetRfSelfKReq* req,
                                       MMRfTestCmdGetRfSelfKCnf* cnf) {
  Exchange exchange(
      handle, __func__,
      MmrfCommand(MMRF_TEST_CMD_GET_RF_SELF_CAL_RESULT, "GetSelfCalDataMessageHandler"));
  exchange.Put("param.getRfSelfKparam", req).Wait(Effective(ms_timeout));
  return Deliver(exchange, "param.getRfSelfKResult", cnf, [&](AnswerData& data, auto& told) {
    if (data.size() != told.lid_size) data.Fail(exchange.RefusePeer(told.lid_size));
    data.Slice(0, told.lid_size, told.data);
  });
}

VELK_RESULT VELK_MMRf_SetSelfCalData_r(int handle, uint32_t ms_timeout,
                                       const MMRfTestCmdSetRfSelfKReq* req,
                                       MMRfTestResultSetRfSelfKCnf* cnf) {
  Exchange exchange(
      handle, __func__,
      MmrfCommand(MMRF_TEST_CMD_SET_RF_SELF_CAL_RESULT, "GetSetSelfCalDataMessageHandler"));
  exchange.Put("param.setRfSelfKparam", req)
      .PutData([&](RequestData& data) {
        if (req->lid_size > sizeof req->data) data.Fail(VELK_FAILED);
        data.AppendBytes(req->data, req->lid_size);
      })
      .Wait(Effective(ms_timeout));
  return Deliver(exchange, "param.setRfSelfKResult", cnf);
}

VELK_RESULT VELK_MMRf_GetSelfCalDataString_r(int handle, uint32_t ms_timeout,
                                             const MMRfTestCmdGetRfSelfKStrReq* req,
                                             MMRfTestCmdGetRfSelfKStrCnf* cnf) {
  Exchange exchange(
      handle, __func__,
      MmrfCommand(MMRF_TEST_CMD_GET_RF_SELF_CAL_RESULT_KEY, "GetSelfCalDataStringMessageHandler"));
  exchange.Put("param.getRfSelfKStr", req).Wait(Effective(ms_timeout));
  return Deliver(exchange, "param.getRfSelfKStr", cnf, [](AnswerData& data, auto& told) {
    data.Slice(0, Padded(std::span(told.keys), 0));
  });
}

VELK_RESULT VELK_MMRf_GetSelfCalDebugInfo_r(int handle, uint32_t ms_timeout,
                                            const MMRfTestCmdGetRfSelfKDbgInfo* req,
                                            MMRfTestResultGetRfSelfKDbgInfo* cnf) {
  Exchange exchange(
      handle, __func__,
      MmrfCommand(MMRF_TEST_CMD_GET_RF_SELF_CAL_DBG_INFO, "GetSelfCalDebugInfoMessageHandler"));
  exchange.Put("param.getRfSelfKDbgInfo", req).Wait(Effective(ms_timeout));
  return Deliver(exchange, "param.getRfSelfKDbgInfo", cnf, kTakeDebugInfo);
}

VELK_RESULT VELK_MMRf_StartSelfCal_V2_r(int handle, uint32_t ms_timeout,
                                        const MMRfTestCmdStartRfSelfKReqV2* req,
                                        MMRfTestResultStartRfSelfKCnfV2* cnf) {
  Exchange exchange(
      handle, __func__,
      MmrfCommand(MMRF_TEST_CMD_START_RF_SELF_CAL_V2, "GetStartSelfCalV2MessageHandler"));
  exchange.Put("param.startRfSelfKparamV2", req).Wait(Effective(ms_timeout));
  return Deliver(exchange, "param.rfSelfKStatusV2", cnf, [](AnswerData& data, auto& told) {
    if (told.stage_set_sts == 0 || told.total_item_cnt == 0) return;
    data.Get("MMRfTestResultStartRfSelfKV2_Pdu", &told.items);
  });
}

VELK_RESULT VELK_MMRf_GetSelfCalData_V2_r(int handle, uint32_t ms_timeout,
                                          const MMRfTestCmdGetRfSelfKReqV2* req,
                                          MMRfTestCmdGetRfSelfKCnfV2* cnf) {
  Exchange exchange(
      handle, __func__,
      MmrfCommand(MMRF_TEST_CMD_GET_RF_SELF_CAL_RESULT_V2, "GetSelfCalDataV2MessageHandler"));
  exchange.Put("param.getRfSelfKparamV2", req).Wait(Effective(ms_timeout));
  return Deliver(exchange, "param.getRfSelfKResultV2", cnf, [](AnswerData& data, auto& told) {
    data.Slice(0, data.size(), told.data_buffer);
    if (told.stage_set_sts == 0) return;  // the items that it names may have no data
    // Whoever writes them back some day would clear with zeros what the target knows.
    for (std::size_t i = 0; i < UpTo(told.item_size, told.total_item_cnt).size(); ++i)
      data.Holds(told.mem_offset[i], 1, told.item_size[i]);
  });
}

VELK_RESULT VELK_MMRf_SetSelfCalData_V2_r(int handle, uint32_t ms_timeout,
                                          const MMRfTestCmdSetRfSelfKReqV2* req,
                                          MMRfTestResultSetRfSelfKCnfV2* cnf) {
  Exchange exchange(
      handle, __func__,
      MmrfCommand(MMRF_TEST_CMD_SET_RF_SELF_CAL_RESULT_V2, "GetSetSelfCalDataV2MessageHandler"));
  exchange.Put("param.setRfSelfKparamV2", req)
      .PutData([&](RequestData& data) {
        const std::size_t size = data.SizeOf("MMRfTestCmdSetRfSelfKV2_Pdu");
        if (size > sizeof req->data_buffer) data.Fail(VELK_INTERNAL_DB_ERROR);
        data.AppendBytes(req->data_buffer, size);
      })
      .Wait(Effective(ms_timeout));
  return Deliver(exchange, "param.setRfSelfKResultV2", cnf);
}

VELK_RESULT VELK_MMRf_GetSelfCalDataString_V2_r(int handle, uint32_t ms_timeout,
                                                const MMRfTestCmdGetRfSelfKStrReqV2* req,
                                                MMRfTestCmdGetRfSelfKStrCnfV2* cnf) {
  Exchange exchange(handle, __func__,
                    MmrfCommand(MMRF_TEST_CMD_GET_RF_SELF_CAL_RESULT_KEY_V2,
                                "GetSelfCalDataStringV2MessageHandler"));
  exchange.Put("param.getRfSelfKStrV2", req).Wait(Effective(ms_timeout));
  return Deliver(exchange, "param.getRfSelfKStrV2", cnf, [](AnswerData& data, auto& told) {
    if (told.stage_set_sts == 0) data.PadTo(told.total_item_cnt * sizeof told.keys[0]);
    data.Slice(0, told.total_item_cnt, told.keys);
  });
}

VELK_RESULT VELK_MMRf_GetSelfCalDebugInfo_V2_r(int handle, uint32_t ms_timeout,
                                               const MMRfTestCmdGetRfSelfKDbgInfoReqV2* req,
                                               MMRfTestResultGetRfSelfKDbgInfoCnfV2* cnf) {
  Exchange exchange(handle, __func__,
                    MmrfCommand(MMRF_TEST_CMD_GET_RF_SELF_CAL_DBG_INFO_V2,
                                "GetSelfCalDebugInfoV2MessageHandler"));
  exchange.Put("param.getRfSelfKDbgInfoV2", req).Wait(Effective(ms_timeout));
  return Deliver(exchange, "param.getRfSelfKDbgInfoV2", cnf, kTakeDebugInfo);
}
