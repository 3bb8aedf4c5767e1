// Members of messages: written by name, beside the same through protobuf's reflection.
#include <benchmark/benchmark.h>
#include <google/protobuf/descriptor.h>
#include <google/protobuf/descriptor.pb.h>
#include <google/protobuf/dynamic_message.h>

#include <memory>
#include <string>
#include <vector>

#include "Utilities/DataLibraryWrapper/velk_dl_wrapper.h"
#include "Utilities/Records/library_resource.h"

namespace {

constexpr int kMembers = 1000;
constexpr int kWrites = 50'000;

// A struct of a thousand integers, and a table of as many records.
std::string LargeDatabase(const std::vector<std::string>& names) {
  std::string xml = "<DB version=\"1.0\"><Structs><Struct name=\"LARGE_REQ\" size=\"4000\">";
  for (std::size_t i = 0; i < names.size(); ++i) {
    xml += "<Field type=\"int\" size=\"4\" name=\"" + names[i] + "\" offset=\"" +
           std::to_string(4 * i) + "\"/>";
  }
  return xml +
         "</Struct><Struct name=\"TABLE_REQ\" size=\"4000\"><Field name=\"table\" type=\"struct\" "
         "type_name=\"record\" array_sizes=\"1000\" offset=\"0\" size=\"4000\"/></Struct>"
         "<Struct name=\"record\" size=\"4\"><Field name=\"level\" type=\"int\" size=\"4\"/>"
         "</Struct></Structs></DB>";
}

std::vector<std::string> Names(const char* before, const char* behind) {
  std::vector<std::string> names;
  for (int i = 0; i < kMembers; ++i) names.push_back(before + std::to_string(i) + behind);
  return names;
}

class Link : public CVelkDlHandle {
 public:
  const CVelkDbParser* GetPrimitiveDbParser() const override { return database_.get(); }

 private:
  const CVelkDbParser::Pointer database_ =
      CVelkDbParser::LoadFromBuffer(LargeDatabase(Names("rx_member_", "")));
};

void WriteMembers(benchmark::State& state, const std::vector<std::string>& paths,
                  const char* struct_name) {
  static const Link link;
  const CVelkDlWrapper wrapper(&link);
  std::vector<char> buffer(4 * kMembers);
  for (auto _ : state) {
    for (int i = 0; i < kWrites; ++i) {
      if (wrapper.FillMemberField(buffer.data(), buffer.size(), paths[i % kMembers].c_str(),
                                  struct_name, i) != 0) {
        state.SkipWithError("not written");
      }
    }
    benchmark::ClobberMemory();
  }
  state.SetItemsProcessed(state.iterations() * kWrites);
}

void BM_WriteMembers(benchmark::State& state) {
  WriteMembers(state, Names("rx_member_", ""), "LARGE_REQ");
}
BENCHMARK(BM_WriteMembers)->Unit(benchmark::kMillisecond)->ThreadRange(1, 4)->UseRealTime();

void BM_WriteMembersOfATable(benchmark::State& state) {
  WriteMembers(state, Names("table[", "].level"), "TABLE_REQ");
}
BENCHMARK(BM_WriteMembersOfATable)->Unit(benchmark::kMillisecond);

// A message with fields of the same names.
class ProtobufTwin {
 public:
  explicit ProtobufTwin(const std::vector<std::string>& names) {
    google::protobuf::FileDescriptorProto file;
    file.set_name("twin.proto");
    file.set_syntax("proto3");
    auto* type = file.add_message_type();
    type->set_name("Twin");
    for (const std::string& name : names) {
      auto* field = type->add_field();
      field->set_name(name);
      field->set_number(type->field_size());
      field->set_label(google::protobuf::FieldDescriptorProto::LABEL_OPTIONAL);
      field->set_type(google::protobuf::FieldDescriptorProto::TYPE_INT32);
    }
    message_.reset(factory_.GetPrototype(pool_.BuildFile(file)->message_type(0))->New());
  }

  void SetInt32(const std::string& name, int value) {
    const auto* field = message_->GetDescriptor()->FindFieldByName(name);
    message_->GetReflection()->SetInt32(message_.get(), field, value);
  }

 private:
  google::protobuf::DescriptorPool pool_;
  google::protobuf::DynamicMessageFactory factory_;
  std::unique_ptr<google::protobuf::Message> message_;
};

void BM_WriteMembersByProtobufReflection(benchmark::State& state) {
  const std::vector<std::string> names = Names("rx_member_", "");
  ProtobufTwin twin(names);
  for (auto _ : state) {
    for (int i = 0; i < kWrites; ++i) twin.SetInt32(names[i % kMembers], i);
    benchmark::ClobberMemory();
  }
  state.SetItemsProcessed(state.iterations() * kWrites);
}
BENCHMARK(BM_WriteMembersByProtobufReflection)->Unit(benchmark::kMillisecond);

void OpenModemDatabase(benchmark::State& state, LibraryResourceId form) {
  const std::string_view stored = LibraryResource(form);
  for (auto _ : state) benchmark::DoNotOptimize(CVelkDbParser::LoadFromBuffer(stored));
  state.counters["bytes"] = static_cast<double>(stored.size());
}
BENCHMARK_CAPTURE(OpenModemDatabase, Container, kModemDatabase)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(OpenModemDatabase, Xml, kModemDatabaseXml)->Unit(benchmark::kMicrosecond);

}  // namespace
