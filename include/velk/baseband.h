// Registers, measurements and authentication of the modem, and requests of the caller's own making.
#ifndef VELK_BASEBAND_H
#define VELK_BASEBAND_H

#include "velk/types.h"

typedef struct RegRead_Req {
  uint32_t addr;
} RegRead_Req;

typedef struct RegRead_Cnf {
  uint16_t value;
  uint8_t status;  // 0 when the target did it; so in all confirms here
} RegRead_Cnf;

typedef struct RegWrite_Req {
  uint32_t addr;
  uint16_t value;
} RegWrite_Req;

typedef struct RegWrite_Cnf {
  uint8_t status;
} RegWrite_Cnf;

typedef struct ADCMeaData_Req {
  uint8_t channel;
  uint16_t Meacount;
} ADCMeaData_Req;

typedef struct ADCMeaData_Cnf {
  uint32_t value;  // the sum over all measurements
  uint32_t reserved VELK_UNUSED;
  uint8_t status;
} ADCMeaData_Cnf;

// Called once with the confirm, on the thread of the handle's callbacks.
typedef void (*VELK_RegReadCallback)(const RegRead_Cnf* cnf, int16_t token, void* user);
typedef void (*VELK_RegWriteCallback)(const RegWrite_Cnf* cnf, int16_t token, void* user);
typedef void (*VELK_ADCMeaDataCallback)(const ADCMeaData_Cnf* cnf, int16_t token, void* user);

// These come in two forms. The first returns once the request is sent; without a callback, nobody
// learns what became of it. The second, _Ex, waits for the confirm, just as long as it is told, and
// gives VELK_FAILED when the target didn't do it.
VELK_API VELK_RESULT VELK_BB_RegRead(const RegRead_Req* req, VELK_RegReadCallback callback,
                                     int16_t* token, void* user);
VELK_API VELK_RESULT VELK_BB_RegRead_r(int handle, const RegRead_Req* req,
                                       VELK_RegReadCallback callback, int16_t* token, void* user);
VELK_API VELK_RESULT VELK_BB_RegRead_Ex(unsigned ms_timeout, const RegRead_Req* req,
                                        RegRead_Cnf* cnf);
VELK_API VELK_RESULT VELK_BB_RegRead_Ex_r(int handle, unsigned ms_timeout, const RegRead_Req* req,
                                          RegRead_Cnf* cnf);
VELK_API VELK_RESULT VELK_BB_RegWrite(const RegWrite_Req* req, VELK_RegWriteCallback callback,
                                      int16_t* token, void* user);
VELK_API VELK_RESULT VELK_BB_RegWrite_r(int handle, const RegWrite_Req* req,
                                        VELK_RegWriteCallback callback, int16_t* token, void* user);
VELK_API VELK_RESULT VELK_BB_RegWrite_Ex(unsigned ms_timeout, const RegWrite_Req* req,
                                         RegWrite_Cnf* cnf);
VELK_API VELK_RESULT VELK_BB_RegWrite_Ex_r(int handle, unsigned ms_timeout, const RegWrite_Req* req,
                                           RegWrite_Cnf* cnf);
VELK_API VELK_RESULT VELK_BB_ADCGetMeaSumData(const ADCMeaData_Req* req,
                                              VELK_ADCMeaDataCallback callback, int16_t* token,
                                              void* user);
VELK_API VELK_RESULT VELK_BB_ADCGetMeaSumData_r(int handle, const ADCMeaData_Req* req,
                                                VELK_ADCMeaDataCallback callback, int16_t* token,
                                                void* user);
VELK_API VELK_RESULT VELK_BB_ADCGetMeaSumData_Ex(unsigned ms_timeout, const ADCMeaData_Req* req,
                                                 ADCMeaData_Cnf* cnf);
VELK_API VELK_RESULT VELK_BB_ADCGetMeaSumData_Ex_r(int handle, unsigned ms_timeout,
                                                   const ADCMeaData_Req* req, ADCMeaData_Cnf* cnf);

// Registers of the power-management chip. The result is VELK_SUCCESS also when the target refuses:
// only `status` tells.
VELK_API VELK_RESULT VELK_PMIC_RegRead(unsigned ms_timeout, const RegRead_Req* req,
                                       RegRead_Cnf* cnf);
VELK_API VELK_RESULT VELK_PMIC_RegRead_r(int handle, unsigned ms_timeout, const RegRead_Req* req,
                                         RegRead_Cnf* cnf);
VELK_API VELK_RESULT VELK_PMIC_RegWrite(unsigned ms_timeout, const RegWrite_Req* req,
                                        RegWrite_Cnf* cnf);
VELK_API VELK_RESULT VELK_PMIC_RegWrite_r(int handle, unsigned ms_timeout, const RegWrite_Req* req,
                                          RegWrite_Cnf* cnf);

typedef struct SlaStatus_Cnf {
  uint16_t sla_config;
  uint16_t sla_verified;  // whether the host has been verified
} SlaStatus_Cnf;

VELK_API VELK_RESULT VELK_GetSlaStatus_r(int handle, unsigned ms_timeout, SlaStatus_Cnf* cnf);
// Proves to a modem that asks for it that the host may test it. The library "SLA_Challenge" answers
// its challenge, which the user installs beside this one. VELK_FAILED without it, VELK_SLA_FAILED
// when the modem isn't content, VELK_SLA_VERSION_MISMATCH when it wants another version of it.
VELK_API VELK_RESULT VELK_VerifySla_r(int handle, unsigned ms_timeout);

// The version of this library that the target asks for: major << 24 | minor << 16 | build.
// VELK_REQUIRED_VERSION_MISMATCH when this one doesn't do.
VELK_API VELK_RESULT VELK_GetTargetRequiredVelkVer(uint32_t* version);
VELK_API VELK_RESULT VELK_GetTargetRequiredVelkVer_r(int handle, uint32_t* version);
// Switches the upper layer of the modem to normal mode (0) or test mode. VELK_L4C_SWITCH_RETRY when
// it can't do so yet.
VELK_API VELK_RESULT VELK_L4_SwitchVelkModeReady_r(int handle, unsigned ms_timeout, unsigned mode);

// A request that the caller builds itself. The library only writes its token into the header.
typedef struct VELK_Engineering_Request_Struct_t {
  int32_t req_id;  // for the trace; the id that is sent stands in the header of `local`
  int32_t cnf_id;
  int32_t cmd_type;
  const char* local;  // with its header
  int32_t local_length;
  const char* peer;  // with its header; may be null
  int32_t peer_length;
} VELK_Engineering_Request_Struct_t;

// The caller's buffers for the confirm, which is cut to their size.
typedef struct VELK_Engineering_Confirm_Struct_t {
  char* local;
  int32_t local_size;
  char* peer;
  int32_t peer_size;
} VELK_Engineering_Confirm_Struct_t;

// `cmd_type` is the request's. Both parts have their header; `peer` is null when there is none.
typedef void (*VELK_EngineeringCallback)(int handle, uint16_t cnf_id, uint32_t cmd_type,
                                         int16_t token, const char* local, int local_length,
                                         const char* peer, int peer_length, void* user);

// The first form returns once the request is sent. Its callback gets every confirm that repeats the
// token and has the id, until VELK_Cancel_r is called with the token or the handle disconnects.
VELK_API VELK_RESULT VELK_EngineeringFunctionNonBlocking_r(
    int handle, const VELK_Engineering_Request_Struct_t* req, VELK_EngineeringCallback callback,
    void* user, int16_t* token);
VELK_API VELK_RESULT VELK_EngineeringFunction_r(int handle, unsigned ms_timeout,
                                                const VELK_Engineering_Request_Struct_t* req,
                                                VELK_Engineering_Confirm_Struct_t* cnf);

#endif
