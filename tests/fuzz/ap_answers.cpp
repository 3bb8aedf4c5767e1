// What an application processor answers to each function of its API, with false counts, offsets and
// lengths.
#include "fuzz/answering_target.h"
#include "fuzz/harness.h"
#include "sp_velk.h"
#include "support/scratch_folder.h"

namespace {

// These need files on the host.
VELK_RESULT ExchangeFiles(int handle) {
  static const ScratchFolder folder;
  static const std::string map = folder / "map", data = folder / "data";
  SP_VELK_Nvram_Backup_r(handle, 0, map.c_str(), data.c_str());
  SP_VELK_Nvram_Restore_r(handle, 0, map.c_str(), data.c_str());
  SP_VELK_File_Operation_ReceiveFile_r(handle, 0, "/data/logs.bin", data.c_str());
  return SP_VELK_File_Operation_SendFile_r(handle, 0, data.c_str(), "/data/copy");
}

const std::vector<fuzz::Export>& Exports() {
  static const std::vector<fuzz::Export> exports = {
#define EXPORT(name) fuzz::Exported<name>(#name),
#include "ap_exports.inc"
#undef EXPORT
      fuzz::Exported<ExchangeFiles>("ExchangeFiles"),
  };
  return exports;
}

}  // namespace

int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  fuzz::CallWithAnswers(Exports(), TextOf(data, size));
  return 0;
}

std::vector<std::string> Seeds() { return fuzz::SeedsFor(Exports()); }
