// A serial I/O library as a user might write it: its port echoes what is written.
#include <algorithm>
#include <chrono>
#include <cstdint>
#include <cstring>
#include <string>
#include <thread>

#include "ComEngine/comm_io_rs232_channel.h"

namespace {
std::string line;  // without a lock: the channel lets one call in at a time
void (*log_line)(std::int32_t, const char*) = nullptr;
}  // namespace

extern "C" {

void QbtCommIOSetDbgLoggingFunc(void (*log)(std::int32_t, const char*)) { log_line = log; }
CommIoBool QbtCommIOInitEx(const char* ini_path, const char*) {
  log_line(7, ini_path);
  return 2;
}
void QbtCommIODeInit() { log_line(0, "done"); }

sys::Handle QbtCommIOCreateEx(CommIoConnection connection, std::uint32_t) {
  return connection.port_number == 5 && std::strcmp(connection.name, "echo") == 0 ? 1 : ~0ull;
}
void QbtCommIOCloseHandle(sys::Handle port) {
  log_line(1, ("closed " + std::to_string(port)).c_str());
}
CommIoBool QbtCommIOSetupComm(sys::Handle, std::uint32_t, std::uint32_t) { return 1; }

CommIoBool QbtCommIOWrite(sys::Handle, const void* data, std::uint32_t size, std::uint32_t* count,
                          void*) {
  line.append(static_cast<const char*>(data), size);
  *count = size;
  return 1;
}
CommIoBool QbtCommIORead(sys::Handle, void* buffer, std::uint32_t size, std::uint32_t* count,
                         void*) {
  if (line.empty()) std::this_thread::sleep_for(std::chrono::milliseconds(5));
  *count = static_cast<std::uint32_t>(std::min<std::size_t>(size, line.size()));
  std::memcpy(buffer, line.data(), *count);
  line.erase(0, *count);
  return 1;
}

}  // extern "C"
