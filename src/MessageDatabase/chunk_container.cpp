/*
 * Reads and writes the chunked form. On reading, the header yields a directory, and ReadChunks
 * fetches the record behind each known entry, unpacks its data and decodes it into one handle.
 * Damage to the image or the raw tables rejects the database, while damage to the extension only
 * empties that field. On writing, the image is split into a plain part and raw tables, and
 * everything is laid out as header, directory, records and data, with all offsets worked out
 * before the bytes they point to are written.
 */
#include "MessageDatabase/chunk_container.h"

#include <array>
#include <cstdint>
#include <iterator>
#include <map>
#include <utility>

#include "MessageDatabase/byte_stream.h"
#include "MessageDatabase/compression.h"
#include "MessageDatabase/extension_codec.h"
#include "MessageDatabase/multi_database.h"
#include "MessageDatabase/plain_container.h"
#include "MessageDatabase/raw_tables.h"

namespace edb {
namespace {

constexpr std::int32_t kContainerVersion = 11;  // that goes with kRawTableVersion

enum ChunkType : std::uint32_t { kImage = 1, kRawTables = 2, kExtension = 5 };

enum ChunkFlag : std::uint32_t {
  kHasInflatedSize = 0x01,
  kHasDescriptor = 0x08,
  kIsStored = 0x10,
  kIsZlib = 0x20,
  kIsLzma = 0x40,
};

// The defaults describe a stored chunk without extra fields. `head` goes right behind the 16 fixed
// bytes of the record, so it must match `flags`.
struct ContainerChunk {
  ChunkType type;
  std::string data;  // as it stands in the file
  std::uint32_t flags = kIsStored;
  std::string head = {};  // what the flags announce
};

ContainerChunk Compressed(ChunkType type, std::string data) {
  std::string packed = CompressLzma(data);
  // Data that didn't get shorter is stored. For the raw tables this is a must: ReadChunk takes
  // them as packed only if the inflated size exceeds the stored one, so a packed 100 bytes for 100
  // would be read as plain data.
  if (packed.size() >= data.size()) return {type, std::move(data)};
  ByteWriter head;
  head(static_cast<std::uint32_t>(data.size()));
  return {type, std::move(packed), kHasInflatedSize | kIsLzma, std::move(head).bytes()};
}

// Everything but what the raw tables hold. The descriptor tells tools which part the database plays
// among several.
std::optional<ContainerChunk> ImageChunk(const DatabaseImage& image) {
  // The caller's image is const, so a full copy is emptied. `extra_enums` belongs to no
  // environment and stays in this chunk.
  DatabaseImage rest = image;
  rest.traces.clear();
  for (const int i : {0, 1}) {
    TypeEnvironment& types = rest.Environment(i);
    types.structs.clear();
    types.unions.clear();
    types.enums = {};
    types.typedefs.clear();
    types.messages.clear();
  }
  auto data = WritePlainImage(rest);
  if (!data) return std::nullopt;
  ContainerChunk chunk{kImage, std::move(*data)};
  const MultiDatabaseDescriptor descriptor = ReadMultiDatabaseDescriptor(image);
  // Kind 1 announces `master_test` alone, a higher kind `core_test` as well. ReadChunk doesn't
  // need these fields and never reads them.
  if (descriptor.kind > 0) {
    ByteWriter head;
    head(descriptor.kind, descriptor.master_test);
    if (descriptor.kind > 1) head(descriptor.core_test);
    chunk.flags |= kHasDescriptor;
    chunk.head = std::move(head).bytes();
  }
  return chunk;
}

// By type: where the chunk's record begins, and its size.
using Directory = std::map<std::uint32_t, std::array<std::uint32_t, 2>>;

// Records with another tag mean nothing.
bool IsForUs(std::string_view bytes, const Directory::mapped_type& entry) {
  ByteReader record(bytes);
  record.Seek(entry[0]);
  // A tag that can't be read counts as ours too, so that ReadChunk fails on it. If it were
  // skipped, a cut-off image would go unnoticed.
  return record.Take(4) == "DATA" || !record.ok();
}

std::optional<std::string> ReadChunk(std::string_view bytes, std::uint32_t type,
                                     const Directory::mapped_type& entry) {
  ByteReader record(bytes);
  record.Seek(entry[0]);
  const bool is_data = record.Tag("DATA");
  std::uint32_t flags = 0, offset = 0, size = 0;
  record(flags, offset, size);
  // Names and a descriptor may follow.
  const bool has_inflated_size = (flags & kHasInflatedSize) != 0;
  // Without the flag both sizes are equal, which makes the comparison below treat the chunk as
  // stored.
  const auto inflated_size = has_inflated_size ? record.Number<std::uint32_t>() : size;
  ByteReader file(bytes);
  file.Seek(offset);
  const std::string_view data = file.Take(size);
  if (!is_data || !record.ok() || !file.ok()) return std::nullopt;
  // The sizes tell what is packed, whatever the flags say. Only an extension record may be so short
  // that packing has not made it shorter.
  const bool is_packed = type == kExtension
                             ? has_inflated_size && (flags & (kIsZlib | kIsLzma)) != 0
                             : inflated_size > size;
  if (!is_packed) return std::string(data);
  // Only the LZMA flag is asked. A chunk of 600 bytes that announces 2000 and has neither method
  // flag goes to zlib.
  const auto method = flags & kIsLzma ? CompressionMethod::kLzma : CompressionMethod::kZlib;
  return DecompressByMethod(method, data, inflated_size);
}

// Succeeds only if there was a raw table chunk and no image or table chunk failed.
bool ReadChunks(std::string_view bytes, const Directory& chunks, std::int32_t version,
                DatabaseHandle& database) {
  bool has_tables = false;
  // The map runs by ascending type, so the image (1) comes before the raw tables (2). The order
  // matters: the image replaces `database.image` as a whole and would wipe out tables read
  // earlier.
  for (const auto& [type, entry] : chunks) {
    if (type != kImage && type != kRawTables && type != kExtension) continue;
    if (!IsForUs(bytes, entry)) continue;
    has_tables |= type == kRawTables;
    const auto data = ReadChunk(bytes, type, entry);
    // An unreadable extension leaves nullopt, by which WriteChunkedDatabase later refuses to save.
    // A file without this chunk keeps the empty record from CreateDatabase and can be saved.
    if (type == kExtension) {
      // Messages are read without it.
      database.extension = data ? DecodeExtension(*data) : std::nullopt;
      continue;
    }
    if (!data) return false;
    if (type == kImage) {
      auto image = ReadPlainImage(*data);
      if (!image) return false;
      database.image = std::move(*image);
    } else if (!ReadRawTables(*data, version, &database.image)) {
      return false;
    }
  }
  return has_tables;
}

}  // namespace

bool IsChunkedDatabase(std::string_view bytes) {
  // "HEAD" follows the first tag and two 32-bit numbers, hence at 12. The size is tested first
  // because substr throws when it starts beyond the end.
  return bytes.size() >= 16 && bytes.starts_with("CATD") && bytes.substr(12, 4) == "HEAD";
}

std::unique_ptr<DatabaseHandle> ReadChunkedDatabase(std::string_view bytes) {
  auto database = LDDBImp().CreateDatabase();
  ByteReader header(bytes);
  std::int32_t container_version = 0, version = 0;
  std::uint32_t directory_version = 0;
  Directory chunks;
  header.Tag("CATD");
  header(container_version, version);
  header.Tag("HEAD");
  header(directory_version, chunks);
  // ReadRawTables is given `version` alone, so this is the number held to a range; the container
  // version is merely read past.
  const bool is_known = version >= 0 && version <= kRawTableVersion;
  if (!header.ok() || !is_known || !ReadChunks(bytes, chunks, version, *database)) return nullptr;
  return database;
}

std::optional<std::string> WriteChunkedDatabase(const DatabaseHandle& database) {
  // An extension record that couldn't be read would get lost.
  if (database.form == DatabaseForm::kChunked && !database.extension) return std::nullopt;
  auto image = ImageChunk(database.image);
  auto tables = WriteRawTables(database.image);
  if (!image || !tables) return std::nullopt;
  const ContainerChunk chunks[] = {
      std::move(*image), Compressed(kRawTables, std::move(*tables)),
      Compressed(kExtension, EncodeExtension(database.extension.value_or(ExtensionRecord())))};

  ByteWriter file;
  file.Tag("CATD");
  file(kContainerVersion, kRawTableVersion);
  file.Tag("HEAD");
  // The directory version comes first. The count and the triples written below are read back as
  // one Directory.
  file(std::uint32_t{1}, static_cast<std::uint32_t>(std::size(chunks)));
  // The first record follows the directory: 24 bytes so far and 3 entries of 12 make 60. With no
  // descriptor and only the tables packed, the records begin at 60, 76 and 96, and the data at
  // 112.
  std::size_t position = file.position() + 12 * std::size(chunks);
  const auto number = [](std::size_t value) { return static_cast<std::uint32_t>(value); };
  for (const ContainerChunk& chunk : chunks) {
    const std::size_t size = 16 + chunk.head.size();
    file(std::uint32_t{chunk.type}, number(position), number(size));
    position += size;
  }
  // `position` has now passed all records and stands where the data begins. The three loops must
  // keep the same order and add no padding, or the offsets point to the wrong bytes.
  for (const ContainerChunk& chunk : chunks) {
    file.Tag("DATA");
    file(chunk.flags, number(position), number(chunk.data.size()));
    file.Append(chunk.head);
    position += chunk.data.size();
  }
  for (const ContainerChunk& chunk : chunks) file.Append(chunk.data);
  return std::move(file).bytes();
}

}  // namespace edb
