// What the NVRAM database of a modem carries besides the layout of its records.
#include "CommonUtility/portable_text.h"
#include "VelkHandle/fun_log_sentry.h"
#include "velk/nvram.h"

VELK_RESULT VELK_NVRAM_GetFilebyEnum_r(int handle, const char* file_path, const char* name) {
  const CVELKFunLogSentry call(handle, __func__);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  const HandleTrace& trace = call.handle()->trace();
  const auto database = call.handle()->link().databases().GetNvramDbParser();
  if (database == nullptr) {
    trace.Error().Print("%s(): NVRAM database is not loaded yet!", __func__);
    return VELK_NVRAM_DB_NOT_LOADED;
  }
  if (file_path == nullptr || name == nullptr) return VELK_INVALID_ARGUMENTS;
  trace.Info().Print("%s() : %s", __func__, file_path);
  return call.Run([&] {
    const int result = call.handle()->members().GetEnumFileValue(name, file_path, database.get());
    if (result != 0) return VELK_INTERNAL_DB_ERROR;
    trace.Info().Print("%s(): OK", call.function());
    return VELK_SUCCESS;
  });
}

VELK_RESULT VELK_NVRAM_GetFilebyEnum_rW(int handle, const wchar_t* file_path, const char* name) {
  const std::string path = PortableWideToAnsi(file_path);
  return VELK_NVRAM_GetFilebyEnum_r(handle, file_path != nullptr ? path.c_str() : nullptr, name);
}
