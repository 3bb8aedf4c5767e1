// NVRAM records as trees, for editors that show and change them without knowing their layouts.
//
// The tool reads and writes the bytes of a record itself; a tree only says what lies where in them.
// It needs no handle and no target. One thread at a time uses a tree and what it has made. A null
// argument or an index out of range gives null, "", 0 or false.
#ifndef VELK_NVRAM_TREE_H
#define VELK_NVRAM_TREE_H

#include "velk/types.h"

typedef struct NvramTree NvramTree;          // a database
typedef struct NvramTreeLid NvramTreeLid;    // the records of a logical id (LID)
typedef struct NvramTreeNode NvramTreeNode;  // lives as long as its NvramTreeLid

// `database` is the number from VELK_NVRAM_Init or SP_VELK_NVRAM_Init; null when that database is
// gone. The tree keeps it, whatever is loaded afterwards.
VELK_API NvramTree* NvramTree_New(uintptr_t database);
// Sets the pointer to null.
VELK_API void NvramTree_Delete(NvramTree** tree);

// Walks the LIDs, sorted by the bytes of their names; false when there are none.
VELK_API bool NvramTree_Start2GetAllLIDs(NvramTree* tree);
// Null after the last one. `lid_number`, if given, learns the number by which the target knows it.
VELK_API const char* NvramTree_GetNextLID(NvramTree* tree, unsigned* lid_number);

// --- Records

VELK_API NvramTreeLid* NvramTree_NewLID(NvramTree* tree, const char* lid_name);
// One record of any struct, without bit fields.
VELK_API NvramTreeLid* NvramTree_NewGprfStruct(NvramTree* tree, const char* struct_name);
// Sets the pointer to null.
VELK_API void NvramTree_DeleteLID(NvramTreeLid** records);
// The bytes of one record.
VELK_API int NvramTree_GetRecSize(const NvramTreeLid* records);
VELK_API int NvramTree_GetRecCount(const NvramTreeLid* records);
// The root of a record, counted from 0. Null for plain bytes, and for a struct that the database
// lacks. Each record has nodes of its own.
VELK_API NvramTreeNode* NvramTree_GetRecStruct(NvramTreeLid* records, int index);

// --- Nodes. A member whose type the database lacks has none.

// The members of a struct, the elements of an array, the member that a union shows, the bit fields
// of a number.
VELK_API unsigned NvramTree_GetChildCount(NvramTreeNode* node);
VELK_API NvramTreeNode* NvramTree_GetChild(NvramTreeNode* node, unsigned index);
// "level", "level[2]", or "gain:3" for a bit field of that width. A field's path, as
// velk/nvram_database.h takes it, is the names from below the root down to it, with dots between
// them. An array's own name is left out, since its elements begin with it.
VELK_API const char* NvramTree_GetName(const NvramTreeNode* node);
// A C type such as "unsigned short", or "bit field", "struct", "union", "enum", "array", "pointer";
// "ERROR" without a node.
VELK_API const char* NvramTree_GetType(const NvramTree* tree, const NvramTreeNode* node);
VELK_API const char* NvramTree_GetDescription(const NvramTree* tree, const NvramTreeNode* node);
// In bytes from the start of the record.
VELK_API int NvramTree_GetOffset(const NvramTreeNode* node);
// In bytes; of a bit field in bits.
VELK_API int NvramTree_GetSize(const NvramTree* tree, const NvramTreeNode* node);

// 'C' for a choice among the node's strings, 'E' for a text to edit, 0 for structs and arrays.
VELK_API char NvramTree_GetEditorType(const NvramTree* tree, const NvramTreeNode* node);
// Enumerators, the members of a union, or what the values of a bit field mean.
VELK_API unsigned NvramTree_GetComboBoxStringCount(const NvramTreeNode* node);
VELK_API const char* NvramTree_GetComboBoxString(const NvramTreeNode* node, unsigned index);
// How a number is shown: 'D' decimal, 'H' hexadecimal, 'C' as a character, 'N' by its name. Any
// other letter means 'N', in which a number without names keeps its last text.
VELK_API char NvramTree_GetMode(const NvramTreeNode* node);
VELK_API void NvramTree_SetMode(NvramTreeNode* node, char mode);
// A mark for the tool's own use.
VELK_API bool NvramTree_GetDirty(const NvramTreeNode* node);
VELK_API void NvramTree_SetDirty(NvramTreeNode* node, bool dirty);

// --- Values. `record` holds NvramTree_GetRecSize bytes. No text tells of padding, nor of a union's
// other members: whoever keeps texts sets them in the record's present bytes, not in zeros.

// "-1", "0x00ff" or "'A'"; a floating-point number as its bits. An enum gives "3:ON" or
// "9:Invalid Enum", a bit field with named values "ON" or "2:Invalid Bit Value", a union
// "member (union: size 8)". The text lasts until the node's next one.
VELK_API const char* NvramTree_GetValue(const NvramTree* tree, NvramTreeNode* node,
                                        const unsigned char* record);
// Takes the same texts, and for an enum also a name alone. A number is cut to the member's width;
// one that doesn't fit into a bit field is refused. False leaves the record as it was.
// A union shows that member from then on, and it is always true. A bit field that has the name
// already stays as it is, as several values may share one. `is_bit_field` may be null.
VELK_API bool NvramTree_SetValue(unsigned char* record, bool* is_bit_field, const NvramTree* tree,
                                 NvramTreeNode* node, const char* value);

// --- The commands that a database describes. The names last as long as the tree.

// The enumerators of an enum that are categories: for "X", in small letters, there is an enum
// "x_cmd_enum_type" and a struct "x_struct" of at most 64,000 bytes. If that name holds "req_id",
// there is one with "cnf_id" too.
VELK_API int NvramTree_GetCmdCatCount(const NvramTree* tree, const char* enum_name);
VELK_API const char* NvramTree_GetCmdCat(const NvramTree* tree, const char* enum_name, int index);
// Those that are commands: there are structs "x_req_param_struct" and "x_cnf_param_struct".
VELK_API int NvramTree_GetCmdTypeCount(const NvramTree* tree, const char* enum_name);
VELK_API const char* NvramTree_GetCmdType(const NvramTree* tree, const char* enum_name, int index);
// -1 when there is none.
VELK_API int NvramTree_GetEnumValue(const NvramTree* tree, const char* enum_name,
                                    const char* enumerator);
// In bytes; 0 when there is none.
VELK_API int NvramTree_GetStructSize(const NvramTree* tree, const char* struct_name);
VELK_API int NvramTree_GetTypeDefOffset(const NvramTree* tree, const char* struct_name,
                                        const char* member);
VELK_API int NvramTree_GetTypeDefSize(const NvramTree* tree, const char* struct_name,
                                      const char* member);

#endif
