// What a phone's application processor says about itself.
//
// A text fills its array when the phone sends one that long. One that the phone's message database
// lacks is empty.
#ifndef SP_VELK_VERSION_H
#define SP_VELK_VERSION_H

#include "velk/connect.h"

typedef struct VerInfo_V2_Cnf {
  char BB_CHIP[64];  // in upper case, as in all three records of versions
  char ECO_VER[4];
  char SW_TIME[64];
  char DSP_FW[64];
  char DSP_PATCH[64];
  char SW_VER[64];
  char HW_VER[64];
  char MELODY_VER[64];
  char BUILD_DISP_ID[64];
  uint8_t status;  // 0
} VerInfo_V2_Cnf;

typedef struct VerInfo_V2_Ex_Cnf {
  char BB_CHIP[128];
  char ECO_VER[4];
  char SW_TIME[128];
  char DSP_FW[128];
  char DSP_PATCH[128];
  char SW_VER[128];
  char HW_VER[128];
  char MELODY_VER[128];
  char BUILD_DISP_ID[128];
  uint8_t status;  // 0
} VerInfo_V2_Ex_Cnf;

// The chip's production codes.
typedef struct ChipInfo_Cnf {
  char code_func[64];
  char code_proj[64];
  char code_date[64];
  char code_fab[64];
  uint8_t status;  // 0
} ChipInfo_Cnf;

typedef void (*SP_VELK_ChipInfoCallback)(const ChipInfo_Cnf* cnf, int16_t token, void* usrData);

// These wait 5 seconds, for the chip's codes 1, and give VELK_FAILED when no answer comes. A
// callback is needed (else VELK_FAILED too), and runs on the caller's thread before the call
// returns. `token` may be null; the forms with a record don't use `usrData`.
VELK_API VELK_RESULT SP_VELK_GetTargetVerInfo(VELK_VerInfoCallback callback, int16_t* token,
                                              void* usrData);
VELK_API VELK_RESULT SP_VELK_GetTargetVerInfo_r(int handle, VELK_VerInfoCallback callback,
                                                int16_t* token, void* usrData);
VELK_API VELK_RESULT SP_VELK_GetTargetVerInfoV2(VerInfo_V2_Cnf* cnf, int16_t* token, void* usrData);
VELK_API VELK_RESULT SP_VELK_GetTargetVerInfoV2_r(int handle, VerInfo_V2_Cnf* cnf, int16_t* token,
                                                  void* usrData);
// Asks first whether the phone supports it, and fails as that question does.
VELK_API VELK_RESULT SP_VELK_GetTargetVerInfoV2_Ex(VerInfo_V2_Ex_Cnf* cnf, int16_t* token,
                                                   void* usrData);
VELK_API VELK_RESULT SP_VELK_GetTargetVerInfoV2_Ex_r(int handle, VerInfo_V2_Ex_Cnf* cnf,
                                                     int16_t* token, void* usrData);
VELK_API VELK_RESULT SP_VELK_GetTargetChipInfo(SP_VELK_ChipInfoCallback callback, int16_t* token,
                                               void* usrData);
VELK_API VELK_RESULT SP_VELK_GetTargetChipInfo_r(int handle, SP_VELK_ChipInfoCallback callback,
                                                 int16_t* token, void* usrData);

// The version of this library that the phone wants: major << 24 | minor << 16 | build.
// VELK_REQUIRED_VERSION_MISMATCH unless the library is that version, of that build or a later one.
VELK_API VELK_RESULT SP_VELK_GetTargetRequiredVelkVer(uint32_t* version);
VELK_API VELK_RESULT SP_VELK_GetTargetRequiredVelkVer_r(int handle, uint32_t* version);

// Whether the phone knows the request of a function of this API: VELK_SUCCESS or
// VELK_NOT_IMPLEMENTED. VELK_INVALID_ARGUMENTS for a function that phones can't be asked about.
// Some older chips can't be asked at all; once this connection has read their versions, the library
// answers.
VELK_API VELK_RESULT SP_VELK_QueryIfFunctionSupportedByTarget(unsigned ms_timeout,
                                                              const char* function);
VELK_API VELK_RESULT SP_VELK_QueryIfFunctionSupportedByTarget_r(int handle, unsigned ms_timeout,
                                                                const char* function);

#endif
