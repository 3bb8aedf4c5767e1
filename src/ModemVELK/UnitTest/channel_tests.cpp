// Bytes to the customer's code on the target and back.
#include <algorithm>
#include <numeric>
#include <random>
#include <vector>

#include "ModemVELK/Custom/customer.h"
#include "ModemVELK/UnitTest/modem_tests.h"
#include "System/text.h"
#include "velk/utility.h"

namespace {

constexpr int kLongest = 63488;

class RunningTimer {
 public:
  RunningTimer() { VELK_StartTimer_r(kTestedHandle); }
  ~RunningTimer() { VELK_StopTimer_r(kTestedHandle); }
  RunningTimer(const RunningTimer&) = delete;
  RunningTimer& operator=(const RunningTimer&) = delete;

  void TraceTotals(const ModemTestRun& run, const char* test) const {
    uint32_t ms = 0;
    uint16_t calls = 0;
    VELK_GetProcessTime_r(kTestedHandle, &ms, &calls);
    run.trace.Info().Print("%s total test %d times and cost %u ms", test, calls, ms);
  }
};

bool ComesBack(const ModemTestRun& run, unsigned ms_timeout,
               const std::vector<unsigned char>& data) {
  const int length = static_cast<int>(data.size());
  std::vector<unsigned char> echo(kLongest);
  int echoed = 0;
  if (VELK_Customer_InternalGeneralFunction_r({kTestedHandle, "VELK_Customer_Func_r"}, ms_timeout,
                                              data.data(), length, echo.data(), &echoed,
                                              kLongest) == VELK_SUCCESS &&
      echoed == length && std::equal(data.begin(), data.end(), echo.begin())) {
    return true;
  }
  run.trace.Error().Print("failed, data_len_in(%d), data_len_out(%d)", length, echoed);
  return false;
}

}  // namespace

bool velk_connection_channel_stress_test(const ModemTestRun& run) {
  const RunningTimer timer;
  for (int length = 1; length < kLongest; length += 100) {
    run.trace.Info().Print(" Velk_stress_test_connection_channel, data_len: %d ", length);
    if (!ComesBack(run, 10000, std::vector<unsigned char>(length, 0xFF))) {
      run.Print(sys::Format("%s failed in data_len_in %d!", __func__, length));
      return false;
    }
  }
  timer.TraceTotals(run, "Velk_stress_test_connection_channel");
  return true;
}

bool velk_connection_channel_stress_test_random(const ModemTestRun& run) {
  std::minstd_rand generator(std::random_device{}());
  std::vector<unsigned char> data(kLongest);
  std::iota(data.begin(), data.end(), 0);
  const RunningTimer timer;
  for (int round = 0; round < 500; ++round) {
    std::shuffle(data.begin(), data.end(), generator);
    run.trace.Info().Print(" %s()[%d]: data_len: %d ", __func__, round, kLongest);
    if (!ComesBack(run, 30000, data)) return false;
  }
  timer.TraceTotals(run, __func__);
  return true;
}
