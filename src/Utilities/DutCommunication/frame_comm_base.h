// A connection's frames in both directions: what the modules for TST, DHL and MIPC have in common.
//
// A module lives from connect to disconnect and owns the engine that runs the channel. Connect and
// Disconnect belong to one thread at a time; everything else may come from any, and fails once the
// module is disconnected. Whoever uses a module holds a shared_ptr to it.
#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>

#include "ComEngine/channel.h"
#include "ComEngine/com_engine.h"
#include "CommonUtility/handle_trace.h"
#include "Utilities/DutCommunication/traffic_logs.h"
#include "Utilities/FrameCodec/frame_codec.h"
#include "Utilities/Logger/traffic_relayer.h"

class IVelkFrameUtEngine;
class LinkDatabases;
struct FrameUtProtocol;

// Gets what a module receives, on the thread that serves the link: who takes long, or waits for the
// target, stops everything. Outlives the module.
class FrameReceiver {
 public:
  virtual ~FrameReceiver() = default;
  virtual void Internal_psCB(const PrimitiveMessage& message) = 0;
  virtual void Internal_sysCB(const std::string& text) = 0;
  virtual void OnMipcMessage(std::string_view /*frame*/) {}  // all but primitives and traces
};

struct ChannelConfig {
  // Kinds that aren't the target's own port: on a tunnel, the modem's module writes through the
  // module that owns the port.
  ChannelType type = ChannelType::kSerialLibrary;
  std::function<bool(std::string_view frame)> transmit;

  std::int32_t com_port = 0;
  std::string port_name;  // instead of the number when it is set
  std::uint32_t baud_rate = 115200;
  bool limit_writes = true;  // a write to a serial port fails after 10 seconds

  std::string traffic_file;         // all that arrives goes there too, if set
  std::string port_monitor_folder;  // a log of both directions, if set
};

class IVelkFrameCommBase {
 public:
  virtual ~IVelkFrameCommBase();  // disconnects
  IVelkFrameCommBase(const IVelkFrameCommBase&) = delete;
  IVelkFrameCommBase& operator=(const IVelkFrameCommBase&) = delete;

  // Once. False, with the reason in the trace, when anything fails.
  bool Connect(const ChannelConfig& config);
  // After Connect, before any request. Where the program has opened the gate, an engine answers
  // in the target's place from now on. False when it can't start.
  bool EnableVelkFrameUtEngine(const LinkDatabases& databases);
  // Waits for the receive threads. False when they can't be ended; the channel then stays open.
  bool Disconnect();
  // From now on both directions of a serial port are also written into a text file in the folder,
  // unless they are already. Belongs to the thread that connects.
  void ConfigIoPortRawDataHook(const std::string& folder);

  bool SendFtRequestMessage(std::uint8_t channel, const PrimitiveMessage& message);
  bool ChannelTx(std::string_view bytes);
  // Received bytes from elsewhere, as if they came from the channel.
  bool InjectRxData(std::string_view bytes);
  // A control code of the engine that concerns the serial port. Does nothing on other channels.
  bool ControlPort(EngineControl code, void* argument = nullptr);
  // A request has got no answer. If the line stands still inside a frame, that frame is dropped.
  void NoteMissedAnswer() { engine_->Ioctl(kNoteMissedAnswer, nullptr, nullptr); }
  // For when the target has never answered: the fault may be the parser's. Not on the receive
  // thread.
  virtual void Resynchronize() {}
  // Of all frames that have come, whatever their kind.
  std::uint64_t GetReadBytes() const { return read_bytes_; }

  // A relay shares the channel with a tool in another process, until it is closed or the module
  // disconnects: the slot "<name>_PORT0" leads to the tool, "<name>_PORT1" comes from it. One that
  // is there already is kept.
  bool CreateRelayChannel(const std::string& name);
  bool CloseRelayChannel(const std::string& name);

 protected:
  IVelkFrameCommBase(const HandleTrace& trace, int engine_type, FrameReceiver* receiver,
                     std::unique_ptr<const IVelkFrameEncoder> encoder,
                     std::unique_ptr<const IVelkFrameDecoder> decoder);

  // A frame of any type, on the receive thread (see ComEngine/frame_callback.h: not all are whole).
  virtual void TargetFrameRxHandler(std::uint16_t type, std::string_view frame,
                                    const FCRxExtraParam_s& extra) = 0;
  // What the protocol needs to set on the channel before it opens.
  virtual bool ConfigIoChannel();
  // Ends what waits for the target, as the module disconnects.
  virtual void CancelWaits() {}
  // Null where no engine speaks the protocol.
  virtual const FrameUtProtocol* GetFrameUtProtocol() const { return nullptr; }
  // The first bytes of a traffic file.
  virtual std::string TrafficFileHeader() const { return {}; }

  // Decode and hand on. False when the frame holds no confirm.
  bool ReceiveConfirm(std::string_view frame);
  void ReceiveSysTrace(std::string_view frame);

  bool IsSerial() const;

  const HandleTrace trace_;
  FrameReceiver* const receiver_;
  const std::unique_ptr<ComEngine, void (*)(ComEngine*)> engine_;
  ChannelConfig config_;

 private:
  using Relayers = std::map<std::string, std::unique_ptr<CTrafficRelayer>>;

  bool InitFrameCodec() const;
  bool ConfigTargetChannel();
  bool InitFrameCommConfig();
  bool ConfigRxHook();
  bool SetCommTimeouts();
  void RelayRxFromTarget(std::string_view bytes);

  const std::unique_ptr<const IVelkFrameEncoder> encoder_;
  const std::unique_ptr<const IVelkFrameDecoder> decoder_;
  // The engine's hooks use these, so they stay as long as the module.
  std::unique_ptr<TrafficFile> traffic_file_;
  std::unique_ptr<PortMonitor> port_monitor_;
  std::atomic<std::uint64_t> read_bytes_{0};
  std::unique_ptr<IVelkFrameUtEngine> ut_engine_;  // stays when it has stopped, for late senders

  std::mutex relay_lock_;  // for the next two
  Relayers relayers_;
  bool stopped_ = false;
};
