// The code words of a MIPI bus. Callers keep them in rows of 16, one for each power level; only
// those in use travel, without gaps.
#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

inline constexpr std::size_t kMipiWordsInRow = 16;
using MipiRow = std::uint32_t[kMipiWordsInRow];

// The first words of the first rows. Both counts lie within the table.
std::string PackMipiWords(std::span<const MipiRow> table, std::size_t rows, std::size_t words);

// False, with nothing written, when the counts pass the table or the bytes.
bool UnpackMipiWords(std::string_view bytes, std::size_t rows, std::size_t words,
                     std::span<MipiRow> table);
