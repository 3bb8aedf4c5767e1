// What a backup and a restore ask the target about its NVRAM files.
#include <algorithm>

#include "MessageDatabase/byte_stream.h"
#include "ModemVELK/Misc/misc_commands.h"
#include "Utilities/Primitive/uint16_array.h"
#include "VelkHandle/exchange.h"

namespace {

std::string UpToTerminator(std::string_view text) {
  return std::string(text.substr(0, text.find('\0')));
}

// The records have eleven bytes each.
VELK_RESULT extract_and_append(const Exchange& exchange,
                               std::vector<CalibrationFileRecord>* records) {
  for (edb::ByteReader reader(exchange.answer().payload()); reader.remaining() != 0;) {
    CalibrationFileRecord record;
    reader(record.lid_number, record.type);
    record.prefix = UpToTerminator(reader.Take(4));
    record.version = UpToTerminator(reader.Take(3));
    reader.Take(1);
    const bool is_endless = records->size() > UINT16_MAX;  // a LID has 16 bits
    if (!reader.ok() || record.prefix.empty() || record.version.empty() || is_endless) {
      exchange.trace().Error().Print("%s(token=%d): find_result.get()->extract_and_append() fail!",
                                     exchange.function(), exchange.answer().confirm().token);
      return VELK_FAILED;
    }
    exchange.trace().Info().Print("velk_nvram_find_result::get_info(): %s %s enum(%d) type(%d) ",
                                  record.prefix.c_str(), record.version.c_str(), record.lid_number,
                                  record.type);
    records->push_back(record);
  }
  return VELK_SUCCESS;
}

VELK_RESULT TakeFolders(const Exchange& exchange, std::string* folders) {
  constexpr std::size_t kLongest = 260;
  const std::string_view data = exchange.answer().payload();
  const int token = exchange.answer().confirm().token;
  if (data.size() > kLongest) {
    exchange.trace().Error().Print("%s(token=%d): Buffer size: %zu is not enough!",
                                   exchange.function(), token, kLongest);
    return VELK_FAILED;
  }
  *folders = UpToTerminator(data);
  exchange.trace().Info().Print("%s(token=%d): Get NVRAM folder path:%s (len:%zu)",
                                exchange.function(), token, folders->c_str(), data.size());
  return VELK_SUCCESS;
}

}  // namespace

VELK_RESULT VELK_FindCalibrFileInfo_Start_r(const CVELKFunLogSentry& call, unsigned ms_timeout,
                                            std::vector<CalibrationFileRecord>* records) {
  std::vector<CalibrationFileRecord> found;
  Exchange exchange(call, MiscCommand(FT_MISC_OP_GET_CAL_INFO));
  for (exchange.Wait(Exactly(ms_timeout));; exchange.WaitForNext(Exactly(ms_timeout))) {
    std::uint8_t last_frame;
    exchange.Expect("status", 0)
        .Then(extract_and_append, &found)
        .Get("result.m_u1LastFrame", &last_frame);
    if (exchange != VELK_SUCCESS) return exchange;
    if (last_frame == 1) break;
  }
  // Packed records have an index, which the target doesn't list.
  if (std::ranges::count(found, "PACK", &CalibrationFileRecord::prefix) != 0) {
    call.trace().Info().Print("%s(): found PACK_LID, add INFO_LID automatically", __func__);
    found.push_back({"INFO", "LID", UINT16_MAX, kOrdinaryFile});
  }
  *records = std::move(found);
  return VELK_SUCCESS;
}

VELK_RESULT VELK_QueryNVRAMFolder_r(const CVELKFunLogSentry& call, unsigned ms_timeout,
                                    std::string* folders) {
  return Exchange(call, MiscCommand(FT_MISC_OP_QUERY_NVRAM_FOLDER))
      .Wait(Exactly(ms_timeout))
      .Then(TakeFolders, folders)
      .Expect("status", 0);
}

VELK_RESULT VELK_VerifyNVRAMAttrSettingComplete_r(const CVELKFunLogSentry& call,
                                                  unsigned ms_timeout, bool check_imei,
                                                  VELK_MISC_NVRAM_VERIFY_T* report) {
  return Exchange(call, MiscCommand(FT_MISC_OP_VERIFY_NVRAM_ATTR_SETTING_COMPLETE))
      .Put("cmd.m_bcheckImeiFlag", std::uint8_t{check_imei})
      .Wait(Exactly(ms_timeout))
      .Get("result.m_rNvramVerifyResult.m_stop_enum_value", &report->m_stop_enum_value)
      .Get("result.m_rNvramVerifyResult.m_total_lid_num", &report->m_total_lid_num)
      .Expect("status", 0);
}

VELK_RESULT VELK_VerifyTempSMLFile_r(const CVELKFunLogSentry& call, unsigned ms_timeout,
                                     std::string_view path, bool* is_ok) {
  std::string text;
  if (!FillWideStringToUInt16Array(path, &text)) return VELK_FAILED;
  std::uint8_t verdict;
  Exchange exchange(call, MiscCommand(FT_MISC_OP_VERIFY_TEMP_SML_FILE));
  return exchange.PutPeerBytes(text)
      .Wait(Exactly(ms_timeout))
      .Get("result.m_u1VerifyResult", &verdict)
      .Then([&] {
        *is_ok = verdict == 0;
        if (*is_ok) return;
        call.trace().Error().Print(
            "%s(token=%d): verify SML file result: %s", call.function(),
            exchange.answer().confirm().token,
            verdict == 1 ? "invalid!" : "fail because we did not send file path");
      })
      .Expect("status", 0);
}

VELK_RESULT VELK_DisablePathRestriction_r(const CVELKFunLogSentry& call, unsigned ms_timeout) {
  return Exchange(call, MiscCommand(FT_MISC_OP_DISABLE_PATH_LIMITION))
      .Wait(Exactly(ms_timeout))
      .Expect("status", 0);
}

VELK_RESULT VELK_EnablePathRestriction_r(const CVELKFunLogSentry& call, unsigned ms_timeout) {
  Message message = MiscCommand(FT_MISC_OP_ENABLE_PATH_LIMITION);
  message.is_cleanup = true;
  return Exchange(call, message).Wait(Exactly(ms_timeout)).Expect("status", 0);
}
