#include "Utilities/DutCommunication/link_databases.h"

#include <utility>

#include "Utilities/DataLibraryWrapper/DatalibraryBase.h"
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
  const int check = DLCheckDBFile(path.c_str());
  trace_.Error().Print("%s():CheckDBMaxVersion = %d.", __func__, check);
  return check == kTooNew ? -2 : result;
}

int LinkDatabases::InitDbHandleFromBuffer(unsigned modem, unsigned modem_type,
                                          std::string_view content) {
  const int result = Replace(modem, modem_type, CVelkDbParser::LoadFromBuffer(content));
  return content.empty() ? -3 : result;
}

int LinkDatabases::Replace(unsigned modem, unsigned modem_type, CVelkDbParser::Pointer database) {
  if (!Exists({modem, modem_type})) return -1;
  const int result = database == nullptr ? -1 : 0;
  const std::lock_guard guard(lock_);
  modems_[modem][modem_type].database.swap(database);  // the old one goes without the lock
  modems_[modem][modem_type].owner.reset();
  return result;
}

void LinkDatabases::MapMdDbHandle(Place user, Place owner) {
  if (!Exists(user) || !Exists(owner)) return;
  const std::lock_guard guard(lock_);
  modems_[user.modem][user.modem_type].owner = owner;
}

const CVelkDbParser::Pointer& LinkDatabases::Find(Place place) const {
  const Modem& modem = modems_[place.modem][place.modem_type];
  return modem.owner ? modems_[modem.owner->modem][modem.owner->modem_type].database
                     : modem.database;
}

bool LinkDatabases::IsLoaded(unsigned modem, unsigned modem_type) const {
  const std::lock_guard guard(lock_);
  return Exists({modem, modem_type}) && Find({modem, modem_type}) != nullptr;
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
  return Find({active_modem_, active_types_[active_modem_]});
}

std::shared_ptr<const CVelkDbParser> LinkDatabases::GetNvramDbParserByModem(
    unsigned modem, unsigned modem_type) const {
  const std::lock_guard guard(lock_);
  return Find(Exists({modem, modem_type}) ? Place{modem, modem_type} : Place{});
}
