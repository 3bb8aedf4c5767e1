// What a target reports during a memory dump, on its way from the thread that serves the link to
// the one that dumps.
#pragma once

#include <condition_variable>
#include <cstdint>
#include <deque>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>

#include "Utilities/DataLibraryWrapper/number_field.h"
#include "Utilities/FrameCodec/primitive_header.h"
#include "Utilities/MemoryDump/dump_log.h"

struct IlmStruct {
  std::uint32_t msg_id = 0;
  std::string local;
  std::string peer;

  std::size_t size() const { return sizeof *this + local.size() + peer.size(); }
};

class IlmQueue {
 public:
  static constexpr char kHeader[] = "dhl_primitive_header_struct";

  // The database lays out the header of the reports.
  IlmQueue(const DumpLog& log, const CVelkDbParser& database);
  bool IsBound() const { return header_.IsBound(); }

  // Takes a DHL frame. Waits while the disk can't keep up with the link.
  void OnFrameNotification(std::string_view frame);
  void Clear();
  void Close();  // for good: nothing is taken or given any more, and waits end
  bool IsClosed();

  // Waits for the next report with this id; those before it are forgotten.
  std::optional<IlmStruct> Next(std::uint32_t msg_id, std::uint32_t timeout_ms);

 private:
  const DumpLog log_;
  const PrimitiveHeader header_;
  const NumberField msg_id_;

  std::mutex lock_;
  std::condition_variable changed_;
  std::deque<IlmStruct> reports_;
  std::size_t size_ = 0;  // of them all
  bool closed_ = false;
};
