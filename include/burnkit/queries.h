// What a running download agent is asked and told beside images. Where a failure has no status of
// its own, the result is a number below 1000: the step of the exchange that has failed.
#ifndef BURNKIT_QUERIES_H
#define BURNKIT_QUERIES_H

#include "burnkit/connection.h"

// The layout of the connect or of the last download; null once it has been destroyed.
VELK_API STATUS_E Burnkit_GetDLHandle(BURNKIT_API_HANDLE* ft_handle, DL_HANDLE** p_dl_handle);

enum { MAX_ROM_PROJECT_ID_LENGTH = 64 };
// The buffer holds at least that much, and its text ends with a NUL.
VELK_API STATUS_E Burnkit_GetProjectId(BURNKIT_API_HANDLE* ft_handle, char* output_buf,
                                       uint32_t output_buf_len);

// As the agent sends them: a text that fills its field has no NUL.
typedef struct Burnkit_ProductInfo {
  char m_imei[16];
  char m_product_id[64];
  char m_software_version[128];
} Burnkit_ProductInfo;
static_assert(sizeof(Burnkit_ProductInfo) == 208, "part of the binary interface");

VELK_API STATUS_E Burnkit_GetIMEI_PID_SWV_Info(BURNKIT_API_HANDLE* ft_handle,
                                               Burnkit_ProductInfo* pProductInfo);

typedef struct Burnkit_Battery_Result {
  uint32_t m_voltage;  // millivolts
} Burnkit_Battery_Result;

// S_UNSUPPORTED_OPERATION without a battery, and for a QX2610.
VELK_API STATUS_E Burnkit_Check_Battery(BURNKIT_API_HANDLE* ft_handle, const void* reserved,
                                        Burnkit_Battery_Result* p_bat_result);

// What the texts and words mean is between the agent and the tool. Every text ends with a NUL.
typedef struct Burnkit_FlashStatus_Record {
  char m_name[16];  // empty from older agents
  uint32_t m_word1, m_word2;
  char m_text[8];    // empty from older agents for NAND
  uint32_t m_word0;  // from older agents, else 0
  uint32_t m_word3;  // from older agents for NAND, else 0
} Burnkit_FlashStatus_Record;

typedef struct Burnkit_FlashStatus_Result {
  char m_text_a[32];
  char m_text_b[8];                           // older agents leave it as it is
  Burnkit_FlashStatus_Record m_records[128];  // those for NAND fill only 20
  char m_text_c[16];
  char m_text_d[16];
} Burnkit_FlashStatus_Result;
static_assert(sizeof(Burnkit_FlashStatus_Record) == 40, "part of the binary interface");
static_assert(offsetof(Burnkit_FlashStatus_Record, m_word0) == 32, "part of the binary interface");
static_assert(sizeof(Burnkit_FlashStatus_Result) == 5192, "part of the binary interface");

// A failure leaves the record as it is.
VELK_API STATUS_E Burnkit_ReadFlashInfo(BURNKIT_API_HANDLE* ft_handle,
                                        Burnkit_FlashStatus_Result* p_flash_status_result);

typedef struct Burnkit_CustFlashInfo {
  uint8_t m_data[128];
} Burnkit_CustFlashInfo;

// The agent doesn't confirm that it has kept them.
VELK_API STATUS_E Burnkit_WriteCustFlashInfo(BURNKIT_API_HANDLE* ft_handle,
                                             const Burnkit_CustFlashInfo* p_dl_cust_info_arg);

// The connection's layout must still exist.
VELK_API STATUS_E Burnkit_DisableEMMCHWResetPin(BURNKIT_API_HANDLE* ft_handle);

typedef struct Burnkit_Config {
  uint32_t m_bit_ctrl;
} Burnkit_Config;

// Changes the configuration word in the target's flash, unless it is that already.
VELK_API STATUS_E Burnkit_UpdateConfig(BURNKIT_API_HANDLE* ft_handle,
                                       const Burnkit_Config* p_ft_cfg);

typedef void (*CALLBACK_POST_PROCESS_INIT)(void* arg);
typedef void (*CALLBACK_POST_PROCESS)(uint8_t percent, void* arg);

// The callbacks may be null. They begin anew for each round that the agent makes.
typedef struct Burnkit_PostProcess_Arg {
  CALLBACK_POST_PROCESS_INIT m_cb_post_process_init;
  void* m_cb_post_process_init_arg;
  CALLBACK_POST_PROCESS m_cb_post_process;
  void* m_cb_post_process_arg;
} Burnkit_PostProcess_Arg;

// Has the agent work out the authentication codes of what was downloaded, and write them to the
// flash. S_DONE also for a target that wants none.
VELK_API STATUS_E Burnkit_PostProcess(BURNKIT_API_HANDLE* ft_handle,
                                      const Burnkit_PostProcess_Arg* p_arg);

#endif
