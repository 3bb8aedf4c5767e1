// The logical ids of a tree, their records, and the nodes of those.
#include "ModemVELK/NVRAM/Tree/tree.h"

#include <new>
#include <utility>

#include "ModemVELK/NVRAM/Tree/node.h"
#include "ModemVELK/NVRAM/Tree/value_text.h"
#include "velk/nvram_tree.h"

namespace {

NvramTreeLid* NewRecords(const NvramTree& tree, std::string_view struct_name,
                         const NVram_ID::BitMap* bit_fields, int count) {
  const edb::StructDef* const record = tree.database->types().FindStruct(struct_name);
  return OrElse<NvramTreeLid*>(nullptr, [&] {
    return new NvramTreeLid{tree.database, std::string(struct_name), bit_fields,
                            record != nullptr ? record->size : 0, count};
  });
}

bool IsComposite(NvramTreeKind kind) {
  return kind == NvramTreeKind::kStruct || kind == NvramTreeKind::kArray;
}

}  // namespace

NvramTree* NvramTree_New(uintptr_t database) {
  CVelkDbParser::Pointer found = CVelkDbParser::FindByNumber(database);
  return found != nullptr ? new (std::nothrow) NvramTree{std::move(found)} : nullptr;
}

void NvramTree_Delete(NvramTree** tree) {
  if (tree != nullptr) delete std::exchange(*tree, nullptr);
}

bool NvramTree_Start2GetAllLIDs(NvramTree* tree) {
  if (tree == nullptr || tree->database->GetNvramLidTable().empty()) return false;
  tree->next_lid = tree->database->GetNvramLidTable().begin();
  return true;
}

const char* NvramTree_GetNextLID(NvramTree* tree, unsigned* lid_number) {
  if (tree == nullptr || !tree->next_lid) return nullptr;
  if (*tree->next_lid == tree->database->GetNvramLidTable().end()) return nullptr;
  const auto& [name, lid] = *(*tree->next_lid)++;
  if (lid_number != nullptr) *lid_number = lid.lid_enum;
  return name.c_str();
}

NvramTreeLid* NvramTree_NewLID(NvramTree* tree, const char* lid_name) {
  if (tree == nullptr) return nullptr;
  const NvramRecordTypeMap& lids = tree->database->GetNvramLidTable();
  const auto entry = lids.find(NameOrEmpty(lid_name));
  if (entry == lids.end()) return nullptr;
  const NVram_ID& lid = entry->second;
  if (lid.is_struct) return NewRecords(*tree, lid.struct_name, &lid.Offset_Bit_Map, lid.total);
  return new (std::nothrow) NvramTreeLid{tree->database, "", nullptr, lid.total};
}

NvramTreeLid* NvramTree_NewGprfStruct(NvramTree* tree, const char* struct_name) {
  if (tree == nullptr || struct_name == nullptr) return nullptr;
  return NewRecords(*tree, struct_name, nullptr, 1);
}

void NvramTree_DeleteLID(NvramTreeLid** records) {
  if (records != nullptr) delete std::exchange(*records, nullptr);
}

int NvramTree_GetRecSize(const NvramTreeLid* records) { return records ? records->size : 0; }

int NvramTree_GetRecCount(const NvramTreeLid* records) { return records ? records->count : 0; }

NvramTreeNode* NvramTree_GetRecStruct(NvramTreeLid* records, int index) {
  if (index < 0 || index >= NvramTree_GetRecCount(records) || records->struct_name.empty()) {
    return nullptr;
  }
  return OrElse<NvramTreeNode*>(nullptr, [&] {
    NvramTreeNode::Pointer& root = records->roots[index];
    if (root == nullptr) {
      edb::Declaration record;
      record.word = type_word::kStruct;
      record.type_name = records->struct_name;
      record.size = records->size;
      root = NvramTreeNode::ExpandMember(*records, nullptr, record, 0, records->struct_name);
    }
    return root.get();
  });
}

unsigned NvramTree_GetChildCount(NvramTreeNode* node) {
  if (node == nullptr) return 0;
  return OrElse(0u, [&] { return static_cast<unsigned>(node->children().size()); });
}

NvramTreeNode* NvramTree_GetChild(NvramTreeNode* node, unsigned index) {
  return index < NvramTree_GetChildCount(node) ? node->children()[index].get() : nullptr;
}

const char* NvramTree_GetName(const NvramTreeNode* node) {
  return node != nullptr ? node->info().name.c_str() : "";
}

const char* NvramTree_GetType(const NvramTree* /*tree*/, const NvramTreeNode* node) {
  return node != nullptr ? TypeText(node->info().kind) : "ERROR";
}

const char* NvramTree_GetDescription(const NvramTree* /*tree*/, const NvramTreeNode* node) {
  return node != nullptr ? node->info().description.c_str() : "";
}

int NvramTree_GetOffset(const NvramTreeNode* node) { return node ? node->info().offset : 0; }

int NvramTree_GetSize(const NvramTree* /*tree*/, const NvramTreeNode* node) {
  if (node == nullptr) return 0;
  return node->info().bits != nullptr ? node->info().bits->bit_count : node->info().member.size;
}

char NvramTree_GetEditorType(const NvramTree* /*tree*/, const NvramTreeNode* node) {
  if (node == nullptr || IsComposite(node->info().kind)) return 0;
  return node->info().choices.empty() ? 'E' : 'C';
}

unsigned NvramTree_GetComboBoxStringCount(const NvramTreeNode* node) {
  return node != nullptr ? static_cast<unsigned>(node->info().choices.size()) : 0;
}

const char* NvramTree_GetComboBoxString(const NvramTreeNode* node, unsigned index) {
  return index < NvramTree_GetComboBoxStringCount(node) ? node->info().choices[index].c_str() : "";
}

char NvramTree_GetMode(const NvramTreeNode* node) { return node != nullptr ? node->mode : 0; }

void NvramTree_SetMode(NvramTreeNode* node, char mode) {
  if (node != nullptr) node->mode = mode == 'H' || mode == 'D' || mode == 'C' ? mode : 'N';
}

bool NvramTree_GetDirty(const NvramTreeNode* node) { return node != nullptr && node->is_dirty; }

void NvramTree_SetDirty(NvramTreeNode* node, bool dirty) {
  if (node != nullptr) node->is_dirty = dirty;
}

const char* NvramTree_GetValue(const NvramTree* /*tree*/, NvramTreeNode* node,
                               const unsigned char* record) {
  if (node == nullptr) return "";
  const NvramTreeKind kind = node->info().kind;
  if (IsComposite(kind) || kind == NvramTreeKind::kUnion) return node->text.c_str();
  return OrElse<const char*>("", [&] {
    if (record == nullptr) {
      node->text.clear();
    } else if (auto text = FormatValue(node->info(), node->mode, record)) {
      node->text = std::move(*text);
    }
    return node->text.c_str();
  });
}

bool NvramTree_SetValue(unsigned char* record, bool* is_bit_field, const NvramTree* /*tree*/,
                        NvramTreeNode* node, const char* value) {
  if (is_bit_field != nullptr) *is_bit_field = node != nullptr && node->info().bits != nullptr;
  if (value == nullptr || NvramTree_GetEditorType(nullptr, node) == 0) return false;
  return OrElse(false, [&] {
    if (node->info().kind != NvramTreeKind::kUnion) {
      return record != nullptr && StoreValue(node->info(), value, record);
    }
    node->SelectUnionMember(value);
    return true;
  });
}
