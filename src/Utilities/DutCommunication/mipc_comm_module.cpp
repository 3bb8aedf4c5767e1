#include "Utilities/DutCommunication/mipc_comm_module.h"

#include "Utilities/FrameCodec/mipc_codec.h"

CVelkMipcFrameCommModule::CVelkMipcFrameCommModule(const HandleTrace& trace,
                                                   FrameReceiver* receiver)
    : IVelkFrameCommBase(trace, kMipcEngine, receiver,
                         std::make_unique<CVelkRequestMipcFrameEncoder>(trace),
                         std::make_unique<CVelkConfirmMipcFrameDecoder>(trace)) {}

void CVelkMipcFrameCommModule::TargetFrameRxHandler(std::uint16_t type, std::string_view frame,
                                                    const FCRxExtraParam_s& /*extra*/) {
  if (type == kMipcConfirm) {
    ReceiveConfirm(frame);
  } else if (type == kMipcTrace) {
    ReceiveSysTrace(frame);
  } else {
    receiver_->OnMipcMessage(frame);
  }
}
