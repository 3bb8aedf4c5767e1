// The records that describe layouts, images, agent files and read-back lists to the caller, and the
// callbacks through which a caller serves files of its own.
#ifndef BURNKIT_FILES_H
#define BURNKIT_FILES_H

#include <assert.h>
#include <stddef.h>

#include "burnkit/download.h"

// One partition of a layout and the image in it. Addresses and sizes are bytes.
typedef struct ROM_INFO {
  char name[64];
  uint64_t region_addr;     // as the layout gives it
  uint32_t relative_addr;   // 1: region_addr counts from the end of the partition before
  uint64_t begin_addr;      // where it really begins
  uint64_t end_addr;        // of the file's last byte; 0 when none is loaded
  char filepath[256];       // empty when none is loaded
  uint64_t filesize;        // 0 when none is loaded
  uint16_t index;           // for the functions that take one
  uint32_t rom_type;        // NORMAL_ROM, SV5_BL_BIN, ...
  uint32_t enable;          // 1: a download writes the image
  uint32_t is_download;     // 1: an image may be loaded; in a package the same as `enable`
  uint32_t is_reserved;     // 1: at the end of the storage, and never written
  uint32_t operation_type;  // what the layout says: 0 boot loader, 1 update, 2 invisible,
                            // 3 protected, 4 reserved, 5 binary region, 6 nothing that is known
  uint32_t storage_part;    // EMMC_PART_..., 10 for both boot parts, 255 for a linear address;
                            // on UFS 1 to 3 for LU0 to LU2, 5 for LU0 and LU1
  uint64_t partition_size;
  uint32_t reserved[2];
} ROM_INFO;
static_assert(sizeof(ROM_INFO) == 408, "part of the binary interface");
static_assert(offsetof(ROM_INFO, filepath) == 96, "part of the binary interface");
static_assert(offsetof(ROM_INFO, rom_type) == 364, "part of the binary interface");
static_assert(offsetof(ROM_INFO, partition_size) == 392, "part of the binary interface");

// One partition of a target's partition table, in bytes. Linear addresses, as text layouts have
// them, run through an eMMC's boot 1, boot 2, RPMB, GP 1 to 4 and user area, one behind the other:
// to read back, erase or write there, work out the part, and the address in it.
typedef struct PART_INFO {
  char name[64];
  uint64_t begin_addr;
  uint64_t length;
  uint16_t part_id;  // EMMC_PART_..., 255 for a linear address
  uint8_t reserved[6];
} PART_INFO;
static_assert(sizeof(PART_INFO) == 88, "part of the binary interface");
static_assert(offsetof(PART_INFO, part_id) == 80, "part of the binary interface");

// The sum of an image is that of the bytes that a download sends of it, modulo 65536. While it is
// worked out the callbacks are told the file and the progress, and must not use the layout. They
// and the stop word (see BOOT_STOP) may be null.
typedef struct RomChecksumArg {
  uint16_t m_index;   // of the image: ROM_INFO.index
  uint32_t m_chksum;  // that the image should have
  CALLBACK_CHECKSUM_PROGRESS_INIT m_cb_checksum_init;
  void* m_cb_checksum_init_arg;
  CALLBACK_CHECKSUM_PROGRESS m_cb_checksum;
  void* m_cb_checksum_arg;
  const int* m_p_stopflag;
} RomChecksumArg;

typedef struct ROMS_MEM_BUF_ARG {
  const char* m_scatter_filepath;
  uint32_t m_reserved;
  CALLBACK_CHECKSUM_PROGRESS_INIT m_cb_checksum_init;
  void* m_cb_checksum_init_arg;
  CALLBACK_CHECKSUM_PROGRESS m_cb_checksum;
  void* m_cb_checksum_arg;
  const int* m_p_stopflag;
} ROMS_MEM_BUF_ARG;

typedef struct ROM_CHECKSUM_INFO {
  uint32_t index;
  const char* name;
  const char* filepath;  // empty, and the sum 0, when the image wasn't found
  uint16_t chksum;
  char chksum_text[258];  // hexadecimal
} ROM_CHECKSUM_INFO;

// The records and their texts belong to the layout, and last until something is loaded into it or
// unloaded.
typedef struct ROMS_MEM_BUF_RESULT {
  uint32_t m_count;
  const ROM_CHECKSUM_INFO* m_checksums;
} ROMS_MEM_BUF_RESULT;

typedef struct PlatformInfo {
  char m_szBBChipType[16];   // the chip's name
  char m_szStorageType[16];  // "EMMC"
  uint32_t m_bbchip_type;    // UNKNOWN_BBCHIP_TYPE without a layout
  uint32_t m_storage_type;   // HW_STORAGE_...
} PlatformInfo;
static_assert(sizeof(PlatformInfo) == 40, "part of the binary interface");

// What a YAML layout says of itself, in its own words.
typedef struct ScatterInfo {
  char general[64];
  char config_version[64];  // "V1.1.2"; "V0.0.0" for a text layout
  char platform[64];        // the chip
  char project[128];
  char storage[64];       // "EMMC"
  char boot_channel[64];  // "MSDC_0"
  uint32_t block_size;    // bytes
  uint8_t modem_check;    // 1 or 0
  char modem[8];
  uint8_t skip_pmt_operate;  // 1: a download leaves the partition table alone
  uint8_t reserved;
} ScatterInfo;
static_assert(offsetof(ScatterInfo, skip_pmt_operate) == 461, "part of the binary interface");

// What DL_BL_Load and DL_BL_EXT_Load have loaded; the members without a comment are 0. Both files
// count as filled up with zeros to whole words.
typedef struct BL_INFO {
  char m_version[5];
  char m_filepath[512];  // as it was given
  uint32_t m_filesize;   // bytes
  uint32_t m_start_addr;
  uint32_t m_chksum_seed;
  uint32_t m_chksum;  // all words, XORed
  uint32_t m_emi_setting_found;
  uint8_t m_reserved[152];
  uint32_t m_info_ver;
  uint8_t m_emi_setting[188];
  uint32_t m_ext_exist;
  char m_ext_filepath[512];  // empty without an extension
  uint32_t m_ext_filesize;   // bytes
  uint32_t m_ext_chksum;     // all words, XORed
  uint32_t m_enable;         // 1 or 0
} BL_INFO;
static_assert(sizeof(BL_INFO) == 1412, "part of the binary interface");
static_assert(offsetof(BL_INFO, m_ext_exist) == 884, "part of the binary interface");

typedef struct DA_INFO {
  char filepath[256];
  uint32_t start_addr;  // of DA_SetDefaultStartAddr
  const uint8_t* buf;   // the whole file
  uint32_t len;
  char version[16];
  char last_modified_date[256];  // "2024/05/31 17:08:09", local time
  uint32_t load_from_buf;        // 1: not from a file
} DA_INFO;

// The load regions of one agent, and who it is for.
typedef struct DA_LOAD_REGIONS {
  uint32_t region_count;
  uint32_t entry_addr;
  struct {
    uint32_t start_addr;
    const uint8_t* buf;
    uint32_t len;
  } regions[5];
} DA_LOAD_REGIONS;

typedef struct DA_CHIP_ID {
  uint16_t hw_code, hw_ver, sw_ver;  // hw_ver isn't compared
} DA_CHIP_ID;

enum { RB_TO_FILE, RB_TO_BUF };

typedef struct RB_INFO {
  uint32_t rb_type;  // RB_TO_...
  char filepath[256];
  void* buf;
  uint64_t readback_addr;
  uint64_t readback_len;   // bytes
  uint32_t readback_part;  // EMMC_PART_...
  uint32_t enable;
  uint32_t index;
  uint32_t read_flag;  // NUTL_READ_...
} RB_INFO;

typedef struct IMGDEC_INFO {
  uint8_t m_aes_key[32];
  uint8_t m_force_dec;  // 1: an image that isn't enciphered is refused
} IMGDEC_INFO;

typedef struct AUTH_INFO {
  uint32_t m_version;
  uint32_t m_load_from_buf;  // 1: m_buf has it; 0: m_filepath does
  char m_filepath[512];
  const uint8_t* m_buf;
  uint32_t m_buf_len;
  char m_secure_custom_name[32];
  char m_description[512];  // empty
} AUTH_INFO;
typedef AUTH_INFO SCERT_INFO;  // has neither version nor name

// A name that begins with "http://", "https://" or "ftp://" is never opened: the caller's callbacks
// read it. They return 0 on success, and mustn't ask the object that is being loaded. During a
// download they run on a thread of the library.
typedef int (*CALLBACK_REMOTE_GET_FILE_LEN)(const char* path, uint64_t* length, void* arg);
typedef int (*CALLBACK_REMOTE_READ_FILE)(const char* path, uint8_t* buffer, uint32_t length,
                                         void* arg);
typedef int (*CALLBACK_REMOTE_READ_FILE_BY_PACKAGE)(const char* path, uint64_t offset,
                                                    uint8_t* buffer, uint32_t length, void* arg);
// Once both of these are set, every file needs a signature, also those that aren't remote.
typedef int (*CALLBACK_REMOTE_GET_SIG_LEN)(const char* path, uint32_t* length, void* arg);
typedef int (*CALLBACK_REMOTE_READ_SIG)(const char* path, uint8_t* buffer, uint32_t length,
                                        void* arg);

// For every file once it is loaded; `buffer` is null for an image that is read while it is sent.
typedef int (*CALLBACK_FILE_INTEGRITY_CHECK)(const uint8_t* buffer, uint64_t* length, void* arg);

#endif
