// Reading the elements of an XML database: numbers follow atoi, and what is absent reads as 0 or as
// the empty text.
#pragma once

#include <libxml/tree.h>

#include <cstdint>
#include <cstdlib>
#include <string>
#include <string_view>

namespace odb {

inline std::string_view ElementName(const xmlNode* node) {
  return reinterpret_cast<const char*>(node->name);
}

// Calls `visit` for the child elements of that name, or for all of them.
template <typename Visit>
void ForEachElement(const xmlNode* parent, std::string_view name, Visit visit) {
  for (const xmlNode* child = parent->children; child != nullptr; child = child->next) {
    if (child->type == XML_ELEMENT_NODE && (name.empty() || ElementName(child) == name)) {
      visit(child);
    }
  }
}

// Numbers keep their low bits, so that a 32-bit value may be written with or without its sign.
inline std::int32_t ToNumber(const char* text) {
  return static_cast<std::int32_t>(std::strtoll(text, nullptr, 10));
}

inline void Assign(std::string* member, const char* text) { *member = text; }
inline void Assign(std::int32_t* member, const char* text) { *member = ToNumber(text); }
inline void Assign(std::uint16_t* member, const char* text) {
  *member = static_cast<std::uint16_t>(ToNumber(text));
}
inline void Assign(std::uint8_t* member, const char* text) {
  *member = static_cast<std::uint8_t>(ToNumber(text));
}

// How an attribute gets into a record; a table of them describes an element.
template <typename Record>
struct Attribute {
  std::string_view name;
  void (*set)(Record* record, const char* text);
};

template <auto member, typename Record>  // the usual way to set a member
void Set(Record* record, const char* text) {
  Assign(&(record->*member), text);
}

template <typename Record, typename Table>
void ReadAttributes(const xmlNode* node, const Table& table, Record* record) {
  for (const xmlAttr* given = node->properties; given != nullptr; given = given->next) {
    // Without a document type there are no entities: an attribute is one piece of text or empty.
    if (given->children == nullptr || given->children->content == nullptr) continue;
    const std::string_view name = reinterpret_cast<const char*>(given->name);
    for (const Attribute<Record>& row : table) {
      if (row.name != name) continue;
      row.set(record, reinterpret_cast<const char*>(given->children->content));
      break;
    }
  }
}

}  // namespace odb
