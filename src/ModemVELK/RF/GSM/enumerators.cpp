#include "ModemVELK/RF/GSM/enumerators.h"

#include "VelkHandle/velk_handle.h"

namespace {

// Each by the callers' numbers.
constexpr const char* kBands[] = {
    "FrequencyBand400",  "FrequencyBand850",  "FrequencyBand900",
    "FrequencyBand1800", "FrequencyBand1900", "FrequencyBandCount",
};
constexpr const char* kCodingSchemes[] = {
    "CodingSchemeNone", "CodingSchemeCS1",    "CodingSchemeCS2",     "CodingSchemeCS3",
    "CodingSchemeCS4",  "CodingSchemePRACh8", "CodingSchemePRACh11", "CodingSchemeMCS1",
    "CodingSchemeMCS2", "CodingSchemeMCS3",   "CodingSchemeMCS4",    "CodingSchemeMCS5",
    "CodingSchemeMCS6", "CodingSchemeMCS7",   "CodingSchemeMCS8",    "CodingSchemeMCS9",
};
constexpr const char* kBurstPatterns[] = {
    "AB_TX_RANDOM_WITH_SYNC_SEQ",      "NB_TX_ALL_ZEROS_WITHOUT_TSC",
    "NB_TX_ALL_ONES_WITHOUT_TSC",      "NB_TX_ALTER_BITS_WITHOUT_TSC",
    "NB_TX_RANDOM_WITH_TSC",           "NB_TX_PATTERN_WITHOUT_TSC",
    "NB_TX_FIXED_RANDOM_WITH_TSC",     "NB_TX_FIXED_ALL_ZEROS_WITH_TSC",
    "NB_TX_FIXED_ALTER_BITS_WITH_TSC", "NB_TX_FIXED_ALL_ONES_WITH_TSC",
    "NB_TX_FIXED_OE_PATTERN_WITH_TSC", "NB_TX_RANDOM_WITH_SYNC_SEQ",
};
constexpr const char* kContinuousPatterns[] = {
    "CONT_TX_ALL_ZEROS",           "CONT_TX_ALL_ONES",
    "CONT_TX_ALTERNATE_BITS",      "CONT_TX_PSEUDO_RANDOM",
    "CONT_TX_PATTERN_WITHOUT_TSC",
};

constexpr int kNoBand = 255;

bool IsUpTo(int value, int last) { return value >= 0 && value <= last; }

int Find(const Exchange& exchange, const char* type, const char* name, int otherwise = 0) {
  int value;
  const bool found = exchange.call().handle()->members().GetEnumValue(type, name, &value) == 0;
  return found ? value : otherwise;
}

const char* NameOf(APCTxPattern pattern, APCTxPattern last) {
  return kBurstPatterns[IsUpTo(pattern, last) ? pattern : NB_TX_RANDOM_WITH_SYNC_SEQ];
}

template <class Pattern>
VELK_RESULT Translate(const Exchange& exchange, const char* type, const char* name,
                      Pattern* pattern) {
  int value;
  if (exchange.call().handle()->members().GetEnumValue(type, name, &value) != 0) {
    exchange.trace().Error().Print("%s(): the database has no \"%s\"", exchange.function(), name);
    return VELK_INTERNAL_DB_ERROR;
  }
  *pattern = Pattern{value};
  return VELK_SUCCESS;
}

}  // namespace

FrequencyBand GetFrequencyBandEnumValue(const Exchange& exchange, FrequencyBand band) {
  if (!IsUpTo(band, FrequencyBandCount)) return FrequencyBand{kNoBand};
  return FrequencyBand{Find(exchange, "FrequencyBand", kBands[band], kNoBand)};
}

CodingScheme GetCodingSchemeEnumValue(const Exchange& exchange, CodingScheme scheme) {
  if (scheme == CodingSchemeNone || !IsUpTo(scheme, CodingSchemeMCS9)) return CodingScheme{0};
  return CodingScheme{Find(exchange, "CodingScheme", kCodingSchemes[scheme])};
}

APCTxPattern GetApcTxPatternEnumValue(const Exchange& exchange, APCTxPattern pattern) {
  return APCTxPattern{
      Find(exchange, "APCTxPattern", NameOf(pattern, NB_TX_FIXED_OE_PATTERN_WITH_TSC))};
}

VELK_RESULT TranslateCodingScheme(const Exchange& exchange, CodingScheme* scheme) {
  constexpr char kType[] = "CodingScheme";
  if (*scheme != CodingSchemeNone && IsUpTo(*scheme, CodingSchemeMCS9))
    return Translate(exchange, kType, kCodingSchemes[*scheme], scheme);
  *scheme = CodingScheme{Find(exchange, kType, kCodingSchemes[CodingSchemeNone])};
  return VELK_SUCCESS;
}

VELK_RESULT TranslateBurstPattern(const Exchange& exchange, APCTxPattern* pattern,
                                  APCTxPattern last) {
  return Translate(exchange, "APCTxPattern", NameOf(*pattern, last), pattern);
}

VELK_RESULT TranslateContinuousPattern(const Exchange& exchange, ContTxPattern* pattern,
                                       ContTxPattern last) {
  const int known = IsUpTo(*pattern, last) ? *pattern : CONT_TX_ALL_ZEROS;
  return Translate(exchange, "ContTxPattern", kContinuousPatterns[known], pattern);
}
