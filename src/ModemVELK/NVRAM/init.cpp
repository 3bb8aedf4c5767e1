// Loads the NVRAM databases of a target's modems, and makes sure that they are the right ones.
#include <optional>
#include <string>

#include "CommonUtility/Portable/text.h"
#include "ModemVELK/NVRAM/nvram_database.h"
#include "ModemVELK/Platform/Connection/database_key.h"
#include "ModemVELK/Platform/Connection/modem_choice.h"
#include "ModemVELK/Platform/Connection/modem_databases.h"
#include "ModemVELK/Platform/Connection/nvram_callbacks.h"
#include "ModemVELK/Platform/Connection/platform_capability.h"
#include "VelkHandle/velk_handle.h"
#include "velk/log.h"
#include "velk/nvram_database.h"

namespace {

std::string Path(const char* path) { return path != nullptr ? path : ""; }
std::string Path(const wchar_t* path) { return PortableWideToAnsi(path); }

// Gives body(handle), for one that is occupied.
template <class Body>
VELK_RESULT Init(int handle, const char* function, Body body) {
  const CVELKFunLogSentry call(handle, function);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  const VELK_RESULT result = call.Run([&] { return body(*call.handle()); });
  if (result == VELK_SUCCESS) call.handle()->trace().Info().Print("%s(): OK!", function);
  return result;
}

// Over TST the first modem's database tells how its system traces begin.
void VELK_NVRAM_SetSysTraceMsgFormat_r(VELK_HANDLE& handle) {
  if (NvramDatabase(handle, __func__).CheckLoaded() != VELK_SUCCESS) return;
  if (handle.link().GetProtocolType() > VELK_MODEM_SRV_TST) {
    handle.trace().Warning().Print("%s(): Protocol Type is not TST, bypass the flow", __func__);
    return;
  }
  const LinkDatabases& databases = handle.link().databases();
  if (const int result = handle.members().ReplaceStructDef(
          databases.GetPrimitiveDbParser(), "tst_sys_trace_header_struct",
          databases.GetNvramDbParserByModem(0, 0).get())) {
    handle.trace().Error().Print("%s(): Replace struct def failed (%d)", __func__, result);
  }
}

// Once a database is loaded: a target that is connected gets its key, and is compared with it.
template <class CheckVersion>
VELK_RESULT TakeIntoUse(VELK_HANDLE& handle, const char* function, CheckVersion check_version) {
  VELK_NVRAM_SetSysTraceMsgFormat_r(handle);
  if (!handle.link().IsMdFrameCommConnected()) return VELK_SUCCESS;
  DatabaseKey& key = handle.Get<DatabaseKey>();
  if (key.InternalConnectCheckNvSecurityFeature()) {
    if (const VELK_RESULT result = key.RetrieveKey()) {
      handle.trace().Error().Print("%s(): %s", function, VELK_GetErrorString(result));
      return result;
    }
  }
  return check_version();
}

VELK_RESULT VELK_NVRAM_Init_Internal_r(VELK_HANDLE& handle, const char* function,
                                       const std::string& first,
                                       const std::optional<std::string>& second,
                                       std::uintptr_t* database) {
  LinkDatabases& databases = handle.link().databases();
  const VELK_MD_Query_Result_T capability = handle.Get<PlatformCapability>().Get();
  std::uintptr_t numbers[LinkDatabases::kModems] = {};
  if (const VELK_RESULT result = Load_NVRAM_Database(handle, first, 0, &numbers[0])) return result;
  if (capability.multi_talk && capability.number_of_md >= 2) {
    if (!second) {
      databases.MapMdDbHandle({.modem = 1}, {.modem = 0});
      numbers[1] = numbers[0];
    } else if (const VELK_RESULT result = Load_NVRAM_Database(handle, *second, 1, &numbers[1])) {
      return result;
    }
  }
  if (database != nullptr) *database = numbers[databases.GetActiveMdIndex()];
  return TakeIntoUse(handle, function, [&] {
    const VELK_RESULT result = CheckDbVersion(handle, 0);
    const VELK_RESULT other =
        capability.md_switch_required && second ? CheckDbVersion(handle, 1) : VELK_SUCCESS;
    return other != VELK_SUCCESS ? other : result;
  });
}

template <class Character>
VELK_RESULT VELK_NVRAM_InitByMdIndex_r(int index, const char* function, unsigned modem,
                                       const Character* path, std::uintptr_t* database) {
  return Init(index, function, [=](VELK_HANDLE& handle) {
    const unsigned modems = handle.Get<PlatformCapability>().Get().number_of_md;
    // The number of modems comes with the connection.
    const bool may_exist = modem < modems || (modem < 2 && !handle.link().IsMdFrameCommConnected());
    if (!may_exist || modem >= LinkDatabases::kModems) {
      handle.trace().Error().Print("%s(): invalid arguments md_index >= number_of_md(%u)", function,
                                   modems);
      return VELK_INVALID_ARGUMENTS;
    }
    if (const VELK_RESULT result = Load_NVRAM_Database(handle, Path(path), modem, database)) {
      return result;
    }
    return TakeIntoUse(handle, function, [&] { return CheckDbVersion(handle, modem); });
  });
}

template <class Character>
VELK_RESULT VELK_NVRAM_InitByMdAndMdTypeIndex_r(int index, const char* function, unsigned modem,
                                                unsigned modem_type, const Character* path,
                                                std::uintptr_t* database) {
  return Init(index, function, [=](VELK_HANDLE& handle) {
    if (modem >= LinkDatabases::kModems || modem_type >= LinkDatabases::kModemTypes) {
      handle.trace().Error().Print("%s(): invalid arguments md_index(%u), mdtype_index(%u)",
                                   function, modem, modem_type);
      return VELK_INVALID_ARGUMENTS;
    }
    const VELK_RESULT result =
        Load_NVRAM_Database_Ex(handle, Path(path), modem, modem_type, database);
    if (result != VELK_SUCCESS || modem == kComparedModem) return result;
    return TakeIntoUse(handle, function, [&] { return CheckDbVersion(handle, modem, modem_type); });
  });
}

void TraceSource(const char* when, const char* what, const NvramCallbacks::Source& source) {
  LibraryTrace().Info().Print(
      "VELK_NVRAM_SetCallback(): %sget %s cb(%p), argument (%p), get %s length cb(%p), argument "
      "(%p)",
      when, what, reinterpret_cast<void*>(source.get), source.get_argument, what,
      reinterpret_cast<void*>(source.get_length), source.get_length_argument);
}

}  // namespace

VELK_RESULT VELK_NVRAM_Init_r(int handle, const char* path, uintptr_t* database) {
  return Init(handle, __func__, [=, function = __func__](VELK_HANDLE& owner) {
    return VELK_NVRAM_Init_Internal_r(owner, function, Path(path), {}, database);
  });
}

VELK_RESULT VELK_NVRAM_Init_rW(int handle, const wchar_t* path, uintptr_t* database) {
  return Init(handle, __func__, [=, function = __func__](VELK_HANDLE& owner) {
    if (path == nullptr) {
      owner.trace().Error().Print("%s(): invalid argument, PathName(0x0)", function);
      return VELK_INVALID_ARGUMENTS;
    }
    return VELK_NVRAM_Init_Internal_r(owner, function, Path(path), {}, database);
  });
}

VELK_RESULT VELK_NVRAM_Init_2_r(int handle, const char* db1_path, const char* db2_path,
                                uintptr_t* database) {
  return Init(handle, __func__, [=, function = __func__](VELK_HANDLE& owner) {
    return VELK_NVRAM_Init_Internal_r(owner, function, Path(db1_path), Path(db2_path), database);
  });
}

VELK_RESULT VELK_NVRAM_Init_2_rW(int handle, const wchar_t* db1_path, const wchar_t* db2_path,
                                 uintptr_t* database) {
  return Init(handle, __func__, [=, function = __func__](VELK_HANDLE& owner) {
    if (db1_path == nullptr || db2_path == nullptr) {
      owner.trace().Error().Print("%s(): invalid argument, db1_path(%p), db2_path(%p)", function,
                                  db1_path, db2_path);
      return VELK_INVALID_ARGUMENTS;
    }
    return VELK_NVRAM_Init_Internal_r(owner, function, Path(db1_path), Path(db2_path), database);
  });
}

VELK_RESULT VELK_NVRAM_Init_Ex_r(int handle, unsigned md_index, const char* path,
                                 uintptr_t* database) {
  return VELK_NVRAM_InitByMdIndex_r(handle, __func__, md_index, path, database);
}

VELK_RESULT VELK_NVRAM_Init_Ex_rW(int handle, unsigned md_index, const wchar_t* path,
                                  uintptr_t* database) {
  return VELK_NVRAM_InitByMdIndex_r(handle, __func__, md_index, path, database);
}

VELK_RESULT VELK_NVRAM_Init_Ex_Mdtype_r(int handle, unsigned md_index, unsigned mdtype_index,
                                        const char* path, uintptr_t* database) {
  return VELK_NVRAM_InitByMdAndMdTypeIndex_r(handle, __func__, md_index, mdtype_index, path,
                                             database);
}

VELK_RESULT VELK_NVRAM_Init_Ex_Mdtype_rW(int handle, unsigned md_index, unsigned mdtype_index,
                                         const wchar_t* path, uintptr_t* database) {
  return VELK_NVRAM_InitByMdAndMdTypeIndex_r(handle, __func__, md_index, mdtype_index, path,
                                             database);
}

VELK_RESULT VELK_NVRAM_Init_Md_Mdtype_r(int handle, unsigned md_index, unsigned mdtype_index,
                                        const char* path, uintptr_t* database) {
  return VELK_NVRAM_InitByMdAndMdTypeIndex_r(handle, __func__, md_index, mdtype_index, path,
                                             database);
}

VELK_RESULT VELK_NVRAM_Init_Md_Mdtype_rW(int handle, unsigned md_index, unsigned mdtype_index,
                                         const wchar_t* path, uintptr_t* database) {
  return VELK_NVRAM_InitByMdAndMdTypeIndex_r(handle, __func__, md_index, mdtype_index, path,
                                             database);
}

VELK_RESULT VELK_NVRAM_SetCallback(VELK_NVRAM_GetLengthCallback get_key_length,
                                   void* get_key_length_argument,
                                   VELK_NVRAM_GetContentCallback get_key, void* get_key_argument,
                                   VELK_NVRAM_GetLengthCallback get_database_length,
                                   void* get_database_length_argument,
                                   VELK_NVRAM_GetContentCallback get_database,
                                   void* get_database_argument) {
  const NvramCallbacks::Source database{get_database_length, get_database_length_argument,
                                        get_database, get_database_argument};
  const NvramCallbacks::Source key{get_key_length, get_key_length_argument, get_key,
                                   get_key_argument};
  const auto [old_database, old_key] = NvramCallbacks::Instance().Set(database, key);
  TraceSource("before set callback ", "db", old_database);
  TraceSource("before set callback ", "key", old_key);
  TraceSource("", "db", database);
  TraceSource("", "key", key);
  return VELK_SUCCESS;
}
