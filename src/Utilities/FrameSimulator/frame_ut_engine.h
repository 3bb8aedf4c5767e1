// A target inside a connection's frame layer. It takes the requests that would go to the channel,
// and feeds the frames of made-up confirms to the receiving side, which runs as it always does.
//
// The library itself never has one: only a program that is linked with the floors can open the
// gate.
#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <string>
#include <string_view>
#include <thread>

#include "CommonUtility/handle_trace.h"
#include "Utilities/FrameCodec/frame_codec.h"
#include "Utilities/FrameSimulator/confirm_factory.h"

bool IsFrameUtEngineSupported();

// All in which the protocols differ.
struct FrameUtProtocol {
  const char* engine;         // its name in the trace
  const char* encode_failed;  // and its words
  // What a target would send. False when the confirm is too long for a frame.
  bool (*SerializeUtFrame)(const HandleTrace& trace, const CVelkDbParser& database,
                           const PrimitiveMessage& confirm, std::string* bytes);
};
extern const FrameUtProtocol kTstFrameUtEngine, kDhlFrameUtEngine;

class IVelkFrameUtEngine {
 public:
  using Receiver = std::function<bool(std::string_view bytes)>;  // runs on the engine's thread

  // The databases are initialised, and outlive the engine.
  IVelkFrameUtEngine(const HandleTrace& trace, const LinkDatabases& databases,
                     const FrameUtProtocol& protocol, Receiver receiver);
  ~IVelkFrameUtEngine() { StopWorker(); }

  // Both belong to the thread that connects. Stopping drops what hasn't been answered.
  bool StartWorker();
  void StopWorker();

  // From any thread. Requests are answered in their order, or never. False once it has stopped.
  bool TrapMessage(const PrimitiveMessage& request);

 private:
  void Run();
  void DispatchUtFrameToCommEngine(const FtTaskMessage& confirm) const;

  const HandleTrace trace_;
  const CFtTaskMessageFactory factory_;
  const FrameUtProtocol& protocol_;
  const Receiver receiver_;

  std::mutex lock_;  // for the next three
  std::condition_variable changed_;
  std::deque<FtTaskMessage> requests_;
  bool stopped_ = false;

  std::thread worker_;
};
