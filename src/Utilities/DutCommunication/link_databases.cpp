#include "Utilities/DutCommunication/link_databases.h"

#include <utility>

#include "CommonUtility/Portable/system.h"
#include "Utilities/DataLibraryWrapper/datalibrary_base.h"
#include "Utilities/Records/library_resource.h"

int LinkDatabases::Initialize(DATA_LIBRARY_MODE mode) {
  const bool is_xml = mode == DATA_LIBRARY_MODE_XML;
  const std::lock_guard guard(lock_);
  Own& own = own_[is_xml];
  if (own.modem == nullptr) {
    const int result = InitPrimitiveDb(is_xml ? kModemDatabaseXml : kModemDatabase, &own);
    if (result != 0) return result;
    InitApPrimitiveDb(is_xml ? kApDatabaseXml : kApDatabase, &own);
  }
  in_use_ = &own;
  PortableDebugPrint("[VELK] Init Message Transmission handle OK\n");
  return 0;
}

// In this order, as a user may come at any time.
void LinkDatabases::RemoveOwn(const std::atomic<int>& users) {
  const std::lock_guard guard(lock_);
  if (users != 0) return;
  in_use_ = nullptr;
  if (users == 0) own_ = {};
}

int LinkDatabases::InitPrimitiveDb(int resource, Own* own) const {
  const auto fail = [this](const char* reason, int result) {
    trace_.Error().Print("%s", reason);
    return result;
  };
  CVelkDbParser::Pointer database = CVelkDbParser::LoadEmbedded(LibraryResource(resource));
  if (database == nullptr) return fail("[VELK] VELK Primitive Message init db failed", -1);
  own->modem = CVelkPrimitive::Bind(std::move(database), trace_);
  return own->modem != nullptr ? 0 : fail("[VELK] Init VELK protocol header failed", -2);
}

// The modem can be used without it.
void LinkDatabases::InitApPrimitiveDb(int resource, Own* own) const {
  own->ap = CVelkPrimitive::Bind(CVelkDbParser::LoadEmbedded(LibraryResource(resource)), trace_,
                                 kApFormat);
  if (own->ap == nullptr) {
    LibraryTrace().Error().Print("[AP_VELK] ERROR: Load AP primitive db resource failed.");
  }
}

const CVelkPrimitive* LinkDatabases::GetPrimitive() const {
  const Own* const own = in_use_;
  return own == nullptr ? nullptr : own->modem.get();
}

const CVelkDbParser* LinkDatabases::GetPrimitiveDbParser() const {
  const CVelkPrimitive* const primitive = GetPrimitive();
  return primitive == nullptr ? nullptr : &primitive->database();
}

const CVelkPrimitive* LinkDatabases::GetApPrimitive() const {
  const Own* const own = in_use_;
  return own == nullptr ? nullptr : own->ap.get();
}

const CVelkDbParser* LinkDatabases::GetApPrimitiveDbParser() const {
  const CVelkPrimitive* const primitive = GetApPrimitive();
  return primitive == nullptr ? nullptr : &primitive->database();
}

void LinkDatabases::Reset() {
  const std::lock_guard guard(lock_);
  active_modem_ = 0;
  active_types_.fill(0);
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

CVelkDbParser::Pointer LinkDatabases::GetNvramDbParser() const {
  const std::lock_guard guard(lock_);
  return Find({active_modem_, active_types_[active_modem_]});
}

CVelkDbParser::Pointer LinkDatabases::GetNvramDbParserByModem(unsigned modem,
                                                              unsigned modem_type) const {
  const std::lock_guard guard(lock_);
  return Find(Exists({modem, modem_type}) ? Place{modem, modem_type} : Place{});
}
