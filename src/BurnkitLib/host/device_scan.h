// Which ports are there, which of them are new, and which of them a caller's filter accepts.
#pragma once

#include <vector>

#include "burnkit/ports.h"

namespace burnkit {

using PortList = std::vector<COM_PORT_INFO>;

// The members of a set, of USB devices with their path (`interface_mode`) or of ports. No `guid`
// means the usual set of that kind.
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

// The numbers of the ports, ascending, into an array of *count: 0; 1 for no array; 2 when there is
// no port; 3 when there are more. *count becomes their number.
int ComPortEnumerate(bool usb_only, uint16_t* ports, uint16_t* count);

// Whether the filter's texts can be read; traces them.
bool DumpParameters(const COM_FILTER_SETTING* filter);

}  // namespace burnkit
