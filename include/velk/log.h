// The library's log, its texts, and what it tells of itself.
//
// Handle 0 and the library write to one log, the other handles to logs of their own. All are off at
// first. VELK_FILE_ERROR when a log file can't be opened. Logs hold what a phone tells, its IMEI
// too, but no keys. Texts belong to the library and live as long.
#ifndef VELK_LOG_H
#define VELK_LOG_H

#include "velk/session.h"

// The library's log, which is added to what its file holds. Without a path it goes to VELK_DLL.log
// in the user's folder for such files; the forms with a handle name it after the handle and its
// port, and write that name into a buffer of 260 characters.
VELK_API VELK_RESULT VELK_DebugOn(void);
VELK_API VELK_RESULT VELK_DebugOn_With_FilePath(const char* path);
VELK_API VELK_RESULT VELK_DebugOn_With_FilePathW(const wchar_t* path);
VELK_API VELK_RESULT VELK_DebugOn_ex(int handle);
VELK_API VELK_RESULT VELK_DebugOn_ex2(int handle, char* path);
VELK_API VELK_RESULT VELK_DebugOn_ex2W(int handle, wchar_t* path);
VELK_API VELK_RESULT VELK_DebugOff(void);
VELK_API VELK_RESULT VELK_DebugClear(void);

// A handle's own. Only the cumulative forms keep what the file holds.
VELK_API VELK_RESULT VELK_DebugOn_With_Handle_FilePath(int handle, const char* path);
VELK_API VELK_RESULT VELK_DebugOn_With_Handle_FilePathW(int handle, const wchar_t* path);
VELK_API VELK_RESULT VELK_DebugOn_With_Handle_FilePath_Cumulative(int handle, const char* path);
VELK_API VELK_RESULT VELK_DebugOn_With_Handle_FilePath_CumulativeW(int handle, const wchar_t* path);
VELK_API VELK_RESULT VELK_DebugOff_With_Handle(int handle);
VELK_API VELK_RESULT VELK_DebugClear_With_Handle(int handle);

// A line of the caller's own.
VELK_API VELK_RESULT VELK_Print(int handle, const char* tag, const char* text);

// These three take -1 for the library's log. The observer gets the lines whose level is in the
// mask; the result is the number by which it is removed, or -1. It stays until then, also when the
// handle is given back, but gets nothing between VELK_DebugOff and the next VELK_DebugOn. One that
// is too slow loses lines, and is told how many. One that stops the program calls
// kill(getpid(), SIGTERM): its thread has the program's signals blocked, so raise does nothing.
//
// A log takes lines from its level on: 1 what comes by the thousand, 2 information (the default), 4
// the members of each message, 32 warnings, 64 errors.
VELK_API int VELK_RegisterLogObserver_r(int handle, int level_mask, VELK_LogObserver observer);
VELK_API bool VELK_UnRegisterLogObserver_r(int handle, int id);
VELK_API bool VELK_SetDebugLevel_r(int handle, int level);

// "?" for a number without a meaning. VELK_NVRAM_LID_DENIED and VELK_NVRAM_DENIED have empty texts.
VELK_API const char* VELK_GetErrorString(VELK_RESULT result);
VELK_API const char* VELK_BaudrateEnumToName(VELK_COMM_BAUDRATE baudrate);

// What isn't wanted may be null.
VELK_API void VELK_GetDLLVer(unsigned* major, unsigned* minor, unsigned* build, unsigned* revision);
VELK_API void VELK_GetDLLInfo(const char** version, const char** comments, const char** build_date,
                              const char** load_path);
VELK_API void VELK_GetDLLInfoW(const char** version, const char** comments, const char** build_date,
                               const wchar_t** load_path);

#endif
