#include "Utilities/DataLibraryWrapper/VelkDbParser.h"

#include <algorithm>
#include <map>
#include <mutex>
#include <optional>
#include <utility>

#include "MessageDatabase/TypeWord.h"
#include "System/file.h"
#include "System/system.h"
#include "System/text.h"
#include "Utilities/DataLibraryWrapper/DataLibraryOpenDB.h"

namespace {

// A longer chain of typedefs runs in a circle.
constexpr int kMostTypedefs = 64;

const DlDef* FindKind(const std::vector<const DlDef*>& defs, DlKind kind) {
  const auto def =
      std::find_if(defs.begin(), defs.end(), [kind](const DlDef* d) { return d->kind == kind; });
  return def == defs.end() ? nullptr : *def;
}

}  // namespace

CVelkDbParser::Pointer CVelkDbParser::LoadFromFile(DlBackend backend, const std::string& path) {
  const std::optional<std::string> file = sys::ReadWholeFile(path);
  Pointer parser = file ? LoadFromBuffer(backend, file->data(), file->size()) : nullptr;
  if (parser == nullptr) {
    sys::DebugOutput(sys::Format("Error: unable to parse file \"%s\"\n", path.c_str()));
  }
  return parser;
}

CVelkDbParser::Pointer CVelkDbParser::LoadFromBuffer(DlBackend backend, const void* data,
                                                     std::size_t size) {
  if (data == nullptr || backend != DlBackend::kOpenDB) return nullptr;
  sys::DebugOutput("[VELK][CVelkDbParser] HIHI I am OpenDB\n");
  std::optional<DatalibraryBase> content =
      DataLibraryOpenDB::Load({static_cast<const char*>(data), size});
  return content ? std::make_shared<const CVelkDbParser>(std::move(*content)) : nullptr;
}

CVelkDbParser::Pointer CVelkDbParser::LoadEmbedded(DlBackend backend, const void* data,
                                                   std::size_t size) {
  static std::mutex lock;
  static std::map<const void*, std::weak_ptr<const CVelkDbParser>> embedded;
  const std::lock_guard guard(lock);
  Pointer parser = embedded[data].lock();
  if (parser == nullptr) embedded[data] = parser = LoadFromBuffer(backend, data, size);
  return parser;
}

int CVelkDbParser::CheckFile(DlBackend backend, const std::string& path) {
  return backend == DlBackend::kOpenDB ? DataLibraryOpenDB::CheckFile(path) : -1;
}

CVelkDbParser::CVelkDbParser(DatalibraryBase content) : content_(std::move(content)) {
  for (const DlDef& def : content_.definitions) {
    std::vector<const DlDef*>& namesakes = by_name_[def.name];
    if (FindKind(namesakes, def.kind) == nullptr) namesakes.push_back(&def);
  }
  for (auto& [name, lid] : content_.nvram_lids) AddStructBitFields(&lid);
  content_.struct_bit_fields.clear();
}

void CVelkDbParser::AddStructBitFields(NVram_ID* lid) const {
  const DlDef* type = ResolveTypedef(lid->struct_name);
  const auto fields = content_.struct_bit_fields.find(type == nullptr ? "" : type->name);
  if (fields == content_.struct_bit_fields.end()) return;
  for (const auto& [byte_offset, unit] : fields->second) {
    for (const NVram_bitdata& field : unit) {
      // What lies outside of the record can't be accessed.
      const bool inside =
          byte_offset >= 0 && std::int64_t{byte_offset} + field.StorageBytes() <= type->size;
      if (inside) lid->Offset_Bit_Map[byte_offset].push_back(field);
    }
  }
}

const DlDef* CVelkDbParser::GetDefByName(std::string_view name) const {
  const auto defs = by_name_.find(name);
  return defs == by_name_.end() ? nullptr : defs->second.front();
}

const DlDef* CVelkDbParser::GetResolvedDef(std::string_view name, DlKind kind) const {
  const auto defs = by_name_.find(name);
  if (defs == by_name_.end()) return nullptr;
  if (const DlDef* def = FindKind(defs->second, kind)) return def;
  const DlDef* end = ResolveTypedef(name);
  return end != nullptr && end->kind == kind ? end : nullptr;
}

const DlDef* CVelkDbParser::ResolveTypedef(std::string_view name, bool* pointer) const {
  const DlDef* def = GetDefByName(name);
  for (int typedefs = 0; def != nullptr && def->kind == DlKind::kTypedef; ++typedefs) {
    if (def->type_name.empty()) return def;
    if (typedefs == kMostTypedefs) return nullptr;
    if (pointer != nullptr && (def->type & type_word::kPointerLevels) != 0) *pointer = true;
    const auto targets = by_name_.find(def->type_name);
    if (targets == by_name_.end()) return def;
    // In "typedef struct demo demo" the struct is meant.
    const auto other = std::find_if(targets->second.begin(), targets->second.end(),
                                    [](const DlDef* d) { return d->kind != DlKind::kTypedef; });
    def = other == targets->second.end() ? targets->second.front() : *other;
  }
  return def;
}

const std::string* CVelkDbParser::GetPlatformInformation(const std::string& name) const {
  const auto entry = content_.platform_information.find(name);
  return entry == content_.platform_information.end() ? nullptr : &entry->second;
}

const DlMember* CVelkDbParser::GetMemberDefByPath(std::string_view struct_name,
                                                  std::string_view path, int* offset) const {
  MemberPath parsed;
  if (!parsed.Parse(struct_name, path)) {
    *offset = kPathMalformed;
    return nullptr;
  }
  const ResolvedMemberPath* known = paths_.Find(parsed.key());
  if (known == nullptr) {
    ResolvedMemberPath resolved;
    *offset = ResolveMemberPath(*this, parsed.key(), &resolved);
    if (*offset < 0) return nullptr;
    known = paths_.Add(std::move(resolved));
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
