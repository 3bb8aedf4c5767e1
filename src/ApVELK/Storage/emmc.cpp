// The phone's flash memory and its partitions.
#include "ApVELK/workflow.h"
#include "messages/ap/codes/storage.h"
#include "sp_velk/storage.h"

namespace {

constexpr std::uint8_t kSign = '0';  // every request has it

// The family CWFEMMC, with its AP_EMMC_ConfirmHolder.
constexpr Message EmmcCommand(ap::ApEmmcOperation operation, const char* leaf) {
  return ApCommand(ap_id::FT_EMMC_REQ, ap_id::FT_EMMC_CNF, operation, leaf);
}

constexpr ConfirmRoute kRoutes[] = {{ap_id::FT_EMMC_CNF, "EMMC_Cnf", "type"}};

constexpr SupportRow kSupport[] = {
    {"SP_VELK_Unmount_Data", ap_id::FT_EMMC_REQ, ap::FT_EMMC_OP_UNMOUNT}};

}  // namespace

extern const Family kApEmmc{.name = "the phone's flash", .ap = kRoutes, .support = kSupport};

VELK_RESULT SP_VELK_Unmount_Data_r(int handle, unsigned ms_timeout, uint8_t* status) {
  return Exchange(handle, __func__, EmmcCommand(ap::FT_EMMC_OP_UNMOUNT, "CWFUnmount"))
      .Need(status)
      .Put("cmd.unmount_req.sign", kSign)
      .Wait(AtLeastMinimum(ms_timeout))
      .Get("result.unmount_cnf.status", status);
}
