// The log of the flash-download API, and the library's version.
//
// The log is off at first, and written to no file: lines go to an observer. 0 is success where
// nothing else is said.
#ifndef BURNKIT_DEBUG_H
#define BURNKIT_DEBUG_H

#include "burnkit/status.h"

// Called on the thread that writes the line, one line at a time, with the log's locks held: it must
// not wait for another thread that uses the API.
//
// A line tells its weight ("", " DEBUG:", " WARN:", " WARNING:", " ERROR:") and its place in the
// library: " ERROR: PreloaderCmd::ReadPattern(): Read fail! (preloader.cpp:120)".
typedef void (*BROM_LOG_OBSERVER)(void* context, uint32_t thread_id, const char* line);

VELK_API int Brom_Debug_SetVelkCoreLogObserver(void* context,
                                               BROM_LOG_OBSERVER observer);  // 1, also for null
VELK_API int Brom_DebugOn(void);
VELK_API int Brom_DebugOff(void);
VELK_API int Brom_DebugClear(void);                        // 1: the log has no file to clear
VELK_API int Brom_Debug_SetLogPrefix(const char* prefix);  // 1: lines have none

// The eFuse logs lie beside the folder above: in "/opt/tool_EFUSE/" for "/opt/tool/log/x.log".
// 0 when the name was taken.
VELK_API int Brom_Debug_SetLogFilename(const char* name);

// Every pointer may be null; the texts belong to the library. `load_path` is its own file.
// Brom_GetDLLInfo writes them into the log, too.
VELK_API STATUS_E Brom_GetDLLVer(uint32_t* major, uint32_t* minor, uint32_t* build,
                                 uint32_t* revision);
VELK_API STATUS_E Brom_GetDLLInfo(const char** version, const char** comments,
                                  const char** build_date, const char** load_path);

#endif
