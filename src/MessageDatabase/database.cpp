/*
 * Turns stored bytes into handles ready for queries, and handles back into bytes. A decoder fills
 * the image first, then FinishLoading sets unfit members aside, builds the indexes and marks types
 * and traces with their origin. The marks come last because a copied definition starts as
 * kDatabase again. The handle's form, set when it is made, later decides how it is saved.
 */
#include "MessageDatabase/database.h"

#include <algorithm>

#include "MessageDatabase/chunk_container.h"
#include "MessageDatabase/plain_container.h"

namespace edb {
namespace {

bool LiesInside(const Declaration& member, const StructDef& container) {
  const bool has_sound_dimensions =
      std::all_of(member.dimensions.begin(), member.dimensions.end(),
                  [](std::int32_t dimension) { return dimension >= 0; });
  // The sum is taken in 64 bits, since a stored offset near the 32-bit limit would overflow.
  // Offset 8 with size 4 fits a struct of 12 bytes but not one of 10.
  return has_sound_dimensions && member.offset >= 0 && member.size >= 0 &&
         std::int64_t{member.offset} + member.size <= container.size;
}

void FinishStruct(StructDef& definition, Definition::Origin origin) {
  std::size_t place = 0;
  std::erase_if(definition.members, [&](const Declaration& member) {
    // A struct of size -1 has no bounds to test against and keeps all its members.
    const bool is_outside = definition.size >= 0 && !LiesInside(member, definition);
    if (is_outside) definition.outside.emplace_back(place, member);
    // Counts kept and removed members alike, so that the place is the one in the stored list: if
    // the second of three lies outside, it is noted with 1.
    ++place;
    return is_outside;
  });
  // Must follow the removal, which shifts the positions that the index holds.
  definition.IndexMembers();
  definition.origin = origin;
  for (Declaration& member : definition.members) member.origin = origin;
}

void FinishEnvironment(TypeEnvironment& environment, Definition::Origin origin) {
  for (auto& [name, definition] : environment.structs) FinishStruct(definition, origin);
  for (auto& [name, definition] : environment.unions) FinishStruct(definition, origin);
  for (auto& [name, declaration] : environment.typedefs) declaration.origin = origin;
  for (auto& [id, declaration] : environment.messages) declaration.origin = origin;
  for (auto& [name, definition] : environment.enums.definitions) {
    definition.origin = origin;
    definition.declaration.origin = origin;
  }
  // Only fills the gap when the decoder left no enumerators.
  if (environment.enums.enumerators.empty()) environment.enums.RebuildEnumerators();
}

}  // namespace

void FinishLoading(DatabaseHandle& database) {
  const auto origin = database.form == DatabaseForm::kChunked ? Definition::Origin::kRawTable
                                                              : Definition::Origin::kDatabase;
  for (const int index : {0, 1}) FinishEnvironment(database.image.Environment(index), origin);
  for (auto& [id, trace] : database.image.traces) trace.origin = origin;
  const TypeEnvironment& main = database.image.Environment(0);
  // Each of the three may be null, when the main environment lacks that enum.
  for (const EnumDef* numbers : {main.ModuleTypeEnum(), main.MsgTypeEnum(), main.SapTypeEnum()}) {
    if (numbers != nullptr) const_cast<EnumDef*>(numbers)->BuildReverseTable();  // of our database
  }
}

std::unique_ptr<DatabaseHandle> CTDBImp::CreateDatabase() const {
  return std::make_unique<DatabaseHandle>();
}

std::unique_ptr<DatabaseHandle> CTDBImp::ReadDatabase(std::string_view bytes) const {
  auto image = ReadPlainImage(bytes);
  if (!image) return nullptr;
  // Not CreateDatabase(), which is virtual: on an LDDBImp it would make a chunked handle, and a
  // plain file would be saved in the other form.
  auto database = std::make_unique<DatabaseHandle>();
  database->image = std::move(*image);
  FinishLoading(*database);
  return database;
}

std::unique_ptr<DatabaseHandle> LDDBImp::CreateDatabase() const {
  auto database = std::make_unique<DatabaseHandle>();
  database->form = DatabaseForm::kChunked;
  database->image.version = {7, 1};
  // WriteChunkedDatabase refuses a chunked handle without an extension, so a new one starts with
  // an empty record.
  database->extension.emplace();
  return database;
}

std::unique_ptr<DatabaseHandle> LDDBImp::ReadDatabase(std::string_view bytes) const {
  // The qualified call bypasses virtual dispatch and so can't come back here.
  if (!IsChunkedDatabase(bytes)) return CTDBImp::ReadDatabase(bytes);
  auto database = ReadChunkedDatabase(bytes);
  if (database != nullptr) FinishLoading(*database);
  return database;
}

std::optional<std::string> WriteDatabase(const DatabaseHandle& database) {
  return database.form == DatabaseForm::kChunked ? WriteChunkedDatabase(database)
                                                 : WritePlainImage(database.image);
}

}  // namespace edb
