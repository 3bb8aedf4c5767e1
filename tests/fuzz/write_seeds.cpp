// Puts a harness's seeds into the fuzzer's first folder, before it reads that.
#include <filesystem>
#include <fstream>

#include "fuzz/harness.h"

extern "C" int LLVMFuzzerInitialize(int* argc, char*** argv) {
  for (int i = 1; i < *argc; ++i) {
    const std::filesystem::path folder((*argv)[i]);
    if (!std::filesystem::is_directory(folder)) continue;
    int number = 0;
    for (const std::string& seed : Seeds()) {
      std::ofstream(folder / ("seed" + std::to_string(++number)), std::ios::binary) << seed;
    }
    break;
  }
  return 0;
}
