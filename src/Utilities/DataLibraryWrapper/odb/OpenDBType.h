// Reads the definitions of an XML database.
#pragma once

#include "MessageDatabase/TypeEnvironment.h"

struct _xmlNode;

namespace odb {

// Takes the document's root. Of two definitions of a kind that share a name, the first counts.
//
// Platform information becomes what it is in the other forms of a database: a typedef whose text is
// the declaration's name or, for names that begin with "@", the name of value 0 in an enum.
void ReadTypes(const _xmlNode* root, edb::TypeEnvironment* types);

}  // namespace odb
