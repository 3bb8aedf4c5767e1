// Properties of the layer-1 traces that stored images keep as pseudo-enums, "@L1TrcMsgComment" and
// its siblings: one item for each group, whose name is a packed string of bytes.
#pragma once

#include "MessageDatabase/trace_catalogue.h"
#include "MessageDatabase/type_environment.h"

namespace edb {

// Replaces the pseudo-enums. False when a text is too long to be packed.
bool PackL1TraceProperties(const Catalog& catalog, NameTable<EnumDef>* enums);

// Takes the pseudo-enums out of the table. False when they don't fit the groups.
bool UnpackL1TraceProperties(Catalog* catalog, NameTable<EnumDef>* enums);

}  // namespace edb
