#include <algorithm>
#include <sstream>
#include <stdexcept>

#include "headers.h"

namespace record_reader {

std::string CodeNames(const Headers& headers) {
  std::ostringstream out;
  out << "// Written by record_reader: the names of the enumerators, sorted by their values.\n";
  for (Enum codes : headers.enums) {
    std::ranges::sort(codes.values, {}, &Enumerator::value);
    const auto twice = std::ranges::adjacent_find(codes.values, {}, &Enumerator::value);
    if (twice != codes.values.end()) {
      throw std::runtime_error("error: " + twice[0].name + " and " + twice[1].name +
                               " are the same code");
    }
    out << "\nconstexpr CodeName k" << codes.name << "Names[] = {\n";
    for (const Enumerator& code : codes.values) {
      out << "    {" << code.value << ", \"" << code.traced_as.value_or(code.name) << "\"},\n";
    }
    out << "};\n";
  }
  return out.str();
}

}  // namespace record_reader
