// Reads the NVRAM records that an XML database describes.
#pragma once

#include <string>
#include <string_view>
#include <unordered_map>

#include "MessageDatabase/nvram_record.h"
#include "MessageDatabase/type_environment.h"

struct _xmlNode;

namespace odb {

class NvramReader {
 public:
  // Takes what an element of a section says about NVRAM. Of two LIDs that share a name, the first
  // counts.
  void Read(std::string_view section, const _xmlNode* element);

  // Gives each LID the bit fields of the struct that lays out its records.
  NvramRecordTypeMap Finish(const edb::TypeEnvironment& types);

 private:
  NvramRecordTypeMap lids_;
  std::unordered_map<std::string, NVram_ID::BitMap> struct_bit_fields_;
};

}  // namespace odb
