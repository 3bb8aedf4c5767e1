// Where tools that were built with older headers expect the members.
#include "sp_velk/nvram_record_types.h"

static_assert(sizeof(FILE_CUSTOM_HDCP_KEY_STRUCT) == 287);
static_assert(sizeof(WiFi_TxALC_2400M_S) == 4);
static_assert(sizeof(BT_CHIP_ID_E) == 4);

static_assert(sizeof(nvram_ef_btradio_rfmd3500_struct) == 150);
static_assert(offsetof(nvram_ef_btradio_rfmd3500_struct, MinEncryptionSize) == 6);
static_assert(offsetof(nvram_ef_btradio_rfmd3500_struct, MaxEncryptionSize) == 7);
static_assert(offsetof(nvram_ef_btradio_rfmd3500_struct, HCITransportLayerParameters) == 8);
static_assert(offsetof(nvram_ef_btradio_rfmd3500_struct, FixedPIN) == 11);
static_assert(offsetof(nvram_ef_btradio_rfmd3500_struct, FixedPINLength) == 27);
static_assert(offsetof(nvram_ef_btradio_rfmd3500_struct, SleepEnableMask) == 28);
static_assert(offsetof(nvram_ef_btradio_rfmd3500_struct, LowPowerClockParameter) == 29);
static_assert(offsetof(nvram_ef_btradio_rfmd3500_struct, PowerControlConfiguration) == 37);
static_assert(offsetof(nvram_ef_btradio_rfmd3500_struct, SleepControlParameters) == 50);
static_assert(offsetof(nvram_ef_btradio_rfmd3500_struct, DebugControl) == 62);
static_assert(offsetof(nvram_ef_btradio_rfmd3500_struct, LCandRMOverrideEnable) == 66);
static_assert(offsetof(nvram_ef_btradio_rfmd3500_struct, RadioRegisterOverride) == 70);
static_assert(offsetof(nvram_ef_btradio_rfmd3500_struct, CodecConfiguration) == 76);
static_assert(offsetof(nvram_ef_btradio_rfmd3500_struct, CVSDGainVolumeSettings) == 84);
static_assert(offsetof(nvram_ef_btradio_rfmd3500_struct, VoiceSettings) == 90);
static_assert(offsetof(nvram_ef_btradio_rfmd3500_struct, UserBaudRate) == 92);
static_assert(offsetof(nvram_ef_btradio_rfmd3500_struct, LowPowerDriftRate) == 95);
static_assert(offsetof(nvram_ef_btradio_rfmd3500_struct, MaxTxPowerLevel) == 96);
static_assert(offsetof(nvram_ef_btradio_rfmd3500_struct, AdaptiveFrequencyHoppingParameters) == 97);
static_assert(offsetof(nvram_ef_btradio_rfmd3500_struct, BufferSize) == 126);
static_assert(offsetof(nvram_ef_btradio_rfmd3500_struct, GpioMapping) == 130);
static_assert(offsetof(nvram_ef_btradio_rfmd3500_struct, GpioPolarity) == 146);

static_assert(sizeof(nvram_ef_btradio_qx2700_struct) == 141);
static_assert(offsetof(nvram_ef_btradio_qx2700_struct, ClassOfDevice) == 6);
static_assert(offsetof(nvram_ef_btradio_qx2700_struct, LinkKeyType) == 9);
static_assert(offsetof(nvram_ef_btradio_qx2700_struct, UnitKey) == 10);
static_assert(offsetof(nvram_ef_btradio_qx2700_struct, Encryption) == 26);
static_assert(offsetof(nvram_ef_btradio_qx2700_struct, PinCodeType) == 29);
static_assert(offsetof(nvram_ef_btradio_qx2700_struct, Voice) == 30);
static_assert(offsetof(nvram_ef_btradio_qx2700_struct, Codec) == 32);
static_assert(offsetof(nvram_ef_btradio_qx2700_struct, Radio) == 33);
static_assert(offsetof(nvram_ef_btradio_qx2700_struct, Sleep) == 63);
static_assert(offsetof(nvram_ef_btradio_qx2700_struct, MainOscillatorInfo) == 69);
static_assert(offsetof(nvram_ef_btradio_qx2700_struct, LPOInfo) == 74);
static_assert(offsetof(nvram_ef_btradio_qx2700_struct, AFH) == 78);
static_assert(offsetof(nvram_ef_btradio_qx2700_struct, PTA) == 87);
static_assert(offsetof(nvram_ef_btradio_qx2700_struct, WDT) == 136);
static_assert(offsetof(nvram_ef_btradio_qx2700_struct, Debug) == 138);
static_assert(offsetof(nvram_ef_btradio_qx2700_struct, UART) == 139);

static_assert(sizeof(NVRAM_BTRADIO_QX2720_S) == 8);
static_assert(offsetof(NVRAM_BTRADIO_QX2720_S, CapId) == 6);
static_assert(offsetof(NVRAM_BTRADIO_QX2720_S, Codec) == 7);

static_assert(sizeof(NVRAM_BTRADIO_QX2730_S) == 64);
static_assert(offsetof(NVRAM_BTRADIO_QX2730_S, Voice) == 6);
static_assert(offsetof(NVRAM_BTRADIO_QX2730_S, Codec) == 8);
static_assert(offsetof(NVRAM_BTRADIO_QX2730_S, Radio) == 12);
static_assert(offsetof(NVRAM_BTRADIO_QX2730_S, Sleep) == 18);
static_assert(offsetof(NVRAM_BTRADIO_QX2730_S, BtFTR) == 25);
static_assert(offsetof(NVRAM_BTRADIO_QX2730_S, TxPWOffset) == 27);
static_assert(offsetof(NVRAM_BTRADIO_QX2730_S, CoexAdjust) == 30);
static_assert(offsetof(NVRAM_BTRADIO_QX2730_S, Reserved1) == 36);
static_assert(offsetof(NVRAM_BTRADIO_QX2730_S, Reserved2) == 38);
static_assert(offsetof(NVRAM_BTRADIO_QX2730_S, Reserved3) == 40);
static_assert(offsetof(NVRAM_BTRADIO_QX2730_S, Reserved4) == 44);
static_assert(offsetof(NVRAM_BTRADIO_QX2730_S, Reserved5) == 48);
static_assert(offsetof(NVRAM_BTRADIO_QX2730_S, Reserved6) == 56);

static_assert(sizeof(NVRAM_BTRADIO_QX2740_S) == 96);
static_assert(offsetof(NVRAM_BTRADIO_QX2740_S, CapId) == 6);
static_assert(offsetof(NVRAM_BTRADIO_QX2740_S, LinkKeyType) == 7);
static_assert(offsetof(NVRAM_BTRADIO_QX2740_S, UintKey) == 8);
static_assert(offsetof(NVRAM_BTRADIO_QX2740_S, Encryption) == 24);
static_assert(offsetof(NVRAM_BTRADIO_QX2740_S, PinCodeType) == 27);
static_assert(offsetof(NVRAM_BTRADIO_QX2740_S, Voice) == 28);
static_assert(offsetof(NVRAM_BTRADIO_QX2740_S, Codec) == 30);
static_assert(offsetof(NVRAM_BTRADIO_QX2740_S, Radio) == 34);
static_assert(offsetof(NVRAM_BTRADIO_QX2740_S, Sleep) == 40);
static_assert(offsetof(NVRAM_BTRADIO_QX2740_S, BtFTR) == 47);
static_assert(offsetof(NVRAM_BTRADIO_QX2740_S, TxPWOffset) == 49);
static_assert(offsetof(NVRAM_BTRADIO_QX2740_S, ECLK_SEL) == 52);
static_assert(offsetof(NVRAM_BTRADIO_QX2740_S, Reserved1) == 53);
static_assert(offsetof(NVRAM_BTRADIO_QX2740_S, Reserved2) == 54);
static_assert(offsetof(NVRAM_BTRADIO_QX2740_S, Reserved3) == 56);
static_assert(offsetof(NVRAM_BTRADIO_QX2740_S, Reserved4) == 60);
static_assert(offsetof(NVRAM_BTRADIO_QX2740_S, Reserved5) == 64);
static_assert(offsetof(NVRAM_BTRADIO_QX2740_S, Reserved6) == 80);
