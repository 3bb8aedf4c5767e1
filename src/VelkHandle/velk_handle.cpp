#include "VelkHandle/velk_handle.h"

#include "VelkHandle/unexported.h"

VELK_HANDLE::VELK_HANDLE(int index, TLogger::ILogger* logger)
    : trace_(index, logger),
      confirms_(trace_),
      modem_dispatcher_(this, kModem),
      ap_dispatcher_(this, kAp),
      link_(trace_, &modem_dispatcher_, &ap_dispatcher_),
      members_(&link_.databases()),
      session_(this) {
  members_.SetHandle(trace_);
  for (const Family* family : Families()) {
    if (family->make_state != nullptr) states_.push_back(family->make_state(*this));
  }
}

VELK_HANDLE::~VELK_HANDLE() {
  link_.Disconnect();
  ResetState();
}

ApAddresses GetApAddresses(VELK_HANDLE& handle) {
  ApAddresses addresses;
  const CVelkDbParser* const database = handle.link().databases().GetApPrimitiveDbParser();
  const auto read = [&](const char* name, int* number) {
    handle.members().GetEnumValueInternal("module_type", name, number, database);
  };
  read("MOD_TST_READER", &addresses.source);
  read("MOD_FT", &addresses.destination);
  read("TST_FT_SAP", &addresses.service);
  return addresses;
}

void VELK_HANDLE::Reset() {
  session_.Reset();  // first, or a request of the last owner connects again
  link_.Reset();
  timer_.Stop();
  SetCallbacks({});
  SetSysTraceCallback({});
  confirms_.Clear();  // a callback under way may be waiting for one
  link_.callbacks().WaitUntilIdle();
  ResetState();
  for (const auto& state : states_) state->Reset();
}

void VELK_HANDLE::ResetState() {
  confirms_.Clear();
  for (const auto& state : states_) state->ResetState();
}

void VELK_HANDLE::ForgetTarget() {
  for (const auto& state : states_) state->ForgetTarget();
}

void VELK_HANDLE::ForgetDatabases() {
  structures_.Set(nullptr);
  LinkDatabases& databases = link_.databases();
  for (unsigned modem = 0; modem < LinkDatabases::kModems; ++modem) {
    for (unsigned type = 0; type < LinkDatabases::kModemTypes; ++type) {
      databases.Remove(modem, type);
    }
  }
  if (!link_.HasThreads()) databases.RemoveOwn(calls_);
}
