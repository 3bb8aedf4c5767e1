// Reads the NVRAM records that an XML database describes.
#pragma once

#include "MessageDatabase/NvramRecord.h"
#include "MessageDatabase/TypeEnvironment.h"

struct _xmlNode;

namespace odb {

// Takes the document's root. Each LID gets the bit fields of the struct that lays out its records.
// Of two LIDs that share a name, the first counts.
NvramRecordTypeMap ReadNvramLids(const _xmlNode* root, const edb::TypeEnvironment& types);

}  // namespace odb
