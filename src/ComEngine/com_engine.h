// One connection: a byte channel below, frames above.
//
// Configure, Connect and Disconnect belong to one thread, which is no frame callback's: they wait
// for it. Write and Ioctl may come from any, also from a frame callback, and fail once the channel
// is closed. Each Connect needs a Configure before it.
#pragma once

#include <cstdint>

#include "ComEngine/config.h"

// Control codes of Ioctl that the device link uses. `first` and `second` as each line says.
enum EngineControl : std::uint32_t {
  kInjectReceived = 0x500,     // data, std::uint32_t* length
  kSetTransmitHook = 0x501,    // EngineTxHook*: any answer but 1 means that the hook has sent it
  kGetQueueStatus = 0x502,     // two bytes: all parsers empty, all full
  kSetReceiveHook = 0x503,     // ChannelReceiveHook*: any answer but 1 drops injected data
  kSetStatusCallback = 0x504,  // ChannelStatusCallback*
  kSetDownloadFilter = 0x509,  // one byte
  kSetSpareCallback = 0x50A,   // any pointer: nothing calls it
  kGetDescription = 0x50F,     // char*, std::uint32_t* size
  kSetBaudRate = 0x1000,       // std::uint32_t*
  kSetFlowControl = 0x1001,    // std::uint32_t*
  kSetPortConfig = 0x1002,     // ComConnectionConfig*
  kSendXon = 0x1003,
  kGetPortHandle = 0x1004,       // sys::Handle*
  kSetUnplugDetection = 0x1005,  // one byte
  kToggleDebug = 0x1006,
  kDisableConnectPattern = 0x1007,
  kSetSerialState = 0x1009,  // sys::SerialState*
  kGetSerialState = 0x100A,  // sys::SerialState*
  kSetTimeouts = 0x100B,     // sys::SerialTimeouts*
  kGetTimeouts = 0x100C,     // sys::SerialTimeouts*
  kDisableXonTimer = 0x100D,
  kSetTransmitMonitor = 0x100E,  // ChannelTransmitHook*
  kSetReceiveMonitor = 0x100F,   // ChannelReceiveHook*
  kMuteTransmit = 0x1010,        // one byte
  kCheckCable = 0x1011,          // fails when the port has gone
  kSetIpcWait = 0x2001,          // std::uint32_t* ms
  kSetIpcNames = 0x2002,         // IpcNames*, before Connect
  kResetReceivers = 0x6001,
  kNoteMissedAnswer = 0x6002,  // a frame that has stalled is dropped
};

struct EngineTxHook {
  int (*function)(const std::uint8_t* data, std::uint32_t length, void* context) = nullptr;
  void* context = nullptr;
};

class ComEngine {
 public:
  virtual ~ComEngine() = default;
  virtual int Configure(const FrameCommConfig& config) = 0;              // 0 or -1, as all of these
  virtual int Ioctl(std::uint32_t code, void* first, void* second) = 0;  // -2 without a channel
  virtual int Connect() = 0;
  virtual int Disconnect() = 0;
  virtual int Write(const std::uint8_t* data, std::uint32_t length) = 0;
  virtual std::uint64_t GetRxByteCount() = 0;
};

enum : int { kDhlEngine = 0, kTstEngine = 1, kMipcEngine = 2 };

// Null for any other type.
ComEngine* CreateComEngine(int frame_type);
void DeleteComEngine(ComEngine* engine);
