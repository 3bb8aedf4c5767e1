// The records in the modem's non-volatile memory (NVRAM). Its database names them, and must be
// loaded first (velk/nvram_database.h): VELK_NVRAM_DB_NOT_LOADED. With NVRAM security the library
// proves to the target that it has the key; no trace shows such requests.
//
// Nothing is sent for a logical id (LID) that the database lacks (VELK_INVALID_LID), nor for one
// whose number is too large for the function's message (VELK_NVRAM_LID_DENIED).
//
// A `status` is the target's, and 0 when it did what was asked:
//
//    1 failed                  11 the record is locked          22, 27 nothing but 0xFF to write
//    2 broken storage, or a    12 wrong ring index              24 OTP can't be written twice
//      wrong parameter         13 closed to a host, or OTP      25 backup partition not ready
//    3 not ready yet              before NVRAM is ready         26, 28 backup differs from files
//    4 unknown LID             16 SDS backup or restore failed  30 SDS partition has a backup
//    5 buffer too small        18 there is no OTP region        31 SDS partition is empty
//    6 wrong index             19, 23 beyond the OTP region     33 SDS partition check failed
//    7 empty file              20 OTP write failed              34 customer data, closed to a host
//    8 file system or driver   10, 15 damaged: wrong checksum   255 the target told none
//
// The trace has the text of each. OTP is the region that can be programmed only once, SDS a storage
// in which the target keeps a copy of its calibration data.
#ifndef VELK_NVRAM_H
#define VELK_NVRAM_H

#include "velk/nvram_database.h"
#include "velk/nvram_types.h"
#include "velk/types.h"

typedef struct FT_NVRAM_READ_REQ {
  const char* LID;
  uint16_t RID;  // the record's index, from 1
} FT_NVRAM_READ_REQ;

// The caller sets `buf` and `len`. A record that is longer is cut, and that is no failure. One that
// arrives shorter than VELK_NVRAM_GetRecLen tells is VELK_FAILED; a callback has to look at `len`
// itself. Never write a record back that was cut or came short: what is missing would be lost on
// the target.
typedef struct FT_NVRAM_READ_CNF {
  uint16_t file_idx;  // the LID's number
  uint16_t para;      // the record's index
  uint8_t status;
  uint32_t len VELK_UNUSED;  // the room in `buf`; afterwards the bytes in it
  char* buf;
} FT_NVRAM_READ_CNF;

typedef struct FT_NVRAM_4BYTES_LID_READ_CNF {
  uint32_t file_idx;
  uint16_t para;
  uint8_t status;
  uint32_t len VELK_UNUSED;
  char* buf;
} FT_NVRAM_4BYTES_LID_READ_CNF;

typedef struct FT_NVRAM_WRITE_REQ {
  const char* LID;
  uint16_t RID;
  uint32_t len;  // that of VELK_NVRAM_GetRecLen, or else VELK_BUFFER_SIZE_MISMATCH
  const char* buf;
} FT_NVRAM_WRITE_REQ;

typedef struct FT_NVRAM_WRITE_CNF {
  uint16_t file_idx;
  uint16_t para;
  uint8_t status;
} FT_NVRAM_WRITE_CNF;

typedef struct FT_NVRAM_4BYTES_LID_WRITE_CNF {
  uint32_t file_idx;
  uint16_t para;
  uint8_t status;
} FT_NVRAM_4BYTES_LID_WRITE_CNF;

typedef struct FT_NVRAM_RESET_REQ {
  NVRAM_RESET_CATEGORY category;
  const char* LID;  // for NVRAM_RESET_ONE_LID
} FT_NVRAM_RESET_REQ;

typedef struct FT_NVRAM_RESET_CNF {
  uint8_t status;
} FT_NVRAM_RESET_CNF;

// --- Records, with a wait for the answer. VELK_FAILED for a status other than 0;
// VELK_NVRAM_LID_DENIED or VELK_NVRAM_DENIED when the target refuses the request itself.

// These two serve every target: they ask it once whether its LIDs have 2 or 4 bytes.
VELK_API VELK_RESULT VELK_NVRAM_4Bytes_LID_Read_Ex_r(int handle, unsigned ms_timeout,
                                                     const FT_NVRAM_READ_REQ* req,
                                                     FT_NVRAM_4BYTES_LID_READ_CNF* cnf);
VELK_API VELK_RESULT VELK_NVRAM_4Bytes_LID_Write_Ex_r(int handle, unsigned ms_timeout,
                                                      const FT_NVRAM_WRITE_REQ* req,
                                                      FT_NVRAM_4BYTES_LID_WRITE_CNF* cnf);
// VELK_NVRAM_LID_DENIED on a target with LIDs of 4 bytes.
VELK_API VELK_RESULT VELK_NVRAM_Read_Ex(unsigned ms_timeout, const FT_NVRAM_READ_REQ* req,
                                        FT_NVRAM_READ_CNF* cnf);
VELK_API VELK_RESULT VELK_NVRAM_Read_Ex_r(int handle, unsigned ms_timeout,
                                          const FT_NVRAM_READ_REQ* req, FT_NVRAM_READ_CNF* cnf);
VELK_API VELK_RESULT VELK_NVRAM_Write_Ex(unsigned ms_timeout, const FT_NVRAM_WRITE_REQ* req,
                                         FT_NVRAM_WRITE_CNF* cnf);
VELK_API VELK_RESULT VELK_NVRAM_Write_Ex_r(int handle, unsigned ms_timeout,
                                           const FT_NVRAM_WRITE_REQ* req, FT_NVRAM_WRITE_CNF* cnf);

// --- The same for LIDs of 2 bytes, without a wait. The callback gets the answer on a thread of the
// handle; a request that the target refuses gets none. Callback and token may be null.

typedef void (*VELK_NVRAM_ReadCallback)(const FT_NVRAM_READ_CNF* cnf, int16_t token, void* usrData);
typedef void (*VELK_NVRAM_WriteCallback)(const FT_NVRAM_WRITE_CNF* cnf, int16_t token,
                                         void* usrData);
typedef void (*VELK_NVRAM_ResetCallback)(const FT_NVRAM_RESET_CNF* cnf, int16_t token,
                                         void* usrData);

// `cnf` and its buffer must last until the callback has run. A cancel doesn't wait for one that has
// begun: after it they must last until VELK_Deinit_r, or be static.
VELK_API VELK_RESULT VELK_NVRAM_Read(const FT_NVRAM_READ_REQ* req, FT_NVRAM_READ_CNF* cnf,
                                     VELK_NVRAM_ReadCallback callback, int16_t* token,
                                     void* usrData);
VELK_API VELK_RESULT VELK_NVRAM_Read_r(int handle, const FT_NVRAM_READ_REQ* req,
                                       FT_NVRAM_READ_CNF* cnf, VELK_NVRAM_ReadCallback callback,
                                       int16_t* token, void* usrData);
VELK_API VELK_RESULT VELK_NVRAM_Write(const FT_NVRAM_WRITE_REQ* req,
                                      VELK_NVRAM_WriteCallback callback, int16_t* token,
                                      void* usrData);
VELK_API VELK_RESULT VELK_NVRAM_Write_r(int handle, const FT_NVRAM_WRITE_REQ* req,
                                        VELK_NVRAM_WriteCallback callback, int16_t* token,
                                        void* usrData);
VELK_API VELK_RESULT VELK_NVRAM_Reset(const FT_NVRAM_RESET_REQ* req,
                                      VELK_NVRAM_ResetCallback callback, int16_t* token,
                                      void* usrData);
VELK_API VELK_RESULT VELK_NVRAM_Reset_r(int handle, const FT_NVRAM_RESET_REQ* req,
                                        VELK_NVRAM_ResetCallback callback, int16_t* token,
                                        void* usrData);

// --- The whole memory. These need no database, and give VELK_FAILED when the target refuses.

VELK_API VELK_RESULT VELK_NVRAM_ResetToFactoryDefault(unsigned ms_timeout);
VELK_API VELK_RESULT VELK_NVRAM_ResetToFactoryDefault_r(int handle, unsigned ms_timeout);
// Has the target make its factory backup.
VELK_API VELK_RESULT VELK_NVRAM_Factory_Backup_r(int handle, unsigned ms_timeout);
// Protected records can't be written afterwards.
VELK_API VELK_RESULT VELK_NVRAM_LockDown(unsigned ms_timeout);
VELK_API VELK_RESULT VELK_NVRAM_LockDown_r(int handle, unsigned ms_timeout);
// Locks the region that can be programmed only once.
VELK_API VELK_RESULT VELK_NVRAM_OTP_LockDown(unsigned ms_timeout);
VELK_API VELK_RESULT VELK_NVRAM_OTP_LockDown_r(int handle, unsigned ms_timeout);

// --- The auto-test setting

// Switches it on, in the record where this software keeps it. Any failure but a missing database is
// VELK_FAILED.
VELK_API VELK_RESULT VELK_NVRAM_SetAutoTestiFlag(void);
VELK_API VELK_RESULT VELK_NVRAM_SetAutoTestiFlag_r(int handle);
// Reserved: they do nothing, and always give VELK_SUCCESS.
VELK_API VELK_RESULT VELK_NVRAM_GetAutoTestiFlagEnumValue(void* unused);
VELK_API VELK_RESULT VELK_NVRAM_GetAutoTestiFlagEnumValue_r(int handle, void* unused);

#endif
