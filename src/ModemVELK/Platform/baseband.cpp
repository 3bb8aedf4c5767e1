// Registers of the baseband and of the power-management chip, and summed measurements.
#include "velk/baseband.h"

#include "VelkHandle/exchange.h"
#include "messages/modem/baseband.h"
#include "messages/modem/codes/message_ids.h"

namespace {

constexpr Message kRegRead{modem_id::FT_REG_READ, modem_id::FT_REG_READ_CNF};
constexpr Message kRegWrite{modem_id::FT_REG_WRITE, modem_id::FT_REG_WRITE_CNF};
constexpr Message kAdcGetMeaData{modem_id::FT_ADC_GETMEADATA, modem_id::FT_ADC_GETMEADATA_CNF};
constexpr Message kPmicRegRead{modem_id::FT_PMIC_REG_READ, modem_id::FT_PMIC_REG_READ_CNF};
constexpr Message kPmicRegWrite{modem_id::FT_PMIC_REG_WRITE, modem_id::FT_PMIC_REG_WRITE_CNF};

constexpr ConfirmRoute kRoutes[] = {
    {modem_id::FT_REG_READ_CNF, "ProcessRegRead_cnf", nullptr, sizeof(modem::FT_REG_READ_CNF)},
    {modem_id::FT_REG_WRITE_CNF, "ProcessRegWrite_cnf", nullptr, sizeof(modem::FT_REG_WRITE_CNF)},
    {modem_id::FT_ADC_GETMEADATA_CNF, "ProcessADCMeaData_cnf", nullptr,
     sizeof(modem::FT_ADC_GETMEADATA_CNF)},
    {modem_id::FT_PMIC_REG_READ_CNF, "PMIC_Cnf", nullptr, sizeof(modem::FT_PMIC_REG_READ_CNF)},
    {modem_id::FT_PMIC_REG_WRITE_CNF, "PMIC_Cnf", nullptr, sizeof(modem::FT_PMIC_REG_WRITE_CNF)},
};

constexpr SupportRow kSupport[] = {
    {"VELK_BB_RegRead", modem_id::FT_REG_READ},
    {"VELK_BB_RegRead_Ex", modem_id::FT_REG_READ},
    {"VELK_BB_RegWrite", modem_id::FT_REG_WRITE},
    {"VELK_BB_RegWrite_Ex", modem_id::FT_REG_WRITE},
    {"VELK_BB_ADCGetMeaSumData", modem_id::FT_ADC_GETMEADATA},
    {"VELK_BB_ADCGetMeaSumData_Ex", modem_id::FT_ADC_GETMEADATA},
    {"VELK_PMIC_RegRead", modem_id::FT_PMIC_REG_READ},
    {"VELK_PMIC_RegWrite", modem_id::FT_PMIC_REG_WRITE},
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
