#include "BurnkitLib/host/com_sentry.h"

#include "BurnkitLib/host/com_functions.h"
#include "BurnkitLib/host/pause.h"
#include "BurnkitLib/host/trace.h"

namespace burnkit {
namespace {

constexpr std::size_t kLongestName = 259;

CBurnkit_Com& Com() { return CBurnkit_Com::Instance(); }

// A port that was just plugged in, or that another program is about to leave, needs a moment.
BURNKIT_HCOM OpenPatiently(const std::string& name, int attempts, uint32_t pause_ms) {
  for (int attempt = 1;; ++attempt) {
    const BURNKIT_HCOM port = Com().CreateFile(name.c_str());
    if (port != BURNKIT_INVALID_HCOM) return port;
    if (attempt == attempts) {
      VelkTrace(TraceKind::kError)
          .Print("    com_sentry::Open(): CreateFile(\"%s\") fail! , Err(%u).", name.c_str(),
                 Com().GetLastError());
      return BURNKIT_INVALID_HCOM;
    }
    Pause(pause_ms);
  }
}

}  // namespace

int com_sentry::Open(uint32_t number, uint32_t baud_rate) {
  return Open("\\\\.\\COM" + std::to_string(number), baud_rate);
}

int com_sentry::Open(const std::string& name, uint32_t baud_rate) {
  if (name.empty() || name.size() > kLongestName) {
    VelkTrace(TraceKind::kError)
        .Print("    com_sentry::Open(%s) name is too long (%zu >= %zu)", name.c_str(), name.size(),
               kLongestName + 1);
    return S_INVALID_ARGUMENTS;
  }
  Close();
  m_name = name;
  m_hCOM = OpenPatiently(name, 300, 10);
  if (!IsOpen()) return 1;
  return SetUp(baud_rate);
}

int com_sentry::Adopt(BURNKIT_HCOM port, uint32_t baud_rate) {
  Close();
  m_name.clear();
  m_hCOM = port;
  m_borrowed = true;
  return SetUp(baud_rate);
}

int com_sentry::SetUp(uint32_t baud_rate) {
  if (Reset(baud_rate) && SetTimeout(kKeep, kKeep) == 0) {
    VelkTrace().Print("    com_sentry::Open(%s, %#zx): OK!, baudrate(%u).", m_name.c_str(), m_hCOM,
                      baud_rate);
    DumpState("com_base.dumpstate");
    return 0;
  }
  Close();
  return 2;
}

int com_sentry::Reopen() {
  const uint32_t read_timeout = m_read_timeout;
  const uint32_t write_timeout = m_write_timeout;
  const int result = m_borrowed ? Adopt(m_hCOM, m_baud_rate) : Open(m_name, m_baud_rate);
  return result != 0 ? result : SetCommTimeout(read_timeout, write_timeout);
}

void com_sentry::Close() {
  if (IsOpen() && !m_borrowed) Com().CloseHandle(m_hCOM);
  m_hCOM = BURNKIT_INVALID_HCOM;
  m_borrowed = false;
}

int com_sentry::SetTimeout(uint32_t read_timeout_ms, uint32_t write_timeout_ms) {
  return SetCommTimeout(read_timeout_ms >= kKeep ? m_initial_read_timeout : read_timeout_ms,
                        write_timeout_ms >= kKeep ? m_initial_write_timeout : write_timeout_ms);
}

int NewCOMUtil::Open(const std::string& name) {
  m_hCOM = OpenPatiently(name, 21, 200);
  return !IsOpen();
}

int NewCOMUtil::Close() {
  const bool closed = Com().CloseHandle(m_hCOM);
  m_hCOM = BURNKIT_INVALID_HCOM;
  return !closed;
}

int NewCOMUtil::SetupCommBuffer(uint32_t input_size, uint32_t output_size) {
  return !Com().SetupComm(m_hCOM, input_size, output_size);
}

int NewCOMUtil::SetCommTimeout(uint32_t read_timeout_ms, uint32_t write_timeout_ms) {
  const BURNKIT_COM_TIMEOUTS timeouts{0xFFFFFFFF, 0, read_timeout_ms, 0, write_timeout_ms};
  if (!Com().SetCommTimeouts(m_hCOM, timeouts)) return 1;
  m_read_timeout = read_timeout_ms;
  m_write_timeout = write_timeout_ms;
  return 0;
}

}  // namespace burnkit
