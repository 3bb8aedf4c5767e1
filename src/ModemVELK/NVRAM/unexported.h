// What the library knows and doesn't export.
#pragma once

#include <cstdint>

#include "ModemVELK/NVRAM/nvram_database.h"
#include "velk/nvram_gsm_types.h"

// The low 16 bits of the LID's number, or 0.
bool VELK_NVRAM_GetLIDbyName_r(const NvramDatabase& database, const char* name, std::uint16_t* lid);

// --- Records/transposed.cpp: two GSM records for callers whose language keeps arrays column by
// column

// Output [r][c] is input [c][r]. 1 for a null pointer or a 0, 2 when the length is no whole number
// of elements, 3 when it isn't that of the rows and columns; else 0.
int Invert2DArray(const char* buf_in, char* buf_out, unsigned length, unsigned element_size,
                  unsigned rows, unsigned columns);

// The table has 13 rows of 5 entries. A null one gives VELK_FAILED.
VELK_RESULT VELK_NVRAM_Compose_agcPathLoss_for_VB(const l1cal_agcPathLoss_T* vb_loss, char* buf,
                                                  int buf_len);
VELK_RESULT VELK_NVRAM_Compose_agcPathLoss_for_VB_r(int handle, const l1cal_agcPathLoss_T* vb_loss,
                                                    char* buf, int buf_len);
VELK_RESULT VELK_NVRAM_Decompose_agcPathLoss_for_VB(l1cal_agcPathLoss_T* vb_loss, const char* buf,
                                                    int buf_len);
VELK_RESULT VELK_NVRAM_Decompose_agcPathLoss_for_VB_r(int handle, l1cal_agcPathLoss_T* vb_loss,
                                                      const char* buf, int buf_len);

// Each ramp has 16 rows of 2 points.
VELK_RESULT VELK_NVRAM_Compose_rampTable_for_VB(const l1cal_rampTable_T* vb_ramp, char* buf,
                                                int buf_len);
VELK_RESULT VELK_NVRAM_Compose_rampTable_for_VB_r(int handle, const l1cal_rampTable_T* vb_ramp,
                                                  char* buf, int buf_len);
VELK_RESULT VELK_NVRAM_Decompose_rampTable_for_VB(l1cal_rampTable_T* vb_ramp, const char* buf,
                                                  int buf_len);
VELK_RESULT VELK_NVRAM_Decompose_rampTable_for_VB_r(int handle, l1cal_rampTable_T* vb_ramp,
                                                    const char* buf, int buf_len);
