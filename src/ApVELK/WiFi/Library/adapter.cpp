// The test library's adapter: what it is, its paths and channel, frequency offset and registers.
#include <algorithm>
#include <string>
#include <utility>

#include "ApVELK/WiFi/Library/tvq_call.h"
#include "CommonUtility/hex_dump.h"
#include "System/text.h"

namespace {

void TraceVersion(const TvqCall& call) {
  const auto [major, minor, build, revision] = GetTvqDllVer();
  const std::string rule(130, '=');
  call.Note("%s", rule.c_str());
  call.Note("TVQ_GetDLLInfo(): TVQ_DLL_v%u.%u.%02u%s", major, minor, build,
            revision != 0 ? sys::Format(".%02u", revision).c_str() : "");
  call.Note("TVQ_GetDLLInfo(): Build-Date: %-100s", GetTvqDllBuildDate().c_str());
  call.Note("%s", rule.c_str());
}

// After a failure the length may be what the caller's word happened to hold.
void TraceCapability(const TvqCall& call, const CapBuffer& buffer, std::uint32_t length,
                     bool is_filled) {
  call.Note("capBufferLength: %d", length);
  const std::size_t shown = is_filled ? length : std::min<std::size_t>(length, sizeof buffer);
  if (shown != 0) call.Note("capBuffer: \n%s", PortableHexDumpToString(&buffer, shown).c_str());
  const TVQ_PHY_VALUE& phy = buffer.phy.phy_value;
  const std::pair<const char*, std::uint32_t> fields[] = {
      {"version", buffer.version},
      {"TagNum", buffer.TagNum},
      {"phy.Tag", buffer.phy.Tag},
      {"phy.Length", buffer.phy.Length},
      {"phy.phy_value.Protocol", phy.Protocol},
      {"phy.phy_value.AntNum", phy.AntNum},
      {"phy.phy_value.dbdc", phy.dbdc},
      {"phy.phy_value.Coding", phy.Coding},
      {"phy.phy_value.channel_Band", phy.channel_Band},
      {"phy.phy_value.Bandwidth", phy.Bandwidth},
      {"phy.phy_value.channel_band_dbdc", phy.channel_band_dbdc},
  };
  for (const auto& [name, value] : fields) call.Note("CapBuffer->%s = %x", name, value);
  call.Note("protocol=%d AntNum=%d dbdc=%d antSwap=%d", phy.Protocol, phy.AntNum, phy.dbdc,
            buffer.antSwap);
}

}  // namespace

VELK_RESULT SP_VELK_WiFi_TVQ_OpenAdapter_r(int handle, unsigned ms_timeout) {
  TvqCall call(handle, __func__, ms_timeout);
  if (call.is_traced()) TraceVersion(call);
  return call.Run("TVQ_OpenAdapter", &WFMSTRoot::OpenAdapter);
}

VELK_RESULT SP_VELK_WiFi_TVQ_GetChipCapability_r(int handle, unsigned ms_timeout, CapBuffer* buffer,
                                                 uint32_t* length) {
  TvqCall call(handle, __func__, ms_timeout);
  if (buffer == nullptr || length == nullptr) {
    call.Note("CapBuffer or CapBufferLength is NULL");
    return VELK_FAILED;
  }
  const VELK_RESULT result =
      call.Run("TVQ_GetChipCapability", &WFMSTRoot::GetChipCapability, buffer, length);
  if (call.has_run() && call.is_traced())
    TraceCapability(call, *buffer, *length, result == VELK_SUCCESS);
  return result;
}

VELK_RESULT SP_VELK_WiFi_TVQ_CloseAdapter_r(int handle, unsigned ms_timeout) {
  return TvqCall(handle, __func__, ms_timeout).Run("TVQ_CloseAdapter", &WFMSTRoot::CloseAdapter);
}

VELK_RESULT SP_VELK_WiFi_TVQ_SetBandMode_r(int handle, unsigned ms_timeout, uint32_t iBandMode,
                                           uint32_t iBandType, uint32_t reserved0,
                                           uint32_t reserved1) {
  TvqCall call(handle, __func__, ms_timeout);
  call.Note("TVQ_SetBandMode(): iBandMode=%d iBandType=%d reserved0=%d reserved1=%d ", iBandMode,
            iBandType, reserved0, reserved1);
  return call.Run("TVQ_SetBandMode", &WFMSTRoot::SetBandMode, iBandMode, iBandType, reserved0,
                  reserved1);
}

VELK_RESULT SP_VELK_WiFi_TVQ_SetTxPath_r(int handle, unsigned ms_timeout, uint8_t TxPath) {
  TvqCall call(handle, __func__, ms_timeout);
  call.Note("TVQ_SetTxPath(): TxPath=%d  ", TxPath);
  return call.Run("TVQ_SetTxPath", &WFMSTRoot::SetTxPath, TxPath);
}

VELK_RESULT SP_VELK_WiFi_TVQ_SetRxPath_r(int handle, unsigned ms_timeout, uint8_t RxPath) {
  TvqCall call(handle, __func__, ms_timeout);
  call.Note("TVQ_SetRxPath(): RxPath=%d  ", RxPath);
  return call.Run("TVQ_SetRxPath", &WFMSTRoot::SetRxPath, RxPath);
}

VELK_RESULT SP_VELK_WiFi_TVQ_SetTxPathv2_r(int handle, unsigned ms_timeout, uint8_t TxPath,
                                           uint32_t BAND) {
  TvqCall call(handle, __func__, ms_timeout);
  call.Note("TVQ_SetTxPathv2():TxPath=%d BAND=%d", TxPath, BAND);
  return call.Run("TVQ_SetTxPathv2", &WFMSTRoot::SetTxPathv2, TxPath, BAND);
}

VELK_RESULT SP_VELK_WiFi_TVQ_SetRxPathv2_r(int handle, unsigned ms_timeout, uint8_t RxPath,
                                           uint32_t BAND) {
  TvqCall call(handle, __func__, ms_timeout);
  call.Note("TVQ_SetRxPathv2():RxPath=%d BAND=%d", RxPath, BAND);
  return call.Run("TVQ_SetRxPathv2", &WFMSTRoot::SetRxPathv2, RxPath, BAND);
}

VELK_RESULT SP_VELK_WiFi_TVQ_AntSwapCap_r(int handle, unsigned ms_timeout, uint32_t BAND,
                                          uint32_t* capability) {
  TvqCall call(handle, __func__, ms_timeout);
  call.Note("TVQ_AntSwapCap():BAND=%d", BAND);
  return call.Run("TVQ_AntSwapCap", &WFMSTRoot::AntSwapCap, BAND, capability);
}

VELK_RESULT SP_VELK_WiFi_TVQ_AntSwapSet_r(int handle, unsigned ms_timeout, uint32_t BAND,
                                          uint32_t Ant) {
  TvqCall call(handle, __func__, ms_timeout);
  call.Note("TVQ_AntSwapSet():BAND=%d Ant=%d", BAND, Ant);
  return call.Run("TVQ_AntSwapSet", &WFMSTRoot::AntSwapSet, BAND, Ant);
}

VELK_RESULT SP_VELK_WiFi_TVQ_DBDCSetChannel_r(int handle, unsigned ms_timeout, uint32_t Band,
                                              uint32_t CenterChannel0, uint32_t CenterChannel1,
                                              uint32_t SystemBW, uint32_t PerpacketBW,
                                              uint32_t PrimarySelect, uint32_t Reason,
                                              uint32_t ChannelBand, uint32_t NewFreq) {
  TvqCall call(handle, __func__, ms_timeout);
  call.Note(
      "TVQ_DBDCSetChannel(): Band=%d CenterChannel0=%d CenterChannel1=%d SystemBW=%d, "
      "PerpacketBW=%d PrimarySelect=%d Reason=%d ChannelBand=%d NewFreq=%d",
      Band, CenterChannel0, CenterChannel1, SystemBW, PerpacketBW, PrimarySelect, Reason,
      ChannelBand, NewFreq);
  return call.Run("TVQ_DBDCSetChannel", &WFMSTRoot::DBDCSetChannel, Band, CenterChannel0,
                  CenterChannel1, SystemBW, PerpacketBW, PrimarySelect, Reason, ChannelBand,
                  NewFreq);
}

VELK_RESULT SP_VELK_WIFI_TVQ_SetFreqOffsetV3_r(int handle, unsigned ms_timeout,
                                               uint8_t ucFreqOffset, uint32_t ulBand,
                                               uint32_t ulIndex, uint32_t ulXtalMode) {
  TvqCall call(handle, __func__, ms_timeout);
  call.Note("SP_VELK_WiFi_TVQ_SetFreqOffsetV3_r ucFreqOffset = %d", ucFreqOffset);
  call.Note("SP_VELK_WiFi_TVQ_SetFreqOffsetV3_r ulBand = %d", ulBand);
  call.Note("SP_VELK_WiFi_TVQ_SetFreqOffsetV3_r ulIndex = %d", ulIndex);
  call.Note("SP_VELK_WiFi_TVQ_SetFreqOffsetV3_r ulXtalMode = %d", ulXtalMode);
  return call.Run("TVQ_SetFreqOffsetV3", &WFMSTRoot::SetFreqOffsetV3, ucFreqOffset, ulBand, ulIndex,
                  ulXtalMode);
}

VELK_RESULT SP_VELK_WIFI_TVQ_GetFreqOffset_r(int handle, unsigned ms_timeout, uint32_t* FreqOffset,
                                             uint32_t* Reserved0, uint32_t* Reserved1,
                                             uint32_t* Reserved2) {
  return TvqCall(handle, __func__, ms_timeout)
      .Run("TVQ_GetFreqOffset", &WFMSTRoot::GetFreqOffset, FreqOffset, Reserved0, Reserved1,
           Reserved2);
}

VELK_RESULT SP_VELK_WIFI_TVQ_GetFreqOffsetC2_r(int handle, unsigned ms_timeout,
                                               uint32_t* FreqOffset, uint32_t* Reserved0,
                                               uint32_t* Reserved1, uint32_t* Reserved2) {
  return TvqCall(handle, __func__, ms_timeout)
      .Run("TVQ_GetFreqOffsetC2", &WFMSTRoot::GetFreqOffsetC2, FreqOffset, Reserved0, Reserved1,
           Reserved2);
}

VELK_RESULT SP_VELK_WIFI_TVQ_MacRegWrite_r(int handle, unsigned ms_timeout, uint32_t address,
                                           uint32_t value) {
  return TvqCall(handle, __func__, ms_timeout)
      .Run("TVQ_MacRegWrite", &WFMSTRoot::MacRegWrite, address, value);
}

VELK_RESULT SP_VELK_WIFI_TVQ_MacRegBulkRead_r(int handle, unsigned ms_timeout, uint32_t address,
                                              uint32_t* values, uint32_t count) {
  return TvqCall(handle, __func__, ms_timeout)
      .Run("TVQ_MacRegBulkRead", &WFMSTRoot::MacRegBulkRead, address, values, count);
}

VELK_RESULT SP_VELK_WIFI_TVQ_RfRegWriteV2_r(int handle, unsigned ms_timeout, uint32_t WFSel,
                                            uint32_t Offset, uint32_t Data) {
  TvqCall call(handle, __func__, ms_timeout);
  call.Note("TVQ_RfRegWriteV2(): WFSel=%d", WFSel);
  call.Note("TVQ_RfRegWriteV2(): Offset=%d", Offset);
  call.Note("TVQ_RfRegWriteV2(): Data=%x", Data);
  return call.Run("TVQ_RfRegWriteV2", &WFMSTRoot::RfRegWriteV2, WFSel, Offset, Data);
}

VELK_RESULT SP_VELK_WIFI_TVQ_RfRegReadV2_r(int handle, unsigned ms_timeout, uint32_t first,
                                           uint32_t second, uint32_t* value) {
  return TvqCall(handle, __func__, ms_timeout)
      .Run("TVQ_RfRegReadV2", &WFMSTRoot::RfRegReadV2, first, second, value);
}

VELK_RESULT SP_VELK_WIFI_TVQ_RfRegBulkReadV2_r(int handle, unsigned ms_timeout, uint32_t first,
                                               uint32_t second, uint32_t* values, uint32_t count) {
  return TvqCall(handle, __func__, ms_timeout)
      .Run("TVQ_RfRegBulkReadV2", &WFMSTRoot::RfRegBulkReadV2, first, second, values, count);
}

VELK_RESULT SP_VELK_WIFI_TVQ_GetNvramInfo_r(int handle, unsigned ms_timeout, uint32_t* word0,
                                            uint32_t* word1, uint32_t* word2, uint32_t* word3,
                                            uint8_t* bytes) {
  return TvqCall(handle, __func__, ms_timeout)
      .Run("TVQ_GetNVRAMInfo", &WFMSTRoot::GetNVRAMInfo, word0, word1, word2, word3, bytes);
}
