// What an application processor answers to each function of its API, with false counts, offsets and
// lengths.
#include "fuzz/answering_target.h"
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

}  // namespace

const std::vector<fuzz::Export>& fuzz::Exports() {
  static const std::vector<Export> exports = {
#define EXPORT(name) Exported<name>(#name),
#include "ap_exports.inc"
#undef EXPORT
      Exported<ExchangeFiles>("ExchangeFiles"),
  };
  return exports;
}
