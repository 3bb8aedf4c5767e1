// The phone's memory card, chip and pins.
#include "ApVELK/workflow.h"
#include "sp_velk/device.h"

namespace {

constexpr std::size_t kChipIdSize = 16;

constexpr ConfirmRoute kRoutes[] = {
    {ap_id::FT_SDCARD_CNF, "Simple_Cmd_Cnf"},
    {ap_id::FT_GPIO_CNF, "Simple_Cmd_Cnf"},
    {ap_id::FT_GET_CHIPID_CNF, "Simple_Cmd_Cnf"},
};

VELK_RESULT CheckChipIdStatus(Exchange& exchange) {
  std::uint32_t status;
  exchange.answer().Get("status", &status);
  if (status != VELK_NOT_IMPLEMENTED) return CheckSimpleStatus(exchange);
  exchange.trace().Error().Print("[AP_VELK] %s VELK_NOT_SUPPORT: cnf.status(%d).",
                                 exchange.function(), status);
  return VELK_NOT_IMPLEMENTED;
}

}  // namespace

extern const Family kApDevice{.name = "the phone's parts", .ap = kRoutes};

VELK_RESULT SP_VELK_SDCARD_Query_r(int handle, unsigned ms_timeout, const FT_SDCARD_REQ* req,
                                   FT_SDCARD_CNF* cnf) {
  return Exchange(handle, __func__, Unjudged(SimpleCommand(ap_id::FT_SDCARD_REQ)))
      .NeedFirst(req, cnf)
      .Put(req)
      .Wait(Exactly(ms_timeout))
      .Get({}, cnf, {Called("m_status", "status")})
      .Then(CheckSimpleStatus);
}

VELK_RESULT SP_VELK_GpioCtrl_r(int handle, unsigned ms_timeout, const GPIO_REQ* req,
                               GPIO_CNF* cnf) {
  return Exchange(handle, __func__, Unjudged(SimpleCommand(ap_id::FT_GPIO_REQ)))
      .NeedFirst(req, cnf)
      .Ask(req, Exactly(ms_timeout), cnf)
      .Then(CheckSimpleStatus);
}

VELK_RESULT SP_VELK_GetChipID_r(int handle, unsigned ms_timeout, uint8_t* chip_id) {
  return Exchange(handle, __func__, Unjudged(SimpleCommand(ap_id::FT_GET_CHIPID_REQ)))
      .NeedFirst(chip_id)
      .Wait(Exactly(ms_timeout))
      .Then(CheckChipIdStatus)
      .Get("chipId", std::span(chip_id, kChipIdSize))
      .Then([=] { chip_id[kChipIdSize] = 0; });
}

// --- Tools call these, and expect nothing of them.

VELK_RESULT SP_VELK_ReadUuid_r(int, unsigned, void*, void*) { return VELK_SUCCESS; }
VELK_RESULT SP_VELK_WriteUuid_r(int, unsigned, void*, void*) { return VELK_SUCCESS; }
VELK_RESULT SP_VELK_Btldr_Flash_Ver_r(int, unsigned, void*) { return VELK_SUCCESS; }
VELK_RESULT SP_VELK_EciPortTest_r(int, unsigned, void*) { return VELK_SUCCESS; }
VELK_RESULT SP_VELK_SendMDCmd_r(int, unsigned, void*) { return VELK_SUCCESS; }
VELK_RESULT SP_VELK_Clean_Boot_r(int, unsigned) { return VELK_SUCCESS; }
VELK_RESULT SP_VELK_Mode_Lock_r(int, unsigned) { return VELK_SUCCESS; }
VELK_RESULT SP_VELK_Nvram2Bin_r(int, unsigned) { return VELK_SUCCESS; }
