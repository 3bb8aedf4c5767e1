// How a target lays out the records that the codecs know: in another order than callers do, and
// some members wider. Nothing here comes from the public headers.
//
// LAYOUT 1 is a late target and 2 an early one; 3 and 4 are late ones with other Bluetooth chips.
#pragma once

#include <cstdint>

#define IS_EARLY (LAYOUT == 2)

namespace nvram {

using u8 = std::uint8_t;
using u16 = std::uint16_t;
using u32 = std::uint32_t;
using s8 = std::int8_t;
using s16 = std::int16_t;
using s32 = std::int32_t;

// clang-format off
struct nvram_ef_imei_imeisv_struct { u8 pad, other, imei[8], svn; };
struct port_setting_struct {
  u32 tst_baud_rate_dsp, tst_baudrate_l1, cti_baudrate, ps_baudrate, tst_baudrate_ps;
  u16 tst_port_dsp, ps_port, tst_port_ps;
  u8 usb_logging_mode, tst_output_mode, tst_port_l1, cti_uart_port, uart_power_setting, swdbg,
     High_Speed_SIM_Enabled, other;
};

// --- GSM

struct l1cal_agcPathLoss_T { u32 other; struct { s8 gain_offset; s32 max_arfcn; } agcPathLoss[5][13]; };
struct l1cal_lnaPathLoss_T { u8 other; struct { s8 gain_offset_low, gain_offset_middle; } lnaPathLoss[5][13]; };
struct l1cal_rampTable_T {
  struct {
#if !IS_EARLY
    u8 vbias[16];
#endif
    struct { u16 low_weight, hi_weight, mid_level; s16 max_arfcn; } arfcn_weight[IS_EARLY ? 12 : 64];
    struct { u8 other, point[2][16]; } ramp[16];
    u16 power[16];
    s32 lowest_power;
#if LAYOUT == 3
    u8 battery_compensate[3][3];
#elif !IS_EARLY
    u16 battery_compensate[3][3];
#endif
  } rampData;
};
struct l1cal_interRampData_T { u8 other, interRampData[16]; };
struct l1cal_EPSK_interRampData_T { u8 other, EPSK_interRampData[4][17]; };
struct l1cal_crystalAfcData_T {
  struct {
#if !IS_EARLY
    s32 inv_slope;
#endif
    s16 min_dac;
    s32 min_freq;
  } XO_SlopeAreaData[33];
};
struct l1cal_tx_power_rollback_T {
  struct { s8 rollback_5t, rollback_4t, other, rollback_3t, rollback_2t; } rollback_data[5];
};
struct l1cal_txpc_T {
  struct { u16 data[8]; } temp[5];
  s16 temperature;
  struct { u16 data[16]; } adc[5];
  s8 is_calibrated;
};
struct l1cal_temperatureADC_T { u32 other, data[8]; };
struct l1cal_gainrf_T { s16 other, gain_rf[5][64]; };
struct sBBTXParameters {
  u8 other, bbtx_phsel_h, bbtx_phsel, bbtx_offsetQ_h, bbtx_offsetI_h, bbtx_dccoarseQ_h,
     bbtx_dccoarseI_h, bbtx_trimQ_h, bbtx_trimI_h, bbtx_calrcsel_h, bbtx_gain_h,
     bbtx_common_mode_voltage_h;
  s32 apc_bat_temperature_threshold[4], apc_bat_voltage_threshold[4], apc_bat_high_temperature,
      apc_bat_low_temperature, apc_bat_high_voltage, apc_bat_low_voltage;
  u8 bbtx_isCalibrated, bbtx_offsetQ, bbtx_offsetI, bbtx_dccoarseQ, bbtx_dccoarseI, bbtx_trimQ,
     bbtx_trimI, bbtx_calrcsel, bbtx_gain, bbtx_common_mode_voltage;
};

struct Correction { u32 qcorrection, icorrection; };
struct Weights { struct { s16 w_im, w_re; } w_data[19]; };
struct Bias { u16 pa_gain; u8 pa_vbias; s16 pcl_index; };
struct l1cal_rfspecialcoef_T {
  u32 other;
  struct {
    union {
      struct { struct { u32 wordC3, c3mode, bvmode, word6_7_0, word6_6_0, word6_5_0, word6_4_0; } data; } b5ptx;
      struct { struct { Bias PCS1900_pa_vbias[8], DCS1800_pa_vbias[8], GSM900_pa_vbias[8], GSM850_pa_vbias[8]; } data; } qx2100tx;
      struct { u32 Reg8_default[4]; struct { u8 AM_FB_DAC, REFDET_SLOPE_SKEW; } CalData[4]; } ad6546tx;
      struct {
        struct {
          Bias PCS1900_pa_vbias[IS_EARLY ? 8 : 16], DCS1800_pa_vbias[IS_EARLY ? 8 : 16],
               GSM900_pa_vbias[IS_EARLY ? 8 : 16], GSM850_pa_vbias[IS_EARLY ? 8 : 16];
        } data;
      } qx2560tx;
    } tx;
    struct {
      struct { Correction data[5]; } skyip2;
      struct { struct { u32 qpol, ipol; } pol[5]; Correction data[5]; } sky117ip2;
      struct { u32 rxamcalmode; struct { u32 amcode, acode; } data[5]; } qx2090ip2;
#if IS_EARLY
      Weights qx2490_51rf;
#else
      Weights qx2500_51rf;
#endif
    } rx;
  } RFSpecialCoef;
};

// --- TD-SCDMA

struct ast_tl1cal_tempdacData_T { u16 other, tempdacData[8]; };
struct ast_tl1cal_afcData_T { u16 slope, other, initDac; };
struct ast_tl1cal_pathlossData_T { s16 compByTemp[3][8], compByFreq[3][15]; u32 freqTable[15]; };
struct ast_tl1cal_txdacData_T {
#if !IS_EARLY
  u16 maxPaData;
  s16 maxPaPower;
#endif
  u16 paSwitch[2][2];
  s16 compByTemp[3][8], compByFreq[3][15];
  u16 freqTable[15];
  s16 paPower[3][4];
  u16 other, paData[3][4];
};
struct ast_tl1cal_txPdData_T { s32 pdCompByFreq[15]; s16 pdCompMidChannel[3]; };

// --- WCDMA

struct Loss { s8 path_loss_L, path_loss_M, path_loss_H; u16 max_uarfcn; };
struct Subband { s16 pwr_offset_txdac, pwr_offset_dB, pwr_slope, pwr_offset; u16 max_uarfcn; };
struct ul1cal_tempdacData_T { u16 other, tempdacData[8]; };
struct ul1cal_pathlossData_T { struct { Loss gain_of_uarfcn[15]; } pathlossData[8]; };
struct ul1cal_pathlossRxdData_T { struct { Loss gain_of_uarfcn[15]; s8 temper_offset[8]; } pathlossData; };
struct ul1cal_txdacData_T {
  struct {
    struct {
      s16 pwr_dt_comp_by_temperature[8][2];
      Subband pwr_dt_comp_by_subband[15];
      s16 pwr_dt_value[32];
      u16 pwr_dt_dac[32];
      u8 pwr_dt_section, pwr_dt_thr;
    } pwr_dt_data;
    struct { u16 end, start; } tx_hysteresis[2];
    struct {
      s16 vga_comp_by_temperature[8][2];
      Subband vga_comp_by_subband[15];
      u16 vga_dac[IS_EARLY ? 10 : 96];
      struct { u8 vm2, vm1; u16 vbias_dac, dc2dc_level, dc2dc_dac; } pa_data;
    } power_dac[3];
#if !IS_EARLY
    struct { u16 level_1, level_0; } pa_dc2dc;
#endif
  } txdacData;
};
struct ul1cal_txPaOctLevData_T {
  struct {
    struct { u16 pa_gain, vbias_dac; u8 vm2, vm1, dc2dc_lvl; s8 prf; u8 pa_mode; } pmu_level_handle[8];
    u32 pa_phase_compensation[3];
    u8 octlev_num_section;
  } txPaOctLevData;
};
struct ul1cal_txPaDriftCompData_T {
  struct { s16 other, pa_drift_comp_h_table[6][4], pa_drift_comp_w_table[6][2]; } txPaDriftCompData;
};
struct ul1cal_txPrachTmCompData_T {
  struct { struct { s16 other, vga_comp_by_temperature[8][2]; } power_dac[3]; } txPrachTmCompData;
};

// --- The application processor's own

struct FILE_CUSTOM_HDCP_KEY_STRUCT { u8 other, HdcpKeyArray[287]; };
struct WIFI_CFG_PARAM_STRUCT { u32 other; u8 aucMacAddress[6]; };
struct wndrv_cal_txpwr_2400M_struct { u8 other, OFDMTxPWR[14], CCKTxPWR[14]; };
struct wndrv_cal_txpwr_5000M_struct { u8 other, TxPWR[34]; };
struct wndrv_cal_dac_dc_offset_struct { u8 q_ch_offset, other, i_ch_offset; };
struct wndrv_cal_tx_ALC_2400M_struct {
  u8 txOutputPowerDBOFDM[8][14], txAlcOFDM[8][14], other, txOutputPowerDBCCK[14], txAlcCCK[14];
};
struct wndrv_cal_ALC_Slope_2400M_struct {
  u8 alcSlop2Dividend, alcSlop2Divider, other, alcSlop1Dividend, alcSlop1Divider;
};
struct nvram_ef_btradio_rfmd3500_struct {
  u8 other, GpioPolarity[4], GpioMapping[16], BufferSize[4], AdaptiveFrequencyHoppingParameters[29],
     MaxTxPowerLevel[1], LowPowerDriftRate[1], UserBaudRate[3], VoiceSettings[2],
     CVSDGainVolumeSettings[6], CodecConfiguration[8], RadioRegisterOverride[6],
     LCandRMOverrideEnable[4], DebugControl[4], SleepControlParameters[12],
     PowerControlConfiguration[13], LowPowerClockParameter[8], SleepEnableMask[1],
     FixedPINLength[1], FixedPIN[16], HCITransportLayerParameters[3], MaxEncryptionSize[1],
     MinEncryptionSize[1], BluetoothAddress[6];
};
struct nvram_ef_btradio_qx2700_struct {
  u8 other, UART[2], Debug[1], WDT[2], PTA[49], AFH[9], LPOInfo[4], MainOscillatorInfo[5], Sleep[6],
     Radio[30], Codec[1], Voice[2], PinCodeType[1], Encryption[3], UnitKey[16], LinkKeyType[1],
     ClassOfDevice[3], BDAddr[6];
};
struct ap_nvram_btradio_qx2710_struct {
#if LAYOUT == 1
  u8 Reserved6[8], Reserved5[8], Reserved4[4], Reserved3[4], Reserved2[2], Reserved1[2], CoexAdjust[6];
#elif LAYOUT == 3
  u8 Reserved6[16], Reserved5[16], Reserved4[4], Reserved3[4], Reserved2[2], Reserved1[1],
     ECLK_SEL[1], PinCodeType[1], Encryption[3], UintKey[16], LinkKeyType[1], CapId[1];
#endif
#if LAYOUT == 4
  u8 Codec[1], CapId[1];
#else
  u8 TxPWOffset[3], BtFTR[2], Sleep[7], Radio[6], Codec[4], Voice[2];
#endif
  u8 addr[6];
};
// clang-format on

}  // namespace nvram
