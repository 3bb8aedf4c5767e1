// The self-tests of VELK_UnitTest that need only the modem. Its table also has tests of the
// application processor, and so stands on that floor: ApVELK/UnitTest/modem_runner.cpp.
#pragma once

#include <string>

#include "CommonUtility/handle_trace.h"
#include "velk/self_test.h"

inline constexpr int kTestedHandle = 0;

// Where a test reports to.
struct ModemTestRun {
  void Print(const std::string& message) const {
    if (print != nullptr) print(message.c_str(), param);
  }
  // Whether a call has succeeded, which the trace learns too.
  bool Passed(const char* function, VELK_RESULT result) const;

  HandleTrace trace;
  VELK_UT_Print_CallBack_T print;
  void* param;
};

bool UT_1324_sim_hw_test(const ModemTestRun& run);
bool UT_1325_MMRFQueryCMR(const ModemTestRun& run);
bool UT_1326_RF_TPO(const ModemTestRun& run);
bool UT_1327_URF_TPO(const ModemTestRun& run);
bool UT_1328_MMRFQueryCMRV7(const ModemTestRun& run);
bool velk_connection_channel_stress_test(const ModemTestRun& run);
bool velk_connection_channel_stress_test_random(const ModemTestRun& run);
bool velk_implement_test(const ModemTestRun& run);
bool VerifyIndexQuery(const ModemTestRun& run);
