#include "VelkHandle/nvram_struct_size.h"
#include "VelkHandle/velk_handle.h"

VELK_RESULT GetStructSizeByNvramDb(const VELK_HANDLE& handle, const char* name, int* size,
                                   const char* caller) {
  if (handle.members().GetStructSizeByNvramDb(name, size, caller) == 0) return VELK_SUCCESS;
  handle.trace().Error().Print("%s(): can not get DataFormat of %s from VELK_HANDLE::g_idb_nvram",
                               caller, name);
  return VELK_INTERNAL_DB_ERROR;
}
