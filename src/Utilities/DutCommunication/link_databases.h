// The message databases of a link: the library's own, which lays out requests and confirms, and
// those of the modems, of which each may have several software images ("modem types").
//
// Any thread may ask. A modem's database that is replaced lives on for those who still use it, the
// library's own until RemoveOwn.
#pragma once

#include <array>
#include <atomic>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>

#include "CommonUtility/handle_trace.h"
#include "Utilities/DataLibraryWrapper/velk_db_parser.h"
#include "Utilities/DataLibraryWrapper/velk_dl_handle.h"
#include "Utilities/Primitive/velk_primitive.h"
#include "velk/session.h"

class LinkDatabases : public CVelkDlHandle {
 public:
  static constexpr unsigned kModems = 9;      // modem indices are below
  static constexpr unsigned kModemTypes = 9;  // and so are the types of each

  explicit LinkDatabases(const HandleTrace& trace) : trace_(trace) {}

  // Loads the library's own databases. 0, -1 when that of the modem can't be read, -2 when it lacks
  // the headers of messages.
  int Initialize(DATA_LIBRARY_MODE mode);
  // Destroys them, unless there are users. Who is counted before it asks for them may use them.
  void RemoveOwn(const std::atomic<int>& users);
  // Null before Initialize.
  const CVelkPrimitive* GetPrimitive() const;
  // For the messages of the application processor. Null also when its database won't do.
  const CVelkPrimitive* GetApPrimitive() const;
  const CVelkDbParser* GetApPrimitiveDbParser() const;
  // The first modem and its first type are in operation again; what is loaded stays.
  void Reset();

  // Both replace the modem's database, also when they fail: it then has none. 0, or -1 when the
  // content is no database, -2 when its version is too new, -3 when there is no content.
  int InitDbHandleFromFile(unsigned modem, unsigned modem_type, const std::string& path);
  int InitDbHandleFromBuffer(unsigned modem, unsigned modem_type, std::string_view content);
  void Remove(unsigned modem, unsigned modem_type) { Replace(modem, modem_type, nullptr); }
  // From then on the first works with the database of the second, until one is loaded for itself.
  struct Place {
    unsigned modem = 0;
    unsigned modem_type = 0;
  };
  void MapMdDbHandle(Place user, Place owner);
  // Of the modem in operation, or of another one.
  bool IsLoaded() const { return GetNvramDbParser() != nullptr; }
  bool IsLoaded(unsigned modem, unsigned modem_type) const;

  // The modem in operation, and the type that each runs. What doesn't exist is ignored.
  unsigned GetActiveMdIndex() const;
  unsigned GetActiveMdTypeIndex() const { return GetMdTypeIndex(GetActiveMdIndex()); }
  unsigned GetMdTypeIndex(unsigned modem) const;
  void SetActiveMdIndex(unsigned modem);
  void SetActiveMdTypeIndex(unsigned modem_type);

  const CVelkDbParser* GetPrimitiveDbParser() const override;
  // The NVRAM database of the modem in operation; null when none is loaded. It can be replaced
  // while another thread still reads the old one; whoever takes it keeps it alive.
  CVelkDbParser::Pointer GetNvramDbParser() const;
  // That of another modem; indices that don't exist give the first one's.
  CVelkDbParser::Pointer GetNvramDbParserByModem(unsigned modem, unsigned modem_type) const;

 private:
  struct Own {
    std::unique_ptr<const CVelkPrimitive> modem;
    std::unique_ptr<const CVelkPrimitive> ap;
  };

  int InitPrimitiveDb(int resource, Own* own) const;
  void InitApPrimitiveDb(int resource, Own* own) const;
  static bool Exists(Place place) {
    return place.modem < kModems && place.modem_type < kModemTypes;
  }
  int Replace(unsigned modem, unsigned modem_type, CVelkDbParser::Pointer database);
  const CVelkDbParser::Pointer& Find(Place place) const;

  const HandleTrace trace_;
  std::atomic<const Own*> in_use_{nullptr};  // never changes behind the pointer
  mutable std::mutex lock_;                  // for what follows
  std::array<Own, 2> own_;                   // as containers and as XML
  struct Modem {
    CVelkDbParser::Pointer database;
    std::optional<Place> owner;  // of the database, if it is another modem's
  };
  std::array<std::array<Modem, kModemTypes>, kModems> modems_;
  unsigned active_modem_ = 0;
  std::array<unsigned, kModems> active_types_{};
};
