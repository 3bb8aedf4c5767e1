#include "Utilities/DutCommunication/link_databases.h"

#include <utility>

#include "Utilities/Records/LibraryResource.h"

int LinkDatabases::Initialize(DATA_LIBRARY_MODE mode) {
  const std::lock_guard guard(lock_);
  std::unique_ptr<const CVelkPrimitive>& primitive = primitives_[mode];
  if (primitive == nullptr) {
    const int resource = mode == DATA_LIBRARY_MODE_XML ? kModemDatabaseXml : kModemDatabase;
    CVelkDbParser::Pointer database = CVelkDbParser::LoadEmbedded(LibraryResource(resource));
    if (database == nullptr) {
      trace_.Error().Print("%s(): VELK Primitive Message init db failed", __func__);
      return -1;
    }
    primitive = CVelkPrimitive::Bind(std::move(database));
    if (primitive == nullptr) {
      trace_.Error().Print("%s(): Init VELK protocol header failed", __func__);
      return -2;
    }
  }
  primitive_ = primitive.get();
  return 0;
}

const CVelkDbParser* LinkDatabases::GetPrimitiveDbParser() const {
  const CVelkPrimitive* const primitive = primitive_;
  return primitive == nullptr ? nullptr : &primitive->database();
}

int LinkDatabases::InitDbHandleFromFile(unsigned modem, unsigned modem_type,
                                        const std::string& path) {
  const int result = Replace(modem, modem_type, CVelkDbParser::LoadFromFile(path));
  if (result == 0) return 0;
  constexpr int kTooNew = -3;
  const int check = CVelkDbParser::CheckFile(path);
  trace_.Error().Print("%s():CheckDBMaxVersion = %d.", __func__, check);
  return check == kTooNew ? -2 : result;
}

int LinkDatabases::InitDbHandleFromBuffer(unsigned modem, unsigned modem_type,
                                          std::string_view content) {
  if (content.empty()) return -3;
  return Replace(modem, modem_type, CVelkDbParser::LoadFromBuffer(content));
}

int LinkDatabases::Replace(unsigned modem, unsigned modem_type, CVelkDbParser::Pointer database) {
  if (modem >= kModems || modem_type >= kModemTypes) return -1;
  const int result = database == nullptr ? -1 : 0;
  const std::lock_guard guard(lock_);
  modems_[modem][modem_type].swap(database);  // the old one goes without the lock
  return result;
}

unsigned LinkDatabases::GetActiveMdIndex() const {
  const std::lock_guard guard(lock_);
  return active_modem_;
}

unsigned LinkDatabases::GetMdTypeIndex(unsigned modem) const {
  const std::lock_guard guard(lock_);
  return modem < kModems ? active_types_[modem] : 0;
}

void LinkDatabases::SetActiveMdIndex(unsigned modem) {
  const std::lock_guard guard(lock_);
  if (modem < kModems) active_modem_ = modem;
}

void LinkDatabases::SetActiveMdTypeIndex(unsigned modem_type) {
  const std::lock_guard guard(lock_);
  if (modem_type < kModemTypes) active_types_[active_modem_] = modem_type;
}

std::shared_ptr<const CVelkDbParser> LinkDatabases::GetNvramDbParser() const {
  const std::lock_guard guard(lock_);
  return modems_[active_modem_][active_types_[active_modem_]];
}

std::shared_ptr<const CVelkDbParser> LinkDatabases::GetNvramDbParserByModem(
    unsigned modem, unsigned modem_type) const {
  const std::lock_guard guard(lock_);
  const bool exists = modem < kModems && modem_type < kModemTypes;
  return exists ? modems_[modem][modem_type] : modems_[0][0];
}
