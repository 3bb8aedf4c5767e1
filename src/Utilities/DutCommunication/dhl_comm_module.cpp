#include "Utilities/DutCommunication/dhl_comm_module.h"

#include <utility>

#include "ComEngine/ipc_channel.h"
#include "Utilities/FrameCodec/dhl_codec.h"
#include "Utilities/FrameSimulator/frame_ut_engine.h"
#include "Utilities/MemoryDump/memory_dumper.h"

CVelkDhlFrameCommModule::CVelkDhlFrameCommModule(const HandleTrace& trace,
                                                 const CVelkDbParser& database,
                                                 FrameReceiver* receiver)
    : IVelkFrameCommBase(trace, kDhlEngine, receiver,
                         std::make_unique<CVelkRequestDhlFrameEncoder>(trace, database),
                         std::make_unique<CVelkConfirmDhlFrameDecoder>(trace, database)) {}

// The other end of shared memory is a modem simulator, which goes by these names.
bool CVelkDhlFrameCommModule::ConfigIoChannel() {
  if (config_.type != ChannelType::kSharedMemory) return true;
  IpcNames names{"VELK_UT", "UT_VELK"};
  return engine_->Ioctl(kSetIpcNames, &names, nullptr) == 0;
}

const FrameUtProtocol* CVelkDhlFrameCommModule::GetFrameUtProtocol() const {
  return &kDhlFrameUtEngine;
}

void CVelkDhlFrameCommModule::TargetFrameRxHandler(std::uint16_t type, std::string_view frame,
                                                   const FCRxExtraParam_s& extra) {
  if (extra.core != 0) return;  // another processor's log
  switch (type) {
    case kDhlRaw:
      return trace_.Warning().Print("Get unknown DHL frame, size(%zu).", frame.size());
    case kDhlConfirm:
      if (!ReceiveConfirm(frame)) trace_.Error().Print("Failed in decoding the message");
      return;
    case kDhlTrace:
      return ReceiveSysTrace(frame);
    case kDhlMemory:
      if (const auto dumper = Dumper()) dumper->OnFrameNotification(frame);
  }
}

std::shared_ptr<MemoryDumper> CVelkDhlFrameCommModule::Dumper() {
  const std::lock_guard guard(dumper_lock_);
  return dumper_.lock();
}

void CVelkDhlFrameCommModule::CancelWaits() {
  {
    const std::lock_guard guard(dumper_lock_);
    canceled_ = true;
  }
  if (const auto dumper = Dumper()) dumper->Cancel();
}

VELK_RESULT CVelkDhlFrameCommModule::StartMemoryDump(CVelkDbParser::Pointer database,
                                                     const std::string& path,
                                                     std::function<bool()> is_canceled) {
  const std::unique_lock dumping(dump_lock_, std::try_to_lock);
  if (!dumping) return VELK_FAILED;
  trace_.Info().Print("[MEMORY DUMP LOG]: Init");
  const auto dumper = std::make_shared<MemoryDumper>(
      trace_, std::move(database), [this](std::string_view command) { return ChannelTx(command); },
      std::move(is_canceled));
  {
    const std::lock_guard guard(dumper_lock_);
    if (canceled_) return VELK_CANCELED;
    dumper_ = dumper;
  }
  trace_.Info().Print("[MEMORY DUMP LOG]: START");
  return dumper->DumpMemory(path);
}
