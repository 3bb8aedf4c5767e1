// Any stretch of a connected target's storage, without a layout. What download.h says of callbacks,
// stop word and failures holds here, too.
//
// An eMMC and an SD card are one storage here: without a card, a write to it goes into the eMMC.
#ifndef BURNKIT_FLASH_ACCESS_H
#define BURNKIT_FLASH_ACCESS_H

#include "burnkit/download.h"

// What an address counts. A block is 512 bytes of an eMMC or an SD card, an erase block of a NAND,
// and one of a NOR's blocks, which differ in size.
enum {
  ADDRESSING_MODE_BLOCK,
  ADDRESSING_MODE_PHYSICAL,  // bytes
  ADDRESSING_MODE_LOGICAL,   // bytes; a NAND is written around its bad blocks
};

enum { FLASH_DATA_BUFFER, FLASH_DATA_FILE };

typedef struct Burnkit_ReadFlashMemory_Arg {
  uint32_t m_storage_type;  // HW_STORAGE_NOR to HW_STORAGE_SDMMC
  uint32_t m_addr_mode;     // ADDRESSING_MODE_..., of address and length
  uint64_t m_address;
  uint64_t m_length;       // not 0
  uint32_t m_read_option;  // NAND: the length of the container that may end first; 0 for none
  uint32_t m_output_type;  // FLASH_DATA_...
  void* m_output;          // room for all that is asked for, or the file's path
  CALLBACK_READBACK_PROGRESS m_cb_progress;
  void* m_cb_progress_arg;
} Burnkit_ReadFlashMemory_Arg;

typedef struct Burnkit_ReadFlashMemory_Result {
  uint64_t m_length;  // bytes
} Burnkit_ReadFlashMemory_Result;

// An eMMC or SD card is read in multiples of 512 bytes, from the part that was used last. A NAND is
// read by logical addresses in every mode; with S_DA_NAND_EXCEED_CONTAINER_LIMIT and
// S_DA_NAND_REACH_END_OF_FLASH what came before the end is delivered. `p_result` may be null.
VELK_API STATUS_E Burnkit_ReadFlashMemory(BURNKIT_API_HANDLE* ft_handle,
                                          const Burnkit_ReadFlashMemory_Arg* p_arg,
                                          Burnkit_ReadFlashMemory_Result* p_result);

typedef struct Burnkit_WriteFlashMemory_Arg {
  uint32_t m_storage_type;  // HW_STORAGE_NOR to HW_STORAGE_SDMMC
  uint32_t m_addr_mode;     // ADDRESSING_MODE_..., of the address
  uint64_t m_address;
  uint32_t m_container_length;  // NAND; 0 for none
  uint32_t m_input_type;        // FLASH_DATA_...
  const void* m_input;          // the bytes, or the path of a file that is written whole
  uint32_t m_reserved;
  uint64_t m_length;  // of a buffer, in bytes; not 0
  uint32_t m_region;  // EMMC_PART_..., to which the agent is switched unless it is ..._UNKNOWN
  CALLBACK_DOWNLOAD_PROGRESS m_cb_progress;
  void* m_cb_progress_arg;
  uint32_t m_write_flag;  // NAND, 1: each page is followed by its spare bytes; 0: by none
} Burnkit_WriteFlashMemory_Arg;

// A NOR keeps the rest of the blocks that are touched: a stop waits until the first and the last
// are whole again, but a write that breaks off otherwise may lose it. A NAND does NOT keep it: the
// rest of its blocks becomes 0xFF. Its address counts bytes also in ADDRESSING_MODE_BLOCK, where it
// is physical; there and with spare bytes it must begin a block. ADDRESSING_MODE_PHYSICAL is
// S_UNSUPPORTED_OPERATION for it. For eMMC and SD a result below 1000 is the step of the exchange
// that has failed.
VELK_API STATUS_E Burnkit_WriteFlashMemory(BURNKIT_API_HANDLE* ft_handle,
                                           const Burnkit_WriteFlashMemory_Arg* p_arg,
                                           void* reserved);

#endif
