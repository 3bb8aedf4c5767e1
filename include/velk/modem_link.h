// The link to the modem below its requests: virtual channels, relays, ports and the modem's log.
#ifndef VELK_MODEM_LINK_H
#define VELK_MODEM_LINK_H

#include "velk/types.h"

// Gets what arrives on a virtual channel, on the thread of the handle's callbacks.
typedef void (*VELK_VCReceiveHandler)(const unsigned char* data, unsigned int length,
                                      void* argument);

#endif
