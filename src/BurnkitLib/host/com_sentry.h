// The ports that the download library opens.
#pragma once

#include <functional>
#include <string>

#include "BurnkitLib/host/com_util.h"
#include "burnkit/status.h"

namespace burnkit {

// The port of one connection. It belongs to the connection, whose command sets share it: they see
// it reopened or changed.
class com_sentry : public com_util {
 public:
  // Runs after every line reset; anything but 0 fails the open.
  using PostSetup = std::function<int(com_sentry&)>;

  // `read_timeout_ms` and `write_timeout_ms` are what SetTimeout's kKeep means.
  com_sentry(uint32_t read_timeout_ms, uint32_t write_timeout_ms, PostSetup post_setup = nullptr);
  ~com_sentry() override;  // closes the port unless it was adopted

  // A number, or a name: "/dev/ttyACM0", "COM7". 0, 1 when the port doesn't open within 3 seconds,
  // 2 when it refuses the line settings, or S_INVALID_ARGUMENTS for a name that is too long.
  int Open(uint32_t number, uint32_t baud_rate);
  int Open(const std::string& name, uint32_t baud_rate);
  // Uses a port that the caller has opened, and leaves it open in the end. 0, or the step that
  // failed.
  int Adopt(BURNKIT_HCOM port, uint32_t baud_rate);
  int Reopen();
  int Close();

  // 0, 1 for a closed port, 2 when the port refuses.
  static constexpr uint32_t kKeep = 0x0FFFFFFF;
  int SetTimeout(uint32_t read_timeout_ms, uint32_t write_timeout_ms);
  int GetTimeout(uint32_t* read_timeout_ms, uint32_t* write_timeout_ms) const;
  int ChangeBaudRate(uint32_t baud_rate);

  int SetRTS();
  int SetDTR();
  // The post-setup of every connection: 0, 1 (RTS) or 2 (DTR).
  static int SetRTSDTR(com_sentry& com);

  const std::string& name() const { return m_name; }
  uint32_t last_error() const { return m_last_error; }

 private:
  int ResetLine(uint32_t baud_rate);

  const uint32_t m_initial_read_timeout, m_initial_write_timeout;
  const PostSetup m_post_setup;
  std::string m_name;
  uint32_t m_baud_rate = 0;
  uint32_t m_last_error = 0;
  bool m_borrowed = false;
};

// A port for short handshakes: a read takes what has come and returns at once. 0 is success.
class NewCOMUtil : public com_util {
 public:
  int Open(const std::string& name);  // within 4 seconds
  int Close();                        // the destructor leaves the port open
  int SetupCommBuffer(uint32_t input_size, uint32_t output_size);
  int SetCommTimeout(uint32_t read_timeout_ms, uint32_t write_timeout_ms) override;
};

}  // namespace burnkit
