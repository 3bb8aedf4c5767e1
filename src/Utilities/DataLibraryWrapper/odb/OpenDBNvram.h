// The NVRAM records that an XML database describes.
#pragma once

#include <string>
#include <unordered_map>

#include "MessageDatabase/NvramRecord.h"

struct _xmlNode;

namespace odb {

// Both take the document's root.

// Without bit fields; of two LIDs with one name the first counts.
NvramRecordTypeMap ReadNvramLids(const _xmlNode* root);
// By the name of the struct that has them.
std::unordered_map<std::string, NVram_ID::BitMap> ReadNvramBitData(const _xmlNode* root);

}  // namespace odb
