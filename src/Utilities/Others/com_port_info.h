// What a trace says of the machine's serial ports, for those who wonder why a connection fails.
//
// Keeps nothing between calls, so any thread may ask.
#pragma once

#include <string>

#include "CommonUtility/handle_trace.h"

// Empty when there is no such port, "Unknown" when it has none.
std::string GetHardwareIdOfComPort(int number);

// Write what drives all ports, or one of them, into the trace.
void InitialGetPortsDriverVersion_r(const HandleTrace& trace);
void GetPortsDriverVersion_r(const HandleTrace& trace, int number);

// Opens the port for a moment.
bool IsComPortReallyExist_r(const HandleTrace& trace, int number);
