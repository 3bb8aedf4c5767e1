// The exported functions that steer the library's log and tell its version.
#include <string>

#include "BurnkitLib/host/export.h"
#include "BurnkitLib/host/flash_names.h"
#include "BurnkitLib/host/status.h"
#include "BurnkitLib/host/trace.h"
#include "CommonUtility/library_info.h"
#include "System/file.h"
#include "burnkit/debug.h"

using namespace burnkit;

namespace {

constexpr char kComments[] = "Flash download to phones and modem modules";

struct LibraryTexts {
  std::string version = LibraryVersionText("VARA_ZOR");
  std::string load_path = sys::ModuleFile();
  std::string build_date = LibraryFileTime();
};

}  // namespace

int Brom_Debug_SetVelkCoreLogObserver(void* context, BROM_LOG_OBSERVER observer) {
  BromDebug::Library().SetObserver(context, observer);
  return 1;
}

int Brom_Debug_SetLogFilename(const char* name) {
  if (!name || BromDebug::Library().HasFile()) return 1;
  const auto set = [&] {
    SetLogFilename(name);
    return S_DONE;
  };
  return WithoutExceptions(set) != S_DONE;
}

int Brom_DebugOn() {
  BromDebug::Library().On();
  return 0;
}

int Brom_DebugOff() {
  VelkTrace().Print("Brom_DebugOff(): runtime trace is OFF now.");
  BromDebug::Library().Off();
  BromDebug::Library().CloseFile();
  return 0;
}

int Brom_DebugClear() {
  if (const int result = WithoutExceptions([] { return BromDebug::Library().RestartFile(); })) {
    VelkTrace(TraceKind::kError).Print("Brom_DebugClear(): ret(%d).", result);
    return 1;
  }
  VelkTrace().Print("Brom_DebugClear(): OK!");
  Brom_GetDLLInfo(nullptr, nullptr, nullptr, nullptr);
  kNorFlashNames.DumpDebug();
  kNandFlashNames.DumpDebug();
  DumpStatusCodeTable();
  return 0;
}

int Brom_Debug_SetLogPrefix(const char*) { return 1; }

STATUS_E Brom_GetDLLVer(uint32_t* major, uint32_t* minor, uint32_t* build, uint32_t* revision) {
  GetLibraryVersion(major, minor, build, revision);
  return S_DONE;
}

STATUS_E Brom_GetDLLInfo(const char** version, const char** comments, const char** build_date,
                         const char** load_path) {
  return WithoutExceptions([&] {
    static const LibraryTexts& texts = *new LibraryTexts;  // callers keep the pointers
    if (version) *version = texts.version.c_str();
    if (comments) *comments = kComments;
    if (build_date) *build_date = texts.build_date.c_str();
    if (load_path) *load_path = texts.load_path.c_str();

    const std::string rule(130, '=');
    const FuncTrace trace(TraceKind::kPlain);
    VelkTrace().Print("%s", rule.c_str());
    trace.Print("%s %-100s", texts.version.c_str(), kComments);
    trace.Print("Build-Date: %-100s", texts.build_date.c_str());
    trace.Print("LoadPath:   %-100s", texts.load_path.c_str());
    trace.Print("Build-info: %-100s", "compiler " __VERSION__);
    trace.Print("Change List: 153175");
    VelkTrace().Print("%s", rule.c_str());
    return S_DONE;
  });
}
