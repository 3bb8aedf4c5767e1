#pragma once

#include <string>
#include <string_view>

// Unpacks a gzip text, such as an XML database that was compressed. 0, or with the output as it
// was: -1 no decompressor, -2 damaged, cut or larger than any database, -3 no memory.
int DbTextInflate(std::string_view compressed, std::string* text);
