// Wi-Fi tests through the chip's test library, libTVQDLL.so, which a tool brings itself. It is
// loaded when first needed, from beside this library or from the system's search path.
//
// Each function hands its arguments on, unchecked, to that library's function of the same name, and
// they mean what they mean there. The commands which the library makes of them are carried to the
// handle's phone, each within `ms_timeout`. The result is VELK_SUCCESS or VELK_FAILED, nothing
// else: also for a bad handle, and without the library.
#ifndef SP_VELK_WIFI_LIBRARY_H
#define SP_VELK_WIFI_LIBRARY_H

#include "velk/types.h"

// Gives a handle an instance of the library, for the rest of the process. Calls on the handles
// without one take turns.
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_CreatInstance_r(int handle);

// --- The adapter

typedef struct TVQ_PHY_VALUE {
  // The seven words lie without padding in 28 bytes. The test library fills them by position, so a
  // field that is added, dropped or moved here shifts the ones after it, as well as what follows
  // this value in CapBuffer.
  uint32_t Protocol;
  uint32_t AntNum;
  uint32_t dbdc;
  uint32_t Coding;
  uint32_t channel_Band;
  uint32_t Bandwidth;
  uint32_t channel_band_dbdc;
} TVQ_PHY_VALUE;

// Two words stand before the value, so phy_value starts at byte 8 and the record takes 36 bytes.
// The value has a fixed type, which means that this record describes one kind of tag and is no
// general way to walk through a list of them.
typedef struct TVQ_PHY_TAG {
  uint32_t Tag;
  uint32_t Length;
  TVQ_PHY_VALUE phy_value;
} TVQ_PHY_TAG;

// Only its beginning. Pass a buffer of the size that the test library wants.
typedef struct _CapBuffer {
  // The fields are read at fixed offsets: version at byte 0, TagNum at 4, phy at 8, others at 44
  // and antSwap at 88. A caller which reads antSwap relies on these offsets and not on a search
  // through the tags.
  uint32_t version;
  uint32_t TagNum;
  TVQ_PHY_TAG phy;
  // These eleven words, 44 bytes, hold the place between phy, which ends at 8 + 36 = 44, and
  // antSwap at 44 + 44 = 88. Another count would make antSwap read a different word.
  uint32_t others[11];
  // This is the last word described, so the struct ends at byte 92. sizeof(CapBuffer) is therefore
  // the size of the known part only, and a plain CapBuffer variable is not the buffer to pass.
  uint32_t antSwap;  // whether antennas can be swapped
} CapBuffer;

// Most functions here come as a pair. This form takes no handle, while the one ending in _r takes
// the handle first; the arguments after it are the same in both, in the same order. A change to
// one signature has to be made in the other, and in the matching member of WFMSTRoot.
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_OpenAdapter(unsigned ms_timeout);
// The timeout limits one command and not the call. If the test library makes three commands of a
// call and ms_timeout is 1000, the call can spend up to about 3000 ms on them, so a caller with a
// deadline of its own has to leave room for that.
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_OpenAdapter_r(int handle, unsigned ms_timeout);
// The buffer and the length are both pointers to the caller's memory. VELK_FAILED does not tell a
// bad handle from an absent library or a failed command, and without the library nothing can fill
// them, so read them only after VELK_SUCCESS.
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_GetChipCapability(unsigned ms_timeout, CapBuffer* buffer,
                                                        uint32_t* length);
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_GetChipCapability_r(int handle, unsigned ms_timeout,
                                                          CapBuffer* buffer, uint32_t* length);
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_CloseAdapter(unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_CloseAdapter_r(int handle, unsigned ms_timeout);
// All four numbers have the same type, so the compiler does not notice when iBandMode and
// iBandType change places. The reserved ones are handed on too and need a definite value from the
// caller.
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_SetBandMode(unsigned ms_timeout, uint32_t iBandMode,
                                                  uint32_t iBandType, uint32_t reserved0,
                                                  uint32_t reserved1);
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_SetBandMode_r(int handle, unsigned ms_timeout,
                                                    uint32_t iBandMode, uint32_t iBandType,
                                                    uint32_t reserved0, uint32_t reserved1);
// The path has 8 bits here. A wider number is cut by the conversion in the call, before any code
// can look at it: 0x101 arrives as 1. DBDCStartTX and DBDCStartRXExt take their paths as 32-bit
// numbers, so a value which fits there need not fit here.
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_SetTxPath(unsigned ms_timeout, uint8_t TxPath);
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_SetTxPath_r(int handle, unsigned ms_timeout, uint8_t TxPath);
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_SetRxPath(unsigned ms_timeout, uint8_t RxPath);
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_SetRxPath_r(int handle, unsigned ms_timeout, uint8_t RxPath);
// This form adds the band, and puts it after the path. The band comes first in AntSwapSet and in
// the DBDC functions except DBDCTXTone, so look at the order in each declaration. With a path of 3
// and a band of 1, the call ends in `3, 1`.
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_SetTxPathv2(unsigned ms_timeout, uint8_t TxPath,
                                                  uint32_t BAND);
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_SetTxPathv2_r(int handle, unsigned ms_timeout, uint8_t TxPath,
                                                    uint32_t BAND);
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_SetRxPathv2(unsigned ms_timeout, uint8_t RxPath,
                                                  uint32_t BAND);
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_SetRxPathv2_r(int handle, unsigned ms_timeout, uint8_t RxPath,
                                                    uint32_t BAND);
// The answer comes through the pointer, while the return value only tells whether the call worked.
// VELK_SUCCESS thus does not mean that antennas can be swapped; look at *capability for that.
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_AntSwapCap(unsigned ms_timeout, uint32_t BAND,
                                                 uint32_t* capability);
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_AntSwapCap_r(int handle, unsigned ms_timeout, uint32_t BAND,
                                                   uint32_t* capability);
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_AntSwapSet(unsigned ms_timeout, uint32_t BAND, uint32_t Ant);
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_AntSwapSet_r(int handle, unsigned ms_timeout, uint32_t BAND,
                                                   uint32_t Ant);
// Nine numbers of one type stand in a row, and two pairs have names that are easy to mix up: Band
// and ChannelBand, the first and the eighth, and SystemBW and PerpacketBW. The compiler accepts
// them in any order, so check calls against the names one by one.
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_DBDCSetChannel(unsigned ms_timeout, uint32_t Band,
                                                     uint32_t CenterChannel0,
                                                     uint32_t CenterChannel1, uint32_t SystemBW,
                                                     uint32_t PerpacketBW, uint32_t PrimarySelect,
                                                     uint32_t Reason, uint32_t ChannelBand,
                                                     uint32_t NewFreq);
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_DBDCSetChannel_r(int handle, unsigned ms_timeout,
                                                       uint32_t Band, uint32_t CenterChannel0,
                                                       uint32_t CenterChannel1, uint32_t SystemBW,
                                                       uint32_t PerpacketBW, uint32_t PrimarySelect,
                                                       uint32_t Reason, uint32_t ChannelBand,
                                                       uint32_t NewFreq);

// --- Transmission

VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_SetTxPowerExt(unsigned ms_timeout, uint32_t TxPower,
                                                    uint32_t BAND, uint32_t Channel,
                                                    uint32_t ChannelBand, uint32_t WFSelect);
// The power comes before the band here, and ChannelBand is a separate argument from BAND. A call
// copied from a function which starts with the band still compiles, but sends the band as the
// power.
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_SetTxPowerExt_r(int handle, unsigned ms_timeout,
                                                      uint32_t TxPower, uint32_t BAND,
                                                      uint32_t Channel, uint32_t ChannelBand,
                                                      uint32_t WFSelect);
// The four byte pointers are not const, so constant data needs a cast or a copy, and the signature
// does not promise that the bytes stay as they are. The last three arguments are plain numbers in
// spite of the p in their names, unlike those of DBDCStopTX, which are pointers.
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_DBDCSetTXContent(
    unsigned ms_timeout, uint32_t Band, uint32_t FC, uint32_t Dur, uint32_t SeqID,
    uint32_t RepeatRandomNormal, uint32_t TxLength, uint32_t PayloadLength, uint8_t* pSourceAddr,
    uint8_t* pDestAddr, uint8_t* pBSSID, uint8_t* pPayloadContent, uint32_t pReserved0,
    uint32_t pReserved1, uint32_t pReserved2);
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_DBDCSetTXContent_r(
    int handle, unsigned ms_timeout, uint32_t Band, uint32_t FC, uint32_t Dur, uint32_t SeqID,
    uint32_t RepeatRandomNormal, uint32_t TxLength, uint32_t PayloadLength, uint8_t* pSourceAddr,
    uint8_t* pDestAddr, uint8_t* pBSSID, uint8_t* pPayloadContent, uint32_t pReserved0,
    uint32_t pReserved1, uint32_t pReserved2);
// The two counts are passed as numbers, but the two lengths by address, so each needs a variable
// that lives through the call. As they are not const, set them again before each call instead of
// counting on their old values. Each length follows the bytes of its own segment.
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_SetRUSettings(unsigned ms_timeout, uint32_t BandIdx,
                                                    uint32_t Seg0Count, uint32_t Seg1Count,
                                                    uint8_t* pRUSettingsSeg0, uint32_t* plenSeg0,
                                                    uint8_t* pRUSettingsSeg1, uint32_t* plenSeg1);
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_SetRUSettings_r(int handle, unsigned ms_timeout,
                                                      uint32_t BandIdx, uint32_t Seg0Count,
                                                      uint32_t Seg1Count, uint8_t* pRUSettingsSeg0,
                                                      uint32_t* plenSeg0, uint8_t* pRUSettingsSeg1,
                                                      uint32_t* plenSeg1);
// Here four numbers follow BandIdx, and then four pairs, each of bytes and a pointer to a word.
// Keep each pair together: bytes0 goes with word0, up to bytes3 with word3. The calls for
// SetRUSettings do not fit, as that has two numbers and two pairs.
VELK_API VELK_RESULT SP_VELK_WIFI_TVQ_SetRUSettingsV2_Alias(
    unsigned ms_timeout, uint32_t BandIdx, uint32_t value0, uint32_t value1, uint32_t value2,
    uint32_t value3, uint8_t* bytes0, uint32_t* word0, uint8_t* bytes1, uint32_t* word1,
    uint8_t* bytes2, uint32_t* word2, uint8_t* bytes3, uint32_t* word3);
VELK_API VELK_RESULT SP_VELK_WIFI_TVQ_SetRUSettingsV2_Alias_r(
    int handle, unsigned ms_timeout, uint32_t BandIdx, uint32_t value0, uint32_t value1,
    uint32_t value2, uint32_t value3, uint8_t* bytes0, uint32_t* word0, uint8_t* bytes1,
    uint32_t* word1, uint8_t* bytes2, uint32_t* word2, uint8_t* bytes3, uint32_t* word3);
// The band is the second number, after ulPacExt. SetBandMode also takes four numbers, so nothing
// but the names tells which place is which.
VELK_API VELK_RESULT SP_VELK_WIFI_TVQ_SetMaxPacExt(unsigned ms_timeout, uint32_t ulPacExt,
                                                   uint32_t BandIdx, uint32_t value0,
                                                   uint32_t value1);
VELK_API VELK_RESULT SP_VELK_WIFI_TVQ_SetMaxPacExt_r(int handle, unsigned ms_timeout,
                                                     uint32_t ulPacExt, uint32_t BandIdx,
                                                     uint32_t value0, uint32_t value1);
// Fourteen numbers come before the three pointers, and they must keep this order down to the
// member DBDCStartTX of WFMSTRoot. Exchanging two of them, such as iBF and eBF, gives no compiler
// message. The pointers need three separate words, or a later result can overwrite an earlier one.
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_DBDCStartTX(unsigned ms_timeout, uint32_t Band,
                                                  uint32_t PacketCount, uint32_t Preamble,
                                                  uint32_t Rate, uint32_t Power, uint32_t STBC,
                                                  uint32_t LDPC, uint32_t iBF, uint32_t eBF,
                                                  uint32_t WlanIdx, uint32_t AIFS,
                                                  uint32_t isShortGI, uint32_t TXPath, uint32_t Nss,
                                                  uint32_t* out0, uint32_t* out1, uint32_t* out2);
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_DBDCStartTX_r(
    int handle, unsigned ms_timeout, uint32_t Band, uint32_t PacketCount, uint32_t Preamble,
    uint32_t Rate, uint32_t Power, uint32_t STBC, uint32_t LDPC, uint32_t iBF, uint32_t eBF,
    uint32_t WlanIdx, uint32_t AIFS, uint32_t isShortGI, uint32_t TXPath, uint32_t Nss,
    uint32_t* out0, uint32_t* out1, uint32_t* out2);
// The three reserved arguments are addresses here. Nothing on the way checks them, so give each a
// word of its own, as for the three results of DBDCStartTX, instead of the zeros that suit a
// reserved number.
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_DBDCStopTX(unsigned ms_timeout, uint32_t Band,
                                                 uint32_t* pReserved0, uint32_t* pReserved1,
                                                 uint32_t* pReserved2);
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_DBDCStopTX_r(int handle, unsigned ms_timeout, uint32_t Band,
                                                   uint32_t* pReserved0, uint32_t* pReserved1,
                                                   uint32_t* pReserved2);
// Control is an argument, so the call that starts the signal and the one that ends it can both go
// through this function; a stop function with the same name does not exist. Each call has to
// supply all nine numbers and both pointers.
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_DBDCContinuousTX(unsigned ms_timeout, uint32_t Band,
                                                       uint32_t Control, uint32_t AntIndex,
                                                       uint32_t Modulation, uint32_t BW,
                                                       uint32_t PriCH, uint32_t Central,
                                                       uint32_t Rate, uint32_t FdMode,
                                                       uint32_t* out0, uint32_t* out1);
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_DBDCContinuousTX_r(
    int handle, unsigned ms_timeout, uint32_t Band, uint32_t Control, uint32_t AntIndex,
    uint32_t Modulation, uint32_t BW, uint32_t PriCH, uint32_t Central, uint32_t Rate,
    uint32_t FdMode, uint32_t* out0, uint32_t* out1);
// DBDCIdx stands before Band, which makes this the one DBDC function whose first number is not
// Band. DcOffsetI and DcOffsetQ are unsigned, so a negative offset arrives as its 32-bit pattern:
// -1 becomes 4294967295.
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_DBDCTXTone(unsigned ms_timeout, uint32_t DBDCIdx,
                                                 uint32_t Band, uint32_t Control, uint32_t AntIndex,
                                                 uint32_t ToneType, uint32_t ToneFreq,
                                                 uint32_t DcOffsetI, uint32_t DcOffsetQ,
                                                 uint32_t Power1db, uint32_t Power0_25Db,
                                                 uint32_t* out0, uint32_t* out1);
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_DBDCTXTone_r(
    int handle, unsigned ms_timeout, uint32_t DBDCIdx, uint32_t Band, uint32_t Control,
    uint32_t AntIndex, uint32_t ToneType, uint32_t ToneFreq, uint32_t DcOffsetI, uint32_t DcOffsetQ,
    uint32_t Power1db, uint32_t Power0_25Db, uint32_t* out0, uint32_t* out1);
// All five arguments are results and there is no input besides the timeout. Give five separate
// words, in this order, since the types do not tell one result from another.
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_GetAFactor(unsigned ms_timeout, uint32_t* FactorValue,
                                                 uint32_t* LDPCExtraSym, uint32_t* PEDisamp,
                                                 uint32_t* TXPEValue, uint32_t* LSIG);
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_GetAFactor_r(int handle, unsigned ms_timeout,
                                                   uint32_t* FactorValue, uint32_t* LDPCExtraSym,
                                                   uint32_t* PEDisamp, uint32_t* TXPEValue,
                                                   uint32_t* LSIG);
// Action chooses what is asked and InInfo goes with it as a number; only pOutInfo carries
// something back. It has no length beside it, so the room behind it must suit the chosen action.
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_GetTxInfo(unsigned ms_timeout, uint32_t Action,
                                                uint32_t InInfo, uint32_t* pOutInfo);
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_GetTxInfo_r(int handle, unsigned ms_timeout, uint32_t Action,
                                                  uint32_t InInfo, uint32_t* pOutInfo);

// --- Reception

VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_DBDCStartRXExt(unsigned ms_timeout, uint32_t Band,
                                                     uint32_t RxPath, uint8_t* pMAC, uint32_t StaID,
                                                     uint32_t Preamble, uint32_t LTFGI);
// RxPath is a 32-bit number here, but pMAC is an address without a length. The test library
// decides how many bytes it reads there, so the array must be complete before the call.
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_DBDCStartRXExt_r(int handle, unsigned ms_timeout,
                                                       uint32_t Band, uint32_t RxPath,
                                                       uint8_t* pMAC, uint32_t StaID,
                                                       uint32_t Preamble, uint32_t LTFGI);
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_DBDCStopRX(unsigned ms_timeout, uint32_t Band);
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_DBDCStopRX_r(int handle, unsigned ms_timeout, uint32_t Band);
// `AXRxInfo` gets the test library's own record. Known of it are the 32-bit numbers at bytes 60 and
// 84, the RSSI of antennas 0 and 1; at 444, the packets with a wrong check sequence; at 448, those
// received well; and the float at 460, the packet error rate.
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_GetAXRXInfoAll(unsigned ms_timeout, uint32_t InTypeMask,
                                                     uint32_t InBand, void* AXRxInfo);
// The last known field ends at 460 + 4 = 464, so a buffer below 464 bytes cannot hold the record,
// which may go on after that. Seen as 32-bit words, the known fields are numbers 15, 21, 111, 112
// and 115. Copy the last into a float: as an integer, a rate of 1.0 would read 1065353216.
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_GetAXRXInfoAll_r(int handle, unsigned ms_timeout,
                                                       uint32_t InTypeMask, uint32_t InBand,
                                                       void* AXRxInfo);
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_ResetTxRxCounterBand(unsigned ms_timeout, uint32_t BAND);
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_ResetTxRxCounterBand_r(int handle, unsigned ms_timeout,
                                                             uint32_t BAND);

// --- List mode. A table of segments has SegNum rows of ParamNum 32-bit words.

VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_ListModeTxSegment(
    unsigned ms_timeout, uint32_t FC, uint32_t Duration, uint32_t SegID, uint32_t txLength,
    uint8_t* bytes0, uint8_t* bytes1, uint8_t* bytes2, uint32_t value, uint32_t SegNum,
    uint32_t ParamNum, uint8_t* pListModeTxSegment);
// The table is passed as bytes, but its size is counted in rows and words. With SegNum 3 and
// ParamNum 10 it takes 3 * 10 * 4 = 120 bytes, and word 2 of row 1 starts at byte (1 * 10 + 2) * 4
// = 48. Build it from 32-bit words, not from one byte for each parameter.
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_ListModeTxSegment_r(
    int handle, unsigned ms_timeout, uint32_t FC, uint32_t Duration, uint32_t SegID,
    uint32_t txLength, uint8_t* bytes0, uint8_t* bytes1, uint8_t* bytes2, uint32_t value,
    uint32_t SegNum, uint32_t ParamNum, uint8_t* pListModeTxSegment);
// Start takes no table and no segment number, so what it runs must have been handed over before,
// by ListModeTxSegment. The same holds for ListModeRxStart and ListModeRxSegment.
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_ListModeTxStart(unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_ListModeTxStart_r(int handle, unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_ListModeTxStop(unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_ListModeTxStop_r(int handle, unsigned ms_timeout);
// No length goes with status, so its size is a matter between the caller and the test library. The
// pointer to bytes alone does not mean that a single byte is enough.
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_ListModeTxGetStatus(unsigned ms_timeout, uint8_t* status);
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_ListModeTxGetStatus_r(int handle, unsigned ms_timeout,
                                                            uint8_t* status);
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_ListModeRxSegment(unsigned ms_timeout, uint8_t* pOwnMac,
                                                        uint32_t SegNum, uint32_t ParamNum,
                                                        uint8_t* pListModeRxSegment);
// The table has the same form as for transmission, SegNum * ParamNum * 4 bytes, but ParamNum must
// be the one for reception, as it sets where each row begins. With a wrong ParamNum the first row
// can still look right while all later ones are shifted.
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_ListModeRxSegment_r(int handle, unsigned ms_timeout,
                                                          uint8_t* pOwnMac, uint32_t SegNum,
                                                          uint32_t ParamNum,
                                                          uint8_t* pListModeRxSegment);
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_ListModeRxStart(unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_ListModeRxStart_r(int handle, unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_ListModeRxStop(unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_ListModeRxStop_r(int handle, unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_ListModeRxGetStatus(unsigned ms_timeout, uint8_t* status);
VELK_API VELK_RESULT SP_VELK_WiFi_TVQ_ListModeRxGetStatus_r(int handle, unsigned ms_timeout,
                                                            uint8_t* status);

// --- Frequency offset, registers and NVRAM

VELK_API VELK_RESULT SP_VELK_WIFI_TVQ_SetFreqOffsetV3(unsigned ms_timeout, uint8_t ucFreqOffset,
                                                      uint32_t ulBand, uint32_t ulIndex,
                                                      uint32_t ulXtalMode);
// The offset has 8 bits and is unsigned: 300 arrives as 300 - 256 = 44, and -1 as 255.
// GetFreqOffset gives a 32-bit word, so check the range before passing such a value on.
VELK_API VELK_RESULT SP_VELK_WIFI_TVQ_SetFreqOffsetV3_r(int handle, unsigned ms_timeout,
                                                        uint8_t ucFreqOffset, uint32_t ulBand,
                                                        uint32_t ulIndex, uint32_t ulXtalMode);
VELK_API VELK_RESULT SP_VELK_WIFI_TVQ_GetFreqOffset(unsigned ms_timeout, uint32_t* FreqOffset,
                                                    uint32_t* Reserved0, uint32_t* Reserved1,
                                                    uint32_t* Reserved2);
VELK_API VELK_RESULT SP_VELK_WIFI_TVQ_GetFreqOffset_r(int handle, unsigned ms_timeout,
                                                      uint32_t* FreqOffset, uint32_t* Reserved0,
                                                      uint32_t* Reserved1, uint32_t* Reserved2);
// The signature is that of GetFreqOffset, so the compiler cannot tell when one is called or bound
// for the other. The reserved arguments are addresses in both and each needs a word.
VELK_API VELK_RESULT SP_VELK_WIFI_TVQ_GetFreqOffsetC2(unsigned ms_timeout, uint32_t* FreqOffset,
                                                      uint32_t* Reserved0, uint32_t* Reserved1,
                                                      uint32_t* Reserved2);
VELK_API VELK_RESULT SP_VELK_WIFI_TVQ_GetFreqOffsetC2_r(int handle, unsigned ms_timeout,
                                                        uint32_t* FreqOffset, uint32_t* Reserved0,
                                                        uint32_t* Reserved1, uint32_t* Reserved2);
VELK_API VELK_RESULT SP_VELK_WIFI_TVQ_MacRegWrite(unsigned ms_timeout, uint32_t address,
                                                  uint32_t value);
VELK_API VELK_RESULT SP_VELK_WIFI_TVQ_MacRegWrite_r(int handle, unsigned ms_timeout,
                                                    uint32_t address, uint32_t value);
// The results go to an array of 32-bit words, and count comes after it, at the end. The array has
// to be large enough for the count, since the count is the only thing that tells the test library
// how much to deliver.
VELK_API VELK_RESULT SP_VELK_WIFI_TVQ_MacRegBulkRead(unsigned ms_timeout, uint32_t address,
                                                     uint32_t* values, uint32_t count);
VELK_API VELK_RESULT SP_VELK_WIFI_TVQ_MacRegBulkRead_r(int handle, unsigned ms_timeout,
                                                       uint32_t address, uint32_t* values,
                                                       uint32_t count);
VELK_API VELK_RESULT SP_VELK_WIFI_TVQ_RfRegWriteV2(unsigned ms_timeout, uint32_t WFSel,
                                                   uint32_t Offset, uint32_t Data);
VELK_API VELK_RESULT SP_VELK_WIFI_TVQ_RfRegWriteV2_r(int handle, unsigned ms_timeout,
                                                     uint32_t WFSel, uint32_t Offset,
                                                     uint32_t Data);
VELK_API VELK_RESULT SP_VELK_WIFI_TVQ_RfRegReadV2(unsigned ms_timeout, uint32_t first,
                                                  uint32_t second, uint32_t* value);
VELK_API VELK_RESULT SP_VELK_WIFI_TVQ_RfRegReadV2_r(int handle, unsigned ms_timeout, uint32_t first,
                                                    uint32_t second, uint32_t* value);
// The count again comes last, after the array. Without it the arguments are those of RfRegReadV2,
// where `value` is a single word.
VELK_API VELK_RESULT SP_VELK_WIFI_TVQ_RfRegBulkReadV2(unsigned ms_timeout, uint32_t first,
                                                      uint32_t second, uint32_t* values,
                                                      uint32_t count);
VELK_API VELK_RESULT SP_VELK_WIFI_TVQ_RfRegBulkReadV2_r(int handle, unsigned ms_timeout,
                                                        uint32_t first, uint32_t second,
                                                        uint32_t* values, uint32_t count);
// Four separate words and a run of bytes come back. The bytes have no length beside them, so the
// caller must know from the test library how much room they need. The matching member of WFMSTRoot
// is spelled GetNVRAMInfo.
VELK_API VELK_RESULT SP_VELK_WIFI_TVQ_GetNvramInfo(unsigned ms_timeout, uint32_t* word0,
                                                   uint32_t* word1, uint32_t* word2,
                                                   uint32_t* word3, uint8_t* bytes);
VELK_API VELK_RESULT SP_VELK_WIFI_TVQ_GetNvramInfo_r(int handle, unsigned ms_timeout,
                                                     uint32_t* word0, uint32_t* word1,
                                                     uint32_t* word2, uint32_t* word3,
                                                     uint8_t* bytes);

// --- What the test library must offer
//
// It exports each function of this record, with "TVQ_" before the name and without the first
// argument. They give 1 for success. It also exports `WFMSTRoot* createWFMST(void)`, which makes an
// instance that is independent of all others, or gives NULL.

// Sends a command to the chip, from within the function that follows its registration. `output` has
// room for 1500 bytes. Gives the length of the answer, 0 for none. The answer's first four bytes
// are left out, and four zeros end it instead.
typedef uint32_t (*TVQ_Callback)(uint32_t dataCmd, uint8_t* pData, uint32_t dataLen,
                                 uint8_t* output, void* reserveDate);

// The test library makes this record, so the order and the types of the members are a binary
// agreement with it. There are 45 slots of pointer size: with 8-byte pointers OpenAdapter is at
// byte 16 and SetMaxPacExt at 352. Inserting or sorting members makes each later call reach a
// wrong function. No calling convention is named, so the compiler's default applies.
typedef struct WFMSTRoot {
  // Pass this pointer and not the address of the record: `root->OpenAdapter(root->context)`. The
  // exported functions lack this argument, so they cannot tell one user from another, which only
  // separate instances can.
  void* context;  // the first argument of all
  // Register first, then call the function whose commands the callback is to carry. On the same
  // instance no other registration may come between the two, or the commands would go to the other
  // callback. For an answer of 100 bytes the callback puts bytes 4 to 99 at the start of output,
  // and four zeros after these 96.
  int32_t (*RegisterCallBack)(void*, TVQ_Callback, void* reserveDate);
  // Like the other members this gives 1 for success, so a test for zero, as is usual in C, would
  // turn the meaning round. The number has to be translated before it leaves as a VELK_RESULT.
  int32_t (*OpenAdapter)(void*);
  int32_t (*CloseAdapter)(void*);
  // The type CapBuffer serves only to name the first fields. The function gets an address, so the
  // room behind it is not limited to the 92 bytes of the struct.
  int32_t (*GetChipCapability)(void*, CapBuffer*, uint32_t*);
  int32_t (*SetTxPath)(void*, uint8_t);
  int32_t (*SetRxPath)(void*, uint8_t);
  int32_t (*SetTxPathv2)(void*, uint8_t, uint32_t);
  int32_t (*SetRxPathv2)(void*, uint8_t, uint32_t);
  int32_t (*SetTxPowerExt)(void*, uint32_t, uint32_t, uint32_t, uint32_t, uint32_t);
  // Set stands before Cap here, while the functions above are declared the other way round. The
  // order here is the one that counts for the layout. If the two were exchanged, a number would be
  // used as the address for the result.
  int32_t (*AntSwapSet)(void*, uint32_t, uint32_t);
  int32_t (*AntSwapCap)(void*, uint32_t, uint32_t*);
  int32_t (*SetFreqOffsetV3)(void*, uint8_t, uint32_t, uint32_t, uint32_t);
  int32_t (*GetAXRXInfoAll)(void*, uint32_t, uint32_t, void*);
  int32_t (*ResetTxRxCounterBand)(void*, uint32_t);
  int32_t (*GetTxInfo)(void*, uint32_t, uint32_t, uint32_t*);
  int32_t (*MacRegWrite)(void*, uint32_t, uint32_t);
  int32_t (*MacRegBulkRead)(void*, uint32_t, uint32_t*, uint32_t);
  // RfRegReadV2, RfRegBulkReadV2 and RfRegWriteV2 each take two numbers first, but go on
  // differently: an address, an address with a count, and a plain value.
  int32_t (*RfRegReadV2)(void*, uint32_t, uint32_t, uint32_t*);
  int32_t (*RfRegBulkReadV2)(void*, uint32_t, uint32_t, uint32_t*, uint32_t);
  int32_t (*RfRegWriteV2)(void*, uint32_t, uint32_t, uint32_t);
  int32_t (*SetRUSettings)(void*, uint32_t, uint32_t, uint32_t, uint8_t*, uint32_t*, uint8_t*,
                           uint32_t*);
  int32_t (*SetRUSettingsV2_Alias)(void*, uint32_t, uint32_t, uint32_t, uint32_t, uint32_t,
                                   uint8_t*, uint32_t*, uint8_t*, uint32_t*, uint8_t*, uint32_t*,
                                   uint8_t*, uint32_t*);
  int32_t (*SetBandMode)(void*, uint32_t, uint32_t, uint32_t, uint32_t);
  int32_t (*DBDCStartTX)(void*, uint32_t, uint32_t, uint32_t, uint32_t, uint32_t, uint32_t,
                         uint32_t, uint32_t, uint32_t, uint32_t, uint32_t, uint32_t, uint32_t,
                         uint32_t, uint32_t*, uint32_t*, uint32_t*);
  int32_t (*ListModeTxSegment)(void*, uint32_t, uint32_t, uint32_t, uint32_t, uint8_t*, uint8_t*,
                               uint8_t*, uint32_t, uint32_t, uint32_t, uint8_t*);
  int32_t (*ListModeTxStart)(void*);
  int32_t (*ListModeTxStop)(void*);
  int32_t (*ListModeTxGetStatus)(void*, uint8_t*);
  int32_t (*ListModeRxSegment)(void*, uint8_t*, uint32_t, uint32_t, uint8_t*);
  int32_t (*ListModeRxStart)(void*);
  int32_t (*ListModeRxStop)(void*);
  int32_t (*ListModeRxGetStatus)(void*, uint8_t*);
  // This member is well apart from DBDCStartTX, with the list mode between them. Keep it here;
  // grouping the members by subject would break the layout.
  int32_t (*DBDCStopTX)(void*, uint32_t, uint32_t*, uint32_t*, uint32_t*);
  int32_t (*DBDCStartRXExt)(void*, uint32_t, uint32_t, uint8_t*, uint32_t, uint32_t, uint32_t);
  int32_t (*DBDCTXTone)(void*, uint32_t, uint32_t, uint32_t, uint32_t, uint32_t, uint32_t, uint32_t,
                        uint32_t, uint32_t, uint32_t, uint32_t*, uint32_t*);
  int32_t (*DBDCContinuousTX)(void*, uint32_t, uint32_t, uint32_t, uint32_t, uint32_t, uint32_t,
                              uint32_t, uint32_t, uint32_t, uint32_t*, uint32_t*);
  int32_t (*DBDCStopRX)(void*, uint32_t);
  int32_t (*DBDCSetChannel)(void*, uint32_t, uint32_t, uint32_t, uint32_t, uint32_t, uint32_t,
                            uint32_t, uint32_t, uint32_t);
  int32_t (*DBDCSetTXContent)(void*, uint32_t, uint32_t, uint32_t, uint32_t, uint32_t, uint32_t,
                              uint32_t, uint8_t*, uint8_t*, uint8_t*, uint8_t*, uint32_t, uint32_t,
                              uint32_t);
  // The exports are named after the members, so the name to look up is TVQ_GetNVRAMInfo, in this
  // spelling. Looking up a symbol distinguishes capitals, and the spelling of
  // SP_VELK_WIFI_TVQ_GetNvramInfo would not find it.
  int32_t (*GetNVRAMInfo)(void*, uint32_t*, uint32_t*, uint32_t*, uint32_t*, uint8_t*);
  int32_t (*GetAFactor)(void*, uint32_t*, uint32_t*, uint32_t*, uint32_t*, uint32_t*);
  // This member and the next have the same type, so only their order keeps them apart. An exchange
  // would compile and run, but give the result of the other function.
  int32_t (*GetFreqOffset)(void*, uint32_t*, uint32_t*, uint32_t*, uint32_t*);
  int32_t (*GetFreqOffsetC2)(void*, uint32_t*, uint32_t*, uint32_t*, uint32_t*);
  int32_t (*SetMaxPacExt)(void*, uint32_t, uint32_t, uint32_t, uint32_t);
} WFMSTRoot;

#endif
