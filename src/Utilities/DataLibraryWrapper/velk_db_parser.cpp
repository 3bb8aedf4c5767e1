#include "Utilities/DataLibraryWrapper/velk_db_parser.h"

#include <cryptopp/sha.h>

#include <map>
#include <mutex>
#include <utility>

#include "System/file.h"
#include "System/fork.h"
#include "Utilities/DataLibraryWrapper/datalibrary_base.h"

namespace {

struct LiveDatabase {
  std::mutex opening;  // held by the one who decodes it, while others wait for the result
  std::weak_ptr<const CVelkDbParser> parser;
};

// The devices of a factory line come with one file, which takes up to a hundred times its size once
// it is decoded. So equal contents are there once.
struct LiveDatabases {
  std::mutex lock;
  std::map<std::string, std::shared_ptr<LiveDatabase>> by_digest;
};

// Never destroyed: a thread may still load one while the program exits.
LiveDatabases& Live() {
  static auto& live = *new LiveDatabases;
  return live;
}

std::shared_ptr<LiveDatabase> EntryOf(std::string_view content) {
  std::string digest(CryptoPP::SHA256::DIGESTSIZE, '\0');
  CryptoPP::SHA256().CalculateDigest(reinterpret_cast<CryptoPP::byte*>(digest.data()),
                                     reinterpret_cast<const CryptoPP::byte*>(content.data()),
                                     content.size());
  const std::lock_guard guard(Live().lock);
  std::erase_if(Live().by_digest, [](const auto& entry) {
    return entry.second.use_count() == 1 && entry.second->parser.expired();
  });
  std::shared_ptr<LiveDatabase>& entry = Live().by_digest[digest];
  if (entry == nullptr) entry = std::make_shared<LiveDatabase>();
  return entry;
}

}  // namespace

CVelkDbParser::Pointer CVelkDbParser::LoadFromFile(const std::string& path) {
  const std::optional<std::string> file = sys::ReadWholeFile(path);
  return file ? LoadFromBuffer(*file) : nullptr;
}

CVelkDbParser::Pointer CVelkDbParser::LoadFromBuffer(std::string_view data) {
  const std::shared_ptr<LiveDatabase> entry = EntryOf(data);
  const std::lock_guard opening(entry->opening);
  {
    const std::lock_guard guard(Live().lock);
    if (Pointer parser = entry->parser.lock()) return parser;
  }
  std::unique_ptr<const edb::DatabaseHandle> database(DLOpenDBFromBuffer(data.data(), data.size()));
  if (database == nullptr) return nullptr;
  auto parser = std::make_shared<const CVelkDbParser>(std::move(database));
  const std::lock_guard guard(Live().lock);
  entry->parser = parser;
  return parser;
}

CVelkDbParser::Pointer CVelkDbParser::LoadEmbedded(std::string_view data) {
  static std::mutex lock;
  [[maybe_unused]] static const int held =
      sys::HoldWhileForking([]() -> std::mutex& { return lock; });
  // Never destroyed: a thread may still take a handle while the program exits.
  static auto& embedded = *new std::map<const void*, std::weak_ptr<const CVelkDbParser>>;
  const std::lock_guard guard(lock);
  std::weak_ptr<const CVelkDbParser>& shared = embedded[data.data()];
  Pointer parser = shared.lock();
  if (parser == nullptr) shared = parser = LoadFromBuffer(data);
  return parser;
}

CVelkDbParser::Pointer CVelkDbParser::FindByNumber(std::uintptr_t number) {
  const std::lock_guard guard(Live().lock);
  for (const auto& [digest, entry] : Live().by_digest) {
    Pointer parser = entry->parser.lock();
    if (parser != nullptr && reinterpret_cast<std::uintptr_t>(parser.get()) == number)
      return parser;
  }
  return nullptr;
}

const DlMember* CVelkDbParser::GetMemberDefByPath(std::string_view struct_name,
                                                  std::string_view path, int* offset) const {
  *offset = -1;
  MemberPath parsed;
  if (!parsed.Parse(struct_name, path, database_->is_xml)) return nullptr;
  const ResolvedMember* known = members_.Find(parsed.key());
  if (known == nullptr) {
    ResolvedMember resolved;
    if (!ResolveMember(types(), parsed.key(), &resolved)) return nullptr;
    known = members_.Add(std::move(resolved));
  }
  *offset = known->OffsetOf(parsed.indices());
  return *offset < 0 ? nullptr : &known->member;
}

int CVelkDbParser::GetMemberOffsetByPath(std::string_view struct_name,
                                         std::string_view path) const {
  int offset;
  GetMemberDefByPath(struct_name, path, &offset);
  return offset;
}
