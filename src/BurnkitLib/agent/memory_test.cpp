#include "BurnkitLib/agent/memory_test.h"

#include <algorithm>
#include <vector>

#include "BurnkitLib/agent/agent_exchange.h"
#include "BurnkitLib/agent/command_codes.h"
#include "BurnkitLib/agent/packet_reader.h"
#include "CommonUtility/stop_word.h"

namespace burnkit {
namespace {

constexpr uint32_t kReportTime = 600000;  // the agent tests much between two reports

void TellProgress(const Burnkit_MemoryTest_Arg& arg, uint32_t progress) {
  if (arg.m_cb_progress) arg.m_cb_progress(progress, 0, 0, 0, 0, arg.m_cb_progress_arg);
  FuncTrace().Print("current_progress(0x%08X) ...", progress);
}

// Also the last packet is a full one.
void ReceiveDump(DA_cmd& da, AgentExchange& x, const Burnkit_MemoryTest_Arg& arg, uint8_t* buffer) {
  const uint32_t packet_length = x.Read32(10);
  if (!x.ok()) return;
  FuncTrace().Print("PACKET_LENGTH=0x%08X", packet_length);
  if (!DA_cmd::IsPacketLength(packet_length)) return x.Fail(10);
  std::vector<uint8_t> packet(packet_length + 2);
  PacketReader reader(da, /*check_stop=*/true);
  uint64_t offset = 0;
  while (offset < arg.m_size && x.ok()) {
    x.Fail(reader.Receive(packet, arg.m_size - offset <= packet_length, offset));
    if (!x.ok()) break;
    const uint64_t chunk = std::min<uint64_t>(packet_length, arg.m_size - offset);
    std::copy_n(packet.data(), chunk, buffer + offset);
    offset += chunk;
    TellProgress(arg, static_cast<uint32_t>(offset));
    x.Write8(18, ACK);
  }
  if (!x.ok()) FuncTrace(TraceKind::kError).Print("%lu/%lu bytes read.", offset, arg.m_size);
}

// Gives the verdict, which counts only while the exchange is ok.
STATUS_E FollowReports(DA_cmd& da, AgentExchange& x, const Burnkit_MemoryTest_Arg& arg,
                       Burnkit_MemoryTest_Result* result) {
  while (true) {
    const STATUS_E status = static_cast<STATUS_E>(x.Read32(20, kReportTime));
    if (status != S_DA_IN_PROGRESS && status != S_DA_NAND_BAD_BLOCK) return status;
    const uint32_t progress = x.Read32(21);
    if (!x.ok()) return status;
    TellProgress(arg, progress);
    if (status == S_DA_NAND_BAD_BLOCK) {
      ++result->m_bad_block_count;
      if (arg.m_cb_bad_block) arg.m_cb_bad_block(progress, 0, arg.m_cb_bad_block_arg);
      FuncTrace().Print("current_progress(0x%08X) ...bad block", progress);
    }
    if (HoldsStop(arg.m_p_stopflag)) {
      // The word may be the connection's, too.
      x.Do(22, [&] {
        return da.WriteNumber<uint8_t>(STOP_CHAR, DA_cmd::kTimeout, /*check_stop=*/false);
      });
      if (x.ok()) result->m_ret = S_STOP;
      x.Fail(23);
    }
    x.Write8(24, ACK);
  }
}

}  // namespace

STATUS_E CMD_Memory_Test(DA_cmd& da, const Burnkit_MemoryTest_Arg& arg,
                         Burnkit_MemoryTest_Result* result) {
  result->m_bad_block_count = 0;
  ClearStopWord(arg.m_p_stopflag);
  if (arg.m_cb_progress_init) arg.m_cb_progress_init(arg.m_cb_progress_init_arg);
  FuncTrace().Print("send CMD_Memory_Test(0x%02X).", DA_MEMORY_TEST_CMD);
  AgentExchange x(da);
  x.Write8(1, DA_MEMORY_TEST_CMD);
  x.Write32(2, arg.m_memory_device);
  x.Write64(3, arg.m_start_addr);
  x.Write64(4, arg.m_size);
  x.Write32(5, arg.m_memory_io);
  x.Write32(6, arg.m_test_method);
  x.Write32(7, arg.m_test_pattern);
  if (x.Read8(8) != ACK) {
    const STATUS_E status = static_cast<STATUS_E>(x.Read32(9));
    if (!x.ok()) return x.result();
    FuncTrace(TraceKind::kError)
        .Print("check parameters fail! error code: \"%s\"(%d). ", StatusToString(status), status);
    result->m_ret = status;
    return status != S_DONE ? status : 9;
  }

  if (arg.m_test_method == HW_MEM_DUMP) ReceiveDump(da, x, arg, result->m_dump_buf);
  const STATUS_E verdict = FollowReports(da, x, arg, result);
  if (!x.ok()) return x.result();
  result->m_ret = verdict;
  if (verdict == S_DONE) return S_DONE;
  result->m_fail_addr = x.Read64(25);
  result->m_fail_pattern = x.Read32(26);
  result->m_pass_pattern = x.Read32(27);
  result->m_fail_value = x.Read32(28);
  result->m_fail_pin = x.Read32(29);
  result->m_fail_pin2 = x.Read32(30);
  x.Fail(verdict);
  return x.result();
}

}  // namespace burnkit
