// The results of the flash-download API.
#ifndef BURNKIT_STATUS_H
#define BURNKIT_STATUS_H

#include "burnkit/types.h"

// S_DONE (0) is success. The target may report values that have no name. A number from 1 to 999 is
// the step at which a command's exchange with the target has failed.
typedef int32_t STATUS_E;

#define BURNKIT_STATUS(name, value) name = (int32_t)value,
enum {
#include "burnkit/status_codes.def"
};
#undef BURNKIT_STATUS

// "S_DONE", "STATUS_ERR"; "??" for a value without a name. Never null; the text is constant.
VELK_API const char* StatusToString(STATUS_E status);

#endif
