// Callers' records of every kind, for the tests of the record reader.
#ifndef FIXTURE_RECORDS_H
#define FIXTURE_RECORDS_H

#include "velk/types.h"

typedef enum FixtureMode VELK_ENUM {
  FIXTURE_MODE_OFF = -1,
  FIXTURE_MODE_ON = 3,
} FixtureMode;

typedef struct {
  int16_t power;
  bool valid;
} FixturePoint;

typedef struct FixtureRecord {
  uint32_t dl_freq[2][15] VELK_COUNTED_BY(num_freq);
  uint8_t num_freq;
  FixturePoint points[3];
  FixtureMode mode;
  union {
    uint64_t serial;
    char text[8];
  } id;
  uint32_t flags : 3;
  double gain;
  const struct FixtureRecord* next;
  void (*callback)(int);
} FixtureRecord;

#endif
