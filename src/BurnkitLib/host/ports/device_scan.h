// Which ports are there, which of them are new, and which of them a caller's filter accepts.
#pragma once

#include <vector>

#include "burnkit/ports.h"

namespace burnkit {

using PortList = std::vector<COM_PORT_INFO>;

// The set that a search means when it names none.
const BURNKIT_GUID* DeviceSet(const BURNKIT_GUID* guid, bool interface_mode);

// The members of a set, of USB devices with their path (`interface_mode`) or of ports.
PortList ScanDevices(const BURNKIT_GUID* guid, bool interface_mode);
// The USB devices and then, when asked for, all ports.
PortList ScanComPorts(bool with_ports_class);

// What `new_list` has and `old_list` lacks. An entry is known by its instance id and its friendly
// name.
PortList DiffPortList(const PortList& old_list, const PortList& new_list);

// Sets the entry's m_iFilterIndex to the first text that matches, and puts its instance id into
// upper case when there are texts. With `check_kind` a text matches only entries of its own
// m_pbInterface.
bool IsValidCOMPort(const COM_FILTER_SETTING& filter, bool check_kind, COM_PORT_INFO* entry);

// Whether the filter's texts can be read. Traces them, and what else a search was given; `guid` and
// `stop` may be null.
bool DumpParameters(const COM_FILTER_SETTING& filter, const BURNKIT_GUID* guid, bool interface_mode,
                    const int* stop, double timeout_s);

// Traces the members of a set of USB devices, and on request their drivers.
void DumpInterfaceInfo(const BURNKIT_GUID* guid, bool with_drivers);

}  // namespace burnkit
