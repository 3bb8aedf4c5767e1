// Opening and closing the caller's use of the modem API, and what it learns on the way.
#ifndef VELK_SESSION_H
#define VELK_SESSION_H

#include "velk/types.h"

// The form of the message database that a handle works with.
typedef enum DATA_LIBRARY_MODE VELK_ENUM {
  DATA_LIBRARY_MODE_XML = 0,
  DATA_LIBRARY_MODE_CONTAINER = 1,
} DATA_LIBRARY_MODE;

// What a tool knows about the modems of its target.
typedef struct VELK_MD_Query_Result_T {
  uint32_t number_of_md : 8;  // 1 to 9
  uint32_t active_md_idx : 8;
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

// Callbacks that answer the library or act for it run on the thread of the call that needs them and
// may use the library. Those that report run on the receive thread: a blocking call there gets
// VELK_BUSY. Integers that callbacks return are 0 for success.
typedef void (*VELK_ConfirmErrorCallback)(VELK_CNF_ERR_CODE code);
typedef void (*VELK_SysTraceCallback)(const char* text, void* argument);
typedef VELK_MD_Query_Result_T (*VELK_MdQueryCallback)(void* argument);
typedef int (*VELK_MdSwitchCallback)(void* argument);
typedef int (*VELK_MdTypeSwitchCallback)(VELK_MDTYPE_Switch_Param_T target, void* argument);
// Gets a handle's trace lines, on a thread of the log's own.
typedef void (*VELK_LogObserver)(int level, const char* text);
// Gets the lines of the self tests.
typedef void (*VELK_UT_Print_CallBack_T)(const char* text, void* param);

#endif
