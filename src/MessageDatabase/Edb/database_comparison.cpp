#include "MessageDatabase/Edb/database_comparison.h"

#include "System/system.h"
#include "System/text.h"

namespace edb {
namespace {

bool Report(const std::string& difference) {
  sys::DebugOutput(difference);
  return false;
}

bool HaveSameIds(const TypeEnvironment& a, const TypeEnvironment& b) {
  if (a.messages.size() != b.messages.size()) {
    return Report("The size of Msg IDs didn't match!\n");
  }
  const auto [first, second] =
      std::mismatch(a.messages.begin(), a.messages.end(), b.messages.begin(),
                    [](const auto& x, const auto& y) { return x.first == y.first; });
  if (first == a.messages.end()) return true;
  return Report(sys::Format("Msgid: %d vs %d didn't match\n", static_cast<int>(first->first),
                            static_cast<int>(second->first)));
}

}  // namespace

bool MessagesEqual(const TypeEnvironment& a, const TypeEnvironment& b) {
  return HaveSameIds(a, b) || Report("The msg Database didn't match.\n");
}

bool IdTablesEqual(const IdTables& a, const IdTables& b) {
  if (a.modules != b.modules) return Report("The Module id didn't match.\n");
  if (a.saps != b.saps) return Report("The Sap id didn't match.\n");
  return true;
}

bool IsSameDefinition(const Declaration& a, const Declaration& b) { return a.IsSameType(b); }
bool IsSameDefinition(const StructDef& a, const StructDef& b) {
  return std::equal(a.members.begin(), a.members.end(), b.members.begin(), b.members.end(),
                    [](const Declaration& x, const Declaration& y) { return x.IsSameType(y); });
}
bool IsSameDefinition(const EnumDef& a, const EnumDef& b) { return a.items == b.items; }
bool IsSameDefinition(const DeclEntry& a, const DeclEntry& b) {
  return a.value1 == b.value1 && a.value2 == b.value2 && a.flag == b.flag;
}

}  // namespace edb
