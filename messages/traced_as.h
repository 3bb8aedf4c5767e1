// The trace calls a message id or an operation code by the name of its enumerator. This mark is for
// the few whose name in the trace can't be that of an enumerator.
#pragma once

#ifdef VELK_RECORD_READER
#define VELK_TRACED_AS(name) __attribute__((annotate("traced_as " name)))
#else
#define VELK_TRACED_AS(name)
#endif
