#include "ApVELK/Device/unexported.h"

#include "ApVELK/workflow.h"
#include "messages/ap/codes/camera.h"

namespace {

constexpr Message GammaCommand(std::uint32_t operation, const char* leaf = nullptr) {
  return ApCommand(ap_id::FT_GAMMA_REQ, ap_id::FT_GAMMA_CNF, operation, leaf);
}

constexpr ConfirmRoute kRoutes[] = {{ap_id::FT_GAMMA_CNF, "GAMMA_Cnf", "type"}};

}  // namespace

extern const Family kApGamma{.name = "the phone's display", .ap = kRoutes};

VELK_RESULT SP_VELK_GAMMA_PQ_ONOFF_r(int handle, unsigned ms_timeout,
                                     const GAMMA_PQ_ONOFF_REQ* req) {
  return Exchange(handle, __func__, GammaCommand(ap::kGammaPqOnOff, "CWFGAMMAPQOnOff"))
      .Put("cmd.pq_onoff_ctl", req)
      .Wait(AtLeastMinimum(ms_timeout));
}

VELK_RESULT SP_VELK_GAMMA_SET_DISP_PATTERN_r(int handle, unsigned ms_timeout,
                                             const GAMMA_PATTERN_REQ* req) {
  return Exchange(handle, __func__, GammaCommand(ap::kGammaSetPattern, "CWFGAMMASetDispPattern"))
      .Put("cmd.ink_rgb", req)
      .Wait(AtLeastMinimum(ms_timeout));
}

VELK_RESULT SP_VELK_GAMMA_SET_LUT_SIZE_r(int handle, unsigned ms_timeout,
                                         const GAMMA_LUT_SIZE_REQ* req) {
  return Exchange(handle, __func__, GammaCommand(ap::kGammaSetLutSize, "CWFGAMMASetLutSize"))
      .Put("cmd.lut_size", req)
      .Wait(AtLeastMinimum(ms_timeout));
}

VELK_RESULT SP_VELK_GAMMA_WRITE_LUT_r(int handle, unsigned ms_timeout, const GAMMA_LUT_REQ* req) {
  return Exchange(handle, __func__, GammaCommand(ap::kGammaWriteLut, "CWFGAMMAWriteLut"))
      .Put("cmd.lut_rgb", req, {LeftOut("lut")})
      .PutData([=](RequestData& data) { data.AppendBytes(std::span(req->lut)); })
      .Wait(AtLeastMinimum(ms_timeout));
}

VELK_RESULT SP_VELK_GAMMA_WRITE_LUT_FINISH_r(int handle, unsigned ms_timeout,
                                             const GAMMA_LUT_FINISH_REQ* req) {
  return Exchange(handle, __func__, GammaCommand(ap::kGammaFinishLut, "CWFGAMMAWriteLutFinish"))
      .Put("cmd.lut_save_index", req)
      .Wait(AtLeastMinimum(ms_timeout));
}

VELK_RESULT SP_VELK_GAMMA_WRITE_GAIN_r(int handle, unsigned ms_timeout, const GAMMA_GAIN_REQ* req) {
  return Exchange(handle, __func__, GammaCommand(ap::kGammaWriteGain, "CWFGAMMAWriteGain"))
      .Put("cmd.gain_rgb", req)
      .Wait(AtLeastMinimum(ms_timeout));
}

VELK_RESULT SP_VELK_GAMMA_READ_CHECKSUM_r(int handle, unsigned ms_timeout,
                                          GAMMA_CHECKSUM_CNF* cnf) {
  return Exchange(handle, __func__, GammaCommand(ap::kGammaReadChecksum, "CWFGAMMAReadCheckSum"))
      .Need(cnf)
      .Wait(AtLeastMinimum(ms_timeout))
      .Get("result.status_return_checksum", cnf)
      .Then([=](Exchange& exchange) {
        exchange.trace().Info().Print("GAMMA_STATUS_RETURN_CHECKSUM checksum=%d", cnf->checksum);
      });
}
