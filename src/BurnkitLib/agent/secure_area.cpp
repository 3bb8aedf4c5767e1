#include "BurnkitLib/agent/secure_area.h"

#include <algorithm>
#include <array>

#include "BurnkitLib/agent/agent_exchange.h"
#include "BurnkitLib/agent/command_codes.h"
#include "BurnkitLib/agent/unexported.h"
#include "BurnkitLib/images/rom_checksum.h"
#include "CommonUtility/bit_picture.h"

namespace burnkit {
namespace {

// A piece of the agent's work, which it confirms or refuses. It has two step numbers.
void Await(AgentExchange& x, STATUS_E step, const char* work,
           std::source_location where = std::source_location::current()) {
  if (x.ok()) FuncTrace(TraceKind::kDebug, where).Print("%s ...", work);
  x.Permission(step, step + 1);
}

// False also when the flash has nothing to be authenticated, which is no failure.
bool FindsSecInfo(AgentExchange& x) {
  if (x.Read8(2) == ACK) return true;
  const STATUS_E status = static_cast<STATUS_E>(x.Read32(3));
  if (status == S_DA_HANDSET_SEC_INFO_NOT_FOUND || status == S_DA_BYPASS_POST_PROCESS) {
    FuncTrace(TraceKind::kWarn)
        .Print("\"%s\"(%d), bypass post-process!", StatusToString(status), status);
  } else {
    x.Refused(status, 3);
  }
  return false;
}

void GenerateMacs(DA_cmd& da, AgentExchange& x, const Burnkit_PostProcess_Arg& arg) {
  Await(x, 5, "calculate SEC_INFO hash value");
  x.Do(10, [&] {
    AgentExchange hash(da);
    Await(hash, 8, "calculate SEC_RO hash value");
    return MapFailure(hash.result(), 10);
  });
  if (x.ok() && arg.m_cb_post_process_init) {
    arg.m_cb_post_process_init(arg.m_cb_post_process_init_arg);
  }
  const int count = x.Read8(11);
  if (x.ok()) FuncTrace().Print("CODE_MAC_NUM(%d).  ", count);
  // Erasing and writing count as two more.
  const auto tell = [&](int done) {
    if (!x.ok() || !arg.m_cb_post_process) return;
    arg.m_cb_post_process(static_cast<uint8_t>(100 * done / (count + 2)),
                          arg.m_cb_post_process_arg);
  };
  for (int i = 0; i < count && x.ok(); ++i) {
    x.Read8(12);
    if (x.result() == 12)
      FuncTrace(TraceKind::kError).Print("calculate CODE_MAC[%d] timeout!  ", i);
    tell(i + 1);
  }
  Await(x, 13, "backup data from flash to ram");
  Await(x, 15, "wait for ack");
  Await(x, 17, "erase flash");
  tell(count + 1);
  Await(x, 19, "update MAC to flash");
  tell(count + 2);
  x.Status(21);
}

void Discard(AgentExchange& x, uint32_t length) {
  std::array<uint8_t, 4096> piece;
  while (length != 0 && x.ok()) {
    const uint32_t size = std::min<uint32_t>(length, piece.size());
    x.Read(6, piece.data(), size);
    length -= size;
  }
}

}  // namespace

STATUS_E CMD_PostProcess(DA_cmd& da, const Burnkit_PostProcess_Arg& arg) {
  FuncTrace().Print("send DA_POST_PROCESS(0x%02X).", DA_POST_PROCESS);
  AgentExchange x(da);
  x.Write8(1, DA_POST_PROCESS);
  const uint8_t answer = x.Read8(2);
  if (x.ok() && answer != ACK) {
    FuncTrace(TraceKind::kWarn)
        .Print("No MAC needed been generated!! (%x), bypass post-process!", answer);
    return S_DONE;
  }
  const uint32_t rounds = x.Read32(3);
  if (x.ok()) FuncTrace().Print("Start to Generate MACs %u times ...", rounds);
  for (uint32_t round = 0; round < rounds && FindsSecInfo(x); ++round) GenerateMacs(da, x, arg);
  return x.result();
}

STATUS_E CMD_UpdateBurnkitCfg(DA_cmd& da, uint32_t bit_ctrl) {
  FuncTrace().Print("send DA_UPDATE_BURNKIT_CFG_CMD(0x%02X). send BIT_CTRL(0x%08X)=\"%s\". ",
                    DA_UPDATE_BURNKIT_CFG_CMD, bit_ctrl, FormatBitRangeString(bit_ctrl).c_str());
  AgentExchange x(da);
  x.Write8(1, DA_UPDATE_BURNKIT_CFG_CMD);
  Await(x, 2, "wait for command allowance check");
  x.Write32(5, bit_ctrl);
  if (x.Read8(6) != ACK && x.ok()) {
    FuncTrace().Print("status is no changed, bypass update to flash!");
    return S_DONE;
  }
  Await(x, 7, "backup data from flash to ram");
  Await(x, 10, "wait for ack");
  Await(x, 13, "erase flash");
  Await(x, 16, "update to flash");
  return x.result();
}

STATUS_E CMD_SecRO_GetInfo(DA_cmd& da, SecROInfo* info) {
  FuncTrace().Print("send DA_SEC_RO_GET_INFO_CMD(0x%02X).", DA_SEC_RO_GET_INFO_CMD);
  AgentExchange x(da);
  x.Write8(1, DA_SEC_RO_GET_INFO_CMD);
  Await(x, 2, "wait for SEC_RO status check");
  *info = {x.Read32(5), x.Read32(6)};
  if (x.ok())
    FuncTrace().Print("SEC_RO_ADDR(0x%08X) SEC_RO_LEN(0x%08X)", info->address, info->length);
  return x.result();
}

STATUS_E CMD_SecRO_Read(DA_cmd& da, std::span<uint8_t> buffer, uint32_t* length) {
  FuncTrace().Print("send DA_SEC_RO_READ_CMD(0x%02X).", DA_SEC_RO_READ_CMD);
  *length = 0;
  AgentExchange x(da);
  x.Write8(1, DA_SEC_RO_READ_CMD);
  Await(x, 2, "wait for SEC_RO status check");
  const uint32_t size = x.Read32(5);
  if (size > buffer.size()) {
    FuncTrace(TraceKind::kError)
        .Print("SEC_RO_LEN(%u) exceeds p_sec_ro(%p)[%zu] buffer!", size, buffer.data(),
               buffer.size());
    Discard(x, size);
    x.Read16(7);
    return x.ok() ? S_BUF_SIZE_TOO_SMALL : x.result();
  }
  if (size != 0) x.Read(6, buffer.data(), size);
  const uint16_t told = x.Read16(7);
  if (!x.ok()) return x.result();
  *length = size;
  const uint16_t own = CalcCheckSum16(buffer.first(size));
  if (own == told) return S_DONE;
  FuncTrace(TraceKind::kError).Print("PC_CHKSUM(0x%04X) != DA_CHKSUM(0x%04X).  ", own, told);
  return S_UART_CHKSUM_ERROR;
}

STATUS_E CMD_SecRO_Write(DA_cmd& da, std::span<const uint8_t> data) {
  if (data.empty() || data.size() > UINT32_MAX) return S_INVALID_ARGUMENTS;
  const uint32_t length = static_cast<uint32_t>(data.size());
  FuncTrace().Print("send DA_SEC_RO_WRITE_CMD(0x%02X). send SEC_RO_LEN(0x%08X)=%u   ",
                    DA_SEC_RO_WRITE_CMD, length, length);
  AgentExchange x(da);
  x.Write8(1, DA_SEC_RO_WRITE_CMD);
  x.Write32(2, length);
  Await(x, 3, "wait for SEC_RO status check");
  Await(x, 6, "backup data from flash to ram");
  x.Ack(8, 9);
  x.Write(10, data.data(), length);
  x.Write16(11, CalcCheckSum16(data));
  Await(x, 12, "wait for chksum comparison");
  Await(x, 14, "erase flash");
  Await(x, 17, "update to flash");
  return x.result();
}

}  // namespace burnkit
