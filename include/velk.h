// The modem test API.
//
// A tool initialises the library, connects a handle to a target, sends it requests and disconnects.
// Functions whose names end in _r take a handle; those without use the default handle.
//
// A pointer may be null only where a header says so.
#ifndef VELK_H
#define VELK_H

#include "velk/backup.h"
#include "velk/baseband.h"
#include "velk/c2k.h"
#include "velk/c2k_multimode.h"
#include "velk/connect.h"
#include "velk/customer.h"
#include "velk/fat.h"
#include "velk/fat_types.h"
#include "velk/fat_wide.h"
#include "velk/files.h"
#include "velk/log.h"
#include "velk/misc.h"
#include "velk/modem_link.h"
#include "velk/nvram.h"
#include "velk/nvram_change.h"
#include "velk/nvram_database.h"
#include "velk/nvram_records.h"
#include "velk/nvram_tree.h"
#include "velk/nvram_types.h"
#include "velk/rf_3g.h"
#include "velk/rf_c2k.h"
#include "velk/rf_en.h"
#include "velk/rf_gsm.h"
#include "velk/rf_lte.h"
#include "velk/rf_mmrf.h"
#include "velk/rf_nr.h"
#include "velk/rf_tdscdma.h"
#include "velk/rf_types.h"
#include "velk/self_test.h"
#include "velk/session.h"
#include "velk/types.h"
#include "velk/upload.h"
#include "velk/utility.h"

#endif
