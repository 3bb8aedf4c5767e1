// The language of a phone's Wi-Fi driver: an object identifier (OID) is set to some bytes, or
// queried into a buffer.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "VelkHandle/fun_log_sentry.h"

enum Oid : std::uint32_t {
  OID_802_3_CURRENT_ADDRESS = 0x01010102,
  OID_802_11_SUPPORTED_RATES = 0x0D01020E,
  OID_802_11_CONFIGURATION = 0x0D010211,
  OID_PNP_SET_POWER = 0xFD010101,
  kOidChipVersion = 0xFFA0C000,
  kOidHold = 0xFFA0C588,
  kOidMcr = 0xFFA0C801,
  kOidConfig0 = 0xFFA0C803,  // the words of configuration source 0
  kOidTestMode = 0xFFA0C901,
  kOidRxStatus = 0xFFA0C903,
  kOidNormalMode = 0xFFA0C906,
  kOidChannelList = 0xFFA0C90D,
  kOidAtParam = 0xFFA0C911,
  kOidConfig1 = 0xFFA0C941,
  kOidConfigSources = 0xFFA0C942,
  kOidMoreConfigSources = 0xFFA0C943,
  kOidAntSwap = 0xFFA0CD00,
};

// The call on whose behalf requests are sent, and how long each of them waits.
struct OidConnection {
  const CVELKFunLogSentry* call = nullptr;
  unsigned ms_timeout = 0;
};

// A transport. `adapter` is the wide name of the adapter that is meant.
class COID {
 public:
  using Names = std::vector<std::pair<std::wstring, std::wstring>>;  // each with its display name

  virtual ~COID() = default;

  // Neither transport of the library finds adapters.
  virtual bool queryChipID(std::uint32_t* /*chip_id*/, const std::wstring& /*adapter*/) {
    return true;
  }
  virtual bool enumAdapters(Names* /*names*/) { return false; }

  // VELK_INVALID_ARGUMENTS for more than a record holds.
  virtual VELK_RESULT setOID(const std::wstring& adapter, std::uint32_t oid,
                             std::string_view data) = 0;
  // The buffer is sent, and becomes the answer: cut to its length, or padded with zeros.
  virtual VELK_RESULT queryOID(const std::wstring& adapter, std::uint32_t oid, std::string* buffer,
                               std::size_t* written) = 0;

  OidConnection connection;
};

// Each OID is a Wi-Fi request.
class CLocalOID : public COID {
 public:
  VELK_RESULT setOID(const std::wstring& adapter, std::uint32_t oid,
                     std::string_view data) override;
  VELK_RESULT queryOID(const std::wstring& adapter, std::uint32_t oid, std::string* buffer,
                       std::size_t* written) override;
};

// Each OID is wrapped in an Ethernet request, which names the adapter.
class CSocketOID : public COID {
 public:
  VELK_RESULT setOID(const std::wstring& adapter, std::uint32_t oid,
                     std::string_view data) override;
  VELK_RESULT queryOID(const std::wstring& adapter, std::uint32_t oid, std::string* buffer,
                       std::size_t* written) override;
};
