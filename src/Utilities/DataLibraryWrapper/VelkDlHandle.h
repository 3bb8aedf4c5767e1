// Where a connection's databases come from. The device link implements it.
#pragma once

#include <memory>

class CVelkDbParser;

// A database can be replaced while another thread still reads the old one: whoever takes a parser
// keeps it alive. Null means that none is loaded. Any thread may ask.
class CVelkDlHandle {
 public:
  virtual ~CVelkDlHandle() = default;

  // The layouts of requests, confirms and peer parts.
  virtual std::shared_ptr<const CVelkDbParser> GetPrimitiveDbParser() const = 0;
  // The NVRAM database of the modem in operation.
  virtual std::shared_ptr<const CVelkDbParser> GetNvramDbParser() const = 0;
  // That of another modem; indices that don't exist give the first one's.
  virtual std::shared_ptr<const CVelkDbParser> GetNvramDbParserByModem(
      unsigned modem, unsigned modem_type) const = 0;
};
