// Serial ports. A tty is full duplex: one thread may read while another writes.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string_view>

#include "System/wait.h"

namespace sys {

// The line settings as callers and foreign serial libraries exchange them, 28 bytes. Size, parity,
// stop bits, baud rate and the flow-control flags act on the port; the rest reads back as written.
struct SerialState {
  std::uint32_t length = 28;
  std::uint32_t baud_rate = 9600;
  std::uint32_t flags = 0x1011;  // kSerial… below
  std::uint16_t reserved = 0;
  std::uint16_t xon_limit = 2048;
  std::uint16_t xoff_limit = 512;
  std::uint8_t byte_size = 8;
  std::uint8_t parity = 0;     // none, odd, even, mark, space
  std::uint8_t stop_bits = 0;  // 1, 1.5, 2
  std::int8_t xon_char = 0x11;
  std::int8_t xoff_char = 0x13;
  std::int8_t error_char = 0;
  std::int8_t eof_char = 0;
  std::int8_t event_char = 0;
  std::uint16_t reserved2 = 0;
};
static_assert(sizeof(SerialState) == 28);

enum SerialFlag : std::uint32_t {
  kSerialBinary = 0x0001,
  kSerialParityCheck = 0x0002,
  kSerialCtsOutput = 0x0004,
  kSerialDsrOutput = 0x0008,
  kSerialDtrEnable = 0x0010,
  kSerialDtrMask = 0x0030,
  kSerialDsrSensitive = 0x0040,
  kSerialTxContinueOnXoff = 0x0080,
  kSerialXonXoffOutput = 0x0100,
  kSerialXonXoffInput = 0x0200,
  kSerialErrorChar = 0x0400,
  kSerialStripNull = 0x0800,
  kSerialRtsEnable = 0x1000,
  kSerialRtsHandshake = 0x2000,
  kSerialRtsMask = 0x3000,
  kSerialAbortOnError = 0x4000,
};

// The longest time for one call is constant + multiplier x bytes; both 0 means no limit. A read
// returns what came when the time is up (success with that count). With `read_interval` 0 it waits
// for all bytes, with 0xFFFFFFFF (and no constant) it takes what is there now, with any other value
// it returns as soon as anything has come.
struct SerialTimeouts {
  std::uint32_t read_interval = 0;
  std::uint32_t read_multiplier = 0;
  std::uint32_t read_constant = 0;
  std::uint32_t write_multiplier = 0;
  std::uint32_t write_constant = 0;
};

enum SerialPurge : std::uint32_t {
  kPurgeTxAbort = 1,
  kPurgeRxAbort = 2,
  kPurgeTxClear = 4,
  kPurgeRxClear = 8,
  kPurgeAll = 15,
};

struct SerialStatus {
  std::uint32_t flags = 0;
  std::uint32_t in_queue = 0;
  std::uint32_t out_queue = 0;
};

enum class SerialLine {
  kSetRts = 3,
  kClearRts = 4,
  kSetDtr = 5,
  kClearDtr = 6,
  kSetBreak = 8,
  kClearBreak = 9,
};

// A child that goes on with a port also keeps it busy, for as long as it lives.
enum class ForkedChildren { kDoWithout, kGoOn };

// Opens a device for this process alone, in raw mode with 8 data bits; kNoHandle on failure, with
// the last error kErrorBusy when somebody else holds it. CloseHandle closes it and ends a read or
// write under way.
Handle OpenSerial(std::string_view device, ForkedChildren children = ForkedChildren::kDoWithout);

// `count` tells what was transferred, also when the call fails.
bool ReadSerial(Handle port, void* buffer, std::uint32_t size, std::uint32_t* count);
bool WriteSerial(Handle port, const void* data, std::uint32_t size, std::uint32_t* count);
// Waits until the port takes bytes again; false when none leave it, since the peer takes none.
bool AwaitSerialRoom(Handle port, std::uint32_t ms);
// Makes the read and the write under way, not later ones, fail with kErrorCancelled.
bool CancelSerial(Handle port);
// Waits until all written bytes have left; fails with kErrorTimeout when the peer takes none.
bool FlushSerial(Handle port);

bool GetSerialState(Handle port, SerialState* state);
bool SetSerialState(Handle port, const SerialState& state);
bool GetSerialTimeouts(Handle port, SerialTimeouts* timeouts);
bool SetSerialTimeouts(Handle port, const SerialTimeouts& timeouts);
bool SetSerialQueues(Handle port, std::uint32_t in_size, std::uint32_t out_size);
// Bytes whose write has succeeded still leave, unless the peer takes none.
bool PurgeSerial(Handle port, std::uint32_t purge_flags);
// The line errors since the last call: 1 and 2 overrun, 4 parity, 8 frame, 16 break. Either may be
// null.
bool ClearSerialError(Handle port, std::uint32_t* errors, SerialStatus* status);
std::uint32_t SerialInputLength(Handle port);  // of what has come
bool GetSerialModemStatus(Handle port, std::uint32_t* status);
// Ports without such lines (pseudo-terminals) accept it and do nothing.
bool SetSerialLine(Handle port, SerialLine line);

}  // namespace sys
