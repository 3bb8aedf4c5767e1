// Reads the definitions of an XML database.
#pragma once

#include <vector>

#include "Utilities/DataLibraryWrapper/DatalibraryBase.h"

struct _xmlNode;

namespace odb {

// All structs, unions, enums and typedefs below the document's root, in their order there.
std::vector<DlDef> ReadDefinitions(const _xmlNode* root);

}  // namespace odb
