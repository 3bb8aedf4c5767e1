// Which memory may be tested how, and what the log says of the outcome.
#include "BurnkitLib/agent/commands.h"
#include "BurnkitLib/agent/memory_test.h"
#include "BurnkitLib/api/burnkit_api_handle.h"
#include "BurnkitLib/api/command_result.h"

using namespace burnkit;

namespace {

using Arg = Burnkit_MemoryTest_Arg;
using Result = Burnkit_MemoryTest_Result;

constexpr uint32_t HW_MEM_IO_BUS_TEST = 5;  // which no memory has

bool Refuse(const char* member, uint32_t value) {
  FuncTrace(TraceKind::kError).Print("invalid arguments! %s(0x%08X).", member, value);
  return false;
}

bool NeedsNothing(const Arg&, const Result&) { return true; }

bool HasBuffer(const Arg&, const Result& result) {
  if (result.m_dump_buf) return true;
  FuncTrace(TraceKind::kError).Print("invalid arguments! p_mt_result->m_dump_buf is NULL");
  return false;
}

bool HasWidth(const Arg& arg, const Result&) {
  return arg.m_memory_io <= HW_MEM_IO_32BIT || Refuse("m_memory_io", arg.m_memory_io);
}

bool PatternFits(const Arg& arg, const Result& result) {
  constexpr uint32_t kLargest[] = {0xFF, 0xFFFF, 0xFFFFFFFF};
  return HasWidth(arg, result) && (arg.m_test_pattern <= kLargest[arg.m_memory_io] ||
                                   Refuse("m_test_pattern", arg.m_test_pattern));
}

enum Kind { kRam, kFlash };

constexpr struct {
  Kind kind;
  uint32_t method;
  bool (*check)(const Arg&, const Result&);
} kRules[] = {
    {kRam, HW_MEM_DUMP, HasBuffer},
    {kRam, HW_MEM_PATTERN_TEST, PatternFits},
    {kRam, HW_MEM_INC_DEC_TEST, HasWidth},
    {kRam, HW_MEM_ADDR_BUS_TEST, NeedsNothing},
    {kRam, HW_MEM_DATA_BUS_TEST, NeedsNothing},
    {kFlash, HW_MEM_DUMP, HasBuffer},
    {kFlash, HW_MEM_PATTERN_TEST, NeedsNothing},
    {kFlash, HW_MEM_INC_DEC_TEST, NeedsNothing},
};

bool IsSdmmc(uint32_t device) { return device == HW_MEM_EMMC || device == HW_MEM_SDMMC; }

bool IsAllowed(const Arg& arg, const Result& result) {
  const uint32_t device = arg.m_memory_device;
  const Kind kind = device == HW_MEM_EXT_SRAM || device == HW_MEM_EXT_DRAM ? kRam : kFlash;
  if (kind == kFlash && device != HW_MEM_NAND && !IsSdmmc(device)) {
    return Refuse("m_memory_device", device);
  }
  for (const auto& rule : kRules) {
    if (rule.kind == kind && rule.method == arg.m_test_method) return rule.check(arg, result);
  }
  if (kind == kRam || arg.m_test_method != HW_MEM_IO_BUS_TEST) {
    return Refuse("m_test_method", arg.m_test_method);
  }
  FuncTrace(TraceKind::kError)
      .Print("HW_MEM_IO_BUS_TEST not supported on %s Flash", IsSdmmc(device) ? "EMMC" : "NAND");
  return false;
}

void TraceOutcome(uint32_t method, const Result& result) {
  if (result.m_ret == S_DONE) return FuncTrace().Print("OK.");
  const FuncTrace error(TraceKind::kError);
  error.Print("ret=%s(0x%08X).", StatusToString(result.m_ret), result.m_ret);
  if (method == HW_MEM_PATTERN_TEST || method == HW_MEM_INC_DEC_TEST) {
    error.Print("fail_addr=0x%08lX. fail_pattern=0x%08X. pass_pattern=0x%08X.", result.m_fail_addr,
                result.m_fail_pattern, result.m_pass_pattern);
  } else if (method != HW_MEM_DUMP) {
    error.Print("fail_pin=0x%08X.", result.m_fail_pin);
    if (result.m_ret == S_DA_MT_PIN_SHORT) error.Print("fail_pin2=0x%08X.", result.m_fail_pin2);
    error.Print("fail_value=0x%08X.", result.m_fail_value);
  }
}

STATUS_E Burnkit_MemoryTest_Internal(DA_cmd& da, const Arg& arg, Result* result) {
  FuncTrace().Print(
      "MEMORY_DEVICE=%s(0x%02X). TEST_METHOD=%s(0x%02X). START_ADDR=(0x%08lX). SIZE=(0x%08lX). "
      "MEMORY_IO=%s(0x%02X). TEST_PATTERN=(0x%08X).",
      HWMemoryTypeToString(arg.m_memory_device), arg.m_memory_device,
      HWMemoryTestMethodToString(arg.m_test_method), arg.m_test_method, arg.m_start_addr,
      arg.m_size, HWMemoryIOToString(arg.m_memory_io), arg.m_memory_io, arg.m_test_pattern);
  if (!IsAllowed(arg, *result)) return S_INVALID_ARGUMENTS;
  result->m_ret = S_DONE;
  STATUS_E status = S_DONE;
  if (IsSdmmc(arg.m_memory_device)) status = CMD_SDMMC_SwitchPartition(da, EMMC_PART_USER);
  if (status == S_DONE) status = CMD_Memory_Test(da, arg, result);
  status = CommandResult("da_cmd.CMD_Memory_Test()", status, S_BK_MEMORY_TEST_FAIL);
  if (result->m_ret == S_DONE) result->m_ret = status;
  TraceOutcome(arg.m_test_method, *result);
  return status;
}

}  // namespace

STATUS_E Burnkit_MemoryTest(BURNKIT_API_HANDLE* ft_handle, const Arg* p_mt_arg,
                            Result* p_mt_result) {
  return ExportOn(137, ft_handle, [&](BURNKIT_API_HANDLE& ft) -> STATUS_E {
    if (p_mt_arg && p_mt_result) {
      return Burnkit_MemoryTest_Internal(ft.m_da_cmd, *p_mt_arg, p_mt_result);
    }
    FuncTrace(TraceKind::kError)
        .Print("invalid arguments! p_mt_arg(%p), p_mt_result(%p)", p_mt_arg, p_mt_result);
    return S_INVALID_ARGUMENTS;
  });
}
