// The machine's serial ports as connection settings, and the choice of a target's port among them.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "ComEngine/config.h"

std::vector<ComConnectionConfig> EnumerateComPorts();

// The device that a connection names.
std::string ComPortDevice(const ComConnectionConfig& config);
bool ComPortExists(const ComConnectionConfig& config);

// -1 when the ids name no interface.
int GetUsbInterfaceNumber(std::string_view hardware_ids);

// The number of the port whose hardware ids contain one of the filters and whose location contains
// `location`. Among several, `order` counts in the order of their USB interfaces. -1 when there is
// none.
int FindActivePort(const std::vector<ComConnectionConfig>& ports,
                   const std::vector<std::string>& filters, std::string_view location,
                   std::uint32_t order);

// Whether settings list all hardware ids of a port, each followed by a line feed, or its first one.
bool OsalSetMultiHardwareIdFlag(bool on);  // answers `on`

std::string DriverVersionText(std::uint64_t version);
