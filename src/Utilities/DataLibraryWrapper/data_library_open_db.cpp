#include "Utilities/DataLibraryWrapper/data_library_open_db.h"

#include <libxml/parser.h>
#include <libxml/xmlreader.h>
#include <libxml/xpath.h>

#include <climits>
#include <fstream>
#include <memory>
#include <mutex>

#include "System/file.h"
#include "System/system.h"
#include "System/text.h"
#include "Utilities/DataLibraryWrapper/odb/open_db_nvram.h"
#include "Utilities/DataLibraryWrapper/odb/open_db_type.h"
#include "Utilities/DataLibraryWrapper/odb/xml_element.h"

namespace DataLibraryOpenDB {
namespace {

template <auto release>
struct Releaser {
  template <typename T>
  void operator()(T* object) const {
    release(object);
  }
};

constexpr int kOptions = XML_PARSE_NONET | XML_PARSE_COMPACT;

// Lets libxml2 say nothing on this thread: it would write to the host program's error output.
class QuietParser {
 public:
  QuietParser() {
    static std::once_flag initialized;  // libxml2 wants it before several threads parse
    std::call_once(initialized, xmlInitParser);
    context_ = xmlGenericErrorContext;
    handler_ = xmlGenericError;
    xmlSetGenericErrorFunc(nullptr, Ignore);
  }
  ~QuietParser() { xmlSetGenericErrorFunc(context_, handler_); }
  QuietParser(const QuietParser&) = delete;
  QuietParser& operator=(const QuietParser&) = delete;

 private:
  static void Ignore(void*, const char*, ...) {}

  void* context_;
  xmlGenericErrorFunc handler_;
};

// Calls `visit` with the name of the section and the element for all that the document defines, one
// after the other: as a whole it would take ten times its text. False when it is no database.
template <typename Visit>
bool ForEachDefinition(std::string_view xml, Visit visit) {
  const QuietParser quiet;
  if (xml.size() > INT_MAX) return false;
  const std::unique_ptr<xmlTextReader, Releaser<xmlFreeTextReader>> reader(
      xmlReaderForMemory(xml.data(), static_cast<int>(xml.size()), nullptr, nullptr, kOptions));
  if (reader == nullptr) return false;
  std::string section;
  int status = xmlTextReaderRead(reader.get());
  while (status == 1) {
    const int type = xmlTextReaderNodeType(reader.get());
    const int depth = xmlTextReaderDepth(reader.get());
    if (type == XML_READER_TYPE_DOCUMENT_TYPE) return false;
    if (type == XML_READER_TYPE_ELEMENT && depth < 2) {
      section = reinterpret_cast<const char*>(xmlTextReaderConstName(reader.get()));
      if (depth == 0 && section != "DB") return false;
    } else if (type == XML_READER_TYPE_ELEMENT) {
      const xmlNode* element = xmlTextReaderExpand(reader.get());
      if (element == nullptr) return false;
      visit(section, element);
      status = xmlTextReaderNext(reader.get());
      continue;
    }
    status = xmlTextReaderRead(reader.get());
  }
  return status == 0;
}

}  // namespace

std::unique_ptr<edb::DatabaseHandle> Load(std::string_view xml) {
  auto database = std::make_unique<edb::DatabaseHandle>();
  database->is_xml = true;
  edb::TypeEnvironment& types = database->image.Environment(0);
  odb::NvramReader nvram;
  const bool complete =
      ForEachDefinition(xml, [&](std::string_view section, const xmlNode* element) {
        odb::ReadType(section, element, &types);
        nvram.Read(section, element);
      });
  if (!complete) return nullptr;
  odb::SettleTypes(&types);
  database->image.lids = nvram.Finish(types);
  edb::FinishLoading(*database);
  return database;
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
  if (!ForEachDefinition(xml, [](std::string_view, const xmlNode*) {})) return {};
  const QuietParser quiet;
  const std::unique_ptr<xmlDoc, Releaser<xmlFreeDoc>> document(
      xmlReadMemory(xml.data(), static_cast<int>(xml.size()), nullptr, nullptr, kOptions));
  const std::unique_ptr<xmlXPathContext, Releaser<xmlXPathFreeContext>> context(
      xmlXPathNewContext(document.get()));
  if (document == nullptr || context == nullptr) return {};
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
