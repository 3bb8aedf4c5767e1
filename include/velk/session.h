// Opening and closing the caller's use of the modem API, and what it learns on the way.
#ifndef VELK_SESSION_H
#define VELK_SESSION_H

#include "velk/plain_forms.h"
#include "velk/types.h"

// The form of the message database that a handle works with.
typedef enum DATA_LIBRARY_MODE VELK_ENUM {
  DATA_LIBRARY_MODE_XML = 0,
  DATA_LIBRARY_MODE_CONTAINER = 1,
} DATA_LIBRARY_MODE;

// What a tool knows about the modems of its target.
typedef struct VELK_MD_Query_Result_T {
  uint32_t number_of_md : 8;        // 1 to 9
  uint32_t active_md_idx : 8;       // from 0, as all indices of modems and their types
  uint32_t multi_talk : 1;          // several modems talk to the host at once
  uint32_t md_switch_required : 1;  // another modem is reached by switching to it
  uint32_t number_of_mdSwImg : 4;   // software images (modem types) of each modem
  uint32_t active_mdtype_idx : 4;
  uint32_t multi_mdtype : 1;  // the modem runs one of several software images
  uint32_t multi_md_capability_support : 1;
  uint32_t reserved : 4;
} VELK_MD_Query_Result_T;

typedef struct VELK_MDTYPE_Switch_Param_T {
  uint8_t md_index;
  uint8_t mdtype_index;
  uint16_t reserved;
} VELK_MDTYPE_Switch_Param_T;

// Callbacks that answer the library or act for it run on the thread of the call that needs them.
// Those that report what the target sends run one after the other on a thread of their handle, with
// the signal mask of the thread that connected: a program that waits for signals blocks them before
// it connects. All may use the library. dlclose waits for them, and they can't load a library then.
// Integers that callbacks return are 0 for success.
//
// One call of a callback that is replaced may still be under way: keep what it works with until the
// handle is disconnected or given back. Do that, too, before an interpreter with callbacks ends.
typedef void (*VELK_ConfirmErrorCallback)(VELK_CNF_ERR_CODE code);
typedef void (*VELK_SysTraceCallback)(const char* text, void* argument);
typedef VELK_MD_Query_Result_T (*VELK_MdQueryCallback)(void* argument);
typedef int (*VELK_MdSwitchCallback)(void* argument);  // isn't told the modem
typedef int (*VELK_MdTypeSwitchCallback)(VELK_MDTYPE_Switch_Param_T target, void* argument);
// Gets a handle's trace lines, on a thread of the log's own with signals blocked. Programs that it
// starts inherit that: give one that must heed SIGTERM its own mask (posix_spawnattr_setsigmask).
typedef void (*VELK_LogObserver)(int level, const char* text);
// Gets the lines of the self tests.
typedef void (*VELK_UT_Print_CallBack_T)(const char* text, void* param);

// Takes handle 0 from whoever has it and makes it the default handle, with which the functions work
// that take none. The callback may be null.
VELK_API VELK_RESULT VELK_Init(VELK_ConfirmErrorCallback callback) VELK_HAND_WRITTEN;
// Sets the callbacks of a handle that is taken already; the ones that aren't given are removed.
VELK_API VELK_RESULT VELK_Init_r(int handle, VELK_ConfirmErrorCallback callback);
VELK_API VELK_RESULT VELK_Init_Ex(VELK_ConfirmErrorCallback callback, VELK_MdQueryCallback query,
                                  void* query_argument, VELK_MdSwitchCallback md_switch,
                                  void* md_switch_argument);
VELK_API VELK_RESULT VELK_Init_Ex_r(int handle, VELK_ConfirmErrorCallback callback,
                                    VELK_MdQueryCallback query, void* query_argument,
                                    VELK_MdSwitchCallback md_switch, void* md_switch_argument);
VELK_API VELK_RESULT VELK_Init_Ex_2(VELK_ConfirmErrorCallback callback, VELK_MdQueryCallback query,
                                    void* query_argument, VELK_MdSwitchCallback md_switch,
                                    void* md_switch_argument, VELK_MdTypeSwitchCallback type_switch,
                                    void* type_switch_argument);
VELK_API VELK_RESULT VELK_Init_Ex_2_r(int handle, VELK_ConfirmErrorCallback callback,
                                      VELK_MdQueryCallback query, void* query_argument,
                                      VELK_MdSwitchCallback md_switch, void* md_switch_argument,
                                      VELK_MdTypeSwitchCallback type_switch,
                                      void* type_switch_argument);
// Gets what the target says of itself while it runs. A callback that is megabytes behind loses
// lines, and is told how many.
VELK_API VELK_RESULT VELK_SetSysTraceCallback(VELK_SysTraceCallback callback, void* argument);
VELK_API VELK_RESULT VELK_SetSysTraceCallback_r(int handle, VELK_SysTraceCallback callback,
                                                void* argument);

// There are 32 handles, 0 to 31, each for one connection. These take a free one;
// VELK_INVALID_HANDLE when there is none. The first form works with the XML message database. A
// connected handle stays with its process: in a forked child it is free.
VELK_API VELK_RESULT VELK_GetAvailableHandle(int* handle);
VELK_API VELK_RESULT VELK_GetAvailableHandle_Ex(int* handle, DATA_LIBRARY_MODE mode);

// Disconnects a handle and gives it back. Calls that wait on it end with VELK_CANCELED, and the
// handle becomes -1. No callback of the handle runs any more then, unless it makes this call. Give
// other handles back on a thread of your own: two callbacks that do so to each other wait for ever.
// Observers of the log (velk/log.h) stay. After the first form there is no default handle until the
// next VELK_Init.
VELK_API void VELK_Deinit(void);
VELK_API void VELK_Deinit_r(int* handle);

// The confirm of a request no longer reaches its callback; one that runs already isn't waited for.
VELK_API void VELK_Cancel(int16_t token);
VELK_API void VELK_Cancel_r(int handle, int16_t token);
// Ends every call that is under way on the handle with VELK_CANCELED. It sends nothing more, but
// one that is just writing to the port ends only after that.
VELK_API void VELK_CancelAllBlockingCall(void);
VELK_API void VELK_CancelAllBlockingCall_r(int handle);
// The same on all handles. The result means nothing.
VELK_API int VELK_ForceCancelAllBlockingCall(void);

// The least time that most calls wait for the target, and the least while it traces its test mode,
// in milliseconds; 0 restores 300 and 10,000. For the whole process.
VELK_API void VELK_SetAPITimoutValue(uint32_t ms_minimum, uint32_t ms_debug);

// Where the modem's trace of its test mode goes when a connect asks for a dump. Both win over what
// the connect says; null takes them back. Such a connect first removes the last dump of that name,
// also when it fails then.
VELK_API bool VELK_SetModemLogDumpFilePath_r(int handle, const char* folder);
VELK_API bool VELK_SetModemLogDumpFilePath_rW(int handle, const wchar_t* folder);
VELK_API bool VELK_SetModemLogDumpFileName_r(int handle, const char* name);
VELK_API bool VELK_SetModemLogDumpFileName_rW(int handle, const wchar_t* name);

// What the number of a modem's type means.
VELK_API const char* VELK_GetModemTypeString(unsigned type);
// Does nothing; always VELK_FAILED.
VELK_API VELK_RESULT VELK_SetFrameUtMode(int unused);

#endif
