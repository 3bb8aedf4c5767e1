// The link to the modem below its requests: virtual channels, relays, ports and the modem's log.
#ifndef VELK_MODEM_LINK_H
#define VELK_MODEM_LINK_H

#include "velk/types.h"

// Gets what arrives on a virtual channel, on the link's receive thread: do not keep it long, the
// other channels wait.
typedef void (*VELK_VCReceiveHandler)(const unsigned char* data, unsigned int length,
                                      void* argument);

#endif
