// A chip's eFuses: bits that can be blown once, and that decide how it boots and whom it trusts.
//
// NOTHING CAN BE UNDONE. A wrong bit may lock the chip's owner out for good. These functions have
// been tried against the simulated chip alone: try each request on a device that you can spare.
//
// A blow is planned whole. It is refused, and no fuse changes, with
//   S_INVALID_ARGUMENTS    no fuses are known for this chip on this link; a text or a name is
//                          missing or malformed; a value has bits that its fuses lack; two requests
//                          for the same fuses differ; an option of brom.ini is no whole number, or
//                          a voltage that can't be set, or is lost by a slip or with the file;
//                          locks are asked for without anything to lock (but see AllowEmptyWrite)
//   S_UNSUPPORTED_OPERATION              target.ini has no EfuseUnlockWord, or the link doesn't
//                                        reach the supply
//   S_BROM_EFUSE_DATA_PROCESS_ERROR      a public key that isn't whole, on some chips; on the older
//                                        chips any malformed text
//   S_BROM_EFUSE_REG_NO_MATCH_WITH_TARGET   a text of the wrong length, on the older chips
//   S_BROM_EFUSE_VALUE_IS_NOT_ZERO       a fuse is blown that the value needs as 0, or a lock holds
//                                        one at 0 that it needs as 1; on the older chips also a
//                                        word of a key or hash that is half blown
//   S_BROM_EFUSE_ALREADY_BROKEN          the chip has the broken mark
// Once it has begun, it may end with
//   S_BROM_EFUSE_BLOW_PARTIAL            a fuse stayed 0 (ask again), or is weak (discard the chip)
//   S_BROM_EFUSE_BLOW_ERROR              a fuse that nobody asked for is 1: the chip is marked,
//                                        unless this call has blown nothing yet
//   S_BROM_EFUSE_UNKNOW_EXCEPTION_WITHOUT_EFUSE_VERIFY   an answer was wrong, or wasn't the same
//                                        twice: ask again, which verifies anew
// The older chips (QX2610, QX2630, QX2640, QX2670) say S_BROM_EFUSE_BLOW_ERROR also where others
// say S_BROM_EFUSE_ALREADY_BROKEN or S_BROM_EFUSE_BLOW_PARTIAL, and are marked for the latter, too.
//
// Asking again for what is blown succeeds. The older chips add a flag to those that are blown; on
// the others a request must repeat the blown flags of its register. A setting that the chip doesn't
// have is left out, with a warning in the log.
//
// When the link breaks during a blow, the port is closed, as the target might take further bytes
// for fuse data. Switch the target off, also when the tool was killed, as by Ctrl+C: the next
// connect begins with bytes that a waiting target would burn. The same call on that connection
// blows what is missing, and verifies everything before it locks anything. A cut between a value
// and its ECC can't be seen afterwards: AllowEmptyWrite=1 writes all of it again. Where the chip's
// ECC was still off, only a request with locks switches it on, and none does once a second call has
// finished a value, except on QX2690. The stop word never makes such a cut: let Ctrl+C set it.
#ifndef BURNKIT_EFUSE_H
#define BURNKIT_EFUSE_H

#include "burnkit/status.h"
#include "burnkit/types.h"

// Only EFUSE_FLAG_SET means yes. A read stores one of the two.
typedef uint32_t EfuseFlag;
#define EFUSE_FLAG_SET 0x5AC3E1B4u
#define EFUSE_FLAG_CLEAR 0x00000000u

// A blow takes text: exactly two hexadecimal digits for each byte, "00A1FF" or "0x00, 0xA1, 0xFF".
// A read stores the bytes in that order. The length beside it is then the buffer's size, and
// becomes the count of bytes: 0 when the buffer is too small or the chip hasn't the value. So set
// it anew before each read. Whether a value is blown, its bytes tell, not the flag that asks for
// it. The older chips leave such lengths and flags as they are.
typedef union EfuseData {
  const char* text;
  void* buffer;
} EfuseData;

typedef struct EfuseCommonArg {
  EfuseFlag emmc_boot_dis;
  EfuseFlag nand_boot_dis;
  EfuseFlag nand_boot_speedup;
  EfuseFlag usbdl_type_blow;  // blows bit 0 of usbdl_type
  uint32_t usbdl_type;        // read only: 0 to 3
  EfuseFlag usb_id_blow;      // neither id may be 0, except on the older chips
  uint16_t usb_pid;
  uint16_t usb_vid;
  // The older chips have 6 spare bytes. QX2590 has 8, instead of USB ids. QX3230, QX3240, QX3250,
  // QX3280 and QX3390 have an HDMI key of 16 bytes here. For 8 and 16 a blow needs spare_len too.
  EfuseFlag spare_blow;
  uint32_t reserved[4];
  uint32_t spare_len;
  EfuseData spare;
  EfuseFlag ctrl_bit10;  // no chip takes it: it is refused or left out
} EfuseCommonArg;

typedef struct EfuseSecureArg {
  EfuseFlag acc_en;
  EfuseFlag ack_en;
  EfuseFlag sbc_en;        // secure boot
  EfuseFlag daa_en;        // download agents must be signed
  EfuseFlag sla_en;        // hosts must answer a challenge
  EfuseFlag root_cert_en;  // blown on the older chips, QX2600 and QX2030
  EfuseFlag jtag_dis;
  EfuseFlag ac_key_blow;
  uint32_t reserved1[2];
  uint32_t ac_key_len;
  EfuseData ac_key;  // 16 bytes
  EfuseFlag sbc_pubk_hash_blow;
  uint32_t sbc_pubk_hash_len;
  uint8_t* sbc_pubk_hash;  // read only: 32 bytes. Other tools' hashes of the key differ
  EfuseFlag sw_jtag_con;   // read only
  // The RSA key of 1024 or 2048 bits whose hash is blown, in hexadecimal: the usual exponent,
  // 65537, is "010001". "65537" is refused. Give the modulus without the 00 that openssl prints
  // before it, and byte by byte: a dump in longer words (od -x, hexdump) mostly has another order.
  // That passes half of the time, and a wrong digit nearly always: the hash is then another key's.
  const char* sbc_pubk_exponent;
  uint32_t reserved2;
  const char* sbc_pubk_modulus;
  uint32_t reserved3[18];
  EfuseFlag sw_jtag_con_blow;  // on QX2600 and QX2030 it is bit 7 instead, and is read here
  EfuseFlag sec_ctrl_bit8;
  EfuseFlag sec_ctrl_bit9;  // read on QX2990
  EfuseFlag sec_ctrl_bit11;
} EfuseSecureArg;

// Locks are blown last, after all else was verified.
typedef struct EfuseLockArg {
  EfuseFlag ctrl_lock;
  EfuseFlag usbid_lock;
  EfuseFlag spare_lock;  // or that of the HDMI key
  EfuseFlag sec_ctrl_lock;
  EfuseFlag ackey_lock;
  EfuseFlag sbc_pubk_hash_lock;
} EfuseLockArg;

typedef struct EfuseStbId {
  EfuseFlag blow;
  uint32_t id;    // 1 to 0xFFFF
  uint32_t copy;  // read only
} EfuseStbId;

// "stb-key-g0" to "stb-key-g7" and "stb-key-in1" have 32 bytes, "stb-key-sn" and "stb-key-in0" 24.
// A read fills the entries in this order; each of the last two is followed by its nameless copy.
typedef struct EfuseStbKey {
  EfuseFlag blow;
  EfuseData name;  // when read: null, or a buffer of 12 bytes
  uint32_t length;
  EfuseData data;
} EfuseStbKey;

// Of the set-top-box chips QX3230, QX3250 and QX3390.
typedef struct EfuseStbKeyArg {
  EfuseFlag control[11];  // bits 12 to 2 of the control word
  EfuseStbId ids[2];
  EfuseStbKey keys[16];
} EfuseStbKeyArg;

typedef enum EfuseItemKind {
  EFUSE_ITEM_FLAG = 1,  // items 3, 4, 6, 7, 48 and 49
  EFUSE_ITEM_NUMBER,    // 34 and 35 of 8 bits (QX3280: 0x3FFE, 0xFFE), 36 of 12 and 37 of 14
  EFUSE_ITEM_BYTES,     // 40 and 41, of 8 bytes
} EfuseItemKind;

// A blow goes by an item's place in the array; a read also stores its number and kind.
typedef struct EfuseExtraItem {
  uint32_t item;
  uint32_t kind;  // EfuseItemKind
  union {
    EfuseFlag flag;
    struct {
      uint32_t value;
      EfuseFlag blow;
    } number;
    struct {
      EfuseFlag blow;
      uint32_t length;
      EfuseData data;
    } bytes;
  } data;
} EfuseExtraItem;

// Of QX2820, QX2840, QX3000 and QX3280, each of which has some of the items.
enum { EFUSE_EXTRA_ITEM_COUNT = 50 };
typedef struct EfuseExtraArg {
  EfuseExtraItem items[EFUSE_EXTRA_ITEM_COUNT];
} EfuseExtraArg;

// The older chips are served in their boot ROM (Burnkit_Connect_BROM), the others by their agent.
// QX3240, QX2690 and QX2820 are served either way, and QX2770 can be read either way.
// Any record of a blow may be null; a read needs the first three.
VELK_API STATUS_E Burnkit_WriteEfuseAll(BURNKIT_API_HANDLE* ft_handle, const EfuseCommonArg* common,
                                        const EfuseSecureArg* secure, const EfuseLockArg* lock);
VELK_API STATUS_E Burnkit_WriteEfuseAll_Ex(BURNKIT_API_HANDLE* ft_handle,
                                           const EfuseCommonArg* common,
                                           const EfuseSecureArg* secure, const EfuseLockArg* lock,
                                           const EfuseStbKeyArg* stb, const EfuseExtraArg* extra);
VELK_API STATUS_E Burnkit_ReadEfuseAll(BURNKIT_API_HANDLE* ft_handle, EfuseCommonArg* common,
                                       EfuseSecureArg* secure, EfuseLockArg* lock);
VELK_API STATUS_E Burnkit_ReadEfuseAll_Ex(BURNKIT_API_HANDLE* ft_handle, EfuseCommonArg* common,
                                          EfuseSecureArg* secure, EfuseLockArg* lock,
                                          EfuseStbKeyArg* stb, EfuseExtraArg* extra);

// The same for the older chips alone, record by record. `brom` must be on the connection's port.
VELK_API STATUS_E Brom_WriteEfuseCommon(BRom_Base* brom, BURNKIT_API_HANDLE* ft_handle,
                                        const EfuseCommonArg* common, uint32_t unused);
VELK_API STATUS_E Brom_WriteEfuseSecure(BRom_Base* brom, BURNKIT_API_HANDLE* ft_handle,
                                        const EfuseSecureArg* secure, uint32_t unused);
VELK_API STATUS_E Brom_WriteEfuseLock(BRom_Base* brom, BURNKIT_API_HANDLE* ft_handle,
                                      const EfuseLockArg* lock, uint32_t unused);
VELK_API STATUS_E Brom_ReadEfuseAll(BRom_Base* brom, BURNKIT_API_HANDLE* ft_handle,
                                    EfuseCommonArg* common, EfuseSecureArg* secure,
                                    EfuseLockArg* lock, uint32_t unused);

// No harmless test: it BLOWS all 32 bits of the first spare word of a QX2610, and gives 2 when that
// fails. On the other older chips it does nothing.
VELK_API STATUS_E Test_WriteEfuse(BRom_Base* brom, BURNKIT_API_HANDLE* ft_handle);

#endif
