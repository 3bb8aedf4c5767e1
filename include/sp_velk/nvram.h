// The records in the application processor's non-volatile memory (NVRAM). Its database names them,
// and must be loaded first (sp_velk/nvram_database.h): VELK_NVRAM_DB_NOT_LOADED. No trace shows the
// bytes of a record.
//
// Nothing is sent for a logical id (LID) that the database lacks (VELK_INVALID_LID), nor for one
// whose number needs more than 2 bytes (VELK_NVRAM_LID_DENIED).
//
// A `status` is the phone's, and 0 when it did what was asked; 255 means that it told none. The
// second status of an answer is handed on as it came. A read without a record has a `len` of 0.
#ifndef SP_VELK_NVRAM_H
#define SP_VELK_NVRAM_H

#include "sp_velk/nvram_database.h"
#include "velk/nvram_types.h"
#include "velk/plain_forms.h"

typedef struct AP_FT_NVRAM_READ_REQ {
  const char* LID;
  uint16_t para;  // the record's index, from 1
} AP_FT_NVRAM_READ_REQ;

// The caller sets `buf` and `len`. A record that is longer is cut, and that is no failure. When
// less has arrived than SP_VELK_NVRAM_GetRecLen tells, never write the record back: what is missing
// would be lost on the phone.
typedef struct AP_FT_NVRAM_READ_CNF {
  uint16_t file_idx;  // the LID's number
  uint16_t para;
  uint8_t status;
  uint32_t len VELK_UNUSED;  // the room in `buf`; afterwards the bytes in it
  unsigned char* buf;
  uint8_t read_status;
} AP_FT_NVRAM_READ_CNF;

typedef struct AP_FT_NVRAM_WRITE_REQ {
  const char* LID;
  uint16_t para;
  uint32_t len;  // that of SP_VELK_NVRAM_GetRecLen, or else VELK_BUFFER_SIZE_MISMATCH
  const unsigned char* buf;
} AP_FT_NVRAM_WRITE_REQ;

typedef struct AP_FT_NVRAM_WRITE_CNF {
  uint16_t file_idx;
  uint16_t para;
  uint8_t write_status;
  uint8_t status;
} AP_FT_NVRAM_WRITE_CNF;

typedef struct AP_FT_NVRAM_RESET_REQ {
  NVRAM_RESET_CATEGORY category;
  const char* LID;  // for NVRAM_RESET_ONE_LID
} AP_FT_NVRAM_RESET_REQ;

typedef struct AP_FT_NVRAM_RESET_CNF {
  uint8_t reset_status;
  uint8_t status;
} AP_FT_NVRAM_RESET_CNF;

// --- Records. These don't wait: the callback gets the answer on a thread of the handle. Callback
// and token may be null.

typedef void (*SP_VELK_NVRAM_ReadCallback)(const AP_FT_NVRAM_READ_CNF* cnf, int16_t token,
                                           void* usrData);
typedef void (*SP_VELK_NVRAM_WriteCallback)(const AP_FT_NVRAM_WRITE_CNF* cnf, int16_t token,
                                            void* usrData);
typedef void (*SP_VELK_NVRAM_ResetCallback)(const AP_FT_NVRAM_RESET_CNF* cnf, int16_t token,
                                            void* usrData);

// `cnf` and its buffer must last until the callback has run. A cancel doesn't wait for one that has
// begun: after it they must last until SP_VELK_Deinit_r, or be static.
VELK_API VELK_RESULT SP_VELK_NVRAM_Read(const AP_FT_NVRAM_READ_REQ* req, AP_FT_NVRAM_READ_CNF* cnf,
                                        SP_VELK_NVRAM_ReadCallback callback, int16_t* token,
                                        void* usrData);
VELK_API VELK_RESULT SP_VELK_NVRAM_Read_r(int handle, const AP_FT_NVRAM_READ_REQ* req,
                                          AP_FT_NVRAM_READ_CNF* cnf,
                                          SP_VELK_NVRAM_ReadCallback callback, int16_t* token,
                                          void* usrData);
VELK_API VELK_RESULT SP_VELK_NVRAM_Write(const AP_FT_NVRAM_WRITE_REQ* req,
                                         SP_VELK_NVRAM_WriteCallback callback, int16_t* token,
                                         void* usrData);
VELK_API VELK_RESULT SP_VELK_NVRAM_Write_r(int handle, const AP_FT_NVRAM_WRITE_REQ* req,
                                           SP_VELK_NVRAM_WriteCallback callback, int16_t* token,
                                           void* usrData);
VELK_API VELK_RESULT SP_VELK_NVRAM_Reset(const AP_FT_NVRAM_RESET_REQ* req,
                                         SP_VELK_NVRAM_ResetCallback callback, int16_t* token,
                                         void* usrData);
VELK_API VELK_RESULT SP_VELK_NVRAM_Reset_r(int handle, const AP_FT_NVRAM_RESET_REQ* req,
                                           SP_VELK_NVRAM_ResetCallback callback, int16_t* token,
                                           void* usrData);

// --- The whole memory. These need no database, wait exactly `ms_timeout`, and give VELK_FAILED
// when the phone refuses.

VELK_API VELK_RESULT SP_VELK_NVRAM_ResetToFactoryDefault_r(int handle, unsigned ms_timeout);
// Beware: this one resets the MODEM of the default handle, as VELK_NVRAM_ResetToFactoryDefault
// does.
VELK_API VELK_RESULT SP_VELK_NVRAM_ResetToFactoryDefault(unsigned ms_timeout) VELK_HAND_WRITTEN;
VELK_API VELK_RESULT SP_VELK_NVRAM_LockDown(unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_NVRAM_LockDown_r(int handle, unsigned ms_timeout);
// Locks the region that can be programmed only once.
VELK_API VELK_RESULT SP_VELK_NVRAM_OTP_LockDown(unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_NVRAM_OTP_LockDown_r(int handle, unsigned ms_timeout);

#endif
