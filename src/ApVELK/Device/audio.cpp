#include "ApVELK/Device/unexported.h"

#include "ApVELK/workflow.h"
#include "messages/ap/codes/audio.h"
#include "sp_velk/device.h"

namespace {

constexpr Message AudioCommand(std::uint32_t operation, const char* leaf = nullptr) {
  return ApCommand(ap_id::FT_L4AUD_REQ, ap_id::FT_L4AUD_CNF, operation, leaf);
}

constexpr ConfirmRoute kRoutes[] = {{ap_id::FT_L4AUD_CNF, "AudioTest_Cnf", "l4aud_op"}};

}  // namespace

extern const Family kApAudio{.name = "the phone's speakers", .ap = kRoutes};

VELK_RESULT SP_VELK_Audio_Receiver_Test_r(int handle, unsigned ms_timeout,
                                          const Audio_Receiver_Test* req) {
  return Exchange(handle, __func__, AudioCommand(ap::kReceiverTest))
      .Put("req.receiver_test", req)
      .Wait(Exactly(ms_timeout));
}

VELK_RESULT SP_VELK_Audio_LoudSpk_Test_r(int handle, unsigned ms_timeout,
                                         const Audio_LoudSpk_Test* req) {
  return Exchange(handle, __func__, AudioCommand(ap::kLoudspeakerTest))
      .Put("req.loudspk_test", req)
      .Wait(Exactly(ms_timeout));
}

VELK_RESULT SP_VELK_Audio_GetSupportAfeRegAccess_r(int handle, unsigned ms_timeout) {
  return Exchange(handle, __func__,
                  AudioCommand(ap::kAfeRegisterAccess, "CWFAudioGetSupportAfeRegAccess"))
      .Wait(AtLeastMinimum(ms_timeout));
}
