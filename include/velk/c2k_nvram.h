// The calibration data and the identity of a CDMA2000 modem, through the agent of velk/c2k.h.
//
// A table has a number, its dbSeg, and one of the structs here. Those with a star exist for each
// band.
//
//   0, 16          C2K_DB_WORDS               12            C2K_DB_IDENTITY
//   1, 17, 33      C2K_DB_KEYED_WORDS         13            C2K_DB_BLOCK
//   2*, 24*        C2K_DB_STAGES              14            C2K_DB_BYTES
//   3*             C2K_DB_WORD_TRIPLES        15*           `len` bytes, up to 65,535
//   4*             C2K_DB_BYTE_TRIPLES        18* to 23*    C2K_DB_GROUPS_A
//   5*, 25*        C2K_DB_TRIPLE              26* to 29*    C2K_DB_GROUPS_B
//   6*             C2K_DB_WORD_VALUES         30            C2K_DB_FLOATS
//   7*, 9*         C2K_DB_WORD_ROWS           31*           C2K_DB_WORD_PAIR
//   8*, 10*        C2K_DB_BYTE_VALUES         32*           C2K_DB_WORD
//   11             nothing
#ifndef VELK_C2K_NVRAM_H
#define VELK_C2K_NVRAM_H

#include "velk/types.h"

typedef struct C2K_DB_WORDS {
  uint16_t first;
  uint16_t second;
  uint32_t third;
} C2K_DB_WORDS;

typedef struct C2K_DB_KEYED_WORD {
  uint8_t key;
  uint16_t value;
} C2K_DB_KEYED_WORD;
typedef struct C2K_DB_KEYED_WORDS {
  C2K_DB_KEYED_WORD entries[8];
} C2K_DB_KEYED_WORDS;

typedef struct C2K_DB_STAGE {
  double a, b;
  uint16_t c, d, e, f;
} C2K_DB_STAGE;
typedef struct C2K_DB_STAGES {
  uint32_t head;  // 8 bits are kept
  C2K_DB_STAGE entries[8];
  double x[4];
  uint16_t y[3];
} C2K_DB_STAGES;

typedef struct C2K_DB_TRIPLE {
  double v[3];
} C2K_DB_TRIPLE;

// Values under a key of 16 or 8 bits.
typedef struct C2K_DB_WORD_TRIPLE {
  uint16_t key;
  double v[3];
} C2K_DB_WORD_TRIPLE;
typedef struct C2K_DB_WORD_TRIPLES {
  C2K_DB_WORD_TRIPLE entries[16];
} C2K_DB_WORD_TRIPLES;

typedef struct C2K_DB_BYTE_TRIPLE {
  uint8_t key;
  double v[3];
} C2K_DB_BYTE_TRIPLE;
typedef struct C2K_DB_BYTE_TRIPLES {
  C2K_DB_BYTE_TRIPLE entries[8];
} C2K_DB_BYTE_TRIPLES;

typedef struct C2K_DB_WORD_VALUE {
  uint16_t key;
  double v;
} C2K_DB_WORD_VALUE;
typedef struct C2K_DB_WORD_VALUES {
  C2K_DB_WORD_VALUE entries[16];
} C2K_DB_WORD_VALUES;
typedef struct C2K_DB_WORD_PAIR {
  C2K_DB_WORD_VALUE entries[2];
} C2K_DB_WORD_PAIR;

typedef struct C2K_DB_WORD_ROW {
  uint16_t key;
  double v[8];
} C2K_DB_WORD_ROW;
typedef struct C2K_DB_WORD_ROWS {
  C2K_DB_WORD_ROW entries[16];
} C2K_DB_WORD_ROWS;

typedef struct C2K_DB_BYTE_VALUE {
  uint8_t key;
  double v;
} C2K_DB_BYTE_VALUE;
typedef struct C2K_DB_BYTE_VALUES {
  C2K_DB_BYTE_VALUE entries[8];
} C2K_DB_BYTE_VALUES;

typedef struct C2K_DB_GROUPS_A {
  uint16_t keys[16];
  uint8_t header[8];
  double values[8][8][16];  // by header, group and key
} C2K_DB_GROUPS_A;

typedef struct C2K_DB_GROUPS_B {
  uint16_t keys[16];
  uint8_t header[8];
  double values[3][8][16];  // by group, header and key
} C2K_DB_GROUPS_B;

// The spare bytes aren't kept.
typedef struct C2K_DB_BLOCK {
  uint8_t pair1[2], spare1[2];
  uint8_t pair2[2], spare2[2];
  uint32_t word1;
  uint8_t pair3[2], spare3[2];
  uint32_t word2;
  uint8_t pair4[2], spare4[2];
  uint8_t data[951];
} C2K_DB_BLOCK;

typedef struct C2K_DB_BYTES {
  uint8_t data[92];
} C2K_DB_BYTES;

typedef struct C2K_DB_FLOATS {
  double v[4];  // kept in single precision
} C2K_DB_FLOATS;

typedef struct C2K_DB_WORD {
  uint16_t value;
} C2K_DB_WORD;

// The texts are hexadecimal numbers, the MEID without its check digit. After
// VELK_MMC2K_SetTargetGenType_r with 1, the identity goes by the multi-mode commands, which write
// the MEID only.
typedef struct C2K_DB_IDENTITY {
  uint32_t selector;  // which is written: 0 the MEID, else the ESN
  char meid[17];
  char esn[9];
} C2K_DB_IDENTITY;

// `buf` points to the table's struct; `len` counts for table 15 only. The agent asks the target for
// its bands when it doesn't know them yet. VELK_INVALID_ARGUMENTS for a band that hasn't the table,
// VELK_INVALID_LID from dbSeg 34 on.
VELK_API VELK_RESULT VELK_C2K_ReadNvram(unsigned ms_timeout, int band, unsigned dbSeg, void* buf,
                                        int len);
VELK_API VELK_RESULT VELK_C2K_ReadNvram_r(int handle, unsigned ms_timeout, int band, unsigned dbSeg,
                                          void* buf, int len);
VELK_API VELK_RESULT VELK_C2K_WriteNvram(unsigned ms_timeout, int band, unsigned dbSeg,
                                         const void* buf, int len);
VELK_API VELK_RESULT VELK_C2K_WriteNvram_r(int handle, unsigned ms_timeout, int band,
                                           unsigned dbSeg, const void* buf, int len);

// 1 to 65,535 bytes of a record, by its name in the handle's NVRAM database.
VELK_API VELK_RESULT VELK_C2K_ReadNvramEx_r(int handle, unsigned ms_timeout, const char* lid,
                                            uint16_t rid, void* buf, uint32_t size);
VELK_API VELK_RESULT VELK_C2K_WriteNvramEx_r(int handle, unsigned ms_timeout, const char* lid,
                                             uint16_t rid, const void* buf, uint32_t size);

VELK_API VELK_RESULT VELK_C2K_ClearRfNvram(unsigned ms_timeout);
VELK_API VELK_RESULT VELK_C2K_ClearRfNvram_r(int handle, unsigned ms_timeout);
VELK_API VELK_RESULT VELK_C2K_CalInitNvram(unsigned ms_timeout, uint8_t mode);
VELK_API VELK_RESULT VELK_C2K_CalInitNvram_r(int handle, unsigned ms_timeout, uint8_t mode);
VELK_API VELK_RESULT VELK_C2K_CalInitNvramEx_r(int handle, unsigned ms_timeout, uint8_t mode,
                                               uint8_t type);
VELK_API VELK_RESULT VELK_C2K_FlushNvram(unsigned ms_timeout);
VELK_API VELK_RESULT VELK_C2K_FlushNvram_r(int handle, unsigned ms_timeout);

#endif
