// The numbers that the target's database has for the callers' enumerators. They come back in the
// callers' types, to go into a copy of a record.
#pragma once

#include "VelkHandle/exchange.h"
#include "velk/gsm/types.h"

// 255 for what either side doesn't know.
FrequencyBand GetFrequencyBandEnumValue(const Exchange& exchange, FrequencyBand band);

// The others are 0 where the database lacks the name.

// 0 also for CodingSchemeNone and for an unknown scheme.
CodingScheme GetCodingSchemeEnumValue(const Exchange& exchange, CodingScheme scheme);

// An unknown pattern is NB_TX_RANDOM_WITH_SYNC_SEQ.
APCTxPattern GetApcTxPatternEnumValue(const Exchange& exchange, APCTxPattern pattern);

// These have no 0, which may be another one: VELK_INTERNAL_DB_ERROR where the database lacks the
// name.

// An unknown scheme is CodingSchemeNone, which is 0 where the database lacks it.
VELK_RESULT TranslateCodingScheme(const Exchange& exchange, CodingScheme* scheme);
// What lies behind `last` is NB_TX_RANDOM_WITH_SYNC_SEQ, or CONT_TX_ALL_ZEROS.
VELK_RESULT TranslateBurstPattern(const Exchange& exchange, APCTxPattern* pattern,
                                  APCTxPattern last);
VELK_RESULT TranslateContinuousPattern(const Exchange& exchange, ContTxPattern* pattern,
                                       ContTxPattern last);
