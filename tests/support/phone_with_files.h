// A test with the files of a simulated phone, and a folder on this machine.
#pragma once

#include <sys/resource.h>

#include <algorithm>
#include <csignal>
#include <map>
#include <string>

#include "System/file.h"
#include "support/connected_phone.h"
#include "support/scratch_folder.h"

class PhoneWithFiles : public ConnectedPhone {
 protected:
  using Files = std::map<std::string, std::string>;

  simulator::Phone State() {
    return phone_.With([](simulator::Phone& phone) { return phone; });
  }
  std::string OnPhone(const std::string& path) {
    const Files files = State().files;
    return files.contains(path) ? files.at(path) : "(none)";
  }
  void Store(const std::string& path, const std::string& content) {
    phone_.With([&](simulator::Phone& phone) { phone.files[path] = content; });
  }
  static std::string OnPc(const std::string& path) {
    return sys::ReadWholeFile(path).value_or("(none)");
  }
  int Count(std::uint16_t id, std::uint32_t code) {
    return static_cast<int>(std::ranges::count_if(phone_.Requests(), [=](const auto& request) {
      return request.Id() == id && request.Code() == code;
    }));
  }

  // No two pieces of it are the same.
  static std::string Pattern(std::size_t size) {
    std::string bytes;
    for (int i = 0; bytes.size() < size; ++i) bytes += std::to_string(i) + '\0';
    return bytes.substr(0, size);
  }

  ScratchFolder folder_;
};

// While it lives, this process can write no file beyond a size, as on a disk that is full.
class FileSizeLimit {
 public:
  explicit FileSizeLimit(rlim_t bytes) : handler_(std::signal(SIGXFSZ, SIG_IGN)) {
    getrlimit(RLIMIT_FSIZE, &before_);
    const rlimit limit{bytes, before_.rlim_max};
    setrlimit(RLIMIT_FSIZE, &limit);
  }
  ~FileSizeLimit() {
    setrlimit(RLIMIT_FSIZE, &before_);
    std::signal(SIGXFSZ, handler_);
  }

 private:
  void (*const handler_)(int);
  rlimit before_;
};
