#include "Utilities/Records/member_copy.h"

#include <algorithm>
#include <cstdint>
#include <cstring>
#include <string>

#include "MessageDatabase/type_word.h"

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

// The bytes of a message, which are written or only read.
class Copy {
 public:
  Copy(const MessageLayout& layout, char* message, std::size_t length, bool fill)
      : layout_(layout), message_(message), length_(length), fill_(fill) {}

  // `base` is where the struct begins in the message.
  bool Members(std::string_view struct_name, std::size_t base, const records::Record& record,
               char* data, const std::string& log_path) {
    bool complete = true;
    for (const Member& member : record.members) {
      if (member.kind == Kind::kPointer || member.name.starts_with("reserved")) continue;
      // A target that counts more elements than it has loses none.
      const bool may_cut = !fill_ && member.count != nullptr;
      if (!OneMember(struct_name, base, member, data, log_path, may_cut)) complete = false;
    }
    return complete;
  }

  // `may_cut`: the target's array may be the shorter one.
  bool OneMember(std::string_view struct_name, std::size_t base, const Member& member, char* data,
                 const std::string& parent_log_path, bool may_cut = true) {
    int offset;
    const DlMember* const target =
        layout_.database.GetMemberDefByPath(struct_name, member.name, &offset);
    if (target == nullptr || target->declaration.dimensions.size() != member.dimensions) {
      return Lacks(struct_name, member.name, "no such member");
    }
    if (base + offset + target->declaration.size > length_) {
      return Lacks(struct_name, member.name, "beyond the message");
    }
    // A count may stand behind its array.
    if (member.count != nullptr && !fill_) {
      const MessageLayout unlogged{layout_.database, layout_.struct_name, layout_.trace};
      Copy(unlogged, message_, length_, fill_)
          .OneMember(struct_name, base, *member.count, data, {});
    }
    const std::size_t limit = member.count == nullptr ? SIZE_MAX
                                                      : ReadNumber(data + member.count->offset,
                                                                   member.count->size, false);
    const Pair pair{*target, member, struct_name, limit};
    return Elements(pair, 0, base + offset, data + member.offset,
                    LogPath(parent_log_path, member.name)) &&
           (may_cut || !IsCut(pair) || Lacks(struct_name, member.name, "fewer elements"));
  }

  // The members of the struct at a path.
  bool MembersAt(std::string_view path, const records::Record& record, char* data) {
    if (path.empty()) return Members(layout_.struct_name, 0, record, data, {});
    int offset;
    const DlMember* const member =
        layout_.database.GetMemberDefByPath(layout_.struct_name, path, &offset);
    if (member == nullptr || !member->declaration.dimensions.empty() ||
        member->declaration.type_name.empty()) {
      return Lacks(layout_.struct_name, path, "no such struct");
    }
    return Members(member->declaration.type_name, offset, record, data, LogPath({}, path));
  }

 private:
  struct Pair {
    const DlMember& target;
    const Member& member;
    std::string_view struct_name;
    std::size_t limit;  // of elements in the last dimension
  };

  static bool IsCut(const Pair& pair) {
    const std::span<const std::uint32_t> extents = pair.member.Extents();
    for (std::size_t i = 0; i < extents.size(); ++i) {
      const std::size_t wanted =
          std::min<std::size_t>(extents[i], i + 1 == extents.size() ? pair.limit : SIZE_MAX);
      if (wanted > std::size_t(pair.target.declaration.dimensions[i])) return true;
    }
    return false;
  }

  // From one dimension inwards; each side has its own extents.
  bool Elements(const Pair& pair, std::size_t dimension, std::size_t offset, char* data,
                const std::string& log_path) {
    const std::span<const std::uint32_t> extents = pair.member.Extents();
    if (dimension == extents.size()) return Element(pair, offset, data, log_path);
    std::size_t step = pair.target.element_size;
    std::size_t data_step = pair.member.size;
    for (std::size_t inner = dimension + 1; inner < extents.size(); ++inner) {
      step *= pair.target.declaration.dimensions[inner];
      data_step *= extents[inner];
    }
    const bool last = dimension + 1 == extents.size();
    const std::size_t count = std::min({std::size_t{extents[dimension]},
                                        std::size_t(pair.target.declaration.dimensions[dimension]),
                                        last ? pair.limit : SIZE_MAX});
    if (last && step == data_step && IsPlain(pair) && layout_.log == nullptr) {
      CopyBytes(offset, data, count * step);
      return true;
    }
    bool complete = true;
    for (std::size_t i = 0; i < count; ++i) {
      const std::string path = LogPath(log_path, i);
      if (!Elements(pair, dimension + 1, offset + i * step, data + i * data_step, path)) {
        complete = false;
      }
    }
    return complete;
  }

  bool Element(const Pair& pair, std::size_t offset, char* data, const std::string& log_path) {
    const std::size_t size = pair.target.element_size;
    if (pair.member.kind == Kind::kRecord && !pair.member.record->is_union) {
      return Members(pair.target.declaration.type_name, offset, *pair.member.record, data,
                     log_path);
    }
    if (pair.member.kind == Kind::kRecord || pair.member.kind == Kind::kFloat) {
      const bool is_integer = pair.target.tag >= 0;
      if (size != pair.member.size || (is_integer && pair.member.kind == Kind::kFloat)) {
        return Lacks(pair.struct_name, pair.member.name, "of another type");
      }
      CopyBytes(offset, data, size);
      return true;
    }
    return Number(pair, offset, data, log_path);
  }

  bool Number(const Pair& pair, std::size_t offset, char* data, const std::string& log_path) {
    const std::size_t size = pair.target.element_size;
    const bool target_signed = (pair.target.type & (type_word::kUnsigned | type_word::kEnum)) == 0;
    const bool data_signed = pair.member.kind == Kind::kSigned;
    if (pair.target.tag < 0 || size == 0 || size > sizeof(std::uint64_t)) {
      return Lacks(pair.struct_name, pair.member.name, "of another type");
    }
    std::uint64_t value = fill_ ? ReadNumber(data, pair.member.size, data_signed)
                                : ReadNumber(message_ + offset, size, target_signed);
    if (pair.member.kind == Kind::kFlag) value = value != 0;
    if (!Fits(value, fill_ ? size : pair.member.size, target_signed && data_signed)) {
      Warn(pair.struct_name, pair.member.name, "too narrow for the value");
      return false;
    }
    std::memcpy(fill_ ? message_ + offset : data, &value, fill_ ? size : pair.member.size);
    if (layout_.log != nullptr) {
      if (pair.target.declaration.description == "secret") {
        layout_.log->AddMember(log_path, "(secret)");
      } else if (data_signed) {
        layout_.log->AddMember(log_path, static_cast<std::int64_t>(value));
      } else {
        layout_.log->AddMember(log_path, value);
      }
    }
    return true;
  }

  // Numbers of one width that need no look at each.
  static bool IsPlain(const Pair& pair) {
    return pair.target.tag >= 0 &&
           (pair.member.kind == Kind::kSigned || pair.member.kind == Kind::kUnsigned);
  }

  void CopyBytes(std::size_t offset, char* data, std::size_t size) {
    if (fill_) {
      std::memcpy(message_ + offset, data, size);
    } else {
      std::memcpy(data, message_ + offset, size);
    }
  }

  bool Lacks(std::string_view struct_name, std::string_view path, const char* reason) const {
    Warn(struct_name, path, reason);
    return layout_.skip_unknown;
  }
  void Warn(std::string_view struct_name, std::string_view path, const char* reason) const {
    layout_.trace.Warning().Print("%.*s->%.*s: %s", static_cast<int>(struct_name.size()),
                                  struct_name.data(), static_cast<int>(path.size()), path.data(),
                                  reason);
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
};

// Copy writes only to the side that it is told to.
char* Bytes(const void* data) { return static_cast<char*>(const_cast<void*>(data)); }

}  // namespace

bool FillMembers(const MessageLayout& layout, std::span<char> message, std::string_view path,
                 const records::Record& record, const void* source) {
  return Copy(layout, message.data(), message.size(), true).MembersAt(path, record, Bytes(source));
}

bool GetMembers(const MessageLayout& layout, std::span<const char> message, std::string_view path,
                const records::Record& record, void* destination) {
  return Copy(layout, Bytes(message.data()), message.size(), false)
      .MembersAt(path, record, Bytes(destination));
}

bool FillMemberField(const MessageLayout& layout, std::span<char> message, const Member& number,
                     const void* source) {
  return Copy(layout, message.data(), message.size(), true)
      .OneMember(layout.struct_name, 0, number, Bytes(source), {});
}

bool GetMemberField(const MessageLayout& layout, std::span<const char> message,
                    const Member& number, void* destination) {
  return Copy(layout, Bytes(message.data()), message.size(), false)
      .OneMember(layout.struct_name, 0, number, Bytes(destination), {});
}
