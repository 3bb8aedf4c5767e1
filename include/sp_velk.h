// The test API of a smartphone's application processor.
//
// A tool initialises the library, connects a handle to a phone in test mode, sends it requests and
// disconnects. Functions whose names end in _r take a handle; those without use the default handle.
// The handles are those of velk.h: one that is connected here also reaches the phone's modem, by a
// connect with VELK_MODEM_CH_TUNNEL on the same port.
//
// A command with `ms_timeout` waits at least 300 ms, unless its header says otherwise. It gives
// VELK_FAILED when the phone refuses, and leaves the caller's records as they were then. A pointer
// may be null only where a header says so.
#ifndef SP_VELK_H
#define SP_VELK_H

#include "sp_velk/backup.h"
#include "sp_velk/bluetooth.h"
#include "sp_velk/connect.h"
#include "sp_velk/device.h"
#include "sp_velk/files.h"
#include "sp_velk/flash.h"
#include "sp_velk/fm.h"
#include "sp_velk/gps.h"
#include "sp_velk/keys.h"
#include "sp_velk/log.h"
#include "sp_velk/modem.h"
#include "sp_velk/nfc.h"
#include "sp_velk/nvram.h"
#include "sp_velk/nvram_change.h"
#include "sp_velk/nvram_database.h"
#include "sp_velk/nvram_records.h"
#include "sp_velk/ports.h"
#include "sp_velk/power.h"
#include "sp_velk/self_test.h"
#include "sp_velk/sensors.h"
#include "sp_velk/session.h"
#include "sp_velk/sim.h"
#include "sp_velk/storage.h"
#include "sp_velk/system.h"
#include "sp_velk/target_log.h"
#include "sp_velk/utility.h"
#include "sp_velk/version.h"
#include "sp_velk/wifi.h"
#include "sp_velk/wifi_chip.h"
#include "sp_velk/wifi_library.h"

#endif
