#include "BurnkitLib/crypto/digital_signature_utility.h"

#include <algorithm>
#include <charconv>

#include "BurnkitLib/host/host_info.h"
#include "BurnkitLib/host/ini_reader.h"
#include "BurnkitLib/host/trace.h"

namespace burnkit {
namespace {

constexpr std::string_view kSeparators = ", \t\n\r";
constexpr size_t kLongestInteger = 1024;
constexpr size_t kNowhere = std::string_view::npos;

void SkipSeparators(std::string_view* text) {
  text->remove_prefix(std::min(text->find_first_not_of(kSeparators), text->size()));
}

// In capitals, and a single run of digits cut into pairs.
std::string AsTokens(std::string_view text) {
  SkipSeparators(&text);
  std::string trimmed = ToUpper(text.substr(0, text.find_last_not_of(kSeparators) + 1));
  if (trimmed.find_first_of(", ") != kNowhere) return trimmed;
  if (trimmed.size() % 2 != 0) trimmed.insert(0, "0");
  std::string pairs;
  for (size_t i = 0; i < trimmed.size(); i += 2) pairs += trimmed.substr(i, 2) + ' ';
  return pairs;
}

std::vector<uint8_t> ToLimbs(IntegerBuffer number) {
  if (number.size() % 2 != 0) number.insert(number.begin(), 0);
  return SwapLimbBytes(number);
}

// What exponent and modulus leave free gets bytes that derive from the modulus.
void Scramble(RsaKeyRecord* record) {
  std::vector<uint8_t> pad(record->modulus.begin(),
                           record->modulus.begin() + 2 * record->modulus_limbs);
  const auto subtract_places = [&] {
    for (size_t i = 0; i < pad.size(); ++i) pad[i] -= (i + 1) % 256 % 255;
  };
  subtract_places();
  std::ranges::reverse(pad);
  subtract_places();
  const auto fill = [&](std::span<uint8_t> field, size_t limbs, size_t place) {
    for (size_t i = 2 * limbs; i < field.size(); ++i) field[i] = pad[(place + i) % pad.size()];
  };
  fill(record->exponent, record->exponent_limbs, offsetof(RsaKeyRecord, exponent));
  fill(record->modulus, record->modulus_limbs, offsetof(RsaKeyRecord, modulus));
}

KeyResult Refuse(KeyResult result, const char* mark) {
  VelkTrace(TraceKind::kError).Print("%s", mark);
  return result;
}

KeyResult LoadKey(const std::string& ini_file, const std::string& section, const char* exponent_key,
                  const char* modulus_key, RsaKeyRecord* record) {
  const IniReader ini(ini_file);
  KeyParts parts;
  for (const auto& [key, number] :
       {std::pair{exponent_key, &parts.exponent}, {modulus_key, &parts.modulus}}) {
    const std::string text = ini.GetValue(section, key, "");
    const KeyResult result =
        text.empty() ? KeyResult::kNotInFile : OctetToIntegerPrimitive(text, number);
    if (result != KeyResult::kDone) return result;
  }
  return BuildRsaKeyRecord(parts, record);
}

}  // namespace

KeyResult OctetToIntegerPrimitive(std::string_view text, IntegerBuffer* buffer,
                                  size_t* element_size) {
  if (text.empty() || !buffer) return KeyResult::kNoText;
  const std::string tokens = AsTokens(text);
  if (tokens.empty()) return KeyResult::kNoToken;
  buffer->clear();
  size_t width = 0;
  for (std::string_view rest = tokens; !rest.empty(); SkipSeparators(&rest)) {
    if (rest.starts_with("0X")) rest.remove_prefix(2);
    uint32_t value = 0;
    const size_t digits =
        std::from_chars(rest.data(), rest.data() + rest.size(), value, 16).ptr - rest.data();
    if (digits != 2 && digits != 4 && digits != 8) return KeyResult::kBadToken;
    if (width != 0 && digits != width) return KeyResult::kMixedTokens;
    if (buffer->size() == kLongestInteger) return KeyResult::kTooManyTokens;
    width = digits;
    for (size_t i = digits / 2; i-- > 0;) buffer->push_back(static_cast<uint8_t>(value >> 8 * i));
    rest.remove_prefix(std::min(digits + 1, rest.size()));
  }
  if (element_size) *element_size = width / 2;
  return KeyResult::kDone;
}

KeyResult BuildRsaKeyRecord(const KeyParts& parts, RsaKeyRecord* record) {
  *record = {};
  // Only the exponent loses its leading zeros.
  const auto first = std::ranges::find_if(parts.exponent, [](uint8_t byte) { return byte != 0; });
  const std::vector<uint8_t> exponent = ToLimbs({first, parts.exponent.end()});
  const std::vector<uint8_t> modulus = ToLimbs(parts.modulus);
  const size_t bits = 8 * modulus.size();
  if (exponent.size() > record->exponent.size()) return KeyResult::kExponentTooLong;
  if (modulus.size() > record->modulus.size()) return Refuse(KeyResult::kModulusTooLong, "AAA");
  if (bits == 0) return Refuse(KeyResult::kNoModulus, "BBB");
  if (exponent.empty()) return Refuse(KeyResult::kNoExponent, "CCC");
  if (bits != 1024 && bits != 2048) return Refuse(KeyResult::kBadModulusSize, "DDD");
  if (exponent.size() > modulus.size()) return Refuse(KeyResult::kExponentAboveModulus, "EEE");
  const std::optional<uint16_t> coefficient = mp_calc_mcoeff(modulus);
  if (!coefficient) return Refuse(KeyResult::kEvenModulus, "FFF");

  record->exponent_limbs = static_cast<uint32_t>(exponent.size() / 2);
  record->modulus_limbs = static_cast<uint32_t>(modulus.size() / 2);
  record->MCoeff = *coefficient;
  record->CutLen = static_cast<uint16_t>(record->modulus_limbs - 1);
  std::ranges::copy(exponent, record->exponent.begin());
  std::ranges::copy(modulus, record->modulus.begin());
  Scramble(record);
  return KeyResult::kDone;
}

KeyResult GeneratePublicKeyHash(const KeyParts& parts, HashKind kind,
                                std::vector<uint8_t>* digest) {
  RsaKeyRecord record;
  const KeyResult result = BuildRsaKeyRecord(parts, &record);
  if (result != KeyResult::kDone) return result;
  VelkTrace().Print(kind == HashKind::HashMD5    ? "MD5"
                    : kind == HashKind::HashSHA1 ? "SHA1"
                                                 : "SHA256");
  *digest = Hash(kind, record.bytes());
  return KeyResult::kDone;
}

KeyResult LoadPrivateKeyFromIni(const std::string& ini_file, const std::string& section,
                                RsaKeyRecord* record) {
  return LoadKey(ini_file, section, "private_key_d", "private_key_n", record);
}

KeyResult LoadPublicKeyFromIni(const std::string& ini_file, const std::string& section,
                               RsaKeyRecord* record) {
  return LoadKey(ini_file, section, "public_key_e", "public_key_n", record);
}

}  // namespace burnkit
