// The ports that the download library opens.
#pragma once

#include <functional>
#include <string>

#include "BurnkitLib/host/ports/com_util.h"
#include "burnkit/status.h"

namespace burnkit {

// The port of one connection. The connection's command sets share it: they see it reopened or
// changed.
class com_sentry : public com_util {
 public:
  // Runs whenever the port has been opened and set up; anything but 0 fails the opening.
  using PostSetup = std::function<int(com_sentry&)>;

  // The time-outs hold until SetTimeout.
  com_sentry(uint32_t read_timeout_ms, uint32_t write_timeout_ms,
             PostSetup post_setup = &com_sentry::SetRTSDTR)
      : m_initial_read_timeout(read_timeout_ms),
        m_initial_write_timeout(write_timeout_ms),
        m_cb_post_setup(std::move(post_setup)) {}
  ~com_sentry() override { Close(); }

  // A number, or a name: "/dev/ttyACM0", "COM7". 0; 1 when the port doesn't open within 3 seconds;
  // 2 when it refuses its settings; S_INVALID_ARGUMENTS for a name that no port can have; S_STOP
  // when the stop word, if there is one, ends the wait.
  int Open(uint32_t number, uint32_t baud_rate, const int* stop = nullptr);
  int Open(const std::string& name, uint32_t baud_rate, const int* stop = nullptr);
  // Uses a port that the caller has opened, and never closes it. 0, or 2 when it refuses its
  // settings.
  int Adopt(BURNKIT_HCOM port, uint32_t baud_rate);
  // The same port again, at the same rate and with the same time-outs.
  int Reopen();
  void Close();

  // Both give 0, 1 when the port isn't open, 2 when it refuses. kKeep and above mean the time-out
  // from the beginning.
  static constexpr uint32_t kKeep = 0x0FFFFFFF;
  int SetTimeout(uint32_t read_timeout_ms, uint32_t write_timeout_ms);
  int ChangeBaudRate(uint32_t baud_rate);
  // Learns the rate that somebody else has given the port, so that Reopen keeps it. The same
  // results.
  int SyncDCB();

  // Raise a line: 0, or 1.
  int SetRTS();
  int SetDTR();
  int SetRTSDTR();  // 2 when it is DTR that fails

  const std::string& name() const { return m_name; }

 private:
  std::string Label() const override;
  bool IsReady(Where where = Where::current()) const;
  int SetUp(uint32_t baud_rate);
  int Reset(uint32_t baud_rate);

  const uint32_t m_initial_read_timeout, m_initial_write_timeout;
  const PostSetup m_cb_post_setup;
  std::string m_name;
  bool m_borrowed = false;
};

// Gives a port other time-outs for a scope.
class ComTimeoutSentry {
 public:
  ComTimeoutSentry(com_sentry& com, uint32_t read_timeout_ms, uint32_t write_timeout_ms)
      : m_com(com) {
    com.GetCommTimeout(&m_read_timeout, &m_write_timeout);
    com.SetTimeout(read_timeout_ms, write_timeout_ms);
  }
  ~ComTimeoutSentry() { m_com.SetTimeout(m_read_timeout, m_write_timeout); }
  ComTimeoutSentry(const ComTimeoutSentry&) = delete;

 private:
  com_sentry& m_com;
  uint32_t m_read_timeout = 0, m_write_timeout = 0;
};

// A port for short handshakes: a read takes what has come and returns at once. 0 is success.
class NewCOMUtil : public com_util {
 public:
  // Tries for 4 seconds. S_STOP when the stop word, if there is one, ends that.
  int Open(const std::string& name, const int* stop = nullptr);
  int Close();  // the destructor leaves the port open
  int SetupCommBuffer(uint32_t input_size, uint32_t output_size);
  int SetCommTimeout(uint32_t read_timeout_ms, uint32_t write_timeout_ms) override;
  // Leaves nothing of the settings that the port had.
  int ChangeCommState(uint32_t baud_rate) override;
  // One attempt: recovering the port would drop what the target has answered.
  bool WriteComm(const void* buffer, uint32_t length, uint32_t* bytes_written,
                 uint32_t* error = nullptr) override;

 private:
  void ClearErrors();
};

}  // namespace burnkit
