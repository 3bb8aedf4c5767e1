// Files of the target.
#ifndef VELK_FILES_H
#define VELK_FILES_H

#include "velk/types.h"

// These three speak to modems that are connected over MIPC.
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

#endif
