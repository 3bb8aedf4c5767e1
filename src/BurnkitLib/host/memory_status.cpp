#include "BurnkitLib/host/memory_status.h"

#include <cinttypes>

#include "BurnkitLib/host/trace.h"
#include "System/system.h"

namespace burnkit {

XMemoryStatus::XMemoryStatus() {
  const sys::MemoryStatus bytes = sys::QueryMemory();
  total_physical = bytes.total_physical / 1024;
  available_physical = bytes.available_physical / 1024;
  total_virtual = bytes.total_virtual / 1024;
  available_virtual = bytes.available_virtual / 1024;
}

void XMemoryStatus::Dump() const {
  const VelkTrace trace(TraceKind::kError);
  trace.Print("The total physical memory size(%" PRIu64 ")KB.", total_physical);
  trace.Print("The available physical memory size(%" PRIu64 ")KB.", available_physical);
  trace.Print("The total virtual memory size(%" PRIu64 ")KB.", total_virtual);
  trace.Print("The available virtual memory size(%" PRIu64 ")KB.", available_virtual);
}

}  // namespace burnkit
