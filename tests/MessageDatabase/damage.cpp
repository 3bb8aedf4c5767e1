/*
 * Makes damaged variants of a serialized database and exercises a database that has been opened.
 * ForEachDamage passes each variant to a callback. Walk then goes through both type environments
 * and the lids, asking for members, offsets, names and field values. The answers are dropped, so
 * what counts is that each call returns.
 */
#include "MessageDatabase/damage.h"

#include <array>
#include <vector>

#include "MessageDatabase/Edb/edb.h"

using namespace edb;

namespace {

void Read(DatabaseHandle& database, Declaration& declaration) {
  declaration.DumpLine();
  // The dimensions are taken off a copy, so the stored declaration keeps its own for ResolveType
  // and later queries.
  Declaration copy = declaration;
  copy.DropFirstDimension();
  copy.StripDimensions();
  database.image.Environment(0).ResolveType(declaration);
}

void Walk(DatabaseHandle& database, int environment, StructDef& definition, int kind) {
  // A damaged size can claim up to 2 GiB, so at most 1 MiB is set aside; the writes below are
  // skipped for a larger struct.
  std::vector<char> buffer(std::min(definition.size, 1 << 20));
  auto* iterator = EdbFirstStructMember(&definition);
  // Without an iterator `more` starts at 1 and the body never runs. Otherwise the loop goes on as
  // long as the step returns 0.
  for (int more = iterator == nullptr; more == 0;
       more = EdbNextStructMember(&definition, iterator)) {
    Declaration* member = EdbStructMemberAt(iterator);
    Read(database, *member);
    EdbFindStructDefMember(&definition, member->name.c_str());
    // Each path is tried whether or not the member is an array or a struct, so paths that don't
    // fit its type are asked too.
    for (const char* further : {"", "[0]", "[0].a", ".a"}) {
      const std::string path = member->name + further;
      EdbGetMemberOffset(&database, definition.name.c_str(), path.c_str(), environment, kind);
    }
    std::int64_t value = 0;
    if (definition.size <= static_cast<std::int32_t>(buffer.size())) {
      EdbWriteMemberValue(member, buffer.data(), kEdbInt64, &value, true, &database);
    }
  }
  EdbFreeStructMemberIterator(iterator);
  database.image.Environment(environment).FindUndefinedType(definition);
}

}  // namespace

void ForEachDamage(const std::string& bytes, const std::function<void(const std::string&)>& open) {
  // Some forms are mostly empty. What stands there tells more.
  std::vector<std::size_t> places;
  for (std::size_t i = 0; i < bytes.size(); ++i) {
    if (i < 64 || bytes[i] != 0) places.push_back(i);
  }
  // 1000 places give a step of 6: the first 64 are cut one by one, the other 936 at every sixth.
  const std::size_t step = places.size() / 200 + 1;
  const std::size_t fewer = bytes.size() / 1000000 + 1;  // copies of much take their time
  for (std::size_t i = 0; i < places.size(); i += i < 64 ? 1 : step * fewer) {
    open(bytes.substr(0, places[i]));
  }
  std::string damaged = bytes;
  for (std::size_t i = 0; i < places.size(); i += i < 64 ? 1 : step / 2 + 1) {
    char& byte = damaged[places[i]];
    // 0xFF flips all bits and 0x01 the lowest: 5 becomes 0xFA, then 4.
    for (const int change : {0xFF, 0x01}) {
      byte = static_cast<char>(bytes[places[i]] ^ change);
      open(damaged);
    }
    // Restored from the untouched bytes, so that no variant carries an earlier change.
    byte = bytes[places[i]];
  }
}

void Walk(DatabaseHandle& database) {
  for (const int environment : {0, 1}) {
    TypeEnvironment& types = database.image.Environment(environment);
    for (auto& [name, definition] : types.structs) {
      if (types.FindStruct(name) != nullptr) Walk(database, environment, definition, kStructKind);
    }
    for (auto& [name, definition] : types.unions) {
      if (types.FindUnion(name) != nullptr) Walk(database, environment, definition, kUnionKind);
    }
    for (auto& [name, declaration] : types.typedefs) Read(database, declaration);
    for (auto& [id, declaration] : types.messages) Read(database, declaration);
    for (auto& [name, definition] : types.enums.definitions) {
      for (const EnumItem& item : definition.items) definition.NameOf(item.value);
      definition.NameOf(-1);
    }
  }
  for (auto& [name, lid] : database.image.lids) {
    for (const auto& [offset, fields] : lid.Offset_Bit_Map) {
      for (const NVram_bitdata& field : fields) {
        const std::array<std::uint8_t, 4> unit{};
        field.GetBitFieldValue(unit.data());
      }
    }
  }
}
