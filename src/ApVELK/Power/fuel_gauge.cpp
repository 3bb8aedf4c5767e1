#include "ApVELK/Power/unexported.h"

#include "ApVELK/workflow.h"
#include "messages/ap/codes/sensors.h"

namespace {

// CheckDriver is the verdict.
constexpr Message BatteryCommand(ap::ApBatteryOperation operation, const char* leaf = nullptr) {
  return Unjudged(
      ApCommand(ap_id::FT_BATT_READ_INFO_REQ, ap_id::FT_BATT_READ_INFO_CNF, operation, leaf));
}

VELK_RESULT CheckDriver(Exchange& exchange, const std::string& result, std::int32_t* status) {
  *status = 0;
  if (CheckOkStatus(exchange) == VELK_SUCCESS)
    exchange.answer().Get(result + ".Drv_Status", status);
  exchange.trace().Info().Print("Drv_Status value=%d", *status);
  return *status != 0 ? VELK_SUCCESS : VELK_FAILED;
}

VELK_RESULT GetThreshold(Exchange& exchange, const std::string& name, std::uint8_t* threshold) {
  return exchange.Get("result.m_rWmSocReadResult." + name, threshold).Then([&] {
    exchange.trace().Info().Print("%s value=%d", name.c_str(), *threshold);
  });
}

}  // namespace

VELK_RESULT SP_VELK_Battery_Read_FW_INFO_r(int handle, unsigned ms_timeout,
                                           const WM_BAT_FW_READ_REQ* req, WM_BAT_FW_READ_CNF* cnf) {
  constexpr const char* kResult = "result.m_rWmFwReadResult";
  return Exchange(handle, __func__, BatteryCommand(ap::WM_BAT_READ_FW_INFO, "CWFBatteryReadFWInfo"))
      .Need(req, cnf)
      .Wait(AtLeastMinimum(ms_timeout))
      .Then([=](Exchange& exchange) { return CheckDriver(exchange, kResult, &cnf->Drv_Status); })
      .Get(kResult, cnf)
      .Then([=](Exchange& exchange) {
        const HandleTrace::Line line = exchange.trace().Info();
        line.Print("BQ27500_FW_Version value=%d", cnf->BQ27500_FW_Version);
        line.Print("BQ27500_Battery_Voltage value=%d", cnf->BQ27500_Battery_Voltage);
        line.Print("BQ27500_DFI_Version value=%d", cnf->BQ27500_DFI_Version);
      });
}

VELK_RESULT SP_VELK_Battery_Read_SOC_r(int handle, unsigned ms_timeout,
                                       const WM_BAT_SOC_READ_REQ* req, WM_BAT_SOC_READ_CNF* cnf) {
  Exchange exchange(handle, __func__, BatteryCommand(ap::WM_BAT_READ_SOC, "CWFBatteryReadSOC"));
  return exchange.Need(cnf)
      .Put("cmd.m_rWmSocReadReq", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Then([&] { return CheckDriver(exchange, "result.m_rWmSocReadResult", &cnf->Drv_Status); })
      .Then([&] {
        switch (req->nReqReadSocType) {
          case 0:
            return GetThreshold(exchange, "BQ27500_SOC_Threshold", &cnf->BQ27500_SOC_Threshold);
          case 1:
            return GetThreshold(exchange, "BQ27500_SOC_ClearThreshold",
                                &cnf->BQ27500_SOC_ClearThreshold);
          default:
            return VELK_SUCCESS;
        }
      });
}

VELK_RESULT SP_VELK_Battery_Write_SOC_r(int handle, unsigned ms_timeout,
                                        const WM_BAT_SOC_WRITE_REQ* req,
                                        WM_BAT_SOC_WRITE_CNF* cnf) {
  Exchange exchange(handle, __func__, BatteryCommand(ap::WM_BAT_WRITE_SOC, "CWFBatteryWriteSOC"));
  return exchange.Need(cnf)
      .Put("cmd.m_rWmSocWriteReq", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Then([&] { return CheckDriver(exchange, "result.m_rWmSocWriteResult", &cnf->Drv_Status); });
}

VELK_RESULT SP_VELK_Battery_Enable_IT_r(int handle, unsigned ms_timeout) {
  std::int32_t status;
  return Exchange(handle, __func__, BatteryCommand(ap::WM_BAT_ENABLE_IT, "CWFBatteryEnableIT"))
      .Wait(AtLeastMinimum(ms_timeout))
      .Then(CheckDriver, "result.m_rWmEnableITResult", &status);
}
