#include "Utilities/DataLibraryWrapper/odb/open_db_path.h"

#include <cstdlib>
#include <limits>
#include <string>
#include <vector>

#include "System/system.h"
#include "System/text.h"

namespace odb {
namespace {

PathError Refuse(PathError error, const std::string& why) {
  sys::DebugOutput("Error: " + why + "\n");
  return error;
}

// "tab[1][2]"
bool ParseComponent(std::string_view text, std::string* name, std::vector<std::int64_t>* indices) {
  *name = text.substr(0, text.find('['));
  for (std::string_view rest = text.substr(name->size()); rest.size() > 1;) {
    const std::string group(rest.substr(1, rest.find('[', 1) - 1));
    if (!group.ends_with(']')) return false;
    indices->push_back(std::strtoll(group.c_str(), nullptr, 10));
    rest.remove_prefix(group.size() + 1);
  }
  return !text.empty();
}

}  // namespace

std::int32_t FollowPath(const edb::TypeEnvironment& types, std::string_view type_name,
                        std::string_view path, edb::Declaration* element) {
  std::int64_t offset = 0;
  std::int64_t room = std::numeric_limits<std::int32_t>::max();  // for the type at that offset
  while (true) {
    const std::string type(type_name);
    const edb::StructDef* owner = types.FindStruct(type);
    if (owner == nullptr) owner = types.FindUnion(type);
    if (owner == nullptr && !types.FindTypedef(type) && !types.FindEnum(type)) {
      return Refuse(kNoType, type + " is not a type");
    }
    if (owner == nullptr || owner->size > room) {
      return Refuse(kNoAggregate, type + " is not a struct/union");
    }

    const std::string component(path.substr(0, path.find('.')));
    const bool is_last = component.size() == path.size();
    std::string name;
    std::vector<std::int64_t> indices;
    if (!ParseComponent(component, &name, &indices)) {
      return Refuse(kMalformed, "incorrect format (" + component + ")");
    }
    const edb::Declaration* const member = owner->FindMember(name);
    if (member == nullptr) {
      return Refuse(kNoMember, "There is no field(" + name + ") in struct(" + type + ")");
    }
    if (indices.size() != member->dimensions.size()) {
      if (!indices.empty()) return Refuse(kNoMember, "array dimension doesn't match ");
      if (!is_last) {
        return Refuse(kIndicesMissing, "The array dimension of the parent should be defined ");
      }
    }

    offset += member->offset;
    room = member->size;
    for (std::size_t i = 0; i < indices.size(); ++i) {
      const std::int32_t extent = member->dimensions[i];
      if (indices[i] < 0 || indices[i] >= extent) {
        return Refuse(kOutOfRange,
                      sys::Format("The array index(%ld) is out of bound(%d) ", indices[i], extent));
      }
      room /= extent;
      offset += indices[i] * room;
    }
    if (is_last) {
      if (element == nullptr) return static_cast<std::int32_t>(offset);
      *element = *member;
      for (std::size_t i = 0; i < indices.size(); ++i) element->DropFirstDimension();
      return static_cast<std::int32_t>(offset);
    }
    const edb::Declaration* const inner = types.ResolveType(*member);
    if (inner != nullptr && inner->PointerLevel() > 0) {
      return Refuse(kNoAggregate, name + " is not a struct/union");
    }
    type_name = member->type_name;
    path.remove_prefix(component.size() + 1);
  }
}

}  // namespace odb
