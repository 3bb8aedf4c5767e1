// The self-tests of the modem API. They stand on this floor since five of them need it.
#include <algorithm>
#include <array>
#include <span>

#include "ApVELK/UnitTest/nvram_tests.h"
#include "ModemVELK/UnitTest/modem_tests.h"
#include "System/text.h"
#include "VelkHandle/fun_log_sentry.h"

namespace {

struct ModemTest {
  uint32_t id;
  const char* description;
  bool (*function)(const ModemTestRun& run);
};

constexpr ModemTest kTests[] = {
    {1324, "sim_hw_test", UT_1324_sim_hw_test},
    {1325, "[MMRF]", UT_1325_MMRFQueryCMR},
    {1326, "[RF]", UT_1326_RF_TPO},
    {1327, "[URF]", UT_1327_URF_TPO},
    {1328, "[MMRF]", UT_1328_MMRFQueryCMRV7},
    {3000, "[Stress Test] Connection Channel", velk_connection_channel_stress_test},
    {3001, "[Stress Test] Connection Channel", velk_connection_channel_stress_test_random},
    {10001, "[SP NVRAM] init", UT_SP_VELK_NVRAM_Init},
    {10002, "[SP NVRAM] read", UT_SP_VELK_NVRAM_Read},
    {10003, "[SP NVRAM] write", UT_SP_VELK_NVRAM_Write},
    {10004, "[SP NVRAM] backup", UT_SP_VELK_NVRAM_Backup},
    {10005, "[SP NVRAM] restore", UT_SP_VELK_NVRAM_Restore},
    {10006, "[Imp_Test] Serdes Test", velk_implement_test},
    {23218, "[Gen98] Verify Index Query", VerifyIndexQuery},
};

constexpr auto kListed = [] {
  std::array<VELK_TestCase, std::size(kTests)> listed{};
  std::ranges::transform(kTests, listed.begin(), [](const ModemTest& test) {
    return VELK_TestCase{test.id, test.description};
  });
  return listed;
}();

bool RunTest(const CVELKFunLogSentry& call, const ModemTestRun& run, uint32_t id) {
  const auto tell = [&](const char* what) {
    run.Print(sys::Format("Test ID %d: %s", static_cast<int>(id), what));
  };
  const ModemTest* const test = std::ranges::find(kTests, id, &ModemTest::id);
  if (test == std::end(kTests)) {
    tell("not found, Skip this.");
    return true;
  }
  tell("Start");
  const std::string rule(51, '=');
  run.trace.Info().Print("%s", rule.c_str());
  run.trace.Info().Print("Test ID %u: %s", id, test->description);
  run.trace.Info().Print("%s", rule.c_str());
  const bool passed =
      call.Run([&] { return test->function(run) ? VELK_SUCCESS : VELK_FAILED; }) == VELK_SUCCESS;
  tell(passed ? "success" : "failed");
  return passed;
}

}  // namespace

int* VELK_QueryTestCase(const VELK_TestCase** table_out, int* count_out) {
  if (table_out != nullptr) *table_out = kListed.data();
  if (count_out != nullptr) *count_out = kListed.size();
  return count_out;
}

bool VELK_UnitTest(const uint32_t* ids, int count, VELK_UT_Print_CallBack_T print, void* param) {
  if (count <= 0) return true;
  if (ids == nullptr) return false;
  const CVELKFunLogSentry call(kTestedHandle, __func__, CVELKFunLogSentry::kAnySlot);
  const ModemTestRun run{call.trace(), print, param};
  return call.Run([&] {
    const auto passes = [&](uint32_t id) { return RunTest(call, run, id); };
    return std::ranges::all_of(std::span(ids, count), passes) ? VELK_SUCCESS : VELK_FAILED;
  }) == VELK_SUCCESS;
}
