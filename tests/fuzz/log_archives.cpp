// The archives into which a phone packs its logs.
#include <filesystem>

#include "fuzz/harness.h"
#include "simulator/chip/file_fields.h"
#include "sp_velk/target_log.h"
#include "support/scratch_folder.h"

int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  static const ScratchFolder folder;
  const std::string out = folder / "out";
  std::filesystem::create_directory(out);
  extractLogFile_s(folder.Write("archive", TextOf(data, size)).c_str(), "x", out.c_str());
  // Nothing may land beside the folder, and no file may hold more than the archive.
  for (const auto& entry : std::filesystem::directory_iterator(folder.path())) {
    if (entry.path() != folder / "archive" && entry.path() != out) abort();
  }
  for (const auto& entry : std::filesystem::directory_iterator(out)) {
    if (entry.file_size() > size) abort();
  }
  std::filesystem::remove_all(out);
  return 0;
}

std::vector<std::string> Seeds() {
  using simulator::chip::Number, simulator::chip::Padded;
  const auto section = [](const std::string& type, const std::string& entries, int count) {
    return Padded(type + "_start", 16) + Number(count, 4) + entries + Padded(type + "_end", 16);
  };
  const std::string entry = Padded("one.log", 64) + Number(5, 4) + "hello";
  return {
      section("mdlog", entry + Padded("MDDB_2", 64) + Number(0, 4), 2) + section("aplog", "", 0),
      "noise" + section("GPSlog", entry, 1)};
}
