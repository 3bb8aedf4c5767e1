#include "Utilities/Records/member_copy.h"

#include <algorithm>
#include <cstdint>
#include <cstring>
#include <optional>
#include <string>
#include <utility>

#include "CommonUtility/msg_log_entry.h"
#include "MessageDatabase/type_word.h"
#include "Utilities/DataLibraryWrapper/velk_db_parser.h"

namespace {

using records::Kind;
using records::Member;

std::uint64_t ReadNumber(const char* bytes, std::size_t size, bool is_signed) {
  std::uint64_t value = 0;
  std::memcpy(&value, bytes, std::min(size, sizeof value));
  const int unused_bits = 64 - 8 * static_cast<int>(size);
  if (is_signed && unused_bits > 0) {
    value =
        static_cast<std::uint64_t>(static_cast<std::int64_t>(value << unused_bits) >> unused_bits);
  }
  return value;
}

// Whether a number keeps its meaning in so many bytes. Unless both sides are signed, the same bits
// are the same number: -1 may stand for 255.
bool Fits(std::uint64_t value, std::size_t size, bool both_signed) {
  if (size >= sizeof value) return true;
  const std::int64_t from_sign_on = static_cast<std::int64_t>(value) >> (8 * size - 1);
  return from_sign_on == 0 || from_sign_on == -1 || (from_sign_on == 1 && !both_signed);
}

// Elements that wait for a count or a selector beside them.
bool DependsOnOthers(const Member& member) {
  return member.count != nullptr || (member.kind == Kind::kRecord && member.record->is_union);
}

// The bytes of a message, which are written or only read.
class Copy {
 public:
  Copy(const MessageLayout& layout, char* message, std::size_t length, bool fill)
      : layout_(layout), message_(message), length_(length), fill_(fill) {}

  Copied At(std::string_view path, const Values& values) {
    const Member& shape = values.shape();
    const Scope top{layout_.struct_name};
    if (shape.kind == Kind::kRecord && shape.dimensions == 0) {
      RecordAt(path, *shape.record, values.data());
      return outcome_;
    }
    Member member = shape;
    member.name = path;
    Pair pair{.scope = top, .member = member};
    if (!FindPath(&pair)) return outcome_;
    const auto& room = pair.target->declaration.dimensions;
    if (values.is_run() && values.count() > std::size_t(room.front())) {
      Fail(pair, "too short for so many", Copied::kBadCount);
      return outcome_;
    }
    if (!values.is_run() && member.kind != Kind::kRecord && member.dimensions == 1) {
      pair.limit = room.front();
    }
    Array(pair, path, values.data());
    return outcome_;
  }

 private:
  // A struct or union of the message.
  struct Scope {
    std::string_view name;
    std::size_t offset = 0;
    std::string log_path = {};
    bool low_bytes = false;
  };

  // A member of the record and the message's member for it.
  struct Pair {
    const Scope& scope;
    const Member& member;
    const DlMember* target = nullptr;
    std::size_t offset = 0;        // in the message
    std::size_t limit = SIZE_MAX;  // of elements in the last dimension
    std::size_t rows = SIZE_MAX;   // and in the first
    std::optional<std::string_view> arm = {};

    std::size_t Limit(std::size_t dimension) const {
      return std::min(dimension == 0 ? rows : SIZE_MAX,
                      dimension + 1 == member.dimensions ? limit : SIZE_MAX);
    }
    bool IsCounted(std::size_t dimension) const { return Limit(dimension) != SIZE_MAX; }
    std::size_t Wanted(std::size_t dimension) const {
      return std::min<std::size_t>(member.extents[dimension], Limit(dimension));
    }
    bool low_bytes() const { return scope.low_bytes || member.Has(records::kLowBytes); }
  };

  void RecordAt(std::string_view path, const records::Record& record, char* data) {
    if (path.empty()) return Members({layout_.struct_name}, record, data);
    const Scope top{layout_.struct_name};
    const Member member{.name = path};
    Pair pair{.scope = top, .member = member};
    if (!FindPath(&pair)) return;
    if (pair.target->declaration.type_name.empty()) return Fail(pair, "no such struct");
    Members({pair.target->declaration.type_name, pair.offset, LogPath({}, path)}, record, data);
  }

  void Members(const Scope& scope, const records::Record& record, char* data) {
    // A count or a selector may stand behind what it tells of.
    for (const Member& member : record.members) {
      if (fill_ || !DependsOnOthers(member)) OneMember(scope, record, member, data);
    }
    if (fill_) return;
    for (const Member& member : record.members) {
      if (DependsOnOthers(member)) OneMember(scope, record, member, data);
    }
  }

  // `data` is the record that has the member.
  void OneMember(const Scope& scope, const records::Record& record, const Member& member,
                 char* data) {
    if (member.kind == Kind::kPointer || member.Has(records::kUnused)) return;
    Pair pair{.scope = scope, .member = member};
    std::string_view name = member.name;
    bool may_be_missing = false;
    for (const MemberRule& rule : layout_.rules) {
      if (rule.member != member.name || (rule.owner != nullptr && rule.owner != &record)) continue;
      switch (rule.kind) {
        case MemberRule::kLeftOut:
          return;
        case MemberRule::kMayBeMissing:
          may_be_missing = true;
          break;
        case MemberRule::kCalled:
          name = rule.name;
          break;
        case MemberRule::kFirst:
          if (member.dimensions == 0) break;
          if (rule.count > member.Extents().back()) return RefuseCount(pair);
          pair.limit = rule.count;
          break;
        case MemberRule::kFirstRows:
          if (member.dimensions == 0) break;
          if (rule.count > member.Extents().front()) return RefuseCount(pair);
          pair.rows = rule.count;
          break;
        case MemberRule::kArm:
          pair.arm = rule.choose != nullptr ? rule.choose(rule.function, data) : rule.name;
          break;
      }
    }
    if (member.count != nullptr && !TakeCount(data + member.count->offset, &pair)) return;
    if (FindTarget(name, &pair, may_be_missing, record.is_union)) {
      Array(pair, name, data + member.offset);
    }
  }

  // No count that is read stays above its array: callers loop over it.
  bool TakeCount(char* number, Pair* pair) {
    const Member& member = pair->member;
    const bool is_signed = member.count->kind == Kind::kSigned;
    const std::uint64_t told = ReadNumber(number, member.count->size, is_signed);
    const std::uint64_t room = member.Extents().back();
    const bool is_good = told <= room || member.Has(records::kCapped);
    const bool is_negative = is_signed && static_cast<std::int64_t>(told) < 0;
    const std::uint64_t count = is_good && !is_negative ? std::min(told, room) : 0;
    if (!fill_) std::memcpy(number, &count, member.count->size);
    pair->limit = std::min<std::size_t>(pair->limit, count);
    if (!is_good) RefuseCount(*pair);
    return is_good;
  }

  bool FindPath(Pair* pair) {
    const bool may_be_missing = std::ranges::any_of(layout_.rules, [](const MemberRule& rule) {
      return rule.kind == MemberRule::kMayBeMissing && rule.member.empty();
    });
    // What is read by a path is all that the caller wants to know, and would pass for 0.
    return FindTarget(pair->member.name, pair, may_be_missing, !fill_);
  }

  bool FindTarget(std::string_view name, Pair* pair, bool may_be_missing, bool is_needed) {
    int offset;
    pair->target = layout_.database.GetMemberDefByPath(pair->scope.name, name, &offset);
    if (pair->target == nullptr) {
      const bool is_skipped = may_be_missing || (layout_.skip_unknown && !is_needed &&
                                                 IsOneOfAStruct(pair->scope.name, name));
      Fail(*pair, "no such member", is_skipped ? Copied::kAll : Copied::kNotAll);
      return false;
    }
    if (pair->target->declaration.dimensions.size() != pair->member.dimensions) {
      Fail(*pair, "of another type");
      return false;
    }
    pair->offset = pair->scope.offset + offset;
    return true;
  }

  // Some targets know fewer members of a struct than others. But the struct itself, or an arm of a
  // union, is all that a command or an answer says.
  bool IsOneOfAStruct(std::string_view scope, std::string_view missing) const {
    const CVelkDbParser& database = layout_.database;
    if (const std::size_t dot = missing.rfind('.'); dot != missing.npos) {
      int offset;
      const DlMember* const owner =
          database.GetMemberDefByPath(scope, missing.substr(0, dot), &offset);
      if (owner == nullptr) return false;
      scope = owner->declaration.type_name;
    }
    return database.types().FindStruct(scope) != nullptr;
  }

  // Or a single value. `name` is the message's.
  void Array(const Pair& pair, std::string_view name, char* data) {
    Elements(pair, 0, pair.offset, data, LogPath(pair.scope.log_path, name));
  }

  // From one dimension inwards; each side has its own extents.
  void Elements(const Pair& pair, std::size_t dimension, std::size_t offset, char* data,
                const std::string& log_path) {
    const std::span<const std::uint32_t> extents = pair.member.Extents();
    if (dimension == extents.size()) return Element(pair, offset, data, log_path);
    const auto& room = pair.target->declaration.dimensions;
    std::size_t step = pair.target->element_size;
    std::size_t data_step = pair.member.size;
    for (std::size_t inner = dimension + 1; inner < extents.size(); ++inner) {
      step *= room[inner];
      data_step *= extents[inner];
    }
    const std::size_t count = std::min<std::size_t>(pair.Wanted(dimension), room[dimension]);
    if (count < pair.Wanted(dimension)) {
      // Elements that nobody counts are members like others, which a database may lack.
      const bool is_skipped = layout_.skip_unknown && !pair.IsCounted(dimension);
      Fail(pair, "fewer elements", is_skipped ? Copied::kAll : Copied::kNotAll);
    }
    if (dimension + 1 == extents.size() && step == data_step && IsPlain(pair)) {
      if (layout_.log == nullptr) return CopyBytes(pair, offset, data, count * step);
      // The log has them one by one, and must not change what becomes of an array that is cut.
      if (count != 0 && !IsInside(pair, offset, count * step)) return;
    }
    for (std::size_t i = 0; i < count; ++i) {
      Elements(pair, dimension + 1, offset + i * step, data + i * data_step, LogPath(log_path, i));
    }
  }

  void Element(const Pair& pair, std::size_t offset, char* data, const std::string& log_path) {
    const Member& member = pair.member;
    if (member.kind != Kind::kRecord && member.kind != Kind::kFloat) {
      return Number(pair, offset, data, log_path);
    }
    if (member.kind == Kind::kRecord && (!member.record->is_union || pair.arm)) {
      const Scope inner{pair.target->declaration.type_name, offset, log_path, pair.low_bytes()};
      if (inner.name.empty()) return Fail(pair, "of another type");
      if (!member.record->is_union) return Members(inner, *member.record, data);
      if (pair.arm->empty()) return;
      const auto arm = std::ranges::find(member.record->members, *pair.arm, &Member::name);
      if (arm == member.record->members.end()) return Fail(pair, "no such arm");
      return OneMember(inner, *member.record, *arm, data);
    }
    const bool is_integer = pair.target->tag >= 0;
    if (std::cmp_not_equal(pair.target->element_size, member.size) ||
        (is_integer && member.kind == Kind::kFloat)) {
      return Fail(pair, "of another type");
    }
    CopyBytes(pair, offset, data, member.size);
  }

  void Number(const Pair& pair, std::size_t offset, char* data, const std::string& log_path) {
    const DlMember& target = *pair.target;
    const std::size_t size = target.element_size;
    const bool target_signed = (target.type & (type_word::kUnsigned | type_word::kEnum)) == 0;
    const bool data_signed = pair.member.kind == Kind::kSigned;
    if (target.tag < 0 || size == 0 || size > sizeof(std::uint64_t)) {
      return Fail(pair, "of another type");
    }
    if (!IsInside(pair, offset, size)) return;
    std::uint64_t value = fill_ ? ReadNumber(data, pair.member.size, data_signed)
                                : ReadNumber(message_ + offset, size, target_signed);
    if (pair.member.kind == Kind::kFlag) value = value != 0;
    const std::size_t width = fill_ ? size : pair.member.size;
    if (!pair.low_bytes() && !Fits(value, width, target_signed && data_signed)) {
      return Fail(pair, "too narrow for the value");
    }
    std::memcpy(fill_ ? message_ + offset : data, &value, width);
    if (layout_.log == nullptr) return;
    if (target.declaration.description == "secret") {
      layout_.log->AddMember(log_path, "(secret)");
    } else if (data_signed) {
      layout_.log->AddMember(log_path, static_cast<std::int64_t>(value));
    } else {
      layout_.log->AddMember(log_path, value);
    }
  }

  // Numbers of one width that need no look at each.
  static bool IsPlain(const Pair& pair) {
    return pair.target->tag >= 0 &&
           (pair.member.kind == Kind::kSigned || pair.member.kind == Kind::kUnsigned);
  }

  void CopyBytes(const Pair& pair, std::size_t offset, char* data, std::size_t size) {
    if (size == 0 || !IsInside(pair, offset, size)) return;
    if (fill_) {
      std::memcpy(message_ + offset, data, size);
    } else {
      std::memcpy(data, message_ + offset, size);
    }
  }

  // One line is enough for a message that ends too early.
  bool IsInside(const Pair& pair, std::size_t offset, std::size_t size) {
    if (offset <= length_ && size <= length_ - offset) return true;
    if (!std::exchange(has_ended_, true)) Fail(pair, "beyond the message");
    return false;
  }

  void RefuseCount(const Pair& pair) { Fail(pair, "fewer than are counted", Copied::kBadCount); }
  void Fail(const Pair& pair, const char* reason, Copied outcome = Copied::kNotAll) {
    outcome_ = std::max(outcome_, outcome);
    const std::string_view scope = pair.scope.name, name = pair.member.name;
    layout_.trace.Warning().Print("%.*s->%.*s: %s", static_cast<int>(scope.size()), scope.data(),
                                  static_cast<int>(name.size()), name.data(), reason);
  }

  // Nothing is built while nobody reads it.
  std::string LogPath(const std::string& parent, std::string_view name) const {
    if (layout_.log == nullptr) return {};
    return parent.empty() ? std::string(name) : parent + '.' + std::string(name);
  }
  std::string LogPath(const std::string& parent, std::size_t index) const {
    return layout_.log == nullptr ? std::string() : parent + '[' + std::to_string(index) + ']';
  }

  const MessageLayout& layout_;
  char* const message_;
  const std::size_t length_;
  const bool fill_;
  Copied outcome_ = Copied::kAll;
  bool has_ended_ = false;
};

}  // namespace

Copied FillMembers(const MessageLayout& layout, std::span<char> message, std::string_view path,
                   const Values& source) {
  return Copy(layout, message.data(), message.size(), true).At(path, source);
}

Copied GetMembers(const MessageLayout& layout, std::span<const char> message, std::string_view path,
                  const Values& destination) {
  return Copy(layout, const_cast<char*>(message.data()), message.size(), false)
      .At(path, destination);
}

int SizeOfStruct(const CVelkDbParser& database, std::string_view struct_name) {
  const edb::StructDef* definition = database.types().FindStruct(struct_name);
  if (definition == nullptr) definition = database.types().FindUnion(struct_name);
  return definition != nullptr ? definition->size : -1;
}
