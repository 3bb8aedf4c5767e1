// Keeps a harness alive where there is no fuzzer: runs it once over its seeds.
#include "fuzz/harness.h"

int main() {
  for (const std::string& seed : Seeds()) {
    // A copy of its own, so that the address sanitizer sees its end.
    const std::vector<uint8_t> input(seed.begin(), seed.end());
    LLVMFuzzerTestOneInput(input.data(), input.size());
  }
}
