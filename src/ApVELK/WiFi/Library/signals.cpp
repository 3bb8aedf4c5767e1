// Transmission and reception through the test library, singly and in list mode.
#include <cstring>

#include "ApVELK/WiFi/Library/tvq_call.h"

namespace {

template <class Number>
Number NumberAt(const void* record, std::size_t offset) {
  Number number;
  std::memcpy(&number, static_cast<const char*>(record) + offset, sizeof number);
  return number;
}

void TraceRuSegment(const TvqCall& call, int segment, const uint8_t* settings,
                    const uint32_t* length) {
  if (length == nullptr || !call.is_traced()) return;
  call.REDEDE_ComposeDumpBuf_TVQ(settings, *length,
                                 segment == 0 ? "pRUSettingsSeg0" : "pRUSettingsSeg1");
  call.Note("TVQ_SetRUSettings(): plenSeg%d=%d", segment, *length);
}

// The rest of the record is known to the library alone.
void TraceRxInfo(const TvqCall& call, uint32_t mask, uint32_t band, const void* info) {
  if (!call.is_traced()) return;
  call.Note(
      "TVQ_GetAXRXInfoAll():InTypeMask=%d InBand=%d AXRxInfo->AccInfo.DLL_RXOK=%d "
      "AXRxInfo->AccInfo.DLL_AllFCSErr=%d AXRxInfo->AccInfo.DLL_PER=%f AXRxInfo.AntInfo[0].rssi=%d "
      "AXRxInfo.AntInfo[1].rssi=%d ",
      mask, band, NumberAt<int32_t>(info, 448), NumberAt<int32_t>(info, 444),
      NumberAt<float>(info, 460), NumberAt<int32_t>(info, 60), NumberAt<int32_t>(info, 84));
}

void TraceSegments(const TvqCall& call, uint32_t segments, uint32_t parameters,
                   const uint8_t* table) {
  if (table == nullptr || !call.is_traced()) return;
  for (std::size_t i = 0; i < std::size_t{segments} * parameters; ++i) {
    call.Note("pSeg %zu = %d", i % parameters, NumberAt<int32_t>(table, i * sizeof(int32_t)));
  }
}

}  // namespace

// --- Transmission

VELK_RESULT SP_VELK_WiFi_TVQ_SetTxPowerExt_r(int handle, unsigned ms_timeout, uint32_t TxPower,
                                             uint32_t BAND, uint32_t Channel, uint32_t ChannelBand,
                                             uint32_t WFSelect) {
  TvqCall call(handle, __func__, ms_timeout);
  call.Note("TVQ_SetTxPowerExt(): TxPower=%d BAND=%d Channel=%d ChannelBand=%d  WFSelect=%d",
            TxPower, BAND, Channel, ChannelBand, WFSelect);
  return call.Run("TVQ_SetTxPowerExt", &WFMSTRoot::SetTxPowerExt, TxPower, BAND, Channel,
                  ChannelBand, WFSelect);
}

VELK_RESULT SP_VELK_WiFi_TVQ_DBDCSetTXContent_r(int handle, unsigned ms_timeout, uint32_t Band,
                                                uint32_t FC, uint32_t Dur, uint32_t SeqID,
                                                uint32_t RepeatRandomNormal, uint32_t TxLength,
                                                uint32_t PayloadLength, uint8_t* pSourceAddr,
                                                uint8_t* pDestAddr, uint8_t* pBSSID,
                                                uint8_t* pPayloadContent, uint32_t pReserved0,
                                                uint32_t pReserved1, uint32_t pReserved2) {
  TvqCall call(handle, __func__, ms_timeout);
  constexpr std::size_t kAddress = 6;
  call.Note(
      "TVQ_DBDCSetTXContent(): Band=%d FC=%d Dur=%d SeqID=%d RepeatRandomNormal=%d TxLength=%d "
      "PayloadLngth=%d",
      Band, FC, Dur, SeqID, RepeatRandomNormal, TxLength, PayloadLength);
  call.REDEDE_ComposeDumpBuf_TVQ(pSourceAddr, kAddress, "pSourceAddr");
  call.REDEDE_ComposeDumpBuf_TVQ(pDestAddr, kAddress, "pDestAddr");
  call.REDEDE_ComposeDumpBuf_TVQ(pBSSID, kAddress, "pBSSID");
  call.REDEDE_ComposeDumpBuf_TVQ(pPayloadContent, PayloadLength, "pPayloadContent");
  call.Note("TVQ_DBDCSetTXContent(): pReserved0=%d pReserved1=%d pReserved2=%d", pReserved0,
            pReserved1, pReserved2);
  return call.Run("TVQ_DBDCSetTXContent", &WFMSTRoot::DBDCSetTXContent, Band, FC, Dur, SeqID,
                  RepeatRandomNormal, TxLength, PayloadLength, pSourceAddr, pDestAddr, pBSSID,
                  pPayloadContent, pReserved0, pReserved1, pReserved2);
}

VELK_RESULT SP_VELK_WiFi_TVQ_SetRUSettings_r(int handle, unsigned ms_timeout, uint32_t BandIdx,
                                             uint32_t Seg0Count, uint32_t Seg1Count,
                                             uint8_t* pRUSettingsSeg0, uint32_t* plenSeg0,
                                             uint8_t* pRUSettingsSeg1, uint32_t* plenSeg1) {
  TvqCall call(handle, __func__, ms_timeout);
  call.Note("TVQ_SetRUSettings(): BandIdx=%d Seg0Count=%d Seg1Count=%d", BandIdx, Seg0Count,
            Seg1Count);
  TraceRuSegment(call, 0, pRUSettingsSeg0, plenSeg0);
  TraceRuSegment(call, 1, pRUSettingsSeg1, plenSeg1);
  return call.Run("TVQ_SetRUSettings", &WFMSTRoot::SetRUSettings, BandIdx, Seg0Count, Seg1Count,
                  pRUSettingsSeg0, plenSeg0, pRUSettingsSeg1, plenSeg1);
}

VELK_RESULT SP_VELK_WIFI_TVQ_SetRUSettingsV2_Alias_r(
    int handle, unsigned ms_timeout, uint32_t BandIdx, uint32_t value0, uint32_t value1,
    uint32_t value2, uint32_t value3, uint8_t* bytes0, uint32_t* word0, uint8_t* bytes1,
    uint32_t* word1, uint8_t* bytes2, uint32_t* word2, uint8_t* bytes3, uint32_t* word3) {
  TvqCall call(handle, __func__, ms_timeout);
  call.Note("TVQ_SetRUSettingsV2(): BandIdx=%d", BandIdx);
  return call.Run("TVQ_SetRUSettingsV2_Alias", &WFMSTRoot::SetRUSettingsV2_Alias, BandIdx, value0,
                  value1, value2, value3, bytes0, word0, bytes1, word1, bytes2, word2, bytes3,
                  word3);
}

VELK_RESULT SP_VELK_WIFI_TVQ_SetMaxPacExt_r(int handle, unsigned ms_timeout, uint32_t ulPacExt,
                                            uint32_t BandIdx, uint32_t value0, uint32_t value1) {
  TvqCall call(handle, __func__, ms_timeout);
  call.Note("TVQ_SetMaxPacExt(): BandIdx=%d", BandIdx);
  call.Note("TVQ_SetMaxPacExt(): ulPacExt=%d", ulPacExt);
  return call.Run("TVQ_SetMaxPacExt", &WFMSTRoot::SetMaxPacExt, ulPacExt, BandIdx, value0, value1);
}

VELK_RESULT SP_VELK_WiFi_TVQ_DBDCStartTX_r(int handle, unsigned ms_timeout, uint32_t Band,
                                           uint32_t PacketCount, uint32_t Preamble, uint32_t Rate,
                                           uint32_t Power, uint32_t STBC, uint32_t LDPC,
                                           uint32_t iBF, uint32_t eBF, uint32_t WlanIdx,
                                           uint32_t AIFS, uint32_t isShortGI, uint32_t TXPath,
                                           uint32_t Nss, uint32_t* out0, uint32_t* out1,
                                           uint32_t* out2) {
  TvqCall call(handle, __func__, ms_timeout);
  call.Note(
      "TVQ_DBDCStartTX(): Band=%d PcaketCount=%d Preamble=%d Rate=%d Power=%d STBC=%d LDPC=%d "
      "iBF=%d",
      Band, PacketCount, Preamble, Rate, Power, STBC, LDPC, iBF);
  call.Note("TVQ_DBDCStartTX(): eBF=%d WlanIdx=%d AIFS=%d isShortGI=%d TXPath=%d Nss=%d", eBF,
            WlanIdx, AIFS, isShortGI, TXPath, Nss);
  return call.Run("TVQ_DBDCStartTX", &WFMSTRoot::DBDCStartTX, Band, PacketCount, Preamble, Rate,
                  Power, STBC, LDPC, iBF, eBF, WlanIdx, AIFS, isShortGI, TXPath, Nss, out0, out1,
                  out2);
}

VELK_RESULT SP_VELK_WiFi_TVQ_DBDCStopTX_r(int handle, unsigned ms_timeout, uint32_t Band,
                                          uint32_t* pReserved0, uint32_t* pReserved1,
                                          uint32_t* pReserved2) {
  TvqCall call(handle, __func__, ms_timeout);
  call.Note("TVQ_DBDCStopTX():Band=%d", Band);
  const VELK_RESULT result =
      call.Run("TVQ_DBDCStopTX", &WFMSTRoot::DBDCStopTX, Band, pReserved0, pReserved1, pReserved2);
  if (call.has_run() && pReserved0 && pReserved1 && pReserved2) {
    call.Note("TVQ_DBDCStopTX() OUT: pReserved0=%d pReserved1=%d pReserved2=%d", *pReserved0,
              *pReserved1, *pReserved2);
  }
  return result;
}

VELK_RESULT SP_VELK_WiFi_TVQ_DBDCContinuousTX_r(int handle, unsigned ms_timeout, uint32_t Band,
                                                uint32_t Control, uint32_t AntIndex,
                                                uint32_t Modulation, uint32_t BW, uint32_t PriCH,
                                                uint32_t Central, uint32_t Rate, uint32_t FdMode,
                                                uint32_t* out0, uint32_t* out1) {
  TvqCall call(handle, __func__, ms_timeout);
  call.Note(
      "TVQ_DBDCContinuousTX():Band=%d Control=%d  AntIndex=%d  Modulation=%d  BW=%d  PriCH=%d  "
      "Central=%d Rate=%d FdMode=%d ",
      Band, Control, AntIndex, Modulation, BW, PriCH, Central, Rate, FdMode);
  return call.Run("TVQ_DBDCContinuousTX", &WFMSTRoot::DBDCContinuousTX, Band, Control, AntIndex,
                  Modulation, BW, PriCH, Central, Rate, FdMode, out0, out1);
}

VELK_RESULT SP_VELK_WiFi_TVQ_DBDCTXTone_r(int handle, unsigned ms_timeout, uint32_t DBDCIdx,
                                          uint32_t Band, uint32_t Control, uint32_t AntIndex,
                                          uint32_t ToneType, uint32_t ToneFreq, uint32_t DcOffsetI,
                                          uint32_t DcOffsetQ, uint32_t Power1db,
                                          uint32_t Power0_25Db, uint32_t* out0, uint32_t* out1) {
  TvqCall call(handle, __func__, ms_timeout);
  call.Note(
      "TVQ_DBDCTXTone():DBDCIdx=%d Band=%d Control=%d AntIndex=%d ToneType=%d ToneFreq=%d "
      "DcOffsetI=%d DcOffsetQ=%d Power1db=%d Power0_25Db=%d",
      DBDCIdx, Band, Control, AntIndex, ToneType, ToneFreq, DcOffsetI, DcOffsetQ, Power1db,
      Power0_25Db);
  return call.Run("TVQ_DBDCTXTone", &WFMSTRoot::DBDCTXTone, DBDCIdx, Band, Control, AntIndex,
                  ToneType, ToneFreq, DcOffsetI, DcOffsetQ, Power1db, Power0_25Db, out0, out1);
}

VELK_RESULT SP_VELK_WiFi_TVQ_GetAFactor_r(int handle, unsigned ms_timeout, uint32_t* FactorValue,
                                          uint32_t* LDPCExtraSym, uint32_t* PEDisamp,
                                          uint32_t* TXPEValue, uint32_t* LSIG) {
  TvqCall call(handle, __func__, ms_timeout);
  const VELK_RESULT result = call.Run("TVQ_GetAFactor", &WFMSTRoot::GetAFactor, FactorValue,
                                      LDPCExtraSym, PEDisamp, TXPEValue, LSIG);
  if (call.has_run() && FactorValue && LDPCExtraSym && PEDisamp && TXPEValue && LSIG) {
    call.Note(
        "TVQ_GetAFactor() OUT: FactorValue=%d LDPCExtraSym=%d PEDisamp=%d TXPEValue=%d LSIG=%d",
        *FactorValue, *LDPCExtraSym, *PEDisamp, *TXPEValue, *LSIG);
  }
  return result;
}

VELK_RESULT SP_VELK_WiFi_TVQ_GetTxInfo_r(int handle, unsigned ms_timeout, uint32_t Action,
                                         uint32_t InInfo, uint32_t* pOutInfo) {
  TvqCall call(handle, __func__, ms_timeout);
  call.Note("TVQ_GetTxInfo():Action=%d InInfo=%d", Action, InInfo);
  const VELK_RESULT result =
      call.Run("TVQ_GetTxInfo", &WFMSTRoot::GetTxInfo, Action, InInfo, pOutInfo);
  if (call.has_run() && pOutInfo) call.Note("TVQ_GetTxInfo() OUT:pOutInfo=%d ", *pOutInfo);
  return result;
}

// --- Reception

VELK_RESULT SP_VELK_WiFi_TVQ_DBDCStartRXExt_r(int handle, unsigned ms_timeout, uint32_t Band,
                                              uint32_t RxPath, uint8_t* pMAC, uint32_t StaID,
                                              uint32_t Preamble, uint32_t LTFGI) {
  TvqCall call(handle, __func__, ms_timeout);
  if (pMAC != nullptr) {
    call.Note("TVQ_DBDCStartRXExt():Band=%d RxPath=%d pMAC=%d StaID=%d Preamble=%d LTFGI=%d", Band,
              RxPath, *pMAC, StaID, Preamble, LTFGI);
  }
  return call.Run("TVQ_DBDCStartRXExt", &WFMSTRoot::DBDCStartRXExt, Band, RxPath, pMAC, StaID,
                  Preamble, LTFGI);
}

VELK_RESULT SP_VELK_WiFi_TVQ_DBDCStopRX_r(int handle, unsigned ms_timeout, uint32_t Band) {
  TvqCall call(handle, __func__, ms_timeout);
  call.Note("TVQ_DBDCStopRX():Band=%d ", Band);
  return call.Run("TVQ_DBDCStopRX", &WFMSTRoot::DBDCStopRX, Band);
}

VELK_RESULT SP_VELK_WiFi_TVQ_GetAXRXInfoAll_r(int handle, unsigned ms_timeout, uint32_t InTypeMask,
                                              uint32_t InBand, void* AXRxInfo) {
  TvqCall call(handle, __func__, ms_timeout);
  const VELK_RESULT result =
      call.Run("TVQ_GetAXRXInfoAll", &WFMSTRoot::GetAXRXInfoAll, InTypeMask, InBand, AXRxInfo);
  if (call.has_run() && AXRxInfo) TraceRxInfo(call, InTypeMask, InBand, AXRxInfo);
  return result;
}

VELK_RESULT SP_VELK_WiFi_TVQ_ResetTxRxCounterBand_r(int handle, unsigned ms_timeout,
                                                    uint32_t BAND) {
  TvqCall call(handle, __func__, ms_timeout);
  call.Note("TVQ_ResetTxRxCounterBand():BAND=%d", BAND);
  return call.Run("TVQ_ResetTxRxCounterBand", &WFMSTRoot::ResetTxRxCounterBand, BAND);
}

// --- List mode

VELK_RESULT SP_VELK_WiFi_TVQ_ListModeTxSegment_r(int handle, unsigned ms_timeout, uint32_t FC,
                                                 uint32_t Duration, uint32_t SegID,
                                                 uint32_t txLength, uint8_t* bytes0,
                                                 uint8_t* bytes1, uint8_t* bytes2, uint32_t value,
                                                 uint32_t SegNum, uint32_t ParamNum,
                                                 uint8_t* pListModeTxSegment) {
  TvqCall call(handle, __func__, ms_timeout);
  call.Note("TVQ_ListModeTxSegment():FC=%d Duration=%d SegID=%d txLength=%d SegNum=%d ParamNum=%d",
            FC, Duration, SegID, txLength, SegNum, ParamNum);
  TraceSegments(call, SegNum, ParamNum, pListModeTxSegment);
  return call.Run("TVQ_ListModeTxSegment", &WFMSTRoot::ListModeTxSegment, FC, Duration, SegID,
                  txLength, bytes0, bytes1, bytes2, value, SegNum, ParamNum, pListModeTxSegment);
}

VELK_RESULT SP_VELK_WiFi_TVQ_ListModeTxStart_r(int handle, unsigned ms_timeout) {
  return TvqCall(handle, __func__, ms_timeout)
      .Run("TVQ_ListModeTxStart", &WFMSTRoot::ListModeTxStart);
}

VELK_RESULT SP_VELK_WiFi_TVQ_ListModeTxStop_r(int handle, unsigned ms_timeout) {
  return TvqCall(handle, __func__, ms_timeout)
      .Run("TVQ_ListModeTxStop", &WFMSTRoot::ListModeTxStop);
}

VELK_RESULT SP_VELK_WiFi_TVQ_ListModeTxGetStatus_r(int handle, unsigned ms_timeout,
                                                   uint8_t* status) {
  TvqCall call(handle, __func__, ms_timeout);
  call.Note("TVQ_ListModeTxGetStatus():pListModeTxSegTime=%p", status);
  return call.Run("TVQ_ListModeTxGetStatus", &WFMSTRoot::ListModeTxGetStatus, status);
}

VELK_RESULT SP_VELK_WiFi_TVQ_ListModeRxSegment_r(int handle, unsigned ms_timeout, uint8_t* pOwnMac,
                                                 uint32_t SegNum, uint32_t ParamNum,
                                                 uint8_t* pListModeRxSegment) {
  TvqCall call(handle, __func__, ms_timeout);
  call.Note("TVQ_ListModeRxSegment():pOwnMac=%p SegNum=%d ParamNum=%d pListModeRxSegment=%p",
            pOwnMac, SegNum, ParamNum, pListModeRxSegment);
  TraceSegments(call, SegNum, ParamNum, pListModeRxSegment);
  return call.Run("TVQ_ListModeRxSegment", &WFMSTRoot::ListModeRxSegment, pOwnMac, SegNum, ParamNum,
                  pListModeRxSegment);
}

VELK_RESULT SP_VELK_WiFi_TVQ_ListModeRxStart_r(int handle, unsigned ms_timeout) {
  return TvqCall(handle, __func__, ms_timeout)
      .Run("TVQ_ListModeRxStart", &WFMSTRoot::ListModeRxStart);
}

VELK_RESULT SP_VELK_WiFi_TVQ_ListModeRxStop_r(int handle, unsigned ms_timeout) {
  return TvqCall(handle, __func__, ms_timeout)
      .Run("TVQ_ListModeRxStop", &WFMSTRoot::ListModeRxStop);
}

VELK_RESULT SP_VELK_WiFi_TVQ_ListModeRxGetStatus_r(int handle, unsigned ms_timeout,
                                                   uint8_t* status) {
  TvqCall call(handle, __func__, ms_timeout);
  call.Note("TVQ_ListModeRxGetStatus():pListModeTxSegTime=%p", status);
  return call.Run("TVQ_ListModeRxGetStatus", &WFMSTRoot::ListModeRxGetStatus, status);
}
