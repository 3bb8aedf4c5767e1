// Writing the images of a layout to a connected target: a table of stages.
#pragma once

#include "BurnkitLib/api/burnkit_api_handle.h"
#include "BurnkitLib/images/dl_handle.h"
#include "burnkit/download.h"

namespace burnkit {

// The caller holds the connection's mutex and the layout's read lock. The layout is ready.
STATUS_E RunDownload(BURNKIT_API_HANDLE& ft, const DL_HANDLE& dl, const Burnkit_Download_Arg& arg);
// Only its super partitions. Without any that is enabled, the layout need not be ready.
STATUS_E RunPostDownload(BURNKIT_API_HANDLE& ft, const DL_HANDLE& dl,
                         const Burnkit_Download_Arg& arg);

}  // namespace burnkit
