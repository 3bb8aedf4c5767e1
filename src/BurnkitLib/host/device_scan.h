// Which devices are there, which of them are new, and which of them the caller's filter accepts.
#pragma once

#include <vector>

#include "burnkit/ports.h"

namespace burnkit {

using PortList = std::vector<COM_PORT_INFO>;

// The USB ports with the path of their device, or all serial ports without it.
PortList ScanDevices(bool interface_mode);
// The USB ports first, then, when asked for, all ports again.
PortList ScanComPorts(bool with_ports_class);

// What `new_list` has and `old_list` lacks. An entry is known by its instance id and its friendly
// name.
PortList DiffPortList(const PortList& old_list, const PortList& new_list);

// Sets the entry's m_iFilterIndex to the first text that matches, and its instance id to upper
// case when there are texts. With `check_kind` a text matches only entries of its m_pbInterface.
bool IsValidCOMPort(const COM_FILTER_SETTING& filter, COM_PORT_INFO& entry, bool check_kind);

// The port numbers in ascending order, for a caller's array: 0; 1 invalid arguments; 2 there are
// none; 3 the array is too small, *count tells how many there are.
int ComPortEnumerate(bool usb_only, uint16_t* ports, uint16_t* count);

}  // namespace burnkit
