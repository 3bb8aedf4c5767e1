// A Bluetooth controller that is alone in the air, and hears its own data.
#include "messages/ap/bluetooth.h"

#include "messages/ap/codes/wireless.h"
#include "simulator/smartphone/behaviour.h"

namespace simulator {
namespace {

using namespace std::string_literals;
using Req = ap::AP_FT_BT_REQ;
using Cnf = ap::AP_FT_BT_CNF;

// The assignment clears the parameters' array before they are copied in, so no bytes of an earlier
// event remain. They must fit that array and a length of one byte; the longest that Command gives
// are 10 bytes: three of head, one of status, six of result.
void SetEvent(std::uint8_t code, const std::string& parameters, Cnf& answer) {
  answer.eventtype = ap::kBtHciEvent;
  BT_HCI_EVENT& event = answer.result.hcievent = {code, 0, 0, std::uint8_t(parameters.size()), {}};
  std::ranges::copy(parameters, event.parms);
}

void Command(Phone& phone, const BT_HCI_COMMAND& command, Cnf& answer) {
  constexpr std::uint16_t kInquiry = 0x0401, kReadAddress = 0x1009;
  constexpr std::uint8_t kInquiryComplete = 0x01, kCommandComplete = 0x0E, kCommandStatus = 0x0F;
  // The number of commands that may be sent now, then the opcode with its low byte first: 0x1009
  // becomes 01 09 10.
  const std::string head = {1, char(command.opcode), char(command.opcode >> 8)};
  // The suffix keeps the zero byte; as a plain literal it would be an empty string.
  const std::string success = "\0"s;
  if (command.opcode != kInquiry) {
    const char* const result = command.opcode == kReadAddress ? "\x66\x55\x44\x33\x22\x02" : "";
    // HCI puts the status behind the head in this event, but before it in the command status
    // below.
    return SetEvent(kCommandComplete, head + success + result, answer);
  }
  SetEvent(kCommandStatus, success + head, answer);
  // An inquiry takes time, so it has two events: the status at once, and the end in a copy that
  // follows. No result comes between them, as nobody else is there.
  Cnf end = answer;
  SetEvent(kInquiryComplete, success, end);
  AnswerAlso(phone, end);
}

void Data(Phone& phone, const BT_HCI_BUFFER& data, Cnf& answer) {
  // Copied before the type is set, so that the echo has the status from Controller but its own
  // type and data.
  Cnf echo = answer;
  answer.eventtype = ap::kBtHciPacket;
  echo.eventtype = ap::kBtAclData;
  echo.result.hcibuffer = data;
  AnswerAlso(phone, echo);
}

// Both versions of a command come under one code, and are told apart by their lengths' places.
void WriteNvram(BluetoothController& controller, const Req& request) {
  const auto& older = request.cmd.nvram_write_cmd;
  const auto& newer = request.cmd.nvram_write_cmd_v2;
  // A length of zero in the newer place means the older version: 0 there and 6 in the older one
  // store 6 bytes. Field and data are read through the newer struct for both.
  const std::size_t length =
      std::min<std::size_t>(newer.len != 0 ? newer.len : older.len, sizeof newer.buf);
  controller.nvram[newer.field].assign(newer.buf, newer.buf + length);
}

// The lengths must be written before the data, which may cover the older one. A field that holds
// nothing is answered with length 0.
void ReadNvram(const std::string& field, Cnf& answer) {
  const auto length = static_cast<std::uint32_t>(field.size());
  auto& newer = answer.result.nvram_read_result_v2;
  answer.result.nvram_read_result.len = newer.len = length;  // a longer field lies over the first
  field.copy(reinterpret_cast<char*>(newer.buf), sizeof newer.buf);
}

void Controller(Phone& phone, const Req& request, Cnf& answer) {
  constexpr std::uint32_t kChipId = 0x800B, kTestMs = 125;
  BluetoothController& controller = phone.ap.bluetooth;
  // Set before the switch, since Command and Data copy the answer. An operation without a case is
  // confirmed with this alone.
  answer.bt_status = 1;
  switch (request.op) {
    case ap::AP_FT_BT_OP_HCI_SEND_COMMAND:
      return Command(phone, request.cmd.hci, answer);
    case ap::AP_FT_BT_OP_HCI_SEND_DATA:
      return Data(phone, request.cmd.hcibuffer, answer);
    case ap::AP_FT_BT_OP_HCI_TX_PURE_TEST:
      answer.eventtype = ap::kBtTxStatistics;
      answer.result.txstat = {kTestMs, request.cmd.txpuretest.len};
      return;
    case ap::AP_FT_BT_OP_HCI_TX_PURE_TEST_V2:
      answer.result.txstat_v2 = {kTestMs, request.cmd.txpuretest.total_pks};
      return;
    case ap::AP_FT_BT_OP_HCI_RX_TEST_START_V2:
      answer.result.rxstat_v2 = {kTestMs, 0, true};
      return;
    case ap::AP_FT_BT_OP_GET_CHIP_ID:
      answer.result.dummy = kChipId;
      return;
    case ap::AP_FT_BT_OP_OPEN:
    case ap::AP_FT_BT_OP_CLOSE:
      controller.is_on = request.op == ap::AP_FT_BT_OP_OPEN;
      return;
    case ap::AP_FT_BT_OP_QUERY_STATUS:
      answer.result.dummy = controller.is_on;
      return;
    case ap::AP_FT_BT_OP_READ_NVRAM:
      return ReadNvram(controller.nvram[request.cmd.nvram_read_cmd.field], answer);
    case ap::AP_FT_BT_OP_WRITE_NVRAM:
      return WriteNvram(controller, request);
  }
}

constexpr ApBehaviour kBehaviours[] = {{ap_id::AP_FT_BT_REQ, {}, Structs<Controller>}};

}  // namespace

std::span<const ApBehaviour> ApBluetoothBehaviours() { return kBehaviours; }

}  // namespace simulator
