// Values of the supported targets that each maker of this library sets for its own.
#pragma once

#include <string_view>

namespace burnkit {

// The targets' USB vendor id, four upper-case hexadecimal digits; empty when there are several.
inline constexpr std::string_view USB_VENDOR_ID_TEXT = "";

}  // namespace burnkit
