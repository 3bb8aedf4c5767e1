// How bytes reach the target's storage: in packets, each with its sum and answered by the agent.
#pragma once

#include <span>

#include "BurnkitLib/agent/da_cmd.h"
#include "BurnkitLib/host/stream_io_mgr.h"
#include "BurnkitLib/images/rom_file.h"
#include "burnkit/download.h"

namespace burnkit {

// Where a transfer stands in the whole job, and whom to tell how far that is.
struct TransferProgress {
  CALLBACK_DOWNLOAD_PROGRESS progress = nullptr;  // may be null
  void* progress_arg = nullptr;
  uint64_t sent_base = 0;  // what went before this transfer
  // 0: this transfer is the whole job, and ends by waiting for a late refusal of its last packet.
  // In a larger job, what comes next hears of that: the check of an image's sum, or a command.
  uint64_t total = 0;
  uint32_t steps = 100;  // 0: about three a second
  // What must have been sent, and what not yet, for a stop request to end the transfer.
  uint64_t stops_from = 0, stops_until = UINT64_MAX;
};

// The agent waits for the data already, in packets of this length. S_DONE means that it has taken
// every byte; otherwise see agent/commands.h. A stop request ends the transfer between two packets.
//
// What is sent of an image is summed for its verification (image_checksum.h).
// S_BKHND_FILE_IS_UPDATED when its file has changed since it was loaded.
STATUS_E SendDataWithRetransmission(DA_cmd& da, const RomFile& rom, uint32_t packet_length,
                                    const TransferProgress& progress);
// Only this form sends a packet again that the agent says was damaged on its way.
STATUS_E SendDataWithRetransmission(DA_cmd& da, std::span<const uint8_t> data,
                                    uint32_t packet_length, const TransferProgress& progress);
// The stream has been started with the same packet length.
STATUS_E SendDataWithRetransmission(DA_cmd& da, CStreamIoMgr& stream, uint64_t length,
                                    uint32_t packet_length, const TransferProgress& progress);

// Answers have no numbers: one that comes twice would pass for the next. This takes what can't be
// the answer to what is sent now, and gives the first refusal in it, or 0: NACK, whose status is
// still to be read, or STOP_CHAR.
uint8_t DropCopies(DA_cmd& da);
constexpr int kMostCopies = 16;  // that are passed over to find an answer
// After an answer that came twice, each has passed for the next one's: that to the last packet may
// still be on its way. Fails when it is a refusal.
STATUS_E AwaitLastAnswer(DA_cmd& da);

// For transfers with packets of their own form.
STATUS_E StartReading(DLBufReader& reader, const RomFile& rom, uint32_t packet_length);
// Instead of going on: the agent takes commands again. Gives `reason` back when it has been told.
STATUS_E EndEarly(DA_cmd& da, STATUS_E reason);

}  // namespace burnkit
