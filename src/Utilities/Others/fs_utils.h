// What the library knows and doesn't export. Files and folders by the wide paths that callers give,
// with the reason for a failure; and what the trace says of the system. A null path is one that
// doesn't exist.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "CommonUtility/handle_trace.h"

bool IsPathExistW(const wchar_t* path);  // a file or a folder
bool IsFolderExistW(const wchar_t* path);
// With the missing parents. 0, or the system's error.
std::uint32_t CreateFolderRecursivelyW(const wchar_t* path);

enum class ReadFileResult { kDone, kNoArgument, kNotOpened, kEmpty, kNoMemory, kNotRead };
ReadFileResult ReadFileToBuffer(const char* path, std::string* content);

// Makes the file's folder if need be. After a failure an old file is as it was.
enum class WriteFileResult { kDone, kNoArgument, kNotCreated, kNotWritten };
WriteFileResult WriteBufferToFile(const wchar_t* path, std::string_view content);

// An error line with the system's words for the thread's last error.
void LogSystemError(const HandleTrace& trace, const char* text, int number,
                    const HandleTrace::Here& here = HandleTrace::Here::current());
// Of the kernel. False when it doesn't tell.
bool GetNtVersionNumbers(unsigned* major, unsigned* minor, unsigned* build);
