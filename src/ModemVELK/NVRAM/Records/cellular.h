// The codecs of the radios' records that the application processor keeps too.
#pragma once

#include "ModemVELK/NVRAM/Records/codec.h"
#include "velk/nvram_gsm_types.h"
#include "velk/nvram_wcdma_types.h"

extern const Codec<l1cal_agcPathLoss_T> kAgcPathLoss;
extern const Codec<l1cal_rampTable_T> kRampTable;
extern const Codec<l1cal_rampTable_T_Ex> kRampTableEx;
extern const Codec<l1cal_rampTable_T_Ex2> kRampTableEx2;
extern const Codec<l1cal_interRampData_T> kInterRamp;
extern const Codec<l1cal_EPSK_interRampData_T> kEpskInterRamp;
extern const Codec<BBTXParameters_T> kBasebandTx;
extern const Codec<l1cal_crystalAfcData_T> kCrystalAfc;

extern const Codec<RF_SKY74045_Coef_T> kSky74045;
extern const Codec<RF_SKY74117_Coef_T> kSky74117;
extern const Codec<RF_QX2090B_Coef_T> kQx2090B;
extern const Codec<RF_BRIGHT5P_Coef_T> kBright5P;
extern const Codec<qx2100tx> kQx2100PaBias;

extern const Codec<ul1cal_tempdacData_T> kWcdmaTemperatureDac;
extern const Codec<ul1cal_pathlossData_T> kWcdmaPathLoss;
