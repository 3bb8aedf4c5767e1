// Commands that a phone's maker adds.
#include "ApVELK/workflow.h"
#include "VelkHandle/velk_handle.h"
#include "sp_velk/system.h"

namespace {

constexpr std::int32_t kMostData = 60000;

constexpr ConfirmRoute kRoutes[] = {{ap_id::FT_CUSTOMER_CNF, "WmCUSTOMER_Cnf", "type"}};

void TakeData(Exchange& exchange, std::uint8_t* data, std::int32_t* length) {
  const std::string_view told = exchange.answer().payload();
  *length = static_cast<std::int32_t>(told.copy(reinterpret_cast<char*>(data), kMostData));
  if (told.size() > kMostData) {
    exchange.trace().Warning().Print("[AP_VELK] %s(): %zu bytes of the answer are cut to %d.",
                                     exchange.function(), told.size(), kMostData);
  }
}

}  // namespace

extern const Family kApCustomer{.name = "the commands of the phone's maker", .ap = kRoutes};

VELK_RESULT SP_VELK_Customer_Func_r(int handle, unsigned ms_timeout, const uint8_t* data_in,
                                    int32_t data_in_len, int32_t op, uint8_t dummy_in,
                                    uint8_t* dummy_out, uint8_t* data_out, int32_t* data_out_len) {
  const CVELKFunLogSentry call(handle, __func__);
  if (data_in == nullptr || data_in_len < 1 || data_in_len > kMostData) {
    call.trace().Error().Print(
        "[AP_VELK] %s(): invalid arguments! , data_in (%p), data_in_len(%d)[0, 60000] is invalid.",
        __func__, data_in, data_in_len);
    return VELK_INVALID_ARGUMENTS;
  }
  return Exchange(call, ApMessage(ap_id::FT_CUSTOMER_REQ, ap_id::FT_CUSTOMER_CNF, op))
      .NeedFirst(dummy_out, data_out, data_out_len)
      .Put("cmd.m_u1Dummy", dummy_in)
      .PutPeerBytes(std::span(data_in, data_in_len))
      .Wait(Exactly(ms_timeout))
      .Then([=] { *dummy_out = 0, *data_out_len = 0; })
      .Then(CheckOkStatus)
      .Get("result.m_u1Dummy", dummy_out)
      .Then(TakeData, data_out, data_out_len);
}

// --- No transport carries CTI packets, so there is nothing to keep a callback for.

VELK_RESULT SP_VELK_CTI_SetPacketCallback_r(int handle, SP_VELK_CTI_PacketCallback /*callback*/,
                                            void* /*user*/) {
  return CVELKFunLogSentry(handle, __func__).handle() != nullptr ? VELK_SUCCESS
                                                                 : VELK_INVALID_HANDLE;
}

VELK_RESULT SP_VELK_CTI_SendPacketCmd_r(int handle, const uint8_t* /*packet*/, int32_t /*length*/) {
  const CVELKFunLogSentry call(handle, __func__);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  if (call.handle()->link().IsTunnelConnected()) return VELK_SUCCESS;
  call.trace().Error().Print(
      "[AP_VELK] VELK_CTI_SendPacketCmd_r(): VELK_DLL has not connected with target yet! ");
  return VELK_COMMUNICATION_ERROR;
}
