#include "CommonUtility/Portable/file.h"

#include <cstdarg>
#include <utility>

bool PortableFRead(void* buffer, std::size_t item_size, std::size_t count, std::FILE* stream,
                   std::size_t* transferred) {
  const std::size_t items = std::fread(buffer, item_size, count, stream);
  if (transferred) *transferred = items;
  return items == count;
}

bool PortableFWrite(const void* buffer, std::size_t item_size, std::size_t count, std::FILE* stream,
                    std::size_t* transferred) {
  const std::size_t items = std::fwrite(buffer, item_size, count, stream);
  if (transferred) *transferred = items;
  return items == count;
}

bool PortableFPrintf(std::FILE* stream, const char* format, ...) {
  va_list arguments;
  va_start(arguments, format);
  const std::string text = sys::FormatV(format, arguments);
  va_end(arguments);
  return PortableFWrite(text.data(), 1, text.size(), stream);
}

bool PortableFTell(std::FILE* stream, std::int64_t* position) {
  const std::int64_t current = std::ftell(stream);
  if (position) *position = current;
  return current != -1;
}

bool PortableReadFileToString(const wchar_t* path, std::string* out) {
  auto content = sys::ReadWholeFile(sys::Narrow(path));
  if (content) *out = std::move(*content);
  return content.has_value();
}

void PortableStripPath(std::wstring* path) {
  // A separator at the very end belongs to the name.
  const std::size_t before_last = path->size() < 2 ? 0 : path->size() - 2;
  const std::size_t separator = path->find_last_of(L"/\\", before_last);
  if (separator != std::wstring::npos) path->erase(0, separator + 1);
}

void PortableRemoveExtension(std::wstring* path) {
  const std::size_t dot = path->find_last_of(L"./\\");
  if (dot != std::wstring::npos && (*path)[dot] == L'.') path->erase(dot);
}
