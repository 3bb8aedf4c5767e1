// An open database of definitions.
//
// It never changes, so any number of threads may ask at once without a lock. What it hands out
// lives as long as it does. Where nothing is found the answer is null.
#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "Utilities/DataLibraryWrapper/DatalibraryBase.h"
#include "Utilities/DataLibraryWrapper/MemberPath.h"

enum class DlBackend { kEDB = 0, kOpenDB = 1 };  // containers, XML

class CVelkDbParser {
 public:
  using Pointer = std::shared_ptr<const CVelkDbParser>;

  // Null when the file can't be read or holds no such database.
  static Pointer LoadFromFile(DlBackend backend, const std::string& path);
  static Pointer LoadFromBuffer(DlBackend backend, const void* data, std::size_t size);
  // For databases that are embedded in the library: all connections share one copy.
  static Pointer LoadEmbedded(DlBackend backend, const void* data, std::size_t size);
  // 0 when LoadFromFile takes the file for a database of its kind.
  static int CheckFile(DlBackend backend, const std::string& path);

  explicit CVelkDbParser(DatalibraryBase content);
  CVelkDbParser(const CVelkDbParser&) = delete;
  CVelkDbParser& operator=(const CVelkDbParser&) = delete;

  // In the order of the file.
  const std::vector<DlDef>& GetAllDefs() const { return content_.definitions; }
  // The first definition of any kind that has the name.
  const DlDef* GetDefByName(std::string_view name) const;
  // The struct, union or enum that the name stands for, also through typedefs.
  const DlDef* GetResolvedDef(std::string_view name, DlKind kind) const;
  const DlDef* GetEnumDef(std::string_view name) const {
    return GetResolvedDef(name, DlKind::kEnum);
  }
  // What a chain of typedefs ends in. `pointer` learns whether a pointer is on the way.
  const DlDef* ResolveTypedef(std::string_view name, bool* pointer = nullptr) const;

  // The enums that number modules, messages and SAPs.
  const DlDef* GetModuleEnumDef() const { return GetEnumDef(content_.module_enum); }
  const DlDef* GetMessageEnumDef() const { return GetEnumDef(content_.message_enum); }
  const DlDef* GetSapEnumDef() const { return GetEnumDef(content_.sap_enum); }

  // A path leads from the start of a struct or union to a member, as in "rx[2].level". The offset
  // is a MemberPathError when there is none; it is all that a second use of a path has to work out.
  const DlMember* GetMemberDefByPath(std::string_view struct_name, std::string_view path,
                                     int* offset) const;
  int GetMemberOffsetByPath(std::string_view struct_name, std::string_view path) const;

  const NvramRecordTypeMap& GetNvramLidTable() const { return content_.nvram_lids; }
  const std::string* GetPlatformInformation(const std::string& name) const;

 private:
  void AddStructBitFields(NVram_ID* lid) const;

  DatalibraryBase content_;
  std::unordered_map<std::string_view, std::vector<const DlDef*>> by_name_;
  mutable MemberPathTable paths_;
};
