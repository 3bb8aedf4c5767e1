// The time to open a database, and how fast members are found by name and by path beside protobuf's
// reflection.
#include <benchmark/benchmark.h>

#include <memory>
#include <string>
#include <vector>

#include "MessageDatabase/Edb/edb.h"
#include "request.pb.h"

namespace {

using namespace edb;
using google::protobuf::Descriptor;
using google::protobuf::FieldDescriptor;
using google::protobuf::Message;

constexpr int kBands = 8;

// The message as a struct: 32-bit integers, nested structs, arrays of `kBands`.
void AddStruct(TypeEnvironment& types, const Descriptor& message) {
  StructDef definition;
  definition.name = message.name();
  for (int i = 0; i < message.field_count(); ++i) {
    const FieldDescriptor& field = *message.field(i);
    Declaration member;
    member.name = field.name();
    member.offset = definition.size;
    member.word = type_word::kInt;
    member.size = 4;
    if (const Descriptor* inner = field.message_type()) {
      AddStruct(types, *inner);
      member.word = type_word::kStruct;
      member.type_name = inner->name();
      member.size = types.structs[inner->name()].size;
    }
    if (field.is_repeated()) {
      member.word += 1u << type_word::kDimensionShift;
      member.dimensions = {kBands};
      member.size *= kBands;
    }
    definition.size += member.size;
    definition.members.push_back(std::move(member));
  }
  types.structs[message.name()] = std::move(definition);
}

// As many definitions as a modem's database of messages has.
DatabaseImage MakeImage() {
  DatabaseImage image;
  TypeEnvironment& types = image.Environment(0);
  AddStruct(types, *bench::Request::descriptor());
  for (int i = 0; i < 10000; ++i) {
    const std::string number = std::to_string(i);
    StructDef definition = types.structs["Request"];
    definition.name = "module_" + number + "_request_struct";
    definition.members.resize(3 + i % 15);
    types.structs[definition.name] = std::move(definition);
    Declaration alias;
    alias.word = type_word::kStruct;
    alias.type_name = "module_" + number + "_request_struct";
    types.typedefs["module_" + number + "_request_t"] = std::move(alias);
    EnumDef& numbers = types.enums.definitions["module_" + number + "_state_enum"];
    for (int item = 0; item < 5; ++item) {
      numbers.items.push_back({"MODULE_" + number + "_STATE_" + std::to_string(item), item});
    }
  }
  types.enums.RebuildEnumerators();
  return image;
}

const std::string& StoredDatabase() {
  static const std::string stored = [] {
    DatabaseHandle database;
    database.image = MakeImage();
    return *WriteDatabase(database);
  }();
  return stored;
}

DatabaseHandle* Open() {
  return EdbOpenDatabaseBuffer(StoredDatabase().data(), StoredDatabase().size());
}

DatabaseHandle* OpenOnce() {
  static DatabaseHandle* const database = Open();
  return database;
}

std::vector<std::string> NumberNames() {
  std::vector<std::string> names;
  const Descriptor& message = *bench::Request::descriptor();
  for (int i = 0; i < message.field_count(); ++i) {
    if (message.field(i)->message_type() == nullptr) names.push_back(message.field(i)->name());
  }
  return names;
}

void OpenDatabase(benchmark::State& state) {
  StoredDatabase();
  for (auto _ : state) EdbCloseDatabase(Open());
  state.counters["bytes"] = static_cast<double>(StoredDatabase().size());
}
BENCHMARK(OpenDatabase)->Unit(benchmark::kMillisecond);

// --- A number in a struct, by its name ---

void SetByName(benchmark::State& state) {
  DatabaseHandle* database = OpenOnce();
  const std::vector<std::string> names = NumberNames();
  StructDef* definition = EdbFindStructDef(database, 0, "Request", kStructKind);
  std::vector<char> buffer(EdbGetStructDefSize(definition));
  std::int32_t value = 0;
  for (auto _ : state) {
    for (const std::string& name : names) {
      ++value;
      EdbWriteMemberValue(EdbFindStructDefMember(definition, name.c_str()), buffer.data(),
                          kEdbInt32, &value, true, database);
    }
    benchmark::ClobberMemory();
  }
  state.SetItemsProcessed(state.iterations() * static_cast<std::int64_t>(names.size()));
}
BENCHMARK(SetByName);

void SetByNameProtobuf(benchmark::State& state) {
  const std::vector<std::string> names = NumberNames();
  bench::Request request;
  std::int32_t value = 0;
  for (auto _ : state) {
    for (const std::string& name : names) {
      ++value;
      request.GetReflection()->SetInt32(&request, request.GetDescriptor()->FindFieldByName(name),
                                        value);
    }
    benchmark::ClobberMemory();
  }
  state.SetItemsProcessed(state.iterations() * static_cast<std::int64_t>(names.size()));
}
BENCHMARK(SetByNameProtobuf);

// --- A number in a struct in an array, by its path from the name of the outermost struct on ---

void SetByPath(benchmark::State& state) {
  DatabaseHandle* database = OpenOnce();
  std::vector<char> buffer(
      EdbGetStructDefSize(EdbFindStructDef(database, 0, "Request", kStructKind)));
  std::int32_t value = 0;
  for (auto _ : state) {
    ++value;
    const std::int32_t offset =
        EdbGetMemberOffset(database, "Request", "band[5].gain", 0, kStructKind);
    std::memcpy(buffer.data() + offset, &value, sizeof(value));
    benchmark::ClobberMemory();
  }
  state.SetItemsProcessed(state.iterations());
}
BENCHMARK(SetByPath);

void SetByPathProtobuf(benchmark::State& state) {
  bench::Request request;
  for (int i = 0; i < kBands; ++i) request.add_band();
  const std::string outer_name = "band", inner_name = "gain";
  std::int32_t value = 0;
  for (auto _ : state) {
    ++value;
    const FieldDescriptor* outer = request.GetDescriptor()->FindFieldByName(outer_name);
    Message* band = request.GetReflection()->MutableRepeatedMessage(&request, outer, 5);
    band->GetReflection()->SetInt32(band, band->GetDescriptor()->FindFieldByName(inner_name),
                                    value);
    benchmark::ClobberMemory();
  }
  state.SetItemsProcessed(state.iterations());
}
BENCHMARK(SetByPathProtobuf);

}  // namespace
