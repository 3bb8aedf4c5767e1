// The names of a target's files, and those of their copies. They come from the target and from
// files that anybody may have written.
#pragma once

#include <optional>
#include <string>
#include <string_view>

std::string InCapitals(std::string_view text);
inline bool Contains(std::string_view text, std::string_view part) {
  return text.find(part) != text.npos;
}
bool ContainsIgnoringCase(std::string_view text, std::string_view part);

// What stands behind the last backslash of a target's path, and what stands before it.
std::string_view NameInFolder(std::string_view path);
std::string_view FolderOfName(std::string_view path);  // empty without one
std::string WithoutLastBackslash(std::string_view path);

// A target keeps an NVRAM file once, with "_" as the fifth character of its name, or twice, with
// "A" and "B". Nothing for a name that is too short for that.
std::optional<std::string> WithStorageMark(std::string_view path, char mark);

// At most one colon, and no wildcard, slash or the like.
bool CheckFilePathCharacters(std::string_view path);
bool CheckFileNameCharacters(std::string_view name);

// Where the copy of a target's file lies in a backup folder: "Z:\A\b" at "Z\A\b". Empty for a path
// without a drive, so that no copy can pass for a result file. It is yet to be joined to the folder
// by a function that stays inside.
std::string TargetPathToPcMirrorPath(std::string_view path);
