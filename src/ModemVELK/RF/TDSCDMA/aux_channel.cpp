#include "ModemVELK/RF/TDSCDMA/aux_channel.h"

#include <cstring>

#include "ModemVELK/RF/TDSCDMA/tda_trace.h"
#include "VelkHandle/byte_channel.h"
#include "VelkHandle/family.h"
#include "messages/modem/codes/misc.h"
#include "messages/modem/rf_tdscdma.h"

namespace {

constexpr ConfirmRoute kRoutes[] = {{modem_id::FT_AUX_CNF, "AUX_Cnf", "type"}};
constexpr SupportRow kSupport[] = {{"VELK_Aux_Func", modem_id::FT_AUX_REQ, FT_AUX_OP_BASIC}};
constexpr Message kAuxBytes{modem_id::FT_AUX_REQ, modem_id::FT_AUX_CNF, FT_AUX_OP_BASIC};

// A command or its answer. The block ends with the bytes, whatever the header says.
struct TdaFrame {
  modem::TdaHeader header;
  std::string_view block;
};

std::optional<TdaFrame> FrameOf(std::string_view bytes) {
  TdaFrame frame;
  if (bytes.size() < sizeof frame.header) return {};
  std::memcpy(&frame.header, bytes.data(), sizeof frame.header);
  frame.block = bytes.substr(sizeof frame.header, frame.header.length);
  return frame;
}

void TraceCommand(const Exchange& exchange, std::string_view bytes) {
  const auto line = exchange.trace().Info();
  const auto command = FrameOf(bytes);
  if (!line || !command) return;
  line.Print("%s: --- Interpret TDA CMD:len:%d type:%d ---", exchange.function(),
             command->header.length, command->header.code);
  Internal_TranslateTDACMD(exchange.trace(), command->header.code, command->block);
}

void TraceConfirm(const Exchange& exchange, std::string_view command_bytes,
                  std::string_view bytes) {
  const auto line = exchange.trace().Info();
  const auto command = FrameOf(command_bytes), confirm = FrameOf(bytes);
  if (!line || !command || !confirm) return;
  line.Print("%s: --- Interpret TDA CNF:len:%d ret_code:%d(0:OK) ---", exchange.function(),
             confirm->header.length, confirm->header.code);
  if (confirm->block.empty()) return;
  Internal_TranslateTDACNF(exchange.trace(), command->header.code, confirm->block);
}

std::string_view View(const unsigned char* data, int length) {
  return std::string_view(reinterpret_cast<const char*>(data), length);
}

}  // namespace

extern const Family kTdscdmaRf{.name = "TD-SCDMA radio", .modem = kRoutes, .support = kSupport};

VELK_RESULT VELK_Aux_InternalGeneralFunction_r(const CVELKFunLogSentry& call, unsigned ms_timeout,
                                               const unsigned char* data_in, int data_in_len,
                                               unsigned char* data_out, int* data_out_len) {
  Exchange exchange(call, kAuxBytes);
  return exchange.Then([&] {
    if (data_in == nullptr || data_in_len < 1 || data_in_len > kByteChannelLimit) {
      exchange.trace().Error().Print(
          "%s(): invalid arguments! , data_in (%p), data_in_len(%d) is invalid.", call.function(),
          static_cast<const void*>(data_in), data_in_len);
      return VELK_INVALID_ARGUMENTS;
    }
    // A copy, for a caller may have the answer written over his command.
    const std::string command(View(data_in, data_in_len));
    if (const VELK_RESULT result = exchange.Need(data_out, data_out_len)) return result;
    TraceCommand(exchange, command);
    if (const VELK_RESULT result = exchange.PutPeerBytes(command).Wait(Effective(ms_timeout))) {
      return result;
    }
    const VELK_RESULT result =
        GetChannelBytes(exchange, "cnf", std::span(data_out, kByteChannelLimit), data_out_len);
    TraceConfirm(exchange, command, View(data_out, *data_out_len));
    return result;
  });
}

VELK_RESULT VELK_Aux_Func_r(int handle, int ms_timeout, const unsigned char* data_in,
                            int data_in_len, unsigned char* data_out, int* data_out_len) {
  return VELK_Aux_InternalGeneralFunction_r({handle, __func__}, ms_timeout, data_in, data_in_len,
                                            data_out, data_out_len);
}
