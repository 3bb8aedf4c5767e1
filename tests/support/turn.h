// Keeps others out who use shared memory of the same fixed names, also in other runs of the tests.
#pragma once

#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/file.h>
#include <unistd.h>

class Turn {
 public:
  Turn() { EXPECT_EQ(flock(file_, LOCK_EX), 0); }
  ~Turn() { close(file_); }
  Turn(const Turn&) = delete;

 private:
  const int file_ = open("/dev/shm", O_RDONLY);
};
