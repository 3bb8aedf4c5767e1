// The NVRAM records that only the application processor has, as callers hold them.
// sp_velk/nvram_records.h turns them into the bytes of a target's NVRAM, and back.
#ifndef SP_VELK_NVRAM_RECORD_TYPES_H
#define SP_VELK_NVRAM_RECORD_TYPES_H

#include "velk/types.h"

typedef struct FILE_CUSTOM_HDCP_KEY_STRUCT {
  uint8_t HdcpKeyArray[287] VELK_SECRET;
} FILE_CUSTOM_HDCP_KEY_STRUCT;

// --- Wi-Fi

typedef struct WiFi_MacAddress_S {
  uint8_t aucMacAddress[6];
} WiFi_MacAddress_S;

typedef struct WiFi_TxPower_2400M_S {
  uint8_t CCKTxPWR[14];
  uint8_t OFDMTxPWR[14];
} WiFi_TxPower_2400M_S;

typedef struct WiFi_TxPower_5000M_S {
  uint8_t TxPWR[34];
} WiFi_TxPower_5000M_S;

typedef struct WiFi_DAC_DC_Offset_S {
  uint8_t i_ch_offset;
  uint8_t q_ch_offset;
} WiFi_DAC_DC_Offset_S;

// Automatic level control at 2.4 GHz: its values, and the output powers in dB.
typedef struct WiFi_ALC_2400M_S {
  uint8_t txAlcCCK[14];
  uint8_t txOutputPowerDBCCK[14];
  uint8_t txAlcOFDM[8][14];
  uint8_t txOutputPowerDBOFDM[8][14];
} WiFi_ALC_2400M_S;

// Its two slopes.
typedef struct WiFi_TxALC_2400M_S {
  uint8_t alcSlop1Divider;
  uint8_t alcSlop1Dividend;
  uint8_t alcSlop2Divider;
  uint8_t alcSlop2Dividend;
} WiFi_TxALC_2400M_S;

// --- Bluetooth, a record for each radio chip

typedef enum BT_CHIP_ID_E VELK_ENUM {
  BT_CHIP_ID_QX2720 = 0,
  BT_CHIP_ID_QX2730 = 3,
} BT_CHIP_ID_E;

typedef struct nvram_ef_btradio_rfmd3500_struct {
  uint8_t BluetoothAddress[6];
  uint8_t MinEncryptionSize[1];
  uint8_t MaxEncryptionSize[1];
  uint8_t HCITransportLayerParameters[3];
  uint8_t FixedPIN[16] VELK_SECRET;
  uint8_t FixedPINLength[1];
  uint8_t SleepEnableMask[1];
  uint8_t LowPowerClockParameter[8];
  uint8_t PowerControlConfiguration[13];
  uint8_t SleepControlParameters[12];
  uint8_t DebugControl[4];
  uint8_t LCandRMOverrideEnable[4];
  uint8_t RadioRegisterOverride[6];
  uint8_t CodecConfiguration[8];
  uint8_t CVSDGainVolumeSettings[6];
  uint8_t VoiceSettings[2];
  uint8_t UserBaudRate[3];
  uint8_t LowPowerDriftRate[1];
  uint8_t MaxTxPowerLevel[1];
  uint8_t AdaptiveFrequencyHoppingParameters[29];
  uint8_t BufferSize[4];
  uint8_t GpioMapping[16];
  uint8_t GpioPolarity[4];
} nvram_ef_btradio_rfmd3500_struct;

typedef struct nvram_ef_btradio_qx2700_struct {
  uint8_t BDAddr[6];
  uint8_t ClassOfDevice[3];
  uint8_t LinkKeyType[1];
  uint8_t UnitKey[16] VELK_SECRET;
  uint8_t Encryption[3];
  uint8_t PinCodeType[1];
  uint8_t Voice[2];
  uint8_t Codec[1];
  uint8_t Radio[30];
  uint8_t Sleep[6];
  uint8_t MainOscillatorInfo[5];
  uint8_t LPOInfo[4];
  uint8_t AFH[9];
  uint8_t PTA[49];
  uint8_t WDT[2];
  uint8_t Debug[1];
  uint8_t UART[2];
} nvram_ef_btradio_qx2700_struct;

typedef struct NVRAM_BTRADIO_QX2720_S {
  uint8_t addr[6];
  uint8_t CapId[1];
  uint8_t Codec[1];
} NVRAM_BTRADIO_QX2720_S;

typedef struct NVRAM_BTRADIO_QX2730_S {
  uint8_t addr[6];
  uint8_t Voice[2];
  uint8_t Codec[4];
  uint8_t Radio[6];
  uint8_t Sleep[7];
  uint8_t BtFTR[2];
  uint8_t TxPWOffset[3];
  // From here on only with a buffer of exactly 64 bytes.
  uint8_t CoexAdjust[6];
  uint8_t Reserved1[2];
  uint8_t Reserved2[2];
  uint8_t Reserved3[4];
  uint8_t Reserved4[4];
  uint8_t Reserved5[8];
  uint8_t Reserved6[8];
} NVRAM_BTRADIO_QX2730_S;

typedef struct NVRAM_BTRADIO_QX2740_S {
  uint8_t addr[6];
  uint8_t CapId[1];
  uint8_t LinkKeyType[1];
  uint8_t UintKey[16] VELK_SECRET;
  uint8_t Encryption[3];
  uint8_t PinCodeType[1];
  uint8_t Voice[2];
  uint8_t Codec[4];
  uint8_t Radio[6];
  uint8_t Sleep[7];
  uint8_t BtFTR[2];
  uint8_t TxPWOffset[3];
  uint8_t ECLK_SEL[1];
  uint8_t Reserved1[1];
  uint8_t Reserved2[2];
  uint8_t Reserved3[4];
  uint8_t Reserved4[4];
  uint8_t Reserved5[16];
  uint8_t Reserved6[16];
} NVRAM_BTRADIO_QX2740_S;

#endif
