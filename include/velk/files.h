// Files of the target.
#ifndef VELK_FILES_H
#define VELK_FILES_H

#include "velk/types.h"

// All this is for modems that are connected over MIPC; others give VELK_NOT_IMPLEMENTED.
typedef struct VELK_FILE_OPERATION_GET_MDDBNAME_CNF {
  char file_name[128];
} VELK_FILE_OPERATION_GET_MDDBNAME_CNF;

typedef struct VELK_FILE_OPERATION_GET_SIZE_REQ {
  char file_name[128];
} VELK_FILE_OPERATION_GET_SIZE_REQ;

typedef struct VELK_FILE_OPERATION_GET_CONTENT_REQ {
  uint32_t file_size;  // how much to read
  char file_name[128];
  wchar_t local_folder[260];  // where the file is stored, with a separator at its end
} VELK_FILE_OPERATION_GET_CONTENT_REQ;

// The name of the modem's message database.
VELK_API VELK_RESULT VELK_File_Operation_GetMDDBFileName_r(
    int handle, unsigned ms_timeout, VELK_FILE_OPERATION_GET_MDDBNAME_CNF* cnf);
VELK_API VELK_RESULT VELK_File_Operation_GetFileSize_r(int handle, unsigned ms_timeout,
                                                       const VELK_FILE_OPERATION_GET_SIZE_REQ* req,
                                                       uint32_t* size);
// The file appears in the folder once it is complete. VELK_FILE_ERROR when it can't be stored,
// VELK_INVALID_ARGUMENTS when its name leads out of the folder.
VELK_API VELK_RESULT VELK_File_Operation_GetFileContent_r(
    int handle, unsigned ms_timeout, const VELK_FILE_OPERATION_GET_CONTENT_REQ* req);

#endif
