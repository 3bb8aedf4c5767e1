#include "BurnkitLib/host/ports/device_scan.h"

#include <algorithm>
#include <cstring>
#include <string>

#include "BurnkitLib/host/copy_text.h"
#include "BurnkitLib/host/host_info.h"
#include "BurnkitLib/host/trace.h"
#include "System/ports.h"
#include "System/text.h"

const BURNKIT_GUID GUID_DEVINTERFACE_USB_DEVICE = {
    0xA5DCBF10, 0x6530, 0x11D2, {0x90, 0x1F, 0x00, 0xC0, 0x4F, 0xB9, 0x51, 0xED}};
const BURNKIT_GUID GUID_DEVCLASS_PORTS = {
    0x4D36E978, 0xE325, 0x11CE, {0xBF, 0xC1, 0x08, 0x00, 0x2B, 0xE1, 0x03, 0x18}};

namespace burnkit {
namespace {

// The system's devices form no other sets than the two usual ones.
bool IsKnownSet(const BURNKIT_GUID* guid, bool interface_mode) {
  return !guid || std::memcmp(guid, DeviceSet(nullptr, interface_mode), sizeof *guid) == 0;
}

COM_PORT_INFO EnumerateDevice(const sys::PortInfo& port, bool interface_mode) {
  COM_PORT_INFO entry{};
  entry.m_iFilterIndex = -1;
  entry.m_uNumber = static_cast<uint32_t>(port.number);
  entry.m_bInterface = interface_mode;
  CopyText(port.friendly_name, entry.m_szFriendly);
  CopyText(port.instance_id, entry.m_szInstanceID);
  if (interface_mode) CopyText(port.device, entry.m_szSymbolic);
  return entry;
}

void Append(const std::vector<sys::PortInfo>& ports, bool interface_mode, PortList* list) {
  for (const sys::PortInfo& port : ports) {
    if (port.usb || !interface_mode) list->push_back(EnumerateDevice(port, interface_mode));
  }
}

std::string GuidText(const BURNKIT_GUID& guid) {
  std::string text = sys::Format("0x%08X-0x%04X-0x%04X", guid.data1, guid.data2, guid.data3);
  for (const uint8_t byte : guid.data4) text += sys::Format("-0x%02X", byte);
  return text;
}

void DumpDriverInfo(const sys::PortInfo& port) {
  VelkTrace().Print("DumpDriverInfo(): DrvDescription(%s)", port.service.c_str());
  if (port.hardware_ids.empty()) return;
  VelkTrace().Print("DumpDriverInfo(): HardwareID(%s)", port.hardware_ids.front().c_str());
}

}  // namespace

const BURNKIT_GUID* DeviceSet(const BURNKIT_GUID* guid, bool interface_mode) {
  if (guid) return guid;
  return interface_mode ? &GUID_DEVINTERFACE_USB_DEVICE : &GUID_DEVCLASS_PORTS;
}

PortList ScanDevices(const BURNKIT_GUID* guid, bool interface_mode) {
  PortList list;
  if (IsKnownSet(guid, interface_mode)) Append(sys::ListPorts(), interface_mode, &list);
  return list;
}

// From one look at the system: a device that comes between two would be listed without its path.
PortList ScanComPorts(bool with_ports_class) {
  const std::vector<sys::PortInfo> ports = sys::ListPorts();
  PortList list;
  Append(ports, true, &list);
  if (with_ports_class) Append(ports, false, &list);
  return list;
}

PortList DiffPortList(const PortList& old_list, const PortList& new_list) {
  PortList diff;
  std::copy_if(
      new_list.begin(), new_list.end(), std::back_inserter(diff), [&](const COM_PORT_INFO& entry) {
        return std::none_of(old_list.begin(), old_list.end(), [&](const COM_PORT_INFO& known) {
          return std::strcmp(known.m_szInstanceID, entry.m_szInstanceID) == 0 &&
                 std::strcmp(known.m_szFriendly, entry.m_szFriendly) == 0;
        });
      });
  return diff;
}

bool IsValidCOMPort(const COM_FILTER_SETTING& filter, bool check_kind, COM_PORT_INFO* entry) {
  entry->m_iFilterIndex = -1;
  VelkTrace().Print("IsValidCOMPort(): Instance ID(%s)", entry->m_szInstanceID);
  if (filter.m_uCount == 0) return true;
  CopyText(ToUpper(entry->m_szInstanceID), entry->m_szInstanceID);
  const bool white = filter.m_eType == COM_FILTER_WHITE;
  for (uint32_t i = 0; i < filter.m_uCount; ++i) {
    if (check_kind && filter.m_pbInterface && filter.m_pbInterface[i] != entry->m_bInterface) {
      continue;
    }
    if (!std::strstr(entry->m_szInstanceID, ToUpper(filter.m_ppFilter[i]).c_str())) continue;
    entry->m_iFilterIndex = static_cast<int32_t>(i);
    VelkTrace().Print("IsValidCOMPort(): Match filter(%s), index(%u)", filter.m_ppFilter[i], i);
    return white;
  }
  return !white;
}

bool DumpParameters(const COM_FILTER_SETTING& filter, const BURNKIT_GUID* guid, bool interface_mode,
                    const int* stop, double timeout_s) {
  const FuncTrace trace(TraceKind::kPlain);
  trace.Print("===============");
  trace.Print("COM filter number(%u)", filter.m_uCount);
  trace.Print("COM filter type(%s)", filter.m_eType == COM_FILTER_WHITE ? "WHITE" : "BLACK");
  if (filter.m_uCount != 0 && !filter.m_ppFilter) {
    FuncTrace(TraceKind::kError).Print("Filter list is null!");
    return false;
  }
  for (uint32_t i = 0; i < filter.m_uCount; ++i) {
    if (!filter.m_ppFilter[i]) {
      FuncTrace(TraceKind::kError).Print("Filter %u() is null!", i + 1);
      return false;
    }
    trace.Print("Filter %u(%s)", i + 1, filter.m_ppFilter[i]);
  }
  if (guid) trace.Print("GUID(%s)", GuidText(*guid).c_str());
  trace.Print("Interface(%d)", interface_mode);
  trace.Print("StopFlag(%p)", stop);
  trace.Print("Timeout(%lf)", timeout_s);
  trace.Print("===============");
  return true;
}

void DumpInterfaceInfo(const BURNKIT_GUID* guid, bool with_drivers) {
  if (!IsKnownSet(guid, true)) return;
  for (const sys::PortInfo& port : sys::ListPorts()) {
    if (!port.usb) continue;
    VelkTrace().Print("DumpInterfaceInfo(): Friendly(%s)", port.friendly_name.c_str());
    VelkTrace().Print("DumpInterfaceInfo(): InstanceID(%s)", port.instance_id.c_str());
    VelkTrace().Print("DumpInterfaceInfo(): Symbolic(%s)", port.device.c_str());
    if (with_drivers) DumpDriverInfo(port);
    VelkTrace().Print("%138s", "");
  }
}

}  // namespace burnkit
