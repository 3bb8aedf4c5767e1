// What a modem answers to each function of its API, with false counts, offsets and lengths.
#include "fuzz/answering_target.h"
#include "fuzz/harness.h"
#include "velk.h"

namespace {

const std::vector<fuzz::Export>& Exports() {
  static const std::vector<fuzz::Export> exports = {
#define EXPORT(name) fuzz::Exported<name>(#name),
#include "modem_exports.inc"
#undef EXPORT
  };
  return exports;
}

}  // namespace

int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  fuzz::CallWithAnswers(Exports(), TextOf(data, size));
  return 0;
}

std::vector<std::string> Seeds() { return fuzz::SeedsFor(Exports()); }
