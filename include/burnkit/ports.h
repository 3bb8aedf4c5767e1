// Finding the port of a target that was just plugged in, and putting a transport of one's own
// under the flash-download API.
#ifndef BURNKIT_PORTS_H
#define BURNKIT_PORTS_H

#include <assert.h>

#include "burnkit/status.h"

typedef struct BURNKIT_GUID {
  uint32_t data1;
  uint16_t data2, data3;
  uint8_t data4[8];
} BURNKIT_GUID;

// The two sets of devices that are searched: USB devices with the path of their port, and all
// serial ports. Any other set is empty.
VELK_API const BURNKIT_GUID GUID_DEVINTERFACE_USB_DEVICE;
VELK_API const BURNKIT_GUID GUID_DEVCLASS_PORTS;

typedef struct COM_PORT_INFO {
  int32_t m_iFilterIndex;  // the filter text that matched, from 0, or -1
  uint32_t m_uNumber;      // n of "COMn"; 0xFFFFFFFF for a device that is no port
  char m_szFriendly[512];
  char m_szInstanceID[512];  // "USB\VID_1234&PID_5678\SERIAL"; upper case when texts were compared
  char m_szSymbolic[512];    // the device to open; empty for members of GUID_DEVCLASS_PORTS
  uint8_t m_bInterface;      // 1 for members of GUID_DEVINTERFACE_USB_DEVICE
} COM_PORT_INFO;
static_assert(sizeof(COM_PORT_INFO) == 1548, "part of the binary interface");

enum { COM_FILTER_WHITE, COM_FILTER_BLACK };

// Which devices are acceptable: those whose instance id holds one of the texts, in any letter case
// (white), or none of them (black). Without texts all are.
typedef struct COM_FILTER_SETTING {
  uint32_t m_uCount;  // of the texts
  uint32_t m_eType;   // COM_FILTER_...
  const char* const* m_ppFilter;
  // For each text the m_bInterface that it wants; may be null. Only GetCOMPortWithFilter and
  // GetSpecialCOMPortWithFilter look at it.
  const uint8_t* m_pbInterface;
} COM_FILTER_SETTING;

// `guid` names the set; null is GUID_DEVINTERFACE_USB_DEVICE with an `interface_mode` other than 0,
// else GUID_DEVCLASS_PORTS. The two must fit together, or the set is empty.

// These four wait until a port turns up (S_DONE, described in *out), `timeout` seconds have passed
// (S_TIMEOUT; 0 waits without end) or *stop holds SCAN_STOP (S_STOP). `stop` may be null.
// They leave out->m_bInterface as it is, and the rest of *out means nothing without S_DONE.

// A device that wasn't there when the call began. Of several the one whose filter text comes first:
// a tool that watches for many misses the others, and asks GetCurrentCOMPortInfoWithFilter instead.
VELK_API STATUS_E GetIncrementCOMPortWithFilter(const COM_FILTER_SETTING* filter,
                                                COM_PORT_INFO* out, const BURNKIT_GUID* guid,
                                                int interface_mode, const int* stop,
                                                double timeout);
// Any device that can be opened. Ports that aren't on USB count when a filter text names another
// vendor than the supported targets'.
VELK_API STATUS_E GetCOMPortWithFilter(const COM_FILTER_SETTING* filter, COM_PORT_INFO* out,
                                       const int* stop, double timeout);
// With a `usb_only` of 0 the ports that aren't on USB count, too.
VELK_API STATUS_E GetUSBCOMPortWithFilter(const COM_FILTER_SETTING* filter, COM_PORT_INFO* out,
                                          int usb_only, const int* stop, double timeout);
// The port of that number, from 1.
VELK_API STATUS_E GetSpecialCOMPortWithFilter(const COM_FILTER_SETTING* filter, int com_number,
                                              COM_PORT_INFO* out, const int* stop, double timeout);

// The ports that are there now. *count is the capacity of `ports` on entry and the number of
// acceptable ports on return, also with S_BUF_SIZE_TOO_SMALL.
VELK_API STATUS_E GetCurrentCOMPortNumberWithFilter(const COM_FILTER_SETTING* filter,
                                                    const BURNKIT_GUID* guid, int interface_mode,
                                                    uint32_t* count);
VELK_API STATUS_E GetCurrentCOMPortInfoWithFilter(const COM_FILTER_SETTING* filter,
                                                  const BURNKIT_GUID* guid, int interface_mode,
                                                  COM_PORT_INFO* ports, uint32_t* count);

// Writes the USB devices of a set to the library's log (debug.h).
VELK_API void GetAllInterfaceInfo(const BURNKIT_GUID* guid, int with_drivers);

// The line settings of a port. Flow control stays off; the flag words of the record are the
// library's own.
typedef struct BURNKIT_COM_STATE {
  uint32_t length;  // 28
  uint32_t baud_rate;
  uint32_t flags;  // binary 1, parity check 2, DTR on 0x10, RTS on 0x1000
  uint16_t reserved;
  uint16_t xon_limit, xoff_limit;
  uint8_t byte_size;  // bits
  uint8_t parity;     // none, odd, even, mark, space
  uint8_t stop_bits;  // 1, 1.5, 2
  int8_t xon_char, xoff_char, error_char, eof_char, event_char;
  uint16_t reserved2;
} BURNKIT_COM_STATE;
static_assert(sizeof(BURNKIT_COM_STATE) == 28, "part of the binary interface");

// Milliseconds. A call takes at most constant + multiplier x bytes; both 0 means no limit. With
// read_interval 0 a read waits for all its bytes, with 0xFFFFFFFF it takes what has come.
typedef struct BURNKIT_COM_TIMEOUTS {
  uint32_t read_interval, read_multiplier, read_constant;
  uint32_t write_multiplier, write_constant;
} BURNKIT_COM_TIMEOUTS;

typedef struct BURNKIT_COM_STATUS {
  uint32_t flags;  // CTS hold, DSR hold, RLSD hold, XOFF hold, XOFF sent, EOF, transmit immediate
  uint32_t in_queue, out_queue;  // bytes that wait
} BURNKIT_COM_STATUS;

typedef struct BURNKIT_COM_PROPERTIES {
  uint32_t max_tx_queue, max_rx_queue, max_baud;
  uint32_t provider_subtype, provider_capabilities;
  uint32_t settable_params, settable_baud, settable_data, settable_stop_parity;
  uint32_t current_tx_queue, current_rx_queue;
} BURNKIT_COM_PROPERTIES;

// Replaces every port call of the flash-download API until Burnkit_UnRegComFunctions. Each function
// also gets the place in the library that calls it. CreateFile gives BURNKIT_INVALID_HCOM when it
// fails, the others 0 (GetLastError: the reason). A null function does nothing and succeeds, except
// that no port opens without CreateFile. CancelIo and GetCommTimeouts are never called. Register
// before connecting, and unregister after the last disconnect.
VELK_API void Burnkit_RegComFunctions(
    BURNKIT_HCOM (*create_file)(const char* name, const char* file,
                                uint32_t line),  // "\\.\COM7", or the name of a device
    int (*cancel_io)(BURNKIT_HCOM, const char* file, uint32_t line),
    int (*close_handle)(BURNKIT_HCOM, const char* file, uint32_t line),
    int (*write_file)(BURNKIT_HCOM, const void* data, uint32_t size, uint32_t* written,
                      const char* file, uint32_t line),
    int (*read_file)(BURNKIT_HCOM, void* buffer, uint32_t size, uint32_t* read, const char* file,
                     uint32_t line),
    uint32_t (*get_last_error)(const char* file, uint32_t line),
    int (*flush_file_buffers)(BURNKIT_HCOM, const char* file, uint32_t line),
    int (*clear_comm_break)(BURNKIT_HCOM, const char* file, uint32_t line),
    int (*clear_comm_error)(BURNKIT_HCOM, uint32_t* errors, BURNKIT_COM_STATUS*, const char* file,
                            uint32_t line),
    int (*setup_comm)(BURNKIT_HCOM, uint32_t in_queue, uint32_t out_queue, const char* file,
                      uint32_t line),
    int (*escape_comm_function)(BURNKIT_HCOM, uint32_t function, const char* file,
                                uint32_t line),  // SETRTS 3, CLRRTS 4, SETDTR 5, CLRDTR 6
    int (*get_comm_properties)(BURNKIT_HCOM, BURNKIT_COM_PROPERTIES*, const char* file,
                               uint32_t line),
    int (*get_comm_state)(BURNKIT_HCOM, BURNKIT_COM_STATE*, const char* file, uint32_t line),
    int (*get_comm_timeouts)(BURNKIT_HCOM, BURNKIT_COM_TIMEOUTS*, const char* file, uint32_t line),
    int (*purge_comm)(BURNKIT_HCOM, uint32_t flags, const char* file,
                      uint32_t line),  // 15: ends all transfers, drops what waits either way
    int (*set_comm_state)(BURNKIT_HCOM, const BURNKIT_COM_STATE*, const char* file, uint32_t line),
    int (*set_comm_timeouts)(BURNKIT_HCOM, const BURNKIT_COM_TIMEOUTS*, const char* file,
                             uint32_t line));
VELK_API void Burnkit_UnRegComFunctions(void);

#endif
