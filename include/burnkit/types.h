// What the headers of the flash-download API share: the objects that callers hold, ports and the
// stop word.
#ifndef BURNKIT_TYPES_H
#define BURNKIT_TYPES_H

#include <stdint.h>

#include "velk/stop_word.h"

#ifndef VELK_API
#ifdef __cplusplus
#define VELK_API extern "C" __attribute__((visibility("default")))
#else
#define VELK_API extern __attribute__((visibility("default")))
#endif
#endif

// Objects that a caller creates and destroys through the functions of their family, and knows by
// address alone.
#ifdef __cplusplus
namespace burnkit {
struct DL_HANDLE;
struct DL_HANDLE_LIST;
struct DA_HANDLE;
struct RB_HANDLE;
struct AUTH_HANDLE;
struct SCERT_HANDLE;
struct IMGDEC_HANDLE;
struct BURNKIT_API_HANDLE;
class BRom_Base;
}  // namespace burnkit
using burnkit::AUTH_HANDLE;
using burnkit::BRom_Base;
using burnkit::BURNKIT_API_HANDLE;
using burnkit::DA_HANDLE;
using burnkit::DL_HANDLE;
using burnkit::DL_HANDLE_LIST;
using burnkit::IMGDEC_HANDLE;
using burnkit::RB_HANDLE;
using burnkit::SCERT_HANDLE;
#else
typedef struct DL_HANDLE DL_HANDLE;            // a layout and its images
typedef struct DL_HANDLE_LIST DL_HANDLE_LIST;  // several of them, for targets of several chips
typedef struct DA_HANDLE DA_HANDLE;            // a download-agent file
typedef struct RB_HANDLE RB_HANDLE;            // what to read back
typedef struct AUTH_HANDLE AUTH_HANDLE;        // an authentication file
typedef struct SCERT_HANDLE SCERT_HANDLE;      // a security certificate
typedef struct IMGDEC_HANDLE IMGDEC_HANDLE;    // the key of encrypted images
typedef struct BURNKIT_API_HANDLE BURNKIT_API_HANDLE;  // a connection
typedef struct BRom_Base BRom_Base;                    // a target in its boot ROM
#endif

// An open port, as the registered COM functions know it (ports.h).
typedef uintptr_t BURNKIT_HCOM;
#define BURNKIT_INVALID_HCOM ((BURNKIT_HCOM)-1)

#endif
