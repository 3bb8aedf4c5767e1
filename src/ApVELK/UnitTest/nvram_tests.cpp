#include "ApVELK/UnitTest/nvram_tests.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <future>
#include <map>
#include <memory>
#include <mutex>

#include "CommonUtility/bounded.h"
#include "System/file.h"
#include "sp_velk/backup.h"
#include "sp_velk/files.h"
#include "sp_velk/nvram.h"
#include "sp_velk/session.h"
#include "sp_velk/system.h"
#include "sp_velk/version.h"

namespace {

constexpr char kAddressLid[] = "AP_CFG_RDEB_FILE_BT_ADDR_LID";
constexpr uint16_t kAddressIndex = 1;
constexpr uint32_t kAddressLength = 110;
constexpr char kMapFile[] = "./NVRAM.map", kDataFile[] = "./NVRAM.bat";

// The first database that the phone hands over. Its name is the phone's, so it isn't used here.
bool FetchDatabase(const ModemTestRun& run, const std::string& destination) {
  constexpr int32_t kFile = 1;
  const QUERY_APDBPATH_REQ nothing{};
  QUERY_APDBPATH_CNF place{};
  if (SP_VELK_QueryIfFunctionSupportedByTarget_r(kTestedHandle, 500, "SP_VELK_Query_APDBPath_r") !=
          VELK_SUCCESS ||
      SP_VELK_Query_APDBPath_r(kTestedHandle, 8000, &nothing, &place) != VELK_SUCCESS) {
    return false;
  }
  const std::string folder = FieldText(place.apdb_path);
  FILE_OPERATION_PARSE_REQ search{"", "APDB_"};
  folder.copy(search.path_name, sizeof search.path_name - 1);
  FILE_OPERATION_PARSE_CNF found{};
  if (SP_VELK_File_Operation_Parse_r(kTestedHandle, 20000, &search, &found) != VELK_SUCCESS) {
    return false;
  }
  run.trace.Info().Print(" fileCount = %u\n ", found.file_count);
  for (FILE_OPERATION_GETFILEINFO_REQ which{}; which.index < found.file_count; ++which.index) {
    FILE_OPERATION_GETFILEINFO_CNF entry{};
    if (SP_VELK_File_Operation_GetFileInfo_r(kTestedHandle, 8000, &which, &entry) != VELK_SUCCESS) {
      return false;
    }
    const std::string name = FieldText(entry.file_info.file_name);
    if (entry.file_info.file_type != kFile || name.find("_ENUM") != name.npos ||
        name.find(".check") != name.npos) {
      continue;
    }
    const std::string source = folder + '/' + name;
    run.trace.Info().Print("asSrcFilePath = %s\n", source.c_str());
    run.trace.Info().Print("asDestFileNamePath = %s\n", destination.c_str());
    if (SP_VELK_File_Operation_ReceiveFile_r(kTestedHandle, 10000, source.c_str(),
                                             destination.c_str()) == VELK_SUCCESS) {
      return true;
    }
  }
  return false;
}

// All that the answer to a read or a write touches. A cancel doesn't wait for an answer that is
// being delivered, so only the callback can say that this is no longer needed: one whose request
// stays unanswered is kept for good.
class Transfer {
 public:
  // request(transfer, token) sends; its callback gets the transfer as `user`, and calls Finish.
  template <class Request>
  static bool Await(const ModemTestRun& run, const char* function, Request request) {
    const auto transfer = std::make_shared<Transfer>();
    std::future<bool> verdict = transfer->verdict_.get_future();
    Open().Add(transfer);
    int16_t token = 0;
    if (const VELK_RESULT result = request(transfer.get(), &token); result != VELK_SUCCESS) {
      Open().Take(transfer.get());
      return run.Passed(function, result);
    }
    if (verdict.wait_for(std::chrono::seconds(5)) != std::future_status::ready) {
      SP_VELK_Cancel_r(kTestedHandle, token);
      return run.Passed(function, VELK_TIMEOUT);
    }
    if (!verdict.get()) return run.Passed(function, VELK_FAILED);
    run.trace.Info().Print("%s success", function);
    return true;
  }

  static void Finish(void* user, bool passed) {
    if (const auto transfer = Open().Take(user)) transfer->verdict_.set_value(passed);
  }

  std::array<unsigned char, kAddressLength> record{};
  AP_FT_NVRAM_READ_CNF read{};

 private:
  class List {
   public:
    void Add(const std::shared_ptr<Transfer>& transfer) {
      const std::lock_guard guard(lock_);
      transfers_.emplace(transfer.get(), transfer);
    }
    std::shared_ptr<Transfer> Take(void* transfer) {
      const std::lock_guard guard(lock_);
      const auto node = transfers_.extract(transfer);
      return node.empty() ? nullptr : node.mapped();
    }

   private:
    std::mutex lock_;
    std::map<void*, std::shared_ptr<Transfer>> transfers_;
  };
  static List& Open() {
    static List* const list = new List;  // callbacks may run while the program exits
    return *list;
  }

  std::promise<bool> verdict_;
};

}  // namespace

bool UT_SP_VELK_NVRAM_Init(const ModemTestRun& run) {
  const std::string database = sys::CreateTempFile(".", "APDB_");
  if (database.empty()) return run.Passed("CreateTempFile", VELK_FILE_ERROR);
  VELK_RESULT result = VELK_FAILED;
  if (FetchDatabase(run, database)) {
    uintptr_t number;
    result = SP_VELK_NVRAM_Init_r(kTestedHandle, database.c_str(), &number);
    run.trace.Info().Print(" mr = %d, VELK_SUCCESS = %d", result, VELK_SUCCESS);
  } else {
    run.trace.Error().Print("%s: the target has handed over no database", __func__);
  }
  sys::RemoveFile(database);
  return run.Passed("SP_VELK_NVRAM_Init_r",
                    result == VELK_NVRAM_DB_INCONSISTENT ? VELK_SUCCESS : result);
}

bool UT_SP_VELK_NVRAM_Read(const ModemTestRun& run) {
  return Transfer::Await(run, "SP_VELK_NVRAM_Read_r", [](Transfer* transfer, int16_t* token) {
    const AP_FT_NVRAM_READ_REQ request{kAddressLid, kAddressIndex};
    transfer->read.buf = transfer->record.data();
    transfer->read.len = kAddressLength;
    const auto judge = [](const AP_FT_NVRAM_READ_CNF* cnf, int16_t, void* user) {
      Transfer::Finish(user, cnf->status == 0);
    };
    return SP_VELK_NVRAM_Read_r(kTestedHandle, &request, &transfer->read, judge, token, transfer);
  });
}

bool UT_SP_VELK_NVRAM_Write(const ModemTestRun& run) {
  return Transfer::Await(run, "SP_VELK_NVRAM_Write_r", [](Transfer* transfer, int16_t* token) {
    std::fill_n(transfer->record.begin(), 12, '2');
    const AP_FT_NVRAM_WRITE_REQ request{kAddressLid, kAddressIndex, kAddressLength,
                                        transfer->record.data()};
    const auto judge = [](const AP_FT_NVRAM_WRITE_CNF* cnf, int16_t, void* user) {
      Transfer::Finish(user, cnf->write_status == 1 && cnf->status == 0);
    };
    return SP_VELK_NVRAM_Write_r(kTestedHandle, &request, judge, token, transfer);
  });
}

bool UT_SP_VELK_NVRAM_Backup(const ModemTestRun& run) {
  return run.Passed("SP_VELK_Nvram_Backup_r",
                    SP_VELK_Nvram_Backup_r(kTestedHandle, 12000, kMapFile, kDataFile));
}

bool UT_SP_VELK_NVRAM_Restore(const ModemTestRun& run) {
  if (!run.Passed("SP_VELK_Nvram_Restore_r",
                  SP_VELK_Nvram_Restore_r(kTestedHandle, 6000, kMapFile, kDataFile))) {
    return false;  // and the files are needed more than ever
  }
  sys::RemoveFile(kMapFile);
  sys::RemoveFile(kDataFile);
  return true;
}
