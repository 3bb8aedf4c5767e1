// The families that these tests know.
#include "VelkHandle/family.h"

namespace {

VELK_CNF_ERR_CODE RefuseAll(VELK_HANDLE&, const Confirm&) { return VELK_CNF_DECODE_PEER_FAIL; }

constexpr ConfirmRoute kRadioRoutes[] = {{92, "_LTE_ERF_Cnf", "type"}};
constexpr ConfirmRoute kOtherRoutes[] = {
    {3, "ProcessRegRead_cnf"},
    {52, "GetTargetVerInfo_Cnf", nullptr, 460},
    {124, "GetModemVerInfo_Cnf", nullptr, 0, RefuseAll},
};
constexpr Family kRadio{.name = "radio", .modem = kRadioRoutes};
constexpr Family kOther{.name = "other", .modem = kOtherRoutes};

}  // namespace

std::span<const Family* const> Families() {
  static constexpr const Family* kFamilies[] = {&kRadio, &kOther};
  return kFamilies;
}
