// The multi-mode CDMA2000 commands for the modem as a whole, its buses and its radio.
#include <algorithm>
#include <cstring>

#include "ModemVELK/C2kAgent/meid_text.h"
#include "ModemVELK/C2kAgent/multimode_call.h"
#include "ModemVELK/C2kAgent/virtual_channel.h"

using namespace c2k;
using namespace c2k::multimode;

VELK_RESULT VELK_MMC2K_RegisterHandler_r(int handle) {
  return CVELKFunLogSentry(handle, __func__).handle() != nullptr ? VELK_SUCCESS
                                                                 : VELK_INVALID_HANDLE;
}

VELK_RESULT VELK_MMC2K_SetTargetGenType_r(int handle, int type) {
  if (!IsHandleIndex(handle)) return VELK_INVALID_HANDLE;
  CVirtualChannel::Of(handle).target_generation = type;
  return VELK_SUCCESS;
}

VELK_RESULT VELK_MMC2K_GetTargetGenType_r(int handle, int* type) {
  if (!IsHandleIndex(handle)) return VELK_INVALID_HANDLE;
  if (type == nullptr) return VELK_INVALID_ARGUMENTS;
  *type = CVirtualChannel::Of(handle).target_generation;
  return VELK_SUCCESS;
}

VELK_RESULT VELK_MMC2K_SendCommand_r(int handle, unsigned ms_timeout, uint16_t reqId,
                                     const void* req, unsigned reqLength, void* cnf,
                                     unsigned cnfLength) {
  return MultiModeCall(handle, __func__, ms_timeout)
      .Tell("reqId=%d, req(0x%08lX), reqLength=%d, cnf(0x%08lX), cnfLength=%d", reqId,
            AddressOf(req), reqLength, AddressOf(cnf), cnfLength)
      .Need(req != nullptr && cnf != nullptr)
      .Ask(reqId, {req, reqLength}, {cnf, cnfLength});
}

VELK_RESULT VELK_MMC2K_QueryTargetCapability_r(int handle, unsigned ms_timeout,
                                               MMC2K_CAPABILITY* cnf) {
  return MultiModeCall(handle, __func__, ms_timeout)
      .Into(cnf)
      .Then([&] { std::ranges::fill(Room(cnf), '\0'); })
      .Ask(kQueryCapability, U32(), cnf)
      .Show("cnf->", cnf);
}

VELK_RESULT VELK_MMC2K_InitRfDriver_r(int handle, unsigned ms_timeout) {
  return MultiModeCall(handle, __func__, ms_timeout).Tell().Ask(kInitRfDriver, U32());
}

VELK_RESULT VELK_MMC2K_UbinModeSetup_r(int handle, unsigned ms_timeout, uint8_t mode) {
  return MultiModeCall(handle, __func__, ms_timeout)
      .Tell("mode=%d", mode)
      .Ask(mode == 0 ? kUbinModeOff : kUbinModeOn, U32());
}

VELK_RESULT VELK_MMC2K_SetMeid_r(int handle, unsigned ms_timeout, const MMC2K_MEID* req) {
  MultiModeCall call(handle, __func__, ms_timeout);
  if (call.Tell("req(0x%08lX)", AddressOf(req)).Need(req != nullptr).failed()) return call;
  const std::optional<std::uint64_t> meid = ParseIdentity(req->meid);
  return call.Note("req->meid=%.17s", req->meid)
      .Note("req->esn=%.9s", req->esn)
      .Check(meid.has_value(), VELK_INVALID_ARGUMENTS)
      .Ask(kSetMeid, meid.value_or(0));
}

VELK_RESULT VELK_MMC2K_GetMeid_r(int handle, unsigned ms_timeout, MMC2K_MEID* cnf) {
  MultiModeCall call(handle, __func__, ms_timeout);
  Meid told;
  return call.Into(cnf).Ask(kGetMeid, U32(), &told).Then([&] {
    FormatIdentity(told.meid, told.esn, cnf->meid, cnf->esn);
    call.Note("cnf->meid=%s", cnf->meid).Note("cnf->esn=%s", cnf->esn);
  });
}

// --- Buses

VELK_RESULT VELK_MMC2K_SetMIPICodeWord_r(int handle, unsigned ms_timeout,
                                         const MMC2K_MIPI_WRITE_REQ* req) {
  return MultiModeCall(handle, __func__, ms_timeout).Pass(kSetMipi, req);
}

VELK_RESULT VELK_MMC2K_GetMIPICodeWord_r(int handle, unsigned ms_timeout,
                                         const MMC2K_MIPI_READ_REQ* req, uint32_t* mipiData) {
  return MultiModeCall(handle, __func__, ms_timeout)
      .Pass(kGetMipi, req, mipiData)
      .ShowBits("mipiData", mipiData);
}

VELK_RESULT VELK_MMC2K_SetBSI_r(int handle, unsigned ms_timeout, const MMC2K_BSI_WRITE_REQ* req) {
  return MultiModeCall(handle, __func__, ms_timeout).Pass(kSetBsi, req);
}

VELK_RESULT VELK_MMC2K_GetBSI_r(int handle, unsigned ms_timeout, const MMC2K_BSI_READ_REQ* req,
                                uint32_t* bsiData) {
  return MultiModeCall(handle, __func__, ms_timeout)
      .Pass(kGetBsi, req, bsiData)
      .ShowBits("bsiData", bsiData);
}

VELK_RESULT VELK_MMC2K_SetBpiData_r(int handle, unsigned ms_timeout,
                                    const MMC2K_BPI_WRITE_REQ* req) {
  return MultiModeCall(handle, __func__, ms_timeout).Pass(kSetBpi, req);
}

VELK_RESULT VELK_MMC2K_GetBpiData_r(int handle, unsigned ms_timeout, const MMC2K_RF_MODE_REQ* req,
                                    uint32_t* bpiData) {
  return MultiModeCall(handle, __func__, ms_timeout)
      .Pass(kGetBpi, req, bpiData)
      .ShowBits("bpiData", bpiData);
}

// --- The transmitter and the crystal

VELK_RESULT VELK_MMC2K_TxControl_r(int handle, unsigned ms_timeout,
                                   const MMC2K_TX_CONTROL_REQ* req) {
  MultiModeCall call(handle, __func__, ms_timeout);
  if (call.From(req).failed()) return call;
  return call.Ask(kTxControl, TxControl{.rf_mode = req->rfMode,
                                        .action = req->action,
                                        .sig_type = req->sigType,
                                        .band = req->band,
                                        .channel = req->channel,
                                        .frequency = req->frequency,
                                        .extra = req->extra,
                                        .rc = req->chParam.rc,
                                        .ch_type = req->chParam.chType,
                                        .fch_rate = req->chParam.fchRate,
                                        .sch_rate = req->chParam.fchRate,
                                        .tx_preamble = req->chParam.txPreamble});
}

VELK_RESULT VELK_MMC2K_TxAgcConfig_r(int handle, unsigned ms_timeout, const MMC2K_TX_AGC_REQ* req) {
  MultiModeCall call(handle, __func__, ms_timeout);
  if (call.From(req).failed()) return call;
  return call.Ask(kTxAgcConfig, TxAgcConfig{req->rfMode,
                                            req->paType,
                                            req->ctrlMode,
                                            req->ilpcEnable,
                                            req->paTblIndex,
                                            req->paMode,
                                            req->antennaPower,
                                            req->txPower,
                                            req->paGain,
                                            req->couplerLoss,
                                            {req->extra[0], req->extra[1]},
                                            req->vm1,
                                            req->vm2,
                                            req->dc2dcLevel});
}

VELK_RESULT VELK_MMC2K_GetPowerDetectorResult_r(int handle, unsigned ms_timeout, double* power) {
  MultiModeCall call(handle, __func__, ms_timeout);
  PowerDetector detector;
  return call.Into(power).Ask(kPowerDetector, {}, &detector).Then([&] {
    *power = detector.power;
    call.Note("*power=%f", *power);
  });
}

VELK_RESULT VELK_MMC2K_GetTxGainSetting_r(int handle, unsigned ms_timeout,
                                          const MMC2K_RF_MODE_REQ* req, MMC2K_TX_GAIN_CNF* cnf) {
  return MultiModeCall(handle, __func__, ms_timeout).Pass(kGetTxGain, req, cnf);
}

VELK_RESULT VELK_MMC2K_AfcConfig_r(int handle, unsigned ms_timeout,
                                   const MMC2K_AFC_CONFIG_REQ* req) {
  return MultiModeCall(handle, __func__, ms_timeout).Pass(kAfcConfig, req);
}

// --- The receiver

VELK_RESULT VELK_MMC2K_RxControl_r(int handle, unsigned ms_timeout,
                                   const MMC2K_RX_CONTROL_REQ* req) {
  return MultiModeCall(handle, __func__, ms_timeout).Pass(kRxControl, req);
}

VELK_RESULT VELK_MMC2K_RxAgcConfig_r(int handle, unsigned ms_timeout, const MMC2K_RX_AGC_REQ* req) {
  return MultiModeCall(handle, __func__, ms_timeout).Pass(kRxAgcConfig, req);
}

VELK_RESULT VELK_MMC2K_RxAgcConfigV7_r(int handle, unsigned ms_timeout,
                                       const MMC2K_RX_AGC_V7_REQ* req) {
  return MultiModeCall(handle, __func__, ms_timeout).Pass(kRxAgcConfigV7, req);
}

VELK_RESULT VELK_MMC2K_SetRxAntennaMode_r(int handle, unsigned ms_timeout, unsigned mode) {
  return MultiModeCall(handle, __func__, ms_timeout)
      .Tell("mode=%d", mode)
      .Ask(kSetRxAntennaMode, U32(mode));
}

VELK_RESULT VELK_MMC2K_Rssi_r(int handle, unsigned ms_timeout, const MMC2K_WORD_REQ* req,
                              MMC2K_RSSI_CNF* cnf) {
  Rssi rssi;
  return MultiModeCall(handle, __func__, ms_timeout)
      .Into(cnf)
      .Ask(kRssi, req != nullptr ? *req : MMC2K_WORD_REQ{}, &rssi)
      .Then([&] {
        *cnf = {rssi.main, rssi.diversity};
      })
      .Show("cnf->", cnf);
}

VELK_RESULT VELK_MMC2K_GetRxLnaConfig_r(int handle, unsigned ms_timeout,
                                        const MMC2K_RX_LNA_REQ* req, MMC2K_RX_LNA_CNF* cnf) {
  return MultiModeCall(handle, __func__, ms_timeout).Pass(kGetRxLnaConfig, req, cnf);
}

VELK_RESULT VELK_MMC2K_GetRxGainSetting_r(int handle, unsigned ms_timeout,
                                          const MMC2K_RX_GAIN_REQ* req, MMC2K_RX_GAIN_CNF* cnf) {
  return MultiModeCall(handle, __func__, ms_timeout).Pass(kGetRxGain, req, cnf);
}

// --- I/Q dumps

VELK_RESULT VELK_MMC2K_ConfigRxIqDumpV7_r(int handle, unsigned ms_timeout,
                                          const MMC2K_RX_IQ_DUMP_REQ* req, MMC2K_IQ_DUMP_CNF* cnf) {
  return MultiModeCall(handle, __func__, ms_timeout).Pass(kConfigRxIqDump, req, cnf);
}

VELK_RESULT VELK_MMC2K_ConfigTxIqDumpV7_r(int handle, unsigned ms_timeout,
                                          const MMC2K_TX_IQ_DUMP_REQ* req, MMC2K_IQ_DUMP_CNF* cnf) {
  return MultiModeCall(handle, __func__, ms_timeout).Pass(kConfigTxIqDump, req, cnf);
}

VELK_RESULT VELK_MMC2K_ConfigTxkIqDumpV7_r(int handle, unsigned ms_timeout,
                                           const MMC2K_TX_IQ_DUMP_REQ* req,
                                           MMC2K_IQ_DUMP_CNF* cnf) {
  return MultiModeCall(handle, __func__, ms_timeout).Pass(kConfigTxkIqDump, req, cnf);
}

VELK_RESULT VELK_MMC2K_DumpIqDataV7_r(int handle, unsigned ms_timeout, unsigned blockNum,
                                      void* buffer, unsigned bufferSize) {
  MultiModeCall call(handle, __func__, ms_timeout);
  call.Tell("blockNum=%d, buffer(0x%08lX), bufferSize=%d", blockNum, AddressOf(buffer), bufferSize)
      .Need(buffer != nullptr);
  IqBlock block;
  for (std::uint32_t index = 0; index < blockNum && !call.failed(); ++index) {
    call.Note("req->blockIndex=%d", index).Ask(kDumpIqData, index, &block);
    const std::size_t offset = block.offset, size = block.size;
    call.Note("cnf->lastBlockInd=%d", +block.is_last)
        .Note("cnf->blockSize=%zu", size)
        .Note("cnf->blockOffset=%zu", offset)
        .Check(size != 0 && size <= sizeof block.data && offset + size <= bufferSize,
               VELK_BUFFER_SIZE_MISMATCH)
        .Then([&] { std::memcpy(static_cast<char*>(buffer) + offset, block.data, size); });
  }
  return call;
}
