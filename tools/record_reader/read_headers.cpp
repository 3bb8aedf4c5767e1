#include <clang-c/Index.h>

#include <algorithm>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <stdexcept>

#include "headers.h"

namespace record_reader {
namespace {

std::string Text(CXString string) {
  const char* text = clang_getCString(string);
  std::string copy = text ? text : "";
  clang_disposeString(string);
  return copy;
}

std::string Name(CXCursor cursor) { return Text(clang_getCursorSpelling(cursor)); }

void VisitChildren(CXCursor cursor, const std::function<void(CXCursor)>& visit) {
  clang_visitChildren(
      cursor,
      [](CXCursor child, CXCursor, CXClientData visit) {
        (*static_cast<const std::function<void(CXCursor)>*>(visit))(child);
        return CXChildVisit_Continue;
      },
      const_cast<std::function<void(CXCursor)>*>(&visit));
}

// The value in a declaration's annotation "word value"; empty for "word" alone.
std::optional<std::string> FindMark(CXCursor cursor, const std::string& word) {
  std::optional<std::string> value;
  VisitChildren(cursor, [&](CXCursor child) {
    if (clang_getCursorKind(child) != CXCursor_AnnotateAttr) return;
    if (Name(child) == word) value = "";
    if (Name(child).starts_with(word + " ")) value = Name(child).substr(word.size() + 1);
  });
  return value;
}

[[noreturn]] void Refuse(CXCursor cursor, const std::string& why) {
  CXFile file;
  unsigned line;
  clang_getSpellingLocation(clang_getCursorLocation(cursor), &file, &line, nullptr, nullptr);
  throw std::runtime_error(Text(clang_getFileName(file)) + ":" + std::to_string(line) +
                           ": error: " + Name(cursor) + ": " + why);
}

bool IsRecord(CXCursor cursor) {
  const CXCursorKind kind = clang_getCursorKind(cursor);
  return kind == CXCursor_StructDecl || kind == CXCursor_UnionDecl;
}

bool IsInNamespace(CXCursor cursor) {
  const CXCursor scope = clang_getCursorSemanticParent(cursor);
  return clang_getCursorKind(scope) == CXCursor_Namespace ||
         (IsRecord(scope) && IsInNamespace(scope));
}

// Also of a struct that has its name from a typedef.
std::string TypeName(CXCursor declaration) {
  const std::string spelling = Text(clang_getTypeSpelling(clang_getCursorType(declaration)));
  return spelling.substr(spelling.rfind(':') + 1);
}

bool IsSigned(CXType type) {
  switch (clang_getCanonicalType(type).kind) {
    case CXType_Char_S:
    case CXType_SChar:
    case CXType_WChar:
    case CXType_Short:
    case CXType_Int:
    case CXType_Long:
    case CXType_LongLong:
      return true;
    default:
      return false;
  }
}

class Reader {
 public:
  Reader(const std::vector<std::string>& headers, bool with_records)
      : headers_(headers), with_records_(with_records) {}

  void ReadScope(CXCursor scope) {
    VisitChildren(scope, [this](CXCursor cursor) {
      if (!IsInGivenHeader(cursor)) return;
      switch (clang_getCursorKind(cursor)) {
        case CXCursor_Namespace:
        case CXCursor_LinkageSpec:
        case CXCursor_UnexposedDecl:  // what clang 14 calls it
          ReadScope(cursor);
          break;
        case CXCursor_StructDecl:
        case CXCursor_UnionDecl:
        case CXCursor_EnumDecl:
          if (with_records_ && clang_isCursorDefinition(cursor) &&
              !clang_Cursor_isAnonymous(cursor)) {
            Define(cursor, nullptr, "");
          }
          break;
        case CXCursor_TypedefDecl:
        case CXCursor_TypeAliasDecl:
          if (IsInNamespace(cursor)) {
            const CXType type = clang_getTypedefDeclUnderlyingType(cursor);
            result_.typedefs.push_back({Name(cursor), ReadType(cursor, type, nullptr)});
          }
          break;
        case CXCursor_FunctionDecl:
          result_.functions.push_back(ReadFunction(cursor));
          result_.exports.push_back(Name(cursor));
          break;
        case CXCursor_VarDecl:
          result_.exports.push_back(Name(cursor));
          break;
        default:
          break;
      }
    });
  }

  Headers Take() { return std::move(result_); }

 private:
  bool IsInGivenHeader(CXCursor cursor) const {
    CXFile file;
    clang_getExpansionLocation(clang_getCursorLocation(cursor), &file, nullptr, nullptr, nullptr);
    const std::string path = "/" + Text(clang_getFileName(file));
    return std::ranges::any_of(
        headers_, [&](const std::string& header) { return path.ends_with("/" + header); });
  }

  // Adds a struct, union or enum behind all that it is made of, and answers its name. One without
  // a name of its own belongs to a member of `owner`.
  std::string Define(CXCursor cursor, const Record* owner, const std::string& member) {
    const auto [known, is_new] = names_.try_emplace(Text(clang_getCursorUSR(cursor)));
    std::string& name = known->second;
    if (!is_new) return name;

    // Definitions do not nest in a database: an inner one bears the name of its scope too.
    std::string spelling = Text(clang_getTypeSpelling(clang_getCursorType(cursor)));
    name = TypeName(cursor);
    if (clang_Cursor_isAnonymous(cursor)) {
      name = member;
      spelling = "std::remove_all_extents_t<decltype(" + owner->spelling + "::" + member + ")>";
    }
    const CXCursor scope = clang_getCursorSemanticParent(cursor);
    if (IsRecord(scope)) name = names_.at(Text(clang_getCursorUSR(scope))) + "_" + name;

    const bool is_message = IsInNamespace(cursor);
    if (!used_names_.insert({name, is_message}).second) {
      Refuse(cursor, "another type is called " + name);
    }
    if (clang_getCursorKind(cursor) == CXCursor_EnumDecl) {
      result_.enums.push_back(ReadEnum(cursor, name, is_message));
    } else {
      result_.records.push_back(ReadRecord(cursor, name, spelling, is_message));
    }
    return name;
  }

  static Function ReadFunction(CXCursor cursor) {
    Function function{
        Name(cursor), Text(clang_getTypeSpelling(clang_getCursorResultType(cursor))), {}};
    for (int i = 0; i < clang_Cursor_getNumArguments(cursor); ++i) {
      const CXCursor argument = clang_Cursor_getArgument(cursor, i);
      function.parameters.push_back(
          {Name(argument), Text(clang_getTypeSpelling(clang_getCursorType(argument)))});
    }
    function.on_handle = FindMark(cursor, "on_handle");
    function.is_hand_written = FindMark(cursor, "hand_written").has_value();
    return function;
  }

  static Enum ReadEnum(CXCursor cursor, const std::string& name, bool is_message) {
    const CXType type = clang_getEnumDeclIntegerType(cursor);
    Enum result{name, is_message, clang_Type_getSizeOf(type), {}};
    VisitChildren(cursor, [&](CXCursor child) {
      if (clang_getCursorKind(child) != CXCursor_EnumConstantDecl) return;
      result.values.push_back(
          {Name(child), clang_getEnumConstantDeclValue(child), FindMark(child, "traced_as")});
    });
    return result;
  }

  Record ReadRecord(CXCursor cursor, const std::string& name, const std::string& spelling,
                    bool is_message) {
    const bool is_union = clang_getCursorKind(cursor) == CXCursor_UnionDecl;
    Record record{
        name, spelling, is_union, is_message, clang_Type_getSizeOf(clang_getCursorType(cursor)),
        {}};
    VisitChildren(cursor, [&](CXCursor child) {
      if (clang_Cursor_isAnonymousRecordDecl(child)) {
        Refuse(cursor, "no path reaches into a struct or union without a member name");
      }
      if (clang_getCursorKind(child) == CXCursor_CXXBaseSpecifier) {
        Refuse(cursor, "no path reaches into a base; give it a member name");
      }
      // A bit field has no address: neither a path nor the table can name it.
      if (clang_getCursorKind(child) == CXCursor_FieldDecl && !clang_Cursor_isBitField(child)) {
        record.members.push_back(ReadMember(child, record));
      }
    });
    for (const Member& member : record.members) {
      CheckCount(cursor, record, member);
      if (is_union && member.secret) {
        Refuse(cursor, "a database can't mark " + member.name + "; mark the whole union");
      }
    }
    return record;
  }

  static void CheckCount(CXCursor cursor, const Record& record, const Member& member) {
    if (member.counted_by.empty()) return;
    const bool found = std::any_of(record.members.begin(), record.members.end(), [&](auto& other) {
      return other.name == member.counted_by && other.type.kind == Kind::kInteger;
    });
    if (!found) Refuse(cursor, "nothing called " + member.counted_by + " counts " + member.name);
  }

  Member ReadMember(CXCursor cursor, const Record& record) {
    Member member{Name(cursor), ReadType(cursor, clang_getCursorType(cursor), &record),
                  clang_Cursor_getOffsetOfField(cursor) / 8};
    VisitChildren(cursor, [&](CXCursor child) {
      if (clang_getCursorKind(child) != CXCursor_AnnotateAttr) return;
      const std::string mark = Name(child);
      const std::string counted_by = "counted_by ";
      if (mark == "secret") member.secret = true;
      if (mark == "capped") member.marks.push_back("kCapped");
      if (mark == "low_bytes") member.marks.push_back("kLowBytes");
      if (mark == "unused") member.marks.push_back("kUnused");
      if (mark.starts_with(counted_by)) member.counted_by = mark.substr(counted_by.size());
    });
    return member;
  }

  // `owner` is the record whose member has this type; null for a typedef.
  Type ReadType(CXCursor cursor, CXType type, const Record* owner) {
    type = clang_getCanonicalType(type);
    Type result;
    result.size = clang_Type_getSizeOf(type);
    while (type.kind == CXType_ConstantArray) {
      result.extents.push_back(clang_getArraySize(type));
      type = clang_getCanonicalType(clang_getArrayElementType(type));
    }
    while (type.kind == CXType_Pointer) {
      ++result.pointers;
      type = clang_getCanonicalType(clang_getPointeeType(type));
    }
    result.is_signed = IsSigned(type);
    result.base_size = clang_Type_getSizeOf(type);
    if (type.kind == CXType_Record || type.kind == CXType_Enum) {
      const CXCursor declaration = clang_getTypeDeclaration(type);
      result.kind = type.kind == CXType_Enum                                 ? Kind::kEnum
                    : clang_getCursorKind(declaration) == CXCursor_UnionDecl ? Kind::kUnion
                                                                             : Kind::kStruct;
      result.is_signed = IsSigned(clang_getEnumDeclIntegerType(declaration));
      result.is_message = IsInNamespace(declaration);
      // What a pointer points to is no part of the record, and may be the record itself.
      result.name =
          result.pointers ? TypeName(declaration) : Define(declaration, owner, Name(cursor));
    } else if (type.kind == CXType_FunctionProto) {
      result.kind = Kind::kFunction;
      --result.pointers;
    } else if (type.kind == CXType_Void) {
      result.kind = Kind::kVoid;
    } else if (type.kind == CXType_Bool) {
      result.kind = Kind::kFlag;
    } else if (type.kind >= CXType_Float && type.kind <= CXType_LongDouble) {
      result.kind = Kind::kFloat;
    } else if (type.kind >= CXType_FirstBuiltin && type.kind <= CXType_LastBuiltin) {
      result.kind = Kind::kInteger;
    } else {
      Refuse(cursor, "a database has no type like " + Text(clang_getTypeSpelling(type)));
    }
    return result;
  }

  const std::vector<std::string>& headers_;  // as #include has them
  const bool with_records_;
  Headers result_;
  std::map<std::string, std::string> names_;  // in the databases, by the compiler's identifier
  std::set<std::pair<std::string, bool>> used_names_;
};

// A message hides the callers' record of its name.
void DropHiddenRecords(Headers& headers) {
  std::set<std::string> messages;
  for (const Record& record : headers.records) {
    if (record.is_message) messages.insert(record.name);
  }
  for (const Typedef& alias : headers.typedefs) {
    if (alias.name != alias.type.name) messages.insert(alias.name);
  }
  std::erase_if(headers.records, [&](const Record& record) {
    return !record.is_message && messages.contains(record.name);
  });

  const auto check = [&](const std::string& user, const Type& type) {
    if (type.is_message || type.pointers != 0 || !messages.contains(type.name)) return;
    throw std::runtime_error("error: " + user + ": the record " + type.name +
                             " is hidden by the message of that name");
  };
  for (const Record& record : headers.records) {
    for (const Member& member : record.members) check(record.name + "." + member.name, member.type);
  }
  for (const Typedef& alias : headers.typedefs) check(alias.name, alias.type);
}

}  // namespace

Headers ReadHeaders(const std::vector<std::string>& headers,
                    const std::vector<std::string>& compiler_options, bool with_records) {
  std::string text;
  for (const std::string& header : headers) text += "#include \"" + header + "\"\n";
  const std::string name = "all_headers.cpp";
  CXUnsavedFile source{name.c_str(), text.data(), text.size()};

  std::vector<const char*> options{"-std=c++20", "-DVELK_RECORD_READER"};
  for (const std::string& option : compiler_options) options.push_back(option.c_str());

  const std::unique_ptr<void, decltype(&clang_disposeIndex)> index(clang_createIndex(0, 0),
                                                                   clang_disposeIndex);
  CXTranslationUnit parsed = nullptr;
  clang_parseTranslationUnit2(index.get(), name.c_str(), options.data(), options.size(), &source, 1,
                              CXTranslationUnit_SkipFunctionBodies, &parsed);
  if (!parsed) throw std::runtime_error("error: the compiler library failed");
  const std::unique_ptr<CXTranslationUnitImpl, decltype(&clang_disposeTranslationUnit)> unit(
      parsed, clang_disposeTranslationUnit);

  std::string errors;
  for (unsigned i = 0; i < clang_getNumDiagnostics(parsed); ++i) {
    const CXDiagnostic diagnostic = clang_getDiagnostic(parsed, i);
    if (clang_getDiagnosticSeverity(diagnostic) >= CXDiagnostic_Error) {
      errors += Text(clang_formatDiagnostic(diagnostic, clang_defaultDiagnosticDisplayOptions()));
      errors += '\n';
    }
    clang_disposeDiagnostic(diagnostic);
  }
  if (!errors.empty()) throw std::runtime_error(errors);

  Reader reader(headers, with_records);
  reader.ReadScope(clang_getTranslationUnitCursor(parsed));
  Headers result = reader.Take();
  DropHiddenRecords(result);
  clang_getInclusions(
      parsed,
      [](CXFile file, CXSourceLocation*, unsigned depth, CXClientData files) {
        if (depth == 0) return;  // the text above
        static_cast<std::vector<std::string>*>(files)->push_back(Text(clang_getFileName(file)));
      },
      &result.files);
  return result;
}

}  // namespace record_reader
