// The records of the Bluetooth radios.
#include "ApVELK/NVRAM/Records/ap_codec.h"

namespace {

// One name for the three later chips; a target's database lays it out for its own.
constexpr char kComboStruct[] = "ap_nvram_btradio_qx2710_struct";
constexpr int kShortQx2730 = offsetof(NVRAM_BTRADIO_QX2730_S, CoexAdjust);

void MoveQx2730(RecordMover& mover, NVRAM_BTRADIO_QX2730_S& radio) {
  if (mover.size() == sizeof radio) return mover.Move({}, &radio);
  mover.Move(
      {}, &radio,
      {LeftOut("CoexAdjust"), LeftOut("Reserved1"), LeftOut("Reserved2"), LeftOut("Reserved3"),
       LeftOut("Reserved4"), LeftOut("Reserved5"), LeftOut("Reserved6")});
}

VELK_RESULT QueryChip(const NvramDatabase& database, BT_CHIP_ID_E* chip) {
  if (chip == nullptr) return VELK_INVALID_ARGUMENTS;
  const edb::StructDef* const record = database.FindStruct(kComboStruct);
  if (record == nullptr) {
    database.trace().Error().Print("Get structure size from NVRAM fail!");
    return VELK_INTERNAL_DB_ERROR;
  }
  database.trace().Info().Print("BT NVRAM struct size: %d", record->size);
  switch (record->size) {
    case sizeof(NVRAM_BTRADIO_QX2720_S):
      *chip = BT_CHIP_ID_QX2720;
      return VELK_SUCCESS;
    case kShortQx2730:
    case sizeof(NVRAM_BTRADIO_QX2730_S):
      *chip = BT_CHIP_ID_QX2730;
      return VELK_SUCCESS;
    default:
      return VELK_INTERNAL_DB_ERROR;
  }
}

// Of a longer Codec only the first byte has a place in the caller's record.
constexpr MemberRule kCodecMayBeMissing[] = {MayBeMissing("Codec")};

constexpr Codec<nvram_ef_btradio_rfmd3500_struct> kRfmd3500{{"nvram_ef_btradio_rfmd3500_struct"}};
constexpr Codec<nvram_ef_btradio_qx2700_struct> kQx2700{{"nvram_ef_btradio_qx2700_struct"}};
constexpr Codec<NVRAM_BTRADIO_QX2720_S> kQx2720{
    {.struct_name = kComboStruct, .rules = kCodecMayBeMissing}};
constexpr Codec<NVRAM_BTRADIO_QX2730_S> kQx2730{{kComboStruct}, MoveQx2730};
constexpr Codec<NVRAM_BTRADIO_QX2740_S> kQx2740{{kComboStruct}};

}  // namespace

VELK_RESULT SP_VELK_NVRAM_BT_QueryChipByStructSize_r(int handle, BT_CHIP_ID_E* chip) {
  return WithNvramDatabase(handle, __func__, kApNvram, QueryChip, chip);
}

VELK_RESULT SP_VELK_NVRAM_BT_Compose_RFMD3500Radio_r(int handle,
                                                     const nvram_ef_btradio_rfmd3500_struct* radio,
                                                     char* buf, int buf_len) {
  return kRfmd3500.Compose(OnAp(handle, __func__), radio, buf, buf_len);
}

VELK_RESULT SP_VELK_NVRAM_BT_Decompose_RFMD3500Radio_r(int handle,
                                                       nvram_ef_btradio_rfmd3500_struct* radio,
                                                       const char* buf, int buf_len) {
  return kRfmd3500.Decompose(OnAp(handle, __func__), radio, buf, buf_len);
}

VELK_RESULT SP_VELK_NVRAM_BT_Compose_QX2700Radio_r(int handle,
                                                   const nvram_ef_btradio_qx2700_struct* radio,
                                                   char* buf, int buf_len) {
  return kQx2700.Compose(OnAp(handle, __func__), radio, buf, buf_len);
}

VELK_RESULT SP_VELK_NVRAM_BT_Decompose_QX2700Radio_r(int handle,
                                                     nvram_ef_btradio_qx2700_struct* radio,
                                                     const char* buf, int buf_len) {
  return kQx2700.Decompose(OnAp(handle, __func__), radio, buf, buf_len);
}

VELK_RESULT SP_VELK_NVRAM_BT_Compose_QX2720Radio_r(int handle, const NVRAM_BTRADIO_QX2720_S* radio,
                                                   char* buf, int buf_len) {
  return kQx2720.Compose(OnAp(handle, __func__), radio, buf, buf_len);
}

VELK_RESULT SP_VELK_NVRAM_BT_Decompose_QX2720Radio_r(int handle, NVRAM_BTRADIO_QX2720_S* radio,
                                                     const char* buf, int buf_len) {
  return kQx2720.Decompose(OnAp(handle, __func__), radio, buf, buf_len);
}

VELK_RESULT SP_VELK_NVRAM_BT_Compose_QX2730Radio_r(int handle, const NVRAM_BTRADIO_QX2730_S* radio,
                                                   char* buf, int buf_len) {
  return kQx2730.Compose(OnAp(handle, __func__), radio, buf, buf_len);
}

VELK_RESULT SP_VELK_NVRAM_BT_Decompose_QX2730Radio_r(int handle, NVRAM_BTRADIO_QX2730_S* radio,
                                                     const char* buf, int buf_len) {
  return kQx2730.Decompose(OnAp(handle, __func__), radio, buf, buf_len);
}

VELK_RESULT SP_VELK_NVRAM_BT_Compose_QX2740Radio_r(int handle, const NVRAM_BTRADIO_QX2740_S* radio,
                                                   char* buf, int buf_len) {
  return kQx2740.Compose(OnAp(handle, __func__), radio, buf, buf_len);
}

VELK_RESULT SP_VELK_NVRAM_BT_Decompose_QX2740Radio_r(int handle, NVRAM_BTRADIO_QX2740_S* radio,
                                                     const char* buf, int buf_len) {
  return kQx2740.Decompose(OnAp(handle, __func__), radio, buf, buf_len);
}
