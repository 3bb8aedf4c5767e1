// A test with the files of a simulated phone, and a folder on this machine.
#pragma once

#include <sys/resource.h>

#include <algorithm>
#include <atomic>
#include <csignal>
#include <map>
#include <set>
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

  // The results of a call that its user stops since the phone is silent: for good from its first
  // answer on, then from the second, and so on. What the phone has done is told it afterwards.
  std::set<VELK_RESULT> StopInSilence(auto call) {
    VELK_SetAPITimoutValue(20, 0);
    const auto open_files = [this] { return State().drives.open_files.size(); };
    const std::size_t opened = open_files();
    std::set<VELK_RESULT> results;
    for (std::size_t number = 1;; ++number) {
      int stop = 0;
      std::chrono::steady_clock::time_point silence;
      phone_.SpoilAnswer(number, [&](auto&, auto&) {
        phone_.Hold();
        silence = std::chrono::steady_clock::now();
        std::atomic_ref(stop).store(BOOT_STOP);
      });
      const VELK_RESULT result = call(&stop);
      const auto end = std::chrono::steady_clock::now();
      phone_.Release();
      if (phone_.TakeBackFaults()) return results;
      EXPECT_LT(end - silence, std::chrono::seconds(2)) << number;
      EXPECT_TRUE(Eventually([&] { return open_files() == opened; })) << number;
      results.insert(result);
    }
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
