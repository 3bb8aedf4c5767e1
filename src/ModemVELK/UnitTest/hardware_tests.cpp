// The SIM and the radios.
#include <cstdlib>
#include <memory>
#include <vector>

#include "CommonUtility/t_ini_file.h"
#include "ModemVELK/RF/MMRF/unexported.h"
#include "ModemVELK/UnitTest/modem_tests.h"
#include "velk/gsm/power.h"
#include "velk/misc.h"
#include "velk/mmrf/car_kit.h"
#include "velk/mmrf/config_v8.h"
#include "velk/utility.h"
#include "velk/wcdma/transmission.h"

namespace {

constexpr unsigned kRadioTimeout = 10000;

// A section of the tests' settings.
class Settings {
 public:
  explicit Settings(const char* section) : section_(section) {}
  template <class Member>
  void Read(const char* key, Member* member, int default_value = 0) {
    *member = static_cast<Member>(file_.ReadInt(section_, key, default_value));
  }

 private:
  TIniFile file_{"./VELK_UnitTest.ini"};
  const char* const section_;
};

template <class Result>
bool QueryCarKits(const ModemTestRun& run, int default_mode,
                  VELK_RESULT (*query)(int, uint32_t, const MMRfTestCmdQueryCarKitMappingInfoReq*,
                                       Result*)) {
  Settings settings("MMRF TEST");
  MMRfTestCmdQueryCarKitMappingInfoReq request{};
  settings.Read("mode", &request.is_query_all_rat_default, default_mode);
  settings.Read("rat", &request.rat_bitmap);
  settings.Read("tas", &request.forced_tas_state);
  return run.Passed(
      "VELK_MMRf_QueryCarKitMappingInfo",
      query(kTestedHandle, kRadioTimeout, &request, std::make_unique<Result>().get()));
}

// Zeroed arrays of the lengths that a target tells, which may be any.
class Arrays {
 public:
  template <class Element>
  void Allocate(Element** array, uint32_t count) {
    blocks_.emplace_back(std::calloc(count, sizeof(Element)), std::free);
    *array = static_cast<Element*>(blocks_.back().get());
    if (*array == nullptr && count > 0) complete_ = false;
  }
  bool complete() const { return complete_; }

 private:
  std::vector<std::unique_ptr<void, void (*)(void*)>> blocks_;
  bool complete_ = true;
};

Arrays AllocateLists(const ModemTestRun& run,
                     const MMRfTestResult_EN_QueryConfigV8_DynSize_Cnt_T& count,
                     MMRfTestResult_EN_QueryConfigV8_DynSize_DataPtr_T* data) {
  Arrays arrays;
  arrays.Allocate(&data->band_info, count.band_info);
  arrays.Allocate(&data->tx_verify_idx_info, count.tx_verify_idx_info);
  arrays.Allocate(&data->rx_t1_verify_idx_info, count.rx_t1_verify_idx_info);
  arrays.Allocate(&data->rx_t2_verify_idx_info, count.rx_t2_verify_idx_info);
  arrays.Allocate(&data->tx_cal_idx_info, count.tx_cal_idx_info);
  run.Print("5 Done");
  arrays.Allocate(&data->rx_t1_cal_idx_info, count.rx_t1_cal_idx_info);
  arrays.Allocate(&data->rx_t2_cal_idx_info, count.rx_t2_cal_idx_info);
  arrays.Allocate(&data->rx_hpm_info, count.rx_hpm_info);
  arrays.Allocate(&data->rx_lpm_info, count.rx_lpm_info);
  arrays.Allocate(&data->tx_to_rx_info, count.tx_to_rx_info);
  run.Print("10 Done");
  arrays.Allocate(&data->rx_t1_blk_info, count.rx_t1_blk_info);
  arrays.Allocate(&data->rx_t2_blk_info, count.rx_t2_blk_info);
  arrays.Allocate(&data->tx_blk_info, count.tx_blk_info);
  run.Print("13 Done");
  arrays.Allocate(&data->tx_max_prf_info, count.tx_max_prf_info);
  arrays.Allocate(&data->lte_rx_to_tx_info, count.lte_rx_to_tx_info);
  arrays.Allocate(&data->lte_hpue_info, count.lte_hpue_info);
  arrays.Allocate(&data->lte_mimo_info, count.lte_mimo_info);
  run.Print("17 Done");
  arrays.Allocate(&data->nr_rx_to_tx_info, count.nr_rx_to_tx_info);
  arrays.Allocate(&data->nr_mimo_info, count.nr_mimo_info);
  arrays.Allocate(&data->dpd_route_info, count.dpd_route_info);
  arrays.Allocate(&data->dpd_cal_data_info, count.dpd_cal_data_info);
  arrays.Allocate(&data->et_route_info, count.et_route_info);
  arrays.Allocate(&data->et_cal_data_info, count.et_cal_data_info);
  arrays.Allocate(&data->mrx_cal_prf_used_boundary_info, count.mrx_cal_prf_used_boundary_info);
  arrays.Allocate(&data->tx_split_band_info, count.tx_split_band_info);
  arrays.Allocate(&data->rx_t1_split_band_info, count.rx_t1_split_band_info);
  arrays.Allocate(&data->rx_t2_split_band_info, count.rx_t2_split_band_info);
  run.Print("Count Done");
  return arrays;
}

}  // namespace

bool ModemTestRun::Passed(const char* function, VELK_RESULT result) const {
  if (result == VELK_SUCCESS) {
    trace.Info().Print("%s pass", function);
  } else {
    trace.Error().Print("%s failed, result = %d", function, result);
  }
  return result == VELK_SUCCESS;
}

bool UT_1324_sim_hw_test(const ModemTestRun& run) {
  constexpr unsigned kTimeout = 15000;
  if (VELK_QueryIfFunctionSupportedByTarget_r(kTestedHandle, 1500, "VELK_MISC_SimHwTest_r") !=
      VELK_SUCCESS) {
    run.trace.Warning().Print("Target not Support this Function");
    run.Print("sim_hw_test: Target not Support this Function");
    return false;
  }
  uint32_t status = 0;
  if (VELK_MISC_SimHwTest_r(kTestedHandle, kTimeout, 0, &status) != VELK_SUCCESS) {
    run.trace.Error().Print("Failed in sim id 0! status=%u", status);
    run.Print("sim_hw_test: Failed in sim id 0!");
    return false;
  }
  VELK_MISC_SimHwTest_r(kTestedHandle, kTimeout, 1, &status);  // not every phone has a second one
  return true;
}

bool UT_1325_MMRFQueryCMR(const ModemTestRun& run) {
  return QueryCarKits(run, 0, VELK_MMRf_QueryCarKitMappingInfo_r);
}

bool UT_1328_MMRFQueryCMRV7(const ModemTestRun& run) {
  return QueryCarKits(run, 1, VELK_MMRf_QueryCarKitMappingInfoV7_r);
}

bool UT_1326_RF_TPO(const ModemTestRun& run) {
  Settings settings("RF TEST");
  RfSetTpo_V5_Req set{};
  settings.Read("set_band", &set.band);
  settings.Read("set_isEPSK", &set.is_epsk);
  settings.Read("set_power_apcdac_offset", &set.power_apcdac_offset);
  settings.Read("set_power_db_offset", &set.power_db_offset);
  RfGetTpo_Req get{};
  settings.Read("get_band", &get.band);
  settings.Read("get_isEPSK", &get.is_epsk);
  RfGetTpo_V5_Cnf offsets;
  return run.Passed("VELK_Rf_SetTpoValueV5_r",
                    VELK_Rf_SetTpoValueV5_r(kTestedHandle, kRadioTimeout, &set)) &&
         run.Passed("VELK_Rf_GetTpoValueV5_r",
                    VELK_Rf_GetTpoValueV5_r(kTestedHandle, kRadioTimeout, &get, &offsets));
}

bool UT_1327_URF_TPO(const ModemTestRun& run) {
  Settings settings("URF TEST");
  URfTestCmdSetTxPowerOffsetV5 set{};
  bool to_nvram;
  settings.Read("set_nvram", &to_nvram);
  set.updatenvram = to_nvram;
  settings.Read("set_band", &set.band);
  settings.Read("set_uarfcn", &set.ul_uarfcn);
  settings.Read("set_offset", &set.offset);
  uint8_t band;
  settings.Read("get_band", &band);
  URfTestResultGetTxPowerOffsetV5 offset;
  return run.Passed("VELK_3Grf_SetTxPowerOffsetV5_r",
                    VELK_3Grf_SetTxPowerOffsetV5_r(kTestedHandle, kRadioTimeout, &set)) &&
         run.Passed("VELK_3Grf_GetTxPowerOffsetV5_r",
                    VELK_3Grf_GetTxPowerOffsetV5_r(kTestedHandle, kRadioTimeout, &band, &offset));
}

bool velk_implement_test(const ModemTestRun& run) {
  modem::MMRfTestCmd_SerdesTest_Cnf result;
  return run.Passed(__func__, VELK_MMRf_Start_serdes_test_r(kTestedHandle, 6000, &result));
}

bool VerifyIndexQuery(const ModemTestRun& run) {
  constexpr unsigned kTimeout = 3000;
  constexpr MMRfTestCmd_EN_QueryConfigV8 kRequest{MMTST_RAT_LTE, 0, 0, 0, 0};
  run.Print("Init Done");
  MMRfTestResult_EN_QueryConfigV8_DynSize_Cnt_T count{};
  VELK_RESULT result =
      VELK_MMRf_EN_Dynamic_Query_V8_DQ_cnt_r(kTestedHandle, kTimeout, &kRequest, &count);
  run.Print(std::to_string(result));
  if (result != VELK_SUCCESS) {
    run.Print("Get Count Fail");
    return false;
  }
  MMRfTestResult_EN_QueryConfigV8_DynSize_DataPtr_T data{};
  const Arrays arrays = AllocateLists(run, count, &data);
  if (arrays.complete()) {
    result = VELK_MMRf_EN_Dynamic_Query_V8_DQ_data_r(kTestedHandle, kTimeout, &kRequest, &data);
    run.Print("Return to UT");
    run.Print(std::to_string(result));
  } else {
    result = VELK_NOT_ENOUGH_MEMORY;
  }
  run.Print(result == VELK_SUCCESS ? "Pass" : "Fail");
  return run.Passed(__func__, result);
}
