#include "BurnkitLib/images/rsc_file.h"

#include <libxml/parser.h>

#include <algorithm>
#include <charconv>
#include <cstdlib>
#include <cstring>
#include <memory>
#include <stdexcept>

#include "BurnkitLib/host/last_error.h"
#include "BurnkitLib/host/trace.h"
#include "System/file.h"

namespace burnkit {
namespace {

constexpr uint32_t kMagic = 0x5253434D;  // "RSCM"
constexpr size_t kLongestOperator = 30;
constexpr size_t kLargestFile = 16 << 20;
constexpr char kAdvice[] =
    "\nrsc.xml format error, please check if it is the original one which is generated in build "
    "time.";

STATUS_E Refuse(STATUS_E status, const std::string& line, const std::string& message) {
  VelkTrace(TraceKind::kError).Print("%s", line.c_str());
  SetLastErrorMessage(message);
  return status;
}

struct FormatError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

std::string_view View(const xmlChar* text) {
  return text ? reinterpret_cast<const char*>(text) : "";
}

bool IsElement(const xmlNode* node, std::string_view name) {
  return node->type == XML_ELEMENT_NODE && View(node->name) == name;
}

// The first of these siblings with that name.
const xmlNode* Find(const xmlNode* node, const std::string& name) {
  while (node && !IsElement(node, name)) node = node->next;
  if (!node) throw FormatError("No such node (" + name + ")");
  return node;
}

// Exactly as it is written. Entities that the file declares itself are left out.
std::string TextOf(const xmlNode* node) {
  std::string text;
  for (; node; node = node->next) {
    if (node->type == XML_TEXT_NODE || node->type == XML_CDATA_SECTION_NODE) {
      text += View(node->content);
    }
  }
  return text;
}

std::string Text(const xmlNode* parent, const std::string& name) {
  return TextOf(Find(parent->children, name)->children);
}

std::string Attribute(const xmlNode* element, const std::string& name) {
  for (const xmlAttr* attribute = element->properties; attribute; attribute = attribute->next) {
    if (View(attribute->name) == name) return TextOf(attribute->children);
  }
  throw FormatError("No such node (<xmlattr>." + name + ")");
}

// 0 for what is no number.
uint64_t Number(const std::string& text, int base) {
  return std::strtoull(text.c_str(), nullptr, base);
}

// A misread place would have other data written over.
uint64_t Offset(std::string text) {
  constexpr char kBlanks[] = " \t\r\n";
  text.erase(text.find_last_not_of(kBlanks) + 1);
  text.erase(0, text.find_first_not_of(kBlanks));
  const bool has_prefix = text.starts_with("0x") || text.starts_with("0X");
  const char* const end = text.data() + text.size();
  uint64_t value = 0;
  const auto [rest, error] = std::from_chars(text.data() + (has_prefix ? 2 : 0), end, value, 16);
  if (error != std::errc() || rest != end) throw FormatError("the offset is no hexadecimal number");
  return value;
}

int32_t Version(const std::string& text) {
  char* end = nullptr;
  const long long value = std::strtoll(text.c_str(), &end, 10);
  if (end == text.c_str() || end[std::strspn(end, " \t\r\n")] != '\0' ||
      value != static_cast<int32_t>(value)) {
    throw FormatError("the version is no integer");
  }
  return static_cast<int32_t>(value);
}

STATUS_E TooLong(const std::string& what) {
  return Refuse(S_DL_RSC_FILE_INVALID, "RSCParser: " + what + " name exceeds its max length!",
                what + " name exceed maxsize!" + kAdvice);
}

STATUS_E ReadItem(const xmlNode* element, RSC_ITEM* item) {
  item->index = static_cast<uint32_t>(Number(Attribute(element, "index"), 10));
  const std::string project = Text(element, "name");
  if (project.size() > sizeof(item->pr_name)) return TooLong("project");
  const std::string op = Text(element, "operator");
  if (op.size() > kLongestOperator) return TooLong("operator");
  std::ranges::copy(project, item->pr_name);
  std::ranges::copy(op, item->op_name);
  VelkTrace().Print("RSCParser: item[index: %u, pr_name: %s, op_name:%s] ", item->index,
                    project.c_str(), op.c_str());
  return S_DONE;
}

STATUS_E ReadDocument(const std::string& text, RSCParser* file) {
  [[maybe_unused]] static const bool is_ready = (xmlInitParser(), true);
  const std::unique_ptr<xmlDoc, decltype(&xmlFreeDoc)> document(
      xmlReadMemory(text.data(), static_cast<int>(text.size()), nullptr, nullptr,
                    XML_PARSE_NONET | XML_PARSE_NOERROR | XML_PARSE_NOWARNING),
      xmlFreeDoc);
  if (!document) throw FormatError("the file is no well-formed XML");
  const xmlNode* const root = Find(document->children, "runtime_switchable_config");
  file->m_version = Version(Attribute(root, "version"));
  const uint32_t magic = static_cast<uint32_t>(Number(Text(root, "magic"), 16));
  VelkTrace().Print("RSCParser: version: %d, magic: 0x%x", file->m_version, magic);
  if (magic != kMagic) {
    return Refuse(S_DL_RSC_MAGIC_ERR, "RSC Parser: MAGIC INCORRECT!",
                  "rsc magic error!\nPlease check rsc.xml in load");
  }
  const xmlNode* const place = Find(root->children, "part_info");
  file->m_part_name = Text(place, "name");
  file->m_part_offset = Offset(Text(place, "offset"));
  VelkTrace().Print("RSCParser: part_name: %s, part_offset: 0x%016lX", file->m_part_name.c_str(),
                    file->m_part_offset);
  for (const xmlNode* node = Find(root->children, "proj_info")->children; node; node = node->next) {
    if (!IsElement(node, "proj_item")) continue;
    const STATUS_E result = ReadItem(node, &file->m_items.emplace_back());
    if (result != S_DONE) return result;
  }
  return S_DONE;
}

}  // namespace

STATUS_E RSCParser::parse(const std::string& path) {
  if (!sys::FileExists(path)) {
    return Refuse(S_DL_RSC_FILE_NOT_FOUND, "RSC file " + path + " not exist!",
                  "rsc.xml is missing, please download an integrated load or contact with BM.");
  }
  try {
    const std::optional<std::string> text = sys::ReadWholeFile(path, kLargestFile);
    if (!text) throw FormatError("the file can't be read");
    return ReadDocument(*text, this);
  } catch (const FormatError& error) {
    const std::string what = error.what();
    return Refuse(S_DL_RSC_FILE_ERR, "RSCParser: " + what, what + kAdvice);
  }
}

STATUS_E RSCParser::GetRSCItems(RSC_ITEM* items, uint32_t count) const {
  if (!items) {
    return Refuse(S_DL_RSC_INVALID_PARAMETER, "GetRSCItems, container is empty!",
                  "GetRSCItems: invalid parameter for carrying RSC info, please check it.");
  }
  if (count != m_items.size()) {
    return Refuse(S_DL_RSC_INVALID_PARAMETER, "GetRSCItems, incorrect items count!",
                  "GetRSCItems: invalid parameter of rsc count, please check it.");
  }
  std::ranges::copy(m_items, items);
  return S_DONE;
}

RSCParser::Record RSCParser::MakeRecord(const RSC_ITEM& item) const {
  Record record{};
  const uint32_t head[] = {kMagic, static_cast<uint32_t>(m_version), item.index};
  std::memcpy(record.data(), head, sizeof(head));
  std::memcpy(&record[12], item.pr_name, strnlen(item.pr_name, sizeof(item.pr_name)));
  std::memcpy(&record[72], item.op_name, strnlen(item.op_name, sizeof(item.op_name)));
  return record;
}

}  // namespace burnkit
