// The module for DHL frames. It can also dump the target's memory.
#pragma once

#include <functional>
#include <memory>
#include <mutex>
#include <string>

#include "Utilities/DataLibraryWrapper/velk_db_parser.h"
#include "Utilities/DutCommunication/frame_comm_base.h"
#include "velk/types.h"

class MemoryDumper;

class CVelkDhlFrameCommModule : public IVelkFrameCommBase {
 public:
  // The database lays out requests and confirms.
  CVelkDhlFrameCommModule(const HandleTrace& trace, const CVelkDbParser& database,
                          FrameReceiver* receiver);
  ~CVelkDhlFrameCommModule() override { Disconnect(); }

  // Dumps into a file and returns when all is there. VELK_CANCELED when `is_canceled` says so, or
  // when the module disconnects; else VELK_FAILED. One dump runs at a time. `database` is the
  // target's own.
  VELK_RESULT StartMemoryDump(CVelkDbParser::Pointer database, const std::string& path,
                              std::function<bool()> is_canceled);

 private:
  void TargetFrameRxHandler(std::uint16_t type, std::string_view frame,
                            const FCRxExtraParam_s& extra) override;
  const FrameUtProtocol* GetFrameUtProtocol() const override;
  bool ConfigIoChannel() override;
  void CancelWaits() override;
  std::shared_ptr<MemoryDumper> Dumper();

  std::mutex dump_lock_;                // held while a dump runs
  std::mutex dumper_lock_;              // for the next two
  std::weak_ptr<MemoryDumper> dumper_;  // gets the reports of the dump that runs
  bool canceled_ = false;               // for good: the module disconnects
};
