// Copies a target's memory into a file, over a DHL link.
//
// The target says which memory it has, and then sends one range after the other. Its reports come
// on the thread that serves the link; the dump itself runs on the thread that asks for it. An
// object serves one dump.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <utility>

#include "Utilities/MemoryDump/range_reader.h"
#include "Utilities/MemoryDump/share_data.h"
#include "velk/types.h"

class MemoryDumper {
 public:
  static constexpr std::uint32_t kTimeoutMs = 20000;  // for each report

  // `database` is the target's own. `is_canceled` is asked all the time.
  MemoryDumper(const HandleTrace& trace, CVelkDbParser::Pointer database,
               ShareData::CommandSender sender, std::function<bool()> is_canceled,
               std::uint32_t timeout_ms = kTimeoutMs)
      : share_(trace, std::move(database), std::move(sender), std::move(is_canceled), timeout_ms) {}

  // VELK_CANCELED, or VELK_FAILED when anything is missing in the file. What could be read is there
  // all the same; if that is nothing, the file stays as it was.
  VELK_RESULT DumpMemory(const std::string& path);
  void OnFrameNotification(std::string_view frame) { share_.reports().OnFrameNotification(frame); }
  void Cancel() { share_.reports().Close(); }  // the dump ends soon

 private:
  bool ReadAll();
  bool ReadRanges(const MemoryType& memory, bool own_entries);

  ShareData share_;
  std::uint64_t total_ = 0;  // bytes
  std::uint64_t done_ = 0;
};
