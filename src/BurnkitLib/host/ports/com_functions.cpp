#include "BurnkitLib/host/ports/com_functions.h"

#include <bit>
#include <charconv>
#include <string_view>

#include "System/ports.h"
#include "System/serial.h"
#include "System/system.h"
#include "System/text.h"

namespace burnkit {

template <class Result, class... Arguments>
using ComFunction = Result (*)(Arguments..., const char* file, uint32_t line);

// The library never cancels a call, and knows the time-outs that it has set.
struct ComFunctions {
  ComFunction<BURNKIT_HCOM, const char*> create_file;
  ComFunction<int, BURNKIT_HCOM> cancel_io;
  ComFunction<int, BURNKIT_HCOM> close_handle;
  ComFunction<int, BURNKIT_HCOM, const void*, uint32_t, uint32_t*> write_file;
  ComFunction<int, BURNKIT_HCOM, void*, uint32_t, uint32_t*> read_file;
  ComFunction<uint32_t> get_last_error;
  ComFunction<int, BURNKIT_HCOM> flush_file_buffers;
  ComFunction<int, BURNKIT_HCOM> clear_comm_break;
  ComFunction<int, BURNKIT_HCOM, uint32_t*, BURNKIT_COM_STATUS*> clear_comm_error;
  ComFunction<int, BURNKIT_HCOM, uint32_t, uint32_t> setup_comm;
  ComFunction<int, BURNKIT_HCOM, uint32_t> escape_comm_function;
  ComFunction<int, BURNKIT_HCOM, BURNKIT_COM_PROPERTIES*> get_comm_properties;
  ComFunction<int, BURNKIT_HCOM, BURNKIT_COM_STATE*> get_comm_state;
  ComFunction<int, BURNKIT_HCOM, BURNKIT_COM_TIMEOUTS*> get_comm_timeouts;
  ComFunction<int, BURNKIT_HCOM, uint32_t> purge_comm;
  ComFunction<int, BURNKIT_HCOM, const BURNKIT_COM_STATE*> set_comm_state;
  ComFunction<int, BURNKIT_HCOM, const BURNKIT_COM_TIMEOUTS*> set_comm_timeouts;
};

namespace {

// The device of "\\.\COM7" and "COM7"; any other name is a device already.
std::string DeviceOf(std::string_view name) {
  if (name.starts_with("\\\\.\\")) name.remove_prefix(4);
  if (!IsComPortName(name)) return std::string(name);
  int number = 0;  // stays that, and names no device, when there are too many digits
  std::from_chars(name.data() + 3, name.data() + name.size(), number);
  return sys::PortDevice(number);
}

// Calls the registered function, or `own` when none are registered. A null function gives `absent`.
template <class Function, class Own, class Result, class... Arguments>
Result Route(const std::shared_ptr<const ComFunctions>& functions, Function ComFunctions::*member,
             Own own, Result absent, const std::source_location& where, Arguments... arguments) {
  if (!functions) return own();
  const Function function = (*functions).*member;
  return function ? Result(function(arguments..., where.file_name(), where.line())) : absent;
}

}  // namespace

bool IsComPortName(std::string_view text) {
  return text.size() > 3 && sys::EqualsIgnoringCase(text.substr(0, 3), "COM") &&
         text.find_first_not_of("0123456789", 3) == std::string_view::npos;
}

CBurnkit_Com& CBurnkit_Com::Instance() {
  static CBurnkit_Com& instance = *new CBurnkit_Com;
  return instance;
}

void CBurnkit_Com::Register(std::shared_ptr<const ComFunctions> functions) {
  std::lock_guard guard(m_lock);
  m_functions = std::move(functions);
}

std::shared_ptr<const ComFunctions> CBurnkit_Com::Functions() const {
  std::lock_guard guard(m_lock);
  return m_functions;
}

BURNKIT_HCOM CBurnkit_Com::CreateFile(const char* name, Where where) {
  const auto open = [&] {
    // No thread serves it, so a worker may download through the connection that it was forked with.
    const sys::Handle port = sys::OpenSerial(DeviceOf(name), sys::ForkedChildren::kGoOn);
    return port == sys::kNoHandle ? BURNKIT_INVALID_HCOM : port;
  };
  return Route(Functions(), &ComFunctions::create_file, open, BURNKIT_INVALID_HCOM, where, name);
}

bool CBurnkit_Com::CloseHandle(BURNKIT_HCOM port, Where where) {
  return Route(
      Functions(), &ComFunctions::close_handle, [&] { return sys::CloseHandle(port); }, true, where,
      port);
}

bool CBurnkit_Com::WriteFile(BURNKIT_HCOM port, const void* data, uint32_t size, uint32_t* written,
                             Where where) {
  return Route(
      Functions(), &ComFunctions::write_file,
      [&] { return sys::WriteSerial(port, data, size, written); }, true, where, port, data, size,
      written);
}

bool CBurnkit_Com::ReadFile(BURNKIT_HCOM port, void* buffer, uint32_t size, uint32_t* read,
                            Where where) {
  return Route(
      Functions(), &ComFunctions::read_file,
      [&] { return sys::ReadSerial(port, buffer, size, read); }, true, where, port, buffer, size,
      read);
}

uint32_t CBurnkit_Com::GetLastError(Where where) {
  return Route(Functions(), &ComFunctions::get_last_error, sys::LastError, uint32_t{0}, where);
}

bool CBurnkit_Com::FlushFileBuffers(BURNKIT_HCOM port, Where where) {
  return Route(
      Functions(), &ComFunctions::flush_file_buffers, [&] { return sys::FlushSerial(port); }, true,
      where, port);
}

bool CBurnkit_Com::ClearCommBreak(BURNKIT_HCOM port, Where where) {
  return Route(
      Functions(), &ComFunctions::clear_comm_break,
      [&] { return sys::SetSerialLine(port, sys::SerialLine::kClearBreak); }, true, where, port);
}

bool CBurnkit_Com::ClearCommError(BURNKIT_HCOM port, uint32_t* errors, BURNKIT_COM_STATUS* status,
                                  Where where) {
  const auto clear = [&] {
    sys::SerialStatus own;
    const bool done = sys::ClearSerialError(port, errors, &own);
    *status = {own.flags, own.in_queue, own.out_queue};
    return done;
  };
  return Route(Functions(), &ComFunctions::clear_comm_error, clear, true, where, port, errors,
               status);
}

uint32_t CBurnkit_Com::InputLength(BURNKIT_HCOM port, Where where) {
  if (!Functions()) return sys::SerialInputLength(port);
  uint32_t errors = 0;
  BURNKIT_COM_STATUS status{};
  return ClearCommError(port, &errors, &status, where) ? status.in_queue : 0;
}

bool CBurnkit_Com::SetupComm(BURNKIT_HCOM port, uint32_t in_queue, uint32_t out_queue,
                             Where where) {
  return Route(
      Functions(), &ComFunctions::setup_comm,
      [&] { return sys::SetSerialQueues(port, in_queue, out_queue); }, true, where, port, in_queue,
      out_queue);
}

bool CBurnkit_Com::EscapeCommFunction(BURNKIT_HCOM port, uint32_t function, Where where) {
  return Route(
      Functions(), &ComFunctions::escape_comm_function,
      [&] { return sys::SetSerialLine(port, sys::SerialLine(function)); }, true, where, port,
      function);
}

bool CBurnkit_Com::GetCommProperties(BURNKIT_HCOM port, BURNKIT_COM_PROPERTIES* properties,
                                     Where where) {
  // The system keeps no such record of its ports.
  const auto unknown = [&] {
    *properties = {};
    return true;
  };
  return Route(Functions(), &ComFunctions::get_comm_properties, unknown, true, where, port,
               properties);
}

bool CBurnkit_Com::GetCommState(BURNKIT_HCOM port, BURNKIT_COM_STATE* state, Where where) {
  const auto get = [&] {
    sys::SerialState own;
    if (!sys::GetSerialState(port, &own)) return false;
    *state = std::bit_cast<BURNKIT_COM_STATE>(own);
    return true;
  };
  return Route(Functions(), &ComFunctions::get_comm_state, get, true, where, port, state);
}

bool CBurnkit_Com::PurgeComm(BURNKIT_HCOM port, uint32_t flags, Where where) {
  return Route(
      Functions(), &ComFunctions::purge_comm, [&] { return sys::PurgeSerial(port, flags); }, true,
      where, port, flags);
}

bool CBurnkit_Com::SetCommState(BURNKIT_HCOM port, const BURNKIT_COM_STATE& state, Where where) {
  return Route(
      Functions(), &ComFunctions::set_comm_state,
      [&] { return sys::SetSerialState(port, std::bit_cast<sys::SerialState>(state)); }, true,
      where, port, &state);
}

bool CBurnkit_Com::SetCommTimeouts(BURNKIT_HCOM port, const BURNKIT_COM_TIMEOUTS& timeouts,
                                   Where where) {
  const auto set = [&] {
    return sys::SetSerialTimeouts(port, std::bit_cast<sys::SerialTimeouts>(timeouts));
  };
  return Route(Functions(), &ComFunctions::set_comm_timeouts, set, true, where, port, &timeouts);
}

}  // namespace burnkit

void Burnkit_RegComFunctions(
    BURNKIT_HCOM (*create_file)(const char*, const char*, uint32_t),
    int (*cancel_io)(BURNKIT_HCOM, const char*, uint32_t),
    int (*close_handle)(BURNKIT_HCOM, const char*, uint32_t),
    int (*write_file)(BURNKIT_HCOM, const void*, uint32_t, uint32_t*, const char*, uint32_t),
    int (*read_file)(BURNKIT_HCOM, void*, uint32_t, uint32_t*, const char*, uint32_t),
    uint32_t (*get_last_error)(const char*, uint32_t),
    int (*flush_file_buffers)(BURNKIT_HCOM, const char*, uint32_t),
    int (*clear_comm_break)(BURNKIT_HCOM, const char*, uint32_t),
    int (*clear_comm_error)(BURNKIT_HCOM, uint32_t*, BURNKIT_COM_STATUS*, const char*, uint32_t),
    int (*setup_comm)(BURNKIT_HCOM, uint32_t, uint32_t, const char*, uint32_t),
    int (*escape_comm_function)(BURNKIT_HCOM, uint32_t, const char*, uint32_t),
    int (*get_comm_properties)(BURNKIT_HCOM, BURNKIT_COM_PROPERTIES*, const char*, uint32_t),
    int (*get_comm_state)(BURNKIT_HCOM, BURNKIT_COM_STATE*, const char*, uint32_t),
    int (*get_comm_timeouts)(BURNKIT_HCOM, BURNKIT_COM_TIMEOUTS*, const char*, uint32_t),
    int (*purge_comm)(BURNKIT_HCOM, uint32_t, const char*, uint32_t),
    int (*set_comm_state)(BURNKIT_HCOM, const BURNKIT_COM_STATE*, const char*, uint32_t),
    int (*set_comm_timeouts)(BURNKIT_HCOM, const BURNKIT_COM_TIMEOUTS*, const char*, uint32_t)) {
  burnkit::CBurnkit_Com::Instance().Register(std::make_shared<const burnkit::ComFunctions>(
      burnkit::ComFunctions{create_file, cancel_io, close_handle, write_file, read_file,
                            get_last_error, flush_file_buffers, clear_comm_break, clear_comm_error,
                            setup_comm, escape_comm_function, get_comm_properties, get_comm_state,
                            get_comm_timeouts, purge_comm, set_comm_state, set_comm_timeouts}));
}

void Burnkit_UnRegComFunctions() { burnkit::CBurnkit_Com::Instance().Register(nullptr); }
