#include "CommonUtility/ini_document.h"

#include <algorithm>

#include "CommonUtility/ini_lines.h"
#include "System/file.h"
#include "System/text.h"

namespace {

constexpr std::string_view kSignature = "\xEF\xBB\xBF";
constexpr std::string_view kLineEnd = "\r\n";
constexpr std::size_t kDeepestReference = 100;

std::string_view Trim(std::string_view text) {
  constexpr std::string_view kWhite = " \t\r\n";
  text.remove_prefix(std::min(text.find_first_not_of(kWhite), text.size()));
  return text.substr(0, text.find_last_not_of(kWhite) + 1);
}

std::optional<std::string_view> ParseHeader(std::string_view line) {
  const std::size_t end = line.find(']');
  if (!line.starts_with('[') || end == std::string_view::npos) return std::nullopt;
  return Trim(line.substr(1, end - 1));
}

struct KeyLine {
  std::string_view key;
  std::string_view value;
};
std::optional<KeyLine> ParseKeyLine(std::string_view line) {
  const std::size_t equals = line.find('=');
  if (equals == std::string_view::npos || std::string_view("=;#[").find(line[0]) != line.npos)
    return std::nullopt;
  return KeyLine{Trim(line.substr(0, equals)), Trim(line.substr(equals + 1))};
}

template <typename Item>
const Item* Find(const std::map<std::string, Item>& items, std::string_view name) {
  const auto found = items.find(sys::FoldCase(name));
  return found != items.end() ? &found->second : nullptr;
}

template <typename Item>
std::vector<const Item*> InFileOrder(const std::map<std::string, Item>& items) {
  std::vector<const Item*> ordered;
  for (const auto& [folded, item] : items) ordered.push_back(&item);
  std::sort(ordered.begin(), ordered.end(),
            [](const Item* a, const Item* b) { return a->order < b->order; });
  return ordered;
}

template <typename Item>
std::vector<std::string> Names(const std::map<std::string, Item>& items) {
  std::vector<std::string> names;
  for (const auto& [folded, item] : items) names.push_back(item.name);
  return names;
}

}  // namespace

template <typename Item>
Item& IniDocument::FindOrAdd(std::string_view name, std::map<std::string, Item>* items) {
  const auto [found, added] = items->try_emplace(sys::FoldCase(name));
  Item& item = found->second;
  if (added) {
    item.name = name;
    item.order = ++last_order_;
  }
  return item;
}

IniResult IniDocument::LoadFromPath(std::string_view path, Load load) {
  const auto text = sys::ReadWholeFile(path);
  if (!text) return IniFileError;
  LoadFromText(*text, load);
  return IniOk;
}

void IniDocument::LoadFromText(std::string_view text, Load load) {
  const std::string utf8 = InUtf8(text);
  text = utf8;
  std::string_view section;
  while (!text.empty()) {
    std::string_view line = text.substr(0, text.find('\n'));
    text.remove_prefix(std::min(line.size() + 1, text.size()));
    line = Trim(line.substr(0, line.find('\0')));
    line = line.substr(0, line.find('\r'));
    if (line.starts_with('[')) {
      section = ParseHeader(line).value_or("");
    } else if (const auto entry = ParseKeyLine(line)) {
      Section& owner = FindOrAdd(section, &sections_);
      const std::size_t known = owner.keys.size();
      Key& key = FindOrAdd(entry->key, &owner.keys);
      if (load == Load::kMerge) owner.recorded = true;
      if (load == Load::kMerge || owner.keys.size() > known)
        key.value = entry->value;
      else if (key.duplicate.empty())
        key.duplicate = entry->key;
    }
  }
}

// One look-up, with all the references that it follows. A few keys that refer to each other have
// millions of ways through them, so it may do only so much.
struct IniDocument::Search {
  static constexpr std::size_t kMostWork = 4 << 20;  // in bytes of text
  static constexpr std::size_t kWorkOfAStep = 64;

  std::vector<const Key*> under_way;
  std::size_t work = 0;
};

std::optional<std::string> IniDocument::LookupValue(std::string_view section,
                                                    std::string_view key) const {
  Search search;
  return Lookup(section, key, &search);
}

std::optional<std::string> IniDocument::Lookup(std::string_view section_name, std::string_view name,
                                               Search* search) const {
  // A chain of bases that is longer than this leads in a circle.
  for (std::size_t step = 0; step < sections_.size(); ++step) {
    search->work += Search::kWorkOfAStep + section_name.size() + name.size();
    if (search->work > Search::kMostWork) break;
    const Section* section = Find(sections_, section_name);
    if (section == nullptr) break;
    if (const Key* key = Find(section->keys, name)) return ExpandReferences(*section, *key, search);
    const Key* base = Find(section->keys, "${BASE}");
    if (base == nullptr) break;
    section_name = base->value;
  }
  return std::nullopt;
}

// A reference to a value that is being expanded stands for nothing, as does an unknown one.
std::string IniDocument::ExpandReferences(const Section& section, const Key& key,
                                          Search* search) const {
  std::vector<const Key*>& under_way = search->under_way;
  if (under_way.size() == kDeepestReference ||
      std::find(under_way.begin(), under_way.end(), &key) != under_way.end())
    return "";
  under_way.push_back(&key);
  search->work += key.value.size();
  std::string expanded;
  std::string_view rest = key.value;
  for (std::size_t start; (start = rest.find("${")) != std::string_view::npos;) {
    expanded += rest.substr(0, start);
    rest.remove_prefix(start + 2);
    const std::size_t end = rest.find('}');
    if (end == std::string_view::npos) {  // no reference after all: the rest without its colons
      std::remove_copy(rest.begin(), rest.end(), std::back_inserter(expanded), ':');
      rest = "";
      break;
    }
    std::string_view owner = section.name;
    std::string_view name = rest.substr(0, end);
    rest.remove_prefix(end + 1);
    for (std::size_t colon; (colon = name.find(':')) != std::string_view::npos;) {
      owner = name.substr(0, colon);
      name.remove_prefix(colon + 1);
    }
    expanded += Lookup(owner, name, search).value_or("");
  }
  under_way.pop_back();
  return expanded.append(rest);
}

bool IniDocument::SectionExists(std::string_view section) const {
  return Find(sections_, section) != nullptr;
}

bool IniDocument::KeyExists(std::string_view section, std::string_view key) const {
  const Section* found = Find(sections_, section);
  return found != nullptr && Find(found->keys, key) != nullptr;
}

std::vector<std::string> IniDocument::ListSections() const { return Names(sections_); }

std::vector<std::string> IniDocument::ListKeys(std::string_view section) const {
  const Section* found = Find(sections_, section);
  return found != nullptr ? Names(found->keys) : std::vector<std::string>();
}

std::vector<std::string> IniDocument::ListDuplicates(std::string_view section) const {
  std::vector<std::string> duplicates;
  if (const Section* found = Find(sections_, section)) {
    for (const auto& [folded, key] : found->keys)
      if (!key.duplicate.empty()) duplicates.push_back(key.duplicate);
  }
  return duplicates;
}

IniResult IniDocument::SetText(std::string_view section, std::string_view key,
                               std::string_view value) {
  const std::string header = '[' + std::string(section) + ']';
  const std::string line = std::string(key) + '=';
  const auto read_back = ParseKeyLine(line);
  if (ParseHeader(header) != section || !read_back || read_back->key != key ||
      (header + line).append(value).find_first_of(kLineEnd) != std::string::npos)
    return IniFail;

  const bool updated = KeyExists(section, key);
  Section& owner = FindOrAdd(section, &sections_);
  owner.recorded = true;
  FindOrAdd(key, &owner.keys).value = value;
  return updated ? IniUpdated : IniInserted;
}

bool IniDocument::Remove(std::string_view section) {
  return sections_.erase(sys::FoldCase(section)) > 0;
}

bool IniDocument::Remove(std::string_view section, std::string_view key) {
  const auto found = sections_.find(sys::FoldCase(section));
  return found != sections_.end() && found->second.keys.erase(sys::FoldCase(key)) > 0;
}

std::string IniDocument::ToText(SaveOptions options) const {
  std::string text;
  for (const Section* section : InFileOrder(sections_)) {
    if (options.recorded_only && !section->recorded) continue;
    if (!text.empty()) text.append(kLineEnd).append(kLineEnd);
    // Only the first section can do without a header.
    if (!text.empty() || !section->name.empty())
      text.append('[' + section->name + ']').append(kLineEnd);
    for (const Key* key : InFileOrder(section->keys))
      text.append(key->name + " = " + key->value).append(kLineEnd);
  }
  // A reader heeds the first signature, even one that belongs to a key.
  const bool is_signed = options.with_signature || InUtf8(text) != text;
  return std::string(is_signed ? kSignature : "") + text;
}

IniResult IniDocument::SaveToPath(std::string_view path, SaveOptions options) const {
  return sys::ReplaceFile(path, ToText(options)) ? IniOk : IniFileError;
}
