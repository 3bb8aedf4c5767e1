// Blocks of bytes to and from the target's test task for the CDMA2000 radio. The channel doesn't
// look into them.
#ifndef VELK_RF_C2K_H
#define VELK_RF_C2K_H

#include "velk/types.h"

// Called on the thread of the handle's callbacks. The data are valid until it returns.
typedef void (*VELK_CrfReceiveHandler)(const unsigned char* data, unsigned length, void* parameter);

// For the answers to what is sent from now on, and for those that an earlier handler hasn't got.
// It stays over a disconnect, until the handle gets a new owner.
VELK_API VELK_RESULT VELK_Crf_RegisterReceiveHandler_r(int handle, VELK_CrfReceiveHandler handler,
                                                       void* parameter);

// Returns once the block is sent. Its first answer goes to the handler, if there is one. An empty
// block gives VELK_COMMUNICATION_ERROR, one that no message holds VELK_FAILED.
VELK_API VELK_RESULT VELK_Crf_SendData_r(int handle, const char* data, unsigned length);

#endif
