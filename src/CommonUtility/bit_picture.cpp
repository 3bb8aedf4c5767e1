#include "CommonUtility/bit_picture.h"

std::string BitPicture(std::uint32_t value, int bits, unsigned low, unsigned high) {
  const bool shows_all = high > 31 || low > high;
  std::string text;
  for (unsigned bit = bits; bit-- > 0;) {
    const bool is_shown = shows_all || (bit >= low && bit <= high);
    text += !is_shown ? '-' : (value >> bit & 1) != 0 ? '1' : '0';
    if (bit % 8 == 0 && bit != 0) text += '|';
  }
  return text;
}
