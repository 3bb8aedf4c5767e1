// The library's log, its texts, and what it tells of itself.
//
// The log is the one of velk/log.h: the last switch of either API decides. VELK_FILE_ERROR when a
// file can't be opened; the log goes on as it was then. Texts belong to the library.
#ifndef SP_VELK_LOG_H
#define SP_VELK_LOG_H

#include "velk/connect.h"

// Files keep what they hold. Without a path the log goes to SP_VELK_DLL.log in the user's folder
// for such files. The forms with a handle name it after the port of its last connect,
// SP_VELK_DLL101.log, in `folder` if that is given.
VELK_API VELK_RESULT SP_VELK_DebugOn(void);
VELK_API VELK_RESULT SP_VELK_DebugOnThePath(const char* path);
VELK_API VELK_RESULT SP_VELK_DebugOnThePathW(const wchar_t* path);
VELK_API VELK_RESULT SP_VELK_DebugOn_ex(int handle);
VELK_API VELK_RESULT SP_VELK_DebugOnThePath_ex(int handle, const char* folder);
// The first leaves the file open, the second closes it.
VELK_API VELK_RESULT SP_VELK_DebugOff(void);
VELK_API VELK_RESULT SP_VELK_DebugOffThePath(void);
// Writes the log's heading again. The file isn't emptied.
VELK_API VELK_RESULT SP_VELK_DebugClear(void);

// From the handle's next start on, all bytes on its port are copied into a file. Null ends that.
VELK_API VELK_RESULT SP_VELK_SetComrEdede_r(int handle, const VELK_COMM_TRACE_PARA_T* para);

// A file for each of the caller's threads, which the library keeps open but doesn't write. Opening
// one empties it (98 when it can't be opened) and switches the library's log on; without a file of
// its own, that goes to the standard output.
VELK_API int SP_VELK_Open_Multi_Thread_Log(const char* path, int thread_id);
VELK_API int SP_VELK_Close_Multi_Thread_Log(int thread_id);
// Says which thread works with a handle.
VELK_API int SP_VELK_Set_Multi_Thread_ID(int handle, int thread_id);
// The calling thread shares the file of that thread: 1, or 0 when there is none.
VELK_API int SP_VELK_InsertConfirmThreadId(int handle);

// "?" for a number without a meaning.
VELK_API const char* SP_VELK_GetErrorString(VELK_RESULT result);
VELK_API const char* SP_VELK_BaudrateEnumToName(VELK_COMM_BAUDRATE baudrate);

// What isn't wanted may be null. Nothing is written to `unused`.
VELK_API void SP_VELK_GetDLLVer(unsigned* major, unsigned* minor, unsigned* build,
                                unsigned* revision);
VELK_API void SP_VELK_GetDLLInfo(const char** version, const char** comments,
                                 const char** build_date, const char** unused);
// The library keeps the number, and nothing depends on it.
VELK_API VELK_RESULT SP_VELK_SetVersionInfo(unsigned value);

#endif
