/*
 * Runs a serial port's operations through a library loaded at run time, or through the system,
 * choosing for one operation at a time. The constructor fills entries_; the overrides for reads,
 * writes and settings then hand Call their entry together with the system function that does the
 * same, and a null entry selects the system's. Calls into the library for an open port take turns
 * through gate_ and turn_. Order matters: entries are looked up first, OpenPort runs an init entry
 * before it creates a port, and the destructor closes, de-initialises and unloads.
 */
#include "ComEngine/comm_io_rs232_channel.h"

#include <algorithm>
#include <type_traits>

#include "ComEngine/engine_log.h"
#include "System/file.h"
#include "System/system.h"

namespace {

// By this number a library may know who asks.
constexpr std::uint32_t kOfficialKey = 0x4F494251;

void* LoadChannelDLL(const char* name) {
  constexpr const char* kFunction = "CommIoRs232Channel::LoadChannelDLL";
  void* const library = sys::LoadLibrary(name);
  if (library) {
    EngineLogPrintf(1, "%s:Load %s", kFunction, name);
  } else {
    EngineLogPrintf(1, "%s: Not found %s", kFunction, name);
    EngineLogPrintf(1, "%s,  Failed to load %s", kFunction, name);
  }
  return library;
}

// The library picks the level, so it is checked before it indexes the table: 4 prints TRACE, while
// 5 or -1 prints ERROR. A null text is dropped because %s needs a string.
void CustomizedIoLogCallback(std::int32_t level, const char* text) {
  constexpr const char* kLevels[] = {"INFO", "WARNING", "ERROR", "FATAL", "TRACE"};
  if (!text) return;
  EngineLogPrintf(1, "[%s][CustomizedIO DLL] %s",
                  level >= 0 && level < 5 ? kLevels[level] : "ERROR", text);
}

// Hands the result through, so that an override can log a failure and return in one expression.
bool LogUnlessDone(const char* operation, bool done) {
  if (!done) EngineLogPrintf(1, "%s(%d)", operation, done);
  return done;
}

}  // namespace

CommIoRs232Channel::CommIoRs232Channel(std::atomic<std::uint64_t>* received_bytes,
                                       const ComConnectionConfig& config, std::uint32_t baud_rate,
                                       std::uint32_t flow_control, std::uint32_t read_timeout_ms,
                                       std::initializer_list<const char*> libraries)
    : Rs232Channel(received_bytes, config, baud_rate, flow_control, read_timeout_ms) {
  // When no name loads, library_ ends up null and entries_ stays all null, which sends the
  // operations to the system's port.
  for (const char* name : libraries) {
    library_ = LoadChannelDLL(name);
    if (library_) break;
  }
  if (library_) LoadEntryPoints();
}

CommIoRs232Channel::~CommIoRs232Channel() {
  // The base destructor would be too late for this: by then virtual calls no longer reach the
  // overrides here, and entries_ is gone.
  Close();  // while the library is there
  if (entries_.QbtCommIODeInit) {
    EngineLogPrintf(1, "QBT COMM IO DeInit");
    entries_.QbtCommIODeInit();
  }
  // No entry may be called from here on, as their code goes away with the library. The printed
  // code is a fixed -1, not the system's error.
  if (library_ && !sys::FreeLibrary(library_)) {
    EngineLogPrintf(1, "Failed to unload library. result code: %d", -1);
  }
}

void CommIoRs232Channel::LoadEntryPoints() {
  constexpr const char* kFunction = "CommIoRs232Channel::CommIoRs232Channel";
  // The type to cast to is deduced from the field that entry points to, so the declarations in
  // CommIoEntryPoints decide how the library is called; nothing checks them against the library
  // itself. A missing symbol stores null and costs only a log line.
  const auto load = [&](const char* name, auto* entry) {
    *entry =
        reinterpret_cast<std::remove_pointer_t<decltype(entry)>>(sys::FindSymbol(library_, name));
    if (!*entry) EngineLogPrintf(1, "%s: Load %s failed", kFunction, name);
  };
  load("QbtCommIOInit", &entries_.QbtCommIOInit);
  load("QbtCommIOInitEx", &entries_.QbtCommIOInitEx);
  load("QbtCommIODeInit", &entries_.QbtCommIODeInit);
  load("QbtCommIOCreate", &entries_.QbtCommIOCreate);
  load("QbtCommIOCreateEx", &entries_.QbtCommIOCreateEx);
  load("QbtCommIOCloseHandle", &entries_.QbtCommIOCloseHandle);
  load("QbtCommIOWrite", &entries_.QbtCommIOWrite);
  load("QbtCommIORead", &entries_.QbtCommIORead);
  load("QbtCommIOClearCommError", &entries_.QbtCommIOClearCommError);
  load("QbtCommIOSetupComm", &entries_.QbtCommIOSetupComm);
  load("QbtCommIOPurgeComm", &entries_.QbtCommIOPurgeComm);
  load("QbtCommIOGetCommTimeouts", &entries_.QbtCommIOGetCommTimeouts);
  load("QbtCommIOSetCommTimeouts", &entries_.QbtCommIOSetCommTimeouts);
  load("QbtCommIOGetCommState", &entries_.QbtCommIOGetCommState);
  load("QbtCommIOSetCommState", &entries_.QbtCommIOSetCommState);
  load("QbtCommIOGetCommModemStatus", &entries_.QbtCommIOGetCommModemStatus);
  load("QbtCommIOIsOfficial", &entries_.QbtCommIOIsOfficial);
  // Part of the interface, but nothing here needs them.
  for (const char* name :
       {"QbtCommIOCancelIo", "QbtCommIOGetLastError", "QbtCommIGetCommProperties"}) {
    // The address is thrown away; the lookup just leaves a log line if the library lacks the name.
    void* unused;
    load(name, &unused);
  }
  // The answer changes only the log text: the library stays in use either way.
  if (entries_.QbtCommIOIsOfficial) {
    EngineLogPrintf(1,
                    entries_.QbtCommIOIsOfficial(kOfficialKey) == 0
                        ? "%s: Pass to check official dll."
                        : "%s: Failed to check official dll.",
                    kFunction);
  }
  // Registered before OpenPort can call an init entry, so what the library reports while starting
  // up reaches the log.
  load("QbtCommIOSetDbgLoggingFunc", &entries_.QbtCommIOSetDbgLoggingFunc);
  if (entries_.QbtCommIOSetDbgLoggingFunc) {
    entries_.QbtCommIOSetDbgLoggingFunc(CustomizedIoLogCallback);
  }
}

// Whoever waits for a turn holds the gate meanwhile. Otherwise the receive thread, which reads
// again and again, would hardly let a writer in.
std::unique_lock<std::mutex> CommIoRs232Channel::TakeTurn() {
  // The gate is released on return, the turn stays with the caller. Say a read is running and a
  // writer waits for turn_ with gate_ in hand: when the reader comes back for its next read it
  // stops at gate_, so the writer goes first.
  std::lock_guard gate(gate_);
  return std::unique_lock(turn_);
}

// The library need not be safe for threads: one call at a time reaches it.
template <class Entry, class SystemCall, class... Arguments>
bool CommIoRs232Channel::Call(Entry entry, SystemCall system_call, Arguments&&... arguments) {
  // The system's functions need no turn, and the last error stays as they left it.
  if (!entry) return system_call(port(), arguments...);
  const auto turn = TakeTurn();
  const bool done = entry(port(), arguments...) != 0;
  // The library's failure says nothing to the system, so without this a caller that asks for the
  // last error would find an unrelated older one.
  if (!done) sys::SetLastError(sys::kErrorDeviceFailure);
  return done;
}

sys::Handle CommIoRs232Channel::OpenPort(const ComConnectionConfig& config) {
  EngineLogPrintf(1, "CommIoRs232Channel::OpenComPort");
  // One turn covers both init and creation. turn_ isn't recursive: code that holds it must not
  // reach a library entry through Call, or it would wait for itself.
  const auto turn = TakeTurn();
  // Stays true if the library has no init entry. A failed init skips all the ways to create a port
  // below and ends in the failure at the bottom; it doesn't fall back to the system's port.
  bool ready = true;
  if (entries_.QbtCommIOInitEx) {
    // The paths are made by plain joining, so the folder has to end with a separator. The joined
    // strings live only until the call returns.
    const std::string folder = sys::ModuleFolder();
    EngineLogPrintf(1, "QBT COMM IO Init Ex");
    EngineLogPrintf(1, "Root Folder %s", folder.c_str());
    ready = entries_.QbtCommIOInitEx((folder + "../configs/IOChannel.ini").c_str(),
                                     (folder + "../configs/IOChannel.xml").c_str()) != 0;
  } else if (entries_.QbtCommIOInit) {
    EngineLogPrintf(1, "QBT COMM IO Init");
    ready = entries_.QbtCommIOInit() != 0;
  }
  sys::Handle port = sys::kNoHandle;
  if (ready && entries_.QbtCommIOCreateEx) {
    // The values fill CommIoConnection by position, so their order must follow the struct's
    // fields.
    port = entries_.QbtCommIOCreateEx(
        {config.port_number, config.name.c_str(), config.display_name.c_str(),
         config.hardware_ids.c_str(), config.service.c_str(), config.location.c_str(),
         config.manufacturer.c_str(), config.description.c_str(), config.driver_provider.c_str(),
         config.driver_version, config.driver_date},
        0);
  } else if (ready && entries_.QbtCommIOCreate) {
    port = entries_.QbtCommIOCreate(config.port_number, 0);
  } else if (ready) {
    // Reached when the library has no create entry, even if its init has run.
    return Rs232Channel::OpenPort(config);
  }
  // Both failure values come out as kNoHandle, so callers have a single one to test.
  if (port != sys::kNoHandle && port != ~sys::kNoHandle) return port;
  sys::SetLastError(sys::kErrorDeviceFailure);
  return sys::kNoHandle;
}

void CommIoRs232Channel::ClosePort(sys::Handle port) {
  EngineLogPrintf(1, "CommIoRs232Channel::CloseComPort");
  if (!entries_.QbtCommIOCloseHandle) return Rs232Channel::ClosePort(port);
  // Waits for a read or write inside the library to return, so the handle isn't closed in the
  // middle of it.
  const auto turn = TakeTurn();
  entries_.QbtCommIOCloseHandle(port);
}

// The count starts at 0 and is cut to the size at the end, whatever the library reports: for 512
// bytes asked and 600 reported, the caller sees 512.
bool CommIoRs232Channel::WriteFile(const void* data, std::uint32_t size, std::uint32_t* count) {
  *count = 0;
  // Takes an unused last argument, so that one argument list fits both the library's entry and the
  // system's function.
  const auto write = [](sys::Handle port, const void* from, std::uint32_t most,
                        std::uint32_t* written,
                        void*) { return sys::WriteSerial(port, from, most, written); };
  const bool done = Call(entries_.QbtCommIOWrite, write, data, size, count, nullptr);
  // Logged before the cut, so the log shows the count as reported.
  if (debug() || !done) {
    EngineLogPrintf(1, "%s write size: %u (%d)", "CommIoRs232Channel::CommIoWriteFile", *count,
                    done);
  }
  *count = std::min(*count, size);
  return done;
}

bool CommIoRs232Channel::ReadFile(void* buffer, std::uint32_t size, std::uint32_t* count) {
  *count = 0;
  const auto read = [](sys::Handle port, void* to, std::uint32_t most, std::uint32_t* got, void*) {
    return sys::ReadSerial(port, to, most, got);
  };
  // A read through the library keeps the turn until it returns; a writer waits that long.
  const bool done = Call(entries_.QbtCommIORead, read, buffer, size, count, nullptr);
  // Unlike a write, a failed read that brought nothing leaves no line: reads repeat endlessly and
  // would fill the log.
  if (*count > 0 && (debug() || !done)) {
    EngineLogPrintf(1, "%s read size: %u (%d)", "CommIoRs232Channel::CommIoReadFile", *count, done);
  }
  *count = std::min(*count, size);
  return done;
}

// Call passes the same arguments to either side, so here and in the overrides below the entry and
// the system function must agree in their order.
bool CommIoRs232Channel::SetCommState(const sys::SerialState& state) {
  return LogUnlessDone("CommIoRs232Channel::CommIoSetCommState",
                       Call(entries_.QbtCommIOSetCommState, sys::SetSerialState, state));
}

bool CommIoRs232Channel::GetCommState(sys::SerialState* state) {
  return LogUnlessDone("CommIoRs232Channel::CommIoGetCommState",
                       Call(entries_.QbtCommIOGetCommState, sys::GetSerialState, state));
}

bool CommIoRs232Channel::SetCommTimeouts(const sys::SerialTimeouts& timeouts) {
  return LogUnlessDone("CommIoRs232Channel::CommIoSetCommTimeouts",
                       Call(entries_.QbtCommIOSetCommTimeouts, sys::SetSerialTimeouts, timeouts));
}

bool CommIoRs232Channel::GetCommTimeouts(sys::SerialTimeouts* timeouts) {
  return LogUnlessDone("CommIoRs232Channel::CommIoGetCommTimeouts",
                       Call(entries_.QbtCommIOGetCommTimeouts, sys::GetSerialTimeouts, timeouts));
}

bool CommIoRs232Channel::PurgeComm(std::uint32_t flags) {
  return LogUnlessDone("CommIoRs232Channel::CommIoPurgeComm",
                       Call(entries_.QbtCommIOPurgeComm, sys::PurgeSerial, flags));
}

bool CommIoRs232Channel::ClearCommError(std::uint32_t* errors, sys::SerialStatus* status) {
  return LogUnlessDone(
      "CommIoRs232Channel::CommIoClearCommError",
      Call(entries_.QbtCommIOClearCommError, sys::ClearSerialError, errors, status));
}

bool CommIoRs232Channel::SetupComm(std::uint32_t in_queue, std::uint32_t out_queue) {
  return LogUnlessDone(
      "CommIoRs232Channel::CommIoSetupComm",
      Call(entries_.QbtCommIOSetupComm, sys::SetSerialQueues, in_queue, out_queue));
}

bool CommIoRs232Channel::GetCommModemStatus(std::uint32_t* status) {
  return LogUnlessDone(
      "CommIoRs232Channel::CommIoGetCommModemStatus",
      Call(entries_.QbtCommIOGetCommModemStatus, sys::GetSerialModemStatus, status));
}
