#include "Utilities/DataLibraryWrapper/DataLibraryOpenDB.h"

#include <libxml/parser.h>
#include <libxml/xpath.h>

#include <array>
#include <climits>
#include <cstdlib>
#include <fstream>
#include <memory>
#include <utility>

#include "System/file.h"
#include "System/system.h"
#include "System/text.h"
#include "Utilities/DataLibraryWrapper/odb/OpenDBNvram.h"
#include "Utilities/DataLibraryWrapper/odb/OpenDBType.h"
#include "Utilities/DataLibraryWrapper/odb/XmlElement.h"

namespace DataLibraryOpenDB {
namespace {

template <auto release>
struct Releaser {
  template <typename T>
  void operator()(T* object) const {
    release(object);
  }
};
using Document = std::unique_ptr<xmlDoc, Releaser<xmlFreeDoc>>;

void RefuseDocumentType(void* context, const xmlChar*, const xmlChar*, const xmlChar*) {
  auto* parser = static_cast<xmlParserCtxt*>(context);
  xmlStopParser(parser);
  parser->wellFormed = 0;
}

Document Parse(std::string_view xml) {
  if (xml.size() > INT_MAX) return nullptr;
  const std::unique_ptr<xmlParserCtxt, Releaser<xmlFreeParserCtxt>> parser(xmlNewParserCtxt());
  if (parser == nullptr) return nullptr;
  parser->sax->internalSubset = RefuseDocumentType;
  return Document(xmlCtxtReadMemory(parser.get(), xml.data(), static_cast<int>(xml.size()), nullptr,
                                    nullptr,
                                    XML_PARSE_NONET | XML_PARSE_NOERROR | XML_PARSE_NOWARNING));
}

using Information = std::pair<std::string, std::string>;
constexpr odb::Attribute<Information> kInformationAttributes[] = {
    {"name", odb::Set<&Information::first>}, {"value", odb::Set<&Information::second>}};

}  // namespace

std::optional<DatalibraryBase> Load(std::string_view xml) {
  const Document document = Parse(xml);
  const xmlNode* root = document == nullptr ? nullptr : xmlDocGetRootElement(document.get());
  if (root == nullptr || odb::ElementName(root) != "DB") return std::nullopt;

  DatalibraryBase content;
  content.definitions = odb::ReadDefinitions(root);
  content.nvram_lids = odb::ReadNvramLids(root);
  content.struct_bit_fields = odb::ReadNvramBitData(root);
  odb::ForEachElement(root, "Platform", [&](const xmlNode* section) {
    odb::ForEachElement(section, "Information", [&](const xmlNode* element) {
      Information entry;
      odb::ReadAttributes(element, kInformationAttributes, &entry);
      content.platform_information.insert(std::move(entry));
    });
  });
  return content;
}

int CheckFile(const std::string& path) {
  constexpr std::string_view kMarker = "<DB version=";
  constexpr std::size_t kLastMarker = 256, kMostVersion = 24;
  std::string start(kLastMarker + kMostVersion + 2, '\0');
  std::ifstream file(sys::NativePath(path), std::ios::binary);
  file.read(start.data(), static_cast<std::streamsize>(start.size()));
  start.resize(static_cast<std::size_t>(file.gcount()));

  for (std::size_t marker = 0;; ++marker) {
    marker = start.find(kMarker, marker);
    if (marker == start.npos || marker + kMarker.size() > kLastMarker) return -1;
    const std::size_t quote = start.find('"', marker);
    if (quote == start.npos) return -1;
    const std::size_t end = start.find('"', quote + 1);
    const std::string version = start.substr(quote + 1, end == start.npos ? end : end - quote - 1);
    if (sys::ParseDouble(version) == 1.0) return 0;
  }
}

std::vector<std::string> EvaluateXPath(std::string_view xml, const char* expression) {
  const Document document = Parse(xml);
  const std::unique_ptr<xmlXPathContext, Releaser<xmlXPathFreeContext>> context(
      xmlXPathNewContext(document.get()));
  if (document == nullptr || context == nullptr) return {};
  context->error = [](void*, xmlErrorPtr) {};  // libxml2 would print it
  const std::unique_ptr<xmlXPathObject, Releaser<xmlXPathFreeObject>> result(
      xmlXPathEvalExpression(reinterpret_cast<const xmlChar*>(expression), context.get()));
  std::vector<std::string> texts;
  const auto add = [&texts](xmlChar* text) {
    texts.emplace_back(reinterpret_cast<const char*>(text));
    xmlFree(text);
  };
  if (result == nullptr) {
    sys::DebugOutput(
        sys::Format("Error: unable to evaluate xpath expression \"%s\"\n", expression));
  } else if (result->type != XPATH_NODESET) {
    add(xmlXPathCastToString(result.get()));
  } else if (result->nodesetval != nullptr) {
    for (int i = 0; i < result->nodesetval->nodeNr; ++i) {
      add(xmlXPathCastNodeToString(result->nodesetval->nodeTab[i]));
    }
  }
  return texts;
}

}  // namespace DataLibraryOpenDB
