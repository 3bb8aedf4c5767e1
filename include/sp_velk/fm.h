// A phone's FM receiver and transmitter. Each command also fails when the tuner's driver does.
//
// These commands wait just as long as they are told, also below 300 ms. Only those marked with (*)
// keep to that minimum.
#ifndef SP_VELK_FM_H
#define SP_VELK_FM_H

#include "sp_velk/fm_types.h"

// --- Power and tuning

VELK_API VELK_RESULT SP_VELK_FM_PowerOn(unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_FM_PowerOn_r(int handle, unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_FM_PowerOff(unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_FM_PowerOff_r(int handle, unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_FM_GetChipId(unsigned ms_timeout, FM_ChipId* cnf);
VELK_API VELK_RESULT SP_VELK_FM_GetChipId_r(int handle, unsigned ms_timeout, FM_ChipId* cnf);
VELK_API VELK_RESULT SP_VELK_FM_SetFreq(unsigned ms_timeout, const FM_CurFreq* req);
VELK_API VELK_RESULT SP_VELK_FM_SetFreq_r(int handle, unsigned ms_timeout, const FM_CurFreq* req);
VELK_API VELK_RESULT SP_VELK_FM_HWSeek(unsigned ms_timeout, const FM_HWSeekReq* req,
                                       FM_HWSeekCnf* cnf);
VELK_API VELK_RESULT SP_VELK_FM_HWSeek_r(int handle, unsigned ms_timeout, const FM_HWSeekReq* req,
                                         FM_HWSeekCnf* cnf);
VELK_API VELK_RESULT SP_VELK_FM_HWSearch_Stop(unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_FM_HWSearch_Stop_r(int handle, unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_FM_AudioTest(unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_FM_AudioTest_r(int handle, unsigned ms_timeout);
// To find no station is no failure.
VELK_API VELK_RESULT SP_VELK_FM_SearchNextFreq(unsigned ms_timeout, const FM_FreqRange* req,
                                               FM_ValidFreq* cnf);
VELK_API VELK_RESULT SP_VELK_FM_SearchNextFreq_r(int handle, unsigned ms_timeout,
                                                 const FM_FreqRange* req, FM_ValidFreq* cnf);
VELK_API VELK_RESULT SP_VELK_FM_SearchPrevFreq(unsigned ms_timeout, const FM_FreqRange* req,
                                               FM_ValidFreq* cnf);
VELK_API VELK_RESULT SP_VELK_FM_SearchPrevFreq_r(int handle, unsigned ms_timeout,
                                                 const FM_FreqRange* req, FM_ValidFreq* cnf);
// Zeros when the phone sends no bitmap.
VELK_API VELK_RESULT SP_VELK_FM_AutoScan(unsigned ms_timeout, FM_AutoScan_CNF_T* cnf);
VELK_API VELK_RESULT SP_VELK_FM_AutoScan_r(int handle, unsigned ms_timeout, FM_AutoScan_CNF_T* cnf);
// (*)
VELK_API VELK_RESULT SP_VELK_FM_SetAntenna(unsigned ms_timeout, const int32_t* antenna);
VELK_API VELK_RESULT SP_VELK_FM_SetAntenna_r(int handle, unsigned ms_timeout,
                                             const int32_t* antenna);

// --- Readings and registers

VELK_API VELK_RESULT SP_VELK_FM_GetRSSI(unsigned ms_timeout, const FM_CurFreq* req,
                                        FM_SignalValue* cnf);
VELK_API VELK_RESULT SP_VELK_FM_GetRSSI_r(int handle, unsigned ms_timeout, const FM_CurFreq* req,
                                          FM_SignalValue* cnf);
VELK_API VELK_RESULT SP_VELK_FM_GetIfCnt(unsigned ms_timeout, const FM_CurFreq* req, FM_IfCnt* cnf);
VELK_API VELK_RESULT SP_VELK_FM_GetIfCnt_r(int handle, unsigned ms_timeout, const FM_CurFreq* req,
                                           FM_IfCnt* cnf);
VELK_API VELK_RESULT SP_VELK_FM_GetHighOrLowSide(unsigned ms_timeout, const FM_CurFreq* req,
                                                 FM_HighOrLow* cnf);
VELK_API VELK_RESULT SP_VELK_FM_GetHighOrLowSide_r(int handle, unsigned ms_timeout,
                                                   const FM_CurFreq* req, FM_HighOrLow* cnf);
VELK_API VELK_RESULT SP_VELK_FM_GetPAMDLevel(unsigned ms_timeout, const FM_CurFreq* req,
                                             FM_PAMDLevel* cnf);
VELK_API VELK_RESULT SP_VELK_FM_GetPAMDLevel_r(int handle, unsigned ms_timeout,
                                               const FM_CurFreq* req, FM_PAMDLevel* cnf);
VELK_API VELK_RESULT SP_VELK_FM_GetStereoOrMono(unsigned ms_timeout, FM_StereoMono* cnf);
VELK_API VELK_RESULT SP_VELK_FM_GetStereoOrMono_r(int handle, unsigned ms_timeout,
                                                  FM_StereoMono* cnf);
VELK_API VELK_RESULT SP_VELK_FM_GetRXFilterBW(unsigned ms_timeout, FM_RXFilterBW* cnf);
VELK_API VELK_RESULT SP_VELK_FM_GetRXFilterBW_r(int handle, unsigned ms_timeout,
                                                FM_RXFilterBW* cnf);
VELK_API VELK_RESULT SP_VELK_FM_GetMR(unsigned ms_timeout, FM_MR* cnf);
VELK_API VELK_RESULT SP_VELK_FM_GetMR_r(int handle, unsigned ms_timeout, FM_MR* cnf);
VELK_API VELK_RESULT SP_VELK_FM_ReadByte(unsigned ms_timeout, const FM_ReadAddr* req,
                                         FM_ReadByte* cnf);
VELK_API VELK_RESULT SP_VELK_FM_ReadByte_r(int handle, unsigned ms_timeout, const FM_ReadAddr* req,
                                           FM_ReadByte* cnf);
VELK_API VELK_RESULT SP_VELK_FM_WriteByte(unsigned ms_timeout, const FM_WriteByte* req);
VELK_API VELK_RESULT SP_VELK_FM_WriteByte_r(int handle, unsigned ms_timeout,
                                            const FM_WriteByte* req);
// (*) Both give the value 0 when the phone refuses.
VELK_API VELK_RESULT SP_VELK_FM_GetCapArray(unsigned ms_timeout, uint32_t* cap_array);
VELK_API VELK_RESULT SP_VELK_FM_GetCapArray_r(int handle, unsigned ms_timeout, uint32_t* cap_array);
VELK_API VELK_RESULT SP_VELK_FM_GetStepMode(unsigned ms_timeout, uint32_t* step_mode);
VELK_API VELK_RESULT SP_VELK_FM_GetStepMode_r(int handle, unsigned ms_timeout, uint32_t* step_mode);

// --- Settings

VELK_API VELK_RESULT SP_VELK_FM_SetVolume(unsigned ms_timeout, const FM_VolumeSetting* req);
VELK_API VELK_RESULT SP_VELK_FM_SetVolume_r(int handle, unsigned ms_timeout,
                                            const FM_VolumeSetting* req);
VELK_API VELK_RESULT SP_VELK_FM_SetMonoOrStereo_Blend(unsigned ms_timeout,
                                                      const FM_MonoStereoSettings* req);
VELK_API VELK_RESULT SP_VELK_FM_SetMonoOrStereo_Blend_r(int handle, unsigned ms_timeout,
                                                        const FM_MonoStereoSettings* req);
VELK_API VELK_RESULT SP_VELK_FM_SetStereoBlend(unsigned ms_timeout,
                                               const FM_StereoBlendControl* req);
VELK_API VELK_RESULT SP_VELK_FM_SetStereoBlend_r(int handle, unsigned ms_timeout,
                                                 const FM_StereoBlendControl* req);
VELK_API VELK_RESULT SP_VELK_FM_SelectSBlendStage(unsigned ms_timeout, const FM_Stage* req);
VELK_API VELK_RESULT SP_VELK_FM_SelectSBlendStage_r(int handle, unsigned ms_timeout,
                                                    const FM_Stage* req);
VELK_API VELK_RESULT SP_VELK_FM_SetSoftMute(unsigned ms_timeout, const FM_SoftMuteOnOff* req);
VELK_API VELK_RESULT SP_VELK_FM_SetSoftMute_r(int handle, unsigned ms_timeout,
                                              const FM_SoftMuteOnOff* req);
VELK_API VELK_RESULT SP_VELK_FM_SelectSoftMuteStage(unsigned ms_timeout, const FM_Stage* req);
VELK_API VELK_RESULT SP_VELK_FM_SelectSoftMuteStage_r(int handle, unsigned ms_timeout,
                                                      const FM_Stage* req);
VELK_API VELK_RESULT SP_VELK_FM_DROV_SetSoftmute(unsigned ms_timeout, const FM_SoftmuteEnable* req);
VELK_API VELK_RESULT SP_VELK_FM_DROV_SetSoftmute_r(int handle, unsigned ms_timeout,
                                                   const FM_SoftmuteEnable* req);
VELK_API VELK_RESULT SP_VELK_FM_SetSoftmuteRate(unsigned ms_timeout, const FM_SoftmuteRate* req);
VELK_API VELK_RESULT SP_VELK_FM_SetSoftmuteRate_r(int handle, unsigned ms_timeout,
                                                  const FM_SoftmuteRate* req);
VELK_API VELK_RESULT SP_VELK_FM_SetRssiThreold(unsigned ms_timeout, const FM_RssiThreshold* req);
VELK_API VELK_RESULT SP_VELK_FM_SetRssiThreold_r(int handle, unsigned ms_timeout,
                                                 const FM_RssiThreshold* req);
VELK_API VELK_RESULT SP_VELK_FM_SetIfCntDelta(unsigned ms_timeout, const FM_IfCntDelta* req);
VELK_API VELK_RESULT SP_VELK_FM_SetIfCntDelta_r(int handle, unsigned ms_timeout,
                                                const FM_IfCntDelta* req);
VELK_API VELK_RESULT SP_VELK_FM_SetPAMDThreshold(unsigned ms_timeout, const FM_PAMDThreshold* req);
VELK_API VELK_RESULT SP_VELK_FM_SetPAMDThreshold_r(int handle, unsigned ms_timeout,
                                                   const FM_PAMDThreshold* req);
VELK_API VELK_RESULT SP_VELK_FM_SetDecodeMode(unsigned ms_timeout, const FM_DecodeMode* req);
VELK_API VELK_RESULT SP_VELK_FM_SetDecodeMode_r(int handle, unsigned ms_timeout,
                                                const FM_DecodeMode* req);
VELK_API VELK_RESULT SP_VELK_FM_SetHCC(unsigned ms_timeout, const FM_HCC* req);
VELK_API VELK_RESULT SP_VELK_FM_SetHCC_r(int handle, unsigned ms_timeout, const FM_HCC* req);
VELK_API VELK_RESULT SP_VELK_FM_SetDeemphasisLevel(unsigned ms_timeout,
                                                   const FM_DeemphasisLevel* req);
VELK_API VELK_RESULT SP_VELK_FM_SetDeemphasisLevel_r(int handle, unsigned ms_timeout,
                                                     const FM_DeemphasisLevel* req);
VELK_API VELK_RESULT SP_VELK_FM_SetHLSide(unsigned ms_timeout, const FM_HLSide* req);
VELK_API VELK_RESULT SP_VELK_FM_SetHLSide_r(int handle, unsigned ms_timeout, const FM_HLSide* req);
VELK_API VELK_RESULT SP_VELK_FM_SetDemodBW(unsigned ms_timeout, const FM_DemodBandwidth* req);
VELK_API VELK_RESULT SP_VELK_FM_SetDemodBW_r(int handle, unsigned ms_timeout,
                                             const FM_DemodBandwidth* req);
VELK_API VELK_RESULT SP_VELK_FM_SetDynamicLimiter(unsigned ms_timeout,
                                                  const FM_DynamicLimiter* req);
VELK_API VELK_RESULT SP_VELK_FM_SetDynamicLimiter_r(int handle, unsigned ms_timeout,
                                                    const FM_DynamicLimiter* req);

// These two do nothing, and give VELK_SUCCESS for any arguments.
VELK_API VELK_RESULT SP_VELK_FM_GetStatus(uint32_t first, uint32_t second, uint32_t third);
VELK_API VELK_RESULT SP_VELK_FM_GetStatus_r(int handle, uint32_t first, uint32_t second,
                                            uint32_t third);
VELK_API VELK_RESULT SP_VELK_FM_SetStatus(uint32_t first, uint32_t second, FM_Status status);
VELK_API VELK_RESULT SP_VELK_FM_SetStatus_r(int handle, uint32_t first, uint32_t second,
                                            FM_Status status);

// --- RDS

// `event_type` points to a uint32_t: 1 for a status; one bit from 2 to 2048 for information. Both
// records are gone when the callback returns. It may call the library.
typedef void (*FM_RDSInfoCallback)(const FM_RDS_Info_CNF_T* info, int16_t token, void* event_type);
typedef void (*FM_RDSStatusCallback)(const FM_RDS_Status_CNF_T* status, int16_t token,
                                     void* event_type);

// From now on RDS events reach the two callbacks, until the next such call or a disconnect: one in
// the first answer on the caller's thread, later ones on a thread of the handle.
VELK_API VELK_RESULT SP_VELK_FM_SetRDS(unsigned ms_timeout, const FM_SetRDS* req);
VELK_API VELK_RESULT SP_VELK_FM_SetRDS_r(int handle, unsigned ms_timeout, const FM_SetRDS* req);
// VELK_FAILED for NULL.
VELK_API VELK_RESULT SP_VELK_FM_RegisterRDSInfoUpdateCallback(FM_RDSInfoCallback callback);
VELK_API VELK_RESULT SP_VELK_FM_RegisterRDSInfoUpdateCallback_r(int handle,
                                                                FM_RDSInfoCallback callback);
VELK_API VELK_RESULT SP_VELK_FM_RegisterRDSStatusUpdateCallback(FM_RDSStatusCallback callback);
VELK_API VELK_RESULT SP_VELK_FM_RegisterRDSStatusUpdateCallback_r(int handle,
                                                                  FM_RDSStatusCallback callback);
// A callback may begin once more after its removal has returned. What it uses must last until the
// handle is disconnected or deinitialised.
VELK_API VELK_RESULT SP_VELK_FM_RemoveRDSInfoUpdateCallback(void);
VELK_API VELK_RESULT SP_VELK_FM_RemoveRDSInfoUpdateCallback_r(int handle);
VELK_API VELK_RESULT SP_VELK_FM_RemoveRDSStatusUpdateCallback(void);
VELK_API VELK_RESULT SP_VELK_FM_RemoveRDSStatusUpdateCallback_r(int handle);

// What these eight ask for comes only through the callbacks above. They send their request and give
// VELK_NOT_IMPLEMENTED when the phone has accepted it. `cnf` must be given, and is never written;
// `item` gets a number for what is asked, which doesn't travel.
VELK_API VELK_RESULT SP_VELK_FM_GetPI(unsigned ms_timeout, uint32_t* item, void* cnf);
VELK_API VELK_RESULT SP_VELK_FM_GetPI_r(int handle, unsigned ms_timeout, uint32_t* item, void* cnf);
VELK_API VELK_RESULT SP_VELK_FM_GetPTY(unsigned ms_timeout, uint32_t* item, void* cnf);
VELK_API VELK_RESULT SP_VELK_FM_GetPTY_r(int handle, unsigned ms_timeout, uint32_t* item,
                                         void* cnf);
VELK_API VELK_RESULT SP_VELK_FM_GetPS(unsigned ms_timeout, uint32_t* item, void* cnf);
VELK_API VELK_RESULT SP_VELK_FM_GetPS_r(int handle, unsigned ms_timeout, uint32_t* item, void* cnf);
VELK_API VELK_RESULT SP_VELK_FM_GetAF(unsigned ms_timeout, uint32_t* item, void* cnf);
VELK_API VELK_RESULT SP_VELK_FM_GetAF_r(int handle, unsigned ms_timeout, uint32_t* item, void* cnf);
VELK_API VELK_RESULT SP_VELK_FM_GetRT(unsigned ms_timeout, uint32_t* item, void* cnf);
VELK_API VELK_RESULT SP_VELK_FM_GetRT_r(int handle, unsigned ms_timeout, uint32_t* item, void* cnf);
VELK_API VELK_RESULT SP_VELK_FM_GetTP(unsigned ms_timeout, void* cnf);
VELK_API VELK_RESULT SP_VELK_FM_GetTP_r(int handle, unsigned ms_timeout, void* cnf);
VELK_API VELK_RESULT SP_VELK_FM_GetTA(unsigned ms_timeout, void* cnf);
VELK_API VELK_RESULT SP_VELK_FM_GetTA_r(int handle, unsigned ms_timeout, void* cnf);
VELK_API VELK_RESULT SP_VELK_FM_GetMS(unsigned ms_timeout, void* cnf);
VELK_API VELK_RESULT SP_VELK_FM_GetMS_r(int handle, unsigned ms_timeout, void* cnf);

VELK_API VELK_RESULT SP_VELK_FM_GetGoodBlockCounter(unsigned ms_timeout,
                                                    FM_RDSGoodBlockCounter* cnf);
VELK_API VELK_RESULT SP_VELK_FM_GetGoodBlockCounter_r(int handle, unsigned ms_timeout,
                                                      FM_RDSGoodBlockCounter* cnf);
VELK_API VELK_RESULT SP_VELK_FM_GetBadBlockCounter(unsigned ms_timeout, FM_RDSBadBlockCounter* cnf);
VELK_API VELK_RESULT SP_VELK_FM_GetBadBlockCounter_r(int handle, unsigned ms_timeout,
                                                     FM_RDSBadBlockCounter* cnf);
VELK_API VELK_RESULT SP_VELK_FM_ResetBlockCounter(unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_FM_ResetBlockCounter_r(int handle, unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_FM_ResetGroupCounter(unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_FM_ResetGroupCounter_r(int handle, unsigned ms_timeout);
// (*)
VELK_API VELK_RESULT SP_VELK_FM_GetRDSGroupCounter(unsigned ms_timeout, FM_RDSGroupCounter* cnf);
VELK_API VELK_RESULT SP_VELK_FM_GetRDSGroupCounter_r(int handle, unsigned ms_timeout,
                                                     FM_RDSGroupCounter* cnf);
// (*) The block error ratio.
VELK_API VELK_RESULT SP_VELK_FM_GetRDSBlerRatio(unsigned ms_timeout, uint16_t* ratio);
VELK_API VELK_RESULT SP_VELK_FM_GetRDSBlerRatio_r(int handle, unsigned ms_timeout, uint16_t* ratio);
// (*) The length is 0 when the phone refuses, or when its log is too long.
VELK_API VELK_RESULT SP_VELK_FM_GetRDSLogData(unsigned ms_timeout, FM_RDSLogData* cnf);
VELK_API VELK_RESULT SP_VELK_FM_GetRDSLogData_r(int handle, unsigned ms_timeout,
                                                FM_RDSLogData* cnf);

// --- The transmitter

VELK_API VELK_RESULT SP_VELK_FM_TXPowerOn(unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_FM_TXPowerOn_r(int handle, unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_FM_TxSetFreq(unsigned ms_timeout, const FM_CurFreq* req);
VELK_API VELK_RESULT SP_VELK_FM_TxSetFreq_r(int handle, unsigned ms_timeout, const FM_CurFreq* req);
VELK_API VELK_RESULT SP_VELK_FM_SetRDSTX(unsigned ms_timeout, FM_RDS_TX_REQ_T req);
VELK_API VELK_RESULT SP_VELK_FM_SetRDSTX_r(int handle, unsigned ms_timeout, FM_RDS_TX_REQ_T req);
// (*)
VELK_API VELK_RESULT SP_VELK_FM_SetTxAudioPath(unsigned ms_timeout, int32_t path);
VELK_API VELK_RESULT SP_VELK_FM_SetTxAudioPath_r(int handle, unsigned ms_timeout, int32_t path);
// (*)
VELK_API VELK_RESULT SP_VELK_FM_SetTxAudioFreq(unsigned ms_timeout, int32_t frequency);
VELK_API VELK_RESULT SP_VELK_FM_SetTxAudioFreq_r(int handle, unsigned ms_timeout,
                                                 int32_t frequency);

#endif
