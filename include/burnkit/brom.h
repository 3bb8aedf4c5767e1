// Single commands to a chip's boot ROM, for tools that bring code of their own.
//
// One thread at a time uses a boot-ROM object. It stays on the port that it was made on: `hcom` and
// `ft_handle` must be that port and a connection on it, else a call gives S_INVALID_ARGUMENTS.
// After a command has failed, the boot ROM may be in the middle of it. A stop gives S_STOP.
#ifndef BURNKIT_BROM_H
#define BURNKIT_BROM_H

#include "burnkit/connection.h"

// Waits for the boot ROM on a port that the caller has opened, and keeps open for as long as the
// object lives; so must *p_bootstop. It and `result` may be null. The other arguments are those of
// BOOT_BURNKIT_ARG.
VELK_API STATUS_E Brom_Create(BRom_Base** p_brom, BURNKIT_HCOM hcom, uint32_t bbchip_type,
                              uint32_t ext_clock, uint32_t baud_rate, int* p_bootstop,
                              uint32_t ms_boot_timeout, uint32_t max_start_cmd_retry_count,
                              BOOT_RESULT* result);
// Only for what Brom_Create has made; an object that a callback is given isn't the caller's.
VELK_API STATUS_E Brom_Destroy(BRom_Base** p_brom);
// Ends a connection, too, without a word to the target. The object may be that connection's own.
VELK_API STATUS_E Brom_DisConnect(BRom_Base** p_brom, BURNKIT_API_HANDLE** p_ft_handle);
// Sends nothing, since Brom_Create has made the handshake: clears *result, and logs the chip.
VELK_API STATUS_E Brom_StartCmd(BRom_Base* brom, BURNKIT_HCOM hcom, BOOT_RESULT* result);

// Memory and registers; `count` is in words. What fails on the line is S_BROM_CMD_WRITE16_MEM_FAIL
// and its likes.
VELK_API STATUS_E Brom_Write16Cmd(BRom_Base* brom, BURNKIT_HCOM hcom, uint32_t address,
                                  const uint16_t* values, uint32_t count);
VELK_API STATUS_E Brom_Read16Cmd(BRom_Base* brom, BURNKIT_HCOM hcom, uint32_t address,
                                 uint16_t* values, uint32_t count);
VELK_API STATUS_E Brom_Write32Cmd(BRom_Base* brom, BURNKIT_HCOM hcom, uint32_t address,
                                  const uint32_t* values, uint32_t count);
VELK_API STATUS_E Brom_Read32Cmd(BRom_Base* brom, BURNKIT_HCOM hcom, uint32_t address,
                                 uint32_t* values, uint32_t count);
// The 16-bit words, exclusively or'ed.
VELK_API STATUS_E Brom_Checksum16Cmd(BRom_Base* brom, BURNKIT_HCOM hcom, uint32_t address,
                                     uint32_t count, uint16_t* checksum);

enum { BROM_MAX_DATA_BLOCKS = 10 };

typedef struct BROM_DATA_BLOCK {
  uint32_t m_baseaddr;  // in the target
  const uint8_t* m_data;
  uint32_t m_data_len;      // bytes
  uint32_t m_data_sig_len;  // so many of them are a signature; 0 for none
} BROM_DATA_BLOCK;

typedef struct BROM_DATA_BLOCKS {
  uint16_t m_block_count;  // 1 to BROM_MAX_DATA_BLOCKS
  BROM_DATA_BLOCK m_blocks[BROM_MAX_DATA_BLOCKS];
} BROM_DATA_BLOCKS;

// Uploads code or data. Of two blocks and more THE LAST ONE ISN'T SENT. The callbacks may be null.
// S_BROM_CHKSUM16_MEM_RESULT_DIFF when a block arrived damaged.
VELK_API STATUS_E Brom_DownloadData(BRom_Base* brom, BURNKIT_HCOM hcom,
                                    const BROM_DATA_BLOCKS* blocks,
                                    CALLBACK_DOWNLOAD_DA_INIT cb_init, void* cb_init_arg,
                                    CALLBACK_DOWNLOAD_DA cb_progress, void* cb_progress_arg);
// Runs what was uploaded. With a `wait_for_ack` of 0 the echo of the address isn't compared.
VELK_API STATUS_E Brom_JumpCmd(BRom_Base* brom, BURNKIT_HCOM hcom, uint32_t address,
                               uint8_t wait_for_ack);

// The same two on a connection that Burnkit_Connect_BROM has left in the boot ROM.
typedef struct BROM_DOWNLOAD_ARG {
  uint32_t m_reserved;
  uint32_t m_baseaddr;
  uint32_t m_reserved2[3];
  uint32_t m_data_len;  // bytes
  uint32_t m_reserved3;
  const uint8_t* m_data;
  uint32_t m_reserved4;
  CALLBACK_DOWNLOAD_DA_INIT m_cb_init;
  void* m_cb_init_arg;
  CALLBACK_DOWNLOAD_DA m_cb_progress;
  void* m_cb_progress_arg;
} BROM_DOWNLOAD_ARG;

typedef struct BROM_JUMP_ARG {
  uint32_t m_reserved[2];
  uint32_t m_jump_addr;
} BROM_JUMP_ARG;

VELK_API STATUS_E Brom_DownloadData_Ex(BURNKIT_API_HANDLE* ft_handle, const BROM_DOWNLOAD_ARG* arg,
                                       uint32_t reserved);
VELK_API STATUS_E Brom_JumpCmd_Ex(BURNKIT_API_HANDLE* ft_handle, const BROM_JUMP_ARG* arg,
                                  uint8_t wait_for_ack);

// The 16-bit registers of a QX2670's power-management chip, between Init and DeInit. On any other
// chip these do nothing and succeed.
VELK_API STATUS_E Brom_WrapInitCmd(BRom_Base* brom, BURNKIT_HCOM hcom);
VELK_API STATUS_E Brom_WrapWrite16Cmd(BRom_Base* brom, BURNKIT_HCOM hcom, uint32_t address,
                                      uint32_t value);
VELK_API STATUS_E Brom_WrapRead16Cmd(BRom_Base* brom, BURNKIT_HCOM hcom, uint32_t address,
                                     uint16_t* value);
VELK_API STATUS_E Brom_WrapDeInitCmd(BRom_Base* brom, BURNKIT_HCOM hcom);

// Lets the watchdog of QX2610, QX2630, QX2640 and QX2670 reset the target; does nothing on others.
// Only the low 16 bits of the time count, and the chip's own counter wraps at about 32 seconds.
VELK_API STATUS_E Brom_SetWatchDogTimeout(BRom_Base* brom, BURNKIT_API_HANDLE* ft_handle,
                                          uint32_t ms_timeout);

// How a session ends for the target's USB and power key.
typedef enum DADeviceStatus {
  DISCONNECT_USB_AND_RELEASE_POWERKEY,
  DISCONNECT_USB_ONLY,
  KEEP_USB_AND_RELEASE_POWERKEY,
  RELEASE_POWERKEY_ONLY,
  DEVICE_STATUS_UNKNOWN = 65535,
} DADeviceStatus;
VELK_API const char* BROM_USBEnumToString(uint32_t action);
// Does that in the boot ROM of QX2610, QX2630 and QX2640; others hold neither.
VELK_API STATUS_E Brom_Rehabilitate(BRom_Base* brom, BURNKIT_API_HANDLE* ft_handle,
                                    uint32_t action);

// The members are those of BOOT_BURNKIT_ARG.
typedef struct BOOT_SCERT_ARG {
  uint32_t m_bbchip_type;
  uint32_t m_ext_clock;
  uint32_t m_baud_rate;
  uint32_t ms_boot_timeout;
  uint32_t max_start_cmd_retry_count;
  CALLBACK_COM_INIT_STAGE m_cb_com_init_stage;
  void* m_cb_com_init_stage_arg;
  CALLBACK_IN_BROM_STAGE m_cb_in_brom_stage;
  void* m_cb_in_brom_stage_arg;
  SCERT_HANDLE* m_scert_handle;
} BOOT_SCERT_ARG;

// Hands the boot ROM a certificate and resets the target. That takes the SoftwareResetKey of
// target.ini: S_UNSUPPORTED_OPERATION without it, and nothing is sent.
VELK_API STATUS_E Brom_SendSCERT(BURNKIT_HCOM hcom, const BOOT_SCERT_ARG* arg, BOOT_RESULT* result,
                                 int* p_bootstop);
// The same on a connection in the boot ROM. `hcom` and *result aren't used; no pointer may be null.
VELK_API STATUS_E Brom_SendSCERTWithHandle(BURNKIT_HCOM hcom, BURNKIT_API_HANDLE* ft_handle,
                                           const BOOT_SCERT_ARG* arg, BOOT_RESULT* result,
                                           int* p_bootstop);

// Carries bytes to and from the challenge handler of a preloader; what they mean is the caller's
// affair. Takes the PreloaderChallengeAnswer of target.ini. STATUS_BROM_CONNECT_NOT_PL when a boot
// ROM answers, S_BROM_PL_SEC_VER_FAIL when the preloader has no handler or says too little.
enum { PL_CHALLENGE_WRITE, PL_CHALLENGE_READ };
VELK_API STATUS_E Burnkit_PL_Chanllenge(BRom_Base* brom, uint32_t direction, uint8_t* buffer,
                                        uint32_t length);

#endif
