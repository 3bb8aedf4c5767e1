// Alone in its file: a test program that defines the function itself is linked without this one.
#include "Utilities/FrameSimulator/frame_ut_engine.h"

bool IsFrameUtEngineSupported() { return false; }
