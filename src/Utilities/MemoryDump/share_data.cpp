#include "Utilities/MemoryDump/share_data.h"

#include <algorithm>
#include <utility>

#include "Utilities/DataLibraryWrapper/number_field.h"

ShareData::ShareData(const HandleTrace& trace, CVelkDbParser::Pointer database,
                     CommandSender sender, std::function<bool()> is_canceled,
                     std::uint32_t timeout_ms)
    : log_(trace),
      database_(std::move(database)),
      sender_(std::move(sender)),
      is_canceled_(std::move(is_canceled)),
      timeout_ms_(timeout_ms),
      commands_(log_, *database_),
      swla_(log_, *database_),
      reports_(log_, *database_) {}

// The modules and the service access point are never used: they tell a software that can dump.
bool ShareData::OnDumpBegin(const std::string& path) {
  const edb::TypeEnvironment& types = database_->types();
  return log_.Check(!path.empty(), "share_data->dump_file_path is empty") &&
         log_.Check(file_.OnDumpBegin(path), "dump_file_handle == NULL") &&
         HasMembers(IlmQueue::kHeader, {"src_mod_id", "dest_mod_id", "sap_id", "msg_id",
                                        "local_len", "peer_len", "local_addr", "peer_addr"}) &&
         log_.Check(reports_.IsBound(), "wrong ilm_header_struct_def.headerSize") &&
         HasValues(types.ModuleTypeEnum(), "module_enum", {"MOD_DHL_READER", "MOD_DHL"}) &&
         HasValues(types.SapTypeEnum(), "sap_enum", {"INVALID_SAP"}) &&
         HasValues(types.MsgTypeEnum(), "message_enum",
                   {kRangeReport.message, kMemoryReport.message, kSwlaHeaderReport.message}) &&
         commands_.IsBound() && HasMembers(kRangeReport.layout, {"mem_type_num"}) &&
         HasMembers(kMemoryReport.layout, {"token", "address", "length", "mem_type"});
}

bool ShareData::HasMembers(const char* struct_name, Names members) const {
  if (!log_.Found(database_->types().FindStruct(struct_name) != nullptr, struct_name)) return false;
  for (const char* const member : members) {
    if (!log_.Found(NumberField(*database_, struct_name, member).known(), member)) return false;
  }
  return true;
}

bool ShareData::HasValues(const edb::EnumDef* values, const char* enum_name, Names names) const {
  if (!log_.Found(values != nullptr, enum_name)) return false;
  for (const char* const name : names) {
    if (!log_.Found(values->ValueOf(name) != nullptr, name)) return false;
  }
  return true;
}

bool ShareData::SendCommand(std::string_view command) {
  reports_.Clear();
  return !IsCanceled() && sender_(command);
}

std::optional<IlmStruct> ShareData::NextReport(const DumpReport& kind) {
  constexpr std::uint32_t kSliceMs = 50;  // nobody announces a caller's cancel
  const edb::EnumItem* const id = database_->types().MsgTypeEnum()->ValueOf(kind.message);
  for (std::uint32_t left = timeout_ms_; left != 0 && !IsCanceled();) {
    const std::uint32_t slice = std::min(left, kSliceMs);
    if (auto report = reports_.Next(static_cast<std::uint32_t>(id->value), slice)) return report;
    left -= slice;
  }
  return std::nullopt;
}

std::optional<std::uint32_t> ShareData::GetMember(const IlmStruct& report, const DumpReport& kind,
                                                  const char* member) const {
  const NumberField field(*database_, kind.layout, member);
  if (!field.known() || field.end() > report.local.size()) return std::nullopt;
  return static_cast<std::uint32_t>(field.Read(report.local.data()));
}
