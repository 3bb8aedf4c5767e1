// A target for exchanges that the simulated chip doesn't know: it expects some bytes and gives
// others, row by row.
#pragma once

#include <gtest/gtest.h>

#include <string>
#include <string_view>
#include <thread>
#include <vector>

#include "BurnkitLib/host/com_sentry.h"
#include "support/PtyPeer.h"

namespace burnkit {

// Digits in pairs; blanks don't count.
inline std::string FromHex(std::string_view digits) {
  std::string bytes;
  int high = -1;
  for (const char digit : digits) {
    if (digit == ' ') continue;
    const int value = digit <= '9' ? digit - '0' : digit - 'A' + 10;
    if (high < 0) {
      high = value;
    } else {
      bytes.push_back(static_cast<char>(high << 4 | value));
      high = -1;
    }
  }
  return bytes;
}

struct ScriptRow {
  std::string expected, answer;
};

// Says nothing before `com` has opened its port.
class ScriptedTarget {
 public:
  ScriptedTarget(com_sentry* com, std::vector<ScriptRow> rows) {
    com->Open(m_peer.Device(), 115200);
    m_thread = std::thread([this, rows = std::move(rows)] {
      for (const ScriptRow& row : rows) {
        const std::string received = m_peer.Receive(row.expected.size(), 2000);
        EXPECT_EQ(received, row.expected);
        if (received != row.expected) return;
        m_peer.Send(row.answer);
      }
    });
  }
  ~ScriptedTarget() { m_thread.join(); }

 private:
  PtyPeer m_peer;
  std::thread m_thread;
};

}  // namespace burnkit
