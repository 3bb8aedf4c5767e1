#include "System/file.h"

#include <dlfcn.h>
#include <fcntl.h>
#include <link.h>
#include <linux/magic.h>
#include <pwd.h>
#include <sys/stat.h>
#include <sys/vfs.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <cerrno>
#include <climits>
#include <cstdlib>
#include <filesystem>
#include <random>
#include <system_error>
#include <utility>

#include "System/descriptor.h"
#include "System/file_replacement.h"
#include "System/folder_tree.h"
#include "System/system.h"
#include "System/text.h"

namespace fs = std::filesystem;

namespace sys {
namespace {

// Closes the descriptor when it goes.
class File {
 public:
  File(const std::string& path, int flags) : descriptor_(OpenDescriptor(path, flags)) {}
  ~File() {
    if (descriptor_ >= 0) close(descriptor_);
  }
  File(const File&) = delete;
  File& operator=(const File&) = delete;

  explicit operator bool() const { return descriptor_ >= 0; }
  int descriptor() const { return descriptor_; }

 private:
  int descriptor_;
};

bool Failed() {
  SetLastErrorFromErrno();
  return false;
}

bool Report(const std::error_code& error) {
  if (error) SetLastErrorFromErrno(error.value());
  return !error;
}

// In a folder that all may write, like the temporary one, another user's link may lead to any file
// of ours, and his pipe to himself. The kernel doesn't follow links there, so we don't either.
bool MayFollow(const std::string& path) {
  constexpr mode_t kShared = S_ISVTX | S_IWOTH;
  struct stat self {};
  struct stat folder {};
  if (lstat(path.c_str(), &self) != 0) return false;
  if (stat(("." / fs::path(path).parent_path()).c_str(), &folder) != 0) return false;
  return self.st_uid == geteuid() || self.st_uid == folder.st_uid ||
         (folder.st_mode & kShared) != kShared;
}

// The file that a chain of links ends at, whether it exists or not. Empty when we may not follow.
std::string FollowLinks(std::string path) {
  std::error_code error;
  for (int links = 0; links < 40 && fs::is_symlink(fs::symlink_status(path, error)); ++links) {
    if (!MayFollow(path)) return {};
    path = fs::path(path).parent_path() / fs::read_symlink(path, error);
  }
  return path;
}

// A name beside the target that nobody else uses, not even a process that died half way: a rename
// from there is one step.
std::string NameBeside(const std::string& target) {
  std::random_device random;
  const std::string mark = Format(".%08x%08x.tmp", random(), random());
  const std::size_t name = target.rfind('/') + 1;
  const bool has_room = target.size() - name + mark.size() <= NAME_MAX;
  return (has_room ? target : target.substr(0, name)) + mark;
}

std::string WithSlash(std::string folder) {
  if (!folder.ends_with('/')) folder += '/';
  return folder;
}

// What a path leads to in the end.
std::string RealPath(const std::string& path) {
  std::error_code error;
  return fs::canonical(path, error);
}
std::string FolderOf(const std::string& file) { return WithSlash(fs::path(file).parent_path()); }

// 0 or an errno.
int ReadAll(const std::string& path, std::size_t limit, std::string* content) {
  const File file(path, O_RDONLY);
  struct stat status {};
  if (!file || fstat(file.descriptor(), &status) != 0) return errno;
  const auto expected = static_cast<std::size_t>(std::max<off_t>(status.st_size, 0));
  if (expected > limit) return EFBIG;
  // The size is a hint: some files tell none, others grow.
  content->resize(std::min(std::max<std::size_t>(expected, 4095), limit) + 1);
  std::size_t length = 0;
  while (true) {
    const ssize_t count =
        read(file.descriptor(), content->data() + length, content->size() - length);
    if (count < 0 && errno == EINTR) continue;
    if (count < 0) return errno;
    if (count == 0) break;
    length += static_cast<std::size_t>(count);
    if (length > limit) return EFBIG;
    if (length == content->size()) content->resize(std::min(2 * length, limit) + 1);
  }
  content->resize(length);
  return 0;
}

std::string HomeFolder() {
  const char* home = std::getenv("HOME");
  if (home && *home) return home;
  std::array<char, 4096> buffer;
  passwd entry{};
  passwd* found = nullptr;
  getpwuid_r(getuid(), &entry, buffer.data(), buffer.size(), &found);
  return found ? found->pw_dir : "";
}

}  // namespace

std::string NativePath(std::string_view path) {
  std::string native(path);
  std::replace(native.begin(), native.end(), '\\', '/');
  return native;
}

std::optional<std::string> JoinInside(std::string_view folder, std::string_view name) {
  const std::string native = NativePath(name);
  const bool drive = native.size() > 2 && native[1] == ':' && native[2] == '/';
  if (native.starts_with('/') || drive || native.find('\0') != std::string::npos) {
    return std::nullopt;
  }
  std::string joined = NativePath(folder);
  const std::size_t root = joined.size();
  for (std::size_t start = 0; start < native.size();) {
    const std::size_t end = std::min(native.find('/', start), native.size());
    const std::string part = native.substr(start, end - start);
    start = end + 1;
    if (part == "..") return std::nullopt;
    if (part.empty() || part == ".") continue;
    if (!joined.empty()) joined = WithSlash(std::move(joined));
    joined += part;
  }
  if (joined.size() == root) return std::nullopt;
  return joined;
}

std::string ModuleFile() {
  // Never destroyed: worker threads may ask while the program exits.
  static const std::string& file = *new std::string([] {
    Dl_info info{};
    link_map* module = nullptr;
    const bool found = dladdr1(reinterpret_cast<void*>(&ModuleFolder), &info,
                               reinterpret_cast<void**>(&module), RTLD_DL_LINKMAP) != 0;
    // The program itself has no name there.
    return RealPath(found && *module->l_name ? module->l_name : "/proc/self/exe");
  }());
  return file;
}

std::string ModuleFolder() { return FolderOf(ModuleFile()); }
std::string ProgramFolder() { return FolderOf(RealPath("/proc/self/exe")); }

std::string StateFolder() {
  const char* state = std::getenv("XDG_STATE_HOME");
  const std::string base =
      state && *state == '/' ? state : WithSlash(HomeFolder()) + ".local/state";
  const std::string folder = WithSlash(base) + "velk/";
  MakeFolders(base);
  mkdir(folder.c_str(), S_IRWXU);  // for logs, which are nobody else's business
  return folder;
}

std::string TempFolder() {
  const char* folder = std::getenv("TMPDIR");
  return WithSlash(folder && *folder ? folder : "/tmp");
}

std::string CreateTempFile(std::string_view folder, std::string_view prefix) {
  std::string path = WithSlash(NativePath(folder)) + std::string(prefix) + "XXXXXX";
  const int descriptor = mkostemp(path.data(), O_CLOEXEC);
  if (descriptor < 0) {
    Failed();
    return {};
  }
  close(descriptor);
  return path;
}

std::FILE* OpenFile(std::string_view path, std::string_view mode) {
  std::string with_close_on_exec(mode);
  with_close_on_exec.insert(std::min<std::size_t>(mode.size(), 1), "e");
  FillStandardStreams();
  std::FILE* file = std::fopen(NativePath(path).c_str(), with_close_on_exec.c_str());
  if (!file) Failed();
  return file;
}

std::optional<std::string> ReadWholeFile(std::string_view path, std::size_t limit) {
  std::string content;
  if (const int error = ReadAll(NativePath(path), limit, &content)) {
    SetLastErrorFromErrno(error);
    return std::nullopt;
  }
  return content;
}

NewFiles::~NewFiles() {
  for (const auto& [file_system, descriptor] : descriptors_) close(descriptor);
}

bool NewFiles::Sync() {
  return std::ranges::all_of(descriptors_, [](const auto& file) {
    // Where a failure has made the file system read-only, syncfs may find nothing to do.
    return (syncfs(file.second) == 0 && fsync(file.second) == 0) || Failed();
  });
}

bool NewFiles::Takes(int descriptor) {
  struct statfs file_system {};
  if (fstatfs(descriptor, &file_system) != 0) return false;
  const auto type = static_cast<std::uint32_t>(file_system.f_type);
  return type == EXT4_SUPER_MAGIC || type == XFS_SUPER_MAGIC || type == BTRFS_SUPER_MAGIC;
}

void NewFiles::Add(int descriptor) {
  struct stat status {};
  fstat(descriptor, &status);
  if (!descriptors_.emplace(status.st_dev, descriptor).second) close(descriptor);
}

FileReplacement::FileReplacement(std::string_view path) : target_(FollowLinks(NativePath(path))) {
  struct stat old {};
  const bool exists = stat(target_.c_str(), &old) == 0;
  is_new_ = !exists;
  const bool is_special = exists && !S_ISREG(old.st_mode);
  if (target_.empty() || (is_special && !MayFollow(target_))) {
    errno = path.empty() ? ENOENT : EACCES;
  } else if (is_special) {
    descriptor_ = OpenDescriptor(target_, O_WRONLY);
  } else if (!exists || access(target_.c_str(), W_OK) == 0) {  // not write-protected
    const std::string fresh = NameBeside(target_);
    // Until it has the old file's owner and mode it is ours alone.
    const mode_t mode = exists ? old.st_mode & S_IRWXU : 0666;
    descriptor_ = OpenDescriptor(fresh, O_WRONLY | O_CREAT | O_EXCL, mode);
    if (IsOpen()) fresh_ = fresh;
  }
  if (!IsOpen()) Failed();
  if (exists && !fresh_.empty()) {
    // Only root may give a file away; anybody else replaces files of his own.
    [[maybe_unused]] const int owner = fchown(descriptor_, old.st_uid, old.st_gid);
    fchmod(descriptor_, old.st_mode & 07777);
  }
}

FileReplacement::~FileReplacement() { Close(); }

bool FileReplacement::Write(std::string_view content) {
  while (IsOpen() && !content.empty()) {
    const ssize_t written = write(descriptor_, content.data(), content.size());
    if (written < 0 && errno == EINTR) continue;
    if (written <= 0) return Fail();
    content.remove_prefix(static_cast<std::size_t>(written));
    size_ += static_cast<std::size_t>(written);
  }
  return IsOpen();
}

bool FileReplacement::Replaces(std::string_view path) const {
  const fs::path one = target_, other = FollowLinks(NativePath(path));
  std::error_code error;
  return one.filename() == other.filename() &&
         fs::equivalent("." / one.parent_path(), "." / other.parent_path(), error);
}

bool FileReplacement::Sync() {
  return IsOpen() && (fresh_.empty() || fsync(descriptor_) == 0 || Fail());
}

bool FileReplacement::Commit(NewFiles* new_files) {
  const bool joins = is_new_ && new_files != nullptr && NewFiles::Takes(descriptor_);
  if (!IsOpen() || (!joins && !Sync())) return false;
  bool is_kept = true;
  if (!fresh_.empty()) {
    if (rename(fresh_.c_str(), target_.c_str()) != 0) return Fail();
    fresh_.clear();
    if (joins) {
      new_files->Add(std::exchange(descriptor_, -1));
    } else {
      is_kept = SyncFolder(fs::path(target_).parent_path());
    }
  }
  Close();
  return is_kept;
}

bool FileReplacement::Fail() {
  Failed();
  Close();
  return false;
}

void FileReplacement::Close() {
  if (IsOpen()) close(std::exchange(descriptor_, -1));
  if (!fresh_.empty()) unlink(std::exchange(fresh_, {}).c_str());
}

bool ReplaceFile(std::string_view path, std::string_view content) {
  FileReplacement file(path);
  return file.Write(content) && file.Commit();
}

bool FileExists(std::string_view path) {
  std::error_code error;
  const fs::file_status status = fs::status(NativePath(path), error);
  return fs::exists(status) && !fs::is_directory(status);
}

bool FolderExists(std::string_view path) {
  std::error_code error;
  return fs::is_directory(NativePath(path), error);
}

bool MayExist(std::string_view path) {
  struct stat status {};
  return lstat(NativePath(path).c_str(), &status) == 0 ||
         (errno != ENOENT && errno != ENOTDIR && errno != ENAMETOOLONG);
}

bool CanAccess(std::string_view path, bool to_read, bool to_write) {
  const int mode = (to_read ? R_OK : F_OK) | (to_write ? W_OK : F_OK);
  return access(NativePath(path).c_str(), mode) == 0 || Failed();
}

bool MakeFolders(std::string_view path) {
  std::error_code error;
  fs::create_directories(NativePath(path), error);
  return Report(error);
}

std::optional<std::uint64_t> FileSize(std::string_view path) {
  std::error_code error;
  const std::uint64_t size = fs::file_size(NativePath(path), error);
  if (!Report(error)) return std::nullopt;
  return size;
}

std::optional<std::chrono::system_clock::time_point> FileWriteTime(std::string_view path) {
  std::error_code error;
  const auto time = fs::last_write_time(NativePath(path), error);
  if (!Report(error)) return std::nullopt;
  return std::chrono::file_clock::to_sys(time);
}

std::optional<std::chrono::system_clock::time_point> FileChangeTime(std::string_view path) {
  struct stat status {};
  if (stat(NativePath(path).c_str(), &status) != 0) return Failed(), std::nullopt;
  return std::chrono::system_clock::time_point(std::chrono::seconds(status.st_ctim.tv_sec) +
                                               std::chrono::nanoseconds(status.st_ctim.tv_nsec));
}

bool RemoveFile(std::string_view path) {
  const std::string file = NativePath(path);
  struct stat status {};
  if (lstat(file.c_str(), &status) != 0) return Failed();
  if (S_ISCHR(status.st_mode) || S_ISBLK(status.st_mode)) {  // root could
    SetLastError(kErrorAccessDenied);
    return false;
  }
  return unlink(file.c_str()) == 0 || Failed();
}

bool CopyFile(std::string_view from, std::string_view to) {
  const std::string target = NativePath(to);
  const std::string fresh = NameBeside(target);
  std::error_code error;
  if (fs::copy_file(NativePath(from), fresh, error)) fs::rename(fresh, target, error);
  std::error_code ignored;
  fs::remove(fresh, ignored);
  return Report(error);
}

bool MoveFile(std::string_view from, std::string_view to) {
  if (rename(NativePath(from).c_str(), NativePath(to).c_str()) == 0) return true;
  if (errno != EXDEV) return Failed();
  return CopyFile(from, to) && RemoveFile(from);
}

std::vector<FolderEntry> ListFolder(std::string_view path, bool follow, bool* is_whole) {
  std::vector<FolderEntry> entries;
  std::error_code error, unknown;
  for (fs::directory_iterator at(NativePath(path), error), end; !error && at != end;
       at.increment(error)) {
    std::error_code gone;  // an entry may vanish meanwhile, a link may lead nowhere
    const fs::file_status status = follow ? at->status(gone) : at->symlink_status(gone);
    // A folder may be listed, but not searched.
    if (!follow && !fs::status_known(status)) unknown = gone;
    const std::uint64_t size = fs::is_regular_file(status) ? at->file_size(gone) : 0;
    entries.push_back({at->path().filename(), fs::is_directory(status), gone ? 0 : size,
                       fs::is_regular_file(status)});
  }
  if (!error) error = unknown;
  Report(error);
  if (is_whole != nullptr) *is_whole = !error;
  std::sort(entries.begin(), entries.end(),
            [](const FolderEntry& a, const FolderEntry& b) { return a.name < b.name; });
  return entries;
}

}  // namespace sys
