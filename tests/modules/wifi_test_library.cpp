// Stands in for the Wi-Fi test library. Each function sends one command: its name, and then each of
// its arguments as 64 bits. The first four bytes of the answer are its result. The last word that
// it was given a pointer to gets the next four.
#include <cstring>
#include <string>
#include <thread>
#include <type_traits>

#include "sp_velk/wifi_library.h"

namespace {

struct Instance {
  TVQ_Callback callback = nullptr;
  void* context = nullptr;
  WFMSTRoot root{};
};
Instance g_plain;

int32_t Register(void* self, TVQ_Callback callback, void* context) {
  static_cast<Instance*>(self)->callback = callback;
  static_cast<Instance*>(self)->context = context;
  std::this_thread::yield();  // a chance for another thread's registration
  return 1;
}

template <class... Arguments>
int32_t Send(void* self, std::string command, Arguments... arguments) {
  uint32_t* output = nullptr;
  [[maybe_unused]] const auto add = [&]<class Argument>(Argument argument) {
    uint64_t bits = 0;
    std::memcpy(&bits, &argument, sizeof argument);
    command.append(reinterpret_cast<const char*>(&bits), sizeof bits);
    if constexpr (std::is_same_v<Argument, uint32_t*>) output = argument;
  };
  (add(arguments), ...);
  const Instance& instance = *static_cast<Instance*>(self);
  uint32_t answer[375] = {};
  const uint32_t length = instance.callback(
      self == &g_plain ? 0x1234 : 0x11235, reinterpret_cast<uint8_t*>(command.data()),
      static_cast<uint32_t>(command.size()), reinterpret_cast<uint8_t*>(answer), instance.context);
  if (output != nullptr && length != 0) *output = answer[1];
  return length != 0 ? static_cast<int32_t>(answer[0]) : 0;
}

template <const char* kName, class Member>
struct Operation;
template <const char* kName, class... Parameters>
struct Operation<kName, int32_t (*)(void*, Parameters...)> {
  static int32_t OfInstance(void* self, Parameters... arguments) {
    return Send(self, kName, arguments...);
  }
  static int32_t Plain(Parameters... arguments) { return OfInstance(&g_plain, arguments...); }
};

}  // namespace

// clang-format off
#define FOR_EACH(DO) \
  DO(OpenAdapter) DO(CloseAdapter) DO(GetChipCapability) DO(SetTxPath) DO(SetRxPath) \
  DO(SetTxPathv2) DO(SetRxPathv2) DO(SetTxPowerExt) DO(AntSwapSet) DO(AntSwapCap) \
  DO(SetFreqOffsetV3) DO(GetAXRXInfoAll) DO(ResetTxRxCounterBand) DO(GetTxInfo) DO(MacRegWrite) \
  DO(MacRegBulkRead) DO(RfRegReadV2) DO(RfRegBulkReadV2) DO(RfRegWriteV2) DO(SetRUSettings) \
  DO(SetRUSettingsV2_Alias) DO(SetBandMode) DO(DBDCStartTX) DO(ListModeTxSegment) \
  DO(ListModeTxStart) DO(ListModeTxStop) DO(ListModeTxGetStatus) DO(ListModeRxSegment) \
  DO(ListModeRxStart) DO(ListModeRxStop) DO(ListModeRxGetStatus) DO(DBDCStopTX) \
  DO(DBDCStartRXExt) DO(DBDCTXTone) DO(DBDCContinuousTX) DO(DBDCStopRX) DO(DBDCSetChannel) \
  DO(DBDCSetTXContent) DO(GetNVRAMInfo) DO(GetAFactor) DO(GetFreqOffset) DO(GetFreqOffsetC2) \
  DO(SetMaxPacExt)
// clang-format on

// The plain functions have the parameters of the record's. The loader asks for each by a resolver.
#define DEFINE(name)                                          \
  static constexpr char k##name[] = #name;                    \
  using name = Operation<k##name, decltype(WFMSTRoot::name)>; \
  extern "C" auto Resolve##name() { return &name::Plain; }    \
  extern "C" [[gnu::ifunc("Resolve" #name)]] decltype(name::Plain) TVQ_##name;
FOR_EACH(DEFINE)

extern "C" int32_t TVQ_RegisterCallBack(TVQ_Callback callback, void* context) {
  return Register(&g_plain, callback, context);
}

extern "C" WFMSTRoot* createWFMST() {
  auto* const instance = new Instance;
  instance->root.context = instance;
  instance->root.RegisterCallBack = Register;
#define ASSIGN(name) instance->root.name = name::OfInstance;
  FOR_EACH(ASSIGN)
  return &instance->root;
}
