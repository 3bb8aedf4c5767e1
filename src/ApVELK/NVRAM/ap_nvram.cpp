#include "ApVELK/NVRAM/ap_nvram.h"

#include <mutex>

#include "ApVELK/Platform/ap_versions.h"
#include "ApVELK/Utility/function_support.h"
#include "CommonUtility/Portable/text.h"
#include "ModemVELK/Platform/Connection/modem_databases.h"
#include "System/file.h"
#include "Utilities/DataLibraryWrapper/db_text_inflate.h"
#include "sp_velk/nvram_database.h"
#include "sp_velk/version.h"

namespace {

class DatabaseSlot final : public IHandleState {
 public:
  CVelkDbParser::Pointer Get() const {
    const std::lock_guard guard(lock_);
    return database_;
  }
  void Set(CVelkDbParser::Pointer database) {
    const std::lock_guard guard(lock_);
    database_.swap(database);  // the old one goes without the lock
  }

 private:
  mutable std::mutex lock_;
  CVelkDbParser::Pointer database_;
};

// Never destroyed: a thread may still ask while the program exits.
DatabaseSlot& MainDatabase() {
  static DatabaseSlot& slot = *new DatabaseSlot;
  return slot;
}

// 0, or the number of the rule by which the database is not the target's. What the database doesn't
// name isn't compared.
int AP_VELK_NVRAM_CheckTulmVersionConsistent(const NvramDatabase& database,
                                             const ApVersions::Texts& target) {
  const std::string hardware = ReadDatabaseText(&database.parser(), kHardwareVersionKey);
  const std::string software = ReadDatabaseText(&database.parser(), kSoftwareVersionKey);
  const std::string platform = hardware.substr(0, hardware.find('_'));
  const std::string target_platform = target.m_Chip_Ver.substr(0, target.m_Chip_Ver.find(','));
  const std::string& target_software = target.m_AP_SW_Ver;
  if (const auto line = database.trace().Info()) {
    line.Print("dbhwver=%s, dbplatform=%s", hardware.c_str(), platform.c_str());
    line.Print("dbswver=%s", software.c_str());
    line.Print("HwVersion=%s, platform=%s", target.m_Chip_Ver.c_str(), target_platform.c_str());
    line.Print("SwVersion=%s", target_software.c_str());
  }
  if (target_software.size() == software.size() + 1) {  // one more character is no other software
    if (!sys::EqualsIgnoringCase(software, target_software.substr(0, software.size()))) return 1;
  } else if (!software.empty() && !sys::EqualsIgnoringCase(software, target_software)) {
    return 2;
  }
  return platform.empty() || sys::EqualsIgnoringCase(platform, target_platform) ? 0 : 3;
}

// Into the handle's ApVersions.
VELK_RESULT ReadVersions(const CVELKFunLogSentry& call) {
  const int handle = call.handle()->index();
  const VELK_RESULT support = SP_VELK_QueryIfFunctionSupportedByTargetInternal_r(
      call, 5000, "SP_VELK_GetTargetVerInfoV2_Ex_r");
  if (call.WasCanceled()) return VELK_CANCELED;
  VerInfo_V2_Ex_Cnf versions;
  return support == VELK_SUCCESS
             ? SP_VELK_GetTargetVerInfoV2_Ex_r(handle, &versions, nullptr, nullptr)
             : SP_VELK_GetTargetVerInfo_r(handle, cb_target_ver_to_handle, nullptr, call.handle());
}

VELK_RESULT CompareWithTarget(const CVELKFunLogSentry& call, const NvramDatabase& database) {
  const HandleTrace& trace = database.trace();
  if (ReadVersions(call) != VELK_SUCCESS) {
    trace.Error().Print("VELK_GetTargetVerInfo_r():  failed!");
    return VELK_FAILED;
  }
  const int rule =
      AP_VELK_NVRAM_CheckTulmVersionConsistent(database, call.handle()->Get<ApVersions>().Get());
  if (rule == 0) return VELK_SUCCESS;
  trace.Info().Print("SWINCONSISTENT%d-------->", rule);
  trace.Error().Print("%s(): AP_VELK_NVRAM_CheckTulmVersionConsistent(): error,return = 1!",
                      call.function());
  return VELK_NVRAM_DB_INCONSISTENT;
}

VELK_RESULT Init(const CVELKFunLogSentry& call, const std::string& path, std::uintptr_t* number) {
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  return call.Run([&] {
    VELK_HANDLE& handle = *call.handle();
    CVelkDbParser::Pointer loaded;
    const VELK_RESULT result = Load_NVRAM_Database_Ex(handle.trace(), path, &loaded);
    handle.Get<DatabaseSlot>().Set(loaded);
    MainDatabase().Set(loaded);
    handle.trace().Info().Print("Load_NVRAM_Database(): Load_NVRAM_Database result is %d", result);
    if (result != VELK_SUCCESS) return result;
    if (number != nullptr) *number = reinterpret_cast<std::uintptr_t>(loaded.get());
    if (!handle.link().IsTunnelConnected()) return VELK_SUCCESS;
    return CompareWithTarget(call, {handle, call.function(), kApNvram.name, loaded});
  });
}

}  // namespace

extern const Family kApNvramDatabase{
    .name = "the phone's NVRAM database",
    .make_state = [](VELK_HANDLE&) -> std::unique_ptr<IHandleState> {
      return std::make_unique<DatabaseSlot>();
    }};

const NvramSource kApNvram = {NvramSide::kAp, "g_apMainNvramDbParser",
                              [](VELK_HANDLE&) { return MainDatabase().Get(); }};
const NvramSource kOwnApNvram = {NvramSide::kAp, "m_ApNvramDbParser", [](VELK_HANDLE& handle) {
                                   return handle.Get<DatabaseSlot>().Get();
                                 }};

VELK_RESULT Load_NVRAM_Database_Ex(const HandleTrace& trace, const std::string& path,
                                   CVelkDbParser::Pointer* database) {
  const auto refuse = [&](const char* reason, VELK_RESULT result) {
    trace.Error().Print("Load_NVRAM_Database_Ex(): the NVRAM database file \"%s\" %s!",
                        path.c_str(), reason);
    return result;
  };
  const std::optional<std::string> file = sys::ReadWholeFile(path);
  if (!file)
    return refuse(sys::FileExists(path) ? "can't be read" : "doesn't exist", VELK_FILE_ERROR);
  std::string unpacked;
  const bool is_packed = file->starts_with("\x1F\x8B");
  if (is_packed && DbTextInflate(*file, &unpacked) != 0) {
    return refuse("can't be unpacked", VELK_FILE_ERROR);
  }
  *database = CVelkDbParser::LoadFromBuffer(is_packed ? unpacked : *file);
  return *database != nullptr ? VELK_SUCCESS : refuse("can't be imported", VELK_FAILED);
}

VELK_RESULT SP_VELK_NVRAM_Init_r(int handle, const char* path, uintptr_t* database) {
  return Init({handle, __func__}, path != nullptr ? path : "", database);
}

VELK_RESULT SP_VELK_NVRAM_Init_rW(int handle, const wchar_t* path, uintptr_t* database) {
  return Init({handle, __func__}, PortableWideToAnsi(path), database);
}

VELK_RESULT SP_VELK_NVRAM_CheckAPDbVersion_r(int handle) {
  const CVELKFunLogSentry call(handle, __func__, CVELKFunLogSentry::kAnySlot);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  return call.Run([&] {
    const NvramDatabase database(*call.handle(), call.function(), kApNvram);
    const VELK_RESULT result = database.CheckLoaded();
    return result == VELK_SUCCESS ? CompareWithTarget(call, database) : result;
  });
}
