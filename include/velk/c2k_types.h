// The records of the CDMA2000 agent's commands (velk/c2k.h).
#ifndef VELK_C2K_TYPES_H
#define VELK_C2K_TYPES_H

#include "velk/types.h"

typedef struct C2K_LIB_CONFIG {
  int32_t bLog;           // not 0: the next connect opens the binary log
  const char* szLogPath;  // may be null. Crash dumps go into its folder, else into the state folder
  uint32_t reserved[2];
} C2K_LIB_CONFIG;

typedef struct C2K_LIB_CONFIG_W {
  int32_t bLog;
  const wchar_t* szLogPath;
  uint32_t reserved[2];
} C2K_LIB_CONFIG_W;

// Only traced.
typedef struct C2K_CONNECT_REQ {
  int32_t eComType;
  uint32_t uComNum;
} C2K_CONNECT_REQ;

typedef enum C2K_RF_ID VELK_ENUM {
  C2K_RF_OTHER = 0,
  C2K_RF_QX2110 = 3,
  C2K_RF_QX2210 = 4,
  C2K_RF_QX2230 = 5,
  C2K_RF_QX2220L = 18,
  C2K_RF_QX2220M = 19,
  C2K_RF_QX2240 = 20,
  C2K_RF_QX2250 = 21,
  C2K_RF_QX2250M = 22,
  C2K_RF_QX2260 = 27,
} C2K_RF_ID;

typedef struct C2K_MS_CAPABILITY {
  uint32_t bandSupport;     // bit n: band class n, 0 to 15
  uint32_t rxdBandSupport;  // the same, also without diversity
  uint32_t rxdEnabled;      // 1 with RX diversity
  uint32_t reserved;
  uint32_t rfId;            // C2K_RF_ID, up to C2K_RF_QX2230
  uint8_t capabilities[4];  // three as the target tells them, and a 0
} C2K_MS_CAPABILITY;

typedef struct C2K_TARGET_VER_INFO {
  char BB_CHIP[64];  // stays empty
  char SW_VER[100];
  char SW_BRANCH[64];
  char SW_FLAVOR[64];
} C2K_TARGET_VER_INFO;

// Travels as it is, but for the spare byte.
typedef struct C2K_LOG_IQ_REQ {
  uint8_t bytes[5];
  uint8_t spare;
  uint16_t words[5];
} C2K_LOG_IQ_REQ;

typedef struct C2K_AFC_CONFIG_EX_REQ {
  uint32_t rfMode;
  uint32_t ctrlMode;
  uint8_t capIdValid;
  uint16_t capId;
  uint8_t dacValid;
  uint16_t initDac;
  uint8_t foeValid;  // C2K_RF_QX2110 gets neither this nor the next
  int16_t foePpb;    // parts per billion
} C2K_AFC_CONFIG_EX_REQ;

typedef struct C2K_TX_AGC_REQ {
  uint32_t rfMode;
  uint32_t ctrlMode;
  uint8_t ucPaMode;
  double prf;
  double paGain;
  double coupleLoss;
  uint8_t ucVm1;
  uint8_t ucVm2;
  uint16_t usVoltCtrl;
  uint32_t ddpcCtrl;  // 16 bits are sent
} C2K_TX_AGC_REQ;

// One report, of the main and the diversity antenna. What is reserved isn't written.
typedef struct C2K_RSSI_CNF {
  double dMainPower;
  double dMainAux;
  double reservedMain;
  uint32_t mainIndicator;
  double dDivPower;
  double dDivAux;
  double reservedDiv;
  uint32_t divIndicator;
} C2K_RSSI_CNF;

// --- The non-signalling test. Its transmit powers travel in steps of 1/64.

enum { C2K_LIST_STEPS = 50, C2K_LIST_POWERS = 10 };

typedef struct C2K_NSFT_RSSI_CNF {
  uint8_t ok;
  double rssiMain;
  double rssiRxd;
  uint16_t pnOffset;
  uint16_t strength;
} C2K_NSFT_RSSI_CNF;

// All steps are sent: 16 bits of a channel and a number of frames, 8 bits of the other integers.
typedef struct C2K_NSFT_LIST_MODE_PARAM {
  uint8_t ucCount;
  uint8_t reserved[7];
  uint32_t index[C2K_LIST_STEPS];
  uint32_t protocol[C2K_LIST_STEPS];
  uint32_t offset[C2K_LIST_STEPS];
  uint32_t band[C2K_LIST_STEPS];
  uint32_t channel[C2K_LIST_STEPS];
  uint32_t walshCode[C2K_LIST_STEPS];
  uint32_t rc[C2K_LIST_STEPS];
  uint32_t numFrames[C2K_LIST_STEPS];
  uint32_t extra[C2K_LIST_STEPS];
  float txPower[C2K_LIST_STEPS];
} C2K_NSFT_LIST_MODE_PARAM;

typedef struct C2K_NSFT_LIST_MODE_RSSI_CNF {
  uint16_t listCount;  // steps
  uint16_t rssiCount;  // values of each
  double rssiMain[C2K_LIST_STEPS][C2K_LIST_POWERS];
  double rssiRxd[C2K_LIST_STEPS][C2K_LIST_POWERS];
} C2K_NSFT_LIST_MODE_RSSI_CNF;

typedef struct C2K_NSFT_LIST_MODE_POWER_REQ {
  uint8_t powerCount;
  double power[C2K_LIST_POWERS];
} C2K_NSFT_LIST_MODE_POWER_REQ;

// --- Fast hopping calibration

enum { C2K_FHC_STEPS = 2000 };

typedef struct C2K_FHC_COMMON_REQ {
  uint16_t usTxRxDelay;
  uint16_t usTxStepLength;
  uint16_t usTxRetuneLength;
  uint16_t usRxStepLength;
  uint16_t usRxRetuneLength;
  uint8_t ucVm1[22][3];
  uint8_t ucVm2[22][3];
  uint16_t usVoltCtrl[22][8];
} C2K_FHC_COMMON_REQ;

typedef struct C2K_FHC_TX_STEP {
  uint8_t ucRetuneInd;
  uint8_t band;        // 0 to 31
  uint16_t channel;    // 0 to 2047
  uint8_t paModeHigh;  // 0 to 15, as is the next
  uint8_t paModeLow;
  double prf;
  double paGain;
  double couplerLoss;
} C2K_FHC_TX_STEP;

typedef struct C2K_FHC_RX_STEP {
  uint8_t ucRetuneInd;
  uint8_t band;      // 0 to 31
  uint16_t channel;  // 0 to 2047
  uint8_t ucLnaMode;
  double cellPower;
} C2K_FHC_RX_STEP;

typedef struct C2K_FHC_TX_REQ {
  uint16_t usTxStepNum;
  C2K_FHC_TX_STEP txFreqSteps[C2K_FHC_STEPS];
} C2K_FHC_TX_REQ;

typedef struct C2K_FHC_RX_REQ {
  uint16_t usRxStepNum;
  C2K_FHC_RX_STEP rxFreqSteps[C2K_FHC_STEPS];
} C2K_FHC_RX_REQ;

typedef struct C2K_FHC_REQ {
  uint32_t reserved;
  C2K_FHC_COMMON_REQ commonReq;
  C2K_FHC_TX_REQ txReq;
  C2K_FHC_RX_REQ rxReq;
} C2K_FHC_REQ;

typedef struct C2K_FHC_CNF {
  uint32_t reserved[2];
  uint16_t txResultCount;
  double pdResult[C2K_FHC_STEPS];  // of the power detector
  uint16_t rxResultCount;
  double mainRssi[C2K_FHC_STEPS];
  double divRssi[C2K_FHC_STEPS];
  int8_t temperature[C2K_FHC_STEPS];
} C2K_FHC_CNF;

#endif
