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
  uint32_t reserved;
  uint8_t status;
} ADCMeaData_Cnf;

// Called once with the confirm, on the receive thread.
typedef void (*VELK_RegReadCallback)(const RegRead_Cnf* cnf, int16_t token, void* user);
typedef void (*VELK_RegWriteCallback)(const RegWrite_Cnf* cnf, int16_t token, void* user);
typedef void (*VELK_ADCMeaDataCallback)(const ADCMeaData_Cnf* cnf, int16_t token, void* user);

typedef struct SlaStatus_Cnf {
  uint16_t sla_config;
  uint16_t sla_verified;
} SlaStatus_Cnf;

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

typedef void (*VELK_EngineeringCallback)(int handle, uint16_t cnf_id, uint32_t cmd_type,
                                         int16_t token, const char* local, int local_length,
                                         const char* peer, int peer_length, void* user);

#endif
