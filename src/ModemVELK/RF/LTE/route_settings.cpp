// The calibration data of the LTE radio's routes. Each of their three kinds is a block of the data
// after the message, which tells its count and offset.
#include <array>
#include <string>
#include <type_traits>

#include "ModemVELK/RF/LTE/erf.h"
#include "messages/modem/rf_lte.h"

namespace {

using Blocks = std::array<modem::ERfTestParamDynamicEntryElm, 3>;
// The order is fixed by the indexes in ForEachKind: 0, 1 and 2 must mean the same block here,
// there and in the Blocks that ReadSettingV3 builds. The names serve as parts of message paths as
// well as in traces.
constexpr const char* kBlockNames[] = {"rx_type1_data", "rx_type2_data", "tx_type1_data"};

// Calls visit(block's index, count, list of routes, entries) for each kind.
template <class Setting, class Visit>
void ForEachKind(Setting& s, Visit visit) {
  // Comparing with const added to Setting lets one test serve both the writable settings of
  // TakeBlocks and the const ones of PutBlocks. The choice must be made at compile time, as each
  // structure lacks the other's member names.
  if constexpr (std::is_same_v<const Setting, const ERfTestCmdRxTxSetting>) {
    visit(0, s.rx_type1_route_num, s.rx_type1_route_index, s.rx_type1);
    visit(1, s.rx_type2_route_num, s.rx_type2_route_index, s.rx_type2);
    visit(2, s.tx_type1_route_num, s.tx_type1_route_index, s.tx_type1);
  } else {
    // The V3 structure calls the same three things num, key and data. Visitors see them in the
    // same order as above, so they need not know the generation.
    visit(0, s.rx_type1_num, s.rx_type1_key, s.rx_type1_data);
    visit(1, s.rx_type2_num, s.rx_type2_key, s.rx_type2_data);
    visit(2, s.tx_type1_num, s.tx_type1_key, s.tx_type1_data);
  }
}

// The parent must end with a dot and the member begin with one: "param.getTxRxSettingResult.",
// block 1 and ".count" give "param.getTxRxSettingResult.rx_type2_data.count".
std::string PathOf(const char* parent, std::size_t block, const char* member) {
  return std::string(parent) + kBlockNames[block] + member;
}

// Fills a setting in two passes: first the entries are copied out of the data after the message,
// then the counts and route lists are derived from them. Both generations use it once they have
// collected their counts and offsets.
template <class Setting>
VELK_RESULT TakeBlocks(Exchange& exchange, const Blocks& blocks, Setting* setting) {
  exchange.GetData([&](AnswerData& data) {
    ForEachKind(*setting, [&](int i, auto&, auto&, auto& entries) {
      // The count comes from the target, so it is held against the capacity of the caller's array.
      // With room for 10 entries, 10 is accepted and 11 fails.
      if (blocks[i].count > std::size(entries)) {
        exchange.trace().Error().Print("%s(): %s.count exceeds maximum value (%zu) !",
                                       exchange.function(), kBlockNames[i], std::size(entries));
        data.Fail(VELK_FAILED);
      }
      data.Slice(blocks[i].offset, blocks[i].count, entries);
    });
  });
  // A separate step, since the route lists are taken from entries that the first pass must already
  // have copied.
  return exchange.Then([&] {
    ForEachKind(*setting, [&](int i, auto& count, auto& routes, const auto& entries) {
      count = blocks[i].count;
      // Entries with route_index 7 and 9 and a count of 2 give routes 7, 9. Places beyond the
      // count keep what they held, and an empty block writes no route.
      for (int k = 0; k < count; ++k) routes[k] = entries[k].route_index;
    });
  });
}

// Checks the return code and then a get_status of 1 before it asks for the places of the blocks.
// This generation reads each count and offset by its path, where V3 takes them in one structure.
VELK_RESULT GetRxTxSettingV2ConfirmMessageHandler(Exchange& exchange,
                                                  ERfTestCmdRxTxSetting* result) {
  constexpr char kResult[] = "param.getTxRxSettingResult.";
  Blocks blocks;
  exchange.Then(VELK_ERFCMD_CNF::ReturnCodeConfirmMessageHandler)
      .Expect("param.getTxRxSettingResult.get_status", 1);
  for (std::size_t i = 0; i < blocks.size(); ++i) {
    exchange.Get(PathOf(kResult, i, ".count"), &blocks[i].count)
        .Get(PathOf(kResult, i, ".offset"), &blocks[i].offset);
  }
  // Has to follow the loop, because blocks is handed over with the values that the loop has just
  // stored.
  return exchange.Then(TakeBlocks<ERfTestCmdRxTxSetting>, blocks, result);
}

// Whatever goes wrong, be it the parameter, the status or the blocks, the caller gets
// VELK_COMMUNICATION_ERROR, so a specific code set in TakeBlocks does not get through.
VELK_RESULT ReadSettingV3(Exchange& exchange, ERfTestCmdRxTxSettingV3* setting) {
  modem::ERfTestResultGetRxTxSettingCnfParam_T told;
  // The order of the tests matters: told is not initialised, and its status may be looked at only
  // after GetParam has succeeded.
  if (exchange.GetParam(&told) != VELK_SUCCESS || told.get_status != 1)
    return VELK_COMMUNICATION_ERROR;
  // The places must be listed in the order of kBlockNames, or entries of one kind would land in
  // the array of another.
  const Blocks blocks{told.rx_type1_data, told.rx_type2_data, told.tx_type1_data};
  return TakeBlocks(exchange, blocks, setting) == VELK_SUCCESS ? VELK_SUCCESS
                                                               : VELK_COMMUNICATION_ERROR;
}

// Builds the request back to front: the entries go into the data first, because their offsets,
// which the message must tell, are known only after that.
template <class Setting>
VELK_RESULT PutBlocks(Exchange& exchange, bool update_to_nvram, const Setting* setting) {
  constexpr char kParam[] = "param.setRxTxSettingParam.";
  Blocks blocks;
  // AppendBytes returns the offset of what it appended, which is kept beside the count until the
  // message is filled in below.
  exchange.PutData([&](RequestData& data) {
    ForEachKind(*setting, [&](int i, std::uint16_t count, const auto&, const auto& entries) {
      blocks[i] = {count, data.AppendBytes(entries, count)};
    });
  });
  // A failure here leaves with its own code, and before the counts and offsets are used, since
  // they may not have been set.
  if (exchange != VELK_SUCCESS) return exchange;
  // Targets of the second generation get no place for this block when it is empty.
  if (std::is_same_v<Setting, ERfTestCmdRxTxSetting> && blocks[1].count == 0) blocks[1].offset = 0;

  exchange.Put("param.setRxTxSettingParam.update_to_nvram", update_to_nvram);
  for (std::size_t i = 0; i < blocks.size(); ++i) {
    exchange.Put(PathOf(kParam, i, ".count"), blocks[i].count)
        .Put(PathOf(kParam, i, ".offset"), blocks[i].offset);
  }
  // Failures while filling in the message are given this code, unlike a failure to append the
  // data, which has already returned.
  return exchange.FailAs(VELK_COMMUNICATION_ERROR);
}

// Success needs both a good return code and a set_status of 1. Those two are stored in the result
// before they are judged, so the caller can tell which one was missing; the whole result is read
// only afterwards.
template <class Result>
VELK_RESULT ReadSetResult(Exchange& exchange, const std::string& path, Result* result) {
  result->accepted = VELK_ERFCMD_CNF::ReturnCodeConfirmMessageHandler(exchange) == VELK_SUCCESS;
  // Update comes first in the condition so that set_status is asked for even when the command was
  // not accepted.
  if (exchange.Update(path + ".set_status", &result->set_status) != VELK_SUCCESS ||
      result->accepted != 1 || result->set_status != 1) {
    return VELK_FAILED;
  }
  return exchange.Update(path, result);
}

}  // namespace

// The handler reads both the message and the data after it, so it must come after Wait.
VELK_RESULT VELK_ERf_GetRxTxSetting_r(int handle, const ERfTestCmdGetRxTxSettingReqParam_T* req,
                                      uint32_t ms_timeout, ERfTestCmdRxTxSetting* result) {
  return Exchange(handle, __func__, ErfStrictCommand(ERF_TEST_CMD_GET_RX_TX_SETTING_V2))
      .Need(req, result)
      .Then([=](Exchange& exchange) {
        // The inner result is replaced because this call reports a request that can't be put as a
        // communication error, whatever the cause.
        const VELK_RESULT put = exchange.Put("param.getRxTxSettingParam", req);
        return put == VELK_SUCCESS ? VELK_SUCCESS : VELK_COMMUNICATION_ERROR;
      })
      .Wait(Effective(ms_timeout))
      .Then(GetRxTxSettingV2ConfirmMessageHandler, result);
}

// The request's path says RxTx but the result's says TxRx. Both are the names as the code uses
// them, so they must not be made alike.
VELK_RESULT VELK_ERf_SetRxTxSetting_r(int handle, bool update_to_nvram,
                                      const ERfTestCmdRxTxSetting* setting, uint32_t ms_timeout,
                                      ERfTestResultSetRxTxSettingCnfParam_T* result) {
  return Exchange(handle, __func__,
                  ErfStrictCommand(ERF_TEST_CMD_SET_RX_TX_SETTING_V2,
                                   "VELK_ERFCMD_CNF::SetRxTxSettingV2ConfirmMessageHandler"))
      .Need(setting, result)
      .Then(PutBlocks<ERfTestCmdRxTxSetting>, update_to_nvram, setting)
      .Wait(Effective(ms_timeout))
      .Then(ReadSetResult<ERfTestResultSetRxTxSettingCnfParam_T>, "param.setTxRxSettingResult",
            result);
}

// Gives ms_timeout unchanged to WaitOrCommunicationError, where the other calls for these settings
// pass it through Effective for Wait.
VELK_RESULT VELK_ERf_GetRxTxSettingV3_r(int handle, const ERfTestCmdGetRxTxSettingV3ReqParam_T* req,
                                        uint32_t ms_timeout, ERfTestCmdRxTxSettingV3* setting) {
  return Exchange(handle, __func__, VELK_ERF_TRANSACTION(ERF_TEST_CMD_GET_RX_TX_SETTING_V3))
      .Need(setting)
      .PutParam(req)
      .Then(WaitOrCommunicationError, ms_timeout)
      .Then(ReadSettingV3, setting);
}

VELK_RESULT VELK_ERf_SetRxTxSettingV3_r(int handle, bool update_to_nvram,
                                        const ERfTestCmdRxTxSettingV3* setting, uint32_t ms_timeout,
                                        ERfTestResultSetRxTxSettingV3CnfParam_T* result) {
  Message message = ErfStrictCommand(ERF_TEST_CMD_SET_RX_TX_SETTING_V3,
                                     "VELK_ERFCMD_CNF::SetRxTxSettingV3ConfirmMessageHandler");
  // Must be set before the message is handed to the Exchange. The V2 call keeps the value that
  // ErfStrictCommand gives, so the two generations may report a different code here.
  message.peer_too_long = VELK_INVALID_ARGUMENTS;
  return Exchange(handle, __func__, message)
      .Need(setting, result)
      .Then(PutBlocks<ERfTestCmdRxTxSettingV3>, update_to_nvram, setting)
      .Wait(Effective(ms_timeout))
      .Then(ReadSetResult<ERfTestResultSetRxTxSettingV3CnfParam_T>, "param.setTxRxSettingV3Result",
            result);
}
