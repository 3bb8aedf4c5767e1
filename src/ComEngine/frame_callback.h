// How frames reach the device link.
#pragma once

#include <cstdint>

// One numbering for all parsers.
enum FrameType : std::uint16_t {
  kDhlRaw = 0,      // bytes outside any frame
  kTstUnknown = 0,  // the four header bytes of a frame of no known channel
  kDhlMemory = 1,   // DHL message type 0
  kDhlTrace = 2,    // DHL message types 2 and 3
  kDhlType5 = 3,
  kDhlConfirm = 4,  // DHL message type 9
  kDhlSync = 5,
  kTstBadChecksum = 6,
  kTstFrame = 7,  // to 9, by channel class
  kMipcConfirm = 10,
  kMipcCommand = 11,  // any message that is none of the other two
  kMipcTrace = 12,
};

struct FCRxExtraParam_s {
  std::uint32_t core = 0;  // the index of the DHL parser that found the frame
  // For DHL, of the frame's first byte in the stream. All ones for a marker between frames; raw
  // bytes carry that of the marker behind them.
  std::uint64_t offset = 0;
  std::uint8_t flag = 0;
};

// Runs on the parser's thread; data and extra are valid during the call only. For kTstUnknown,
// `size` is the payload length of the refused frame and only four bytes are there.
using FrameRxCallback = void (*)(std::uint16_t type, const std::uint8_t* data, std::uint32_t size,
                                 const FCRxExtraParam_s* extra, void* context);

struct FrameCallback {
  FrameRxCallback function = nullptr;
  void* context = nullptr;
};
