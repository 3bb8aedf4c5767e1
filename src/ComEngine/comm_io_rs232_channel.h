// A serial channel whose port may be another transport: a library that the user puts beside ours
// carries the port's operations. Operations that it lacks go to the system's port, and without any
// library this is a plain serial channel.
#pragma once

#include <cstdint>
#include <initializer_list>
#include <mutex>

#include "ComEngine/rs232_channel.h"

// The port as the library's QbtCommIOCreateEx gets it. The texts are valid during the call.
struct CommIoConnection {
  std::int32_t port_number;
  const char* name;
  const char* display_name;
  const char* hardware_ids;
  const char* service;
  const char* location;
  const char* manufacturer;
  const char* description;
  const char* driver_provider;
  std::uint64_t driver_version;
  std::uint64_t driver_date;
};

// The library's entry points, plain C functions by these names; null where it has none. Results of
// type CommIoBool are nonzero for success. A port handle of 0 or with all bits set is a failure. A
// reference here is a pointer there.
using CommIoBool = std::uint8_t;
struct CommIoEntryPoints {
  CommIoBool (*QbtCommIOInit)();
  CommIoBool (*QbtCommIOInitEx)(const char* ini_path, const char* xml_path);
  void (*QbtCommIODeInit)();
  sys::Handle (*QbtCommIOCreate)(std::int32_t port_number, std::uint32_t zero);
  sys::Handle (*QbtCommIOCreateEx)(CommIoConnection connection, std::uint32_t zero);
  void (*QbtCommIOCloseHandle)(sys::Handle);
  CommIoBool (*QbtCommIOWrite)(sys::Handle, const void* data, std::uint32_t size,
                               std::uint32_t* count, void* null);
  CommIoBool (*QbtCommIORead)(sys::Handle, void* buffer, std::uint32_t size, std::uint32_t* count,
                              void* null);
  CommIoBool (*QbtCommIOClearCommError)(sys::Handle, std::uint32_t* errors, sys::SerialStatus*);
  CommIoBool (*QbtCommIOSetupComm)(sys::Handle, std::uint32_t in_queue, std::uint32_t out_queue);
  CommIoBool (*QbtCommIOPurgeComm)(sys::Handle, std::uint32_t flags);
  CommIoBool (*QbtCommIOGetCommTimeouts)(sys::Handle, sys::SerialTimeouts*);
  CommIoBool (*QbtCommIOSetCommTimeouts)(sys::Handle, const sys::SerialTimeouts&);
  CommIoBool (*QbtCommIOGetCommState)(sys::Handle, sys::SerialState*);
  CommIoBool (*QbtCommIOSetCommState)(sys::Handle, const sys::SerialState&);
  CommIoBool (*QbtCommIOGetCommModemStatus)(sys::Handle, std::uint32_t* status);
  std::int32_t (*QbtCommIOIsOfficial)(std::uint32_t key);  // 0 for yes
  void (*QbtCommIOSetDbgLoggingFunc)(void (*log)(std::int32_t level, const char* text));
};

class CommIoRs232Channel : public Rs232Channel {
 public:
  // Takes the first of the libraries that can be loaded.
  CommIoRs232Channel(std::atomic<std::uint64_t>* received_bytes, const ComConnectionConfig& config,
                     std::uint32_t baud_rate, std::uint32_t flow_control,
                     std::uint32_t read_timeout_ms,
                     std::initializer_list<const char*> libraries = {"QbtCommIODLL.dll",
                                                                     "IOChannel.dll"});
  ~CommIoRs232Channel() override;

 protected:
  sys::Handle OpenPort(const ComConnectionConfig& config) override;
  void ClosePort(sys::Handle port) override;
  bool WriteFile(const void* data, std::uint32_t size, std::uint32_t* count) override;
  bool AwaitRoom(std::uint32_t ms) override {  // nobody can ask a library for that
    return entries_.QbtCommIOWrite != nullptr || Rs232Channel::AwaitRoom(ms);
  }
  bool ReadFile(void* buffer, std::uint32_t size, std::uint32_t* count) override;
  bool SetCommState(const sys::SerialState& state) override;
  bool GetCommState(sys::SerialState* state) override;
  bool SetCommTimeouts(const sys::SerialTimeouts& timeouts) override;
  bool GetCommTimeouts(sys::SerialTimeouts* timeouts) override;
  bool PurgeComm(std::uint32_t flags) override;
  bool ClearCommError(std::uint32_t* errors, sys::SerialStatus* status) override;
  bool SetupComm(std::uint32_t in_queue, std::uint32_t out_queue) override;
  bool GetCommModemStatus(std::uint32_t* status) override;

 private:
  void LoadEntryPoints();
  std::unique_lock<std::mutex> TakeTurn();
  template <class Entry, class SystemCall, class... Arguments>
  bool Call(Entry entry, SystemCall system_call, Arguments&&... arguments);

  void* library_ = nullptr;
  CommIoEntryPoints entries_{};
  std::mutex gate_;
  std::mutex turn_;
};
