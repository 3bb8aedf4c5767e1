// The ports that the download library opens.
#pragma once

#include <string>

#include "BurnkitLib/host/com_util.h"
#include "burnkit/status.h"

namespace burnkit {

// The port of one connection. The connection's command sets share it: they see it reopened or
// changed.
class com_sentry : public com_util {
 public:
  // The time-outs hold until SetTimeout.
  com_sentry(uint32_t read_timeout_ms, uint32_t write_timeout_ms)
      : m_initial_read_timeout(read_timeout_ms), m_initial_write_timeout(write_timeout_ms) {}
  ~com_sentry() override { Close(); }

  // A number, or a name: "/dev/ttyACM0", "COM7". 0; 1 when the port doesn't open within 3 seconds;
  // 2 when it refuses its settings; S_INVALID_ARGUMENTS for a name that no port can have.
  int Open(uint32_t number, uint32_t baud_rate);
  int Open(const std::string& name, uint32_t baud_rate);
  // Uses a port that the caller has opened, and never closes it. 0, or 2 when it refuses its
  // settings.
  int Adopt(BURNKIT_HCOM port, uint32_t baud_rate);
  // The same port again, at the same rate and with the same time-outs.
  int Reopen();
  void Close();

  // 0, 1 when the port refuses. kKeep and above mean the time-out from the beginning.
  static constexpr uint32_t kKeep = 0x0FFFFFFF;
  int SetTimeout(uint32_t read_timeout_ms, uint32_t write_timeout_ms);

  const std::string& name() const { return m_name; }

 private:
  int SetUp(uint32_t baud_rate);

  const uint32_t m_initial_read_timeout, m_initial_write_timeout;
  std::string m_name;
  bool m_borrowed = false;
};

// A port for short handshakes: a read takes what has come and returns at once. 0 is success.
class NewCOMUtil : public com_util {
 public:
  int Open(const std::string& name);  // tries for 4 seconds
  int Close();                        // the destructor leaves the port open
  int SetupCommBuffer(uint32_t input_size, uint32_t output_size);
  int SetCommTimeout(uint32_t read_timeout_ms, uint32_t write_timeout_ms) override;
};

}  // namespace burnkit
