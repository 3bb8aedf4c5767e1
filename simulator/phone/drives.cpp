// The phone's file system, over Phone::files.
#include <fnmatch.h>

#include <algorithm>

#include "messages/modem/fat.h"
#include "simulator/frames/protocols.h"
#include "simulator/phone/behaviour.h"

namespace simulator {
namespace {

// These go into the answer's status as they stand, so their numbers are part of the protocol.
enum Status {
  kDone = 0,
  kNoDrive = -4,
  kNoFile = -9,
  kBadHandle = -10,
  kDenied = -16,
  kNoPath = -19,
  kDiskFull = -22,
  kRestricted = -501,
  kUnsupported = -503,
  kNoMatch = 255,
};
constexpr std::size_t kCluster = 512;

// Rounds up: 513 bytes take 2 clusters, and an empty file takes none.
std::size_t Clusters(std::size_t bytes) { return (bytes + kCluster - 1) / kCluster; }

// One request and its answer.
class Operation {
 public:
  // A write carries file content, which must not be taken for paths. The members are set in the
  // order of their declaration, so data_ has to stay ahead of paths_. The request has to outlive
  // the operation, because data_ only looks into it.
  Operation(Phone& phone, const Message& request, Message* answer)
      : phone_(phone),
        drives_(phone.drives),
        data_(request.Payload()),
        paths_(TextsOf(request.Code() == FT_FAT_OP_WRITE ? "" : data_)),
        values_(request.As<modem::FT_FAT_OPERATION>()),
        answer_(*answer) {
    // The fields start as the request's, so what an operation leaves alone goes back as it came;
    // only the header must be the answer's.
    values_.header = answer->As<modem::FT_FAT_OPERATION>().header;
    // From here on both paths exist, empty when they weren't sent.
    paths_.resize(2);
  }

  void Run() {
    // Do comes first, as it also changes the handle, offset and last_frame that Assign then
    // copies. The payload it sets is kept apart from them.
    values_.status = Do();
    answer_.Assign(values_);
  }

 private:
  Status Do() {
    switch (values_.fat_op) {
      case FT_FAT_OP_OPEN_AND_READ:
      case FT_FAT_OP_OPEN_AND_WRITE:
        return Open(values_.fat_op == FT_FAT_OP_OPEN_AND_WRITE);
      case FT_FAT_OP_READ:
      case FT_FAT_OP_WRITE:
      case FT_FAT_OP_FILESIZE:
        return UseOpenFile();
      case FT_FAT_OP_CLOSE:
        return drives_.open_files.erase(values_.fs_handle) != 0 ? kDone : kBadHandle;
      case FT_FAT_OP_DELETE:
        if (drives_.read_only.contains(paths_[0])) return kDenied;
        return phone_.files.erase(paths_[0]) != 0 ? kDone : kNoFile;
      case FT_FAT_OP_MOVE:
        return Move();
      case FT_FAT_OP_RMDIR:
        // The backslash keeps C:\AB from counting as something below C:\A. Only folders without
        // files are listed by themselves; others exist through the paths of their files.
        if (!FilesBelow(paths_[0] + '\\').empty()) return kDenied;
        return drives_.empty_folders.erase(paths_[0]) != 0 ? kDone : kNoPath;
      case FT_FAT_OP_FIND_FILE:
      case FT_FAT_OP_FIND_FILE_RECURSIVE:
      case FT_FAT_OP_FIND_DIR_RECURSIVE:
        return Find();
      case FT_FAT_OP_GET_DISK_INFO:
        answer_.SetPayload(Little32(16) + Little32(1) + Little32(drives_.clusters) +
                           Little32(FreeClusters(paths_[0])));
        return HasDrive(paths_[0]) ? kDone : kNoDrive;
      case FT_FAT_OP_GET_DRIVE_TYPE:
        answer_.SetPayload(Little32(2));
        return HasDrive(paths_[0]) ? kDone : kNoDrive;
      default:
        return kUnsupported;
    }
  }

  static bool HasDrive(const std::string& path) {
    return path.starts_with("C:") || path.starts_with("Z:");
  }

  // A path with \msml_ in it is exempt, even below the restricted folder.
  bool IsRestricted(const std::string& path) const {
    return drives_.is_restricted && path.starts_with(drives_.restricted) &&
           path.find("\\msml_") == std::string::npos;
  }

  bool IsBeingWritten(const std::string& path) const {
    return std::ranges::any_of(drives_.open_files, [&](const auto& file) {
      return file.second.is_written && file.second.path == path;
    });
  }

  // Compares plain text, so a caller that means a folder has to end it with a backslash.
  // FreeClusters passes just the drive, such as C:.
  std::map<std::string, std::size_t> FilesBelow(const std::string& start) const {
    std::map<std::string, std::size_t> sizes;
    for (const auto& [path, content] : phone_.files) {
      if (path.starts_with(start)) sizes[path] = content.size();
    }
    return sizes;
  }

  std::size_t FreeClusters(const std::string& path) const {
    std::size_t free = drives_.clusters;
    // Each drive has the full number of clusters to itself, and each file takes whole ones: 1 and
    // 513 bytes use 3. The minimum keeps the unsigned count from wrapping below 0.
    for (const auto& [file, size] : FilesBelow(path.substr(0, 2)))
      free -= std::min(free, Clusters(size));
    return free;
  }

  // The order of the checks decides which error is told when several apply.
  Status Open(bool is_written) {
    const std::string& path = paths_[0];
    if (!HasDrive(path)) return kNoDrive;
    if (IsRestricted(path)) return kRestricted;
    if (is_written && (drives_.read_only.contains(path) || IsBeingWritten(path))) return kDenied;
    if (!is_written && !phone_.files.contains(path)) return kNoFile;
    // Makes the file if it is new, and empties an old one already at opening, before the first
    // write.
    if (is_written) phone_.files[path].clear();
    // Counts up instead of taking a closed handle again, so an old one is answered with
    // kBadHandle.
    values_.fs_handle = ++drives_.last_handle;
    drives_.open_files[values_.fs_handle] = {path, is_written};
    return kDone;
  }

  Status UseOpenFile() {
    const auto file = drives_.open_files.find(values_.fs_handle);
    if (file == drives_.open_files.end()) return kBadHandle;
    const auto& [path, is_written] = file->second;
    std::string& content = phone_.files[path];
    // Held to the file's size: a read past the end gives an empty last piece, and a write there
    // appends.
    const std::size_t offset = std::min<std::size_t>(values_.offset, content.size());
    if (values_.fat_op == FT_FAT_OP_FILESIZE) {
      values_.offset = static_cast<std::int32_t>(content.size());
    } else if (values_.fat_op == FT_FAT_OP_READ) {
      answer_.SetPayload(std::string_view(content).substr(offset, drives_.piece));
      // With pieces of 1000, offset 1000 of a file of 2000 bytes is already the last, so no empty
      // piece follows.
      values_.last_frame = offset + drives_.piece >= content.size();
    } else {
      if (!is_written) return kDenied;
      // FreeClusters has already taken off what this file uses, so that is added back. On a full
      // drive, a file of 500 bytes can grow to 512, but not to 513.
      if (Clusters(offset + data_.size()) > Clusters(content.size()) + FreeClusters(path))
        return kDiskFull;
      // Overwrites from the offset and grows at the end: "xy" at 3 turns "abcd" into "abcxy".
      content.replace(offset, data_.size(), data_);
    }
    return kDone;
  }

  Status Move() {
    // Checked before anything is taken out, so the insert below can't fail and lose the file. A
    // move onto itself is denied too.
    if (phone_.files.contains(paths_[1])) return kDenied;
    auto file = phone_.files.extract(paths_[0]);
    if (file.empty()) return kNoFile;
    file.key() = paths_[1];
    phone_.files.insert(std::move(file));
    return kDone;
  }

  std::map<std::string, std::size_t> Matches() const {
    const std::string start = paths_[0].ends_with('\\') ? paths_[0] : paths_[0] + '\\';
    // For fnmatch, *.* demands a dot; as * it also finds names without one.
    const std::string pattern = paths_[1] == "*.*" ? "*" : paths_[1];
    std::map<std::string, std::size_t> matches;
    const auto offer = [&](const std::string& path, std::size_t size) {
      // Only the last name of the path is compared. FNM_NOESCAPE makes a backslash in the pattern
      // an ordinary character.
      if (fnmatch(pattern.c_str(), &path[path.rfind('\\') + 1], FNM_NOESCAPE) == 0)
        matches[path] = size;
    };
    for (const auto& [path, size] : FilesBelow(start)) {
      std::size_t slash = path.find('\\', start.size());
      if (values_.fat_op == FT_FAT_OP_FIND_DIR_RECURSIVE) {
        // Offers each folder on the way to the file: below C:\A\, the file C:\A\B\C\f gives C:\A\B
        // and C:\A\B\C. The map keeps a folder once, however many files it has.
        for (; slash != path.npos; slash = path.find('\\', slash + 1))
          offer(path.substr(0, slash), 0);
      } else if (slash == path.npos || values_.fat_op == FT_FAT_OP_FIND_FILE_RECURSIVE) {
        offer(path, size);
      }
    }
    return matches;
  }

  Status Find() {
    if (IsRestricted(paths_[0])) return kRestricted;
    std::vector<std::string> pieces;
    for (const auto& [path, size] : Matches()) {
      const std::string record = Little32(size) + Utf16Of(path);
      // A record is never split, and one longer than a piece gets a piece to itself. The path C:\a
      // takes 14 bytes: 4 for the size, 8 for the characters and 2 for the closing zero.
      if (pieces.empty() || pieces.back().size() + record.size() > drives_.piece)
        pieces.emplace_back();
      pieces.back() += record;
    }
    if (pieces.empty()) return kNoMatch;
    // Goes backwards because each further answer is put at the front: of three pieces, the third
    // goes in, then the second ahead of it. The loop must end with the first, as Run then assigns
    // values_ once more, with the last_frame set here.
    for (std::size_t i = pieces.size(); i-- > 0;) {
      values_.last_frame = i + 1 == pieces.size();
      answer_.Assign(values_);
      answer_.SetPayload(pieces[i]);
      if (i > 0) phone_.further_answers.insert(phone_.further_answers.begin(), answer_);
    }
    return kDone;
  }

  Phone& phone_;
  Drives& drives_;
  const std::string_view data_;
  std::vector<std::string> paths_;
  modem::FT_FAT_OPERATION values_;
  Message& answer_;
};

constexpr Behaviour kBehaviours[] = {
    {modem_id::FT_FAT_OPERATION, [](Phone& phone, const Message& request, Message* answer) {
       Operation(phone, request, answer).Run();
     }}};

}  // namespace

std::string Utf16Of(std::string_view text) {
  std::string bytes;
  // The unsigned type matters: the byte 0xE9 becomes 0x00E9, not 0xFFE9.
  for (const unsigned char character : text) bytes += Little16(character);
  return bytes + Little16(0);
}

// Keeps the low byte of each character, so it restores what Utf16Of made. Each zero character
// starts another text, also at the end: "a" and "b", both closed, give a third, empty one. An odd
// last byte is ignored.
std::vector<std::string> TextsOf(std::string_view utf16) {
  std::vector<std::string> texts(1);
  for (std::size_t i = 0; i + 1 < utf16.size(); i += 2) {
    if (utf16[i] == 0 && utf16[i + 1] == 0) {
      texts.emplace_back();
    } else {
      texts.back() += utf16[i];
    }
  }
  return texts;
}

std::span<const Behaviour> DriveBehaviours() { return kBehaviours; }

}  // namespace simulator
