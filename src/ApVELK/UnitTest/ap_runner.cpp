// Lists and runs the self-tests of the application processor's API.
#include <algorithm>
#include <cstdarg>
#include <cstdlib>
#include <map>
#include <vector>

#include "ApVELK/UnitTest/ap_tests.h"
#include "ComEngine/Osal/system.h"
#include "CommonUtility/t_ini_file.h"
#include "System/file.h"
#include "System/text.h"
#include "VelkHandle/fun_log_sentry.h"
#include "sp_velk/self_test.h"

namespace {

constexpr int kErrorBox = 2;

// Tools show and match the descriptions, so the blanks stay as they have always been.
const char* Tag(uint32_t id) {
  if (id == 7) return "[BASEBAND]";
  if (id < 3080) return "[SP VELK] ";
  if (id == 3080) return "[SP VELK] \t";
  return id < 5007 ? "[SP VELK]  " : " [SP VELK]  ";
}

struct Registry {
  Registry() {
    for (const auto table : {ApRadioTests(), ApSystemTests()}) {
      for (const ApTest& test : table) {
        tests[test.id] = {std::string(Tag(test.id)) + test.name, test.function};
      }
    }
    for (const auto& [id, test] : tests) listed.push_back({id, test.description.c_str()});
  }

  struct Entry {
    std::string description;
    void (*function)(ApTestRun& run);
  };
  std::map<uint32_t, Entry> tests;
  std::vector<VELK_TestCase> listed;
};

const Registry& Tests() {
  static const Registry* const registry = new Registry;  // exit handlers may still call
  return *registry;
}

void RunTests(std::span<const uint32_t> ids) {
  const sys::Stream log(sys::OpenFile(sys::StateFolder() + "WmVelkUnitTestLogFile.log", "ab+"));
  if (log == nullptr) return OsalMessageBox(kErrorBox, "Log File handler is NULL");
  ApTestRun run(log.get());
  for (const uint32_t id : ids) {
    const auto test = Tests().tests.find(id);
    if (test != Tests().tests.end()) test->second.function(run);
    if (run.ended()) return;
  }
}

}  // namespace

// Each line reaches the file at once: the next test may take minutes.
void ApTestRun::Log(const char* format, ...) {
  va_list arguments;
  va_start(arguments, format);
  const std::string text = sys::FormatV(format, arguments);
  va_end(arguments);
  if (std::fwrite(text.data(), 1, text.size(), log_) != text.size() || std::fflush(log_) != 0) {
    OsalMessageBox(kErrorBox, "Failed to write log file");
  }
}

bool ApTestRun::Verdict(const char* function, VELK_RESULT result) {
  Log("%s! function name is %s\r\n", result == VELK_SUCCESS ? "PASS" : "Fail", function);
  return result == VELK_SUCCESS;
}

void ApTestRun::TimeoutVerdict(const char* function, int measured_ms, int expected_ms) {
  Log("%s! function name is %s, timeout = %d, anticipate timeout = %d\r\n",
      std::abs(measured_ms - expected_ms) <= 1000 ? "PASS" : "FAIL", function, measured_ms,
      expected_ms);
}

std::string ApTestRun::Setting(const char* section, const char* key) {
  std::string value =
      TIniFile(sys::ProgramFolder() + "unit_test_config.ini").ReadString(section, key, "");
  if (value.empty()) ended_ = true;
  return value;
}

int* SP_VELK_QueryTestCase(const VELK_TestCase** table_out, int* count_out) {
  if (table_out != nullptr) *table_out = Tests().listed.data();
  if (count_out != nullptr) *count_out = static_cast<int>(Tests().listed.size());
  return count_out;
}

void SP_VELK_UnitTest(const uint32_t* ids, int count) {
  if (ids == nullptr) return;
  const CVELKFunLogSentry call(kTestedHandle, __func__, CVELKFunLogSentry::kAnySlot);
  call.Run([&] {
    RunTests(std::span(ids, std::max(count, 0)));
    return VELK_SUCCESS;
  });
}
