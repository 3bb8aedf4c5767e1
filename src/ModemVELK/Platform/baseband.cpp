// Registers of the baseband and of the power-management chip, and summed measurements.
#include "velk/baseband.h"

#include "VelkHandle/exchange.h"
#include "messages/modem/baseband.h"

namespace {

constexpr Message kRegRead{2, 3};
constexpr Message kRegWrite{4, 5};
constexpr Message kAdcGetMeaData{6, 7};
constexpr Message kPmicRegRead{63, 64};
constexpr Message kPmicRegWrite{65, 66};

constexpr ConfirmRoute kRoutes[] = {
    {3, "ProcessRegRead_cnf", nullptr, sizeof(modem::FT_REG_READ_CNF)},
    {5, "ProcessRegWrite_cnf", nullptr, sizeof(modem::FT_REG_WRITE_CNF)},
    {7, "ProcessADCMeaData_cnf", nullptr, sizeof(modem::FT_ADC_GETMEADATA_CNF)},
    {64, "PMIC_Cnf", nullptr, sizeof(modem::FT_PMIC_REG_READ_CNF)},
    {66, "PMIC_Cnf", nullptr, sizeof(modem::FT_PMIC_REG_WRITE_CNF)},
};

constexpr SupportRow kSupport[] = {
    {"VELK_BB_RegRead", 2},     {"VELK_BB_RegRead_Ex", 2},       {"VELK_BB_RegWrite", 4},
    {"VELK_BB_RegWrite_Ex", 4}, {"VELK_BB_ADCGetMeaSumData", 6}, {"VELK_BB_ADCGetMeaSumData_Ex", 6},
    {"VELK_PMIC_RegRead", 63},  {"VELK_PMIC_RegWrite", 65},
};

}  // namespace

extern const Family kBaseband{.name = "baseband", .modem = kRoutes, .support = kSupport};

VELK_RESULT VELK_BB_RegRead_r(int handle, const RegRead_Req* req, VELK_RegReadCallback callback,
                              int16_t* token, void* user) {
  return Exchange(handle, __func__, kRegRead).Put(req).Post(callback, token, user);
}

VELK_RESULT VELK_BB_RegRead_Ex_r(int handle, unsigned ms_timeout, const RegRead_Req* req,
                                 RegRead_Cnf* cnf) {
  return Exchange(handle, __func__, kRegRead)
      .Ask(req, Exactly(ms_timeout), cnf)
      .Expect("status", 0);
}

VELK_RESULT VELK_BB_RegWrite_r(int handle, const RegWrite_Req* req, VELK_RegWriteCallback callback,
                               int16_t* token, void* user) {
  return Exchange(handle, __func__, kRegWrite).Put(req).Post(callback, token, user);
}

VELK_RESULT VELK_BB_RegWrite_Ex_r(int handle, unsigned ms_timeout, const RegWrite_Req* req,
                                  RegWrite_Cnf* cnf) {
  return Exchange(handle, __func__, kRegWrite)
      .Ask(req, Exactly(ms_timeout), cnf)
      .Expect("status", 0);
}

VELK_RESULT VELK_BB_ADCGetMeaSumData_r(int handle, const ADCMeaData_Req* req,
                                       VELK_ADCMeaDataCallback callback, int16_t* token,
                                       void* user) {
  return Exchange(handle, __func__, kAdcGetMeaData).Put(req).Post(callback, token, user);
}

VELK_RESULT VELK_BB_ADCGetMeaSumData_Ex_r(int handle, unsigned ms_timeout,
                                          const ADCMeaData_Req* req, ADCMeaData_Cnf* cnf) {
  return Exchange(handle, __func__, kAdcGetMeaData)
      .Ask(req, Exactly(ms_timeout), cnf)
      .Expect("status", 0);
}

// These leave the verdict to the caller, who finds it in the record.
VELK_RESULT VELK_PMIC_RegRead_r(int handle, unsigned ms_timeout, const RegRead_Req* req,
                                RegRead_Cnf* cnf) {
  return Exchange(handle, __func__, kPmicRegRead).Ask(req, AtLeastMinimum(ms_timeout), cnf);
}

VELK_RESULT VELK_PMIC_RegWrite_r(int handle, unsigned ms_timeout, const RegWrite_Req* req,
                                 RegWrite_Cnf* cnf) {
  return Exchange(handle, __func__, kPmicRegWrite).Ask(req, AtLeastMinimum(ms_timeout), cnf);
}
