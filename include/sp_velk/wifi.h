// A phone's Wi-Fi test function: its switch, scripts, calibration and NVRAM. Each command also
// fails when the Wi-Fi driver does.
//
// The words of the records mean what the phone makes of them. An answer that is shorter than its
// record is padded with zeros.
#ifndef SP_VELK_WIFI_H
#define SP_VELK_WIFI_H

#include "velk/plain_forms.h"
#include "velk/types.h"

VELK_API VELK_RESULT SP_VELK_WIFI_OPEN(unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_WIFI_OPEN_r(int handle, unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_WIFI_CLOSE(unsigned ms_timeout);
VELK_API VELK_RESULT SP_VELK_WIFI_CLOSE_r(int handle, unsigned ms_timeout);

typedef struct WIFI_SCRIPT {
  uint8_t bytes[2048];  // a text, such as "adb shell iwpriv wlan0 driver version"
} WIFI_SCRIPT;

VELK_API VELK_RESULT SP_VELK_WiFi_SendScript(unsigned ms_timeout, const WIFI_SCRIPT* req,
                                             WIFI_SCRIPT* cnf);
VELK_API VELK_RESULT SP_VELK_WiFi_SendScript_r(int handle, unsigned ms_timeout,
                                               const WIFI_SCRIPT* req, WIFI_SCRIPT* cnf);

typedef struct WIFI_QUERY_DEVICE {
  uint32_t words[37];
} WIFI_QUERY_DEVICE;

VELK_API VELK_RESULT SP_VELK_WIFI_Query_Chip_Info(unsigned ms_timeout, WIFI_QUERY_DEVICE* cnf);
VELK_API VELK_RESULT SP_VELK_WIFI_Query_Chip_Info_r(int handle, unsigned ms_timeout,
                                                    WIFI_QUERY_DEVICE* cnf);

// --- NVRAM

typedef struct _NVRAM_ACCESS_STRUCT {
  uint32_t dataLen;    // at most 1492, else VELK_FAILED
  uint32_t parameter;  // travels with the data, in both directions
  uint8_t* data;       // NULL gives VELK_FAILED
} NVRAM_ACCESS_STRUCT;

VELK_API VELK_RESULT SP_VELK_WiFi_WriteNVRAM(unsigned ms_timeout,
                                             const NVRAM_ACCESS_STRUCT* access);
VELK_API VELK_RESULT SP_VELK_WiFi_WriteNVRAM_r(int handle, unsigned ms_timeout,
                                               const NVRAM_ACCESS_STRUCT* access);
// `dataLen` becomes the number of bytes read, at most those asked for. An answer that hasn't the
// length that it claims gives VELK_FAILED, and that claim in `dataLen`.
VELK_API VELK_RESULT SP_VELK_WiFi_ReadNVRAM(unsigned ms_timeout, NVRAM_ACCESS_STRUCT* access);
VELK_API VELK_RESULT SP_VELK_WiFi_ReadNVRAM_r(int handle, unsigned ms_timeout,
                                              NVRAM_ACCESS_STRUCT* access);

// --- Calibration

// The form without a handle takes one all the same, and ignores it.
VELK_API VELK_RESULT SP_VELK_WIFI_Set_Chip_CalIdx(int ignored, unsigned ms_timeout,
                                                  uint32_t index) VELK_HAND_WRITTEN;
VELK_API VELK_RESULT SP_VELK_WIFI_Set_Chip_CalIdx_r(int handle, unsigned ms_timeout,
                                                    uint32_t index);

// Of the path loss.
typedef struct WIFI_PL_CALIBRATION_REQ {
  uint32_t words[3];
  uint32_t count;  // at most 108, else VELK_FAILED
  uint32_t entries[108];
} WIFI_PL_CALIBRATION_REQ;

typedef struct WIFI_PL_CALIBRATION_CNF {
  uint32_t words[104];
} WIFI_PL_CALIBRATION_CNF;

VELK_API VELK_RESULT SP_VELK_WIFI_PLCalibration(unsigned ms_timeout,
                                                const WIFI_PL_CALIBRATION_REQ* req,
                                                WIFI_PL_CALIBRATION_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_WIFI_PLCalibration_r(int handle, unsigned ms_timeout,
                                                  const WIFI_PL_CALIBRATION_REQ* req,
                                                  WIFI_PL_CALIBRATION_CNF* cnf);

// --- Calibration of the frequency (AFC). After a failure these fill their result with zeros.

typedef struct WIFI_AFC_Calibration_REQ {
  uint32_t words[5];
} WIFI_AFC_Calibration_REQ;

typedef struct WIFI_AFC_Calibration_CNF {
  uint32_t words[4];
} WIFI_AFC_Calibration_CNF;

typedef struct WIFI_C0C1_Calibration_REQ {
  uint32_t words[8];
} WIFI_C0C1_Calibration_REQ;

typedef struct WIFI_C0C1_Calibration_CNF {
  uint32_t words[27];
} WIFI_C0C1_Calibration_CNF;

typedef struct WIFI_FreErr_Calibration_REQ {
  uint32_t words[2];
} WIFI_FreErr_Calibration_REQ;

typedef struct WIFI_FreErr_Calibration_CNF {
  uint32_t words[2];
} WIFI_FreErr_Calibration_CNF;

VELK_API VELK_RESULT SP_VELK_WIFI_AFC_Calibration(unsigned ms_timeout,
                                                  const WIFI_AFC_Calibration_REQ* req,
                                                  WIFI_AFC_Calibration_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_WIFI_AFC_Calibration_r(int handle, unsigned ms_timeout,
                                                    const WIFI_AFC_Calibration_REQ* req,
                                                    WIFI_AFC_Calibration_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_WIFI_C0C1_Calibration(unsigned ms_timeout,
                                                   const WIFI_C0C1_Calibration_REQ* req,
                                                   WIFI_C0C1_Calibration_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_WIFI_C0C1_Calibration_r(int handle, unsigned ms_timeout,
                                                     const WIFI_C0C1_Calibration_REQ* req,
                                                     WIFI_C0C1_Calibration_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_WIFI_FreErr_Calibration(unsigned ms_timeout,
                                                     const WIFI_FreErr_Calibration_REQ* req,
                                                     WIFI_FreErr_Calibration_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_WIFI_FreErr_Calibration_r(int handle, unsigned ms_timeout,
                                                       const WIFI_FreErr_Calibration_REQ* req,
                                                       WIFI_FreErr_Calibration_CNF* cnf);

typedef struct WIFI_Write_NVRAM_REQ {
  uint32_t words[3];
} WIFI_Write_NVRAM_REQ;
typedef WIFI_Write_NVRAM_REQ WIFI_Write_File_REQ;

typedef struct WIFI_Write_NVRAM_CNF {
  uint32_t words[1];
} WIFI_Write_NVRAM_CNF;
typedef WIFI_Write_NVRAM_CNF WIFI_Write_File_CNF;

typedef struct WIFI_Read_NVRAM_REQ {
  uint32_t words[1];
} WIFI_Read_NVRAM_REQ;
typedef WIFI_Read_NVRAM_REQ WIFI_Read_File_REQ;

typedef struct WIFI_Read_NVRAM_CNF {
  uint32_t words[3];
} WIFI_Read_NVRAM_CNF;
typedef WIFI_Read_NVRAM_CNF WIFI_Read_File_CNF;

// NVRAM and file are the phone's. Beware: all four send the same command, so to the phone a read
// looks like a write whose second and third words are 0.
VELK_API VELK_RESULT SP_VELK_WIFI_AFC_Write_NVRAM_REQ(unsigned ms_timeout,
                                                      const WIFI_Write_NVRAM_REQ* req,
                                                      WIFI_Write_NVRAM_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_WIFI_AFC_Write_NVRAM_REQ_r(int handle, unsigned ms_timeout,
                                                        const WIFI_Write_NVRAM_REQ* req,
                                                        WIFI_Write_NVRAM_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_WIFI_AFC_Write_File_REQ(unsigned ms_timeout,
                                                     const WIFI_Write_File_REQ* req,
                                                     WIFI_Write_File_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_WIFI_AFC_Write_File_REQ_r(int handle, unsigned ms_timeout,
                                                       const WIFI_Write_File_REQ* req,
                                                       WIFI_Write_File_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_WIFI_AFC_Read_NVRAM_REQ(unsigned ms_timeout,
                                                     const WIFI_Read_NVRAM_REQ* req,
                                                     WIFI_Read_NVRAM_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_WIFI_AFC_Read_NVRAM_REQ_r(int handle, unsigned ms_timeout,
                                                       const WIFI_Read_NVRAM_REQ* req,
                                                       WIFI_Read_NVRAM_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_WIFI_AFC_Read_File_REQ(unsigned ms_timeout,
                                                    const WIFI_Read_File_REQ* req,
                                                    WIFI_Read_File_CNF* cnf);
VELK_API VELK_RESULT SP_VELK_WIFI_AFC_Read_File_REQ_r(int handle, unsigned ms_timeout,
                                                      const WIFI_Read_File_REQ* req,
                                                      WIFI_Read_File_CNF* cnf);

#endif
