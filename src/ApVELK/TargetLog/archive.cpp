// Splits the archive into which a phone packs its logs.
//
// It has sections, back to back: a start tag, the number of entries, the entries, an end tag. An
// entry is a name, a size and so many bytes. Anything may stand before the first section.
#include <algorithm>
#include <new>
#include <optional>
#include <set>

#include "ApVELK/workflow.h"
#include "System/file.h"
#include "System/file_replacement.h"
#include "sp_velk/target_log.h"

namespace {

// The first of them that the head of the file has is where the archive begins.
constexpr std::string_view kStartTags[] = {"mdlog_start", "mobilelog_start", "FWlog_start",
                                           "GPSlog_start", "aplog_start"};
constexpr std::size_t kHeadSize = 1024;
constexpr std::size_t kTagSize = 16;
constexpr std::int32_t kMostEntries = 200;
constexpr std::size_t kLongestPath = 259;
constexpr std::size_t kPieceSize = 4 << 20;

struct EntryHeader {
  char name[64];
  std::uint32_t size;
};

bool Refuse(const char* complaint) {
  LibraryTrace().Info().Print("%s", complaint);
  return false;
}

std::string_view LogType(std::string_view tag) { return tag.substr(0, tag.find('_')); }

class Splitter {
 public:
  Splitter(std::FILE* archive, std::string path, std::string prefix, std::string folder)
      : archive_(archive),
        path_(std::move(path)),
        prefix_(std::move(prefix)),
        folder_(std::move(folder)) {}

  bool Split() {
    if (!FindFirstSection()) return false;
    do {
      if (!SplitSection()) return false;
    } while (std::ungetc(std::fgetc(archive_), archive_) != EOF);
    return !std::ferror(archive_);
  }

 private:
  template <class Field>
  bool Read(Field* field) {
    return std::fread(field, sizeof *field, 1, archive_) == 1;
  }

  bool FindFirstSection() {
    char bytes[kHeadSize];
    const std::string head = TextOf({bytes, std::fread(bytes, 1, sizeof bytes, archive_)});
    if (head.empty()) return Refuse("extractLogFile_s(): file read fail!");
    for (const std::string_view tag : kStartTags) {
      const std::size_t place = head.find(tag);
      if (place != head.npos) return std::fseek(archive_, static_cast<long>(place), SEEK_SET) == 0;
    }
    return Refuse("extractLogFile_s():content find fail!");
  }

  bool SplitSection() {
    char tag[kTagSize];
    if (!Read(&tag)) return Refuse("extractLogFile_s(): pre_fix read fail!");
    const std::string start = TextOf(tag);
    if (std::ranges::find(kStartTags, start) == std::end(kStartTags))
      return Refuse("does not get supported log type!");
    std::int32_t count;
    if (!Read(&count) || count < 0 || count > kMostEntries)
      return Refuse("extractLogFile_s(): file count is unacceptalbe!");
    for (; count > 0; --count) {
      if (!CopyEntry()) return false;
    }
    if (!Read(&tag)) return Refuse("extractLogFile_s(): post_fix read fail!");
    const std::string end = TextOf(tag);
    LibraryTrace().Info().Print("post_fix string (%s)", end.c_str());
    if (LogType(end) != LogType(start)) LibraryTrace().Info().Print("logtype flag does not match!");
    return true;
  }

  // Nothing when the file wouldn't lie directly in the folder.
  std::optional<std::string> PathOf(std::string name) const {
    if (name.find_first_of("/\\") != name.npos) return std::nullopt;
    if (!prefix_.empty() && name.find("MDDB_") == name.npos) name = prefix_ + '_' + name;
    const auto path = sys::JoinInside(folder_, name);
    return path && path->size() <= kLongestPath ? path : std::nullopt;
  }

  bool CopyEntry() {
    EntryHeader header;
    if (!Read(&header) || header.name[0] == '\0')
      return Refuse("extractLogFile_s(): file name is null!");
    const std::string name = TextOf(header.name);
    std::optional<std::string> path = PathOf(name);
    // Two loggers may name their files alike, and the archive goes in the end.
    while (path && !written_.insert(*path).second) {
      path = PathOf(std::to_string(++namesakes_) + '_' + name);
    }
    if (!path) return Refuse("extractLogFile_s(): open file fail!");
    sys::FileReplacement file(*path);
    // In the archive's own place it would be removed with it.
    if (!file.IsOpen() || file.Replaces(path_))
      return Refuse("extractLogFile_s(): open file fail!");
    // Files above 2 GiB are real, but -1 stands for one without content.
    const std::size_t size = header.size == UINT32_MAX ? 0 : header.size;
    for (std::size_t left = size; left > 0 && file.IsOpen(); left -= piece_.size()) {
      piece_.resize(std::min(left, kPieceSize));
      if (std::fread(piece_.data(), piece_.size(), 1, archive_) != 1)
        return Refuse(("fread error " + *path).c_str());
      file.Write(piece_);
    }
    return file.Commit() || Refuse(("fwrite error " + *path).c_str());
  }

  std::FILE* const archive_;
  const std::string path_;
  const std::string prefix_;
  const std::string folder_;
  std::string piece_;
  std::set<std::string> written_;
  int namesakes_ = 1;
};

}  // namespace

bool extractLogFile_s(const char* archive, const char* prefix, const char* folder) try {
  if (archive == nullptr) return Refuse("extractLogFile_s(): orginal file is null!");
  const sys::Stream stream(sys::OpenFile(archive, "rb"));
  if (stream == nullptr) return Refuse("extractLogFile_s(): file read is null!");
  const bool has_folder = folder != nullptr && *folder != '\0';
  Splitter splitter(stream.get(), archive, prefix != nullptr ? prefix : "",
                    has_folder ? folder : ".");
  if (!splitter.Split()) return false;
  if (!sys::RemoveFile(archive))
    LibraryTrace().Error().Print("extractLogFile_s(): fail to remove orginal file");
  return true;
} catch (const std::bad_alloc&) {
  return false;
}
