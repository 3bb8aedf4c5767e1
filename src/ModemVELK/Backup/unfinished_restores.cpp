#include "ModemVELK/Backup/unfinished_restores.h"

#include <algorithm>
#include <chrono>

#include "ModemVELK/Backup/file_checks.h"
#include "ModemVELK/Backup/result_writer.h"
#include "System/file.h"

namespace {

struct Restore {
  ResultContent content;
  std::optional<std::chrono::system_clock::time_point> end;
};

// Without those that go on just now.
std::vector<Restore> ReadRestores(const HandleTrace& trace, const std::string& folder) {
  std::vector<Restore> restores;
  for (const sys::FolderEntry& file :
       FindPcFiles(folder, ResultFileName(ResultKind::kRestore, "*"))) {
    const std::string path = folder + file.name;
    Restore restore{{}, sys::FileWriteTime(path)};
    // One may end or begin while its file is read.
    if (!IsBeingWritten(path) &&
        ReadResultFile(trace, folder, file.name, &restore.content).empty() && !IsBeingWritten(path))
      restores.push_back(std::move(restore));
  }
  return restores;
}

bool Supersedes(const Restore& later, const Restore& restore) {
  const ResultHead& head = restore.content.head;
  const ResultHead& later_head = later.content.head;
  // A port that was opened by its name has no number.
  const bool is_same_port = (head.com_port != 0 && later_head.com_port == head.com_port) ||
                            (!head.device.empty() && later_head.device == head.device);
  // One that ends in the future is from before the clock was set back.
  return later.content.is_finished && later.end > restore.end &&
         later.end <= std::chrono::system_clock::now() &&
         IsSamePhone(later_head, head).value_or(is_same_port);
}

}  // namespace

std::vector<std::set<std::string>> UnfinishedRestores(const HandleTrace& trace,
                                                      const std::string& folder,
                                                      const ResultHead& phone) {
  const std::vector<Restore> restores = ReadRestores(trace, folder);
  std::vector<std::set<std::string>> unfinished;
  for (const Restore& restore : restores) {
    const auto supersedes_it = [&](const Restore& other) { return Supersedes(other, restore); };
    if (restore.content.is_finished || IsSamePhone(restore.content.head, phone) == false ||
        std::ranges::any_of(restores, supersedes_it))
      continue;
    std::set<std::string>& finished = unfinished.emplace_back();
    for (const std::vector<std::string>& fields : restore.content.items) {
      if (fields.size() > 2) finished.insert(fields[2]);
    }
  }
  return unfinished;
}
