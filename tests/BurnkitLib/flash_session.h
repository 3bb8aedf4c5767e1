// Connections to simulated chips with each kind of storage.
#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <memory>

#include "BurnkitLib/session.h"

namespace burnkit {

// The NAND has blocks of 128 KiB, two of them bad. The NOR begins with four small blocks.
inline simulator::chip::Options ChipWith(uint32_t storage_type) {
  simulator::chip::Options options;
  if (storage_type != HW_STORAGE_EMMC) options.emmc_status = S_DA_EMMC_FLASH_NOT_FOUND;
  if (storage_type == HW_STORAGE_NAND) {
    options.nand_ids = {0xEC, 0xA1};
    options.nand.bad_blocks = {9, 41};
  }
  if (storage_type == HW_STORAGE_NOR) {
    options.nor_blocks = {0x1000, 0x1000, 0x2000, 0xC000};
    options.nor_blocks.resize(35, 0x10000);
  }
  return options;
}

inline std::unique_ptr<Session> ConnectedTo(uint32_t storage_type,
                                            simulator::chip::Options options) {
  auto session = std::make_unique<Session>(std::move(options));
  session->arg.m_storage_type = session->layout.m_storage_type = storage_type;
  EXPECT_EQ(session->Connect(), S_DONE);
  return session;
}

inline std::unique_ptr<Session> ConnectedTo(uint32_t storage_type) {
  return ConnectedTo(storage_type, ChipWith(storage_type));
}

// Runs a call whole, and then with the cable pulled after each of its bytes; of a long one after
// those at both ends and some between. The agent doesn't answer the last `unconfirmed`.
inline void ExpectNoCutToPass(Session& session, const std::function<STATUS_E()>& call,
                              uint64_t unconfirmed = 0) {
  const auto restart = [&] {
    session.target.Restart(simulator::chip::Stage::kAgent);
    ASSERT_EQ(session.ft->m_com->Open(session.target.Device(), 115200), 0);
  };
  ASSERT_EQ(call(), S_DONE);  // the first of its kind may be longer
  restart();
  const uint64_t before = session.target.Traffic();
  ASSERT_EQ(call(), S_DONE);
  const uint64_t length = session.target.Traffic() - before;
  for (uint64_t cut = 0; cut + unconfirmed < length; ++cut) {
    if (cut > 120 && cut + 40 < length && cut % (length / 8) != 0) continue;
    restart();
    session.target.CutAfter(cut);
    ASSERT_NE(call(), S_DONE) << "cut after " << cut << " of " << length;
  }
  restart();
}

}  // namespace burnkit
