#include <cinttypes>

#include "ApVELK/WiFi/wifi.h"
#include "ApVELK/workflow.h"

namespace {

using ap_id::FT_WM_WIFI_REQ;

constexpr ConfirmRoute kRoutes[] = {{ap_id::FT_WM_WIFI_CNF, "WmWifi_Cnf", "type"}};

constexpr SupportRow kSupport[] = {
    {"SP_VELK_WIFI_Set_Chip_CalIdx", FT_WM_WIFI_REQ, ap::AP_FT_WIFI_CMD_SET_CHIP_IDX},
    {"SP_VELK_WIFI_Query_Chip_Info", FT_WM_WIFI_REQ, ap::AP_FT_WIFI_CMD_QUERY_CHIP_INFO},
};

}  // namespace

extern const Family kApWifi{.name = "Wi-Fi", .ap = kRoutes, .support = kSupport};

VELK_RESULT CheckWifiRecordLength(const CVELKFunLogSentry& call, const WifiOperation& operation,
                                  std::uint64_t length) {
  if (length <= operation.longest_request) return VELK_SUCCESS;
  call.trace().Error().Print("Record length fail! Len: %" PRIu64, length);
  return VELK_FAILED;
}

VELK_RESULT SendWifiRecord(const CVELKFunLogSentry& call, const WifiOperation& operation,
                           unsigned ms_timeout, std::string_view record, std::string* answer) {
  return Exchange(call,
                  ApCommand(FT_WM_WIFI_REQ, ap_id::FT_WM_WIFI_CNF, operation.code, operation.leaf))
      .Then([&] { return CheckWifiRecordLength(call, operation, record.size()); })
      .PutPeerBytes(record)
      .Wait(AtLeastMinimum(ms_timeout))
      .ExpectSet("drv_status", "m_drvStatus != One  m_drvStatus(0). ")
      .Then([&](Exchange& exchange) {
        const std::string_view data = exchange.answer().payload();
        if (data.size() > operation.longest_answer)
          return exchange.RefusePeer(operation.longest_answer);
        if (answer != nullptr) *answer = data;
        return VELK_SUCCESS;
      });
}
