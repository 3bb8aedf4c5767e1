// Where a connection's databases come from. The device link implements it.
#pragma once

#include <memory>

class CVelkDbParser;

// Null means that none is loaded. Any thread may ask.
class CVelkDlHandle {
 public:
  virtual ~CVelkDlHandle() = default;

  // The layouts of requests, confirms and peer parts. Once there, it stays as long as the link: all
  // threads use it for every member of every message, so it isn't counted.
  virtual const CVelkDbParser* GetPrimitiveDbParser() const = 0;
  // The NVRAM database of the modem in operation. It can be replaced while another thread still
  // reads the old one; whoever takes it keeps it alive.
  virtual std::shared_ptr<const CVelkDbParser> GetNvramDbParser() const = 0;
  // That of another modem; indices that don't exist give the first one's.
  virtual std::shared_ptr<const CVelkDbParser> GetNvramDbParserByModem(
      unsigned modem, unsigned modem_type) const = 0;
};
