// Keeps the phone's NVRAM in files of the host, and brings it back.
#include "sp_velk/backup.h"

#include "ApVELK/Files/backup_checksum.h"
#include "ApVELK/Files/transfer.h"

namespace {

constexpr Message kBackup = SimpleCommand(ap_id::FT_NVRAM_BACKUP_REQ);
constexpr Message kRestore = SimpleCommand(ap_id::FT_NVRAM_RESTORE_REQ);

constexpr ConfirmRoute kRoutes[] = {
    {ap_id::FT_NVRAM_BACKUP_CNF, "Nvram_Backup_Cnf"},
    {ap_id::FT_NVRAM_RESTORE_CNF, "Simple_Cmd_Cnf"},
};

// The phone answers the one request with the blocks of all files.
VELK_RESULT WM_VELK_Nvram_Backup_File(Exchange& exchange, unsigned ms_timeout, std::uint8_t id,
                                      sys::FileReplacement& file) {
  const auto next = [&](ap::FILE_STREAM_BLOCK* block) -> VELK_RESULT {
    std::uint8_t told_id = id;
    exchange.WaitForNext(Exactly(ms_timeout))
        .Get("block.file_size", &block->file_size)
        .Get("block.stage", &block->stage)
        .Get("block.file_ID", &told_id);
    if (exchange != VELK_SUCCESS || told_id == id) return exchange;
    exchange.trace().Error().Print("[AP_VELK] %s: unexcepted file id (%d/%d).", exchange.function(),
                                   told_id, id);
    return VELK_FAILED;
  };
  if (const VELK_RESULT result = ReceiveBlocks(exchange, file, next)) return result;
  exchange.trace().Info().Print("[AP_VELK] %s: file[%d] received OK (%zu).", exchange.function(),
                                id, file.size());
  return file.Sync() ? VELK_SUCCESS : FailOnFile(exchange.call(), "write file", file.path());
}

VELK_RESULT ReceivePair(Exchange& exchange, unsigned ms_timeout, const char* map_file,
                        const char* data_file) {
  sys::FileReplacement map(map_file), data(data_file);
  if (!map.IsOpen() || !data.IsOpen())
    return FailOnFile(exchange.call(), "open file", map.IsOpen() ? data_file : map_file);
  exchange.Require(!map.Replaces(data_file), "the map would replace the data file!")
      .Send()
      .Then([&] { return WM_VELK_Nvram_Backup_File(exchange, ms_timeout, ap::kMapFileId, map); })
      .Then([&] { return WM_VELK_Nvram_Backup_File(exchange, ms_timeout, ap::kDataFileId, data); });
  if (exchange != VELK_SUCCESS) return exchange;

  const bool is_good = NVM_IsCheckSum(exchange.trace(), map.path(), data.path());
  if (!is_good) {
    exchange.trace().Error().Print("[AP_VELK] check sum error");
    // Somebody may want to look at it, but not in place of a good one.
    if (sys::FileExists(map_file) || sys::FileExists(data_file)) return VELK_FAILED;
  }
  if (!data.Commit()) return FailOnFile(exchange.call(), "write file", data_file);
  if (!map.Commit()) return FailOnFile(exchange.call(), "write file", map_file);
  return is_good ? VELK_SUCCESS : VELK_FAILED;
}

VELK_RESULT BackUpPair(Exchange& exchange, unsigned ms_timeout, const char* map_file,
                       const char* data_file) {
  if (exchange == VELK_INVALID_HANDLE) return exchange;
  return exchange.Need(map_file, data_file)
      .Then(ReceivePair, ms_timeout, map_file, data_file)
      .FailAs(VELK_COMMUNICATION_ERROR);
}

VELK_RESULT ReceiveData(Exchange& exchange, unsigned ms_timeout, const char* data_file) {
  sys::FileReplacement data(data_file);
  if (!data.IsOpen()) return FailOnFile(exchange.call(), "open file", data_file);
  if (const VELK_RESULT result = exchange.Send()) return result;
  if (WM_VELK_Nvram_Backup_File(exchange, ms_timeout, ap::kDataFileId, data) != VELK_SUCCESS) {
    return data.IsOpen() ? VELK_COMMUNICATION_ERROR : VELK_FILE_ERROR;
  }
  return data.Commit() ? VELK_SUCCESS : FailOnFile(exchange.call(), "write file", data_file);
}

VELK_RESULT SP_VELK_Nvram_Restore_File(const CVELKFunLogSentry& call, unsigned ms_timeout,
                                       std::uint8_t id, HostFile& file) {
  const auto send = [&](const ap::FILE_STREAM_BLOCK& block, std::string_view bytes) -> VELK_RESULT {
    return Exchange(call, kRestore)
        .Put("block.file_size", block.file_size)
        .Put("block.file_ID", id)
        .Put("block.stage", block.stage)
        .PutPeerBytes(bytes)
        .Wait(Exactly(ms_timeout));
  };
  return SendBlocks(file, kRestoreBlocks, send);
}

}  // namespace

extern const Family kApBackup{.name = "the backup of the phone's NVRAM", .ap = kRoutes};

VELK_RESULT SP_VELK_Nvram_Backup_r(int handle, unsigned ms_timeout, const char* map_file,
                                   const char* data_file) {
  Exchange exchange(handle, __func__, kBackup);
  return BackUpPair(exchange, ms_timeout, map_file, data_file);
}

VELK_RESULT SP_VELK_Nvram_Backup_Custom_r(int handle, unsigned ms_timeout, const char* map_file,
                                          const char* data_file, const char* selection,
                                          int32_t count, int32_t mode) {
  Exchange exchange(handle, __func__, kBackup);
  exchange.Need(selection)
      .Put("buffer", std::string_view(selection != nullptr ? selection : ""))
      .Put("count", count)
      .Put("mode", mode);
  return BackUpPair(exchange, ms_timeout, map_file, data_file);
}

VELK_RESULT SP_VELK_Nvram_Backup_DROV_r(int handle, unsigned ms_timeout, const char* data_file) {
  return Exchange(handle, __func__, kBackup)
      .Need(data_file)
      .Then(ReceiveData, ms_timeout, data_file);
}

VELK_RESULT SP_VELK_Nvram_Restore_r(int handle, unsigned ms_timeout, const char* map_file,
                                    const char* data_file) {
  const CVELKFunLogSentry call(handle, __func__);
  HostFile map(call), data(call);
  return Exchange(call, kRestore)
      .Need(map_file, data_file)
      .Then([&] { return map.Open(map_file); })
      .Then([&] { return data.Open(data_file); })
      .Then([&] { return SP_VELK_Nvram_Restore_File(call, ms_timeout, ap::kMapFileId, map); })
      .Then([&] { return SP_VELK_Nvram_Restore_File(call, ms_timeout, ap::kDataFileId, data); });
}

VELK_RESULT SP_VELK_Nvram_Restore_DROV_r(int handle, unsigned ms_timeout, const char* data_file) {
  const CVELKFunLogSentry call(handle, __func__);
  HostFile data(call);
  return Exchange(call, kRestore)
      .Need(data_file)
      .Then([&] { return data.Open(data_file); })
      .Then([&] { return SP_VELK_Nvram_Restore_File(call, ms_timeout, ap::kDataFileId, data); });
}
