// A phone's GPS receiver. Each command also fails when the receiver's driver does.
#ifndef SP_VELK_GPS_H
#define SP_VELK_GPS_H

#include "velk/types.h"

typedef struct GPS_CMD {
  uint32_t len;
  char buff[1024] VELK_COUNTED_BY(len);  // such as an NMEA 0183 sentence, with its CR and LF
} GPS_CMD;

// A longer answer is cut.
typedef struct GPS_ACK_BUF {
  uint32_t len;
  char buff[1024] VELK_CAPPED_BY(len);
} GPS_ACK_BUF;

// May call the library. The answer is gone when it returns.
typedef void (*GPS_AckCallback)(const GPS_ACK_BUF* ack, int16_t token, void* user);

VELK_API VELK_RESULT SP_VELK_GPS_Open(unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_GPS_Open_r(int handle, unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_GPS_Close(unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_GPS_Close_r(int handle, unsigned ms_timeout);

// Ends with the receiver's first answer, which `cnf` gets. The callback, which may be NULL, gets
// all answers that aren't empty: the first on the caller's thread, later ones on a thread of the
// handle, until the next command or a disconnect. They may also come after a time-out. A command
// that is cancelled or can't be sent leaves them to the callback of the one before.
VELK_API VELK_RESULT SP_VELK_GPS_SendCommandMultiThread(unsigned ms_timeout, const GPS_CMD* req,
                                                        GPS_ACK_BUF* cnf, GPS_AckCallback callback,
                                                        void* user);
VELK_API VELK_RESULT SP_VELK_GPS_SendCommandMultiThread_r(int handle, unsigned ms_timeout,
                                                          const GPS_CMD* req, GPS_ACK_BUF* cnf,
                                                          GPS_AckCallback callback, void* user);
// The same; the callback's `user` points to a 32-bit word of the handle that holds 0.
VELK_API VELK_RESULT SP_VELK_GPS_SendCommand(unsigned ms_timeout, const GPS_CMD* req,
                                             GPS_ACK_BUF* cnf, GPS_AckCallback callback);
VELK_API VELK_RESULT SP_VELK_GPS_SendCommand_r(int handle, unsigned ms_timeout, const GPS_CMD* req,
                                               GPS_ACK_BUF* cnf, GPS_AckCallback callback);

#endif
