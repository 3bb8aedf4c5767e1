// Writing, reading and erasing a connected target's storage.
//
// Callbacks run on the calling thread and may be null; the last argument is the caller's own,
// except where it comes first. They may ask the handles that the call works with, but not change
// them. One that tells a progress must not speak to the target, as Burnkit_Check_Battery does: that
// breaks the call off.
//
// The stop word is that of the connect, and stays set until the caller clears it. While the target
// takes a packet of an image or erases, a stop waits for its answer, a minute at most. A call that
// fails or is stopped may leave the agent inside a command: disconnect, and restart the target.
#ifndef BURNKIT_DOWNLOAD_H
#define BURNKIT_DOWNLOAD_H

#include "burnkit/connection.h"

// Another answer than 0 stops the download before anything is written.
typedef int (*CALLBACK_DA_REPORT)(const DA_REPORT* report, void* arg);
typedef void (*CALLBACK_DOWNLOAD_PROGRESS_INIT)(void* arg, void* reserved);
// Bytes, of all images together.
typedef void (*CALLBACK_DOWNLOAD_PROGRESS)(uint8_t percent, uint64_t sent, uint64_t total,
                                           void* arg);
// A NAND target ends its first download, which takes it 10 seconds and more.
typedef void (*CALLBACK_SECURITY_POST_PROCESS_NOTIFY)(void* arg);
typedef void (*CALLBACK_CHECKSUM_PROGRESS_INIT)(void* arg, const char* image_name);
typedef void (*CALLBACK_CHECKSUM_PROGRESS)(uint8_t percent, uint64_t verified, uint64_t total,
                                           void* arg);

// Needs m_dl_handle or m_dl_handle_list; the other members may be 0.
typedef struct Burnkit_Download_Arg {
  DL_HANDLE* m_dl_handle;
  DL_HANDLE_LIST* m_dl_handle_list;  // goes before m_dl_handle
  CALLBACK_DA_REPORT m_cb_da_report;
  void* m_cb_da_report_arg;
  // In how many steps its progress is told, one for each packet at most. 0: about three a second on
  // a UART.
  uint32_t m_nand_write_param;
  // The images but the boot loaders, which have their own callbacks. Those may first tell 0 of 0
  // bytes, while a NAND renews its table of bad blocks.
  CALLBACK_DOWNLOAD_PROGRESS_INIT m_cb_download_flash_init;
  void* m_cb_download_flash_init_arg;
  CALLBACK_DOWNLOAD_PROGRESS m_cb_download_flash;
  void* m_cb_download_flash_arg;
  CALLBACK_DOWNLOAD_PROGRESS_INIT m_cb_download_bloader_init;
  void* m_cb_download_bloader_init_arg;
  CALLBACK_DOWNLOAD_PROGRESS m_cb_download_bloader;
  void* m_cb_download_bloader_arg;
  CALLBACK_SECURITY_POST_PROCESS_NOTIFY m_cb_security_post_process_notify;
  void* m_cb_security_post_process_notify_arg;
  // While the agent sums what it has written: see DL_SetChecksumLevel.
  CALLBACK_CHECKSUM_PROGRESS_INIT m_cb_checksum_init;
  void* m_cb_checksum_init_arg;
  CALLBACK_CHECKSUM_PROGRESS m_cb_checksum;
  void* m_cb_checksum_arg;
  uint32_t m_reserved;
  // Not 0: the layout is taken that is for the target's chip, and no other. 0: the list's first.
  uint32_t m_enable_bbchip_ver_check;
} Burnkit_Download_Arg;

// Stays as it is, but must be given.
typedef struct Burnkit_Download_Result {
  uint32_t m_reserved[4];
} Burnkit_Download_Result;

// Writes every enabled image of the layout, each proved by checksum: brings the DRAM up where it
// isn't, writes the boot loaders, then the partition table, the other images, and last a package's
// super partitions. The table is the layout's, fitted to this target. It is written only where the
// target's has other names, addresses or lengths, and never with skip_pmt_operate or for boot
// loaders alone. After a failure the target keeps what was written before it.
//
// S_NOT_ENOUGH_STORAGE_SPACE, before anything is written, for a layout that is too large, and for
// an image that is too large for its partition unless the layout says "boundary_check: false".
//
// Files that have changed since they were loaded are loaded again, of a list only those of its
// first layout; that waits until no other connection downloads the layout. One that can't be loaded
// fails the download, and is tried again by the next. S_BKHND_FILE_IS_UPDATED for the other layouts
// of a list, for a package, and for a file that was still being copied or changes while it is sent.
//
// The layout's storage must be there: S_STORAGE_NOT_MATCH. Super partitions need an eMMC or an SD
// card. On NAND a YAFFS_IMG is whole pages with their spare bytes. NOR and serial flash get the low
// 27 bits of an address. UFS can't be written.
VELK_API STATUS_E Burnkit_Download(BURNKIT_API_HANDLE* ft_handle,
                                   const Burnkit_Download_Arg* p_dl_arg,
                                   Burnkit_Download_Result* p_dl_result);
// The last step of a download alone: erases each enabled super partition of a package and writes
// its blocks.
VELK_API STATUS_E Burnkit_PostDownload(BURNKIT_API_HANDLE* ft_handle,
                                       const Burnkit_Download_Arg* p_dl_arg,
                                       Burnkit_Download_Result* p_dl_result);

// `filepath` is null when the data goes to a buffer.
typedef void (*CALLBACK_READBACK_PROGRESS_INIT)(uint32_t storage_type, uint64_t address,
                                                uint64_t length, const char* filepath, void* arg);
typedef void (*CALLBACK_READBACK_PROGRESS)(uint8_t percent, uint64_t read, uint64_t total,
                                           void* arg);

typedef struct Burnkit_Readback_Arg {
  uint32_t m_storage_type;  // HW_STORAGE_...
  RB_HANDLE* m_rb_handle;
  uint32_t m_progress_steps;  // as for a download
  CALLBACK_READBACK_PROGRESS_INIT m_cb_readback_flash_init;
  void* m_cb_readback_flash_init_arg;
  CALLBACK_READBACK_PROGRESS m_cb_readback_flash;
  void* m_cb_readback_flash_arg;
} Burnkit_Readback_Arg;

// Stays as it is, but must be given.
typedef struct Burnkit_Readback_Result {
  uint32_t m_reserved[4];
} Burnkit_Readback_Result;

// Reads the list's enabled entries. After a failure their files and buffers keep what has arrived.
// A sparse image comes back expanded: to prove a download, see DL_SetChecksumLevel.
// On eMMC and SD, addresses and lengths are multiples of 512; an entry for eMMC also needs its part
// (RB_SetReadbackPartition), as a new one has none. S_UNSUPPORTED_OPERATION for UFS.
VELK_API STATUS_E Burnkit_Readback(BURNKIT_API_HANDLE* ft_handle,
                                   const Burnkit_Readback_Arg* p_rb_arg,
                                   Burnkit_Readback_Result* p_rb_result);

typedef struct FormatStatisticsReport_T {
  uint64_t m_format_addr, m_format_length;
  uint32_t m_total_blocks, m_bad_blocks, m_err_blocks;
} FormatStatisticsReport_T;

typedef void (*CALLBACK_FORMAT_PROGRESS_INIT)(uint32_t storage_type, uint64_t address,
                                              uint64_t length, void* arg);
typedef void (*CALLBACK_FORMAT_PROGRESS)(uint8_t percent, void* arg);
typedef void (*CALLBACK_FORMAT_STATISTICS)(const FormatStatisticsReport_T* report, void* arg);

typedef struct Burnkit_Format_Arg {
  uint32_t m_storage_type;  // HW_STORAGE_...
  uint32_t m_reserved[2];
  uint32_t m_validation;     // not 0: the agent checks the range first
  uint64_t m_format_addr;    // bytes
  uint64_t m_format_length;  // S_DA_INVALID_RANGE for 0
  uint32_t m_part_id;        // EMMC_PART_..., for eMMC
  uint32_t m_addr_type;      // NUTL_ADDR_...
  uint32_t m_erase_flag;     // NUTL_ERASE, NUTL_FORCE_ERASE, NUTL_MARK_BAD_BLOCK
  CALLBACK_FORMAT_PROGRESS_INIT m_cb_format_init;
  void* m_cb_format_init_arg;
  CALLBACK_FORMAT_PROGRESS m_cb_format_progress;
  void* m_cb_format_progress_arg;
  CALLBACK_FORMAT_STATISTICS m_cb_format_statistics;
  void* m_cb_format_statistics_arg;
  uint32_t m_reserved2;
} Burnkit_Format_Arg;

// Erases a stretch. The result counts the blocks, where the agent does. A boot, RPMB or user part
// that the eMMC doesn't have counts as erased.
VELK_API STATUS_E Burnkit_Format(BURNKIT_API_HANDLE* ft_handle, const Burnkit_Format_Arg* p_fmt_arg,
                                 FormatStatisticsReport_T* p_fmt_result);

#endif
