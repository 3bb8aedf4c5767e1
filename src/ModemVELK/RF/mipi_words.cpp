#include "ModemVELK/RF/mipi_words.h"

std::string PackMipiWords(std::span<const MipiRow> table, std::size_t rows, std::size_t words) {
  std::string bytes;
  for (const MipiRow& row : table.first(rows)) {
    bytes.append(reinterpret_cast<const char*>(row), words * sizeof row[0]);
  }
  return bytes;
}

bool UnpackMipiWords(std::string_view bytes, std::size_t rows, std::size_t words,
                     std::span<MipiRow> table) {
  const std::size_t row_size = words * sizeof(std::uint32_t);
  if (rows > table.size() || words > kMipiWordsInRow || rows * row_size > bytes.size())
    return false;
  for (MipiRow& row : table.first(rows)) {
    bytes.remove_prefix(bytes.copy(reinterpret_cast<char*>(row), row_size));
  }
  return true;
}
