#include "BurnkitLib/images/lost_partitions.h"

#include <yaml-cpp/eventhandler.h>

#include <algorithm>
#include <sstream>

#include "BurnkitLib/host/yaml_values.h"

namespace burnkit {
namespace {

// To YAML, a line at the list's left edge that is no item ends the document. What follows is
// another one, which nobody loads. Where that begins is told by this event of the parser alone.
struct DocumentStart : YAML::EventHandler {
  using Mark = YAML::Mark;
  using Anchor = YAML::anchor_t;
  using Style = YAML::EmitterStyle::value;

  void OnDocumentStart(const Mark& start) override { mark = start; }
  void OnDocumentEnd() override {}
  void OnNull(const Mark&, Anchor) override {}
  void OnAlias(const Mark&, Anchor) override {}
  void OnScalar(const Mark&, const std::string&, Anchor, const std::string&) override {}
  void OnSequenceStart(const Mark&, const std::string&, Anchor, Style) override {}
  void OnSequenceEnd() override {}
  void OnMapStart(const Mark&, const std::string&, Anchor, Style) override {}
  void OnMapEnd() override {}

  Mark mark = Mark::null_mark();
};

// Where the first document ends and another begins, with or without "---"; null when none does.
YAML::Mark FindSecondDocument(const std::string& text) {
  std::istringstream stream(text);
  YAML::Parser parser(stream);
  DocumentStart first;
  DocumentStart second;
  parser.HandleNextDocument(first);
  try {
    parser.HandleNextDocument(second);
  } catch (const YAML::Exception& error) {  // it may be any text
    if (second.mark.is_null()) return error.mark;
  }
  return second.mark;
}

bool IsPartition(const YAML::Node& item) {
  return item.IsMap() && item["partition_name"].IsDefined();
}

}  // namespace

// Partitions show by their own keys. A note does no harm, and behind "---" they are meant to belong
// to another layout.
void RefusePartitionsBehindList(const std::string& text) {
  const YAML::Mark end = FindSecondDocument(text);
  if (end.is_null()) return;
  std::istringstream lines(text);
  std::string line;
  for (int number = 0; std::getline(lines, line); ++number) {
    if (number < end.line) continue;
    line.erase(std::min(line.find('#'), line.size()));
    if (line.substr(0, line.find_first_of(" \t\r")) == "---") return;
    if (line.find("partition_") != line.npos) {
      throw YAML::RepresentationException(end, "this belongs to no partition");
    }
  }
}

void RefusePartitionsInHead(const YAML::Node& head) {
  const YAML::Node info = head["info"];
  if (IsPartition(head) || std::ranges::any_of(info, IsPartition)) {
    yaml_values::Refuse(head, "the first partition is no item of the list");
  }
}

}  // namespace burnkit
