// The whole NVRAM of a phone's application processor, kept in files of the host.
//
// A backup is a pair: the data file, and the map file that describes it and has its checksum. The
// DROV forms have the data file alone, and no checksum. The time-out is for each block, and has no
// minimum.
#ifndef SP_VELK_BACKUP_H
#define SP_VELK_BACKUP_H

#include "velk/types.h"

// Older files of these names stay unless the new ones are whole. VELK_INVALID_ARGUMENTS when both
// paths lead to one file. Whatever fails later, a cancel too, gives VELK_COMMUNICATION_ERROR. So
// does a wrong checksum; such a pair is kept where it replaces nothing.
VELK_API VELK_RESULT SP_VELK_Nvram_Backup(unsigned ms_timeout, const char* map_file,
                                          const char* data_file);
VELK_API VELK_RESULT SP_VELK_Nvram_Backup_r(int handle, unsigned ms_timeout, const char* map_file,
                                            const char* data_file);
// The phone chooses by a text of at most 1024 characters, a count and a mode.
VELK_API VELK_RESULT SP_VELK_Nvram_Backup_Custom(unsigned ms_timeout, const char* map_file,
                                                 const char* data_file, const char* selection,
                                                 int32_t count, int32_t mode);
VELK_API VELK_RESULT SP_VELK_Nvram_Backup_Custom_r(int handle, unsigned ms_timeout,
                                                   const char* map_file, const char* data_file,
                                                   const char* selection, int32_t count,
                                                   int32_t mode);
// VELK_FILE_ERROR when the file can't be written.
VELK_API VELK_RESULT SP_VELK_Nvram_Backup_DROV(unsigned ms_timeout, const char* data_file);
VELK_API VELK_RESULT SP_VELK_Nvram_Backup_DROV_r(int handle, unsigned ms_timeout,
                                                 const char* data_file);

// These compare neither phones nor the checksum: another phone's backup brings its Wi-Fi and
// Bluetooth addresses along. VELK_FILE_ERROR, with nothing sent, when a file can't be opened.
VELK_API VELK_RESULT SP_VELK_Nvram_Restore(unsigned ms_timeout, const char* map_file,
                                           const char* data_file);
VELK_API VELK_RESULT SP_VELK_Nvram_Restore_r(int handle, unsigned ms_timeout, const char* map_file,
                                             const char* data_file);
VELK_API VELK_RESULT SP_VELK_Nvram_Restore_DROV(unsigned ms_timeout, const char* data_file);
VELK_API VELK_RESULT SP_VELK_Nvram_Restore_DROV_r(int handle, unsigned ms_timeout,
                                                  const char* data_file);

#endif
