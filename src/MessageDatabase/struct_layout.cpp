#include "MessageDatabase/struct_layout.h"

#include <algorithm>
#include <bit>
#include <limits>
#include <unordered_map>
#include <vector>

namespace edb {
namespace {

// The places of pointers and of the largest member alignment in the settings.
constexpr int kPointer = 8;
constexpr int kLargest = 9;

constexpr std::int64_t kLargestSize = std::numeric_limits<std::int32_t>::max();

struct Extent {
  std::int64_t size = -1;  // -1 for a type that can't be laid out
  std::int64_t alignment = 0;
};

std::int64_t RoundUp(std::int64_t size, std::int64_t alignment) {
  return alignment > 0 ? (size + alignment - 1) / alignment * alignment : size;
}

void Assign(const Extent& extent, auto& target) {
  target.size = static_cast<std::int32_t>(extent.size);
  target.alignment = static_cast<std::int8_t>(extent.alignment);
}

class Layouter {
 public:
  Layouter(TypeEnvironment& environment, const EnumSizeRule& enum_size)
      : environment_(environment), enum_size_(enum_size) {}

  void Run() {
    for (auto& [name, definition] : environment_.enums.definitions) {
      definition.size = enum_size_(name, definition);
    }
    for (auto* table : {&environment_.structs, &environment_.unions}) {
      for (auto& [name, definition] : *table) {
        aggregates_[&definition].is_union = table == &environment_.unions;
        definition.size = 0;  // findable, whatever it was
      }
    }
    for (auto* table : {&environment_.structs, &environment_.unions}) {
      for (auto& [name, definition] : *table) LayOutWithParts(&definition);
    }

    for (auto& [name, type] : environment_.typedefs) Assign(Measure(type), type);
    for (auto& [id, body] : environment_.messages) Assign(Measure(body), body);
    for (auto& [name, definition] : environment_.enums.definitions) {
      Assign(Measure(definition.declaration), definition.declaration);
    }
  }

 private:
  enum class State { kWaiting, kOpen, kDone };
  struct Aggregate {
    bool is_union = false;
    State state = State::kWaiting;
    std::size_t next_member = 0;
  };

  // Structs may nest deeper than a thread's stack, so the way down is a list.
  void LayOutWithParts(StructDef* outermost) {
    std::vector<StructDef*> open = {outermost};
    while (!open.empty()) {
      StructDef* definition = open.back();
      Aggregate& aggregate = aggregates_[definition];
      if (aggregate.state == State::kWaiting) {
        aggregate.state = State::kOpen;
        definition->size = -1;  // what a struct that holds itself finds
      }
      StructDef* part = nullptr;
      while (part == nullptr && aggregate.state == State::kOpen &&
             aggregate.next_member < definition->members.size()) {
        part = WaitingPart(definition->members[aggregate.next_member++]);
      }
      if (part != nullptr) {
        open.push_back(part);
        continue;
      }
      if (aggregate.state == State::kOpen) LayOut(*definition, aggregate.is_union);
      aggregate.state = State::kDone;
      open.pop_back();
    }
  }

  // The struct or union that a declaration consists of, when it has no layout yet.
  StructDef* WaitingPart(const Declaration& declaration) {
    const Declaration* type = environment_.ResolveType(declaration);
    if (type == nullptr || type->PointerLevel() > 0) return nullptr;
    const StructDef* part = FindPart(*type);
    if (part == nullptr || aggregates_[part].state != State::kWaiting) return nullptr;
    return const_cast<StructDef*>(part);  // of our own environment
  }

  const StructDef* FindPart(const Declaration& type) const {
    if (type.IsStruct()) return environment_.FindStruct(type.type_name);
    return type.IsUnion() ? environment_.FindUnion(type.type_name) : nullptr;
  }

  void LayOut(StructDef& definition, bool is_union) {
    const std::int64_t limit = environment_.settings.alignments[kLargest];
    Extent whole{0, 0};
    bool fits = true;
    for (Declaration& member : definition.members) {
      Extent extent = Measure(member);
      if (!is_union) extent.alignment = std::min(extent.alignment, limit);
      const std::int64_t offset = is_union ? 0 : RoundUp(whole.size, extent.alignment);
      whole.alignment = std::max(whole.alignment, extent.alignment);
      whole.size = std::max(whole.size, offset + extent.size);
      fits = fits && extent.size >= 0 && whole.size <= kLargestSize;
      member.offset = fits ? static_cast<std::int32_t>(offset) : 0;
      Assign(extent, member);
    }
    whole.size = RoundUp(whole.size, whole.alignment);
    if (!fits || whole.size > kLargestSize) whole.size = -1;
    Assign(whole, definition);
  }

  Extent Measure(const Declaration& declaration) const {
    const Declaration* const end = environment_.ResolveType(declaration);
    if (end == nullptr) return {};
    Extent extent = MeasureOne(*end);
    if (extent.size < 0) return {};
    // A typedef may stand for an array itself.
    for (const Declaration* type = &declaration;;
         type = environment_.FindTypedef(type->type_name)) {
      for (const std::int32_t dimension : type->dimensions) {
        if (dimension < 0 || __builtin_mul_overflow(extent.size, dimension, &extent.size))
          return {};
      }
      if (type == end) return extent.size > kLargestSize ? Extent{} : extent;
    }
  }

  Extent MeasureOne(const Declaration& type) const {
    const auto& settings = environment_.settings;
    const std::uint32_t kind = type.word & type_word::kKinds;
    if (type.PointerLevel() > 0 || (type.word & type_word::kFunctionPointer) != 0) {
      return {settings.sizes[kPointer], settings.alignments[kPointer]};
    }
    if (!std::has_single_bit(kind)) return {};
    if ((kind & type_word::kBasicTypes) != 0) {
      const int place = std::countr_zero(kind) - std::countr_zero(type_word::kChar);
      return {settings.sizes[place], settings.alignments[place]};
    }
    if (type.IsEnum()) {
      const EnumDef* definition = environment_.FindEnum(type.type_name);
      return definition == nullptr ? Extent{} : Extent{definition->size, definition->size};
    }
    const StructDef* definition = FindPart(type);
    return definition == nullptr ? Extent{} : Extent{definition->size, definition->alignment};
  }

  TypeEnvironment& environment_;
  const EnumSizeRule& enum_size_;
  std::unordered_map<const StructDef*, Aggregate> aggregates_;
};

}  // namespace

std::uint8_t RawTableEnumSize(std::string_view name, const EnumDef&) {
  return name == "module_type" || name == "msg_type" || name == "sap_type" ? 2 : 4;
}

std::uint8_t DeclaredEnumSize(std::string_view, const EnumDef& definition) {
  return definition.size;
}

void LayOutTypes(TypeEnvironment& environment, const EnumSizeRule& enum_size) {
  Layouter(environment, enum_size).Run();
}

}  // namespace edb
