#include "BurnkitLib/agent/commands.h"

#include <chrono>
#include <numeric>
#include <vector>

#include "BurnkitLib/agent/agent_exchange.h"
#include "BurnkitLib/agent/command_codes.h"
#include "BurnkitLib/agent/unexported.h"
#include "BurnkitLib/host/host_info.h"
#include "BurnkitLib/host/pause.h"
#include "BurnkitLib/host/trace.h"

namespace burnkit {

STATUS_E CMD_Finish(DA_cmd& da) {
  FuncTrace().Print("send DA_FINISH_CMD(0x%02X).", DA_FINISH_CMD);
  AgentExchange x(da, /*check_stop=*/false);
  x.Write8(1, DA_FINISH_CMD);
  x.Ack(2, 3);
  if (x.ok()) Pause(10);
  return x.result();
}

STATUS_E CMD_Finish(DA_cmd& da, uint32_t device_status) {
  FuncTrace().Print("Send DA_FINISH_CMD(0x%02X), device_status(%s).", DA_FINISH_CMD,
                    BROM_USBEnumToString(device_status));
  AgentExchange x(da, /*check_stop=*/false);
  x.Write8(1, DA_FINISH_CMD);
  x.Ack(2, 3);
  x.Write32(4, device_status);
  x.Ack(5, 6);
  if (!x.ok()) FuncTrace(TraceKind::kError).Print("Error return(%d).", x.result());
  Pause(10);
  return x.result();
}

DA_FinishCmd_Sentry::~DA_FinishCmd_Sentry() {
  if (!m_enabled || CMD_Finish(m_da) == S_DONE) return;
  VelkTrace(TraceKind::kError).Print("CMD_Finish(): fail!");
  if (m_result == S_DONE) m_result = S_BK_FINISH_CMD_FAIL;
}

STATUS_E CMD_GetDSPCode(DA_cmd& da, uint16_t* dsp_ver) {
  FuncTrace().Print("send DA_GET_DSP_VER_CMD(0x%02X).", DA_GET_DSP_VER_CMD);
  AgentExchange x(da);
  x.Write8(1, DA_GET_DSP_VER_CMD);
  const uint8_t answer = x.Read8(2, 5000);
  if (x.ok() && answer != ACK) {
    FuncTrace(TraceKind::kError).Print("non-ACK(0x%02X) return!", answer);
    x.Read16(3);  // as much follows a refusal
    x.Fail(4);
  }
  *dsp_ver = x.Read16(5);
  if (x.ok()) FuncTrace().Print("DSP_VER(0x%04X).", *dsp_ver);
  return x.result();
}

STATUS_E UpdateDSPVersion(DA_cmd& da, BBChipID* chip) {
  auto& die = chip->DigitalDie;
  const STATUS_E result = CMD_GetDSPCode(da, &die.dsp_ver);
  if (result != S_DONE) {
    FuncTrace(TraceKind::kError)
        .Print("fail to get DSP firmware version from target!, Err(%d).", result);
    return MapFailure(result, S_BROM_FAIL_TO_GET_BBCHIP_HW_VER);
  }
  const BBChipID revision = BBChipIDMap::FindByDSPVersion(*chip);
  if (!revision.IsKnown()) {
    FuncTrace(TraceKind::kError)
        .Print(
            "unknown target DSP version!\n\t\tTarget: %-15s H/W: DigitalDie={ hw_ver(0x%04X), "
            "sw_ver(0x%04X), hw_code(0x%04X), dsp_ver(0x%04X) }, AnalogDie={ hw_ver(0x%04X), "
            "hw_code(0x%04X) }",
            chip->m_bbchip_name, die.hw_ver, die.sw_ver, die.hw_code, die.dsp_ver,
            chip->AnalogDie.hw_ver, chip->AnalogDie.hw_code);
    return S_UNKNOWN_TARGET_BBCHIP;
  }
  *chip = revision;
  return S_DONE;
}

STATUS_E CMD_CheckSecInfo(DA_cmd& da, const ROM_ID_Class& rom_id) {
  FuncTrace().Print("send DA_CHK_PC_SEC_INFO_CMD(0x%02X).", DA_CHK_PC_SEC_INFO_CMD);
  AgentExchange x(da);
  x.Write8(1, DA_CHK_PC_SEC_INFO_CMD);
  const auto& info = rom_id.m_sec_info;
  const uint32_t length = info && info->version >= 2 ? info->record.size() : 0;
  FuncTrace().Print("send SEC_INFO_LEN(0x%08X)=%u.", length, length);
  x.Write32(2, length);
  if (length != 0) x.Write(3, info->record.data(), length);
  x.Read8(4);                          // whatever it says, the agent is content
  if (info && length == 0) x.Fail(3);  // too old a form to be shown
  if (x.ok()) FuncTrace().Print("security check is passed.");
  return x.result();
}

STATUS_E CMD_ReadBMT(DA_cmd& da, const DA_REPORT& report) {
  FuncTrace().Print("send DA_READ_BMT(0x%02X).", DA_READ_BMT);
  // Nobody waits for it: a stop that broke it off would only be felt by the next command.
  AgentExchange x(da, /*check_stop=*/false);
  x.Write8(1, DA_READ_BMT);
  x.Ack(2, 3);
  const uint32_t block_size = uint32_t{report.m_nand_pages_per_block} * report.m_nand_pagesize;
  const uint8_t count = x.Read8(4);
  for (int i = 0; i < count && x.ok(); ++i) {
    const uint16_t bad_block = x.Read16(5);
    const uint16_t replacement = x.Read16(6);
    FuncTrace().Print("(%02d): %02X -> %02X, %08X -> %08X", i, bad_block, replacement,
                      bad_block * block_size, replacement * block_size);
  }
  x.Write8(7, ACK);
  if (x.ok()) FuncTrace().Print("%02d entry.", count);
  return x.result();
}

void TraceBMT(DA_cmd& da, const DA_REPORT& report) {
  const STATUS_E result = CMD_ReadBMT(da, report);
  if (result == S_DONE) return;
  FuncTrace(TraceKind::kWarning).Print("da_cmd.CMD_ReadBMT(): fail(%d)", result);
}

STATUS_E SendPhoneInfo(DA_cmd& da) {
  if (!da.m_send_phone_info) return S_DONE;
  NamedSteps x(da);
  x.Next("Send System Time failed!").Write64(S_DA_TIMEOUT, GetSystemTime());
  x.Next("Send Mac Addr failed!").Write64(S_DA_TIMEOUT, GetMACAddr());
  return x.Finish();
}

STATUS_E CMD_CheckUSBStatus(DA_cmd& da, uint32_t* usb_speed) {
  NamedSteps x(da);
  x.Next("Fail to send DA_USB_SETUP_PORT command!!").Write8(S_BK_DA_INIT_SYNC_ERROR, CHECK_USB_CMD);
  x.Next("Fail to read ACK!!").Read8(S_BK_DA_NO_RESPONSE, 5000);
  const uint8_t speed = x.Next("Fail to read USB status!!").Read8(S_BK_DA_NO_RESPONSE, 5000);
  if (!x.ok()) return x.Finish();
  *usb_speed = speed;
  FuncTrace().Print("usb_speed_status(%s).", USBSpeedStatusToString(speed));
  return S_DONE;
}

STATUS_E Burnkit_Loopback(DA_cmd& da, uint8_t type, uint32_t length) {
  constexpr STATUS_E kWrong = S_BK_DA_INIT_SYNC_ERROR;
  constexpr uint32_t kAnswerTime = 5000;
  const bool writes = type & kLoopbackWrite, reads = type & kLoopbackRead;
  std::vector<uint8_t> sent(length), received(length);
  std::iota(sent.begin(), sent.end(), uint8_t{0});
  FuncTrace().Print("loopback...");
  const auto begin = std::chrono::steady_clock::now();
  NamedSteps x(da);
  x.Next("cmd !!").Write8(kWrong, DA_LOOPBACK_CMD);
  x.Next("type !!").Write8(kWrong, type);
  x.Next("length !!").Write32(kWrong, length);
  x.Next("ack fail!!").Ack(S_BK_DA_NO_RESPONSE, kWrong, kAnswerTime);
  if (writes) x.Next("write data!!").Write(kWrong, sent.data(), length);
  if (reads) x.Next("read data!!").Read(S_BK_DA_NO_RESPONSE, received.data(), length, kAnswerTime);
  for (int i = 0; i < 3; ++i) x.Next("read ACK !!").Ack(kWrong, kWrong, kAnswerTime);
  if (writes && reads && received != sent) x.Next("cmp fail!!").Fail(kWrong);
  if (!x.ok()) return x.Finish();
  const std::chrono::duration<double> time = std::chrono::steady_clock::now() - begin;
  VelkTrace().Print("Burnkit_Loopback: TYPE(%d), LEN(%u), TIME(%6.3f), SPEED(%10.4f)", type, length,
                    time.count(), length / time.count());
  return S_DONE;
}

STATUS_E CMD_SDMMC_SwitchPartition(DA_cmd& da, uint32_t part) {
  FuncTrace().Print("switch partition %s (0x%02X).", EmmcPartToString(part), part);
  AgentExchange x(da);
  x.Write8(1, DA_SDMMC_SWITCH_PART_CMD);
  x.Ack(2, 3);
  x.Write8(4, static_cast<uint8_t>(part));
  x.Permission(2, 5);
  return x.result();
}

}  // namespace burnkit
