#include "BurnkitLib/agent/queries.h"

#include <vector>

#include "BurnkitLib/agent/agent_exchange.h"
#include "BurnkitLib/agent/command_codes.h"
#include "BurnkitLib/host/byte_reader.h"
#include "BurnkitLib/host/copy_text.h"

namespace burnkit {
namespace {

// Where an answer about the flash has what. All begin with a text, and have their records from
// byte 32 on: three little-endian words, then a fourth or a text.
struct DAReadFlashInfoCmd {
  uint32_t size;
  uint32_t text_a_size;  // text B has the rest of the 32 bytes
  uint32_t record_count, record_size;
  uint32_t text_c;  // text D follows
  uint32_t names;   // 0 for none
};
constexpr uint32_t kRecords = 32, kRecordOfWords = 16, kTextSize = 16;
constexpr DAReadFlashInfoCmd DAReadFlashInfoCmdNANDV0{400, 32, 20, kRecordOfWords, 368, 0};
constexpr DAReadFlashInfoCmd DAReadFlashInfoCmdEMMCV0{2624, 32, 128, 20, 2592, 0};
constexpr DAReadFlashInfoCmd DAReadFlashInfoCmdV1{4672, 24, 128, 20, 2592, 2624};

const DAReadFlashInfoCmd& DAReadFlashInfoCmdCreator(uint8_t version, uint32_t storage_type) {
  const FuncTrace error(TraceKind::kError);
  if (version > 1) error.Print("Wrong version(%d).", version);
  if (version != 0) return DAReadFlashInfoCmdV1;
  if (storage_type == HW_STORAGE_EMMC || storage_type == HW_STORAGE_SDMMC) {
    return DAReadFlashInfoCmdEMMCV0;
  }
  if (storage_type != HW_STORAGE_NAND) error.Print("Wrong storage type(%d).", storage_type);
  return DAReadFlashInfoCmdNANDV0;
}

// What lies behind the text's NUL stays the caller's.
template <size_t size>
void Put(const std::string& text, char (&field)[size]) {
  CopyText(text, field, size);
}

void Spread(const DAReadFlashInfoCmd& format, ByteReader answer,
            Burnkit_FlashStatus_Result* status) {
  Put(answer.Text(0, format.text_a_size), status->m_text_a);
  if (format.text_a_size < kRecords) {
    Put(answer.Text(format.text_a_size, kRecords - format.text_a_size), status->m_text_b);
  }
  Put(answer.Text(format.text_c, kTextSize), status->m_text_c);
  Put(answer.Text(format.text_c + kTextSize, kTextSize), status->m_text_d);
  const bool has_names = format.names != 0, has_text = format.record_size != kRecordOfWords;
  for (uint32_t i = 0; i < format.record_count; ++i) {
    Burnkit_FlashStatus_Record& record = status->m_records[i];
    const uint32_t at = kRecords + i * format.record_size;
    Put(has_names ? answer.Text(format.names + i * kTextSize, kTextSize) : "", record.m_name);
    Put(has_text ? answer.Text(at + 12, sizeof(record.m_text)) : "", record.m_text);
    record.m_word0 = has_names ? 0 : answer.U32(at);
    record.m_word1 = answer.U32(at + 4);
    record.m_word2 = answer.U32(at + 8);
    record.m_word3 = has_text ? 0 : answer.U32(at + 12);
  }
}

void BeginFlashInfo(NamedSteps& x, DACommand command, uint32_t storage_type) {
  x.Next("Send CMD failed!").Write8(S_DA_SEND_CMD_FAIL, command);
  x.Write8(S_DA_SEND_CMD_FAIL, static_cast<uint8_t>(storage_type));
  x.Supports(S_DA_READ_FLASH_STATUS_INFO_FAIL);
}

}  // namespace

STATUS_E CMD_Read_IMEI_PID_SWV_Info(DA_cmd& da, Burnkit_ProductInfo* info) {
  FuncTrace().Print("send DA CMD:(0x%02X).", DA_READ_IMEI_PID_SWV_CMD);
  AgentExchange x(da);
  x.Write8(1, DA_READ_IMEI_PID_SWV_CMD);
  x.Permission(2, 3);
  x.Read(4, info->m_imei, sizeof(info->m_imei));
  x.Read(5, info->m_product_id, sizeof(info->m_product_id));
  x.Read(6, info->m_software_version, sizeof(info->m_software_version));
  if (!x.ok()) return x.result();
  FuncTrace().Print("\t IMEI is %.16s\t Product ID is %.64s \t software version is %.128s ",
                    info->m_imei, info->m_product_id, info->m_software_version);
  return S_DONE;
}

STATUS_E CMD_GetProjectId(DA_cmd& da, std::span<char, MAX_ROM_PROJECT_ID_LENGTH> id) {
  FuncTrace().Print("send DA_GET_PROJECT_ID_CMD(0x%02X).", DA_GET_PROJECT_ID_CMD);
  AgentExchange x(da);
  x.Write8(1, DA_GET_PROJECT_ID_CMD);
  x.Status(2);
  x.Read(3, id.data(), id.size());
  if (!x.ok()) return x.result();
  id.back() = '\0';
  FuncTrace().Print("PROJECT_ID(\"%s\"). ", id.data());
  return S_DONE;
}

STATUS_E CMD_CheckBatteryInfo(DA_cmd& da, uint32_t* millivolts) {
  NamedSteps x(da);
  x.Next("Send CMD failed!").Write8(S_UNDEFINED_ERROR, DA_GET_BATTERY_VOLTAGE_CMD);
  if (x.Next("Read CMD failed!").Read32(S_UNDEFINED_ERROR) != ACK && x.ok()) {
    FuncTrace(TraceKind::kWarn).Print("Battery is nonexistence OR Function is not supported!");
    return S_UNSUPPORTED_OPERATION;
  }
  x.Do(S_UNDEFINED_ERROR, [&] { return da.ReadNumber(millivolts); });
  return x.Finish();
}

STATUS_E ReadFlashInfo(DA_cmd& da, uint32_t storage_type, Burnkit_FlashStatus_Result* status) {
  NamedSteps x(da);
  BeginFlashInfo(x, DA_READ_FLASH_INFO_CMD, storage_type);
  const uint8_t version = x.Next("Read CMD failed!").Read8(S_DA_TIMEOUT);
  if (!x.ok()) return x.Finish();
  const DAReadFlashInfoCmd& format = DAReadFlashInfoCmdCreator(version, storage_type);
  std::vector<uint8_t> answer(format.size);
  const STATUS_E result = da.ReadData(answer.data(), format.size);
  if (result == S_DONE) Spread(format, ByteReader(answer), status);
  return result;
}

STATUS_E WriteCustFlashInfo(DA_cmd& da, uint32_t storage_type, const Burnkit_CustFlashInfo& info) {
  NamedSteps x(da);
  BeginFlashInfo(x, DA_WRITE_CUST_FLASH_INFO_CMD, storage_type);
  x.Next("Send CMD failed!").Write(S_DA_SEND_CMD_FAIL, info.m_data, sizeof(info.m_data));
  return x.Finish();
}

STATUS_E CMD_SDMMC_Reset_Disable(DA_cmd& da) {
  FuncTrace().Print("send DA_SDMMC_RESET_DIS_CMD(0x%02X).", DA_SDMMC_RESET_DIS_CMD);
  AgentExchange x(da);
  x.Write8(1, DA_SDMMC_RESET_DIS_CMD);
  x.Ack(3, 4);
  return x.result();
}

}  // namespace burnkit
