// The Bluetooth controller. One request may have many answers.
#pragma once

#include "messages/ap/link.h"
#include "sp_velk/bluetooth.h"

namespace ap {

// What an answer to an HCI request brings: its "eventtype".
inline constexpr uint8_t kBtHciEvent = 1;
inline constexpr uint8_t kBtAclData = 2;
inline constexpr uint8_t kBtHciPacket = 3;
inline constexpr uint8_t kBtTxStatistics = 11;
inline constexpr uint8_t kBtRxStatistics = 0xFE;

struct AP_FT_BT_REQ {
  AP_FT_H header;
  uint32_t op;
  union {
    BT_HCI_COMMAND hci;
    BT_HCI_BUFFER hcibuffer;
    BT_HCI_TX_PURE_TEST_CMD txpuretest;
    BT_NVRAM_READ_CMD nvram_read_cmd;
    BT_NVRAM_WRITE_CMD nvram_write_cmd;
    BT_NVRAM_WRITE_CMD_V2 nvram_write_cmd_v2;
  } cmd;
};

struct AP_FT_BT_CNF {
  AP_FT_H header;
  uint32_t op;
  uint8_t status;
  uint8_t eventtype;
  uint32_t bt_status;  // 0 when the driver has failed
  union {
    uint32_t dummy;  // the chip's id, or whether it is on
    BT_HCI_EVENT hcievent;
    BT_HCI_BUFFER hcibuffer;
    BT_HCI_PACKET hcipacket;
    BT_HCI_TX_PURE_TEST_STAT txstat;
    BT_HCI_TX_PURE_TEST_STAT_V2 txstat_v2;
    BT_HCI_RX_PURE_TEST_STAT rxstat;
    struct {
      uint32_t used_time;
      uint16_t len;
      uint8_t stop_flag;
    } rxstat_v2;
    BT_NVRAM_READ_RESULT nvram_read_result;
    BT_NVRAM_READ_RESULT_V2 nvram_read_result_v2;
  } result;
};

}  // namespace ap
