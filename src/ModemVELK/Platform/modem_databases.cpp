#include "ModemVELK/Platform/modem_databases.h"

#include "ModemVELK/Platform/nvram_callbacks.h"
#include "ModemVELK/Platform/target_versions.h"
#include "System/file.h"
#include "System/text.h"
#include "velk/utility.h"

namespace {

// What a database says of the software that it was made with. Empty when it doesn't.
std::string ReadDatabaseText(VELK_HANDLE& handle, const char* name, unsigned modem,
                             unsigned modem_type) {
  char text[256] = {};
  handle.members().GetTargetInfoByNvramDbByModemHandle(name, modem, modem_type, text, sizeof text);
  return text;
}

// VELK_NOT_IMPLEMENTED when the target has no signatures.
VELK_RESULT VELK_GetDBSignatureComparedResult_r(VELK_HANDLE& handle, unsigned modem,
                                                unsigned modem_type) {
  const int index = handle.index();
  if (VELK_QueryIfFunctionSupportedByTarget_r(index, 5000, "VELK_GetDBSignatureInfo_r") !=
      VELK_SUCCESS) {
    return VELK_NOT_IMPLEMENTED;
  }
  DBSignatureInfo_cnf info;
  if (const VELK_RESULT result = VELK_GetDBSignatureInfo_r(index, 30000, &info)) return result;
  std::string target;
  for (std::uint32_t place = 0; place < info.m_db_signature_len; ++place) {
    target += sys::Format("%02x", info.m_db_signature[place]);
  }
  const std::string database = ReadDatabaseText(handle, "@DB_SIG", modem, modem_type);
  handle.trace().Info().Print("%s(): nvram_db_sig=%s, target_db_sig=%s", __func__, database.c_str(),
                              target.c_str());
  return database == target ? VELK_SUCCESS : VELK_NVRAM_DB_INCONSISTENT;
}

// The project's name holds the flavor in brackets.
std::string FlavorOf(const std::string& project) {
  const std::size_t open = project.find('(');
  const std::size_t start = open == std::string::npos ? 0 : open + 1;
  const std::size_t close = project.rfind(')');
  return project.substr(start, close == std::string::npos || close < start ? close : close - start);
}

VELK_RESULT VELK_GetVersionComparedResult_r(VELK_HANDLE& handle, unsigned modem,
                                            unsigned modem_type) {
  const TargetVersions& versions = handle.Get<TargetVersions>();
  if (const VELK_RESULT result = GetTargetVersionInfo_Ex(handle, modem, modem_type)) return result;
  // Newer modems tell their flavor only when they are asked for all.
  if (versions.Get(modem, modem_type).flavor.empty()) {
    if (const VELK_RESULT result = VELK_GetTargetVerInfoEx_r(handle.index(), nullptr))
      return result;
  }
  const TargetVersions::Version target = versions.Get(modem, modem_type);
  const std::string software =
      ReadDatabaseText(handle, "TARGET_SW_VERSION_FOR_TRAWLIX", modem, modem_type);
  const std::string flavor =
      FlavorOf(ReadDatabaseText(handle, "@PROJECT_NAME@QBT", modem, modem_type));
  handle.trace().Info().Print("%s(): database \"%s\" (%s), target \"%s\" (%s)", __func__,
                              software.c_str(), flavor.c_str(), target.software.c_str(),
                              target.flavor.c_str());
  const bool is_same = software == target.software && flavor == target.flavor;
  return is_same ? VELK_SUCCESS : VELK_NVRAM_DB_INCONSISTENT;
}

}  // namespace

VELK_RESULT Load_NVRAM_Database_Ex(VELK_HANDLE& handle, const std::string& path, unsigned modem,
                                   unsigned modem_type) {
  constexpr int kTooNew = -2;
  LinkDatabases& databases = handle.link().databases();
  const HandleTrace& trace = handle.trace();
  trace.Info().Print("%s: md_index:%u mdtype_index:%u", __func__, modem, modem_type);
  std::string content;
  int result;
  if (const auto failure = NvramCallbacks::Instance().ReadDatabase(&content)) {
    const bool is_there = failure == NvramCallbacks::Failure::kNone;
    result = databases.InitDbHandleFromBuffer(modem, modem_type, is_there ? content : "");
  } else if (!sys::FileExists(path)) {
    databases.Remove(modem, modem_type);
    trace.Error().Print("%s(): the NVRAM database file \"%s\" doesn't exist!", __func__,
                        path.c_str());
    return VELK_FILE_ERROR;
  } else {
    result = databases.InitDbHandleFromFile(modem, modem_type, path);
  }
  if (result == 0) return VELK_SUCCESS;
  trace.Error().Print("%s(): fail to import NVRAM database file \"%s\"! (Status: %d)", __func__,
                      path.c_str(), result);
  return result == kTooNew ? VELK_NVRAM_DB_VERSION_UNSUPPORTED : VELK_FAILED;
}

VELK_RESULT CheckActiveDbVersion(VELK_HANDLE& handle) {
  const LinkDatabases& databases = handle.link().databases();
  return InternalCheckDbVersion_Ex(handle, databases.GetActiveMdIndex(),
                                   databases.GetActiveMdTypeIndex());
}

VELK_RESULT InternalCheckDbVersion_Ex(VELK_HANDLE& handle, unsigned modem, unsigned modem_type) {
  if (!handle.link().databases().IsLoaded()) return VELK_SUCCESS;
  VELK_RESULT result = VELK_GetDBSignatureComparedResult_r(handle, modem, modem_type);
  if (result == VELK_NOT_IMPLEMENTED) {
    result = VELK_GetVersionComparedResult_r(handle, modem, modem_type);
  }
  if (result == VELK_SUCCESS) return VELK_SUCCESS;
  handle.trace().Error().Print("%s(): DB inconsistent! (%d)", __func__, result);
  return VELK_NVRAM_DB_INCONSISTENT;
}
