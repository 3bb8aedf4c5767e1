// The module for MIPC messages.
#pragma once

#include "Utilities/DutCommunication/frame_comm_base.h"

class CVelkMipcFrameCommModule : public IVelkFrameCommBase {
 public:
  CVelkMipcFrameCommModule(const HandleTrace& trace, FrameReceiver* receiver);
  ~CVelkMipcFrameCommModule() override { Disconnect(); }

 private:
  void TargetFrameRxHandler(std::uint16_t type, std::string_view frame,
                            const FCRxExtraParam_s& extra) override;
};
