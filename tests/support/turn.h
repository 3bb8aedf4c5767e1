// Keeps others out who use the same fixed names in a folder, also in other runs of the tests.
#pragma once

#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/file.h>
#include <unistd.h>

#include <string>

class Turn {
 public:
  // That of shared memory, unless told otherwise.
  explicit Turn(const std::string& folder = "/dev/shm") : file_(open(folder.c_str(), O_RDONLY)) {
    EXPECT_EQ(flock(file_, LOCK_EX), 0);
  }
  ~Turn() { close(file_); }
  Turn(const Turn&) = delete;

 private:
  const int file_;
};
