// ReplaceFile for a content that comes in pieces.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

namespace sys {

// New files that go to the disk together: that takes little longer than one of them alone. Only
// common file systems of local disks do it. Others, such as FUSE, may tell of a success although
// a file is lost, so there each file goes alone.
class NewFiles {
 public:
  NewFiles() = default;
  ~NewFiles();
  NewFiles(const NewFiles&) = delete;
  NewFiles& operator=(const NewFiles&) = delete;

  // True when all are there, with their names and folders.
  [[nodiscard]] bool Sync();

 private:
  friend class FileReplacement;
  static bool Takes(int descriptor);
  void Add(int descriptor);

  // The first in each file system. It stays open, since only a descriptor that is older than a
  // failure is sure to learn of it.
  std::map<std::uint64_t, int> descriptors_;
};

// Replaces a file in one step: other readers see the old content or the new, never a part, and so
// does whoever looks after a loss of power. Follows links and keeps the file's mode and owner. The
// new content grows beside the file, and is removed if the object goes without a Commit. A device
// or a pipe takes the bytes at once. One thread uses an object.
class FileReplacement {
 public:
  explicit FileReplacement(std::string_view path);
  ~FileReplacement();
  FileReplacement(const FileReplacement&) = delete;
  FileReplacement& operator=(const FileReplacement&) = delete;

  // False once anything has failed, and after Commit. LastError tells what failed.
  bool IsOpen() const { return descriptor_ >= 0; }
  // Appends, without a buffer.
  bool Write(std::string_view content);
  std::uint64_t size() const { return size_; }
  // Where the new content can be read before the Commit.
  const std::string& path() const { return fresh_.empty() ? target_ : fresh_; }
  // Whether that path leads to the file that a Commit replaces or makes, however it is spelled.
  bool Replaces(std::string_view path) const;
  // For files that belong together: once each has synced, no Commit meets a full disk.
  [[nodiscard]] bool Sync();
  // True when the content and its name are on the disk. False, also after a failed Write, leaves
  // the old file as it was, unless the folder's sync alone has failed. Where there was none, the
  // new one may join `new_files`, and needn't be on the disk before they are.
  [[nodiscard]] bool Commit(NewFiles* new_files = nullptr);

 private:
  bool Fail();
  void Close();

  const std::string target_;
  std::string fresh_;  // empty while there is nothing to remove
  int descriptor_ = -1;
  bool is_new_ = false;
  std::uint64_t size_ = 0;
};

}  // namespace sys
