// What happens when a tool leaves out arguments. Any function may fail then, but must return. None
// succeeds that had something to tell.
#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <string>
#include <string_view>
#include <type_traits>

#include "burnkit.h"
#include "simulator/chip/files.h"
#include "sp_velk.h"
#include "support/scratch_folder.h"
#include "velk.h"

namespace {

struct Handle {};
// A new one for each call, as some change it.
template <class Type, STATUS_E Create(Type**), STATUS_E Destroy(Type**)>
class Created : Handle {
 public:
  Created() { Create(&handle_); }
  ~Created() { Destroy(&handle_); }
  operator Type*() { return handle_; }

 private:
  Type* handle_ = nullptr;
};

class LoadedLayout : public Created<DL_HANDLE, DL_Create, DL_Destroy> {
 public:
  LoadedLayout() { DL_LoadScatter(*this, path.c_str(), nullptr); }

  static inline std::string path;
};

template <class Parameter>
struct Given {
  operator Parameter() const { return Parameter(); }
};
template <>
struct Given<DL_HANDLE*> : LoadedLayout {};
template <>
struct Given<DL_HANDLE_LIST*> : Created<DL_HANDLE_LIST, DL_CreateList, DL_DestroyList> {};
template <>
struct Given<DA_HANDLE*> : Created<DA_HANDLE, DA_Create, DA_Destroy> {};
template <>
struct Given<RB_HANDLE*> : Created<RB_HANDLE, RB_Create, RB_Destroy> {};
template <>
struct Given<AUTH_HANDLE*> : Created<AUTH_HANDLE, AUTH_Create, AUTH_Destroy> {};
template <>
struct Given<SCERT_HANDLE*> : Created<SCERT_HANDLE, SCERT_Create, SCERT_Destroy> {};
template <>
struct Given<IMGDEC_HANDLE*> : Created<IMGDEC_HANDLE, IMGDEC_Create, IMGDEC_Destroy> {};

// Whether a function tells something through such a parameter.
template <class Parameter>
constexpr bool kIsResult = false;
template <class Record>
constexpr bool kIsResult<Record*> =
    !std::is_const_v<Record> && !std::is_void_v<Record> && !std::is_function_v<Record> &&
    !std::is_base_of_v<Handle, Given<Record*>>;

// The results of these are all optional.
constexpr std::string_view kTellsNothing[] = {
    "Brom_GetDLLInfo",
    "Brom_GetDLLVer",
    "Burnkit_IsToStop",
    "DL_BL_IsReady",
    "DL_GetRemoteGetFileLen_Callback",
    "DL_GetRemoteReadFile_Callback",
    "DL_SetStopLoadFlag",
    "SP_VELK_NVRAM_SWC_Get_Database_Compare_Result",
    "SP_VELK_NVRAM_SWC_Get_Database_Compare_Result_r",
    "VELK_C2K_GetDLLVer",
    "VELK_NVRAM_SWC_Get_Database_Compare_Result",
    "VELK_NVRAM_SWC_Get_Database_Compare_Result_r",
};

// Some calls switch the log on, and those behind them would fill the output.
void Reset() {
  VELK_DebugOff();
  VELK_Init(nullptr);
}

template <class Result, class... Parameter>
void Call(std::string_view name, Result (*function)(Parameter...)) {
  Reset();
  function(Parameter()...);
  Reset();
  if constexpr (std::is_same_v<Result, int> && (kIsResult<Parameter> || ...)) {
    const int result = function(Given<Parameter>()...);
    EXPECT_EQ(result == 0, std::ranges::count(kTellsNothing, name) != 0) << name;
  } else {
    function(Given<Parameter>()...);
  }
}
void Call(std::string_view, STATUS_E (*retired)(...)) { retired(); }

TEST(ArgumentsTest, MayBeLeftOut) {
  const ScratchFolder folder;
  setenv("XDG_STATE_HOME", folder.path().c_str(), 1);
  LoadedLayout::path =
      folder.Write("layout.txt", simulator::chip::Layout{{{"BOOT", "boot.img", 4096}}}.Text());
#include "all_functions.inc"
}

}  // namespace
