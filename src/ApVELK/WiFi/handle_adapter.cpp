#include "ApVELK/WiFi/handle_adapter.h"

#include <mutex>

#include "ApVELK/WiFi/WPDNIC/qx2080.h"
#include "ApVELK/WiFi/WPDNIC/qx2730.h"
#include "ApVELK/WiFi/wifi.h"
#include "VelkHandle/velk_handle.h"

namespace {

struct Chip {
  std::unique_ptr<CAdapter> adapter;
  std::mutex turn;  // held through a whole sequence: calls mustn't mix their registers' changes
};

// It outlasts a disconnect.
class ChosenChip final : public IHandleState {
 public:
  std::shared_ptr<Chip> Get() const {
    const std::lock_guard guard(lock_);
    return chip_;
  }
  void Set(std::shared_ptr<Chip> chip) {
    const std::lock_guard guard(lock_);
    chip_ = std::move(chip);
  }

 private:
  void Reset() override { Set(nullptr); }

  mutable std::mutex lock_;
  std::shared_ptr<Chip> chip_;
};

std::unique_ptr<CAdapter> AdapterFor(std::uint32_t version) {
  if (version == CQX2730::kChipId || version == 0x0200) return std::make_unique<CQX2730>();
  return std::make_unique<CQX2080>();
}

}  // namespace

extern const Family kApWifiChip{.name = "Wi-Fi chip",
                                .make_state = [](VELK_HANDLE&) -> std::unique_ptr<IHandleState> {
                                  return std::make_unique<ChosenChip>();
                                }};

VELK_RESULT WithAdapter(int handle, const char* function, unsigned ms_timeout, bool has_arguments,
                        const std::function<VELK_RESULT(CAdapter&)>& operation) {
  return WifiCall(handle, function, has_arguments, [&](const CVELKFunLogSentry& call) {
    const std::shared_ptr<Chip> chip = call.handle()->Get<ChosenChip>().Get();
    if (chip == nullptr) {
      call.trace().Error().Print("%s(): SP_VELK_WiFi_GetChipVersion hasn't been called", function);
      return VELK_FAILED;
    }
    const std::lock_guard guard(chip->turn);
    chip->adapter->setConnection({&call, ms_timeout});
    return operation(*chip->adapter);
  });
}

VELK_RESULT SP_VELK_WiFi_GetChipVersion_r(int handle, unsigned ms_timeout, uint32_t* version) {
  return WifiCall(handle, __func__, version != nullptr, [&](const CVELKFunLogSentry& call) {
    CQX2730 asking;
    asking.setConnection({&call, ms_timeout});
    const VELK_RESULT result = asking.queryChipVersion(version);
    // The handle may have another owner by now.
    if (result == VELK_CANCELED && call.WasDisconnected()) return result;
    call.handle()->Get<ChosenChip>().Set(std::make_shared<Chip>(AdapterFor(*version)));
    return result;
  });
}
