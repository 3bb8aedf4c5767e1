#include "BurnkitLib/agent/commands.h"

#include "BurnkitLib/agent/exchange.h"
#include "BurnkitLib/host/host_info.h"
#include "BurnkitLib/host/pause.h"
#include "BurnkitLib/host/trace.h"

namespace burnkit {
namespace {

enum : uint8_t {
  DA_NAND_BMT_REMARK_CMD = 0x52,
  DA_SDMMC_SWITCH_PART_CMD = 0x60,
  DA_CHECK_USB_CMD = 0x72,
  DA_READ_BMT = 0xA3,
  DA_FINISH_CMD = 0xD9,
  DA_GET_DSP_VER_CMD = 0xDA,
  DA_CHK_PC_SEC_INFO_CMD = 0xE0,
};

}  // namespace

STATUS_E CMD_Finish(DA_cmd& da, uint32_t device_status) {
  Exchange x(da, /*check_stop=*/false);
  x.Write8(1, DA_FINISH_CMD);
  x.Ack(2, 3);
  x.Write32(4, device_status);
  x.Ack(5, 6);
  Pause(10);
  FuncTrace().Print("device_status(%u), ret(%d)", device_status, x.result());
  return x.result();
}

STATUS_E CMD_GetDSPCode(DA_cmd& da, uint16_t* dsp_ver) {
  Exchange x(da);
  x.Write8(1, DA_GET_DSP_VER_CMD);
  const bool known = x.Read8(2, 5000) == ACK;
  *dsp_ver = x.Read16(known ? 5 : 3);  // also follows a refusal
  if (!known) x.Fail(4);
  FuncTrace().Print("DSP_VER(0x%04X), ret(%d)", *dsp_ver, x.result());
  return x.result();
}

STATUS_E UpdateDSPVersion(DA_cmd& da, BBChipID* chip) {
  const STATUS_E result = CMD_GetDSPCode(da, &chip->DigitalDie.dsp_ver);
  if (result != S_DONE) return MapFailure(result, S_BROM_FAIL_TO_GET_BBCHIP_HW_VER);
  const BBChipID revision = BBChipIDMap::FindByDSPVersion(*chip);
  if (!revision.IsKnown()) {
    FuncTrace(TraceKind::kError)
        .Print("unknown target DSP version! %s, dsp_ver(0x%04X)", chip->m_bbchip_name,
               chip->DigitalDie.dsp_ver);
    return S_UNKNOWN_TARGET_BBCHIP;
  }
  *chip = revision;
  return S_DONE;
}

STATUS_E CMD_CheckSecInfo(DA_cmd& da) {
  Exchange x(da);
  x.Write8(1, DA_CHK_PC_SEC_INFO_CMD);
  x.Write32(2, 0);  // bytes of security information
  x.Read8(4);       // whatever it says, the agent is content
  FuncTrace().Print("ret(%d)", x.result());
  return x.result();
}

STATUS_E CMD_ReadBMT(DA_cmd& da, const DA_REPORT& report) {
  Exchange x(da);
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
  FuncTrace().Print("%02d entry, ret(%d)", count, x.result());
  return x.result();
}

STATUS_E SendPhoneInfo(DA_cmd& da) {
  if (!da.m_send_phone_info) return S_DONE;
  Exchange x(da);
  x.Write64(S_DA_TIMEOUT, GetSystemTime());
  x.Write64(S_DA_TIMEOUT, GetMACAddr());
  return x.result();
}

STATUS_E CMD_CheckUSBStatus(DA_cmd& da, uint32_t* usb_speed) {
  Exchange x(da);
  x.Write8(S_BK_DA_INIT_SYNC_ERROR, DA_CHECK_USB_CMD);
  x.Read8(S_BK_DA_NO_RESPONSE, 5000);
  *usb_speed = x.Read8(S_BK_DA_NO_RESPONSE, 5000);
  FuncTrace().Print("%s, ret(%d)", USBSpeedStatusToString(*usb_speed), x.result());
  return x.result();
}

STATUS_E CMD_SDMMC_SwitchPartition(DA_cmd& da, uint32_t part) {
  Exchange x(da);
  x.Write8(1, DA_SDMMC_SWITCH_PART_CMD);
  x.Ack(2, 3);
  x.Write8(4, static_cast<uint8_t>(part));
  x.Permission(2, 5);
  FuncTrace().Print("%s (0x%02X), ret(%d)", EmmcPartToString(part), part, x.result());
  return x.result();
}

}  // namespace burnkit
