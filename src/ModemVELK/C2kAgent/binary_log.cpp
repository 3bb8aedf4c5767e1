#include "ModemVELK/C2kAgent/binary_log.h"

#include <cstdarg>

#include "ModemVELK/C2kAgent/bytes.h"
#include "System/new_file.h"
#include "System/system.h"
#include "System/text.h"

namespace c2k {
namespace {

struct FileHeader {
  char magic[8] = {'S', 'C', 'C', 'S', 'S', 'T', '@', 'E'};
  U16 version = 2;
};
struct RecordHeader {
  Unaligned<double> time;
  U8 kind, zero;
  U16 length;
};
constexpr std::uint16_t kTextId = 0xFFDC;
constexpr std::size_t kLongestText = 997;

// Local time in days since 30 December 1899, to the millisecond.
double Now() {
  constexpr std::uint64_t kTicksPerMs = 10'000;
  constexpr std::uint64_t kMsPerDay = 86'400'000;
  constexpr std::uint64_t kDaysSince1601 = 109'205;
  const std::uint64_t ms = sys::LocalFileTime() / kTicksPerMs - kDaysSince1601 * kMsPerDay;
  return static_cast<double>(ms) / kMsPerDay;
}

void Begin(const std::string& path) {
  const sys::Stream file(sys::OpenFile(path, "wb"));
  const FileHeader header;
  if (file != nullptr) std::fwrite(&header, sizeof header, 1, file.get());
}

}  // namespace

bool BinaryLog::OpenLogFile(BinaryLogFile& file, bool with_messages) {
  sys::MakeOwnFile(file.path);  // else it takes the one that is there
  std::call_once(file.begun, Begin, file.path);
  const std::lock_guard guard(lock_);
  file_.reset(sys::OpenFile(file.path, "ab"));
  takes_texts_ = file_ != nullptr;
  takes_messages_ = takes_texts_ && with_messages;
  return takes_texts_;
}

void BinaryLog::CloseLogFile() {
  const std::lock_guard guard(lock_);
  takes_texts_ = takes_messages_ = false;
  file_.reset();
}

void BinaryLog::WriteLogRecord(Kind kind, std::string_view message) {
  if (takes_messages_) Write(kind, message.substr(0, UINT16_MAX));
}

void BinaryLog::WriteLogText(const char* format, ...) {
  if (!takes_texts_) return;
  va_list arguments;
  va_start(arguments, format);
  const std::string text = "[VELK C2K] " + sys::FormatV(format, arguments);
  va_end(arguments);
  Write(kSent, Join(kTextId, text.substr(0, kLongestText)) + '\0');
}

void BinaryLog::Write(Kind kind, std::string_view bytes) {
  const std::lock_guard guard(lock_);
  if (file_ == nullptr) return;
  const std::string record = Join(RecordHeader{Now(), kind, 0, bytes.size()}, bytes);
  std::fwrite(record.data(), 1, record.size(), file_.get());
  std::fflush(file_.get());
}

}  // namespace c2k
