// What the headers of the GSM radio share.
//
// Targets number these enumerations as they like. Where a member is said to go "by name", the
// target gets the number that its own database has for the name; elsewhere it gets the caller's.
#ifndef VELK_GSM_TYPES_H
#define VELK_GSM_TYPES_H

#include "velk/rf_types.h"

// By name, any other number is sent as 255.
typedef enum FrequencyBand VELK_ENUM {
  FrequencyBand400 = 0,
  FrequencyBand850 = 1,
  FrequencyBand900 = 2,
  FrequencyBand1800 = 3,
  FrequencyBand1900 = 4,
  FrequencyBandCount = 5,
} FrequencyBand;

typedef enum CodingScheme VELK_ENUM {
  CodingSchemeNone = 0,
  CodingSchemeCS1 = 1,
  CodingSchemeCS2 = 2,
  CodingSchemeCS3 = 3,
  CodingSchemeCS4 = 4,
  CodingSchemePRACh8 = 5,
  CodingSchemePRACh11 = 6,
  CodingSchemeMCS1 = 7,
  CodingSchemeMCS2 = 8,
  CodingSchemeMCS3 = 9,
  CodingSchemeMCS4 = 10,
  CodingSchemeMCS5 = 11,
  CodingSchemeMCS6 = 12,
  CodingSchemeMCS7 = 13,
  CodingSchemeMCS8 = 14,
  CodingSchemeMCS9 = 15,
} CodingScheme;

// The bits of a burst. By name, a pattern that a command doesn't know is the last one.
typedef enum APCTxPattern VELK_ENUM {
  AB_TX_RANDOM_WITH_SYNC_SEQ = 0,
  NB_TX_ALL_ZEROS_WITHOUT_TSC = 1,
  NB_TX_ALL_ONES_WITHOUT_TSC = 2,
  NB_TX_ALTER_BITS_WITHOUT_TSC = 3,
  NB_TX_RANDOM_WITH_TSC = 4,
  NB_TX_PATTERN_WITHOUT_TSC = 5,
  NB_TX_FIXED_RANDOM_WITH_TSC = 6,
  NB_TX_FIXED_ALL_ZEROS_WITH_TSC = 7,
  NB_TX_FIXED_ALTER_BITS_WITH_TSC = 8,
  NB_TX_FIXED_ALL_ONES_WITH_TSC = 9,
  NB_TX_FIXED_OE_PATTERN_WITH_TSC = 10,
  NB_TX_RANDOM_WITH_SYNC_SEQ = 11,
} APCTxPattern;

// The bits of a continuous transmission. By name, one that a command doesn't know is the first.
typedef enum ContTxPattern VELK_ENUM {
  CONT_TX_ALL_ZEROS = 0,
  CONT_TX_ALL_ONES = 1,
  CONT_TX_ALTERNATE_BITS = 2,
  CONT_TX_PSEUDO_RANDOM = 3,
  CONT_TX_PATTERN_WITHOUT_TSC = 4,
} ContTxPattern;

// Called once with the target's verdict, on the thread of the handle's callbacks.
typedef void (*VELK_RfOkCallback)(uint8_t ok, int16_t token, void* user);

#endif
