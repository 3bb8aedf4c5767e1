// The type word: what every definition of a message database says about its C type.
#pragma once

#include <cstdint>

namespace type_word {

inline constexpr std::uint32_t kPointerLevels = 0xF;    // how many "*"
inline constexpr std::uint32_t kDimensionCount = 0xF0;  // how many array dimensions,
inline constexpr int kDimensionShift = 4;               // from this bit on
inline constexpr std::uint32_t kFunctionPointer = 1u << 15;
inline constexpr std::uint32_t kVoid = 1u << 16;
inline constexpr std::uint32_t kChar = 1u << 17;
inline constexpr std::uint32_t kShort = 1u << 18;
inline constexpr std::uint32_t kInt = 1u << 19;
inline constexpr std::uint32_t kLong = 1u << 20;
inline constexpr std::uint32_t kLongLong = 1u << 21;
inline constexpr std::uint32_t kFloat = 1u << 22;
inline constexpr std::uint32_t kDouble = 1u << 23;
inline constexpr std::uint32_t kLongDouble = 1u << 24;
inline constexpr std::uint32_t kEnum = 1u << 25;
inline constexpr std::uint32_t kStruct = 1u << 26;
inline constexpr std::uint32_t kUnion = 1u << 27;
inline constexpr std::uint32_t kTypedef = 1u << 28;
inline constexpr std::uint32_t kUnsigned = 1u << 31;

// From kChar to kTypedef. A sound word has exactly one of them, or one of the bits below.
inline constexpr std::uint32_t kKinds = 0x1FFE0000;
inline constexpr std::uint32_t kBasicTypes = 0x01FE0000;  // from kChar to kLongDouble

}  // namespace type_word
