// An open serial port as the command sets of the boot ROM and the download agent use it.
#pragma once

#include <source_location>
#include <string>

#include "burnkit/ports.h"

namespace burnkit {

// The numbered results are 0 for success, else the step that failed. The optional error word gets
// the port's error code when a call returns false.
//
// One thread at a time uses a port; the caller's functions may stand in the port's place
// (CBurnkit_Com).
class com_util {
 public:
  com_util() = default;
  virtual ~com_util() = default;  // leaves the port open
  com_util(const com_util&) = delete;

  BURNKIT_HCOM hCOM() const { return m_hCOM; }
  bool IsOpen() const { return m_hCOM != BURNKIT_INVALID_HCOM; }
  uint32_t last_error() const { return m_last_error; }  // of the last call that the port refused

  // Milliseconds. However long a transfer may take, one call of ReadComm returns after kSliceMs
  // with what has come, so that its caller sees a stop request in time. A write has 1 ms more for
  // each byte.
  virtual int SetCommTimeout(uint32_t read_timeout_ms, uint32_t write_timeout_ms);
  void GetCommTimeout(uint32_t* read_timeout_ms, uint32_t* write_timeout_ms) const;
  static constexpr uint32_t kSliceMs = 100;

  // 8 data bits, no parity, one stop bit, RTS and DTR on, no flow control; empties the port. A rate
  // of 0 keeps the port's.
  virtual int ChangeCommState(uint32_t baud_rate);
  bool GetCommBaudrate(uint32_t* baud_rate, uint32_t* error = nullptr);
  bool SetCommBaudrate(uint32_t baud_rate);

  // A closed port transfers nothing, gives true and leaves the counts as they are.

  // Sends the whole buffer; when the port fails, tries again, in the end after recovering it. A
  // port that accepts no more in time gives true and a short count.
  virtual bool WriteComm(const void* buffer, uint32_t length, uint32_t* bytes_written,
                         uint32_t* error = nullptr);
  // True with the count that came, 0 included.
  bool ReadComm(void* buffer, uint32_t length, uint32_t* bytes_read, uint32_t* error = nullptr);
  bool FlushComm(uint32_t* error = nullptr);
  bool PurgeComm(uint32_t* error = nullptr);
  uint32_t InputLength();  // of what has come
  // Takes what has come, and gives its length. What is on its way out stays.
  uint32_t DropInput();

  // The largest chunk to write at once, and the number of steps in which to report the progress of
  // a transfer.
  bool GetCommPreference(uint64_t total_length, uint32_t* packet_length, uint32_t* accuracy,
                         uint32_t* error = nullptr);

  // Traces what the port says of itself, when that debug setting is on.
  void DumpState(const char* setting);

 protected:
  using Where = std::source_location;

  // Changes the settings to those of ChangeCommState. Keeps the binary and null-stripping flags and
  // the special characters.
  static void ApplyLineState(BURNKIT_COM_STATE* state, uint32_t baud_rate);
  // Brings a port that anything may have happened to into that state, and empties it. 0, or the
  // step that failed: 2 to 7. `owner` is the class in whose name the log tells of it.
  int ResetLine(const char* owner, uint32_t baud_rate);

  // The port as the log names it.
  virtual std::string Label() const;
  const void* address() const { return reinterpret_cast<const void*>(m_hCOM); }
  // Asks why the port has just refused a call, and keeps the answer. `error` may be null.
  uint32_t TakeError(uint32_t* error = nullptr);
  // TakeError, with a line for the log: `text` has a %s for the label and a %u for the error.
  void Refused(const char* text, uint32_t* error = nullptr, Where where = Where::current());

  BURNKIT_HCOM m_hCOM = BURNKIT_INVALID_HCOM;
  uint32_t m_baud_rate = 0;
  uint32_t m_read_timeout = 0;
  uint32_t m_write_timeout = 0;
  uint32_t m_last_error = 0;
};

}  // namespace burnkit
