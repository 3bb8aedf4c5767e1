// The value of a node as text, and back. `record` holds the bytes of the node's record.
#pragma once

#include <optional>
#include <string>

#include "ModemVELK/NVRAM/Tree/node.h"

// Nothing when the mode has no text for such a node.
std::optional<std::string> FormatValue(const NvramTreeNodeInfo& node, char mode,
                                       const unsigned char* record);
// False, with the record as it was, when the text is no value of the node.
bool StoreValue(const NvramTreeNodeInfo& node, const std::string& text, unsigned char* record);
