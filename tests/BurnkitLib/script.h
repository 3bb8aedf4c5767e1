// A target for exchanges that the simulated chip doesn't know: it expects some bytes and gives
// others, row by row.
#pragma once

#include <gtest/gtest.h>

#include <string>
#include <thread>
#include <vector>

#include "BurnkitLib/host/ports/com_sentry.h"
#include "support/bytes.h"
#include "support/pty_peer.h"

namespace burnkit {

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
        const std::string received = m_peer.Receive(row.expected.size(), 20000);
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
