// The first generation of pre-distortion, CIM3 and the amplifier's profile: a table for each call.
#include "ModemVELK/RF/MMRF/by_path.h"

namespace {

// Each calls use(struct_name, form) with the form of the table that the record's type selects.

constexpr auto kDpdTable = [](auto& record, auto use) {
  switch (record.am_pm_param_type) {
    case MMRF_DPD_AM_LUT:
      return use("MMRfTestDPDAMLutPerBand", &record.table.am);
    case MMRF_DPD_PM_LUT:
      return use("MMRfTestDPDPMLutPerBand", &record.table.pm);
    case MMRF_DPD_IMPLICIT:
      return use("MMRfTestDPDFacParamResult", &record.table.result);
    default:
      return use("MMRfTestDPDFacParamToolSet", &record.table.tool_set);
  }
};

constexpr auto kCim3Table = [](auto& record, auto use) {
  if (record.lut_param_type == 0) return use("MMRfTestCIM3FacParamSet", &record.table.param_set);
  return use("MMRfTestCIM3LutPerBand", &record.table.lut);
};

constexpr auto kProfileTable = [](auto& record, auto use) {
  if (record.pa_param_type == 1) return use("MMRfTestDPDPaFacParamResult", &record.table.result);
  return use("MMRfTestDPDPaProfileFacParam", &record.table.profile);
};

// The data have one size, whichever form they hold.
template <class Table, class Request>
void PutTable(RequestData& data, const char* sized_as, Table table, const Request& req) {
  data.Resize(data.SizeOf(sized_as));
  table(req, [&](const char* struct_name, const Source& form) { data.Put(struct_name, form); });
}

template <class Table, class Confirm>
void TakeTable(AnswerData& data, Table table, Confirm& cnf) {
  table(cnf,
        [&](const char* struct_name, const Destination& form) { data.Update(struct_name, form); });
}

constexpr Report DpdReport(const char* path, const char* echo = nullptr) {
  return {path, "dpd_status", "dpd_error_code", echo};
}
constexpr Report Cim3Report(const char* path, const char* echo = nullptr) {
  return {path, "cim3_status", "cim3_error_code", echo};
}
constexpr Report ProfileReport(const char* path, const char* echo = nullptr) {
  return {path, "dpd_pa_status", "dpd_pa_error_code", echo};
}

}  // namespace

VELK_RESULT VELK_MMRf_StartDpdFacCal_r(int handle, uint32_t ms_timeout,
                                       const MMRfTestCmdDpdFacStartReq* req) {
  return Exchange(handle, __func__,
                  MmrfCommand(MMRF_TEST_CMD_START_DPD_FAC_CAL, "GetStartDpdFacCalMessageHandler"))
      .Put("param.dpd_fac_start_dim", req)
      .Wait(Effective(ms_timeout))
      .Then(ExpectReport<MMRfTestCmdDpdFacStartReq>,
            DpdReport("param.dpd_start_fac_rpt", "dpd_start_dim"));
}

VELK_RESULT VELK_MMRf_GetDpdFacCalParam_r(int handle, uint32_t ms_timeout,
                                          const MMRfTestDpdGetFacParamReq* req,
                                          MMRfTestDpdGetFacParamCnf* cnf) {
  return Exchange(handle, __func__,
                  MmrfCommand(MMRF_TEST_CMD_GET_DPD_FAC_RESULT, "GetDpdFacCalParamMessageHandler"))
      .Need(cnf)
      .Put("param.dpd_fac_set_get_dim", req)
      .Wait(Effective(ms_timeout))
      .Then(ExpectGood, DpdReport("param.dpd_get_fac_rpt"))
      .Get("param.dpd_get_fac_rpt.dpd_set_get_dim", cnf)
      .GetData([&](AnswerData& data) {
        kDpdTable(*cnf, [&](const char* struct_name, auto* form) {
          // The two look-up tables, which are long, come as they are if they can.
          if (sizeof *form == sizeof cnf->table && data.KeepsOurLayout(struct_name)) {
            data.Slice(0, form);
          } else {
            data.Update(struct_name, form);
          }
        });
      });
}

VELK_RESULT VELK_MMRf_SetDpdFacCalParam_r(int handle, uint32_t ms_timeout,
                                          const MMRfTestDpdSetFacParamReq* req) {
  return Exchange(
             handle, __func__,
             MmrfCommand(MMRF_TEST_CMD_SET_DPD_FAC_RESULT, "GetSetDpdFacCalParamMessageHandler"))
      .Put("param.dpd_fac_set_get_dim", req)
      .PutData([&](RequestData& data) { PutTable(data, "MMRfTestDPDFacIO", kDpdTable, *req); })
      .Wait(Effective(ms_timeout))
      .Then(ExpectReport<MMRfTestDpdGetFacParamReq>,
            DpdReport("param.dpd_set_fac_rpt", "dpd_set_get_dim"));
}

VELK_RESULT VELK_MMRf_DpdEnable_r(int handle, uint32_t ms_timeout,
                                  const MMRfTestDpdFacEnDisReq* req) {
  return Exchange(handle, __func__,
                  MmrfCommand(MMRF_TEST_CMD_DPD_FAC_EN_DIS, "GetDpdEnableMessageHandler"))
      .Put("param.dpd_fac_en_dis", req)
      .Wait(Effective(ms_timeout))
      .Then(ExpectReport<std::uint16_t>,
            DpdReport("param.dpd_en_dis_rpt", "dpd_switch_cmd.rat_idx"));
}

VELK_RESULT VELK_MMRf_StartCim3FacCal_r(int handle, uint32_t ms_timeout,
                                        const MMRfTestCmdCim3FacStartReq* req) {
  return Exchange(handle, __func__,
                  MmrfCommand(MMRF_TEST_CMD_START_CIM3_FAC_CAL, "GetStartCim3FacCalMessageHandler"))
      .Put("param.cim3_fac_start_dim", req)
      .Wait(Effective(ms_timeout))
      .Then(ExpectReport<MMRfTestCmdCim3FacStartReq>,
            Cim3Report("param.cim3_start_fac_rpt", "cim3_start_dim"));
}

VELK_RESULT VELK_MMRf_GetCim3FacCalParam_r(int handle, uint32_t ms_timeout,
                                           const MMRfTestCim3GetFacParamReq* req,
                                           MMRfTestCim3GetFacParamCnf* cnf) {
  return Exchange(
             handle, __func__,
             MmrfCommand(MMRF_TEST_CMD_GET_CIM3_FAC_RESULT, "GetCim3FacCalParamMessageHandler"))
      .Need(cnf)
      .Put("param.cim3_fac_set_get_dim", req)
      .Wait(Effective(ms_timeout))
      .Then(ExpectGood, Cim3Report("param.cim3_get_fac_rpt"))
      .Get("param.cim3_get_fac_rpt.cim3_set_get_dim", cnf)
      .GetData([&](AnswerData& data) { TakeTable(data, kCim3Table, *cnf); });
}

VELK_RESULT VELK_MMRf_SetCim3FacCalParam_r(int handle, uint32_t ms_timeout,
                                           const MMRfTestCim3SetFacParamReq* req) {
  return Exchange(
             handle, __func__,
             MmrfCommand(MMRF_TEST_CMD_SET_CIM3_FAC_RESULT, "GetSetCim3FacCalParamMessageHandler"))
      .Put("param.cim3_fac_set_get_dim", req)
      .PutData([&](RequestData& data) { PutTable(data, "MMRfTestCIM3FacIO", kCim3Table, *req); })
      .Wait(Effective(ms_timeout))
      .Then(ExpectReport<MMRfTestCim3GetFacParamReq>,
            Cim3Report("param.cim3_set_fac_rpt", "cim3_set_get_dim"));
}

VELK_RESULT VELK_MMRf_Cim3Enable_r(int handle, uint32_t ms_timeout,
                                   const MMRfTestCim3FacEnDisReq* req) {
  return Exchange(handle, __func__,
                  MmrfCommand(MMRF_TEST_CMD_CIM3_FAC_EN_DIS, "GetCim3EnableMessageHandler"))
      .Put("param.cim3_fac_en_dis", req)
      .Wait(Effective(ms_timeout))
      .Then(ExpectReport<std::uint16_t>,
            Cim3Report("param.cim3_en_dis_rpt", "cim3_switch_cmd.rat_idx"));
}

VELK_RESULT VELK_MMRf_StartDpdPaProfileFacCal_r(int handle, uint32_t ms_timeout,
                                                const MMRfTestCmdDpdPaProfileFacStartReq* req) {
  return Exchange(handle, __func__,
                  MmrfCommand(MMRF_TEST_CMD_START_DPD_PA_PROFILE_FAC_CAL,
                              "GetStartDpdPaProfileFacCalMessageHandler"))
      .Put("param.dpd_pa_profile_fac_start_dim", req)
      .Wait(Effective(ms_timeout))
      .Then(ExpectReport<MMRfTestCmdDpdPaProfileFacStartReq>,
            ProfileReport("param.dpd_pa_profile_start_fac_rpt", "dpd_pa_start_dim"));
}

VELK_RESULT VELK_MMRf_GetDpdPaProfileFacCalParam_r(int handle, uint32_t ms_timeout,
                                                   const MMRfTestDpdGetPaProfileFacParamReq* req,
                                                   MMRfTestDpdGetPaProfileFacParamCnf* cnf) {
  return Exchange(handle, __func__,
                  MmrfCommand(MMRF_TEST_CMD_GET_DPD_PA_PROFILE_FAC_RESULT,
                              "GetDpdPaProfileFacCalParamMessageHandler"))
      .Need(cnf)
      .Put("param.dpd_pa_profile_fac_set_get_dim", req)
      .Wait(Effective(ms_timeout))
      .Then(ExpectGood, ProfileReport("param.dpd_pa_profile_get_fac_rpt"))
      .Update("param.dpd_pa_profile_get_fac_rpt.dpd_pa_set_get_dim", cnf)
      .GetData([&](AnswerData& data) { TakeTable(data, kProfileTable, *cnf); });
}

VELK_RESULT VELK_MMRf_SetDpdPaProfileFacCalParam_r(int handle, uint32_t ms_timeout,
                                                   const MMRfTestDpdSetPaProfileFacParamReq* req) {
  MMRfTestDpdGetPaProfileFacParamReq echo;
  return Exchange(handle, __func__,
                  MmrfCommand(MMRF_TEST_CMD_SET_DPD_PA_PROFILE_FAC_RESULT,
                              "GetSetDpdPaProfileFacCalParamMessageHandler"))
      .Put("param.dpd_pa_profile_fac_set_get_dim", req)
      .PutData([&](RequestData& data) {
        PutTable(data, "MMRfTestDPDPaProfileFacParam", kProfileTable, *req);
      })
      .Wait(Effective(ms_timeout))
      .Then(ExpectGood, ProfileReport("param.dpd_pa_profile_set_fac_rpt"))
      .Get("param.dpd_pa_profile_set_fac_rpt.dpd_pa_set_get_dim", &echo,
           {LeftOut("pa_param_type")});
}

VELK_RESULT VELK_MMRf_GetDpdCim3LUTConfig_r(int handle, uint32_t ms_timeout,
                                            const MMRfTestCmdGetLUTConfig* req,
                                            MMRfTestResultGetLUTConfig* cnf) {
  return Exchange(handle, __func__,
                  MmrfCommand(MMRF_TEST_CMD_GET_DPD_CIM3_LUT_CONFIG,
                              "GetDpdCim3LutConfigMessageHandler"))
      .Put("param.getLutConfigParam", req)
      .Wait(Effective(ms_timeout))
      .Then(ExpectGood,
            Report{"param.get_lut_config_rpt", "get_config_status", "get_config_error_code"})
      .Update("param.get_lut_config_rpt.config", cnf)
      .GetData([&](AnswerData& data) {
        if (cnf->lut_type == MMRF_LUT_DPD) {
          data.Update("MMRfDpdLutConfig", &cnf->config.dpd);
        } else if (cnf->lut_type == MMRF_LUT_CIM3) {
          data.Update("MMRfCim3LutConfig", &cnf->config.cim3);
        } else {
          data.Fail(VELK_FAILED);
        }
      });
}
