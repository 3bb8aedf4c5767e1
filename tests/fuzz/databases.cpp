// Message databases in each of their forms, as a target or a user brings them. What a container
// packs and enciphers is also read bare, by the reader that the first byte chooses.
#include "MessageDatabase/Edb/edb.h"
#include "MessageDatabase/damage.h"
#include "MessageDatabase/extension_codec.h"
#include "MessageDatabase/image_codec.h"
#include "MessageDatabase/plain_container.h"
#include "MessageDatabase/raw_tables.h"
#include "MessageDatabase/sample_image.h"
#include "MessageDatabase/type_word.h"
#include "Utilities/DataLibraryWrapper/datalibrary_base.h"
#include "fuzz/harness.h"

namespace {

enum Form : char { kWhole, kBody5, kBody7, kRawTables, kExtension, kForms };

void Use(edb::DatabaseHandle& database) {
  Walk(database);
  char text[16];
  DLGetPlatformInformation(&database, "PLATFORM", text, sizeof text);
}

void UseImage(std::optional<edb::DatabaseImage> image) {
  if (!image) return;
  edb::DatabaseHandle database;
  database.image = std::move(*image);
  FinishLoading(database);
  Use(database);
}

}  // namespace

int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  if (size == 0) return 0;
  const std::string_view bytes = TextOf(data, size).substr(1);
  switch (data[0] % kForms) {
    case kWhole:
      if (edb::DatabaseHandle* const database = DLOpenDBFromBuffer(bytes.data(), bytes.size())) {
        Use(*database);
        DLCloseDB(database);
      }
      break;
    case kBody5:
      UseImage(edb::DecodeImage(bytes, {5, 0}));
      break;
    case kBody7:
      UseImage(edb::DecodeImage(bytes, {7, 1}));
      break;
    case kRawTables: {
      edb::DatabaseImage image;
      if (edb::ReadRawTables(bytes, edb::kRawTableVersion, &image)) UseImage(std::move(image));
      break;
    }
    case kExtension:
      edb::DecodeExtension(bytes);
  }
  return 0;
}

std::vector<std::string> Seeds() {
  const edb::DatabaseImage older = MakeSampleImage({5, 0}), newer = MakeSampleImage({7, 1});
  edb::ExtensionRecord extension;
  extension.tables[1][-5].map_a[-1] = "a";
  extension.attributes["A"]["k"] = "v";
  edb::DatabaseImage types;
  types.Environment(0).structs["S"] = MakeStruct("S", 4, {MakeMember(type_word::kInt, "i", 0, 4)});
  const std::string xml = R"(<?xml version="1.0"?><DB version="1.0"><Structs>
 <Struct name="s" size="8"><Field name="a" type="short" array_sizes="2,1" offset="0" size="4"/>
  <Field name="u" type="union" type_name="u" offset="4" size="4"/></Struct></Structs>
 <Unions><Union name="u" size="4"><Field name="b" type="enum" type_name="e" size="1"/></Union>
 </Unions><Enums><Enum name="e" size="1"><Enumerator key="ON" value="3"/></Enum></Enums>
 <Typedefs><Typedef name="t" size="8" defined_type="struct" defined_type_name="s"/></Typedefs>
 <NVRAM_LIDs><NVRAM_LID name="L" id="4660" record_count="2" version="3" type_name="s"
  is_struct="true"/></NVRAM_LIDs></DB>)";
  std::vector<std::string> seeds;
  for (const auto& [form, bytes] : std::initializer_list<std::pair<Form, std::string>>{
           {kWhole, edb::WritePlainImage(older).value()},
           {kWhole, xml},
           {kBody5, edb::EncodeImage(older, {5, 0}).value()},
           {kBody7, edb::EncodeImage(newer, {7, 1}).value()},
           {kRawTables, edb::WriteRawTables(types).value()},
           {kExtension, edb::EncodeExtension(extension)}}) {
    seeds.push_back(std::string(1, form) + bytes);
  }
  return seeds;
}
