#include "ModemVELK/Backup/result_file.h"

#include <algorithm>
#include <cstdlib>
#include <span>

#include "CommonUtility/ini_lines.h"
#include "ModemVELK/Backup/file_checks.h"
#include "ModemVELK/Backup/names.h"
#include "System/file.h"
#include "System/folder_tree.h"
#include "System/ports.h"
#include "System/text.h"

namespace {

using Fields = std::vector<std::string>;

constexpr struct {
  const char* word;  // in the file's name and in the trace
  const char* parser;
  VELK_RESULT none, several, invalid;
} kKinds[] = {{"backup", "ParseBackupResultFile", VELK_BACKUP_RESULT_NOT_FOUND,
               VELK_TOO_MANY_BACKUP_RESULTS, VELK_BACKUP_RESULT_INVALID},
              {"restore", "ParseRestoreResultFile", VELK_RESTORE_RESULT_NOT_FOUND,
               VELK_TOO_MANY_RESTORE_RESULTS, VELK_RESTORE_RESULT_INVALID}};

const auto& RowOf(ResultKind kind) { return kKinds[static_cast<std::size_t>(kind)]; }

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

// Reads the folder's one file of a kind, if that is finished, and gives it to take(content).
template <class Take>
VELK_RESULT Parse(const HandleTrace& trace, ResultKind kind, const std::string& folder, Take take) {
  const auto& row = RowOf(kind);
  const std::vector<sys::FolderEntry> files = FindPcFiles(folder, ResultFileName(kind, "*"));
  if (files.empty()) {
    trace.Error().Print(": can not find the %s result file! ", row.word);
    return row.none;
  }
  if (files.size() > 1) {
    trace.Error().Print(": more than one %s result files! ", row.word);
    return row.several;
  }
  ResultContent content;
  std::string complaint = ReadResultFile(trace, folder, files[0].name, &content);
  if (complaint.empty())
    complaint = content.is_finished ? take(content) : "backup history is not complete";
  if (complaint.empty()) return VELK_SUCCESS;
  trace.Error().Print(": Error! %s", complaint.c_str());
  trace.Error().Print(": %s() fail!", row.parser);
  return row.invalid;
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

std::optional<bool> IsSamePhone(const ResultHead& a, const ResultHead& b) {
  if (!a.IdentifiesPhone() || !b.IdentifiesPhone()) return std::nullopt;
  return std::equal(a.imei.begin(), a.imei.begin() + ResultHead::kDigitBytes, b.imei.begin());
}

std::string ResultFileName(ResultKind kind, const std::string& handle) {
  return sys::Format("_velk_%s_res_%s.txt", RowOf(kind).word, handle.c_str());
}

std::string ReadResultFile(const HandleTrace& trace, const std::string& folder,
                           const std::string& name, ResultContent* content) {
  const auto path = sys::FileInside(folder, name);
  const auto text = path ? sys::ReadWholeFile(*path) : std::nullopt;
  if (!text) return "can not open backup result " + folder + name + " for reading!";
  PrintFileContentInVelkLog(trace, *path);
  const std::vector<std::string_view> lines = SplitLines(*text);
  if (std::string complaint = ReadHead(lines, &content->head); !complaint.empty()) return complaint;
  for (const std::string_view line : std::span(lines).subspan(content->head.is_full ? 3 : 2)) {
    if (line.empty()) continue;
    const std::vector<std::string_view> fields = SplitAt(line, '?');
    const bool is_item = fields.size() > 1;
    content->is_finished = !is_item && sys::ParseDigits(line) == content->items.size();
    if (is_item) {
      content->items.emplace_back(fields.begin(), fields.end());
    } else if (!content->is_finished) {
      // Without its end it is an item's line: the disk was full, or the host lost power.
      if (!text->ends_with('\n')) break;
      return sys::Format("backup history is not complete(%d, %zu)", LeadingNumber(line),
                         content->items.size());
    }
  }
  return {};
}

VELK_RESULT ParseBackupResultFile(const HandleTrace& trace, const std::string& folder,
                                  ResultHead* head,
                                  std::vector<VELK_BACKUP_RESULT_ENTRY_T>* entries) {
  const auto take = [&](const ResultContent& content) -> std::string {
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
  };
  return Parse(trace, ResultKind::kBackup, folder, take);
}

VELK_RESULT ParseRestoreResultFile(const HandleTrace& trace, const std::string& folder,
                                   ResultHead* head,
                                   std::vector<VELK_RESTORE_RESULT_ENTRY_T>* entries) {
  const auto take = [&](const ResultContent& content) -> std::string {
    *head = content.head;
    if (sys::NativePath(head->folder) != folder) return OtherFolder(head->folder, folder);
    for (Fields fields : content.items) {
      const int type = LeadingNumber(fields[0]);
      if ((type < 1 || type > 3) && type != 8) return "Weird File Type! (" + fields[0] + ")";
      fields.resize(3);
      entries->push_back({fields[1], fields[2]});
    }
    return {};
  };
  return Parse(trace, ResultKind::kRestore, folder, take);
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
