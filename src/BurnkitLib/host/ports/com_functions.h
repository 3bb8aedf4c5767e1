// Every operating-system call that the download library makes on a port.
#pragma once

#include <memory>
#include <mutex>
#include <source_location>
#include <string_view>

#include "burnkit/ports.h"

namespace burnkit {

bool IsComPortName(std::string_view text);  // "COM12", in any letter case

// The caller's functions in the order of Burnkit_RegComFunctions.
struct ComFunctions;

// Calls the system layer, or the functions that the caller registered in its place. Those learn
// from `where` which line of the library calls. The answers follow the registered functions': true
// is success, GetLastError then tells why not.
//
// Any thread may call.
class CBurnkit_Com {
 public:
  using Where = std::source_location;

  static CBurnkit_Com& Instance();
  void Register(std::shared_ptr<const ComFunctions> functions);  // null: the system layer again

  // BURNKIT_INVALID_HCOM when it fails.
  BURNKIT_HCOM CreateFile(const char* name, Where where = Where::current());
  bool CloseHandle(BURNKIT_HCOM port, Where where = Where::current());
  bool WriteFile(BURNKIT_HCOM port, const void* data, uint32_t size, uint32_t* written,
                 Where where = Where::current());
  bool ReadFile(BURNKIT_HCOM port, void* buffer, uint32_t size, uint32_t* read,
                Where where = Where::current());
  uint32_t GetLastError(Where where = Where::current());
  bool FlushFileBuffers(BURNKIT_HCOM port, Where where = Where::current());
  bool ClearCommBreak(BURNKIT_HCOM port, Where where = Where::current());
  bool ClearCommError(BURNKIT_HCOM port, uint32_t* errors, BURNKIT_COM_STATUS* status,
                      Where where = Where::current());
  // Of what has come. Asked for each packet, so it costs less than the whole status.
  uint32_t InputLength(BURNKIT_HCOM port, Where where = Where::current());
  bool SetupComm(BURNKIT_HCOM port, uint32_t in_queue, uint32_t out_queue,
                 Where where = Where::current());
  bool EscapeCommFunction(BURNKIT_HCOM port, uint32_t function, Where where = Where::current());
  bool GetCommProperties(BURNKIT_HCOM port, BURNKIT_COM_PROPERTIES* properties,
                         Where where = Where::current());
  bool GetCommState(BURNKIT_HCOM port, BURNKIT_COM_STATE* state, Where where = Where::current());
  bool PurgeComm(BURNKIT_HCOM port, uint32_t flags, Where where = Where::current());
  bool SetCommState(BURNKIT_HCOM port, const BURNKIT_COM_STATE& state,
                    Where where = Where::current());
  bool SetCommTimeouts(BURNKIT_HCOM port, const BURNKIT_COM_TIMEOUTS& timeouts,
                       Where where = Where::current());

 private:
  std::shared_ptr<const ComFunctions> Functions() const;

  mutable std::mutex m_lock;
  std::shared_ptr<const ComFunctions> m_functions;  // guarded by m_lock
};

}  // namespace burnkit
