#include "ModemVELK/Platform/Connection/modem_databases.h"

#include "ModemVELK/Platform/Connection/nvram_callbacks.h"
#include "ModemVELK/Platform/Connection/target_versions.h"
#include "ModemVELK/Platform/Connection/version.h"
#include "System/file.h"
#include "System/text.h"
#include "Utilities/DataLibraryWrapper/datalibrary_base.h"
#include "VelkHandle/velk_handle.h"
#include "velk/utility.h"

namespace {

// Nothing when the tool has no source of its own.
std::optional<VELK_RESULT> LoadFromTool(VELK_HANDLE& handle, const std::string& path,
                                        unsigned modem, unsigned modem_type) {
  using Step = NvramCallbacks::Step;
  std::string content;
  const auto outcome = NvramCallbacks::Instance().ReadDatabase(&content);
  if (!outcome) return std::nullopt;
  LinkDatabases& databases = handle.link().databases();
  const HandleTrace::Line error = handle.trace().Error();
  if (outcome->failed == Step::kNone) {
    if (databases.InitDbHandleFromBuffer(modem, modem_type, content) == 0) return VELK_SUCCESS;
    error.Print("customized Load_NVRAM_Database_Ex(): fail to import NVRAM database file \"%s\"!",
                path.c_str());
    return VELK_FAILED;
  }
  databases.Remove(modem, modem_type);
  if (outcome->failed == Step::kBuffer) {
    error.Print("customized Load_NVRAM_Database_Ex(): allocate database buffer length(%u)",
                outcome->length);
  } else {
    error.Print("customized Load_NVRAM_Database_Ex: get database%s, return code (%d) path:\"%s\"",
                outcome->failed == Step::kLength ? " length" : "", outcome->status, path.c_str());
  }
  return VELK_FAILED;
}

VELK_RESULT LoadFromFile(VELK_HANDLE& handle, const std::string& path, unsigned modem,
                         unsigned modem_type) {
  constexpr int kTooNew = -2;
  LinkDatabases& databases = handle.link().databases();
  const HandleTrace::Line error = handle.trace().Error();
  if (!sys::FileExists(path) && !sys::FolderExists(path)) {
    databases.Remove(modem, modem_type);
    error.Print("Load_NVRAM_Database_Ex(): the NVRAM database file \"%s\" doesn't exist!",
                path.c_str());
    return VELK_FILE_ERROR;
  }
  const int status = databases.InitDbHandleFromFile(modem, modem_type, path);
  if (status == 0) return VELK_SUCCESS;
  error.Print("Load_NVRAM_Database_Ex(): fail to import NVRAM database file \"%s\"! (Status: %d)",
              path.c_str(), status);
  return status == kTooNew ? VELK_NVRAM_DB_VERSION_UNSUPPORTED : VELK_FAILED;
}

// Of the modem in operation. VELK_NOT_IMPLEMENTED when the target has no signatures.
VELK_RESULT VELK_GetDBSignatureComparedResult_r(VELK_HANDLE& handle) {
  const int index = handle.index();
  const VELK_RESULT support =
      VELK_QueryIfFunctionSupportedByTarget_r(index, 5000, "VELK_GetDBSignatureInfo_r");
  if (support != VELK_SUCCESS) return support == VELK_CANCELED ? support : VELK_NOT_IMPLEMENTED;
  DBSignatureInfo_cnf info;
  if (const VELK_RESULT result = VELK_GetDBSignatureInfo_r(index, 30000, &info)) return result;
  std::string target;
  for (std::uint32_t place = 0; place < info.m_db_signature_len; ++place) {
    target += sys::Format("%02x", info.m_db_signature[place]);
  }
  const std::string database =
      ReadDatabaseText(handle.link().databases().GetNvramDbParser().get(), kSignatureKey);
  handle.trace().Info().Print("%s(): nvram_db_sig=%s, target_db_sig=%s", __func__, database.c_str(),
                              target.c_str());
  return database == target ? VELK_SUCCESS : VELK_NVRAM_DB_INCONSISTENT;
}

VELK_RESULT VELK_GetVersionComparedResult_r(VELK_HANDLE& handle, unsigned modem,
                                            unsigned modem_type) {
  const HandleTrace& trace = handle.trace();
  const TargetVersions::Version target = handle.Get<TargetVersions>().Get(modem, modem_type);
  const auto database = handle.link().databases().GetNvramDbParserByModem(modem, modem_type);
  const std::string software = ReadDatabaseText(database.get(), kSoftwareVersionKey);
  trace.Info().Print("%s(): nvram_db_sw_ver[%u][%u]=%s", __func__, modem, modem_type,
                     software.c_str());
  if (software != target.software) return VELK_NVRAM_DB_INCONSISTENT;

  const std::string flavor = FlavorOf(ReadDatabaseText(database.get(), kProjectKey));
  const bool is_same = flavor == target.flavor.value_or("");
  const HandleTrace::Line line = is_same ? trace.Info() : trace.Error();
  line.Print("%s() md_index(%u), mdtype_index(%u): %s, nvram_db_flavor:%s, target_build_flavor:%s",
             __func__, modem, modem_type, is_same ? "Flavor match" : "Flavor not match",
             flavor.c_str(), target.flavor.value_or("").c_str());
  return is_same ? VELK_SUCCESS : VELK_NVRAM_DB_INCONSISTENT;
}

}  // namespace

std::string ReadDatabaseText(const CVelkDbParser* database, const char* key) {
  char text[256] = {};
  if (database != nullptr) DLGetPlatformInformation(&database->database(), key, text, sizeof text);
  return text;
}

std::string FlavorOf(const std::string& project) {
  const std::size_t open = project.find('(');
  const std::size_t start = open == std::string::npos ? 0 : open + 1;
  const std::size_t close = project.rfind(')');
  return project.substr(start, close < start ? std::string::npos : close - start);
}

VELK_RESULT Load_NVRAM_Database_Ex(VELK_HANDLE& handle, const std::string& path, unsigned modem,
                                   unsigned modem_type, std::uintptr_t* address) {
  const HandleTrace& trace = handle.trace();
  trace.Info().Print("%s: md_index:%u mdtype_index:%u", __func__, modem, modem_type);
  std::optional<VELK_RESULT> result = LoadFromTool(handle, path, modem, modem_type);
  if (!result) result = LoadFromFile(handle, path, modem, modem_type);
  if (result != VELK_SUCCESS) return *result;
  trace.Info().Print("%s(): read NVRAM database file \"%s\" successfully!", __func__, path.c_str());
  if (address != nullptr) {
    *address = reinterpret_cast<std::uintptr_t>(
        handle.link().databases().GetNvramDbParserByModem(modem, modem_type).get());
  }
  return VELK_SUCCESS;
}

VELK_RESULT Load_NVRAM_Database(VELK_HANDLE& handle, const std::string& path, unsigned modem,
                                std::uintptr_t* address) {
  const VELK_RESULT result = Load_NVRAM_Database_Ex(handle, path, modem, 0, address);
  return result == VELK_NVRAM_DB_VERSION_UNSUPPORTED ? VELK_FAILED : result;
}

VELK_RESULT CheckActiveDbVersion(VELK_HANDLE& handle) {
  const LinkDatabases& databases = handle.link().databases();
  return InternalCheckDbVersion_Ex(
      handle, databases.GetActiveMdIndex(), databases.GetActiveMdTypeIndex(),
      [&] { return GetActiveTargetVersionInfo(handle, /*with_flavor=*/true); });
}

VELK_RESULT InternalCheckDbVersion_Ex(VELK_HANDLE& handle, unsigned modem, unsigned modem_type,
                                      const std::function<VELK_RESULT()>& read_versions) {
  if (!handle.link().databases().IsLoaded()) return VELK_SUCCESS;
  const HandleTrace& trace = handle.trace();
  trace.Info().Print("%s(): md_index(%u), mdtype_index(%u)", __func__, modem, modem_type);
  VELK_RESULT result = VELK_GetDBSignatureComparedResult_r(handle);
  if (result == VELK_NOT_IMPLEMENTED) {
    result = read_versions();
    if (result == VELK_SUCCESS) result = VELK_GetVersionComparedResult_r(handle, modem, modem_type);
  }
  if (result != VELK_SUCCESS) {
    trace.Error().Print("%s(): DB inconsistent! (%d)", __func__, result);
    return VELK_NVRAM_DB_INCONSISTENT;
  }
  trace.Info().Print("%s(): OK!", __func__);
  return VELK_SUCCESS;
}
