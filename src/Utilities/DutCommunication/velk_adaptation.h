// A handle's link to its target: the modules that carry its messages, and the parts that a
// connection needs besides.
//
// One module speaks to the modem. On a tunnel there is a second one, which owns the port: it
// carries the frames of the first and the requests to the application processor. That processor
// may also have the tunnel to itself, while the modem is on a port of its own.
//
// Any thread may call. Connect and Disconnect wait for each other.
#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>

#include "CommonUtility/handle_trace.h"
#include "System/serial.h"
#include "Utilities/DutCommunication/callback_thread.h"
#include "Utilities/DutCommunication/frame_comm_base.h"
#include "Utilities/DutCommunication/link_databases.h"
#include "Utilities/DutCommunication/link_side.h"
#include "Utilities/DutCommunication/mode_trace.h"
#include "Utilities/DutCommunication/virtual_channels.h"
#include "velk/connect.h"

class CVelkTstFrameCommModule;

struct CVelkAdaptationConnectParam {
  std::int32_t com_port = 0;
  std::string port_name;  // instead of the number when it is set
  // 0 for a link to the application processor alone.
  VELK_MODEM_SRV protocol = VELK_MODEM_SRV_TST;
  VELK_MODEM_CH channel_type = VELK_MODEM_CH_NATIVE;
  VELK_IO_CHANNEL_TYPE connection_kind = VELK_IO_CHANNEL_SERIAL;
  ModeTraceParameters mode_trace;
  std::string port_monitor_folder;  // a log of all bytes goes there, if set

  bool is_tunnel() const;
  bool has_port() const { return com_port > 0 || !port_name.empty(); }
  std::string device() const;  // empty when neither number nor name stands for one
  // A number and a name may stand for one device.
  bool HasPortOf(const CVelkAdaptationConnectParam& other) const;
};

class CVelkAdaptation {
 public:
  // Both receivers outlive the link. That of the application processor may be null.
  CVelkAdaptation(const HandleTrace& trace, FrameReceiver* modem_receiver,
                  FrameReceiver* ap_receiver);
  ~CVelkAdaptation();  // disconnects

  LinkDatabases& databases() { return databases_; }
  ModeTrace& mode_trace() { return mode_trace_; }
  VirtualChannels& virtual_channels() { return virtual_channels_; }
  CallbackThread& callbacks() { return callbacks_; }

  // 0, -1 when the modem's module can't connect, -2 when the tunnel can't, -3 when there is no
  // module for this protocol and channel. What a failed call has opened is closed again. A tunnel
  // that is open already stays in use, unless it leads to another port: -2. A link to the
  // application processor alone leaves the modem's as it is.
  int Connect(const CVelkAdaptationConnectParam& parameters);
  // 0, -1 when the tunnel can't be closed, -2 when the modem's module can't. A callback may still
  // be under way.
  int Disconnect();
  // For a new owner of the handle: disconnects, and restores all but the loaded databases and the
  // place for dumps.
  void Reset();

  bool IsMdFrameCommConnected() const;
  // False when another modem has come into operation since the connect: the tunnel brings none of
  // its answers.
  bool LeadsToActiveModem() const;
  bool IsTunnelConnected() const;
  // Whether threads serve it, or call back, or somebody opens or closes it just now.
  bool HasThreads();
  // False without a tunnel.
  bool TunnelLeadsElsewhere(const CVelkAdaptationConnectParam& parameters) const;
  // Of the connection, or of the one before.
  VELK_MODEM_SRV GetProtocolType() const;
  VELK_MODEM_CH GetChannelType() const;

  // A request has got no answer, maybe because half a frame has swallowed it.
  void NoteMissedAnswer();
  // Counts the messages to the modem that couldn't be sent.
  std::uint32_t failed_sends() const { return failed_sends_; }
  // To the modem in operation, and to the application processor. 0 or -1. `is_wanted` is asked when
  // the connection is chosen: a request that was made for the one before mustn't go out on it.
  using IsWanted = std::function<bool()>;
  int SendVelkMessage(const PrimitiveMessage& message, const IsWanted& is_wanted = nullptr);
  int SendApVelkMessage(const PrimitiveMessage& message, const IsWanted& is_wanted = nullptr);
  bool SendRawData(std::string_view bytes);
  bool SendApRawData(std::string_view bytes);

  // Sends data to a modem through the tunnel, compressed if that is on and worth it. 0 or -1.
  int TxViaVirtualChannel(unsigned modem, std::string_view data);
  void SetCompressionEnabled(bool enabled);
  bool IsCompressionEnabled() const { return compression_; }

  // On the module that owns the port. False without a connection, or without such a relay.
  bool CreateRelayChannel(const std::string& name);
  bool CloseRelayChannel(const std::string& name);
  // Copies the memory of the modem in operation into a file, which takes as long as the modem
  // needs. VELK_CANCELED when `is_canceled` says so, or when the link disconnects; else
  // VELK_FAILED, also on links other than DHL.
  VELK_RESULT SetMemoryDumpChannelHandle(const std::string& path,
                                         std::function<bool()> is_canceled);

  // The rate for the next connection, and for this one.
  std::uint32_t GetCurrentCommBaudrate() const { return baud_rate_; }
  void SetCurrentCommBaudrate(std::uint32_t rate);
  int ChangeBaudrate(std::uint32_t rate, LinkSide side = LinkSide::kModem);
  // A side's open port, which both share while the modem is reached through the tunnel. 0, or -1
  // also without a connection.
  int SetFlowCtrl(VELK_FLOWCTRL mode, LinkSide side = LinkSide::kModem);
  int SendXonChar();
  // Whether the port is still there.
  bool HasCable(LinkSide side);
  int GetHostUartDcb(sys::SerialState* state, LinkSide side = LinkSide::kModem);
  int SetHostUartDcb(sys::SerialState state, LinkSide side = LinkSide::kModem);

  // What the modem's module has received since it connected.
  std::uint64_t GetReadBytes() const;
  // The module that owns the port; null without a connection.
  std::shared_ptr<IVelkFrameCommBase> GetActiveModule(LinkSide side = LinkSide::kModem) const;

 private:
  struct Modules {
    std::shared_ptr<IVelkFrameCommBase> modem;
    std::shared_ptr<CVelkTstFrameCommModule> tunnel;
  };

  static constexpr std::uint32_t kBaudRate = 115200;

  int ConnectTunnel(const CVelkAdaptationConnectParam& parameters);
  int ConnectMdFrameComm(const CVelkAdaptationConnectParam& parameters);
  std::shared_ptr<IVelkFrameCommBase> MakeModemModule(VELK_MODEM_SRV protocol);
  bool ConnectModemModule(const CVelkAdaptationConnectParam& parameters,
                          const std::shared_ptr<IVelkFrameCommBase>& modem);
  bool SendThrough(CVelkTstFrameCommModule& tunnel, unsigned modem, std::string_view data) const;
  void DhlVirtualChannelFrameRxHandler(IVelkFrameCommBase* modem, std::string_view data) const;
  template <class Module>
  bool Close(std::shared_ptr<Module> Modules::*which);
  int ControlPort(const char* function, EngineControl code, void* argument, LinkSide side);
  Modules GetModules() const;

  const HandleTrace trace_;
  FrameReceiver* const modem_receiver_;
  FrameReceiver* const ap_receiver_;
  LinkDatabases databases_;
  ModeTrace mode_trace_;
  CallbackThread callbacks_;
  VirtualChannels virtual_channels_;

  std::mutex connect_lock_;        // held while modules connect and disconnect
  mutable std::mutex state_lock_;  // for the next five, never held over a call
  Modules modules_;
  CVelkAdaptationConnectParam tunnel_parameters_;  // with which it was opened
  bool ets_in_tunnel_ = false;  // the modem is connected, though it has no module
  VELK_MODEM_SRV protocol_{};
  VELK_MODEM_CH channel_type_ = VELK_MODEM_CH_NATIVE;
  std::atomic<unsigned> modem_in_tunnel_{0};
  std::atomic<std::uint32_t> baud_rate_{kBaudRate};
  std::atomic<bool> compression_{false};
  std::atomic<std::uint32_t> failed_sends_{0};
};
