// The files of a phone's application processor.
#ifndef SP_VELK_FILES_H
#define SP_VELK_FILES_H

#include "velk/types.h"

typedef struct FILE_OPERATION_PARSE_REQ {
  char path_name[256];
  char filename_substr[256];
} FILE_OPERATION_PARSE_REQ;

typedef struct FILE_OPERATION_PARSE_CNF {
  uint32_t file_count;
} FILE_OPERATION_PARSE_CNF;

typedef struct FILE_OPERATION_GETFILEINFO_REQ {
  uint32_t index;  // below the last file_count
} FILE_OPERATION_GETFILEINFO_REQ;

typedef struct FILE_OPERATION_FILE_INFO {
  int32_t file_type;  // 1 for a file
  uint32_t file_size;
  char file_name[256];  // without a NUL when it is that long
} FILE_OPERATION_FILE_INFO;

typedef struct FILE_OPERATION_GETFILEINFO_CNF {
  FILE_OPERATION_FILE_INFO file_info;
} FILE_OPERATION_GETFILEINFO_CNF;

// Makes the phone list the files under a path whose names hold a text, and then tell of each.
VELK_API VELK_RESULT SP_VELK_File_Operation_Parse(unsigned ms_timeout,
                                                  const FILE_OPERATION_PARSE_REQ* req,
                                                  FILE_OPERATION_PARSE_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_File_Operation_Parse_r(int handle, unsigned ms_timeout,
                                                    const FILE_OPERATION_PARSE_REQ* req,
                                                    FILE_OPERATION_PARSE_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_File_Operation_GetFileInfo(unsigned ms_timeout,
                                                        const FILE_OPERATION_GETFILEINFO_REQ* req,
                                                        FILE_OPERATION_GETFILEINFO_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_File_Operation_GetFileInfo_r(int handle, unsigned ms_timeout,
                                                          const FILE_OPERATION_GETFILEINFO_REQ* req,
                                                          FILE_OPERATION_GETFILEINFO_CNF* cnf);

// Paths have at most 256 characters, files less than 4 GiB. VELK_FILE_ERROR when the host's file
// can't be read or written. Send a phone one file after the other: it may mix up the blocks of two
// that are sent at once, and tell a success.

// The time-out is for each block of 24 KiB.
VELK_API VELK_RESULT SP_VELK_File_Operation_SendFile(unsigned ms_timeout, const char* host_path,
                                                     const char* target_path);
VELK_API VELK_RESULT SP_VELK_File_Operation_SendFile_r(int handle, unsigned ms_timeout,
                                                       const char* host_path,
                                                       const char* target_path);
// The time-out is for the whole file. An older file of that name stays unless the new one is whole.
VELK_API VELK_RESULT SP_VELK_File_Operation_ReceiveFile(unsigned ms_timeout,
                                                        const char* target_path,
                                                        const char* host_path);
VELK_API VELK_RESULT SP_VELK_File_Operation_ReceiveFile_r(int handle, unsigned ms_timeout,
                                                          const char* target_path,
                                                          const char* host_path);
VELK_API VELK_RESULT SP_VELK_File_Operation_ReceiveFile_rW(int handle, unsigned ms_timeout,
                                                           const char* target_path,
                                                           const wchar_t* host_path);

#endif
