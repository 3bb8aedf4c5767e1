// The phone's flash memory and its partitions.
#include "ApVELK/workflow.h"
#include "messages/ap/codes/storage.h"
#include "sp_velk/connect.h"
#include "sp_velk/storage.h"

namespace {

constexpr std::uint8_t kSign = '0';  // every request has it

struct EmmcOrder {
  ap::ApEmmcOperation operation;
  const char* leaf;
  const char* sign;
  const char* status;
};
constexpr EmmcOrder kClear{ap::FT_EMMC_OP_CLEAR, "CWFEMMCClearValue", "cmd.clear_req.sign",
                           "result.clear_cnf.status"};
constexpr EmmcOrder kFormatCard{ap::FT_EMMC_OP_FORMAT_TCARD, "CWFEMMCFormatTCard",
                                "cmd.format_tcard_req.sign", "result.format_tcard_cnf.status"};
constexpr EmmcOrder kClearWithoutCard{
    ap::FT_EMMC_OP_CLEAR_WITHOUT_TCARD, "CWFEMMCClearValueWithoutTCard",
    "cmd.clear_without_tcard_req.sign", "result.clear_without_tard_cnf.status"};
constexpr EmmcOrder kUnmount{ap::FT_EMMC_OP_UNMOUNT, "CWFUnmount", "cmd.unmount_req.sign",
                             "result.unmount_cnf.status"};

constexpr ConfirmRoute kRoutes[] = {{ap_id::FT_EMMC_CNF, "EMMC_Cnf", "type"}};

constexpr SupportRow kSupport[] = {
    {"SP_VELK_Unmount_Data", ap_id::FT_EMMC_REQ, ap::FT_EMMC_OP_UNMOUNT}};

VELK_RESULT Order(const CVELKFunLogSentry& call, unsigned ms_timeout, const EmmcOrder& order,
                  std::uint8_t* status) {
  return Exchange(call,
                  ApCommand(ap_id::FT_EMMC_REQ, ap_id::FT_EMMC_CNF, order.operation, order.leaf))
      .Need(status)
      .Put(order.sign, kSign)
      .Wait(AtLeastMinimum(ms_timeout))
      .Get(order.status, status);
}

VELK_RESULT ClearAndReboot(int handle, const char* function, unsigned ms_timeout,
                           const EmmcOrder& order, std::uint8_t* status) {
  const VELK_RESULT result = Order({handle, function}, ms_timeout, order, status);
  return result == VELK_SUCCESS && *status == 1 ? SP_VELK_CloseComPortReboot_r(handle) : result;
}

}  // namespace

extern const Family kApEmmc{.name = "the phone's flash", .ap = kRoutes, .support = kSupport};

VELK_RESULT SP_VELK_ClearValue_r(int handle, unsigned ms_timeout, uint8_t* status) {
  return ClearAndReboot(handle, __func__, ms_timeout, kClear, status);
}

VELK_RESULT SP_VELK_ClearValue_WithoutTCard_r(int handle, unsigned ms_timeout, uint8_t* status) {
  return ClearAndReboot(handle, __func__, ms_timeout, kClearWithoutCard, status);
}

VELK_RESULT SP_VELK_ClearValueEx_r(int handle, unsigned ms_timeout, uint8_t* status) {
  return Order({handle, __func__}, ms_timeout, kClear, status);
}

VELK_RESULT SP_VELK_ClearValue_WithoutTCardEx_r(int handle, unsigned ms_timeout, uint8_t* status) {
  return Order({handle, __func__}, ms_timeout, kClearWithoutCard, status);
}

VELK_RESULT SP_VELK_EMMC_FormatTCard_r(int handle, unsigned ms_timeout, uint8_t* status) {
  return Order({handle, __func__}, ms_timeout, kFormatCard, status);
}

VELK_RESULT SP_VELK_Unmount_Data_r(int handle, unsigned ms_timeout, uint8_t* status) {
  return Order({handle, __func__}, ms_timeout, kUnmount, status);
}
