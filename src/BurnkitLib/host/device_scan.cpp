#include "BurnkitLib/host/device_scan.h"

#include <algorithm>
#include <cstring>
#include <string>

#include "BurnkitLib/host/copy_text.h"
#include "BurnkitLib/host/host_info.h"
#include "BurnkitLib/host/trace.h"
#include "System/ports.h"

const BURNKIT_GUID GUID_DEVINTERFACE_USB_DEVICE = {
    0xA5DCBF10, 0x6530, 0x11D2, {0x90, 0x1F, 0x00, 0xC0, 0x4F, 0xB9, 0x51, 0xED}};
const BURNKIT_GUID GUID_DEVCLASS_PORTS = {
    0x4D36E978, 0xE325, 0x11CE, {0xBF, 0xC1, 0x08, 0x00, 0x2B, 0xE1, 0x03, 0x18}};

namespace burnkit {
namespace {}  // namespace

PortList ScanDevices(const BURNKIT_GUID* guid, bool interface_mode) {
  const BURNKIT_GUID& usual = interface_mode ? GUID_DEVINTERFACE_USB_DEVICE : GUID_DEVCLASS_PORTS;
  PortList list;
  if (guid && std::memcmp(guid, &usual, sizeof usual) != 0) return list;
  for (const sys::PortInfo& port : sys::ListPorts()) {
    if (interface_mode && !port.usb) continue;
    COM_PORT_INFO& entry = list.emplace_back();
    entry.m_iFilterIndex = -1;
    entry.m_uNumber = static_cast<uint32_t>(port.number);
    entry.m_bInterface = interface_mode;
    CopyText(port.friendly_name, entry.m_szFriendly);
    CopyText(port.instance_id, entry.m_szInstanceID);
    CopyText(interface_mode ? port.device : "", entry.m_szSymbolic);
  }
  return list;
}

PortList ScanComPorts(bool with_ports_class) {
  PortList list = ScanDevices(nullptr, true);
  if (with_ports_class) {
    const PortList ports = ScanDevices(nullptr, false);
    list.insert(list.end(), ports.begin(), ports.end());
  }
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

int ComPortEnumerate(bool usb_only, uint16_t* ports, uint16_t* count) {
  if (!ports || !count || *count == 0) return 1;
  const PortList found = ScanDevices(nullptr, usb_only);
  const bool fits = found.size() <= *count;
  *count = static_cast<uint16_t>(found.size());
  if (found.empty()) return 2;
  if (!fits) return 3;
  std::transform(found.begin(), found.end(), ports,
                 [](const COM_PORT_INFO& port) { return static_cast<uint16_t>(port.m_uNumber); });
  return 0;
}

bool DumpParameters(const COM_FILTER_SETTING* filter) {
  if (!filter || (filter->m_uCount != 0 && !filter->m_ppFilter)) {
    VelkTrace(TraceKind::kError).Print("DumpParameters(): Filter list is null!");
    return false;
  }
  VelkTrace().Print("DumpParameters(): COM filter type(%s)",
                    filter->m_eType == COM_FILTER_WHITE ? "WHITE" : "BLACK");
  for (uint32_t i = 0; i < filter->m_uCount; ++i) {
    if (!filter->m_ppFilter[i]) {
      VelkTrace(TraceKind::kError).Print("DumpParameters(): Filter %u() is null!", i + 1);
      return false;
    }
    VelkTrace().Print("DumpParameters(): Filter %u(%s)", i + 1, filter->m_ppFilter[i]);
  }
  return true;
}

}  // namespace burnkit
