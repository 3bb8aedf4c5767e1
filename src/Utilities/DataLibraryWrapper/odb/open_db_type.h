// Reads the definitions of an XML database.
#pragma once

#include <string_view>

#include "MessageDatabase/type_environment.h"

struct _xmlNode;

namespace odb {

// Adds what an element of a section defines, if it defines a type. Of two definitions of a kind
// that share a name, the first counts.
//
// Platform information becomes what it is in the other forms of a database: a typedef whose text is
// the declaration's name or, for names that begin with "@", the name of value 0 in an enum.
void ReadType(std::string_view section, const _xmlNode* element, edb::TypeEnvironment* types);

// Tells, once all definitions are there, what the names of types refer to.
void SettleTypes(edb::TypeEnvironment* types);

}  // namespace odb
