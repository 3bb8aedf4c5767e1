// What a modem does, and why it has stopped.
#include "ApVELK/Modem/modem.h"

VELK_RESULT SP_VELK_MODEM_Get_ModemState_r(int handle, unsigned ms_timeout,
                                           const MODEM_GET_MODEMSTATE_REQ* req,
                                           MODEM_GET_MODEMSTATE_CNF* cnf) {
  std::uint8_t state;
  return Exchange(handle, __func__,
                  ModemCommand(ap::FT_MODEM_OP_GET_MODEMSTATE, "CWFMODEMGetModemState"))
      .Need(req, cnf)
      .Put("cmd.get_modem_state_req", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Get("result.get_modem_mode_cnf.mode", &state)
      .Then([&] { cnf->state = static_cast<MODEM_STATE>(state); });
}

VELK_RESULT SP_VELK_MODEM_Get_EEInfo_r(int handle, unsigned ms_timeout,
                                       const MODEM_GET_EEINFO_REQ* req, MODEM_GET_EEINFO_CNF* cnf) {
  return Exchange(handle, __func__, ModemCommand(ap::FT_MODEM_OP_GET_EEINFO, "CWFMODEMGetEEInfo"))
      .Need(req, cnf)
      .Put("cmd.get_eeinfo_req", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Get("result.get_eeinfo_cnf", cnf);
}
