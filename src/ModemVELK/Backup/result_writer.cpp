#include "ModemVELK/Backup/result_writer.h"

#include <algorithm>
#include <mutex>
#include <set>

#include "ModemVELK/Backup/file_checks.h"
#include "System/folder_tree.h"
#include "System/text.h"

namespace {

constexpr std::string_view kNotInField("?\r\n\0", 4);

std::string AsField(std::string text) {
  std::ranges::replace_if(
      text, [](char character) { return kNotInField.find(character) != kNotInField.npos; }, '_');
  return text;
}

// The result files that this process is writing.
class FilesUnderWay {
 public:
  // Never destroyed: a program may call while it exits.
  static FilesUnderWay& Instance() {
    static FilesUnderWay& files = *new FilesUnderWay;
    return files;
  }

  void Add(const std::string& path) {
    const std::lock_guard guard(lock_);
    paths_.insert(path);
  }
  void Remove(const std::string& path) {
    const std::lock_guard guard(lock_);
    paths_.erase(path);
  }
  bool Has(const std::string& path) {
    const std::lock_guard guard(lock_);
    return paths_.contains(path);
  }

 private:
  std::mutex lock_;
  std::set<std::string> paths_;
};

}  // namespace

bool IsField(std::string_view text) { return text.find_first_of(kNotInField) == text.npos; }

bool ClaimFolder(const std::string& folder, int handle) {
  const std::string path = folder + ResultFileName(ResultKind::kBackup, std::to_string(handle));
  const bool is_new = sys::Stream(sys::OpenFile(path, "wx")) != nullptr;
  // There is none at all in a folder that can't be written to. Begin then says so.
  if (FindPcFiles(folder, ResultFileName(ResultKind::kBackup, "*")).size() == (is_new ? 1 : 0))
    return true;
  if (is_new) sys::RemoveFile(path);
  return false;
}

ResultWriter::~ResultWriter() { FilesUnderWay::Instance().Remove(path_); }

bool ResultWriter::Begin(ResultKind kind, int handle, const ResultHead& head) {
  const std::string name = ResultFileName(kind, std::to_string(handle));
  path_ = head.folder + name;
  FilesUnderWay::Instance().Add(path_);
  // A link of that name would lead the writing out of the folder. Another user's file stands in the
  // way, after a restore as root.
  if (!sys::FileInside(head.folder, name) || !sys::CanAccess(path_, false, true))
    sys::RemoveFile(path_);
  text_ = sys::Format("%s?%d\n%d", head.folder.c_str(), head.is_full, head.com_port);
  if (kind == ResultKind::kRestore) text_ += '?' + AsField(head.device);
  text_ += '\n';
  if (head.is_full) {
    for (const int byte : head.imei) text_ += std::to_string(byte) + '?';
    text_ += std::to_string(head.imei_location) + '\n';
  }
  if (Replace()) return true;
  if (kind == ResultKind::kBackup) sys::RemoveFile(path_);  // so that the folder is empty again
  return false;
}

bool ResultWriter::Replace() {
  file_ = nullptr;
  if (!sys::ReplaceFile(path_, text_)) return false;
  written_ = text_.size();
  file_.reset(sys::OpenFile(path_, "a"));
  if (file_ != nullptr) std::setvbuf(file_.get(), nullptr, _IONBF, 0);
  return true;
}

bool ResultWriter::Add(std::initializer_list<std::string> fields) {
  for (const std::string& field : fields) text_ += AsField(field) + '?';
  text_ += '\n';
  ++count_;
  // Another program may have put a file of its own there, and some network drives can't append.
  if (file_ == nullptr || sys::FileSize(path_) != written_) return Replace();
  written_ += std::fwrite(&text_[written_], 1, text_.size() - written_, file_.get());
  return written_ == text_.size() || Replace();
}

bool ResultWriter::Finish() {
  file_ = nullptr;  // some network drives replace no open file
  return sys::ReplaceFile(path_, text_ + std::to_string(count_) + '\n');
}

bool IsBeingWritten(const std::string& path) { return FilesUnderWay::Instance().Has(path); }
