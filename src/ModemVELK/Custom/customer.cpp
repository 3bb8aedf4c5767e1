#include "ModemVELK/Custom/customer.h"

#include "VelkHandle/byte_channel.h"
#include "VelkHandle/family.h"
#include "messages/modem/codes/customer.h"
#include "velk/customer.h"

namespace {

constexpr ConfirmRoute kRoutes[] = {{modem_id::FT_CUSTOMER_CNF, "CUSTOMER_Cnf", "type"}};
constexpr SupportRow kSupport[] = {
    {"VELK_Customer_Func", modem_id::FT_CUSTOMER_REQ, FT_CUSTOMER_OP_BASIC}};

constexpr char kTraceName[] = "VELK_Cusomer_Func_r";  // as tools look for it
constexpr Message kCustomerBytes{.request = modem_id::FT_CUSTOMER_REQ,
                                 .confirm = modem_id::FT_CUSTOMER_CNF,
                                 .operation = FT_CUSTOMER_OP_BASIC,
                                 .waiter = kTraceName,
                                 .handler = kTraceName};

}  // namespace

extern const Family kCustomer{.name = "customer", .modem = kRoutes, .support = kSupport};

VELK_RESULT VELK_Customer_InternalGeneralFunction_r(const CVELKFunLogSentry& call,
                                                    unsigned ms_timeout,
                                                    const unsigned char* data_in, int data_in_len,
                                                    unsigned char* data_out, int* data_out_len,
                                                    int limit) {
  Exchange exchange(call, kCustomerBytes);
  // The data count before the handle.
  if (data_in == nullptr || data_in_len < 1 || data_in_len > limit) {
    exchange.trace().Error().Print(
        "%s(): invalid arguments! , data_in (%p), data_in_len(%d)[0, %d] is invalid.",
        call.function(), static_cast<const void*>(data_in), data_in_len, limit);
    return VELK_INVALID_ARGUMENTS;
  }
  return exchange.Need(data_out, data_out_len)
      .PutPeerBytes(std::string_view(reinterpret_cast<const char*>(data_in), data_in_len))
      .Wait(Exactly(ms_timeout))
      .Then([&] {
        return GetChannelBytes(exchange, "customer_cnf", std::span(data_out, limit), data_out_len);
      });
}

VELK_RESULT VELK_Customer_Func_r(int handle, int ms_timeout, const unsigned char* data_in,
                                 int data_in_len, unsigned char* data_out, int* data_out_len) {
  return VELK_Customer_InternalGeneralFunction_r({handle, __func__}, ms_timeout, data_in,
                                                 data_in_len, data_out, data_out_len,
                                                 kByteChannelLimit);
}
