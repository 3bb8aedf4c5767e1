// The records of the multi-mode CDMA2000 commands (velk/c2k_multimode.h). Each `double` is in dB.
#ifndef VELK_C2K_MULTIMODE_TYPES_H
#define VELK_C2K_MULTIMODE_TYPES_H

#include "velk/types.h"

// What an older target doesn't tell is 0.
typedef struct MMC2K_CAPABILITY {
  uint16_t rfId;
  uint32_t bandSupport;
  uint32_t rxdBandSupport;
  uint32_t mipiBandSupport;
  uint32_t dpdBandSupport;
  uint32_t rxdPathNum;
  uint32_t nsftListModeType;
  uint32_t rxCalCW;
} MMC2K_CAPABILITY;

// Hexadecimal numbers, the MEID without its check digit.
typedef struct MMC2K_MEID {
  char meid[17];
  char esn[9];  // is only read
} MMC2K_MEID;

// --- Buses

typedef struct MMC2K_MIPI_WRITE_REQ {
  uint16_t mipiPort;
  uint32_t mipiUsid;
  uint32_t mipiAddr;
  uint32_t mipiData;
} MMC2K_MIPI_WRITE_REQ;

typedef struct MMC2K_MIPI_READ_REQ {
  uint16_t mipiPort;
  uint32_t mipiUsid;
  uint32_t mipiAddr;
} MMC2K_MIPI_READ_REQ;

typedef struct MMC2K_BSI_WRITE_REQ {
  uint16_t bsiId;
  uint32_t bsiAddr;
  uint32_t bsiData;
} MMC2K_BSI_WRITE_REQ;

typedef struct MMC2K_BSI_READ_REQ {
  uint16_t bsiId;
  uint32_t bsiAddr;
} MMC2K_BSI_READ_REQ;

typedef struct MMC2K_BPI_WRITE_REQ {
  uint32_t rfMode;
  uint32_t bpiData;
} MMC2K_BPI_WRITE_REQ;

typedef struct MMC2K_RF_MODE_REQ {
  uint32_t rfMode;
} MMC2K_RF_MODE_REQ;

// A request into which the library doesn't look.
typedef struct MMC2K_WORD_REQ {
  uint32_t reserved;
} MMC2K_WORD_REQ;

// --- The transmitter

typedef struct MMC2K_CHANNEL_PARAM {
  uint8_t rc;
  uint8_t chType;
  uint8_t fchRate;
  uint8_t schRate;  // isn't read: the target gets fchRate for both
  uint16_t txPreamble;
} MMC2K_CHANNEL_PARAM;

typedef struct MMC2K_TX_CONTROL_REQ {
  uint8_t rfMode;
  uint8_t action;
  uint8_t sigType;
  uint8_t band;
  uint16_t channel;
  uint32_t frequency;
  uint32_t extra;
  MMC2K_CHANNEL_PARAM chParam;
} MMC2K_TX_CONTROL_REQ;

typedef struct MMC2K_TX_AGC_REQ {
  uint8_t rfMode;
  uint8_t paType;
  uint8_t ctrlMode;
  uint8_t ilpcEnable;
  uint8_t paTblIndex;
  uint8_t paMode;
  double antennaPower;
  double txPower;
  double paGain;
  double couplerLoss;
  uint16_t extra[2];
  uint8_t vm1;
  uint8_t vm2;
  uint16_t dc2dcLevel;
} MMC2K_TX_AGC_REQ;

typedef struct MMC2K_TX_GAIN_CNF {
  int8_t rfMode;
  uint8_t opMode;
  uint8_t pgaIndex;
  uint8_t paIndex;
  int8_t powerDetectorIndex;
  uint8_t pgaMode;
  int32_t desiredTxGain;
  int32_t targetGain;
  int32_t paGain;
  int32_t pgaGain;
  int32_t digitalGain;
  int32_t powerDetectorGain;
  int32_t couplerLossGain;
  int32_t backOffGain;
  int32_t compensation;
  int32_t powerDetectorValue;
} MMC2K_TX_GAIN_CNF;

typedef struct MMC2K_DPD_FLAG_REQ {
  uint8_t updateNvram;
  uint8_t reserved[3];
  uint32_t dpdFlag;
} MMC2K_DPD_FLAG_REQ;

// --- The crystal

typedef struct MMC2K_AFC_CONFIG_REQ {
  uint8_t ctrlMode;
  uint8_t capIdValid;
  uint16_t capId;
  uint8_t extra;
  uint8_t dacValid;
  uint16_t dacValue;
} MMC2K_AFC_CONFIG_REQ;

typedef struct MMC2K_AFC_DATA {
  uint16_t initDacValue;
  int16_t afcSlopeInv;
  uint16_t capId;
  uint16_t extra;
} MMC2K_AFC_DATA;

// --- The receiver

typedef struct MMC2K_RX_CONTROL_REQ {
  uint8_t rfMode;
  uint8_t action;
  uint8_t rxPath;
  uint8_t band;
  uint16_t channel;
  uint16_t ctrlMode;
} MMC2K_RX_CONTROL_REQ;

typedef struct MMC2K_RX_AGC_REQ {
  uint8_t rfMode;
  uint8_t rxPath;
  uint8_t ctrlMode;
  uint8_t powerMode;
  uint8_t lnaMode;
  uint8_t extra[3];
} MMC2K_RX_AGC_REQ;

typedef struct MMC2K_RX_AGC_V7_REQ {
  uint8_t rfMode;
  uint8_t pathBitmap;
  uint8_t testMode;
  uint8_t agcFsm;
  uint8_t powerMode;
  uint8_t lnaMode;
  uint8_t pgaIndex;
  uint8_t agcDcFixBmp;
  int32_t digitalGain;
} MMC2K_RX_AGC_V7_REQ;

typedef struct MMC2K_RSSI_CNF {
  double mainPower;
  double divPower;
} MMC2K_RSSI_CNF;

typedef struct MMC2K_RX_LNA_REQ {
  uint8_t bandNum;
  uint8_t bandClass[5];
} MMC2K_RX_LNA_REQ;

typedef struct MMC2K_RX_LNA_CNF {
  uint8_t data[1500];  // as the target sends them
} MMC2K_RX_LNA_CNF;

typedef struct MMC2K_RX_GAIN_REQ {
  uint32_t rfMode;
  uint32_t path;
} MMC2K_RX_GAIN_REQ;

typedef struct MMC2K_RX_GAIN_CNF {
  int8_t rfMode;
  uint8_t pathBitmap;
  uint8_t pgaIndex;
  uint8_t lnaIndex;
  int8_t eLnaIndex;
  uint8_t mLnaIndex;
  int32_t digitalGain;
  int32_t rfGain;
  int32_t pathLoss;
  int32_t wideBandPower;
  int32_t inBandPower;
  int32_t rssi;
  int32_t dcEstI;
  int32_t dcEstQ;
} MMC2K_RX_GAIN_CNF;

// --- I/Q dumps

typedef struct MMC2K_RX_IQ_DUMP_REQ {
  uint32_t rfMode;
  uint32_t pathIndex;
  uint32_t dumpNode;
  uint32_t iqNum;
} MMC2K_RX_IQ_DUMP_REQ;

typedef struct MMC2K_TX_IQ_DUMP_REQ {
  uint32_t rfMode;
  uint32_t dumpSel;
  uint32_t nodeSel;
  uint32_t iqNum;
} MMC2K_TX_IQ_DUMP_REQ;

typedef struct MMC2K_IQ_DUMP_CNF {
  uint32_t bufferSize;  // bytes
  uint32_t blockNum;
} MMC2K_IQ_DUMP_CNF;

// --- The non-signalling test

typedef struct MMC2K_NSFT_POWER_UP_REQ {
  uint16_t band;
  uint16_t channel;
  uint8_t walshCode;
  uint8_t radioConfig;
} MMC2K_NSFT_POWER_UP_REQ;

typedef struct MMC2K_NSFT_TX_POWER_REQ {
  uint16_t band;
  uint16_t channel;
  double txPower;  // travels in steps of 1/64
} MMC2K_NSFT_TX_POWER_REQ;

typedef struct MMC2K_NSFT_FER_REQ {
  uint16_t band;
  uint16_t channel;
  uint16_t numFrames;
  uint16_t extra;
} MMC2K_NSFT_FER_REQ;

typedef struct MMC2K_NSFT_FER_CNF {
  uint32_t status;
  int16_t badFrames;
  uint16_t totalFrames;
} MMC2K_NSFT_FER_CNF;

typedef struct MMC2K_NSFT_RSSI_REQ {
  uint16_t band;
  uint16_t channel;
} MMC2K_NSFT_RSSI_REQ;

typedef struct MMC2K_NSFT_RSSI_CNF {
  uint32_t status;
  uint16_t extra[2];
  double mainRssi;
  double divRssi;
} MMC2K_NSFT_RSSI_CNF;

enum { MMC2K_LIST_ENTRIES = 50, MMC2K_LIST_POWERS = 20 };

// The library passes the arrays on, whole, and doesn't look into them.
typedef struct MMC2K_NSFT_LIST_REQ {
  uint8_t count;
  uint8_t array1[MMC2K_LIST_ENTRIES];
  uint16_t array2[MMC2K_LIST_ENTRIES];
  uint16_t array3[MMC2K_LIST_ENTRIES];
  uint8_t array4[MMC2K_LIST_ENTRIES];
  uint8_t array5[MMC2K_LIST_ENTRIES];
  uint16_t array6[MMC2K_LIST_ENTRIES];
  uint8_t array7[MMC2K_LIST_ENTRIES];
  double powers[MMC2K_LIST_ENTRIES][MMC2K_LIST_POWERS];  // travel in steps of 1/64
  uint8_t array9[MMC2K_LIST_ENTRIES];
} MMC2K_NSFT_LIST_REQ;

typedef struct MMC2K_NSFT_LIST_CNF {
  uint32_t word;
  uint8_t count;
  uint8_t array1[MMC2K_LIST_ENTRIES];
  uint16_t array2[MMC2K_LIST_ENTRIES];
  uint16_t array3[MMC2K_LIST_ENTRIES];
  uint8_t array4[MMC2K_LIST_ENTRIES];
  uint8_t array5[MMC2K_LIST_ENTRIES];
  double results[2][MMC2K_LIST_ENTRIES][MMC2K_LIST_POWERS];
} MMC2K_NSFT_LIST_CNF;

// --- Calibration data

typedef struct MMC2K_PA_SECTION {
  uint8_t paMode;
  int16_t prf;  // dB
  double paGain;
  uint8_t vm1;
  uint8_t vm2;
  uint16_t dc2dcLevel;
} MMC2K_PA_SECTION;

// Whole dB are read as the nearest number.
typedef struct MMC2K_TX_DATA {
  int8_t hysteresisStart0;  // dB, as are the next three
  int8_t hysteresisEnd0;
  int8_t hysteresisStart1;
  int8_t hysteresisEnd1;
  uint8_t paSectionNum;
  MMC2K_PA_SECTION paSection[8];  // all travel
  double couplerLoss[3];
  int8_t temperature[8];
  uint16_t channel[16];
  double tableA[8][8][16];
  double tableB[3][8][16];
  int16_t paPhaseComp[3];
} MMC2K_TX_DATA;

typedef struct MMC2K_RX_DATA {
  int8_t temperature[8];
  uint16_t channel[16];
  double table1[8][8][16];
  double table2[8][8][16];
} MMC2K_RX_DATA;

typedef struct MMC2K_PA_BIAS {
  uint8_t band;  // a write takes this and the next from its arguments
  uint8_t rfMode;
  uint8_t data[32];
} MMC2K_PA_BIAS;

// --- Fast hopping calibration

enum { MMC2K_FHC_STEPS = 1000 };

typedef struct MMC2K_FHC_TX_STEP {
  uint8_t rfMode;
  uint8_t stepInd;
  uint8_t band;
  uint16_t channel;
  double txPower;
} MMC2K_FHC_TX_STEP;

typedef struct MMC2K_FHC_RX_STEP {
  uint8_t stepInd;
  uint8_t band;
  uint16_t channel;
  uint8_t path;
  uint8_t powerMode;
  uint8_t lnaMode;
} MMC2K_FHC_RX_STEP;

// All steps are sent, whatever the counts say.
typedef struct MMC2K_FHC_REQ {
  uint16_t txRxDelay;
  uint16_t txStepLength;
  uint16_t txRetuneLength;
  uint16_t rfModeSwitchLength;
  uint16_t rxStepLength;
  uint16_t rxRetuneLength;
  uint16_t txStepNum;
  MMC2K_FHC_TX_STEP txSteps[MMC2K_FHC_STEPS];
  uint16_t rxStepNum;
  MMC2K_FHC_RX_STEP rxSteps[MMC2K_FHC_STEPS];
} MMC2K_FHC_REQ;

typedef struct MMC2K_FHC_CNF {
  uint16_t words[2];
  double results[3][MMC2K_FHC_STEPS];
} MMC2K_FHC_CNF;

#endif
