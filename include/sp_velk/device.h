// Tests of a phone's parts: memory card, chip, pins and speakers.
//
// These commands wait just as long as they are told.
#ifndef SP_VELK_DEVICE_H
#define SP_VELK_DEVICE_H

#include "velk/types.h"

typedef struct FT_SDCARD_REQ {
  uint32_t dwSDHCIndex;
} FT_SDCARD_REQ;

typedef struct FT_SDCARD_CNF {
  uint8_t DatBusWidth;
  uint32_t IsSecuredMode;
  uint16_t CardTpye;
  uint32_t SizeOfProtectErea;
  uint8_t SpeedClass;
  uint8_t Performance_move;
  uint8_t AUSize;
  uint8_t m_status;  // 0 is good
} FT_SDCARD_CNF;

typedef struct GPIO_REQ {
  uint32_t pin;
  uint32_t op;
} GPIO_REQ;

typedef struct GPIO_CNF {
  int32_t status;  // 0 is good
  uint32_t data;
} GPIO_CNF;

// These two write their record also when the phone refuses.
VELK_API VELK_RESULT SP_VELK_SDCARD_Query(unsigned ms_timeout, const FT_SDCARD_REQ* req,
                                          FT_SDCARD_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_SDCARD_Query_r(int handle, unsigned ms_timeout,
                                            const FT_SDCARD_REQ* req, FT_SDCARD_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_GpioCtrl(unsigned ms_timeout, const GPIO_REQ* req, GPIO_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_GpioCtrl_r(int handle, unsigned ms_timeout, const GPIO_REQ* req,
                                        GPIO_CNF* cnf);

// Writes 17 bytes: the id and a zero. VELK_NOT_IMPLEMENTED when the phone says that it can't tell.
VELK_API VELK_RESULT SP_VELK_GetChipID(unsigned ms_timeout, uint8_t* chip_id);
VELK_API VELK_RESULT SP_VELK_GetChipID_r(int handle, unsigned ms_timeout, uint8_t* chip_id);

typedef struct Audio_Receiver_Test {
  int8_t receiver_test;
} Audio_Receiver_Test;

typedef struct Audio_LoudSpk_Test {
  int8_t left_channel;
  int8_t right_channel;
} Audio_LoudSpk_Test;

VELK_API VELK_RESULT SP_VELK_Audio_Receiver_Test(unsigned ms_timeout,
                                                 const Audio_Receiver_Test* req);
VELK_API VELK_RESULT SP_VELK_Audio_Receiver_Test_r(int handle, unsigned ms_timeout,
                                                   const Audio_Receiver_Test* req);
VELK_API VELK_RESULT SP_VELK_Audio_LoudSpk_Test(unsigned ms_timeout, const Audio_LoudSpk_Test* req);
VELK_API VELK_RESULT SP_VELK_Audio_LoudSpk_Test_r(int handle, unsigned ms_timeout,
                                                  const Audio_LoudSpk_Test* req);

// --- These DO NOTHING: they send no request, look at no argument and give VELK_SUCCESS. They are
// here for tools that call them.

VELK_API VELK_RESULT SP_VELK_ReadUuid(unsigned ms_timeout, void* req, void* cnf);
VELK_API VELK_RESULT SP_VELK_ReadUuid_r(int handle, unsigned ms_timeout, void* req, void* cnf);
VELK_API VELK_RESULT SP_VELK_WriteUuid(unsigned ms_timeout, void* req, void* cnf);
VELK_API VELK_RESULT SP_VELK_WriteUuid_r(int handle, unsigned ms_timeout, void* req, void* cnf);
VELK_API VELK_RESULT SP_VELK_Btldr_Flash_Ver(unsigned ms_timeout, void* cnf);
VELK_API VELK_RESULT SP_VELK_Btldr_Flash_Ver_r(int handle, unsigned ms_timeout, void* cnf);
VELK_API VELK_RESULT SP_VELK_EciPortTest(unsigned ms_timeout, void* req);
VELK_API VELK_RESULT SP_VELK_EciPortTest_r(int handle, unsigned ms_timeout, void* req);
VELK_API VELK_RESULT SP_VELK_SendMDCmd(unsigned ms_timeout, void* req);
VELK_API VELK_RESULT SP_VELK_SendMDCmd_r(int handle, unsigned ms_timeout, void* req);
VELK_API VELK_RESULT SP_VELK_Clean_Boot(unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_Clean_Boot_r(int handle, unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_Mode_Lock(unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_Mode_Lock_r(int handle, unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_Nvram2Bin(unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_Nvram2Bin_r(int handle, unsigned ms_timeout);

#endif
