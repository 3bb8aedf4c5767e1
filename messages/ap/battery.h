// The phone's ADC and its fuel gauge.
#pragma once

#include "messages/ap/link.h"
#include "messages/ap/unexported.h"

namespace ap {

struct FT_ADC_REQ {
  AP_FT_H header;
  uint32_t type;
  union {
    uint32_t dummy;  // the value that is set
  } req;
};
static_assert(offsetof(FT_ADC_REQ, req) == 8 && sizeof(FT_ADC_REQ) == 12);

struct FT_ADC_CNF {
  AP_FT_H header;
  uint32_t type;
  uint32_t status;
  uint32_t dummy;
  union {
    struct {
      uint32_t num;
    } m_channel_num;
    struct {
      uint32_t isExist;
    } m_efuse_cal;
    struct {
      int32_t vol;
    } m_bat_vol;
    struct {
      int32_t capacity;
    } m_bat_capacity;
    struct {
      int32_t val;
    } m_cartune_val;
    struct {
      int32_t current;
    } m_current;
    struct {
      int32_t current_CIC1;
    } m_current_CIC1;
    struct {
      int32_t current_CIC2;
    } m_current_CIC2;
    int32_t dummy;
  } cnf;
};
static_assert(offsetof(FT_ADC_CNF, status) == 8 && offsetof(FT_ADC_CNF, cnf) == 16 &&
              sizeof(FT_ADC_CNF) == 20);

struct FT_BATT_READ_INFO_REQ {
  AP_FT_H header;
  uint32_t type;
  union {
    WM_BAT_FW_READ_REQ m_rWmFwReadReq;
    WM_BAT_SOC_READ_REQ m_rWmSocReadReq;
    WM_BAT_SOC_WRITE_REQ m_rWmSocWriteReq;
    struct {
      int32_t para;
    } m_rWmEnableITReq;
  } cmd;
};
static_assert(offsetof(FT_BATT_READ_INFO_REQ, cmd.m_rWmSocWriteReq.nReqWriteSocType) == 12 &&
              sizeof(FT_BATT_READ_INFO_REQ) == 16);

struct FT_BATT_READ_INFO_CNF {
  AP_FT_H header;
  uint32_t type;
  union {
    WM_BAT_FW_READ_CNF m_rWmFwReadResult;
    WM_BAT_SOC_READ_CNF m_rWmSocReadResult;
    WM_BAT_SOC_WRITE_CNF m_rWmSocWriteResult;
    WM_BAT_SOC_WRITE_CNF m_rWmEnableITResult;
  } result;
  uint8_t status;
};
static_assert(offsetof(FT_BATT_READ_INFO_CNF, result.m_rWmFwReadResult.Drv_Status) == 16 &&
              offsetof(FT_BATT_READ_INFO_CNF, result.m_rWmSocReadResult.Drv_Status) == 12 &&
              offsetof(FT_BATT_READ_INFO_CNF, status) == 20 && sizeof(FT_BATT_READ_INFO_CNF) == 24);

struct FT_ADC_GETMEADATA {
  AP_FT_H header;
  uint8_t channel;
  uint16_t Meacount;
};
static_assert(offsetof(FT_ADC_GETMEADATA, Meacount) == 6 && sizeof(FT_ADC_GETMEADATA) == 8);

struct FT_ADC_GETMEADATA_CNF {
  AP_FT_H header;
  uint32_t value;
  int32_t drv_status;
  uint8_t status;
};
static_assert(offsetof(FT_ADC_GETMEADATA_CNF, status) == 12 && sizeof(FT_ADC_GETMEADATA_CNF) == 16);

}  // namespace ap
