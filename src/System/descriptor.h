// Inside this layer: file descriptors in a process that belongs to the host program.
#pragma once

#include <sys/types.h>

#include <string>

namespace sys {

// What the host program prints goes to descriptor 1, and would reach a phone or a file of ours that
// got this number because the program was started without an output. So /dev/null takes the places
// of standard streams that are closed. Call it before anything is opened that takes bytes.
void FillStandardStreams();

// open(2), with the above and O_CLOEXEC.
int OpenDescriptor(const std::string& path, int flags, mode_t mode = 0);

// A forked child has /dev/null in its place: with the file it would keep its locks, and a port
// busy, for longer than its parent lives. Close it with CloseUnshared.
void KeepFromChildren(int file);
void CloseUnshared(int file);

}  // namespace sys
