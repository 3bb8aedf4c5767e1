#include "VelkHandle/message_dump.h"

#include "CommonUtility/hex_dump.h"

std::string MessageDump(const Processor& processor, unsigned id, std::string_view bytes,
                        bool is_secret) {
  if (is_secret || processor.is_secret(id)) return '(' + std::to_string(bytes.size()) + " bytes)";
  return PortableHexDumpToString(bytes.data(), bytes.size());
}
