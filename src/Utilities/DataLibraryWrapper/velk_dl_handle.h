// Where a connection's database of messages comes from. The device link implements it.
#pragma once

class CVelkDbParser;

class CVelkDlHandle {
 public:
  virtual ~CVelkDlHandle() = default;

  // The layouts of requests, confirms and peer parts. Null when none is loaded. Once there, it
  // stays as long as anybody calls: all threads use it for every member of every message, so its
  // users aren't counted, but the calls.
  virtual const CVelkDbParser* GetPrimitiveDbParser() const = 0;
};
