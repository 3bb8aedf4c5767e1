// Long calls take the address of an int of the caller's. Another thread, or a signal handler, stops
// them by storing this value there. Most set the int to 0 as they begin: a tool whose user may stop
// it just then remembers that itself, and stores the value again.
#ifndef VELK_STOP_WORD_H
#define VELK_STOP_WORD_H

enum { BOOT_STOP = 9876, SCAN_STOP = BOOT_STOP };

#endif
