#pragma once

#include <cstddef>
#include <string>
#include <string_view>

// Unpacks a gzip text, such as a compressed XML database. 0, or with the output as it was: -1 no
// decompressor, -2 damaged, cut or larger than `most`, -3 no memory.
int DbTextInflate(std::string_view compressed, std::string* text,
                  std::size_t most = std::size_t{256} << 20);
