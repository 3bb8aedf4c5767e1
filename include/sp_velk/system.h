// A phone's system: its environment and properties, its maker's own commands, and tests of the link
// to it.
#ifndef SP_VELK_SYSTEM_H
#define SP_VELK_SYSTEM_H

#include "velk/types.h"

// Names and values have at most 255 characters.
typedef struct SYSENV_SET_REQ {
  char name[256];
  char value[256];
} SYSENV_SET_REQ;

typedef struct SYSENV_GET_REQ {
  char name[256];
} SYSENV_GET_REQ;

typedef struct SYSENV_GET_CNF {
  char value[256];  // as the phone sends it
} SYSENV_GET_CNF;

// `cnf` isn't written, and may be null.
VELK_API VELK_RESULT SP_VELK_Sysenv_Set(unsigned ms_timeout, const SYSENV_SET_REQ* req, void* cnf);
VELK_API VELK_RESULT SP_VELK_Sysenv_Set_r(int handle, unsigned ms_timeout,
                                          const SYSENV_SET_REQ* req, void* cnf);
VELK_API VELK_RESULT SP_VELK_Sysenv_Get(unsigned ms_timeout, const SYSENV_GET_REQ* req,
                                        SYSENV_GET_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_Sysenv_Get_r(int handle, unsigned ms_timeout,
                                          const SYSENV_GET_REQ* req, SYSENV_GET_CNF* cnf);
// Switches the modem's CCB buffer off, by setting "md1_ccb_cap_gear" to "2".
VELK_API VELK_RESULT SP_VELK_Disable_CCB_Buffer(unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_Disable_CCB_Buffer_r(int handle, unsigned ms_timeout);

typedef struct QUERY_APDBPATH_REQ {
  uint32_t reserved;
} QUERY_APDBPATH_REQ;

typedef struct QUERY_APDBPATH_CNF {
  char apdb_path[128];  // without a NUL when it is that long
} QUERY_APDBPATH_CNF;

typedef struct BUILD_PROP_REQ_S {
  char tag[64];  // at most 63 characters
} BUILD_PROP_REQ_S;

typedef struct BUILD_PROP_CNF_S {
  char content[128];  // without a NUL when it is that long; zeros when the phone refuses
} BUILD_PROP_CNF_S;

// Where the phone has the database of its application processor.
VELK_API VELK_RESULT SP_VELK_Query_APDBPath(unsigned ms_timeout, const QUERY_APDBPATH_REQ* req,
                                            QUERY_APDBPATH_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_Query_APDBPath_r(int handle, unsigned ms_timeout,
                                              const QUERY_APDBPATH_REQ* req,
                                              QUERY_APDBPATH_CNF* cnf);
// Waits for 3 seconds.
VELK_API VELK_RESULT SP_VELK_GetTargetBuildProp(const BUILD_PROP_REQ_S* req, BUILD_PROP_CNF_S* cnf);
VELK_API VELK_RESULT SP_VELK_GetTargetBuildProp_r(int handle, const BUILD_PROP_REQ_S* req,
                                                  BUILD_PROP_CNF_S* cnf);

// Hands 1 to 60000 bytes and one more to the phone's own handler for `op`, and waits just as long
// as it is told. `data_out` has room for 60000 bytes; a longer answer is cut there. When the phone
// refuses, the length and the byte are 0.
VELK_API VELK_RESULT SP_VELK_Customer_Func(unsigned ms_timeout, const uint8_t* data_in,
                                           int32_t data_in_len, int32_t op, uint8_t dummy_in,
                                           uint8_t* dummy_out, uint8_t* data_out,
                                           int32_t* data_out_len);
VELK_API VELK_RESULT SP_VELK_Customer_Func_r(int handle, unsigned ms_timeout,
                                             const uint8_t* data_in, int32_t data_in_len,
                                             int32_t op, uint8_t dummy_in, uint8_t* dummy_out,
                                             uint8_t* data_out, int32_t* data_out_len);

// Writes the bytes to the port as they are, without a frame, and waits for nothing. The first two
// numbers mean nothing. VELK_FAILED is its only failure.
VELK_API VELK_RESULT SP_VELK_SpecialTest_RawData(uint32_t unused1, uint32_t unused2,
                                                 const void* data, uint32_t length);
VELK_API VELK_RESULT SP_VELK_SpecialTest_RawData_r(int handle, uint32_t unused1, uint32_t unused2,
                                                   const void* data, uint32_t length);
// So many random bytes, up to 57344, must come back unchanged.
VELK_API VELK_RESULT SP_VELK_SpecialTest_HugeData(unsigned ms_timeout, uint32_t size);
VELK_API VELK_RESULT SP_VELK_SpecialTest_HugeData_r(int handle, unsigned ms_timeout, uint32_t size);

typedef int32_t CTI_RET_ENUM;
typedef void (*SP_VELK_CTI_PacketCallback)(CTI_RET_ENUM result, int handle, const uint8_t* packet,
                                           void* user);

// There is no transport for CTI packets: on a connected handle the first DOES NOTHING and gives
// VELK_SUCCESS, and the callback is never called.
VELK_API VELK_RESULT SP_VELK_CTI_SendPacketCmd(const uint8_t* packet, int32_t length);
VELK_API VELK_RESULT SP_VELK_CTI_SendPacketCmd_r(int handle, const uint8_t* packet, int32_t length);
VELK_API VELK_RESULT SP_VELK_CTI_SetPacketCallback(SP_VELK_CTI_PacketCallback callback, void* user);
VELK_API VELK_RESULT SP_VELK_CTI_SetPacketCallback_r(int handle,
                                                     SP_VELK_CTI_PacketCallback callback,
                                                     void* user);

#endif
