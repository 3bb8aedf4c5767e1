// The flash-download API: one connection reaches a chip's boot ROM, starts a download agent there,
// and then writes, reads back or formats the partitions that a layout file describes.
//
//   DL_Create, DL_LoadScatter, DL_Rom_Load    which partitions there are, and what goes into them
//   DA_Create, DA_Load                        the agent
//   Burnkit_Connect_ByName                    boots the target with it
//   Burnkit_Download, _Readback, _Format      the work
//   Burnkit_Disconnect
#ifndef BURNKIT_H
#define BURNKIT_H

#include "burnkit/boot_mode.h"
#include "burnkit/brom.h"
#include "burnkit/connection.h"
#include "burnkit/debug.h"
#include "burnkit/download.h"
#include "burnkit/dram.h"
#include "burnkit/efuse.h"
#include "burnkit/enums.h"
#include "burnkit/files.h"
#include "burnkit/flash_access.h"
#include "burnkit/handles.h"
#include "burnkit/link.h"
#include "burnkit/memory_test.h"
#include "burnkit/partitions.h"
#include "burnkit/ports.h"
#include "burnkit/queries.h"
#include "burnkit/report.h"
#include "burnkit/retired.h"
#include "burnkit/rsc.h"
#include "burnkit/security.h"
#include "burnkit/status.h"
#include "burnkit/types.h"

#endif  // BURNKIT_H
