#include "ModemVELK/Backup/result_file.h"

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <mutex>
#include <span>

#include "CommonUtility/ini_lines.h"
#include "ModemVELK/Backup/file_checks.h"
#include "ModemVELK/Backup/names.h"
#include "System/file.h"
#include "System/folder_tree.h"
#include "System/ports.h"
#include "System/text.h"

namespace {

constexpr std::string_view kNotInField("?\r\n\0", 4);

// What no field can hold becomes "_".
std::string AsField(std::string text) {
  std::ranges::replace_if(
      text, [](char character) { return kNotInField.find(character) != kNotInField.npos; }, '_');
  return text;
}

struct Kind {
  const char* word;  // in the file's name and in the trace
  const char* parser;
  VELK_RESULT none, several, invalid;
};
constexpr Kind kBackup{"backup", "ParseBackupResultFile", VELK_BACKUP_RESULT_NOT_FOUND,
                       VELK_TOO_MANY_BACKUP_RESULTS, VELK_BACKUP_RESULT_INVALID};
constexpr Kind kRestore{"restore", "ParseRestoreResultFile", VELK_RESTORE_RESULT_NOT_FOUND,
                        VELK_TOO_MANY_RESTORE_RESULTS, VELK_RESTORE_RESULT_INVALID};

std::string FileName(const Kind& kind, const std::string& handle) {
  return sys::Format("_velk_%s_res_%s.txt", kind.word, handle.c_str());
}

using Fields = std::vector<std::string>;
struct Content {
  ResultHead head;
  std::vector<Fields> items;
  bool is_finished = false;
};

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

// The number at its start, or 0.
std::int32_t LeadingNumber(std::string_view text) {
  return static_cast<std::int32_t>(std::strtoll(std::string(text).c_str(), nullptr, 10));
}

// These functions give what is wrong, and an empty text when nothing is.

std::string ReadHead(std::span<const std::string_view> lines, ResultHead* head) {
  const auto fields = [&](std::size_t line) {
    return SplitAt(line < lines.size() ? lines[line] : "", '?');
  };
  if (fields(0).size() != 2) return "the 1st line format is invalid!";
  head->folder = fields(0)[0];
  head->is_full = fields(0)[1].starts_with('1');
  if (fields(1)[0].empty()) return "can not find com port settings in the 2nd line!";
  head->com_port = LeadingNumber(fields(1)[0]);
  head->device = fields(1).size() > 1 ? fields(1)[1] : sys::PortDevice(head->com_port);
  if (!head->is_full) return {};
  const std::vector<std::string_view> numbers = fields(2);
  if (numbers.size() <= head->imei.size()) return "IMEI DATA format is wrong in 3rd line!";
  std::transform(numbers.begin(), numbers.begin() + head->imei.size(), head->imei.begin(),
                 LeadingNumber);
  const auto location = static_cast<std::uint32_t>(LeadingNumber(numbers[head->imei.size()]));
  head->imei_location = location < 3 ? location : 0;
  return {};
}

std::string ReadContent(const HandleTrace& trace, const std::string& folder,
                        const std::string& name, Content* content) {
  const auto path = sys::FileInside(folder, name);
  const auto text = path ? sys::ReadWholeFile(*path) : std::nullopt;
  if (!text) return "can not open backup result " + folder + name + " for reading!";
  PrintFileContentInVelkLog(trace, *path);
  const std::vector<std::string_view> lines = SplitLines(*text);
  if (std::string complaint = ReadHead(lines, &content->head); !complaint.empty()) return complaint;
  for (const std::string_view line : std::span(lines).subspan(content->head.is_full ? 3 : 2)) {
    if (line.empty()) continue;
    const std::vector<std::string_view> fields = SplitAt(line, '?');
    content->is_finished = fields.size() == 1;
    if (!content->is_finished) {
      content->items.emplace_back(fields.begin(), fields.end());
    } else if (sys::ParseDigits(line) != content->items.size()) {
      // The start of an item's line, when the disk was full or the host lost power.
      content->is_finished = false;
      if (!text->ends_with('\n')) break;
      return sys::Format("backup history is not complete(%d, %zu)", LeadingNumber(line),
                         content->items.size());
    }
  }
  return {};
}

// Reads the folder's one file of a kind, if that is finished, and gives it to take(content).
template <class Take>
VELK_RESULT Parse(const HandleTrace& trace, const Kind& kind, const std::string& folder,
                  Take take) {
  const std::vector<sys::FolderEntry> files = FindPcFiles(folder, FileName(kind, "*"));
  if (files.empty()) {
    trace.Error().Print(": can not find the %s result file! ", kind.word);
    return kind.none;
  }
  if (files.size() > 1) {
    trace.Error().Print(": more than one %s result files! ", kind.word);
    return kind.several;
  }
  Content content;
  std::string complaint = ReadContent(trace, folder, files[0].name, &content);
  if (complaint.empty())
    complaint = content.is_finished ? take(content) : "backup history is not complete";
  if (complaint.empty()) return VELK_SUCCESS;
  trace.Error().Print(": Error! %s", complaint.c_str());
  trace.Error().Print(": %s() fail!", kind.parser);
  return kind.invalid;
}

std::string OtherFolder(const std::string& recorded, const std::string& folder) {
  return "Original backup folder(" + recorded + ") is not the same as user said (" + folder +
         "), so can not restore it!";
}

// The copy was in the recorded folder, and is at the same place in the present one.
std::string ReadBackupItem(const Fields& fields, const std::string& recorded,
                           const std::string& folder, VELK_BACKUP_RESULT_ENTRY_T* entry) {
  entry->is_nvram = fields[0].starts_with('1');
  const std::size_t path_field = entry->is_nvram ? 5 : 3;
  if ((!entry->is_nvram && !fields[0].starts_with('2')) || fields.size() <= path_field) {
    return "File Type is not recognized(" + fields[0] + ")";
  }
  entry->target_path = fields[1];
  if (entry->is_nvram) {
    entry->lid_name = fields[3];
    entry->kind = static_cast<std::uint8_t>(LeadingNumber(fields[4]));
  }
  const std::string then = sys::NativePath(fields[path_field]);
  const bool was_inside = InCapitals(then).starts_with(InCapitals(sys::NativePath(recorded)));
  const auto now =
      was_inside ? sys::FileInAnyCase(folder, then.substr(recorded.size())) : std::nullopt;
  if (!now) return "can not find " + then + " in backup folder";
  const auto size = sys::ParseDigits(fields[2]);
  if (!size || CheckIfPCFileExistOnlyOne(*now) != *size) {
    return "File Size is not really matched(" + fields[2] + "): " + *now;
  }
  entry->size = *size;
  entry->pc_path = *now;
  return {};
}

}  // namespace

bool IsField(std::string_view text) { return text.find_first_of(kNotInField) == text.npos; }

std::optional<bool> IsSamePhone(const ResultHead& a, const ResultHead& b) {
  if (!a.IdentifiesPhone() || !b.IdentifiesPhone()) return std::nullopt;
  return std::equal(a.imei.begin(), a.imei.begin() + ResultHead::kDigitBytes, b.imei.begin());
}

bool ClaimFolder(const std::string& folder, int handle) {
  const std::string path = folder + FileName(kBackup, std::to_string(handle));
  const bool is_new = sys::Stream(sys::OpenFile(path, "wx")) != nullptr;
  // None at all when the folder can't be written to.
  if (FindPcFiles(folder, FileName(kBackup, "*")).size() == (is_new ? 1 : 0)) return true;
  if (is_new) sys::RemoveFile(path);
  return false;
}

ResultWriter::~ResultWriter() { FilesUnderWay::Instance().Remove(path_); }

bool ResultWriter::Begin(ResultKind kind, int handle, const ResultHead& head) {
  const std::string name =
      FileName(kind == ResultKind::kBackup ? kBackup : kRestore, std::to_string(handle));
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

VELK_RESULT ParseBackupResultFile(const HandleTrace& trace, const std::string& folder,
                                  ResultHead* head,
                                  std::vector<VELK_BACKUP_RESULT_ENTRY_T>* entries) {
  return Parse(trace, kBackup, folder, [&](const Content& content) -> std::string {
    const std::string& recorded = content.head.folder;
    *head = content.head;
    head->folder =
        InCapitals(recorded.substr(recorded.find_last_of("\\/", recorded.size() - 2) + 1));
    const std::string name = sys::NativePath(head->folder);
    if (!name.ends_with('/') || !InCapitals(folder).ends_with(name))
      return OtherFolder(recorded, folder);
    for (const Fields& fields : content.items) {
      std::string complaint = ReadBackupItem(fields, recorded, folder, &entries->emplace_back());
      if (!complaint.empty()) return complaint;
    }
    return {};
  });
}

VELK_RESULT ParseRestoreResultFile(const HandleTrace& trace, const std::string& folder,
                                   ResultHead* head,
                                   std::vector<VELK_RESTORE_RESULT_ENTRY_T>* entries) {
  return Parse(trace, kRestore, folder, [&](const Content& content) -> std::string {
    *head = content.head;
    if (sys::NativePath(head->folder) != folder) return OtherFolder(head->folder, folder);
    for (Fields fields : content.items) {
      const int type = LeadingNumber(fields[0]);
      if ((type < 1 || type > 3) && type != 8) return "Weird File Type! (" + fields[0] + ")";
      fields.resize(3);
      entries->push_back({fields[1], fields[2]});
    }
    return {};
  });
}

std::vector<std::set<std::string>> UnfinishedRestores(const HandleTrace& trace,
                                                      const std::string& folder,
                                                      const ResultHead& phone) {
  struct Restore {
    Content content;
    std::optional<std::chrono::system_clock::time_point> end;
  };
  std::vector<Restore> restores;
  for (const sys::FolderEntry& file : FindPcFiles(folder, FileName(kRestore, "*"))) {
    const std::string path = folder + file.name;
    Restore restore{{}, sys::FileWriteTime(path)};
    // One may end or begin while its file is read.
    if (FilesUnderWay::Instance().Has(path) ||
        !ReadContent(trace, folder, file.name, &restore.content).empty() ||
        FilesUnderWay::Instance().Has(path))
      continue;
    restores.push_back(std::move(restore));
  }

  const auto now = std::chrono::system_clock::now();
  std::vector<std::set<std::string>> unfinished;
  for (const Restore& restore : restores) {
    const ResultHead& head = restore.content.head;
    const auto supersedes_it = [&](const Restore& other) {
      const ResultHead& its_head = other.content.head;
      // A port that was opened by its name has no number.
      const bool is_same_port = (head.com_port != 0 && its_head.com_port == head.com_port) ||
                                (!head.device.empty() && its_head.device == head.device);
      // One that ends in the future is from before the clock was set back.
      return other.content.is_finished && other.end > restore.end && other.end <= now &&
             IsSamePhone(its_head, head).value_or(is_same_port);
    };
    if (restore.content.is_finished || IsSamePhone(head, phone) == false ||
        std::ranges::any_of(restores, supersedes_it))
      continue;
    std::set<std::string>& finished = unfinished.emplace_back();
    for (const Fields& fields : restore.content.items) {
      if (fields.size() > 2) finished.insert(fields[2]);
    }
  }
  return unfinished;
}

void PrintFileContentInVelkLog(const HandleTrace& trace, const std::string& path) {
  const auto out = trace.Info();
  if (!out) return;
  const auto text = sys::ReadWholeFile(path);
  if (!text)
    return trace.Error().Print(": Error! can not open backup result %s for reading!", path.c_str());
  int number = 0;
  for (const std::string_view line : SplitLines(*text)) {
    out.Print(": Line<%2d>: %s", ++number, std::string(line).c_str());
  }
}
