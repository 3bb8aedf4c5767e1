#include "ApVELK/workflow.h"

#include <algorithm>

#include "ApVELK/unexported.h"
#include "CommonUtility/hex_dump.h"
#include "VelkHandle/velk_handle.h"

namespace {

std::uint32_t StatusOf(const Exchange& exchange) {
  constexpr std::uint32_t kUnread = 65535;
  std::uint32_t status;
  return exchange.answer().Get("status", &status) ? status : kUnread;
}

}  // namespace

VELK_RESULT CheckSimpleStatus(const Exchange& exchange) {
  const std::uint32_t status = StatusOf(exchange);
  if (status == 0) return VELK_SUCCESS;
  exchange.trace().Error().Print("[AP_VELK] %s: cnf.status(%d).", exchange.function(), status);
  return VELK_FAILED;
}

VELK_RESULT CheckOkStatus(const Exchange& exchange) {
  const std::uint32_t status = StatusOf(exchange);
  if (status == 0) return VELK_SUCCESS;
  exchange.trace().Error().Print("%s(token=%d): m_Status != ZERO  m_Status(%d). ",
                                 exchange.function(), exchange.answer().confirm().token, status);
  return VELK_FAILED;
}

bool AP_SendPrimitive_SpecialTest(VELK_HANDLE& handle, std::string_view bytes) {
  if (!PrepareApLink(handle, __func__, handle.confirms().connection_mark())) return false;
  if (const auto line = handle.trace().Info()) {
    line.Print("AP_SendPrimitive(): local_param[%zu]:\n%s", bytes.size(),
               PortableHexDumpToString(bytes.data(), bytes.size()).c_str());
  }
  return handle.link().SendApRawData(bytes);
}

bool AP_CheckIfStructMemberExist(VELK_HANDLE& handle, const char* struct_name, const char* path) {
  const CVelkDbParser* const database = handle.link().databases().GetApPrimitiveDbParser();
  return database != nullptr && database->GetMemberOffsetByPath(struct_name, path) >= 0;
}

std::string TextOf(std::span<const char> array) {
  return {array.begin(), std::ranges::find(array, '\0')};
}

std::string AP_StringToUpper(std::string text) {
  for (char& letter : text) {
    if (letter >= 'a' && letter <= 'z') letter = static_cast<char>(letter - 'a' + 'A');
  }
  return text;
}
