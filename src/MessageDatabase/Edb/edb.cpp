// Selecting the implementation; opening, checking, saving and closing databases.
#include "MessageDatabase/Edb/edb.h"

#include <array>
#include <atomic>
#include <exception>
#include <fstream>
#include <sstream>
#include <string>
#include <string_view>

#include "System/file.h"

namespace edb {
namespace {

constexpr CTDBImp kPlainImplementation;
constexpr LDDBImp kChunkedImplementation;

std::atomic<const DBInterface*> implementation{&kPlainImplementation};

// A database that is too large for the memory is one that can't be opened or saved.
template <class Function>
auto OrFail(Function function, decltype(function()) failure) {
  try {
    return function();
  } catch (const std::exception&) {
    return failure;
  }
}

DatabaseHandle* Open(std::string_view bytes) {
  return implementation.load()->ReadDatabase(bytes).release();
}

// Magic and version; less when the stream ends.
std::string ReadStart(std::istream& stream) {
  const auto position = stream.tellg();
  std::array<char, 5> start;
  stream.read(start.data(), start.size());
  std::string bytes(start.data(), static_cast<std::size_t>(stream.gcount()));
  stream.clear();
  stream.seekg(position);
  return bytes;
}

int CheckStart(std::string_view start, std::uint32_t* version) {
  if (start.size() < 5 || !start.starts_with("CATD")) return -4;
  const auto found = static_cast<std::uint8_t>(start[4]);
  if (version != nullptr) *version = found;
  return found > EdbGetMaxDatabaseVersion() ? -3 : 0;
}

}  // namespace

void EdbSelectImplementation(int kind) {
  implementation =
      kind == 1 ? &kPlainImplementation : static_cast<const DBInterface*>(&kChunkedImplementation);
}

int EdbGetImplementationKind() { return implementation.load()->GetImplementationKind(); }

int EdbGetMaxDatabaseVersion() { return implementation.load()->GetMaxDatabaseVersion(); }

int EdbCheckDatabaseFile(int mode, const void* source, std::uint32_t size, std::uint32_t* version) {
  if (source == nullptr) return -1;
  switch (mode) {
    case kEdbFile: {
      std::ifstream file(sys::NativePath(static_cast<const char*>(source)), std::ios::binary);
      return file ? CheckStart(ReadStart(file), version) : -1;
    }
    case kEdbStream: {
      // A caller that passes a stream lets its position move and come back.
      auto* stream = static_cast<std::istream*>(const_cast<void*>(source));
      return CheckStart(ReadStart(*stream), version);
    }
    case kEdbBuffer:
      if (size < 6) return -4;
      return CheckStart({static_cast<const char*>(source), size}, version);
    default:
      return -1;
  }
}

DatabaseHandle* EdbOpenDatabaseFile(const char* path) {
  return OrFail(
      [&]() -> DatabaseHandle* {
        if (path == nullptr) return implementation.load()->CreateDatabase().release();
        const auto bytes = sys::ReadWholeFile(path);
        return bytes ? Open(*bytes) : nullptr;
      },
      nullptr);
}

DatabaseHandle* EdbOpenDatabaseStream(std::istream* stream) {
  if (stream == nullptr) return nullptr;
  return OrFail(
      [&] {
        std::ostringstream bytes;
        bytes << stream->rdbuf();
        return Open(bytes.view());
      },
      nullptr);
}

DatabaseHandle* EdbOpenDatabaseBuffer(const void* buffer, std::size_t size) {
  if (buffer == nullptr || size == 0) return nullptr;
  return OrFail([&] { return Open({static_cast<const char*>(buffer), size}); }, nullptr);
}

int EdbCloseDatabase(DatabaseHandle* database) {
  if (database == nullptr) return -1;
  delete database;
  return 0;
}

int EdbSaveDatabaseFile(const DatabaseHandle* database, const char* path) {
  if (database == nullptr || path == nullptr) return -1;
  return OrFail(
      [&] {
        const auto bytes = WriteDatabase(*database);
        return bytes && sys::ReplaceFile(path, *bytes) ? 0 : -1;
      },
      -1);
}

int EdbSaveDatabaseStream(const DatabaseHandle* database, std::ostream* stream) {
  if (database == nullptr || stream == nullptr) return -1;
  return OrFail(
      [&] {
        const auto bytes = WriteDatabase(*database);
        if (!bytes) return -1;
        stream->write(bytes->data(), static_cast<std::streamsize>(bytes->size()));
        stream->flush();
        return stream->good() ? 0 : -1;
      },
      -1);
}

int EdbSetDatabaseOption(DatabaseHandle* database, int option, const void*) {
  const int last_option = EdbGetImplementationKind() == 1 ? 1 : 2;
  return database != nullptr && option >= 1 && option <= last_option ? 0 : -1;
}

int EdbGetDatabaseForm(const DatabaseHandle* database) {
  return database == nullptr ? 0 : static_cast<int>(database->form);
}

}  // namespace edb
