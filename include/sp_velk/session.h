// Opening and closing the caller's use of the application-processor API.
#ifndef SP_VELK_SESSION_H
#define SP_VELK_SESSION_H

#include "velk/plain_forms.h"
#include "velk/session.h"

// Takes handle 0 from whoever has it and makes it the default handle, also for velk.h. The callback
// may be null.
VELK_API VELK_RESULT SP_VELK_Init(VELK_ConfirmErrorCallback callback) VELK_HAND_WRITTEN;
// For a handle that is taken already. The callback replaces that of VELK_Init_r; the handle's other
// callbacks stay. From now on the log of the flash-download API goes into the handles' logs
// (sp_velk/flash.h), and no longer to an observer that the caller has given it.
VELK_API VELK_RESULT SP_VELK_Init_r(int handle, VELK_ConfirmErrorCallback callback);
// A handle for one more phone; VELK_INVALID_HANDLE when all 32 are taken.
VELK_API VELK_RESULT SP_VELK_GetAvailableHandle(int* handle);

// Disconnects a handle and gives it back. Calls that wait on it end with VELK_CANCELED, and the
// handle becomes -1. It waits for callbacks on the handle's thread, but not for one that another
// thread's call runs.
VELK_API void SP_VELK_Deinit(void);
VELK_API void SP_VELK_Deinit_r(int* handle);

// The confirm of a request no longer reaches anybody. A call that waits for it runs into its
// time-out.
VELK_API void SP_VELK_Cancel(int16_t token);
VELK_API void SP_VELK_Cancel_r(int handle, int16_t token);
// Ends every request that is under way on the handle with VELK_CANCELED, the modem's too.
VELK_API void SP_VELK_CancelAllBlockingCall(void);
VELK_API void SP_VELK_CancelAllBlockingCall_r(int handle);

// Gets what the phone says of itself while it runs, and the report of a modem that has crashed. It
// takes the place of the callback that VELK_SetSysTraceCallback_r was given, and gets its argument,
// else null: a handle has one, for both processors.
VELK_API VELK_RESULT SP_VELK_SetSysTraceCallback(VELK_SysTraceCallback callback);
VELK_API VELK_RESULT SP_VELK_SetSysTraceCallback_r(int handle, VELK_SysTraceCallback callback);

#endif
