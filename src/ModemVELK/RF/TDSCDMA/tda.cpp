#include "ModemVELK/RF/TDSCDMA/tda.h"

#include <algorithm>
#include <cstdarg>
#include <cstdio>

#include "ModemVELK/RF/TDSCDMA/aux_channel.h"
#include "VelkHandle/byte_channel.h"
#include "VelkHandle/handle_table.h"
#include "velk/log.h"

namespace {

struct Frame {
  modem::TdaHeader header;
  std::byte block[kByteChannelLimit - sizeof header];

  unsigned char* bytes() { return reinterpret_cast<unsigned char*>(this); }
};

// How many bytes have come behind the header of a good answer. They hold all that it announces.
std::optional<std::size_t> Transact(const TdaCall& call, FtaCommand code, TdaParam param,
                                    Frame* confirm) {
  Frame command;
  command.header = {static_cast<std::uint16_t>(param.size()), LowByte(code), 0};
  std::ranges::copy(param, command.block);
  int length;
  if (VELK_Aux_InternalGeneralFunction_r(call.channel, call.ms_timeout, command.bytes(),
                                         sizeof command.header + param.size(), confirm->bytes(),
                                         &length) != VELK_SUCCESS) {
    return {};
  }
  length -= sizeof confirm->header;
  if (length < 0 || confirm->header.code != 0 || confirm->header.length > length) return {};
  return length;
}

}  // namespace

void AstPrint(int handle, const char* format, ...) {
  const VELK_HANDLE* const owner = handle < 0 ? nullptr : MHA::Instance().FindHandle(handle);
  if (owner == nullptr || !owner->trace().Info()) return;
  char text[256];
  va_list arguments;
  va_start(arguments, format);
  std::vsnprintf(text, sizeof text, format, arguments);
  va_end(arguments);
  VELK_Print(handle, "TDSCDMA", text);
}

TdaCall::TdaCall(int handle, unsigned ms_timeout)
    : channel(handle < 0 ? int{g_DefaultHandle} : handle, "VELK_Aux_Func_r"),
      ms_timeout(ms_timeout) {}

AST_RESULT AST_SendTdaCommand(const TdaCall& call, FtaCommand code, TdaParam param,
                              TdaResult result) {
  Frame confirm;
  if (Transact(call, code, param, &confirm) != result.size() ||
      confirm.header.length != result.size()) {
    return AST_FAILED;
  }
  std::copy_n(confirm.block, result.size(), result.begin());
  return AST_SUCCESS;
}

std::optional<std::size_t> SendTdaQuery(const TdaCall& call, FtaCommand code, TdaResult room) {
  Frame confirm;
  if (!Transact(call, code, {}, &confirm) || confirm.header.length > room.size()) return {};
  std::copy_n(confirm.block, confirm.header.length, room.begin());
  return confirm.header.length;
}

AST_RESULT ResetAndSend(const TdaCall& call, modem::TdaResetMode mode, FtaCommand code,
                        TdaParam param, TdaResult result) {
  const AST_RESULT reset = AST_SendTdaCommand(call, FTA_RFCAL_TL1_RESET, modem::TdaReset{mode});
  return reset != AST_SUCCESS ? reset : AST_SendTdaCommand(call, code, param, result);
}
