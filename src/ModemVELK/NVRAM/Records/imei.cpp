#include "ModemVELK/NVRAM/Records/imei.h"

#include <algorithm>
#include <cstdint>
#include <cstring>
#include <optional>
#include <string>

#include "velk/nvram_records.h"

namespace {

constexpr std::size_t kDigits = 14;  // before the check digit
constexpr int kFiller = 0xF;
// Two digits in each byte, the earlier one in the low half.
using PackedDigits = std::uint8_t[8];

constexpr CodecFrame kImei{
    .struct_name = kImeiStruct, .clears_buffer = false, .clearing = CodecFrame::kKeepsRecord};

// Nothing unless it has 14 or 15 characters. A caller's array may lack its terminator.
std::optional<std::string> ImeiText(const HandleTrace& trace, const char* function,
                                    const char* imei) {
  const std::string text(imei, strnlen(imei, sizeof IMEISV_struct_T::imei));
  if (text.size() == kDigits || text.size() == kDigits + 1) return text;
  trace.Error().Print("%s(): invalid length of IMEI, imei=\"%s\"(%zu).", function, text.c_str(),
                      text.size());
  return {};
}

// By Luhn's rule, as 3GPP TS 23.003 has it. Nothing when a character is no digit.
std::optional<int> CheckDigit(const HandleTrace& trace, const char* function,
                              const std::string& text) {
  int sum = 0;
  for (std::size_t i = 0; i < kDigits; ++i) {
    if (text[i] < '0' || text[i] > '9') {
      trace.Error().Print("%s(): invalid IMEI format! IMEI must be digit string, imei=\"%s\"(%zu).",
                          function, text.c_str(), text.size());
      return {};
    }
    const int value = (text[i] - '0') * (i % 2 + 1);
    trace.Info().Print("%s(): IMEI[%zu]: %c %s -> %d ", function, i, text[i], i % 2 ? "x2" : "  ",
                       value);
    sum += value / 10 + value % 10;
  }
  const int digit = (10 - sum % 10) % 10;
  trace.Info().Print("%s(): sum(%d), p_cd=%d.", function, sum, digit);
  return digit;
}

VELK_RESULT AddCheckDigit(const RecordMover& mover, std::string* text) {
  const std::optional<int> digit = CheckDigit(mover.trace(), mover.function(), *text);
  if (!digit) return VELK_INVALID_ARGUMENTS;
  text->resize(kDigits + 1, static_cast<char>('0' + *digit));
  if (text->back() == '0' + *digit) return VELK_SUCCESS;
  mover.trace().Error().Print(
      "%s(): IMEI_CD(15th digit) is incorrect!  calculated CD is CD=%d, but input IMEI_CD is "
      "p_imeisv->imei[14]=%c  ",
      mover.function(), *digit, text->back());
  return VELK_IMEI_CHECK_DIGIT_ERROR;
}

void Pack(RecordMover& mover, IMEISV_struct_T imeisv, bool check) {
  std::optional<std::string> text = ImeiText(mover.trace(), mover.function(), imeisv.imei);
  if (!text) return mover.Fail(VELK_INVALID_ARGUMENTS);
  if (check) mover.Fail(AddCheckDigit(mover, &*text));
  if (!mover.ok()) return;
  mover.trace().Info().Print("%s(): %s=\"%s\"(%zu), svn(0x%02X), pad(0x%02X).", mover.function(),
                             check ? "IMEI_with_CD" : "IMEI_No_CD", text->c_str(), text->size(),
                             imeisv.svn, imeisv.pad);
  text->resize(kDigits + 1, '0');
  PackedDigits packed = {};
  for (std::size_t i = 0; i < 2 * sizeof packed; ++i) {
    const int digit = i < text->size() ? ((*text)[i] - '0') & 0xF : kFiller;
    packed[i / 2] |= digit << (i % 2 * 4);
  }
  mover.Move("imei", std::span(packed));
  mover.Move({}, &imeisv, {LeftOut("imei")});
}

void Unpack(RecordMover& mover, IMEISV_struct_T* imeisv) {
  std::ranges::fill(imeisv->imei, '\0');
  PackedDigits packed = {};
  mover.Move("imei", std::span(packed));
  if (!mover.ok()) return;
  for (std::size_t i = 0; i <= kDigits; ++i) {
    const int digit = packed[i / 2] >> (i % 2 * 4) & 0xF;
    if (digit == kFiller) break;
    if (digit > 9) {
      mover.trace().Error().Print("%s(): invalid format! \"%s\"->\"imei[%zu]\"=0x%02X.",
                                  mover.function(), kImeiStruct, i / 2, packed[i / 2]);
      return mover.Fail(VELK_FAILED);
    }
    imeisv->imei[i] = static_cast<char>('0' + digit);
  }
  mover.trace().Info().Print("%s(): imei=\"%s\"(%zu).", mover.function(), imeisv->imei,
                             std::strlen(imeisv->imei));
  mover.Move({}, imeisv, {LeftOut("imei")});
}

}  // namespace

VELK_RESULT CalculateImeiCheckDigit(const CodecCall& call, const char* imei,
                                    unsigned short* digit) {
  return WithNvramDatabase(call.handle, call.function, call.source, [&](const NvramDatabase& any) {
    if (imei == nullptr || digit == nullptr) {
      any.trace().Error().Print("%s(): imei or p_cd is NULL!", call.function);
      return VELK_INVALID_ARGUMENTS;
    }
    const std::optional<std::string> text = ImeiText(any.trace(), call.function, imei);
    const auto found = text ? CheckDigit(any.trace(), call.function, *text) : std::nullopt;
    if (!found) return VELK_INVALID_ARGUMENTS;
    *digit = static_cast<unsigned short>(*found);
    return VELK_SUCCESS;
  });
}

VELK_RESULT ComposeImei(const CodecCall& call, const IMEISV_struct_T* imeisv, char* buf,
                        int buf_len, bool check) {
  return RunCodec(call, kImei,
                  {true, const_cast<IMEISV_struct_T*>(imeisv), sizeof *imeisv, buf, buf_len},
                  [&](RecordMover& mover) { Pack(mover, *imeisv, check); });
}

VELK_RESULT DecomposeImei(const CodecCall& call, IMEISV_struct_T* imeisv, const char* buf,
                          int buf_len) {
  return RunCodec(call, kImei, {false, imeisv, sizeof *imeisv, const_cast<char*>(buf), buf_len},
                  [&](RecordMover& mover) { Unpack(mover, imeisv); });
}

VELK_RESULT VELK_NVRAM_Calculate_IMEI_CD_r(int handle, const char* imei, unsigned short* p_cd) {
  return CalculateImeiCheckDigit({handle, __func__}, imei, p_cd);
}

VELK_RESULT VELK_NVRAM_IMEISV_Len_r(int handle, int* len) {
  return GetRecordLength({handle, __func__}, kImeiStruct, len);
}

VELK_RESULT VELK_NVRAM_Compose_IMEISV_r(int handle, const IMEISV_struct_T* p_imeisv, char* buf,
                                        int buf_len) {
  return ComposeImei({handle, __func__}, p_imeisv, buf, buf_len, true);
}

VELK_RESULT VELK_NVRAM_Compose_IMEISV_NoCheck_r(int handle, const IMEISV_struct_T* p_imeisv,
                                                char* buf, int buf_len) {
  return ComposeImei({handle, __func__}, p_imeisv, buf, buf_len, false);
}

VELK_RESULT VELK_NVRAM_Compose_IMEISV_ex_r(int handle, const IMEISV_struct_T* p_imeisv, char* buf,
                                           int buf_len, bool check) {
  return ComposeImei({handle, __func__}, p_imeisv, buf, buf_len, check);
}

VELK_RESULT VELK_NVRAM_Decompose_IMEISV_r(int handle, IMEISV_struct_T* p_imeisv, const char* buf,
                                          int buf_len) {
  return DecomposeImei({handle, __func__}, p_imeisv, buf, buf_len);
}
