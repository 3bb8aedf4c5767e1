// A function without a handle calls its twin, whose name ends in "_r", on the default handle; the
// build writes it. These marks stand behind one that passes another handle, and behind one that
// does something else.
#ifndef VELK_PLAIN_FORMS_H
#define VELK_PLAIN_FORMS_H

#include "velk/types.h"

#ifdef VELK_RECORD_READER
#define VELK_ON_HANDLE(handle) __attribute__((annotate("on_handle " #handle)))
#define VELK_HAND_WRITTEN __attribute__((annotate("hand_written")))
#else
#define VELK_ON_HANDLE(handle)
#define VELK_HAND_WRITTEN
#endif

#endif
