// A phone's flash memory: its partitions and their encryption.
#ifndef SP_VELK_STORAGE_H
#define SP_VELK_STORAGE_H

#include "velk/types.h"

// `status` is what the phone says of each of these.

// Wipes the user's data, with the memory card or without. When the status is 1, the phone is then
// rebooted and the port closed, as by SP_VELK_CloseComPortReboot.
VELK_API VELK_RESULT SP_VELK_ClearValue(unsigned ms_timeout, uint8_t* status);
VELK_API VELK_RESULT SP_VELK_ClearValue_r(int handle, unsigned ms_timeout, uint8_t* status);
VELK_API VELK_RESULT SP_VELK_ClearValue_WithoutTCard(unsigned ms_timeout, uint8_t* status);
VELK_API VELK_RESULT SP_VELK_ClearValue_WithoutTCard_r(int handle, unsigned ms_timeout,
                                                       uint8_t* status);
// The same without a reboot.
VELK_API VELK_RESULT SP_VELK_ClearValueEx(unsigned ms_timeout, uint8_t* status);
VELK_API VELK_RESULT SP_VELK_ClearValueEx_r(int handle, unsigned ms_timeout, uint8_t* status);
VELK_API VELK_RESULT SP_VELK_ClearValue_WithoutTCardEx(unsigned ms_timeout, uint8_t* status);
VELK_API VELK_RESULT SP_VELK_ClearValue_WithoutTCardEx_r(int handle, unsigned ms_timeout,
                                                         uint8_t* status);
VELK_API VELK_RESULT SP_VELK_EMMC_FormatTCard(unsigned ms_timeout, uint8_t* status);
VELK_API VELK_RESULT SP_VELK_EMMC_FormatTCard_r(int handle, unsigned ms_timeout, uint8_t* status);
// Unmounts the data partition, so that the power may go.
VELK_API VELK_RESULT SP_VELK_Unmount_Data(unsigned ms_timeout, uint8_t* status);
VELK_API VELK_RESULT SP_VELK_Unmount_Data_r(int handle, unsigned ms_timeout, uint8_t* status);

// --- Encrypted storage. VELK_SUCCESS only says that the phone has answered: its verdict is the
// byte.

typedef struct ENCRYPTED_PASSWORD {
  uint8_t pwd[32] VELK_SECRET;
  int32_t length;  // up to 32
} ENCRYPTED_PASSWORD;

VELK_API VELK_RESULT SP_VELK_ENCRYPTED_Support(unsigned ms_timeout, uint8_t* support);
VELK_API VELK_RESULT SP_VELK_ENCRYPTED_Support_r(int handle, unsigned ms_timeout, uint8_t* support);
VELK_API VELK_RESULT SP_VELK_ENCRYPTED_VertifyPwd(unsigned ms_timeout,
                                                  const ENCRYPTED_PASSWORD* password,
                                                  uint8_t* match_result);
VELK_API VELK_RESULT SP_VELK_ENCRYPTED_VertifyPwd_r(int handle, unsigned ms_timeout,
                                                    const ENCRYPTED_PASSWORD* password,
                                                    uint8_t* match_result);
VELK_API VELK_RESULT SP_VELK_ENCRYPTED_SetConfig(unsigned ms_timeout, const uint8_t* config,
                                                 uint8_t* set_result);
VELK_API VELK_RESULT SP_VELK_ENCRYPTED_SetConfig_r(int handle, unsigned ms_timeout,
                                                   const uint8_t* config, uint8_t* set_result);
VELK_API VELK_RESULT SP_VELK_ENCRYPTED_GetConfig(unsigned ms_timeout, uint8_t* config);
VELK_API VELK_RESULT SP_VELK_ENCRYPTED_GetConfig_r(int handle, unsigned ms_timeout,
                                                   uint8_t* config);

#endif
