// Who a phone is: IMEI, MAC address, barcode and RID.
#include <algorithm>
#include <span>

#include "CommonUtility/bounded.h"
#include "ModemVELK/Misc/misc_commands.h"
#include "ModemVELK/Misc/query.h"
#include "System/text.h"
#include "velk/nvram_records.h"

namespace {

constexpr std::size_t kImeiDigits = 15;

VELK_RESULT TakeImei(Exchange& exchange, VELK_MISC_IMEI_DATA_T* imei) {
  if (exchange.Get("result.m_rIMEIData.buf_len", &imei->buf_len) != VELK_SUCCESS) return exchange;
  if (imei->buf_len <= sizeof imei->buf) {
    return exchange.Get("result.m_rIMEIData.buf", std::span(imei->buf, imei->buf_len));
  }
  exchange.trace().Error().Print(
      "%s(token=%d): copy IMEI value failed because buf to small. need %d bytes",
      exchange.function(), exchange.answer().confirm().token, imei->buf_len);
  return VELK_FAILED;
}

VELK_RESULT PutImei(Exchange& exchange, const VELK_MISC_IMEI_SET_REQ_T* req) {
  const HandleTrace& trace = exchange.trace();
  std::string digits = FieldText(req->imei);
  unsigned short check_digit;
  if (VELK_NVRAM_Calculate_IMEI_CD_r(trace.handle(), digits.c_str(), &check_digit) !=
      VELK_SUCCESS) {
    trace.Error().Print("%s(): VELK_NVRAM_Calculate_IMEI_CD(): calculate IMEI_CD error!",
                        exchange.function());
    return VELK_INVALID_ARGUMENTS;
  }
  const char last = static_cast<char>('0' + check_digit);
  digits.resize(kImeiDigits, last);
  if (digits.back() != last) {
    trace.Error().Print(
        "%s(): IMEI_CD(15th digit) is incorrect!  calculated CD is CD=%d, but input IMEI_CD is "
        "req->imei[14]=%c  ",
        exchange.function(), check_digit, digits.back());
    return VELK_IMEI_CHECK_DIGIT_ERROR;
  }
  trace.Info().Print("%s(): IMEI_with_CD=\"%s\"(%zu). ", exchange.function(), digits.c_str(),
                     digits.size());
  std::uint8_t packed[8] = {};
  for (std::size_t i = 0; i < kImeiDigits; ++i) {
    packed[i / 2] |= static_cast<std::uint8_t>((digits[i] - '0') << i % 2 * 4);
  }
  return exchange.Put("cmd.m_rIMEIData.record_index", req->record_index)
      .Put("cmd.m_rIMEIData.svn", req->svn)
      .Put("cmd.m_rIMEIData.imei", packed);
}

VELK_RESULT TakeBarcode(const Exchange& exchange, const VELK_MISC_BARCODE_T* barcode) {
  constexpr std::size_t kLongest = 200;
  const std::string_view data = exchange.answer().payload();
  if (data.size() > kLongest) {
    exchange.trace().Error().Print("g_cb_callback_velk_MISC_general(): Peer buffer length > 200");
  }
  const std::string_view text = data.substr(0, kLongest);
  std::fill_n(barcode->buf, barcode->buf_len, '\0');
  if (barcode->buf_len <= text.size()) {
    exchange.trace().Error().Print(
        "%s(token=%d): Barocde buffer length(%u) < return barcode length. ", exchange.function(),
        exchange.answer().confirm().token, barcode->buf_len);
    return VELK_FAILED;
  }
  text.copy(barcode->buf, text.size());
  return VELK_SUCCESS;
}

}  // namespace

VELK_RESULT VELK_MISC_GetIMEILocation_r(int handle, unsigned ms_timeout, uint32_t* location) {
  return Query({handle, __func__}, MiscCommand(FT_MISC_OP_GET_IMEI_LOC), ms_timeout,
               "result.m_u1IMEILoc", location);
}

VELK_RESULT GetIMEIRecNum(const CVELKFunLogSentry& call, unsigned ms_timeout,
                          std::uint16_t* count) {
  return Query(call, MiscCommand(FT_MISC_OP_GET_IMEI_REC_NUM), ms_timeout, "result.m_u2IMEIRecords",
               count);
}

VELK_RESULT VELK_MISC_GetIMEIRecNum_r(int handle, unsigned ms_timeout, uint16_t* rec_num) {
  return GetIMEIRecNum({handle, __func__}, ms_timeout, rec_num);
}

VELK_RESULT VELK_GetIMEIValue_r(const CVELKFunLogSentry& call, unsigned ms_timeout,
                                VELK_MISC_IMEI_DATA_T* imei, std::uint16_t record_index) {
  return Exchange(call, MiscCommand(FT_MISC_OP_GET_IMEI_VALUE))
      .Need(imei)
      .Put("cmd.m_u1RecordIndex", record_index)
      .Wait(Exactly(ms_timeout))
      .Then(TakeImei, imei)
      .Expect("status", 0);
}

VELK_RESULT VELK_MISC_GetIMEIValue_r(int handle, unsigned /*ms_timeout*/,
                                     VELK_MISC_IMEI_VALUE_T* value) {
  constexpr unsigned kTimeoutMs = 5000;
  const CVELKFunLogSentry call(handle, __func__);
  if (value == nullptr) return VELK_GetIMEIValue_r(call, kTimeoutMs, nullptr, 0);
  VELK_MISC_IMEI_DATA_T record{};
  const VELK_RESULT result = VELK_GetIMEIValue_r(call, kTimeoutMs, &record, value->record_index);
  for (std::size_t i = 0; i < kImeiDigits; ++i) {
    value->imei[i] = "0123456789ABCDEF"[record.buf[i / 2] >> i % 2 * 4 & 0xF];
  }
  value->imei[kImeiDigits] = '\0';
  value->svn = record.buf[8];
  return result;
}

VELK_RESULT SetIMEIValue(const CVELKFunLogSentry& call, unsigned ms_timeout,
                         const VELK_MISC_IMEI_SET_REQ_T* req, std::uint16_t* written_index,
                         std::uint32_t* status) {
  return Exchange(call, MiscCommand(FT_MISC_OP_SET_IMEI_VALUE))
      .Need(req, written_index)
      .Then(PutImei, req)
      .Wait(Exactly(ms_timeout))
      .Get("result.m_u2RecordIndex", written_index)
      .Get("status", status)
      .Expect("status", 0);
}

VELK_RESULT VELK_MISC_SetIMEIValue_r(int handle, unsigned ms_timeout,
                                     const VELK_MISC_IMEI_SET_REQ_T* req, uint16_t* written_index) {
  std::uint32_t status;
  return SetIMEIValue({handle, __func__}, ms_timeout, req, written_index, &status);
}

VELK_RESULT SetWifiMacAddr(const CVELKFunLogSentry& call, unsigned ms_timeout,
                           const std::uint8_t* mac, std::uint32_t* status) {
  return Exchange(call, MiscCommand(FT_MISC_OP_SET_WIFI_MAC_ADDR))
      .Need(mac, status)
      .Put("cmd.buffer", std::span(mac, mac != nullptr ? 6 : 0))
      .Wait(Exactly(ms_timeout))
      .Get("status", status)
      .Expect("status", 0);
}

VELK_RESULT VELK_MISC_SetWifiMacAddr_r(int handle, unsigned ms_timeout, const uint8_t* mac,
                                       uint32_t* status) {
  return SetWifiMacAddr({handle, __func__}, ms_timeout, mac, status);
}

VELK_RESULT VELK_MISC_GetBarCodeValue_r(int handle, unsigned ms_timeout,
                                        VELK_MISC_BARCODE_T* barcode) {
  Exchange exchange(handle, __func__, MiscCommand(FT_MISC_OP_GET_BARCODE_VALUE));
  if (exchange.Require(barcode != nullptr && barcode->buf != nullptr) != VELK_SUCCESS)
    return exchange;
  return exchange.Put("cmd.m_u1RecordIndex", barcode->record_index)
      .Wait(Exactly(ms_timeout))
      .Then(TakeBarcode, barcode)
      .Expect("status", 0);
}

VELK_RESULT VELK_MISC_GetRID_r(int handle, unsigned ms_timeout, char* rid_text, unsigned length) {
  std::uint8_t told;
  std::uint8_t rid[16];
  return Exchange(handle, __func__, MiscCommand(FT_MISC_OP_GET_RID))
      .Need(rid_text)
      .Require(length >= 1 && length <= sizeof rid, "invalid length")
      .Put("cmd.m_RIDLength", length)
      .Wait(Exactly(ms_timeout))
      .Get("result.m_rRIDData.buf_len", &told)
      .Get("result.m_rRIDData.buf", &rid)
      .Then([&] {
        std::string text;
        // The caller has room for no more than he has asked for.
        for (const unsigned byte : std::span(rid, std::min<unsigned>(told, length))) {
          text += sys::Format("%02X", byte);
        }
        std::strcpy(rid_text, text.c_str());
      })
      .Expect("status", 0);
}
